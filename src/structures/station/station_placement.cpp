// station_placement.cpp: adds parts to a station in patterns, such as a ring or a dome.
//
// The y angle of a component swings the component around the station's axis. So `position` is where the
// component would be with an angle of 0.
#include "structures/station/station_local.h"

using enum SDSTT_part_id;

namespace {
struct Role {      // what a component is, and in which pass it is drawn
    int32_t type;  // SDST_TOP and so on
    uint8_t pass;  // SDST_PASS_HULL and so on
};
}  // namespace
constexpr Role HULL = {SDST_STRUCTURE, SDST_PASS_HULL}, HULL_TRIM = {SDST_STRUCTURE, SDST_PASS_TRIM},
               GARDEN_GLASS = {SDST_STRUCTURE, SDST_PASS_GLASS}, SCREEN = {SDST_STRUCTURE, SDST_PASS_SCREEN},
               HUB = {SDST_HUB, SDST_PASS_HULL}, HUB_TRIM = {SDST_HUB, SDST_PASS_TRIM},
               SPOKE = {SDST_SPOKE, SDST_PASS_HULL}, DOME = {SDST_DOME, SDST_PASS_GLASS},
               FITTING = {SDST_FITTING, SDST_PASS_TRIM}, STRIP = {SDST_STRIP, SDST_PASS_TRIM},
               CANOPY = {SDST_CANOPY, SDST_PASS_PANE}, FRAME = {SDST_FRAME, SDST_PASS_FRAME};

static void sdst_init_station_comp(SDT_component& comp, Role role, const MTT_vector& position, float radius) {
    comp = {};
    comp.position = position;
    comp.type = role.type;
    comp.pass = role.pass;
    comp.radius = radius;
    comp.bounds.kind = -1;  // ships fly through it
}

// Ships fly through the component. It gets the radius of the part `sized_as`.
static SDT_component& add(Role role, const MTT_vector& position, int32_t y_angle, SDSTT_part_id part,
                          SDSTT_part_id sized_as) {
    SDT_component& comp = sdst_station.comps[sdst_station.comp_count++];
    sdst_init_station_comp(comp, role, position, sdst_part(sized_as).radius);
    comp.mesh = sdst_part(part).mesh;
    comp.y_angle = y_angle % MT_TURN;
    return comp;
}
static SDT_component& add(Role role, const MTT_vector& position, int32_t y_angle, SDSTT_part_id part) {
    return add(role, position, y_angle, part, part);
}

// Ships collide with the component as if it were the part `collides_as`.
static void add_solid(Role role, const MTT_vector& position, int32_t y_angle, SDSTT_part_id part,
                      SDSTT_part_id collides_as) {
    add(role, position, y_angle, part, collides_as).bounds = sdst_part(collides_as).bounds;
}
static void add_solid(Role role, const MTT_vector& position, int32_t y_angle, SDSTT_part_id part) {
    add_solid(role, position, y_angle, part, part);
}

static void add_on_axis(Role role, float y, SDSTT_part_id part) {
    add_solid(role, {0, y, 0}, 0, part);
}

static SDT_component& add_tree(int32_t type, const MTT_vector& position, int32_t y_angle) {
    return add({type, SDST_PASS_HULL}, position, y_angle, sdst_tree(mt_random() % SDST_TREES));
}

// Gives a full circle of components a single collision shape, a tube, which is stored in the first component.
// The outer radius of the tube is second_size.
static void set_ring_bounds(int first, SDSTT_part_id shape) {
    SDT_comp_bounds& bounds = sdst_station.comps[first].bounds;
    bounds = sdst_part(shape).bounds;
    bounds.high.x = bounds.high.z = bounds.second_size;
    bounds.low.x = bounds.low.z = -bounds.second_size;
}

// Makes component `first` and all after it turn together with this section's ring, wheel or domes.
static void turn_with(int section, int first) {
    sdst_station.sections[section].turning_count += uint32_t(sdst_station.comp_count - first);
}

// Returns the position of a section's middle on the station's axis, or of its upper end if `half` is false.
// The first section begins at 0.
static float sdst_det_ring_pos(int section, bool half) {
    float y = half ? sdst_station.sections[section].height / 2 : 0;
    for (int i = 0; i < section; ++i) y += sdst_station.sections[i].height;
    return y;
}
static float top_of(int section) {
    return sdst_det_ring_pos(section, false);
}
static float middle_of(int section) {
    return sdst_det_ring_pos(section, true);
}

// ---- along the axis

void sdst_add_top() {
    add_on_axis({SDST_TOP, SDST_PASS_HULL}, -900, TOP1);
    add_on_axis(FITTING, -840, DISC1);
    add_on_axis(FITTING, -400, SPACER_C3);
    add_on_axis(FITTING, -800, COMP_RING1);
    add_on_axis(FITTING, 160, DISC2);
    for (int k = 0; k < 3; ++k) add_solid(SCREEN, {0, -650, 1'100}, k * 120'000 + 60'000, SCREEN1);
    for (int k = 0; k < 6; ++k) add_solid(FITTING, {700, -540, 0}, k * 60'000, TOWER2);
}

void sdst_add_crown_top() {
    add_on_axis({SDST_TOP, SDST_PASS_HULL}, -500, TOP2);
    // Below the top lies a gallery with walls of glass.
    add_solid({SDST_TOP, SDST_PASS_FRAME}, {0, -100, 0}, 0, TOP_FRAME2, TOP_GLASS2);
    add({SDST_TOP, SDST_PASS_PANE}, {0, -100, 0}, 0, TOP_GLASS2);
}

void sdst_add_bottom(int section_count) {
    const float y = top_of(section_count);  // the end of the last section
    add_on_axis({SDST_BOTTOM, SDST_PASS_HULL}, y, BOTTOM);
    add_on_axis(FITTING, y + 100, DISC1);
    add_on_axis({SDST_BOTTOM, SDST_PASS_TRIM}, y + 340, DISC2);
    add_on_axis(FITTING, y + 590, DISC1);
}

// Call this after adding the components of a hub: stores the hub's height and the index of its last
// component.
static void end_hub(int section, float height) {
    sdst_station.sections[section].height = height;
    sdst_station.sections[section].last_hub_component = sdst_station.comp_count - 1;
}

static void add_hub(int section, SDSTT_part_id tube, float height) {
    const float y = top_of(section);
    add_on_axis(HUB, y, tube);
    add_on_axis(FITTING, y + 20, DISC1);
    add_on_axis(HUB_TRIM, y + height - 110, DISC1);
    end_hub(section, height);
}
void sdst_add_hub(int section) {
    add_hub(section, CENTRE1, SDST_HUB_HEIGHT);
}
void sdst_add_tall_hub(int section) {
    add_hub(section, CENTRE_TALL, SDST_TALL_HUB_HEIGHT);
}

void sdst_add_framed_hub(int section) {
    const float y = top_of(section);
    add(HUB, {0, y, 0}, 0, CENTRE3);
    add(FRAME, {0, y, 0}, 0, CENTRE_FRAME1, CENTRE_GLASS1);
    add_on_axis({SDST_HUB, SDST_PASS_PANE}, y, CENTRE_GLASS1);
    add_on_axis(HUB_TRIM, y + 100, DISC1);
    end_hub(section, SDST_HUB_HEIGHT);
}

// ---- spokes

static void add_opposite(const MTT_vector& position, int32_t angle, SDSTT_part_id spoke) {
    for (const int32_t side : {0, 180'000}) add_solid(SPOKE, position, angle + side, spoke);
}

static void add_collared_spokes(int section, int32_t angle, int turning_section, SDSTT_part_id spoke) {
    const int first = sdst_station.comp_count;
    const float y = middle_of(section);
    add_opposite({0, y, 0}, angle, spoke);
    for (const int32_t side : {0, 180'000}) add(STRIP, {0, y, -200}, angle + side, SPOKE_COLLAR);
    turn_with(turning_section, first);
}
void sdst_add_spokes(int section, int32_t angle, int turning_section) {
    add_collared_spokes(section, angle, turning_section, SPOKE1);
}
void sdst_add_long_spokes(int section, int32_t angle, int turning_section) {
    add_collared_spokes(section, angle, turning_section, SPOKE4);
}

// The curved hulls of alien stations lie around the upper end of a section, and so do their spokes.
static void add_bare_spokes(int section, int32_t angle, int turning_section, SDSTT_part_id spoke) {
    const int first = sdst_station.comp_count;
    add_opposite({0, top_of(section), 0}, angle, spoke);
    turn_with(turning_section, first);
}
void sdst_add_crown_spokes(int section, int32_t angle, int turning_section) {
    add_bare_spokes(section, angle, turning_section, SPOKE5);
}
void sdst_add_short_crown_spokes(int section, int32_t angle, int turning_section) {
    add_bare_spokes(section, angle, turning_section, SPOKE6);
}

// ---- glass roofs over the docking bays

// The roof runs around the station, in this many segments. Two spokes carry it.
static void add_canopy_ring(float y, int segments, SDSTT_part_id frame, SDSTT_part_id glass,
                            SDSTT_part_id spoke) {
    const int first = sdst_station.comp_count;
    for (int k = 0; k < segments; ++k) {
        // The quarter turn has no visible effect, because the roof is a full circle.
        const int32_t angle = k * (MT_TURN / segments) + 90'000;
        add(FRAME, {0, y, 0}, angle, frame, glass);
        add(CANOPY, {0, y, 0}, angle, glass);
    }
    add_opposite({0, y, 0}, 0, spoke);
    set_ring_bounds(first, glass);
}
void sdst_add_canopy_ring8(float y) {
    add_canopy_ring(y, 8, CANOPY_FRAME1, CANOPY_GLASS1, SPOKE2);
}
void sdst_add_canopy_ring16(float y) {
    add_canopy_ring(y, 16, CANOPY_FRAME16, CANOPY_GLASS16, SPOKE3);
}

// Each docking bay has a glass hood.
void sdst_add_canopy_ring36(float y) {
    for (int bay = 0; bay < HWST_BAYS; ++bay) {
        const int32_t angle = bay * (MT_TURN / HWST_BAYS);
        add(FRAME, {1'200, y, 0}, angle, CANOPY_FRAME3, CANOPY_GLASS3);
        add_solid(CANOPY, {1'200, y, 0}, angle, CANOPY_GLASS3);
    }
}

// ---- rings of segments

constexpr int GARDEN_TREES = 8;  // in each segment or module that is a garden

// `mixed_gardens` has a bit for each segment or module.
static bool is_garden(SDSTT_pattern pattern, unsigned mixed_gardens, int number) {
    return pattern == SDST_GARDENS || (pattern == SDST_MIXED && mixed_gardens >> number & 1);
}

namespace {
struct Ring_design {
    int segments;
    float radius;            // of the arc along which the segments are bent, near their inner side
    unsigned mixed_gardens;  // which segments are gardens in the pattern SDST_MIXED: a bit for each one
    SDSTT_part_id hull, strip, rim, frame, glass, floor;
};
}  // namespace

// Added to the angle at which a segment begins: these angles turn the models of segments and spacers into the
// right direction.
constexpr int32_t SEGMENT_TURN = 90'000, SPACER_TURN = 270'000;

// `angle` is where the segment begins, and `y` the ring's position on the station's axis.
static void add_segment(const Ring_design& ring, float y, int32_t angle) {
    add(HULL, {0, y, 0}, angle + SEGMENT_TURN, ring.hull);
    add(STRIP, {0, y, 0}, angle + SEGMENT_TURN, ring.strip);
    add(HULL_TRIM, {0, y, 0}, angle + SEGMENT_TURN, ring.rim);
    add_solid(FITTING, {-ring.radius, y, 0}, angle + SPACER_TURN, SPACER_R1);
}

static void add_segment_trees(const Ring_design& ring, float y, int32_t angle) {
    constexpr float FLOOR = 200;  // a garden's floor lies this far outside ring.radius
    for (int t = 0; t < GARDEN_TREES; ++t) {
        const float aside = float(mt_random() % 100 - 50);
        // Positions of the trees along the segment, as angles, for a ring of eight segments. With more
        // segments, the trees stand closer together.
        constexpr int32_t FIRST = 5'000, STEP = 4'375;
        const int32_t along = (FIRST + t * STEP) * 8 / ring.segments;
        add_tree(SDST_GARDEN_TREE, {0, y + aside, -ring.radius - FLOOR}, angle + along);
    }
}

static void add_garden_segment(const Ring_design& ring, float y, int32_t angle) {
    const auto add_piece = [&](Role role, SDSTT_part_id part) {
        // The parts of a garden have no radius of their own: use that of the ring's hull.
        add(role, {0, y, 0}, angle + SEGMENT_TURN, part, ring.hull);
    };
    add_piece(FRAME, ring.frame);
    add_piece(GARDEN_GLASS, ring.glass);
    add_solid(FITTING, {-ring.radius, y, 0}, angle + SPACER_TURN, SPACER_R1);
    add_piece(HULL, ring.floor);
    add_segment_trees(ring, y, angle);
}

static void add_ring(const Ring_design& design, int section, SDSTT_pattern pattern) {
    const int first = sdst_station.comp_count;
    for (int s = 0; s < design.segments; ++s) {
        const auto add_one = is_garden(pattern, design.mixed_gardens, s) ? add_garden_segment : add_segment;
        add_one(design, middle_of(section), s * (MT_TURN / design.segments));
    }
    set_ring_bounds(first, design.hull);
    turn_with(section, first);
}

void sdst_add_ring8(int section, SDSTT_pattern pattern) {
    add_ring({.segments = 8,
              .radius = 900,
              .mixed_gardens = 0b0110'0110,
              .hull = RING1,
              .strip = STRIP_R1,
              .rim = STRIP_RIM1,
              .frame = RING_FRAME1,
              .glass = RING_GLASS1,
              .floor = RING_BASE1},
             section, pattern);
}

void sdst_add_ring16(int section, SDSTT_pattern pattern) {
    add_ring({.segments = 16,
              .radius = 1'850,
              .mixed_gardens = 0b1000'0001'1000'0001,
              .hull = BIG_RING,
              .strip = BIG_STRIP,
              .rim = BIG_STRIP_RIM,
              .frame = BIG_RING_FRAME,
              .glass = BIG_RING_GLASS,
              .floor = BIG_RING_BASE},
             section, pattern);
}

// ---- four modules around a hub

// A module reaches from y down to y + 800.
static void add_caps(float y, int32_t angle, SDSTT_caps caps) {
    if (caps & SDST_TOP_CAP) add_solid(HULL_TRIM, {0, y, 900}, angle, MODULE_CAP);
    if (caps & SDST_BOTTOM_CAP) add_solid(HULL_TRIM, {0, y + 800, 900}, angle, MODULE_CAP);
}

static void sdst_add_quarter(float y, int32_t angle, SDSTT_caps caps) {
    add_solid(HULL, {0, y, 900}, angle, MODULE);
    add(STRIP, {0, y + 50, 980}, angle, MODULE_STRIP);
    add(HULL_TRIM, {0, y + 50, 1'080}, angle, MODULE_STRIP_RIM);
    add_caps(y, angle, caps);
}

static void sdst_add_garden_quarter(float y, int32_t angle, SDSTT_caps caps) {
    add_solid(FRAME, {0, y, 900}, angle, MODULE_FRAME, MODULE);
    add_solid(GARDEN_GLASS, {0, y, 900}, angle, MODULE_GLASS, MODULE);
    add_solid(HULL, {0, y, 1'090}, angle, MODULE_BASE, MODULE);
    add_caps(y, angle, caps);
    for (int t = 0; t < GARDEN_TREES; ++t) {
        const float aside = float(mt_random() % 100 - 50);
        // Trees grow along +z. From a negative z, that is towards the axis; half a turn then brings them into
        // the module.
        add_tree(SDST_GARDEN_TREE, {aside, y + float(160 + t * 60), -1'100}, angle + 180'000);
    }
}

void sdst_add_quarters(int section, SDSTT_pattern pattern, SDSTT_caps caps, int turning_section) {
    constexpr unsigned SECOND_AND_FOURTH = 0b1010;
    const int first = sdst_station.comp_count;
    for (int q = 0; q < 4; ++q) {
        const auto add_one =
            is_garden(pattern, SECOND_AND_FOURTH, q) ? sdst_add_garden_quarter : sdst_add_quarter;
        add_one(top_of(section), q * 90'000, caps);
    }
    turn_with(turning_section, first);
}

void sdst_add_small_quarters(int section, SDSTT_hulls hulls, int turning_section) {
    const int first = sdst_station.comp_count;
    const float y = top_of(section);
    for (int q = 0; q < 4; ++q) {
        add_solid(HULL, {0, y, 0}, q * 90'000, hulls == SDST_SHORT_HULLS ? SMALL_QUARTER2 : SMALL_QUARTER1);
        add_solid(HULL_TRIM, {0, y, -900}, q * 90'000, hulls == SDST_SHORT_HULLS ? SPACER_R3 : SPACER_R2);
    }
    turn_with(turning_section, first);
}

// ---- domes

// Returns one of `choices` evenly spaced values between `least` and `least` + `range`.
static float draw_distance(int choices, double least, double range) {
    return float(least + mt_random() % choices / double(choices - 1) * range);
}

// `side` is the angle that swings the dome around the station's axis, `y` its position on this axis.
static void add_side_dome(float y, int32_t side) {
    add_solid({SDST_BASE, SDST_PASS_HULL}, {0, y, -900}, side, BS1);
    add(FRAME, {0, y, -1'820}, side, BS_FRAME1, BS_GLASS1);
    add(DOME, {0, y, -1'820}, side, BS_GLASS1);
    // Three discs hide the joints between the parts.
    add_solid(FITTING, {0, y, -1'110}, side, DISC3);
    add_solid(FITTING, {0, y, -1'860}, side, DISC5);
    add_solid(FITTING, {0, y, -2'030}, side, DISC4);
}

// The trees stand in a circle, and grow towards the station's axis.
static void add_side_dome_trees(float y, int32_t side) {
    constexpr int TREES = 26;
    constexpr int32_t APART = MT_TURN / TREES;
    for (int t = 0; t < TREES; ++t) {
        MTT_vector position = {0, draw_distance(5, 123.52941, 329.41177), 0};
        mt_rotate_point(position, 0, 0, t * APART);
        add_tree(SDST_BIOSPHERE_TREE, {position.x, position.y + y, -1'850}, side);
    }
}

void sdst_add_biosphere(int section) {
    constexpr int32_t SIDES[] = {0, 180'000};
    const int first = sdst_station.comp_count;
    const float y = middle_of(section);
    for (const int32_t side : SIDES) {
        add_side_dome(y, side);
        // A lawn's upper side is its -z side, and must face the station's axis. So this is the lawn of the
        // dome on the opposite side of the station.
        add(FITTING, {0, y, 1'850}, side, EARTHWORK1);
    }
    for (const int32_t side : SIDES) add_side_dome_trees(y, side);
    turn_with(section, first);
}

void sdst_add_earthwork(float y) {
    add_on_axis({SDST_BASE, SDST_PASS_TRIM}, y - 30, BASE_DISC);  // the disc on which the dome stands
    add_solid(FRAME, {0, y, 0}, 0, DOME_FRAME, DOME_GLASS);
    add(DOME, {0, y, 0}, 0, DOME_GLASS);
    for (int t = 0; t < 100; ++t) {
        MTT_vector position = {0, -30, draw_distance(9, 335.29413, 1'005.8823)};
        mt_rotate_point(position, 0, t * 3'600, 0);
        // The models of trees grow along +z: set them upright.
        add_tree(SDST_LAWN_TREE, {position.x, position.y + y, position.z}, 0).x_angle = 270'000;
    }
    add_on_axis(FITTING, -670, BIG_COMP_RING);                   // the hoop around the dome
    add(FITTING, {0, -115, 0}, 0, EARTHWORK2).x_angle = 90'000;  // the lawn, laid flat
    for (int k = 0; k < 5; ++k) add_solid(FITTING, {700, -540, 0}, k * 72'000 + 18'000, TOWER1);
    for (int k = 0; k < 5; ++k) add_solid(SCREEN, {0, -370, 1'900}, k * 72'000, SCREEN1);
}
