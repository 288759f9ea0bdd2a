// The texture designer (the screen on which the player designs textures), used in the running game. The
// player paints up to four pictures, the layers, and blends them into one texture.
#include "designers/texture/texture_designer.h"

#include <set>

#include "designers/designers.h"
#include "device/picture/painted_slots.h"
#include "player/screen_mode.h"
#include "support/designers.h"
#include "support/files.h"
#include "support/picture.h"

namespace {

TXT_generator& layer1 = tx_text_generators[1];
constexpr const char *FILES = "TEMPLATE FILES", *LAYER1 = "TEXTURE 1", *BLEND = "BLEND TEXTURE";  // windows

// Controls are written as "PANE:CONTROL": "0:102" is control 102 in pane 0. These are in the window FILES.
// PAINT paints the texture from all layers, and PAINT_SMALL does so in 128 x 128 pixels. FILE_ROW is the list
// of files.
constexpr const char *SAVE = "0:102", *LOAD = "0:103", *PAINT = "0:104", *PAINT_SMALL = "0:105",
                     *LOAD_SELECTED = "0:110", *NAME = "0:101", *FILE_ROW = "0:109";
// Controls in the window of a layer: "1:11" is control 11 in pane 1. The button NOISE paints the layer,
// whatever its type. PERLIN, VORONOI, TERRAIN and GAS_BANDS choose the type, and SPHERE makes a picture for a
// sphere.
constexpr const char *NOISE = "1:11", *PERLIN = "1:5", *VORONOI = "1:6", *TERRAIN = "1:7",
                     *GAS_BANDS = "1:70", *SPHERE = "1:27", *ABS_CLAMP = "1:16", *SEED = "1:33",
                     *OCTAVES = "1:22";
// Controls for the palette of a layer, as "PANE:CONTROL". A band is a colour at a position of the palette.
constexpr const char *ADD = "3:41", *DELETE = "3:42", *MOVE = "3:43", *BAND = "3:40", *POSITION = "3:39",
                     *RED = "3:30";
// Controls in the window BLEND, which combines layers to the finished texture. The check box USE_LAYER1
// selects layer 1, and the button APPLY combines the selected layers. If none is selected, the texture shows
// layer 1.
constexpr const char *USE_LAYER1 = "1:0", *APPLY = "1:100";

std::vector<uint32_t> picture_of(const TXT_generator& layer) {
    return {layer.image->pixels, layer.image->pixels + layer.image->width * layer.image->height};
}

bool is_black(const TXT_generator& layer) {
    return std::ranges::all_of(picture_of(layer), [](uint32_t pixel) { return pixel == 0; });
}

struct texture_designer : Designer_test {
    static inline TXT_template first_settings;  // the settings with which each test begins
    static void SetUpTestSuite() {
        game = new Own_game;
        txut_store_temp_layers(first_settings, &layer1);
        txut_store_temp_blends(first_settings, tx_blend_steps);
    }
    void SetUp() override {
        hand.key(SDL_SCANCODE_F11);
        ASSERT_EQ(sc_screen_mode, SC_TEXTURE_DESIGNER);
        load("start", first_settings);
    }
    // Writes the settings into a template file, and loads this file into the designer.
    static void load(const std::string& name, const TXT_template& t) {
        write_text("textures/templates/temp_" + name + ".tmp", {reinterpret_cast<const char*>(&t), sizeof t});
        use(FILES, {set(NAME, name), LOAD});
    }
    // Returns the name of the open window, or the number of open windows if there isn't exactly one.
    static std::string shown() {
        std::set<std::string> captions;
        for (const WNT_win* win : txwn_windows)
            if (!win->hidden && !win->menu_bar) captions.insert(win->name);
        return captions.size() == 1 ? *captions.begin() : std::to_string(captions.size());
    }
    static bool has(const char* window, const char* caption) {  // whether the window has this control
        return scene_list_controls(scene_find_designer_window(window)).find(caption) != std::string::npos;
    }
};

}  // namespace

// The keys 3, B, V and F open one window and close all others. A opens all seven windows, and N closes them.
// F11 leaves the designer, and must not change the windows.
TEST_F(texture_designer, keys_open_the_windows) {
    // Each key, and the name of the window that is then open, or the number of open windows (0 or 7).
    const std::pair<SDL_Scancode, const char*> cases[] = {
        {SDL_SCANCODE_3, "TEXTURE 3"}, {SDL_SCANCODE_A, "7"}, {SDL_SCANCODE_B, BLEND},
        {SDL_SCANCODE_V, "OPTIONS"},   {SDL_SCANCODE_N, "0"}, {SDL_SCANCODE_F, FILES},
        {SDL_SCANCODE_F11, FILES}};
    for (const auto& [key, windows] : cases) {
        hand.key(key);
        EXPECT_EQ(shown(), windows);
    }
}

TEST_F(texture_designer, a_layer_has_the_controls_of_its_type) {
    EXPECT_FALSE(has("TEXTURE 2", "Terrain")) << "only layer 1 can be terrain";
    const struct {
        // The button that chooses a type, a control that this type has, and a control that it lacks
        const char *type, *there, *gone;
    } cases[] = {{PERLIN, "Tileable", "Fade"},
                 {SPHERE, "Fade", "Centred"},
                 {VORONOI, "Voronoi Noise", "Lines"},
                 {GAS_BANDS, "Reflect", "Voronoi Noise"},
                 {TERRAIN, "Start Snow", "Low Step"}};
    for (const auto& c : cases) {
        use(LAYER1, {c.type});
        EXPECT_TRUE(has(LAYER1, c.there) && !has(LAYER1, c.gone)) << c.type;
        EXPECT_EQ(layer1.type_flags[layer1.type], 1u) << "the button of the type is checked";
    }
    // There are three ways to bring the noise into the range from 0 to 1, and one of them is always checked.
    // So pressing the same check box again changes nothing.
    use(LAYER1, {ABS_CLAMP, ABS_CLAMP});
    EXPECT_TRUE(layer1.abs_clamp && !layer1.clamp);
}

// The palette of a layer is made of bands: colours at positions from 0 to 1. The player selects a band in the
// list BAND, which is in the order of the positions. The slider RED changes this band. But once the player
// has moved the slider POSITION, the sliders only describe a new band, which the button ADD will add.
TEST_F(texture_designer, bands_of_colour_can_be_added_changed_moved_and_deleted) {
    const WNT_component& list = scene_find_designer_window(LAYER1).panes[3].components[40];  // BAND
    ASSERT_EQ(list.row_count, 5);
    EXPECT_STREQ(list.rows[1].text, "Pos 0.600000");
    use(LAYER1, {set(BAND, 1), set(RED, 10)});  // changes the red of band 1
    // Once POSITION has been moved, RED sets the colour of the next new band, and band 1 keeps its colour.
    use(LAYER1, {set(POSITION, "0.9"), set(RED, 99)});
    use(LAYER1, {MOVE});  // moves band 1 to the slider's position
    EXPECT_EQ(list.selected, 3);
    EXPECT_STREQ(list.rows[3].text, "Pos 0.900000");
    // The palette has 10,000 colours, so 9,000 is the position 0.9.
    EXPECT_EQ(layer1.palette[9'000] >> 16, 10u) << "a band that is moved keeps its colour";
    // The positions 0 and 1 belong to the first and the last band, which can't be deleted. The player is told
    // so, because otherwise the buttons would seem to be broken.
    for (const char* position : {"0", "1"})
        for (const char* button : {ADD, MOVE}) {
            use(LAYER1, {set(POSITION, position), button});
            EXPECT_THAT(scene_list_error(*ds_error_win), testing::HasSubstr("between 0 and 1"));
            ds_error_win->hidden = 1;
        }
    for (const char* button : {DELETE, MOVE}) {
        use(LAYER1, {set(BAND, 4), set(POSITION, "0.5"), button});
        EXPECT_THAT(scene_list_error(*ds_error_win), testing::HasSubstr("must stay"));
        ds_error_win->hidden = 1;
    }
    EXPECT_EQ(layer1.band_count, 5u);
    use(LAYER1, {set(BAND, 4)});
    use(LAYER1, {set(POSITION, "0.1"), ADD});
    EXPECT_TRUE(list.row_count == 6 && list.selected == 1);
    use(LAYER1, {DELETE});
    EXPECT_TRUE(list.row_count == 5 && list.selected == 0);
}

// The first colour is selected then, so the sliders must show it: otherwise they would do nothing, or would
// change the colour to something unexpected.
TEST_F(texture_designer, sliders_show_the_first_colour_after_loading) {
    use(LAYER1, {set(POSITION, "0.9"), set(RED, 99)});
    TXT_template other = first_settings;
    other.layers[0].bands[0].red = 200;
    load("other", other);
    EXPECT_EQ(layer1.edit_red, 200);
    use(LAYER1, {set(RED, 50)});
    EXPECT_EQ(layer1.bands[0].red, 50);
}

// Paints a layer and saves its settings. Then changes the settings, loads the old ones from the list of
// files, and paints the layer again: the picture must be the same.
TEST_F(texture_designer, a_saved_texture_looks_the_same_after_loading) {
    use(LAYER1, {set(SEED, 7), set(OCTAVES, 3), NOISE});  // NOISE paints the layer
    const auto picture = picture_of(layer1);
    use(FILES, {set(NAME, "earth"), SAVE});
    use(LAYER1, {VORONOI, NOISE});  // changes the type of the layer and paints it
    ASSERT_TRUE(picture_of(layer1) != picture);
    const WNT_component& file_list = scene_find_designer_window(FILES).panes[0].components[109];
    const std::vector<std::string> names = txut_list_temp_files();
    const auto row = std::ranges::find(names, "earth") - names.begin();
    EXPECT_STREQ(file_list.rows[row].text, "temp_earth.tmp");
    use(FILES, {set(NAME, ""), set(FILE_ROW, int(row)), LOAD_SELECTED});  // LOAD_SELECTED needs no NAME
    EXPECT_TRUE(has(LAYER1, "Perlin Noise"));
    use(LAYER1, {NOISE});
    EXPECT_TRUE(picture_of(layer1) == picture);
    EXPECT_TRUE(ds_error_win->hidden);

    // A name must not lead to another folder.
    for (const char* button : {SAVE, LOAD}) {
        ds_error_win->hidden = 1;
        use(FILES, {set(NAME, "../earth"), button});
        EXPECT_EQ(scene_list_error(*ds_error_win), "error\tIllegal template name \"../earth\"\n");
    }
}

TEST_F(texture_designer, names_with_a_blank_are_refused_when_saving) {
    load("my green", first_settings);
    EXPECT_TRUE(ds_error_win->hidden) << "an older file with a blank in its name can still be loaded";
    const std::string path = "textures/templates/temp_my green.tmp", before = read_text(path);
    use(LAYER1, {set(OCTAVES, 3)});
    use(FILES, {SAVE});
    EXPECT_NE(scene_list_error(*ds_error_win).find("has a blank"), std::string::npos);
    EXPECT_TRUE(read_text(path) == before);
}

// Loads two textures, which were made 256 and 4,096 pixels wide and high. The designer changes both to 512
// pixels, and adapts the frequency of their noise (0.2), so that the pattern looks the same. The first
// texture becomes twice as large, so its frequency becomes 0.1. The second one becomes eight times smaller.
// This would make its frequency 1.6, but the highest possible frequency is 1.
TEST_F(texture_designer, a_loaded_texture_gets_the_designers_size_and_the_name_of_its_file) {
    for (const auto& [edge, frequency] : {std::pair{256, 0.1f}, {4'096, 1.0f}}) {
        TXT_template t = first_settings;
        strcpy(t.name, "original");
        for (TXT_layer& layer : t.layers) layer.width = layer.height = uint32_t(edge);
        t.layers[0].settings.frequency = 0.2f;
        load("copy", t);
        EXPECT_STREQ(tx_work_temp.name, "copy");
        EXPECT_EQ(layer1.frequency, frequency);
        use(LAYER1, {NOISE});  // paints the layer
        const auto picture = picture_of(layer1);
        use(FILES, {PAINT});  // paints the whole texture; must leave the settings of the layer as they are
        use(LAYER1, {NOISE});
        EXPECT_TRUE(picture_of(layer1) == picture && picture.size() == 512 * 512) << edge;
    }
}

TEST_F(texture_designer, small_textures_are_enlarged_and_textures_of_the_world_cleared) {
    use("TEXTURE 2", {NOISE});  // paints layer 2, for the last check below
    use(BLEND, {USE_LAYER1});   // the texture consists of layer 1 alone
    use(FILES, {PAINT_SMALL});
    const auto picture = picture_of(layer1);
    // PAINT_SMALL has painted a quarter of the usual width and height, and the designer has enlarged the
    // picture: each block of 4 x 4 pixels has one colour. Compares each pixel with the first one of its
    // block.
    constexpr size_t WIDTH = 512;
    ASSERT_EQ(picture.size(), WIDTH * WIDTH);
    for (size_t y = 0; y < WIDTH; ++y)
        for (size_t x = 0; x < WIDTH; ++x)
            ASSERT_EQ(picture[y * WIDTH + x], picture[y / 4 * 4 * WIDTH + x / 4 * 4]);
    ASSERT_NE(picture.back(), 0u);

    // The game paints the texture of a sun, and so overwrites the image of the designer's layer 1. Afterwards
    // the designer must clear this image, so that the player doesn't see the sun there.
    TXT_template world;
    txut_make_plain_template(world, "world", 0x101010, 0xffffff);
    txut_create_text_map(world, bm_textures[BM_SUN], 1);
    scene_run_frames(1);
    EXPECT_TRUE(is_black(layer1));
    EXPECT_FALSE(is_black(tx_text_generators[2])) << "the game has overwritten only the image of layer 1";
}

// The designer shows a sphere with the texture that the button APPLY has made from the layers. After layer 1
// has been painted blue, the sphere must stay black until the next APPLY.
TEST_F(texture_designer, the_sphere_shows_the_layer_that_was_applied) {
    // Returns how many pixels in the middle of the 3D view are blue.
    const auto count_blue = [this] {
        hand.key(SDL_SCANCODE_N);  // closes all windows
        const auto is_blue = [](uint32_t pixel) { return (pixel & 255) > (pixel >> 16 & 255) + 40; };
        return std::ranges::count_if(picture_part(350, 250, 450, 350), is_blue);
    };
    txut_fill_image(*layer1.image, 0);  // black
    use(BLEND, {APPLY});                // without a selected layer, APPLY uses layer 1, which is black
    use(LAYER1, {NOISE});               // paints the layer blue
    EXPECT_LT(count_blue(), 100) << "only the mouse pointer is blue";
    use(BLEND, {USE_LAYER1, APPLY});
    EXPECT_GT(count_blue(), 3'000);
    EXPECT_EQ(scene_find_designer_window(BLEND).panes[0].data, &layer1)
        << "the window BLEND shows the only layer of the texture";
}
