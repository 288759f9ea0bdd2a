// The stage (scenes/stage.h) is an empty part of space, which the lines of a text fill with ships and debris.
// Tests what these lines print and change, and which lines are refused.
#include "support/stage.h"

#include <gmock/gmock.h>

#include "player/screen_camera.h"

struct stage : Stage {};

// Follows these lines of text and returns what they print.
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
        // Design, weapon grade, position, angles and speed. In spite of its speed the ship doesn't move,
        // because nobody flies it.
        "ship Tern 0  100 -200 300  0 -90000 0  5\n"
        "cargo 1 16 2 7\n"      // ship slot, group of goods, item, units
        "debris 13  0 0 900\n"  // type and position: a container with 40 tons of commodity 1
        "debris 26  0 0 0\n"    // there is no such type, so this line adds nothing
        "ticks 10\n"
        "print now");
    const std::string NUMBER = "[0-9.]+";  // any number
    const std::string ship = make_line({
        "now", "ship", "1",                   // slot
        "100.0000", "-200.0000", "300.0000",  // position
        NUMBER, "0", NUMBER, "7",             // radius, shield, surface area, mass of the cargo
        "0", "0", "-1", "-1", "-1",           // slots of the nearest ship and of four pieces of debris
    });
    // The next line begins with a component of this ship: slot of the ship, index and type of the component.
    const std::string component = "now\tpart\t1\t0\t100\t";
    EXPECT_THAT(text, testing::ContainsRegex("\n" + ship + component));
    const std::string debris = make_line({
        "now", "debris", "0", "13",      // slot and type
        "0.0000", "0.0000", "900.0000",  // position
        NUMBER, "16", "1", "40",         // radius; group, item and units of the cargo
    });
    // There are no sparks, particles and fragments, and no shots. The last number counts pieces of trails.
    const std::string effects = make_line({"now", "effects", "0", "0", "0"}),
                      shots = make_line({"now", "shots", "0", "0", "0", NUMBER});
    EXPECT_THAT(text, testing::ContainsRegex("\n" + debris + effects + shots + "$"));
    // Tests a sphere at (0, 0, 9) with radius 2 against a cube (shape 1) that reaches from -10 to 10 on all
    // axes. They collide: the sphere reaches 3 units deep into the cube. It is pushed out by 10 % more than
    // that, to z = 12.3. Sizes and angles that a plain cube doesn't need are 0.
    EXPECT_EQ(capture_output("shape 1 0 0 0  -10 -10 -10  10 10 10  0 0 0  0 0 0 0 0 0  0 0 0  0 0 9 2"),
              "shape\t1\t0.0000\t0.0000\t12.3000\n");
}

TEST_F(stage, keys_fly_the_ship_and_clear_restores_the_empty_stage) {
    play(
        "camera 0 0 -500\n"
        "key = 1\n"  // holds the key "=" down, which accelerates the player's ship
        "frames 10\n"
        "key = 0\n"
        "ship Tern 0  0 900 0  0 0 0  0\n"  // another ship: design, weapon grade, position, angles and speed
        "destroy 0\n"                       // the player's ship, which "clear" must repair
        "destroy 9\n"                       // an empty slot: nothing happens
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
    // Commodities (group 16) have numbers below EC_COMMODITY_COUNT.
    const std::string unknown_good = "cargo 0 16 " + std::to_string(EC_COMMODITY_COUNT) + " 1";
    for (const char* line :
         {"dance", "screen 800 600", "ticks", "ticks 1 2", "destroy 500", unknown_good.c_str(),
          "cargo 3 16 0 1", "break 0 100", "player Nobody 0 0 0 0 0 0 0 0"})
        EXPECT_FALSE(scene_play(line)) << line;
    EXPECT_TRUE(hwsh_player().object);
}
