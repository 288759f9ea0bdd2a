// The solar-system map, used with keys and mouse as a player does. The whole game runs, but without a window.
#include "starmap/solar_map.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/exploration.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "scenes/controls.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_station.h"
#include "starmap/solar_map_local.h"
#include "starmap/solar_map_win.h"
#include "starmap/star_panels.h"

enum {
    SUN,
    MERCURY,
    VENUS,
    EARTH,
    MARS,
    JUPITER,
    SATURN,
    URANUS,
    NEPTUNE,
    PLUTO,
    LUNA
};  // body numbers at Sol

struct solar_map : testing::Test {
    static constexpr int WIDTH = 1'280, HEIGHT = 1'024;
    static inline Hand hand{main_step};
    HWSHT_ship& ship = hwsh_player();

    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game(WIDTH, HEIGHT);
        scene_remove_other_ships();  // the game isn't paused on the map, and pirates could attack
        scene_fly_beside();
        SDL_InitSubSystem(SDL_INIT_EVENTS);
    }
    static void TearDownTestSuite() { in_shut_down(); }
    void SetUp() override {
        ship.mode = HWSH_BY_HAND;
        ship.speed = ship.acceleration = 0;
        slmp_load_map_view({1, 1, 0});
        sc_screen_mode = SC_FLIGHT;
        hand.key(SDL_SCANCODE_F1);
        ASSERT_EQ(sc_screen_mode, uint32_t(SC_SOLAR_MAP));
        slmpwn_system_win->hidden = 1;
        hand.move(1, 400);  // the left edge, where no body is
        hand.wait_between_clicks();
    }
    static void click(const SLMPT_object& o) { hand.click(o.x, o.y); }
    // Returns the distance between two points. This is a float, because the tests compare it with sizes and
    // distances that are floats.
    static float distance(const MTT_vector& a, const MTT_vector& b) { return float(mt_det_distance(a, b)); }
};

// ---- the small model of the system that the map draws

TEST_F(solar_map, shows_every_body_station_and_orbit) {
    constexpr int STATIONS = 11, MARKERS = 2;  // two markers: for the player's ship and for its target
    constexpr int ORBIT_POINTS = 144;          // each orbit is drawn with this many points
    // Scales of the map for distances to the sun, and for distances of moons to their planet
    constexpr float PLANET_SCALE = 0.0035f, MOON_SCALE = 0.01f;
    EXPECT_EQ(slmp_object_count, pl_planet_count + STATIONS + MARKERS);
    EXPECT_EQ(slmp_orbit_vertex_count, ORBIT_POINTS * pl_planet_count);
    const SLMPT_object& station = slmp_objects[pl_planet_count + pl_planets[LUNA].station_slot];
    EXPECT_EQ(station.slot, pl_planets[LUNA].station_slot);
    // Luna's station is two radii of Luna away from Luna. On the map, sizes and distances near Luna are
    // multiplied by ROCK_SCALE. But the station is ten times as large, so that it can be seen. It is also a
    // tenth nearer to Luna.
    constexpr double STATION_DISTANCE = 2 * 28'000, STATION_RADIUS = 1'951, ROCK_SCALE = 0.023;
    EXPECT_NEAR(distance(station.object.position, slmp_objects[LUNA].object.position),
                STATION_DISTANCE * 0.9 * ROCK_SCALE, 1);
    EXPECT_NEAR(slmp_det_radius(station), STATION_RADIUS * 10 * ROCK_SCALE, 0.2);

    const MTT_vector& earth = slmp_objects[EARTH].object.position;
    EXPECT_FLOAT_EQ(earth.x, pl_planets[EARTH].position.x * PLANET_SCALE);
    EXPECT_FLOAT_EQ(distance(earth, slmp_objects[LUNA].object.position),
                    distance(pl_planets[EARTH].position, pl_planets[LUNA].position) * MOON_SCALE);
    // Each orbit is a circle around the body's parent, and passes through the body.
    for (int i = 0; i < pl_planet_count; ++i) {
        const MTT_vector &middle = slmp_objects[pl_planets[i].parent].object.position,
                         &body = slmp_objects[i].object.position;
        const float radius = distance(middle, body);
        bool passes_body = false;
        for (int k = 0; k < ORBIT_POINTS; ++k) {
            const MTT_vector& point = slmp_orbit_vertices[i * ORBIT_POINTS + k].position;
            EXPECT_NEAR(distance(middle, point), radius, 1);
            passes_body |= distance(body, point) < 1;
        }
        EXPECT_TRUE(passes_body) << pl_planets[i].name;
    }
}

TEST_F(solar_map, shows_the_whole_system_when_it_opens) {
    // The camera is 20 % farther away than it must be for the outermost orbit to fill the picture. It sees 30
    // degrees to each side.
    constexpr float ORBIT_SCALE = 0.0035f, TAN_30 = 0.57735f, MARGIN = 1.2f;
    EXPECT_FLOAT_EQ(slmp_view_dist, ORBIT_SCALE * pl_planets[PLUTO].orbit_radius / TAN_30 * MARGIN);
    for (int i = 0; i < pl_planet_count; ++i) {
        const bool large = i == SUN || i == JUPITER;  // only the sun and Jupiter are more than dots
        EXPECT_EQ(slmp_objects[i].screen_radius >= 2, large) << pl_planets[i].name;
        EXPECT_TRUE(slmp_objects[i].x > 0 && slmp_objects[i].x < WIDTH) << pl_planets[i].name;
        EXPECT_TRUE(slmp_objects[i].y > 0 && slmp_objects[i].y < HEIGHT) << pl_planets[i].name;
    }
    hand.key(SDL_SCANCODE_F1);  // closes the map
    EXPECT_EQ(sc_screen_mode, uint32_t(SC_FLIGHT));
}

// Reduces the number of bodies to 1, as if the system had only its sun.
TEST_F(solar_map, a_sun_without_planets_is_seen_from_nearby) {
    const int count = pl_planet_count, planets = sl_planet_count_nomoons;
    pl_planet_count = sl_planet_count_nomoons = 1;
    slmp_init_solar_system_map();
    main_step();
    EXPECT_GT(slmp_objects[SUN].screen_radius, 20);
    EXPECT_LT(slmp_objects[SUN].screen_radius, HEIGHT / 3);
    // In a system without planets, zooming out and in must not crash the game.
    for (const SDL_Scancode key : {SDL_SCANCODE_PAGEDOWN, SDL_SCANCODE_PAGEUP}) hand.key(key, 20);
    slmp_select_body(EARTH);
    EXPECT_EQ(slmp_sel_body, -1) << "this body doesn't exist now";
    pl_planet_count = count;
    sl_planet_count_nomoons = planets;
}

// ---- selecting bodies and points on them

// The key A starts the autopilot, which flies to the chosen point of a body.
TEST_F(solar_map, the_first_click_selects_a_body_and_the_second_a_point_to_fly_to) {
    click(slmp_objects[MARS]);
    EXPECT_EQ(slmp_sel_body, MARS);
    EXPECT_EQ(slmp_dest_vertex, -1);
    EXPECT_EQ(tg_target_planet, MARS);
    EXPECT_TRUE(slmpwn_planet_win->hidden) << "a single click doesn't open the body's page";
    hand.key(SDL_SCANCODE_A);
    EXPECT_EQ(ship.mode, HWSH_BY_HAND) << "without a point to fly to, the autopilot stays off";

    click(slmp_objects[MARS]);
    ASSERT_NE(slmp_dest_vertex, -1);
    hand.key(SDL_SCANCODE_A);
    EXPECT_EQ(ship.mode, HWSH_FLYING_TO);
    EXPECT_EQ(ship.dest_id, MARS);
    for (int i = 0; ship.mode == HWSH_FLYING_TO && i < 10'000; ++i) main_step();
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);
    EXPECT_LT(distance(ship.object->position, ship.dest_point), 20'000);
    EXPECT_LT(distance(ship.object->position, pl_planets[MARS].object->position),
              pl_planets[MARS].radius * 1.5);
}

TEST_F(solar_map, the_point_to_fly_to_is_cleared_when_another_body_is_selected) {
    for (int i = 0; i < 2; ++i) click(slmp_objects[MARS]);
    ASSERT_NE(slmp_dest_vertex, -1);
    slmp_select_body(EARTH);  // as a click in the row of bodies does
    hand.key(SDL_SCANCODE_A);
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);
}

// Seen from far away, a planet and its moon are at the same pixel. Close to Earth, Luna can be selected.
TEST_F(solar_map, from_far_away_a_click_selects_the_planet_and_not_its_moon) {
    for (const int n : {EARTH, JUPITER, SATURN, PLUTO}) {
        slmp_reset_view();
        main_step();
        click(slmp_objects[n]);
        EXPECT_EQ(slmp_sel_body, n);
    }
    slmp_select_body(EARTH);
    hand.key(SDL_SCANCODE_PAGEUP, 5);
    click(slmp_objects[LUNA]);
    EXPECT_EQ(slmp_sel_body, LUNA);
}

// The first click moves the camera, so that another body may be under the pointer at the second.
TEST_F(solar_map, a_double_click_opens_the_page_of_the_body_that_the_first_click_has_hit) {
    for (int n = 0; n < sl_planet_count_nomoons; ++n) {
        SCOPED_TRACE(pl_planets[n].name);
        slmp_reset_view();
        slmpwn_planet_win->hidden = 1;
        hand.wait_between_clicks();
        click(slmp_objects[n]);
        EXPECT_TRUE(slmpwn_planet_win->hidden);
        hand.button(true);  // clicks again without moving the pointer
        hand.button(false);
        EXPECT_FALSE(slmpwn_planet_win->hidden);
        EXPECT_EQ(slmpwn_shown_body, n);
        EXPECT_EQ(slmp_sel_body, n);
    }
}

TEST_F(solar_map, a_setting_makes_a_single_click_open_the_page) {
    constexpr int OPEN_BY_ONE_CLICK = 13;  // a check box of the map's options
    ASSERT_TRUE(scene_press_control(*slmpwn_option_win, 0, OPEN_BY_ONE_CLICK));
    slmpwn_planet_win->hidden = 1;
    click(slmp_objects[MARS]);
    EXPECT_FALSE(slmpwn_planet_win->hidden);
}

// A click on the selected body chooses a point to fly to. This works for Jupiter, a gas giant without a ring,
// but not for Saturn, which has one.
TEST_F(solar_map, a_planet_with_a_ring_has_no_point_to_fly_to) {
    slmp_select_body(SATURN);
    main_step();
    for (int i = 0; i < 3; ++i) click(slmp_objects[SATURN]);
    EXPECT_EQ(slmp_sel_body, SATURN);
    EXPECT_EQ(slmp_dest_vertex, -1);
    slmp_select_body(JUPITER);
    main_step();
    click(slmp_objects[JUPITER]);
    EXPECT_NE(slmp_dest_vertex, -1);
}

// Switches off "Snap to Planet". With this option, a click also selects the body and moves the camera.
TEST_F(solar_map, without_snapping_a_click_only_sets_the_target_planet) {
    constexpr int SNAP_TO_PLANET = 11;  // a check box of the map's options
    ASSERT_TRUE(scene_press_control(*slmpwn_option_win, 0, SNAP_TO_PLANET));
    const MTT_vector before = slmp_view_pos;
    click(slmp_objects[JUPITER]);
    EXPECT_EQ(tg_target_planet, JUPITER);
    EXPECT_EQ(slmp_sel_body, -1);
    EXPECT_EQ(distance(before, slmp_view_pos), 0);
}

// The player looks at Luna from nearby and then switches the option "Snap to Planet" off. From the next click
// on, the camera circles the sun again. As near to the sun as it was to Luna, the camera would be inside the
// sun: so it must move away, until the sun's radius is a third of the picture's height.
TEST_F(solar_map, after_snapping_is_switched_off_the_camera_returns_to_a_good_distance_from_the_sun) {
    slmp_snap_to_planet = 1;
    slmp_select_body(LUNA);
    hand.key(SDL_SCANCODE_PAGEUP, 120);  // moves the camera as near as possible
    slmp_snap_to_planet = 0;
    slmp_select_body(MARS);  // as a click on Mars does
    main_step();
    EXPECT_NEAR(slmp_objects[SUN].screen_radius, HEIGHT / 3, 0.1);
}

TEST_F(solar_map, selecting_a_body_replaces_a_target_on_another_body) {
    const struct {
        uint8_t before;  // type of the player's target, which is at Earth
        uint8_t after;   // type of the target once Mars has been selected
    } cases[] = {{TG_CITY, TG_PLANET},
                 {TG_TOWN, TG_PLANET},
                 {TG_PLANET, TG_PLANET},
                 {TG_SHIP, TG_SHIP},
                 {TG_NONE, TG_NONE}};
    for (const auto& c : cases) {
        tg_target_planet = EARTH;
        tg_target_type = c.before;
        tg_target_object = nullptr;
        slmp_select_body(MARS);
        EXPECT_EQ(tg_target_type, c.after);
        EXPECT_EQ(tg_target_object, c.after == TG_PLANET ? pl_planets[MARS].object : nullptr);
    }
    tg_clear_target();
}

TEST_F(solar_map, a_click_on_a_window_does_not_reach_the_map) {
    slmpwn_system_win->hidden = 0;
    slmpwn_system_win->x = 100;
    slmpwn_system_win->y = 350;  // the window now covers Jupiter
    click(slmp_objects[JUPITER]);
    EXPECT_EQ(slmp_sel_body, -1);
    // This window shows all bodies in a row. The row's pane is at (20, 65) in the window, and the middle of
    // the sun at (75, 75) in the pane.
    hand.click_at_once(100 + 20 + 75, 350 + 65 + 75);
    EXPECT_EQ(slmp_sel_body, SUN) << "a click on a body in this window must select the body";
    slmpwn_system_win->x = 20;  // back to its usual position
    slmpwn_system_win->y = 40;
}

// ---- the view

// Page Up enlarges the selected body until its radius is a third of the picture's height. Page Down shrinks
// it to a radius of 10 pixels.
TEST_F(solar_map, zooming_keeps_the_selected_body_in_view) {
    for (int i = 0; i < pl_planet_count; ++i) {
        slmp_reset_view();
        slmp_select_body(i);
        main_step();
        SCOPED_TRACE(pl_planets[i].name);
        const float& radius = slmp_objects[i].screen_radius;
        EXPECT_GE(radius, 9.99f);
        hand.key(SDL_SCANCODE_PAGEUP, 120);
        EXPECT_NEAR(radius, HEIGHT / 3, 0.1);
        hand.key(SDL_SCANCODE_PAGEDOWN, 120);
        EXPECT_NEAR(radius, 10, 0.1);
    }
}

// The player can zoom out with the mouse wheel until the sun's radius is 10 pixels, and with the key Page
// Down until the whole system is seen. The sun is smaller than 10 pixels then.
TEST_F(solar_map, the_camera_never_leaves_the_system) {
    const float& sun_radius = slmp_objects[SUN].screen_radius;  // pixels
    // The map opens with the whole system in view, so the sun is already smaller than 10 pixels. Zooming out
    // with the wheel must change nothing now.
    hand.wheel(-1);
    EXPECT_FLOAT_EQ(slmp_view_dist, slmp_max_view_dist);
    hand.wheel(2);  // zooms in
    EXPECT_GT(sun_radius, 11);
    hand.wheel(-20);
    EXPECT_NEAR(sun_radius, 10, 0.1);
    hand.key(SDL_SCANCODE_PAGEUP, 10);  // zooms in
    EXPECT_LT(slmp_view_dist, slmp_max_view_dist);
    hand.key(SDL_SCANCODE_PAGEDOWN, 20);
    EXPECT_EQ(slmp_view_dist, slmp_max_view_dist);
}

// Angles are in thousandths of a degree. An arrow key turns the camera by 3 degrees in each frame, the mouse
// by one degree for each pixel. The Home key resets the view.
TEST_F(solar_map, the_camera_turns_from_the_plane_of_the_orbits_to_above_them) {
    hand.key(SDL_SCANCODE_DOWN, 30);
    EXPECT_EQ(slmp_cam_pitch, 89'500);  // half a degree before straight down
    hand.key(SDL_SCANCODE_UP, 40);
    EXPECT_EQ(slmp_cam_pitch, 0);
    hand.key(SDL_SCANCODE_RIGHT, 1);
    EXPECT_EQ(slmp_cam_yaw, 357'000);
    hand.key(SDL_SCANCODE_LEFT, 2);
    EXPECT_EQ(slmp_cam_yaw, 3'000);
    hand.button(true, SDL_BUTTON_MIDDLE);
    hand.move(11, 420);  // from (1, 400): 10 pixels to the right and 20 down
    hand.button(false, SDL_BUTTON_MIDDLE);
    EXPECT_EQ(slmp_cam_yaw, 13'000);
    EXPECT_EQ(slmp_cam_pitch, 20'000);

    slmp_select_body(MARS);
    slmpwn_show_body(MARS);
    hand.key(SDL_SCANCODE_HOME);
    EXPECT_EQ(slmp_cam_pitch, 30'000);
    EXPECT_EQ(slmp_sel_body, -1);
    EXPECT_EQ(slmp_view_dist, slmp_max_view_dist);
    EXPECT_TRUE(slmpwn_planet_win->hidden);
}

// The player can move the whole map down by up to 200 pixels. The setting `vertical_offset` counts half
// pixels: 100,000 is limited to 400.
TEST_F(solar_map, the_vertical_offset_also_moves_where_bodies_are_clicked) {
    slmp_select_body(EARTH);
    hand.key(SDL_SCANCODE_PAGEUP, 120);  // zooms in as far as possible
    slmp_load_map_view({.snap_to_planet = 1, .dbl_click_details = 1, .vertical_offset = 100'000});
    EXPECT_EQ(slmp_vertical_offset, 400);
    main_step();
    const SLMPT_object& earth = slmp_objects[EARTH];
    EXPECT_NEAR(earth.y, HEIGHT / 2 + 200, 1);
    // Earth has a radius of 341 pixels now. The mouse must find it where the map shows it, not 200 pixels
    // higher, where it was before the map was moved.
    hand.move(earth.x, earth.y + 300);
    EXPECT_NE(slmp_find_pointed_vertex(), -1) << "on Earth, but below its old position";
    hand.move(earth.x, earth.y - 400);
    EXPECT_EQ(slmp_find_pointed_vertex(), -1) << "in the sky, but within its old position";
}

// ---- ships

// A marker on the map shows where the player's ship is. The map draws bodies much too large for their orbits,
// so a ship close to a body would be shown inside it. The marker therefore stands at least 1.2 radii from the
// body's centre, or 2.4 radii if the body has a ring.
TEST_F(solar_map, the_ships_marker_has_the_right_position_among_the_bodies) {
    constexpr float ORBIT_SCALE = 0.0035f, SUN_SCALE = 0.0025f;  // size on the map / size in the world
    constexpr float SUN_RADIUS = 18'100'000;
    const MTT_vector& sun = pl_planets[SUN].object->position;
    const MTT_vector& marker = slmp_pos_marker->object.position;
    constexpr int PLAYER = 0;  // slot of the player's ship
    // Moves the player's ship to the point at the distance x from `from`, and the marker on the map with it.
    const auto place_ship = [&](const MTT_vector& from, float x) {
        ship.object->position = {from.x + x, from.y, from.z};
        slmp_place_ship_marker(PLAYER, *slmp_pos_marker);
    };
    for (const int n : {EARTH, SATURN, LUNA, PLUTO}) {  // the ship is directly beside a body
        const PLT_planet& body = pl_planets[n];
        const MTT_vector& middle = slmp_objects[n].object.position;
        place_ship(body.object->position, body.radius * 1.1f);
        const float radius_on_map = body.radius * slmp_objects[n].object.scale;
        EXPECT_NEAR(distance(marker, middle), radius_on_map * (body.ring ? 2.4f : 1.2f), 2) << body.name;
        EXPECT_GT(marker.x, middle.x);
    }
    const float far = pl_planets[PLUTO].orbit_radius * 3;  // from the sun, beyond all planets
    place_ship(sun, far);
    EXPECT_NEAR(marker.x, far * ORBIT_SCALE, far * 1e-5f);
    place_ship(sun, 0);
    EXPECT_LE(distance(marker, {}), SUN_RADIUS * SUN_SCALE * 1.3f) << "a ship in the sun is shown near it";

    // A docked ship is shown at its station. In slmp_objects, the stations follow the bodies.
    ship.mode = HWSH_DOCKED;
    ship.station = pl_planets[MARS].station_slot;
    slmp_place_ship_marker(PLAYER, *slmp_pos_marker);
    EXPECT_EQ(distance(marker, slmp_objects[pl_planet_count + ship.station].object.position), 0);
    ship.station = -1;
}

// With a tracking computer, the map marks the ship that the player has targeted last, even if the player's
// target is a planet now.
TEST_F(solar_map, shows_the_target_only_with_a_tracking_computer) {
    RNT_poly_object object;
    hwsh_ships[5].object = &object;  // makes ship 5 exist
    tg_target_ship = 5;
    const struct {
        int computers;  // tracking computers on the player's ship
        uint8_t type;   // type of the player's target; tg_target_ship stays 5 in all cases
        bool shown;     // whether the map marks ship 5
    } cases[] = {{1, TG_SHIP, true}, {0, TG_SHIP, false}, {1, TG_PLANET, true}, {1, TG_NONE, false}};
    for (const auto& c : cases) {
        ship.equipment[HWSH_TRACKING_COMPUTER] = c.computers;
        tg_target_type = c.type;
        slmp_display_solar_system_map();
        EXPECT_EQ(slmp_target_marker->object.in_use, c.shown);
    }
    hwsh_ships[5].object = nullptr;
    tg_clear_target();
}

// ---- the planet window (slmpwn_planet_win), which describes a body

// Panes of the planet window: buttons that open pages, and the text and the controls of the open page
enum { BUTTONS = 1, TEXT = 3, PAGE = 4 };
enum { AUTOPILOT = 5, CITIES = 20, STATIONS = 30, ROTATE = 60, ANGLE = 61 };  // controls in the pane BUTTONS
enum { FIRST_CITY = 10, AUTOPILOT_TO_CITY = 19, AUTOPILOT_TO_STATION = 20 };  // controls in the pane PAGE

// Returns the captions of all controls in a pane of the planet window.
static std::vector<std::string> captions(int pane) {
    std::vector<std::string> found;
    const WNT_pane& p = slmpwn_planet_win->panes[pane];
    for (int i = 0; p.kind == WN_COMPONENTS && i < WN_MAX_COMPONENTS; ++i)
        if (wn_in_use(p.components[i])) found.push_back(p.components[i].caption);
    return found;
}

// Clicks a control in a pane of the planet window.
static void press(int pane, int component) {
    const WNT_pane& p = slmpwn_planet_win->panes[pane];
    const WNT_component& c = p.components[component];
    solar_map::hand.click(slmpwn_planet_win->x + p.x + c.x + 8, slmpwn_planet_win->y + p.y + c.y + 5);
}

// gl_explore_db has a number for each star, whose bits say what the player has explored there: bit 0 stands
// for the system, bit 1 for its body 1, bit 2 for its body 2 and so on.
TEST_F(solar_map, has_more_pages_for_explored_planets) {
    using Captions = std::vector<std::string>;
    constexpr int SOL = 0;  // Hipparcos number
    const uint32_t before = gl_explore_db[SOL];
    gl_explore_db[SOL] = 1;  // the system is explored, but none of its planets
    slmpwn_show_body(MARS);
    EXPECT_EQ(captions(BUTTONS), (Captions{"AUTO PILOT TO PLANET", "Details", "ROTATE "}));
    gl_explore_db[SOL] = 1 | 1 << MARS;
    slmpwn_show_body(MARS);
    EXPECT_EQ(captions(BUTTONS),
              (Captions{"AUTO PILOT TO PLANET", "Details", "Cities", "Stations", "ROTATE "}));
    slmpwn_show_body(SUN);
    EXPECT_EQ(captions(BUTTONS), Captions());
    gl_explore_db[SOL] = before;
}

TEST_F(solar_map, the_autopilot_flies_to_a_city) {
    slmpwn_show_body(MARS);
    press(BUTTONS, CITIES);
    EXPECT_EQ(captions(PAGE), (std::vector<std::string>{"Hellas", "Arcadia"}));  // the cities of Mars
    press(PAGE, FIRST_CITY + 1);
    press(PAGE, AUTOPILOT_TO_CITY);
    EXPECT_EQ(tg_target_type, TG_CITY);
    EXPECT_EQ(tg_target_city, 1);
    EXPECT_EQ(ship.mode, HWSH_FLYING_TO);
    EXPECT_EQ(ship.dest_id, MARS + (1 << 16));  // the city's number is in the upper half
    press(BUTTONS, AUTOPILOT);
    EXPECT_TRUE(ship.nav_stop) << "pressed during the flight, the button switches the autopilot off";
    tg_clear_target();
}

TEST_F(solar_map, the_autopilot_flies_to_a_station) {
    slmpwn_show_body(EARTH);
    press(BUTTONS, STATIONS);
    EXPECT_EQ(captions(PAGE), (std::vector<std::string>{"AUTO PILOT TO SPACE STATION"}));
    press(PAGE, AUTOPILOT_TO_STATION);
    EXPECT_EQ(tg_target_type, TG_STATION);
    EXPECT_EQ(ship.mode, HWSH_FLYING_TO);
    EXPECT_EQ(ship.dest_kind, HWSH_TO_STATION);
    EXPECT_EQ(ship.dest_id, pl_planets[EARTH].station_slot);
    tg_clear_target();
}

// New players often choose their destination before they launch.
TEST_F(solar_map, says_why_the_autopilot_does_not_fly_a_docked_ship) {
    slmpwn_show_body(EARTH);
    ship.mode = HWSH_DOCKED;
    slmpwn_error_win->hidden = 1;
    press(BUTTONS, AUTOPILOT);
    EXPECT_FALSE(slmpwn_error_win->hidden);
    EXPECT_EQ(ship.mode, HWSH_DOCKED);
    ship.mode = HWSH_BY_HAND;
    tg_clear_target();
}

TEST_F(solar_map, each_city_and_station_shows_its_own_market) {
    // Returns whether the window lists the goods of this market.
    const auto shows_market = [](const ECT_market& market) {
        static char list[GLIN_PANEL];
        list[0] = 0;
        glin_draw_market_list(market, list);
        return strstr(slmpwn_planet_win->panes[TEXT].text, list) != nullptr;
    };
    const PLT_planet& earth = pl_planets[EARTH];
    ship.equipment[HWSH_TRADING_COMPUTER] = 1;
    slmpwn_show_body(EARTH);
    EXPECT_TRUE(shows_market(earth.market));
    press(BUTTONS, CITIES);
    for (const int city : {0, 1}) {
        press(PAGE, FIRST_CITY + city);
        EXPECT_TRUE(shows_market(earth.cities[city].market)) << city;
    }
    press(BUTTONS, STATIONS);
    EXPECT_TRUE(shows_market(hwst_stations[earth.station_slot].market));
    slmpwn_show_body(LUNA);
    EXPECT_TRUE(shows_market(hwst_stations[pl_planets[LUNA].station_slot].market))
        << "without cities, the station's market is shown";
    slmpwn_show_body(MERCURY);
    EXPECT_EQ(strstr(slmpwn_planet_win->panes[TEXT].text, "COMMODITY"), nullptr) << "there is no market";
    ship.equipment[HWSH_TRADING_COMPUTER] = 0;
}

TEST_F(solar_map, a_click_on_the_3d_view_of_a_body_selects_a_point_to_fly_to) {
    slmpwn_show_body(MARS);
    press(BUTTONS, ROTATE);
    EXPECT_TRUE(wn_in_use(slmpwn_planet_win->panes[BUTTONS].components[ANGLE]))
        << "the body no longer turns by itself, but has a slider";
    // The middle of the 3D view: its pane is at (390, 15) in the window, and the view at (10, 10) in the
    // pane.
    const int x = slmpwn_planet_win->x + 390 + 10 + 135, y = slmpwn_planet_win->y + 15 + 10 + 111;
    hand.click_at_once(x, y);
    EXPECT_EQ(slmp_sel_body, MARS);
    EXPECT_NE(slmp_dest_vertex, -1);
    slmpwn_show_body(JUPITER);
    hand.click_at_once(x, y);
    EXPECT_EQ(slmp_sel_body, MARS) << "the 3D view of a gas giant must ignore clicks";
    slmpwn_show_body(MARS);
    press(BUTTONS, ROTATE);  // lets the bodies turn again
    EXPECT_FALSE(wn_in_use(slmpwn_planet_win->panes[BUTTONS].components[ANGLE]));
}
