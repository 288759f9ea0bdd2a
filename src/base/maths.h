// maths.h: vectors, rotations and the game's random number generator.
//
// Angles are whole thousandths of a degree. Formulas are computed in double precision and rounded once, to
// the type of the result, so that every machine gets the same numbers.
#pragma once
#include <cstdint>

constexpr int MT_TURN = 360'000;  // angle of a full turn, in thousandths of a degree
constexpr double MT_PI = 3.14159265358979323846;

struct MTT_vector {
    float x, y, z;
};

// Tables of sines and cosines. The index is the angle, 0 to MT_TURN. At quarter turns the values are exactly
// 0, 1 and -1.
extern float* in_sin_table;
extern float* in_cos_table;
void mt_init_tables();  // allocates and fills both tables; only the first call does anything

// Drops the fraction of a number. Numbers that are too large for the type become its largest or smallest
// value, and NaN becomes 0.
int32_t mt_truncate(double number);

// ---- random numbers
// The world has one generator; only particles have their own. Star systems are generated with it from seeds:
// one call more or less of mt_random changes everything that is generated afterwards.
int32_t mt_random();                // returns a random number from 0 to 2^31 - 1
int mt_rand();                      // returns a random number from 0 to 32,767, from the same generator
void mt_seed_random(int32_t seed);  // restarts the generator, skips a number and sets mt_random_calls to 0
void mt_reseed(uint32_t seed);      // only restarts the generator
extern uint32_t mt_random_calls;    // calls of mt_random since the last mt_seed_random
extern uint32_t mt_random_state;    // state of the generator; read it for checksums, but don't write it

// To use random numbers without changing what is generated later, save the generator's state first, and
// restore this state at the end.
struct MTT_random_state {
    uint32_t state, calls;  // copies of mt_random_state and mt_random_calls
};
MTT_random_state mt_save_random_state();
void mt_restore_random_state(const MTT_random_state& saved);

// Returns a random number from 0 to limit - 1. The limit must be at least 1.
inline int32_t mt_random_below(int32_t limit) {
    return mt_random() % limit;
}

// ---- rotations
// An object's three angles turn it first about the z axis, then about x, then about y. Each must be between 0
// and MT_TURN. The turn about z changes (x, y) to (x cos + y sin, y cos - x sin). By the same formula the
// turn about x changes (y, z), and the turn about y changes (x, z).

// Turns a point from an object's own axes to the axes of the world.
void mt_rotate_point(MTT_vector& p, int32_t x_angle, int32_t y_angle, int32_t z_angle);
// Undoes mt_rotate_point with the same angles.
void mt_unrotate_point(MTT_vector& p, int32_t x_angle, int32_t y_angle, int32_t z_angle);
void mt_rotate_about_x(MTT_vector& v, double cosine, double sine);
void mt_rotate_about_y(MTT_vector& v, double cosine, double sine);
void mt_rotate_2d(MTT_vector& v, double cosine, double sine);  // turns v about the z axis
int32_t mt_wrap_angle(int64_t angle);  // returns the same direction as an angle from 0 to 359,999
// Returns the angle to add to `from` to reach `to` the shorter way round, -179,999 to 180,000.
int32_t mt_det_shortest_turn(int32_t from, int32_t to);

// Computes the angles of an object whose z axis points in this direction. With an up vector, its y axis leans
// towards that vector as far as possible; if `up` is null, the z angle becomes 0.
void mt_det_vector_angles(const MTT_vector& direction, const MTT_vector* up, int32_t& x_angle,
                          int32_t& y_angle, int32_t& z_angle);
// Turns an object, whose angles are x, y and z, about its own axes by x_angle, y_angle and z_angle. Writes
// its new angles to x, y and z.
void mt_combine_rotations(int32_t x_angle, int32_t y_angle, int32_t z_angle, int32_t& x, int32_t& y,
                          int32_t& z);
// Returns the angle after one step towards the target, the shorter way round. Within 30 degrees of the target
// the step shrinks from greatest_step to least_step; the last step ends exactly at the target.
int32_t mt_turn_angle(int32_t angle, int32_t target, int32_t least_step, int32_t greatest_step);

// Returns 0 if x lies before `from`, 1 if it lies beyond `to`, and a value that rises smoothly in between.
// `to` may be smaller than `from`.
double mt_smooth_step(double from, double to, double x);

// ---- vectors
inline MTT_vector operator+(const MTT_vector& a, const MTT_vector& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline MTT_vector operator-(const MTT_vector& a, const MTT_vector& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
// Returns a + b x factor, rounded once. Scaling b first and adding it with + would round twice.
MTT_vector mt_add_vector(const MTT_vector& a, const MTT_vector& b, double factor);
MTT_vector mt_scale_vector(const MTT_vector& v, double factor);
// Returns a point between `a` (share 0) and `b` (share 1).
MTT_vector mt_mix_vectors(const MTT_vector& a, const MTT_vector& b, double share);
MTT_vector mt_unit_vector(const MTT_vector& v);  // returns the direction of v with length 1; 0 stays 0
double mt_det_distance(const MTT_vector& a, const MTT_vector& b);
// Returns the square of the distance. More exact than mt_det_distance, which rounds to single precision on
// the way.
inline double mt_det_square_distance(const MTT_vector& a, const MTT_vector& b) {
    const double x = double(a.x) - b.x, y = double(a.y) - b.y, z = double(a.z) - b.z;
    return x * x + y * y + z * z;
}
void mt_cross_product(const MTT_vector& a, const MTT_vector& b, MTT_vector& out);
double mt_dot_product(const MTT_vector& a, const MTT_vector& b);
float mt_vector_length(const MTT_vector& v);
void mt_divide_vector(MTT_vector& v, double divisor);
// Writes the triangle's normal, of length 1, to `out`: the direction of (b - a) x (c - a). For a triangle
// without an area it is (0, 0, 0).
void mt_det_triangle_normal(const MTT_vector& a, const MTT_vector& b, const MTT_vector& c, MTT_vector& out);
// Computes the equation of the plane through three points: A x + B y + C z + D = 0. (A, B, C) has length 1.
// Nothing calls this.
void mt_det_plane(const MTT_vector& a, const MTT_vector& b, const MTT_vector& c, float& A, float& B, float& C,
                  float& D);
// Returns whether the point (x, y) lies in a flat triangle or on its edge. The triangle's corners may be
// listed in either direction. Nothing calls this.
bool mt_point_in_triangle(const float a[2], const float b[2], const float c[2], float x, float y);

// Computes where to aim at a target that flies straight on. `heading` is the target's direction, of length 1.
// Writes the direction in which to fire, of length 1, and returns the ticks until the shot hits. If no shot
// can reach the target, returns 0 and writes the direction (0, 0, 0).
float mt_det_intercept(const MTT_vector& target, const MTT_vector& heading, float target_speed,
                       const MTT_vector& shooter, MTT_vector& direction, float shot_speed);
