// solar_map_local.h: what the solar-system map consists of, for its drawing, input and windows.
//
// Scales differ: at the scale of the orbits no planet would be seen. So distances shrink most, those of moons
// from their planets less, and bodies least.
#pragma once
#include "galaxy/star_system.h"
#include "render/poly_object.h"

struct RNT_view;

enum SLMPT_kind : uint8_t {
    SLMP_SUN,
    SLMP_BODY,
    SLMP_RINGED_GIANT,
    SLMP_CURRENT_POSITION,  // the player's ship
    SLMP_TARGET_POSITION,   // the ship that is his target
    SLMP_STATION,
};

struct SLMPT_object {
    RNT_poly_object object;  // its place and size on the map
    SLMPT_kind kind;
    int32_t slot;  // number of the body or station, -1 for the positions
    // as last projected
    float depth;
    float screen_radius;  // pixels
    int32_t x, y;
};

// ---- the objects: one for each body, with its number; one for each station; the two positions
constexpr int SLMP_MAX_OBJECTS = 64;
extern SLMPT_object slmp_objects[SLMP_MAX_OBJECTS];
extern int slmp_object_count;
extern SLMPT_object *slmp_pos_marker, *slmp_target_marker;
extern RNT_poly_object slmp_atmos_objects[SL_MAX_BODIES];  // in use: the body has air

constexpr double SLMP_ORBIT_SCALE = 0.0035, SLMP_MOON_SCALE = 0.01;                          // of distances
constexpr float SLMP_SUN_SCALE = 0.0025f, SLMP_GAS_SCALE = 0.01f, SLMP_ROCK_SCALE = 0.023f;  // of models

constexpr int SLMP_ORBIT_VERTICES = 144;  // of a body, for a list of lines
extern D3DT_line_vertex slmp_orbit_vertices[SL_MAX_BODIES * SLMP_ORBIT_VERTICES];
extern int slmp_orbit_vertex_count;

float slmp_det_radius(const SLMPT_object& object);  // of a body, on the map
// Where a ship is as the player sees it: beside the body that it is near, else at its part of the way from
// the sun to the planets.
void slmp_place_ship_marker(int ship, SLMPT_object& marker);

// ---- the camera
extern int32_t slmp_cam_pitch, slmp_cam_yaw;  // thousandths of a degree; a pitch of 0 looks along the orbits
extern MTT_vector slmp_focus;                 // what it circles
extern float slmp_view_dist, slmp_max_view_dist;  // from there
extern MTT_vector slmp_view_pos;                  // follows from all of that
extern float slmp_focal_length;                   // pixels
void slmp_reset_view();                           // all of the system, no body chosen
void slmp_place_camera();

// What lies in front of the camera, farthest first.
extern SLMPT_object* slmp_draw_list[SLMP_MAX_OBJECTS];
extern int slmp_draw_count;
void slmp_project_map_objects();
SLMPT_object* slmp_find_object();  // the nearest body that the pointer is on, null when it is on none

// The vertex of a body under the pointer, for a camera there; -1 none.
int slmp_find_vertex(const PLT_planet& body, const MTT_vector& camera, int32_t pitch, int32_t yaw,
                     const RNT_view& view);
int slmp_find_place();  // the same on the map, of the chosen body; giants with rings have none

void slmp_request_picture(int body);  // its ground in detail, unless it is painted already

// ---- texts on the chosen place
constexpr const char* SLMP_DESTINATION_TEXT = "Selected Autopilot Destination  ";
const char* slmp_det_autopilot_hint();  // what the autopilot key would do, translated

// ---- the window of a body
void slmpwn_create_planet_win();
extern int slmpwn_shown_body;
// The windows took a click in this frame: what they draw looks whether it was meant.
extern bool slmpwn_clicked;
