#include "scenes/stage.h"

#include <algorithm>
#include <map>
#include <optional>
#include <span>
#include <sstream>
#include <utility>

#include "base/clock.h"
#include "base/options.h"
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

// ---- reading a line. What is out of range fails like what isn't a number.

using Line = std::istringstream;

static std::istream& operator>>(std::istream& line, MTT_vector& v) {
    return line >> v.x >> v.y >> v.z;
}

static std::istream& read_angles(std::istream& line, int32_t& x, int32_t& y, int32_t& z) {
    for (int32_t* angle : {&x, &y, &z})
        if (line >> *angle) *angle = mt_wrap_angle(*angle);
    return line;
}

// In use or not; null when the line names no slot.
static HWSHT_ship* read_slot(Line& line) {
    int slot;
    return line >> slot && slot >= 0 && slot < HWSH_MAX_SHIPS ? &hwsh_ships[slot] : nullptr;
}

// Null when the line names no ship.
static HWSHT_ship* read_live_ship(Line& line) {
    HWSHT_ship* ship = read_slot(line);
    return ship && ship->object ? ship : nullptr;
}

// ---- the empty stage

static std::optional<MTT_vector> camera;  // where the line "camera" has put it

static void hold_camera() {
    if (!camera) return;
    sc_set_view_mode(SC_VIEW_STILL);
    sc_camera_pos = *camera;
    sc_camera_speed = 0;
    sc_look_along(mt_scale_vector(*camera, -1), nullptr);
}

static bool clear(Line&) {
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object) hw_delete_ship(ship);
    for (HWSTT_station& station : std::span(hwst_stations, HWST_MAX_STATIONS)) hwst_clear_station(station);
    for (PLT_planet& body : std::span(pl_planets, size_t(pl_planet_count))) body.station_slot = -1;
    hwshin_incidents_off = true;
    hwshsql_squadron_count = 0;
    sl_clear_weapon_fire();
    scwn_reset_weapon_settings();

    hwsh_create_player_ship();
    HWSHT_ship& player = hwsh_ships[0];
    player.mode = HWSH_BY_HAND;
    player.last_speed = player.speed = 0;
    // Far out of the planets' plane, with the sun behind his left shoulder.
    const float far = float(mt_det_distance(pl_planets[0].position, pl_planets[1].position));
    player.object->position = mt_add_vector(pl_planets[0].object->position, {1, 1.5f, 1.5f}, far);
    nv_centre_origin();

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

// Each is built once and then kept, with its models.
static const SDSHT_ship* find_design(const std::string& name) {
    static std::map<std::string, SDSHT_ship> designs;
    if (const auto known = designs.find(name); known != designs.end()) return &known->second;
    SDSHT_ship design = {};
    return sdsh_create_ship_from_file(name.c_str(), design) ? nullptr : &(designs[name] = design);
}

HWSHT_ship* scene_add_ship(const std::string& name, int weapon_grade, const MTT_vector& position) {
    const SDSHT_ship* design = find_design(name);
    if (!design) return nullptr;
    const SDSHT_ship players = std::exchange(hwsh_ship_database->user, *design);  // format 0 is built from it
    const int slot = hwsh_generate_ship(&position, 0, 0, uint8_t(weapon_grade), nullptr);
    hwsh_ship_database->user = players;
    if (slot < 0) return nullptr;

    HWSHT_ship& ship = hwsh_ships[slot];
    ship.user = slot == 0;
    ship.mode = HWSH_BY_HAND;
    ship.last_speed = ship.speed = 0;
    ship.player_distance = float(mt_det_distance(hwsh_ships[0].object->position, position));
    ship.far = ship.player_distance >= HWSH_FAR;
    hwsh_load_missile_racks(ship, 0, SL_HUMAN);
    std::ranges::fill(ship.equipment, 0);
    ship.shield = 0;
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    ship.surface_area = hwsh_det_surface_area(ship);
    return &ship;
}

static bool read_ship(Line& line, bool for_player) {
    std::string design;
    int grade;
    RNT_poly_object place;
    float speed;
    line >> design >> grade >> place.position;
    read_angles(line, place.x_angle, place.y_angle, place.z_angle) >> speed;
    if (!line || grade < 0 || grade > 5 || !find_design(design)) return false;
    if (for_player) hw_delete_ship(hwsh_ships[0]);
    HWSHT_ship* ship = scene_add_ship(design, grade, place.position);
    if (!ship) return false;
    ship->last_speed = ship->speed = speed;
    ship->object->x_angle = place.x_angle;
    ship->object->y_angle = place.y_angle;
    ship->object->z_angle = place.z_angle;
    hwmv_calc_axes(*ship->object);
    return true;
}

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
    // The others need a station or a leader.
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

static bool add_debris(Line& line) {
    uint32_t type;
    MTT_vector position;
    if (!(line >> type >> position)) return false;
    constexpr HWEXT_motion AT_REST = {{}, 0, 20, 0};
    if (const int slot = hwex_create_debris(type, position, AT_REST, AT_REST); slot >= 0) {
        const uint32_t tons = hwex_det_capacity(type);
        hwex_debris[slot].cargo = {HWEX_COMMODITY, 1, 1, tons, tons};
    }
    return true;
}

static bool destroy(Line& line) {
    HWSHT_ship* ship = read_slot(line);
    if (ship && ship->object) hwshdm_destroy_all_components(*ship, nullptr);
    return ship;
}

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

static bool load_rack(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    int32_t row;
    uint32_t count;
    if (!ship || !ship->missile_rack_count || !(line >> row >> count)) return false;
    HWSHT_missile_rack& rack = ship->missile_racks[0];
    if (row < 0 || row >= HWMS_MISSILE_COUNT || count > std::size(rack.missiles)) return false;
    std::ranges::fill(rack.missiles, -1);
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
    hwsh_ships[0].equipment[item] = count;
    hwsh_ships[0].cargo_mass = hwsh_det_cargo_mass(hwsh_ships[0]);
    return true;
}

static bool join_squadron(Line& line) {
    const HWSHT_ship* ship = read_live_ship(line);
    if (!ship || ship->user || hwshsql_squadron_count == HWSHSQL_MAX_SHIPS) return false;
    hwshsql_squadron_ships[hwshsql_squadron_count++] = {
        int32_t(ship->index), HWSHSQL_SERVING, ship->purpose, 0, 0, 0, 0, 0};
    return true;
}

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

// Its fields with tabs between them, reals with four decimals.
template <typename... Fields>
static void print_row(const Fields&... fields) {
    std::ostringstream row;
    row.precision(4);
    row << std::fixed;
    const auto add = [&row]<typename Field>(const Field& field) {
        if constexpr (std::is_same_v<Field, MTT_vector>)
            row << '\t' << field.x << '\t' << field.y << '\t' << field.z;
        else
            row << '\t' << field;
    };
    (add(fields), ...);
    fprintf(scene_output, "%s\n", row.str().c_str() + 1);
}

static bool probe_shape(Line& line) {
    SDT_component part = {};
    SDT_comp_bounds& shape = part.bounds;
    COT_collision_object structure = {.position = {}, .radius = 1e9f, .part_count = 1, .parts = &part},
                         probe = {};
    line >> shape.kind;
    read_angles(line, shape.x_angle, shape.y_angle, shape.z_angle);
    line >> shape.low >> shape.high >> shape.radius >> shape.first_size >> shape.second_size >> part.position;
    read_angles(line, part.x_angle, part.y_angle, part.z_angle);
    read_angles(line, structure.x_angle, structure.y_angle, structure.z_angle);
    if (!(line >> probe.position >> probe.radius)) return false;
    MTT_vector correction;
    float depth;
    const bool touched = co_det_structure_collision(structure, probe, correction, depth);
    print_row("shape", int(touched), probe.position);
    return true;
}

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
    uint32_t frame;  // in which it was drawn
    std::string caption;
    WNT_area area;
};
}  // namespace
static std::vector<Window> drawn_windows;

static void note_window(const WNT_win& win) {
    std::erase_if(drawn_windows, [](const Window& w) { return w.frame != main_frame_count; });
    if (!win.menu_bar) drawn_windows.push_back({main_frame_count, win.name, wn_window_area(win)});
}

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

static void print_screen(const std::string& name) {
    print_row(name, "screen", sc_screen_mode, int(sc_view_mode), int(tg_target_type), det_target_index(),
              tg_lock_counter);
    for (const auto& [frame, caption, area] : drawn_windows)
        if (frame == main_frame_count)
            print_row(name, "window", caption, area.x, area.y, area.width, area.height);
}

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

// ---- the lines

static bool make_player(Line& line) {
    return read_ship(line, true);
}
static bool add_ship(Line& line) {
    return read_ship(line, false);
}

// Each reads what follows its word, and tells whether that made sense.
// clang-format off
namespace {
static constexpr struct Word {
    const char* word;
    bool (*follow)(Line&);
} WORDS[] = {
    {"clear",   clear},           // the empty stage again
    {"player",  make_player},     // DESIGN GRADE X Y Z AX AY AZ SPEED: with weapons and nothing else
    {"ship",    add_ship},        // the same in the first free slot; it has that speed, but stays where it is
    {"cargo",   set_cargo},       // SLOT GROUP ITEM UNITS, groups as in weapons/debris.h
    {"lights",  show_lights},     // SLOT ANGLE: it is a police ship, and its lights stand so
    {"purpose", set_purpose},     // SLOT PURPOSE MODE: of one that fights, or a wreck; it goes its own way
    {"lend",    lend_squadron},   // N: police ships in formation on the player
    {"debris",  add_debris},      // TYPE X Y Z: at rest, and full of commodity 1
    {"destroy", destroy},         // SLOT: all its components
    {"break",   break_component}, // SLOT NUMBER: one of them, and what hangs on it
    {"guns",    set_guns},        // SLOT GUN BEAM: rows of the two tables for all armed mounts; -1 disarms
    {"shield",  set_shield},      // SLOT STRENGTH: it doesn't recharge
    {"rack",    load_rack},       // SLOT ROW COUNT: missiles in its first rack
    {"target",  lock_target},     // SLOT: the player's, locked
    {"turrets", set_turrets},     // MODE: as in player/weapon_settings.h
    {"attack",  start_attack},    // SLOT TARGET: it is a pirate from now on, and has chosen that ship
    {"beam",    start_beam},      // SLOT: the continuous beam of its first plasma cannon
    {"equip",   equip},           // ITEM COUNT: of the player's equipment
    {"squadron", join_squadron},  // SLOT: that ship is entered into his squadron
    {"salvage", hand_in},         // SLOT: he is paid for that ship, and gets the statement
    {"reflect", set_reflections}, // 1: hulls mirror their surroundings
    {"new",     begin_new_game},  // leaves the stage for a new game, from its title on
    {"ticks",   run_ticks},       // N: of the world, without frames
    {"camera",  set_camera},      // X Y Z: looks from there at the origin, until "clear"
    {"arcade",  set_arcade_mode}, // 1: the usual camera is behind the ship, 0: in its cockpit
    {"picture", take_picture},    // FILE.png: of the last frame
    {"shape",   probe_shape},     // 26 numbers: a sphere against one part of a structure
    {"print",   print},           // NAME: rows of the screen, its windows, all ships, debris and effects
};
}  // namespace
// clang-format on

static DIT_frame_input input;  // as the lines of a recorded run have left it

static bool follow_recorded_line(const std::string& word, const std::string& text) {
    RECT_run run;
    input.frame_ms = main_frame_ms;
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

// `screen` is a line of a recorded run.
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

static bool follow(const std::string& text) {
    Line line(text.substr(0, text.find('#')));
    std::string word, more;
    if (!(line >> word)) return true;
    static bool started;
    if (!started && word == "screen") return started = start(text);
    if (!started) started = start("screen 1280 1024");
    for (const Word& known : WORDS)
        if (word == known.word) return known.follow(line) && !(line >> more);
    return follow_recorded_line(word, text);
}

bool scene_play(const std::string& lines) {
    std::istringstream all(lines);
    std::string text;
    for (int number = 1; std::getline(all, text); ++number)
        if (!follow(text)) {
            fprintf(stderr, "line %d of the stage makes no sense: %s\n", number, text.c_str());
            return false;
        }
    return true;
}
