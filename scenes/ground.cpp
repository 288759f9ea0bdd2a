#include "scenes/ground.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/options.h"
#include "device/picture/painted_slots.h"
#include "galaxy/jump.h"
#include "planets/texture/texture_utility.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "render/render.h"
#include "scenes/galaxy.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "scenes/patience.h"
#include "ships/hw_move.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"
#include "surface/fractal_sites.h"
#include "weapons/particles.h"

constexpr double DEGREE = MT_PI / 180;

PLT_planet* scene_enter_ground(int hip, int body) {
    const int star = scene_find_star(hip);
    if (star < 0) return nullptr;
    sl_jump_to_solar_system(star, SL_VISIT, 0);
    if (body < 0 || body >= pl_planet_count || !fr_has_ground(pl_planets[body])) return nullptr;
    scene_remove_other_ships();
    scene_fly_beside(body);  // also takes the ship out of its dock
    sl_jump_to_planet(pl_planets[body]);
    nv_centre_origin();  // positions are exact only near the origin
    fr_load_fractal(pl_planets[body]);
    return fr_planet;
}

MTT_vector scene_det_up(const Ground_place& place) {
    const double latitude = place.latitude * DEGREE, longitude = place.longitude * DEGREE;
    return fr_det_world_direction(*fr_fractal_poly,
                                  {float(cos(latitude) * cos(longitude)), float(-sin(latitude)),
                                   float(cos(latitude) * sin(longitude))});
}

static MTT_vector det_north(const Ground_place& place) {
    return scene_det_up({place.latitude + 90, place.longitude});
}

void scene_hold_ship(const Ground_place& place, double altitude, double pitch) {
    const MTT_vector position =
        mt_add_vector(fr_planet->object->position, scene_det_up(place), fr_planet->radius + altitude);
    // "Up" at a place 90 degrees farther north is "north" here; 180 degrees farther it is "down".
    constexpr double NORTH = 90, DOWN = 180;
    const MTT_vector ahead = scene_det_up({place.latitude + NORTH + pitch, place.longitude});
    const MTT_vector belly = scene_det_up({place.latitude + DOWN + pitch, place.longitude});
    scene_place_ship(position, ahead, belly);
}

void scene_set_sun(const Ground_place& place, double degrees_high) {
    const MTT_vector up = scene_det_up(place), &centre = fr_planet->object->position;
    MTT_vector right;
    mt_cross_product(det_north(place), up, right);
    const MTT_vector to_sun =
        mt_add_vector(mt_scale_vector(right, cos(degrees_high * DEGREE)), up, sin(degrees_high * DEGREE));
    MTT_vector& sun = pl_planets[0].object->position;
    rn_sun_position = sun = mt_add_vector(centre, to_sun, mt_det_distance(sun, centre));
}

void scene_build_ground() {
    // Ground that is already being built may be for an earlier position of the ship, so it is completed
    // first.
    if (fr_fractal_state != FR_PHASE_CYCLE_START) fr_complete_fractal_state();
    fr_complete_fractal_state();
}

double scene_det_ground_level(const Ground_place& place) {
    scene_hold_ship(place, 0);
    scene_build_ground();
    float altitude;
    fr_det_pos_altitude(hwsh_player().object->position, altitude);
    // The ship is at altitude 0, so its height above the ground is minus the ground's altitude. Bodies of
    // rock have no sea.
    return pl_is_rock(fr_planet_type) ? -altitude : std::max(-altitude, 0.0f);
}

void scene_view_ground(const Ground_place& place, double height, double pitch, double sun) {
    scene_hold_ship(place, scene_det_ground_level(place) + height, pitch);
    scene_set_sun(place, sun);
    scene_build_ground();
    scene_build_ground();  // a second time, because the small plants near the camera aren't complete yet
    // Lets time pass, so that the picture shows mountains and eruptions of volcanoes at their full height:
    // new mountains rise over FR_GROWING_FRAMES frames, eruptions over 100 ticks.
    main_frame_count += FR_GROWING_FRAMES;
    constexpr int ERUPTION_TICKS = 100;
    for (int tick = 0; tick < ERUPTION_TICKS; ++tick) {
        pt_move_particles();
        frts_erupt_volcanoes();
    }
}

void scene_use_finer_ground() {
    op_user_options.surface_detail = 1;
    const int edge = op_video_options.surface_edge;
    for (const int slot : {BM_GROUND_CLOSE_UPS.first, BM_GROUND_CLOSE_UPS.last})
        txut_create_texture_map(edge, edge, BM_KEEP_PIXELS, TX_MAKE_TEXTURE, bm_textures[slot]);
}

// ---- the descent

// Each pixel of frame.pixels becomes the average colour of a square on the screen, `edge` pixels wide and
// high.
static void shrink_picture(Descent_frame& frame) {
    static std::vector<uint32_t> pixels;
    d3d_read_picture(pixels);
    const size_t edge = d3d_screen_width / SCENE_SMALL_WIDTH;
    for (size_t y = 0; y < SCENE_SMALL_HEIGHT; ++y)
        for (size_t x = 0; x < SCENE_SMALL_WIDTH; ++x)
            for (const int shift : {0, 8, 16}) {  // blue, green, red
                size_t sum = edge * edge / 2;     // half the divisor, to round the average
                for (size_t i = 0; i < edge * edge; ++i)
                    sum +=
                        pixels[(y * edge + i / edge) * d3d_screen_width + x * edge + i % edge] >> shift & 255;
                frame.pixels[y][x] |= uint32_t(sum / (edge * edge)) << shift;
            }
}

std::vector<Descent_frame> scene_descend(const Ground_place& place, double sun, double keeps) {
    const double ground = scene_det_ground_level(place), radius = fr_planet->radius;
    // The ship looks 10 degrees below the horizon, which is the lower the higher the ship is.
    const auto fly_at = [&](double height) {
        const double horizon_pitch = acos(std::min(radius / (radius + ground + height), 1.0)) / DEGREE;
        scene_hold_ship(place, ground + height, horizon_pitch + 10);
        scene_run_frames(1);
    };
    scene_set_sun(place, sun);
    // fr_load_fractal begins again without any ground, as for a ship that comes from space.
    fr_load_fractal(*fr_planet);
    scene_repeat_until([] { return bool(fr_surface_active); }, [&] { fly_at(2 * radius); });

    std::vector<Descent_frame> frames;
    for (double height = 2 * radius; height > 100; height *= keeps) {
        fly_at(height);
        scene_draw_world();
        frames.push_back({height, fr_shown_face_count, {}});
        shrink_picture(frames.back());
    }
    return frames;
}

// ---- the landing

void scene_hover(const Ground_place& place, double height) {
    const double altitude = scene_det_ground_level(place) + height;
    // The game builds the ground around the ship again and again. fr_cycle_count says how often it has done
    // so.
    const uint32_t cycles_before = fr_cycle_count;
    scene_repeat_until([cycles_before] { return fr_cycle_count != cycles_before; },
                       [&] {
                           scene_hold_ship(place, altitude);
                           scene_run_frames(1);
                       });
    scene_hold_ship(place, altitude);
}

static std::vector<Landing_step> landing_steps;
static int landing_frame;  // frames since the player has pressed the key for landing

static void note_mode(int mode) {
    if (mode == (landing_steps.empty() ? HWSH_BY_HAND : landing_steps.back().mode)) return;
    landing_steps.push_back({landing_frame, mode, int(sc_screen_mode), sc_view_mode, hwsh_player().altitude});
}

static void run_landing_frame() {
    scene_run_frames(1);
    const int mode = hwsh_player().mode;
    // A landing begins with the mode HWSH_LANDING, in which the ship stops and levels out. If the ship is
    // already at rest and level, this mode begins and ends within one frame, and the ship has the next mode
    // when the frame is over. Notes HWSH_LANDING in this case, too.
    if (landing_steps.empty() && mode == HWSH_LAND_LOWERING_GEAR) note_mode(HWSH_LANDING);
    note_mode(mode);
    ++landing_frame;
}

std::vector<Landing_step> scene_land_and_take_off() {
    constexpr int PATIENCE = 20'000, STAY = 100;  // frames
    const HWSHT_ship& ship = hwsh_player();
    const auto stands = [&] { return hwsh_mode_within(ship.mode, HWSH_LANDED, HWSH_LANDED_AT_CITY); };
    landing_steps.clear();
    landing_frame = 0;
    Hand hand = {run_landing_frame};  // each key press also runs some frames
    hand.key(SDL_SCANCODE_D);
    if (landing_steps.empty()) return {};
    while (!stands() && landing_frame < PATIENCE) run_landing_frame();
    for (int i = 1; i < STAY; ++i) run_landing_frame();
    hand.key(SDL_SCANCODE_U);
    while (ship.mode != HWSH_BY_HAND && landing_frame < PATIENCE) run_landing_frame();
    return landing_steps;
}
