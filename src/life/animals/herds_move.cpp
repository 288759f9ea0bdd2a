// What an animal does: it rests, or goes round its face from corner to corner and out over the edges.
#include "life/animals/herds.h"

#include <cmath>

#include "ships/hw_move.h"

// ---- choosing

static uint8_t draw_next_target(uint8_t last) {
    constexpr uint8_t C = FRAN_CORNER, E = FRAN_OVER_EDGE;
    constexpr struct {
        int count;
        uint8_t options[3];
    } NEXT[FRAN_TARGETS] = {
        {2, {E + 0, C + 1}},         // from corner 0
        {2, {E + 1, C + 2}},         // 1
        {2, {E + 2, C + 0}},         // 2
        {1, {C + 1}},                // from beyond edge 0-1
        {1, {C + 2}},                // 1-2
        {1, {C + 0}},                // 2-0
        {3, {C + 0, C + 1, C + 2}},  // from within
    };
    return NEXT[last].options[mt_random() % NEXT[last].count];
}

static void fran_set_animal_target(FRANT_animal& animal, uint8_t kind) {
    animal.last_target = kind;
    if (kind < FRAN_OVER_EDGE) {
        animal.target = animal.corners[kind];
        return;
    }
    const int edge = kind == FRAN_WITHIN ? 1 : kind - FRAN_OVER_EDGE;
    const MTT_vector& far = kind == FRAN_WITHIN ? animal.corners[0] : animal.neighbours[edge];
    const MTT_vector middle = mt_mix_vectors(animal.corners[edge], animal.corners[(edge + 1) % 3], 0.5);
    animal.target = mt_mix_vectors(middle, far, mt_random() % 2 ? 0.625 : 0.25);
}

// ---- turning

void fran_det_shown_angles(const FRANT_animal& animal, int32_t& x, int32_t& y, int32_t& z) {
    x = animal.x_angle, y = animal.y_angle, z = animal.z_angle;
    if (animal.turn) mt_combine_rotations(0, mt_wrap_angle(animal.turn), 0, x, y, z);
}

// From the way that it is drawn now; the longest turn takes no longer than any other.
static void begin_turn(FRANT_animal& animal, MTT_vector shown_heading) {
    constexpr uint8_t TICKS = 10;  // a third of a second
    mt_unrotate_point(shown_heading, animal.x_angle, animal.y_angle, animal.z_angle);
    animal.turn = int32_t(lround(atan2(shown_heading.x, shown_heading.z) * MT_TURN / (2 * MT_PI)));
    animal.turn_ticks = TICKS;
}

// Upright, whatever the slope.
static void fran_turn_to_heading(FRANT_animal& animal, MTT_vector heading) {
    int32_t x, y, z;
    fran_det_shown_angles(animal, x, y, z);
    MTT_vector side, ahead, shown = {0, 0, 1};
    mt_rotate_point(shown, x, y, z);
    mt_cross_product(animal.down, heading, side);
    if (mt_dot_product(side, side) == 0) {
        heading = animal.down;  // any way will do
        mt_rotate_point(heading, 10'000, 10'000, 0);
        mt_cross_product(animal.down, heading, side);
    }
    mt_cross_product(side, animal.down, ahead);
    mt_det_vector_angles(ahead, &animal.down, animal.x_angle, animal.y_angle, animal.z_angle);
    begin_turn(animal, shown);
}

// ---- moving on

static void fran_choose_animal_move(FRANT_animal& animal) {
    constexpr uint8_t GAITS[] = {SDAN_STAND, SDAN_RUN, SDAN_WALK};
    const SDANT_animal& kind = *animal.slot.animal;
    const bool flier = sdan_is_flier(kind);
    uint8_t& motion = animal.slot.motion;
    if (flier) {
        motion = SDAN_FLY;
    } else {
        animal.position = animal.target;
        if (mt_random() % 2 == 0 && animal.last_target >= FRAN_OVER_EDGE) motion = GAITS[mt_random() % 3];
    }
    animal.ticks = 0;
    if (motion == SDAN_STAND) {
        animal.duration = uint16_t(mt_random() % 60 + 60);
        animal.velocity = {};
        return;
    }

    fran_set_animal_target(animal, draw_next_target(animal.last_target));
    if (flier) animal.target = mt_add_vector(animal.target, animal.down, -(mt_random() % 100 + 1'000));
    const MTT_vector way = animal.target - animal.position;
    const MTT_vector heading = mt_unit_vector(way);
    if (!flier) fran_turn_to_heading(animal, heading);
    animal.straight = !flier;
    animal.speed = kind.motions[motion].speed;
    animal.velocity = mt_scale_vector(heading, animal.speed);
    animal.duration =
        animal.speed > 0 ? uint16_t(mt_truncate(double(mt_vector_length(way)) / animal.speed)) : 0;
}

// ---- flying

// Rolls its back up; true once that is done.
static bool fran_bank_to_velocity(FRANT_animal& animal) {
    constexpr int32_t STEP = 10'000;
    MTT_vector side;
    mt_cross_product(animal.velocity, animal.down, side);
    if (mt_dot_product(side, side) == 0) return true;
    int32_t x, y, z;
    mt_det_vector_angles(animal.velocity, &animal.down, x, y, z);
    animal.x_angle = mt_turn_angle(animal.x_angle, x, STEP, STEP);
    animal.y_angle = mt_turn_angle(animal.y_angle, y, STEP, STEP);
    animal.z_angle = mt_turn_angle(animal.z_angle, z, STEP, STEP);
    return animal.x_angle == x && animal.y_angle == y && animal.z_angle == z;
}

static void fran_turn_flier(FRANT_animal& animal) {
    constexpr int32_t RATE = 2'000;
    RNT_poly_object body = {animal.position, 1, animal.x_angle, animal.y_angle, animal.z_angle};
    HWMVT_aim aim = hwmv_det_aim_angles(body, animal.target);
    hwmv_step_aim_angles(RATE, body, aim);
    animal.x_angle = body.x_angle;
    animal.y_angle = body.y_angle;
    animal.velocity = {0, 0, animal.speed};
    mt_rotate_point(animal.velocity, animal.x_angle, animal.y_angle, animal.z_angle);
    animal.straight = fran_bank_to_velocity(animal) && hwmv_is_in_line(aim);
}

void fran_move_animal(FRANT_animal& animal) {
    if (animal.ticks > animal.duration) fran_choose_animal_move(animal);
    if (sdan_is_flier(*animal.slot.animal) && !animal.straight) fran_turn_flier(animal);
    if (animal.turn_ticks) animal.turn -= animal.turn / animal.turn_ticks--;
    animal.position = animal.position + animal.velocity;
    ++animal.ticks;
}
