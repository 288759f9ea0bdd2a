// The stage (scenes/stage.h) is an empty part of space, which the commands of a script fill with ships and
// debris. Tests what these commands print and change, and which commands are refused.
#include "support/stage.h"

#include <gmock/gmock.h>

#include "player/screen_camera.h"

struct stage : Stage {};

// Executes these commands for the running game (one in each line) and returns what they print.
static std::string capture_output(const std::string& lines) {
    testing::internal::CaptureStdout();
    EXPECT_TRUE(scene_play(lines));
    return testing::internal::GetCapturedStdout();
}

// Returns the printed line that consists of these fields, which are separated by tabs.
static std::string make_line(const std::vector<std::string>& fields) {
    std::string line;
    for (const std::string& field : fields) line += (line.empty() ? "" : "\t") + field;
    return line + "\n";
}

// The line "print now" prints a line for each object: first the word "now", then the kind of the object and
// what is known about it.
TEST_F(stage, print_lists_ships_components_debris_and_effects) {
    const std::string text = capture_output(
        // In spite of its speed the ship doesn't move, because nobody flies it.
        "ship Tern unarmed at 100 -200 300 turned -90 speed 5  # a comment\n"
        "supply ship 1 with 7 Strategic Metals\n"
        "debris container size 3 at 0 0 900\n"  // contains 40 tons of commodity 1
        "ticks 10\n"
        "print now");
    const std::string NUMBER = "[0-9.]+";  // any number
    const std::string ship = make_line({
        "now", "ship", "1",                   // slot
        "100.0000", "-200.0000", "300.0000",  // position
        NUMBER, "0", NUMBER, "7",             // radius, shield, surface area, mass of the cargo
        "0", "0", "-1", "-1", "-1",           // slots of the nearest ship and of four pieces of debris
    });
    // The next line of the text describes a component of this ship: slot of the ship, index and type of the
    // component.
    const std::string component = "now\tpart\t1\t0\t100\t";
    EXPECT_THAT(text, testing::ContainsRegex("\n" + ship + component));
    const std::string debris = make_line({
        "now", "debris", "0", "13",      // slot and type
        "0.0000", "0.0000", "900.0000",  // position
        NUMBER, "16", "1", "40",         // radius; group, item and units of the cargo
    });
    // There are no sparks, particles and fragments, and no shots. The last number, which may be any, counts
    // pieces of the trails behind engines.
    const std::string effects = make_line({"now", "effects", "0", "0", "0"}),
                      shots = make_line({"now", "shots", "0", "0", "0", NUMBER});
    EXPECT_THAT(text, testing::ContainsRegex("\n" + debris + effects + shots + "$"));
}

// The line "shape" tests a sphere for a collision with a shape (here 1, a box). It prints whether they touch,
// and the position to which the sphere is pushed out. The sphere reaches 3 units deep into the box and is
// pushed by 10 % more than that, from z = 9 to 12.3.
TEST_F(stage, shape_prints_where_a_sphere_is_pushed_out) {
    EXPECT_EQ(capture_output("shape 1 from -10 -10 -10 to 10 10 10 sphere at 0 0 9 radius 2"),
              "shape\t1\t0.0000\t0.0000\t12.3000\n");
}

TEST_F(stage, keys_fly_the_ship_and_clear_restores_the_empty_stage) {
    play(
        "camera at 0 0 -500\n"
        "press = for 10 frames\n"  // accelerates the player's ship
        "ship Tern unarmed at 0 900 0\n"
        "destroy player\n"  // the command "clear" below must repair the ship
        "destroy ship 9\n"  // an empty slot: nothing happens
        "frames 1");
    EXPECT_GT(hwsh_player().object->position.z, 5);
    EXPECT_EQ(sc_camera_pos.z, -500);
    play("clear\nframes 10");
    EXPECT_EQ(mt_vector_length(hwsh_player().object->position), 0);
    EXPECT_EQ(hwsh_player().mode, HWSH_BY_HAND);
    EXPECT_EQ(sc_view_mode, SC_VIEW_COCKPIT);
    EXPECT_FALSE(hwsh_ships[1].object);
}

TEST_F(stage, an_invalid_line_is_refused) {
    const struct {
        const char *line, *fault;
    } cases[] = {
        {"dance", "no such command"},
        {"screen 800 600", "only the first line can set the size of the picture"},
        {"ticks", "no number"},
        {"ticks 1 2", "two numbers"},
        {"destroy", "no ship"},
        {"destroy 1", "no ship"},
        {"destroy ship 500", "the last slot is 499"},
        {"supply player with 1 Sand", "no such good"},
        {"supply player with Food", "no number"},
        {"supply player 1 Food", "no \"with\""},
        {"supply ship 3 with 1 Food", "ship 3 doesn't exist"},
        {"load player with 1 Food", "not a missile"},
        {"arm player with", "no weapon"},
        {"arm player with Food", "not a weapon"},
        {"break component 100 of player", "no such component"},
        {"player Nobody", "no such design"},
        {"player Tern at 0 0", "two coordinates"},
        {"player Tern at 0 0 0 0", "four coordinates"},
        {"player Tern fast 5", "no such word"},
        {"player Tern speed 5 at 0 0 0", "the position must come before the speed"},
        {"debris rock size 8", "the last size is 7"},
        {"debris sand", "no such debris"},
        {"press", "no key"},
        {"press Nothing", "no such key"},
        {"press A for 2", "no \"frames\""},
        {"press A for 2 ticks", "keys are held for frames"},
    };
    for (const auto& c : cases) EXPECT_FALSE(scene_play(c.line)) << c.line << ": " << c.fault;
    EXPECT_TRUE(hwsh_player().object) << "an invalid line has removed the player's ship";
}
