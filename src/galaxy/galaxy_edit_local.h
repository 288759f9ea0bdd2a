// galaxy_edit_local.h: shared by the reader, the checks and the writer of system files, and the editor.
#pragma once
#include <cstdint>
#include <string>

#include "base/utility.h"
#include "device/picture/painted_slots.h"
#include "galaxy/star_system.h"

constexpr const char* GLED_FOLDER = "galaxy/systems/";
std::string gled_file_name(int hip);                         // of the star with that Hipparcos number
constexpr int GLED_FIRST_ATMOS_SLOT = BM_ATMOSPHERES.first;  // of the air that files call type 0

// A fault of the file that is being read, with its name and the number of the body.
extern char gledld_path[128];
#define GLED_ERROR(body, format, ...) \
    UT_ERROR(format " : %s, body %d", __VA_ARGS__, gledld_path, (body).body_id)

// What a file doesn't say about a body. Counts that it leaves out are marked by this number until
// gledld_verify_system draws them.
constexpr int GLED_NOT_GIVEN = -1;

// Completes the bodies, checks them and works out their orbits and details. Logs every fault; false when
// there was one.
bool gledld_verify_system(PLT_planet* bodies, int& first_moon, int count, uint32_t time);
// Parent, orbit and details of a body whose type and number are set.
void gled_prepare_body(PLT_planet* bodies, int i, uint32_t time);
bool gledld_takes_text(std::string text, const PLT_planet& sun);  // whether it would load as that sun's file

constexpr float GLED_LEAST_GIANT = 290'000;  // what circles a smaller planet must be a small rock
inline int gled_most_moons(const PLT_planet& planet) {
    return pl_is_gas_giant(planet.type) ? 3 : 1;
}

bool gled_has_numbered_name(const PLT_planet& body);  // like "3A": it is made anew when the file is read
bool gled_has_station(const PLT_planet& body);
void gled_note_saved_system();
