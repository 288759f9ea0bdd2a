// collision.h: whether two things touch, and where a shot meets a ship.
//
// weapons/collision/ keeps things from flying through each other. Begin here; collision_pass.h is what runs
// each tick.
//
// Ships, rocks and debris are spheres, a ship one for each component. Stations and buildings are too hollow
// for that where ships meet them: there each part has a shape, SDT_comp_bounds.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct HWSHT_ship;
struct HWSTT_station;
struct INT_d3d_poly_def;
struct SDSHT_ship_comp;
struct SDT_component;

struct COT_collision_object {
    MTT_vector position;
    float radius;
    int32_t x_angle = 0, y_angle = 0, z_angle = 0;
    uint32_t part_count = 0;                 // 0: it is one sphere
    const SDT_component* parts = nullptr;    // a structure's,
    const SDSHT_ship_comp* comps = nullptr;  // or a ship's
};
// Far from the player a ship is one sphere.
COT_collision_object co_det_ship_object(const HWSHT_ship& ship);
// With its parts as they are turned just now, and so without angles of its own.
COT_collision_object co_det_station_object(const HWSTT_station& station);

// Whether the boxes around two spheres overlap; touching isn't enough.
bool co_det_boxes_overlap(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius);

// ---- spheres
struct COT_bsphere_vert {
    float radius;
    MTT_vector position;  // in the world
    int32_t part;         // -1: the whole object
};
constexpr int CO_MAX_SPHERES = 5'000;
struct COT_sphere_list {
    COT_bsphere_vert* spheres;
    int count;
};
extern COT_sphere_list co_vert_list1, co_vert_list2;  // shared: they hold what was tested last
void co_init();                                       // start-up

void co_create_bsphere_vert_list(const COT_collision_object& object, COT_sphere_list& list);
MTT_vector cobd_det_part_sphere_pos(const COT_collision_object& structure, int part,
                                    const INT_d3d_poly_def& model, int sphere);

struct COT_contact {
    MTT_vector normal;  // from the first object to the second; 0 where their centres are the same
    float depth;
};
bool co_det_object_collision(const COT_collision_object& a, const COT_collision_object& b,
                             COT_contact& contact);
// Its last step, for whoever tests many against one: the deepest of all pairs of spheres.
bool co_det_list_collision(const COT_sphere_list& a, const COT_sphere_list& b, COT_contact& contact);

// ---- shots. A target is prepared once, and may then be asked about until the next test of any kind.
extern COT_collision_object co_collision_probe;
void co_prep_det_ship_hit(const HWSHT_ship& ship);
void co_prep_det_station_hit(const HWSTT_station& station);

struct COT_shot_line {  // runs along the z axis of that frame, through x and y
    MTT_vector position;
    int32_t x_angle, y_angle, z_angle;
    float x = 0, y = 0;
};
MTT_vector co_det_seen(const COT_shot_line& shot, const MTT_vector& point);  // in that frame
// Whether a shot that has come so far in this tick has met the box around what it sees there.
bool co_det_swept(const MTT_vector& seen, float radius, float way);
// The nearest whole component on the line, and how far along it that one's centre lies.
bool co_det_ship_2d_hit(const HWSHT_ship& ship, const COT_shot_line& shot, int32_t& component,
                        float& distance);
bool co_det_ship_hit(const HWSHT_ship& ship, const MTT_vector& point, int32_t& component);

// ---- room to land: whether any ship is in that sphere, or is going to land in it
bool co_det_ship_in_radius(const MTT_vector& point, float radius);
bool co_det_landing_ship_in_radius(const MTT_vector& point, float radius);

// ---- shapes (collision_shapes.cpp)
enum : int32_t {   // SDT_comp_bounds::kind; others are never touched
    CO_POINT_BOX,  // `radius` is both its corners
    CO_BOX,
    CO_CYLINDER = 4,    // of radius first_size, about the z axis of the shape's angles
    CO_TUBE,            // between the radii first_size and second_size
    CO_SPINDLE,         // of radius first_size and half length second_size, pointed at both ends
    CO_WAISTED_SPINDLE  // the same, pointed in the middle
};
// Pushes the probe, a sphere, out of each part that it touches. Tells the largest of these corrections, and
// its length.
bool co_det_structure_collision(const COT_collision_object& structure, COT_collision_object& probe,
                                MTT_vector& correction, float& depth);
