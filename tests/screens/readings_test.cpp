// The values that windows show must be those of the world: the tests set a value, and then read it in the
// picture.
#include "screens/readings.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <cstring>
#include <string>
#include <vector>

#include "base/options.h"
#include "career/contracts/employment.h"
#include "career/contracts/mission.h"
#include "career/economy.h"
#include "dock/dock.h"
#include "frame/init.h"
#include "frame/init_game.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "player/weapon_settings.h"
#include "scenes/dock.h"
#include "screens/flight/flight_local.h"
#include "screens/information/info.h"
#include "screens/information/info_texts.h"
#include "screens/screen_win.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship_names.h"
#include "ships/hw_ship_value.h"
#include "starmap/galactic_map.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_local.h"
#include "starmap/star_labels.h"
#include "support/cockpit.h"
#include "support/picture.h"
#include "surface/fractal.h"
#include "weapons/debris.h"
#include "weapons/weapon_tables.h"

struct readings : Cockpit {
    static void SetUpTestSuite() { play("screen 1024 768"); }
    static void TearDownTestSuite() { in_shut_down(); }
    void SetUp() override {
        Cockpit::SetUp();
        ct_paused = 1;  // so that the game doesn't change the values that a test sets
        op_user_options.speed_multiplier = 2;
    }
    void TearDown() override {
        op_user_options.speed_multiplier = 1;
        ct_paused = 0;
    }
    // Returns whether the window is open and shows this text.
    static bool shows(const WNT_win* win, const std::string& text) {
        return !win->hidden && picture_shows(text, win->x, win->y, win->x + win->width, win->y + win->height);
    }
};

// SetUp has set the speed multiplier to 2: all ships fly twice as fast. The instruments show the speed that a
// ship would have without the multiplier.
TEST_F(readings, the_instruments_show_speeds_without_the_speed_multiplier) {
    HWSHT_ship& player = hwsh_player();
    player.speed = 7;
    frames(2);
    EXPECT_TRUE(shows(scwn_status_win, "3.5"));
    player.speed = -3;
    frames(2);
    EXPECT_TRUE(shows(scwn_status_win, "-1.5"));
}

TEST_F(readings, the_instruments_show_the_altitude_only_near_a_planet) {
    constexpr int ALTITUDE = 16;  // the control that shows the height above the ground
    const WNT_value shown = scwn_status_win->panes[0].components[ALTITUDE].value;
    hwsh_player().altitude = 500;  // a value that may be left from a flight over a gas giant
    frames(2);
    EXPECT_EQ(wn_get_value(shown), 0) << "there is no ground below the ship";
    fr_surface_active = true;
    scwn_update_status_win();
    fr_surface_active = false;
    EXPECT_EQ(wn_get_value(shown), 500);
}

TEST_F(readings, each_status_bar_shows_the_damage_of_its_own_components) {
    constexpr uint32_t GREEN = 0x20c040;
    // Each type of component, with the number of the bar that shows its damage.
    const std::pair<uint32_t, int> cases[] = {{SDSH_ENGINE, 1}, {SDSH_COCKPIT, 2}, {SDSH_TOP_WING, 3}};
    for (const auto& [type, damaged_bar] : cases) {
        play("clear");
        for (SDSHT_ship_comp& comp : std::span(hwsh_player().ship.comps, hwsh_player().ship.comp_count))
            if (comp.type == type) comp.damage = comp.damage_limit;
        frames(2);
        for (int bar = 1; bar <= 3; ++bar) {
            // A point near the right end of the bar, which is green only without damage.
            const int x = scwn_status_win->x + 138, y = scwn_status_win->y + 34 + bar * wn_char_height + 5;
            EXPECT_EQ(picture_pixel_is(x, y, GREEN), bar != damaged_bar) << type << " " << bar;
        }
    }
}

TEST_F(readings, the_weapons_window_shows_the_chosen_missile_rack_and_each_turret) {
    play("clear\nplayer Pelican\nframes 1");  // a ship with several racks and turrets
    HWSHT_ship& player = hwsh_player();
    ASSERT_GT(player.missile_rack_count, 1u);
    for (const int rack : {0, 1}) {
        player.missile_racks[rack].loaded = 1;
        player.missile_racks[rack].missiles[0] = 2 + rack;  // another type of missile in each rack
    }
    for (const int rack : {0, 1}) {
        scwn_selected_magazine = rack;
        frames(2);
        for (const int other : {0, 1})
            EXPECT_EQ(shows(scwn_weapons_win, hwms_missile_defs[2 + other].name), other == rack);
    }
    // The missile that will be launched first is the lowest. Looks for the second one above it.
    player.missile_racks[0].loaded = 2;
    player.missile_racks[0].missiles[1] = 3;
    scwn_selected_magazine = 0;
    frames(2);
    const WNT_win& win = *scwn_weapons_win;
    int bottom = win.y + win.height;  // of the part of the window that still shows the first missile
    const auto shows_above = [&](int missile) {
        return picture_shows(hwms_missile_defs[missile].name, win.x, win.y, win.x + win.width, bottom);
    };
    while (shows_above(2)) --bottom;
    EXPECT_TRUE(shows_above(3));
    ASSERT_TRUE(use(scwn_weapons_win, "TURRETS"));
    frames(1);
    constexpr int FIRST_TURRET = 100;
    const WNT_component& turret = scwn_weapons_win->panes[1].components[FIRST_TURRET];
    ASSERT_TRUE(wn_in_use(turret));
    // In the dock, the place for this turret is called "Class 2 Turret", for example. The window must name
    // the same class.
    const std::string kind = sdsh_find_mount_kind_name(player.ship.mounts[turret.item].kind);
    EXPECT_THAT(turret.caption, testing::StartsWith(kind.substr(0, strlen("Class 1"))));
    use(scwn_weapons_win, "ORDNANCE");  // opens the page with the missiles again
}

TEST_F(readings, the_target_window_describes_each_kind_of_target) {
    constexpr int EARTH = 3;
    play("debris rock at 0 0 700");
    HWSHT_ship& ship = add({0, 0, 1'500}, "Shrike");
    ship.speed = 7;
    HWEXT_debris& rock = hwex_debris[0];
    rock.thrown = {{0, 0, 1}, 3, 20, 0};
    rock.cargo = {HWEX_COMMODITY, EC_GEMSTONES, 2, 17, 34};
    const PLT_planet& earth = pl_planets[EARTH];
    // Returns the number as the target window writes it: without its fraction.
    const auto whole = [](double number) { return std::string(sc_write_whole(number).text); };
    const struct {
        const char* what;
        uint8_t type;
        RNT_poly_object* object;
        std::vector<std::string> texts;  // the window must show all of these
    } cases[] = {
        {"ship", TG_SHIP, ship.object, {"Shrike", std::string(ship.registration, 7), "RANGE", "1500", "3.5"}},
        {"planet",
         TG_PLANET,
         earth.object,
         {whole(sc_det_range(earth.object->position)), whole(earth.radius)}},
        {"town", TG_TOWN, earth.object, {earth.cities[earth.city_count].name}},
        {"debris", TG_DEBRIS, &rock.object, {"700", "1.5", "34 Tons", "Gemstones"}},
    };
    for (const auto& c : cases) {
        tg_target_ship = int32_t(ship.index);
        tg_target_planet = EARTH;
        tg_target_debris = 0;
        tg_set_target(c.type, c.object);
        frames(2);
        for (const std::string& text : c.texts)
            EXPECT_TRUE(shows(scwn_target_win, text)) << c.what << ": " << text;
    }
}

// Returns how many triangles the window's pictures have.
static uint32_t count_triangles(WNT_win* win) {
    uint32_t counts[2];
    for (const int rolled_up : {0, 1}) {
        win->rolled_up = uint8_t(rolled_up);
        readings::frames(2);  // until the picture shows what has just been selected
        const uint32_t before = d3d_counts.triangles;
        readings::frames(1);
        counts[rolled_up] = d3d_counts.triangles - before;
    }
    win->rolled_up = 0;
    return counts[0] - counts[1];
}

// Selects two ships and two bodies, whose models have different numbers of triangles.
TEST_F(readings, the_pictures_of_target_and_scanner_show_what_is_selected) {
    constexpr int EARTH = 3, MOON = 10;  // the moon has no air
    const int ships[] = {int(add({0, 0, 1'500}, "Shrike").index), int(add({0, 300, 1'500}, "Swift").index)};
    scwn_ship_win->hidden = 0;
    uint32_t target[2], scanned[2], body[2];
    for (const int i : {0, 1}) {
        tg_choose_ship(ships[i]);
        target[i] = count_triangles(scwn_target_win);
        scanned[i] = count_triangles(scwn_ship_win);
        tg_target_planet = i ? MOON : EARTH;
        tg_set_target(TG_PLANET, pl_planets[tg_target_planet].object);
        body[i] = count_triangles(scwn_target_win);
    }
    scwn_ship_win->hidden = 1;
    EXPECT_NE(target[0], target[1]);
    EXPECT_NE(scanned[0], scanned[1]);
    EXPECT_NE(body[0], body[1]);
}

TEST_F(readings, the_target_window_shows_the_damage_of_the_target_and_not_of_the_player) {
    HWSHT_ship& ship = add({0, 0, 1'500});
    play("target ship 1");
    // Returns the pixels of the bars in the target's window: all that is below the caption bar, the picture
    // of the ship and three lines of text.
    const auto read_bars = [] {
        frames(1);
        const int x = scwn_target_win->x, y = scwn_target_win->y;
        return picture_part(x, y + 14 + 103 + 3 * wn_char_height, x + scwn_target_win->width,
                            y + scwn_target_win->height);
    };
    const std::vector<uint32_t> whole = read_bars();
    for (HWSHT_ship* hurt : {&hwsh_player(), &ship}) {
        for (SDSHT_ship_comp& comp : sdsh_comps(hurt->ship)) comp.damage = comp.damage_limit / 2;
        EXPECT_EQ(read_bars() != whole, hurt == &ship);
    }
}

TEST_F(readings, the_owners_page_shows_each_number_beside_its_caption) {
    HWSHT_ship& player = hwsh_player();
    const std::pair<const char*, int> rows[] = {
        {"Planets Explored", HWSH_PLANETS_EXPLORED}, {"Systems Explored", HWSH_SYSTEMS_EXPLORED},
        {"Ships Destroyed", HWSH_SHIPS_DESTROYED},   {"Tonnage Destroyed", HWSH_TONS_DESTROYED},
        {"Ships Salvaged", HWSH_SHIPS_SALVAGED},     {"Tonnage Salvaged", HWSH_TONS_SALVAGED},
    };
    for (const auto& [caption, entry] : rows) player.history[entry] = 100 + entry;
    player.cash = 12'345;
    in_create_owner_text(player);
    // Expects a line with this caption, and with the value from column 21 on.
    const auto expect_line = [](std::string line, const std::string& value) {
        line.resize(21, ' ');
        EXPECT_NE(std::string(in_owner_text).find("\n" + line + value), std::string::npos) << line;
    };
    for (const auto& [caption, entry] : rows) expect_line(caption, std::to_string(100 + entry));
    expect_line("Cash", "£12345");
}

// The test gives each number of the ship a different value. So a number that stands beside the wrong caption
// is noticed.
TEST_F(readings, the_pages_of_the_players_ship_show_each_number_beside_its_caption) {
    HWSHT_ship& player = hwsh_player();
    std::tie(player.engine_percent, player.booster_percent, player.retro_percent) = std::tuple(50, 60, 70);
    std::tie(player.has_legs, player.legs_ok, player.has_wings, player.wings_ok) = std::tuple(1, 1, 1, 0);
    player.cargo_mass = 7;
    mi_find_employment(player, MI_NAVY)[MI_POINTS] = 15;  // makes the player a midshipman
    // The screen shows how much damage a component can take in all. The damage that it has must not matter.
    player.ship.comps[0].damage = 1;
    in_show_ship(0);
    in_create_status_text(player);
    const struct {
        const char *text, *line;
    } cases[] = {
        {in_status_text, "\nENGINE EFFICIENCY         : 50%"},
        {in_status_text, "\nBOOST EFFICIENCY          : 60%"},
        {in_status_text, "\nRETRO EFFICIENCY          : 70%"},
        {in_status_text, "\nWINGS                     : UNABLE"},
        {in_cargo_text, "\nTotal Cargo Capacity        36 Tons"},
        {in_cargo_text, "\nTotal Cargo                  7 Tons"},
        {in_cargo_text, "\nFree Cargo Capacity         29 Tons"},
        {in_owner_text, "\nPolice Rank          None"},
        {in_owner_text, "\nRoyal Navy Rank      Midshipman"},
    };
    for (const auto& c : cases) EXPECT_THAT(c.text, testing::HasSubstr(c.line));
    EXPECT_THAT(in_status_text, testing::Not(testing::HasSubstr("LANDING GEAR")))
        << "shown only if destroyed";
    constexpr int FIRST_LIMIT = 12;  // the control with the first component's damage limit
    EXPECT_EQ(in_comp_win->panes[1].components[FIRST_LIMIT].caption,
              std::to_string(player.ship.comps[0].damage_limit));
}

TEST_F(readings, the_scanner_describes_the_selected_ship_or_debris) {
    play("debris rock at 0 0 700");
    hwex_debris[0].thrown = {.direction = {0, 0, 1}, .speed = 3, .top_speed = 20, .acceleration = 0};
    hwex_debris[0].cargo = {
        .group = HWEX_COMMODITY, .item = EC_GEMSTONES, .tons_per_unit = 2, .units = 17, .capacity = 34};
    HWSHT_ship& outlaw = add({0, 0, 1'500}, "Shrike");
    // Six acts of piracy, with a fine of £1,000,000 for each. The reward is a 600th of all fines.
    outlaw.piracy = 6;
    outlaw.crime_status = 4;  // wanted
    outlaw.mode = HWSH_ATTACKING;
    equip(HWSH_DEBRIS_ANALYSER);
    scwn_ship_win->hidden = 0;
    frames(2);
    tg_choose_ship(int(outlaw.index));
    point(1, 700);  // the mouse pointer must not cover a line
    for (const std::string& line : {"REGISTRATION  : " + std::string(outlaw.registration, 7),
                                    std::string("MODE          : ") + hwsh_det_mode_name(HWSH_ATTACKING),
                                    std::string("REWARD        : £10000")})
        EXPECT_TRUE(shows(scwn_ship_win, line)) << line;
    ASSERT_TRUE(use(scwn_ship_win, "DEBRIS"));
    point(1, 700);
    for (const char* line : {"RANGE             : 700", "VELOCITY          : 1.5",
                             "MASS              : 34 Tons", "CONTENTS          : Gemstones"})
        EXPECT_TRUE(shows(scwn_ship_win, line)) << line;
    use(scwn_ship_win, "SPACECRAFT");
    scwn_ship_win->hidden = 1;
}

// F5 opens and closes the tactical screen, which has the console.
TEST_F(readings, the_squadrons_console_shows_range_and_speed) {
    add({0, 0, 1'500});  // a ship that doesn't belong to the squadron
    HWSHT_ship& ship = add({0, 0, 900});
    play("enlist ship " + std::to_string(ship.index));
    ship.speed = 7;
    ct_paused = 0;
    press(DI_KEY_F5);
    ct_paused = 1;
    ship.speed = 7;  // again, as the game may have changed it before the pause
    frames(2);
    EXPECT_TRUE(shows(scwn_cmd_win, "900"));
    EXPECT_TRUE(shows(scwn_cmd_win, "3.5"));
    ct_paused = 0;
    press(DI_KEY_F5);
}

TEST_F(readings, the_galactic_map_labels_nearby_stars_only_if_labels_are_switched_on) {
    ct_paused = 0;
    press(DI_KEY_F2);
    ASSERT_EQ(sc_screen_mode, SC_GALACTIC_MAP);
    point(1, 700);
    const auto sees_label = [] { return picture_shows("Distance", 0, 300, 1'024, 768); };
    gl_show_labels = 0;
    frames(2);
    EXPECT_FALSE(sees_label());
    gl_show_labels = 1;
    frames(2);
    EXPECT_TRUE(sees_label());
    constexpr int SIRIUS = 32'349;  // the star's Hipparcos number
    // Draws the label of Sirius as if the player were there.
    const int home = std::exchange(sl_cur_star_id, gl_hip_index[SIRIUS]);
    gl_draw_star_label(sl_cur_star_id, 100, 600, false);
    sl_cur_star_id = home;
    EXPECT_TRUE(picture_shows("Distance 0.000000", 0, 0, 1'024, 768))
        << "the distance is counted from the player's star";
    gl_show_labels = 0;
    press(DI_KEY_F2);
}

TEST_F(readings, names_in_the_sky_and_on_the_map_are_shown_while_alt_is_held) {
    const std::string alt = "key " + std::to_string(DI_KEY_LEFT_ALT);
    // In flight the stars get labels ("Distance…"), on the solar map the planets and moons.
    for (const bool on_map : {false, true}) {
        const char* text = on_map ? "Planet : Earth" : "Distance";
        if (on_map) {
            press(DI_KEY_F1);
            constexpr int EARTH = 3;
            slmp_select_body(EARTH);
        }
        point(1, 700);
        for (const bool held : {true, false}) {
            play(alt + (held ? " 1" : " 0"));
            frames(2);
            EXPECT_EQ(picture_shows(text, 0, 300, 1'024, 768), held) << text;
        }
        if (on_map) press(DI_KEY_F1);
    }
}

// Changes the names of all cities. If this changes the picture of the map, the map shows these names.
TEST_F(readings, the_solar_map_names_cities_only_of_explored_planets) {
    constexpr int EARTH = 3;
    press(DI_KEY_F1);
    ASSERT_EQ(sc_screen_mode, SC_SOLAR_MAP);
    slmp_select_body(EARTH);
    slmp_view_dist = 4 * slmp_det_radius(slmp_objects[EARTH]);
    PLT_planet& earth = pl_planets[EARTH];
    const uint32_t before = gl_explore_db[0];  // bit 0: Sol's system is explored; bit 3: Earth is explored
    for (const bool known : {true, false}) {
        gl_explore_db[0] = 1 | known << EARTH;
        // Changes the first letter of each city's name, and returns the new picture.
        const auto draw_after_change = [&earth](int by) {
            for (int i = 0; i < earth.city_count; ++i)
                earth.cities[i].name[0] = char(earth.cities[i].name[0] + by);
            frames(1);
            // Leaves out the window at the top, which shows a moving sun.
            return picture_part(0, 300, 1'024, 768);
        };
        EXPECT_EQ(draw_after_change(1) != draw_after_change(-1), known);
    }
    gl_explore_db[0] = before;
    press(DI_KEY_F1);
}

TEST_F(readings, the_shops_show_data_and_costs_of_the_selected_goods) {
    in_restart_game();
    ASSERT_TRUE(scene_enter_earth_dock());
    HWSHT_ship& player = hwsh_player();
    scene_damage_ship(player, 40);
    dc_init_dock_screen();

    enum { LIST, GOODS };  // panes
    // Two controls of the workshop: the second part of the ship, and the check mark that selects it for
    // repair
    constexpr int SECOND_PART = 10 + 3, ITS_MARK = SECOND_PART + 2;
    const int part = dc_work_win->panes[LIST].components[SECOND_PART].item;
    const int gun = dc_gun_win->panes[GOODS].components[1].item,
              missile = dc_ord_win->panes[GOODS].components[1].item;
    HWSHT_ship& sale = hwsh_ships[dc_yard_win->panes[LIST].components[0].item];
    hwsh_det_ship_cost(sale, *dc_market);
    const HWGNT_gun_def& figures = hwgn_gun_defs[gun];
    // Returns the entry of a good in the station's market.
    const auto item = [](int group, int number) { return dc_market->items[EC_GROUP[group].first + number]; };
    const auto pounds = [](int64_t sum) { return "£" + std::to_string(sum); };
    const int64_t value = int64_t(player.cost_totals.value) - player.weapons_value,
                  repair = player.cost_totals.repair_cost;
    const struct {
        const char* window;
        int pane, component;                                     // the control to press
        size_t columns;                                          // how wide the captions are
        std::vector<std::pair<const char*, std::string>> lines;  // caption and value
    } shops[] = {
        {"light",
         GOODS,
         1,
         20,
         {{"SHIELD DAMAGE", std::to_string(figures.shield_damage)},
          {"HULL DAMAGE", std::to_string(figures.hull_damage)},
          {"PRICE", pounds(item(EC_GUNS, gun).price)},
          {"QUANTITY AVL", std::to_string(item(EC_GUNS, gun).stock)}}},
        {"ordnance",
         GOODS,
         1,
         15,
         {{"MISSILE CLASS", std::to_string(hwms_missile_defs[missile].rack_class + 1)},
          {"PRICE", pounds(item(EC_MISSILES, missile).price)}}},
        {"workshop",
         LIST,
         ITS_MARK,
         20,
         {{"Fix All", pounds(repair)}, {"Fix Selected", pounds(player.component_costs[part].repair_cost)}}},
        {"yard",
         LIST,
         0,
         37,
         {{"Market Value of Current Ship", pounds(value)},
          {"Repair Cost of Current Ship", pounds(repair)},
          {"Trade in Value of Current Ship", pounds(value - repair)},
          {"Cost to Buy Selected Ship", pounds(int64_t(sale.cost_totals.value) - value + repair)}}},
    };
    for (const auto& shop : shops) {
        // Closes the windows of the dock, so that none covers the window of this shop.
        for (WNT_win* win = dc_main_win->next; win; win = win->next) win->hidden = 1;
        WNT_win* win = scene_open_dock_window(shop.window);
        ASSERT_TRUE(scene_press_control(*win, shop.pane, shop.component)) << shop.window;
        point(1, 700);
        for (auto [caption, reading] : shop.lines) {
            std::string line = caption;
            line.resize(shop.columns, ' ');
            line += " : " + reading;
            EXPECT_TRUE(shows(win, line)) << shop.window << ": " << line;
        }
    }
}

TEST_F(readings, the_shipyard_shows_the_ship_on_sale) {
    in_restart_game();
    ASSERT_TRUE(scene_enter_earth_dock());
    ct_paused = 1;
    for (WNT_win* win = dc_main_win->next; win; win = win->next) win->hidden = 1;
    WNT_win* win = scene_open_dock_window("yard");
    HWSHT_ship& sale = hwsh_ships[win->panes[0].components[0].item];
    const uint32_t triangles = count_triangles(win);
    sale.ship = hwsh_player().ship;  // another design
    EXPECT_NE(count_triangles(win), triangles);
}

TEST_F(readings, the_loaders_window_shows_the_first_missile_of_a_rack_lowest) {
    in_restart_game();
    ASSERT_TRUE(scene_enter_earth_dock());
    HWSHT_missile_rack& rack = hwsh_player().missile_racks[0];
    rack.loaded = 2;
    std::tie(rack.missiles[0], rack.missiles[1]) = std::tuple(2, 3);  // two types of missile
    for (WNT_win* win = dc_main_win->next; win; win = win->next) win->hidden = 1;
    WNT_win* win = scene_open_dock_window("loaders");
    constexpr int FIRST_RACK = 10;  // the button that selects the rack
    ASSERT_TRUE(scene_press_control(*win, 0, FIRST_RACK));
    point(1, 700);
    // In pixels: the height of each missile's box, and where the lowest box ends.
    constexpr int BOX_HEIGHT = 25, FOOT = 340;
    for (const int place : {0, 1}) {
        const int bottom = win->y + FOOT - BOX_HEIGHT * place;
        EXPECT_TRUE(picture_shows(hwms_missile_defs[rack.missiles[place]].name, win->x + 330,
                                  bottom - BOX_HEIGHT, win->x + win->width, bottom))
            << place;
    }
}
