// Prints or draws what the game makes: corvane_inspect FOLDER WORD ARGUMENTS...; tools/inspect runs it.
#include "inspect.h"

#include <zlib.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "base/maths.h"
#include "base/system.h"

static const struct {
    const char *word, *arguments;
    int fewest, most;  // arguments
    int (*run)(const Words&);
} WORDS[] = {
    {"random", "SEED COUNT", 2, 2, inspect_random},
    {"frames", "N FILE.png", 2, 2, inspect_frames},
    {"play", "RUN [FRAME FILE.png]...", 1, 100, inspect_play},
    {"stage", "FILE", 1, 1, inspect_stage},
    {"system", "HIP...", 1, 1'000, inspect_system},
    {"star", "TEXT", 1, 100, inspect_star},
    {"galaxy", "", 0, 0, inspect_galaxy},
    {"import", "hipparcos MAIN [DESIGNATIONS [NAMES]] | combined FILE", 2, 4, inspect_import},
    {"texture", "TEMPLATE SEED SIZE FILE.png", 4, 4, inspect_texture},
    {"textures", "FILE.png", 1, 1, inspect_textures},
    {"model", "NAME FILE.png", 2, 2, inspect_model},
    {"models", "FILE.png", 1, 1, inspect_models},
    {"weapons", "FILE.png", 1, 1, inspect_weapons},
    {"ship", "TYPE SEED FILE.png", 3, 3, inspect_ship},
    {"ships", "FILE.png", 1, 1, inspect_ships},
    {"template", "NAME FILE.png", 2, 2, inspect_template},
    {"templates", "FILE.png", 1, 1, inspect_templates},
    {"trees", "HIP BODY [FILE.png]", 2, 3, inspect_trees},
    {"forest", "HIP BODY LAT LON HEIGHT FILE.png", 6, 6, inspect_forest},
    {"sky", "HIP RA DEC FILE.png", 4, 4, inspect_sky},
    {"body", "HIP NUMBER FILE.png [RADII]", 3, 4, inspect_body},
    {"bodies", "FILE.png", 1, 1, inspect_bodies},
    {"older", "FILE.png", 1, 1, inspect_older},
    {"ground", "HIP BODY ALT LAT LON [LAT LON]...", 5, 10'000, inspect_ground},
    {"animals", "HIP BODY [FILE.png]", 2, 3, inspect_animals},
    {"gaits", "HIP BODY", 2, 2, inspect_gaits},
    {"herd", "HIP BODY LAT LON HEIGHT FILE.png", 6, 6, inspect_herd},
    {"surface", "HIP BODY LAT LON HEIGHT PITCH SUN FILE.png [grass] [waves] [hires]", 8, 11, inspect_surface},
    {"descent", "HIP BODY LAT LON SUN FILE.png", 6, 6, inspect_descent},
    {"land", "HIP BODY LAT LON HEIGHT", 5, 5, inspect_land},
    {"ring", "HIP BODY ACROSS LON HEIGHT [FILE.png]", 5, 6, inspect_ring},
    {"ringwalk", "HIP BODY ACROSS LON DEGREES", 5, 5, inspect_ringwalk},
    {"station", "TYPE FILE.png", 2, 2, inspect_station},
    {"stations", "FILE.png", 1, 1, inspect_stations},
    {"station-list", "TICKS HIP...", 2, 1'000, inspect_station_list},
    {"census", "HIP TICKS [SLOT]", 2, 3, inspect_census},
    {"docking", "HIP SLOT X Y Z [X Y Z]...", 5, 10'000, inspect_docking},
    {"damage", "TEMPLATE [LIST]...", 1, 1'000, inspect_damage},
    {"offers", "HIP DATE [explored]", 2, 3, inspect_offers},
    {"contract", "HIP DATE ID [explored] EVENT...", 3, 10'000, inspect_contract},
    {"buildings", "HIP [FILE.png]", 1, 2, inspect_buildings},
    {"cities", "HIP BODY", 2, 2, inspect_cities},
    {"city", "HIP BODY NUMBER DISTANCE SUN FILE.png", 6, 6, inspect_city},
    {"edit", "HIP [STEP]...", 1, 1'000, inspect_edit},
    {"designer", "MODE [WIDTH HEIGHT FILE.png [WINDOW | PANE:COMPONENT[=VALUE]]...]", 1, 1'000,
     inspect_designer},
    {"letters", "FILE.png", 1, 1, inspect_letters},
    {"title", "WIDTH HEIGHT FILE.png [FACTOR | line | shader]", 3, 4, inspect_title},
    {"windows", "FILE.png [menu | HELP PAGE]", 1, 2, inspect_windows},
    {"options", "FOLDER WINDOW FILE.png [PANE:COMPONENT[=VALUE]]...", 3, 1'000, inspect_options},
    {"save", "FOLDER HIP TICKS [docked] [twice] [crash]", 3, 6, inspect_save},
    {"load", "LOAD|JUMP TICKS FILE...", 3, 100'000, inspect_load},
    {"resave", "FOLDER FILE", 2, 2, inspect_resave},
    {"mangle", "FOLDER COUNT [SEED]", 2, 3, inspect_mangle},
    {"shop", "HIP BODY CITY CASH [ITEM:CHANGE]...", 4, 100'000, inspect_shop},
    {"shipyard", "HIP BODY CASH PERCENT", 4, 4, inspect_shipyard},
    {"dock", "WINDOW FILE.png [PANE:COMPONENT[=VALUE]]...", 2, 1'000, inspect_dock},
    {"advert", "FRAMES FILE.png", 2, 2, inspect_advert},
    {"help", "spacecraft|weapons ROW FILE.png", 3, 3, inspect_help},
};

int inspect_random(const Words& arguments) {
    mt_seed_random(int32_t(atoll(arguments[0].c_str())));
    for (int i = atoi(arguments[1].c_str()); i > 0; --i) printf("%d\n", mt_random());
    return 0;
}

static std::filesystem::path caller_folder;  // the program itself runs in the game folder

std::string caller_path(const std::string& path) {
    return caller_folder / path;
}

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
    std::vector<uint8_t> rows;  // each begins with its filter, 0
    for (int y = 0; y < height; ++y) {
        rows.push_back(0);
        for (int x = 0; x < width; ++x, ++pixels)
            for (int shift = 16; shift >= 0; shift -= 8) rows.push_back(uint8_t(*pixels >> shift));
    }
    uLongf size = compressBound(rows.size());
    std::vector<uint8_t> packed(size);
    compress2(packed.data(), &size, rows.data(), rows.size(), 6);
    packed.resize(size);

    std::vector<uint8_t> head;
    for (uint32_t word : {uint32_t(width), uint32_t(height)})
        for (int shift = 24; shift >= 0; shift -= 8) head.push_back(uint8_t(word >> shift));
    for (uint8_t byte : {8, 2, 0, 0, 0}) head.push_back(byte);  // 8 bits a channel, red green blue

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

int main(int argc, char** argv) {
    const Words words(argv + 1, argv + argc);
    caller_folder = std::filesystem::current_path();
    if (words.size() >= 2) {
        const Words arguments(words.begin() + 2, words.end());
        const int count = int(arguments.size());
        for (const auto& w : WORDS) {
            if (words[1] != w.word || count < w.fewest || count > w.most) continue;
            if (!sy_enter_folder(words[0].c_str())) {
                fprintf(stderr, "inspect: no folder %s\n", words[0].c_str());
                return 1;
            }
            return w.run(arguments);
        }
    }
    fprintf(stderr, "tools/inspect does one of:\n");
    for (const auto& w : WORDS) fprintf(stderr, "  %s %s\n", w.word, w.arguments);
    return 2;
}
