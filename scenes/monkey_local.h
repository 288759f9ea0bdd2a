// monkey_local.h: what the monkey's files share. Like the pilot's steps, all may throw Pilot_stuck.
#pragma once
#include <span>

#include "scenes/monkey.h"
#include "scenes/pilot.h"

// ---- his mind (monkey.cpp)
int monkey_pick(int count);  // 0 to count - 1, by a generator of his own
inline bool monkey_one_in(int count) {
    return monkey_pick(count) == 0;
}
template <typename List>
auto monkey_pick_from(const List& list) {
    pilot_expect(std::size(list) > 0, "find any");
    return std::data(list)[monkey_pick(int(std::size(list)))];
}
extern Monkey_report monkey_report;
extern std::vector<WNT_win*> monkey_windows;  // those of the last frame, the hindmost first

// ---- his hands (monkey_hands.cpp)
void monkey_fiddle(int times);  // with menus, controls and frames of the open windows, and beside them
void monkey_use_controls(WNT_win& win, int times);
void monkey_choose_from_menu();
void monkey_mash(int times);  // keys, buttons and wheel, several at once
void monkey_let_go();         // of all of these, in the next frame
void monkey_close_windows();  // and unrolls the others
void monkey_end_editing();

// ---- what he is up to (monkey_errands.cpp)
struct Monkey_errand {
    const char* name;
    void (*run)();
    int patience;  // frames
};
extern const std::span<const Monkey_errand> monkey_errands;  // he begins with the first
