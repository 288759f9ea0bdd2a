// Rows of horns or plates on a back, a tail or a skull. They become part of the model on which they stand.
// Their proportions are tuned by eye.
#include "life/animals/animal_local.h"

// The middle spine is always the highest.
static void choose_spine_heights(SDANT_spine_row& row, float back_length) {
    const bool falling = mt_random() % 3 != 2;
    const double last_share = sdan_random(8, 10) + 0.2;
    const double high = back_length / 2.0;
    row.last_size = float(last_share * high);
    row.first_size = falling ? float(high) : row.last_size;
    row.middle_size = float(falling ? high + (high - row.last_size) / 2 : high);
}

// Angles below 90 degrees lean forwards, angles above 270 degrees backwards.
static void choose_spine_tilts(SDANT_spine_row& row) {
    row.item_start_angle = mt_wrap_angle(45'000 - mt_random() % 60'000);
    // The last spine leans further back than the first.
    const int32_t most_change = row.item_start_angle < 90'000 ? 70'000 : 45'000;
    row.item_end_angle = mt_wrap_angle(row.item_start_angle - mt_random() % most_change);
}

void sdan_init_spine_row(SDANT_animal_design& design, float back_length, float back_height) {
    SDANT_spine_row& row = design.spines = {};
    row.plates = mt_random() % 2;
    row.rows = 1 + mt_random() % 3;
    row.items = 4 + mt_random() % 6;
    // Horns are round. A plate is half as deep as the distance to the next plate.
    row.width_factor = float(back_length / 75.0);
    row.depth_factor = row.plates ? float(back_length / (2.0 * row.items)) : row.width_factor;
    row.web = !row.plates && mt_random() % 2;
    // Angle from the top of the back. It is chosen for a single row, too: later random numbers depend on it.
    const int32_t outer_row = row.plates ? 45'000 - mt_random() % 20'000 : 90'000 - mt_random() % 50'000;
    row.u = 200 + 10 * (mt_random() % 4);  // one of four colours on the texture
    choose_spine_heights(row, back_length);
    if (row.rows > 1) {
        row.row_start_angle = outer_row;
        row.row_end_angle = MT_TURN - outer_row;
    }
    choose_spine_tilts(row);
    row.length = back_length;
    row.start_y = float(-0.75 * back_height);
}

// Interpolates between the first, middle and last size of the row.
static double det_item_height(const SDANT_spine_row& row, int item) {
    if (row.items == 1) return row.middle_size;
    const int half = row.items / 2;
    const double steps = (row.items - 1) / 2.0;
    if (item < half) return row.first_size + item * (double(row.middle_size) - row.first_size) / steps;
    return row.middle_size + (item - half) * (double(row.last_size) - row.middle_size) / steps;
}

// `roll` says where around the body the spine stands: 0 is the top of the back, 90 and 270 degrees are the
// flanks. On the flanks a spine points sideways, along x. There it has to be tilted about y: a turn about x
// wouldn't tilt it.
static SDT_joint_angles det_item_angles(int32_t tilt, int32_t roll) {
    const bool near_90 = 60'000 < roll && roll < 120'000;
    const bool near_270 = 240'000 < roll && roll < 300'000;
    if (near_90) return {0, tilt, roll};
    if (near_270) return {0, MT_TURN - tilt, roll};
    return {tilt, 0, roll};
}

namespace {
struct Spine {
    MTT_vector foot, top;  // skin is stretched from these two points to those of the next spine
};
}  // namespace
static Spine add_spine(const SDANT_animal_design& design, const SDANT_spine_row& row, int number,
                       int32_t roll, int32_t tilt) {
    constexpr double WEB_HEIGHT = 0.8;  // height of the skin as a share of the spines' height
    // The spines stand in a row along z, at equal distances. On skulls, extra_step changes the distance.
    const double spacing = double(row.length) / row.items, z_step = row.extra_step - spacing;
    MTT_vector foot = {0, row.start_y, float(number * z_step - spacing / 2)};
    mt_rotate_point(foot, 0, 0, roll);
    const SDT_joint_angles angles = det_item_angles(tilt, roll);
    const double height = det_item_height(row, number), scale = height / row.first_size;
    sdan_add_piece(design, {.mesh = row.plates ? SDAN_PLATE : SDAN_HORN,
                            .width = row.width_factor * scale,
                            .height = height,
                            .length = row.depth_factor * scale,
                            .u = row.u,
                            .v = row.v,
                            .angles = angles,
                            .position = foot});
    MTT_vector top = {0, float(-WEB_HEIGHT * height), 0};  // -y is up
    mt_rotate_point(top, angles.x, angles.y, angles.z);
    return {foot, foot + top};
}

void sdan_create_spine_row(const SDANT_animal_design& design, const SDANT_spine_row& spines) {
    const int32_t row_step = sd_det_angle_step(spines.row_start_angle, spines.row_end_angle, spines.rows - 1);
    const int32_t tilt_step =
        sd_det_angle_step(spines.item_start_angle, spines.item_end_angle, spines.items - 1);
    for (int row = 0; row < spines.rows; ++row) {
        const int32_t roll = mt_wrap_angle(spines.row_start_angle + row * row_step);
        const bool has_skin = spines.web && (spines.rows < 3 || row == 1);
        Spine last = {};
        for (int i = 0; i < spines.items; ++i) {
            const int32_t tilt = mt_wrap_angle(spines.item_start_angle + i * tilt_step);
            const Spine spine = add_spine(design, spines, i, roll, tilt);
            if (has_skin && i > 0)
                sdan_add_web(design, spines.u, {spine.foot, last.foot, last.top, spine.top});
            last = spine;
        }
    }
}
