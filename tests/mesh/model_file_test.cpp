// Tests how model files are read: the kinds of faces, and the messages for faulty files.
#include "mesh/model_file.h"

#include <cstring>
#include <fstream>

#include "device/picture/bmp.h"
#include "device/picture/d3d_lib.h"
#include "support/own_folder.h"
#include "support/solid.h"

struct model_file : testing::Test {
    static constexpr int SKIN = 184;  // slot of the texture skin.bmp
    Own_folder folder;
    void SetUp() override {
        d3d_no_window = true;
        strcpy(bm_textures[SKIN].path, "textures/skin.bmp");  // as if this texture were loaded
        bm_texture_count = SKIN + 1;
    }
    // Reads a model file with this text. Returns how many indices the model needs.
    int32_t read(const std::string& text) {
        std::ofstream("m.txt") << text;
        int32_t indices = -1;
        in_read_polygon_file("m.txt", sd_work_poly, indices);
        return indices;
    }
};

// The beginning of a model file. After the name comes a line with the numbers of vertices, faces and bounding
// spheres and a scale, then the vertices of a square. A line with the face must follow.
static const std::string HEAD =
    "# four corners\n\nsquare\n  4 1 0 2.0\n0 0 0\n# in between\n1 0 0\n1 1 0\n0 1 0\n";

// A face is a line of the model file. It begins with the type of the face, a hexadecimal number: 0 with a
// texture, 1 or 2 without, and 80 more if the face is flat. The next number is 1 if the face is two-sided,
// otherwise 0. Then follow six unused fields, the names of two textures, the number of corners, the vertex at
// each corner, and u and v of each corner. Faces without a texture have no texture names, u and v.
TEST_F(model_file, every_kind_of_face_is_read) {
    const std::string UNUSED = " 0 0 0 0 0 0 ";
    const std::string TEXTURES = "skin.bmp skin.bmp ";
    const struct {
        std::string type_and_sides;  // the type of the face, and 1 if the face is two-sided
        std::string rest;            // the end of the line, after the unused fields
        int indices;                 // how many the model needs
        // Expected fields of the face's record.
        int type, flat, kind, two_sided, texture;
        uint32_t last_vertex;
    } cases[] = {
        {"80 0", TEXTURES + "3  0 1 2  0 0  63 0  63 63", 3, 0, 1, 0, 0, SKIN, 2},
        {"80 1", TEXTURES + "3  0 1 2  0 0  63 0  63 63", 6, 0, 1, 0, 1, SKIN, 2},
        {"1\t1", "4  0 1 2 3", 12, 1, 0, 0, 1, 0, 3},
        // Faces of the types 2 and 82 have fields that the game must ignore: here all numbers 0.5, and the
        // two numbers 7.
        {"2 0", "3  0 1 3  0.5 0.5 0.5", 3, 2, 0, 1, 0, 0, 3},
        {"82 0", "4  7 7  0 1 2 3  0.5 0.5 0.5 0.5", 6, 2, 1, 1, 0, 0, 3},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type_and_sides);
        EXPECT_EQ(read(HEAD + c.type_and_sides + UNUSED + c.rest + "\n"), c.indices);
        const SDT_face& face = sd_work_poly.faces[0];
        EXPECT_EQ(face.type, c.type);
        EXPECT_EQ(face.flat, c.flat);
        EXPECT_EQ(face.kind, c.kind);
        EXPECT_EQ(face.two_sided, c.two_sided);
        EXPECT_EQ(face.texture_a, c.texture);
        EXPECT_EQ(face.corners[face.vertex_count - 1], c.last_vertex);
        EXPECT_EQ(face.texels[2].v, c.texture ? 63 : 0);
        EXPECT_EQ(face.normal.z, 1);
    }
    EXPECT_STREQ(sd_work_poly.name, "square");
    EXPECT_EQ(sd_work_poly.vertices[2].x, 2) << "1 in the file, times the scale of 2";
    EXPECT_FLOAT_EQ(sd_work_poly.radius, sqrtf(2 * 2 + 2 * 2));
}

// HEAD, the beginning of the file, says that there is one face, which must follow in line 10. The cases: no
// such line, an unknown type of face, five corners, a vertex that doesn't exist, a missing corner, a missing
// texture, and wrong counts in line 2.
TEST_F(model_file, bad_files_end_the_program_and_name_the_line) {
    const struct {
        std::string text;
        const char* message;
    } cases[] = {
        {HEAD, "File m.txt is too short"},
        {HEAD + "3 0 0 0 0 0 0 0 3 0 1 2\n",
         "Unrecognised Face Type in File: m.txt -> Face No 0 Type 3 \nLine 10 : 3 0 0"},
        {HEAD + "1 0 0 0 0 0 0 0 5 0 1 2 3 0\n",
         "Unrecognised no.of Vertices-5 in Face 0 of File:m.txt\nLine 10 : 1 0 0"},
        {HEAD + "1 0 0 0 0 0 0 0 3 0 1 4\n", "No Vertex 4 in File m.txt\nLine 10"},
        {HEAD + "1 0 0 0 0 0 0 0 3 0 1\n", "Field missing in File m.txt\nLine 10"},
        {HEAD + "0 0 0 0 0 0 0 0 none.bmp none.bmp 3 0 1 2 0 0 1 1 1 0\n",
         "Failed to read textures/none.bmp\nLine 10 : 0 0"},
        {"big\n13001 0 0 1\n", "File m.txt is too large\nLine 2"},
        {"big\n3 1 -1 1\n", "File m.txt is too large\nLine 2"},
    };
    for (const auto& c : cases) EXPECT_EXIT(read(c.text), testing::ExitedWithCode(1), c.message) << c.message;

    // A model may have 301 vertices, but a part (a small piece of a model) only 300.
    std::string many = "many\n301 0 0 1\n";
    for (int i = 0; i < 301; ++i) many += "0 0 0\n";
    EXPECT_EQ(read(many), 0) << "read() returns the number of indices, and a model without faces has none";
    EXPECT_EXIT(sd_read_part_file("m.txt", 0, sd_part_poly_def), testing::ExitedWithCode(1),
                "m.txt is too large");
    read("empty\n0 0 0 1\n");
    EXPECT_EXIT(sd_read_part_file("m.txt", 0, sd_part_poly_def), testing::ExitedWithCode(1),
                "m.txt has no faces");
    EXPECT_EXIT(sd_read_part_file("none.txt", 0, sd_part_poly_def), testing::ExitedWithCode(1),
                "Unable to open File none.txt");
}
