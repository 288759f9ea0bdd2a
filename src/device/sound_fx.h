// sound_fx.h: sound effects. 250 timed slots, each a sound at a place in the world.
//
// A type has one or more files, sounds/NAME0.wav, NAME1.wav and so on, which are picked in turn. Without a
// sound card nothing is heard, but slots are taken and freed all the same.
#pragma once
#include <cstdint>

#include "frame/maths.h"

enum SXT_type : int32_t {
    SX_EXPLOSION = 0,
    SX_ENGINE = 2,  // of a near ship; loops
    SX_THRUST = 3,  // a ship starts or reverses
    SX_RAIL_GUN = 20,
    SX_LASER = 21,
    SX_PLASMA = 22,
    SX_COLLECTOR = 28,
    SX_MISSILE = 30,
    SX_DISABLED = 40,  // a ship disabled or destroyed by the player
    SX_SIREN = 50,     // police; loops
    SX_JUMP_IN = 60,   // light speed
    SX_JUMP_OUT = 61,
    SX_THUNDER = 80,
    SX_USER_ENGINE = 255,  // the player's own, by sx_create_user_sfx alone
};

constexpr int SX_SLOTS = 250;
struct SXT_sound_fx {
    int32_t in_use;
    int32_t type;
    int32_t owned;                  // 1: belongs to a ship and follows it; -1: sounds once at its place
    int32_t owner;                  // ship slot, -1 none
    MTT_vector position, velocity;  // velocity in units a frame
    float distance;                 // from the listener
    int32_t started;                // 0 until sx_play_3d_sfx has started it
};
extern SXT_sound_fx sx_sound_fx[SX_SLOTS];

int sx_init();  // opens the sound card and reads sounds/; without a card one line in the log
void sx_close();

// Starts a sound, heard from the next sx_play_3d_sfx on. The position is that of an object in a fixed pool:
// an owned sound follows it. Returns the slot; -1 when the listener is out of its range or no slot is free.
int sx_create_sfx(int32_t type, int32_t owned, int32_t owner, const MTT_vector& position,
                  const MTT_vector& velocity);
void sx_stop_sound_fx(int slot);  // an owned sound loops until then; -1 does nothing
void sx_stop_all_sound_fx();
float sx_det_sfx_distance(int32_t type);  // of the nearest one playing, 9,999,999 when none does

// Where the camera is; angles and velocity as the camera has them, velocity in units a frame.
void sx_set_listener(const MTT_vector& position, int32_t x_angle, int32_t y_angle, int32_t z_angle,
                     const MTT_vector& velocity);
void sx_play_3d_sfx();  // once a frame while the world moves: places all sounds, starts new ones, frees ended
                        // ones
void sx_create_user_sfx(float thrust);         // once a frame: the player's engine; thrust 0 (silent) to 1
void sx_reposition(const MTT_vector& offset);  // the world moves by this
