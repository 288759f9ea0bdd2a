// A journey from Sol to Sirius and to one of its planets, through the whole game and with keys and mouse
// alone.
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstring>
#include <vector>

#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/screen_mode.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "scenes/patience.h"
#include "ships/hw_ship.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_local.h"

namespace {
// A body of a system: as the galactic map shows it before the jump, or as it really is after the jump.
struct Body {
    int type, parent, ring;
    float radius;
    std::string name;
    bool operator==(const Body&) const = default;
};
}  // namespace
// Returns what the galactic map shows of these bodies.
static std::vector<Body> list_bodies(const PLT_planet* bodies, int count) {
    std::vector<Body> list;
    for (const PLT_planet* b = bodies; b < bodies + count; ++b)
        list.push_back({b->type, b->parent, b->ring, b->radius, b->name});
    return list;
}

// Types a star's name into the options of the galactic map and presses FIND.
static void find_star(Hand& hand, const char* name) {
    const WNT_win& win = *glwn_option_win;
    const auto click = [&](int slot) {
        const WNT_component& c = win.panes[0].components[slot];
        hand.click(win.x + win.panes[0].x + c.x + 5, win.y + win.panes[0].y + c.y + 5);
    };
    constexpr int FIELD = 31, FIND = 30;  // slots of the text field and of the button FIND
    click(FIELD);
    hand.key(SDL_SCANCODE_END);
    for (int i = 0; i < 30; ++i) hand.key(SDL_SCANCODE_BACKSPACE);  // empties the field
    hand.type(name);
    click(FIND);
    hand.click(1'000, 900);  // no star is there: this click only leaves the text field
}

TEST(journey, the_maps_show_a_star_and_its_planets_and_the_ship_arrives_there) {
    d3d_no_window = true;
    scene_start_game();
    HWSHT_ship& ship = hwsh_player();
    const auto is_by_hand = [&ship] { return ship.mode == HWSH_BY_HAND; };
    Hand hand{main_step};
    hand.key(SDL_SCANCODE_U);  // the game begins in a dock; this key launches the ship
    ASSERT_EQ(ship.mode, HWSH_LAUNCHING);
    scene_repeat_until(is_by_hand, main_step, 5'000);

    hand.key(SDL_SCANCODE_F2);
    ASSERT_EQ(sc_screen_mode, SC_GALACTIC_MAP);
    hand.key(SDL_SCANCODE_O);  // opens the options
    find_star(hand, "canopus");
    EXPECT_STREQ(gl_galaxy_db[gl_planets[0].star_index].name, "Canopus");
    hand.key(SDL_SCANCODE_W);              // asks for a jump
    EXPECT_FALSE(glwn_error_win->hidden);  // Canopus is too far away
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);

    find_star(hand, "sirius");
    const std::vector<Body> seen = list_bodies(gl_planets, gl_planet_count);
    EXPECT_GT(seen.size(), 5u);
    ship.commodities[EC_DEUTERIUM] = 100;
    hand.key(SDL_SCANCODE_W);
    EXPECT_EQ(ship.mode, HWSH_JUMPING_OUT);
    for (int i = 0; i < 110; ++i) main_step();  // the ship leaves the old system after 100 ticks
    EXPECT_STREQ(gl_galaxy_db[sl_cur_star_id].name, "Sirius");
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
    EXPECT_EQ(list_bodies(pl_planets, pl_planet_count), seen);

    scene_repeat_until(is_by_hand, main_step, 5'000);
    hand.key(SDL_SCANCODE_F1);
    ASSERT_EQ(sc_screen_mode, SC_SOLAR_MAP);
    hand.key(SDL_SCANCODE_S);  // closes the window with the row of bodies, which may cover the planet
    const int planet = sl_planet_count_nomoons - 2;
    const SLMPT_object& on_map = slmp_objects[planet];
    hand.click(on_map.x, on_map.y);
    ASSERT_EQ(slmp_sel_body, planet);
    hand.click(on_map.x, on_map.y);  // the second click chooses the point to fly to
    hand.key(SDL_SCANCODE_A);        // starts the autopilot
    hand.key(SDL_SCANCODE_F1);       // closes the map
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
    EXPECT_EQ(ship.mode, HWSH_FLYING_TO);
    for (int i = 0; ship.mode == HWSH_FLYING_TO && i < 20'000; ++i) main_step();
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);
    EXPECT_LT(mt_det_distance(ship.object->position, pl_planets[planet].object->position),
              pl_planets[planet].radius * 1.5f);
    in_shut_down();
}
