// model.h: the tools that make the game's model files. In models of ships, weapons, plants and animals, x
// points right, -y up and +z forwards. In most parts of buildings, -z is up.
//
// A solid is made of cross-sections, closed lines of corners at several places along its axis; add_solid
// connects them with faces and closes both ends.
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
    std::vector<int> corners;  // 3 or 4 indices into the model's vertices, counted from 0
    // For each corner, the column and row of the texture that it shows
    std::vector<std::pair<int, int>> texels;
};

struct Model {
    const char* texture;  // file name below textures/
    std::vector<Point> vertices;
    std::vector<Model_face> faces;
    bool two_sided = false;
};

// Ends the program if the model is too large or has a fault.
void write_model(const std::string& path, const Model& model);
// Adds a job that writes the model to objects/NAME.txt.
void add_model(std::vector<Job>& jobs, const std::string& name, std::function<Model()> make);

// ---- solids
// The corners of a solid at one place along its axis, in order around it
using Cross_section = std::vector<Point>;
Cross_section rectangle_section(double x, double y, double z);  // from -x to x and from -y to y
Cross_section polygon_section(int corners, double radius_x, double radius_y, double z);
// Swaps y and z of all points, so that a solid that was laid out along z stands along y.
std::vector<Cross_section> swap_y_and_z(std::vector<Cross_section> sections);

// Adds faces with these corners. The caller then chooses which part of the texture they show, for example
// with project_texels.
void add_faces(Model& model, const std::vector<std::vector<int>>& faces);
// Connects the cross-sections, which have the same number of corners, and closes both ends. A cross-section
// of one corner makes a pointed end. Each side and each end of the solid shows the whole rectangle `cell` of
// the texture. On the sides, the top of the rectangle is at the first cross-section.
void add_solid(Model& model, const std::vector<Cross_section>& sections, Cell cell);
// Lays `cell`, a rectangle of the texture, over the whole model, as seen along the axis 'x', 'y' or 'z'.
void project_texels(Model& model, char axis, Cell cell);
// Gives separate vertices to faces that meet at more than 40 degrees. Otherwise the game would light the edge
// between them as if it were round. The new vertices come after the old ones.
void split_sharp_edges(Model& model);
// Scales the model along each axis so that its greatest distance from 0 is exactly 1. An axis along which the
// model is flat stays at 0.
void fit_to_unit_size(Model& model);
// Swaps two vertices in the list, for models in which the game finds a vertex by its number.
void swap_vertices(Model& model, int a, int b);

// ---- profiles: lines that the game turns around the z axis to make a solid. The solid shows a rectangle of
// the texture: its `cell`.
enum Profile_kind {
    SOLID,   // a closed solid: the profile begins and ends on the axis
    HOLLOW,  // a tube with thick walls: four points, inner front, outer front, outer rear and inner rear
    // a ship's hull, whose two ends show a panel in the style of its makers, human or alien
    STYLED_ENDS,
    CONTAINER,  // a cargo container, whose slanting edges show a strip of metal
    EDGES,      // a strap around a container: all faces of the strap look like a container's edges
};
// Makes one segment of the solid, like a slice of an orange; the game builds the whole solid from it.
// `points` are written as "r:d": distance from the axis and distance behind the front end, both in hundredths
// of the solid's size. In "r:d:h", h is the height in `cell` that the point shows, in hundredths from its
// top. Without it, the lengths of the faces decide; hollow tubes ignore it.
Model make_profile(const char* texture, Cell cell, const std::string& points, Profile_kind kind = SOLID);

// ---- These functions add the models of one kind of object each.
void add_profiles(std::vector<Job>& jobs);
void add_ship_models(std::vector<Job>& jobs);
void add_structure_models(std::vector<Job>& jobs);
void add_weapon_models(std::vector<Job>& jobs);
void add_plant_models(std::vector<Job>& jobs);
void add_animal_models(std::vector<Job>& jobs);
