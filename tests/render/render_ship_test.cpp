// Drawing ships: which components are drawn, and with how few changes of state.
#include "render/render_ship.h"

#include <set>

#include "base/last_error.h"
#include "device/input/pointer.h"
#include "device/picture/bmp.h"
#include "frame/init_designs.h"
#include "player/screen_camera.h"
#include "render/projection.h"
#include "render/render.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship.h"
#include "support/picture.h"
#include "support/states.h"
#include "weapons/sys_weapon_design.h"

struct render_ship : Picture {
    static inline SDSHT_ship design;  // an armed ship of the type with most components

    static void SetUpTestSuite() {
        open(1280, 1024);
        mt_init_tables();
        in_create_poly_defs();
        bm_load_bmp_files();
        rn_init();
        hwsh_create_pools();
        sd_init_design_library();
        sdwd_init();
        mt_reseed(1);
        sdshwn_ship_type = 27;
        sdsh_create_ship();
        design = sdsh_ship_temp.ship;
        constexpr int WEAPON_GRADE = 3;
        constexpr bool ALIEN = false;
        sdshwp_fit_ship_weapons(design, WEAPON_GRADE, ALIEN);
    }
    void SetUp() override {
        Picture::SetUp();
        for (int i = 0; i < 3; ++i) hwsh_ships[i] = {};
        d3d_clear_picture(0);
        d3d_set_view_transform({}, 0, 0, 0);
        d3d_set_proj_transform();
        d3d_enable_light(true);
    }
    // rnsh_render_info_ship draws a ship and makes one of its components glow, or none of them.
    static constexpr int NONE_MARKED = -1;

    // Returns how many components of the ship have these types.
    static int count_components(uint32_t first_type, uint32_t last_type) {
        int n = 0;
        for (uint32_t i = 0; i < design.comp_count; ++i)
            n += design.comps[i].type >= first_type && design.comps[i].type <= last_type;
        return n;
    }
    // Draws the ship at this speed and returns the number of draw calls.
    static int count_draws_at_speed(float speed) {
        const uint32_t before = d3d_counts.draws;
        rnsh_render_comp_ship(design, {0, 0, 600}, 0, 0, 0, 0, speed);
        return int(d3d_counts.draws - before);
    }
};

TEST_F(render_ship, each_component_is_drawn_and_flames_only_when_they_burn) {
    const int hull = count_components(0, SDSH_FLAME - 1);  // all components but the flames
    EXPECT_EQ(count_draws_at_speed(0), hull);
    EXPECT_EQ(count_draws_at_speed(5), hull + count_components(SDSH_FLAME, SDSH_BOOSTER_FLAME));
    EXPECT_EQ(count_draws_at_speed(-5), hull + count_components(SDSH_RETRO_FLAME, SDSH_RETRO_FLAME));
    SDSHT_ship_comp& engine = design.comps[0];
    ASSERT_EQ(engine.type, uint32_t(SDSH_ENGINE));
    engine.damage = engine.damage_limit;
    EXPECT_EQ(count_draws_at_speed(5), hull + count_components(SDSH_FLAME, SDSH_BOOSTER_FLAME) - 2)
        << "the engine and its flame aren't drawn";
    engine.damage = 0;
}

TEST_F(render_ship, a_marked_component_glows) {
    int fuselage = 0;
    while (design.comps[fuselage].type != SDSH_FUSELAGE) ++fuselage;
    const auto brightness = [](int marked) {
        d3d_clear_picture(0);
        rnsh_render_info_ship(design, {0, 0, 600}, 270'000, 0, 0, marked);  // the ship is seen from above
        return picture_pixel(640, 512) & 0xff;
    };
    EXPECT_GT(brightness(fuselage), brightness(NONE_MARKED) + 50);
}

TEST_F(render_ship, an_invisible_ship_is_logged_only_if_its_models_are_missing) {
    // Draws the ship and returns whether that has logged an error.
    const auto is_logged = [](SDSHT_ship& ship) {
        rnsh_render_info_ship(ship, {0, 0, 600}, 0, 0, 0, NONE_MARKED);
        return std::string(ut_last_error()).starts_with("Rendering Ship - No Poly");
    };
    static SDSHT_ship copy = design;
    for (SDSHT_ship_comp& comp : copy.comps) comp.damage = comp.damage_limit;
    EXPECT_FALSE(is_logged(copy)) << "all components are destroyed, so there is nothing to draw";
    for (SDSHT_ship_comp& comp : copy.comps) comp.mesh = INT_NO_MODEL;
    EXPECT_TRUE(is_logged(copy));
}

// Changing drawing states takes time. So a ship sets a new position for each draw call and new vertices for
// each model, but changes few textures, and sets the render states only twice: for the hull and for the
// flames.
TEST_F(render_ship, drawing_a_ship_changes_few_states) {
    d3d_set_render_state(D3D_FOG, 1);
    const D3DT_states before = d3d_states();
    count_draws_at_speed(5);
    EXPECT_TRUE(states_are_as_before(before));
    // states_are_as_before doesn't compare the light, which must stay as the caller has set it.
    EXPECT_EQ(memcmp(&before.light, &d3d_states().light, sizeof before.light), 0);
    const uint32_t changes = d3d_counts.state_changes;
    const int drawn = count_draws_at_speed(5);
    std::set<int32_t> models;
    for (uint32_t i = 0; i < design.comp_count; ++i) models.insert(design.comps[i].mesh);
    constexpr int TEXTURES = 3;  // skin, engines and guns
    constexpr int STATES = 14;   // render states that are set for the hull, and as many for the flames
    const int positions_and_models = drawn + int(models.size());
    EXPECT_LE(int(d3d_counts.state_changes - changes), positions_and_models + TEXTURES + 2 * STATES);
}

// Puts a ship into this slot of hwsh_ships, at this position. All ships here have the same design.
static void put_ship(int slot, const MTT_vector& position) {
    hwsh_ships[slot].object = &in_polygons[slot];
    in_polygons[slot] = {};
    in_polygons[slot].in_use = 1;
    in_polygons[slot].position = position;
    hwsh_ships[slot].ship = render_ship::design;
    hwsh_ships[slot].radius = render_ship::design.size;
}

TEST_F(render_ship, ships_ahead_are_drawn_but_not_the_players_ship_from_inside) {
    rn_view = {.left = 0, .right = 1280, .top = 0, .bottom = 1024, .focal_length = 1100, .in_window = false};
    sc_camera_pos = {1'000, 0, 0};
    put_ship(0, sc_camera_pos);     // the player's ship, around the camera
    put_ship(1, {1'000, 0, 900});   // a ship ahead, under the mouse pointer
    put_ship(2, {1'000, 0, -900});  // a ship behind the camera
    hwsh_ships[1].ship.skin = 45;   // any texture slot
    ct_cursor_x = 640, ct_cursor_y = 512;
    in_mouse_sel_count = 0;
    const D3DT_states before = d3d_states();
    // Draws all ships and returns the number of draw calls.
    const auto count_all_draws = [] {
        const uint32_t count = d3d_counts.draws;
        rnsh_render_ships();
        rnsh_render_flames();
        return int(d3d_counts.draws - count);
    };
    const int one = count_all_draws();  // only the ship ahead is drawn
    EXPECT_TRUE(states_are_as_before(before));
    EXPECT_EQ(one, count_components(0, SDSH_FLAME - 1)) << "all components but the flames";
    ASSERT_EQ(in_mouse_sel_count, 1);
    EXPECT_EQ(in_mouse_sel_objects[0].slot, 1);
    EXPECT_NEAR(hwsh_ships[1].ship.comps[0].world_position.z, 900 + design.comps[0].position.z, 0.01);

    sc_camera_pos.z = -2 * design.size;  // behind the player's ship
    EXPECT_EQ(count_all_draws(), 2 * one) << "the player's ship and the ship ahead";
    hwsh_ships[1].object->position.z = 100'000;  // so far away that small components are left out
    EXPECT_LT(count_all_draws(), one + one / 2) << "the player's ship and less than half of the other";
}
