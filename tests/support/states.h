// states.h: checks that a drawing function leaves the drawing states as they were before.
#pragma once
#include <gtest/gtest.h>

#include <cstring>

#include "device/picture/d3d_lib.h"

// Succeeds if all drawing states (of the device layer, device/picture/) are still equal to `before`, and
// otherwise names the first one that differs. Texture 0, the material, the light's values and the world
// matrix may differ, because every drawing function sets them itself.
inline testing::AssertionResult states_are_as_before(const D3DT_states& before) {
    const D3DT_states& now = d3d_states();
    const auto differ = [](const auto& a, const auto& b) { return memcmp(&a, &b, sizeof a) != 0; };
    for (uint32_t i = 0; i < D3D_STATE_LIMIT; ++i)
        if (now.render[i] != before.render[i])
            return testing::AssertionFailure()
                   << "render state " << i << " was " << before.render[i] << ", is " << now.render[i];
    for (int i = D3D_WORLD1; i < D3D_TRANSFORMS; ++i)
        if (differ(now.transforms[i], before.transforms[i]))
            return testing::AssertionFailure() << "transform " << i << " changed";
    if (differ(now.view_port, before.view_port))
        return testing::AssertionFailure() << "the view port changed";
    if (now.light_on != before.light_on) return testing::AssertionFailure() << "light 0 was switched";
    for (int i = 0; i < D3D_STAGES; ++i) {
        if (differ(now.stages[i].states, before.stages[i].states) ||
            differ(now.stages[i].samplers, before.stages[i].samplers))
            return testing::AssertionFailure() << "stage " << i << " changed";
        if (i > 0 && now.stages[i].texture != before.stages[i].texture)
            return testing::AssertionFailure() << "the texture of stage " << i << " changed";
    }
    if (now.vertex_shader != before.vertex_shader || now.pixel_shader != before.pixel_shader)
        return testing::AssertionFailure() << "a shader stays set";
    return testing::AssertionSuccess();
}
