#include "base/maths.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"

float* in_sin_table;
float* in_cos_table;

void mt_init_tables() {
    if (in_sin_table) return;
    in_sin_table = in_malloc_array<float>(MT_TURN + 1, "Sine Table");
    in_cos_table = in_malloc_array<float>(MT_TURN + 1, "Cosine Table");
    // Only the first eighth of the turn is computed. The rest is mirrored from it, so that values at quarter
    // turns are exact and opposite angles agree to the last bit.
    const int eighth = MT_TURN / 8, quarter = MT_TURN / 4;
    for (int i = 0; i <= eighth; ++i) {
        const double radians = i * (2 * MT_PI / MT_TURN);
        const float sine = float(sin(radians)), cosine = float(cos(radians));
        in_sin_table[i] = in_cos_table[quarter - i] = sine;
        in_cos_table[i] = in_sin_table[quarter - i] = cosine;
    }
    for (int i = quarter + 1; i <= MT_TURN; ++i) {
        in_sin_table[i] = in_cos_table[i - quarter];
        in_cos_table[i] = -in_sin_table[i - quarter];
    }
    // The loop has computed a negative zero for cos(270 degrees) and sin(360 degrees).
    in_cos_table[quarter] = in_cos_table[3 * quarter] = 0;
    in_sin_table[2 * quarter] = in_sin_table[MT_TURN] = 0;
}

// ---- random numbers

uint32_t mt_random_calls;
uint32_t mt_random_state = 1;

int mt_rand() {
    mt_random_state = mt_random_state * 214'013u + 2'531'011u;
    return int(mt_random_state >> 16 & 0x7fff);
}

void mt_reseed(uint32_t seed) {
    mt_random_state = seed;
}

int32_t mt_random() {
    ++mt_random_calls;
    // Spread the 15 bits of mt_rand's number over 31 bits. The factor is 15,731 x 65,536 + 1, so the product
    // has the number itself in its low 16 bits, and 15,731 times the number in the bits above.
    return int32_t(uint32_t(mt_rand()) * 1'030'946'817u & 0x7fff'ffff);
}

void mt_seed_random(int32_t seed) {
    mt_reseed(uint32_t(seed));
    mt_random();
    mt_random_calls = 0;
}

MTT_random_state mt_save_random_state() {
    return {mt_random_state, mt_random_calls};
}

void mt_restore_random_state(const MTT_random_state& saved) {
    mt_random_state = saved.state;
    mt_random_calls = saved.calls;
}

// ---- rotations

// Rotates the point (u, v) in its plane, from v towards u.
static void turn(float& u, float& v, double cosine, double sine) {
    const double old_u = u, old_v = v;
    u = float(old_u * cosine + old_v * sine);
    v = float(-old_u * sine + old_v * cosine);
}

void mt_rotate_about_x(MTT_vector& v, double cosine, double sine) {
    turn(v.y, v.z, cosine, sine);
}
void mt_rotate_about_y(MTT_vector& v, double cosine, double sine) {
    turn(v.x, v.z, cosine, sine);
}
void mt_rotate_2d(MTT_vector& v, double cosine, double sine) {
    turn(v.x, v.y, cosine, sine);
}

void mt_rotate_point(MTT_vector& p, int32_t x_angle, int32_t y_angle, int32_t z_angle) {
    if (z_angle) turn(p.x, p.y, in_cos_table[z_angle], in_sin_table[z_angle]);
    if (x_angle) turn(p.y, p.z, in_cos_table[x_angle], in_sin_table[x_angle]);
    if (y_angle) turn(p.x, p.z, in_cos_table[y_angle], in_sin_table[y_angle]);
}

void mt_unrotate_point(MTT_vector& p, int32_t x_angle, int32_t y_angle, int32_t z_angle) {
    if (y_angle) turn(p.x, p.z, in_cos_table[y_angle], -in_sin_table[y_angle]);
    if (x_angle) turn(p.y, p.z, in_cos_table[x_angle], -in_sin_table[x_angle]);
    if (z_angle) turn(p.x, p.y, in_cos_table[z_angle], -in_sin_table[z_angle]);
}

int32_t mt_truncate(double number) {
    return std::isnan(number) ? 0 : int32_t(std::clamp<double>(number, INT32_MIN, INT32_MAX));
}

int32_t mt_wrap_angle(int64_t angle) {
    angle %= MT_TURN;
    return int32_t(angle < 0 ? angle + MT_TURN : angle);
}

// Returns the angle from the u axis to the direction (u, v), from 0 to 359,999. The parameters have the order
// of atan2.
static int32_t angle_of(double v, double u) {
    return mt_wrap_angle(llround(atan2(v, u) * (MT_TURN / (2 * MT_PI))));
}

void mt_det_vector_angles(const MTT_vector& direction, const MTT_vector* up, int32_t& x_angle,
                          int32_t& y_angle, int32_t& z_angle) {
    const double x = direction.x, y = direction.y, z = direction.z;
    x_angle = angle_of(y, sqrt(x * x + z * z));
    y_angle = angle_of(x, z);
    z_angle = 0;
    if (!up) return;
    // Turn `up` back by x_angle and y_angle: the angle that remains between the y axis and `up` is z_angle.
    MTT_vector up_as_seen = *up;
    mt_unrotate_point(up_as_seen, x_angle, y_angle, 0);
    z_angle = angle_of(up_as_seen.x, up_as_seen.y);
}

void mt_combine_rotations(int32_t x_angle, int32_t y_angle, int32_t z_angle, int32_t& x, int32_t& y,
                          int32_t& z) {
    MTT_vector ahead = {0, 0, 1}, up = {0, 1, 0};
    mt_rotate_point(ahead, x_angle, y_angle, z_angle);
    mt_rotate_point(up, x_angle, y_angle, z_angle);
    mt_rotate_point(ahead, x, y, z);
    mt_rotate_point(up, x, y, z);
    mt_det_vector_angles(ahead, &up, x, y, z);
}

int32_t mt_det_shortest_turn(int32_t from, int32_t to) {
    const int32_t turn = mt_wrap_angle(int64_t(to) - from);
    return turn > MT_TURN / 2 ? turn - MT_TURN : turn;
}

int32_t mt_turn_angle(int32_t angle, int32_t target, int32_t least_step, int32_t greatest_step) {
    constexpr int32_t EASING = 30'000;
    const int32_t turn = mt_det_shortest_turn(angle, target);
    const int32_t distance = turn < 0 ? -turn : turn;
    int32_t step = greatest_step;
    if (distance < EASING) step = int32_t(int64_t(greatest_step) * distance / EASING);
    if (step < least_step) step = least_step;
    if (distance <= step) return mt_wrap_angle(target);
    return mt_wrap_angle(int64_t(angle) + (turn < 0 ? -step : step));
}

double mt_smooth_step(double from, double to, double x) {
    if (from == to) return x >= to;
    const double t = std::clamp((x - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

// ---- vectors

MTT_vector mt_add_vector(const MTT_vector& a, const MTT_vector& b, double factor) {
    return {float(a.x + b.x * factor), float(a.y + b.y * factor), float(a.z + b.z * factor)};
}

MTT_vector mt_scale_vector(const MTT_vector& v, double factor) {
    return {float(v.x * factor), float(v.y * factor), float(v.z * factor)};
}

MTT_vector mt_mix_vectors(const MTT_vector& a, const MTT_vector& b, double share) {
    return {float(a.x + (double(b.x) - a.x) * share), float(a.y + (double(b.y) - a.y) * share),
            float(a.z + (double(b.z) - a.z) * share)};
}

MTT_vector mt_unit_vector(const MTT_vector& v) {
    MTT_vector unit = v;
    if (const double length = mt_vector_length(v); length > 0) mt_divide_vector(unit, length);
    return unit;
}

double mt_det_distance(const MTT_vector& a, const MTT_vector& b) {
    return mt_vector_length(b - a);
}

void mt_cross_product(const MTT_vector& a, const MTT_vector& b, MTT_vector& out) {
    const double ax = a.x, ay = a.y, az = a.z, bx = b.x, by = b.y, bz = b.z;
    out = {float(ay * bz - az * by), float(az * bx - ax * bz), float(ax * by - ay * bx)};
}

double mt_dot_product(const MTT_vector& a, const MTT_vector& b) {
    return double(a.x) * b.x + double(a.y) * b.y + double(a.z) * b.z;
}

float mt_vector_length(const MTT_vector& v) {
    return float(sqrt(mt_dot_product(v, v)));
}

void mt_divide_vector(MTT_vector& v, double divisor) {
    v = {float(v.x / divisor), float(v.y / divisor), float(v.z / divisor)};
}

void mt_det_triangle_normal(const MTT_vector& a, const MTT_vector& b, const MTT_vector& c, MTT_vector& out) {
    mt_cross_product(b - a, c - a, out);
    const double length = sqrt(mt_dot_product(out, out));
    if (length > 0) mt_divide_vector(out, length);
}

void mt_det_plane(const MTT_vector& a, const MTT_vector& b, const MTT_vector& c, float& A, float& B, float& C,
                  float& D) {
    MTT_vector normal;
    mt_det_triangle_normal(a, b, c, normal);
    A = normal.x;
    B = normal.y;
    C = normal.z;
    D = float(-mt_dot_product(normal, a));
}

bool mt_point_in_triangle(const float a[2], const float b[2], const float c[2], float x, float y) {
    // Returns a number whose sign says on which side of the line from p to q the point lies; 0: on the line.
    // The point is in the triangle if it lies on the same side of all three edges.
    auto side = [x, y](const float p[2], const float q[2]) {
        return (double(q[0]) - p[0]) * (double(y) - p[1]) - (double(q[1]) - p[1]) * (double(x) - p[0]);
    };
    const double ab = side(a, b), bc = side(b, c), ca = side(c, a);
    return (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
}

float mt_det_intercept(const MTT_vector& target, const MTT_vector& heading, float target_speed,
                       const MTT_vector& shooter, MTT_vector& direction, float shot_speed) {
    direction = {};
    double speed = shot_speed;
    if (target_speed == shot_speed) speed += 0.0005;  // equal speeds could make `a`, the divisor below, 0
    const MTT_vector offset = target - shooter;
    // The shot hits at the time t for which |offset + heading * target_speed * t| = speed * t. Squared, this
    // is a t^2 + 2 half_b t + c = 0. The smallest t that isn't negative is the answer.
    const double a = mt_dot_product(heading, heading) * target_speed * target_speed - speed * speed;
    const double half_b = mt_dot_product(offset, heading) * target_speed;
    const double c = mt_dot_product(offset, offset);
    const double root = half_b * half_b - a * c;
    if (root < 0 || a == 0) return 0;
    const double t1 = (-half_b - sqrt(root)) / a, t2 = (-half_b + sqrt(root)) / a;
    double t = t1 < t2 ? t1 : t2;
    if (t < 0) t = t1 < t2 ? t2 : t1;
    if (t <= 0) return 0;  // the shot could only have hit in the past
    const double flown = t * speed, moved = target_speed * t;
    direction = {float((offset.x + heading.x * moved) / flown), float((offset.y + heading.y * moved) / flown),
                 float((offset.z + heading.z * moved) / flown)};
    return float(t);
}
