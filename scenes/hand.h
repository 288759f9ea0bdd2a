// hand.h: a simulated hand on mouse and keyboard, for tests and tools. Its actions reach the game in the same
// way as those of a player: as SDL events, or through the functions of device/input/di_lib.h.
#pragma once
#include <SDL.h>

#include <string>

#include "device/input/di_lib.h"
#include "player/screen_mode.h"

// The hand of a simulated player. Each of its actions, such as a click, also runs frames of the game, so that
// the game reacts to the action.
struct Hand {
    void (*frame)();   // runs one frame of the game
    int x = 0, y = 0;  // position of the pointer

    void move(int to_x, int to_y) {
        SDL_Event e{};
        e.type = SDL_MOUSEMOTION;
        e.motion.x = to_x;
        e.motion.y = to_y;
        e.motion.xrel = to_x - x;
        e.motion.yrel = to_y - y;
        SDL_PushEvent(&e);
        x = to_x;
        y = to_y;
        frame();
    }
    void button(bool down, int which = SDL_BUTTON_LEFT) {
        SDL_Event e{};
        e.type = down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
        e.button.button = uint8_t(which);
        SDL_PushEvent(&e);
        frame();
    }
    void click(int at_x, int at_y) {
        move(at_x, at_y);
        button(true);
        button(false);
    }
    // Waits long enough that the next click is a single click again, and not the second of a double click.
    void wait_between_clicks() {
        for (int i = 0; i < 18; ++i) frame();
    }
    // Like `click`, but the game sees the movement of the pointer and the press in the same frame.
    void click_at_once(int at_x, int at_y) {
        SDL_Event e{};
        e.type = SDL_MOUSEMOTION;
        e.motion.x = x = at_x;
        e.motion.y = y = at_y;
        SDL_PushEvent(&e);
        button(true);
        button(false);
    }
    void drag(int from_x, int from_y, int to_x, int to_y) {
        move(from_x, from_y);
        button(true);
        move(to_x, to_y);
        button(false);
    }
    void wheel(int notches) {
        di_turn_wheel(notches);
        frame();
    }
    void key(SDL_Scancode code, int frames_down = 1) {
        // For 4 frames after some keys, the game ignores the keys that work on every screen
        // (ct_command_lock). Runs these frames first, so that the game doesn't miss this key.
        for (int i = 0; ct_command_lock && i < 4; ++i) frame();
        for (bool down : {true, false}) {
            SDL_Event e{};
            e.type = down ? SDL_KEYDOWN : SDL_KEYUP;
            e.key.keysym.scancode = code;
            SDL_PushEvent(&e);
            for (int i = 0; i < (down ? frames_down : 1); ++i) frame();
        }
    }
    // Types letters and digits. As a real keyboard does, sends both the text and the key for each of them.
    void type(const std::string& text) {
        for (char c : text) {
            di_type_text(std::string(1, c).c_str());
            key(SDL_GetScancodeFromKey(SDL_Keycode(SDL_tolower(c))));
        }
    }
};
