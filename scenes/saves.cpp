#include "scenes/saves.h"

#include <algorithm>
#include <cinttypes>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <random>
#include <vector>

#include "base/clock.h"
#include "base/options.h"
#include "base/system.h"
#include "frame/init_game.h"
#include "frame/main_loop.h"
#include "galaxy/jump.h"
#include "options/saves/load.h"
#include "options/saves/save_image.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "scenes/contracts.h"
#include "scenes/game.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_incident.h"
#include "ships/roles/hw_ship_combat.h"
#include "weapons/debris.h"
#include "weapons/missiles.h"
#include "world/world.h"

bool scene_begin_career(int star, bool docked) {
    in_restart_game();
    sl_jump_to_solar_system(star, SL_VISIT, main_seconds);
    std::vector<int> ids;  // noted first, because accepting an offer reorders the list of offers
    for (const MIT_mission& offer : mi_offers())
        if (offer.dest_star != star && ids.size() < 3) ids.push_back(offer.id);
    for (const int id : ids) miwn_add_mission(id);
    return !docked || hwshdk_dock_player(0) == SC_SUCCESS;
}

void scene_begin_battle() {
    op_user_options.repair_always = 1;
    scene_arrive_for_offers(gl_sol_index, MAIN_FIRST_DATE);
    scene_start_contract(scene_await_offer(MI_PURGE).id);  // for this contract, the player gets a squadron
    HWSHT_ship& player = hwsh_player();
    player.speed = 0;
    mg_add_message("Orders", "Police", "Good hunting.");
    constexpr int PIRATES = 4, WEAPON_GRADE = 3;
    for (int i = 0; i < PIRATES; ++i) {
        const MTT_vector place = player.object->position + MTT_vector{300.0f * float(i), 200, 4'000};
        HWSHT_ship& pirate = hwsh_ships[hwsh_generate_ship(&place, HWSH_HUMAN_FREIGHTER, HWSH_ANY_DESIGN,
                                                           WEAPON_GRADE, nullptr)];
        hwshin_set_armed_purpose(pirate, HWSH_PIRATE);
        hwshcb_start_attack(pirate, player);
        hwms_create_missile(pirate, 0);  // from its first rack
        pirate.commodities[EC_FOOD] = 20;
        hwex_create_cargo_debris(pirate);  // spills the food, as if the ship had been destroyed
    }
    scene_run_frames(12);  // some missiles are still flying then
}

std::string scene_list_state() {
    const HWSHT_ship& player = hwsh_player();
    const auto ships = std::count_if(hwsh_ships, hwsh_ships + HWSH_MAX_SHIPS,
                                     [](const HWSHT_ship& ship) { return ship.object; });
    char text[200];
    snprintf(text, sizeof text, "%d\t%u\t%d\t%s\t%d\t%d\t%td\t%d\t%d\t%d\t%016" PRIx64, sl_cur_hip_id,
             sc_screen_mode, player.mode, player.ship.name, player.cash, player.cargo_mass, ships, mg_count,
             miwn_user_mission_count, mi_system_mission_count, rec_det_world_sum());
    return text;
}

// ---- damage

using Random = std::mt19937;

// Returns the offset of a random word (4 bytes) of the saved game. Each case below chooses a word from one
// part of the file, so that large parts (markets, texts) aren't chosen more often than small ones, where
// wrong values can do more harm.
static size_t choose_used_word(const SVT_save_image& image, Random& random) {
    const auto any = [&random](int count) { return random() % uint32_t(std::max(count, 1)); };
    // Returns the offset of a random word between these addresses. save_image.h shows the order of the
    // fields.
    const auto within = [&](const void* from, const void* to) {
        const auto offset = [&image](const void* at) { return int((const char*)at - (const char*)&image); };
        return size_t(offset(from)) + 4 * any((offset(to) - offset(from)) / 4);
    };
    const auto in = [&within](const auto& record) { return within(&record, &record + 1); };
    // The player's ship, which has index 0, is chosen more often than others.
    const SVT_game_state& state = image.state;
    const SVT_saved_ship& ship = image.ships[any(3) ? any(state.ship_count) : 0];
    const MIT_mission& contract = any(2) ? image.contracts[any(state.contract_count)] : image.offers[0];
    const SVT_saved_planet& body = image.planets[any(state.planet_count)];
    switch (any(20)) {  // the numbers from 15 to 19 all lead to the last case
        case 0: return within(&image.header, image.thumbnail);
        case 1: return any(4) ? within(&state.origin_offset, state.unused) : within(&state, state.skin_path);
        case 2: return within(&image.designs, image.designs.lists[3]);
        case 3: return in(image.missiles[any(state.missile_count)]);
        case 4: return any(2) ? in(image.stations[0]) : in(image.stations[0].position);
        case 5: return any(2) ? in(body) : within(&body, body.unused);
        case 6: return any(2) ? in(image.messages[0]) : in(image.views);
        case 7:
            return any(4) ? within(&contract.reward, &contract.targets[2]) : within(&contract, contract.text);
        case 8: return in(image.squadron[any(state.squadron_count)]);
        case 9: return within(&image.windows[any(state.window_count)].x, &image.windows[state.window_count]);
        case 10: return in(image.debris[any(8)]);
        case 11: return in(ship);
        case 12: return within(&ship.missile_rack_count, &ship.mounts[6]);
        case 13:
        case 14: return within(&ship, &ship.goods[4]);
        default: return within(&ship.user, &ship.comps[4]);
    }
}

static uint32_t choose_bad_value(uint32_t good, Random& random) {
    constexpr uint32_t EDGES[] = {
        0,
        0xffff'ffff,  // -1
        0x7fff'ffff,  // the greatest integer
        0x8000'0000,  // the least integer
        0x7fc0'0000,  // as a real number: "not a number"
        0x7f7f'ffff,  // the greatest real number
        500,          // as an index: just beyond the end of many pools
    };
    switch (random() % 4) {
        case 0: return EDGES[random() % std::size(EDGES)];
        case 1: return good ^ 1u << random() % 32;
        case 2: return uint32_t(random() % (random() % 2 ? 32 : 256));
        default: return uint32_t(random());
    }
}

Scene_mangling scene_mangle_save(const std::string& path, int count, uint32_t seed) {
    constexpr const char* MANGLED = "user/mangled.sav";
    std::vector<uint8_t> good;
    if (!sy_read_file(path.c_str(), good) || good.size() != sizeof(SVT_save_image)) abort();
    const auto write = [](size_t at, const void* bytes, size_t size) {
        std::fstream file(MANGLED, std::ios::in | std::ios::out | std::ios::binary);
        file.seekp(std::streamoff(at)).write(static_cast<const char*>(bytes), std::streamsize(size));
    };
    std::filesystem::copy_file(path, MANGLED, std::filesystem::copy_options::overwrite_existing);

    Random random(seed);
    Scene_mangling result;
    for (int i = 0; i < count; ++i) {
        // LOAD restores the whole world, JUMP only the player, who then jumps into the saved star system.
        const bool cut = random() % 25 == 0, jump = random() % 6 == 0;
        // Where to damage the file: the offset of the word to change, or the length to which the file is cut.
        // Half of the cuts remove at most 700,000 bytes, and so hit little more than the last parts of the
        // file: the list of explored stars, the debris and the views.
        const size_t at =
            cut ? good.size() - 1 - random() % (random() % 2 ? 700'000 : good.size())
                : choose_used_word(*reinterpret_cast<const SVT_save_image*>(good.data()), random);
        uint32_t word = 0;
        if (cut) {
            std::filesystem::resize_file(MANGLED, at);
        } else {
            memcpy(&word, &good[at], sizeof word);
            word = choose_bad_value(word, random);
            write(at, &word, sizeof word);
        }
        std::ofstream("user/mangled.txt") << "try " << i << (jump ? ", JUMP, " : ", LOAD, ")
                                          << (cut ? "cut" : std::to_string(word)) << " at " << at << "\n";

        const uint64_t sum = rec_det_world_sum();
        if (std::string text; (jump ? ld_load_game_jump : ld_load_game)(MANGLED, text)) {
            ++result.refused;
            result.harmed += rec_det_world_sum() != sum;
        } else {
            ++result.accepted;
            scene_run_frames(20);
        }
        write(at, &good[at], cut ? good.size() - at : sizeof word);  // repairs the copy for the next try
    }
    return result;
}
