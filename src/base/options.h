// options.h: the player's settings. Each record is one file under user/, stored whole; the version comes
// first. A new setting takes an unused word whose default is 0: players' files hold that default there.
//
// Start-up reads them before anything else (frame/init_options.h); the windows of the options menu edit them
// in place and save them.
#pragma once
#include <cstdint>

struct OPT_video_options {  // user/video.sav
    int32_t version = 1;
    int32_t width = -1, height = -1, bits = -1;  // the display mode; -1: start-up chooses
    int32_t was_read = 1;                        // always 1
    int32_t w_buffer = 0;                        // its box clears itself: OpenGL has no such buffer
    int32_t cube_map = 0;                        // reflections on ships
    int32_t unused = 0;
    int32_t planet_edge = 512;  // edges of square textures, pixels
    int32_t body_edge = 256;    // of each body of a system
    int32_t near_planet_edge = 512;
    int32_t nebula_edge = 512;
    int32_t atmosphere_edge = 512;
    int32_t sun_edge = 512;
    int32_t designer_edge = 512;
    int32_t surface_edge = -1;  // -1: 1024 once they are read
    int32_t windowed = 0;       // 0: full screen
};
static_assert(sizeof(OPT_video_options) == 68);

struct OPT_input_options {  // user/input.sav; ranges are those of the input window's controls
    int32_t version = 4;
    int32_t control_method = 0;  // OP_MOUSE_PITCH_ROLL and so on
    int32_t force_feedback = 0;  // set by the joystick's set-up
    int32_t mouse_dead_zone = 10;
    int32_t mouse_sensitivity = 5;
    int32_t joystick_dead_zone = 10;
    int32_t joystick_sensitivity = 50;
    int32_t pov_sensitivity = 5;  // 0: off
    int32_t spring = 100;
    int32_t friction = 0;
    int32_t unused1[2] = {0, 0};
    int32_t overall_force = 100;
    int32_t refresh_conditions = 0;
    int32_t gun_force = 0, explosion_force = 1, hit_force = 1, collision_force = 1;  // which effects are felt
    int32_t unused2 = 1;
    int32_t invert_pitch = 0, invert_yaw = 0, invert_roll = 0, invert_wheel = 0, invert_throttle = 0;
    int32_t joystick_throttle = 0;
    int32_t atmosphere_auto_right = 0;
    int32_t wheel_use = 0;           // OP_WHEEL_VIEW and so on
    int32_t twist_sensitivity = 10;  // 0: none
    int32_t twist_dead_zone = 50;
    int32_t wheel_sensitivity = 50;  // 0: wheel off
    int32_t unused3 = 100;
    int32_t speed_turn_rate = 0;      // how much speed lowers the turning rate
    int32_t double_click_time = 500;  // ms
    int32_t right_click_control = 0;  // 0: the right button stops mouse steering; 1: only it steers
};
static_assert(sizeof(OPT_input_options) == 136);

enum {  // control methods
    OP_MOUSE_PITCH_ROLL,
    OP_MOUSE_PITCH_YAW,
    OP_MOUSE_FLY_TO_POINTER,
    OP_MOUSE_SCROLLING,
    OP_JOYSTICK_PITCH_ROLL,
    OP_JOYSTICK_PITCH_YAW,
    OP_JOYSTICK_PITCH_ROLL_YAW,
};
enum { OP_WHEEL_VIEW, OP_WHEEL_THROTTLE, OP_WHEEL_ROLL_YAW };

// user/window.sav. Colours are 0x00RRGGBB; a top byte of 0xFE darkens what lies below.
struct OPT_window_options {
    int32_t version = 2;
    uint32_t frame = 0x0060a0cf;
    uint32_t primary = 0x000082a0;
    uint32_t secondary = 0x0000393c;
    uint32_t fill = 0xfe000000;
    uint32_t title = 0x00ffffff;
    uint32_t text = 0x00ffffff;
    uint32_t button = 0x00800020;
    uint32_t button_edge = 0x000082a0;
    uint32_t no_colour = 0xffffffff;  // panes without a fill point here
    int32_t darkening = 31;           // per cent
    uint32_t error_fill = 0xfec00000;
    int32_t error_seconds = 2;  // 0: no error window is shown
    int32_t message_seconds = 2;
    int32_t large_pointer = 0;
    int32_t plain_font = 0;  // 0: the bold one
};
static_assert(sizeof(OPT_window_options) == 64);

struct OPT_user_options {  // user/user.sav
    int32_t version = 3;
    char ship_skin[200] = "none1234";  // path of a bitmap
    float min_vegetation_size = 12, min_animal_size = 12;
    int32_t ambient_level = 64;  // 0 to 255
    float nebula_factor = 0.45f, nebula_lighting = 0.52f;
    int32_t animated_adverts = 1;
    int32_t vegetation_create = 20'000;
    int32_t near_vegetation_create = 300;
    int32_t grass_faces = 50;
    int32_t asteroid_create = 20'000;
    int32_t always_one = 1;  // after every read
    int32_t waves = 1;       // 0 after every read
    int32_t grass = 0;       // grass, flowers and rock on the ground; no window offers it, nor the next five
    int32_t repair_always = 0;
    int32_t no_surface_push = 0;
    int32_t free_jumps = 0;  // 1: no range check either
    int32_t destroy_key = 0;
    int32_t any_rank = 0;
    int32_t engine_volume = 11;
    int32_t unused[2] = {0, 600};
    int32_t fractal_texture_create = 10'000;
    int32_t near_planet_texels = 5'000;  // texels of a near planet's picture painted in one frame
    int32_t large_planet = 0, large_near_planet = 0, large_atmosphere = 0;  // textures at 1024, else 512
    int32_t surface_detail = -1;
    int32_t large_nebula = 0;
    int32_t high_altitude_detail = -1;  // -1: 1 once they are read
    char language[32] = "";             // empty: the built-in English
    int32_t passive_aliens = 0, passive_pirates = 0;
    int32_t render_clouds = 1;
    int32_t arcade_mode = 0;
    int32_t arcade_height = 50, arcade_distance = 40;  // 1 to 100
    float speed_multiplier = 1;                        // 0.5 to 3
};
static_assert(sizeof(OPT_user_options) == 380);

extern OPT_video_options op_video_options;
extern OPT_input_options op_input_options;
extern OPT_window_options op_window_options;
extern OPT_user_options op_user_options;

// By the settings alone; whether there is a joystick, di_stick_steers and di_lever_sets_speed tell.
bool op_uses_joystick();        // the control method is one of the joystick's
bool op_joystick_sets_speed();  // its lever does, in place of the keys

// ---- the options menu (options/options_win.h)
extern uint8_t op_options_active;  // it is up: the world stands still, and no other window takes input
extern int32_t op_quit_request;    // set to 1 it ends the game before the next frame
extern int32_t op_mode_index;      // of the display mode in use, in d3d_list_modes; -1 when it isn't there
