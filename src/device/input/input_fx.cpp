#include "device/input/input_fx.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/memory.h"
#include "base/options.h"
#include "device/input/di_local.h"
#include "device/input/force_feedback.h"

IXT_input_fx ix_input_fx[IX_SLOTS];
static MEMT_pool pool = {"Input Effects", IX_SLOTS, 0};

namespace {
struct Recoil {
    Uint32 length, period;  // ms
    int per_cent;           // strength of the vibration
};
}  // namespace
static constexpr Recoil recoils[] = {
    {.length = 90, .period = 45, .per_cent = 35},    // rail gun
    {.length = 220, .period = 110, .per_cent = 60},  // plasma cannon
};

SDL_HapticEffect ix_det_recoil(int effect) {
    const Recoil& r = recoils[effect == IX_PLASMA];
    SDL_HapticEffect e{};
    e.periodic.type = SDL_HAPTIC_SINE;
    e.periodic.direction.type = SDL_HAPTIC_CARTESIAN;
    e.periodic.direction.dir[1] = -1;  // the force comes from ahead
    e.periodic.length = r.length;
    e.periodic.period = Uint16(r.period);
    e.periodic.magnitude = Sint16(r.per_cent * 32'767 / 100);  // 32,767 is the strongest force
    e.periodic.fade_length = Uint16(r.length / 2);
    return e;
}

SDL_HapticEffect ix_det_const_force(const MTT_vector& direction, float magnitude, float seconds) {
    SDL_HapticEffect e{};
    e.constant.type = SDL_HAPTIC_CONSTANT;
    e.constant.direction.type = SDL_HAPTIC_CARTESIAN;
    // SDL wants to know from where the force comes. dir[0] is positive if it comes from the right, and dir[1]
    // if it comes from the player; only the ratio of the two numbers matters. The stick moves in the plane
    // of the ship's wings. If the ship is hit from straight above or below, the force comes from ahead.
    const double length = std::hypot(direction.x, direction.z);
    const bool in_plane = length > 0.001 * std::abs(direction.y) && std::isfinite(length);
    e.constant.direction.dir[0] = in_plane ? Sint32(std::lround(1'000 * direction.x / length)) : 0;
    e.constant.direction.dir[1] = in_plane ? Sint32(std::lround(-1'000 * direction.z / length)) : -1'000;
    e.constant.length = Uint32(std::clamp(seconds, 0.0f, 10.0f) * 1'000);  // milliseconds
    e.constant.level = Sint16(std::clamp(magnitude, -1.0f, 1.0f) * 32'767);
    e.constant.fade_length = Uint16(e.constant.length / 2);
    return e;
}

static bool is_wanted(int32_t effect) {
    const OPT_input_options& o = op_input_options;
    if (!ff_device || !o.force_feedback) return false;
    switch (effect) {
        case IX_RAIL_GUN:
        case IX_PLASMA: return o.gun_force;
        case IX_EXPLOSION: return o.explosion_force;
        case IX_COLLISION: return o.collision_force;
        case IX_HIT: return o.hit_force;
    }
    return false;
}

static void start(int32_t effect, SDL_HapticEffect e, uint32_t length_ms) {
    if (!(SDL_HapticQuery(ff_device) & e.type)) return;
    const int slot = mem_find_free_slot(pool, [](int i) { return !ix_input_fx[i].in_use; });
    if (slot < 0) return;
    // Joysticks can store only a few effects. If there is no room, the new effect is skipped.
    const int id = SDL_HapticNewEffect(ff_device, &e);
    if (id < 0) return;
    SDL_HapticRunEffect(ff_device, id, 1);
    ix_input_fx[slot] = {1, effect, id, main_frame_ms + length_ms};
}

void ix_create_ifx(int32_t effect) {
    if (!is_wanted(effect)) return;
    const SDL_HapticEffect e = ix_det_recoil(effect);
    start(effect, e, e.periodic.length);
}

void ix_create_const_force_ifx(int32_t effect, const MTT_vector& direction, float magnitude, float length) {
    if (!is_wanted(effect)) return;
    const SDL_HapticEffect e = ix_det_const_force(direction, magnitude, length);
    start(effect, e, e.constant.length);
}

static void free_slot(int slot) {
    if (ff_device) SDL_HapticDestroyEffect(ff_device, ix_input_fx[slot].device_id);
    ix_input_fx[slot] = {};
    mem_note_free_slot(pool, slot);
}

void ix_check_fx_playing() {
    for (int i = 0; i < IX_SLOTS; ++i)
        if (ix_input_fx[i].in_use && int32_t(main_frame_ms - ix_input_fx[i].end_ms) >= 0) free_slot(i);
    if (!ff_device || !op_uses_joystick()) return;
    // The player chooses refresh_conditions if the joystick doesn't notice that it has lost these forces.
    if (op_input_options.refresh_conditions)
        ff_start_conditions();
    else
        ff_restart_lost_conditions();
}

void ix_stop_all_input_fx() {
    for (int i = 0; i < IX_SLOTS; ++i)
        if (ix_input_fx[i].in_use) free_slot(i);
}
