// galaxy_edit_local.h: shared by the system editor and the code that reads and writes system files.
#pragma once
#include <cstdint>
#include <string>

#include "base/utility.h"
#include "device/picture/painted_slots.h"
#include "galaxy/star_system.h"

constexpr const char* GLED_FOLDER = "galaxy/systems/";
std::string gled_file_name(int hip);  // without the folder
// System files number the types of clouds from 0. A body's record holds the type as a texture slot: this is
// the slot of type 0.
constexpr int GLED_FIRST_ATMOS_SLOT = BM_ATMOSPHERES.first;

// The system file that is being read.
extern char gledld_path[128];
// Logs a fault in the system file that is being read, with its path and the number of the body.
#define GLED_ERROR(body, format, ...) \
    UT_ERROR(format " : %s, body %d", __VA_ARGS__, gledld_path, (body).body_id)

// A count (of cities, islands…) that the file leaves out. gledld_verify_system replaces it by a random one.
constexpr int GLED_NOT_GIVEN = -1;

// Chooses at random what the file left out, checks all bodies, and computes their orbits and details. Logs
// every fault, and returns false if there was one.
bool gledld_verify_system(PLT_planet* bodies, int& first_moon, int count, uint32_t time);
// Computes the orbit and the details of body `i`. Its type, number and parent must be set. Call this in the
// order of the records: the orbit of a planet depends on the orbit of the next planet inwards.
void gled_prepare_body(PLT_planet* bodies, int i, uint32_t time);
// Returns whether the game could load a system file with this text. `sun` is record 0 of the system that the
// text describes.
bool gledld_can_load_text(std::string text, const PLT_planet& sun);

// A radius in world units: all gas giants are larger, all solid planets are smaller.
constexpr float GLED_LEAST_GIANT = 290'000;
inline int gled_most_moons(const PLT_planet& planet) {
    return pl_is_gas_giant(planet.type) ? 3 : 1;
}

// Returns whether the body's name is only its number, such as "3A". Files don't hold such names.
bool gled_has_numbered_name(const PLT_planet& body);
bool gled_has_station(const PLT_planet& body);
// Call this when the editor has saved its system. If the player has added or deleted bodies, the function
// remembers that the bodies' numbers in the system file now differ from those in pl_planets, the system that
// the player flies through.
void gled_note_saved_system();
