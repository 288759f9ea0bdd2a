// The four kinds of tail: a long one, the segmented abdomen of insects, and the fin and the fan of fliers.
// The proportions are tuned by eye.
#include <algorithm>

#include "life/animals/animal_local.h"

// Returns rows of two spines for one segment of the tail. They look like the spines on the animal's back, but
// the thinner the segment, the thinner they are. `size` is their height divided by the height of the last
// spine on the back.
static SDANT_spine_row det_tail_spines(const SDANT_animal_design& design, const SDT_cyl_comp& segment,
                                       double size) {
    const double scale = double(segment.width[SDAN_START]) / design.body.width[SDAN_MIDDLE];
    SDANT_spine_row row = design.spines;
    row.items = 2;
    row.first_size = row.middle_size = row.last_size = float(row.last_size * size);
    row.width_factor = float(row.width_factor * scale);
    row.depth_factor = float(row.depth_factor * scale);
    row.start_y = float(row.start_y * scale);
    row.length = segment.length;
    return row;
}

// Makes the working model a part of the tail, with a joint of its own. `length` is the distance to the next
// joint.
static void close_segment(SDANT_animal& animal, int joint, float length) {
    sdan_finish_part(animal, SDAN_PART_TAIL + joint, SDAN_TAIL);
    animal.chains[SDAN_TAIL][SDAN_RIGHT].lengths[joint] = length;
}

static void sdan_create_tail_segment(const SDANT_animal_design& design, int32_t profile, double length,
                                     const SDANT_section& section, double spine_size) {
    SDT_cyl_comp segment = sdan_make_tube(profile, SDAN_SIDES, length, section);
    sdan_add_cylinder(design, segment);
    if (spine_size < 0.5) return;  // too thin for spines
    SDANT_spine_row row = det_tail_spines(design, segment, spine_size);
    row.middle_size = row.last_size = float(0.75 * row.first_size);
    row.item_start_angle = row.item_end_angle;  // both lean like the last spine on the back
    sdan_create_spine_row(design, row);
}

static void sdan_create_long_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    struct Segment {
        int32_t profile;
        double length;  // 1 for the longest segments, 0.5 for shorter ones
        double taper;   // width of this segment divided by that of the segment before it
    };
    constexpr int32_t TUBE = SDAN_TAIL_SEGMENT, TIP = SDAN_TAIL_TIP;
    constexpr Segment SHORT[] = {{TUBE, 0.5, 1}, {TUBE, 0.5, 0.75}, {TIP, 1, 0.75}, {TIP, 1, 0.5}};
    // For tails of 6 segments. (No animal has a tail of 5.)
    constexpr Segment LONG[] = {{TUBE, 0.5, 1},   {TUBE, 0.5, 0.875}, {TUBE, 0.5, 0.875},
                                {TUBE, 1, 0.875}, {TUBE, 1, 0.75},    {TIP, 1, 0.75}};
    const int count = std::clamp(tail.segments, 4, 6);
    SDANT_section section = tail.base;
    double spine_size = 1;
    for (int k = 0; k < count; ++k) {
        const Segment& segment = count == 4 ? SHORT[k] : LONG[k];
        // All segments together are about as long as the tail should be.
        const double length = segment.length * tail.length / (count - 1);
        section = section * segment.taper;
        spine_size *= segment.taper;
        sdan_create_tail_segment(design, segment.profile, length, section, spine_size);
        close_segment(design.animal, k, float(length));
    }
}

static void sdan_create_tapered_segment(const SDANT_animal_design& design, int32_t profile, double length,
                                        const SDANT_section& from, const SDANT_section& to,
                                        double spine_size) {
    SDT_cyl_comp segment = sdan_make_cylinder(profile, SDAN_SIDES, length, from, from, to);
    sdan_add_cylinder(design, segment);
    if (spine_size < 0.3) return;  // too thin for spines
    SDANT_spine_row row = det_tail_spines(design, segment, spine_size);
    row.start_y = float(-0.7 * (double(from.height) + to.height) / 2);
    // Where the abdomen swells, its spines lean like the first spine on the back, elsewhere like the last.
    row.item_start_angle = row.item_end_angle =
        from.height < to.height ? row.item_start_angle : row.item_end_angle;
    sdan_create_spine_row(design, row);
}

static SDANT_section det_segment_end(const SDANT_tail_param& tail, int number, int count,
                                     const SDANT_section& start) {
    const double wider = double(tail.swell.width) - tail.base.width,
                 higher = double(tail.swell.height) - tail.base.height,
                 deeper = double(tail.swell.depth) - tail.base.depth;
    // How much the cross-section changes in one segment. Keep this formula: all insects owe it their shape.
    const double width_step = wider * wider / 2, height_step = higher * higher / 2,
                 depth_step = deeper * deeper / 2;
    const bool swells = number < count / 3, is_tip = number == count - 1, narrows = number >= count - 3;
    if (swells)
        return sdan_section(start.width + width_step, start.height + height_step, start.depth + depth_step);
    if (is_tip) return sdan_section(0.3 * wider, 0.3 * higher, 0.5 * deeper);  // nearly a point
    if (narrows)
        return sdan_section(start.width - width_step, start.height - height_step,
                            start.depth - 0.3 * tail.base.depth);
    return start;
}

static void sdan_create_segmented_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    const int count = tail.segments == 9 ? 9 : 6;
    const double length = tail.length / (count - 1);  // of each segment; tail.length excludes the tip
    SDANT_section start = tail.base;
    for (int k = 0; k < count; ++k) {
        const SDANT_section end = det_segment_end(tail, k, count, start);
        const int32_t profile = k == count - 1 ? SDAN_TAIL_TIP : SDAN_TAIL_SEGMENT;
        const double spine_size = double(start.height) / tail.swell.height;
        sdan_create_tapered_segment(design, profile, length, start, end, spine_size);
        close_segment(design.animal, k, float(length));
        start = end;
    }
}

// ---- tails of fliers: all parts are attached at the same point, so the distance between their joints is 0

static void add_round_end_of_body(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    constexpr double SPINE_SIZE = 1;
    sdan_create_tail_segment(design, SDAN_TAIL_TIP, tail.length / 8, tail.base, SPINE_SIZE);
    close_segment(design.animal, 0, 0);
}

static void sdan_create_fin_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    constexpr int32_t MIDDLE_PART = SDAN_PART_TAIL + 1, RIGHT_PART = SDAN_PART_TAIL + 2,
                      LEFT_PART = SDAN_PART_TAIL_BRANCH;
    constexpr int32_t BACK = 180'000, RIGHT = 200'000, LEFT = 160'000;  // directions of the fin's rays
    // Lengths of the rays in the middle of the fin, at its edges, and halfway between them
    const float middle = tail.spread[0], halfway = tail.spread[2], edge = tail.spread[4];
    const auto add_ray = [&](int32_t direction, float share_of_length) {
        return sdan_add_spike(design, direction, share_of_length * tail.length, 0.25 * tail.base.width);
    };
    // Builds one part of the fin: a ray that points backwards, one or two rays beside it, and skin between
    // them.
    const auto add_part = [&](int32_t part, float back_length, float side_length,
                              std::initializer_list<int32_t> sides) {
        const MTT_vector back_tip = add_ray(BACK, back_length);
        for (int32_t side : sides)
            sdan_add_web(design, design.spines.u, {{}, back_tip, add_ray(side, side_length)});
        sdan_finish_part(design.animal, part, SDAN_TAIL);
    };
    add_round_end_of_body(design, tail);
    add_part(MIDDLE_PART, middle, halfway, {RIGHT, LEFT});
    // The right and the left part of the fin point backwards here. The animations turn them to their sides.
    add_part(RIGHT_PART, halfway, edge, {RIGHT});
    add_part(LEFT_PART, halfway, edge, {LEFT});
}

// All feathers are built pointing straight backwards. The animations spread them.
static void sdan_create_fan_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    add_round_end_of_body(design, tail);
    SDANT_piece feather = {.mesh = SDAN_FEATHER,
                           .width = 0.05 * tail.length,
                           .height = 0.1 * tail.length,
                           .length = 0,  // set below
                           .u = design.u_shift};
    feather.angles = {0, 180'000, 90'000};  // backwards, and flat
    for (int i = 0; i < 5; ++i) {
        feather.length = tail.spread[i] * tail.length;
        sdan_add_piece(design, feather);
        sdan_finish_part(design.animal, SDAN_PART_TAIL + 1 + i, SDAN_TAIL);
        if (i == 0) continue;  // there is only one middle feather
        sdan_add_piece(design, feather);
        sdan_finish_part(design.animal, SDAN_PART_TAIL_BRANCH + i - 1, SDAN_TAIL);
    }
}

SDANT_tail_param sdan_set_flyer_tail(const SDANT_animal_design& design, bool feathered,
                                     const MTT_vector& root) {
    static constexpr float SPREADS[3][5] = {
        {1, 1, 1, 1, 1},              // round
        {0.8f, 0.9f, 1, 1.2f, 1.5f},  // forked
        {1.3f, 1.1f, 1, 0.9f, 0.8f},  // pointed
    };
    SDANT_tail_param tail = {.kind = feathered ? SDAN_FAN_TAIL : SDAN_FIN_TAIL,
                             .length = design.body.length,
                             .segments = 1,  // fins and fans don't use it
                             .root = root,
                             .base = sdan_section_at(design.body, SDAN_END)};
    tail.spread = SPREADS[mt_random() % 3];
    return tail;
}

void sdan_create_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    design.animal.chains[SDAN_TAIL][SDAN_RIGHT].root = tail.root;
    switch (tail.kind) {
        case SDAN_LONG_TAIL: return sdan_create_long_tail(design, tail);
        case SDAN_SEGMENTED_TAIL: return sdan_create_segmented_tail(design, tail);
        case SDAN_FIN_TAIL: return sdan_create_fin_tail(design, tail);
        case SDAN_FAN_TAIL: return sdan_create_fan_tail(design, tail);
    }
}
