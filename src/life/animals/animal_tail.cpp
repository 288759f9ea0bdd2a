// Four tails: a long one, the swollen one of insects, and the fin and fan of fliers.
#include <algorithm>

#include "life/animals/animal_local.h"

// The spines of the back go on over the tail, two to a segment.
static SDANT_spine_row det_tail_spines(const SDANT_animal_design& design, const SDT_cyl_comp& segment,
                                       double size) {
    const double scale = double(segment.width[SDAN_START]) / design.body.width[SDAN_MIDDLE];
    SDANT_spine_row row = design.spines;
    row.items = 2;
    row.first_size = row.middle_size = row.last_size = float(row.last_size * size);
    row.width_factor = float(row.width_factor * scale);
    row.depth_factor = float(row.depth_factor * scale);
    row.origin = {0, float(row.origin.y * scale), 0};
    row.length = segment.length;
    return row;
}

static void close_segment(SDANT_animal& animal, int joint, float length) {
    sdan_close_part(animal, SDAN_PART_TAIL + joint, SDAN_TAIL);
    animal.chains[SDAN_TAIL][SDAN_RIGHT].lengths[joint] = length;
}

// `size`: of its spines, in those at the end of the back.
static void sdan_create_tail_segment(const SDANT_animal_design& design, int32_t profile, double length,
                                     const SDANT_section& section, double size) {
    SDT_cyl_comp segment = sdan_make_tube(profile, SDAN_SIDES, length, section);
    sdan_add_cylinder(design, segment);
    if (size < 0.5) return;
    SDANT_spine_row row = det_tail_spines(design, segment, size);
    row.middle_size = row.last_size = float(0.75 * row.first_size);
    row.item_start_angle = row.item_end_angle;
    sdan_create_spine_row(design, row);
}

static void sdan_create_long_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    struct Segment {
        int32_t profile;
        double length, taper;  // in full segments; from the one before
    };
    constexpr int32_t TUBE = SDAN_TAIL_SEGMENT, TIP = SDAN_TAIL_TIP;
    constexpr Segment SHORT[] = {{TUBE, 0.5, 1}, {TUBE, 0.5, 0.75}, {TIP, 1, 0.75}, {TIP, 1, 0.5}};
    constexpr Segment LONG[] = {{TUBE, 0.5, 1},   {TUBE, 0.5, 0.875}, {TUBE, 0.5, 0.875},
                                {TUBE, 1, 0.875}, {TUBE, 1, 0.75},    {TIP, 1, 0.75}};
    const int count = std::clamp(tail.segments, 4, 6);
    SDANT_section section = tail.base;
    double size = 1;
    for (int k = 0; k < count; ++k) {
        const Segment& segment = count == 4 ? SHORT[k] : LONG[k];
        const double length = segment.length * tail.length / (count - 1);
        section = section * segment.taper;
        size *= segment.taper;
        sdan_create_tail_segment(design, segment.profile, length, section, size);
        close_segment(design.animal, k, float(length));
    }
}

static void sdan_create_tapered_segment(const SDANT_animal_design& design, int32_t profile, double length,
                                        const SDANT_section& from, const SDANT_section& to, double size) {
    SDT_cyl_comp segment = sdan_make_cylinder(profile, SDAN_SIDES, length, from, from, to);
    sdan_add_cylinder(design, segment);
    if (size < 0.3) return;
    SDANT_spine_row row = det_tail_spines(design, segment, size);
    row.origin.y = float(-0.7 * (double(from.height) + to.height) / 2);
    row.item_start_angle = row.item_end_angle =
        from.height < to.height ? row.item_start_angle : row.item_end_angle;
    sdan_create_spine_row(design, row);
}

// A third of it swells, some of it keeps its girth, and the rest narrows to the tip.
static void sdan_create_segmented_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    const int count = tail.segments == 9 ? 9 : 6;
    const int swollen = count / 3, narrowing = count - 3;
    const double length = tail.length / (count - 1);
    const double w = double(tail.swell.width) - tail.base.width,
                 h = double(tail.swell.height) - tail.base.height,
                 d = double(tail.swell.depth) - tail.base.depth;
    SDANT_section from = tail.base;
    for (int k = 0; k < count; ++k) {
        const bool tip = k == count - 1;
        SDANT_section to = from;
        if (k < swollen)
            to = sdan_section(from.width + w * w / 2, from.height + h * h / 2, from.depth + d * d / 2);
        else if (tip)
            to = sdan_section(0.3 * w, 0.3 * h, 0.5 * d);
        else if (k >= narrowing)
            to = sdan_section(from.width - w * w / 2, from.height - h * h / 2,
                              from.depth - 0.3 * tail.base.depth);
        sdan_create_tapered_segment(design, tip ? SDAN_TAIL_TIP : SDAN_TAIL_SEGMENT, length, from, to,
                                    double(from.height) / tail.swell.height);
        close_segment(design.animal, k, float(length));
        from = to;
    }
}

// ---- fliers. Their chains have no lengths: every piece starts at the root.

static void create_stub(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    sdan_create_tail_segment(design, SDAN_TAIL_TIP, tail.length / 8, tail.base, 1);
    close_segment(design.animal, 0, 0);
}

// A middle fan of three rays, and one of two on either side.
static void sdan_create_fin_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    constexpr int32_t BACK = 180'000, RIGHT = 200'000, LEFT = 160'000;
    const auto ray = [&](int32_t angle, int which) {
        return sdan_add_spike(design, angle, tail.spread[which] * tail.length, 0.25 * tail.base.width);
    };
    const auto fan = [&](int32_t type, int inner, int outer, std::initializer_list<int32_t> angles) {
        const MTT_vector middle = ray(BACK, inner);
        for (int32_t angle : angles) sdan_add_web(design, design.spines.u, {{}, middle, ray(angle, outer)});
        sdan_close_part(design.animal, type, SDAN_TAIL);
    };
    create_stub(design, tail);
    fan(SDAN_PART_TAIL + 1, 0, 2, {RIGHT, LEFT});
    fan(SDAN_PART_TAIL + 2, 2, 4, {RIGHT});
    fan(SDAN_PART_TAIL_BRANCH, 2, 4, {LEFT});
}

// A middle feather and four pairs.
static void sdan_create_fan_tail(SDANT_animal_design& design, const SDANT_tail_param& tail) {
    create_stub(design, tail);
    SDANT_piece feather = {SDAN_FEATHER, 0.05 * tail.length, 0.1 * tail.length, 0, design.u_shift};
    feather.angles = {0, 180'000, 90'000};
    for (int i = 0; i < 5; ++i) {
        feather.length = tail.spread[i] * tail.length;
        sdan_add_piece(design, feather);
        sdan_close_part(design.animal, SDAN_PART_TAIL + 1 + i, SDAN_TAIL);
        if (i == 0) continue;
        sdan_add_piece(design, feather);
        sdan_close_part(design.animal, SDAN_PART_TAIL_BRANCH + i - 1, SDAN_TAIL);
    }
}

SDANT_tail_param sdan_set_flyer_tail(const SDANT_animal_design& design, bool feathered,
                                     const MTT_vector& root) {
    static constexpr float SPREADS[3][5] = {
        {1, 1, 1, 1, 1},              // round
        {0.8f, 0.9f, 1, 1.2f, 1.5f},  // forked
        {1.3f, 1.1f, 1, 0.9f, 0.8f},  // pointed
    };
    SDANT_tail_param tail = {feathered ? SDAN_FAN_TAIL : SDAN_FIN_TAIL, design.body.length, 1, root,
                             sdan_section_at(design.body, SDAN_END)};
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
