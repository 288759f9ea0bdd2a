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
#include "device/input/di_lib.h"
#include "device/input/key_codes.h"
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

// ---- reading a script command, such as "ship Tern at 0 0 500 speed 10". The table COMMANDS below explains
// all commands and names their functions, which return false if a command isn't valid. If a value is missing
// or isn't a number, the error flag of the line is set.

using Line = std::istringstream;  // a line of a script, from which the first word was already read

static std::istream& operator>>(std::istream& line, MTT_vector& v) {
    return line >> v.x >> v.y >> v.z;
}

// Reads this word and the values after it. Returns false if a value is wrong, or if the line doesn't go on
// with this word. In the second case nothing is read and the values stay as they are, so that a command can
// have optional words.
template <typename... Values>
static bool read(Line& line, const char* word, Values&... values) {
    if (!line || line.eof()) return false;
    const auto start = line.tellg();
    std::string next;
    if (line >> next && next == word) return bool((line >> ... >> values));
    line.clear();
    line.seekg(start);
    return false;
}

// Reads a name of one or more words, such as "LASER C-5". It ends at the end of the line, or before the word
// `end`. This word and the values after it are read, too.
template <typename... Values>
static std::string read_name(Line& line, const char* end, Values&... values) {
    std::string name, word;
    while (!line.eof() && !read(line, end, values...) && line >> word)
        name += (name.empty() ? "" : " ") + word;
    return name;
}

// Reads one of the words in `choices`, and sets `value` to the number beside this word in the list. Returns
// false if the next word isn't in the list.
template <typename Value>
static bool read_choice(Line& line, Value& value,
                        std::initializer_list<std::pair<const char*, uint32_t>> choices) {
    for (const auto& [word, number] : choices)
        if (read(line, word)) {
            value = Value(number);
            return true;
        }
    return false;
}

// If `word` comes next in the line, reads the angles after it, in degrees. Otherwise the angles stay.
static void read_angles(Line& line, const char* word, std::initializer_list<int32_t*> angles) {
    if (!read(line, word)) return;
    for (int32_t* angle : angles)
        if (line >> *angle) *angle = mt_wrap_angle(*angle % 360 * 1'000);
}

// Reads "player", or "ship" and the number of a slot. Returns the record in this slot, which may be free, or
// null if there is no such slot.
static HWSHT_ship* read_slot(Line& line) {
    int slot = 0;  // the player's
    if (!read(line, "player") && !read(line, "ship", slot)) return nullptr;
    return slot >= 0 && slot < HWSH_MAX_SHIPS ? &hwsh_ships[slot] : nullptr;
}

static HWSHT_ship* read_live_ship(Line& line) {
    HWSHT_ship* ship = read_slot(line);
    return ship && ship->object ? ship : nullptr;
}

namespace {
struct Good {
    int group, number;  // EC_COMMODITIES and so on, and the row in the table of this group
};
}  // namespace

// Returns the commodity, weapon, missile or equipment with this name. Its group is -1 if there is none. Alien
// missiles have the same names as human ones, so only human missiles are found.
static Good find_good(const std::string& name) {
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int number = 0; number < EC_GROUP[group].used; ++number)
            if (name == ec_find_good_name(group, number)) return {group, number};
    return {-1, 0};
}

// Reads the end of a command like "supply player with 1 Observation Camera": how many units of which good.
static Good read_goods(Line& line, int32_t& units) {
    if (!read(line, "with", units) || units < 0) return {-1, 0};
    return find_good(read_name(line, ""));
}

// ---- the stage: empty space, in which a script places ships and debris

static std::optional<MTT_vector> camera;  // position that the script command "camera" has set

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

static const SDSHT_ship* find_design(const std::string& name) {
    static std::map<std::string, SDSHT_ship> designs;
    if (const auto known = designs.find(name); known != designs.end()) return &known->second;
    SDSHT_ship design = {};
    return sdsh_create_ship_from_file(name.c_str(), design) ? nullptr : &(designs[name] = design);
}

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

// With `for_player`, the new ship replaces the player's.
static bool read_ship(Line& line, bool for_player) {
    std::string design;
    line >> design;
    const int weapon_grade = read(line, "unarmed") ? 0 : 3;  // 5 would be the best weapons
    RNT_poly_object place = {};                              // only its position and angles are used
    float speed = 0;
    read(line, "at", place.position);
    read_angles(line, "turned", {&place.y_angle});
    read_angles(line, "rolled", {&place.z_angle});
    read(line, "speed", speed);
    if (!line || !find_design(design)) return false;
    if (for_player) hw_delete_ship(hwsh_player());  // frees slot 0, which the new ship then gets
    HWSHT_ship* ship = scene_add_ship(design, weapon_grade, place.position);
    if (!ship) return false;
    ship->last_speed = ship->speed = speed;
    ship->object->y_angle = place.y_angle;
    ship->object->z_angle = place.z_angle;
    hwmv_calc_axes(*ship->object);
    return true;
}

static bool set_goods(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    int32_t units;
    const Good good = read_goods(line, units);
    if (!ship || good.group < 0) return false;
    hwsh_find_goods(*ship, good.group)[good.number] = units;
    ship->cargo_mass = hwsh_det_cargo_mass(*ship);
    return true;
}

static bool show_lights(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    if (!ship) return false;
    read_angles(line, "turned", {&ship->lights_angle});
    ship->purpose = ship->first_purpose = HWSH_POLICE;
    return true;
}

// Offers only purposes that work in empty space, without a station or a leader.
static bool set_purpose(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    int32_t purpose;
    uint8_t mode;
    if (!ship || !read(line, "as") ||
        !read_choice(line, mode,
                     {{"arriving", HWSH_ARRIVING},
                      {"attacking", HWSH_ATTACKING},
                      {"drifting", HWSH_DRIFTING},
                      {"jumping", HWSH_JUMPING_IN},
                      {"waiting", HWSH_PATROL_WAITING}}) ||
        !read_choice(
            line, purpose,
            {{"pirate", HWSH_PIRATE}, {"raider", HWSH_RAIDER}, {"navy", HWSH_NAVY}, {"wreck", HWSH_WRECK}}))
        return false;
    hwshin_set_armed_purpose(*ship, purpose);
    ship->mode = mode;
    return true;
}

static bool lend_squadron(Line& line) {
    int count;
    if (!(line >> count) || !read(line, "ships") || count > HWSHSQL_MAX_SHIPS - hwshsql_squadron_count)
        return false;
    scene_lend_squadron(count);
    return true;
}

static bool add_debris(Line& line) {
    uint32_t first_type, variant = 0;
    MTT_vector position = {};
    if (!read_choice(line, first_type,
                     {{"container", HWEX_HUMAN_CONTAINER},
                      {"alien-container", HWEX_ALIEN_CONTAINER},
                      {"rock", HWEX_ROCK}}))
        return false;
    read(line, "size", variant);
    read(line, "at", position);
    const uint32_t variant_count = first_type == HWEX_ROCK ? 8 : 4;
    if (!line || variant >= variant_count) return false;
    const uint32_t type = first_type + variant;
    // No explosion has thrown the debris, and it doesn't drift.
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

static bool break_component(Line& line) {
    uint32_t number;
    if (!read(line, "component", number) || !read(line, "of")) return false;
    HWSHT_ship* ship = read_live_ship(line);
    if (!ship || number >= ship->ship.comp_count) return false;
    SDSHT_ship_comp& comp = ship->ship.comps[number];
    hwshdm_damage_component(comp, comp.damage_limit);
    hwshdm_process_damage(*ship, nullptr);
    return true;
}

// ---- weapons

// If only a gun is named, heavy mounts become empty. If only a beam weapon is named, all others do.
static bool set_guns(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    if (!ship || !read(line, "with")) return false;
    int16_t gun = -1, beam = -1;
    do {
        const Good weapon = find_good(read_name(line, "and"));
        if (weapon.group != EC_GUNS && weapon.group != EC_BEAMS) return false;
        (weapon.group == EC_GUNS ? gun : beam) = int16_t(weapon.number);
    } while (!line.eof());
    for (SDSHWPT_weapon_pos& mount : ship->ship.mounts)
        if (mount.kind >= 0 && mount.weapon != -1) mount.weapon = mount.kind < SDSH_HEAVY_MOUNT ? gun : beam;
    return true;
}

static bool set_shield(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    if (!ship || !read(line, "with", ship->shield)) return false;
    ship->equipment[HWSH_SHIELD_UNITS] = 0;  // without units, the shield isn't recharged
    return true;
}

static bool load_rack(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    int32_t count;
    const Good missile = read_goods(line, count);
    if (!ship || !ship->missile_rack_count || missile.group != EC_MISSILES) return false;
    HWSHT_missile_rack& rack = ship->missile_racks[0];
    if (size_t(count) > std::size(rack.missiles)) return false;
    std::ranges::fill(rack.missiles, -1);  // -1: no missile at this place of the rack
    std::fill_n(rack.missiles, rack.loaded = uint32_t(count), missile.number);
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
    return read_choice(line, scwn_turret_mode,
                       {{"disabled", SCWN_TURRETS_DISABLED},
                        {"defensive", SCWN_TURRETS_DEFENSIVE},
                        {"selected", SCWN_TURRETS_SELECTED},
                        {"independent", SCWN_TURRETS_INDEPENDENT}});
}

static bool start_beam(Line& line) {
    HWSHT_ship* ship = read(line, "from") ? read_live_ship(line) : nullptr;
    if (ship) hwbm_create_beam(*ship);
    return ship;
}

static bool start_attack(Line& line) {
    HWSHT_ship* ship = read_live_ship(line);
    HWSHT_ship* target = read(line, "attack") ? read_live_ship(line) : nullptr;
    if (!ship || !target || ship == target || ship->user) return false;
    ship->purpose = ship->first_purpose = HWSH_PIRATE;
    hwshcb_start_attack(*ship, *target);
    return true;
}

// ---- the player

static bool join_squadron(Line& line) {
    const HWSHT_ship* ship = read_live_ship(line);
    if (!ship || ship->user || hwshsql_squadron_count == HWSHSQL_MAX_SHIPS) return false;
    scene_enlist(*ship);
    return true;
}

// Pays the player for a ship, as if they had towed this ship as a wreck to station 0.
static bool hand_in(Line& line) {
    HWSHT_ship* wreck = read_live_ship(line);
    if (!wreck || wreck->user) return false;
    wreck->order_a_id = wreck->station = 0;
    hwshsv_hand_in_salvage(*wreck);
    wreck->station = -1;
    return true;
}

static const std::initializer_list<std::pair<const char*, uint32_t>> ON_OFF = {{"on", 1}, {"off", 0}};

static bool set_reflections(Line& line) {
    if (!read_choice(line, op_video_options.cube_map, ON_OFF)) return false;
    em_create_env_map();
    return true;
}

static bool begin_new_game(Line&) {
    camera.reset();
    hwshin_incidents_off = false;
    const bool skipped = std::exchange(in_skip_title, false);  // only this game begins at the title screen
    in_restart_game();
    in_skip_title = skipped;
    return true;
}

// ---- letting time pass, and taking pictures

static bool run_ticks(Line& line) {
    int ticks;
    if (!(line >> ticks)) return false;
    for (int i = 0; i < ticks; ++i) sc_move_objects();
    return true;
}

static bool set_camera(Line& line) {
    MTT_vector position;
    if (!read(line, "at", position)) return false;
    camera = position;
    hold_camera();
    return true;
}

static bool set_arcade_mode(Line& line) {
    return read_choice(line, op_user_options.arcade_mode, ON_OFF);
}

static bool take_picture(Line& line) {
    std::string path;
    return line >> path && scene_save_picture && scene_save_picture(path) == 0;
}

// ---- what is printed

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
    fprintf(scene_output, "%s\n", row.str().c_str() + 1);  // without the first tab
}

// Reads the shape and position of a structure's only part, and how part and structure are turned. The list of
// CO_POINT_BOX and so on in weapons/collision/collision.h says which kind of shape uses which values.
static void read_structure(Line& line, SDT_component& part, COT_collision_object& structure) {
    SDT_comp_bounds& shape = part.bounds;
    line >> shape.kind;
    read_angles(line, "turned", {&shape.x_angle, &shape.y_angle, &shape.z_angle});
    read(line, "from", shape.low);  // two corners of the shape's box
    read(line, "to", shape.high);
    read(line, "radius", shape.radius);
    read(line, "sizes", shape.first_size, shape.second_size);
    if (read(line, "part")) {
        read(line, "at", part.position);
        read_angles(line, "turned", {&part.x_angle, &part.y_angle, &part.z_angle});
    }
    if (read(line, "structure"))
        read_angles(line, "turned", {&structure.x_angle, &structure.y_angle, &structure.z_angle});
}

// Lets a sphere collide with a structure (a station or building) that has only one part. The collision pushes
// the sphere out of the part.
static bool probe_shape(Line& line) {
    SDT_component part = {};
    constexpr float EVERYWHERE = 1e9f;  // a radius so large that the sphere is always near the structure
    COT_collision_object structure = {.position = {}, .radius = EVERYWHERE, .part_count = 1, .parts = &part};
    read_structure(line, part, structure);
    COT_collision_object sphere = {};
    if (!read(line, "sphere") || !read(line, "at", sphere.position) || !read(line, "radius", sphere.radius))
        return false;
    MTT_vector correction;
    float depth;
    const bool touched = co_det_structure_collision(structure, sphere, correction, depth);
    print_row("shape", int(touched), sphere.position);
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
    uint32_t frame;  // the frame in which the window was drawn
    std::string caption;
    WNT_area area;
};
}  // namespace
static std::vector<Window> drawn_windows;

// The game calls this for each window that it draws.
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

// tg_lock_counter says for how many frames the target has been in sight.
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

// ---- keys and mouse

static DIT_frame_input input;  // which keys and buttons are pressed now, and where mouse and joystick are

static void play_frames(const RECT_run& run) {
    di_play_input(&run.frames);
    while (di_next_input() && !op_quit_request) {
        hold_camera();  // if the script has placed the camera, the game mustn't move it
        main_step();
    }
    di_play_input(nullptr);
}

// Runs a line in the format in which the game records the player's input (frame/recording.h): "key A 1"
// presses a key, and "frames 20" runs 20 frames with the keys that are pressed.
static bool run_input_line(const std::string& line) {
    RECT_run run;
    std::string command;
    Line(line) >> command;
    input.frame_ms = main_frame_ms;  // the line's times are counted from now
    // "screen" sets the size of the picture, which is possible only in the first line.
    if (command == "screen" || !rec_read_line(line, input, run)) return false;
    if (command == "settings") rec_use_settings();
    play_frames(run);
    return true;
}

static bool press(Line& line) {
    int frames = 1;
    std::string unit = "frames";
    const std::string name = read_name(line, "for", frames, unit);
    uint8_t* pressed = name == "left button" ? &input.mouse.buttons[0] : nullptr;
    for (int key = 1; key < 256; ++key)
        if (name == di_key_name(key)) pressed = &input.keys[key];
    if (!line || name.empty() || !pressed || unit != "frames") return false;
    *pressed = 1;
    const bool valid = run_input_line("frames " + std::to_string(frames));
    *pressed = 0;
    return valid;
}

static bool click(Line& line) {
    std::string x, y;
    return line >> x >> y && scene_play("mouse " + x + " " + y + "\nframes 2\npress left button");
}

// ---- the commands of a script

static bool make_player(Line& line) {
    return read_ship(line, true);
}
static bool add_ship(Line& line) {
    return read_ship(line, false);
}

// The words with which a command can begin. The function reads the rest of the line, runs the command, and
// returns whether it was valid. The remarks begin with the whole command: capitals stand for values, and what
// is in brackets can be left out. SHIP is "player", or "ship" and the number of its slot: "ship 1" is the
// first that was added. Angles are in degrees. Weapons, cargo and equipment have the names that the game
// shows.
// clang-format off
namespace {
static constexpr struct Command {
    const char* word;
    bool (*run)(Line&);
} COMMANDS[] = {
    {"clear",    clear},           // "clear": removes everything but the bodies, and gives the player a new ship
    // The dots stand for: [unarmed] [at X Y Z] [turned ANGLE] [rolled ANGLE] [speed UNITS]
    {"player",   make_player},     // "player DESIGN ...": gives the player another ship
    {"ship",     add_ship},        // "ship DESIGN ...": adds a ship that nobody steers
    // "debris container|alien-container|rock [size NUMBER] [at X Y Z]": adds debris full of metal
    {"debris",   add_debris},
    {"supply",   set_goods},       // "supply SHIP with COUNT GOOD": sets how much of a cargo or equipment it has
    {"arm",      set_guns},        // "arm SHIP with WEAPON [and WEAPON]": replaces the weapons that the ship has
    {"load",     load_rack},       // "load SHIP with COUNT MISSILE": replaces the missiles in its first rack
    {"shield",   set_shield},      // "shield SHIP with STRENGTH": sets the shield, which doesn't recharge
    {"lights",   show_lights},     // "lights SHIP turned ANGLE": makes it a police ship with turning lights
    // "use SHIP as MODE PURPOSE", for example "use ship 1 as attacking pirate": the ship then acts by itself
    {"use",      set_purpose},
    {"let",      start_attack},    // "let SHIP attack SHIP": makes the first ship a pirate
    {"beam",     start_beam},      // "beam from SHIP": starts the continuous beam of its first plasma cannon
    {"destroy",  destroy},         // "destroy SHIP": destroys all its components
    {"break",    break_component}, // "break component NUMBER of SHIP": destroys it and what is attached to it
    {"target",   lock_target},     // "target SHIP": makes it the player's locked target
    {"turrets",  set_turrets},     // "turrets disabled|defensive|selected|independent": what turrets shoot at
    {"lend",     lend_squadron},   // "lend COUNT ships": adds police ships to the player's squadron, in formation
    {"enlist",   join_squadron},   // "enlist SHIP": adds it to the player's squadron
    {"salvage",  hand_in},         // "salvage SHIP": pays the player for it as a wreck, with the usual message
    {"new",      begin_new_game},  // "new": begins a new game at the title screen
    {"ticks",    run_ticks},       // "ticks COUNT": runs this number of ticks of the world, without drawing
    {"press",    press},           // "press KEY [for COUNT frames]": holds a key or the "left button" down
    {"click",    click},           // "click X Y": clicks at this point of the picture
    {"camera",   set_camera},      // "camera at X Y Z": looks from there at the origin, until "clear" or "new"
    {"arcade",   set_arcade_mode}, // "arcade on|off": whether the usual camera is behind the ship or in the cockpit
    {"reflect",  set_reflections}, // "reflect on|off": whether hulls mirror their surroundings
    {"picture",  take_picture},    // "picture FILE.png": saves a picture of the last frame
    {"shape",    probe_shape},     // "shape ..." (see probe_shape): tests a sphere for a collision with a shape
    {"print",    print},           // "print NAME": prints the state of screen, windows, ships, debris and effects
};
}  // namespace
// clang-format on

// `screen` is a line like "screen 1280 1024", as in a recorded run, and sets the size of the picture.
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

// The blanks before the comment go, too, because the commands are read until the line ends.
static std::string remove_comment(const std::string& text) {
    const std::string command = text.substr(0, text.find('#'));
    return command.substr(0, command.find_last_not_of(' ') + 1);
}

static bool run_line(const std::string& text) {
    Line line(remove_comment(text));
    std::string word, more;
    if (!(line >> word)) return true;  // an empty line
    static bool started;
    if (!started && word == "screen") return started = start(text);
    if (!started) started = start("screen 1280 1024");
    for (const Command& known : COMMANDS)
        if (word == known.word) return known.run(line) && !(line >> more);  // nothing may follow the values
    return run_input_line(line.str());  // a line that isn't in the table can only be recorded input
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
