// building.cpp: loads the model files of buildings at start-up, and creates all building types of a star
// system.
#include "structures/buildings/building.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/memory.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "mesh/cylinder.h"
#include "mesh/model_file.h"
#include "shipgen/ship_templates.h"
#include "structures/buildings/building_local.h"

SDBDT_building* sdbd_build_db;
SDBDT_models sdbd_models;
SDSHT_ship sdbd_train_model;

// ---- the texture of the system's buildings

static std::vector<std::string> sdbd_list_build_textures() {
    constexpr size_t MAX_TEXTURES = 200;
    std::vector<std::string> paths = bm_list_textures("building", "build");
    if (paths.size() > MAX_TEXTURES) {
        UT_ERROR("Too many building textures: %zu, of which %zu are used", paths.size(), MAX_TEXTURES);
        paths.resize(MAX_TEXTURES);
    }
    bm_log_textures("BUILDING TEXTURES", paths);
    return paths;
}

static void sdbd_pick_build_texture() {
    const std::vector<std::string> paths = sdbd_list_build_textures();
    // Call mt_random even if there is no texture. The shapes of all building parts follow from the later
    // random numbers, and would change with one call fewer.
    const size_t choice = size_t(mt_random());
    if (paths.empty()) return;
    bm_read_skin(paths[choice % paths.size()].c_str(), BM_NO_PIXELS, BM_MAKE_TEXTURE,
                 bm_textures[sdbd_build_texture]);
}

// ---- start-up

void sdbd_load_build_parts() {
    sdbd_build_db = in_malloc_array<SDBDT_building>(SDBD_TYPES, "Building DB");
    sdbd_list_build_textures();  // writes the list to the log
    for (auto& levels : sdbd_part_models) std::ranges::fill(levels, INT_NO_MODEL);
    for (const SDT_cyl_profile& profile : sd_cyl_profile_table)
        if (profile.type >= SDBD_CITY_BASE_PROFILE && profile.type <= SDBD_CANOPY_PROFILE)
            sd_load_profile(profile.type);

    SDBDT_models& m = sdbd_models;
    // The type labels the model, but nothing reads this label.
    const struct {
        const char* path;
        int32_t type;
        SDT_poly_def& model;
    } files[] = {
        {"objects/build_buttress1.txt", 380, m.buttresses[0]},
        {"objects/build_buttress2.txt", 381, m.buttresses[1]},
        {"objects/build_buttress3.txt", 382, m.buttresses[2]},
        {"objects/build_buttress8.txt", 388, m.buttresses[3]},
        {"objects/build_buttress9.txt", 389, m.buttresses[4]},
        {"objects/build_earth_a.txt", 406, m.earth_a},
        {"objects/build_earth_b.txt", 407, m.earth_b},
        {"objects/build_garden.txt", 409, m.garden},
        {"objects/build_found1.txt", 401, m.foundations[0]},
        {"objects/build_found2.txt", 401, m.foundations[1]},
        {"objects/build_pylon1.txt", 410, m.pylon},
    };
    for (const auto& file : files) sd_read_part_file(file.path, file.type, file.model);
}

// Trains are designed like ships, so their model comes from a ship template.
void sdbd_load_trains() {
    ut_diag("\n\nLOADING TRAINS");
    UT_TRACE("LOADING TRAINS");
    sdsh_create_ship_from_file("train1", sdbd_train_model);
    for (uint32_t i = 0; i < sdbd_train_model.comp_count; ++i)
        if (INT_d3d_poly_def* model = sp_find_model(uint16_t(sdbd_train_model.comps[i].mesh)))
            model->texture = BM_TRAIN_SLOT;
}

// ---- after a jump to another star system

static void sdbd_clear_build_parts(SDBDT_building& building) {
    for (int i = 0; i < building.part_count; ++i)
        if (building.part[i].type < SDBD_FIRST_SHARED_COMP) sp_release_model(building.part[i].mesh);
    building.part_count = 0;
}

void sdbd_create_sys_build(int32_t seed) {
    if (!sdbd_build_db) return;           // a program that draws only planets doesn't load buildings
    UT_TRACE("Creating Buildings Done");  // in spite of this text, the work begins here
    for (int type = 0; type < SDBD_TYPES; ++type) sdbd_clear_build_parts(sdbd_build_db[type]);
    sdbd_release_parts();

    // All the functions below draw from the same random numbers, so their order must not change.
    mt_seed_random(seed);
    sdbd_pick_build_texture();
    sdbd_create_storeys();
    sdbd_create_rw_canopies();
    sdbd_create_pylon();
    sdbd_create_foundations();
    sdbd_create_tiers();
    sdbd_create_disks();
    sdbd_create_elevators();
    sdbd_create_landing_pad();
    sdbd_create_screen();
    sdbd_create_earthworks(seed);
    sdbd_report_parts();
    for (int type = 0; type < SDBD_TYPES; ++type) sdbd_create_build(SDBDT_type(type), sdbd_build_db[type]);
}
