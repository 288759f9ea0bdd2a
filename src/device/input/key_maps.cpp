#include "device/input/key_maps.h"

#include <cstring>

#include "device/input/key_codes.h"

KBT_key_map kb_main_keys[KB_MAIN_COUNT + 1];
KBT_key_map kb_tactical_keys[KB_TACTICAL_COUNT + 1];
KBT_key_map kb_info_keys[KB_INFO_COUNT + 1];
KBT_key_map kb_dock_keys[KB_DOCK_COUNT + 1];
KBT_key_map kb_solar_map_keys[KB_SOLAR_COUNT + 1];
KBT_key_map kb_galaxy_keys[KB_GALAXY_COUNT + 1];
KBT_key_map kb_galaxy_view_keys[KB_GALAXY_VIEW_COUNT + 1];
KBT_key_map kb_galaxy_move_keys[KB_GALAXY_MOVE_COUNT + 1];

KBT_key_map* const kb_tables[KB_TABLES] = {
    kb_main_keys,      kb_tactical_keys, kb_info_keys,        kb_dock_keys,
    kb_solar_map_keys, kb_galaxy_keys,   kb_galaxy_view_keys, kb_galaxy_move_keys,
};

namespace {
struct Default {
    int32_t text;        // number of the text that names the command
    const char* action;  // this text in English
    int32_t key;
};
}  // namespace

// clang-format off
static constexpr Default main_defaults[] = {
    {388, "Solar System Map",             DI_KEY_F1},
    {389, "Galactic Map",                 DI_KEY_F2},
    {390, "Spacecraft Status",            DI_KEY_F3},
    {391, "Target Spacecraft Status",     DI_KEY_F4},
    {392, "Tactical Screen",              DI_KEY_F5},
    {393, "Spacecraft Editor",            DI_KEY_F6},
    {394, "Star System Editor",           DI_KEY_F8},
    {395, "Fauna Editor",                 DI_KEY_F9},
    {396, "Flora Editor",                 DI_KEY_F10},
    {397, "Texture Design Screen",        DI_KEY_F11},
    {398, "Save Game",                    DI_KEY_F12},
    {399, "Help Menus",                   DI_KEY_H},
    {400, "Pause Game",                   DI_KEY_SPACE},
    {401, "Screen Shot without Consoles", DI_KEY_COMMA},
    {402, "Screen Shot with Consoles",    DI_KEY_FULL_STOP},
    {403, "Show Labels",                  DI_KEY_LEFT_ALT},
};
static constexpr Default tactical_defaults[] = {
    {358, "Fire Missile - Magazine 1",         DI_KEY_1},
    {359, "Fire Missile - Magazine 2",         DI_KEY_2},
    {360, "Fire Missile - Magazine 3",         DI_KEY_3},
    {361, "Fire Missile - Magazine 4",         DI_KEY_4},
    {362, "Fire Missile - Magazine 5",         DI_KEY_5},
    {434, "Open Wormhole",                     DI_KEY_W},
    {415, "Engage/ Disengage Autopilot",       DI_KEY_A},
    {363, "Gain Altitude ( Autopilot Mode)",   DI_KEY_G},
    {364, "Accelerate",                        DI_KEY_EQUALS},
    {365, "Decelerate",                        DI_KEY_MINUS},
    {366, "Yaw/ Roll anticlockwise",           DI_KEY_Q},
    {367, "Yaw/ Roll clockwise",               DI_KEY_E},
    {368, "Suppress Mouse as Ship control",    DI_KEY_LEFT_CTRL},
    {369, "Dock or Land",                      DI_KEY_D},
    {407, "Undock or Takeoff",                 DI_KEY_U},
    {404, "Long Range Scanner",                DI_KEY_L},
    {405, "Message Window",                    DI_KEY_M},
    {406, "Contracts Window",                  DI_KEY_C},
    {370, "Toggle Observation Camera",         DI_KEY_R},
    {371, "Activate Tractor Beam",             DI_KEY_LEFT_BRACKET},
    {372, "Deactivate Tractor Beam",           DI_KEY_RIGHT_BRACKET},
    {373, "Target Space Station",              DI_KEY_S},
    {374, "Target Spacecraft",                 DI_KEY_V},
    {375, "Target Debris",                     DI_KEY_J},
    {376, "Target Asteroid",                   DI_KEY_T},
    {377, "Target Planet",                     DI_KEY_P},
    {378, "Target City",                       DI_KEY_O},
    {379, "Select Nearest",                    DI_KEY_LEFT_SHIFT},
    {380, "Zoom In ( Tactical)",               DI_KEY_PAGE_UP},
    {381, "Zoom Out ( Tactical)",              DI_KEY_PAGE_DOWN},
    {382, "Rotate Upwards ( Tactical)",        DI_KEY_UP},
    {383, "Rotate Downwards ( Tactical)",      DI_KEY_DOWN},
    {384, "Rotate Clockwise ( Tactical)",      DI_KEY_LEFT},
    {385, "Rotate Anti-Clockwise ( Tactical)", DI_KEY_RIGHT},
    {386, "Fast Zoom ( Tactical)",             DI_KEY_RIGHT_SHIFT},
    {387, "Afterburner",                       DI_KEY_X},
};
static constexpr Default info_defaults[] = {
    {404, "Long Range Scanner",    DI_KEY_L},
    {405, "Message Window",        DI_KEY_M},
    {406, "Contracts Window",      DI_KEY_C},
    {408, "View Options",          DI_KEY_V},
    {409, "Missile Magazine",      DI_KEY_W},
    {410, "Owner Statistics",      DI_KEY_O},
    {411, "Spacecraft Components", DI_KEY_S},
    {412, "Cargo Manifest",        DI_KEY_K},
};
static constexpr Default dock_defaults[] = {
    {407, "Undock or Takeoff",  DI_KEY_U},
    {404, "Long Range Scanner", DI_KEY_L},
    {405, "Message Window",     DI_KEY_M},
    {406, "Contracts Window",   DI_KEY_C},
    {423, "Police Contracts",   DI_KEY_P},
    {424, "Navy Contracts",     DI_KEY_N},
    {425, "Stock Exchange",     DI_KEY_S},
    {426, "Ordnance",           DI_KEY_O},
    {427, "Light Cannons",      DI_KEY_G},
    {428, "Heavy Cannons",      DI_KEY_B},
    {429, "Equipment",          DI_KEY_E},
    {430, "Shipyard",           DI_KEY_Y},
    {431, "Workshop",           DI_KEY_W},
    {432, "Weapon Fitters",     DI_KEY_F},
    {433, "Missile Loaders",    DI_KEY_V},
};
static constexpr Default solar_map_defaults[] = {
    {404, "Long Range Scanner",          DI_KEY_L},
    {405, "Message Window",              DI_KEY_M},
    {406, "Contracts Window",            DI_KEY_C},
    {413, "System Window",               DI_KEY_S},
    {414, "Options Window",              DI_KEY_O},
    {415, "Engage/ Disengage Autopilot", DI_KEY_A},
    {416, "Zoom In",                     DI_KEY_PAGE_UP},
    {417, "Zoom Out",                    DI_KEY_PAGE_DOWN},
    {418, "Rotate Upwards",              DI_KEY_UP},
    {419, "Rotate Downwards",            DI_KEY_DOWN},
    {420, "Rotate Clockwise",            DI_KEY_LEFT},
    {421, "Rotate Anti-Clockwise",       DI_KEY_RIGHT},
    {422, "Reset Position",              DI_KEY_HOME},
};
static constexpr Default galaxy_defaults[] = {
    {404, "Long Range Scanner", DI_KEY_L},
    {405, "Message Window",     DI_KEY_M},
    {406, "Contracts Window",   DI_KEY_C},
    {414, "Options Window",     DI_KEY_O},
    {434, "Open Wormhole",      DI_KEY_W},
    {422, "Reset Position",     DI_KEY_HOME},
    {435, "Slow Movement",      DI_KEY_LEFT_SHIFT},
    {436, "Show Fuel Range",    DI_KEY_F},
};
static constexpr Default galaxy_view_defaults[] = {
    {416, "Zoom In",               DI_KEY_PAGE_UP},
    {417, "Zoom Out",              DI_KEY_PAGE_DOWN},
    {418, "Rotate Upwards",        DI_KEY_UP},
    {419, "Rotate Downwards",      DI_KEY_DOWN},
    {420, "Rotate Clockwise",      DI_KEY_LEFT},
    {421, "Rotate Anti-Clockwise", DI_KEY_RIGHT},
};
static constexpr Default galaxy_move_defaults[] = {
    {437, "Forwards",         DI_KEY_PAGE_UP},
    {438, "Backwards",        DI_KEY_PAGE_DOWN},
    {418, "Rotate Upwards",   DI_KEY_UP},
    {419, "Rotate Downwards", DI_KEY_DOWN},
    {439, "Rotate Left",      DI_KEY_LEFT},
    {440, "Rotate Right",     DI_KEY_RIGHT},
};
// clang-format on

namespace {
struct Defaults {
    const Default* rows;
    int count;
};
}  // namespace
// Doesn't compile if the table's length differs from `wanted`, the number of commands in its enum.
template <int N>
static constexpr Defaults rows_of(const Default (&rows)[N], int wanted) {
    if (N != wanted) throw "the table and its enum differ in length";
    return {rows, N};
}
static constexpr Defaults defaults[KB_TABLES] = {
    rows_of(main_defaults, KB_MAIN_COUNT),
    rows_of(tactical_defaults, KB_TACTICAL_COUNT),
    rows_of(info_defaults, KB_INFO_COUNT),
    rows_of(dock_defaults, KB_DOCK_COUNT),
    rows_of(solar_map_defaults, KB_SOLAR_COUNT),
    rows_of(galaxy_defaults, KB_GALAXY_COUNT),
    rows_of(galaxy_view_defaults, KB_GALAXY_VIEW_COUNT),
    rows_of(galaxy_move_defaults, KB_GALAXY_MOVE_COUNT),
};

void kb_load_default_key_maps() {
    for (int t = 0; t < KB_TABLES; ++t) {
        for (int i = 0; i < defaults[t].count; ++i)
            kb_tables[t][i] = {defaults[t].rows[i].text, defaults[t].rows[i].key, KB_NO_MARK};
        kb_tables[t][defaults[t].count] = {-1, 0, 0};
    }
}
// Sets all keys to their defaults before main() runs, so that kb_tables are never empty.
static const bool loaded_at_start = (kb_load_default_key_maps(), true);

int kb_det_current_key(const KBT_key_map* table, int default_key) {
    // `defaults` has the same order as kb_tables.
    for (int t = 0; t < KB_TABLES; ++t)
        for (int i = 0; kb_tables[t] == table && i < defaults[t].count; ++i)
            if (defaults[t].rows[i].key == default_key) return table[i].key;
    return table == kb_main_keys ? default_key : kb_det_current_key(kb_main_keys, default_key);
}

const char* kb_english_text(int id) {
    switch (id) {
        // Headings of two groups of keys for the galactic map: while the camera circles a star (locked to
        // it), and while the camera flies freely
        case 450: return "LOCKED MODE";
        case 451: return "UNLOCKED MODE";
        case KB_NO_MARK: return "";
        case KB_CLASH: return "CLASH";
    }
    // All other numbers belong to the names of commands.
    for (const Defaults& table : defaults)
        for (int i = 0; i < table.count; ++i)
            if (table.rows[i].text == id) return table.rows[i].action;
    return nullptr;
}
