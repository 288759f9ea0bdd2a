// The star-system editor: a screen in which the player can change the planets and moons of a star. Most tests
// use its keys and windows, as a player does. Some call scene_edit instead, which makes a single change, such
// as adding a planet.
#include "frame/init_game.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/galaxy_edit_local.h"
#include "galaxy/jump.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "options/saves/saves_local.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/editor.h"
#include "scenes/hand.h"
#include "starmap/galactic_map_local.h"
#include "starmap/galaxy_edit_pages.h"
#include "starmap/galaxy_edit_win.h"
#include "starmap/system_preview.h"
#include "support/designers.h"
#include "support/files.h"
#include "support/models.h"
#include "support/own_game.h"

struct system_editor : testing::Test {
    static inline Own_game* game;
    static constexpr int EARTH = 3, JUPITER = 5;  // body numbers
    static constexpr int CITY_NAME = 41;          // text field of the page "Details": the first city's name
    static constexpr int LIFE = 3;  // "Life Supporting Planet": row of the list of types for new planets
    static constexpr int ALPHA_CENTAURI = 71'683, OTHER_STAR = 70'890;  // Hipparcos numbers
    Hand hand{[] { scene_run_frames(1); }};

    static void SetUpTestSuite() {
        d3d_no_window = true;
        game = new Own_game;
        settle_at_luna();
    }
    static void TearDownTestSuite() { delete game; }
    void SetUp() override {
        gled_has_been_opened = false;  // makes the editor forget what the previous test has changed
        sc_screen_mode = sc_det_docked_screen_mode();
        hand.key(SDL_SCANCODE_F8);
        ASSERT_EQ(sc_screen_mode, SC_SYSTEM_EDITOR);
    }
    // Clicks a control of the window.
    void click(WNT_win& win, int pane, int slot) {
        int x, y;
        ASSERT_TRUE(scene_reach_control(win, pane, slot, x, y)) << slot;
        hand.click(x, y);
    }
    // The editor's window has a pane with buttons, and one with the page that was opened last.
    void click_button(int slot) { click(*gledwn_system_win, GLEDWN_BUTTON_PANE, slot); }
    void click_on_page(int slot) { click(*gledwn_system_win, GLEDWN_PAGE_PANE, slot); }
    static bool offers(int slot) {  // whether this button exists for the selected body
        return wn_in_use(gledwn_system_win->panes[GLEDWN_BUTTON_PANE].components[slot]);
    }
    void type_into(int slot, const char* text) {  // types into a text field of the current page
        click_on_page(slot);
        hand.type(text);
        hand.key(SDL_SCANCODE_RETURN);
    }
    // Leaves the editor for another screen, which this key opens, and opens the editor again.
    void leave_and_return(SDL_Scancode key) {
        hand.key(key);
        ASSERT_NE(sc_screen_mode, SC_SYSTEM_EDITOR);
        hand.key(SDL_SCANCODE_F8);
        ASSERT_EQ(sc_screen_mode, SC_SYSTEM_EDITOR);
    }
    // Sets how much red (0 to 255) the air of a body has in the editor, and presses APPLY.
    void edit_red_of_air(int body, int red) {
        gledwn_select_body(body);
        click_button(GLEDWN_ATMOSPHERE);
        scene_set_control(*gledwn_system_win, GLEDWN_PAGE_PANE, GLEDWN_FIRST_COLOUR, red);
        click_on_page(GLEDWN_APPLY);
    }
    // Returns how much red (0 to 1) the air of a body has in pl_planets, the system through which the player
    // flies.
    static float red_of_air(int body) { return pl_planets[body].atmos.shell_colour[0]; }
};

TEST_F(system_editor, each_body_has_only_buttons_that_make_sense_for_it) {
    constexpr int SUN = 0, VENUS = 2, SATURN = 6, LUNA = 10;
    const struct {
        int body;
        std::vector<int> pages;  // the pages for which the editor must show a button
    } cases[] = {
        {SUN, {GLEDWN_NEBULA}},  // the sun has nine planets already, so no more can be added
        {VENUS, {GLEDWN_ATMOSPHERE, GLEDWN_ADD_MOON}},
        {EARTH, {GLEDWN_ATMOSPHERE}},  // Earth and Jupiter have as many moons as they can have
        {JUPITER, {GLEDWN_RING}},
        {SATURN, {GLEDWN_RING, GLEDWN_ADD_MOON}},
        {LUNA, {}},
    };
    for (const auto& c : cases) {
        gledwn_select_body(c.body);
        std::vector<int> pages;
        for (int slot : {GLEDWN_RING, GLEDWN_ATMOSPHERE, GLEDWN_ADD_MOON, GLEDWN_ADD_PLANET, GLEDWN_NEBULA})
            if (offers(slot)) pages.push_back(slot);
        EXPECT_EQ(pages, c.pages) << c.body;
    }
    EXPECT_FALSE(offers(GLEDWN_ANGLE));
    click_button(GLEDWN_ROTATE);  // stops the turning picture of the body, and adds a slider to turn it
    EXPECT_TRUE(offers(GLEDWN_ANGLE));
}

// Saturn's ring begins nearer to the planet than the editor allows for new rings. When the player changes
// only the name of Saturn or the colours of the ring, the ring must stay there. When the player changes
// Saturn's radius, the ring must move to where the editor allows it.
TEST_F(system_editor, a_new_name_or_colour_does_not_move_a_ring) {
    constexpr int SATURN = 6;
    const PLT_planet& saturn = gl_planets[SATURN];
    const std::pair inner_and_outer(saturn.ring_inner, saturn.ring_outer);
    ASSERT_LT(saturn.ring_inner, GLED_RING_FROM * saturn.radius);

    gledwn_select_body(SATURN);
    click_button(GLEDWN_DETAILS);
    type_into(GLEDWN_NAME, "Cronus");
    click_on_page(GLEDWN_APPLY);
    click_button(GLEDWN_RING);
    scene_set_control(*gledwn_system_win, GLEDWN_PAGE_PANE, GLEDWN_FIRST_COLOUR, 1);
    click_on_page(GLEDWN_APPLY);
    EXPECT_EQ(std::pair(saturn.ring_inner, saturn.ring_outer), inner_and_outer);
    EXPECT_NE(strstr(saturn.name, "Cronus"), nullptr) << saturn.name;

    EXPECT_EQ(scene_edit("radius:6:1300000"), "");  // gives body 6, Saturn, another radius
    EXPECT_GE(saturn.ring_inner, GLED_RING_FROM * saturn.radius);
}

// The steps give Jupiter (body 5) a ring from 3,500,000 to 5,250,000, and then a radius of 725,000. A ring
// must end within four radii of its planet, and is at least 10,000 wide.
TEST_F(system_editor, a_ring_is_moved_when_the_planets_radius_changes) {
    for (const char* step : {"ring:5:3500000:5250000", "radius:5:725000"}) ASSERT_EQ(scene_edit(step), "");
    EXPECT_EQ(gl_planets[JUPITER].ring_inner, 2'890'000);
    EXPECT_EQ(gl_planets[JUPITER].ring_outer, 2'900'000);
}

TEST_F(system_editor, showing_a_body_does_not_change_its_number_of_towns) {
    PLT_planet& earth = gl_planets[EARTH];
    // The game gives a new planet one town for each continent. If the editor did this again, Earth would lose
    // its towns.
    earth.continent_count = 0;
    earth.base_count = 3;
    gledwn_select_body(EARTH);
    EXPECT_EQ(earth.base_count, 3);
}

TEST_F(system_editor, a_new_nebula_belongs_to_the_edited_system_only) {
    const int current = sl_nebula_temp, other = current == 2 ? 3 : 2;  // rows of the list of nebulae
    click_button(GLEDWN_NEBULA);
    scene_set_control(*gledwn_system_win, GLEDWN_PAGE_PANE, GLEDWN_LIST, other);
    EXPECT_EQ(gl_planets[0].nebula_temp, other);
    EXPECT_EQ(sl_nebula_temp, current);
}

TEST_F(system_editor, the_wheel_zooms_except_over_the_editors_windows) {
    const float distance = gl_cam_dist;
    hand.move(400, 305);  // the editor's window
    hand.wheel(1);
    EXPECT_EQ(gl_cam_dist, distance);
    hand.move(400, 45);  // the galactic map has a window at this position, the editor hasn't
    hand.wheel(1);
    EXPECT_NE(gl_cam_dist, distance);
}

// Each round adds a gas giant (type 0) as planet 1, gives it a ring and deletes it.
TEST_F(system_editor, adding_and_deleting_planets_frees_their_models) {
    int models = 0;
    for (int i = 0; i < 4; ++i) {
        scene_open_editor(gldb_find_hip_id(ALPHA_CENTAURI));
        for (const char* step : {"planet:1:0", "ring:1:0:9000000", "delete:1"})
            ASSERT_EQ(scene_edit(step), "");
        if (i == 0) models = count_models();
    }
    EXPECT_EQ(count_models(), models);
}

// The player edits the system in which they are. If they give Earth's air another colour, they must see it
// immediately. Then they delete Mercury. In the editor, the numbers of all other planets fall by one, so Mars
// is body 3. But in the system around the player, body 3 is still Earth. If the player now changes the air of
// Mars in the editor, the air of Earth must keep its colour.
TEST_F(system_editor, a_new_atmosphere_is_seen_immediately_unless_body_numbers_have_changed) {
    const int type = pl_planets[EARTH].atmos_type;
    edit_red_of_air(EARTH, 255);
    EXPECT_EQ(red_of_air(EARTH), 1) << "the player must see the new colour";
    EXPECT_EQ(pl_planets[EARTH].atmos_type, type);
    ASSERT_EQ(scene_edit("delete:1"), "");  // deletes Mercury
    sv_fill_image(SV_EMERGENCY);            // fills sv_save_image with the contents of a saved game
    EXPECT_EQ(ld_check_image(*sv_save_image, LD_LOAD), nullptr) << "a game saved now can't be loaded";
    constexpr int MARS = 3;  // body number in the editor, now that Mercury is deleted
    edit_red_of_air(MARS, 0);
    EXPECT_EQ(red_of_air(EARTH), 1) << "Earth's air must still be red";
    ASSERT_EQ(scene_edit("save"), "");
    edit_red_of_air(MARS, 0);
    EXPECT_EQ(red_of_air(EARTH), 1) << "Earth's air must still be red after saving";
}

// After a texture was deleted, the game can't use the system files that name it, and makes these systems at
// random. In the editor such a system looks like any other, but SAVE would replace the player's work.
TEST_F(system_editor, the_player_is_warned_before_replacing_a_file_that_cannot_be_used) {
    const int star = gldb_find_hip_id(OTHER_STAR);
    const std::string path = GLED_FOLDER + gled_file_name(OTHER_STAR);
    write_text(path, "START_PLANET PLANET_TYPE 6 PLANET_TEXT_TEMP temp_deleted.tmp");
    gledld_load_system_files();
    gl_select_star(star);
    scene_run_frames(2);
    EXPECT_FALSE(gledwn_error_win->hidden);
    click_button(GLEDWN_SAVE);
    scene_run_frames(2);
    EXPECT_TRUE(gledwn_error_win->hidden) << "the warning comes once, and closes like other errors";
    const int without_file = gldb_find_hip_id(ALPHA_CENTAURI);
    for (const int good : {without_file, star}) {
        gl_select_star(good);
        EXPECT_TRUE(gledwn_error_win->hidden) << good;
    }
    std::filesystem::remove(path);
    gledld_load_system_files();
}

TEST_F(system_editor, changes_are_kept_while_the_player_is_on_other_screens) {
    const int neighbour = gldb_find_hip_id(ALPHA_CENTAURI);
    // Other tests have changed and saved Sol's system. This jump loads the saved system.
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    hand.key(SDL_SCANCODE_F8);
    const int bodies_at_sol = gl_planet_count;
    for (const int star : {gl_sol_index, neighbour}) {
        gl_select_star(star);
        ASSERT_EQ(scene_edit("planet:1:5"), "");
        gledwn_select_body(2);
        type_into(GLEDWN_NAME, "x");
        const std::string typed = gledwn_system_win->panes[GLEDWN_PAGE_PANE].components[GLEDWN_NAME].text;
        const int bodies = gl_planet_count;
        // Expects that the edited system, the selected body and the typed name are still there.
        const auto expect_all = [&](const char* after) {
            EXPECT_EQ(gl_planets[0].star_index, star) << after;
            EXPECT_EQ(gl_planet_count, bodies) << after;
            EXPECT_EQ(gl_sel_body, 2) << after;
            EXPECT_EQ(gledwn_system_win->panes[GLEDWN_PAGE_PANE].components[GLEDWN_NAME].text, typed)
                << after;
            EXPECT_FALSE(gledwn_system_win->hidden) << after;
        };
        leave_and_return(SDL_SCANCODE_F5);
        expect_all("the tactical screen");
        hand.key(SDL_SCANCODE_F2);
        EXPECT_EQ(gl_planets[0].star_index, gl_sol_index);
        EXPECT_EQ(gl_planet_count, bodies_at_sol) << "the map shows the system without the changes";
        gl_select_star(gldb_find_hip_id(OTHER_STAR));
        hand.key(SDL_SCANCODE_F8);
        expect_all("the map");
        gl_select_star(-1);
        gl_select_star(star);
        expect_all("selecting the star again");
        hand.key(SDL_SCANCODE_HOME);
        expect_all("a reset of the view");
        ASSERT_EQ(sv_save_game(SV_BY_PLAYER), 0);
        std::string text;
        ASSERT_EQ(ld_load_game(sv_last_path, text), 0) << text;
        hand.key(SDL_SCANCODE_F8);
        expect_all("loading a game");
        in_restart_game();
        hand.key(SDL_SCANCODE_F8);
        expect_all("starting a new game");
        gl_select_star(gldb_find_hip_id(OTHER_STAR));
        gl_select_star(star);
        EXPECT_EQ(gl_planet_count, bodies - 1) << "selecting another star drops the changes";
    }
    ASSERT_EQ(scene_edit("planet:1:5"), "");
    hand.key(SDL_SCANCODE_F5);
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    hand.key(SDL_SCANCODE_F8);
    EXPECT_EQ(gl_planets[0].star_index, gl_sol_index);
    EXPECT_FALSE(gled_is_changed());
}

// Types into the names of Earth and its first city, and saves without pressing APPLY. The typed letters are
// added to the old names.
TEST_F(system_editor, saving_includes_what_was_typed_but_not_yet_applied) {
    gledwn_select_body(EARTH);
    type_into(GLEDWN_NAME, "new");
    type_into(CITY_NAME, "old");
    const std::string planet = gledwn_system_win->panes[GLEDWN_PAGE_PANE].components[GLEDWN_NAME].text,
                      city = gledwn_system_win->panes[GLEDWN_PAGE_PANE].components[CITY_NAME].text;
    click_button(GLEDWN_SAVE);
    leave_and_return(SDL_SCANCODE_F5);  // by way of the tactical screen; the new names must still be there
    EXPECT_EQ(gl_planets[EARTH].name, planet);
    EXPECT_EQ(gl_planets[EARTH].cities[0].name, city);
    EXPECT_NE(planet.find("new"), std::string::npos);
    EXPECT_NE(city.find("old"), std::string::npos);
}

TEST_F(system_editor, opening_pages_changes_nothing) {
    // This system has no file yet, so all its bodies are random.
    gl_select_star(gldb_find_hip_id(ALPHA_CENTAURI));
    click_button(GLEDWN_SAVE);
    const std::string path = GLED_FOLDER + gled_file_name(ALPHA_CENTAURI), text = read_text(path);
    ASSERT_NE(text, "");
    for (int body = 0; body < gl_planet_count; ++body)
        for (int page = GLEDWN_DETAILS; page <= GLEDWN_DESCRIPTION; ++page) {
            gledwn_select_body(body);
            if (!offers(page)) continue;
            click_button(page);
            expect_own_values(*gledwn_system_win);  // no two controls edit the same value
            EXPECT_FALSE(gled_is_changed()) << body << " " << page;
            click_button(GLEDWN_SAVE);
            ASSERT_TRUE(read_text(path) == text) << body << " " << page;
        }
    gledwn_select_body(0);
    click_button(GLEDWN_ADD_PLANET);
    scene_set_control(*gledwn_system_win, GLEDWN_PAGE_PANE, GLEDWN_TYPE, LIFE);
    click_button(GLEDWN_SAVE);
    EXPECT_TRUE(read_text(path) == text) << "only the button APPLY adds the planet";
}

TEST_F(system_editor, a_planet_that_was_added_and_named_exists_after_a_jump) {
    hand.key(SDL_SCANCODE_O);          // opens the options, where a star can be found by its name
    click(*gledwn_option_win, 0, 31);  // the text field
    hand.type("alpha centauri");
    click(*gledwn_option_win, 0, 30);  // FIND
    hand.key(SDL_SCANCODE_O);
    ASSERT_EQ(gl_first_moon, 1 + 5);  // the sun and five planets

    click_button(GLEDWN_ADD_PLANET);
    scene_set_control(*gledwn_system_win, GLEDWN_PAGE_PANE, GLEDWN_TYPE, LIFE);
    click_on_page(GLEDWN_APPLY);
    // Clicks the new planet, the first one in the row of bodies. The row's pane is at (20, 75) in the window,
    // and this planet at (135, 65) in the pane.
    hand.click(gledwn_system_win->x + 20 + 135, gledwn_system_win->y + 75 + 65);
    ASSERT_EQ(gl_sel_body, 1);
    click_on_page(GLEDWN_NAME);
    hand.type("oslo");
    EXPECT_TRUE(gledwn_option_win->hidden) << "the typed letter O has opened the options";
    click_on_page(GLEDWN_APPLY);
    click_button(GLEDWN_SAVE);
    EXPECT_TRUE(gledwn_error_win->hidden);

    sl_jump_to_solar_system(gl_planets[0].star_index, SL_VISIT, 0);
    EXPECT_EQ(sl_planet_count_nomoons, 1 + 6);
    EXPECT_STREQ(pl_planets[1].name, "oslo");
    EXPECT_EQ(pl_planets[1].type, PL_LIFE);
}
