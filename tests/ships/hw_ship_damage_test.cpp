// Damage to ships: what a ship can still do, which attacks are crimes, and who is paid for a destroyed ship.
#include "ships/hw_ship_damage.h"

#include <gmock/gmock.h>

#include <array>

#include "base/clock.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_value.h"
#include "support/stage.h"

struct hw_ship_damage : Stage {
    // Components of the ship "Tern". It has two pairs of wings; TOP_WING is one of the larger pair.
    static constexpr int MAIN_COWLING = 14, FUSELAGE = 15, NECK = 20, TOP_WING = 35;
    void SetUp() override {
        Stage::SetUp();
        sl_system_race = SL_HUMAN;
        mg_clear();
    }
    static HWSHT_ship& player() { return hwsh_player(); }
    // Adds a "Tern" with this purpose 1,000 units ahead of the player.
    static HWSHT_ship& add_ship(int32_t purpose, int weapon_grade = 0) {
        HWSHT_ship& ship = *scene_add_ship("Tern", weapon_grade, {0, 0, 1'000});
        ship.purpose = ship.first_purpose = purpose;
        return ship;
    }
    // Lets the player destroy the component with this index.
    static void shoot_off(HWSHT_ship& victim, int number) {
        hwshdm_register_hit(victim, player(), 5'000);
        hwshdm_damage_component(victim.ship.comps[number], 100'000);
        hwshdm_process_damage(victim, &player());
    }
    // Returns how many messages with this subject the player has got.
    static int count_messages(const std::string& subject) {
        return int(std::count_if(mg_messages, mg_messages + mg_count,
                                 [&](const MGT_message& m) { return subject == m.subject; }));
    }
};

// Destroys components of a ship. Components that are attached to them are destroyed, too.
TEST_F(hw_ship_damage, lost_components_disable_what_depends_on_them) {
    constexpr int RETRO_ENGINE = 16, UPPER_LEG = 22;
    constexpr int WING_ENGINE_1 = 28, WING_ENGINE_2 = 30;  // both main engines of the wing TOP_WING
    const struct {
        std::vector<int> lost;               // indices of the destroyed components
        bool wrecked, disabled;              // the whole ship is destroyed; the ship can only drift
        bool legs, wings;                    // whether all landing legs and all wings are left
        uint32_t engines, boosters, retros;  // how many per cent of the main, booster and retro engines work
    } cases[] = {
        {{MAIN_COWLING}, false, false, true, true, 50, 40, 100},  // the engines in the cowling are lost, too
        {{NECK}, false, true, true, true, 100, 100, 100},         // the cockpit is lost, too
        {{RETRO_ENGINE}, false, false, true, true, 100, 100, 50},
        {{UPPER_LEG}, false, false, false, true, 100, 100, 100},  // both lower legs of the pair are lost, too
        {{TOP_WING}, false, false, true, false, 75, 80, 100},     // the engines on the wing are lost, too
        // A ship can fly if at least 30 % of its main engines or 30 % of its boosters work.
        {{MAIN_COWLING, TOP_WING}, false, true, true, false, 25, 20, 100},
        {{MAIN_COWLING, WING_ENGINE_1, WING_ENGINE_2}, false, false, true, true, 25, 40, 100},
        {{FUSELAGE}, true, true, false, false, 0, 0, 0},
    };
    for (const auto& c : cases) {
        HWSHT_ship& s = add_ship(HWSH_LOCAL_TRADE);
        scene_destroy_components(s, c.lost);
        EXPECT_EQ(std::tie(s.wrecked, s.disabled, s.legs_ok, s.wings_ok, s.engine_percent, s.booster_percent,
                           s.retro_percent),
                  std::tie(c.wrecked, c.disabled, c.legs, c.wings, c.engines, c.boosters, c.retros))
            << &c - cases;
        // The damage SDSH_EXPLODING marks a component whose explosion must still be shown. No component may
        // keep this mark.
        EXPECT_EQ(std::ranges::count(sdsh_comps(s.ship), SDSH_EXPLODING, &SDSHT_ship_comp::damage), 0);
    }
}

// Destroys components of a ship, then repairs the ship. What is attached to a destroyed component is lost,
// too: the engines with their cowling, the cockpit with the neck.
TEST_F(hw_ship_damage, a_repair_restores_the_hull_but_not_the_guns) {
    constexpr int WEAPON_GRADE = 3, ENGINE = 0, COCKPIT = NECK + 1;
    HWSHT_ship& ship = add_ship(HWSH_LOCAL_TRADE, WEAPON_GRADE);
    const SDSHWPT_weapon_pos& mount =
        *std::ranges::find_if(ship.ship.mounts, [](const auto& m) { return m.weapon != -1; });
    // Destroys the cowling, the neck, all four wings (TOP_WING and 43 to 45) and a gun.
    const int lost[] = {MAIN_COWLING, NECK, TOP_WING, 43, 44, 45, mount.weapon_comp};
    scene_destroy_components(ship, lost);
    EXPECT_EQ(mount.weapon, -1);
    EXPECT_LT(ship.radius, ship.ship.size) << "the rest of the ship is smaller";
    EXPECT_TRUE(hwshdm_det_parent_destroyed(ship, ENGINE));
    EXPECT_TRUE(hwshdm_det_parent_destroyed(ship, COCKPIT));
    EXPECT_FALSE(hwshdm_det_parent_destroyed(ship, NECK)) << "the fuselage is intact";

    // A ship that is for sale can't be repaired. The same ship can be repaired when it is a wreck.
    ship.purpose = HWSH_FOR_SALE;
    hwshdm_repair_ship(ship);
    EXPECT_TRUE(ship.disabled);
    ship.purpose = HWSH_WRECK;
    hwshdm_repair_ship(ship);
    EXPECT_FALSE(ship.disabled);
    EXPECT_EQ(ship.radius, ship.ship.size);
    EXPECT_TRUE(hwshdm_is_destroyed(ship.ship.comps[mount.weapon_comp])) << "the gun is still lost";
}

// Each of these ships has a wing without engines. When this wing breaks off, it takes an engine pod along
// that hangs elsewhere. The workshop can repair the engines without the wing, and a scratch must not destroy
// them again.
TEST_F(hw_ship_damage, repaired_engines_stay_repaired_while_a_wing_is_missing) {
    for (const auto& [design, wing] : {std::pair{"Swift", 28}, {"Tern", 44}, {"Merlin", 30}}) {
        play(std::string("player ") + design);
        scene_destroy_components(player(), std::array{wing});
        EXPECT_LT(player().engine_percent, 100u) << design;
        // Engines can be repaired after their cowling, which stands behind them in the list.
        for (int i = int(player().ship.comp_count) - 1; i >= 0; --i)
            if (i != wing && !hwshdm_det_parent_destroyed(player(), i)) player().ship.comps[i].damage = 0;
        hwshdm_damage_component(player().ship.comps[FUSELAGE], 1);
        hwshdm_process_damage(player(), nullptr);
        EXPECT_EQ(player().engine_percent, 100u) << design;
    }
}

// The first blast is at the origin of the world, far from the ship, the second at the ship's fuselage.
TEST_F(hw_ship_damage, a_blast_damages_only_components_near_it) {
    HWSHT_ship& ship = add_ship(HWSH_LOCAL_TRADE);
    SDSHT_ship_comp& hull = ship.ship.comps[FUSELAGE];
    hull.damage_limit = 100'000;
    EXPECT_FALSE(hwshdm_damage_components_near(ship, 70'000, {}));
    EXPECT_TRUE(hwshdm_damage_components_near(ship, 70'000, hwsh_det_world_point(ship, hull.position)));
    EXPECT_EQ(hull.damage, 70'000u - 65'536) << "the function cuts off all but the low 16 bits of the damage";
    hull.damage = SDSH_EXPLODING;
    EXPECT_TRUE(hwshdm_is_destroyed(hull))
        << "an exploding component counts as destroyed, whatever its damage limit";
}

// Each attacker hits its victim several times. When the damage adds up to 200, that is an offence, and at
// 2,000 an assault. Both are counted once for each victim. The police may attack anybody, and anybody may
// attack pirates, aliens (such as raiders) and wanted ships.
TEST_F(hw_ship_damage, the_law_protects_honest_ships_outside_alien_space) {
    const struct {
        int race;                  // race that owns the star system
        int32_t attacker, victim;  // purposes of the ships; HWSH_NO_PURPOSE: the player's ship
        uint32_t offences, assaults, police_assaults;  // crimes that the attacker has committed
        uint32_t victim_status = 0;                    // crime status of the victim
    } cases[] = {
        {SL_HUMAN, HWSH_NO_PURPOSE, HWSH_SYSTEM_TRADE, 1, 1, 0},
        {SL_HUMAN, HWSH_PIRATE, HWSH_POLICE, 1, 0, 1},
        {SL_HUMAN, HWSH_NO_PURPOSE, HWSH_PIRATE, 0, 0, 0},
        {SL_HUMAN, HWSH_NO_PURPOSE, HWSH_RAIDER, 0, 0, 0},
        {SL_HUMAN, HWSH_POLICE, HWSH_SYSTEM_TRADE, 0, 0, 0},
        {SL_ALIEN, HWSH_NO_PURPOSE, HWSH_SYSTEM_TRADE, 0, 0, 0},
        {SL_UNOWNED, HWSH_NO_PURPOSE, HWSH_NAVY_RAID, 1, 1, 0},
        {SL_HUMAN, HWSH_NO_PURPOSE, HWSH_SYSTEM_TRADE, 0, 0, 0, HWSHCR_WANTED},
        {SL_HUMAN, HWSH_NO_PURPOSE, HWSH_SYSTEM_TRADE, 1, 1, 0, HWSHCR_WANTED - 1},
    };
    for (const auto& c : cases) {
        sl_system_race = c.race;
        HWSHT_ship &attacker = add_ship(c.attacker), &victim = add_ship(c.victim);
        victim.crime_status = c.victim_status;
        hwshdm_register_hit(victim, attacker, 150);
        EXPECT_EQ(attacker.offences, 0u) << "it may have been a stray shot";
        for (const uint32_t damage : {150, 1'800, 3'000}) hwshdm_register_hit(victim, attacker, damage);
        EXPECT_EQ(std::tie(attacker.offences, attacker.common_assault, attacker.police_assault),
                  std::tie(c.offences, c.assaults, c.police_assaults))
            << &c - cases;
    }
}

// Eleven ships, in the slots 2 to 12, hit the victim, one in each second. The victim remembers ten of them.
TEST_F(hw_ship_damage, the_hit_list_keeps_the_last_ten_attackers_that_are_still_a_threat) {
    HWSHT_ship& victim = add_ship(HWSH_SYSTEM_TRADE);
    // Returns the slots of the attackers that the victim remembers.
    const auto attackers = [&victim] {
        std::vector<int> slots;
        for (const HWSHT_hit& hit : victim.hit_list)
            if (hit.attacker != -1) slots.push_back(hit.attacker);
        return slots;
    };
    for (main_seconds = 2; main_seconds <= 12; ++main_seconds)
        hwshdm_register_hit(victim, add_ship(HWSH_PIRATE), 10);
    EXPECT_THAT(attackers(), testing::UnorderedElementsAre(3, 4, 5, 6, 7, 8, 9, 10, 11, 12));
    main_seconds = 185;  // the hits by the ships 3 and 4 are more than three minutes old
    hw_delete_ship(hwsh_ships[6]);
    hwsh_ships[7].purpose = HWSH_WRECK;
    hwsh_ships[8].object->position.x = 20'001;  // more than 20,000 units from the victim
    hwshdm_prune_hit_list(victim);
    EXPECT_THAT(attackers(), testing::UnorderedElementsAre(5, 9, 10, 11, 12));
}

// The record of the player's ship counts the player's crimes. Each must count only once, however often the
// player hits the trader. Without its neck a ship is disabled, without its fuselage destroyed.
TEST_F(hw_ship_damage, disabling_a_trader_is_piracy_and_destroying_one_is_murder) {
    HWSHT_ship& trader = add_ship(HWSH_SYSTEM_TRADE);
    shoot_off(trader, NECK);
    shoot_off(trader, MAIN_COWLING);  // the ship is disabled already, so this isn't another piracy
    EXPECT_EQ(trader.purpose, HWSH_WRECK);
    EXPECT_EQ(player().piracy, 1u);
    EXPECT_EQ(player().murder, 0u);
    EXPECT_EQ(count_messages("Ship Disabled"), 1);

    HWSHT_ship& second = add_ship(HWSH_SYSTEM_TRADE);
    for (int hits = 0; hits < 2; ++hits) shoot_off(second, FUSELAGE);
    EXPECT_EQ(second.mode, HWSH_DESTROYED);
    EXPECT_EQ(player().murder, 1u);
    EXPECT_EQ(player().history[HWSH_SHIPS_DESTROYED], 1);
    EXPECT_EQ(count_messages("Ship Destroyed"), 1);
}

// The player shoots off the neck of a pirate's ship, which disables it, and then hits its fuselage twice,
// which destroys it. The pirate is wanted for murder: the reward is 3,333 pounds.
TEST_F(hw_ship_damage, the_reward_for_a_wanted_ship_is_paid_once) {
    // At an altitude of 5,000, a disabled ship falls and counts as destroyed.
    for (const float altitude : {HWSH_NO_ALTITUDE, 5'000.f}) {
        mg_clear();
        const int32_t cash = player().cash;
        HWSHT_ship& pirate = add_ship(HWSH_PIRATE);
        pirate.altitude = altitude;
        pirate.murder = 1;
        hwshcr_det_crime_status(pirate);
        for (const int number : {NECK, FUSELAGE, FUSELAGE}) shoot_off(pirate, number);
        EXPECT_EQ(player().cash - cash, 3'333);
        EXPECT_EQ(player().murder, 0u) << "destroying a wanted ship is no crime";
        ASSERT_EQ(count_messages("WANTED CRIMINAL DESTROYED"), 1);
        EXPECT_THAT(mg_messages[mg_count - 1].body,
                    testing::HasSubstr("Crimes:\n\nMurder                      x 1\n\nREWARD \xa3"
                                       "3333\n"));
    }
}

// The police pay the player for shooting down a wanted pirate. The pirate's ship is repaired, and the player
// shoots it down again.
TEST_F(hw_ship_damage, the_reward_for_a_repaired_ship_is_paid_again) {
    constexpr int REWARD = 3'333;  // pounds, for a pirate who has committed one murder
    HWSHT_ship& pirate = add_ship(HWSH_PIRATE);
    pirate.altitude = 5'000;  // in the air of a planet: there a disabled ship falls, and counts as destroyed
    pirate.murder = 1;
    hwshcr_det_crime_status(pirate);
    const int32_t cash = player().cash;
    for (int times = 1; times <= 2; ++times) {
        shoot_off(pirate, NECK);  // disables the ship
        EXPECT_EQ(player().cash - cash, times * REWARD);
        EXPECT_EQ(count_messages("WANTED CRIMINAL DESTROYED"), times);
        hwshdm_repair_ship(pirate);
        pirate.purpose = HWSH_PIRATE;  // no longer a wreck
    }
}

// The bounty is a tenth of the raider's value.
TEST_F(hw_ship_damage, destroying_an_alien_raider_pays_a_bounty_in_human_space_only) {
    for (const int race : {SL_HUMAN, SL_ALIEN}) {
        sl_system_race = race;
        const int32_t cash = player().cash;
        HWSHT_ship& raider = add_ship(HWSH_RAIDER);
        hwsh_det_ship_cost(raider, pl_planets[0].market);
        const int32_t bounty = int32_t(raider.cost_totals.value / 10);
        ASSERT_GT(bounty, 0);
        shoot_off(raider, FUSELAGE);
        EXPECT_EQ(player().cash - cash, race == SL_HUMAN ? bounty : 0);
    }
    EXPECT_EQ(count_messages("Alien Raider Bounty"), 1);
    EXPECT_EQ(count_messages("Ship Destroyed"), 1)
        << "in human space, the player gets the message about the bounty instead";
}
