// The weapons that new ships get, and where they are mounted.
#include "shipgen/sys_ship_weapon_design.h"

#include <cstring>
#include <string>

#include "support/shipyard.h"
#include "weapons/weapon_tables.h"

// Each test has a ship with a single component and one weapon mount of each kind. The kind is the size class
// (0 to 8) plus 10 for turrets or 20 for heavy mounts.
struct ship_weapons : Shipyard {
    SDSHT_ship& ship = sdsh_ship_temp.ship;
    uint32_t hull_comps = 0;
    void SetUp() override {
        create(0);
        ship.comp_count = hull_comps = 1;
        int i = 0;
        for (SDSHWPT_weapon_pos& mount : ship.mounts) mount = {-1, -1, {}, -1, -1};
        for (int16_t kind = 0; kind <= 25; ++kind)
            if (kind != 9 && kind != 19) ship.mounts[i++] = {kind, -1, {float(kind + 1), 0, 0}, 0, -1};
    }
    // Returns the mount of this kind.
    const SDSHWPT_weapon_pos& mount(int kind) const {
        int i = 0;
        while (ship.mounts[i].kind != kind) ++i;
        return ship.mounts[i];
    }
    // Returns the name of the weapon on the mount of this kind, "" for none.
    std::string weapon(int kind) const {
        const int row = mount(kind).weapon;
        if (row == -1) return "";
        return kind < 20 ? hwgn_gun_defs[row].name : hwgnbm_beam_defs[row].name;
    }
    // Returns the component that is the weapon on the mount of this kind.
    const SDSHT_ship_comp& comp(int kind) const { return ship.comps[mount(kind).weapon_comp]; }
};

// Roles 1 to 3 get lasers and rail guns, role 4 only lasers and role 5 only rail guns. weapon(kind) and
// comp(kind) look at the mount of this kind: 0 to 8 are fixed guns, 10 to 18 turrets, 20 to 25 heavy mounts.
TEST_F(ship_weapons, the_role_of_a_ship_and_its_mounts_decide_its_weapons) {
    const struct {
        int role;
        bool alien;
        const char *smallest, *second, *largest, *heavy;  // names of the weapons
    } cases[] = {
        {1, false, "LASER C-1", "RAILGUN C-2", "LASER C-9", "PLASMA CANNON C-6"},
        {3, true, "ALIEN LASER C-1", "ALIEN RAILGUN C-2", "ALIEN LASER C-9", "ALIEN PLASMA CANNON C-6"},
        {4, false, "LASER C-1", "LASER C-2", "LASER C-9", "PLASMA CANNON C-6"},
        {4, true, "ALIEN LASER C-1", "ALIEN LASER C-2", "ALIEN LASER C-9", "ALIEN PLASMA CANNON C-6"},
        {5, false, "RAILGUN C-1", "RAILGUN C-2", "RAILGUN C-9", "PLASMA CANNON C-6"},
    };
    for (const auto& c : cases) {
        sdshwp_fit_ship_weapons(ship, c.role, c.alien);
        EXPECT_EQ(ship.comp_count, hull_comps + 24);
        EXPECT_EQ(weapon(0), c.smallest);
        EXPECT_EQ(weapon(11), c.second);
        EXPECT_EQ(weapon(8), c.largest);
        EXPECT_EQ(weapon(18), c.largest);
        EXPECT_EQ(weapon(25), c.heavy);
        EXPECT_EQ(comp(8).type, SDSH_LIGHT_CANNON + 8u);
        EXPECT_EQ(comp(25).type, SDSH_HEAVY_CANNON + 5u);
        EXPECT_EQ(comp(0).damage_limit, 100u);
        EXPECT_EQ(comp(8).damage_limit, 900u);
        EXPECT_EQ(comp(25).damage_limit, 900u);
        EXPECT_EQ(comp(8).position.x, 9);
        EXPECT_EQ(comp(8).mesh, hwgn_gun_defs[mount(8).weapon].model_slot);
        EXPECT_GT(comp(8).radius, comp(0).radius);
    }
}

// Role 6 has no weapons and no components for them. Role 0 has the components, but marks them as removed.
TEST_F(ship_weapons, new_weapons_replace_the_old_ones_and_leave_the_hull_alone) {
    create(42);
    sdsh_create_ship_from_temp(sdsh_ship_temp);
    const uint32_t armed = ship.comp_count;
    sdshwp_fit_ship_weapons(ship, 6, false);
    const uint32_t unarmed = ship.comp_count;
    EXPECT_LT(unarmed, armed);
    for (int role : {3, 3, 0, 0, 6, 6, 5, 0, 4, 6}) {
        sdshwp_fit_ship_weapons(ship, role, false);
        EXPECT_EQ(ship.comp_count, role == 6 ? unarmed : armed) << role;
        for (const SDSHWPT_weapon_pos& m : ship.mounts) {
            EXPECT_TRUE(m.weapon == -1 || (role != 0 && role != 6)) << role;
            EXPECT_TRUE(m.weapon_comp == -1 || role != 6);
        }
        for (uint32_t i = 0; i < ship.comp_count; ++i)
            EXPECT_EQ(ship.comps[i].damage, i >= unarmed && role == 0 ? SDSH_REMOVED : 0u) << role;
    }
}

// A mount stays empty if another weapon or the hull is in front of it.
TEST_F(ship_weapons, heavy_weapons_need_a_free_line_of_fire_ahead) {
    for (SDSHWPT_weapon_pos& m : ship.mounts) m = {-1, -1, {}, -1, -1};
    ship.comps[0].mesh = INT_NO_MODEL;  // a component without a model is never in the way
    ship.mounts[0] = {20, -1, {0, 5, 0}, 0, -1};
    ship.mounts[1] = {20, -1, {0, 6, 50}, 0, -1};
    sdshwp_fit_ship_weapons(ship, 3, false);
    EXPECT_EQ(ship.mounts[0].weapon, -1);  // behind the second mount, which reaches further
    EXPECT_EQ(ship.mounts[1].weapon, 0);
    ship.mounts[1].position.y = 4;
    EXPECT_TRUE(sdshwp_test_weapon_pos(ship, 0));

    create(2);  // a large hull: the mount lies in its middle, and later below it
    ship.mounts[0] = {20, -1, {0, 0, 0}, -1, -1};
    for (int i = 1; i < SDSH_MAX_MOUNTS; ++i) ship.mounts[i].kind = -1;
    EXPECT_FALSE(sdshwp_test_weapon_pos(ship, 0));
    ship.mounts[0].position.y = 1'000;
    EXPECT_TRUE(sdshwp_test_weapon_pos(ship, 0));
}

TEST_F(ship_weapons, a_ship_with_many_components_gets_as_many_weapons_as_fit) {
    ship.comp_count = hull_comps = 90;
    for (uint32_t i = 0; i < hull_comps; ++i) ship.comps[i] = ship.comps[0];
    for (int time = 0; time < 2; ++time) {
        sdshwp_fit_ship_weapons(ship, 3, false);
        EXPECT_EQ(ship.comp_count, 99u);
        EXPECT_EQ(weapon(8), "LASER C-9");
        EXPECT_EQ(weapon(10), "");
    }
}

TEST_F(ship_weapons, removing_the_mounts_leaves_only_the_hull) {
    ship.mounts[0].weapon = 2;
    ship.mounts[0].weapon_comp = int16_t(ship.comp_count++);
    for (int again = 0; again < 2; ++again) {
        sdsh_remove_weapon_mounts(ship);
        EXPECT_EQ(ship.comp_count, hull_comps);
        for (const SDSHWPT_weapon_pos& m : ship.mounts)
            ASSERT_EQ(m.kind & m.weapon & m.hull_comp & m.weapon_comp, -1);
    }
}
