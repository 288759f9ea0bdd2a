#include "ships/hw_ship_names.h"

#include <iterator>

#include "ships/hw_ship.h"
#include "ui/language.h"

// clang-format off
static constexpr const char* hwsh_purpose_names[] = {  // by purpose, in the order of the enum
    "USER",     "TRADING",   "TRADING",  "TRADING",   "FOR SALE",
    "PIRACY",   "WRECKAGE",  "POLICE",   "U-POLICE",  "U-RESCUE",
    "A-RAIDER", "NAVY",      "A-FORCES", "U-NAVY",    "N-RAIDER",
    "AF-RAID",  "PRIVATEER", "RN-WSHIP", "RN-WS-RD",  "AF-WSHIP",
    "AF-WS-RD", "INTRO",     "MINER",    "SCAVENGER", "B-HUNTER",
};
static_assert(std::size(hwsh_purpose_names) == HWSH_PURPOSES);

// Names of the modes (manoeuvres) of ships, sorted by the numbers of the modes. Each name also stands for the
// modes that follow and have no row of their own.
static constexpr struct {
    uint8_t mode;
    const char* name;
} hwsh_mode_names[] = {
    {HWSH_BY_HAND,            "MANUAL"},
    {HWSH_ARRIVING,           "LIGHT_SPEED"},
    {HWSH_COASTING,           "COASTING"},
    {HWSH_DESTROYED,          "DESTROYED"},
    {HWSH_FLYING_TO,          "AUTO_PILOT"},
    {HWSH_ATTACKING,          "ATTACK"},
    {HWSH_FIGHTING_BACK,      "DEFEND"},
    {HWSH_CLIMBING,           "AVOID_PLANET"},
    {HWSH_AVOIDING_STATION,   "AVOID_STATION"},
    {HWSH_EVADING,            "AVOID_SHIP"},
    {HWSH_DOCKING,            "STATION_APPROACH"},
    {HWSH_DOCK_TURNING,       "STATION_DOCK_P1"},
    {HWSH_DOCK_LINING_UP,     "STATION_DOCK_P2"},
    {HWSH_DOCK_ENTERING,      "STATION_DOCK_P3"},
    {HWSH_DOCKED,             "STATION_DOCKED"},
    {HWSH_LAUNCHING,          "STATION_LAUNCH"},
    {HWSH_DEPARTING,          "STATION_DEPART"},
    {HWSH_DEPARTING_FAST,     "STATION_DOCK_OOR"},
    {HWSH_DOCK_WAITING,       "STATION_QUEUE"},
    {HWSH_DOCK_ASKING,        "STATION_REQUEST"},
    {HWSH_LANDING,            "LANDING_P1"},
    {HWSH_LAND_LOWERING_GEAR, "LANDING_P2"},
    {HWSH_LAND_CHOOSING,      "LANDING_P3"},
    {HWSH_LAND_DESCENDING,    "LANDING_P4"},
    {HWSH_LAND_TOUCHING_DOWN, "LANDING_P5"},
    {HWSH_LAND_SETTLING,      "LANDING_P6"},
    {HWSH_LANDED,             "LANDED"},
    {HWSH_LANDED_AT_CITY,     "LANDED_CITY"},
    {HWSH_CITY_WAITING,       "CITY_QUEUE"},
    {HWSH_CITY_FLYING_TO,     "CITY_APPROACH"},
    {HWSH_CITY_CLIMBING,      "CITY_LANDING_P1"},
    {HWSH_CITY_FLYING_OVER,   "CITY_LANDING_P2"},
    {HWSH_CITY_DESCENDING,    "CITY_LANDING_P3"},
    {HWSH_CITY_ON_PAD,        "CITY_LANDING_P4"},
    {HWSH_TAKING_OFF,         "TAKEOFF_P1"},
    {HWSH_TAKE_OFF_LIFTING,   "TAKEOFF_P2"},
    {HWSH_TAKE_OFF_CLIMBING,  "TAKEOFF_P3"},
    {HWSH_TAKE_OFF_LEAVING,   "TAKEOFF_P4"},
    {HWSH_JUMPING_OUT,        "WORMHOLE_OUT"},
    {HWSH_JUMPING_IN,         "WORMHOLE_IN"},
    {HWSH_INTRO_WAITING,      "INTRO"},
    {HWSH_TUMBLING_PITCH,     "WRECKAGE"},
    {HWSH_TOWED,              "WRECKAGE_SALVAGE"},
    {HWSH_SALVAGING,          "SALVAGE_APPROACH"},
    {HWSH_SALVAGE_LOCKING,    "SALVAGE_LOCK"},
    {HWSH_SALVAGE_TOWING,     "SALVAGE_TOW"},
    {HWSH_PATROLLING,         "PATROL"},
    {HWSH_FORMATION_CLOSING,  "FORMATION"},
    {HWSH_COLLECTING,         "COLLECTING"},
    {HWSH_MINE_APPROACHING,   "MINING"},
    {HWSH_MINE_PROSPECTING,   "PROSPECTING"},
    {HWSH_ENDED,              "IDLE"},
};
// clang-format on

static constexpr const char* hwshcr_status_names[] = {"CLEAN",  "Petty Felon", "Violent Criminal", "Outlaw",
                                                      "Pirate", "Murderer",    "Cop Killer"};

const char* hwsh_det_purpose_name(int32_t purpose) {
    return ln_text(purpose >= 0 && purpose < HWSH_PURPOSES ? hwsh_purpose_names[purpose] : "UNKNOWN");
}

const char* hwsh_det_mode_name(uint8_t mode) {
    size_t row = std::size(hwsh_mode_names) - 1;
    while (hwsh_mode_names[row].mode > mode) --row;
    return ln_text(hwsh_mode_names[row].name);
}

const char* hwshcr_det_status_name(uint32_t status) {
    return ln_text(status < std::size(hwshcr_status_names) ? hwshcr_status_names[status] : "UNKNOWN");
}
