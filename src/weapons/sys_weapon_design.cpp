#include "weapons/sys_weapon_design.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iterator>

#include "base/utility.h"
#include "mesh/convert.h"
#include "mesh/cylinder.h"
#include "mesh/model_file.h"
#include "mesh/topology.h"
#include "mesh/vertices.h"
#include "weapons/weapon_tables.h"

namespace {

// ---- the pieces of a weapon, as the tables at the end of this file describe them
// The texture has ten skins for bodies, side by side, and six metals for tail pipes and fins, one below the
// other. `skin` and `metal` are distances from the first skin and the first metal, in texels.
struct Body {
    const char* file;
    float radius, length;
    int skin;
    float z;  // position of the muzzle
};
struct Tail_pipe {        // a bent pipe, which begins at the rear end of a gun's body and leads back and down
    float width, height;  // from the pipe's axis to its surface, at the end that meets the body
    float width_loss, height_loss;  // greater values make the free end thinner
    float arc_radius;               // the pipe is bent along an arc of this radius
    int metal;
    float z;
};
struct Fin {
    const char* file;
    float height, length;
    int metal;
    float z;
};

// The tables describe the weapons at half their size. These functions double all sizes and positions except
// arc_radius, which the tables hold in full size.
Body double_size(Body body) {
    for (float* number : {&body.radius, &body.length, &body.z}) *number *= 2;
    return body;
}
Tail_pipe double_size(Tail_pipe tail) {
    for (float* number : {&tail.width, &tail.height, &tail.width_loss, &tail.height_loss, &tail.z})
        *number *= 2;
    return tail;
}
Fin double_size(Fin fin) {
    for (float* number : {&fin.height, &fin.length, &fin.z}) *number *= 2;
    return fin;
}

constexpr int32_t DEGREE = 1'000;  // angles are in thousandths of a degree
constexpr const char *GUN_TEXTURE = "gun.bmp", *COLLECTOR_TEXTURE = "missile.bmp";
constexpr const char* TEXTURE_OF_FILE = nullptr;  // tells read_part to use the texture that the file names

void read_part(const char* name, SDT_poly_def& part, const char* texture = TEXTURE_OF_FILE) {
    char path[60];
    snprintf(path, sizeof path, "objects/%s.txt", name);
    sd_read_part_file(path, 0, part);
    if (texture) part.texture = in_load_poly_texture(texture);
}

void move(SDT_poly_def& part, float x, float y, float z) {
    sd_translate_vertices(part.vertex_count, part.vertices, x, y, z);
}

void turn_about_z(SDT_poly_def& part, int32_t angle) {
    sd_rotate_vertices(part.vertex_count, part.vertices, 0, 0, angle);
}

void append_to_model(const SDT_poly_def& part) {
    sd_add_poly_def_to_work_poly(part, sd_work_poly);
}

struct Solid {  // made by turning a profile around the z axis
    int sides;
    float radius, length;
    int skin = 0;              // offset in the texture, texels to the right
    MTT_vector position = {};  // of the solid's front end
    float rear_cone = 0;       // length of a cone at the rear end; 0: there is no cone
    int32_t angle = 0;  // angle by which the solid, with its position, is turned about the weapon's z axis
};

// Closes the rear end of a solid that has three long sides, by adding a triangle.
void close_rear(SDT_poly_def& part) {
    // The vertices are stored edge by edge: first those of one long edge, from front to rear, then those of
    // the second and third. The last face is the rearmost, and its corner 2 lies at its rear end.
    const uint32_t per_edge = uint32_t(part.vertex_count / 3);
    const uint32_t last_on_edge = part.faces[part.face_count - 1].corners[2] % per_edge;
    SDT_face& rear = part.faces[part.face_count++];
    rear = part.faces[0];  // a copy of the triangle at the front end; the loop moves its corners to the rear
    for (int i = 0; i < 3; ++i) rear.corners[i] = last_on_edge + uint32_t(i) * per_edge;
}

// Makes a solid from the profile and appends it to the working model. If the profile is bad, appends nothing.
void add_solid(const SDT_poly_def& profile, const Solid& solid) {
    SDT_poly_def& part = sd_part_poly_def;
    if (sd_lathe_profile(profile, part, solid.sides, solid.radius, solid.length) != 0) return;
    // The last face lies at the rear end. If it is a triangle, it belongs to a cap that closes the solid. If
    // it has four corners, it belongs to a side, and the end is open.
    const bool rear_is_open = part.faces[part.face_count - 1].vertex_count == 4;
    if (rear_is_open) close_rear(part);
    for (int i = 0; i < part.vertex_count; ++i) {
        MTT_vector& v = part.vertices[i];
        // The solid reaches from z = 0 back to -length. So a vertex on the axis, but not at z = 0, is the
        // middle of the rear end. Pulls it back by rear_cone, so that the end becomes a cone.
        if (v.x == 0 && v.y == 0 && v.z != 0) v.z -= solid.rear_cone;
    }
    move(part, solid.position.x, solid.position.y, solid.position.z);
    turn_about_z(part, solid.angle);
    sd_shift_face_tex_coords(part.face_count, part.faces, solid.skin, 0);
    append_to_model(part);
}

// Returns the z coordinate of the profile's last point. A profile reaches from z = 0 back to this point.
double det_rear_end(const SDT_poly_def& profile) {
    return double(profile.vertices[profile.faces[profile.face_count - 1].corners[1]].z);
}

// Adds pods to a gun, one at each of these angles around it. A pod has the shape of the front half of the
// gun's body, and ends where the body ends. Removes the rear half of `profile`, the profile of the body.
void add_pods(SDT_poly_def& profile, std::initializer_list<int32_t> angles, const Solid& pod) {
    const double whole_length = det_rear_end(profile);
    profile.face_count /= 2;
    Solid solid = pod;
    // sd_lathe_profile still gives the whole profile the length pod.length, so its front half is shorter.
    // Move the pod back by the rest.
    solid.position.z -= float((1 - det_rear_end(profile) / whole_length) * pod.length);
    for (int32_t angle : angles) {
        solid.angle = angle;
        add_solid(profile, solid);
    }
}

// The thickness of a pipe, from its axis to its surface. It changes evenly from `at_body`, at the end that
// meets the gun's body, to at_body + gain - loss at the free end.
struct Taper {
    float gain, at_body, loss;
};

// Without a loss, the free end is twice as thick as the end that meets the body.
Taper det_tail_taper(float at_body, float loss) {
    return {.gain = at_body, .at_body = at_body, .loss = loss};
}

struct Pipe {  // a pipe that is bent along an arc
    int sides;
    // The pipe can be higher on one side of its axis than on the other side. outer_height is the height on
    // the side that faces away from the centre of the arc, inner_height the height on the side that faces
    // this centre.
    Taper width, outer_height, inner_height;
    float arc_diameter;
    int32_t arc_angle;
    int metal;  // where the chosen metal begins in the texture: texels from the top
};

void paint_pipe(SDT_poly_def& part, int metal) {
    static constexpr SDT_texel QUAD[4] = {{211, 0}, {211, 39}, {244, 39}, {244, 0}};
    static constexpr SDT_texel TRIANGLE[4] = {{212, 19}, {209, 39}, {239, 39}, {244, 0}};
    for (int i = 0; i < part.face_count; ++i)
        std::copy_n(part.faces[i].vertex_count == 3 ? TRIANGLE : QUAD, 4, part.faces[i].texels);
    sd_shift_face_tex_coords(part.face_count, part.faces, 0, metal);
}

void copy_taper(const Taper& taper, float (&to)[3]) {
    to[0] = taper.gain;
    to[1] = taper.at_body;
    to[2] = taper.loss;
}

SDT_cyl_comp describe_pipe(const Pipe& pipe) {
    constexpr int32_t PLAIN_CYLINDER = 30;  // type of a profile in sd_cyl_profile_table
    SDT_cyl_comp c;
    c.segments = pipe.sides;
    c.texture = in_load_poly_texture(GUN_TEXTURE);
    c.type = PLAIN_CYLINDER;
    c.distortion = SD_TAPER;
    copy_taper(pipe.width, c.width);
    copy_taper(pipe.outer_height, c.height);
    copy_taper(pipe.inner_height, c.depth);
    // The length has no effect: a bent pipe is as long as its arc.
    c.length = c.top_length = c.bottom_length = pipe.arc_diameter;
    c.bend_x_angle = pipe.arc_angle;
    c.bend_x_anticlockwise = 1;
    c.bend_x_radius = pipe.arc_diameter / 2;
    c.wrap_texture = 0;
    return c;
}

// Builds a pipe in sd_part_poly_def, bent around the origin. The end that will meet the gun's body is
// straight above the origin. From there the pipe leads back and down.
void make_pipe(const Pipe& pipe) {
    SDT_cyl_comp c = describe_pipe(pipe);
    SDT_poly_def& part = sd_part_poly_def;
    // After bending, the wrong end of the pipe is above the origin. So turn the bent pipe round. For half a
    // circle, one turn about z does the same as the other two turns.
    if (pipe.arc_angle == 180 * DEGREE) {
        c.z_angle = MT_TURN / 2;
        sd_create_distorted_cylinder(part, c);
    } else {
        c.y_angle = MT_TURN / 2;
        sd_create_distorted_cylinder(part, c);
        sd_rotate_vertices(part.vertex_count, part.vertices, MT_TURN - pipe.arc_angle, 0, 0);
    }
    paint_pipe(part, pipe.metal);
}

// `own_height` and `own_length` are the size of the fin before this call.
void fit_fin(SDT_poly_def& fin, double own_height, double own_length, float height, float length) {
    const double across = height / fabs(own_height), along = length / fabs(own_length);
    for (int i = 0; i < fin.vertex_count; ++i) {
        MTT_vector& v = fin.vertices[i];
        v = {float(v.x * across), float(v.y * across), float(v.z * along)};
    }
}

void read_fin(const char* name, const char* texture, SDT_poly_def& fin, float height, float length,
              int metal) {
    read_part(name, fin, texture);
    // In the files of these fins, vertex 1 is the highest point, and vertex 2 the rear end.
    fit_fin(fin, fin.vertices[1].y, fin.vertices[2].z, height, length);
    sd_shift_face_tex_coords(fin.face_count, fin.faces, 0, metal);
}

// ---- the models of guns. Each function returns the row of the model in the Poly Table, or INT_NO_MODEL if
// there is no room for it.

// Pieces of the weapon that is being built. Read all of them before you add the first one to the model:
// reading a file empties the working model.
SDT_poly_def body_profile, fin_part, rear_fin_part;

// `builder` and `what` only appear in the trace log.
void read_body_profile(const char* builder, const char* what, const char* file,
                       const char* texture = TEXTURE_OF_FILE) {
    ut_log_trace(builder, "Creating %s objects/%s.txt", what, file);
    read_part(file, body_profile, texture);
}

uint16_t finish_model() {
    sd_delete_unused_vertices(sd_work_poly);  // add_pods leaves some unused vertices
    uint16_t row = INT_NO_MODEL;
    sd_prepare_d3d_structure(row, sd_work_poly);
    return row;
}

void begin_human_gun(const char* name, const Body& body) {
    sd_empty_work_poly(sd_work_poly, name);
    add_solid(body_profile, {.sides = 6,
                             .radius = body.radius,
                             .length = body.length,
                             .skin = body.skin,
                             .position = {0, 0, body.z}});
}

void add_tail_pipe(const Tail_pipe& tail, int32_t arc_angle) {
    const Taper height = det_tail_taper(tail.height, tail.height_loss);
    make_pipe({.sides = 6,
               .width = det_tail_taper(tail.width, tail.width_loss),
               .outer_height = height,
               .inner_height = height,
               .arc_diameter = 2 * tail.arc_radius,
               .arc_angle = arc_angle,
               .metal = tail.metal});
    // The beginning of the pipe is arc_radius above the origin. Move it down to the axis of the gun's body.
    move(sd_part_poly_def, 0, tail.arc_radius, tail.z);
    append_to_model(sd_part_poly_def);
}

uint16_t sdwdrg_create_rail_gun(const Body& body, const Tail_pipe& tail) {
    read_body_profile(__func__, "Rail Gun", body.file, GUN_TEXTURE);
    begin_human_gun("RAIL GUN", body);
    add_tail_pipe(tail, 180 * DEGREE);
    return finish_model();
}

uint16_t sdwdla_create_laser_gun(const Body& body, const Tail_pipe& tail) {
    read_body_profile(__func__, "Laser", body.file, GUN_TEXTURE);
    begin_human_gun("LASER", body);
    add_tail_pipe(tail, 50 * DEGREE);
    return finish_model();
}

// The gun is a body with four pods around it, and behind it a large fin and three small ones, which stand
// side by side.
uint16_t sdwdalla_create_alien_laser_gun(const Body& body, const Fin& fin) {
    const float radius = body.radius, length = body.length, z = body.z;
    read_body_profile(__func__, "Laser", body.file, GUN_TEXTURE);
    read_fin(fin.file, GUN_TEXTURE, fin_part, fin.height, fin.length, fin.metal);
    read_fin("gun_rear_fin4", GUN_TEXTURE, rear_fin_part, 2 * radius, 0.3f * length, fin.metal);

    sd_empty_work_poly(sd_work_poly, "LASER");
    add_solid(body_profile, {.sides = 6,
                             .radius = radius,
                             .length = length,
                             .skin = body.skin,
                             .position = {0, 0, z},
                             .rear_cone = 0.15f * length});
    add_pods(body_profile, {0, 90 * DEGREE, 180 * DEGREE, 270 * DEGREE},
             {.sides = 3, .radius = radius, .length = length, .skin = body.skin, .position = {0, radius, z}});
    move(fin_part, 0, 0, fin.z);
    append_to_model(fin_part);
    append_to_model(rear_fin_part);
    // Add two smaller copies of the small fin: one on the left, then one on the right.
    for (int i = 0; i < rear_fin_part.vertex_count; ++i) {
        MTT_vector& v = rear_fin_part.vertices[i];
        v = {0.75f * v.x, 0.75f * v.y, 0.75f * v.z};
    }
    move(rear_fin_part, -0.75f * radius, 0, 0);
    append_to_model(rear_fin_part);
    move(rear_fin_part, 1.5f * radius, 0, 0);
    append_to_model(rear_fin_part);
    return finish_model();
}

void read_tail_fin(const Fin& fin) {
    read_part(fin.file, fin_part, GUN_TEXTURE);
    // In the files of tail fins, vertex 5 is the highest point and vertex 6 the rear end.
    fit_fin(fin_part, fin_part.vertices[5].y, fin_part.vertices[6].z, fin.height, fin.length);
    sd_shift_face_tex_coords(fin_part.face_count, fin_part.faces, 0, fin.metal);
}

// Builds the model of an alien rail gun, in spite of this function's name: two bodies, one above the other,
// with a pod on each side, and a tail fin behind the upper body.
uint16_t sdwdalrg_create_alien_laser_gun(const Body& body, const Fin& fin) {
    const float radius = body.radius, length = body.length, z = body.z;
    read_body_profile(__func__, "Laser", body.file, GUN_TEXTURE);
    read_tail_fin(fin);  // fills fin_part
    sd_empty_work_poly(sd_work_poly, "LASER");
    add_solid(body_profile, {.sides = 6,
                             .radius = 0.75f * radius,
                             .length = length,
                             .skin = body.skin,
                             .position = {0, -0.5f * radius, z},
                             .rear_cone = 0.15f * length});
    add_solid(body_profile, {.sides = 6,
                             .radius = 0.75f * radius,
                             .length = 0.9f * length,
                             .skin = body.skin,
                             .position = {0, 0.5f * radius, z - 0.1f * length},
                             .rear_cone = 0.15f * length});
    add_pods(body_profile, {90 * DEGREE, 270 * DEGREE},
             {.sides = 3, .radius = radius, .length = length, .skin = body.skin, .position = {0, radius, z}});
    move(fin_part, 0, -0.7f * radius, 0);  // upwards
    append_to_model(fin_part);
    return finish_model();
}

struct Plasma_cannon {
    int row;  // row of the cannon in the table of beam weapons
    Body tube, side_tubes;
    Tail_pipe tail;
    Fin fin;  // only alien cannons have a fin
};

// Adds a large tube of this length and two smaller tubes: `side` units to its left and right, and at the
// height `y`.
void add_tubes(const Plasma_cannon& cannon, float length, float side, float y) {
    sd_empty_work_poly(sd_work_poly, "PLASMA CANNON");
    const Body &tube = cannon.tube, &small = cannon.side_tubes;
    add_solid(
        body_profile,
        {.sides = 6, .radius = tube.radius, .length = length, .skin = tube.skin, .position = {0, 0, tube.z}});
    for (float x : {-side, side})
        add_solid(body_profile, {.sides = 5,
                                 .radius = small.radius,
                                 .length = small.length,
                                 .skin = small.skin,
                                 .position = {x, y, small.z}});
}

void make_plasma_tail(const Taper& width, const Taper& height, float arc_diameter, int32_t arc_angle,
                      int metal) {
    Taper outer_height = height;
    outer_height.gain /= 1.5f;  // makes the free end thinner on the outer side of the bend
    make_pipe({.sides = 5,
               .width = width,
               .outer_height = outer_height,
               .inner_height = height,
               .arc_diameter = arc_diameter,
               .arc_angle = arc_angle,
               .metal = metal});
}

// Builds a human plasma cannon, in spite of this function's name: a large tube of this length, a smaller tube
// `side` units to each side of it, and a slightly bent tail pipe.
uint16_t sdwdalpl_create_alien_plasma_cannon(const Plasma_cannon& cannon, float length, float side) {
    read_body_profile(__func__, "Alien Plasma Cannon", cannon.tube.file, GUN_TEXTURE);
    add_tubes(cannon, length, side, side);  // the last `side` puts the smaller tubes below the large tube
    const Tail_pipe& tail = cannon.tail;
    make_plasma_tail(det_tail_taper(tail.width, tail.width_loss),
                     det_tail_taper(tail.height, tail.height_loss), 2 * tail.arc_radius, 50 * DEGREE,
                     tail.metal);
    // The front end of the pipe is arc_radius above the origin. Move the pipe down, until this end is a
    // little below the axis of the cannon's large tube.
    move(sd_part_poly_def, 0, tail.arc_radius + tail.height / 3, tail.z);
    append_to_model(sd_part_poly_def);
    return finish_model();
}

void add_alien_tail_pipe(const Tail_pipe& tail, float arc_diameter) {
    make_plasma_tail(det_tail_taper(tail.width, tail.width_loss),
                     det_tail_taper(tail.height, 0.35f * tail.height_loss), arc_diameter, 120 * DEGREE,
                     tail.metal);
    // The front end of the pipe is above the origin. Move the pipe down to the axis of the large tube.
    move(sd_part_poly_def, 0, arc_diameter / 2, tail.z);
    append_to_model(sd_part_poly_def);
}

// The two smaller tubes are `side` units to the left and right of the large tube, and as far above it. Their
// tail pipes are much narrower at the free end.
void add_alien_side_tail_pipes(const Tail_pipe& tail, float arc_diameter, float side) {
    make_plasma_tail(det_tail_taper(tail.width, 15.1f * tail.width_loss),
                     det_tail_taper(tail.height, 0.25f * tail.height_loss), arc_diameter, 160 * DEGREE,
                     tail.metal);
    move(sd_part_poly_def, -side, arc_diameter / 2 - side, tail.z);
    append_to_model(sd_part_poly_def);
    move(sd_part_poly_def, 2 * side, 0, 0);  // the same pipe again, on the right
    append_to_model(sd_part_poly_def);
}

// Builds an alien plasma cannon: a large tube of this length, a smaller tube `side` units to each side of it,
// a tail pipe behind each tube, five pods and a fin.
uint16_t sdwdpl_create_plasma_cannon(const Plasma_cannon& cannon, float length, float side) {
    const Fin& fin = cannon.fin;
    read_body_profile(__func__, "Plasma Cannon", cannon.tube.file, GUN_TEXTURE);
    read_fin(fin.file, GUN_TEXTURE, fin_part, fin.height, fin.length, fin.metal);
    add_tubes(cannon, length, side, -side);  // the smaller tubes lie above the large tube

    const Body& small = cannon.side_tubes;
    add_pods(body_profile, {300 * DEGREE, 330 * DEGREE, 0, 30 * DEGREE, 60 * DEGREE},
             {.sides = 3,
              .radius = small.radius,
              .length = small.length,
              .skin = small.skin,
              .position = {0, 1.5f * small.radius, small.z}});

    // Alien cannons have thinner tail pipes than cannon.tail says, and the pipes are bent more tightly.
    Tail_pipe tail = cannon.tail;
    for (float* number : {&tail.width, &tail.height, &tail.width_loss}) *number /= 2;
    const float arc_diameter = 0.6f * tail.arc_radius;
    add_alien_tail_pipe(tail, arc_diameter);
    add_alien_side_tail_pipes(tail, 0.75f * arc_diameter, side);
    append_to_model(fin_part);
    return finish_model();
}

// A debris collector is a drum with a flat top, and three pods around it.
uint16_t sdwdcl_create_collector(float size, int skin) {
    read_body_profile(__func__, "Debris Collector", "collector1", COLLECTOR_TEXTURE);
    SDT_poly_def& pod_profile = fin_part;  // collectors have no fins, so the record is free
    read_part("collector2", pod_profile, COLLECTOR_TEXTURE);

    const float radius = size, length = 2 * size;
    sd_empty_work_poly(sd_work_poly, "COLLECTOR");
    add_solid(body_profile, {.sides = 10, .radius = radius, .length = length, .skin = skin});
    // Flatten the top of the drum: no vertex may be above y = -0.4 x radius.
    const SDT_box box = {-radius, radius, -0.4f * radius, radius, -length, length};
    sd_clamp_vertices_to_box(sd_work_poly.vertex_count, sd_work_poly.vertices, sd_work_poly.face_count,
                             sd_work_poly.faces, box);
    // Three pods: one on each side of the drum and one below it. `position` is above the drum, and `angle`
    // turns the pod around the drum from there.
    for (int32_t angle : {90 * DEGREE, 180 * DEGREE, 270 * DEGREE})
        add_solid(pod_profile, {.sides = 8,
                                .radius = 0.2f * size,
                                .length = 1.4f * size,
                                .skin = skin,
                                .position = {0, -0.9f * radius, 0.1f * length},
                                .rear_cone = 0,
                                .angle = angle});
    return finish_model();
}

// ---- the models of missiles. The sizes and positions in these records are fractions of the missile's
// length. `skin` and `fin_skin` are offsets in the texture: `skin` to the right, for the body, `fin_skin`
// downwards, for the fins.

constexpr float THICKNESS = 0.09f;  // radius of a missile's body, divided by its length

struct Missile {
    int row;  // row of the missile in the missile table
    const char* file;
    int skin;
    const char* fin_file;
    int fin_skin;
    float fin_z;
};
struct Fin_group {  // six fins around the missile
    float height, length, z;
};
struct Alien_missile {
    int row;
    const char* file;
    int skin;
    const char* fin_file;
    int fin_skin;
    Fin_group fin_groups[2];  // one behind the other; height 0: there is no second group
};

// Begins the model of a missile with the body in body_profile.
void begin_missile(float half_length, int skin) {
    sd_empty_work_poly(sd_work_poly, "MISSILE");
    add_solid(body_profile, {.sides = 6,
                             .radius = 2 * THICKNESS * half_length,
                             .length = 2 * half_length,
                             .skin = skin,
                             .position = {0, 0, half_length}});
}

void add_fins_around(int count) {
    for (int i = 0; i < count; ++i) {
        turn_about_z(fin_part, 360 * DEGREE / count);
        append_to_model(fin_part);
    }
}

uint16_t sdwdor_create_missile(const Missile& missile, float half_length) {
    constexpr float FIN_HEIGHT = 0.42f, FIN_LENGTH = 0.6f;  // for a missile with half_length 1
    read_body_profile(__func__, "Missile", missile.file);
    read_fin(missile.fin_file, TEXTURE_OF_FILE, fin_part, FIN_HEIGHT * half_length, FIN_LENGTH * half_length,
             missile.fin_skin);
    move(fin_part, 0, 0, 2 * missile.fin_z * half_length);

    begin_missile(half_length, missile.skin);
    add_fins_around(4);
    return finish_model();
}

// The missile has one or two groups of six fins around it, and three engines, which are half hidden in the
// body.
uint16_t sdwdor_create_missile_a(const Alien_missile& missile, float half_length) {
    static SDT_poly_def engine, unscaled_fin;
    read_body_profile("sdwdor_create_missile", "Missile", missile.file);
    read_part("missile_engine2", engine);
    read_part(missile.fin_file, unscaled_fin);
    // The highest point of the fin is at min_y, and the rear end of the fin at min_z.
    const SDT_box unscaled = sd_det_vertex_bounds(unscaled_fin.vertex_count, unscaled_fin.vertices);

    begin_missile(half_length, missile.skin);
    for (const Fin_group& group : missile.fin_groups) {
        if (group.height == 0) continue;
        fin_part = unscaled_fin;
        fit_fin(fin_part, unscaled.min_y, unscaled.min_z, 2 * group.height * half_length,
                2 * group.length * half_length);
        move(fin_part, 0, 0, 2 * group.z * half_length);
        sd_shift_face_tex_coords(fin_part.face_count, fin_part.faces, 0, missile.fin_skin);
        add_fins_around(6);
    }
    const float engine_radius = THICKNESS * half_length, engine_length = 0.7f * half_length;
    for (int32_t angle : {120 * DEGREE, 240 * DEGREE, 360 * DEGREE})
        add_solid(engine, {.sides = 4,
                           .radius = engine_radius,
                           .length = engine_length,
                           .skin = 0,
                           .position = {0, 1.2f * engine_radius, -0.25f * engine_length},
                           .rear_cone = 0,
                           .angle = angle});
    return finish_model();
}

// ---- the tables of weapons. `row` is the row of the weapon in its table in weapon_tables.cpp:
// hwgn_gun_defs, hwgnbm_beam_defs or hwms_missile_defs.
// clang-format off
struct Human_gun { int row; Body body; Tail_pipe tail; };
struct Alien_gun { int row; Body body; Fin fin; };

// Row in hwgn_gun_defs, {file, radius, length, skin, z} of the body, {width, height, width_loss, height_loss,
// arc_radius, metal, z} of the tail pipe.
constexpr Human_gun RAIL_GUNS[] = {
    { 2, {"gun1", 0.3f,     3, 60,     3}, {0.3f, 0.3f, 0.2f, 0.3f,    1,   0,  0}},
    { 3, {"gun2", 0.7f,     5, 20,     5}, {0.7f, 0.7f, 0.2f, 0.7f, 1.5f,  40,  0}},
    { 4, {"gun3", 0.9f,     8, 40,     8}, {0.9f, 0.9f, 0.2f, 0.9f, 2.5f,  80,  0}},
    { 5, {"gun4", 1.1f, 11.5f, 60, 10.5f}, {1.1f, 1.1f, 0.4f, 1.1f, 3.5f,  80, -1}},
    { 6, {"gun5", 1.3f, 17.5f, 80, 16.5f}, {1.3f, 1.3f, 0.4f, 1.3f, 4.5f, 160, -1}},
    { 7, {"gun6", 1.5f,    24, 20,    23}, {1.5f, 1.5f, 0.6f, 1.5f,    5,   0, -1}},
    { 8, {"gun7", 1.8f,    29, 40,    28}, {1.8f, 1.8f, 0.8f, 1.8f,    5,  80, -1}},
    { 9, {"gun2",    2,    34,  0,    33}, {   2,    2, 0.8f,    2,    6,   0, -1}},
    {10, {"gun3", 2.4f,    39, 20,    38}, {2.4f, 2.4f, 0.8f, 2.4f,    7,  40, -1}},
};
constexpr Human_gun LASERS[] = {
    {11, {"gun5", 0.3f,     3, 80,     3}, {0.3f, 0.3f, 0.03f, 0.6f,    3,   0,  0}},
    {12, {"gun6", 0.7f,     5,  0,     5}, {0.7f, 0.7f, 0.05f, 1.2f, 4.5f, 160,  0}},
    {13, {"gun7", 0.9f,     8, 40,     8}, {0.9f, 0.9f, 0.05f, 1.5f,    6,  80,  0}},
    {14, {"gun2", 1.1f, 11.5f, 60, 10.5f}, {1.1f, 1.1f, 0.05f, 1.9f,    8, 160, -1}},
    {15, {"gun3", 1.3f, 17.5f, 80, 16.5f}, {1.3f, 1.3f, 0.05f, 2.2f,   14, 120,  0}},
    {16, {"gun4", 1.5f,    24, 20,    23}, {1.5f, 1.5f, 0.05f, 2.6f,   16,   0,  0}},
    {17, {"gun5", 1.8f,    29,  0,    28}, {1.8f, 1.8f, 0.05f,    3,   19, 160,  0}},
    {18, {"gun6",    2,    34, 40,    33}, {   2,    2, 0.05f, 3.5f,   22, 160, -1}},
    {19, {"gun7", 2.4f,    39, 60,    38}, {2.4f, 2.4f, 0.05f, 4.5f,   25, 120,  0}},
};
// Row in hwgn_gun_defs, {file, radius, length, skin, z} of the body, {file, height, length, metal, z} of the
// fin.
constexpr Alien_gun ALIEN_RAIL_GUNS[] = {
    {20, {"gun4", 0.3f,     3, 140,     3}, {"gun_rear_fin1",    1, 1.5f, 160, 0}},
    {21, {"gun5", 0.5f,     5, 120,     5}, {"gun_rear_fin2",    1,    2, 160, 0}},
    {22, {"gun1", 0.7f,     8, 160,     8}, {"gun_rear_fin1", 2.5f,    4, 200, 0}},
    {23, {"gun7", 1.1f, 11.5f, 180, 10.5f}, {"gun_rear_fin2", 2.5f, 3.5f,  40, 0}},
    {24, {"gun2", 1.3f, 17.5f, 100, 16.5f}, {"gun_rear_fin1",    4,    6, 200, 0}},
    {25, {"gun3", 1.5f,    24, 120,    23}, {"gun_rear_fin2",    4,    7, 160, 0}},
    {26, {"gun6", 1.8f,    29, 160,    28}, {"gun_rear_fin1",    6,   10, 200, 0}},
    {27, {"gun4",    2,    34, 140,    33}, {"gun_rear_fin2",    6,   11, 160, 0}},
    {28, {"gun5", 2.4f,    39, 180,    38}, {"gun_rear_fin1",   10,   17,  40, 0}},
};
constexpr Alien_gun ALIEN_LASERS[] = {
    {29, {"gun6", 0.3f,     3, 120,     3}, {"gun_fin1", 0.8f,  1.2f,  40, 0.5f}},
    {30, {"gun4", 0.7f,     5, 100,     5}, {"gun_fin2",    1,  1.8f,  80, 1.2f}},
    {31, {"gun5", 0.9f,     8, 140,     8}, {"gun_fin3",    2,     3, 160, 2.2f}},
    {32, {"gun1", 0.7f, 11.5f, 160, 10.5f}, {"gun_fin1",    3,  4.5f, 200, 0.5f}},
    {33, {"gun2", 1.3f, 17.5f, 180, 16.5f}, {"gun_fin2",    3,  4.5f, 200, 2.5f}},
    {34, {"gun3", 1.5f,    24, 120,    23}, {"gun_fin3",    5,  7.5f, 160,    4}},
    {35, {"gun4", 1.8f,    29, 100,    28}, {"gun_fin1",    6,     8, 200,    5}},
    {36, {"gun7",    2,    34, 140,    33}, {"gun_fin3",    7,     9,  80,    4}},
    {37, {"gun2", 2.4f,    39, 180,    38}, {"gun_fin1",    8, 10.5f,  40,    4}},
};

// Columns: row in hwgnbm_beam_defs, large tube and both side tubes (Body), tail pipe (Tail_pipe), fin (Fin).
// The length of the large tube comes from `size` in hwgnbm_beam_defs. The side tubes have the shape of the
// large tube, so their `file` is empty.
constexpr Plasma_cannon PLASMA_CANNONS[] = {
    { 0, {"gun3", 0.7f, 0, 80,  6}, {"", 0.6f,  5, 80,  4}, {   1,    1, 0.05f,    2,  6, 160, -1}, {}},
    { 1, {"gun7", 0.9f, 0, 60,  7}, {"", 0.8f,  7, 60,  4}, {1.6f, 1.6f,  0.2f,    3, 10,  80, -3}, {}},
    { 2, {"gun5", 1.1f, 0,  0, 11}, {"",    1, 11,  0,  7}, {1.9f, 1.9f,  0.2f, 3.5f, 15, 160, -4}, {}},
    { 3, {"gun4", 1.4f, 0, 20, 15}, {"", 1.3f, 15, 20, 10}, {2.6f, 2.6f,  0.3f,    5, 20,   0, -5}, {}},
    { 4, {"gun2", 1.8f, 0, 40, 21}, {"", 1.6f, 22, 40, 16}, {3.3f, 3.3f,  0.4f,    6, 27,  80, -6}, {}},
    { 5, {"gun6", 2.7f, 0, 80, 28}, {"", 1.8f, 29, 80, 21}, {4.3f, 4.3f,  0.5f,    7, 35, 160, -7}, {}},
};
constexpr Plasma_cannon ALIEN_PLASMA_CANNONS[] = {
    { 6, {"gun1", 0.6f, 0, 120,  6}, {"", 0.5f,  5, 120,  4}, {1.2f, 1.2f, 0.08f, 2.2f,  6, 160, -1}, {"gun_fin3", 2,    3, 160, 0}},
    { 7, {"gun4", 0.9f, 0, 100,  7}, {"", 0.8f,  7, 100,  4}, {1.8f, 1.8f, 0.25f, 3.3f, 10, 200, -3}, {"gun_fin1", 3, 4.5f, 200, 0}},
    { 8, {"gun6", 1.1f, 0, 140, 11}, {"",    1, 11, 140,  7}, {2.1f, 2.1f, 0.28f, 3.9f, 15, 160, -4}, {"gun_fin2", 3, 4.5f, 160, 0}},
    { 9, {"gun5", 1.4f, 0, 160, 15}, {"", 1.3f, 15, 160, 10}, {2.6f, 2.6f,  0.3f,    5, 20, 200, -5}, {"gun_fin3", 5, 7.5f, 200, 0}},
    {10, {"gun3", 1.8f, 0, 180, 21}, {"", 1.6f, 22, 180, 16}, {3.3f, 3.3f,  0.4f,    6, 27,  40, -6}, {"gun_fin1", 6,    8,  40, 0}},
    {11, {"gun7", 2.7f, 0, 100, 28}, {"", 1.8f, 29, 100, 21}, {4.3f, 4.3f,  0.5f,    7, 35, 200, -7}, {"gun_fin3", 7,    9, 200, 0}},
};

constexpr struct { int row, skin; } COLLECTORS[] = {
    {12, 80}, {13, 60}, {14, 0}, {15, 20}, {16, 100}, {17, 120}, {18, 140}, {19, 160},
};

// Columns: row in hwms_missile_defs; body: file, skin; fins: file, skin, position along the missile (z)
constexpr Missile MISSILES[] = {
    { 2, "missile1",   0, "missile_fin1",   0, -0.05f},
    { 3, "missile2",  80, "missile_fin2",  80, -0.05f},
    { 4, "missile3",  40, "missile_fin3",  40, -0.05f},
    { 5, "missile4",  60, "missile_fin4", 120,  0.35f},
    { 6, "missile5",  80, "missile_fin2",  40, -0.05f},
    { 7, "missile6",  20, "missile_fin3",   0, -0.05f},
    { 8, "missile7",  60, "missile_fin2",  80, -0.05f},
    { 9, "missile8",  40, "missile_fin3",  40, -0.05f},
    {10, "missile9",  20, "missile_fin2", 120, -0.05f},
    {11, "missile10", 60, "missile_fin1", 160, -0.05f},
    {12, "missile11", 80, "missile_fin4",  40,  0.35f},
    {13, "missile12", 40, "missile_fin2",  40, -0.05f},
    {14, "missile13",  0, "missile_fin1",   0, -0.05f},
    {15, "missile14", 40, "missile_fin2",  40, -0.05f},
    {16, "missile15", 60, "missile_fin4",  80,  0.35f},
    {17, "missile16", 80, "missile_fin3",  80, -0.05f},
    {18, "missile17", 60, "missile_fin1", 160, -0.05f},
    {19, "missile18",  0, "missile_fin4",   0,  0.35f},
    { 0, "missile6",  80, "missile_fin3",  80, -0.05f},
    { 1, "missile10", 40, "missile_fin1",  40, -0.05f},
};
// Columns: row in hwms_missile_defs; body: file, skin; fins: file, skin;
//     first and second group of fins: height, length, position (z) of each
constexpr Alien_missile ALIEN_MISSILES[] = {
    {20, "missile_a1",  120, "missile_fin5", 120, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {21, "missile_a2",  140, "missile_fin6", 160, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {22, "missile_a3",  100, "missile_fin7",  80, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {23, "missile_a4",  180, "missile_fin5",  80, {{0.14f, 0.25f, -0.05f}, {0.21f,  0.3f, 0.35f}}},
    {24, "missile_a5",  160, "missile_fin6", 120, {{0.21f,  0.3f, -0.05f}, {0.21f,  0.3f,  0.3f}}},
    {25, "missile_a14", 120, "missile_fin7", 120, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {26, "missile_a7",  100, "missile_fin5",  80, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {27, "missile_a8",  140, "missile_fin6", 160, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {28, "missile_a16", 160, "missile_fin7", 120, {{0.21f,  0.3f, -0.05f}, {0.14f, 0.12f, 0.35f}}},
    {29, "missile_a10", 120, "missile_fin5", 120, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {30, "missile_a11", 180, "missile_fin6",  80, {{0.21f, 0.35f, -0.05f}, {0.21f,  0.3f, 0.35f}}},
    {31, "missile_a12", 160, "missile_fin7", 120, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {32, "missile_a13", 140, "missile_fin5",  80, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {33, "missile_a9",  160, "missile_fin6", 120, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {34, "missile_a6",  120, "missile_fin7", 120, {{0.21f,  0.3f,   0.2f}, {    0,     0,     0}}},
    {35, "missile_a18", 180, "missile_fin5",  80, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {36, "missile_a17", 120, "missile_fin6", 120, {{0.21f,  0.3f, -0.05f}, {    0,     0,     0}}},
    {37, "missile_a15", 160, "missile_fin7", 120, {{0.21f,  0.3f,  0.35f}, {    0,     0,     0}}},
};
// clang-format on

// ---- building all models

template <typename Table, typename Create>
void create_guns(const Table& table, Create create) {
    for (const auto& [row, body, tail_or_fin] : table)
        hwgn_gun_defs[row].model_slot = create(double_size(body), double_size(tail_or_fin));
}

template <typename Table, typename Create>
void create_cannons(const Table& table, Create create) {
    for (const auto& [row, tube, side_tubes, tail, fin] : table) {
        HWGNBMT_beam_def& def = hwgnbm_beam_defs[row];
        const Plasma_cannon cannon = {row, double_size(tube), double_size(side_tubes), double_size(tail),
                                      double_size(fin)};
        def.model_slot = create(cannon, 2 * def.size, def.spread);
    }
}

void sdwd_create_guns() {
    // The names of three functions are misleading: human plasma cannons, alien rail guns and alien plasma
    // cannons are built by functions that are named after other weapons.
    create_guns(LASERS, sdwdla_create_laser_gun);
    create_guns(RAIL_GUNS, sdwdrg_create_rail_gun);
    create_cannons(PLASMA_CANNONS, sdwdalpl_create_alien_plasma_cannon);
    create_guns(ALIEN_LASERS, sdwdalla_create_alien_laser_gun);
    create_guns(ALIEN_RAIL_GUNS, sdwdalrg_create_alien_laser_gun);
    create_cannons(ALIEN_PLASMA_CANNONS, sdwdpl_create_plasma_cannon);
}

void sdwdcl_create_collectors() {
    for (const auto& collector : COLLECTORS) {
        HWGNBMT_beam_def& def = hwgnbm_beam_defs[collector.row];
        def.model_slot = sdwdcl_create_collector(def.size, collector.skin);
    }
}

template <typename Table, typename Create>
void create_missiles(const Table& table, Create create) {
    for (const auto& missile : table) {
        HWMST_missile_def& def = hwms_missile_defs[missile.row];
        def.half_size = 0.5f * def.size;
        def.thickness = THICKNESS * def.size;
        def.model_slot = create(missile, def.size);
    }
}

}  // namespace

void sdwd_init() {
    create_missiles(MISSILES, sdwdor_create_missile);
    create_missiles(ALIEN_MISSILES, sdwdor_create_missile_a);
    sdwd_create_guns();
    sdwdcl_create_collectors();
}
