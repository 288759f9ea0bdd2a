// career.h: one life, played by the pilot (pilot.h) from the title on. Only his cash is set, once.
#pragma once
#include <span>

struct Career_chapter {
    const char* name;
    void (*play)();  // each goes on from the one before
    int tries;       // fights can be lost: he saves before such a chapter, and loads to try again
};
// He quits between the two. Each needs a process of its own, in the same game folder.
extern const std::span<const Career_chapter> scene_first_sitting, scene_second_sitting;

void scene_start_career(int width, int height);  // start-up, as far as the title
// How many times he tried, until all went as a player would expect; 0 when it never did. Where he got stuck
// is told on standard error.
int scene_play_chapter(const Career_chapter& chapter);
