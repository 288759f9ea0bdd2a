// Explosions: their sparks, fragments, particles and sounds, and that all of these disappear again.
#include "weapons/explosion.h"

#include <algorithm>
#include <cmath>

#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "device/sound/sound_fx.h"
#include "galaxy/jump.h"
#include "render/render.h"
#include "ships/hw_ship_designs.h"
#include "support/stage.h"
#include "weapons/debris.h"
#include "weapons/debris_models.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"

struct explosion : Stage {};

// Counts all sparks, lines, particles and fragments.
static int count_effects() {
    const auto lines =
        std::count_if(in_lines, in_lines + RN_MAX_LINES, [](auto& line) { return line.in_use; });
    return hwgn_count_sparks() + int(lines) + pt_particle_count + hwex_count_fragments();
}

// Returns the drawable of the first fragment. Fragments are the pieces that an explosion flings out.
static RNT_poly_object& first_fragment() {
    return *std::find_if(in_polygons, in_polygons + RN_MAX_POLYGONS,
                         [](auto& o) { return o.in_use && o.type == RN_FRAGMENT; });
}

// A spark flies off in a random direction, at the speed of its kind. Here it also drifts along z, 10 times as
// fast. So along z, it flies at 9 to 11 times the speed of its kind.
TEST_F(explosion, a_spark_flies_and_fades_for_50_ticks) {
    hwex_create_spark({}, {0, 0, 10});
    play("ticks 49");
    ASSERT_EQ(hwgn_count_sparks(), 1);
    const RNT_line& line = *hwgn_gun_fire[0].line;
    const double speed_along_z = line.to.z / 49;
    EXPECT_NEAR(speed_along_z / hwgn_gun_fire[0].kind->speed, 10, 1.01);
    EXPECT_GT(line.from.z, line.to.z) << "`from` is the front end of the line";
    EXPECT_NEAR(line.u, 0.25 * 49 / 50, 1e-6) << "the texture gets darker from u = 0 to 0.25";
    play("ticks 1");
    EXPECT_EQ(count_effects(), 0);
}

TEST_F(explosion, a_fragment_fades_in_the_last_20_of_its_150_ticks) {
    // The fragment flies along z by one unit a tick.
    ASSERT_EQ(hwex_create_fragment({}, 0, 1, {0, 0, 1}, hwex_debris_models[0]), 0);
    const RNT_poly_object& fragment = first_fragment();
    play("ticks 129");
    EXPECT_EQ(fragment.mode, RN_OPAQUE);
    play("ticks 6");  // the fragment is 135 ticks old now, and has 15 left
    EXPECT_EQ(fragment.mode, RN_ALPHA_PERCENT);
    EXPECT_EQ(fragment.alpha_percent, 100 * 15 / 20);
    EXPECT_EQ(fragment.position.z, 135);
    play("ticks 14");
    EXPECT_TRUE(fragment.in_use);
    play("ticks 1");  // the 150th tick of the fragment
    EXPECT_FALSE(fragment.in_use);
}

// The fragments of an explosion need a texture and a kind, which says what they look like. A single fragment
// also needs a model.
TEST_F(explosion, explosions_have_fragments_only_with_a_texture_and_a_kind) {
    constexpr float SIZE = 20, SPEED = 0;
    constexpr uint16_t NO_TEXTURE = 0;
    hwex_create_explosion({}, {0, 0, 1}, SIZE, SPEED, NO_TEXTURE, HWEX_ROUGH_SHARDS, HWEX_SILENT);
    hwex_create_explosion({}, {0, 0, 1}, SIZE, SPEED, BM_STONE_SLOT, HWEX_NO_FRAGMENTS, HWEX_SILENT);
    EXPECT_EQ(hwex_create_fragment({}, 1, 1, {0, 0, 1}, INT_NO_MODEL), 1) << "1: no fragment was created";
    EXPECT_EQ(hwex_count_fragments(), 0);
    for (const HWEXT_fragment_kind kind : {HWEX_SMOOTH_SHARDS, HWEX_ROUGH_SHARDS, HWEX_SPLINTERS}) {
        hwex_clear_fragments();
        hwex_create_explosion({}, {0, 0, 1}, SIZE, SPEED, BM_STONE_SLOT, kind, HWEX_SILENT);
        EXPECT_GE(hwex_count_fragments(), 10) << kind;
    }
}

TEST_F(explosion, a_destroyed_ship_is_heard_once_and_gone_after_150_ticks) {
    // Adds a ship 300 units ahead of the player.
    play("ship Tern at 0 0 300 speed 5\nframes 1");
    sx_stop_all_sound_fx();  // so that only the sounds of the explosion are counted
    play("destroy ship 1");
    EXPECT_EQ(std::ranges::count_if(sx_sound_fx, [](auto& s) { return s.in_use && s.type == SX_EXPLOSION; }),
              1);
    EXPECT_EQ(hwgn_count_sparks(), HWGN_MAX_SPARKS);
    play("ticks 149");
    EXPECT_GT(pt_particle_count, 0);
    EXPECT_GT(hwex_count_fragments(), 500);
    play("ticks 1");
    EXPECT_EQ(count_effects(), 0);
}

// Blows a component off a ship. The component flies away as a fragment, and must show the skin of this ship.
// The texture stored in the model must not change, because other ships use this model, too.
TEST_F(explosion, a_part_that_flies_off_keeps_the_skin_of_its_ship) {
    constexpr int COWLING = 14;  // component of the ship "Tern"
    play("ship Tern at 0 0 300");
    HWSHT_ship& ship = hwsh_ships[1];
    const SDSHT_ship_comp& cowling = ship.ship.comps[COWLING];
    const uint16_t model_texture = sp_find_model(uint16_t(cowling.mesh))->texture;
    ship.ship.skin = BM_POLICE_SKIN_SLOT;
    hwex_explode_component(ship, {}, cowling);
    EXPECT_EQ(first_fragment().model, cowling.mesh);
    EXPECT_EQ(first_fragment().texture, BM_POLICE_SKIN_SLOT);
    EXPECT_EQ(sp_find_model(uint16_t(cowling.mesh))->texture, model_texture);
}

// A triangle of the model shows a part of the skin. Returns how uneven this part is: the standard deviation
// of the brightness (0 to 255) of its pixels.
static double det_contrast(const BMT_texture& skin, const INT_d3d_poly_def& model, int triangle) {
    constexpr int STEPS = 50;  // the pixels are read in a grid, with this many steps along each edge
    const uint16_t* corners = &model.indices[3 * triangle];
    const D3DT_vertex &a = model.vertices[corners[0]], &b = model.vertices[corners[1]],
                      &c = model.vertices[corners[2]];
    double count = 0, sum = 0, squares = 0;
    for (int i = 0; i <= STEPS; ++i)
        for (int j = 0; i + j <= STEPS; ++j) {
            const double u = a.u + (b.u - a.u) * i / STEPS + (c.u - a.u) * j / STEPS;
            const double v = a.v + (b.v - a.v) * i / STEPS + (c.v - a.v) * j / STEPS;
            const uint32_t pixel =
                skin.pixels[lround(v * (skin.height - 1)) * skin.width + lround(u * (skin.width - 1))];
            const double brightness = ((pixel >> 16 & 255) + (pixel >> 8 & 255) + (pixel & 255)) / 3.0;
            ++count;
            sum += brightness;
            squares += brightness * brightness;
        }
    return sqrt(squares / count - pow(sum / count, 2));
}

// Each face of a fragment shows a small part of the skin of the ship that has exploded. The brightness of
// this part must be fairly even in all skins.
TEST_F(explosion, fragments_of_a_ship_show_no_stripes) {
    constexpr double STRIPED = 36;  // contrast of stripes; rivets and camouflage have less
    const INT_d3d_poly_def& fragment = *sp_find_model(hwex_fragment_models[HWEX_ROUGH_SHARDS][0]);
    std::vector<std::string> paths = hwsh_list_ship_textures();
    for (const char* livery : {"police", "royal_navy", "alien_navy"})
        paths.push_back(std::string("textures/") + livery + ".bmp");
    static BMT_texture skin;
    for (const std::string& path : paths) {
        ASSERT_TRUE(bm_read_skin(path.c_str(), BM_KEEP_PIXELS, BM_NO_TEXTURE, skin));
        for (int face = 0; face < fragment.face_count; ++face)
            ASSERT_LT(det_contrast(skin, fragment, face), STRIPED) << path;
    }
}

// Fragments and ships are in the same pool of drawables, but fragments may not fill all of it.
TEST_F(explosion, many_explosions_leave_room_for_new_ships_and_a_jump_ends_them) {
    // Destroys 12 ships with cargo.
    for (int i = 1; i <= 12; ++i)
        play("ship Tern at 0 0 300\nsupply ship " + std::to_string(i) +
             " with 9 Ferrous Metals\ndestroy ship " + std::to_string(i));
    EXPECT_EQ(pt_particle_count, PT_MAX_PARTICLES);
    EXPECT_NEAR(hwex_count_fragments(), HWEX_FRAGMENT_DRAWABLES, 100);
    for (int i = 0; i < 50; ++i) ASSERT_TRUE(scene_add_ship("Tern", 0, {}));
    ASSERT_TRUE(hwex_debris[0].type) << "the destroyed ships have spilled their cargo";

    sl_jump_to_solar_system(sl_cur_star_id, SL_VISIT, 0);
    EXPECT_EQ(count_effects(), 0);
    EXPECT_TRUE(std::none_of(hwex_debris, hwex_debris + HWEX_MAX_DEBRIS, [](auto& d) { return d.type; }));
}

// A volcano throws particles up (here along x), each with 50 to 100 % of the speed 80. Particles have a
// random generator of their own, because the world's next random numbers must not depend on them.
TEST_F(explosion, volcanoes_throw_particles_upwards_without_using_the_worlds_random_draws) {
    const uint32_t state = mt_random_state;
    constexpr float VENT_RADIUS = 1'000, SPEED = 80;
    for (int i = 0; i < 200; ++i) pt_create_volcano_particle({}, VENT_RADIUS, {1, 0, 0}, SPEED);
    for (int i = 0; i < 10; ++i) pt_move_particles();
    EXPECT_EQ(mt_random_state, state);
    ASSERT_EQ(pt_particle_count, 200);
    for (int i = 0; i < 200; ++i) {
        const PTT_particle& p = pt_particles[i];
        // Gravity has slowed the particle by 1 in each of the 10 ticks. This was its velocity at the start.
        const MTT_vector thrown = p.velocity + MTT_vector{10, 0, 0};
        EXPECT_NE(p.kind, PT_FLASH) << "volcanoes throw up only fire and smoke";
        EXPECT_NEAR(mt_vector_length(thrown), 60, 20.01) << "from 40 to 80";
        EXPECT_GT(thrown.x / mt_vector_length(thrown), 0.965) << "within 15 degrees";
    }
}
