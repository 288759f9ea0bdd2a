// inspect.cpp: the program behind tools/inspect: the table of its commands, and functions that the commands
// share. Usage: corvane_inspect FOLDER COMMAND ARGUMENTS...
#include "inspect.h"

#include <zlib.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "base/maths.h"
#include "base/system.h"

namespace {
struct Command {
    const char *name, *arguments;
    int fewest, most;  // least and greatest number of arguments
    int (*run)(const Arguments&);
    const char* description;
};
struct Command_group {
    const char* title;
    std::vector<Command> commands;
};
}  // namespace
// clang-format off
static const Command_group GROUPS[] = {
    {"Playing", {
        {"frames", "N FILE.png", 2, 2, inspect_frames,
         "the picture after this number of frames without input"},
        {"play", "RUN [FRAME FILE.png]...", 1, 100, inspect_play,
         "plays a recorded run (src/frame/recording.h); pictures of these frames, and the checksum of the world"},
        {"monkey", "SEED FRAMES", 2, 2, inspect_monkey,
         "plays at random (scenes/monkey.h): frames in each screen mode, jumps, loads, errors, checksum"},
        {"stage", "FILE", 1, 1, inspect_stage,
         "places ships in empty space by lines of text (scenes/stage.h; inspect/stages/ has examples)"},
        {"random", "SEED COUNT", 2, 2, inspect_random,
         "the first numbers of the random generator for this seed"},
    }},
    {"The galaxy", {
        {"star", "TEXT", 1, 100, inspect_star,
         "finds a star by name: number, name, distance, class"},
        {"system", "HIP...", 1, 1'000, inspect_system,
         "the planets and moons of these stars"},
        {"galaxy", "", 0, 0, inspect_galaxy,
         "creates the systems of all stars: their number, the seconds, a checksum"},
        {"sky", "HIP RA DEC FILE.png", 4, 4, inspect_sky,
         "the sky as seen from this star; RA in hours and DEC in degrees, as on star charts"},
        {"edit", "HIP [STEP]...", 1, 1'000, inspect_edit,
         "changes a star system in the editor (scenes/editor.h) and prints its bodies"},
        {"import", "hipparcos MAIN [DESIGNATIONS [NAMES]] | combined FILE", 2, 4, inspect_import,
         "reads star catalogues and prints their stars"},
    }},
    {"Planets", {
        {"body", "HIP NUMBER FILE.png [RADII]", 3, 4, inspect_body,
         "one body with the sun behind the camera, at its side, and behind the body"},
        {"bodies", "FILE.png", 1, 1, inspect_bodies,
         "a sheet of every type of body"},
        {"older", "FILE.png", 1, 1, inspect_older,
         "a sheet of what the functions in src/planets/older/ build"},
        {"texture", "TEMPLATE SEED SIZE FILE.png", 4, 4, inspect_texture,
         "a texture template, painted flat, on a sphere, and on a sphere seen from its pole"},
        {"textures", "FILE.png", 1, 1, inspect_textures,
         "a sheet of all texture templates"},
        {"ring", "HIP BODY ACROSS LON HEIGHT [FILE.png]", 5, 6, inspect_ring,
         "the asteroids at a place in a ring"},
        {"ringwalk", "HIP BODY ACROSS LON DEGREES", 5, 5, inspect_ringwalk,
         "destroys one asteroid, targets another, leaves and returns: what became of them"},
    }},
    {"The ground", {
        {"ground", "HIP BODY ALT LAT LON [LAT LON]...", 5, 10'000, inspect_ground,
         "height, type and slope of the ground at these places"},
        {"surface", "HIP BODY LAT LON HEIGHT PITCH SUN FILE.png [grass] [waves] [hires]", 8, 11, inspect_surface,
         "the view from above a place"},
        {"descent", "HIP BODY LAT LON SUN FILE.png", 6, 6, inspect_descent,
         "the flight from orbit down to a place"},
        {"land", "HIP BODY LAT LON HEIGHT", 5, 5, inspect_land,
         "a landing from this height"},
        {"trees", "HIP BODY [FILE.png]", 2, 3, inspect_trees,
         "a planet's trees and plants, and a sheet of their levels of detail"},
        {"forest", "HIP BODY LAT LON HEIGHT FILE.png", 6, 6, inspect_forest,
         "the trees as they stand at a place"},
        {"animals", "HIP BODY [FILE.png]", 2, 3, inspect_animals,
         "a planet's animals, and a sheet of them"},
        {"gaits", "HIP BODY", 2, 2, inspect_gaits,
         "where the parts of the planet's animals are in each frame of their motions"},
        {"herd", "HIP BODY LAT LON HEIGHT FILE.png", 6, 6, inspect_herd,
         "the animals as they stand at a place"},
        {"buildings", "HIP [FILE.png]", 1, 2, inspect_buildings,
         "a system's types of building, and a sheet of them"},
        {"cities", "HIP BODY", 2, 2, inspect_cities,
         "a planet's cities and towns"},
        {"city", "HIP BODY NUMBER DISTANCE SUN FILE.png", 6, 6, inspect_city,
         "one city or town, from this distance"},
    }},
    {"Models", {
        {"model", "NAME FILE.png", 2, 2, inspect_model,
         "a model file from several sides"},
        {"models", "FILE.png", 1, 1, inspect_models,
         "a sheet of all model files"},
        {"weapons", "FILE.png", 1, 1, inspect_weapons,
         "a sheet of all weapons"},
        {"letters", "FILE.png", 1, 1, inspect_letters,
         "a sheet of the letters that exist as 3D models"},
        {"ship", "TYPE SEED FILE.png", 3, 3, inspect_ship,
         "a new ship of this type from several sides"},
        {"ships", "FILE.png", 1, 1, inspect_ships,
         "a sheet of every type of ship"},
        {"template", "NAME FILE.png", 2, 2, inspect_template,
         "the ship of a template file from several sides"},
        {"templates", "FILE.png", 1, 1, inspect_templates,
         "a sheet of all ship templates"},
        {"station", "TYPE FILE.png", 2, 2, inspect_station,
         "a station by day, by night, from below and from a bay"},
        {"stations", "FILE.png", 1, 1, inspect_stations,
         "a sheet of every type of station"},
    }},
    {"Traffic", {
        {"station-list", "TICKS HIP...", 2, 1'000, inspect_station_list,
         "the stations of these systems after this number of ticks"},
        {"census", "HIP TICKS [SLOT]", 2, 3, inspect_census,
         "what the ships of a system do in this number of ticks"},
        {"endure", "ticks COUNT HIP | jumps COUNT [drawn]", 2, 3, inspect_endure,
         "least and most of pools, memory and counters in each tenth of a long run; complains of what grows"},
        {"docking", "HIP SLOT X Y Z [X Y Z]...", 5, 10'000, inspect_docking,
         "docks and launches, starting at these points, in the station's frame and in its radii"},
        {"damage", "TEMPLATE [LIST]...", 1, 1'000, inspect_damage,
         "what a ship can still do without these components; a LIST is like 14,20"},
    }},
    {"Trade and contracts", {
        {"shop", "HIP BODY CITY CASH [ITEM:CHANGE]...", 4, 100'000, inspect_shop,
         "buys and sells in a dock; cash, hold and market afterwards"},
        {"shipyard", "HIP BODY CASH PERCENT", 4, 4, inspect_shipyard,
         "damages the ship by this percentage, and trades it in for the first ship on sale"},
        {"offers", "HIP DATE [explored]", 2, 3, inspect_offers,
         "the contracts that a star offers on a date"},
        {"contract", "HIP DATE ID [explored] EVENT...", 3, 10'000, inspect_contract,
         "what events (scenes/contracts.h) do to a contract"},
    }},
    {"Screens and windows (PANE:COMPONENT presses a control, =VALUE sets it)", {
        {"title", "WIDTH HEIGHT FILE.png [FACTOR | line | shader]", 3, 4, inspect_title,
         "the picture while the game loads; \"game over\"; two titles that the game doesn't use"},
        {"windows", "FILE.png [menu | HELP PAGE]", 1, 2, inspect_windows,
         "a sheet of every kind of control; an open menu; a page of the help"},
        {"help", "spacecraft|weapons ROW FILE.png", 3, 3, inspect_help,
         "a model in the help"},
        {"dock", "WINDOW FILE.png [PANE:COMPONENT[=VALUE]]...", 2, 1'000, inspect_dock,
         "uses a window of the dock (scenes/dock.h) and prints its controls"},
        {"advert", "FRAMES FILE.png", 2, 2, inspect_advert,
         "the ship advertisement after this number of frames"},
        {"options", "FOLDER WINDOW FILE.png [PANE:COMPONENT[=VALUE]]...", 3, 1'000, inspect_options,
         "uses a window of the options, with this folder's settings, and prints its controls"},
        {"designer", "MODE [WIDTH HEIGHT FILE.png [WINDOW | PANE:COMPONENT[=VALUE]]...]", 1, 1'000, inspect_designer,
         "uses the designer of this screen mode and prints its controls"},
    }},
    {"Saved games", {
        {"save", "FOLDER HIP TICKS [docked] [twice] [crash]", 3, 6, inspect_save,
         "plays this number of ticks, and saves the game in this folder"},
        {"load", "LOAD|JUMP TICKS FILE...", 3, 100'000, inspect_load,
         "loads each file: accepted or refused, and the state afterwards"},
        {"resave", "FOLDER FILE", 2, 2, inspect_resave,
         "loads a file and saves it again"},
        {"mangle", "FOLDER COUNT [SEED]", 2, 3, inspect_mangle,
         "loads a save with random damage, again and again"},
    }},
};
// clang-format on

int inspect_random(const Arguments& arguments) {
    mt_seed_random(int32_t(atoll(arguments[0].c_str())));
    for (int i = atoi(arguments[1].c_str()); i > 0; --i) printf("%d\n", mt_random());
    return 0;
}

static std::filesystem::path caller_folder;  // folder in which the user has called the program

std::string caller_path(const std::string& path) {
    return caller_folder / path;
}

// The checksum at the end of a chunk is that of its type and data.
static void add_chunk(std::vector<uint8_t>& png, const char* type, const std::vector<uint8_t>& data) {
    auto add_word = [&png](uint32_t word) {
        for (int shift = 24; shift >= 0; shift -= 8) png.push_back(uint8_t(word >> shift));
    };
    add_word(uint32_t(data.size()));
    const size_t start = png.size();
    png.insert(png.end(), type, type + 4);
    png.insert(png.end(), data.begin(), data.end());
    add_word(uint32_t(crc32(0, &png[start], uInt(png.size() - start))));
}

void write_png(const std::string& path, const uint32_t* pixels, int width, int height) {
    std::vector<uint8_t> rows;  // in PNG files each row begins with the number of its filter; 0 is none
    for (int y = 0; y < height; ++y) {
        rows.push_back(0);
        for (int x = 0; x < width; ++x, ++pixels)
            for (int shift = 16; shift >= 0; shift -= 8)  // red, green and blue of 0x00RRGGBB
                rows.push_back(uint8_t(*pixels >> shift));
    }
    uLongf size = compressBound(rows.size());
    std::vector<uint8_t> packed(size);
    constexpr int LEVEL = 6;  // of the compression
    compress2(packed.data(), &size, rows.data(), rows.size(), LEVEL);
    packed.resize(size);

    // The header of a PNG file: width, height, bits for each colour, type 2 (red, green and blue), and three
    // options
    std::vector<uint8_t> head;
    for (uint32_t word : {uint32_t(width), uint32_t(height)})
        for (int shift = 24; shift >= 0; shift -= 8) head.push_back(uint8_t(word >> shift));
    for (uint8_t byte : {8, 2, 0, 0, 0}) head.push_back(byte);

    std::vector<uint8_t> png = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
    add_chunk(png, "IHDR", head);
    add_chunk(png, "IDAT", packed);
    add_chunk(png, "IEND", {});
    FILE* file = fopen(caller_path(path).c_str(), "wb");
    const bool good = file && fwrite(png.data(), 1, png.size(), file) == png.size();
    if (file && fclose(file) == 0 && good) return;
    fprintf(stderr, "inspect: can't write %s\n", path.c_str());
    exit(1);
}

static const Command* find_command(const std::string& name) {
    for (const Command_group& group : GROUPS)
        for (const Command& command : group.commands)
            if (name == command.name) return &command;
    return nullptr;
}

static void explain(const Command& command) {
    fprintf(stderr, "  %s %s\n      %s\n", command.name, command.arguments, command.description);
}

int main(int argc, char** argv) {
    constexpr int FIRST_ARGUMENT = 3;  // after the program, the game folder and the command
    const Command* command = argc >= FIRST_ARGUMENT ? find_command(argv[2]) : nullptr;
    if (!command) {
        fprintf(stderr,
                "tools/inspect does one of these. HIP is a star's catalogue number; Sol's is 0. DATE is in "
                "seconds since 1970.\n");
        for (const Command_group& group : GROUPS) {
            fprintf(stderr, "\n%s\n", group.title);
            for (const Command& each : group.commands) explain(each);
        }
        return 2;
    }
    if (argc - FIRST_ARGUMENT < command->fewest || argc - FIRST_ARGUMENT > command->most) {
        explain(*command);
        return 2;
    }
    caller_folder = std::filesystem::current_path();
    if (!sy_enter_folder(argv[1])) {
        fprintf(stderr, "inspect: no folder %s\n", argv[1]);
        return 1;
    }
    return command->run(Arguments(argv + FIRST_ARGUMENT, argv + argc));
}
