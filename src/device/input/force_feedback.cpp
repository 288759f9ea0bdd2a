#include "device/input/force_feedback.h"

#include <algorithm>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_local.h"

SDL_Haptic* ff_device;

static int spring = -1, friction = -1;  // SDL's numbers for these two forces; -1: not created

SDL_HapticEffect ff_det_condition(Uint16 type, int strength) {
    SDL_HapticEffect e{};
    e.condition.type = type;
    e.condition.length = SDL_HAPTIC_INFINITY;
    const int level = std::clamp(strength, 0, 100) * 32'767 / 100;
    // `coeff` says how fast the force grows with the stick's movement (32,767 at most), `sat` how strong the
    // force can get (65,535 at most).
    for (int axis = 0; axis < 3; ++axis) {
        e.condition.right_sat[axis] = e.condition.left_sat[axis] = Uint16(2 * level);
        e.condition.right_coeff[axis] = e.condition.left_coeff[axis] = Sint16(level);
    }
    return e;
}

void ff_open(SDL_Joystick* joystick) {
    op_input_options.force_feedback = 0;
    if (SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0 || SDL_JoystickIsHaptic(joystick) != 1) return;
    ff_device = SDL_HapticOpenFromJoystick(joystick);
    if (!ff_device) {
        UT_ERROR("Failed to set up force feedback : %s", SDL_GetError());
        return;
    }
    op_input_options.force_feedback = 1;
    // Switch the joystick's own spring off: the game makes one with the strength that the player has chosen.
    if (SDL_HapticQuery(ff_device) & SDL_HAPTIC_AUTOCENTER) SDL_HapticSetAutocenter(ff_device, 0);
    ff_recreate_conditions();
    ff_start_conditions();
}

void ff_close() {
    if (ff_device) SDL_HapticClose(ff_device);
    ff_device = nullptr;
    spring = friction = -1;
    SDL_QuitSubSystem(SDL_INIT_HAPTIC);
}

static bool is_on() {
    return ff_device && op_input_options.force_feedback;
}

static int create(Uint16 type, int strength) {
    if (strength <= 0 || !(SDL_HapticQuery(ff_device) & type)) return -1;
    SDL_HapticEffect e = ff_det_condition(type, strength);
    return SDL_HapticNewEffect(ff_device, &e);
}

void ff_recreate_conditions() {
    if (!is_on()) return;
    ff_release_conditions();
    if (SDL_HapticQuery(ff_device) & SDL_HAPTIC_GAIN)
        SDL_HapticSetGain(ff_device, std::clamp(op_input_options.overall_force, 0, 100));
    spring = create(SDL_HAPTIC_SPRING, op_input_options.spring);
    friction = create(SDL_HAPTIC_FRICTION, op_input_options.friction);
}

void ff_release_conditions() {
    if (!is_on()) return;
    for (int* effect : {&spring, &friction}) {
        if (*effect >= 0) SDL_HapticDestroyEffect(ff_device, *effect);
        *effect = -1;
    }
}

void ff_start_conditions() {
    if (!is_on()) return;
    for (const int effect : {spring, friction})
        if (effect >= 0) SDL_HapticRunEffect(ff_device, effect, 1);
}

void ff_stop_conditions() {
    if (!is_on()) return;
    for (const int effect : {spring, friction})
        if (effect >= 0) SDL_HapticStopEffect(ff_device, effect);
}

void ff_restart_lost_conditions() {
    if (!is_on()) return;
    // The status is 0 if the force has stopped, and -1 if the joystick can't tell.
    for (const int effect : {spring, friction})
        if (effect >= 0 && SDL_HapticGetEffectStatus(ff_device, effect) == 0)
            SDL_HapticRunEffect(ff_device, effect, 1);
}
