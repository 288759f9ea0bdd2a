// monkey.h: a simulated player who knows the game but has no plan: "the monkey". It does one errand after
// another (shopping, a fight, a jump), in random order, leaves some unfinished, and presses random keys and
// buttons in between. Everything goes through keys and mouse.
//
// It writes two files to the working folder, which should be a new one (game_folder.h): user/run.txt, a
// recording that can be played again (frame/recording.h), and user/errands.txt, which lists in which frame
// each errand began and how it ended.
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct Monkey_report {
    std::map<uint32_t, int> frames;   // number of frames in each screen mode
    std::map<int, int> uses;          // how often each kind of control was used
    int jumps = 0, loads = 0;         // jumps to other stars, and loaded games
    std::vector<std::string> errors;  // errors in the log, except refusals of wrong input
    uint64_t world = 0;               // checksum of the world at the end
};

// With this seed and higher ones, the simulated player seldom travels and mostly uses windows.
constexpr uint32_t MONKEY_FIRST_HOMEBODY = 1'000;

// Starts the game, lets the simulated player play for this number of frames, and shuts the game down; a
// process can do this only once. The seed decides on everything that is random. This includes the size of the
// picture, the money at the beginning, and the hidden settings: those that stand in the settings files, but
// in no window of the game. If no picture is needed, set d3d_no_window first.
Monkey_report scene_run_monkey(uint32_t seed, int frames);
