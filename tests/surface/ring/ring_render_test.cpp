// How the asteroids of a ring look close up.
#include "surface/ring/ring_render.h"

#include "player/screen_camera.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "support/picture.h"
#include "support/ring.h"
#include "support/states.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/ring/asteroid_models.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"

// 400,000 units above the ring, near its outer edge.
constexpr Ring_place HIGH_ABOVE = {.across = 0.9, .longitude = 30, .height = 400'000};

// These tests look at pictures of 320 x 240 pixels.
struct ring_render : In_ring {
    static void SetUpTestSuite() {
        scene_start_game(320, 240);
        d3d_check_calls = true;
    }
    static std::vector<uint32_t> draw() {
        scene_draw_world();
        return picture_part(0, 0, 320, 240);
    }
};

// If the camera is 400,000 units above a ring (HIGH_ABOVE), the ring is drawn as a flat band, whether its
// asteroids are loaded or not. Otherwise the picture would jump at the moment when they are loaded.
TEST_F(ring_render, from_high_above_a_loaded_ring_looks_like_one_that_is_not_loaded) {
    scene_stay_in_ring(*saturn, HIGH_ABOVE);      // waits until the ring is loaded
    scene_hold_in_ring(*saturn, HIGH_ABOVE, 15);  // stays there, and looks 15 degrees down
    scene_set_sun_behind();
    // Put a moon in front of the planet. It must be drawn whether the ring is loaded or not.
    PLT_planet& moon = pl_planets[10];
    moon.object->position = mt_mix_vectors(sc_camera_pos, saturn->object->position, 0.5);
    const std::vector<uint32_t> shown = draw();
    fr_leave_fractal();  // unloads the ring
    EXPECT_TRUE(draw() == shown);
}

// Looks at the pixel in the middle of the picture, where the asteroid is.
TEST_F(ring_render, an_asteroid_is_drawn_until_it_bursts_and_again_after_its_buffer_is_lost) {
    FRRGT_asteroid& rock = nearest();
    scene_face_asteroid(rock, 4 * rock.size);
    scene_set_sun_behind();
    const std::vector<uint32_t> before = draw();
    const uint32_t middle = picture_pixel(160, 120);
    EXPECT_GT(middle >> 16, 50u);

    const D3DT_states states = d3d_states();
    frrg_render_fractal_planet();  // draws the asteroids, and all other objects of the scene
    EXPECT_TRUE(states_are_as_before(states)) << "the drawing states must stay as they were";
    fr_release_vb();  // releases the buffers of the asteroids; the next drawing must create them again
    EXPECT_TRUE(draw() == before);
    rock.destroyed = 1;
    draw();
    EXPECT_FALSE(picture_pixel_is(160, 120, middle));
}

// Asteroids get their colour from the ring, but blue, red or green stones would look wrong. Gives the whole
// ring one colour and looks at the colour of the asteroids that the game then makes.
TEST_F(ring_render, asteroids_take_brown_and_grey_from_the_ring_but_no_pure_colours) {
    const struct {
        uint32_t ring;  // colour of the ring
        bool stays;     // true: the asteroids have this colour, false: they are nearly grey
    } cases[] = {{0x090c38, false}, {0x50000d, false}, {0x7f1053, false}, {0x095b12, false},
                 {0x00596a, false}, {0x4e2913, true},  {0x4f3324, true},  {0x6c6c6c, true}};
    for (const auto& c : cases) {
        std::fill_n(frrg_ring_colours[0], FRRG_SHADES * FRRG_COLUMNS, c.ring);
        frrg_create_shaded_asteroid(0);
        const uint32_t colour = frrg_asteroid_db[0].large[0].mean_colour;
        if (c.stays) {
            // Asteroids are twice as bright as the ring.
            EXPECT_TRUE(picture_near(colour, 2 * c.ring, 28)) << std::hex << c.ring << ' ' << colour;
            continue;
        }
        const auto [least, greatest] = std::minmax({colour & 255, colour >> 8 & 255, colour >> 16 & 255});
        EXPECT_LT(greatest, 2 * least) << std::hex << c.ring << ' ' << colour;
    }
}

constexpr int16_t RAIL_GUN = 2, LASER = 15, MISSILE = 11;  // rows in the tables of guns and missiles

// Fires a weapon of the player's ship straight ahead.
static void fire(int16_t weapon) {
    HWSHT_ship& ship = hwsh_player();
    if (weapon == MISSILE) {
        ship.missile_racks[0].loaded = 1;
        ship.missile_racks[0].missiles[0] = MISSILE;
        ASSERT_EQ(hwms_create_missile(ship, 0), 0);
        return;
    }
    auto& mount = *std::ranges::find_if(ship.ship.mounts,
                                        [](const auto& m) { return hwgn_is_fixed(m) && m.weapon != -1; });
    mount.weapon = weapon;
    mount.position = {};
    constexpr MTT_vector* AHEAD = nullptr;
    constexpr int NO_TARGET = -1;
    ASSERT_EQ(hwgn_fire_slot(ship, mount, AHEAD, NO_TARGET, hwgn_det_angles(*ship.object)), 0);
}

// Draws the world and returns the mean red of the 10 x 10 pixels in the middle of the picture.
static int det_red() {
    scene_draw_world();
    int sum = 0;
    for (const uint32_t pixel : picture_part(155, 115, 165, 125)) sum += int(pixel >> 16 & 255);
    return sum / 100;
}

// A hit leaves glowing particles on the asteroid: with them, the middle of the picture must be redder than
// without them.
TEST_F(ring_render, hits_glow_on_the_surface_of_an_asteroid) {
    FRRGT_asteroid& rock = nearest();
    for (const int16_t weapon : {RAIL_GUN, LASER, MISSILE}) {
        scene_face_asteroid(rock, rock.size + 300);
        pt_clear_particles();
        ASSERT_NO_FATAL_FAILURE(fire(weapon));
        // Let the shot fly until it hits. Then remove it, so that only the particles are left.
        for (int tick = 0; tick < 100 && !pt_particle_count; ++tick) {
            hwgn_move_gun_fire();
            hwms_move_missiles();
        }
        for (int tick = 0; tick < (weapon == MISSILE ? 10 : 1); ++tick) pt_move_particles();
        hwgn_init_shots();
        hwgn_clear_sparks();
        const int with_hit = det_red();
        pt_clear_particles();
        EXPECT_GT(with_hit, det_red() + 40) << weapon;
    }
}

// Counts the draw calls for all asteroids in view: one for each near asteroid, and one for all distant ones
// together.
TEST_F(ring_render, all_distant_asteroids_are_drawn_with_one_call) {
    draw();
    // An asteroid counts as near if its radius in the picture is at least 8 pixels.
    const auto large =
        std::ranges::count_if(frrg_visible_asteroids, [](auto& v) { return v.screen_radius >= 8; });
    const auto distant = std::ssize(frrg_visible_asteroids) - large;
    ASSERT_GT(distant, 3) << "with only a few, the test would prove nothing";
    const uint32_t before = d3d_counts.draws;
    frrg_render_fractal_planet();  // draws the asteroids, and also ships, stations and so on
    const uint32_t with_asteroids = d3d_counts.draws - before;
    rn_render_scene_objects();  // draws the same without the asteroids
    const uint32_t without = d3d_counts.draws - before - with_asteroids;
    EXPECT_EQ(with_asteroids - without, large + 1);
}

// From high above, reflections show the ring only as a flat band. So they must take as many draw calls with
// the ring's asteroids as without them.
TEST_F(ring_render, reflections_from_high_above_show_the_ring_as_a_band) {
    scene_stay_in_ring(*saturn, HIGH_ABOVE);
    scene_hold_in_ring(*saturn, HIGH_ABOVE, 15);
    scene_set_sun_behind();
    const auto count_draws = [] {
        const uint32_t before = d3d_counts.draws;
        rn_render_env_map(sc_camera_pos, sc_camera_angles[0], sc_camera_angles[1]);
        return d3d_counts.draws - before;
    };
    const uint32_t loaded = count_draws();
    fr_leave_fractal();  // unloads the ring
    EXPECT_EQ(loaded, count_draws());
}

// Empties the list of visible asteroids and draws the surroundings that are mirrored in the hulls of ships.
// The list must then contain the asteroid ahead again.
TEST_F(ring_render, reflections_show_the_asteroids) {
    FRRGT_asteroid& rock = nearest();
    scene_face_asteroid(rock, 4 * rock.size);
    frrg_visible_asteroids = frrg_visible_asteroids.first(0);
    rn_render_env_map(sc_camera_pos, sc_camera_angles[0], sc_camera_angles[1]);
    EXPECT_EQ(std::ranges::count(frrg_visible_asteroids, &rock, &FRRGT_visible_asteroid::asteroid), 1);
}
