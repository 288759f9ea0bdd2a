#include "scenes/stage.h"

#include <algorithm>
#include <map>
#include <optional>
#include <span>
#include <sstream>
#include <utility>

#include "base/clock.h"
#include "base/options.h"
#include "career/economy.h"
#include "device/picture/env_mapping.h"
#include "frame/init_game.h"
#include "frame/init_options.h"
#include "frame/main_loop.h"
#include "frame/recording.h"
#include "galaxy/jump.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "player/weapon_settings.h"
#include "scenes/game.h"
#include "scenes/roles.h"
#include "shipgen/ship_templates.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "ui/win_local.h"
#include "weapons/beams.h"
#include "weapons/collision/collision.h"
#include "weapons/debris.h"
#include "weapons/explosion.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"
#include "weapons/trails.h"
#include "world/world.h"

FILE* scene_output = stdout;
int (*scene_save_picture)(const std::string& path);

// ---- reading the values of a script command, such as "ship Tern 3 0 0 500 0 0 0 0". If a word is no number,
// or a number is out of range, `line >> number` sets the error flag of the line. The functions for the
// commands then return false.

using Line = std::istringstream;  // a line of a script, from which the first word was already read

static std::istream& operator>>(std::istream& line, MTT_vector& v) {
    return line >> v.x >> v.y >> v.z;
}

static std::istream& read_angles(std::istream& line, int32_t& x, int32_t& y, int32_t& z) {
    for (int32_t* angle : {&x, &y, &z})
        if (line >> *angle) *angle = mt_wrap_angle(*angle);
    return line;
}

// Reads the number of a slot and returns its record, which may be free. Returns null if there is no such
// slot.
static HWSHT_ship* read_slot(Line& line) {
    int slot;
    return line >> slot && slot >= 0 && slot < HWSH_MAX_SHIPS ? &hwsh_ships[slot] : nullptr;
}

// Reads the number of a slot and returns the ship there, or null if there is none.
static HWSHT_ship* read_live_ship(Line& line) {
    HWSHT_ship* ship = read_slot(line);
    return ship && ship->object ? ship : nullptr;
}

// ---- the stage: empty space, in which a script places ships and debris

static std::optional<MTT_vector> camera;  // position that the script command "camera X Y Z" has set

// Keeps the camera where the script command "camera" has put it, looking at the origin. Does nothing if the
// script has not used this command.
static void hold_camera() {
    if (!camera) return;
    sc_set_view_mode(SC_VIEW_STILL);
    sc_camera_pos = *camera;
    sc_camera_speed = 0;
    sc_look_along(mt_scale_vector(*camera, -1), nullptr);
}

// Runs the script command "clear": removes all ships, stations and shots, and gives the player a new ship,
// far from all bodies. Always returns true, which means that the command was valid.
static bool clear(Line&) {
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object) hw_delete_ship(ship);
    for (HWSTT_station& station : std::span(hwst_stations, HWST_MAX_STATIONS)) hwst_clear_station(station);
    for (PLT_planet& body : std::span(pl_planets, size_t(pl_planet_count))) body.station_slot = -1;
    hwshin_incidents_off = true;  // no other ships arrive by themselves
    hwshsql_squadron_count = 0;   // the player leads no squadron
    sl_clear_weapon_fire();
    scwn_reset_weapon_settings();

    hwsh_create_player_ship();
    HWSHT_ship& player = hwsh_player();
    player.mode = HWSH_BY_HAND;
    player.last_speed = player.speed = 0;
    // Puts the ship far from all planets: outside the plane of their orbits, and more than twice as far from
    // the sun as the innermost planet. The sun is behind the ship, on its left side.
    const float first_orbit = float(mt_det_distance(pl_planets[0].position, pl_planets[1].position));
    player.object->position = mt_add_vector(pl_planets[0].object->position, {1, 1.5f, 1.5f}, first_orbit);
    nv_centre_origin();

    // Forgets the target, remote view and camera that were chosen before, and shows the view from the
    // cockpit.
    tg_clear_target();
    sl_clear_selections();
    scwn_end_remote_view(scwn_rem_view_object);
    tgls_build_target_lists();
    nv_det_local_planet();
    camera.reset();
    sc_screen_mode = SC_FLIGHT;
    sc_set_view_mode(SC_VIEW_COCKPIT);
    sc_set_player_camera();
    ct_centre_steering();
    ct_paused = 0;
    op_options_active = 0;
    return true;
}

// ---- ships and debris

// Returns the ship design of this name, or null if there is none. Builds each design only once.
static const SDSHT_ship* find_design(const std::string& name) {
    static std::map<std::string, SDSHT_ship> designs;
    if (const auto known = designs.find(name); known != designs.end()) return &known->second;
    SDSHT_ship design = {};
    return sdsh_create_ship_from_file(name.c_str(), design) ? nullptr : &(designs[name] = design);
}

// Adds a ship of this design at rest, with weapons but without equipment. weapon_grade is 0 to 5; 5 gives the
// best weapons. Returns null if there is no such design or no free slot.
HWSHT_ship* scene_add_ship(const std::string& name, int weapon_grade, const MTT_vector& position) {
    const SDSHT_ship* design = find_design(name);
    if (!design) return nullptr;
    // hwsh_generate_ship uses only designs from its own lists, and the design of the player's ship. So this
    // function puts the wanted design in the place of the player's while the ship is created.
    constexpr uint32_t PLAYERS_FORMAT = 0;  // means the design of the player's ship
    const SDSHT_ship players_design = std::exchange(hwsh_ship_database->user, *design);
    const int slot = hwsh_generate_ship(&position, PLAYERS_FORMAT, 0, uint8_t(weapon_grade), nullptr);
    hwsh_ship_database->user = players_design;
    if (slot < 0) return nullptr;

    HWSHT_ship& ship = hwsh_ships[slot];
    ship.user = slot == 0;  // slot 0 is the player's ship
    ship.mode = HWSH_BY_HAND;
    ship.last_speed = ship.speed = 0;
    ship.player_distance = float(mt_det_distance(hwsh_player().object->position, position));
    ship.far = ship.player_distance >= HWSH_FAR;
    hwsh_load_missile_racks(ship, 0, SL_HUMAN);  // creates the racks; weapon grade 0 leaves them empty
    std::ranges::fill(ship.equipment, 0);        // no shield units either
    ship.shield = 0;
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    ship.surface_area = hwsh_det_surface_area(ship);
    return &ship;
}

// Reads design, weapon grade, position, angles and speed from a script command, and adds such a ship. With
// `for_player`, the new ship replaces the player's. Returns false if the command isn't valid.
static bool read_ship(Line& line, bool for_player) {
    constexpr int BEST_GRADE = 5;
    std::string design;
    int grade;
    RNT_poly_object place;  // only its position and angles are used
    float speed;
    line >> design >> grade >> place.position;
    read_angles(line, place.x_angle, place.y_angle, place.z_angle) >> speed;
    if (!line || grade < 0 || grade > BEST_GRADE || !find_design(design)) return false;
    if (for_player) hw_delete_ship(hwsh_player());  // frees slot 0, which the new ship then gets
    HWSHT_ship* ship = scene_add_ship(design, grade, place.position);
    if (!ship) return false;
    ship->last_speed = ship->speed = speed;
    ship->object->x_angle = place.x_angle;
    ship->object->y_angle = place.y_angle;
    ship->object->z_angle = place.z_angle;
    hwmv_calc_axes(*ship->object);  // computes the directions of its axes from the angles
    return true;
}

// Reads ship, group of goods, item and units from a script command, and sets how many units of that item the
// ship has. Returns false if the command isn't valid.
static bool set_cargo(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    uint32_t group, item;
    int32_t units;
    if (!ship || !(line >> group >> item >> units) || units < 0) return false;
    int32_t* count = hwex_find_hold_count(*ship, group, item);
    if (!count) return false;
    *count = units;
    ship->cargo_mass = hwsh_det_cargo_mass(*ship);
    return true;
}

static bool show_lights(Line& line) {
    HWSHT_ship* ship = read_slot(line);
    if (!ship || !ship->object || !(line >> ship->lights_angle)) return false;
    ship->purpose = ship->first_purpose = HWSH_POLICE;
    return true;
}

static bool set_purpose(Line& line) {
    HWSHT_ship* ship = read_slot(line);
    int32_t purpose, mode;
    if (!ship || !ship->object || !(line >> purpose >> mode)) return false;
    // Wrecks and fighters can act alone in empty space. All other ships need a station or a leader.
    if (purpose != HWSH_WRECK && !hwsh_is_fighting(purpose)) return false;
    hwshin_set_armed_purpose(*ship, purpose);
    ship->mode = uint8_t(mode);
    return true;
}

static bool lend_squadron(Line& line) {
    int count;
    if (!(line >> count) || count > HWSHSQL_MAX_SHIPS - hwshsql_squadron_count) return false;
    scene_lend_squadron(count);
    return true;
}

// Reads type and position from a script command, and adds a piece of debris at rest, full of ferrous metals.
// Returns false if the command isn't valid.
static bool add_debris(Line& line) {
    uint32_t type;
    MTT_vector position;
    if (!(line >> type >> position)) return false;
    constexpr HWEXT_motion AT_REST = {.direction = {}, .speed = 0, .top_speed = 20, .acceleration = 0};
    if (const int slot = hwex_create_debris(type, position, AT_REST, AT_REST); slot >= 0) {
        const uint32_t tons = hwex_det_capacity(type);
        hwex_debris[slot].cargo = {.group = HWEX_COMMODITY,
                                   .item = EC_FERROUS_METALS,
                                   .tons_per_unit = 1,
                                   .units = tons,
                                   .capacity = tons};
    }
    return true;
}

static bool destroy(Line& line) {
    HWSHT_ship* ship = read_slot(line);
    if (ship && ship->object) hwshdm_destroy_all_components(*ship, nullptr);
    return ship;
}

// Reads a ship and the number of a component, and destroys the component.
static bool break_component(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    uint32_t number;
    if (!ship || !(line >> number) || number >= ship->ship.comp_count) return false;
    SDSHT_ship_comp& comp = ship->ship.comps[number];
    hwshdm_damage_component(comp, comp.damage_limit);
    hwshdm_process_damage(*ship, nullptr);
    return true;
}

// ---- weapons

// Reads a ship, a row of the table of guns, and a row of the table of beam weapons. Replaces the weapons on
// the ship's mounts by these two: heavy mounts carry the beam weapon, all others the gun. Row -1 removes the
// weapons. Returns false if the script command isn't valid.
static bool set_guns(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    int16_t gun, beam;
    if (!ship || !(line >> gun >> beam) || gun < -1 || beam < -1) return false;
    for (SDSHWPT_weapon_pos& mount : ship->ship.mounts)
        if (mount.kind >= 0 && mount.weapon != -1) mount.weapon = mount.kind < SDSH_HEAVY_MOUNT ? gun : beam;
    return true;
}

static bool set_shield(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    if (!ship || !(line >> ship->shield)) return false;
    ship->equipment[HWSH_SHIELD_UNITS] = 0;
    return true;
}

// Reads ship, missile type (a row of the missile table) and count from a script command, and loads the ship's
// first missile rack. Returns false if the command isn't valid.
static bool load_rack(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    int32_t row;
    uint32_t count;
    if (!ship || !ship->missile_rack_count || !(line >> row >> count)) return false;
    HWSHT_missile_rack& rack = ship->missile_racks[0];
    if (row < 0 || row >= HWMS_MISSILE_COUNT || count > std::size(rack.missiles)) return false;
    std::ranges::fill(rack.missiles, -1);  // -1: no missile at this place of the rack
    std::fill_n(rack.missiles, rack.loaded = count, row);
    return true;
}

static bool lock_target(Line& line) {
    const HWSHT_ship* ship = read_live_ship(line);
    if (!ship) return false;
    tg_set_target(TG_SHIP, ship->object);
    tg_target_ship = int32_t(ship->index);
    tg_lock_counter = TG_LOCKED;
    return true;
}

static bool set_turrets(Line& line) {
    return bool(line >> scwn_turret_mode);
}

static bool start_beam(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    if (ship) hwbm_create_beam(*ship);
    return ship;
}

static bool start_attack(Line& line) {
    HWSHT_ship *ship = read_live_ship(line), *target = read_live_ship(line);
    if (!ship || !target || ship == target || ship->user) return false;
    ship->purpose = ship->first_purpose = HWSH_PIRATE;
    hwshcb_start_attack(*ship, *target);
    return true;
}

// ---- the player

static bool equip(Line& line) {
    int item, count;
    if (!(line >> item >> count) || item < 0 || item >= HWSH_EQUIPMENT || count < 0) return false;
    hwsh_player().equipment[item] = count;
    hwsh_player().cargo_mass = hwsh_det_cargo_mass(hwsh_player());
    return true;
}

static bool join_squadron(Line& line) {
    const HWSHT_ship* ship = read_live_ship(line);
    if (!ship || ship->user || hwshsql_squadron_count == HWSHSQL_MAX_SHIPS) return false;
    // The zeros: the player hasn't selected the ship (the first), and the ship isn't on the screen (the
    // others).
    hwshsql_squadron_ships[hwshsql_squadron_count++] = {
        int32_t(ship->index), HWSHSQL_SERVING, ship->purpose, 0, 0, 0, 0, 0};
    return true;
}

// Reads a ship. Pays the player for it, as if they had towed this ship as a wreck to station 0.
static bool hand_in(Line& line) {
    HWSHT_ship* wreck = read_live_ship(line);
    if (!wreck || wreck->user) return false;
    wreck->order_a_id = wreck->station = 0;
    hwshsv_hand_in_salvage(*wreck);
    wreck->station = -1;
    return true;
}

static bool set_reflections(Line& line) {
    if (!(line >> op_video_options.cube_map)) return false;
    em_create_env_map();
    return true;
}

// Runs the script command "new": begins a new game at the title screen, which scripts otherwise leave out.
// Always returns true, which means that the command was valid.
static bool begin_new_game(Line&) {
    camera.reset();
    hwshin_incidents_off = false;
    const bool skipped = std::exchange(in_skip_title, false);
    in_restart_game();
    in_skip_title = skipped;
    return true;
}

// ---- time and pictures

static bool run_ticks(Line& line) {
    int ticks;
    if (!(line >> ticks)) return false;
    for (int i = 0; i < ticks; ++i) sc_move_objects();
    return true;
}

static bool set_camera(Line& line) {
    MTT_vector position;
    if (!(line >> position)) return false;
    camera = position;
    hold_camera();
    return true;
}

static bool set_arcade_mode(Line& line) {
    return bool(line >> op_user_options.arcade_mode);
}

static bool take_picture(Line& line) {
    std::string path;
    return line >> path && scene_save_picture && scene_save_picture(path) == 0;
}

// ---- what is printed

// Prints the fields as a row to scene_output, with tabs between them. Real numbers get four decimals, and a
// vector is printed as three numbers.
template <typename... Fields>
static void print_row(const Fields&... fields) {
    std::ostringstream row;
    row.precision(4);
    row << std::fixed;
    const auto add = [&row]<typename Field>(const Field& field) {  // adds a tab and the field
        if constexpr (std::is_same_v<Field, MTT_vector>)
            row << '\t' << field.x << '\t' << field.y << '\t' << field.z;
        else
            row << '\t' << field;
    };
    (add(fields), ...);                                    // adds all fields, one after the other
    fprintf(scene_output, "%s\n", row.str().c_str() + 1);  // without the first tab
}

// Tests a sphere for a collision with a structure (a station or building) that has only one part. Reads from
// a script command, in this order:
//   the shape of the part: kind, three angles, two corners of its box, radius, and two sizes whose meaning
//     depends on the kind
//   the part's position and three angles on the structure, and three angles of the structure itself
//   the sphere: position and radius
// Prints whether they touch, and the position of the sphere, which the test moves out of the shape. Returns
// false if the command isn't valid.
static bool probe_shape(Line& line) {
    SDT_component part = {};
    SDT_comp_bounds& shape = part.bounds;
    constexpr float EVERYWHERE = 1e9f;  // a radius so large that the sphere is always near the structure
    COT_collision_object structure = {.position = {}, .radius = EVERYWHERE, .part_count = 1, .parts = &part};
    COT_collision_object sphere = {};
    line >> shape.kind;
    read_angles(line, shape.x_angle, shape.y_angle, shape.z_angle);
    line >> shape.low >> shape.high >> shape.radius >> shape.first_size >> shape.second_size >> part.position;
    read_angles(line, part.x_angle, part.y_angle, part.z_angle);
    read_angles(line, structure.x_angle, structure.y_angle, structure.z_angle);
    if (!(line >> sphere.position >> sphere.radius)) return false;
    MTT_vector correction;
    float depth;
    const bool touched = co_det_structure_collision(structure, sphere, correction, depth);
    print_row("shape", int(touched), sphere.position);
    return true;
}

// Prints a row for the ship, for each of its components, and for each mount. Each row begins with `name`. The
// ship's row ends with the slots of the nearest ship and of four pieces of debris near the ship.
static void print_ship(const std::string& name, const HWSHT_ship& ship) {
    const HWSHT_debris_contact* near = ship.near_debris;
    print_row(name, "ship", ship.index, ship.object->position, ship.radius, ship.shield, ship.surface_area,
              ship.cargo_mass, ship.near_ship, near[0].debris, near[1].debris, near[2].debris,
              near[3].debris);
    for (uint32_t i = 0; i < ship.ship.comp_count; ++i) {
        const SDSHT_ship_comp& c = ship.ship.comps[i];
        print_row(name, "part", ship.index, i, c.type, c.position, c.radius, c.damage, c.damage_limit);
    }
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i)
        if (const SDSHWPT_weapon_pos& mount = ship.ship.mounts[i]; mount.kind >= 0)
            print_row(name, "mount", ship.index, i, mount.kind, mount.weapon, mount.position);
}

namespace {
struct Window {
    uint32_t frame;  // the frame in which the window was drawn
    std::string caption;
    WNT_area area;
};
}  // namespace
static std::vector<Window> drawn_windows;

// The game calls this for each window that it draws. Forgets the windows of earlier frames.
static void note_window(const WNT_win& win) {
    std::erase_if(drawn_windows, [](const Window& w) { return w.frame != main_frame_count; });
    if (!win.menu_bar) drawn_windows.push_back({main_frame_count, win.name, wn_window_area(win)});
}

// Returns the player's target: its index among all ships, stations and so on, or -1 if there is no target.
static int32_t det_target_index() {
    switch (tg_target_type) {
        case TG_SHIP: return tg_target_ship;
        case TG_STATION: return tg_target_station;
        case TG_PLANET: return tg_target_planet;
        case TG_ASTEROID: return tg_target_asteroid;
        case TG_CITY: return tg_target_city;
        case TG_TOWN: return tg_target_town;
        case TG_DEBRIS: return tg_target_debris;
        default: return -1;
    }
}

// Prints the modes of screen and view, the kind and index of the player's target, for how many frames it has
// been in sight, and a row for each open window.
static void print_screen(const std::string& name) {
    print_row(name, "screen", sc_screen_mode, int(sc_view_mode), int(tg_target_type), det_target_index(),
              tg_lock_counter);
    for (const auto& [frame, caption, area] : drawn_windows)
        if (frame == main_frame_count)
            print_row(name, "window", caption, area.x, area.y, area.width, area.height);
}

// Runs the script command "print NAME": prints the state of the screen, all ships, debris, effects, missiles
// and shots. Each row begins with this name. Returns false if the name is missing.
static bool print(Line& line) {
    std::string name;
    if (!(line >> name)) return false;
    print_screen(name);
    for (const HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object) print_ship(name, ship);
    for (const HWEXT_debris& d : std::span(hwex_debris, HWEX_MAX_DEBRIS))
        if (d.type)
            print_row(name, "debris", d.slot, d.type, d.object.position, d.radius, int(d.cargo.group),
                      int(d.cargo.item), d.cargo.units);
    print_row(name, "effects", hwgn_count_sparks(), pt_particle_count, hwex_count_fragments());
    for (int i = 0; i < HWMS_MAX_MISSILES; ++i)
        if (const HWMST_missile& missile = hwms_missiles[i]; missile.object.in_use)
            print_row(name, "missile", i, int(missile.weapon->type), missile.object.position);
    print_row(name, "shots", hwgnrg_rail_gun_fire.count(), hwgnbm_beam_gun_fire.count(),
              hwgnls_laser_gun_fire.count(), hwvp_count_segments());
    return true;
}

// ---- the commands of a script

static bool make_player(Line& line) {
    return read_ship(line, true);
}
static bool add_ship(Line& line) {
    return read_ship(line, false);
}

// The words with which a command can begin. The function reads the rest of the line, runs the command, and
// returns whether it was valid. The remarks show what follows the word.
// clang-format off
namespace {
static constexpr struct Command {
    const char* word;
    bool (*run)(Line&);
} COMMANDS[] = {
    {"clear",   clear},           // removes everything from the stage
    {"player",  make_player},     // DESIGN GRADE X Y Z AX AY AZ SPEED: gives the player another ship
    {"ship",    add_ship},        // DESIGN GRADE X Y Z AX AY AZ SPEED: adds a ship that nobody steers
    {"cargo",   set_cargo},       // SLOT GROUP ITEM UNITS: sets the cargo; groups as in weapons/debris.h
    {"lights",  show_lights},     // SLOT ANGLE: makes the ship a police ship, with its lights at this angle
    {"purpose", set_purpose},     // SLOT PURPOSE MODE: makes the ship a fighter or a wreck that acts by itself
    {"lend",    lend_squadron},   // COUNT: adds police ships to the player's squadron, in formation
    {"debris",  add_debris},      // TYPE X Y Z: adds a piece of debris at rest, full of ferrous metals
    {"destroy", destroy},         // SLOT: destroys all components of the ship
    {"break",   break_component}, // SLOT NUMBER: destroys a component and what is attached to it
    {"guns",    set_guns},        // SLOT GUN BEAM: arms all mounts with these rows of the weapon tables; -1: none
    {"shield",  set_shield},      // SLOT STRENGTH: sets the shield, which doesn't recharge
    {"rack",    load_rack},       // SLOT ROW COUNT: loads missiles of this type into the ship's first rack
    {"target",  lock_target},     // SLOT: makes the ship the player's locked target
    {"turrets", set_turrets},     // MODE: sets what turrets shoot at, as in player/weapon_settings.h
    {"attack",  start_attack},    // SLOT TARGET: makes the ship a pirate that attacks the ship TARGET
    {"beam",    start_beam},      // SLOT: starts the continuous beam of the ship's first plasma cannon
    {"equip",   equip},           // ITEM COUNT: sets the equipment of the player's ship
    {"squadron", join_squadron},  // SLOT: adds the ship to the player's squadron
    {"salvage", hand_in},         // SLOT: pays the player for the ship as a wreck, with the usual message
    {"reflect", set_reflections}, // 1 or 0: whether hulls mirror their surroundings
    {"new",     begin_new_game},  // leaves the stage and begins a new game at the title screen
    {"ticks",   run_ticks},       // COUNT: runs this number of ticks of the world, without drawing
    {"camera",  set_camera},      // X Y Z: looks from there at the origin, until "clear"
    {"arcade",  set_arcade_mode}, // 1: the usual camera is behind the ship; 0: it is in the cockpit
    {"picture", take_picture},    // FILE.png: saves a picture of the last frame
    {"shape",   probe_shape},     // 26 numbers (see probe_shape): tests a sphere for a collision with a shape
    {"print",   print},           // NAME: prints the state of screen, windows, ships, debris and effects
};
}  // namespace
// clang-format on

static DIT_frame_input input;  // mouse, keys and joystick, as the lines of a recorded run have left them

// Runs a script command that is a line of a recorded run, such as "key A 1", which presses a key. Also runs
// the frames that the line describes. Returns false if the line isn't valid.
static bool run_recorded_line(const std::string& word, const std::string& text) {
    RECT_run run;
    input.frame_ms = main_frame_ms;  // the line's times are counted from now
    // "screen" sets the size of the picture, which is possible only in the first line.
    if (word == "screen" || !rec_read_line(text, input, run)) return false;
    if (word == "settings") rec_use_settings();
    di_play_input(&run.frames);
    while (di_next_input() && !op_quit_request) {
        hold_camera();
        main_step();
    }
    di_play_input(nullptr);
    return true;
}

// Starts the game, and puts the player's ship into empty space. `screen` sets the size of the picture: a line
// like "screen 1280 1024", as in a recorded run.
static bool start(const std::string& screen) {
    RECT_run run;
    input = rec_at_rest();
    if (!rec_read_line(screen, input, run) || run.mode.width <= 0 || run.mode.height <= 0) return false;
    in_default_settings = true;
    wn_watch_drawing = note_window;
    scene_start_game(run.mode.width, run.mode.height);
    Line nothing;
    return clear(nothing);
}

// Runs one line of a script (a text that says which ships to place, and what happens to them). Starts the
// game before the first line. Returns false if the line isn't valid.
static bool run_line(const std::string& text) {
    Line line(text.substr(0, text.find('#')));  // "#" begins a comment
    std::string word, more;
    if (!(line >> word)) return true;  // an empty line
    static bool started;
    if (!started && word == "screen") return started = start(text);
    if (!started) started = start("screen 1280 1024");
    for (const Command& known : COMMANDS)
        if (word == known.word) return known.run(line) && !(line >> more);  // nothing may follow the values
    // All other words are those of a recorded run.
    return run_recorded_line(word, text);
}

bool scene_play(const std::string& lines) {
    std::istringstream all(lines);
    std::string text;
    for (int number = 1; std::getline(all, text); ++number)
        if (!run_line(text)) {
            fprintf(stderr, "line %d of the stage makes no sense: %s\n", number, text.c_str());
            return false;
        }
    return true;
}
