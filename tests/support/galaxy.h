// galaxy.h: the whole galaxy, or one of a few stars, for a test.
#pragma once
#include <gtest/gtest.h>

#include "base/maths.h"
#include "galaxy/galaxy.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/name.h"
#include "mesh/poly_def.h"
#include "planets/texture/texture_utility.h"
#include "scenes/galaxy.h"
#include "support/files.h"
#include "support/own_folder.h"

// The game folder's stars, names and system files; read once, and again after a test with few stars.
inline void start_galaxy() {
    scene_start_galaxy();
}
