#include "weapons/particles.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "base/memory.h"
#include "base/utility.h"

PTT_particle* pt_particles;
int pt_particle_count;

// ---- how each kind of particle looks during its life

namespace {
struct Stage {   // how a particle looks at a certain age; between two stages its appearance changes evenly
    float tick;  // the age, in ticks
    float half_width;  // for a particle of size 1
    uint32_t colour;   // 0xRRGGBB
    float shade;       // how much the particle darkens what is behind it, 0 to 255
};
}  // namespace
// clang-format off
static constexpr Stage FIRE[] = {
    {  0, 0.4f, 0x605040,  90},
    {  3, 1.0f, 0x605040,  90},
    { 12, 1.5f, 0x584020,  85},
    { 22, 1.7f, 0x40240a,  70},
    { 32, 1.8f, 0x200c01,  45},
    { 45, 2.0f, 0x000000,   0},
};
static constexpr Stage SMOKE[] = {
    {  0, 0.8f, 0x000000,   0},
    { 15, 1.4f, 0x140a04, 140},
    { 45, 2.2f, 0x0c0b0a, 110},
    {150, 3.2f, 0x000000,   0},
};
static constexpr Stage FLASH[] = {
    {  0, 2.5f, 0xffffff,   0},
    {  2, 4.0f, 0x808080,   0},
    {  7, 3.0f, 0x000000,   0},
};
// clang-format on
static constexpr std::span<const Stage> STAGES[] = {FIRE, SMOKE, FLASH};  // in the order of PTT_kind
// Shares of fire and smoke among the particles of an explosion. All others are flashes.
static constexpr float FIRE_SHARE = 0.71f, SMOKE_SHARE = 0.25f;

PTT_appearance pt_det_appearance(const PTT_particle& particle) {
    const std::span<const Stage> stages = STAGES[particle.kind];
    size_t next = 1;
    while (next + 1 < stages.size() && stages[next].tick <= particle.age) ++next;
    const Stage &from = stages[next - 1], &to = stages[next];
    const float progress = (particle.age - from.tick) / (to.tick - from.tick);
    const auto blend = [progress](float a, float b) { return a + (b - a) * progress; };
    const auto channel = [&](int shift) {
        return blend(float(from.colour >> shift & 255), float(to.colour >> shift & 255));
    };
    return {blend(from.half_width, to.half_width) * particle.size,
            {channel(16), channel(8), channel(0)},
            blend(from.shade, to.shade)};
}

// ---- the pool

static uint32_t random_state;

void pt_init() {
    pt_particles = in_malloc_array<PTT_particle>(PT_MAX_PARTICLES, "Particles");
}

void pt_clear_particles() {
    pt_particle_count = 0;
    random_state = 0;
}

void pt_reposition(const MTT_vector& offset) {
    for (int i = 0; i < pt_particle_count; ++i) pt_particles[i].position = pt_particles[i].position + offset;
}

// The last particle of the pool moves to the place of a deleted one. It has already been moved in this tick,
// because the loop runs backwards.
void pt_move_particles() {
    UT_PERF("pt_move_particles");
    constexpr float SPREAD_KEPT = 0.93f;
    for (int i = pt_particle_count - 1; i >= 0; --i) {
        PTT_particle& p = pt_particles[i];
        p.age += p.pace;
        if (p.age >= STAGES[p.kind].back().tick) {  // the last stage ends its life
            p = pt_particles[--pt_particle_count];
            continue;
        }
        p.position = p.position + p.velocity + p.spread;
        p.velocity = p.velocity + p.pull;  // gravity; 0 for all particles but those of volcanoes
        p.spread = {p.spread.x * SPREAD_KEPT, p.spread.y * SPREAD_KEPT, p.spread.z * SPREAD_KEPT};
    }
}

// ---- new particles

static float random_between(float least, float most) {
    random_state = random_state * 1'664'525u + 1'013'904'223u;
    return least + (most - least) * float(random_state >> 8) / (1 << 24);
}

static int32_t random_angle() {
    return int32_t(random_between(0, MT_TURN - 1));
}

// Returns a random direction near the z axis. `least_cosine` is the cosine of the largest angle between this
// direction and the axis: -1 allows all directions.
static MTT_vector random_direction(float least_cosine) {
    const float z = random_between(least_cosine, 1), across = sqrtf(std::max(1 - z * z, 0.0f));
    const int32_t around = random_angle();
    return {across * in_cos_table[around], across * in_sin_table[around], z};
}

enum : bool { NO_FLASHES = false, WITH_FLASHES = true };

static PTT_kind random_kind(bool with_flashes) {
    const float draw = random_between(0, with_flashes ? 1 : FIRE_SHARE + SMOKE_SHARE);
    return draw < FIRE_SHARE ? PT_FIRE : draw <= FIRE_SHARE + SMOKE_SHARE ? PT_SMOKE : PT_FLASH;
}

static PTT_particle* add_particle(PTT_kind kind, const MTT_vector& position, float size) {
    if (pt_particle_count == PT_MAX_PARTICLES) return nullptr;
    PTT_particle& p = pt_particles[pt_particle_count++];
    p = {};
    p.kind = kind;
    p.position = position;
    p.size = size;
    // Not all fires and flashes last equally long.
    p.pace = kind == PT_SMOKE ? 1 : random_between(0.7f, 1.3f);
    p.rank = random_between(0, 1);
    p.roll = random_angle();
    return &p;
}

void pt_create_debris_particle(const MTT_vector& position, float size, const MTT_vector& direction,
                               float speed) {
    const PTT_kind kind = random_kind(WITH_FLASHES);
    PTT_particle* p = add_particle(kind, position, size * random_between(0.5f, 1));
    if (!p) return;
    p->velocity = mt_scale_vector(direction, speed);
    const MTT_vector away = random_direction(-1);
    p->spread = mt_scale_vector(away, size * random_between(0.02f, 0.25f));
}

void pt_create_hit_particle(const MTT_vector& position, float size, const MTT_vector* direction,
                            float speed) {
    PTT_particle* p = add_particle(PT_FLASH, position, std::max(size / 10, 1.5f));
    if (p && direction) p->velocity = mt_scale_vector(*direction, speed);
}

void pt_create_volcano_particle(const MTT_vector& position, float size, const MTT_vector& up, float speed) {
    constexpr int32_t CONE = 15'000;  // thousandths of a degree that particles stray from straight up
    PTT_particle* p = add_particle(random_kind(NO_FLASHES), position, size / 4);
    if (!p) return;
    int32_t x, y, z;  // the angles that turn the z axis to `up`
    mt_det_vector_angles(up, nullptr, x, y, z);
    // The random direction lies at most CONE from the z axis. Turned by the same angles as this axis, it lies
    // at most CONE from `up`.
    MTT_vector thrown = random_direction(in_cos_table[CONE]);
    mt_rotate_point(thrown, x, y, z);
    p->velocity = mt_scale_vector(thrown, speed * random_between(0.5f, 1));
    p->pull = mt_scale_vector(up, -1);  // gravity
}
