// The designers of stations, buildings, trees and animals (the screens on which the player designs them),
// used in the running game.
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
#include "support/control_words.h"
#include "support/files.h"
#include "support/own_game.h"
#include "support/picture.h"

using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

// Controls are written as "PANE:CONTROL": "0:1" is control 1 in pane 0 of the window. These are the buttons
// of the window ANIMATION, and then its controls that have a value. RUN starts and stops the animation.
// EXPAND spreads the key frames over EXPAND_TO frames.
constexpr const char *SAVE = "0:1", *LOAD = "0:2", *ADD = "0:3", *NEXT = "0:5", *RUN = "0:13",
                     *EXPAND = "0:15", *UNDO = "0:16";
constexpr const char *NAME = "0:0", *FRAME = "0:10", *FRAME_COUNT = "0:11", *EXPAND_TO = "0:17";
// Two controls of the window ANIMATION that set an angle, in thousandths of a degree: the X angle of the
// first joint, and the Z angle of the last joint.
constexpr const char *FIRST_ANGLE = "0:30", *LAST_ANGLE = "0:65";
constexpr int LAST_JOINT = 11;
// Controls in the main windows of the station designer, the tree designer and the animal designer, as
// "PANE:CONTROL".
constexpr const char *STATION_TYPE = "0:0", *STATION_SKIN = "0:10", *APPLY = "0:20";
constexpr const char *TREE_TYPE = "0:10", *LOW_DETAIL = "0:21", *MEDIUM_DETAIL = "0:22", *STILL_VIEW = "1:15";
constexpr const char *ANIMAL_TYPE = "0:10", *WALK = "0:31", *FLY = "0:32";

struct model_designers : testing::Test {
    static inline Own_game* game;
    Hand hand{[] { scene_run_frames(1); }};

    static void SetUpTestSuite() {
        game = new Own_game;
        scene_remove_other_ships();
    }
    static void TearDownTestSuite() { delete game; }
    void SetUp() override { sc_screen_mode = sc_det_docked_screen_mode(); }

    // Uses these controls of a window: "PANE:COMPONENT" presses one, "PANE:COMPONENT=VALUE" sets it.
    static void use(const char* window, std::initializer_list<std::string> words) {
        for (const std::string& word : words)
            ASSERT_TRUE(scene_use_control(scene_find_designer_window(window), word));
    }
    // Closes the error window and returns its text, or "" if it wasn't open.
    static std::string take_error() {
        const std::string error = scene_list_error(*ds_error_win);
        ds_error_win->hidden = 1;
        return error;
    }
    // Draws only the model, not the designer's windows. Returns the picture without the line of text at the
    // top.
    static std::vector<uint32_t> draw_model() {
        ds_draw_scene();
        return picture_part(0, 20, d3d_screen_width, d3d_screen_height);
    }
    static bool shows_a_model() {  // whether more than a few pixels aren't black
        return std::ranges::count_if(draw_model(), [](uint32_t pixel) { return pixel != 0; }) > 200;
    }
    // Makes an animation with four key frames. The X angle of the first joint is 1,000 in the first frame,
    // 2,000 in the second and so on, so that a test can recognise the frames. The Z angle of the last joint
    // is 77 in all four frames, because the button NEXT copies all angles of a frame into the next one.
    static void edit_four_key_frames() {
        ds_enter(SC_ANIMAL_DESIGNER);
        sdan_edit_animation = {};
        use("ANIMATION",
            {set(FRAME, 0), set(FRAME_COUNT, 4), set(FIRST_ANGLE, 1000), set(LAST_ANGLE, 77), NEXT,
             set(FIRST_ANGLE, 2000), NEXT, set(FIRST_ANGLE, 3000), NEXT, set(FIRST_ANGLE, 4000)});
    }
    // Returns whether the designer is editing this animation.
    static bool equals_edited(const SDANT_animation& animation) {
        return !memcmp(&animation, &sdan_edit_animation, sizeof animation);
    }
};

// Presses F7 and F10 twice each. The designers of buildings and animals have no key: the player presses F9
// for the design screen, and chooses them from its menu.
TEST_F(model_designers, are_opened_by_keys_and_menu_and_only_f7_also_closes) {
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
        hand.click(150, 8);  // the menu DESIGNERS
        hand.click(150, y);  // one of its entries
        EXPECT_EQ(sc_screen_mode, mode);
    }
}

TEST_F(model_designers, show_every_type_of_model_completely) {
    const struct {
        uint32_t mode;
        const char *window, *slider;  // `slider` chooses the type of model: "0:10=" is control 10 in pane 0
        int types;                    // number of types
    } designers[] = {{SC_STATION_DESIGNER, "MAIN", "0:0=", 10},
                     {SC_BUILDING_DESIGNER, "MAIN", "0:0=", 39},
                     {SC_VEGETATION_DESIGNER, "MAIN", "0:10=", 10},
                     {SC_ANIMAL_DESIGNER, "MAIN WINDOW", "0:10=", 6}};
    for (const auto& d : designers) {
        ds_enter(d.mode);
        for (int type = 0; type < d.types; ++type) {
            use(d.window, {d.slider + std::to_string(type)});
            ds_enter(d.mode);  // builds the new type
            EXPECT_TRUE(shows_a_model()) << "mode " << d.mode << ", type " << type;
            // No pixel of the model may be in the first or last row of the picture.
            for (const int y : {0, d3d_screen_height - 1})
                EXPECT_THAT(picture_part(0, y, d3d_screen_width, y + 1), testing::Each(0))
                    << "mode " << d.mode << ", type " << type;
        }
    }
}

// The window has more controls than fit into it.
TEST_F(model_designers, the_last_joint_of_an_animal_can_be_scrolled_to_and_changed) {
    ds_enter(SC_ANIMAL_DESIGNER);
    WNT_win& win = scene_find_designer_window("ANIMATION");
    wn_show_window(win);
    use("ANIMATION", {set(FRAME, 3), set(LAST_ANGLE, 0)});
    int x, y;
    ASSERT_TRUE(scene_reach_control(win, 0, 65, x, y));
    hand.click(x + 60, y);  // to the right of the slider's middle
    EXPECT_GT(sdan_edit_animation.frames[3].joints[LAST_JOINT].z, 0);
}

// A tree has a model for each level of detail. The test deletes the model for LOW, and later the models of a
// building.
TEST_F(model_designers, draw_nothing_if_there_is_no_model) {
    ds_enter(SC_VEGETATION_DESIGNER);
    use("MAIN", {LOW_DETAIL});
    VET_lod& low = vewn_tree.lods[2];  // level 2 is LOW
    sp_release_model(low.poly_index);
    low.poly_index = INT_NO_MODEL;
    EXPECT_FALSE(shows_a_model());
    use("MAIN", {MEDIUM_DETAIL});
    EXPECT_TRUE(shows_a_model());

    ds_enter(SC_BUILDING_DESIGNER);
    SDBDT_building& building = sdbd_build_db[sdbd_design_type];
    const SDBDT_building before = std::exchange(building, {});
    EXPECT_FALSE(shows_a_model());
    building = before;
}

// The designer begins with a skin that the star system's stations have. The player can choose another skin,
// which must not change the skin of real stations.
TEST_F(model_designers, a_station_changes_only_on_apply_and_has_its_own_skin) {
    ds_enter(SC_STATION_DESIGNER);
    const BMT_texture& designed = bm_textures[sdst_design_station.texture];
    const BMT_texture& in_world = bm_textures[BM_STATION_SKIN_SLOT];
    const std::string worlds_skin = in_world.path;
    EXPECT_EQ(designed.path, worlds_skin);
    // A station of type 2 has one ring, and one of type 4 has three.
    use("MAIN", {set(STATION_TYPE, 2), APPLY, set(STATION_TYPE, 4)});
    EXPECT_EQ(sdst_design_station.ring_count, 1);
    use("MAIN", {APPLY});
    EXPECT_EQ(sdst_design_station.ring_count, 3);

    const int other_skin = worlds_skin == sdst_texture_names[0] ? 1 : 0;
    use("MAIN", {set(STATION_SKIN, other_skin)});
    ds_enter(SC_STATION_DESIGNER);  // opening the designer again must keep the chosen skin
    EXPECT_STREQ(designed.path, sdst_texture_names[other_skin]);
    EXPECT_EQ(in_world.path, worlds_skin);

    // While the file of skin 2 is missing, this skin can't be chosen.
    const std::string before = designed.path, missing = sdst_texture_names[2];
    fs::rename(missing, "aside");
    use("MAIN", {set(STATION_SKIN, 2)});
    fs::rename("aside", missing);
    EXPECT_THAT(take_error(), HasSubstr("Unable to open File"));
    EXPECT_EQ(designed.path, before);
}

TEST_F(model_designers, tree_and_animal_are_kept_while_the_game_makes_others) {
    // Makes plants and an animal, as the game does for a planet with life, and deletes them again.
    const auto visit_planet = [] {
        constexpr int STAR = 71'683, BODY = 2;  // Hipparcos number and body number of a planet with life
        ve_create_planet_vegetation(STAR, BODY, ve_planet_vegetation);
        sdan_create_planet_animal(STAR, BODY, SDAN_FIRST_FLIER, sdan_animal_db.designs[0]);
        ve_init_planet_vegetation_db(ve_planet_vegetation);
        sdan_clear_animal_db(sdan_animal_db);
    };
    ds_enter(SC_VEGETATION_DESIGNER);
    use("MAIN", {set(TREE_TYPE, 7), STILL_VIEW});  // the tree must not turn, so that pictures can be compared
    const std::string report = vewn_windows[0]->panes[2].text;
    std::vector<uint32_t> before = draw_model();
    visit_planet();
    EXPECT_TRUE(draw_model() == before);
    EXPECT_EQ(vewn_tree.param.tree_type, 7);
    EXPECT_EQ(vewn_windows[0]->panes[2].text, report);
    use("MAIN", {set(TREE_TYPE, 7)});
    EXPECT_FALSE(draw_model() == before) << "choosing the same type again makes another tree";

    ds_enter(SC_ANIMAL_DESIGNER);
    use("MAIN WINDOW", {set(ANIMAL_TYPE, SDAN_INSECT)});
    EXPECT_EQ(sdan_designer_animal.animal.type, SDAN_INSECT);
    before = draw_model();
    visit_planet();
    ds_enter(SC_ANIMAL_DESIGNER);  // opening the designer again must keep the animal, too
    EXPECT_TRUE(draw_model() == before);
}

// Plays the last two frames of a walk. Then the animation must begin again at frame 0.
TEST_F(model_designers, the_animation_runs_through_the_frames_of_the_chosen_motion) {
    edit_four_key_frames();
    use("MAIN WINDOW", {set(ANIMAL_TYPE, SDAN_HOOFED), WALK});
    const SDANT_animal& animal = sdan_designer_animal.animal;
    const SDANT_animation* walk = animal.motions[SDAN_WALK].animations[SDAN_BACK_LIMBS];
    EXPECT_EQ(animal.states[SDAN_BACK_LIMBS].animation, walk);
    use("ANIMATION", {set(FRAME, walk->frame_count - 2), RUN});  // the last frame but one
    EXPECT_EQ(sdan_anim_frame, walk->frame_count - 1) << "using a control also runs a frame of the game";
    scene_run_frames(1);
    EXPECT_EQ(sdan_anim_frame, 0);
    use("ANIMATION", {RUN});         // pressed again, RUN stops the animation
    constexpr int LAST_FRAME = 999;  // the designer has 1,000 frames, also if the animation is shorter
    use("ANIMATION", {set(FRAME, LAST_FRAME), NEXT});
    EXPECT_EQ(sdan_anim_frame, LAST_FRAME) << "no frame follows, so NEXT does nothing";
}

// Runs the animation until a later frame than 0 is shown, and then changes one angle. The other angles of the
// shown frame must stay as they are, and not become those of frame 0.
TEST_F(model_designers, changed_angles_belong_to_the_frame_that_is_shown) {
    edit_four_key_frames();
    use("MAIN WINDOW", {set(ANIMAL_TYPE, SDAN_HOOFED), WALK});
    use("ANIMATION", {set(FRAME, 0), RUN});
    scene_run_frames(1);
    use("ANIMATION", {RUN});  // stops
    ASSERT_GT(sdan_anim_frame, 0u);
    ASSERT_LT(sdan_anim_frame, 4u);
    // edit_four_key_frames has set the first joint to 1,000 in frame 0, 2,000 in frame 1 and so on.
    const int angle = 1'000 * int(sdan_anim_frame + 1);
    EXPECT_EQ(sdan_edit_frame.joints[0].x, angle);
    use("ANIMATION", {set(LAST_ANGLE, 5)});
    EXPECT_EQ(sdan_edit_animation.frames[sdan_anim_frame].joints[0].x, angle);
}

// The button EXPAND spreads four key frames over 40 frames: 0, 10, 20 and 30 are the key frames, and the
// frames in between lead from each pose to the next. The last frames lead back to the first pose, which is
// stored again as frame 40. UNDO brings the four key frames back.
TEST_F(model_designers, key_frames_can_be_expanded_saved_and_loaded_again) {
    edit_four_key_frames();
    const auto keys = std::make_unique<SDANT_animation>(sdan_edit_animation);
    use("ANIMATION", {UNDO});
    EXPECT_TRUE(equals_edited(*keys)) << "there is nothing to undo";

    use("ANIMATION", {set(EXPAND_TO, 40), EXPAND});
    EXPECT_EQ(sdan_edit_animation.frame_count, 40);
    for (const auto& [frame, angle] :
         {std::pair{0, 1'000}, {5, 1'500}, {10, 2'000}, {20, 3'000}, {30, 4'000}, {40, 1'000}}) {
        use("ANIMATION", {set(FRAME, frame)});
        EXPECT_EQ(sdan_edit_frame.joints[0].x, angle) << frame;
        EXPECT_EQ(sdan_edit_frame.joints[LAST_JOINT].z, 77) << "this angle is the same in all key frames";
    }
    const auto expanded = std::make_unique<SDANT_animation>(sdan_edit_animation);
    use("ANIMATION", {set(NAME, "expanded"), SAVE, UNDO});
    EXPECT_TRUE(equals_edited(*keys));
    use("ANIMATION", {ADD});  // appends the file's 40 frames to the four key frames
    EXPECT_EQ(sdan_edit_animation.frame_count, 44);
    use("ANIMATION", {LOAD});
    EXPECT_TRUE(equals_edited(*expanded));
    EXPECT_EQ(take_error(), "");
}

// The game moves the wings of some flying animals by the animation "wing_fly1".
TEST_F(model_designers, an_animation_saved_under_a_name_of_the_game_is_played_after_a_restart) {
    edit_four_key_frames();
    use("ANIMATION", {set(EXPAND_TO, 40), EXPAND, set(NAME, "wing_fly1"), SAVE});
    EXPECT_EQ(take_error(), "");
    use("MAIN WINDOW", {set(ANIMAL_TYPE, SDAN_LONG_FLIER), FLY});
    const SDANT_animation& played = *sdan_designer_animal.animal.states[SDAN_WINGS].animation;
    EXPECT_FALSE(equals_edited(played));
    sdan_load_animations();  // the next start of the game does this
    EXPECT_TRUE(equals_edited(played));
}

TEST_F(model_designers, a_file_that_cannot_be_read_or_written_is_reported_and_loses_no_work) {
    edit_four_key_frames();
    write_text("animations/sdan_short.anim", std::string(100, 1));  // too short for an animation
    // Saving the animation "none" must fail, and its old file must stay: this folder takes the name of the
    // temporary file that the game writes first.
    fs::create_directory(sy_temporary_path("animations/sdan_none.anim"));
    const std::string old_file = read_text("animations/sdan_none.anim");
    const struct {
        const char *name, *button, *message;
        uint32_t frames = 4;  // length of the edited animation, at most 1,000
    } cases[] = {
        {"", SAVE, "Invalid animation name"},
        {"a/b", SAVE, "Invalid animation name"},
        {".a", LOAD, "Invalid animation name"},
        {"a\\b", ADD, "Invalid animation name"},
        {"missing", LOAD, "Unable to open File"},
        {"short", LOAD, "Error loading File"},
        {"short", ADD, "Error loading File"},
        {"bk_leg_walk1", ADD, "No room", 999},  // the file has several frames, but only one more fits
        {"none", SAVE, "1 to 1000 frames, not 0", 0},
        {"none", SAVE, "Unable to open File"},
    };
    for (const auto& c : cases) {
        sdan_edit_animation.frame_count = c.frames;
        const auto before = std::make_unique<SDANT_animation>(sdan_edit_animation);
        use("ANIMATION", {set(NAME, c.name), c.button});
        EXPECT_THAT(take_error(), HasSubstr(c.message)) << c.name;
        EXPECT_TRUE(equals_edited(*before)) << c.name;
    }
    EXPECT_TRUE(read_text("animations/sdan_none.anim") == old_file);
}

}  // namespace
