// Damaged, old and incomplete saved games. None may harm the running game, and as much as possible is still
// loaded.
#include "galaxy/exploration.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/galaxy_edit_load.h"
#include "scenes/editor.h"
#include "scenes/roles.h"
#include "screens/screen_win.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "structures/cities/city.h"
#include "support/saves.h"
#include "world/world.h"

namespace {

using damaged_saves = Saves;

// Returns how many of each gun, beam weapon and missile the ship has: fitted, in its racks and in its hold.
std::vector<int32_t> count_weapons(HWSHT_ship ship) {
    hwsh_stow_weapons(ship);
    std::vector<int32_t> counts;
    for (const int group : {EC_GUNS, EC_BEAMS, EC_MISSILES}) {
        const int32_t* goods = hwsh_find_goods(ship, group);
        counts.insert(counts.end(), goods, goods + EC_GROUP[group].used);
    }
    return counts;
}

// A case of the table below: the change as a text, and as a function that makes it in the saved game `s`.
#define HARM(change) #change, [](SVT_save_image & s) { change; }

// In each case, one value of the saved game is impossible: most are a little too large or too small.
TEST_F(damaged_saves, a_refused_file_changes_nothing_and_jump_checks_only_what_it_loads) {
    // The part of the file that is damaged. The button JUMP loads only the career, so it accepts a damaged
    // world.
    enum { WORLD, CAREER };
    const struct {
        int part;
        const char* name;
        void (*harm)(SVT_save_image&);
    } cases[] = {
        {CAREER, HARM(s.header.directory = -4)},
        {CAREER, HARM(s.directory[SV_SHIPS] = 17'000'000)},
        {WORLD, HARM(s.directory[SV_DEBRIS] = -1)},
        {CAREER, HARM(s.state.star = gl_star_count)},
        {WORLD, HARM(s.state.planet = s.state.planet_count)},
        {WORLD, HARM(s.state.ship_count = 0)},
        {WORLD, HARM(s.state.missile_count = 41)},
        {WORLD, HARM(s.state.far_cursor = 500)},
        {CAREER, HARM(++s.state.next_message)},
        {CAREER, HARM(s.state.offer_count = 201)},
        {CAREER, HARM(strcpy(s.designs.user.name, "../x"))},
        {WORLD, HARM(s.designs.counts[2] = 21)},
        {WORLD, HARM(s.ships[2].index = s.ships[1].index)},
        {WORLD, HARM(s.ships[1].design = 19)},
        {WORLD, HARM(s.ships[1].leader = 500)},
        {WORLD, HARM(s.ships[1].land_stage = FRBD_MAX_PADS)},
        {WORLD, HARM(s.ships[1].object.position.x = 2e11f)},
        {CAREER, HARM(s.ships[0].speed = NAN)},
        {CAREER, HARM(s.ships[0].skin = 53)},
        {CAREER, HARM(s.ships[0].goods[3] = -1)},
        {CAREER, HARM(s.ships[0].mounts[0].weapon = HWGN_GUN_COUNT)},
        {CAREER, HARM(s.ships[0].missile_rack_count = 6)},
        {CAREER, HARM(s.ships[0].missile_racks[0].mount = -1)},
        {CAREER, HARM(s.ships[0].missile_racks[0].mount = SDSH_MAX_MOUNTS - 1)},  // the ship has fewer mounts
        {WORLD, HARM((s.ships[0].mode = HWSH_DOCKED, s.ships[0].station = 29, s.ships[0].bay = 0))},
        {WORLD, HARM(s.missiles[0].row = HWMS_MISSILE_COUNT)},
        {WORLD, HARM(s.planets[1].cities[19].market.items[0].stock = -1)},
        {WORLD, HARM(s.debris[0].group = 21)},
        {WORLD, HARM(s.squadron[0].ship_index = -1)},
        {CAREER, HARM(s.contracts[0].dest_star = -1)},
        {CAREER, HARM(s.contracts[0].targets[0].state = MI_STATES)},
    };
    scene_begin_battle();
    const Image good = take_image(), bad = take_image();  // `bad` becomes a damaged copy of `good`
    const uint64_t sum = rec_det_world_sum();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.harm(*bad = *good);
        const char* path = write(*bad);
        EXPECT_EQ(load(path), "Damaged Save Game");
        std::string text;
        EXPECT_EQ(ld_check_file(path, LD_JUMP, text), c.part == CAREER);
        ASSERT_EQ(rec_det_world_sum(), sum);
    }
}

// The last part of the file says what the player has explored, with 4 bytes for each star. A game can be
// loaded even if this part is missing or too short, but not if more is missing.
TEST_F(damaged_saves, missing_old_and_short_files_are_refused_with_a_reason) {
    constexpr size_t SHORTEST = 16'323'848;  // bytes in the file before the part about explored stars
    gl_explore_db[1] = 0x55;
    const Image image = take_image();
    EXPECT_EQ(load("user/none.sav"), "Failed to open File");
    EXPECT_EQ(load(write(*image, 0)), "Error Loading File");
    // The button JUMP (LD_JUMP) loads only the player's ship and career, but also refuses so small a file.
    EXPECT_EQ(load(write(*image, 100), LD_JUMP), "File is too small ( 100 bytes)");
    EXPECT_EQ(load(write(*image, SHORTEST - 1)), "File is too small ( 16323847 bytes)");
    image->header.version = 2;
    EXPECT_EQ(load(write(*image)), "Incompatible Save Game Version");
    image->header.version = SV_VERSION;

    // The last part of this file has only 8 bytes, for the first two stars. All other stars are then as in a
    // new game, in which Tau Ceti is fully explored.
    constexpr int TAU_CETI = 8'102;
    gl_explore_db[1] = gl_explore_db[TAU_CETI] = 0;
    EXPECT_EQ(load(write(*image, SHORTEST + 8)), "");
    EXPECT_EQ(gl_explore_db[1], 0x55u);
    EXPECT_EQ(gl_explore_db[TAU_CETI], 0x7fff'ffffu);
}

// Values that are wrong but harmless are corrected, and the game is loaded.
TEST_F(damaged_saves, wrong_angles_texts_and_windows_are_corrected_and_sections_can_be_anywhere) {
    mg_add_message("Subject", "Sender", "Body");
    const Image image = take_image();
    image->ships[0].object.y_angle = -1;
    memset(image->messages[0].subject, 'x', sizeof image->messages[0].subject);
    for (SVT_saved_window& window : image->windows) window.x = window.width = INT32_MAX;
    image->views.ships[SV_SCANNER_VIEW].view.kind = 99;
    // The file consists of sections, and its directory says where each section begins. Moves the section with
    // the state of the game to another offset, which is odd: one byte after the beginning of the thumbnail.
    memcpy(image->thumbnail + 1, &image->state, sizeof image->state);
    image->directory[SV_GAME_STATE] = offsetof(SVT_save_image, thumbnail) + 1;
    image->state = {};
    ASSERT_EQ(load(write(*image)), "") << last_logged_error();
    EXPECT_EQ(player.object->y_angle, 359'999) << "thousandths of a degree";
    EXPECT_EQ(strlen(mg_messages[0].subject), 30u);
    EXPECT_LT(scwn_msg_win->x, d3d_screen_width);
    EXPECT_EQ(scwn_msg_win->width, scwn_msg_win->max_width);
    scene_run_frames(5);  // the loaded game must go on
}

// A saved game holds only the name of the design of the player's ship. When the game is loaded, the ship is
// built from the design file with this name. Its parts may now be others than those to which the saved
// weapons and damage belong. Then the weapons are in the hold.
TEST_F(damaged_saves, a_ship_whose_design_has_changed_loses_only_its_damage) {
    player.cash = 777;
    player.ship.comps[0].damage = 5;
    player.light_cannons[2] = player.heavy_cannons[2] = player.ordnance[2] = 3;
    const Image image = take_image();
    ASSERT_GT(player.missile_racks[0].loaded, 0u);
    const std::vector<int32_t> weapons = count_weapons(player);
    // If the design doesn't exist, the player gets a simple fighter, which is given the design's name.
    const char* no_such_design = "Lost";
    const char* other_design = (const char*)image->designs.lists[0][0].name;
    for (const char* name : {no_such_design, other_design})
        for (const LDT_button button : {LD_LOAD, LD_JUMP}) {
            strcpy(image->designs.user.name, name);
            ASSERT_EQ(load(write(*image), button), "");
            EXPECT_STREQ(player.ship.name, name);
            EXPECT_EQ(player.cash, 777);
            // `damage_total` would also count the empty mounts.
            for (const SDSHT_ship_comp& comp : sdsh_comps(player.ship))
                EXPECT_TRUE(comp.damage == 0 || sdsh_is_weapon(comp.type)) << comp.type;
            EXPECT_EQ(player.missile_racks[0].loaded, 0u);
            EXPECT_EQ(count_weapons(player), weapons);
            scene_run_frames(5);
        }
}

// With the system editor, players can add or move moons and stations. If an older saved game were loaded
// afterwards, stations and markets would be at the wrong bodies, or the player's ship inside a body. The
// button JUMP loads only the career, and enters the system as it is now.
TEST_F(damaged_saves, after_bodies_or_stations_were_edited_only_jump_accepts_the_file) {
    static const auto set_station = [](int body, bool present) {  // gives the body a station, or removes it
        GLEDT_details details = gled_get_details(gl_planets[body]);
        details.station = present;
        gled_set_details(gl_planets[body], details);
    };
    // Body numbers: a body with a station, a body without a station, and a gas giant. The player's ship is
    // near the gas giant.
    static int station, bare, giant;
    const struct {
        const char* edit;  // what the player changes in the editor
        void (*make)();    // makes this change
        bool loads;        // whether the saved game can still be loaded
    } cases[] = {
        {"none", [] {}, true},
        {"a name and a texture", [] { strcpy(gl_planets[1].name, "Home"), gl_planets[1].text_seed ^= 1; },
         true},
        {"another moon", [] { EXPECT_EQ(gled_add_moon(giant, 1, GLED_SMALL_ROCK), nullptr); }, false},
        {"another station", [] { set_station(bare, true); }, false},
        {"a station elsewhere", [] { set_station(station, false), set_station(bare, true); }, false},
        {"a larger planet",
         [] {
             GLEDT_details details = gled_get_details(gl_planets[giant]);
             details.radius = gled_det_limits(gl_planets[giant]).greatest_radius;
             gled_set_details(gl_planets[giant], details);
         },
         false},
    };
    constexpr int RANDOM_STAR = 8'102;  // has no file, unlike Sol: the game makes its system at random
    for (const int star : {gl_sol_index, gl_hip_index[RANDOM_STAR]}) {
        constexpr int TIME = 5;  // seconds; decides where the bodies stand, which doesn't matter here
        sl_jump_to_solar_system(star, SL_VISIT, TIME);
        const std::span bodies(pl_planets + 1, size_t(sl_planet_count_nomoons - 1));
        const auto find = [&](auto test) { return std::ranges::find_if(bodies, test)->body_id; };
        station = find([](const PLT_planet& b) { return b.station_slot != -1; });
        bare = find([](const PLT_planet& b) { return b.station_slot == -1; });
        giant = find([](const PLT_planet& b) { return pl_is_gas_giant(b.type) && gled_can_add_moon(b); });
        // Saves the game while the player's ship is just above the clouds of the gas giant. When the test
        // later makes this planet larger in the system editor, the saved position is inside the planet.
        player.object->position = pl_planets[giant].object->position;
        player.object->position.y -= 1.02f * pl_planets[giant].radius;
        scene_run_frames(2);
        const char* path = write(*take_image());
        const std::string file = "galaxy/systems/hip_" + std::to_string(sl_cur_hip_id) + ".txt";
        const std::string old_text = sy_file_exists(file.c_str()) ? read_text(file) : "";
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << star << ": " << c.edit);
            scene_open_editor(star);
            c.make();
            ASSERT_EQ(scene_edit("save"), "");
            const uint64_t sum = rec_det_world_sum();
            const std::string refusal = load(path);
            EXPECT_EQ(refusal, c.loads ? "" : "The system has been edited since.\nJUMP will take you there.");
            if (!c.loads) {
                EXPECT_EQ(rec_det_world_sum(), sum);
            }
            std::string text;
            EXPECT_EQ(ld_check_file(path, LD_JUMP, text), 0);
            // Undoes the edit.
            std::filesystem::remove(file);
            if (!old_text.empty()) write_text(file, old_text);
            gledld_load_system_files();
        }
        ASSERT_EQ(load(path, LD_JUMP), "");
        scene_run_frames(20);
    }
}

// Usually a game isn't loaded if the player's ship would be inside a planet: it means that the planet has
// been made larger in the system editor after the game was saved. But a ship can fly into a gas giant, which
// has no surface. A game that was saved there must be loaded.
TEST_F(damaged_saves, a_game_that_was_saved_inside_a_gas_giant_can_be_loaded) {
    constexpr uint32_t ANY_TIME = 5;
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, ANY_TIME);
    for (int body = 1; body < sl_planet_count_nomoons; ++body) {
        if (!pl_is_gas_giant(pl_planets[body].type)) continue;
        SCOPED_TRACE(pl_planets[body].name);
        scene_fly_beside(body);
        scene_run_frames(300);
        // Halfway between the planet's centre and its clouds
        player.object->position = pl_planets[body].object->position;
        player.object->position.y -= 0.5f * pl_planets[body].radius;
        scene_run_frames(2);
        EXPECT_EQ(load(write(*take_image())), "");
    }
}

// The button JUMP loads only the ship and career from a saved game. It must refuse a game that was saved
// while the player's ship exploded.
TEST_F(damaged_saves, jump_refuses_a_ship_that_is_exploding) {
    scene_fly_beside();
    for (auto& comp : player.ship.comps) comp.damage = comp.damage_limit;
    hwshdm_process_damage(player, nullptr);
    ASSERT_EQ(player.mode, HWSH_DESTROYED);
    scene_run_frames(5);
    const char* path = write(*take_image());
    in_restart_game();  // begins in a dock
    EXPECT_THAT(load(path, LD_JUMP), testing::HasSubstr("explodes"));
    EXPECT_EQ(player.mode, HWSH_DOCKED) << "the new game goes on";
}

// Makes 20 copies of a saved game, damages each copy at random and tries to load it. To try more copies, run
// `tools/inspect mangle`.
TEST_F(damaged_saves, random_damage_is_refused_or_harmless) {
    scene_begin_battle();
    constexpr int COUNT = 20, SEED = 1;
    const Scene_mangling result = scene_mangle_save(write(*take_image()), COUNT, SEED);
    EXPECT_TRUE(result.accepted > 0 && result.refused > 0);
    EXPECT_EQ(result.harmed, 0);
}

}  // namespace
