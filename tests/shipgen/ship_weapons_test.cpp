// The weapons that new ships get, and where they are mounted.
#include "shipgen/sys_ship_weapon_design.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "support/shipyard.h"
#include "weapons/weapon_tables.h"

// Each test has a ship with a single component, its hull, and one weapon mount of each kind. The kind is the
// size class (0 to 8) plus 10 for turrets or 20 for heavy mounts.
struct ship_weapons : Shipyard {
    static constexpr SDSHWPT_weapon_pos NO_MOUNT = {-1, -1, {}, -1, -1};
    SDSHT_ship& ship = sdsh_ship_temp.ship;
    uint32_t hull_comps = 0;  // number of components without the weapons
    // Returns an empty mount that stands on this component of the hull (-1: on none).
    static SDSHWPT_weapon_pos make_mount(int16_t kind, const MTT_vector& position, int16_t hull_comp = 0) {
        return {kind, -1, position, hull_comp, -1};
    }
    void SetUp() override {
        create(0);
        ship.comp_count = hull_comps = 1;
        int i = 0;
        std::ranges::fill(ship.mounts, NO_MOUNT);
        for (int16_t kind = 0; kind <= 25; ++kind)
            if (kind != 9 && kind != 19) ship.mounts[i++] = make_mount(kind, {float(kind + 1), 0, 0});
    }
    // Returns the mount of this kind.
    const SDSHWPT_weapon_pos& mount(int kind) const {
        int i = 0;
        while (ship.mounts[i].kind != kind) ++i;
        return ship.mounts[i];
    }
    // Returns the name of the weapon on the mount of this kind, "" for none.
    std::string weapon_name(int kind) const {
        const int row = mount(kind).weapon;
        if (row == -1) return "";
        return kind < 20 ? hwgn_gun_defs[row].name : hwgnbm_beam_defs[row].name;
    }
    // Returns the component that is the weapon on the mount of this kind.
    const SDSHT_ship_comp& weapon_comp(int kind) const { return ship.comps[mount(kind).weapon_comp]; }
};

// The weapon grade of a ship says which guns it gets. With the grades 1 to 3, lasers and rail guns alternate
// from one size class to the next. With grade 4 all guns are lasers, with grade 5 rail guns.
TEST_F(ship_weapons, the_weapon_grade_of_a_ship_and_its_mounts_decide_its_weapons) {
    const struct {
        int grade;
        bool alien;
        const char *smallest, *second, *largest, *heavy;  // expected names of the weapons
    } cases[] = {
        {1, false, "LASER C-1", "RAILGUN C-2", "LASER C-9", "PLASMA CANNON C-6"},
        {3, true, "ALIEN LASER C-1", "ALIEN RAILGUN C-2", "ALIEN LASER C-9", "ALIEN PLASMA CANNON C-6"},
        {4, false, "LASER C-1", "LASER C-2", "LASER C-9", "PLASMA CANNON C-6"},
        {4, true, "ALIEN LASER C-1", "ALIEN LASER C-2", "ALIEN LASER C-9", "ALIEN PLASMA CANNON C-6"},
        {5, false, "RAILGUN C-1", "RAILGUN C-2", "RAILGUN C-9", "PLASMA CANNON C-6"},
    };
    // Kinds of mounts, named after the weapons that stand on them. The kinds 9 and 19 are unused, so there
    // are 24.
    enum { SMALLEST_GUN = 0, LARGEST_GUN = 8, SECOND_TURRET = 11, LARGEST_TURRET = 18, LARGEST_HEAVY = 25 };
    for (const auto& c : cases) {
        sdshwp_fit_ship_weapons(ship, c.grade, c.alien);  // replaces all weapons of the ship
        EXPECT_EQ(ship.comp_count, hull_comps + 24) << "a weapon on each of the 24 mounts";
        EXPECT_EQ(weapon_name(SMALLEST_GUN), c.smallest);
        EXPECT_EQ(weapon_name(SECOND_TURRET), c.second);
        EXPECT_EQ(weapon_name(LARGEST_GUN), c.largest);
        EXPECT_EQ(weapon_name(LARGEST_TURRET), c.largest);
        EXPECT_EQ(weapon_name(LARGEST_HEAVY), c.heavy);
        EXPECT_EQ(weapon_comp(LARGEST_GUN).type, SDSH_LIGHT_CANNON + 8u);
        EXPECT_EQ(weapon_comp(LARGEST_HEAVY).type, SDSH_HEAVY_CANNON + 5u);
        // The damage that destroys a weapon is in the tables of guns and beams.
        EXPECT_EQ(weapon_comp(SMALLEST_GUN).damage_limit, 100u);
        EXPECT_EQ(weapon_comp(LARGEST_GUN).damage_limit, 900u);
        EXPECT_EQ(weapon_comp(LARGEST_HEAVY).damage_limit, 900u);
        EXPECT_EQ(weapon_comp(LARGEST_GUN).position.x, 9) << "where SetUp has put its mount";
        EXPECT_EQ(weapon_comp(LARGEST_GUN).mesh, hwgn_gun_defs[mount(LARGEST_GUN).weapon].model_slot);
        EXPECT_GT(weapon_comp(LARGEST_GUN).radius, weapon_comp(SMALLEST_GUN).radius);
    }
}

// Changes the weapon grade of a ship again and again. With grade 0 the ship is unarmed, but keeps a component
// for each weapon that the player could buy, marked as removed. A grade that doesn't exist removes these
// components, too.
TEST_F(ship_weapons, new_weapons_replace_the_old_ones_and_leave_the_hull_alone) {
    constexpr int UNARMED = 0, NO_GRADE = 6;
    constexpr bool ALIEN = false;
    create(42);  // a battleship
    sdsh_create_ship_from_temp(sdsh_ship_temp);
    const uint32_t with_weapons = ship.comp_count;
    sdshwp_fit_ship_weapons(ship, NO_GRADE, ALIEN);
    const uint32_t hull_only = ship.comp_count;
    EXPECT_LT(hull_only, with_weapons);
    for (int grade : {3, 3, UNARMED, UNARMED, NO_GRADE, NO_GRADE, 5, UNARMED, 4, NO_GRADE}) {
        sdshwp_fit_ship_weapons(ship, grade, ALIEN);
        const bool has_components = grade != NO_GRADE, is_armed = has_components && grade != UNARMED;
        EXPECT_EQ(ship.comp_count, has_components ? with_weapons : hull_only) << grade;
        for (const SDSHWPT_weapon_pos& m : ship.mounts) {
            EXPECT_TRUE(is_armed || m.weapon == -1) << grade;
            EXPECT_TRUE(has_components || m.weapon_comp == -1) << grade;
        }
        for (uint32_t i = 0; i < ship.comp_count; ++i)
            EXPECT_EQ(ship.comps[i].damage, i >= hull_only && grade == UNARMED ? SDSH_REMOVED : 0u) << grade;
    }
}

// Heavy weapons hang under the hull and fire ahead (+z; +y is down). A mount stays empty if something in
// front of it is at the same height or lower: another heavy mount, or a part of the hull.
TEST_F(ship_weapons, heavy_weapons_need_a_free_line_of_fire_ahead) {
    std::ranges::fill(ship.mounts, NO_MOUNT);
    ship.comps[0].mesh = INT_NO_MODEL;  // a component without a model is never in the way
    SDSHWPT_weapon_pos &rear = ship.mounts[0], &front = ship.mounts[1];
    rear = make_mount(SDSH_HEAVY_MOUNT, {0, 5, 0});
    front = make_mount(SDSH_HEAVY_MOUNT, {0, 6, 50});
    constexpr int GRADE = 3;  // any weapon grade from 1 to 5
    constexpr bool ALIEN = false;
    sdshwp_fit_ship_weapons(ship, GRADE, ALIEN);
    EXPECT_EQ(rear.weapon, -1) << "the front mount is lower, so it is in the way";
    EXPECT_EQ(front.weapon, 0);
    front.position.y = 4;
    EXPECT_TRUE(sdshwp_test_weapon_pos(ship, 0));

    // A whole ship with a single mount, which belongs to no component (-1). In the middle of the hull, the
    // weapon would hit the ship itself. Far below the hull, it has a free line of fire.
    create(2);
    std::ranges::fill(ship.mounts, NO_MOUNT);
    ship.mounts[0] = make_mount(SDSH_HEAVY_MOUNT, {0, 0, 0}, -1);
    EXPECT_FALSE(sdshwp_test_weapon_pos(ship, 0));
    ship.mounts[0].position.y = 1'000;
    EXPECT_TRUE(sdshwp_test_weapon_pos(ship, 0));
}

// A ship can have 100 components, and the last one is never used for a weapon. So beside 90 components there
// is room for the nine fixed guns, but not for the turrets.
TEST_F(ship_weapons, a_ship_with_many_components_gets_as_many_weapons_as_fit) {
    ship.comp_count = hull_comps = 90;
    for (uint32_t i = 0; i < hull_comps; ++i) ship.comps[i] = ship.comps[0];
    for (int time = 0; time < 2; ++time) {
        sdshwp_fit_ship_weapons(ship, 3, false);
        EXPECT_EQ(ship.comp_count, 99u);
        EXPECT_EQ(weapon_name(8), "LASER C-9");
        EXPECT_EQ(weapon_name(10), "");
    }
}

TEST_F(ship_weapons, removing_the_mounts_leaves_only_the_hull) {
    ship.mounts[0].weapon = 2;
    ship.mounts[0].weapon_comp = int16_t(ship.comp_count++);
    for (int again = 0; again < 2; ++again) {
        sdsh_remove_weapon_mounts(ship);
        EXPECT_EQ(ship.comp_count, hull_comps);
        for (const SDSHWPT_weapon_pos& m : ship.mounts)
            ASSERT_EQ(m.kind & m.weapon & m.hull_comp & m.weapon_comp, -1) << "all four must be -1";
    }
}
