// Guns: how fast they fire, overheating, turrets, the pools of shots, and the forces in the player's
// joystick.
#include "weapons/guns/guns.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "base/options.h"
#include "device/input/di_local.h"
#include "device/input/input_fx.h"
#include "device/input/key_codes.h"
#include "device/sound/sound_fx.h"
#include "player/screen_mode.h"
#include "player/weapon_settings.h"
#include "scenes/patience.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_move.h"
#include "support/forces.h"
#include "support/stage.h"
#include "weapons/explosion.h"
#include "weapons/guns/guns_local.h"
#include "weapons/guns/shots.h"
#include "weapons/guns/turrets.h"

// Replace functions of SDL: these tests have a joystick that can produce every force.
Uint32 SDL_HapticQuery(SDL_Haptic*) {
    return ~0u;
}
int SDL_HapticNewEffect(SDL_Haptic*, SDL_HapticEffect* effect) {
    newest_force = *effect;
    return 0;
}
int SDL_HapticRunEffect(SDL_Haptic*, int, Uint32) {
    return 0;
}

struct guns : Stage {
    HWSHT_ship& player() { return hwsh_player(); }
    // Returns how many shots of all guns fly.
    static int count_shots() {
        return hwgnrg_rail_gun_fire.count() + hwgnbm_beam_gun_fire.count() + hwgnls_laser_gun_fire.count();
    }
    // Returns whether a sound of this type plays near the player.
    static bool is_heard(SXT_type sound) { return sx_det_sfx_distance(sound) < 1'000; }
    // Returns the mount of the ship's first fixed gun.
    static SDSHWPT_weapon_pos& first_gun(HWSHT_ship& ship) {
        return *std::ranges::find_if(ship.ship.mounts,
                                     [](auto& m) { return hwgn_is_fixed(m) && m.weapon != -1; });
    }
};

TEST_F(guns, each_kind_of_gun_fires_at_its_own_rate_and_is_heard) {
    const struct {
        std::string gun;
        int volleys;
        SXT_type sound;
    } cases[] = {{"RAILGUN C-1", 120 / 3, SX_RAIL_GUN},
                 {"PLASMA CANNON C-1", 120 / 12, SX_PLASMA},
                 {"LASER C-1", 120 / 40, SX_LASER},
                 {"DEBRIS COLLECTOR C-1", 0, SX_PLASMA}};
    for (const auto& c : cases) {
        // Presses the fire buttons of the mouse and the joystick.
        play("clear\nplayer Tern\nframes 1\nbutton 0 1\ntrigger 0 1\narm player with " + c.gun);
        int volleys = 0, sounds = 0;
        for (int frame = 0; frame < 120; ++frame) {
            // Removes the shots and sounds of the previous frame.
            hwgn_delete_ship_gun_fire(player());
            sx_stop_all_sound_fx();
            play("frames 1");
            volleys += count_shots() > 0;
            sounds += is_heard(c.sound);
        }
        EXPECT_EQ(volleys, c.volleys) << c.gun;
        EXPECT_EQ(sounds, c.volleys) << c.gun;
        play("button 0 0\ntrigger 0 0\nframes 1");
    }
}

// Clicks 12 times. Each click presses the mouse button for some frames, and releases it for others.
TEST_F(guns, each_click_fires_unless_the_gun_still_pauses) {
    const struct {
        std::string gun;
        int pressed, released;  // frames
        int volleys;
    } cases[] = {{"RAILGUN C-1", 1, 2, 12},        {"RAILGUN C-1", 1, 4, 12},
                 {"RAILGUN C-1", 1, 1, 6},         {"PLASMA CANNON C-1", 3, 9, 12},
                 {"PLASMA CANNON C-1", 3, 14, 12}, {"PLASMA CANNON C-1", 3, 3, 6}};
    for (const auto& c : cases) {
        play("clear\nplayer Tern\nframes 1\narm player with " + c.gun);
        int volleys = 0;
        for (int click = 0; click < 12; ++click)
            for (int frame = 0; frame < c.pressed + c.released; ++frame) {
                hwgn_delete_ship_gun_fire(player());  // the shots of the previous frame
                play(frame < c.pressed ? "button 0 1\nframes 1" : "button 0 0\nframes 1");
                volleys += count_shots() > 0;
            }
        EXPECT_EQ(volleys, c.volleys) << c.gun << ": " << c.pressed << " and " << c.released << " frames";
    }
}

TEST_F(guns, guns_of_an_unknown_type_fire_nothing_and_are_silent) {
    // Rows behind the end of the two tables of weapons
    constexpr int16_t UNKNOWN_GUN = HWGN_GUN_COUNT, UNKNOWN_HEAVY_WEAPON = HWGNBM_BEAM_COUNT;
    play("clear\nplayer Tern");
    sx_stop_all_sound_fx();
    for (SDSHWPT_weapon_pos& mount : player().ship.mounts)
        if (mount.weapon != -1)
            mount.weapon = mount.kind < SDSH_HEAVY_MOUNT ? UNKNOWN_GUN : UNKNOWN_HEAVY_WEAPON;
    play("button 0 1\ntrigger 0 1");  // presses the fire buttons of the mouse and the joystick
    for (int frame = 0; frame < 120; ++frame) {
        play("frames 1");
        EXPECT_EQ(count_shots(), 0);
        EXPECT_FALSE(is_heard(SX_RAIL_GUN));
    }
    play("button 0 0\ntrigger 0 0\nframes 1");
}

TEST_F(guns, clicks_in_the_menu_and_disabled_guns_fire_nothing) {
    // Presses the mouse button in the corner of the picture while the menu is open, and releases it three
    // frames after the menu has closed.
    op_options_active = 1;
    play("mouse 1 1\nbutton 0 1\nframes 1");
    op_options_active = 0;
    play("frames 3\nbutton 0 0\nframes 1");
    EXPECT_EQ(count_shots(), 0);

    // The player can switch off each kind of gun. This counts for the player's ship, not for ship 1.
    scwn_disable_railguns = scwn_disable_lasers = scwn_disable_plasma_cannons = 1;
    play("ship Tern at 0 900 0\npress left button\nframes 1");
    EXPECT_EQ(count_shots(), 0);
    hwgn_fire_ship_guns(hwsh_ships[1]);
    EXPECT_GT(count_shots(), 0);
}

TEST_F(guns, fixed_guns_aim_at_the_distance_that_the_player_has_set) {
    SDSHWPT_weapon_pos gun = first_gun(player());
    gun.position = {20, 5, 0};
    for (const int range : {1'000, 4'000}) {
        player().aim_distance = range;
        const MTT_vector shot = mt_add_vector(gun.position, hwgn_det_muzzle_dir(player(), gun), float(range));
        EXPECT_NEAR(mt_det_distance(shot, {0, 0, float(range)}), 0, 1) << "straight ahead of the ship";
    }
}

// After 21 shots in a row the gun is too hot. It can fire again after 43 ticks.
TEST_F(guns, an_overheated_gun_has_to_cool_down) {
    play("ship Tern at 0 900 0\narm ship 1 with RAILGUN C-1\nticks 1");
    HWSHT_ship& ship = hwsh_ships[1];
    const auto fire = [&] { return hwgn_fire_slot(ship, first_gun(ship), nullptr, -1, {}) == 0; };
    for (int shot = 1; shot <= 22; ++shot) EXPECT_EQ(fire(), shot < 22);
    int ticks = 0;
    for (; !fire() && ticks < 100; ++ticks) hwshmv_move_ship_mode(ship);
    EXPECT_EQ(ticks, 43);
}

TEST_F(guns, a_ship_at_rest_has_the_known_gun_ranges) {
    enum { RAIL_GUN = 2, LASER = 11, ALIEN_RAIL_GUN = 20, ALIEN_LASER = 29 };  // rows in the table of guns
    player().speed = 0;
    for (const auto& [row, range] : {std::pair<int, int>{RAIL_GUN, 1'400},
                                     {ALIEN_RAIL_GUN, 1'820},
                                     {LASER, 4'000},
                                     {ALIEN_LASER, 5'000}})
        EXPECT_EQ(hwgn_det_gun_range(hwgn_gun_defs[row], player()), range);
}

// Creates and deletes shots of one pool at random, and checks that each shot keeps its own vertices. All
// shots of a pool are in one model, without gaps between their vertices, so deleting a shot moves others.
//   most: number of shots that the pool can hold
//   create: creates a shot, and returns 0, or 1 if the pool is full
static void create_and_delete_at_random(auto& pool, int most, auto create) {
    scene_repeat_until([&] { return create() != 0; });
    EXPECT_EQ(pool.count(), most);
    // Marks each new shot with a number of its own, which is written into the shot's first vertex (as its x)
    // and into this list. At the end, the two numbers must still be equal. In this list, 0 means that the
    // shot isn't marked yet.
    std::vector<float> marks(size_t(pool.size));
    for (int step = 0; step < 10'000; ++step) {
        for (auto& shot : pool)
            if (float& mark = marks[size_t(&shot - pool.shots)]; shot.weapon && mark == 0)
                // Mark the shot's first vertex by a number that no other shot has, to find it again.
                mark = pool.block.vertices[shot.vertex_start].x =
                    float(step + 1) + float(shot.vertex_start) / 16'384;
        const size_t i = size_t(mt_rand() % pool.size);
        if (pool.shots[i].weapon)
            hwgn_delete_shot(pool.shots[i]), marks[i] = 0;
        else
            create();
    }

    std::set<int> starts;  // first vertices of all shots
    for (auto& shot : pool) {
        if (!shot.weapon) continue;  // the record is free
        starts.insert(shot.vertex_start);
        if (const float mark = marks[size_t(&shot - pool.shots)]; mark != 0) {
            EXPECT_EQ(pool.nose(shot).x, mark);
        }
        // The shot's indices may only point to its own vertices. The division rounds each index down to the
        // first vertex of a shot.
        for (int i = 0; i < pool.indices; ++i)
            ASSERT_EQ(pool.block.indices[shot.index_start + i] / pool.vertices * pool.vertices,
                      shot.vertex_start);
    }
    EXPECT_EQ(int(starts.size()), pool.count()) << "two shots share their vertices";
    EXPECT_EQ(*starts.rbegin(), pool.block.vertex_count - pool.vertices) << "there are gaps";
    EXPECT_EQ(pool.block.index_count, pool.count() * pool.indices);
}

// Three kinds of shots have a pool each: those of rail guns, plasma cannons and lasers. All shots of a pool
// are drawn as one model. create_and_delete_at_random creates and deletes shots, and checks that each shot
// keeps its own vertices in this model, and that there are no gaps between them. The last record of a pool is
// never used, so a pool of 1,200 shots holds 1,199. Direction, target and angles of the shots don't matter
// here ({}, -1 and {}).
TEST_F(guns, vertices_of_shots_stay_packed_and_keep_their_owner) {
    constexpr int RAIL_GUN = 2, LASER = 11;  // rows in the table of guns
    constexpr int PLASMA_CANNONS = 12;       // the first 12 beam weapons are plasma cannons
    HWSHT_ship& ship = player();
    const SDSHWPT_weapon_pos& mount = first_gun(ship);
    create_and_delete_at_random(hwgnrg_rail_gun_fire, HWGN_MAX_RAIL_SHOTS - 1, [&] {
        return hwgnrg_create_rail_gun_fire(ship, mount, hwgn_gun_defs[RAIL_GUN], {}, -1, {});
    });
    create_and_delete_at_random(hwgnbm_beam_gun_fire, HWGN_MAX_PLASMA_SHOTS - 1, [&] {
        const HWGNBMT_beam_def& cannon = hwgnbm_beam_defs[mt_rand() % PLASMA_CANNONS];
        return hwgnbm_create_beam_gun_fire(ship, mount, cannon, {}, -1, {});
    });
    create_and_delete_at_random(hwgnls_laser_gun_fire, HWGN_MAX_LASERS - 1, [&] {
        return hwgnls_create_laser_gun_fire(ship, mount, hwgn_gun_defs[LASER]);
    });
}

// The pictures of shots are cells of a larger texture. If a shot reached the edge of its cell, the next cell
// would show as a thin line. So the two texels at each edge must stay unused.
TEST_F(guns, lasers_stay_within_their_cell_of_the_texture) {
    HWSHT_ship& ship = player();
    constexpr float TEXEL = 1 / 512.0f, EDGE = 2 * TEXEL;
    constexpr int BEAM_VERTICES = 8;  // the first vertices of a laser show its beam, the others its pulses
    for (const int row : {11, 14}) {  // two lasers, which use different cells of the texture
        const HWGNT_gun_def& gun = hwgn_gun_defs[row];
        ASSERT_EQ(hwgnls_create_laser_gun_fire(ship, first_gun(ship), gun), 0);
        const auto& block = hwgnls_laser_gun_fire.block;
        const int first = block.vertex_count - hwgnls_laser_gun_fire.vertices;  // first vertex of this laser
        for (int i = first; i < block.vertex_count; ++i) {
            const bool beam = i < first + BEAM_VERTICES;
            const HWT_texture_offset& cell = beam ? gun.bolt : gun.pulse;
            // The cell of a beam has 60 x 96 texels, that of a pulse 80 x 80.
            const float width = (beam ? 60 : 80) * TEXEL, height = (beam ? 96 : 80) * TEXEL;
            EXPECT_GT(block.vertices[i].u, cell.u + EDGE);
            EXPECT_LT(block.vertices[i].u, cell.u + width - EDGE);
            EXPECT_GT(block.vertices[i].v, cell.v + EDGE);
            EXPECT_LT(block.vertices[i].v, cell.v + height - EDGE);
        }
    }
}

// An alien plasma shot has two pictures: a bolt, and spikes around it, which the weapon tables call a star.
TEST_F(guns, bolts_and_stars_stay_within_their_cell_of_the_texture) {
    constexpr int RAIL_GUN = 6, ALIEN_PLASMA_CANNON = 8;  // rows of the weapon tables
    constexpr float TEXEL = 1 / 512.0f;
    constexpr float BOLT_SIZE = 80;    // width and height of the texture's cell for a bolt, in texels
    constexpr float STAR_HEIGHT = 93;  // height of the texture's cell for a star, in texels
    HWSHT_ship& ship = player();
    const auto expect_within_height = [](const D3DT_vertex& vertex, const HWT_texture_offset& cell,
                                         float height) {
        EXPECT_GT(vertex.v, cell.v + TEXEL);
        EXPECT_LT(vertex.v, cell.v + (height - 1) * TEXEL);
    };
    const auto expect_bolt_within = [&](const D3DT_vertex& vertex, const HWT_texture_offset& cell) {
        expect_within_height(vertex, cell, BOLT_SIZE);
        EXPECT_GT(vertex.u, cell.u + TEXEL);
        EXPECT_LT(vertex.u, cell.u + (BOLT_SIZE - 1) * TEXEL);
    };

    constexpr MTT_vector DIRECTION = {};
    constexpr int NO_TARGET = -1;
    constexpr HWT_angles ANGLES = {};
    const HWGNT_gun_def& gun = hwgn_gun_defs[RAIL_GUN];
    ASSERT_EQ(hwgnrg_create_rail_gun_fire(ship, first_gun(ship), gun, DIRECTION, NO_TARGET, ANGLES), 0);
    for (int i = 0; i < hwgnrg_rail_gun_fire.vertices; ++i)
        expect_bolt_within(hwgnrg_rail_gun_fire.block.vertices[i], gun.bolt);

    const HWGNBMT_beam_def& alien = hwgnbm_beam_defs[ALIEN_PLASMA_CANNON];
    ASSERT_EQ(hwgnbm_create_beam_gun_fire(ship, first_gun(ship), alien, DIRECTION, NO_TARGET, ANGLES), 0);
    for (int i = 0; i < hwgnbm_beam_gun_fire.vertices; ++i) {
        const D3DT_vertex& vertex = hwgnbm_beam_gun_fire.block.vertices[i];
        if (i < HWGN_BOLT_VERTICES)
            expect_bolt_within(vertex, alien.bolt);
        else  // only the height: a star may fill the width of its part of the texture
            expect_within_height(vertex, alien.star, STAR_HEIGHT);
    }
}

TEST_F(guns, only_alien_shots_home_on_a_target_beside_the_line_of_fire) {
    const struct {
        const char* gun;
        bool hits;
    } cases[] = {{"RAILGUN C-1", false},
                 {"ALIEN RAILGUN C-1", true},
                 {"PLASMA CANNON C-1", false},
                 {"ALIEN PLASMA CANNON C-1", true}};
    for (const auto& [gun, hits] : cases) {
        play("clear\nplayer Tern\nship Tern at 200 0 1500\ntarget ship 1\narm player with " +
             std::string(gun));
        hwgn_fire_ship_guns(player());
        play("ticks 130");  // until all shots have hit or vanished
        EXPECT_EQ(sum_hits(hwsh_ships[1]) > 0, hits) << gun;
        EXPECT_EQ(count_shots(), 0);
    }
}

// The player's ship has turrets, and another ship is near. Do the turrets shoot at the other ship? They must
// spare the wrecks of police ships and traders, but not the wreck of a pirate.
TEST_F(guns, turrets_shoot_only_at_ships_that_the_settings_allow) {
    constexpr const char *RAIL_GUN = "RAILGUN C-1", *LASER = "LASER C-1";
    // Modes of the turrets. They shoot at nobody, at ships that have hit the player, at the player's target,
    // or each turret at the target that the player has chosen for it.
    constexpr int OFF = SCWN_TURRETS_DISABLED, DEFENSIVE = SCWN_TURRETS_DEFENSIVE,
                  SELECTED = SCWN_TURRETS_SELECTED, INDEPENDENT = SCWN_TURRETS_INDEPENDENT;
    const struct {
        int mode, purpose;             // mode of the turrets; purpose of the other ship
        int spare_police, spare_navy;  // settings, 1: turrets never shoot at ships of the police or navy
        int harm_done;                 // damage that the other ship has done to the player
        const char* gun;               // gun of the turrets
        bool hits;                     // whether the turrets hit the other ship
        int first_purpose = HWSH_NO_PURPOSE;  // what the other ship was before it became a wreck
        int leader = -1;                      // slot of the ship that leads the other ship
    } cases[] = {
        {SELECTED, HWSH_NO_PURPOSE, 1, 1, 0, RAIL_GUN, true},
        {SELECTED, HWSH_NO_PURPOSE, 1, 1, 0, LASER, true},
        {SELECTED, HWSH_POLICE, 1, 0, 0, RAIL_GUN, false},
        {SELECTED, HWSH_POLICE, 0, 1, 0, RAIL_GUN, true},
        {SELECTED, HWSH_NAVY, 0, 1, 0, RAIL_GUN, false},
        {SELECTED, HWSH_NAVY, 1, 0, 0, RAIL_GUN, true},
        {OFF, HWSH_PIRATE, 1, 1, 900, RAIL_GUN, false},
        {DEFENSIVE, HWSH_PIRATE, 1, 1, 200, RAIL_GUN, false},
        {DEFENSIVE, HWSH_PIRATE, 1, 1, 201, RAIL_GUN, true},
        {DEFENSIVE, HWSH_WRECK, 1, 1, 900, RAIL_GUN, false},
        // INDEPENDENT: each turret fires only at the target that the player has given it. Here it has none.
        {INDEPENDENT, HWSH_PIRATE, 1, 1, 900, RAIL_GUN, false},
        {DEFENSIVE, HWSH_SYSTEM_TRADE, 1, 1, 900, RAIL_GUN, false},
        {DEFENSIVE, HWSH_MINING, 1, 1, 900, RAIL_GUN, false},
        {SELECTED, HWSH_SYSTEM_TRADE, 1, 1, 0, RAIL_GUN, true},
        {SELECTED, HWSH_WRECK, 0, 0, 0, RAIL_GUN, false, HWSH_POLICE},
        {SELECTED, HWSH_WRECK, 0, 0, 0, RAIL_GUN, false, HWSH_LOCAL_TRADE},
        {SELECTED, HWSH_WRECK, 1, 1, 0, RAIL_GUN, true, HWSH_PIRATE},
        // a ship of the player's own squadron
        {SELECTED, HWSH_POLICE_SQUADRON, 0, 0, 0, RAIL_GUN, false, HWSH_POLICE_SQUADRON, 0},
    };
    for (const auto& c : cases) {
        // The player's ship is a large one, turned by 40 degrees. Ship 1 is the player's target.
        play("clear\nplayer Bastion turned 40\nship Tern at 700 0 500\ntarget ship 1\nticks 1");
        play("arm player with " + std::string(c.gun));
        scwn_turret_mode = c.mode;
        HWSHT_ship& other = hwsh_ships[1];
        other.purpose = c.purpose;
        other.first_purpose = c.first_purpose;
        other.leader = c.leader;
        scwn_never_target_police = c.spare_police;
        scwn_never_target_navy = c.spare_navy;
        player().hit_list[0] = {1, uint32_t(c.harm_done), 0, {}};  // ship 1 has done this damage
        // A rail gun fires in every third tick.
        for (int tick = 0; tick < 3; ++tick) hwgn_ctrl_turrets(player());
        for (int tick = 0; tick < 100; ++tick) hwgn_move_gun_fire();
        EXPECT_EQ(sum_hits(other) > 0, c.hits) << &c - cases;
    }
}

// In fights far from the player, no shots fly. Instead, the game decides at random which shots hit: only a
// few do. Such a hit takes as much of the shield as 0 to 4 normal hits, on average 2.
TEST_F(guns, distant_fights_are_decided_by_rare_random_hits) {
    // Each hit of these lasers takes 100 points of shield. The target has a strong shield.
    play("ship Tern at 0 900 0\narm player with LASER C-5\nshield ship 1 with 1000000");
    HWSHT_ship& target = hwsh_ships[1];
    int hits = 0;
    mt_seed_random(20);
    for (int i = 0; i < 100'000; ++i)
        hits += hwgn_det_chance_ship_hit(player(), &target, first_gun(player())) == 0;  // 0: a hit
    // The random generator has 32,768 different numbers, and 394 of them mean a hit.
    EXPECT_NEAR(hits, 100'000 * 394 / 32'768, 100);
    EXPECT_NEAR(1'000'000 - target.shield, hits * 2 * 100, 20'000);
    EXPECT_EQ(target.damage_total, 0u);
    // Rail guns don't affect the shield. The first hit does 7 damage.
    play("arm player with RAILGUN C-1");
    scene_repeat_until([&] { return !hwgn_det_chance_ship_hit(player(), &target, first_gun(player())); });
    EXPECT_EQ(target.damage_total, 7u);
    EXPECT_EQ(sum_hits(target), 0u) << "the hit isn't in the target's list of hits";
}

// The player's ship fires all its guns and is hit by lasers at the same time.
TEST_F(guns, the_joystick_recoils_once_per_frame_and_jolts_for_each_hit) {
    constexpr int LASER = 11;  // row of "LASER C-1" in the table of guns
    // The two ships face each other, 300 units apart.
    play(
        "player Tern\n"
        "ship Tern at 0 0 300 turned 180\n"
        "arm player with RAILGUN C-1 and PLASMA CANNON C-1\n"
        "arm ship 1 with LASER C-1\n"
        "ticks 2");
    const OPT_input_options before = op_input_options;
    op_input_options.force_feedback = op_input_options.gun_force = op_input_options.hit_force = 1;
    op_input_options.explosion_force = op_input_options.collision_force = 0;  // other forces are switched off
    ff_device = reinterpret_cast<SDL_Haptic*>(this);  // any pointer but null: there is a joystick
    // Returns how many forces of this kind the joystick has received.
    const auto count = [](int effect) {
        return std::ranges::count_if(ix_input_fx,
                                     [=](const IXT_input_fx& f) { return f.in_use && f.effect == effect; });
    };
    hwgn_start_frame();
    hwgn_fire_ship_guns(player());
    EXPECT_GT(hwgnrg_rail_gun_fire.count(), 1) << "several rail guns fire, but the joystick recoils once";
    hwgn_fire_ship_guns(hwsh_ships[1]);
    hwgn_move_gun_fire();
    ff_device = nullptr;
    op_input_options = before;
    EXPECT_EQ(count(IX_RAIL_GUN), 1);
    EXPECT_EQ(count(IX_PLASMA), 1);
    EXPECT_GT(count(IX_HIT), 0);
    const uint32_t damage_of_all_hits = sum_hits(player());
    EXPECT_EQ(count(IX_HIT) * hwgn_gun_defs[LASER].hull_damage, damage_of_all_hits) << "one for each hit";
}

// Presses the fire button, the key "1", which launches a missile, and the key "A", which starts the
// autopilot. Does this first in the running and then in the paused game.
TEST_F(guns, a_paused_game_ignores_fire_missile_and_autopilot_keys) {
    for (const bool paused : {false, true}) {
        // Loads one missile. Its target, and that of the autopilot, is a ship far ahead.
        play("clear\nplayer Tern\nship Tern at 0 0 90000");
        play("load player with 1 BRIMSTONE\ntarget ship 1\nframes 1");
        ct_paused = paused;
        play("button 0 1\nframes 1");
        EXPECT_EQ(count_shots() == 0, paused);
        for (const int key : {DI_KEY_1, DI_KEY_A}) {
            const std::string number = std::to_string(key);
            play("key " + number + " 1\nframes 1\nkey " + number + " 0\nframes 5");
        }
        play("button 0 0\nframes 1");
        EXPECT_EQ(player().missile_racks[0].loaded, paused ? 1u : 0u);
        EXPECT_EQ(player().mode, paused ? HWSH_BY_HAND : HWSH_FLYING_TO);
        ct_paused = 0;
    }
}

// The player can switch off each of the four kinds of forces in the joystick. Switches on one kind at a time
// and creates a force of each kind: only one may be felt.
TEST_F(guns, each_kind_of_force_has_its_own_check_box) {
    const OPT_input_options before = op_input_options;
    const struct {
        int32_t effect, OPT_input_options::*box;  // the force, and the setting that its check box changes
    } kinds[] = {{IX_RAIL_GUN, &OPT_input_options::gun_force},
                 {IX_EXPLOSION, &OPT_input_options::explosion_force},
                 {IX_COLLISION, &OPT_input_options::collision_force},
                 {IX_HIT, &OPT_input_options::hit_force}};
    for (const auto& checked : kinds) {
        ix_stop_all_input_fx();
        for (const auto& kind : kinds) op_input_options.*kind.box = kind.box == checked.box;
        op_input_options.force_feedback = 1;
        ff_device = reinterpret_cast<SDL_Haptic*>(this);
        constexpr float STRENGTH = 1, SECONDS = 1;
        for (const auto& kind : kinds) ix_create_const_force_ifx(kind.effect, {0, 0, 1}, STRENGTH, SECONDS);
        ff_device = nullptr;
        for (const IXT_input_fx& felt : ix_input_fx)
            EXPECT_EQ(felt.in_use, &felt == ix_input_fx) << "only the first record is used";
        EXPECT_EQ(ix_input_fx[0].effect, checked.effect);
    }
    op_input_options = before;
}

TEST_F(guns, the_joystick_jolts_for_near_explosions_if_the_setting_is_on) {
    play("player Tern");
    const OPT_input_options before = op_input_options;
    const struct {
        float radii;  // distance of the explosion, in radii of the ship
        int setting;  // 1: the player wants to feel explosions
        int jolts;    // how many forces the joystick receives
    } cases[] = {{1, 1, 1}, {1, 0, 0}, {20, 1, 0}};
    for (const auto& c : cases) {
        ix_stop_all_input_fx();
        op_input_options.force_feedback = 1;
        op_input_options.explosion_force = c.setting;
        ff_device = reinterpret_cast<SDL_Haptic*>(this);
        const MTT_vector place =
            mt_add_vector(player().object->position, {1, 0, 0}, c.radii * player().radius);
        constexpr float SIZE = 2, SPEED = 0;
        constexpr uint16_t NO_TEXTURE = 0;
        hwex_create_explosion(place, {0, 0, 1}, SIZE, SPEED, NO_TEXTURE, HWEX_NO_FRAGMENTS, HWEX_WITH_SOUND);
        ff_device = nullptr;
        const auto is_jolt = [](const IXT_input_fx& f) { return f.in_use && f.effect == IX_EXPLOSION; };
        EXPECT_EQ(std::ranges::count_if(ix_input_fx, is_jolt), c.jolts) << c.radii << " " << c.setting;
    }
    op_input_options = before;
}
