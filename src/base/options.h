// options.h: the player's settings.
//
// Each record is stored as it is in a file in user/, so the order and size of its fields must stay. A new
// setting goes to the end of its record. If a file was written before the setting existed, the setting gets
// its default. Switches are 0 for off and 1 for on.
//
// The program reads the files at its start (frame/init_options.h). The windows of the options menu change the
// records directly and save them.
#pragma once
#include <cstdint>

// Saved as user/video.sav.
struct OPT_video_options {
    int32_t version = 1;
    int32_t width = -1, height = -1, bits = -1;  // the display mode; -1: the program chooses one at its start
    int32_t was_read = 1;                        // always 1, and has no effect
    int32_t w_buffer = 0;                        // has no effect: its check box always switches itself off
    int32_t cube_map = 0;                        // 1: ships reflect their surroundings
    int32_t unused = 0;

    // Width and height in pixels of the textures that the game paints: a power of two, at most 1024.
    int32_t planet_edge = 512;       // textures of gas giants
    int32_t body_edge = 256;         // textures of all other planets and moons
    int32_t near_planet_edge = 512;  // detailed textures of the two nearest bodies with solid ground
    int32_t nebula_edge = 512;
    int32_t atmosphere_edge = 512;
    int32_t sun_edge = 512;
    int32_t designer_edge = 512;  // pictures in the texture designer
    // Width and height of the textures of the loaded surface. Start-up replaces -1 by 1024 pixels.
    int32_t surface_edge = -1;

    int32_t windowed = 0;  // 1: the game runs in a window, 0: it fills the screen
};
static_assert(sizeof(OPT_video_options) == 68);

// Saved as user/input.sav. Sensitivities, dead zones and forces are values of sliders, most of which go from
// 0 or 1 to 100; frame/init_options.cpp has the limits.
struct OPT_input_options {
    int32_t version = 4;
    int32_t control_method = 0;  // how the player steers: OP_MOUSE_PITCH_ROLL and the other values below
    int32_t force_feedback = 0;  // set by the game: 1 if the joystick in use can push back
    int32_t mouse_dead_zone = 10;
    int32_t mouse_sensitivity = 5;
    int32_t joystick_dead_zone = 10;
    int32_t joystick_sensitivity = 50;
    int32_t pov_sensitivity = 5;  // the joystick's hat, which turns the view; 0 switches it off

    // Force feedback, in per cent
    int32_t spring = 100;  // pulls the stick back to its centre
    int32_t friction = 0;  // resists all movement of the stick
    int32_t unused1[2] = {0, 0};
    int32_t overall_force = 100;
    // 1: spring and friction are sent to the joystick in every frame, because some joysticks lose them
    int32_t refresh_conditions = 0;

    // 1: the player feels this kind of event in the joystick
    int32_t gun_force = 0, explosion_force = 1, hit_force = 1, collision_force = 1;
    int32_t unused2 = 1;
    int32_t invert_pitch = 0, invert_yaw = 0, invert_roll = 0, invert_wheel = 0, invert_throttle = 0;
    int32_t joystick_throttle = 0;  // 1: the joystick's throttle lever sets the speed instead of the keys
    // 1: near the ground or a station, the ship levels itself when the player doesn't steer
    int32_t atmosphere_auto_right = 0;
    int32_t wheel_use = 0;           // what the mouse wheel does: OP_WHEEL_VIEW and the other values below
    int32_t twist_sensitivity = 10;  // turning the joystick about its own axis; 0 switches it off
    int32_t twist_dead_zone = 50;
    int32_t wheel_sensitivity = 50;  // 0 switches the mouse wheel off
    int32_t unused3 = 100;
    int32_t speed_turn_rate = 0;      // per cent: how much high speed slows the turning of the ship
    int32_t double_click_time = 500;  // milliseconds that may lie between the clicks of a double click
    // 0: the mouse steers unless the player holds the right button; 1: the mouse steers only while the
    // player holds the right button
    int32_t right_click_control = 0;
};
static_assert(sizeof(OPT_input_options) == 136);

// Values of OPT_input_options::control_method
enum {
    OP_MOUSE_PITCH_ROLL,
    OP_MOUSE_PITCH_YAW,
    OP_MOUSE_FLY_TO_POINTER,
    OP_MOUSE_SCROLLING,
    OP_JOYSTICK_PITCH_ROLL,
    OP_JOYSTICK_PITCH_YAW,
    OP_JOYSTICK_PITCH_ROLL_YAW,
};
// Values of OPT_input_options::wheel_use
enum { OP_WHEEL_VIEW, OP_WHEEL_THROTTLE, OP_WHEEL_ROLL_YAW };

// How the game's windows look, and how long two of them are shown. Saved as user/window.sav. Colours are
// 0x00RRGGBB. If the top byte is 0xFE, the area isn't filled with the colour: the picture below is darkened
// and tinted with it.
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
    uint32_t no_colour = 0xffffffff;  // means "don't fill": used for panes without a background
    int32_t darkening = 31;           // per cent of light that the picture below a window keeps; 0: black
    uint32_t error_fill = 0xfec00000;
    int32_t error_seconds = 2;  // how long an error window is shown; 0: error windows are never shown
    // Seconds for which the window SALVAGE STATEMENT is shown, at least 15; 0: it is never shown
    int32_t message_seconds = 2;
    int32_t large_pointer = 0;  // 1: large mouse pointer
    int32_t plain_font = 0;     // 1: thin letters, 0: bold letters
};
static_assert(sizeof(OPT_window_options) == 64);

// The player's other settings: what is drawn and in how much detail, the language, and how hard the game is.
// Saved as user/user.sav.
struct OPT_user_options {
    int32_t version = 3;
    char ship_skin[200] = "none1234";                      // path of the bitmap that covers the player's ship
    float min_vegetation_size = 12, min_animal_size = 12;  // pixels: smaller plants and animals aren't drawn
    int32_t ambient_level = 64;                            // light that falls everywhere, 0 to 255
    float nebula_factor = 0.45f, nebula_lighting = 0.52f;  // 0 to 1; their product brightens the nebula
    int32_t animated_adverts = 1;

    // How many faces of the surface get their plants in one frame
    int32_t vegetation_create = 20'000;    // trees
    int32_t near_vegetation_create = 300;  // small plants near the player
    int32_t grass_faces = 50;
    int32_t asteroid_create = 20'000;  // faces of a planet's ring that are filled with asteroids in one frame

    int32_t always_one = 1;  // set to 1 whenever the file is read; has no effect
    int32_t waves = 1;       // waves on coasts. Always off: set to 0 after the file has been read

    // No window offers these six settings: only an edited file can switch them on.
    int32_t grass = 0;            // grass, flowers and stones on the ground
    int32_t repair_always = 0;    // the player's ship is repaired in every frame
    int32_t no_surface_push = 0;  // ships aren't pushed out of the ground
    int32_t free_jumps = 0;       // 1: jumps need no fuel and have no limit of distance; 2: only no fuel
    int32_t destroy_key = 0;      // the Delete key destroys the targeted ship, Insert damages it
    int32_t any_rank = 0;         // the player gets contracts whatever their rank

    int32_t engine_volume = 11;  // has no effect
    int32_t unused[2] = {0, 600};
    int32_t fractal_texture_create = 10'000;  // pixels of the ground's texture that are painted in one frame
    int32_t near_planet_texels = 5'000;  // pixels of a near planet's texture that are painted in one frame
    // 1: these textures are 1024 pixels wide and high; 0: 512
    int32_t large_planet = 0, large_near_planet = 0, large_atmosphere = 0;
    // 1: finer textures for the ground near the player. -1 (the player has never chosen) means 0.
    int32_t surface_detail = -1;
    int32_t large_nebula = 0;  // 1: the nebula's texture is 1024 pixels wide and high; 0: 512
    // 1: the ground shows its fine structure from any height, 0: only from low heights. -1 becomes 1 when the
    // file is read.
    int32_t high_altitude_detail = -1;
    char language[32] = "";  // name of a folder in language/; empty for the built-in English
    int32_t passive_aliens = 0, passive_pirates = 0;  // 1: they don't attack the player
    int32_t render_clouds = 1;
    int32_t arcade_mode = 0;  // 1: the camera follows behind the player's ship
    // How far the camera of the arcade mode is above and behind the ship, 1 to 100
    int32_t arcade_height = 50, arcade_distance = 40;
    float speed_multiplier = 1;  // factor for the speed of all ships and shots, 0.5 to 3
};
static_assert(sizeof(OPT_user_options) == 380);

extern OPT_video_options op_video_options;
extern OPT_input_options op_input_options;
extern OPT_window_options op_window_options;
extern OPT_user_options op_user_options;

// These functions return what the player has set, even if no joystick is plugged in. di_stick_steers and
// di_lever_sets_speed also check that there is a joystick.
bool op_uses_joystick();
bool op_joystick_sets_speed();

// ---- the options menu (options/options_win.h)
extern uint8_t op_options_active;  // 1 while the menu is open: the game is paused, other windows get no input
extern int32_t op_quit_request;    // set this to 1 to end the program before the next frame
extern int32_t op_mode_index;  // index of the current display mode in d3d_list_modes; -1 if it isn't listed
