// No file harms the running game, and what can be rescued is.
#include "galaxy/exploration.h"
#include "scenes/editor.h"
#include "screens/screen_win.h"
#include "ships/hw_station.h"
#include "structures/cities/city.h"
#include "support/saves.h"
#include "world/world.h"

namespace {

using damaged_saves = Saves;

#define HARM(change) #change, [](SVT_save_image & s) { change; }

TEST_F(damaged_saves, a_refused_file_leaves_the_world_alone_and_jump_minds_only_what_it_takes) {
    enum { WORLD, CAREER };  // what is harmed
    const struct {
        int harmed;
        const char* name;
        void (*harm)(SVT_save_image&);
    } cases[] = {
        {CAREER, HARM(s.header.directory = -4)},
        {CAREER, HARM(s.directory[SV_SHIPS] = 17'000'000)},
        {WORLD, HARM(s.directory[SV_DEBRIS] = -1)},
        {CAREER, HARM(s.state.star = gl_star_count)},
        {WORLD, HARM(++s.state.planet_count)},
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
        {CAREER, HARM(s.ships[0].mounts[0].weapon = 38)},
        {CAREER, HARM(s.ships[0].missile_rack_count = 6)},
        {CAREER, HARM(s.ships[0].missile_racks[0].mount = -1)},
        {CAREER, HARM(s.ships[0].missile_racks[0].mount = SDSH_MAX_MOUNTS - 1)},  // an unused one
        {WORLD, HARM((s.ships[0].mode = HWSH_DOCKED, s.ships[0].station = 29, s.ships[0].bay = 0))},
        {WORLD, HARM(s.missiles[0].row = 38)},
        {WORLD, HARM(s.planets[1].cities[19].market.items[0].stock = -1)},
        {WORLD, HARM(s.debris[0].group = 21)},
        {WORLD, HARM(s.squadron[0].ship_index = -1)},
        {CAREER, HARM(s.contracts[0].dest_star = -1)},
        {CAREER, HARM(s.contracts[0].targets[0].state = MI_STATES)},
    };
    scene_begin_battle();
    const Image good = take_image(), bad = take_image();
    const uint64_t sum = rec_det_world_sum();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.harm(*bad = *good);
        const char* path = write(*bad);
        EXPECT_EQ(load(path), "Damaged Save Game");
        std::string text;
        EXPECT_EQ(ld_check_file(path, LD_JUMP, text), c.harmed == CAREER);
        ASSERT_EQ(rec_det_world_sum(), sum);
    }
}

TEST_F(damaged_saves, missing_old_and_short_files) {
    gl_explore_db[1] = 0x55;
    const Image image = take_image();
    EXPECT_EQ(load("user/none.sav"), "Failed to open File");
    EXPECT_EQ(load(write(*image, 0)), "Error Loading File");
    EXPECT_EQ(load(write(*image, 100), LD_JUMP), "File is too small ( 100 bytes)");
    EXPECT_EQ(load(write(*image, 16'323'847)), "File is too small ( 16323847 bytes)");
    image->header.version = 2;
    EXPECT_EQ(load(write(*image)), "Incompatible Save Game Version");
    image->header.version = 4;

    constexpr int TAU_CETI = 8'102;  // known from the start
    gl_explore_db[1] = gl_explore_db[TAU_CETI] = 0;
    EXPECT_EQ(load(write(*image, 16'323'848 + 8)), "");
    EXPECT_EQ(gl_explore_db[1], 0x55u);
    EXPECT_EQ(gl_explore_db[TAU_CETI], 0x7fff'ffffu);
}

TEST_F(damaged_saves, angles_texts_and_windows_are_mended_and_sections_may_lie_elsewhere) {
    mg_add_message("Subject", "Sender", "Body");
    const Image image = take_image();
    image->ships[0].object.y_angle = -1;
    memset(image->messages[0].subject, 'x', sizeof image->messages[0].subject);
    for (SVT_saved_window& window : image->windows) window.x = window.width = INT32_MAX;
    image->views.ships[SV_SCANNER_VIEW].view.kind = 99;
    memcpy(image->thumbnail + 1, &image->state, sizeof image->state);
    image->directory[SV_GAME_STATE] = 237;
    image->state = {};
    ASSERT_EQ(load(write(*image)), "") << why();
    EXPECT_EQ(player.object->y_angle, 359'999);
    EXPECT_EQ(strlen(mg_messages[0].subject), 30u);
    EXPECT_LT(scwn_msg_win->x, d3d_screen_width);
    EXPECT_EQ(scwn_msg_win->width, scwn_msg_win->max_width);
    scene_run_frames(5);
}

TEST_F(damaged_saves, a_ship_whose_template_is_lost_or_another_keeps_all_but_its_fittings) {
    player.cash = 777;
    player.ship.comps[0].damage = 5;
    const Image image = take_image();
    ASSERT_GT(player.missile_racks[0].loaded, 0u);
    for (const char* name : {"Lost", (const char*)image->designs.lists[0][0].name}) {
        strcpy(image->designs.user.name, name);
        ASSERT_EQ(load(write(*image)), "");
        EXPECT_STREQ(player.ship.name, name);
        EXPECT_EQ(std::tuple(player.cash, player.damage_total, player.missile_racks[0].loaded),
                  std::tuple(777, 0u, 0u));
        scene_run_frames(5);
    }
}

TEST_F(damaged_saves, after_the_editor_has_changed_the_bodies_a_save_is_good_for_jump_only) {
    const char* path = write(*take_image());
    const std::string file = "galaxy/systems/hip_0.txt";
    const std::string sol = read_text(file);
    scene_open_editor(gl_sol_index);
    for (const char* step : {"delete:1", "save"}) ASSERT_EQ(scene_edit(step), "");
    EXPECT_EQ(load(path), "Damaged Save Game");
    EXPECT_EQ(load(path, LD_JUMP), "");
    scene_run_frames(20);
    write_text(file, sol);
}

// tools/inspect mangle does the same for as long as one likes.
TEST_F(damaged_saves, random_damage_is_refused_or_harmless) {
    scene_begin_battle();
    const Scene_mangling result = scene_mangle_save(write(*take_image()), 20, 1);
    EXPECT_TRUE(result.accepted > 0 && result.refused > 0);
    EXPECT_EQ(result.harmed, 0);
}

}  // namespace
