// How animals move. Each animal lives on one face (triangle) of the ground. It rests, or walks around this
// face from corner to corner, with detours to the neighbouring faces.
#include "life/animals/herds.h"

#include <cmath>

#include "ships/hw_move.h"

// ---- choosing

static bool is_corner(uint8_t target_kind) {
    return target_kind < FRAN_OVER_EDGE;
}

// The animal goes around its triangle of the ground in one direction, from corner 0 to 1 to 2, and sometimes
// makes a detour into the triangle beyond an edge.
static uint8_t choose_next_target(uint8_t last) {
    constexpr uint8_t C = FRAN_CORNER;     // C + n: corner n of the triangle
    constexpr uint8_t E = FRAN_OVER_EDGE;  // E + n: a point beyond the edge that begins at corner n
    constexpr struct {
        int count;
        uint8_t options[3];
    } NEXT[FRAN_TARGETS] = {
        {2, {E + 0, C + 1}},         // from corner 0
        {2, {E + 1, C + 2}},         // from corner 1
        {2, {E + 2, C + 0}},         // from corner 2
        {1, {C + 1}},                // from beyond the edge 0-1
        {1, {C + 2}},                // from beyond the edge 1-2
        {1, {C + 0}},                // from beyond the edge 2-0
        {3, {C + 0, C + 1, C + 2}},  // from within the triangle, where each animal starts
    };
    return NEXT[last].options[mt_random() % NEXT[last].count];
}

// Returns one of two points on the line from the middle of the edge a-b to the point `opposite`.
static MTT_vector choose_point(const MTT_vector& a, const MTT_vector& b, const MTT_vector& opposite) {
    constexpr double FAR = 0.625, NEAR = 0.25;
    const MTT_vector middle = mt_mix_vectors(a, b, 0.5);
    return mt_mix_vectors(middle, opposite, mt_random() % 2 ? FAR : NEAR);
}

static void fran_set_animal_target(FRANT_animal& animal, uint8_t kind) {
    const auto& corners = animal.corners;
    animal.last_target = kind;
    if (is_corner(kind)) {
        animal.target = corners[kind];
    } else if (kind == FRAN_WITHIN) {
        // Not used: animals only start within their triangle, and never return there.
        animal.target = choose_point(corners[1], corners[2], corners[0]);
    } else {
        const int edge = kind - FRAN_OVER_EDGE;  // edge 0 joins the corners 0 and 1
        animal.target = choose_point(corners[edge], corners[(edge + 1) % 3], animal.neighbours[edge]);
    }
}

// ---- turning

void fran_det_shown_angles(const FRANT_animal& animal, int32_t& x, int32_t& y, int32_t& z) {
    x = animal.x_angle, y = animal.y_angle, z = animal.z_angle;
    if (animal.turn) mt_combine_rotations(0, mt_wrap_angle(animal.turn), 0, x, y, z);
}

// Starts a turn that is only drawn: see FRANT_animal::turn. Every turn takes the same time, however far it
// goes.
static void begin_turn(FRANT_animal& animal, MTT_vector shown_heading) {
    constexpr uint8_t TICKS = 10;
    mt_unrotate_point(shown_heading, animal.x_angle, animal.y_angle, animal.z_angle);
    animal.turn = int32_t(lround(atan2(shown_heading.x, shown_heading.z) * MT_TURN / (2 * MT_PI)));
    animal.turn_ticks = TICKS;
}

// The animal stays upright on a slope, too.
static void fran_turn_to_heading(FRANT_animal& animal, MTT_vector heading) {
    int32_t x, y, z;
    fran_det_shown_angles(animal, x, y, z);
    MTT_vector side, ahead, shown = {0, 0, 1};  // shown: the heading with which the animal is drawn now
    mt_rotate_point(shown, x, y, z);
    // `side` is horizontal and at right angles to the heading. `ahead` is the horizontal part of the heading.
    mt_cross_product(animal.down, heading, side);
    if (mt_dot_product(side, side) == 0) {  // the heading is vertical: replace it by one that isn't
        heading = animal.down;
        mt_rotate_point(heading, 10'000, 10'000, 0);  // a little off the vertical
        mt_cross_product(animal.down, heading, side);
    }
    mt_cross_product(side, animal.down, ahead);
    mt_det_vector_angles(ahead, &animal.down, animal.x_angle, animal.y_angle, animal.z_angle);
    begin_turn(animal, shown);
}

// ---- the next move

// At a corner of its triangle, a walker goes on as before. Elsewhere it can change its gait.
static uint8_t choose_gait(const FRANT_animal& animal) {
    constexpr uint8_t GAITS[] = {SDAN_STAND, SDAN_RUN, SDAN_WALK};
    const bool can_change = mt_random() % 2 == 0 && !is_corner(animal.last_target);
    return can_change ? GAITS[mt_random() % 3] : animal.slot.motion;
}

static void begin_path(FRANT_animal& animal) {
    const SDANT_animal& kind = *animal.slot.animal;
    const bool flier = sdan_is_flier(kind);
    fran_set_animal_target(animal, choose_next_target(animal.last_target));
    // Fliers fly 1,000 to 1,100 units above the ground.
    if (flier) animal.target = mt_add_vector(animal.target, animal.down, -(mt_random() % 100 + 1'000));
    const MTT_vector path = animal.target - animal.position;
    const MTT_vector heading = mt_unit_vector(path);
    if (!flier) fran_turn_to_heading(animal, heading);
    animal.straight = !flier;  // a flier first has to turn towards its target
    animal.speed = kind.motions[animal.slot.motion].speed;
    animal.velocity = mt_scale_vector(heading, animal.speed);
    animal.duration =  // ticks until the animal arrives
        animal.speed > 0 ? uint16_t(mt_truncate(double(mt_vector_length(path)) / animal.speed)) : 0;
}

static void fran_choose_animal_move(FRANT_animal& animal) {
    animal.ticks = 0;
    if (sdan_is_flier(*animal.slot.animal)) {
        animal.slot.motion = SDAN_FLY;
    } else {
        animal.position = animal.target;  // a walker has arrived at its target
        animal.slot.motion = choose_gait(animal);
    }
    if (animal.slot.motion != SDAN_STAND) return begin_path(animal);
    animal.duration = uint16_t(mt_random() % 60 + 60);
    animal.velocity = {};
}

// ---- flying

// Turns a flying animal one step towards the direction in which it flies, with its back upwards. Returns true
// when it has reached this direction.
static bool fran_bank_to_velocity(FRANT_animal& animal) {
    constexpr int32_t STEP = 10'000;  // 10 degrees in each tick, without slowing down at the end
    MTT_vector side;                  // 0 if the animal flies straight up or down: then any angles will do
    mt_cross_product(animal.velocity, animal.down, side);
    if (mt_dot_product(side, side) == 0) return true;
    int32_t x, y, z;  // the angles that the animal should reach
    mt_det_vector_angles(animal.velocity, &animal.down, x, y, z);
    animal.x_angle = mt_turn_angle(animal.x_angle, x, STEP, STEP);
    animal.y_angle = mt_turn_angle(animal.y_angle, y, STEP, STEP);
    animal.z_angle = mt_turn_angle(animal.z_angle, z, STEP, STEP);
    return animal.x_angle == x && animal.y_angle == y && animal.z_angle == z;
}

static void fran_turn_flier(FRANT_animal& animal) {
    constexpr int32_t RATE = 2'000;  // 2 degrees in each tick
    constexpr float SCALE = 1;
    // The functions that turn ships (hwmv_) need an RNT_poly_object with the animal's position and angles.
    RNT_poly_object object = {animal.position, SCALE, animal.x_angle, animal.y_angle, animal.z_angle};
    HWMVT_aim aim = hwmv_det_aim_angles(object, animal.target);
    hwmv_step_aim_angles(RATE, object, aim);  // afterwards, `aim` holds the angles that are still missing
    animal.x_angle = object.x_angle;
    animal.y_angle = object.y_angle;
    animal.velocity = {0, 0, animal.speed};
    mt_rotate_point(animal.velocity, animal.x_angle, animal.y_angle, animal.z_angle);
    const bool back_is_up = fran_bank_to_velocity(animal);  // also rolls the animal a step
    animal.straight = back_is_up && hwmv_is_in_line(aim);
}

void fran_move_animal(FRANT_animal& animal) {
    if (animal.ticks > animal.duration) fran_choose_animal_move(animal);
    if (sdan_is_flier(*animal.slot.animal) && !animal.straight) fran_turn_flier(animal);
    if (animal.turn_ticks) animal.turn -= animal.turn / animal.turn_ticks--;
    animal.position = animal.position + animal.velocity;
    ++animal.ticks;
}
