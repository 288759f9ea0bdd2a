// model.h: the kit for the game's model files. x is right, -y up, +z forward; models of building parts stand
// with -z up.
//
// A model is a list of vertices and faces. Solids are made of rings: closed lines of corners, one behind the
// other, with a skin between them and a lid on either end.
#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "content.h"
#include "pictures/picture.h"

struct Point {
    double x, y, z;
};

struct Model_face {
    std::vector<int> corners;                 // 3 or 4, from 0
    std::vector<std::pair<int, int>> texels;  // u, v of each
};

struct Model {
    const char* texture;  // below textures/
    std::vector<Point> vertices;
    std::vector<Model_face> faces;
    bool two_sided = false;
};

// Ends the program with a message when the game couldn't read the model.
void write_model(const std::string& path, const Model& model);
// A job that writes objects/NAME.txt.
void add_model(std::vector<Job>& jobs, const std::string& name, std::function<Model()> make);

// ---- solids
using Ring = std::vector<Point>;
Ring rectangle_ring(double x, double y, double z);  // four corners at ±x, ±y
Ring polygon_ring(int corners, double radius_x, double radius_y, double z);
// For solids that grow along another axis: each point (x, y, z) becomes (x, z, y).
std::vector<Ring> swap_y_and_z(std::vector<Ring> rings);

void add_faces(Model& model, const std::vector<std::vector<int>>& faces);  // corners only; texels come later
// Puts rings of equally many corners behind each other and closes both ends. A ring of one corner is a tip.
// Each side shows the cell's whole width, its height runs from the first ring to the last; lids show the
// whole cell.
void add_solid(Model& model, const std::vector<Ring>& rings, Cell cell);
// Lays the texels over the whole model, seen along that axis: 'x', 'y' or 'z'.
void project_texels(Model& model, char axis, Cell cell);
// Gives faces that meet at more than 40 degrees corners of their own, so that the light doesn't run round the
// edge. New vertices follow the old ones.
void split_sharp_edges(Model& model);
// Scales each axis so that its greatest distance from 0 becomes exactly 1.
void fit_to_unit_size(Model& model);
void swap_vertices(Model& model, int a, int b);  // for those that the game knows by number

// ---- profiles: lines that the game turns around the z axis
enum Profile_kind {
    SOLID,        // its ends lie on the axis
    HOLLOW,       // a ring: inner front, outer front, outer rear, inner rear
    STYLED_ENDS,  // a hull: both ends show the panel of the ship's style
    CONTAINER,    // cargo: its edges show the strip for edges
    EDGES,        // nothing but that strip
};
// Points are "r:d": distance from the axis and depth behind the front end, in hundredths.
Model make_profile(const char* texture, Cell cell, const std::string& points, Profile_kind kind = SOLID);

// ---- the files, by what they are for
void add_profiles(std::vector<Job>& jobs);
void add_ship_models(std::vector<Job>& jobs);
void add_structure_models(std::vector<Job>& jobs);
void add_weapon_models(std::vector<Job>& jobs);
void add_plant_models(std::vector<Job>& jobs);
void add_animal_models(std::vector<Job>& jobs);
