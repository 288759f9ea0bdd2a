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
// The profiles of space stations. A profile's number identifies it in sd_cyl_profile_table.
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
    // True: the texture runs once around one half of the solid, and mirrored around the other half. False:
    // each side of the solid shows the whole texture.
    bool wrap;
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

// `segments` is the number of sides. `angles` turn the solid, and then `move_z` moves it.
static SDT_cyl_comp describe_solid(int segments, Profile profile, Size size, float length, Paint paint,
                                   Angles angles = {}, float move_z = 0) {
    SDT_cyl_comp c;
    c.segments = segments;
    c.type = profile;
    c.distortion = SD_WIDTH;                 // scales the solid to the width, height and depth below
    c.suppress_top = c.suppress_bottom = 1;  // the sizes of the middle hold for the whole solid
    set_sizes(c.width, size.width, size.width, size.width);
    set_sizes(c.height, size.width, size.minus_y, size.width);  // `height` is measured towards -y
    set_sizes(c.depth, size.width, size.plus_y, size.width);    // `depth` is measured towards +y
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

static SDT_poly_def make_solid(int segments, Profile profile, Size size, float length, Paint paint,
                               Angles angles = {}, float move_z = 0) {
    return build_solid(describe_solid(segments, profile, size, length, paint, angles, move_z));
}

// Makes a piece of a ring around the y axis: a tube that is bent by this angle, at this radius.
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
    c.distortion = SD_TAPER;  // ignores suppress_top and suppress_bottom
    set_sizes(c.width, factor * size.width, size.width, size.width);
    set_sizes(c.height, factor * size.minus_y, size.minus_y, size.minus_y);
    set_sizes(c.depth, factor * size.plus_y, size.plus_y, size.plus_y);
    return build_solid(c);
}

// The hood of a docking bay is made from this solid. One of its cross-sections is slanted (the one that
// SDT_cyl_profile::length_vertex names for the profile): stretch_minus_y moves its upper edge (-y) along the
// solid, stretch_plus_y its lower edge. `factor` makes the whole solid thicker.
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

// ---- from solids to parts: start a part with a solid, add more solids, and finish the part

static SDT_work_poly& work = sd_work_poly;
// Debris and fragments of asteroids collide with the spheres that cover a part. How many spheres a part gets
// at most:
constexpr int STOPS_DEBRIS = INT_MAX_SPHERES, LETS_DEBRIS_THROUGH = 0;

static void add_solid(const SDT_poly_def& solid) {
    sd_add_poly_def_to_work_poly(solid, work);
}

static void start_part(const SDT_poly_def& solid) {
    sd_empty_work_poly(work, "STATION COMP");
    add_solid(solid);
}

// Only uses the solid's faces in the rows `first` to `last`. A row runs around the solid.
static void start_part_with_rows(const SDT_poly_def& solid, int segments, int first, int last) {
    start_part(solid);
    sd_part_poly_def = solid;
    // Replaces the faces of the working model by those rows of sd_part_poly_def.
    sd_select_face_columns(segments, solid.face_count / segments, first, last);
}

namespace {
// The simple shape with which ships collide in place of a part's model. By default, a part has no such shape.
struct Shape {
    int32_t kind;  // CO_CYLINDER and so on
    Angles angles;
    float first_size, second_size;  // what they measure depends on `kind`: see the functions below
};
constexpr Shape ships_hit_cylinder(Angles angles, float radius) {
    return {CO_CYLINDER, angles, radius, 0};
}
constexpr Shape ships_hit_tube(float inner_radius, float outer_radius) {
    return {CO_TUBE, UPSIDE_DOWN, inner_radius, outer_radius};
}
// A spindle is pointed at both ends. An hourglass (a waisted spindle) is thinnest in its middle.
constexpr Shape ships_hit_spindle(Angles angles, float greatest_radius, float half_length) {
    return {CO_SPINDLE, angles, greatest_radius, half_length};
}
constexpr Shape ships_hit_hourglass(Angles angles, float greatest_radius, float half_length) {
    return {CO_WAISTED_SPINDLE, angles, greatest_radius, half_length};
}
constexpr Angles HALF_TURN = {0, 180'000, 0};
// Boxes around a part. They get their size from the part's model: first_size and second_size have no effect.
constexpr Shape MODULE_BOX = {CO_BOX, UPRIGHT, 0, 400}, ALIEN_HULL_BOX = {CO_BOX, {}, 0, 250},
                PLATES_BOX = {CO_BOX, {}, 290, 0}, SCREEN_BOX = {CO_BOX, {}, 0, 144},
                MAST_BOX = {CO_BOX, HALF_TURN, 0, 290};
// A cylinder's first_size is its radius. Its second_size has no effect.
constexpr Shape BOTTOM_CYLINDER = {CO_CYLINDER, UPRIGHT, 500, 750};
}  // namespace

// `spheres` is STOPS_DEBRIS or LETS_DEBRIS_THROUGH.
static void finish_part(SDSTT_part_id id, int spheres, const Shape& shape = {}) {
    SDSTT_part& part = sdst_part(id);
    sd_prepare_d3d_structure(part.mesh, work);
    sd_create_bounding_spheres(part.mesh, spheres);
    if (!shape.kind) return;
    const auto [x, y, z] = shape.angles;
    sd_init_comp_bounds(part.mesh, part.bounds, shape.kind, x, y, z, shape.first_size, shape.second_size);
    part.radius = part.bounds.radius;
}

static void make_part(SDSTT_part_id id, const SDT_poly_def& solid, int spheres, const Shape& shape = {}) {
    start_part(solid);
    finish_part(id, spheres, shape);
}

static void make_frame_part(SDSTT_part_id id, const SDT_poly_def& solid) {
    start_part(solid);
    sd_cut_frame(work);
    finish_part(id, STOPS_DEBRIS);
}

static void make_glass_part(SDSTT_part_id id, const SDT_poly_def& solid, const Shape& shape = {}) {
    start_part(solid);
    sd_paint_as_glass(work);
    finish_part(id, LETS_DEBRIS_THROUGH, shape);
}

// ---- parts on the station's axis

static SDT_poly_def make_upright_solid(int sides, Profile profile, float radius, float height) {
    return make_solid(sides, profile, circle(radius), height, SKIN, UPRIGHT);
}

constexpr int GALLERY_SIDES = 12;
// A gallery is a drum with a wall of glass. Takes the closed drum, and makes the frame and the glass as two
// parts.
static void make_gallery(SDSTT_part_id frame, SDSTT_part_id glass, const SDT_poly_def& drum) {
    constexpr int FIRST_ROW = 1, LAST_ROW = 5;  // rows of faces: the wall, without the drum's ends
    constexpr float HUB_RADIUS = 200;           // ships collide with the hub inside, not with the glass
    start_part_with_rows(drum, GALLERY_SIDES, FIRST_ROW, LAST_ROW);
    sd_cut_frame(work);
    finish_part(frame, STOPS_DEBRIS);
    start_part_with_rows(drum, GALLERY_SIDES, FIRST_ROW, LAST_ROW);
    sd_paint_as_glass(work);
    finish_part(glass, STOPS_DEBRIS, ships_hit_cylinder(UPRIGHT, HUB_RADIUS));
}

static void create_ends() {
    // Number of sides, profile, radius and height
    const SDT_poly_def human_top = make_upright_solid(14, P_TOP1, 900, 900);
    const SDT_poly_def alien_top = make_upright_solid(14, P_TOP2, 1'000, 500);
    const SDT_poly_def drum = make_upright_solid(GALLERY_SIDES, P_CENTRE2, 600, 750);
    const SDT_poly_def bottom = make_upright_solid(14, P_BOTTOM, 500, 750);

    constexpr float RADIUS = 940, HALF_HEIGHT = 900;
    constexpr Shape TOP_SHAPE = ships_hit_hourglass(UPRIGHT, RADIUS, HALF_HEIGHT);
    make_part(TOP1, human_top, STOPS_DEBRIS, TOP_SHAPE);
    make_part(TOP2, alien_top, STOPS_DEBRIS, TOP_SHAPE);
    make_part(TOP_DOME, drum, STOPS_DEBRIS);     // no station uses the closed drum
    make_gallery(TOP_FRAME2, TOP_GLASS2, drum);  // a drum with walls of glass, below the alien top
    make_part(BOTTOM, bottom, STOPS_DEBRIS, BOTTOM_CYLINDER);
}

static void create_hubs() {
    const auto make_hub = [](SDSTT_part_id id, Profile profile, float height) {
        constexpr float RADIUS = 200;
        make_part(id, make_upright_solid(12, profile, RADIUS, height), STOPS_DEBRIS,
                  ships_hit_cylinder(UPRIGHT, RADIUS));
    };
    make_hub(CENTRE1, P_CENTRE1, SDST_HUB_HEIGHT);
    make_hub(CENTRE_TALL, P_CENTRE1, SDST_TALL_HUB_HEIGHT);
    // The hub of alien stations, and the gallery of glass around it.
    make_hub(CENTRE3, P_CENTRE2, SDST_HUB_HEIGHT);
    constexpr float RADIUS = 300, HEIGHT = 750;
    make_gallery(CENTRE_FRAME1, CENTRE_GLASS1, make_upright_solid(GALLERY_SIDES, P_CENTRE2, RADIUS, HEIGHT));
}

// ---- parts around the axis

static void make_habitat(SDSTT_part_id hull, SDSTT_part_id frame, SDSTT_part_id glass,
                         const SDT_poly_def& solid, const Shape& shape) {
    make_part(hull, solid, STOPS_DEBRIS, shape);
    make_frame_part(frame, solid);
    make_glass_part(glass, solid);
}

static void create_ring_segments() {
    constexpr int32_t EIGHTH = 45'000, SIXTEENTH = 22'500;  // of a ring
    const auto bend_hull = [](int32_t angle, float radius) {
        constexpr Size HULL = {.width = 200, .minus_y = 50, .plus_y = 250};
        constexpr int SIDES = 10;
        return make_ring_piece(SIDES, P_RING1, angle, radius, HULL, SKIN);
    };
    const auto bend_floor = [](int32_t angle, float radius) {
        // A negative minus_y: the floor lies on one side of the axis, between y = 20 and y = 70.
        constexpr Size FLOOR = {.width = 120, .minus_y = -20, .plus_y = 70};
        constexpr int SIDES = 6;
        return make_ring_piece(SIDES, P_RING1, angle, radius, FLOOR, SKIN);
    };
    // Ships collide with a tube in place of the ring. The numbers are its inner and outer radius.
    constexpr Shape SMALL_RING = ships_hit_tube(750, 1'250), LARGE_RING = ships_hit_tube(1'700, 2'250);
    make_habitat(RING1, RING_FRAME1, RING_GLASS1, bend_hull(EIGHTH, 900), SMALL_RING);
    make_part(RING_BASE1, bend_floor(EIGHTH, 1'100), LETS_DEBRIS_THROUGH);
    make_habitat(BIG_RING, BIG_RING_FRAME, BIG_RING_GLASS, bend_hull(SIXTEENTH, 1'850), LARGE_RING);
    make_part(BIG_RING_BASE, bend_floor(SIXTEENTH, 2'050), LETS_DEBRIS_THROUGH);
}

static void create_modules() {
    constexpr int SIDES = 10;
    constexpr float HEIGHT = 800;
    constexpr Size HULL = {.width = 400, .minus_y = 50, .plus_y = 250};
    constexpr Size FLOOR = {.width = 190, .minus_y = -20, .plus_y = 70};
    make_habitat(MODULE, MODULE_FRAME, MODULE_GLASS, make_solid(SIDES, P_RING1, HULL, HEIGHT, SKIN, UPRIGHT),
                 MODULE_BOX);
    make_part(MODULE_BASE, make_solid(SIDES, P_RING1, FLOOR, HEIGHT, SKIN, UPRIGHT), LETS_DEBRIS_THROUGH);
}

static void create_alien_hulls() {
    constexpr int SIDES = 10;
    constexpr int32_t QUARTER = 90'000;
    constexpr float LONG_RADIUS = 900, SHORT_RADIUS = 700;  // of the rings of the long and the short hull
    constexpr Size SLIM = {.width = 200, .minus_y = 50, .plus_y = 250};
    constexpr Size WIDE = {.width = 300, .minus_y = 50, .plus_y = 250};
    // Each hull begins as a quarter of a ring around the y axis. Turn the middle of the long hull to -z, and
    // tilt the hull.
    SDT_poly_def long_hull = make_ring_piece(SIDES, P_RING2, QUARTER, LONG_RADIUS, SLIM, SKIN);
    long_hull = turned(turned(long_hull, {0, 45'000, 0}), {0, 0, 45'000});
    make_part(SMALL_QUARTER1, long_hull, LETS_DEBRIS_THROUGH, ALIEN_HULL_BOX);

    // Stand the short hull upright, so that it curves along the station's axis. Its lower end lies nearer to
    // the axis than its upper end; with 45,000, half of its arc, both would be equally far.
    SDT_poly_def short_hull = make_ring_piece(SIDES, P_RING3, QUARTER, SHORT_RADIUS, WIDE, SKIN);
    short_hull = turned(turned(short_hull, {0, 70'000, 0}), {0, 0, 90'000});
    short_hull = moved(short_hull, {0, -200, 0});  // up, until it is in the middle
    make_part(SMALL_QUARTER2, short_hull, LETS_DEBRIS_THROUGH, ALIEN_HULL_BOX);
}

static void create_spokes() {
    const auto make_spoke = [](SDSTT_part_id id, Profile profile, Size size, float length, Angles angles) {
        constexpr int SIDES = 12;
        constexpr float COLLISION_RADIUS = 150;
        make_part(id, make_solid(SIDES, profile, size, length, SKIN, angles), STOPS_DEBRIS,
                  ships_hit_cylinder(ALONG_Z, COLLISION_RADIUS));
    };
    constexpr Size HUMAN = {.width = 90, .minus_y = 120, .plus_y = 120};
    constexpr Size ALIEN = {.width = 90, .minus_y = 90, .plus_y = 200};
    constexpr Angles TILTED = {0, 0, 315'000};  // like the long hulls of alien stations
    make_spoke(SPOKE1, P_SPOKE1, HUMAN, 900, ALONG_Z);
    make_spoke(SPOKE4, P_SPOKE1, HUMAN, 1'850, ALONG_Z);
    make_spoke(SPOKE5, P_SPOKE3, ALIEN, 900, TILTED);
    make_spoke(SPOKE6, P_SPOKE3, ALIEN, 650, ALONG_Z);
}

static void create_roof_spokes() {
    const auto make_spoke = [](SDSTT_part_id id, float length) {
        constexpr Size SIZE = {.width = 120, .minus_y = 80, .plus_y = 100};
        constexpr float FIRST_END = 0.5f;  // the first end is half as thick as the other
        const float move_z = length;       // so that the spoke lies at z = 0 to length, not -length to 0
        make_part(id, make_tapered_solid(8, P_SPOKE1, SIZE, length, move_z, FIRST_END), STOPS_DEBRIS,
                  ships_hit_cylinder(ALONG_Z, 120));
    };
    make_spoke(SPOKE2, 1'300);
    make_spoke(SPOKE3, 2'100);
}

// ---- metal on hulls and joints

// Makes a band of metal that lies on a hull. Nothing collides with it.
static void make_strip(SDSTT_part_id id, const SDT_poly_def& solid) {
    make_part(id, solid, LETS_DEBRIS_THROUGH);
    sdst_part(id).radius = solid.radius;  // make_part sets it only for parts with which ships collide
}

// On each segment of a ring lies a wide band of metal, and on top of it a narrow one (RIM).
static void create_ring_strips() {
    constexpr int32_t SHORTER = 10'000;  // a band is 10 degrees shorter than the segment on which it lies
    const auto bend_strip = [](int32_t angle, float radius, Size size) {
        constexpr int SIDES = 8;
        constexpr Angles CENTRED = {0, SHORTER / 2, 0};  // leaves equal gaps at both ends of the segment
        return turned(make_ring_piece(SIDES, P_STRIP, angle, radius, size, WRAPPED_METAL), CENTRED);
    };
    constexpr Size WIDE = {.width = 220, .minus_y = 100, .plus_y = 100};
    constexpr Size NARROW = {.width = 150, .minus_y = 30, .plus_y = 30};
    // How far a band of metal reaches around its ring. The small ring has 8 segments, the large ring 16.
    constexpr int32_t SMALL_RING = 45'000 - SHORTER, LARGE_RING = 22'500 - SHORTER;
    make_strip(STRIP_R1, bend_strip(SMALL_RING, 990, WIDE));
    make_strip(STRIP_RIM1, bend_strip(SMALL_RING, 1'090, NARROW));
    make_strip(BIG_STRIP, bend_strip(LARGE_RING, 1'940, WIDE));
    make_strip(BIG_STRIP_RIM, bend_strip(LARGE_RING, 2'040, NARROW));
}

static void create_straight_strips() {
    constexpr int SIDES = 8;
    constexpr Size WIDE = {.width = 420, .minus_y = 100, .plus_y = 100};
    constexpr Size NARROW = {.width = 350, .minus_y = 30, .plus_y = 30};
    constexpr Size COLLAR = {.width = 60, .minus_y = 150, .plus_y = 150};
    constexpr float LENGTH = 700, COLLAR_LENGTH = 600;
    make_strip(MODULE_STRIP, make_solid(SIDES, P_STRIP, WIDE, LENGTH, WRAPPED_METAL, UPRIGHT));
    make_strip(MODULE_STRIP_RIM, make_solid(SIDES, P_STRIP, NARROW, LENGTH, WRAPPED_METAL, UPRIGHT));
    make_strip(SPOKE_COLLAR, make_solid(SIDES, P_STRIP, COLLAR, COLLAR_LENGTH, METAL, {0, 0, 90'000}));
}

static SDT_poly_def make_plate(Size size, float thickness, Angles angles, float move_z = 0) {
    return make_solid(10, P_DISC, size, thickness, METAL, angles, move_z);
}

static void create_ring_spacer() {
    constexpr Size SIZE = {.width = 240, .minus_y = 90, .plus_y = 290};
    constexpr float THICKNESS = 100;
    constexpr Angles SIDEWAYS = {0, 0, 270'000};
    make_part(SPACER_R1, make_plate(SIZE, THICKNESS, SIDEWAYS, THICKNESS / 2), LETS_DEBRIS_THROUGH,
              ships_hit_cylinder(SIDEWAYS, SIZE.plus_y));
}

// On each hull of an alien station lie three tilted plates that overlap: SPACER_R2 on the long hulls,
// SPACER_R3 on the short hulls.
static void create_alien_plates() {
    const auto tilted_plate = [](Size size, int32_t tilt, const MTT_vector& position) {
        constexpr float THICKNESS = 200, MOVE_Z = THICKNESS / 2;
        return moved(make_plate(size, THICKNESS, {tilt, 0, 0}, MOVE_Z), position);
    };
    // For each plate: its Size (width, minus_y and plus_y), its tilt, and its position
    start_part(tilted_plate({140, 50, 390}, 90'000, {-300, 400, 100}));
    add_solid(tilted_plate({240, 90, 490}, 90'000, {0, 100, 0}));
    add_solid(tilted_plate({140, 50, 390}, 90'000, {300, -200, 100}));
    finish_part(SPACER_R2, LETS_DEBRIS_THROUGH, PLATES_BOX);

    start_part(tilted_plate({240, 50, 290}, 45'000, {0, 380, 440}));
    add_solid(tilted_plate({340, 90, 390}, 120'000, {0, -270, 100}));
    add_solid(tilted_plate({340, 90, 390}, 90'000, {0, 0, 120}));
    finish_part(SPACER_R3, LETS_DEBRIS_THROUGH, PLATES_BOX);
}

static void create_module_cap() {
    constexpr Size SIZE = {.width = 440, .minus_y = 90, .plus_y = 290};
    make_part(MODULE_CAP, moved(make_plate(SIZE, 100, UPRIGHT), {0, -50, 0}), LETS_DEBRIS_THROUGH,
              ships_hit_cylinder(UPRIGHT, SIZE.width));
}

static void create_discs() {
    // clang-format off
    constexpr struct { SDSTT_part_id id; int sides; float radius, thickness; Angles angles; } DISCS[] = {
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
    for (const auto& [id, sides, radius, thickness, angles] : DISCS)
        make_part(id, make_solid(sides, P_DISC, circle(radius), thickness, METAL, angles),
                  LETS_DEBRIS_THROUGH, ships_hit_cylinder(angles, radius));
}

static void make_hoop(SDSTT_part_id id, float radius) {
    constexpr float HEIGHT = 100;
    constexpr float SOLID_WIDTH = 150;  // width of the tube with which ships collide
    make_part(id, make_solid(20, P_HOOP, circle(radius), HEIGHT, METAL, UPSIDE_DOWN), LETS_DEBRIS_THROUGH,
              ships_hit_tube(radius - SOLID_WIDTH, radius));
}

// ---- domes and glass roofs

constexpr float DOME_HEIGHT = 650;

// Makes the dome's frame or its glass in the working model. A dome is half a sphere that is scaled to this
// radius and to DOME_HEIGHT, and then turned.
static void sdst_create_dome_part(float radius, Angles angles, bool frame) {
    constexpr float SPHERE = 20;  // radius of the sphere from which the dome is made
    sd_empty_work_poly(work, "STATION COMP");
    constexpr bool ROUND_CAPS = true;
    sdpg_create_base_sphere(work, SPHERE, ROUND_CAPS);
    sdpg_subdivide_sphere(work);
    // Remove the half of the sphere with positive y. In stations this is the lower half, in spite of the
    // names of the functions.
    if (frame) {
        constexpr float FRAME_WIDTH = 0.1f;
        constexpr uint8_t ONE_SIDED = 0;  // enough, because frames are drawn from both sides
        sdpg_cut_upper_half_inset(work, FRAME_WIDTH, ONE_SIDED);
        sd_paint_as_frame(work);
    } else {
        sdpg_cut_upper_half(work);
        sd_paint_as_glass(work);
    }
    for (int i = 0; i < work.vertex_count; ++i) {
        MTT_vector& v = work.vertices[i];
        v = {float(double(v.x) * radius / SPHERE), float(double(v.y) * DOME_HEIGHT / SPHERE),
             float(double(v.z) * radius / SPHERE)};
    }
    sd_rotate_vertices(work.vertex_count, work.vertices, angles.x, angles.y, angles.z);
    for (int i = 0; i < work.face_count; ++i) sd_det_face_normal(work.vertices, work.faces[i]);
    sd_det_vertex_normals(work);
    work.radius = sd_det_radius(work.vertex_count, work.vertices);
}

static void make_dome(SDSTT_part_id glass, SDSTT_part_id frame, float radius, Angles angles,
                      const Shape& shape) {
    constexpr bool FRAME = true, GLASS = false;
    sdst_create_dome_part(radius, angles, GLASS);
    finish_part(glass, LETS_DEBRIS_THROUGH, shape);
    sdst_create_dome_part(radius, angles, FRAME);
    finish_part(frame, STOPS_DEBRIS);
}

static void create_domes() {
    constexpr float DISH_RADIUS = 700, DISH_LENGTH = 1'200, SMALL_DOME = 658.82355f, LARGE_DOME = 1'788.2354f;
    constexpr float SPINDLE_RADIUS = 2'060;
    constexpr SDSTT_part_id DISH = BS1;
    make_part(DISH, make_solid(14, P_DISH, circle(DISH_RADIUS), DISH_LENGTH, SKIN), STOPS_DEBRIS,
              ships_hit_hourglass(ALONG_Z, DISH_RADIUS, DISH_LENGTH));
    make_dome(BS_GLASS1, BS_FRAME1, SMALL_DOME, UPSIDE_DOWN,
              ships_hit_hourglass(UPSIDE_DOWN, SMALL_DOME, DOME_HEIGHT));
    make_dome(DOME_GLASS, DOME_FRAME, LARGE_DOME, {},
              ships_hit_spindle(UPRIGHT, SPINDLE_RADIUS, DOME_HEIGHT));
}

static void make_canopy(SDSTT_part_id glass, SDSTT_part_id frame, int32_t angle, float radius,
                        const Shape& shape) {
    SDT_poly_def roof = sdst_canopy_model;
    sd_fit_vertices_to_size(roof.vertex_count, roof.vertices, 300, 150, 500);  // sizes along x, y and z
    sd_bend_canopy(roof, angle, radius);
    make_glass_part(glass, roof, shape);
    make_frame_part(frame, roof);
}

static void create_canopies() {
    // Angle and radius of the arc to which the glass and its frame are bent, and the inner and outer radius
    // of the tube with which ships collide
    make_canopy(CANOPY_GLASS1, CANOPY_FRAME1, 45'000, 1'600, ships_hit_tube(1'300, 2'000));
    make_canopy(CANOPY_GLASS16, CANOPY_FRAME16, 22'500, 2'400, ships_hit_tube(2'050, 2'900));
}

// Alien stations have a glass hood with a metal hinge over each docking bay.
static SDT_poly_def make_hinge() {
    constexpr Size SIZE = {.width = 30, .minus_y = 10, .plus_y = 50};
    constexpr float LENGTH = 300, MOVE_Z = 50;
    constexpr float FIRST_END = 1.5f;  // the first end is 1.5 times as thick as the other
    SDT_poly_def hinge =
        turned(make_tapered_solid(8, P_SPOKE2, SIZE, LENGTH, MOVE_Z, FIRST_END), {0, 90'000, 0});
    // Show only a small rectangle of the texture.
    sd_remap_face_tex_coords(hinge.face_count, hinge.faces, {{0, 0, 255, 255}, {210, 0, 243, 56}});
    return hinge;
}

static void create_hood() {
    constexpr int SIDES = 10;
    constexpr Size SIZE = {.width = 100, .minus_y = 100, .plus_y = 120};
    constexpr float THICKER = 1.2f, LENGTH = 300, STRETCH_MINUS_Y = 2, STRETCH_PLUS_Y = 1.5f;
    const SDT_poly_def solid = make_slanted_solid(SIDES, P_COWL, SIZE, THICKER, LENGTH, STRETCH_MINUS_Y,
                                                  STRETCH_PLUS_Y, {0, 270'000, 0});
    constexpr int FIRST_ROW = 0, LAST_ROW = 3;  // the hood is only a part of the solid
    start_part_with_rows(solid, SIDES, FIRST_ROW, LAST_ROW);
    sd_cut_frame(work);
    add_solid(make_hinge());
    finish_part(CANOPY_FRAME3, STOPS_DEBRIS);
    start_part_with_rows(solid, SIDES, FIRST_ROW, LAST_ROW);
    sd_paint_as_glass(work);
    finish_part(CANOPY_GLASS3, LETS_DEBRIS_THROUGH, ships_hit_cylinder({}, 500));
}

// ---- what stands on top of stations

static void create_screen() {
    SDT_poly_def panel = sdst_screen_model;
    panel.texture = BM_ADVERT_SLOT;
    sd_fit_vertices_to_size(panel.vertex_count, panel.vertices, 144, 99, 20);
    make_part(SCREEN1, panel, LETS_DEBRIS_THROUGH, SCREEN_BOX);
}

static void sdst_create_earthwork_part(SDSTT_part_id id, float radius) {
    // Begin with a coarse disc of the lawn's size, whose upper vertices (z > 0) all have the same height.
    constexpr float HEIGHT = 100;
    constexpr uint8_t GRASS = 3;
    FRT_fractal_poly& mesh = sdbd_begin_earthwork(sdst_earth_model, GRASS);
    for (int i = 0; i < mesh.vertex_count; ++i) {
        MTT_vector& v = mesh.positions[i];
        v = {v.x * radius, v.y * radius, v.z > 0 ? HEIGHT : v.z * HEIGHT};
        mesh.directions[i] = {0, 0, 1};
    }
    constexpr int PASSES = 1;  // how often each triangle is split into four
    constexpr float ROUGHNESS = 10, ONE_STOREY = 1;
    constexpr float MODEL_RADIUS = 1;  // has no effect
    sd_empty_work_poly(work, "STATION COMP");
    sdbd_subdivide_earthwork(PASSES, MODEL_RADIUS, ROUGHNESS, ONE_STOREY);
    sdbd_round_earthwork(0.85 * radius, radius);
    finish_part(id, LETS_DEBRIS_THROUGH);
}

static void make_mast(SDSTT_part_id id, std::initializer_list<MTT_vector> outline) {
    constexpr int CORNERS = 6;
    constexpr float THICKNESS = 100;
    // Any size will do, because sd_shape_segments_to_outline moves all corners.
    constexpr Size ANY_SIZE = {240, 90, 290};
    SDT_poly_def mast = make_solid(CORNERS, P_DISC, ANY_SIZE, THICKNESS, METAL, ALONG_Z, THICKNESS / 2);
    sd_shape_segments_to_outline(mast, outline.begin(), int(outline.size()));
    make_part(id, turned(mast, HALF_TURN), LETS_DEBRIS_THROUGH, MAST_BOX);
}

// The long tip of a mast lies at the lowest x of its outline.
static void sdst_create_tower_parts() {
    make_mast(TOWER1, {{500, 500, 0},
                       {500, -100, 0},
                       {-1'250, -300, 0},
                       {-1'250, -200, 0},
                       {-200, 200, 0},
                       {-300, 700, 0}});
    make_mast(TOWER2,
              {{500, 500, 0}, {500, -100, 0}, {-550, -500, 0}, {-550, -400, 0}, {100, 0, 0}, {100, 600, 0}});
}

// Writes the sizes of the parts' models to the diagnostics log, under the names that these lines have always
// had.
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

// The models of each kind of tree, one for each detail level, as rows of the Poly Table. Level 0 is the
// finest.
static uint16_t tree_levels[SDST_TREES][VE_LEVELS];
// Height and radius of the finest model of each kind of tree.
static struct { float height, radius; } tree_sizes[SDST_TREES];

void sdst_create_station_parts() {
    for (SDSTT_part& part : parts) part = {};
    for (auto& levels : tree_levels) std::ranges::fill(levels, INT_NO_MODEL);
    constexpr int32_t ANY_SEED = 0;  // these trees are replaced after each jump to a star system
    sdst_create_station_trees(ANY_SEED);
    create_ends();
    create_hubs();
    create_ring_segments();
    create_modules();
    create_alien_hulls();
    create_spokes();
    create_roof_spokes();
    create_ring_strips();
    create_straight_strips();
    create_ring_spacer();
    create_alien_plates();
    create_module_cap();
    create_discs();
    make_hoop(COMP_RING1, 1'040);  // the numbers are the radii
    make_hoop(BIG_COMP_RING, 1'740);
    create_domes();
    create_canopies();
    create_hood();
    create_screen();
    sdst_create_earthwork_part(EARTHWORK1, 650);  // lawns for domes; the numbers are the radii
    sdst_create_earthwork_part(EARTHWORK2, 1'720);
    sdst_create_tower_parts();
    report_sizes();
}

void sdst_create_station_trees(int32_t seed) {
    for (int i = 0; i < SDST_TREES; ++i) {
        ve_create_station_tree(seed, i, tree_levels[i]);
        sdst_part(sdst_tree(i)).mesh = tree_levels[i][0];
        tree_sizes[i] = {};
        const INT_d3d_poly_def* model = sp_find_model(tree_levels[i][0]);
        for (int k = 0; model && k < model->vertex_count; ++k) {
            const D3DT_vertex& v = model->vertices[k];
            // Trees of stations grow along +z.
            tree_sizes[i] = {std::max(tree_sizes[i].height, v.z),
                             std::max(tree_sizes[i].radius, sqrtf(v.x * v.x + v.y * v.y))};
        }
    }
}

uint16_t sdst_det_tree_model(uint16_t finest, float pixels) {
    // Behind glass, coarser models are good enough: choose the model as if the tree were half as large.
    constexpr float BEHIND_GLASS = 0.5f;
    const INT_d3d_poly_def* model = sp_find_model(finest);
    for (const auto& levels : tree_levels)
        if (model && levels[0] == finest) return levels[ve_det_level(BEHIND_GLASS * model->radius * pixels)];
    return finest;
}

float sdst_det_tree_scale(const SDT_component& tree) {
    // The room that trees usually have under the glass. If a tree has less, tree.shrink makes it smaller.
    constexpr struct { float height, radius; } GARDEN = {230, 92}, BIOSPHERE = {310, 180}, LAWN = {330, 180};
    const auto& room = tree.type == SDST_GARDEN_TREE      ? GARDEN
                       : tree.type == SDST_BIOSPHERE_TREE ? BIOSPHERE
                                                          : LAWN;
    for (int i = 0; i < SDST_TREES; ++i)
        if (tree_levels[i][0] == tree.mesh)
            return std::min({1.0f, room.height / tree_sizes[i].height, room.radius / tree_sizes[i].radius}) *
                   (float(100 - tree.shrink) / 100);
    return 1;
}
