// The ship designer (the screen on which the player designs ships), used in the running game.
#include "designers/ship/ship_designer.h"

#include <gmock/gmock.h>

#include <cmath>

#include "base/system.h"
#include "designers/designers.h"
#include "device/picture/bmp_list.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/designers.h"
#include "scenes/hand.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "shipgen/sys_ship_part_design.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_designs.h"
#include "support/designers.h"
#include "support/files.h"
#include "support/models.h"

namespace {

SDSHT_ship_temp& design = sdsh_ship_temp;

// Controls of the window MAIN OPTIONS, written as "PANE:CONTROL": "0:6" is control 6 in pane 0. First the
// buttons, then the controls that have a value.
constexpr const char *REGENERATE = "0:6", *GENERATE = "0:7", *SAVE = "0:8", *LOAD = "0:9";
constexpr const char *NAME = "0:1", *TYPE = "0:2", *SKIN = "0:4", *TOP_SPEED = "0:15", *ACCELERATION = "0:16",
                     *DECELERATION = "0:17", *TURN_RATE = "0:21";

constexpr int SMALL_FIGHTER = 0, FREIGHTER = 3, FIGHTER = 8;  // types of hulls

struct ship_designer : Designer_test {
    void SetUp() override {
        sc_screen_mode = sc_det_docked_screen_mode();
        hand.key(SDL_SCANCODE_F6);
        ASSERT_EQ(sc_screen_mode, SC_SHIP_DESIGNER);
        scene_show_only(*sdshwn_main_win);
    }
    // Uses these controls of the window MAIN OPTIONS, one after the other.
    static void use(std::initializer_list<std::string> words) { Designer_test::use("MAIN OPTIONS", words); }
    using Designer_test::use;
    // Returns the whole record of the design, to compare it later.
    static std::string bytes() { return {reinterpret_cast<const char*>(&design), sizeof design}; }

    // Makes a trader, a police ship and a pirate of this design. Returns the greatest speed that they reach
    // in 600 frames. `format` is the kind of ship, such as HWSH_HUMAN_FIGHTER.
    static float det_top_speed(const char* name, uint32_t format) {
        // For each format (human fighters, alien freighters and so on) the game has a list of designs, from
        // which it makes ships. Replaces the first design in the list of this format.
        constexpr int DESIGN = 0, WEAPON_GRADE = 1;
        SDSHT_ship& replaced = hwsh_ship_database->lists[hwsh_det_design_list(format)][DESIGN];
        sdsh_free_ship_poly_defs(replaced);
        scene_remove_other_ships();
        hwsh_load_design(name, format, replaced);
        scene_fly_beside();
        const MTT_vector near = {0, 0, 2'000};
        std::vector<const HWSHT_ship*> ships;
        for (const int32_t purpose : {HWSH_SYSTEM_TRADE, HWSH_POLICE, HWSH_PIRATE}) {
            const int slot = hwsh_generate_ship(&near, format, DESIGN, WEAPON_GRADE, nullptr);
            EXPECT_GT(slot, 0);
            hwsh_ships[slot].purpose = purpose;
            ships.push_back(&hwsh_ships[slot]);
        }
        float top = 0;
        for (int frame = 0; frame < 600; ++frame) {
            scene_run_frames(1);
            for (const HWSHT_ship* ship : ships) {
                if (!ship->object) continue;
                EXPECT_TRUE(std::isfinite(mt_vector_length(ship->object->position)));
                top = std::max(top, float(ship->speed));
            }
        }
        return top;
    }
};

}  // namespace

// While the player types the name, the letters V, M and S must not open or close windows, and the blank must
// not pause the game.
TEST_F(ship_designer, a_fighter_can_be_named_saved_and_loaded) {
    use({set(TYPE, FIGHTER), GENERATE});
    int x, y;
    constexpr int NAME_FIELD = 1;
    ASSERT_TRUE(scene_reach_control(*sdshwn_main_win, 0, NAME_FIELD, x, y));
    hand.click(x, y);
    hand.type("vms 1");
    hand.key(SDL_SCANCODE_RETURN);
    EXPECT_STREQ(design.ship.name, "vms 1");
    EXPECT_TRUE(sdshwn_view_win->hidden && sdshwn_ship_win->hidden && !sdshwn_main_win->hidden && !ct_paused);
    use({set(TOP_SPEED, 9), SAVE});
    EXPECT_TRUE(ds_error_win->hidden);
    EXPECT_EQ(sdsh_det_ship_file_char("ship_temps/sdsh_vms 1.temp").format, int32_t(HWSH_HUMAN_FIGHTER));

    use({GENERATE, set(NAME, "vms 1"), LOAD});
    EXPECT_EQ(design.ship.max_speed, 9);
    hand.key(SDL_SCANCODE_F6);  // leaves the designer
    EXPECT_EQ(sc_screen_mode, sc_det_docked_screen_mode());
}

TEST_F(ship_designer, keys_open_and_close_windows_and_return_rebuilds_the_ship) {
    // V opens the view, S the details of the ship, and M closes the main window.
    for (SDL_Scancode key : {SDL_SCANCODE_V, SDL_SCANCODE_M, SDL_SCANCODE_S}) hand.key(key, 3);
    EXPECT_TRUE(!sdshwn_view_win->hidden && !sdshwn_ship_win->hidden && sdshwn_main_win->hidden);
    use("FUSELAGE 1 ( MAIN)", {"0:16=300"});  // much larger, but the ship isn't built again yet
    EXPECT_LT(design.hull_radius, 150);
    hand.key(SDL_SCANCODE_RETURN);
    EXPECT_GT(design.hull_radius, 150);
}

TEST_F(ship_designer, errors_are_reported_and_do_not_change_the_design) {
    write_text("ship_temps/sdsh_short.temp", "short");
    // A file is first written under a temporary name. Here a folder already has the temporary name for the
    // ship "blocked", so saving this ship must fail.
    std::filesystem::create_directories(sy_temporary_path("ship_temps/sdsh_blocked.temp"));
    const struct {
        const char *name, *button, *message;
    } cases[] = {{"", SAVE, "Refused Ship name \"\""},
                 {"../up", SAVE, "Refused Ship name"},
                 {"blocked", SAVE, "Unable to open"},
                 {"missing", LOAD, "Unable to open"},
                 {"short", LOAD, "too short"}};
    for (const auto& c : cases) {
        use({set(NAME, c.name)});
        const float radius = design.hull_radius;
        const int models = count_models();
        ds_error_win->hidden = 1;
        use({c.button});
        EXPECT_NE(scene_list_error(*ds_error_win).find(c.message), std::string::npos) << c.name;
        EXPECT_EQ(design.hull_radius, radius);
        EXPECT_EQ(count_models(), models);
    }
    design.fuselage.segments = 2;  // a solid needs three sides, so this ship must not be saved
    use({set(NAME, "flat"), SAVE});
    EXPECT_FALSE(std::filesystem::exists("ship_temps/sdsh_flat.temp"));
}

TEST_F(ship_designer, speeds_are_rounded_only_in_the_window_ship_details) {
    use({set(TOP_SPEED, "12.34")});
    EXPECT_EQ(design.ship.max_speed, 12.34f);
    // In the window SHIP DETAILS, the control for the top speed rounds it up to tenths.
    for (const auto& [text, speed] : {std::pair{"12.34", 12.4f}, {"12.3", 12.3f}, {"12.4", 12.4f}}) {
        use("SHIP DETAILS", {set(TOP_SPEED, text)});
        EXPECT_EQ(design.ship.max_speed, speed);
    }
}

// A rotor that was switched off keeps turning, more and more slowly, until it rests at 0. Near the end it
// turns by a degree in each frame, and from 358 degrees it goes straight to 0.
TEST_F(ship_designer, a_rotor_turns_to_its_rest_position_and_stops) {
    design.ship.rotor_angle = 350'000;  // thousandths of a degree
    scene_run_frames(8);
    EXPECT_EQ(design.ship.rotor_angle, 358'000);
    for (int i = 0; i < 2; ++i) {
        scene_run_frames(1);
        EXPECT_EQ(design.ship.rotor_angle, 0);
    }
}

// Each part of the hull has the number of its profile (the line that is turned around an axis to make the
// part). Only some numbers have a profile: 10, 11, 15, 20, 21 and 30. Moving the slider by 1 leads to the
// next profile, moving it further to the profile with the nearest number.
TEST_F(ship_designer, the_slider_for_the_profile_skips_numbers_without_one) {
    use({set(TYPE, SMALL_FIGHTER), GENERATE});
    SDT_cyl_comp& part = design.fuselage4;
    ASSERT_EQ(part.type, -1) << "a small fighter doesn't have this part";
    const auto step = [&part](int by) {  // moves the slider and returns the new profile's number
        scene_set_control(scene_find_designer_window("FUSELAGE 4"), 0, 2, part.type + by);
        return part.type;
    };
    for (const int profile : {10, 11, 15, 20, 21, 30, 30}) EXPECT_EQ(step(1), profile);
    for (const int profile : {21, 20, 15, 11, 10, 10}) EXPECT_EQ(step(-1), profile);
    EXPECT_EQ(step(13), 21) << "23 has no profile";
    EXPECT_EQ(part.segments, 10) << "a new part gets usable settings";
    EXPECT_EQ(part.distortion, 0);
}

// The game loads ships with the same functions as the ship designer. Here it loads a good file and a damaged
// one, while the designer shows a freighter. The freighter must stay as it is.
TEST_F(ship_designer, ships_that_the_game_loads_do_not_change_the_design) {
    use({set(SKIN, 5), set(TYPE, FREIGHTER), GENERATE});
    const std::string before = bytes(), report = sdshwn_ship_info;
    const int models = count_models();
    write_text("ship_temps/sdsh_short.temp", "short");
    for (const char* name : {"Tern", "short"}) {
        static SDSHT_ship ship;
        hwsh_load_design(name, HWSH_HUMAN_FIGHTER, ship);
        EXPECT_EQ(ship.skin, BM_SHIP_SKIN_SLOT) << "skin 0, not skin 5 as in the designer";
        sdsh_free_ship_poly_defs(ship);
    }
    EXPECT_TRUE(bytes() == before);
    EXPECT_EQ(sdshwn_ship_info, report);
    EXPECT_EQ(count_models(), models);
    EXPECT_EQ(sdshwn_ship_type, FREIGHTER);
    use({set(SKIN, 0)});  // back to the skin with which the other tests begin
}

// Changes the length of the hull in the design of the player's ship. After a jump, the player's ship must
// have the new hull, but keep its damage and its weapons. So it must after loading a game that was saved
// before. A longer hull brings larger weapon mounts. On a shorter hull they stay large enough for their
// weapons. dock_point lies in the cockpit: the shorter the hull, the smaller its z.
TEST_F(ship_designer, a_changed_design_reaches_the_players_ship_by_a_jump_and_by_loading_a_game) {
    SDSHT_ship& own = hwsh_player().ship;
    own.comps[0].damage = 1;
    for (const bool longer : {false, true}) {
        const SDSHT_ship before = own;
        ASSERT_EQ(sv_save_game(SV_BY_PLAYER), 0);
        use({set(NAME, own.name), LOAD});
        for (float* length :
             {&design.fuselage.length, &design.fuselage.top_length, &design.fuselage.bottom_length})
            *length *= longer ? 4 : 0.5f;
        use({REGENERATE, SAVE});
        ASSERT_EQ(design.ship.dock_point.z > before.dock_point.z, longer);
        const auto expect_new_hull = [&] {
            EXPECT_EQ(own.dock_point.z, design.ship.dock_point.z);
            EXPECT_EQ(own.comps[0].damage, 1u);
            ASSERT_EQ(own.comp_count, before.comp_count);
            for (uint32_t i = 0; i < own.comp_count; ++i)
                EXPECT_EQ(own.comps[i].position.z, design.ship.comps[i].position.z) << i;
            int larger = 0;
            for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) {
                EXPECT_EQ(own.mounts[i].weapon, before.mounts[i].weapon);
                EXPECT_GE(own.mounts[i].kind, before.mounts[i].kind);
                larger += own.mounts[i].kind > before.mounts[i].kind;
            }
            EXPECT_EQ(larger > 0, longer);
        };
        sl_jump_to_solar_system(gldb_find_hip_id(70'890), SL_VISIT, 0);  // any other star will do
        expect_new_hull();
        std::string text;
        ASSERT_EQ(ld_load_game(sv_last_path, text), 0) << text;
        expect_new_hull();
        hand.key(SDL_SCANCODE_F6);  // back to the designer
    }
}

// The lower side of a canopy is open. It is hidden in the cockpit if the canopy is narrower.
TEST_F(ship_designer, the_canopy_of_a_new_ship_is_closed_when_the_ship_is_built_again) {
    for (const int type : {SMALL_FIGHTER, FREIGHTER, FIGHTER}) {
        use({set(TYPE, type), GENERATE, REGENERATE});
        EXPECT_LT(design.canopy.width, design.cockpit.width[SDSH_MIDDLE]) << type;
    }
}

TEST_F(ship_designer, the_design_is_kept_while_the_player_is_elsewhere) {
    use({set(TYPE, FIGHTER), GENERATE, set(NAME, "mine"), set(TOP_SPEED, 9)});
    // Returns name and speed of the design, and a checksum of each component's model.
    const auto describe = [] {
        std::string text = design.ship.name + std::to_string(design.ship.max_speed);
        for (const SDSHT_ship_comp& comp : sdsh_comps(design.ship)) {
            const INT_d3d_poly_def* m = sp_find_model(uint16_t(comp.mesh));
            const uint64_t sum =
                m ? ut_add_to_checksum(0, m->vertices, size_t(m->vertex_count) * sizeof *m->vertices) : 0;
            text += " " + std::to_string(sum);
        }
        return text;
    };
    const std::string before = describe();
    const auto come_back = [&](const char* from) {  // opens the designer again and expects the same design
        hand.key(SDL_SCANCODE_F6);
        EXPECT_EQ(sc_screen_mode, SC_SHIP_DESIGNER);
        EXPECT_EQ(describe(), before) << from;
    };
    hand.key(SDL_SCANCODE_F5);  // leaves the designer
    come_back("flight");
    sl_jump_to_solar_system(gldb_find_hip_id(70'890), SL_VISIT, 0);  // any other star will do
    come_back("a jump");
    ASSERT_EQ(sv_save_game(SV_BY_PLAYER), 0);
    std::string text;
    ASSERT_EQ(ld_load_game(sv_last_path, text), 0) << text;
    come_back("loading a game");
}

TEST_F(ship_designer, a_ship_that_came_with_the_game_is_replaced_only_after_a_warning) {
    const std::string path = "ship_temps/sdsh_Tern.temp", tern = read_text(path);
    use({set(NAME, "Dragonfly"), LOAD, GENERATE, set(NAME, "Tern"), SAVE});
    EXPECT_THAT(ds_error_win->error_text, testing::HasSubstr("SAVE again"));
    EXPECT_TRUE(read_text(path) == tern);
    use({SAVE});
    EXPECT_FALSE(read_text(path) == tern);
    write_text(path, tern);
}

// A new design gets the speeds of the "Tern", the ship with which a player begins, whatever speeds the
// previous design had.
TEST_F(ship_designer, a_new_ship_has_the_speeds_of_the_tern_and_can_be_flown_by_others) {
    const auto speeds = [](const SDSHT_ship& ship) {
        return std::tuple(ship.max_speed, ship.max_acceleration, ship.max_deceleration, ship.turn_rate);
    };
    const auto first = speeds(design.ship);  // the speeds of the ship that the designer shows when it opens
    use({set(NAME, "Tern"), LOAD});
    const auto tern = speeds(design.ship);
    EXPECT_EQ(first, tern);
    use({set(TOP_SPEED, 0), set(TURN_RATE, 1), set(TYPE, FREIGHTER), GENERATE});
    EXPECT_EQ(speeds(design.ship), tern);
    use({set(NAME, "first"), SAVE});
    // A ship with this design must reach a good speed when the game flies it, too.
    EXPECT_GT(det_top_speed("first", HWSH_HUMAN_FREIGHTER), 5);
}

TEST_F(ship_designer, ships_that_were_saved_without_speeds_do_not_move) {
    use({set(TYPE, FIGHTER), GENERATE, set(NAME, "still"), set(TOP_SPEED, 0), set(ACCELERATION, 0),
         set(DECELERATION, 0)});
    design.ship.turn_rate = 0;  // the slider ends at 1, but files can have 0
    use({SAVE});
    EXPECT_EQ(det_top_speed("still", HWSH_HUMAN_FIGHTER), 0);
}
