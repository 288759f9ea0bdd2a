// The designers of stations, buildings, trees and animals, played through the frame loop.
#include <gmock/gmock.h>

#include <cstring>
#include <memory>

#include "base/system.h"
#include "designers/animal_designer.h"
#include "designers/building_designer.h"
#include "designers/designers.h"
#include "designers/station_designer.h"
#include "designers/tree_designer.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "life/plants/vegetation.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/designers.h"
#include "scenes/hand.h"
#include "screens/screen.h"
#include "structures/buildings/building.h"
#include "structures/station/station_design.h"
#include "support/files.h"
#include "support/own_game.h"
#include "support/picture.h"

using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

struct model_designers : testing::Test {
    static inline Own_game* game;
    Hand hand{[] { scene_run_frames(1); }};

    static void SetUpTestSuite() {
        game = new Own_game;
        scene_remove_other_ships();
    }
    static void TearDownTestSuite() { delete game; }
    void SetUp() override { sc_screen_mode = sc_det_docked_screen_mode(); }

    static void use(const char* window, std::initializer_list<std::string> words) {
        for (const std::string& word : words)
            ASSERT_TRUE(scene_use_control(scene_find_designer_window(window), word));
    }
    static std::string take_error() {
        const std::string error = scene_list_error(*ds_error_win);
        ds_error_win->hidden = 1;
        return error;
    }
    static std::vector<uint32_t> draw_model() {  // without windows, below the text
        ds_draw_scene();
        return picture_part(0, 20, d3d_screen_width, d3d_screen_height);
    }
    static bool shows_a_model() {
        return std::ranges::count_if(draw_model(), [](uint32_t pixel) { return pixel != 0; }) > 200;
    }
    // Each key frame tells its number in the first angle.
    static void edit_four_key_frames() {
        ds_enter(SC_ANIMAL_DESIGNER);
        sdan_edit_animation = {};
        use("ANIMATION", {"0:10=0", "0:11=4", "0:30=1000", "0:65=77", "0:5", "0:30=2000", "0:5", "0:30=3000",
                          "0:5", "0:30=4000"});
    }
    static bool is_edited(const SDANT_animation& block) {
        return !memcmp(&block, &sdan_edit_animation, sizeof block);
    }
};

TEST_F(model_designers, keys_and_the_menu_lead_in_and_only_f7_back) {
    const struct {
        SDL_Scancode key;
        uint32_t mode;
    } keys[] = {{SDL_SCANCODE_F7, SC_STATION_DESIGNER},
                {SDL_SCANCODE_F7, sc_det_docked_screen_mode()},
                {SDL_SCANCODE_F10, SC_VEGETATION_DESIGNER},
                {SDL_SCANCODE_F10, SC_VEGETATION_DESIGNER}};
    for (const auto [key, mode] : keys) {
        hand.key(key);
        EXPECT_EQ(sc_screen_mode, mode);
    }
    for (const auto& [y, mode] : {std::pair{43, SC_BUILDING_DESIGNER}, {59, SC_ANIMAL_DESIGNER}}) {
        hand.key(SDL_SCANCODE_F9);
        hand.click(150, 8);
        hand.click(150, y);
        EXPECT_EQ(sc_screen_mode, mode);
    }
}

TEST_F(model_designers, each_type_is_seen_whole) {
    const struct {
        uint32_t mode;
        const char *window, *slider;
        int types;
    } designers[] = {{SC_STATION_DESIGNER, "MAIN", "0:0=", 10},
                     {SC_BUILDING_DESIGNER, "MAIN", "0:0=", 39},
                     {SC_VEGETATION_DESIGNER, "MAIN", "0:10=", 10},
                     {SC_ANIMAL_DESIGNER, "MAIN WINDOW", "0:10=", 6}};
    for (const auto& d : designers) {
        ds_enter(d.mode);
        for (int type = 0; type < d.types; ++type) {
            use(d.window, {d.slider + std::to_string(type)});
            ds_enter(d.mode);
            EXPECT_TRUE(shows_a_model()) << "mode " << d.mode << ", type " << type;
            for (const int y : {0, d3d_screen_height - 1})
                EXPECT_THAT(picture_part(0, y, d3d_screen_width, y + 1), testing::Each(0))
                    << "mode " << d.mode << ", type " << type;
        }
    }
}

TEST_F(model_designers, the_last_joint_can_be_scrolled_to_and_clicked) {
    ds_enter(SC_ANIMAL_DESIGNER);
    WNT_win& win = scene_find_designer_window("ANIMATION");
    wn_show_window(win);
    use("ANIMATION", {"0:10=3", "0:65=0"});
    int x, y;
    ASSERT_TRUE(scene_reach_control(win, 0, 65, x, y));
    hand.click(x + 60, y);
    EXPECT_GT(sdan_edit_animation.frames[3].joints[11].z, 0);
}

TEST_F(model_designers, without_a_model_nothing_is_drawn) {
    ds_enter(SC_VEGETATION_DESIGNER);
    use("MAIN", {"0:21"});  // LOW
    sp_release_model(vewn_tree.lods[2].poly_index);
    vewn_tree.lods[2].poly_index = INT_NO_MODEL;
    EXPECT_FALSE(shows_a_model());
    use("MAIN", {"0:22"});  // MED
    EXPECT_TRUE(shows_a_model());

    ds_enter(SC_BUILDING_DESIGNER);
    SDBDT_building& building = sdbd_build_db[sdbd_design_type];
    const SDBDT_building before = std::exchange(building, {});
    EXPECT_FALSE(shows_a_model());
    building = before;
}

TEST_F(model_designers, a_station_waits_for_apply_and_wears_a_skin_of_its_own) {
    ds_enter(SC_STATION_DESIGNER);
    const BMT_texture &own = bm_textures[sdst_design_station.texture],
                      &first = bm_textures[BM_STATION_SKIN_SLOT];
    const std::string of_the_world = first.path;
    EXPECT_EQ(own.path, of_the_world);
    use("MAIN", {"0:0=2", "0:20", "0:0=4"});
    EXPECT_EQ(sdst_design_station.ring_count, 1);
    use("MAIN", {"0:20"});
    EXPECT_EQ(sdst_design_station.ring_count, 3);

    const int row = of_the_world == sdst_texture_names[0];
    use("MAIN", {"0:10=" + std::to_string(row)});
    ds_enter(SC_STATION_DESIGNER);
    EXPECT_STREQ(own.path, sdst_texture_names[row]);
    EXPECT_EQ(first.path, of_the_world);

    const std::string worn = own.path, gone = sdst_texture_names[2];
    fs::rename(gone, "aside");
    use("MAIN", {"0:10=2"});
    fs::rename("aside", gone);
    EXPECT_THAT(take_error(), HasSubstr("Unable to open File"));
    EXPECT_EQ(own.path, worn);
}

TEST_F(model_designers, tree_and_animal_stay_while_a_planets_are_made) {
    const auto make_a_planets = [] {
        ve_create_planet_vegetation(71'683, 2, ve_planet_vegetation);
        sdan_create_planet_animal(71'683, 2, SDAN_FIRST_FLIER, sdan_animal_db.designs[0]);
        ve_init_planet_vegetation_db(ve_planet_vegetation);
        sdan_clear_animal_db(sdan_animal_db);
    };
    ds_enter(SC_VEGETATION_DESIGNER);
    use("MAIN", {"0:10=7", "1:15"});
    const std::string report = vewn_windows[0]->panes[2].text;
    std::vector<uint32_t> before = draw_model();
    make_a_planets();
    EXPECT_TRUE(draw_model() == before);
    EXPECT_EQ(vewn_tree.param.tree_type, 7);
    EXPECT_EQ(vewn_windows[0]->panes[2].text, report);
    use("MAIN", {"0:10=7"});
    EXPECT_FALSE(draw_model() == before) << "the same type again gives another tree";

    ds_enter(SC_ANIMAL_DESIGNER);
    use("MAIN WINDOW", {"0:10=3"});
    EXPECT_EQ(sdan_designer_animal.animal.type, SDAN_INSECT);
    before = draw_model();
    make_a_planets();
    ds_enter(SC_ANIMAL_DESIGNER);
    EXPECT_TRUE(draw_model() == before);
}

TEST_F(model_designers, the_sequence_runs_through_the_cycle_of_the_chosen_motion) {
    edit_four_key_frames();
    use("MAIN WINDOW", {"0:10=2", "0:31"});
    const SDANT_animal& animal = sdan_designer_animal.animal;
    const SDANT_animation* walk = animal.motions[SDAN_WALK].animations[SDAN_BACK_LIMBS];
    EXPECT_EQ(animal.states[SDAN_BACK_LIMBS].animation, walk);
    use("ANIMATION", {"0:10=" + std::to_string(walk->frame_count - 2), "0:13"});
    EXPECT_EQ(sdan_anim_frame, walk->frame_count - 1);
    scene_run_frames(1);
    EXPECT_EQ(sdan_anim_frame, 0);
    use("ANIMATION", {"0:13", "0:10=999", "0:5"});
    EXPECT_EQ(sdan_anim_frame, 999);
}

TEST_F(model_designers, the_angles_follow_the_sequence_and_stay_in_their_frames) {
    edit_four_key_frames();
    use("MAIN WINDOW", {"0:10=2", "0:31"});
    use("ANIMATION", {"0:10=0", "0:13"});
    scene_run_frames(1);
    use("ANIMATION", {"0:13"});
    ASSERT_GT(sdan_anim_frame, 0u);
    ASSERT_LT(sdan_anim_frame, 4u);
    const int angle = 1'000 * int(sdan_anim_frame + 1);
    EXPECT_EQ(sdan_edit_frame.joints[0].x, angle);
    use("ANIMATION", {"0:65=5"});
    EXPECT_EQ(sdan_edit_animation.frames[sdan_anim_frame].joints[0].x, angle);
}

TEST_F(model_designers, key_frames_expand_come_back_and_are_played_after_the_next_start) {
    edit_four_key_frames();
    const auto keys = std::make_unique<SDANT_animation>(sdan_edit_animation);
    use("ANIMATION", {"0:16"});
    EXPECT_TRUE(is_edited(*keys)) << "there is nothing to undo yet";

    use("ANIMATION", {"0:17=40", "0:15"});
    EXPECT_EQ(sdan_edit_animation.frame_count, 40);
    for (const auto& [frame, angle] :
         {std::pair{0, 1'000}, {5, 1'500}, {10, 2'000}, {20, 3'000}, {30, 4'000}, {40, 1'000}}) {
        use("ANIMATION", {"0:10=" + std::to_string(frame)});
        EXPECT_EQ(sdan_edit_frame.joints[0].x, angle) << frame;
        EXPECT_EQ(sdan_edit_frame.joints[11].z, 77) << "NEXT carries the pose on";
    }
    const auto expanded = std::make_unique<SDANT_animation>(sdan_edit_animation);
    use("ANIMATION", {"0:0=wing_fly1", "0:1", "0:16"});
    EXPECT_TRUE(is_edited(*keys));
    use("ANIMATION", {"0:3"});
    EXPECT_EQ(sdan_edit_animation.frame_count, 44);
    use("ANIMATION", {"0:2"});
    EXPECT_TRUE(is_edited(*expanded));
    EXPECT_EQ(take_error(), "");

    use("MAIN WINDOW", {"0:10=4", "0:32"});
    const SDANT_animation& played = *sdan_designer_animal.animal.states[SDAN_WINGS].animation;
    EXPECT_FALSE(is_edited(played));
    sdan_load_animations();  // as start-up does
    EXPECT_TRUE(is_edited(played));
}

TEST_F(model_designers, a_file_that_fails_is_told_and_costs_no_work) {
    edit_four_key_frames();
    write_text("animations/sdan_short.anim", std::string(100, 1));
    fs::create_directory(sy_temporary_path("animations/sdan_none.anim"));  // where it would be written first
    const std::string old_file = read_text("animations/sdan_none.anim");
    const struct {
        const char *name, *button, *message;
        uint32_t frames = 4;
    } cases[] = {
        {"", "0:1", "Invalid animation name"},         {"a/b", "0:1", "Invalid animation name"},
        {".a", "0:2", "Invalid animation name"},       {"a\\b", "0:3", "Invalid animation name"},
        {"missing", "0:2", "Unable to open File"},     {"short", "0:2", "Error loading File"},
        {"short", "0:3", "Error loading File"},        {"bk_leg_walk1", "0:3", "No room", 999},
        {"none", "0:1", "1 to 1000 frames, not 0", 0}, {"none", "0:1", "Unable to open File"},
    };
    for (const auto& c : cases) {
        sdan_edit_animation.frame_count = c.frames;
        const auto before = std::make_unique<SDANT_animation>(sdan_edit_animation);
        use("ANIMATION", {std::string("0:0=") + c.name, c.button});
        EXPECT_THAT(take_error(), HasSubstr(c.message)) << c.name;
        EXPECT_TRUE(is_edited(*before)) << c.name;
    }
    EXPECT_TRUE(read_text("animations/sdan_none.anim") == old_file);
}

}  // namespace
