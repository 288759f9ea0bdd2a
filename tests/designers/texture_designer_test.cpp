// The texture designer, played through the frame loop.
#include "designers/texture/texture_designer.h"

#include <set>

#include "designers/designers.h"
#include "player/screen_mode.h"
#include "support/designers.h"
#include "support/files.h"
#include "support/picture.h"

namespace {

TXT_generator& layer1 = tx_text_generators[1];
constexpr const char *FILES = "TEMPLATE FILES", *LAYER1 = "TEXTURE 1", *BLEND = "BLEND TEXTURE";
constexpr const char* NOISE = "1:11";

std::vector<uint32_t> picture_of(const TXT_generator& g) {
    return {g.image->pixels, g.image->pixels + g.image->width * g.image->height};
}

bool is_black(const TXT_generator& g) {
    return std::ranges::all_of(picture_of(g), [](uint32_t pixel) { return pixel == 0; });
}

struct texture_designer : Designer_test {
    static inline TXT_template at_start;
    static void SetUpTestSuite() {
        game = new Own_game;  // with a picture
        txut_store_temp_layers(at_start, &layer1);
        txut_store_temp_blends(at_start, tx_blend_steps);
    }
    void SetUp() override {
        hand.key(SDL_SCANCODE_F11);
        ASSERT_EQ(sc_screen_mode, SC_TEXTURE_DESIGNER);
        load("start", at_start);
    }
    static void load(const std::string& name, const TXT_template& t) {
        write_text("textures/templates/temp_" + name + ".tmp", {reinterpret_cast<const char*>(&t), sizeof t});
        use(FILES, {("0:101=" + name).c_str(), "0:103"});
    }
    static std::string shown() {
        std::set<std::string> captions;
        for (const WNT_win* win : txwn_windows)
            if (!win->hidden && !win->menu_bar) captions.insert(win->name);
        return captions.size() == 1 ? *captions.begin() : std::to_string(captions.size());
    }
    static bool has(const char* window, const char* caption) {
        return scene_list_controls(scene_find_designer_window(window)).find(caption) != std::string::npos;
    }
};

}  // namespace

TEST_F(texture_designer, keys_show_windows) {
    const std::pair<SDL_Scancode, const char*> cases[] = {
        {SDL_SCANCODE_3, "TEXTURE 3"}, {SDL_SCANCODE_A, "7"}, {SDL_SCANCODE_B, BLEND},
        {SDL_SCANCODE_V, "OPTIONS"},   {SDL_SCANCODE_N, "0"}, {SDL_SCANCODE_F, FILES},
        {SDL_SCANCODE_F11, FILES}};
    for (const auto& [key, windows] : cases) {
        hand.key(key);
        EXPECT_EQ(shown(), windows);
    }
}

TEST_F(texture_designer, a_layer_shows_the_controls_of_its_type) {
    EXPECT_FALSE(has("TEXTURE 2", "Terrain"));
    const struct {
        const char *word, *there, *gone;
    } cases[] = {{"1:5", "Tileable", "Fade"},
                 {"1:27", "Fade", "Centred"},
                 {"1:6", "Voronoi Noise", "Lines"},
                 {"1:70", "Reflect", "Voronoi Noise"},
                 {"1:7", "Start Snow", "Low Step"}};
    for (const auto& c : cases) {
        use(LAYER1, {c.word});
        EXPECT_TRUE(has(LAYER1, c.there) && !has(LAYER1, c.gone)) << c.word;
        EXPECT_EQ(layer1.type_flags[layer1.type], 1u);
    }
    use(LAYER1, {"1:16", "1:16"});
    EXPECT_TRUE(layer1.abs_clamp && !layer1.clamp);
}

TEST_F(texture_designer, bands_are_added_coloured_moved_and_deleted) {
    const WNT_component& list = scene_find_designer_window(LAYER1).panes[3].components[40];
    ASSERT_EQ(list.row_count, 5);
    EXPECT_STREQ(list.rows[1].text, "Pos 0.600000");
    use(LAYER1, {"3:40=1", "3:30=10", "3:39=0.9", "3:30=99", "3:43"});
    EXPECT_EQ(list.selected, 3);
    EXPECT_STREQ(list.rows[3].text, "Pos 0.900000");
    EXPECT_EQ(layer1.palette[9'000] >> 16, 10u) << "it keeps its colour";
    use(LAYER1, {"3:39=1", "3:43", "3:39=0", "3:43", "3:41", "3:40=4", "3:42"});
    EXPECT_EQ(layer1.band_count, 5u) << "the ends are neither reached nor deleted";
    use(LAYER1, {"3:39=0.1", "3:41"});
    EXPECT_TRUE(list.row_count == 6 && list.selected == 1);
    use(LAYER1, {"3:42"});
    EXPECT_TRUE(list.row_count == 5 && list.selected == 0);
}

TEST_F(texture_designer, what_is_saved_paints_the_same_after_loading) {
    use(LAYER1, {"1:33=7", "1:22=3", NOISE});
    const auto picture = picture_of(layer1);
    use(FILES, {"0:101=earth", "0:102"});
    use(LAYER1, {"1:6", NOISE});
    ASSERT_TRUE(picture_of(layer1) != picture);
    const WNT_component& list = scene_find_designer_window(FILES).panes[0].components[109];
    const std::vector<std::string> names = txut_list_temp_files();
    const auto row = std::ranges::find(names, "earth") - names.begin();
    EXPECT_STREQ(list.rows[row].text, "temp_earth.tmp");
    use(FILES, {"0:101=", ("0:109=" + std::to_string(row)).c_str(), "0:110"});
    EXPECT_TRUE(has(LAYER1, "Perlin Noise"));
    use(LAYER1, {NOISE});
    EXPECT_TRUE(picture_of(layer1) == picture);
    EXPECT_TRUE(ds_error_win->hidden);

    for (const char* button : {"0:102", "0:103"}) {
        ds_error_win->hidden = 1;
        use(FILES, {"0:101=../earth", button});
        EXPECT_EQ(scene_list_error(*ds_error_win), "error\tIllegal template name \"../earth\"\n");
    }
}

TEST_F(texture_designer, no_texture_is_saved_that_star_systems_could_not_name) {
    load("my green", at_start);
    EXPECT_TRUE(ds_error_win->hidden) << "one from before still loads";
    const std::string path = "textures/templates/temp_my green.tmp", before = read_text(path);
    use(LAYER1, {"1:22=3"});
    use(FILES, {"0:102"});
    EXPECT_NE(scene_list_error(*ds_error_win).find("has a blank"), std::string::npos);
    EXPECT_TRUE(read_text(path) == before);
}

TEST_F(texture_designer, a_file_takes_the_size_of_the_designer_and_its_own_name) {
    for (const auto& [edge, frequency] : {std::pair{256, 0.1f}, {4'096, 1.0f}}) {
        TXT_template t = at_start;
        strcpy(t.name, "original");
        for (TXT_layer& layer : t.layers) layer.width = layer.height = uint32_t(edge);
        t.layers[0].settings.frequency = 0.2f;
        load("copy", t);
        EXPECT_STREQ(tx_work_temp.name, "copy");
        EXPECT_EQ(layer1.frequency, frequency);
        use(LAYER1, {NOISE});
        const auto picture = picture_of(layer1);
        use(FILES, {"0:104"});
        use(LAYER1, {NOISE});
        EXPECT_TRUE(picture_of(layer1) == picture && picture.size() == 512 * 512) << edge;
    }
}

TEST_F(texture_designer, small_pictures_are_enlarged_and_those_of_the_world_cleared) {
    use("TEXTURE 2", {NOISE});
    use(BLEND, {"1:0"});
    use(FILES, {"0:105"});
    const auto picture = picture_of(layer1);
    for (size_t i = 0; i < picture.size(); ++i)
        ASSERT_EQ(picture[i], picture[i / 2'048 * 2'048 + i % 512 / 4 * 4]);
    ASSERT_NE(picture.back(), 0u);

    TXT_template world;
    txut_make_plain_template(world, "world", 0x101010, 0xffffff);
    txut_create_text_map(world, bm_textures[106], 1);
    scene_run_frames(1);
    EXPECT_TRUE(is_black(layer1));
    EXPECT_FALSE(is_black(tx_text_generators[2]));
}

TEST_F(texture_designer, the_sphere_wears_the_layer_that_is_applied) {
    const auto count_blue = [this] {
        hand.key(SDL_SCANCODE_N);
        return std::ranges::count_if(picture_part(350, 250, 450, 350),
                                     [](uint32_t pixel) { return (pixel & 255) > (pixel >> 16 & 255) + 40; });
    };
    txut_fill_image(*layer1.image, 0);
    use(BLEND, {"1:100"});
    use(LAYER1, {NOISE});
    EXPECT_LT(count_blue(), 100);  // the pointer
    use(BLEND, {"1:0", "1:100"});
    EXPECT_GT(count_blue(), 3'000);
    EXPECT_EQ(scene_find_designer_window(BLEND).panes[0].data, &layer1) << "its window shows the same";
}
