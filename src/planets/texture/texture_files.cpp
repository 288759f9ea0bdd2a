// texture_files.cpp: prepares the painting of textures at start-up, and loads and saves texture templates.
#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>
#include <string>

#include "base/memory.h"
#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "device/picture/painted_slots.h"
#include "planets/nebula.h"
#include "planets/texture/texture_utility.h"

// ---- the game's templates

constexpr int ANY_TYPE = -1;
TXT_template_list tx_gas_planet_temp = {"textures/planets/gas_giant_templates", 100, ANY_TYPE, nullptr, 0};
TXT_template_list tx_life_planet_temp = {"textures/planets/life_templates", 50, TX_TERRAIN, nullptr, 0};
TXT_template_list tx_desert_planet_temp = {"textures/planets/desert_templates", 50, TX_TERRAIN, nullptr, 0};
TXT_template_list tx_rock_planet_temp = {"textures/planets/rock_templates", 50, TX_TERRAIN, nullptr, 0};
TXT_template_list tx_planet_atmos_temp = {"textures/planets/atmos_templates", 20, ANY_TYPE, nullptr, 0};
TXT_template_list tx_nebula_temp = {"textures/nebula_templates", 50, ANY_TYPE, nullptr, 0};
TXT_template tx_sun_temp[7];

// Returns NAME for "temp_NAME.tmp".
static std::string det_name(const std::string& file) {
    return file.substr(strlen("temp_"), file.size() - strlen("temp_.tmp"));
}

// The grey is dark, because the file can belong to a nebula.
static void make_replacement(TXT_template& t, const std::string& name) {
    txut_make_plain_template(t, name.c_str(), 0x101010, 0x606060);
}

static bool load_temp_file(const TXT_template_list& list, const std::string& name, TXT_template& t) {
    const std::string path = std::string(list.folder) + "/" + name;
    if (ut_load_file(path.c_str(), &t, sizeof t) != 0) return false;
    if (txut_check_template(t) && (list.type == ANY_TYPE || t.layers[0].type == uint32_t(list.type)))
        return true;
    UT_ERROR("Illegal template file %s in %s", name.c_str(), list.folder);
    return false;
}

void txut_load_temp_files(TXT_template_list& list) {
    const SYT_data_files files = sy_list_data_files(list.folder, "", ".tmp");
    list.count = 0;
    for (size_t i = 0; i < files.names.size() && list.count < list.room; ++i) {
        TXT_template& t = list.templates[list.count];
        const bool good = load_temp_file(list, files.names[i], t);
        // Skip a player's bad file. Replace a bad file of the game by a plain template: planets get random
        // templates, so with one template less, all worlds would change. (The game's files come first.)
        if (!good && i < files.game_count) make_replacement(t, det_name(files.names[i]));
        if (good || i < files.game_count) ++list.count;
    }
    // This error is also logged if the files just fill the list.
    if (list.count == list.room) UT_ERROR("Too many template files in %s", list.folder);
    if (list.count == 0) {
        UT_ERROR("No template files in %s", list.folder);
        make_replacement(list.templates[list.count++], "built_in");
    }
    // Files that players add must not change any world.
    list.random_choices = files.game_count ? std::min(int(files.game_count), list.room) : list.count;
}

static void load_sun_templates() {
    constexpr const char* FOLDER = "textures/planets/sun_templates";
    static constexpr const char* COLOURS[7] = {"white", "yellow", "red", "orange", "green", "blue", "indigo"};
    int loaded = 0;
    for (int i = 0; i < 7; ++i) {
        const std::string name = std::string("temp_") + COLOURS[i] + "_star.tmp";
        const std::string path = std::string(FOLDER) + "/" + name;
        const bool read = ut_load_file(path.c_str(), &tx_sun_temp[i], sizeof tx_sun_temp[i]) == 0;
        if (read && txut_check_template(tx_sun_temp[i])) {
            ++loaded;
            continue;
        }
        if (read) UT_ERROR("Illegal template file %s in %s", name.c_str(), FOLDER);
        txut_make_plain_template(tx_sun_temp[i], "built_in", 0xa0a0a0, 0xffffff);
    }
    if (loaded < 7) UT_ERROR("Failed to Load all Sun Textures ( %d out of 7)", loaded);
}

// ---- start-up

// The texture designer begins with a flat picture of a sea, beaches and hills.
static void set_defaults(TXT_generator& g) {
    g = {};
    g.type = TX_NOISE;
    g.type_flags[TX_NOISE] = 1;
    g.frequency = g.voronoi_frequency = 0.05f;
    g.amplitude = 0.4f;
    g.voronoi_amplitude = 0.04f;
    g.octaves = 1;
    g.persistence = 0.5f;
    g.lacunarity = 2;
    g.high_step = 1;
    g.clamp = 1;       // the noise is never below 0
    g.raw_output = 1;  // noise above 1 isn't cut off: it gets the gradient's last colour
    g.cosine = 1;      // the noise changes smoothly from point to point
    g.tileable = 1;    // opposite edges of the picture match
    txgn_init_bands(g, 0, 0, 128, 160, 160, 160);  // 0: deep sea, 1: bare hills
    txgn_insert_band(g, 0.6f, 64, 64, 180);        // 0.6: shallow water
    txgn_insert_band(g, 0.65f, 255, 200, 0);       // sand
    txgn_insert_band(g, 0.7f, 56, 100, 34);        // grass
}

void txut_init_painters() {
    txpe_init();
    const int edge = op_video_options.designer_edge;
    for (int i = 0; i <= TX_LAYERS; ++i) {
        TXT_generator& g = tx_text_generators[i];
        set_defaults(g);
        g.image = &bm_textures[BM_DESIGNER_IMAGES.first + i];
        txut_create_texture_map(edge, edge, BM_KEEP_PIXELS, TX_NO_TEXTURE, *g.image);
    }
    for (TXT_blend& step : tx_blend_steps) {
        step = {};
        step.mix = step.copy_into = 1;
    }
    tx_temp_texture.width = tx_temp_texture.height = TX_LARGEST_EDGE;
    if (!tx_temp_texture.pixels) {
        constexpr size_t PIXELS = TX_LARGEST_EDGE * TX_LARGEST_EDGE;
        tx_temp_texture.pixels = in_malloc_array<uint32_t>(PIXELS, "Temp Texture");
        // Otherwise the first frame that paints a texture would have to wait for this memory.
        mem_touch(tx_temp_texture.pixels, PIXELS * sizeof(uint32_t));
    }
    tx_work_temp = {};
}

void txut_create_painted_maps() {
    const OPT_video_options& video = op_video_options;
    txut_set_planet_text_size(video.planet_edge);
    txut_set_sys_planet_text_size(video.body_edge);
    txut_set_near_planet_text_size(video.near_planet_edge);
    txut_set_atmos_text_size(video.atmosphere_edge);
    txut_set_sun_text_size(video.sun_edge);
    txut_set_surface_text_size(video.surface_edge);
    txut_set_nebula_text_size(video.nebula_edge);
    txut_set_preview_text_size(256);

    // Most slots are never used, so a texture is only created on the graphics device when it is painted.
    for (int slot = BM_PAINTED.first; slot <= BM_PAINTED.last; ++slot)
        bm_textures[slot].flags = D3D_TEXTURE_MIPMAPS;
    // The nebula is only seen enlarged, so it needs no mipmaps. It is drawn a third faster without them.
    bm_textures[NB_TEXTURE].flags = 0;
    // Detailed planets and the ground are painted over several frames, directly in the pixels of their
    // textures. Air and nebula also keep their pixels, but nothing reads them.
    std::vector<BMT_slots> with_pixels = {
        BM_NEAR_PLANETS, BM_ATMOSPHERES, {BM_GROUND, BM_GROUND}, {BM_NEBULA, BM_NEBULA}};
    constexpr int FINER_GROUND = 1;  // finer textures of the ground around the player
    if (op_user_options.surface_detail == FINER_GROUND) with_pixels.push_back(BM_GROUND_CLOSE_UPS);
    for (const BMT_slots& slots : with_pixels)
        for (int slot = slots.first; slot <= slots.last; ++slot) {
            BMT_texture& t = bm_textures[slot];
            txut_create_texture_map(t.width, t.height, BM_KEEP_PIXELS, TX_NO_TEXTURE, t);
        }
}

void txut_load_templates() {
    for (TXT_template_list* list : {&tx_gas_planet_temp, &tx_life_planet_temp, &tx_desert_planet_temp,
                                    &tx_rock_planet_temp, &tx_planet_atmos_temp, &tx_nebula_temp}) {
        if (!list->templates)
            list->templates = in_malloc_array<TXT_template>(size_t(list->room), list->folder);
        txut_load_temp_files(*list);
    }
    load_sun_templates();
}

void txut_init() {
    txut_init_painters();
    txut_create_painted_maps();
    txut_load_templates();
}

// ---- files of the texture designer

static std::string det_path(const char* name) {
    return std::string("textures/templates/temp_") + name + ".tmp";
}

static bool check_name(const char* name) {
    if (sy_is_plain_name(name)) return true;
    UT_ERROR("Illegal template name \"%s\"", name);
    return false;
}

int txut_save_temp(const TXT_generator generators[TX_LAYERS], const TXT_blend steps[TX_STEPS]) {
    if (!check_name(tx_work_temp.name)) return 1;
    if (!txut_is_one_word(tx_work_temp)) {  // in the files of star systems, a name ends at a blank
        UT_ERROR("The name \"%s\" has a blank, so star systems couldn't use the texture", tx_work_temp.name);
        return 1;
    }
    tx_work_temp.reserved = 0;
    txut_store_temp_layers(tx_work_temp, generators);
    txut_store_temp_blends(tx_work_temp, steps);
    if (!txut_check_template(tx_work_temp)) {
        UT_ERROR("Illegal template %s", tx_work_temp.name);
        return 1;
    }
    return ut_save_file(det_path(tx_work_temp.name).c_str(), &tx_work_temp, sizeof tx_work_temp);
}

int txut_load_temp(TXT_template& t, TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]) {
    if (!check_name(t.name)) return 1;
    TXT_template read;
    if (ut_load_file(det_path(t.name).c_str(), &read, sizeof read) != 0) return 1;
    if (!txut_check_template(read)) {
        UT_ERROR("Illegal template file temp_%s.tmp in textures/templates", t.name);
        return 1;
    }
    // A copied file still contains the name of the original, and saving it would overwrite the original.
    ut_copy_text(read.name, sizeof read.name, t.name);
    t = read;
    txut_load_temp_layers(t, generators);
    for (TXT_generator& g : std::span(generators, TX_LAYERS)) {
        // Scale the settings to the picture size of the designer. This can bring them beyond their limits.
        txut_rescale(g, uint32_t(op_video_options.designer_edge));
        txut_limit_settings(g);
    }
    txut_load_temp_blends(t, steps);
    return 0;
}

std::vector<std::string> txut_list_temp_files() {
    std::vector<std::string> names;
    for (const std::string& file : sy_list_files("textures/templates", "temp_", ".tmp"))
        if (file.size() > strlen("temp_.tmp") && names.size() < TX_MAX_TEMP_FILES)
            names.push_back(det_name(file));
    return names;
}
