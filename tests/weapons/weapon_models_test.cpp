// The tables of weapons and the models of their guns and missiles.
#include <cmath>
#include <cstring>
#include <map>
#include <tuple>

#include "mesh/vertices.h"
#include "support/shipyard.h"
#include "weapons/weapon_tables.h"

struct weapon_models : Shipyard {};

// Returns the model of a weapon, null if it has none.
static const INT_d3d_poly_def* model_of(const auto& def) {
    return def.model_slot < 0 ? nullptr : sp_find_model(uint16_t(def.model_slot));
}

// Expects that the model of this weapon has no holes and that its triangles face outwards. Without holes,
// neighbouring triangles run along their common edge in opposite directions, so the directions of each edge
// cancel out. A flat fin with two sides has no holes, either.
static void expect_closed(const auto& def) {
    const INT_d3d_poly_def* model = model_of(def);
    ASSERT_TRUE(model) << def.name;
    using Place = std::tuple<long, long, long>;  // position of a vertex, in thousandths of a unit
    // For each edge: how many triangles run along it in one direction, less those in the other.
    std::map<std::pair<Place, Place>, int> edges;
    for (int i = 0; i < model->index_count; i += 3) {
        Place places[3];
        for (int k = 0; k < 3; ++k) {
            const D3DT_vertex& v = model->vertices[model->indices[i + k]];
            places[k] = {lround(v.x * 1e3), lround(v.y * 1e3), lround(v.z * 1e3)};
        }
        for (int k = 0; k < 3; ++k) {
            const Place &a = places[k], &b = places[(k + 1) % 3];
            if (a < b) ++edges[{a, b}];
            if (b < a) --edges[{b, a}];
        }
    }
    int open_edges = 0;
    for (const auto& [edge, difference] : edges) open_edges += difference != 0;
    EXPECT_EQ(open_edges, 0) << def.name;
    EXPECT_GT(det_volume(*model), 0) << def.name << ": the triangles face inwards";
}

TEST_F(weapon_models, every_weapon_has_a_model_without_holes) {
    for (int i = HWGN_SPARK_COUNT; i < HWGN_GUN_COUNT; ++i) expect_closed(hwgn_gun_defs[i]);
    for (const HWGNBMT_beam_def& def : hwgnbm_beam_defs) expect_closed(def);
    for (const HWMST_missile_def& def : hwms_missile_defs) expect_closed(def);
    for (int spark : {0, 1})  // the first rows are sparks, which have no model
        EXPECT_EQ(hwgn_gun_defs[spark].model_slot, -1);
}

// Weapon mounts, missile racks and saved games store the row of a weapon, so rows must never move.
TEST_F(weapon_models, every_row_holds_its_own_number) {
    const auto check = [](const auto& defs) {
        for (const auto& def : defs) EXPECT_EQ(def.type, &def - defs) << def.name;
    };
    check(hwgn_gun_defs);
    check(hwgnbm_beam_defs);
    check(hwms_missile_defs);
}

// The size class, from 0 on, decides which mounts a weapon fits. In names it is counted from 1: "LASER C-9"
// has the size class 8.
TEST_F(weapon_models, the_size_class_agrees_with_the_name) {
    // `classes`: how many size classes there are for this kind of weapon (guns or beam weapons).
    const auto expect_class = [](const auto& def, int classes) {
        const char* size = strstr(def.name, " C-");  // null if the name doesn't contain the class
        if (size)
            EXPECT_EQ(def.size_class, size[3] - '1') << def.name;
        else
            EXPECT_TRUE(def.size_class >= 0 && def.size_class < classes) << def.name;
    };
    for (int i = HWGN_SPARK_COUNT; i < HWGN_GUN_COUNT; ++i)  // the rows before the guns are sparks
        expect_class(hwgn_gun_defs[i], 9);
    for (const HWGNBMT_beam_def& def : hwgnbm_beam_defs) expect_class(def, 6);
}

// All models point along z.
TEST_F(weapon_models, models_have_their_known_sizes) {
    constexpr int RAIL_GUN = 2, SMALL_MISSILE = 0, MAELSTROM = 2;  // rows of the weapon tables
    const SDT_box gun = sd_det_poly_def_bounds(*model_of(hwgn_gun_defs[RAIL_GUN]));
    EXPECT_FLOAT_EQ(gun.max_z, 6);  // the muzzle: the front end of the gun's body
    EXPECT_GT(gun.min_z, -2.5f);    // the body ends at 0, and behind it a bent pipe reaches a little farther

    const HWMST_missile_def& missile = hwms_missile_defs[MAELSTROM];
    const SDT_box box = sd_det_poly_def_bounds(*model_of(missile));
    EXPECT_FLOAT_EQ(box.min_z, -5);
    EXPECT_FLOAT_EQ(box.max_z, 5);
    EXPECT_FLOAT_EQ(missile.half_size, 2.5f) << "half of `size`, which is half the model's length";
    EXPECT_FLOAT_EQ(missile.thickness, 0.45f);
    EXPECT_FLOAT_EQ(hwms_missile_defs[SMALL_MISSILE].half_size, 1.25f);
}
