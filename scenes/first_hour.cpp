#include "scenes/first_hour.h"

#include <algorithm>
#include <string>

#include "base/options.h"
#include "device/input/pointer.h"
#include "dock/dock.h"
#include "frame/init.h"
#include "frame/recording.h"
#include "galaxy/star_system.h"
#include "options/options_win.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "scenes/pilot.h"
#include "screens/readings.h"
#include "ships/hw_ship_loadout.h"
#include "starmap/solar_map_win.h"
#include "surface/ring/fractal_ring.h"
#include "weapons/guns/guns.h"

static constexpr int SATURN = 6;

static HWSHT_ship& player() {
    return hwsh_player();
}
// Returns how many tons the hold has room for, as the window CARGO MANIFEST shows it to players.
static int count_free_tons() {
    return int(player().ship.cargo_capacity) - hwsh_det_cargo_mass(player());
}
// Returns the distance of the target, as the TARGET window shows it.
static double read_range() {
    TGT_place target;
    pilot_expect(tg_det_target_place(target), "keep the target");
    return sc_det_range(target.position);
}

static void start_game(int64_t date) {
    RECT_run run;
    DIT_frame_input at_rest = rec_at_rest();
    // This line of a recording sets the date on which the game starts.
    rec_read_line("started " + std::to_string(date), at_rest, run);
    const D3DT_mode mode = {1280, 720, 32};
    in_start(&mode);
    pilot_wait(100);
}

static void change_settings() {
    // Slots of controls: in the VIDEO window the list of picture sizes and two buttons, in the PREFERENCES
    // window two check boxes and a button
    enum { SIZES = 60, SAVE_SIZE = 98, APPLY = 99 };
    enum { ALIENS = 78, PIRATES = 77, SAVE = 0 };
    pilot_choose_from_menu(OP_MENU_VIDEO);
    pilot_choose_row(*op_video_win, 0, SIZES, op_video_win->panes[0].components[SIZES].row_count - 1);
    pilot_click(*op_video_win, 0, APPLY);
    pilot_click(*op_video_win, 0, SAVE_SIZE);
    pilot_close(*op_video_win);
    pilot_click(*op_main_win, 0, OP_MENU_PREFERENCES);
    for (const int control : {ALIENS, PIRATES, SAVE}) pilot_click(*op_pref_win, 0, control);
    pilot_press(SDL_SCANCODE_ESCAPE);
    pilot_expect(op_user_options.passive_aliens && op_user_options.passive_pirates, "be left in peace");
}

static void begin() {
    pilot_press(SDL_SCANCODE_SPACE);
    pilot_until("leave the title", 100, [] { return sc_screen_mode == SC_DOCKED; });
    pilot_expect(player().cash == 10'000, "begin with 10,000");
}

static void wait_for_autopilot() {
    pilot_until("arrive by autopilot", 10'000, [] { return player().mode == HWSH_BY_HAND; });
}

// F1 opens and closes the solar map.
static void fly_to_saturns_station() {
    // Panes and controls in the window of a planet: the pane with the tabs and its tab "stations", then the
    // pane with the station and its button for the autopilot
    enum { TAB_PANE = 1, STATIONS_TAB = 30, STATION_PANE = 4, AUTOPILOT = 20 };
    pilot_press(SDL_SCANCODE_F1);
    const WNT_area system = wn_inside_area(*slmpwn_system_win);
    // The planets lie in a line from the sun to the right: clicks along it until Saturn is selected.
    for (int x = 0; tg_target_planet != SATURN; x += 10) {
        pilot_expect(x < system.width, "find Saturn");
        pilot_click_at(system.x + x, system.y + system.height / 2);
    }
    for (int i = 0; i < 2; ++i)
        pilot_click_at(ct_cursor_x, ct_cursor_y);  // a double click opens Saturn's window
    pilot_click(*slmpwn_planet_win, TAB_PANE, STATIONS_TAB);
    pilot_click(*slmpwn_planet_win, STATION_PANE, AUTOPILOT);
    pilot_press(SDL_SCANCODE_F1);
    wait_for_autopilot();
}

// The autopilot has ended, but the ship is still flying towards the station.
static void dock() {
    pilot_until("come near the station", 1'000, [] { return read_range() < 3'500; });
    pilot_press(SDL_SCANCODE_D);
    pilot_until("be taken over", 300, [] { return player().speed == 0; });
    pilot_until("dock", 2'000, [] { return sc_screen_mode == SC_DOCKED && player().mode == HWSH_DOCKED; });
    pilot_expect(dc_docked_planet == SATURN, "be at Saturn's station");
}

static void swap_cannon_for_collector() {
    const auto& mounts = player().ship.mounts;
    constexpr bool ALIEN = false;
    constexpr int MOUNT_CLASS = 1;  // size of the mount; the largest collector that fits is chosen
    const int collector = hwgnbm_find_beam(HWGN_COLLECTOR, ALIEN, MOUNT_CLASS);  // row of the weapon table
    pilot_fit(int(std::ranges::find_if(mounts, hwgn_is_heavy) - mounts), collector);
    pilot_expect(player().cash > 9'900, "pay next to nothing for the collector");
}

// Shift and the key for a kind of target select the nearest target of this kind.
static void target_nearest(SDL_Scancode kind) {
    pilot_hold(SDL_SCANCODE_LSHIFT, true);
    pilot_press(kind);
    pilot_hold(SDL_SCANCODE_LSHIFT, false);
}

// If the target is a planet with a ring, the autopilot flies into the ring, among the asteroids.
static void fly_into_ring() {
    target_nearest(SDL_SCANCODE_P);
    pilot_expect(tg_target_type == TG_PLANET && tg_target_planet == SATURN, "target Saturn");
    pilot_press(SDL_SCANCODE_A);  // switches on the autopilot
    wait_for_autopilot();
}

// The collector takes in the ore of the asteroids that burst.
static void mine() {
    pilot_until("stop", 300, [] {
        pilot_hold_speed(0);
        return player().speed == 0;
    });
    pilot_until("fill the hold", 3'000, [] {
        const FRRGT_asteroid* rock = tg_find_target_asteroid();
        if (!rock) {  // no asteroid was targeted yet, or the targeted one has burst
            pilot_let_go();
            target_nearest(SDL_SCANCODE_T);  // T: asteroids
            return false;
        }
        const double degrees_off = pilot_steer(rock->position), range = read_range();
        pilot_hold_speed(range > 500 && degrees_off < 20 ? player().max_speed : 0);
        pilot_fire(range < 600 && degrees_off < 5);
        return count_free_tons() <= 1;
    });
    pilot_let_go();
}

static void sell_ore() {
    for (int ore = EC_FERROUS_METALS; ore <= EC_GEMSTONES; ++ore) pilot_trade(EC_COMMODITIES, ore, 0);
}

void scene_play_first_hour(int64_t date, int loads) {
    start_game(date);
    change_settings();
    begin();
    pilot_launch();
    fly_to_saturns_station();
    dock();
    swap_cannon_for_collector();
    for (int load = 0; load < loads; ++load) {
        const int32_t cash = player().cash;
        pilot_launch();
        fly_into_ring();
        mine();
        target_nearest(SDL_SCANCODE_S);  // the nearest station
        pilot_press(SDL_SCANCODE_A);
        wait_for_autopilot();
        dock();
        sell_ore();
        pilot_expect(player().cash >= cash + 2'000, "earn 2,000 with a load");
    }
    pilot_trade(EC_EQUIPMENT, HWSH_LONG_RANGE_SCANNERS, 1);
}
