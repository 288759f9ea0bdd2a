#include "screens/title.h"

#include <algorithm>
#include <cstring>

#include "base/options.h"
#include "device/picture/bmp_list.h"
#include "device/picture/init_screen.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "render/render.h"
#include "render/sys_design_alphabet_words.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_dock.h"
#include "ships/roles/hw_ship_introduction.h"
#include "ui/language.h"
#include "ui/render_dd.h"

namespace {
// Each ship appears large in the middle of the picture, and then glides to its place among the others.
struct Demo {
    const char* caption;
    uint32_t format;  // a single format, such as HWSH_ALIEN_FIGHTER
    int design;       // index in the list of designs of this format
    int32_t skin;     // texture slot
    // The position in the picture to which the ship glides, and the y position of its caption there. 0 is the
    // middle of the picture, 1 its right or lower edge.
    float x, y, caption_y;
};
}  // namespace
// clang-format off
static constexpr Demo DEMOS[] = {
    // caption         format          design  skin                           x      y      caption_y
    {"police",         HWSH_HUMAN_FREIGHTER, 0, BM_POLICE_SKIN_SLOT,          -0.6f, -0.35f, -0.2f},
    {"royal navy",     HWSH_HUMAN_FREIGHTER, 1, BM_NAVY_SKIN_SLOT,             0,    -0.35f, -0.2f},
    {"alien military", HWSH_ALIEN_FREIGHTER, 0, BM_ALIEN_NAVY_SKIN_SLOT,       0.6f, -0.35f, -0.2f},
    {"pirate",         HWSH_HUMAN_FREIGHTER, 2, BM_SHIP_SKIN_SLOT + 13,       -0.6f,  0.35f,  0.55f},
    {"trader",         HWSH_LARGE_FREIGHTER, 0, BM_SHIP_SKIN_SLOT + 2,         0,     0.35f,  0.55f},
    {"alien raider",   HWSH_ALIEN_FIGHTER,   1, BM_SHIP_SKIN_SLOT + 4,         0.6f,  0.35f,  0.55f},
};
// clang-format on
static constexpr int DEMO_COUNT = int(std::size(DEMOS));
static constexpr uint8_t WEAPON_GRADE = 3;  // the ships carry lasers and rail guns
// On the title screen, the camera is FULL_DISTANCE farther from the station than when the player is docked.
// When the player starts the game, the camera flies this distance, FLY_IN_STEP in each frame.
static constexpr float FULL_DISTANCE = 10'000, FLY_IN_STEP = 200;  // world units
static constexpr int NAME_FRAMES = 140;                            // duration of the phase SCIN_NAME

int32_t scin_phase;
static int32_t counter;             // frames since the present phase began; stays 0 while ships arrive
static bool started;                // the player has started the game: the camera flies in
static int demo_slots[DEMO_COUNT];  // the ships' slots in hwsh_ships, -1 if there was no room for a ship

static void next_phase() {
    ++scin_phase;
    counter = 0;
}

// ---- the ships

// Returns null if there was no room for the ship, or if the ship is gone: its slot may belong to another ship
// by now.
static HWSHT_ship* find_demo_ship(int demo) {
    HWSHT_ship* ship = demo_slots[demo] >= 0 ? &hwsh_ships[demo_slots[demo]] : nullptr;
    return ship && ship->object && ship->purpose == HWSH_INTRODUCTION ? ship : nullptr;
}

static void set_mode(HWSHT_ship& ship, uint8_t mode) {
    ship.mode = mode;
    ship.mode_ticks = 0;
}

static void send_to_wait(HWSHT_ship& ship) {
    ship.purpose = ship.first_purpose = HWSH_INTRODUCTION;
    set_mode(ship, HWSH_INTRO_WAITING);
    hwshin_intro_wait(ship);  // puts the ship behind the camera
}

static int scin_create_demo_ship(const Demo& demo) {
    constexpr const MTT_vector* NO_POSITION = nullptr;  // send_to_wait sets the position below
    constexpr HWSHT_ship* NO_TARGET = nullptr;
    const int slot = hwsh_generate_ship(NO_POSITION, demo.format, demo.design, WEAPON_GRADE, NO_TARGET);
    if (slot < 0) return -1;
    HWSHT_ship& ship = hwsh_ships[slot];
    ship.ship.skin = demo.skin;
    ship.object->x_angle = ship.object->y_angle = ship.object->z_angle = 0;
    ship.order_a_kind = ship.order_a_id = ship.order_b_kind = ship.order_b_id = ship.leg = HWSH_NOWHERE;
    // At this distance from the camera, the ship fills a quarter of the picture's height.
    const float depth = 4 * ship.ship.size / in_view_tangent;
    // Here land_normal holds the position to which the ship will glide, as the camera sees it. The field is
    // free, because these ships never land. At the distance 1, the camera sees IN_TAN30 to each side, and
    // in_view_tangent up and down.
    ship.land_normal = {demo.x * IN_TAN30 * depth, demo.y * in_view_tangent * depth, depth};
    send_to_wait(ship);
    return slot;
}

// Returns true when the ship has reached its place.
static bool scin_advance_demo_ship(HWSHT_ship& ship) {
    constexpr uint32_t SHOWN_TICKS = 60;
    if (ship.mode == HWSH_INTRO_WAITING) {
        set_mode(ship, HWSH_JUMPING_IN);  // when the jump has ended, the mode becomes HWSH_INTRO_SHOWING
        hwshin_intro_show(ship);          // puts the ship in the middle of the picture
    } else if (ship.mode == HWSH_INTRO_SHOWING && ship.mode_ticks > SHOWN_TICKS) {
        set_mode(ship, HWSH_INTRO_GLIDING);
    } else if (ship.mode == HWSH_INTRO_GLIDING && ship.mode_ticks >= HWSHIN_GLIDE_TICKS) {
        set_mode(ship, HWSH_INTRO_HOLDING);
    }
    return ship.mode == HWSH_INTRO_HOLDING;
}

// Breaks the ship up. Then repairs it, so that it can appear again.
static void scin_relaunch_demo_ship(HWSHT_ship& ship) {
    ship.speed = 0;  // at full speed its pieces would fly out of the picture
    hwshdm_destroy_all_components(ship, nullptr);
    ship.speed = ship.max_speed;
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship)) comp.damage = 0;
    const bool alien = ship.format >= HWSH_ALIEN_FREIGHTER;  // the formats of alien ships come last
    sdshwp_fit_ship_weapons(ship.ship, WEAPON_GRADE, alien);
    hwshdm_assess_repairs(ship);
    send_to_wait(ship);
}

static void break_ships_up() {
    constexpr int PAUSE = 50;  // frames until the next ship breaks up
    if (++counter >= PAUSE * (DEMO_COUNT + 1)) return next_phase();
    for (int i = 0; i < counter / PAUSE; ++i)
        if (HWSHT_ship* ship = find_demo_ship(i); ship && ship->mode == HWSH_INTRO_HOLDING)
            scin_relaunch_demo_ship(*ship);
}

static void move_ships_on() {
    for (int i = 0; i < DEMO_COUNT; ++i) {
        HWSHT_ship* ship = find_demo_ship(i);
        // If a ship doesn't exist, the phase in which it would appear ends immediately.
        if (scin_phase == SCIN_FIRST_SHIP + i && (!ship || scin_advance_demo_ship(*ship))) next_phase();
    }
    if (scin_phase == SCIN_BREAK_UP) break_ships_up();
}

// ---- 3D letters

static constexpr float HALF_LETTER = sdal_half_height;

// Only sets up the camera and the light for 3D letters. When the player starts the game, the camera flies to
// the station. The letters come nearer by `scale` times the distance that it has flown.
static void scin_draw_title(const MTT_vector& light, float scale) {
    sdal_prepare_scene(light);
    d3d_set_view_transform({0, 0, (FULL_DISTANCE - scin_title_distance) * scale}, 0, 0, 0);
}

// Returns how far a part of the name "corvane" must slide sideways, from the middle of the picture to its
// place in the whole name. The part begins at the index `first`.
static float det_slide_distance(const char* part, int first) {
    MTT_vector whole_letters[SDAL_LONGEST_WORD], part_letters[SDAL_LONGEST_WORD];
    sdal_layout_word("corvane", whole_letters, 0, 0);
    sdal_layout_word(part, part_letters, 0, 0);
    return whole_letters[first].x - part_letters[0].x;
}

// At first the name stands in two rows, "cor" and "vane", as in the picture that is shown while the game
// loads. Then the rows join to one word, which rises and moves away from the camera.
static void scin_draw_title_words() {
    constexpr int STILL = 40;  // frames until the rows begin to move
    const int frame = scin_phase == SCIN_NAME ? counter : NAME_FRAMES;
    const float progress = float(std::max(frame - STILL, 0)) / (NAME_FRAMES - STILL);  // 0 to 1
    const float depth = (40 + 80 * progress) / in_view_tangent;  // distance of the name from the camera
    const float rise = 10 * HALF_LETTER * progress;
    // "cor" and "vane" first slide sideways, until each letter is above or below its place in "corvane".
    // Shortly before the end of this slide, they begin to move to the same height. So no letter passes
    // through another.
    const double aside = mt_smooth_step(0, 0.7, progress);  // how far they have slid sideways: 0 to 1
    // How far their heights still differ: 1 until `progress` is 0.6, then it falls to 0.
    const double height = mt_smooth_step(1, 0.6, progress);
    const double half_gap = 1.2 * HALF_LETTER * height;
    const MTT_vector light = {0, -rise, -30};  // behind the camera, at the height of the name
    // When the camera flies to the station, the game's name hardly comes nearer.
    constexpr float FLIGHT_SCALE = 0.01f;
    scin_draw_title(light, FLIGHT_SCALE);
    sdal_draw_word("cor", det_slide_distance("cor", 0) * aside, -half_gap - rise, depth);
    sdal_draw_word("vane", det_slide_distance("vane", 3) * aside, half_gap - rise, depth);
}

static void draw_lit_word(const char* text, float x, float y, float depth) {
    constexpr float LIGHT_DISTANCE = 4'000;  // from the word towards the viewer
    constexpr float FLIGHT_SCALE = 1;
    scin_draw_title({x, y, depth - LIGHT_DISTANCE}, FLIGHT_SCALE);
    sdal_draw_word(text, x, y, depth);
}

// While the ship glides from the middle of the picture to its place, the caption stays below it.
static void scin_draw_role_caption(const Demo& demo, const HWSHT_ship& ship) {
    float progress = 1;  // 0 while the ship is in the middle of the picture, 1 when it is at its place
    if (ship.mode == HWSH_JUMPING_IN || ship.mode == HWSH_INTRO_SHOWING) progress = 0;
    if (ship.mode == HWSH_INTRO_GLIDING)
        progress = std::min(float(ship.mode_ticks) / HWSHIN_GLIDE_TICKS, 1.0f);
    // The gliding caption also moves away from the camera, and so gets smaller.
    const float depth = (15 + 35 * progress) * HALF_LETTER / in_view_tangent;
    draw_lit_word(demo.caption, progress * demo.x * IN_TAN30 * depth,
                  (progress * demo.caption_y * in_view_tangent + (1 - progress) * 0.2f) * depth, depth);
}

static void scin_draw_prompt(const char* text) {
    constexpr int STILL = 100, MOVING = 100;  // frames: the prompt stands still, then moves away
    const int moving_frames = std::clamp(counter - STILL, 0, MOVING);
    draw_lit_word(text, 0, 0, float(18 + moving_frames) * HALF_LETTER / in_view_tangent);
    if (++counter > STILL + MOVING) next_phase();
}

// ---- the screen

void scin_init_title() {
    sc_screen_mode = SC_TITLE;
    scin_phase = SCIN_NAME;
    counter = 0;
    started = false;
    scin_title_distance = FULL_DISTANCE;
    hwshdk_set_docked_view();
    // The positions of the title's ships are relative to this camera.
    scin_title_camera = {sc_camera_pos, {sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]}};
    for (int i = 0; i < DEMO_COUNT; ++i) demo_slots[i] = scin_create_demo_ship(DEMOS[i]);
}

void scin_start_game() {
    started = true;
}

static void fly_in() {
    scin_title_distance -= FLY_IN_STEP;
    if (scin_title_distance > 0) return;
    for (int i = 0; i < DEMO_COUNT; ++i)
        if (HWSHT_ship* ship = find_demo_ship(i)) hw_delete_ship(*ship);
    hwshdk_show_dock();
}

void scin_run_title() {
    const RNT_restore_states at_end;
    if (scin_phase == SCIN_NAME && ++counter >= NAME_FRAMES) next_phase();
    scin_draw_title_words();
    move_ships_on();
    if (scin_phase < SCIN_OPTIONS_PROMPT)
        for (int i = 0; i < DEMO_COUNT && SCIN_FIRST_SHIP + i <= scin_phase; ++i)
            if (const HWSHT_ship* ship = find_demo_ship(i)) scin_draw_role_caption(DEMOS[i], *ship);
    if (scin_phase == SCIN_OPTIONS_PROMPT)
        scin_draw_prompt("hit 'escape' for options");
    else if (scin_phase == SCIN_START_PROMPT)
        scin_draw_prompt("hit 'space' to start");
    if (scin_phase == SCIN_AGAIN) scin_phase = SCIN_FIRST_SHIP;
    if (started) fly_in();
}

void scin_draw_title_text() {
    const uint32_t colour = op_window_options.text;
    rndd_draw_text("V1.0", colour, 10, 20);
    if (scin_phase == SCIN_NAME) return;
    int y = d3d_screen_height / 6;
    for (const char* text : {ln_text("Hit 'SPACE' to Start"), ln_text("Hit 'ESCAPE' for Options")}) {
        rndd_draw_text(text, colour, (d3d_screen_width - int(strlen(text)) * wn_char_width) / 2, y);
        y += 2 * wn_char_height;
    }
}
