// solar_map_local.h: the objects and the camera of the solar-system map, shared by its files.
//
// The map uses several scales, because planets would be invisible at the scale of their orbits. The sun and
// the distances between planets shrink most. Gas giants, and the distances of moons from their planets,
// shrink less, and rocky bodies least.
#pragma once
#include "galaxy/star_system.h"
#include "render/poly_object.h"

struct RNT_view;

enum SLMPT_kind : uint8_t {
    SLMP_SUN,
    SLMP_BODY,
    SLMP_RINGED_GIANT,
    SLMP_CURRENT_POSITION,  // marker of the player's ship
    SLMP_TARGET_POSITION,   // marker of the ship that the player has targeted
    SLMP_STATION,
};

struct SLMPT_object {        // something that the map shows
    RNT_poly_object object;  // position and size on the map
    SLMPT_kind kind;
    int32_t slot;  // body number, or slot of the station; -1 for the marker of a ship
    // Where the object appears on the screen. slmp_project_map_objects computes this in each frame.
    float depth;          // distance ahead of the camera
    float screen_radius;  // pixels
    int32_t x, y;         // middle of the object, pixels
};

// ---- the objects. First come all bodies (the index is the body number), then the stations, and last the
// markers of the player's ship and of the ship that the player has targeted
constexpr int SLMP_MAX_OBJECTS = 64;
extern SLMPT_object slmp_objects[SLMP_MAX_OBJECTS];
extern int slmp_object_count;
extern SLMPT_object *slmp_pos_marker, *slmp_target_marker;
// Drawable for the air of each body. in_use is 0 if the body has no air.
extern RNT_poly_object slmp_atmos_objects[SL_MAX_BODIES];

// Scales of the map: size on the map ÷ true size. The first two are for orbits around the sun and around
// planets, the last three for the models of the sun, of gas giants, and of all other bodies.
constexpr double SLMP_ORBIT_SCALE = 0.0035, SLMP_MOON_SCALE = 0.01;
constexpr float SLMP_SUN_SCALE = 0.0025f, SLMP_GAS_SCALE = 0.01f, SLMP_ROCK_SCALE = 0.023f;

constexpr int SLMP_ORBIT_VERTICES = 144;  // an orbit is 72 lines with two ends each
extern D3DT_line_vertex slmp_orbit_vertices[SL_MAX_BODIES * SLMP_ORBIT_VERTICES];
extern int slmp_orbit_vertex_count;

// Returns the radius of a body or station on the map, or 0 if it has no model.
float slmp_det_radius(const SLMPT_object& object);
// Sets the position of a ship's marker. If the ship is near a body, its marker stands beside this body. If
// the ship flies between two orbits in the world, its marker stands between the same orbits on the map.
void slmp_place_ship_marker(int ship, SLMPT_object& marker);

// ---- the camera
extern int32_t slmp_cam_pitch, slmp_cam_yaw;      // thousandths of a degree; pitch 0 is level with the orbits
extern MTT_vector slmp_focus;                     // point that the camera circles
extern float slmp_view_dist, slmp_max_view_dist;  // distance of the camera from this point, and its limit
extern MTT_vector slmp_view_pos;                  // the camera's position, which slmp_place_camera computes
extern float slmp_focal_length;                   // pixels
void slmp_reset_view();                           // shows the whole system, with no body chosen
void slmp_place_camera();

// The objects in front of the camera, farthest first. slmp_project_map_objects fills this list.
extern SLMPT_object* slmp_draw_list[SLMP_MAX_OBJECTS];
extern int slmp_draw_count;
void slmp_project_map_objects();
SLMPT_object* slmp_find_object();  // returns the body under the mouse pointer, or null

// Returns the vertex of a body's model that is under the mouse pointer, or -1. `camera`, `pitch` and `yaw`
// are position and angles of the camera with which the body has been drawn, and `view` is the part of the
// screen where it has been drawn. Its last field, in_window, has no effect.
int slmp_find_vertex(const PLT_planet& body, const MTT_vector& camera, int32_t pitch, int32_t yaw,
                     const RNT_view& view);
// Returns the vertex of the chosen body that is under the mouse pointer on the map, or -1. On the sun and on
// gas giants with rings the player can't choose a point: always returns -1 for them.
int slmp_find_pointed_vertex();

// Starts the painting of a detailed texture for the body, unless there is one already. It appears after some
// frames.
void slmp_request_picture(int body);

// ---- texts beside the point that is chosen for the autopilot
constexpr const char* SLMP_DESTINATION_TEXT = "Selected Autopilot Destination  ";
const char* slmp_det_autopilot_hint();  // returns a text that says what the autopilot's key does now

// ---- the window with the details of a body
void slmpwn_create_planet_win();
extern int slmpwn_shown_body;  // number of the body that this window shows
// true: the player has clicked on a window in this frame. The functions that draw bodies in windows then
// check whether the mouse pointer is on one of these bodies.
extern bool slmpwn_clicked;
