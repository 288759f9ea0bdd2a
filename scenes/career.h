// career.h: a scripted play-through of a whole life in the game. The simulated player of pilot.h plays it,
// from the title screen on. The player earns all money, except for a large sum that the chapter "guns" gives
// them.
#pragma once
#include <span>

struct Career_chapter {
    const char* name;
    void (*play)();  // begins where the previous chapter has ended
    int tries;       // how often the chapter may be tried; more than 1 for fights, which can be lost
};
// The steps of this play-through ("chapters", such as trading or a fight), in two lists. At the end of the
// first list the simulated player saves the game and quits; at the start of the second list they load it
// again. Run each list in a process of its own, in the same game folder.
extern const std::span<const Career_chapter> scene_first_sitting, scene_second_sitting;

void scene_start_career(int width, int height);  // starts the game, up to the title screen
// Plays a chapter, which fails if something doesn't go as a player would expect. If the chapter may be tried
// more than once, saves the game first, and loads it before each new try. Returns the number of tries, or 0
// if none has succeeded; the reason for each failure goes to standard error.
int scene_play_chapter(const Career_chapter& chapter);
