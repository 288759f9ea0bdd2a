// render_streaks.cpp: draws the star streaks: specks of dust around the player's ship, which show how fast
// the ship flies.
#include <algorithm>
#include <cmath>

#include "player/spawn.h"
#include "render/render.h"
#include "ships/hw_ship.h"

static uint32_t grey(double brightness) {
    return 0xff000000 | uint32_t(std::clamp(brightness, 0.0, 1.0) * 255) * 0x010101;
}

// Each speck is a line in the ship's direction, as long as the distance that the ship flies in a tick.
void rn_render_stars() {
    constexpr float LONGEST = 40, SHORTEST = 0.15f;  // world units
    constexpr float FULL_SPEED = 5;  // units a tick; above this speed the lines don't get brighter
    const HWSHT_ship& ship = hwsh_player();
    if (!ship.object) return;
    const float speed = std::min(fabsf(ship.speed), LONGEST), length = std::max(speed, SHORTEST);
    const MTT_vector& ahead = ship.object->heading;
    const double visible = 0.15 + 0.6 * std::min(speed / FULL_SPEED, 1.0f);

    sp_renew_stars();  // specks behind the camera get new positions ahead of it
    D3DT_line_vertex points[2 * SP_STARS], *end = points;
    for (const SPT_star& star : sp_stars) {
        const MTT_vector& p = star.position;
        *end++ = {p, grey(star.brightness * visible)};
        *end++ = {{p.x + ahead.x * length, p.y + ahead.y * length, p.z + ahead.z * length},
                  grey(star.brightness * visible * 0.2)};
    }
    const RNT_restore_states at_end;
    d3d_set_transform(D3D_WORLD, D3DT_matrix());
    d3d_set_texture(0, nullptr);
    d3d_set_render_state(D3D_LIGHTING, 0);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    d3d_draw_primitive(D3D_LINES, D3D_LINE_FORMAT, points, int(end - points));
}
