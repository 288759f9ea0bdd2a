#include "ships/hw_ship_designs.h"

#include <algorithm>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "player/options_user.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "shipgen/sys_ship_part_design.h"
#include "ships/hw_ship_comps.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ui/language.h"
#include "ui/win.h"

// ---- templates

namespace {
struct Template {  // a ship template: a file from which a ship can be built
    char name[31];
    int32_t race;  // SL_HUMAN or SL_ALIEN
    uint32_t format;
};
}  // namespace
constexpr size_t MOST_TEMPLATES = 200;
static std::vector<Template> hwsh_templates;

static bool is_known_format(uint32_t format) {
    return format == 1u << hwsh_det_design_list(format);
}

static void hwsh_list_ship_templates() {
    hwsh_templates.clear();
    for (const SDSHT_ship_file& found : sdsh_list_ship_files()) {
        if (hwsh_templates.size() == MOST_TEMPLATES) {
            UT_ERROR("Too many Ship templates - max = %zu", MOST_TEMPLATES);
            break;
        }
        if (found.format == -1) continue;  // ships with this type of hull don't fly around in star systems
        Template& t = hwsh_templates.emplace_back();
        ut_copy_text(t.name, sizeof t.name, found.name);
        t.race = found.style ? SL_ALIEN : SL_HUMAN;
        t.format = uint32_t(found.format);
        ut_diag("\nSHIP %2.2x %2.2x ship_temps/sdsh_%s.temp", unsigned(t.race), t.format, t.name);
        if (!is_known_format(t.format))
            UT_ERROR("Unrecognised Format for Ship ship_temps/sdsh_%s.temp", t.name);
    }
}

int hwsh_det_design_list(uint32_t format) {
    int list = 0;
    while (list < HWSH_FORMATS - 1 && format != 1u << list) ++list;
    return list;
}

// Large freighters only fly in systems of their own race and in unowned systems.
static std::vector<const Template*> hwsh_create_ship_format_list(uint32_t format) {
    std::vector<const Template*> list;
    for (const Template& t : hwsh_templates)
        if (t.format == format &&
            (format != HWSH_LARGE_FREIGHTER || sl_system_race == SL_UNOWNED || sl_system_race == t.race))
            list.push_back(&t);
    return list;
}

// ---- skins

std::vector<std::string> hwsh_list_ship_textures() {
    std::vector<std::string> paths = bm_list_textures("ships", "ship_");
    std::erase(paths, "textures/ships/ship_part.bmp");  // the texture of engines and their flames
    bm_log_textures("SHIP TEXTURES", paths);
    return paths;
}

// The skin leaves the list, so that no skin is loaded twice.
static void load_skin(int slot, std::vector<std::string>& skins, size_t skin) {
    bm_read_skin(skins[skin].c_str(), BM_NO_PIXELS, BM_MAKE_TEXTURE, bm_textures[slot]);
    skins[skin] = skins.back();
    skins.pop_back();
}

void hwsh_load_ship_textures() {
    std::vector<std::string> skins = hwsh_list_ship_textures();
    int slot = BM_SHIP_SKIN_SLOT;
    int32_t& own = hwsh_player().ship.skin;
    if (own >= 0 && own < BM_MAX_TEXTURES) {
        const auto found = std::find(skins.begin(), skins.end(), bm_textures[own].path);
        if (found != skins.end()) {
            load_skin(slot, skins, size_t(found - skins.begin()));
            own = slot++;
        }
    }
    for (; slot < BM_SHIP_SKIN_SLOT + BM_SHIP_SKINS && !skins.empty(); ++slot)
        load_skin(slot, skins, size_t(mt_random()) % skins.size());
}

// ---- the database

static bool has_new_ship;  // the player has bought another ship in this system
// Only used if has_new_ship is true: the design of the ship with which the player came into the system. The
// old ship is now for sale here, and is still drawn with the models of this design.
static SDSHT_ship design_at_arrival;

void hwsh_replace_user_design(const SDSHT_ship& design) {
    if (!has_new_ship) design_at_arrival = hwsh_ship_database->user;
    has_new_ship = true;
    hwsh_ship_database->user = design;
}

void hwsh_update_to_design(HWSHT_ship& ship) {
    ship.max_speed = ship.ship.max_speed;
    ship.max_acceleration = ship.ship.max_acceleration;
    hwshdm_assess_repairs(ship);
    hwsh_det_landing_height(ship);
}

void hwsh_update_to_new_hull(HWSHT_ship& ship) {
    for (SDSHWPT_weapon_pos& mount : ship.ship.mounts) hwsh_take_off_weapon(ship.ship, mount);
    hwsh_load_missile_racks(ship, HWSH_EMPTY_RACKS, SL_HUMAN);
    hwsh_update_to_design(ship);
}

static void free_design(SDSHT_ship& design) {
    if (design.type == SDSH_FREE_DESIGN) return;
    sdsh_free_ship_poly_defs(design);
    design.type = SDSH_FREE_DESIGN;
}

void hwsh_free_ship_database() {
    // `user` is the design of the player's ship. If they have bought this ship here, `lists` has the design,
    // too, and it would be freed twice. So free the design of the ship with which they arrived instead.
    if (has_new_ship) hwsh_ship_database->user = design_at_arrival;
    has_new_ship = false;
    free_design(hwsh_ship_database->user);
    free_design(hwsh_ship_database->second);
    for (auto& list : hwsh_ship_database->lists)
        for (SDSHT_ship& design : list) free_design(design);
}

static void create_stand_in(const char* name, uint32_t format, SDSHT_ship& place) {
    // clang-format off
    static constexpr struct {
        int32_t hull, style;
        float speed, acceleration;
        int32_t turn_rate;
    } KINDS[HWSH_FORMATS] = {
        // type of hull (row of sdshwn_ship_types), style (0 human, 1 alien), speed (units a tick),
        // acceleration, turn rate (thousandths of a degree a tick)
        { 2, 0,  5, 0.3f, 1'000},  // large freighter
        { 3, 0,  8, 0.5f, 2'000},  // human freighter
        { 8, 0, 10, 0.6f, 2'500},  // human fighter
        {42, 0,  6, 0.4f, 1'000},  // human warship
        { 5, 1,  8, 0.5f, 2'000},  // alien freighter
        {16, 1, 10, 0.6f, 2'500},  // alien fighter
        {44, 1,  6, 0.4f, 1'000},  // alien warship
    };
    // clang-format on
    const auto& kind = KINDS[hwsh_det_design_list(format)];
    const SDSHT_keep_design keep;  // restores the ship designer's current design at the end of this function
    sdshwn_ship_type = kind.hull;
    sdsh_create_ship();  // writes a new design to sdsh_ship_temp

    SDSHT_ship_temp& t = sdsh_ship_temp;
    ut_copy_text(t.ship.name, sizeof t.ship.name, name);
    t.style = kind.style;
    sdshpt_fit_canopy(t);
    t.ship.max_speed = kind.speed;
    t.ship.max_acceleration = t.ship.max_deceleration = kind.acceleration;
    t.ship.turn_rate = kind.turn_rate;
    sdsh_create_ship_from_temp(t);
    sdsh_move_ship(place);  // moves the finished ship to the database
}

bool hwsh_load_design(const char* name, uint32_t format, SDSHT_ship& place) {
    const MTT_random_state random = mt_save_random_state();
    const bool found = sdsh_create_ship_from_file(name, place) == 0;
    if (!found) create_stand_in(name, format, place);
    mt_restore_random_state(random);  // a damaged file must not change the random numbers that follow
    return found;
}

static void hwsh_load_format_designs(uint32_t format, int wanted) {
    const int list = hwsh_det_design_list(format);
    std::vector<const Template*> templates = hwsh_create_ship_format_list(format);
    hwsh_ship_database->counts[list] = templates.empty() ? 0 : uint32_t(wanted);
    for (int i = 0; i < wanted && !templates.empty(); ++i) {
        const size_t chosen = size_t(mt_random()) % templates.size();
        const char* name = templates[chosen]->name;
        char text[60];
        snprintf(text, sizeof text, ln_text("LOADING : Ship %s"), name);
        wn_draw_status(text, i * 100 / wanted, WN_STATUS_BOTTOM);
        hwsh_load_design(name, format, hwsh_ship_database->lists[list][i]);
        if (templates.size() == 1) continue;  // keeps the last template for the remaining designs
        templates[chosen] = templates.back();
        templates.pop_back();
    }
}

void hwsh_create_sys_ships(int star) {
    // Number of designs in each list, in human systems and in all other systems. First comes the list of
    // large freighters, then three human lists (freighters, fighters, warships) and three alien ones.
    static constexpr int HUMAN[HWSH_FORMATS] = {2, 4, 5, 1, 2, 3, 1},
                         OTHERS[HWSH_FORMATS] = {2, 2, 3, 1, 4, 5, 1};
    UT_TRACE("Creating Ships for Star %d", star);
    mt_seed_random(gl_galaxy_db[star].hip);
    hwsh_load_ship_textures();
    hwsh_free_ship_database();
    // If one of these two files is missing, a simple human fighter takes its place.
    hwsh_load_design(sl_user_design_name, HWSH_HUMAN_FIGHTER, hwsh_ship_database->user);
    hwsh_load_design(sl_jump_ship_name, HWSH_HUMAN_FIGHTER, hwsh_ship_database->second);
    const auto& wanted = sl_system_race == SL_HUMAN ? HUMAN : OTHERS;
    for (int list = 0; list < HWSH_FORMATS; ++list) hwsh_load_format_designs(1u << list, wanted[list]);
}

uint32_t hwsh_det_design_formats(const HWSHT_ship& ship) {
    uint32_t formats = 0;
    for (int list = 0; list < HWSH_FORMATS; ++list)
        for (uint32_t i = 0; i < hwsh_ship_database->counts[list]; ++i)
            if (hwsh_ship_database->lists[list][i].type == ship.ship.type) formats |= 1u << list;
    return formats;
}

static void clear_ship_database() {
    hwsh_ship_database->user.type = hwsh_ship_database->second.type = SDSH_FREE_DESIGN;
    for (auto& list : hwsh_ship_database->lists)
        for (SDSHT_ship& design : list) design.type = SDSH_FREE_DESIGN;
}

void hwsh_init() {
    has_new_ship = false;
    hwshmv_ship_tick = hwshmv_far_cursor = hwshmv_altitude_cursor = 0;
    clear_ship_database();
    hwsh_list_ship_templates();
    constexpr int32_t FIRST_OWN_SKIN = BM_SHIP_SKIN_SLOT + 8;  // any texture slot for ships would do
    hwsh_player().ship.skin = FIRST_OWN_SKIN;
    opus_load_ship_skin(op_user_options.ship_skin);  // loads the skin into this slot
}
