// galaxy_edit_local.h: shared by the reader, the checks and the writer of system files.
#pragma once
#include <cstdint>
#include <string>

#include "base/utility.h"

struct PLT_planet;

constexpr const char* GLED_FOLDER = "galaxy/systems/";
std::string gled_file_name(int hip);        // of the star with that Hipparcos number
constexpr int GLED_FIRST_ATMOS_SLOT = 100;  // texture slot of the air that files call type 0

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
