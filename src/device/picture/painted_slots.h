// painted_slots.h: the texture slots (indices in bm_textures) for textures that the game paints while it
// runs.
#pragma once

struct BMT_slots {  // a range of texture slots
    int first, last;
};
constexpr BMT_slots BM_PAINTED = {95, 183};       // the range that all slots below lie in
constexpr BMT_slots BM_NEAR_PLANETS = {95, 96};   // the two nearest bodies with solid ground
constexpr int BM_CHOSEN_BODY = 99;                // the body that a window of the galactic map shows enlarged
constexpr BMT_slots BM_ATMOSPHERES = {100, 105};  // spheres of air around planets
constexpr int BM_SUN = 106;
constexpr int BM_GROUND = 107;  // the whole ground of the local planet
// The ground around the player, in finer detail than BM_GROUND. While one of the two textures is shown, the
// game paints the next into the other slot.
constexpr BMT_slots BM_GROUND_CLOSE_UPS = {108, 109};
// Pictures in the texture designer: first the finished texture, then its layers.
constexpr BMT_slots BM_DESIGNER_IMAGES = {110, 114};
// Gas giants of the current star system. The slot of a gas giant is `first` + its gas_giant_no.
constexpr BMT_slots BM_GAS_GIANTS = {115, 120};
constexpr int BM_NEBULA = 121;
// Textures of the moons of the current star system, and of its planets that aren't gas giants. The slot of a
// body is `first` + its body_id.
constexpr BMT_slots BM_SOLID_BODIES = {122, 152};
// Textures of the planets and moons that the galactic map shows in a window.
constexpr BMT_slots BM_PREVIEW_BODIES = {153, 183};
