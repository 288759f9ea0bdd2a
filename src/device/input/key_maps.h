// key_maps.h: says which key gives which command. There are eight tables, one for each group of commands. The
// player can change the keys; they are saved in user/keyboard.sav (options/keyboard.h). To check a command's
// key, write
//
//     if (di_key_pressed(kb_main_keys[KB_MAIN_HELP])) ...
#pragma once
#include <cstdint>

struct KBT_key_map {
    int32_t action;  // number of the text that names the command (kb_english_text); -1 ends a table
    int32_t key;     // a key's code, DI_KEY_*
    int32_t mark;    // KB_CLASH if two commands have the same key, otherwise KB_NO_MARK
};
static_assert(sizeof(KBT_key_map) == 12);
enum { KB_NO_MARK = 452, KB_CLASH = 453 };  // numbers of the texts "" and "CLASH"

enum {  // keys on all screens; at the title, only those for help and screenshots work
    KB_MAIN_SOLAR_MAP,
    KB_MAIN_GALACTIC_MAP,
    KB_MAIN_SHIP_STATUS,
    KB_MAIN_TARGET_STATUS,
    KB_MAIN_TACTICAL,
    KB_MAIN_SHIP_EDITOR,
    KB_MAIN_SYSTEM_EDITOR,
    KB_MAIN_FAUNA_EDITOR,
    KB_MAIN_FLORA_EDITOR,
    KB_MAIN_TEXTURE_DESIGN,
    KB_MAIN_SAVE_GAME,
    KB_MAIN_HELP,
    KB_MAIN_PAUSE,
    KB_MAIN_SCREENSHOT_PLAIN,  // a screenshot without the windows
    KB_MAIN_SCREENSHOT,
    KB_MAIN_SHOW_LABELS,
    KB_MAIN_COUNT
};
enum {  // keys in flight and on the tactical screen, which shows the player's ship from outside
    KB_TACTICAL_MISSILE_1,
    KB_TACTICAL_MISSILE_2,
    KB_TACTICAL_MISSILE_3,
    KB_TACTICAL_MISSILE_4,
    KB_TACTICAL_MISSILE_5,
    KB_TACTICAL_WORMHOLE,
    KB_TACTICAL_AUTOPILOT,
    KB_TACTICAL_GAIN_ALTITUDE,
    KB_TACTICAL_ACCELERATE,
    KB_TACTICAL_DECELERATE,
    KB_TACTICAL_TURN_ANTICLOCKWISE,
    KB_TACTICAL_TURN_CLOCKWISE,
    KB_TACTICAL_SUPPRESS_MOUSE,
    KB_TACTICAL_DOCK,
    KB_TACTICAL_UNDOCK,
    KB_TACTICAL_SCANNER,
    KB_TACTICAL_MESSAGES,
    KB_TACTICAL_CONTRACTS,
    KB_TACTICAL_OBSERVATION_CAMERA,  // works on almost every screen
    KB_TACTICAL_TRACTOR_BEAM_ON,
    KB_TACTICAL_TRACTOR_BEAM_OFF,
    KB_TACTICAL_TARGET_STATION,
    KB_TACTICAL_TARGET_SHIP,
    KB_TACTICAL_TARGET_DEBRIS,
    KB_TACTICAL_TARGET_ASTEROID,
    KB_TACTICAL_TARGET_PLANET,
    KB_TACTICAL_TARGET_CITY,
    KB_TACTICAL_SELECT_NEAREST,
    KB_TACTICAL_ZOOM_IN,
    KB_TACTICAL_ZOOM_OUT,
    KB_TACTICAL_ROTATE_UP,
    KB_TACTICAL_ROTATE_DOWN,
    KB_TACTICAL_ROTATE_CLOCKWISE,
    KB_TACTICAL_ROTATE_ANTICLOCKWISE,
    KB_TACTICAL_FAST_ZOOM,
    KB_TACTICAL_AFTERBURNER,
    KB_TACTICAL_COUNT
};
enum {  // keys on the information screen of a ship
    KB_INFO_SCANNER,
    KB_INFO_MESSAGES,
    KB_INFO_CONTRACTS,
    KB_INFO_VIEW_OPTIONS,
    KB_INFO_MISSILES,
    KB_INFO_OWNER,
    KB_INFO_COMPONENTS,
    KB_INFO_CARGO,
    KB_INFO_COUNT
};
enum {  // keys while docked; all except the first show or hide a window
    KB_DOCK_UNDOCK,
    KB_DOCK_SCANNER,
    KB_DOCK_MESSAGES,
    KB_DOCK_CONTRACTS,
    KB_DOCK_POLICE,
    KB_DOCK_NAVY,
    KB_DOCK_STOCK,
    KB_DOCK_ORDNANCE,
    KB_DOCK_LIGHT_CANNONS,
    KB_DOCK_HEAVY_CANNONS,
    KB_DOCK_EQUIPMENT,
    KB_DOCK_SHIPYARD,
    KB_DOCK_WORKSHOP,
    KB_DOCK_FITTERS,
    KB_DOCK_LOADERS,
    KB_DOCK_COUNT
};
enum {  // keys on the map of the star system
    KB_SOLAR_SCANNER,
    KB_SOLAR_MESSAGES,
    KB_SOLAR_CONTRACTS,
    KB_SOLAR_SYSTEM,
    KB_SOLAR_OPTIONS,
    KB_SOLAR_AUTOPILOT,
    KB_SOLAR_ZOOM_IN,
    KB_SOLAR_ZOOM_OUT,
    KB_SOLAR_ROTATE_UP,
    KB_SOLAR_ROTATE_DOWN,
    KB_SOLAR_ROTATE_CLOCKWISE,
    KB_SOLAR_ROTATE_ANTICLOCKWISE,
    KB_SOLAR_RESET,
    KB_SOLAR_COUNT
};
enum {  // keys on the galactic map
    KB_GALAXY_SCANNER,
    KB_GALAXY_MESSAGES,
    KB_GALAXY_CONTRACTS,
    KB_GALAXY_OPTIONS,
    KB_GALAXY_WORMHOLE,
    KB_GALAXY_RESET,
    KB_GALAXY_SLOW,
    KB_GALAXY_FUEL_RANGE,
    KB_GALAXY_COUNT
};
enum {  // keys on the galactic map while its camera circles a star
    KB_GALAXY_VIEW_ZOOM_IN,
    KB_GALAXY_VIEW_ZOOM_OUT,
    KB_GALAXY_VIEW_ROTATE_UP,
    KB_GALAXY_VIEW_ROTATE_DOWN,
    KB_GALAXY_VIEW_ROTATE_CLOCKWISE,
    KB_GALAXY_VIEW_ROTATE_ANTICLOCKWISE,
    KB_GALAXY_VIEW_COUNT
};
enum {  // keys on the galactic map while its camera flies freely
    KB_GALAXY_MOVE_FORWARDS,
    KB_GALAXY_MOVE_BACKWARDS,
    KB_GALAXY_MOVE_ROTATE_UP,
    KB_GALAXY_MOVE_ROTATE_DOWN,
    KB_GALAXY_MOVE_ROTATE_LEFT,
    KB_GALAXY_MOVE_ROTATE_RIGHT,
    KB_GALAXY_MOVE_COUNT
};

extern KBT_key_map kb_main_keys[KB_MAIN_COUNT + 1];
extern KBT_key_map kb_tactical_keys[KB_TACTICAL_COUNT + 1];
extern KBT_key_map kb_info_keys[KB_INFO_COUNT + 1];
extern KBT_key_map kb_dock_keys[KB_DOCK_COUNT + 1];
extern KBT_key_map kb_solar_map_keys[KB_SOLAR_COUNT + 1];
extern KBT_key_map kb_galaxy_keys[KB_GALAXY_COUNT + 1];
extern KBT_key_map kb_galaxy_view_keys[KB_GALAXY_VIEW_COUNT + 1];
extern KBT_key_map kb_galaxy_move_keys[KB_GALAXY_MOVE_COUNT + 1];

// All eight tables of keys, in the order in which they are saved.
constexpr int KB_TABLES = 8;
extern KBT_key_map* const kb_tables[KB_TABLES];
// Sets all commands to their default keys; also done when the program starts.
void kb_load_default_key_maps();
// Returns the key that the player has set for the command whose default key is `default_key`. Looks for this
// command in `table`, then among the main keys. Returns default_key if there is no such command.
int kb_det_current_key(const KBT_key_map* table, int default_key);

// Returns the English text with this number: the name of a command, the mark "CLASH" beside a key, or a
// heading of the window in which the player changes keys. Returns null for any other number. ln_general_texts
// has the translation under the same number.
const char* kb_english_text(int id);
