// The galactic map and the solar-system map have a window that describes a planet. Tests its pages Flora and
// Fauna, which show the planet's plants and animals in a 3D view.
#include "starmap/life_pages.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "life/plants/vegetation.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "starmap/body_view.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map_win.h"
#include "starmap/system_preview.h"
#include "support/picture.h"
#include "ui/render_dd.h"

constexpr int EARTH = 3, MARS = 4;                   // body numbers; Mars has no life
constexpr int DETAILS = 10, FLORA = 40, FAUNA = 50;  // slots of the buttons that open a planet's pages
// Panes of a planet's window on the solar-system map and on the galactic map: the buttons for the pages, and
// the list of plants or animals.
enum { SOLAR_BUTTONS = 1, SOLAR_LIST = 4 };
enum { GALACTIC_BUTTONS = 4, GALACTIC_LIST = 3 };

struct life_pages : testing::Test {
    static inline Hand hand{main_step};
    static void SetUpTestSuite() {
        scene_start_game(800, 600);
        scene_fly_beside();
        SDL_InitSubSystem(SDL_INIT_EVENTS);
    }
    static void TearDownTestSuite() { in_shut_down(); }

    // Clicks a control of the window.
    static void press(WNT_win& win, int pane, int slot) {
        const WNT_pane& p = win.panes[pane];
        ASSERT_TRUE(wn_in_use(p.components[slot])) << slot;
        hand.click_at_once(win.x + p.x + p.components[slot].x + 20,
                           win.y + p.y + p.components[slot].y - p.scroll_y + 5);
    }
    // Expects the view to show this plant: makes it again with `create` and compares the size of its leaves.
    static void expect_preview(void (*create)(int32_t, int, int, VET_vegetation_entry&), int number) {
        VET_vegetation_entry design;
        create(0, EARTH, number, design);
        EXPECT_EQ(gl_preview_plant.param.leaf_height, design.param.leaf_height) << number;
        ve_release_design(design);
    }
    // Expects the view to show this animal, and that it moves.
    static void expect_animal(int number) {
        static SDANT_animal_design design;
        sdan_create_planet_animal(0, EARTH, number, design);
        const SDANT_animal& shown = gl_preview_animal.animal;
        EXPECT_EQ(shown.radius, design.animal.radius) << number;
        sdan_release_part_meshes(design);
        const uint32_t frame = shown.states[SDAN_BACK_LIMBS].frame;
        main_step();
        EXPECT_EQ(shown.states[SDAN_BACK_LIMBS].frame, (frame + 1) % 24);
    }
    // Expects that this control is the only highlighted one of its pane.
    static void expect_alone_lit(const WNT_pane& list, int slot) {
        for (int i = 0; i < WN_MAX_COMPONENTS; ++i) EXPECT_EQ(list.components[i].lit, i == slot) << i;
    }
    // Opens the pages Flora and Fauna, clicks some plants and all animals, and expects to see each of them.
    // `buttons` and `list` are panes of the window.
    static void click_through(WNT_win& win, int buttons, int list) {
        press(win, buttons, FLORA);
        expect_preview(ve_create_planet_tree, 0);
        press(win, list, GL_FIRST_PLANT + 4);
        expect_preview(ve_create_planet_plant, 4);
        expect_alone_lit(win.panes[list], GL_FIRST_PLANT + 4);
        press(win, list, GL_FIRST_TREE + 6);
        expect_preview(ve_create_planet_tree, 6);
        press(win, buttons, FAUNA);
        expect_animal(0);
        for (int number = 1; number < SDAN_PLANET_ANIMALS; ++number) {
            win.panes[list].scroll_y = number < 8 ? 0 : 130;  // the last animals must be scrolled to
            press(win, list, GL_FIRST_ANIMAL + number);
            expect_animal(number);
            expect_alone_lit(win.panes[list], GL_FIRST_ANIMAL + number);
        }
        press(win, buttons, DETAILS);
        EXPECT_EQ(win.panes[3].kind, WN_TEXT);  // pane 3 has the text about the planet
    }
    static void forget_sol() { gl_explore_db[0] = 1; }  // makes all planets at Sol count as unexplored
    void TearDown() override { gldb_init_explore_db(); }
};

// Earth has the pages Flora and Fauna, and click_through tries them out. Mars must not have these pages,
// because it has no life. Earth must lose them when forget_sol makes it count as unexplored.
TEST_F(life_pages, show_plants_and_animals_on_the_solar_map) {
    hand.key(SDL_SCANCODE_F1);  // opens the solar-system map
    WNT_win& win = *slmpwn_planet_win;
    slmpwn_show_body(EARTH);
    click_through(win, SOLAR_BUTTONS, SOLAR_LIST);
    slmpwn_show_body(MARS);
    for (int tab : {FLORA, FAUNA}) EXPECT_FALSE(wn_in_use(win.panes[SOLAR_BUTTONS].components[tab]));
    forget_sol();
    slmpwn_show_body(EARTH);
    for (int tab : {FLORA, FAUNA}) EXPECT_FALSE(wn_in_use(win.panes[SOLAR_BUTTONS].components[tab]));
    hand.key(SDL_SCANCODE_F1);  // closes the map
}

TEST_F(life_pages, show_plants_and_animals_on_the_galactic_map) {
    hand.key(SDL_SCANCODE_F2);  // opens the galactic map
    WNT_win& win = *glwn_planet_win;
    // Clicks a planet in the window that shows all bodies of the system in a row.
    const auto show = [](int planet) {
        // Pixels: the row's position in the window, the first planet's position in the row, and the distance
        // from one planet to the next.
        constexpr int ROW_X = 20, ROW_Y = 75, FIRST_X = 135, FIRST_Y = 65, STEP = 30;
        hand.click_at_once(glwn_system_win->x + ROW_X + FIRST_X + STEP * (planet - 1),
                           glwn_system_win->y + ROW_Y + FIRST_Y);
        ASSERT_EQ(gl_sel_body, planet);
    };
    show(EARTH);
    click_through(win, GALACTIC_BUTTONS, GALACTIC_LIST);
    show(MARS);
    for (int tab : {FLORA, FAUNA}) EXPECT_FALSE(wn_in_use(win.panes[GALACTIC_BUTTONS].components[tab]));
    forget_sol();
    show(EARTH);
    for (int tab : {FLORA, FAUNA}) EXPECT_FALSE(wn_in_use(win.panes[GALACTIC_BUTTONS].components[tab]));
}

TEST_F(life_pages, show_every_animal_completely_however_it_turns) {
    WNT_pane& list = slmpwn_planet_win->panes[SOLAR_LIST];  // has a button for each animal
    const int width = GL_LARGE_VIEW, height = wnut_det_view_height(width);
    rndd_clip_to_screen();
    for (int number = 0; number < SDAN_PLANET_ANIMALS; ++number) {
        constexpr int SOL = 0;               // Hipparcos number
        constexpr uint32_t BLUE = 0x0000ff;  // the background
        gl_choose_animal(list, GL_FIRST_ANIMAL + number, SOL, EARTH);
        const D3DT_view_port port = gl_start_body_view(10, 10, width, {}).port;
        d3d_clear_picture(BLUE);
        for (int32_t turn = 0; turn < MT_TURN; turn += 45'000)
            gl_draw_animal(turn);  // draws the animal over itself, seen from eight sides
        // Returns how many pixels of a part of the view belong to the animal.
        const auto count_drawn = [&port](int left, int top, int right, int bottom) {
            return std::ranges::count_if(
                picture_part(port.x + left, port.y + top, port.x + right, port.y + bottom),
                [](uint32_t pixel) { return pixel != BLUE; });
        };
        EXPECT_GT(count_drawn(0, 0, width, height), 400) << number << " is too small to see";
        // No pixel of the animal may be at the edge of the view, where parts of it would be cut off.
        EXPECT_EQ(count_drawn(0, 0, width, height), count_drawn(1, 1, width - 1, height - 1)) << number;
    }
}
