// building_parts.cpp: the table of all parts of buildings, and the functions that put a part together from
// pieces.
#include <algorithm>
#include <cstdio>
#include <iterator>

#include "base/utility.h"
#include "mesh/bounding_sphere.h"
#include "mesh/convert.h"
#include "structures/buildings/building_local.h"

uint16_t sdbd_part_models[SDBD_PARTS][SDBD_LEVELS];
bool sdbd_making_coarse_models;

namespace {

// How a part is drawn from far away (at the detail levels 1 to 3)
enum From_afar {
    FINE,    // with the same model as close by
    COARSE,  // with a simplified model
    HIDDEN,  // the part isn't drawn from far away
};
// Marks names in the table below for which no part is built. The diagnostics log lists them as "NOT USED".
constexpr SDBDT_part RESERVED = SDBD_PARTS;

struct Part_row {
    SDBDT_part part;
    const char* name;  // the part's name in the size report of the diagnostics log
    From_afar from_afar = FINE;
};

// clang-format off
constexpr Part_row PARTS[] = {
    // part                name            how it is drawn from far away (FINE if nothing is given)
    {SDBD_PILLAR1,         "pillar1"},
    {SDBD_PYLON1,          "pylon1"},
    {SDBD_RW_G_CANOPY1,    "rw_g_canopy1"},
    {SDBD_RW_F_CANOPY1,    "rw_f_canopy1", HIDDEN},
    {RESERVED,             "rw_spacer1"},
    {RESERVED,             "rw_spacer2"},
    {SDBD_RW_PILLAR1,      "rw_pillar1"},
    {SDBD_RW_BASE1,        "rw_base1",     COARSE},
    {SDBD_RW_BASE2,        "rw_base2",     COARSE},
    {SDBD_RW_BASE3,        "rw_base3",     COARSE},
    {RESERVED,             "rw_base4"},
    {RESERVED,             "rw_top1"},
    {RESERVED,             "rw_top2"},
    {RESERVED,             "rw_top3"},
    {SDBD_SCREEN1,         "screen1"},
    {SDBD_FOUNDATION1,     "foundation1"},
    {SDBD_FOUNDATION2,     "foundation2"},
    {RESERVED,             "foundation3"},
    {SDBD_SPACER1,         "spacer1"},
    {SDBD_SPACER2,         "spacer2",      COARSE},
    {SDBD_SPACER3,         "spacer3"},
    {SDBD_SPACER4,         "spacer4"},
    {SDBD_SPACER5,         "spacer5"},
    {SDBD_SPACER6,         "spacer6"},
    {SDBD_SPACER7,         "spacer7"},
    {SDBD_SPACER8,         "spacer8"},
    {SDBD_SPACER9,         "spacer9"},
    {SDBD_TERRACE1,        "terrace1",     COARSE},
    {SDBD_TERRACE2,        "terrace2",     COARSE},
    {SDBD_TERRACE_PILLAR1, "terrace_pillar1"},
    {SDBD_TW_BASE1,        "tw_base1",     COARSE},
    {RESERVED,             "tw_base2"},
    {RESERVED,             "tw_base3"},
    {SDBD_TW_MID1,         "tw_mid1",      COARSE},
    {SDBD_TW_TOP1,         "tw_top1",      COARSE},
    {RESERVED,             "tw_mid2"},
    {RESERVED,             "tw_top2"},
    {SDBD_TW_MID3,         "tw_mid3",      COARSE},
    {SDBD_TW_TOP3,         "tw_top3",      COARSE},
    {RESERVED,             "tw_mid4"},
    {RESERVED,             "tw_top4"},
    {SDBD_TW_MID5,         "tw_mid5",      COARSE},
    {SDBD_TW_TOP5,         "tw_top5",      COARSE},
    {SDBD_TW_MID6A,        "tw_mid6a",     COARSE},
    {SDBD_TW_MID6B,        "tw_mid6b",     COARSE},
    {SDBD_TW_MID6C,        "tw_mid6c",     COARSE},
    {SDBD_TW_MID6D,        "tw_mid6d",     COARSE},
    {SDBD_TW_MID6E,        "tw_mid6e",     COARSE},
    {SDBD_TW_TOP6,         "tw_top6",      COARSE},
    {SDBD_TW_RING1,        "tw_ring1",     COARSE},
    {RESERVED,             "tw_ring2"},
    {RESERVED,             "tw_buttress1"},
    {RESERVED,             "tw_buttress2"},
    {SDBD_TIER1,           "tier1"},
    {RESERVED,             "tier2"},
    {RESERVED,             "tier3"},
    {RESERVED,             "tier4"},
    {RESERVED,             "tier5"},
    {RESERVED,             "tier6"},
    {SDBD_DISK1,           "disk1"},
    {SDBD_DISK2,           "disk2"},
    {SDBD_DISK3,           "disk3"},
    {SDBD_DISK4,           "disk4"},
    {SDBD_DISK5,           "disk5"},
    {RESERVED,             "disk6"},
    {SDBD_ELEVATOR1,       "elevator1"},
    {SDBD_ELEVATOR2,       "elevator2"},
    {SDBD_ELEVATOR3,       "elevator3"},
    {SDBD_ELEVATOR4,       "elevator4"},
    {SDBD_ELEVATOR5,       "elevator5"},
    {SDBD_LPAD1,           "lpad1"},
    {SDBD_LPAD1_TOP,       "lpad1_top"},
    {SDBD_LPAD1_GLASS,     "lpad1_glass"},
    {SDBD_LPAD1_MESH,      "lpad1_mesh"},
    {SDBD_EARTHWORK1A,     "earthwork1a"},
    {SDBD_EARTHWORK2A,     "earthwork2a"},
    {SDBD_EARTHWORK3A,     "earthwork3a"},
    {SDBD_EARTHWORK4A,     "earthwork4a"},
    {SDBD_EARTHWORK1B,     "earthwork1b"},
    {SDBD_EARTHWORK2B,     "earthwork2b"},
    {SDBD_EARTHWORK3B,     "earthwork3b"},
    {SDBD_EARTHWORK4B,     "earthwork4b"},
    {SDBD_GARDEN1,         "garden1"},
    {SDBD_GARDEN2,         "garden2"},
    {SDBD_DISK_GARDEN1,    "disk_garden1"},
    {SDBD_DISK_GARDEN2,    "disk_garden2"},
    // life/plants makes the trees, with a model for each detail level.
    {SDBD_TREE1,           "tree1"},
    {SDBD_TREE2,           "tree2"},
    {SDBD_TREE3,           "tree3"},
};
// clang-format on
static_assert(std::ranges::count_if(PARTS, [](const Part_row& row) { return row.part != RESERVED; }) ==
              SDBD_PARTS);

From_afar det_from_afar(SDBDT_part part) {
    return std::ranges::find(PARTS, part, &Part_row::part)->from_afar;
}

}  // namespace

void sdbd_release_parts() {
    for (auto& levels : sdbd_part_models)
        for (uint16_t& row : levels) sp_release_model(row);
}

void sdbd_report_parts() {
    ut_diag("\n\n\nSIZE OF SD POLY %d", int(sizeof(SDT_poly_def)));
    for (const Part_row& row : PARTS) {
        char name[40];
        snprintf(name, sizeof name, "sdbd_%s_pd_id", row.name);
        sp_report_model_size(name, row.part == RESERVED ? INT_NO_MODEL : sdbd_part_models[row.part][0]);
    }
}

void sdbd_det_part_levels(SDBDT_part part, uint16_t levels[SDBD_LEVELS]) {
    const uint16_t* rows = sdbd_part_models[part];
    const bool hidden = det_from_afar(part) == HIDDEN;
    levels[0] = rows[0];
    for (int i = 1; i < SDBD_LEVELS; ++i)
        levels[i] = hidden || rows[i] != INT_NO_MODEL ? rows[i] : levels[i - 1];
}

// ---- putting a part together

void sdbd_start_part(const char* name) {
    sd_empty_work_poly(sd_work_poly, name);
}

void sdbd_add_piece(const SDT_poly_def& piece, const MTT_vector& offset) {
    sd_part_poly_def = piece;
    sdbd_move(sd_part_poly_def, offset);
    sd_add_poly_def_to_work_poly(sd_part_poly_def, sd_work_poly);
}

void sdbd_finish_part(SDBDT_part part, int spheres) {
    uint16_t* rows = sdbd_part_models[part];
    if (!sdbd_making_coarse_models) {
        sd_prepare_d3d_structure(rows[0], sd_work_poly);
        sd_create_bounding_spheres(rows[0], spheres);
    } else if (det_from_afar(part) == COARSE) {
        sd_prepare_d3d_structure(rows[1], sd_work_poly);
    }
}

void sdbd_make_part(SDBDT_part part, const SDT_poly_def& piece, int spheres) {
    sdbd_start_part();
    sdbd_add_piece(piece);
    sdbd_finish_part(part, spheres);
}
