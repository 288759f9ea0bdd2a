// The model files in objects/, from which ships, stations, buildings, animals and trees are built. Some files
// only hold the profile of a round body: mesh/cylinder_test tests these.
#include <cstring>
#include <string>
#include <vector>

#include "base/system.h"
#include "device/picture/d3d_lib.h"
#include "mesh/model_file.h"
#include "mesh/vertices.h"
#include "support/solid.h"

static SDT_poly_def part;

// Reads a model file into `part`.
static void read(const std::string& name) {
    d3d_no_window = true;
    sd_read_part_file(("objects/" + name + ".txt").c_str(), 0, part);
}

// Returns a box as text.
static std::string bounds(const SDT_box& b) {
    char text[200];
    snprintf(text, sizeof text, "x %g %g y %g %g z %g %g", b.min_x, b.max_x, b.min_y, b.max_y, b.min_z,
             b.max_z);
    return text;
}

TEST(objects, every_model_file_can_be_read) {
    const std::vector<std::string> files = sy_list_files("objects", "", ".txt");
    EXPECT_EQ(files.size(), 199u) << "a model is missing, or a new one isn't counted here yet";
    for (const std::string& file : files) {
        read(file.substr(0, file.size() - 4));
        EXPECT_LT(part.vertex_count, SD_MAX_PART) << file;
        EXPECT_LT(part.face_count, SD_MAX_PART) << file;
        // A face whose normal has the length 0 has no area, and couldn't be lit.
        for (int i = 0; i < part.face_count; ++i)
            EXPECT_GT(mt_vector_length(part.faces[i].normal), 0.99f)
                << file << " face " << i << " has no area";
    }
}

// Reads a model into `part`, and expects that no face is missing or inside out.
static void expect_closed(const std::string& name) {
    read(name);
    EXPECT_TRUE(faces_outwards(part.vertices, part.faces, part.face_count)) << name;
}

TEST(objects, limbs_and_jaws_of_animals_are_closed) {
    for (const char* name :
         {"animal_foot1", "animal_foot2", "animal_hand1", "animal_rmand1", "animal_lmand1"})
        expect_closed(name);
}

// The game scales these models to the size that it needs. This works only if they have the expected bounds.
TEST(objects, scaled_models_are_closed_and_have_fixed_bounds) {
    const struct {
        const char *names, *bounds;  // model files, and least and greatest x, y and z of each of these models
    } cases[] = {
        {"ship_foot1 ship_foot2", "x -1 1 y -1 0 z 0 1"},
        {"ship_gmount", "x -0.2 0.2 y 0 0.5 z -4 0.4"},
        {"ship_mlaunch", "x -0.15 0.15 y -0.1 0.2 z -1 0.2"},
        {"ship_turret", "x -1 1 y -1 0 z -1 1"},
        {"station_screen1", "x -1 1 y -1 1 z -1 1"},
        {"build_buttress1 build_buttress2 build_buttress3", "x -1 1 y -1 0 z -1 0"},
        {"build_found1 build_found2 build_pylon1", "x -1 1 y -1 1 z -1 0"},
        {"animal_horn1 animal_plate1", "x -1 1 y -1 0 z -1 1"},
        {"animal_reye1 animal_leye1", "x -1 1 y -1 1 z 0 1"},
    };
    for (const auto& c : cases) {
        std::string names = c.names;
        for (char* name = strtok(names.data(), " "); name; name = strtok(nullptr, " ")) {
            expect_closed(name);
            EXPECT_EQ(bounds(sd_det_vertex_bounds(part.vertex_count, part.vertices)), c.bounds) << name;
        }
    }
}

// The game's code uses some vertices by their number, to attach other models to them or to move them.
TEST(objects, vertices_that_the_game_knows_by_number_are_in_their_places) {
    const struct {
        const char* name;
        int vertex;        // number of the vertex, -1 for the last one
        MTT_vector place;  // where it must be
    } cases[] = {
        {"ship_gmount", 4, {0, 0.5f, 0}},
        {"ship_gmount", 5, {0, 0.5f, 0}},
        {"ship_gmount", -1, {0, 0, -4}},
        {"ship_mlaunch", 4, {0, 0.2f, 0}},
        {"ship_mlaunch", -1, {0, 0, -1}},
        {"ship_turret", -1, {0, -1, 0}},
        {"ship_wing1", 8, {1, 0, -0.4f}},
        {"build_earth_a", 0, {1, 1, 1}},
        {"build_earth_b", 2, {-1, -1, 1}},
        {"cylinder8", 0, {0, 0, 0}},
        {"cylinder8", 9, {0, -1, 0}},
        {"cylinder5", 6, {0, -1, 0}},
        {"cylinder1", 4, {0, -1, 0}},
        {"leaf4", 2, {0, 0, 0.67f}},
        {"leaf4_mr", 2, {0, -0.7f, 0.67f}},
        {"leaf4_mr", 3, {0.9f, 0, 0.17f}},
        {"leaf1_mr", 7, {0, 0, 2}},
        {"gun_fin2", 2, {0, 0, -1}},
        {"gun_rear_fin1", 5, {0, -1, -0.85f}},
        {"station_canopy1", 41, {1, 0, -1}},
    };
    for (const auto& c : cases) {
        read(c.name);
        const MTT_vector& v = part.vertices[c.vertex < 0 ? part.vertex_count - 1 : c.vertex];
        EXPECT_NEAR(v.x, c.place.x, 1e-5) << c.name << " " << c.vertex;
        EXPECT_NEAR(v.y, c.place.y, 1e-5) << c.name << " " << c.vertex;
        EXPECT_NEAR(v.z, c.place.z, 1e-5) << c.name << " " << c.vertex;
    }
    // The trunks of trees are stacked cylinders. Each cylinder shows rows 0 to 48 of the bark's texture.
    for (const char* name : {"cylinder8", "cylinder5", "cylinder3", "cylinder2", "cylinder1"}) {
        read(name);
        for (int i = 0; i < part.face_count; ++i)
            for (int k = 0; k < 4; ++k)
                EXPECT_EQ(part.faces[i].texels[k].v, part.vertices[part.faces[i].corners[k]].y < 0 ? 48 : 0)
                    << name;
    }
}

// Lines of the texture that run along a wing would bend if the wing showed as many rows at its narrow tip as
// at the hull.
TEST(objects, wings_show_fewer_rows_of_the_texture_where_they_are_narrower) {
    for (int wing = 1; wing <= 8; ++wing) {
        const std::string name = "ship_wing" + std::to_string(wing);
        read(name);
        constexpr int ENDS = 2;  // the last faces, which close the wing
        for (int i = 0; i < part.face_count - ENDS; ++i) {
            const SDT_face& face = part.faces[i];
            const auto count_rows = [&](int a, int b) { return face.texels[b].v - face.texels[a].v; };
            const auto det_width = [&](int a, int b) {
                return part.vertices[face.corners[b]].z - part.vertices[face.corners[a]].z;
            };
            // The corners 0 and 1 are nearer to the hull than 3 and 2.
            const float expected = float(count_rows(0, 1)) * det_width(3, 2) / det_width(0, 1);
            EXPECT_NEAR(count_rows(3, 2), expected, 1.5f) << name << " face " << i;
        }
    }
}
