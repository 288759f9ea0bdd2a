// sound_fx.h: sound effects. Each sound has a position in the world and uses a slot in a pool while it plays.
//
// Each type of sound has one or more files, sounds/NAME0.wav, NAME1.wav and so on, which are played one after
// the other: each new sound of this type uses the next file. Without a sound card nothing is heard, but
// everything else works as usual.
#pragma once
#include <cstdint>

#include "base/maths.h"

enum SXT_type : int32_t {
    SX_EXPLOSION = 0,
    SX_ENGINE = 2,  // the engine of a ship near the player; this sound repeats
    SX_THRUST = 3,  // a ship starts to move or reverses
    SX_RAIL_GUN = 20,
    SX_LASER = 21,
    SX_PLASMA = 22,
    SX_COLLECTOR = 28,  // a debris collector begins to pull in a piece
    SX_MISSILE = 30,
    SX_DISABLED = 40,  // the player has disabled or destroyed a ship
    SX_SIREN = 50,     // siren of a police ship; repeats
    SX_JUMP_IN = 60,   // a ship arrives from another star system
    SX_JUMP_OUT = 61,  // a ship leaves for another star system
    SX_THUNDER = 80,
};

// Values of SXT_sound_fx::owned: the sound moves with an object, or it doesn't
enum { SX_FOLLOWS = 1, SX_FIXED = -1 };
constexpr int SX_NO_OWNER = -1;

constexpr int SX_SLOTS = 250;
struct SXT_sound_fx {
    int32_t in_use;  // 0: the slot is free
    int32_t type;    // SXT_type
    int32_t owned;   // SX_FOLLOWS: the sound moves with an object; any other value: it doesn't
    int32_t owner;   // slot of the ship that the sound belongs to, or SX_NO_OWNER
    MTT_vector position;
    MTT_vector velocity;  // units a frame
    float distance;       // distance from the listener
    // Index of the sound's file in sx_settings; -1: there is no file, and nothing is heard.
    int32_t file;
    int32_t started;  // 1 after sx_play_3d_sfx has started the sound
    uint32_t end_ms;  // when the sound ends, compared with main_frame_ms; not used for sounds that repeat
    const MTT_vector* follows;  // position of the object that the sound moves with, or null
};
extern SXT_sound_fx sx_sound_fx[SX_SLOTS];

// ---- settings for each sound file, saved in user/sound_fx.sav
struct WVT_sound_fx_setting {
    char name[32];       // file name, without its folder
    int32_t volume;      // 0 to 100
    float loudness;      // fourth root of (100 x volume); 0 to 10 stand for -100 to 0 decibels
    float min_distance;  // the sound is loudest up to this distance, and half as loud at twice the distance
    float max_distance;  // a sound isn't started if it is farther away
    int32_t unused[2];
};
static_assert(sizeof(WVT_sound_fx_setting) == 56);
struct SXT_settings {
    int32_t version;
    int32_t count;
    WVT_sound_fx_setting file[250];
};
static_assert(sizeof(SXT_settings) == 14'008);
extern SXT_settings sx_settings;
void sx_det_loudnesses();         // updates `loudness` of all files; call it after a volume has changed
int sx_save_settings();           // logs an error if that fails
void sx_test_sound_fx(int file);  // plays a file with its volume, for the window of the sound settings

// ---- sounds
void sx_init();  // opens the sound card, reads all sound files and the settings
void sx_close();
void sx_restart_on_new_card();  // restarts sounds that repeat; call it when ds_replace_lost_card returns true

// Adds a sound. It starts when sx_play_3d_sfx is called next. If `owned` is SX_FOLLOWS, the sound moves with
// an object: `position` is read again in every frame, so it must be a field of an object in a pool. `owner`
// is a ship's slot or SX_NO_OWNER. Returns the sound's slot, or -1 if it is too far away to be heard or the
// pool is full.
int sx_create_sfx(int32_t type, int32_t owned, int32_t owner, const MTT_vector& position,
                  const MTT_vector& velocity);
void sx_stop_sound_fx(int slot);  // does nothing for -1
// Stops all sounds that move with a ship. Call it before the ship's slot is used again.
void sx_stop_owner(int owner);
void sx_stop_all_sound_fx();
// Returns how far the nearest sound of this type is from the listener, or 9,999,999 if there is none.
float sx_det_sfx_distance(int32_t type);

// Sets position, angles and velocity (units a frame) of the camera, from which all sounds are heard.
void sx_set_listener(const MTT_vector& position, const int32_t angles[3], const MTT_vector& velocity);
// Moves all sounds, starts new sounds, and frees the slots of sounds that have ended. Call it once a frame
// unless the game is paused.
void sx_play_3d_sfx();
// Adjusts the engine sound of the player's ship to the thrust, from 0 (silent) to 1 (full thrust). Call this
// once a frame.
void sx_create_user_sfx(float thrust);
void sx_reposition(const MTT_vector& offset);  // moves all sounds, when the origin of the world moves
