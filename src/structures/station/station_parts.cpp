// station_parts.cpp: builds the parts from which all stations are put together.
//
// Most parts are solids that are made by turning a profile (a line) around the z axis. They are then set
// upright, as the axis of a station is y, or bent into a piece of a ring.
#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "life/plants/vegetation.h"
#include "mesh/bounding_sphere.h"
#include "mesh/convert.h"
#include "mesh/cylinder.h"
#include "mesh/model_file.h"
#include "mesh/sphere.h"
#include "mesh/topology.h"
#include "mesh/vertices.h"
#include "structures/earthwork_mesh.h"
#include "structures/glazing.h"
#include "structures/station/station_local.h"
#include "weapons/collision/collision.h"

using enum SDSTT_part_id;

static SDSTT_part parts[int(COUNT)];
SDSTT_part& sdst_part(SDSTT_part_id id) {
    return parts[int(id)];
}

// ---- the model files

namespace {
// The profiles of space stations. A profile is a line that is turned around an axis to make a solid. Its
// number identifies it in sd_cyl_profile_table.
enum Profile : int32_t {
    P_COWL = 21,  // made for the engine cowlings of ships
    P_TOP1 = 100,
    P_TOP2,
    P_CENTRE1 = 105,
    P_CENTRE2,
    P_RING1 = 110,
    P_RING2,
    P_RING3,
    P_HOOP = 114,
    P_SPOKE1,
    P_SPOKE2,
    P_SPOKE3,
    P_BOTTOM = 120,
    P_DISH = 125,
    P_DISC = 130,
    P_STRIP = 140,
};
}  // namespace

SDT_poly_def sdst_canopy_model, sdst_screen_model, sdst_earth_model;

// Start-up: reads the texture, the profiles (lines that are rotated around an axis to make solids) and the
// models from which the parts of space stations are made.
void sdst_load_station_parts() {
    sdst_load_station_texture("textures/station_gen.bmp", BM_METAL_SLOT);
    sdst_list_station_textures();
    for (const Profile profile : {P_TOP1, P_TOP2, P_CENTRE1, P_CENTRE2, P_RING1, P_RING2, P_RING3, P_HOOP,
                                  P_SPOKE1, P_SPOKE2, P_SPOKE3, P_BOTTOM, P_DISH, P_DISC, P_STRIP})
        sd_load_profile(profile);
    // The numbers are the types of the models, labels that nothing reads.
    sd_read_part_file("objects/station_canopy1.txt", 145, sdst_canopy_model);
    sd_read_part_file("objects/station_screen1.txt", 150, sdst_screen_model);
    sd_read_part_file("objects/station_earth.txt", 126, sdst_earth_model);
}

// ---- solids

namespace {
struct Paint {         // the texture of a solid
    uint16_t texture;  // slot in bm_textures, 0 for the skin of the station to which the part belongs
    bool wrap;  // true: the texture runs once around each half of the solid. false: each side shows all of it
};
constexpr Paint SKIN = {0, true};
constexpr Paint METAL = {BM_METAL_SLOT, false}, WRAPPED_METAL = {BM_METAL_SLOT, true};

struct Angles {  // by which a solid is turned, in thousandths of a degree
    int32_t x, y, z;
};
// A solid lies along the z axis. UPRIGHT and UPSIDE_DOWN turn it so that it stands along the y axis.
constexpr Angles ALONG_Z = {}, UPRIGHT = {270'000, 0, 0}, UPSIDE_DOWN = {90'000, 0, 0};

struct Size {                      // size of a cross-section: how far it reaches from the axis
    float width, minus_y, plus_y;  // to both sides along x, towards -y and towards +y
};
}  // namespace
static constexpr Size circle(float radius) {
    return {radius, radius, radius};
}

static void set_sizes(float sizes[3], float first, float middle, float last) {
    sizes[0] = first, sizes[1] = middle, sizes[2] = last;
}

// Returns the description of a solid, a piece of a space station, from which build_solid makes the solid.
// `segments` is its number of sides, `profile` the line that is turned around its axis, and `size` its
// cross-section. `angles` turn the solid, and then `move_z` moves it along z.
static SDT_cyl_comp describe_solid(int segments, Profile profile, Size size, float length, Paint paint,
                                   Angles angles = {}, float move_z = 0) {
    SDT_cyl_comp c;
    c.segments = segments;
    c.type = profile;
    // SD_WIDTH makes the solid as wide as these sizes say: `width` along x, `height` towards -y, and `depth`
    // towards +y. Each has three values, for the first end, the middle and the last end. But suppress_top and
    // suppress_bottom turn off the values of the ends: the whole solid gets the size in the middle.
    c.distortion = SD_WIDTH;
    c.suppress_top = c.suppress_bottom = 1;
    set_sizes(c.width, size.width, size.width, size.width);
    set_sizes(c.height, size.width, size.minus_y, size.width);
    set_sizes(c.depth, size.width, size.plus_y, size.width);
    c.length = c.top_length = c.bottom_length = length;
    c.move_z = move_z;
    c.x_angle = angles.x, c.y_angle = angles.y, c.z_angle = angles.z;
    c.texture = paint.texture;
    c.wrap_texture = paint.wrap;
    return c;
}

static SDT_poly_def build_solid(SDT_cyl_comp cylinder) {
    sd_create_distorted_cylinder(sd_part_poly_def, cylinder);
    return sd_part_poly_def;
}

static SDT_poly_def turned(SDT_poly_def solid, Angles angles) {
    sd_rotate_vertices(solid.vertex_count, solid.vertices, angles.x, angles.y, angles.z);
    return solid;
}

static SDT_poly_def moved(SDT_poly_def solid, const MTT_vector& offset) {
    sd_translate_vertices(solid.vertex_count, solid.vertices, offset.x, offset.y, offset.z);
    return solid;
}

// Returns a solid with this number of sides. `length` is its length along its axis.
static SDT_poly_def make_solid(int segments, Profile profile, Size size, float length, Paint paint,
                               Angles angles = {}, float move_z = 0) {
    return build_solid(describe_solid(segments, profile, size, length, paint, angles, move_z));
}

// Returns a piece of a ring around the y axis: a tube that is bent by this angle, at this radius.
static SDT_poly_def make_ring_piece(int segments, Profile profile, int32_t angle, float radius, Size size,
                                    Paint paint) {
    SDT_cyl_comp c =
        describe_solid(segments, profile, size, float(2 * MT_PI * radius / (MT_TURN / angle)), paint);
    c.bend_x_angle = angle;
    c.bend_x_radius = radius;
    return turned(build_solid(c), {0, 0, 90'000});
}

// Returns a solid whose first end is `factor` times as thick as its other end.
static SDT_poly_def make_tapered_solid(int segments, Profile profile, Size size, float length, float move_z,
                                       float factor) {
    SDT_cyl_comp c = describe_solid(segments, profile, size, length, SKIN, ALONG_Z, move_z);
    c.distortion = SD_TAPER;
    set_sizes(c.width, factor * size.width, size.width, size.width);
    set_sizes(c.height, factor * size.minus_y, size.minus_y, size.minus_y);
    set_sizes(c.depth, factor * size.plus_y, size.plus_y, size.plus_y);
    return build_solid(c);
}

// Returns a solid in which one cross-section is slanted; the profile decides which one. To slant it, its two
// sides are moved along z: on the -y side, its distance from the first end is multiplied by
// `stretch_minus_y`, on the +y side by `stretch_plus_y`. `factor` makes the whole solid thicker.
static SDT_poly_def make_slanted_solid(int segments, Profile profile, Size size, float factor, float length,
                                       float stretch_minus_y, float stretch_plus_y, Angles angles) {
    SDT_cyl_comp c = describe_solid(segments, profile, size, length, WRAPPED_METAL, angles);
    c.distortion = SD_WIDTH_LENGTH;
    set_sizes(c.width, size.width, factor * size.width, size.width);
    set_sizes(c.height, size.minus_y, factor * size.minus_y, size.minus_y);
    set_sizes(c.depth, size.plus_y, factor * size.plus_y, size.plus_y);
    c.top_length = stretch_minus_y * length;
    c.bottom_length = stretch_plus_y * length;
    return build_solid(c);
}

// ---- from solids to parts
// A part is built in the shared working model: start it with a solid, add others, and finish it.

static SDT_work_poly& work = sd_work_poly;
// Ships collide with the simple shape of a part (see Shape). Debris and asteroids collide with spheres that
// cover the part. These are the two values for the greatest number of spheres.
constexpr int COLLISION_SPHERES = INT_MAX_SPHERES, NO_SPHERES = 0;

static void add_solid(const SDT_poly_def& solid) {
    sd_add_poly_def_to_work_poly(solid, work);
}

static void start_part(const SDT_poly_def& solid) {
    sd_empty_work_poly(work, "STATION COMP");
    add_solid(solid);
}

// Starts a part with a piece of the solid: the faces from row `first` to row `last`. Rows are counted along
// the length of the solid.
static void start_part_with_rows(const SDT_poly_def& solid, int segments, int first, int last) {
    start_part(solid);
    sd_part_poly_def = solid;
    sd_select_face_columns(segments, solid.face_count / segments, first, last);
}

namespace {
struct Shape {     // a simple shape with which ships collide; by default none
    int32_t kind;  // CO_CYLINDER and so on
    Angles angles;
    float first_size, second_size;  // their meaning depends on `kind`, as in the functions below
};
// Numbers that are stored with a box, but have no effect.
struct Unused {
    float first, second;
};
constexpr Shape cylinder_shape(Angles angles, float radius, float unused = 0) {
    return {CO_CYLINDER, angles, radius, unused};
}
constexpr Shape tube_shape(Angles angles, float inner_radius, float outer_radius) {
    return {CO_TUBE, angles, inner_radius, outer_radius};
}
// A spindle is pointed at both ends, a waisted spindle is thinnest in its middle.
constexpr Shape spindle_shape(Angles angles, float greatest_radius, float half_length) {
    return {CO_SPINDLE, angles, greatest_radius, half_length};
}
constexpr Shape waisted_spindle_shape(Angles angles, float greatest_radius, float half_length) {
    return {CO_WAISTED_SPINDLE, angles, greatest_radius, half_length};
}
// A box gets its size from the model of the part.
constexpr Shape box_shape(Angles angles, Unused unused) {
    return {CO_BOX, angles, unused.first, unused.second};
}
}  // namespace

// Stores the working model as the model of this part, and sets its collision shape.
static void finish_part(SDSTT_part_id id, int spheres, const Shape& shape = {}) {
    SDSTT_part& part = sdst_part(id);
    sd_prepare_d3d_structure(part.mesh, work);
    sd_create_bounding_spheres(part.mesh, spheres);
    if (!shape.kind) return;
    const auto [x, y, z] = shape.angles;
    sd_init_comp_bounds(part.mesh, part.bounds, shape.kind, x, y, z, shape.first_size, shape.second_size);
    part.radius = part.bounds.radius;
}

// Makes a part that consists of this solid alone.
static void make_part(SDSTT_part_id id, const SDT_poly_def& solid, int spheres, const Shape& shape = {}) {
    start_part(solid);
    finish_part(id, spheres, shape);
}

// Makes a metal frame from the edges of the solid's faces.
static void make_frame_part(SDSTT_part_id id, const SDT_poly_def& solid) {
    start_part(solid);
    sd_cut_frame(work);
    finish_part(id, COLLISION_SPHERES);
}

// Makes a part of glass in the shape of the solid.
static void make_glass_part(SDSTT_part_id id, const SDT_poly_def& solid, const Shape& shape = {}) {
    start_part(solid);
    sd_paint_as_glass(work);
    finish_part(id, NO_SPHERES, shape);
}

// ---- the parts

// Makes the glazed middle part of an upright tube with 12 sides: its frame, and the glass in this frame.
static void make_gallery(SDSTT_part_id frame, SDSTT_part_id glass, const SDT_poly_def& tube) {
    constexpr int SIDES = 12, FIRST_ROW = 1, LAST_ROW = 5;  // without the closed ends of the tube
    start_part_with_rows(tube, SIDES, FIRST_ROW, LAST_ROW);
    sd_cut_frame(work);
    finish_part(frame, COLLISION_SPHERES);
    start_part_with_rows(tube, SIDES, FIRST_ROW, LAST_ROW);
    sd_paint_as_glass(work);
    finish_part(glass, COLLISION_SPHERES, cylinder_shape(UPRIGHT, 200));
}

// Makes the parts that stand on a space station's axis: tops, the bottom and hubs (CENTRE). make_solid takes
// the number of sides, the profile, the cross-section, the length, the texture and the angles of a solid. The
// last argument of make_part is a simple shape with which ships collide.
static void create_axis_parts() {
    make_part(TOP1, make_solid(14, P_TOP1, circle(900), 900, SKIN, UPRIGHT), COLLISION_SPHERES,
              waisted_spindle_shape(UPRIGHT, 940, 900));
    // The top of alien stations is shorter, but has the same collision shape.
    make_part(TOP2, make_solid(14, P_TOP2, circle(1'000), 500, SKIN, UPRIGHT), COLLISION_SPHERES,
              waisted_spindle_shape(UPRIGHT, 940, 900));
    // The gallery below the top of alien stations is a drum: make_gallery makes its wall of glass, and the
    // frame of this wall. No station uses the closed drum (TOP_DOME).
    const SDT_poly_def drum = make_solid(12, P_CENTRE2, circle(600), 750, SKIN, UPRIGHT);
    make_part(TOP_DOME, drum, COLLISION_SPHERES);
    make_gallery(TOP_FRAME2, TOP_GLASS2, drum);
    make_part(BOTTOM, make_solid(14, P_BOTTOM, circle(500), 750, SKIN, UPRIGHT), COLLISION_SPHERES,
              cylinder_shape(UPRIGHT, 500, 750));  // 750 has no effect

    // Closed hubs of two heights, and a hub (CENTRE3) with windows around it
    constexpr Shape HUB = cylinder_shape(UPRIGHT, 200);
    make_part(CENTRE1, make_solid(12, P_CENTRE1, circle(200), SDST_HUB_HEIGHT, SKIN, UPRIGHT),
              COLLISION_SPHERES, HUB);
    make_part(CENTRE_TALL, make_solid(12, P_CENTRE1, circle(200), SDST_TALL_HUB_HEIGHT, SKIN, UPRIGHT),
              COLLISION_SPHERES, HUB);
    make_part(CENTRE3, make_solid(12, P_CENTRE2, circle(200), SDST_HUB_HEIGHT, SKIN, UPRIGHT),
              COLLISION_SPHERES, HUB);
    make_gallery(CENTRE_FRAME1, CENTRE_GLASS1, make_solid(12, P_CENTRE2, circle(300), 750, SKIN, UPRIGHT));
}

// Makes three parts in the shape of this solid: a closed hull, and the frame and the glass of a garden.
static void make_habitat(SDSTT_part_id hull, SDSTT_part_id frame, SDSTT_part_id glass,
                         const SDT_poly_def& solid, const Shape& shape) {
    make_part(hull, solid, COLLISION_SPHERES, shape);
    make_frame_part(frame, solid);
    make_glass_part(glass, solid);
}

// Makes the parts of a space station's rings and wheels. Each exists as a closed hull, and as the frame, the
// glass and the floor (BASE) of a garden. Also makes the curved hulls of alien stations. Sizes and angles are
// tuned by eye.
static void create_ring_parts() {
    // Segments: an eighth of the small ring (45 degrees), and a sixteenth of the large ring (22.5 degrees).
    // make_ring_piece takes the number of sides, the profile, the angle, the radius and the cross-section:
    // how far the piece reaches from its middle line along x, towards -y and towards +y. FLOOR lies entirely
    // on the +y side, from 20 to 70.
    constexpr Size TUBE = {200, 50, 250}, FLOOR = {120, -20, 70};
    make_habitat(RING1, RING_FRAME1, RING_GLASS1, make_ring_piece(10, P_RING1, 45'000, 900, TUBE, SKIN),
                 tube_shape(UPSIDE_DOWN, 750, 1'250));
    make_part(RING_BASE1, make_ring_piece(6, P_RING1, 45'000, 1'100, FLOOR, SKIN), NO_SPHERES);
    make_habitat(BIG_RING, BIG_RING_FRAME, BIG_RING_GLASS,
                 make_ring_piece(10, P_RING1, 22'500, 1'850, TUBE, SKIN),
                 tube_shape(UPSIDE_DOWN, 1'700, 2'250));
    make_part(BIG_RING_BASE, make_ring_piece(6, P_RING1, 22'500, 2'050, FLOOR, SKIN), NO_SPHERES);

    // Modules of wheels. make_solid takes the number of sides, the profile, the cross-section and the length.
    make_habitat(MODULE, MODULE_FRAME, MODULE_GLASS,
                 make_solid(10, P_RING1, {400, 50, 250}, 800, SKIN, UPRIGHT),
                 box_shape(UPRIGHT, Unused{0, 400}));
    make_part(MODULE_BASE, make_solid(10, P_RING1, {190, -20, 70}, 800, SKIN, UPRIGHT), NO_SPHERES);

    // The long and the short hulls of alien stations: quarters of a ring that are turned out of the ring's
    // plane
    constexpr Shape BOX = box_shape({}, Unused{0, 250});
    SDT_poly_def hull = turned(make_ring_piece(10, P_RING2, 90'000, 900, TUBE, SKIN), {0, 45'000, 0});
    make_part(SMALL_QUARTER1, turned(hull, {0, 0, 45'000}), NO_SPHERES, BOX);
    hull = turned(make_ring_piece(10, P_RING3, 90'000, 700, {300, 50, 250}, SKIN), {0, 70'000, 0});
    make_part(SMALL_QUARTER2, moved(turned(hull, {0, 0, 90'000}), {0, -200, 0}), NO_SPHERES, BOX);
}

// Makes the spokes of space stations: those between hubs and rings, and SPOKE2 and SPOKE3, which carry the
// glass roofs over the docking bays and are half as thick at one end.
static void create_spokes() {
    constexpr Shape THICK = cylinder_shape(ALONG_Z, 150), THIN = cylinder_shape(ALONG_Z, 120);
    // Number of sides, profile, cross-section, length, texture and angles
    make_part(SPOKE1, make_solid(12, P_SPOKE1, {90, 120, 120}, 900, SKIN), COLLISION_SPHERES, THICK);
    make_part(SPOKE4, make_solid(12, P_SPOKE1, {90, 120, 120}, 1'850, SKIN), COLLISION_SPHERES, THICK);
    make_part(SPOKE5, make_solid(12, P_SPOKE3, {90, 90, 200}, 900, SKIN, {0, 0, 315'000}), COLLISION_SPHERES,
              THICK);
    make_part(SPOKE6, make_solid(12, P_SPOKE3, {90, 90, 200}, 650, SKIN), COLLISION_SPHERES, THICK);
    // Number of sides, profile, cross-section, length, shift along z, and thickness of the first end
    make_part(SPOKE2, make_tapered_solid(8, P_SPOKE1, {120, 80, 100}, 1'300, 1'300, 0.5f), COLLISION_SPHERES,
              THIN);
    make_part(SPOKE3, make_tapered_solid(8, P_SPOKE1, {120, 80, 100}, 2'100, 2'100, 0.5f), COLLISION_SPHERES,
              THIN);
}

// Makes the bands of metal on the hulls of a space station's rings and modules, and the collars around
// spokes. The narrower RIM bands lie on top of the other bands. A cross-section says how far a band reaches
// from the line along its middle: along x, towards -y and towards +y.
static void create_strips() {
    const auto make_strip = [](SDSTT_part_id id, const SDT_poly_def& solid) {
        make_part(id, solid, NO_SPHERES);
        sdst_part(id).radius = solid.radius;  // make_part sets it only for parts with which ships collide
    };
    const auto bent = [](int32_t angle, float radius, Size size) {
        // A band is 10 degrees shorter than the segment of the ring on which it lies. Turning it by 5 degrees
        // brings it to the middle of the segment.
        return turned(make_ring_piece(8, P_STRIP, angle, radius, size, WRAPPED_METAL), {0, 5'000, 0});
    };
    // Bent bands for rings: angle, radius and cross-section
    make_strip(STRIP_R1, bent(35'000, 990, {220, 100, 100}));
    make_strip(STRIP_RIM1, bent(35'000, 1'090, {150, 30, 30}));
    make_strip(BIG_STRIP, bent(12'500, 1'940, {220, 100, 100}));
    make_strip(BIG_STRIP_RIM, bent(12'500, 2'040, {150, 30, 30}));
    // Straight bands for modules and spokes: number of sides, profile, cross-section, length, texture and
    // angles
    make_strip(MODULE_STRIP, make_solid(8, P_STRIP, {420, 100, 100}, 700, WRAPPED_METAL, UPRIGHT));
    make_strip(MODULE_STRIP_RIM, make_solid(8, P_STRIP, {350, 30, 30}, 700, WRAPPED_METAL, UPRIGHT));
    make_strip(SPOKE_COLLAR, make_solid(8, P_STRIP, {60, 150, 150}, 600, METAL, {0, 0, 90'000}));
}

// Makes metal plates: for the joints between the segments of a space station's rings (SPACER_R1), for the
// long and short hulls of alien stations (SPACER_R2 and SPACER_R3), and for the ends of modules (MODULE_CAP).
// All sizes are tuned by eye.
static void create_spacers() {
    constexpr int SIDES = 10;
    constexpr Angles SIDEWAYS = {0, 0, 270'000};
    // make_solid takes the cross-section of a plate (how far it reaches along x, towards -y and towards +y),
    // its thickness, its texture and its angles, and how far the turned plate is moved along z.
    make_part(SPACER_R1, make_solid(SIDES, P_DISC, {240, 90, 290}, 100, METAL, SIDEWAYS, 50), NO_SPHERES,
              cylinder_shape(SIDEWAYS, 290));
    // SPACER_R2 and SPACER_R3 consist of three overlapping plates, each of them tilted by an angle.
    const auto plate = [](Size size, int32_t tilt, const MTT_vector& position) {
        constexpr float THICKNESS = 200;
        return moved(make_solid(SIDES, P_DISC, size, THICKNESS, METAL, {tilt, 0, 0}, THICKNESS / 2),
                     position);
    };
    start_part(plate({140, 50, 390}, 90'000, {-300, 400, 100}));
    add_solid(plate({240, 90, 490}, 90'000, {0, 100, 0}));
    add_solid(plate({140, 50, 390}, 90'000, {300, -200, 100}));
    finish_part(SPACER_R2, NO_SPHERES, box_shape({}, Unused{290, 0}));
    start_part(plate({240, 50, 290}, 45'000, {0, 380, 440}));
    add_solid(plate({340, 90, 390}, 120'000, {0, -270, 100}));
    add_solid(plate({340, 90, 390}, 90'000, {0, 0, 120}));
    finish_part(SPACER_R3, NO_SPHERES, box_shape({}, Unused{290, 0}));
    make_part(MODULE_CAP, moved(make_solid(SIDES, P_DISC, {440, 90, 290}, 100, METAL, UPRIGHT), {0, -50, 0}),
              NO_SPHERES, cylinder_shape(UPRIGHT, 440));
}

// Makes the flat discs that hide the joints along a space station's axis, and two open hoops. The last
// argument of make_part is a simple shape with which ships collide: for a disc a cylinder with its radius,
// for a hoop a tube with its inner and outer radius. With NO_SPHERES, debris flies through the part.
static void create_discs() {
    // clang-format off
    constexpr struct { SDSTT_part_id id; int segments; float radius, thickness; Angles angles; } DISCS[] = {
        {SPARE_DISC, 10,   140, 100, UPRIGHT},
        {DISC1,      10,   240, 100, UPRIGHT},
        {DISC2,      14,   530, 100, UPRIGHT},
        {SPACER_C3,  14,   960, 150, UPRIGHT},
        {DISC3,      10,   240, 100, ALONG_Z},
        {DISC4,      14,   530, 100, ALONG_Z},
        {DISC5,      20,   750, 120, ALONG_Z},
        {BASE_DISC,  30, 1'900, 160, UPRIGHT},
    };
    // clang-format on
    for (const auto& [id, segments, radius, thickness, angles] : DISCS)
        make_part(id, make_solid(segments, P_DISC, circle(radius), thickness, METAL, angles), NO_SPHERES,
                  {CO_CYLINDER, angles, radius, 0});
    const auto make_hoop = [](SDSTT_part_id id, float radius) {
        make_part(id, make_solid(20, P_HOOP, circle(radius), 100, METAL, UPSIDE_DOWN), NO_SPHERES,
                  {CO_TUBE, UPSIDE_DOWN, radius - 150, radius});
    };
    make_hoop(COMP_RING1, 1'040);
    make_hoop(BIG_COMP_RING, 1'740);
}

// Makes a glass dome of a space station in the working model: half a sphere with this radius, scaled to a
// height of 650. If `frame` is true, makes the metal frame of the dome, otherwise its glass. The dome rises
// towards -y, which is up in stations; then `angles` turn it.
static void sdst_create_dome_part(float radius, Angles angles, bool frame) {
    constexpr float SPHERE = 20;  // radius of the sphere from which the dome is made
    constexpr float HEIGHT = 650;
    sd_empty_work_poly(work, "STATION COMP");
    constexpr bool ROUND_CAPS = true;
    sdpg_create_base_sphere(work, SPHERE, ROUND_CAPS);
    sdpg_subdivide_sphere(work);
    // Keep only the upper half of the sphere, and of the frame only the edges of the panes. In spite of their
    // names, both functions remove the lower half here: they cut off positive y, which is down in stations.
    if (frame) {
        constexpr float FRAME_WIDTH = 0.1f;  // as a share of the way from a pane's corner to its middle
        constexpr uint8_t ONE_SIDED = 0;     // the renderer shows frames from both sides anyway
        sdpg_cut_upper_half_inset(work, FRAME_WIDTH, ONE_SIDED);
        sd_paint_as_frame(work);
    } else {
        sdpg_cut_upper_half(work);
        sd_paint_as_glass(work);
    }
    for (int i = 0; i < work.vertex_count; ++i) {
        MTT_vector& v = work.vertices[i];
        v = {float(double(v.x) * radius / SPHERE), float(double(v.y) * HEIGHT / SPHERE),
             float(double(v.z) * radius / SPHERE)};
    }
    sd_rotate_vertices(work.vertex_count, work.vertices, angles.x, angles.y, angles.z);
    for (int i = 0; i < work.face_count; ++i) sd_det_face_normal(work.vertices, work.faces[i]);
    sd_det_vertex_normals(work);
    work.radius = sd_det_radius(work.vertex_count, work.vertices);
}

// Makes the two sizes of a space station's domes, their glass and their frames, and the dish on which the
// small dome stands. sdst_create_dome_part makes a dome in the shared working model, and finish_part stores
// it as a part. Ships collide with the shape of the glass, debris with spheres that cover the frame.
static void create_domes() {
    constexpr float SMALL = 658.82355f, LARGE = 1'788.2354f;  // radii of the domes
    constexpr bool FRAME = true, GLASS = false;
    make_part(BS1, make_solid(14, P_DISH, circle(700), 1'200, SKIN), COLLISION_SPHERES,
              waisted_spindle_shape(ALONG_Z, 700, 1'200));
    sdst_create_dome_part(SMALL, UPSIDE_DOWN, GLASS);
    finish_part(BS_GLASS1, NO_SPHERES, waisted_spindle_shape(UPSIDE_DOWN, SMALL, 650));
    sdst_create_dome_part(SMALL, UPSIDE_DOWN, FRAME);
    finish_part(BS_FRAME1, COLLISION_SPHERES);
    sdst_create_dome_part(LARGE, {}, GLASS);
    finish_part(DOME_GLASS, NO_SPHERES, spindle_shape(UPRIGHT, 2'060, 650));  // a little wider than the dome
    sdst_create_dome_part(LARGE, {}, FRAME);
    finish_part(DOME_FRAME, COLLISION_SPHERES);
}

// Makes a piece of the glass roof over a space station's docking bays, and its frame. The piece is half a
// pipe that is bent to an arc around the station's axis, with this angle and radius. Ships collide with
// `shape`.
static void make_canopy(SDSTT_part_id glass, SDSTT_part_id frame, int32_t angle, float radius,
                        const Shape& shape) {
    SDT_poly_def roof = sdst_canopy_model;
    sd_fit_vertices_to_size(roof.vertex_count, roof.vertices, 300, 150, 500);  // sizes along x, y and z
    sd_bend_canopy(roof, angle, radius);
    make_glass_part(glass, roof, shape);
    make_frame_part(frame, roof);
}

// Makes the glass roofs over the docking bays of space stations. Human stations have a circular roof of 8 or
// 16 pieces, each with an angle and a radius. Alien stations have a glass hood over each bay, in a frame on a
// metal hinge. Sizes are tuned by eye.
static void create_canopies() {
    make_canopy(CANOPY_GLASS1, CANOPY_FRAME1, 45'000, 1'600, tube_shape(UPSIDE_DOWN, 1'300, 2'000));
    make_canopy(CANOPY_GLASS16, CANOPY_FRAME16, 22'500, 2'400, tube_shape(UPSIDE_DOWN, 2'050, 2'900));

    // The hinge has 8 sides, is 300 long and moved by 50 along z, and 1.5 times as thick at one end.
    SDT_poly_def hinge = turned(make_tapered_solid(8, P_SPOKE2, {30, 10, 50}, 300, 50, 1.5f), {0, 90'000, 0});
    // The hinge shows only a small rectangle of the texture.
    sd_remap_face_tex_coords(hinge.face_count, hinge.faces, {{0, 0, 255, 255}, {210, 0, 243, 56}});
    // The hood is the first part of a solid with a slanted cross-section. It ends at this cross-section, and
    // so gets a slanted edge. Its faces are the rows 0 to 3 of the solid.
    constexpr int SIDES = 10, FIRST_ROW = 0, LAST_ROW = 3;
    constexpr float THICKER = 1.2f, LENGTH = 300, STRETCH_MINUS_Y = 2, STRETCH_PLUS_Y = 1.5f;
    const SDT_poly_def hood = make_slanted_solid(SIDES, P_COWL, {100, 100, 120}, THICKER, LENGTH,
                                                 STRETCH_MINUS_Y, STRETCH_PLUS_Y, {0, 270'000, 0});
    start_part_with_rows(hood, SIDES, FIRST_ROW, LAST_ROW);
    sd_cut_frame(work);
    add_solid(hinge);
    finish_part(CANOPY_FRAME3, COLLISION_SPHERES);
    start_part_with_rows(hood, SIDES, FIRST_ROW, LAST_ROW);
    sd_paint_as_glass(work);
    finish_part(CANOPY_GLASS3, NO_SPHERES, cylinder_shape({}, 500));
}

// Makes an advertising screen. Ships collide with a box around it.
static void create_screen() {
    SDT_poly_def panel = sdst_screen_model;
    panel.texture = BM_ADVERT_SLOT;
    sd_fit_vertices_to_size(panel.vertex_count, panel.vertices, 144, 99, 20);
    make_part(SCREEN1, panel, NO_SPHERES, box_shape({}, Unused{0, 144}));
}

// Makes a round, nearly flat lawn for the domes of space stations. The grass is on its -z side.
static void sdst_create_earthwork_part(SDSTT_part_id id, float radius) {
    // Start with a coarse disc, in which the grass is still on the +z side, and make it as large as the lawn.
    constexpr float HEIGHT = 100;
    constexpr uint8_t GRASS = 3;
    FRT_fractal_poly& mesh = sdbd_begin_earthwork(sdst_earth_model, GRASS);
    for (int i = 0; i < mesh.vertex_count; ++i) {
        MTT_vector& v = mesh.positions[i];
        v = {v.x * radius, v.y * radius, v.z > 0 ? HEIGHT : v.z * HEIGHT};  // makes the upper side flat
        mesh.directions[i] = {0, 0, 1};                                     // bumps rise along z
    }
    // Split the disc into finer triangles, make it a little uneven, and turn it over. The function also makes
    // hills, which it sinks into the ground until one storey is left. So it leaves a height of one storey
    // alone.
    constexpr int PASSES = 1;  // how often each triangle is split into four
    constexpr float ROUGHNESS = 10, MODEL_RADIUS = 1, ONE_STOREY = 1;
    sd_empty_work_poly(work, "STATION COMP");
    sdbd_subdivide_earthwork(PASSES, MODEL_RADIUS, ROUGHNESS, ONE_STOREY);
    sdbd_round_earthwork(0.85 * radius, radius);  // moves vertices beyond 0.85 * radius to a round edge
    finish_part(id, NO_SPHERES);
}

// Makes the two kinds of masts on top of space stations. Each is a flat plate: a disc with six corners, which
// are moved to the points of `outline` (x, y, 0). The long tip of a mast lies at its lowest x.
static void sdst_create_tower_parts() {
    const auto make_mast = [](SDSTT_part_id id, std::initializer_list<MTT_vector> outline) {
        constexpr Angles HALF_TURN = {0, 180'000, 0};
        constexpr int CORNERS = 6;
        constexpr float THICKNESS = 100;
        // The cross-section {240, 90, 290} doesn't matter: sd_shape_segments_to_outline moves all corners.
        SDT_poly_def mast =
            make_solid(CORNERS, P_DISC, {240, 90, 290}, THICKNESS, METAL, ALONG_Z, THICKNESS / 2);
        sd_shape_segments_to_outline(mast, outline.begin(), int(outline.size()));
        make_part(id, turned(mast, HALF_TURN), NO_SPHERES, box_shape(HALF_TURN, Unused{0, 290}));
    };
    make_mast(TOWER1, {{500, 500, 0},
                       {500, -100, 0},
                       {-1'250, -300, 0},
                       {-1'250, -200, 0},
                       {-200, 200, 0},
                       {-300, 700, 0}});
    make_mast(TOWER2,
              {{500, 500, 0}, {500, -100, 0}, {-550, -500, 0}, {-550, -400, 0}, {100, 0, 0}, {100, 600, 0}});
}

// Writes the size of each model of which space stations consist to the diagnostics log, under the names that
// these lines have always had.
static void report_sizes() {
    // clang-format off
    constexpr struct { const char* name; SDSTT_part_id id; } LINES[] = {
        {"top1", TOP1},                   {"top2", TOP2},                   {"bottom", BOTTOM},
        {"centre1", CENTRE1},             {"centre3", CENTRE3},             {"centre_frame1", CENTRE_FRAME1},
        {"ring1", RING1},                 {"ring2", SMALL_QUARTER1},        {"ring3", SMALL_QUARTER2},
        {"cyl3", MODULE},                 {"ring_frame1", RING_FRAME1},     {"comp_ring1", COMP_RING1},
        {"spacer_r1", SPACER_R1},         {"spacer_r2", SPACER_R2},         {"spacer_r3", SPACER_R3},
        {"spacer_c3", SPACER_C3},         {"strip_r1", STRIP_R1},           {"spoke1", SPOKE1},
        {"spoke2", SPOKE2},               {"spoke3", SPOKE3},               {"spoke4", SPOKE4},
        {"spoke5", SPOKE5},               {"spoke6", SPOKE6},               {"bs1", BS1},
        {"bs_glass1", BS_GLASS1},         {"bs_frame1", BS_FRAME1},         {"canopy_glass1", CANOPY_GLASS1},
        {"canopy_frame1", CANOPY_FRAME1}, {"canopy_glass3", CANOPY_GLASS3}, {"canopy_frame3", CANOPY_FRAME3},
        {"earthwork1", EARTHWORK1},
    };
    // clang-format on
    for (const auto& line : LINES) {
        char name[40];
        snprintf(name, sizeof name, "sdst_%s_pd_id", line.name);
        sp_report_model_size(name, sdst_part(line.id).mesh);
    }
}

// The models of each kind of tree, one for each detail level, as rows of the Poly Table (the table of all
// models). Level 0 is the finest. The finest models are also stored in the parts TREE1, TREE2 and TREE3.
static uint16_t tree_levels[SDST_TREES][VE_LEVELS];
// Height and radius of the finest model of each kind of tree.
static struct { float height, radius; } tree_sizes[SDST_TREES];

// Start-up: builds all parts from which space stations are put together.
void sdst_create_station_parts() {
    for (SDSTT_part& part : parts) part = {};
    for (auto& levels : tree_levels) std::ranges::fill(levels, INT_NO_MODEL);
    constexpr int32_t ANY_SEED = 0;  // these trees are replaced after each jump to a star system
    sdst_create_station_trees(ANY_SEED);
    create_axis_parts();
    create_ring_parts();
    create_spokes();
    create_strips();
    create_spacers();
    create_discs();
    create_domes();
    create_canopies();
    create_screen();
    sdst_create_earthwork_part(EARTHWORK1, 650);  // the numbers are the radii of the lawns
    sdst_create_earthwork_part(EARTHWORK2, 1'720);
    sdst_create_tower_parts();
    report_sizes();
}

// Replaces the three kinds of trees that grow in the gardens of a star system's space stations, and measures
// their finest models. `seed` is the star's number. Trees of stations grow along +z.
void sdst_create_station_trees(int32_t seed) {
    for (int i = 0; i < SDST_TREES; ++i) {
        ve_create_station_tree(seed, i, tree_levels[i]);
        sdst_part(sdst_tree(i)).mesh = tree_levels[i][0];  // the finest model
        tree_sizes[i] = {};
        const INT_d3d_poly_def* model = sp_find_model(tree_levels[i][0]);
        for (int k = 0; model && k < model->vertex_count; ++k) {
            const D3DT_vertex& v = model->vertices[k];
            tree_sizes[i] = {std::max(tree_sizes[i].height, v.z),
                             std::max(tree_sizes[i].radius, sqrtf(v.x * v.x + v.y * v.y))};
        }
    }
}

// Returns the model of a tree that suits its size on the screen. `finest` is the tree's finest model,
// `pixels` the size of one world unit on the screen. If `finest` belongs to none of the station trees,
// returns `finest`.
uint16_t sdst_det_tree_model(uint16_t finest, float pixels) {
    // Behind glass, coarser models are good enough: choose the model as if the tree were half as large.
    constexpr float BEHIND_GLASS = 0.5f;
    const INT_d3d_poly_def* model = sp_find_model(finest);
    for (const auto& levels : tree_levels)
        if (model && levels[0] == finest) return levels[ve_det_level(BEHIND_GLASS * model->radius * pixels)];
    return finest;
}

// Returns the factor, at most 1, by which a tree in a space station is shrunk so that it fits under the
// glass. Returns 1 if it is none of the station's kinds of trees.
float sdst_det_tree_scale(const SDT_component& tree) {
    // The room that a tree has under the glass, by where it stands.
    constexpr struct { float height, radius; } GARDEN = {230, 92}, BIOSPHERE = {310, 180}, LAWN = {330, 180};
    const auto& room = tree.type == SDST_GARDEN_TREE      ? GARDEN
                       : tree.type == SDST_BIOSPHERE_TREE ? BIOSPHERE
                                                          : LAWN;
    for (int i = 0; i < SDST_TREES; ++i)
        if (tree_levels[i][0] == tree.mesh)  // the finest model of this kind of tree
            return std::min({1.0f, room.height / tree_sizes[i].height, room.radius / tree_sizes[i].radius});
    return 1;
}
