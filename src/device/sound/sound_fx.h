// sound_fx.h: sound effects. 250 timed slots, each a sound at a place in the world.
//
// A type has one or more files, sounds/NAME0.wav, NAME1.wav and so on, which are picked in turn. Without a
// sound card nothing is heard, but slots are taken and freed all the same.
#pragma once
#include <cstdint>

#include "base/maths.h"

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
};

constexpr int SX_SLOTS = 250;
struct SXT_sound_fx {
    int32_t in_use;
    int32_t type;
    int32_t owned;  // 1: belongs to a ship and follows it; -1: stays at its place
    int32_t owner;  // ship slot, -1 none
    MTT_vector position;
    MTT_vector velocity;        // units a frame
    float distance;             // from the listener
    int32_t file;               // in sx_settings; -1: the type has none, the slot is silent
    int32_t started;            // 0 until sx_play_3d_sfx has started it
    uint32_t end_ms;            // on the frame clock; loops of an owner have none
    const MTT_vector* follows;  // null: stays at its place
};
extern SXT_sound_fx sx_sound_fx[SX_SLOTS];

// ---- what the player sets for each sound file: user/sound_fx.sav, stored whole
struct WVT_sound_fx_setting {
    char name[32];       // file name, without its folder
    int32_t volume;      // 0 to 100
    float loudness;      // the fourth root of volume x 100, 0 to 10: what the ear takes for even steps
    float min_distance;  // up to here as loud as it gets; twice as far is half as loud
    float max_distance;  // not heard from farther off
    int32_t unused[2];
};
static_assert(sizeof(WVT_sound_fx_setting) == 56);
struct SXT_settings {
    int32_t version;
    int32_t count;  // files found at start-up
    WVT_sound_fx_setting file[250];
};
static_assert(sizeof(SXT_settings) == 14'008);
extern SXT_settings sx_settings;
void sx_det_loudnesses();         // of all files, after a volume has changed
int sx_save_settings();           // 0, or 1 after logging
void sx_test_sound_fx(int file);  // plays one of them as it is set, at the player's ear

// ---- sounds
void sx_init();  // opens the sound card, reads sounds/ and the settings
void sx_close();
void sx_restart_on_new_card();  // after ds_replace_lost_card; what loops goes on with the next frame

// Starts a sound at an object, heard from the next sx_play_3d_sfx on. With owned 1 it follows the object, so
// that one must lie in a fixed pool. Returns the slot; -1 when it is out of hearing or no slot is free.
int sx_create_sfx(int32_t type, int32_t owned, int32_t owner, const MTT_vector& position,
                  const MTT_vector& velocity);
void sx_stop_sound_fx(int slot);  // -1 does nothing
void sx_stop_owner(int owner);    // all sounds of a ship; whoever frees a ship's slot calls it
void sx_stop_all_sound_fx();
float sx_det_sfx_distance(int32_t type);  // of the nearest that plays; 9,999,999 when none does

// The camera: its angles, and its velocity in units a frame.
void sx_set_listener(const MTT_vector& position, const int32_t angles[3], const MTT_vector& velocity);
void sx_play_3d_sfx();  // once a frame while the world moves: places and starts sounds, frees ended ones
void sx_create_user_sfx(float thrust);  // once a frame: the player's own engine, 0 silent to 1 full thrust
void sx_reposition(const MTT_vector& offset);  // the world moves by this
