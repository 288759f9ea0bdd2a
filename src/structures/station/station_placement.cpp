// station_placement.cpp: the patterns in which parts are set. A component is placed as if its y angle were 0,
// and that angle then swings it around the axis.
#include "structures/station/station_local.h"

using enum SDSTT_part_id;

namespace {
struct Role {  // a component's type and pass
    int32_t type;
    uint8_t pass;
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
    comp.bounds.kind = -1;
}

// A component that nothing collides with, as large as the second part.
static SDT_component& add(Role role, const MTT_vector& position, int32_t y_angle, SDSTT_part_id part,
                          SDSTT_part_id size) {
    SDT_component& comp = sdst_station.comps[sdst_station.comp_count++];
    sdst_init_station_comp(comp, role, position, sdst_part(size).radius);
    comp.mesh = sdst_part(part).mesh;
    comp.y_angle = y_angle % MT_TURN;
    return comp;
}
static SDT_component& add(Role role, const MTT_vector& position, int32_t y_angle, SDSTT_part_id part) {
    return add(role, position, y_angle, part, part);
}

// One with the collision shape of the second part.
static void add_solid(Role role, const MTT_vector& position, int32_t y_angle, SDSTT_part_id part,
                      SDSTT_part_id shape) {
    add(role, position, y_angle, part, shape).bounds = sdst_part(shape).bounds;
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

// The first component of a whole circle collides for all of them.
static void set_ring_bounds(int first, SDSTT_part_id shape) {
    SDT_comp_bounds& bounds = sdst_station.comps[first].bounds;
    bounds = sdst_part(shape).bounds;
    bounds.high.x = bounds.high.z = bounds.second_size;
    bounds.low.x = bounds.low.z = -bounds.second_size;
}

// What has been appended since that component turns with the ring.
static void turn_with(int ring, int first) {
    sdst_station.rings[ring].turning_count += uint32_t(sdst_station.comp_count - first);
}

static float sdst_det_ring_pos(int ring, bool half) {
    float y = half ? sdst_station.rings[ring].height / 2 : 0;
    for (int i = 0; i < ring; ++i) y += sdst_station.rings[i].height;
    return y;
}
static float base_of(int ring) {
    return sdst_det_ring_pos(ring, false);
}
static float middle_of(int ring) {
    return sdst_det_ring_pos(ring, true);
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
    add_solid({SDST_TOP, SDST_PASS_FRAME}, {0, -100, 0}, 0, TOP_FRAME2, TOP_GLASS2);
    add({SDST_TOP, SDST_PASS_PANE}, {0, -100, 0}, 0, TOP_GLASS2);
}

void sdst_add_bottom(int rings) {
    const float y = base_of(rings);
    add_on_axis({SDST_BOTTOM, SDST_PASS_HULL}, y, BOTTOM);
    add_on_axis(FITTING, y + 100, DISC1);
    add_on_axis({SDST_BOTTOM, SDST_PASS_TRIM}, y + 340, DISC2);
    add_on_axis(FITTING, y + 590, DISC1);
}

static void end_hub(int ring, float height) {
    sdst_station.rings[ring].height = height;
    sdst_station.rings[ring].last_core = sdst_station.comp_count - 1;
}

static void add_hub(int ring, SDSTT_part_id tube, float height) {
    const float y = base_of(ring);
    add_on_axis(HUB, y, tube);
    add_on_axis(FITTING, y + 20, DISC1);
    add_on_axis(HUB_TRIM, y + height - 110, DISC1);
    end_hub(ring, height);
}
void sdst_add_hub(int ring) {
    add_hub(ring, CENTRE1, SDST_HUB_HEIGHT);
}
void sdst_add_tall_hub(int ring) {
    add_hub(ring, CENTRE_TALL, SDST_TALL_HUB_HEIGHT);
}

void sdst_add_framed_hub(int ring) {
    const float y = base_of(ring);
    add(HUB, {0, y, 0}, 0, CENTRE3);
    add(FRAME, {0, y, 0}, 0, CENTRE_FRAME1, CENTRE_GLASS1);
    add_on_axis({SDST_HUB, SDST_PASS_PANE}, y, CENTRE_GLASS1);
    add_on_axis(HUB_TRIM, y + 100, DISC1);
    end_hub(ring, SDST_HUB_HEIGHT);
}

// ---- spokes

static void add_opposite(const MTT_vector& position, int32_t angle, SDSTT_part_id spoke) {
    for (const int32_t side : {0, 180'000}) add_solid(SPOKE, position, angle + side, spoke);
}

static void add_collared_spokes(int ring, int32_t angle, int list, SDSTT_part_id spoke) {
    const int first = sdst_station.comp_count;
    const float y = middle_of(ring);
    add_opposite({0, y, 0}, angle, spoke);
    for (const int32_t side : {0, 180'000}) add(STRIP, {0, y, -200}, angle + side, SPOKE_COLLAR);
    turn_with(list, first);
}
void sdst_add_spokes(int ring, int32_t angle, int list) {
    add_collared_spokes(ring, angle, list, SPOKE1);
}
void sdst_add_long_spokes(int ring, int32_t angle, int list) {
    add_collared_spokes(ring, angle, list, SPOKE4);
}

static void add_bare_spokes(int ring, int32_t angle, int list, SDSTT_part_id spoke) {
    const int first = sdst_station.comp_count;
    add_opposite({0, base_of(ring), 0}, angle, spoke);
    turn_with(list, first);
}
void sdst_add_crown_spokes(int ring, int32_t angle, int list) {
    add_bare_spokes(ring, angle, list, SPOKE5);
}
void sdst_add_short_crown_spokes(int ring, int32_t angle, int list) {
    add_bare_spokes(ring, angle, list, SPOKE6);
}

// ---- canopies over the bays

static void add_canopy_ring(float y, int segments, SDSTT_part_id frame, SDSTT_part_id glass,
                            SDSTT_part_id spoke) {
    const int first = sdst_station.comp_count;
    for (int k = 0; k < segments; ++k) {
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

void sdst_add_canopy_ring36(float y) {
    for (int k = 0; k < 36; ++k) {
        add(FRAME, {1'200, y, 0}, k * 10'000, CANOPY_FRAME3, CANOPY_GLASS3);
        add_solid(CANOPY, {1'200, y, 0}, k * 10'000, CANOPY_GLASS3);
    }
}

// ---- rings of segments

constexpr int GARDEN_TREES = 8;

static bool is_garden(SDSTT_pattern pattern, unsigned mixed_gardens, int number) {
    return pattern == SDST_GARDENS || (pattern == SDST_MIXED && mixed_gardens >> number & 1);
}

namespace {
struct Ring_design {
    int segments;
    float radius;
    unsigned mixed_gardens;  // a bit for each segment
    SDSTT_part_id hull, strip, rim, frame, glass, floor;
};
}  // namespace

static void add_segment(const Ring_design& ring, float y, int32_t angle) {
    add(HULL, {0, y, 0}, angle + 90'000, ring.hull);
    add(STRIP, {0, y, 0}, angle + 90'000, ring.strip);
    add(HULL_TRIM, {0, y, 0}, angle + 90'000, ring.rim);
    add_solid(FITTING, {-ring.radius, y, 0}, angle + 270'000, SPACER_R1);
}

static void add_garden_segment(const Ring_design& ring, float y, int32_t angle) {
    add(FRAME, {0, y, 0}, angle + 90'000, ring.frame, ring.hull);
    add(GARDEN_GLASS, {0, y, 0}, angle + 90'000, ring.glass, ring.hull);
    add_solid(FITTING, {-ring.radius, y, 0}, angle + 270'000, SPACER_R1);
    add(HULL, {0, y, 0}, angle + 90'000, ring.floor, ring.hull);
    for (int t = 0; t < GARDEN_TREES; ++t) {
        const float aside = float(mt_random() % 100 - 50);
        const int32_t along = (5'000 + t * 4'375) * 8 / ring.segments;
        add_tree(SDST_GARDEN_TREE, {0, y + aside, -ring.radius - 200}, angle + along);
    }
}

static void add_ring(const Ring_design& design, int ring, SDSTT_pattern pattern) {
    const int first = sdst_station.comp_count;
    for (int s = 0; s < design.segments; ++s) {
        const auto add_one = is_garden(pattern, design.mixed_gardens, s) ? add_garden_segment : add_segment;
        add_one(design, middle_of(ring), s * (MT_TURN / design.segments));
    }
    set_ring_bounds(first, design.hull);
    turn_with(ring, first);
}
void sdst_add_ring8(int ring, SDSTT_pattern pattern) {
    add_ring({8, 900, 0b0110'0110, RING1, STRIP_R1, STRIP_RIM1, RING_FRAME1, RING_GLASS1, RING_BASE1}, ring,
             pattern);
}
void sdst_add_ring16(int ring, SDSTT_pattern pattern) {
    add_ring({16, 1'850, 0b1000'0001'1000'0001, BIG_RING, BIG_STRIP, BIG_STRIP_RIM, BIG_RING_FRAME,
              BIG_RING_GLASS, BIG_RING_BASE},
             ring, pattern);
}

// ---- four modules around a hub

static void add_caps(float y, int32_t angle, SDSTT_caps caps) {
    if (caps & SDST_LOWER_CAP) add_solid(HULL_TRIM, {0, y, 900}, angle, MODULE_CAP);
    if (caps & SDST_UPPER_CAP) add_solid(HULL_TRIM, {0, y + 800, 900}, angle, MODULE_CAP);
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
        add_tree(SDST_GARDEN_TREE, {aside, y + float(160 + t * 60), -1'100}, angle + 180'000);
    }
}

void sdst_add_quarters(int ring, SDSTT_pattern pattern, SDSTT_caps caps, int list) {
    const int first = sdst_station.comp_count;
    for (int q = 0; q < 4; ++q) {
        const auto add_one = is_garden(pattern, 0b1010, q) ? sdst_add_garden_quarter : sdst_add_quarter;
        add_one(base_of(ring), q * 90'000, caps);
    }
    turn_with(list, first);
}

void sdst_add_small_quarters(int ring, int variant, int list) {
    const int first = sdst_station.comp_count;
    const float y = base_of(ring);
    for (int q = 0; q < 4; ++q) {
        add_solid(HULL, {0, y, 0}, q * 90'000, variant == 1 ? SMALL_QUARTER2 : SMALL_QUARTER1);
        add_solid(HULL_TRIM, {0, y, -900}, q * 90'000, variant == 1 ? SPACER_R3 : SPACER_R2);
    }
    turn_with(list, first);
}

// ---- domes

// One of so many evenly spaced distances, from the least to the least plus the range.
static float draw_distance(int choices, double least, double range) {
    return float(least + mt_random() % choices / double(choices - 1) * range);
}

void sdst_add_biosphere(int ring) {
    const int first = sdst_station.comp_count;
    const float y = middle_of(ring);
    for (const int32_t side : {0, 180'000}) {
        add_solid({SDST_BASE, SDST_PASS_HULL}, {0, y, -900}, side, BS1);
        add(FRAME, {0, y, -1'820}, side, BS_FRAME1, BS_GLASS1);
        add(DOME, {0, y, -1'820}, side, BS_GLASS1);
        add_solid(FITTING, {0, y, -1'110}, side, DISC3);
        add_solid(FITTING, {0, y, -1'860}, side, DISC5);
        add_solid(FITTING, {0, y, -2'030}, side, DISC4);
        add(FITTING, {0, y, 1'850}, side, EARTHWORK1);  // the other dome's
    }
    for (const int32_t side : {0, 180'000})
        for (int t = 0; t < 26; ++t) {
            MTT_vector place = {0, draw_distance(5, 123.52941, 329.41177), 0};
            mt_rotate_point(place, 0, 0, t * 13'846);
            add_tree(SDST_BIOSPHERE_TREE, {place.x, place.y + y, -1'850}, side);
        }
    turn_with(ring, first);
}

void sdst_add_earthwork(float y) {
    add_on_axis({SDST_BASE, SDST_PASS_TRIM}, y - 30, BASE_DISC);
    add_solid(FRAME, {0, y, 0}, 0, DOME_FRAME, DOME_GLASS);
    add(DOME, {0, y, 0}, 0, DOME_GLASS);
    for (int t = 0; t < 100; ++t) {
        MTT_vector place = {0, -30, draw_distance(9, 335.29413, 1'005.8823)};
        mt_rotate_point(place, 0, t * 3'600, 0);
        add_tree(SDST_LAWN_TREE, {place.x, place.y + y, place.z}, 0).x_angle = 270'000;
    }
    add_on_axis(FITTING, -670, BIG_COMP_RING);
    add(FITTING, {0, -115, 0}, 0, EARTHWORK2).x_angle = 90'000;
    for (int k = 0; k < 5; ++k) add_solid(FITTING, {700, -540, 0}, k * 72'000 + 18'000, TOWER1);
    for (int k = 0; k < 5; ++k) add_solid(SCREEN, {0, -370, 1'900}, k * 72'000, SCREEN1);
}
