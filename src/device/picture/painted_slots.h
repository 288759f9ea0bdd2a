// painted_slots.h: the slots of bm_textures whose pictures the game paints while it runs.
#pragma once

struct BMT_slots {
    int first, last;
};
constexpr BMT_slots BM_PAINTED = {95, 183};       // all of them
constexpr BMT_slots BM_NEAR_PLANETS = {95, 96};   // the two solid planets nearest to the player
constexpr int BM_CHOSEN_BODY = 99;                // the one that a galaxy window shows large
constexpr BMT_slots BM_ATMOSPHERES = {100, 105};  // shells
constexpr int BM_SUN = 106;
constexpr int BM_GROUND = 107;                       // of the planet below the player, whole
constexpr BMT_slots BM_GROUND_WINDOWS = {108, 109};  // finer pictures of what lies near him, which take turns
constexpr BMT_slots BM_DESIGNER_IMAGES = {110, 114};  // the result, then the layers
constexpr BMT_slots BM_GAS_GIANTS = {115, 120};       // by gas_giant_no
constexpr int BM_NEBULA = 121;
constexpr BMT_slots BM_SOLID_BODIES = {122, 152};    // by body_id
constexpr BMT_slots BM_PREVIEW_BODIES = {153, 183};  // those of the system that a galaxy window shows
