// Landing on the pads of cities: the player's ship, traders, and the camera that shows the landing.
#include "ships/hw_ship_land_city.h"

#include "base/clock.h"
#include "dock/dock.h"
#include "player/command_results.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "scenes/roles.h"
#include "scenes/stage.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "structures/buildings/building_parts.h"
#include "support/cities.h"
#include "surface/fractal.h"
#include "weapons/collision/collision_pass.h"

namespace {

struct hw_ship_land_city : Over_earth {
    void SetUp() override {}  // each test chooses its own city
};

// Several ships can stand on a landing pad. SPOT_X and SPOT_Y are the spot of the ship that lands first,
// relative to the middle of the pad.
constexpr float SPOT_X = -315, SPOT_Y = -63;

// The modes that a ship goes through when it lands in a city, and when it takes off under the player's
// control.
const std::vector<int> CITY_LANDING_MODES = {
    HWSH_LANDING,          HWSH_LAND_LOWERING_GEAR, HWSH_LAND_CHOOSING, HWSH_CITY_CLIMBING,
    HWSH_CITY_FLYING_OVER, HWSH_CITY_DESCENDING,    HWSH_LANDED_AT_CITY};
const std::vector<int> TAKE_OFF_MODES = {HWSH_TAKING_OFF, HWSH_TAKE_OFF_LIFTING, HWSH_TAKE_OFF_CLIMBING,
                                         HWSH_TAKE_OFF_LEAVING, HWSH_BY_HAND};

// Converts a point of the world into the axes of the ship's landing pad: relative to the middle of its top,
// with z pointing down.
MTT_vector det_place_on_pad(const HWSHT_ship& ship, const MTT_vector& point) {
    const FRBDT_landing_pad& pad = frbd_city_db.cities[ship.land_settlement].pads[ship.land_stage];
    MTT_vector place = point - pad.position;
    mt_unrotate_point(place, pad.x_angle, pad.y_angle, pad.z_angle);
    return {place.x, place.y, place.z + pad.height};
}

float height_above_pad(const HWSHT_ship& ship) {
    return -det_place_on_pad(ship, ship.object->position).z;
}

// Expects the ship to stand on its pad, with its centre at this height above it.
void expect_on_pad(const HWSHT_ship& ship, float height) {
    const MTT_vector place = det_place_on_pad(ship, ship.object->position);
    EXPECT_NEAR(height_above_pad(ship), height, 2);  // 2: a pad isn't exactly level
    EXPECT_LT(hypot(place.x, place.y), frbd_city_db.cities[ship.land_settlement].pads[0].width);
}

// Moves the ship by a tick. Other ships than the player's have no purpose in these tests, so the game
// wouldn't move them.
void fly_tick(HWSHT_ship& ship) {
    if (hwsh_is_player(ship)) return scene_run_frames(1);
    hwshmv_move_ship_mode(ship);
    co_det_collision();
    ship.far = 0;
}

// Flies until the ship has the mode `last`. Returns all modes that the ship has had on the way, including the
// first and the last mode.
std::vector<int> fly_and_list_modes(HWSHT_ship& ship, int last, int most_frames = 10'000) {
    std::vector<int> modes = {ship.mode};
    for (int frame = 0; frame < most_frames && ship.mode != last; ++frame) {
        fly_tick(ship);
        if (ship.mode != modes.back()) modes.push_back(ship.mode);
    }
    return modes;
}

// Lands the player's ship, which must be above this city, and lets it take off again. Checks all modes of the
// ship on the way.
void land_and_take_off(int city) {
    HWSHT_ship& ship = hwsh_player();
    ASSERT_EQ(hwshld_request_landing(ship), SC_SUCCESS);
    EXPECT_EQ(fly_and_list_modes(ship, HWSH_LANDED_AT_CITY), CITY_LANDING_MODES);
    EXPECT_EQ(sc_screen_mode, SC_LANDED_AT_CITY);
    EXPECT_EQ(ship.land_settlement, city);
    EXPECT_EQ(dc_market, &pl_planets[ship.land_planet].cities[city].market) << "the player can trade there";
    scene_run_frames(100);
    expect_on_pad(ship, ship.land_gear_reach);
    hwshld_start_take_off(ship);
    EXPECT_EQ(fly_and_list_modes(ship, HWSH_BY_HAND), TAKE_OFF_MODES);
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
}

// Adds a ship at this point that flies to a city and wants to land there.
HWSHT_ship& add_trader(const MTT_vector& point, int planet, int city) {
    HWSHT_ship& ship = *scene_add_ship("Tern", 0, point);
    hwshnv_set_city_destination(ship, planet, city);
    ship.mode = HWSH_CITY_FLYING_TO;
    ship.mode_limit = 50;  // ticks that the ship will stay in the city
    // Ships far from the player would skip the flight.
    ship.player_distance = 5'000;
    ship.far = 0;
    ship.land_planet = planet;
    ship.land_settlement = city;
    return ship;
}

TEST_F(hw_ship_land_city, the_player_can_land_where_the_autopilot_ends) {
    constexpr int SUN = 0, CITY = 2;  // catalogue number of the star; index of the city
    scene_enter_ground(SUN, EARTH_BODY);
    HWSHT_ship& ship = scene_fly_beside(EARTH_BODY);
    tg_set_target(TG_CITY, nullptr);
    tg_target_planet = EARTH_BODY;
    tg_target_city = CITY;
    hwshnv_auto_pilot_request(ship);
    ASSERT_EQ(ship.mode, HWSH_FLYING_TO);
    fly_and_list_modes(ship, HWSH_BY_HAND);  // flies until the autopilot has ended
    // The autopilot ends high above the city. From there the player flies straight down to an altitude of
    // 6,000 units.
    const MTT_vector above = ship.object->position;
    scene_hover_at(mt_add_vector(above, hwshld_det_down(above), ship.altitude - 6'000));
    scene_run_frames(2);
    land_and_take_off(CITY);
}

// The player's ship is disabled after it has landed, and so becomes a wreck. After a repair the player can
// take off as usual.
TEST_F(hw_ship_land_city, a_disabled_player_ship_stays_on_its_pad) {
    const FRBDT_city& city = enter_settlement(0, EARTH_BODY, 0);
    scene_hover_at(scene_det_city_point(city.landing_base, 0, 0, 3'000));
    scene_run_frames(2);
    HWSHT_ship& ship = hwsh_player();
    ASSERT_EQ(hwshld_request_landing(ship), SC_SUCCESS);
    fly_and_list_modes(ship, HWSH_LANDED_AT_CITY);
    scene_disable_ship(ship);
    scene_run_frames(100);
    ASSERT_EQ(ship.mode, HWSH_LANDED_AT_CITY);
    EXPECT_EQ(sc_screen_mode, SC_LANDED_AT_CITY);
    expect_on_pad(ship, ship.land_gear_reach);
    hwshdm_repair_ship(ship);
    ASSERT_EQ(dc_undock_ship(), 0);
    scene_run_frames(1);
    EXPECT_EQ(ship.purpose, HWSH_NO_PURPOSE) << "the repaired ship isn't a wreck any more";
    EXPECT_EQ(fly_and_list_modes(ship, HWSH_BY_HAND), TAKE_OFF_MODES);
}

TEST_F(hw_ship_land_city, ships_land_at_an_alien_spaceport_without_touching_its_spire) {
    const FRBDT_city& port = enter_settlement(ALIEN_HIP, ALIEN_BODY, 0);
    // The spire, a tall tower that carries the pads, stands between the ship and the first pad.
    scene_hover_at(scene_det_city_point(port.base, 0, 2'000, 3'000));
    scene_run_frames(2);
    land_and_take_off(0);
}

// The player's ship is under the pads of an alien city when it begins a landing. It can't climb straight up
// to the pads, and must give up.
TEST_F(hw_ship_land_city, a_ship_stuck_under_landing_pads_gives_up_and_climbs_away) {
    for (const int number : {0, 1}) {  // a spaceport and a city
        const FRBDT_city& city = enter_settlement(ALIEN_HIP, ALIEN_BODY, number);
        scene_hover_at(scene_det_city_point(city.base, -173, 100, 500));  // 500 units above the ground
        scene_run_frames(2);
        HWSHT_ship& ship = hwsh_player();
        ASSERT_EQ(hwshld_request_landing(ship), SC_SUCCESS);
        EXPECT_EQ(
            fly_and_list_modes(ship, HWSH_BY_HAND, 3'000),
            (std::vector<int>{HWSH_LANDING, HWSH_LAND_LOWERING_GEAR, HWSH_LAND_CHOOSING, HWSH_CITY_CLIMBING,
                              HWSH_TAKE_OFF_CLIMBING, HWSH_TAKE_OFF_LEAVING, HWSH_BY_HAND}))
            << number;
        EXPECT_GT(ship.altitude, 5'000) << number;
    }
}

TEST_F(hw_ship_land_city, touching_a_building_briefly_does_not_stop_a_landing) {
    static HWSHT_ship ship;
    ship.mode = HWSH_CITY_CLIMBING;
    for (int push = 0; push < 60; ++push) hwshld_count_building_pushes(ship, true);
    EXPECT_EQ(ship.mode, HWSH_CITY_CLIMBING);
}

// Checks all modes (manoeuvres) of a trader from its approach to its departure. The mode HWSH_ENDED says that
// a manoeuvre is over and the ship needs a new one.
TEST_F(hw_ship_land_city, a_trader_lands_stays_for_a_while_and_leaves) {
    const FRBDT_city& city = enter_settlement(0, MARS_BODY, 0);
    // The player's ship hovers beside the city: far from the player, traders skip manoeuvres.
    scene_hover_at(scene_det_city_point(city.base, 3'000, 0, 4'000));
    HWSHT_ship& ship = add_trader(scene_det_city_point(city.landing_base, 0, 0, 8'000), MARS_BODY, 0);
    std::vector<int> landing = CITY_LANDING_MODES;
    landing.insert(landing.begin(), HWSH_CITY_FLYING_TO);
    EXPECT_EQ(fly_and_list_modes(ship, HWSH_LANDED_AT_CITY), landing);
    expect_on_pad(ship, ship.land_gear_reach);
    EXPECT_EQ(fly_and_list_modes(ship, HWSH_ENDED), (std::vector<int>{HWSH_LANDED_AT_CITY, HWSH_ENDED}));
    hwshld_start_take_off(ship);
    std::vector<int> take_off = TAKE_OFF_MODES;
    take_off.back() = HWSH_ENDED;  // in place of HWSH_BY_HAND, which is only for the player's ship
    EXPECT_EQ(fly_and_list_modes(ship, HWSH_ENDED), take_off);
    EXPECT_GT(height_above_pad(ship), 900);
}

TEST_F(hw_ship_land_city, a_ship_that_landed_far_from_the_player_takes_off_from_a_pad) {
    const FRBDT_city& city = enter_settlement(0, EARTH_BODY, 1);
    scene_hover_at(scene_det_city_point(city.base, 0, 0, 4'000));
    HWSHT_ship& ship = add_trader(scene_det_city_point(city.base, 0, 0, 8'000), EARTH_BODY, 1);
    ship.mode = HWSH_CITY_WAITING;
    ship.far = 1;
    EXPECT_EQ(fly_and_list_modes(ship, HWSH_TAKING_OFF),
              (std::vector<int>{HWSH_CITY_WAITING, HWSH_TAKING_OFF}));
    expect_on_pad(ship, 0);
}

TEST_F(hw_ship_land_city, ships_land_immediately_in_cities_that_are_not_loaded) {
    const MTT_vector above = scene_det_city_point(enter_settlement(0, EARTH_BODY, 0).base, 0, 0, 9'000);
    for (const int planet : {MARS_BODY, EARTH_BODY}) {
        if (planet == EARTH_BODY) fr_leave_fractal();
        HWSHT_ship& ship = add_trader(above, planet, 0);
        hwshld_fly_to_city(ship);
        EXPECT_EQ(ship.mode, HWSH_LANDED_AT_CITY) << planet;
    }
}

// Two ships land on the same pad.
TEST_F(hw_ship_land_city, each_ship_gets_its_own_spot_on_a_landing_pad) {
    const MTT_vector above = scene_det_city_point(enter_settlement(0, EARTH_BODY, 0).base, 0, 0, 9'000);
    HWSHT_ship &first = add_trader(above, EARTH_BODY, 0), &second = add_trader(above, EARTH_BODY, 0);
    for (HWSHT_ship* ship : {&first, &second}) {
        ship->ship.size = 60;
        ASSERT_TRUE(hwshld_find_landing_spot(*ship));
        ship->mode = HWSH_CITY_FLYING_OVER;  // in this mode, the ship's landing spot counts as taken
    }
    // Converts the landing spot of the first ship into the axes of the pad, whose z axis points down.
    const FRBDT_landing_pad& pad = frbd_city_db.cities[0].pads[0];
    MTT_vector spot = first.land_point - pad.position;
    int32_t x, y, z;
    mt_det_vector_angles(hwshld_det_down(pad.position), nullptr, x, y, z);
    mt_unrotate_point(spot, x, y, z);
    EXPECT_LT(mt_det_distance(spot, {SPOT_X, SPOT_Y, 0}), 0.5) << "the first ship gets the pad's first spot";
    EXPECT_GT(mt_det_distance(first.land_point, second.land_point), 60) << "the size of the ships";
}

// The first ship is too large for the landing pads of an alien city. The second ship is small enough, but
// starts under the pads, so that it can't climb to their height. Both ships must give up the landing.
TEST_F(hw_ship_land_city, a_ship_that_is_too_large_or_stuck_gives_up_and_climbs_away) {
    constexpr int CITY = 1;
    const FRBDT_city& city = enter_settlement(ALIEN_HIP, ALIEN_BODY, CITY);
    scene_hover_at(scene_det_city_point(city.base, 4'000, 0, 4'000));
    for (const bool stuck : {false, true}) {
        // The two ships start 3,700 units above the ground. The ship that gets stuck is nearer to the middle
        // of the city, below the landing pads.
        const MTT_vector start = scene_det_city_point(city.base, 0, stuck ? -1'300 : -2'500, 3'700);
        HWSHT_ship& ship = add_trader(start, ALIEN_BODY, CITY);
        if (!stuck) ship.ship.size = 280;  // too large for the pads
        // In spite of its name, land_normal points down.
        ship.land_normal = hwshld_det_down(ship.object->position);
        ship.mode = HWSH_CITY_CLIMBING;
        EXPECT_EQ(
            fly_and_list_modes(ship, HWSH_ENDED),
            (std::vector<int>{HWSH_CITY_CLIMBING, HWSH_TAKE_OFF_CLIMBING, HWSH_TAKE_OFF_LEAVING, HWSH_ENDED}))
            << stuck;
        EXPECT_GT(height_above_pad(ship), 1'000) << stuck;
        hw_delete_ship(ship);
    }
}

// Puts the player's ship on a landing pad of a human city, as if it had landed there. x and y are the
// distance from the middle of the pad, and `heading` is an angle in thousandths of a degree.
void stand_on_pad(int city, int pad_index, float x, float y, int32_t heading) {
    HWSHT_ship& ship = hwsh_player();
    // The landing base is the structure that carries all pads. `pad` is the position of the pad in the axes
    // of the landing base, in which z points down: the pad's height is -pad.z.
    const SDT_component& base = frbd_city_db.cities[city].landing_base;
    const MTT_vector& pad = sdbd_lpad_points[pad_index];
    ship.land_planet = frbd_city_db.planet;
    ship.land_settlement = city;
    ship.land_stage = pad_index;  // land_stage: on which pad the ship lands
    ship.land_point = scene_det_city_point(base, pad.x + x, pad.y + y, -pad.z);
    ship.mode = HWSH_LANDED_AT_CITY;
    // The directions of the ship's nose and belly, first in the axes of the landing base, then in the world.
    MTT_vector ahead = {1, 0, 0}, belly = {0, 0, 1};
    for (MTT_vector* axis : {&ahead, &belly}) {
        mt_rotate_point(*axis, 0, 0, heading);
        mt_rotate_point(*axis, base.x_angle, base.y_angle, base.z_angle);
    }
    scene_place_ship(mt_add_vector(ship.land_point, belly, -ship.land_gear_reach), ahead, belly);
}

// Puts the player's ship on each landing pad of a city, in all directions. No pad may hide the ship from the
// camera.
TEST_F(hw_ship_land_city, the_camera_sees_the_landed_ship_past_all_pads) {
    enter_settlement(0, EARTH_BODY, 0);
    const SDT_component& base = frbd_city_db.cities[0].landing_base;
    // Converts a point of the world into the axes of the landing base, in which all pads are horizontal.
    const auto det_place = [&base](const MTT_vector& point) {
        MTT_vector place = point - base.world_position;
        mt_unrotate_point(place, base.x_angle, base.y_angle, base.z_angle);
        return place;
    };
    for (int pad_index = 0; pad_index < SDBD_LPAD_POINTS; ++pad_index)
        for (int32_t heading = 0; heading < MT_TURN; heading += 30'000) {
            stand_on_pad(0, pad_index, SPOT_X, SPOT_Y, heading);
            hwshld_set_landed_view();
            const MTT_vector camera = det_place(sc_camera_pos),
                             ship = det_place(hwsh_player().object->position);
            EXPECT_GT(mt_det_distance(camera, ship), 10 * hwsh_player().ship.size);
            for (const MTT_vector& pad : sdbd_lpad_points) {
                // The line of sight from the ship to the camera must not cross the pad. `share` is the
                // position on this line at which the line has the height of the pad: 0 is at the ship, 1 at
                // the camera. If `share` isn't between 0 and 1, the ship and the camera are both above the
                // pad or both below the pad.
                const double share = (pad.z - ship.z) / (double(camera.z) - ship.z);
                if (share < 0 || share > 1) continue;
                const MTT_vector at_pad_height = mt_add_vector(ship, camera - ship, share);
                EXPECT_GT(mt_det_distance(at_pad_height, pad), sdbd_lpad_radius)
                    << pad_index << " " << heading;
            }
        }
}

// Lets ships of three sizes descend onto each pad. The camera comes down with them, and must not go
// through another pad.
TEST_F(hw_ship_land_city, the_camera_passes_no_pad_while_it_follows_a_landing_ship) {
    constexpr int HIP = 25'623;         // catalogue number of the star
    constexpr int BODY = 11, CITY = 2;  // the planet, and the index of the city
    constexpr int START = 1'000;        // height above the pad
    enter_settlement(HIP, BODY, CITY);
    // The landing base is the structure that carries all pads.
    const SDT_component& base = frbd_city_db.cities[CITY].landing_base;
    HWSHT_ship& ship = hwsh_player();
    // Lowers the ship onto this pad, and checks each movement of the camera.
    const auto come_down = [&](int pad_index, int32_t heading) {
        stand_on_pad(CITY, pad_index, SPOT_X, SPOT_Y, heading);
        ship.mode = HWSH_CITY_DESCENDING;
        const MTT_vector spot = ship.object->position, down = hwshld_det_down(spot);
        MTT_vector last = {};  // the camera's position in the previous frame
        for (int height = START; height >= 0; height -= 10, ++main_frame_count) {
            ship.object->position = mt_add_vector(spot, down, -height);
            hwshld_set_landed_view();
            // The camera's position in the axes of the landing base, with z pointing down.
            MTT_vector camera = sc_camera_pos - base.world_position;
            mt_unrotate_point(camera, base.x_angle, base.y_angle, base.z_angle);
            for (const MTT_vector& pad : sdbd_lpad_points) {
                // z points down. So the camera has just sunk past this pad if z was smaller than the pad's
                // before, and is larger now.
                const bool has_sunk_past = height != START && last.z <= pad.z && camera.z >= pad.z;
                if (!has_sunk_past) continue;
                EXPECT_GT(hypot(camera.x - pad.x, camera.y - pad.y), sdbd_lpad_radius)
                    << pad_index << " " << heading << " " << ship.ship.size;
            }
            last = camera;
        }
        // Next comes another pad. After a gap of two frames the game begins a new view: the camera jumps to
        // this pad, and doesn't swing there slowly.
        main_frame_count += 2;
    };
    for (const float size : {40.f, 80.f, 150.f}) {
        ship.ship.size = size;
        for (int pad_index = 0; pad_index < SDBD_LPAD_POINTS; ++pad_index)
            for (int32_t heading = 0; heading < MT_TURN; heading += 45'000) come_down(pad_index, heading);
    }
}

// Puts the player's ship onto a pad of the city, and moves the camera to it. `heading` is the direction of
// the ship's nose, thousandths of a degree.
void stand_on_pad(const FRBDT_city& city, int pad_index, int32_t heading) {
    const FRBDT_landing_pad& pad = city.pads[pad_index];
    const MTT_vector down = hwshld_det_down(pad.position);
    MTT_vector ahead = {1, 0, 0};
    mt_rotate_point(ahead, 0, 0, heading);
    mt_rotate_point(ahead, pad.x_angle, pad.y_angle, pad.z_angle);
    HWSHT_ship& ship = hwsh_player();
    ship.mode = HWSH_LANDED_AT_CITY;
    ship.land_stage = pad_index;
    ship.land_point = mt_add_vector(pad.position, down, -pad.height);  // on the pad's surface
    scene_place_ship(ship.land_point, ahead, down);
    // The camera would need some time to swing to the ship's new position. If a frame is left out, the camera
    // jumps to that position, because the game takes the gap for the start of a new view.
    main_frame_count += 2;
    hwshld_set_landed_view();
}

// The first three landing pads of an alien city stand around its spire, a tall tower. This is tested in two
// cities: in city 0 the spire reaches up to a station in space, in city 1 it is much lower.
TEST_F(hw_ship_land_city, the_camera_shows_the_spire_behind_a_ship_in_an_alien_city) {
    for (const int number : {0, 1}) {
        const FRBDT_city& city = enter_settlement(ALIEN_HIP, ALIEN_BODY, number);
        hwsh_player().land_planet = ALIEN_BODY;
        hwsh_player().land_settlement = number;
        for (int pad_index = 0; pad_index < 3; ++pad_index)
            for (int32_t heading = 0; heading < MT_TURN; heading += 30'000) {
                stand_on_pad(city, pad_index, heading);
                const FRBDT_landing_pad& pad = city.pads[pad_index];
                const MTT_vector& spire = pad.obstacle;  // a point on the axis of the spire
                const MTT_vector to_spire = hwmv_det_direction(pad.position, spire),
                                 view = hwmv_det_direction(sc_camera_pos, pad.position);
                EXPECT_GT(mt_dot_product(to_spire, view), 0.6)
                    << number << " " << pad_index << " " << heading;
            }
    }
}

// An older version of the game put the landing base in another place in this city, and saved games still have
// the player's ship there.
TEST_F(hw_ship_land_city, a_ship_saved_on_a_pad_moves_to_where_the_pad_is_now) {
    constexpr int TRITON_BODY = 18, CITY = 0, PAD = 1;
    constexpr float X = 100, Y = 50;  // position of the ship on the pad
    FRBDT_city& city = enter_settlement(0, TRITON_BODY, CITY);
    const SDT_component present_base = city.landing_base;
    city.landing_base = frbd_det_former_landing_base(CITY);
    EXPECT_GT(mt_det_distance(city.landing_base.world_position, present_base.world_position), 500);
    HWSHT_ship& ship = hwsh_player();
    stand_on_pad(CITY, PAD, X, Y, 0);
    city.landing_base = present_base;
    for (int load = 0; load < 2; ++load) {  // the second time the ship must stay where it is
        hwshld_follow_moved_pads();
        const MTT_vector& pad = sdbd_lpad_points[PAD];
        const MTT_vector spot = scene_det_city_point(present_base, pad.x + X, pad.y + Y, -pad.z);
        EXPECT_LT(mt_det_distance(ship.land_point, spot), 0.5);
        expect_on_pad(ship, ship.land_gear_reach);
    }
}

}  // namespace
