// monkey_local.h: functions and variables that only monkey.cpp, monkey_hands.cpp and monkey_errands.cpp use.
// Like those of pilot.h, these functions can throw Pilot_stuck.
#pragma once
#include <span>

#include "scenes/monkey.h"
#include "scenes/pilot.h"

// ---- random choices (monkey.cpp). They have a random generator of their own, so the game's isn't disturbed.
int monkey_pick(int count);  // returns a random number from 0 to count - 1
inline bool monkey_one_in(int count) {
    return monkey_pick(count) == 0;
}
// Throws Pilot_stuck if the list is empty.
template <typename List>
auto monkey_pick_from(const List& list) {
    pilot_expect(std::size(list) > 0, "find any");
    return std::data(list)[monkey_pick(int(std::size(list)))];
}
extern Monkey_report monkey_report;
extern std::vector<WNT_win*> monkey_windows;  // the windows in the last frame, the front one last

// ---- random input (monkey_hands.cpp)
// Uses menus, controls and frames of the open windows at random, and sometimes clicks beside them.
void monkey_use_windows(int times);
void monkey_use_controls(WNT_win& win, int times);
void monkey_choose_from_menu();
void monkey_mash(int times);  // presses random keys and buttons, several at the same time
void monkey_let_go();         // releases all keys and buttons in the next frame
// Closes all open windows that can be closed. Unrolls the others, so that more than their title bar is shown.
void monkey_close_windows();
void monkey_end_editing();  // ends the input into a text or key field

// ---- errands (monkey_errands.cpp): what the simulated player does for a while, such as shopping or a fight
struct Monkey_errand {
    const char* name;
    void (*run)();
    int patience;  // frames after which the errand is broken off
};
extern const std::span<const Monkey_errand> monkey_errands;  // a run begins with the first one
