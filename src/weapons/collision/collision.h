// collision.h: finds out whether two objects touch, and where a shot meets a ship.
//
// weapons/collision/ keeps objects from flying through each other. Begin here; collision_pass.h has the
// function that runs in each tick.
//
// In these tests a rock or a piece of debris is a sphere, and a ship is a group of spheres, one for each
// component. Stations and buildings are hollow, and ships can fly into them. So when a ship meets a station
// or building, each part of the structure has a shape of its own, like a box or a tube (SDT_comp_bounds).
#pragma once
#include <cstdint>

#include "base/maths.h"

struct HWSHT_ship;
struct HWSTT_station;
struct INT_d3d_poly_def;
struct SDSHT_ship_comp;
struct SDT_component;

struct COT_collision_object {  // an object as the collision tests see it
    MTT_vector position;
    float radius;
    int32_t x_angle = 0, y_angle = 0, z_angle = 0;
    uint32_t part_count = 0;               // number of parts or components; 0: the object is a single sphere
    const SDT_component* parts = nullptr;  // parts of a station or building; null for a ship
    const SDSHT_ship_comp* comps = nullptr;  // components of a ship; null for a station or building
};
// Describes the ship by its components or, if it is far from the player, as a single sphere.
COT_collision_object co_det_ship_object(const HWSHT_ship& ship);
// The angles of the result are 0, which is right for human stations. Alien stations are turned: set their
// angles if this matters.
COT_collision_object co_det_station_object(const HWSTT_station& station);

// Compares the cubes around two spheres. Cubes that only touch don't overlap.
bool co_det_boxes_overlap(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius);

// ---- spheres
struct COT_bsphere_vert {
    float radius;
    MTT_vector position;  // in the world
    int32_t part;         // index of the part or component; -1: the sphere is the whole object
};
constexpr int CO_MAX_SPHERES = 5'000;
struct COT_sphere_list {
    COT_bsphere_vert* spheres;
    int count;
};
// Two lists that all collision tests share. Each test overwrites them.
extern COT_sphere_list co_vert_list1, co_vert_list2;
void co_init();  // allocates both lists at start-up

// Lists the spheres that stand for an object: one sphere for a whole object without parts, one for each
// intact component of a ship, or the spheres of all parts of a station or building. If the list gets full,
// logs an error and leaves out the rest.
void co_create_bsphere_vert_list(const COT_collision_object& object, COT_sphere_list& list);
// Returns where in the world a collision sphere of a part lies. `sphere` is an index in the part's model.
// Only tests call this.
MTT_vector cobd_det_part_sphere_pos(const COT_collision_object& structure, int part,
                                    const INT_d3d_poly_def& model, int sphere);

struct COT_contact {
    MTT_vector normal;  // unit vector from the first object to the second; 0, 0, 0 if their centres coincide
    // Distance between the surfaces of the two objects, never negative: how deep they overlap, or how wide
    // the gap between them is. There can be a gap because objects also count as colliding if only the cubes
    // around them overlap.
    float depth;
};
bool co_det_object_collision(const COT_collision_object& a, const COT_collision_object& b,
                             COT_contact& contact);
// Writes the deepest contact between a sphere of list a and a sphere of list b. Returns false if there is
// none. Use this to test many objects against a single one, because the spheres of the single object then
// need to be listed only once.
bool co_det_list_collision(const COT_sphere_list& a, const COT_sphere_list& b, COT_contact& contact);

// ---- shots. A ship is hit if a shot meets one of its components. First call co_prep_det_ship_hit, which
// writes a sphere for each component to co_vert_list1. Then test any number of shots on the ship, until
// another collision test overwrites the list. The tests use the cubes around the spheres.
extern COT_collision_object co_collision_probe;  // the ship or station that was prepared last
void co_prep_det_ship_hit(const HWSHT_ship& ship);
void co_prep_det_station_hit(const HWSTT_station& station);  // at present nothing calls this

// The straight line that a shot follows. It begins at `position`, and leads in the direction in which an
// object with these angles points. x and y shift the line sideways and down.
struct COT_shot_line {
    MTT_vector position;
    int32_t x_angle, y_angle, z_angle;
    float x = 0, y = 0;
};
// Returns a point as the shot sees it: x to the right, y down, z ahead.
MTT_vector co_to_shot_frame(const COT_shot_line& shot, const MTT_vector& point);
// Returns whether a shot has met the cube around a sphere in this tick. `centre` is the sphere's centre as
// seen from the shot (co_to_shot_frame), and `distance` is how far the shot has flown in this tick.
bool co_met_this_tick(const MTT_vector& centre, float radius, float distance);
// Finds the nearest intact component that the shot's line meets. `distance` is how far ahead on the line the
// component's centre lies.
bool co_det_ship_2d_hit(const HWSHT_ship& ship, const COT_shot_line& shot, int32_t& component,
                        float& distance);
// Finds an intact component at this point. Only tests call this.
bool co_det_ship_hit(const HWSHT_ship& ship, const MTT_vector& point, int32_t& component);

// ---- ships near a landing point. Both functions also count the ship that is looking for a place.
bool co_det_ship_in_radius(const MTT_vector& point, float radius);
// Returns whether any ship that is landing, landed or taking off uses a landing point within this sphere.
bool co_det_landing_ship_in_radius(const MTT_vector& point, float radius);

// ---- shapes of the parts of stations and buildings (collision_shapes.cpp)
enum : int32_t {   // values of SDT_comp_bounds::kind; ships fly through parts of any other kind
    CO_POINT_BOX,  // a point with three equal coordinates: SDT_comp_bounds::radius
    CO_BOX,        // a box from `low` to `high`
    // The other shapes are round. Their axis is the z axis, turned by the angles of the shape.
    CO_CYLINDER = 4,    // first_size: radius of the cylinder
    CO_TUBE,            // first_size and second_size: inner and outer radius of the tube
    CO_SPINDLE,         // pointed at both ends; first_size: greatest radius, second_size: half the length
    CO_WAISTED_SPINDLE  // same sizes as CO_SPINDLE, but the shape is thinnest in the middle
};
// Moves the probe, a sphere that stands for a ship, out of each part of the structure that it touches. Writes
// the largest of these movements to `correction`, and its length to `depth`. Returns false if the probe
// touches nothing.
bool co_det_structure_collision(const COT_collision_object& structure, COT_collision_object& probe,
                                MTT_vector& correction, float& depth);
