// maths.h: vectors, turns by angles, and the game's one random generator.
//
// Angles are whole thousandths of a degree, 360,000 to a turn. Sums are worked out in double precision and
// rounded to the field that holds them, so that results are the same on every machine.
#pragma once
#include <cstdint>

constexpr int MT_TURN = 360'000;  // a whole turn
constexpr double MT_PI = 3.14159265358979323846;

struct MTT_vector {
    float x, y, z;
};

// Sine and cosine of i thousandths of a degree, i = 0 to 360,000. Exactly 0, 1 and -1 at quarter turns.
extern float* in_sin_table;
extern float* in_cos_table;
void mt_init_tables();  // fills both; further calls do nothing

int32_t mt_truncate(double number);  // towards 0, and at most to the ends of the type; 0 for no number

// ---- random numbers: one state for everybody, so the order of all draws decides what a seed makes
void mt_seed_random(int32_t seed);  // restarts the sequence at the seed and drops its first number
int32_t mt_random();                // 0 to 2^31 - 1, made of one 15-bit draw; counted
int mt_rand();                      // the 15-bit draw itself, 0 to 32,767; moves mt_random on, not counted
void mt_reseed(uint32_t seed);      // restarts the sequence; drops nothing and leaves the count alone
extern uint32_t mt_random_calls;    // mt_random's draws since mt_seed_random
extern uint32_t mt_random_state;    // for checksums

// Who draws beside the world's own course notes first where the sequence stands, and returns to it.
struct MTT_random_state {
    uint32_t state, calls;
};
MTT_random_state mt_save_random_state();
void mt_restore_random_state(const MTT_random_state& saved);

inline int32_t mt_random_below(int32_t below) {  // 0 to below - 1
    return mt_random() % below;
}

// ---- turns: about z (x-y plane), then x (y-z plane), then y (x-z plane); (u, v) becomes
// (u cos + v sin, -u sin + v cos). Angles lie between 0 and 360,000.
void mt_rotate_point(MTT_vector& p, int32_t x_angle, int32_t y_angle, int32_t z_angle);
void mt_unrotate_point(MTT_vector& p, int32_t x_angle, int32_t y_angle, int32_t z_angle);  // the inverse
void mt_rotate_about_x(MTT_vector& v, double cosine, double sine);
void mt_rotate_about_y(MTT_vector& v, double cosine, double sine);
void mt_rotate_2d(MTT_vector& v, double cosine, double sine);  // x and y
int32_t mt_wrap_angle(int64_t angle);                          // brings any angle to 0 to 359,999
int32_t mt_det_shortest_turn(int32_t from, int32_t to);        // -180,000 to 180,000

// The angles that turn (0, 0, 1) onto the direction and, with an up vector, (0, 1, 0) towards that; without
// one the z angle is 0.
void mt_det_vector_angles(const MTT_vector& direction, const MTT_vector* up, int32_t& x_angle,
                          int32_t& y_angle, int32_t& z_angle);
// Applies the first turn within the orientation (x, y, z) and leaves the resulting angles there.
void mt_combine_rotations(int32_t x_angle, int32_t y_angle, int32_t z_angle, int32_t& x, int32_t& y,
                          int32_t& z);
// Turns the shorter way by at most the greatest step, easing to the least within 30 degrees of the target.
int32_t mt_turn_angle(int32_t angle, int32_t target, int32_t least_step, int32_t greatest_step);

// 0 before `from`, 1 beyond `to`, a soft slope between. `to` may be the smaller one.
double mt_smooth_step(double from, double to, double x);

// ---- vectors
void mt_sub_vector(const MTT_vector& a, const MTT_vector& b, MTT_vector& out);          // b - a
MTT_vector mt_add_vector(const MTT_vector& a, const MTT_vector& b, double factor = 1);  // a + b x factor
MTT_vector mt_scale_vector(const MTT_vector& v, double factor);
MTT_vector mt_mix_vectors(const MTT_vector& a, const MTT_vector& b, double share);  // of b
MTT_vector mt_unit_vector(const MTT_vector& v);  // one without a length stays as it is
double mt_det_distance(const MTT_vector& a, const MTT_vector& b);
// All in double precision, where mt_det_distance rounds each step to single.
inline double mt_det_square_distance(const MTT_vector& a, const MTT_vector& b) {
    const double x = double(a.x) - b.x, y = double(a.y) - b.y, z = double(a.z) - b.z;
    return x * x + y * y + z * z;
}
void mt_cross_product(const MTT_vector& a, const MTT_vector& b, MTT_vector& out);
double mt_dot_product(const MTT_vector& a, const MTT_vector& b);
float mt_vector_length(const MTT_vector& v);
void mt_divide_vector(MTT_vector& v, double divisor);
// Unit vector along (b - a) x (c - a); left unscaled when its length is 0.
void mt_det_triangle_normal(const MTT_vector& a, const MTT_vector& b, const MTT_vector& c, MTT_vector& out);
// Unit normal A, B, C and D, so that A x + B y + C z + D = 0 on the plane.
void mt_det_plane(const MTT_vector& a, const MTT_vector& b, const MTT_vector& c, float& A, float& B, float& C,
                  float& D);
bool mt_point_in_triangle(const float a[2], const float b[2], const float c[2], float x, float y);

// When a shot of that speed, fired along the returned unit direction, meets a target that moves in a straight
// line; 0 and a direction of 0 when it never does.
float mt_det_intercept(const MTT_vector& target, const MTT_vector& heading, float target_speed,
                       const MTT_vector& shooter, MTT_vector& direction, float shot_speed);
