#include "render/ship_status.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "ships/hw_ship_loadout.h"
#include "ui/language.h"
#include "ui/render_dd.h"

namespace {
// Adds up the damage of several components, and computes how much of them is undamaged.
struct Share {
    uint32_t left = 0, whole = 0;  // undamaged points, and how many there would be without any damage
    void add(const SDSHT_ship_comp& comp) {
        left += comp.damage_limit - std::min(comp.damage, comp.damage_limit);
        whole += comp.damage_limit;
    }
    float value() const { return whole ? std::min(float(left) / float(whole), 1.0f) : 0; }
};
}  // namespace

RNSHT_status rnsh_det_ship_status(const HWSHT_ship& ship) {
    Share engines, wings, worst;
    for (const SDSHT_ship_comp& comp : sdsh_comps(ship.ship)) {
        const uint32_t type = comp.type;
        if (type >= SDSH_ENGINE && type <= SDSH_RETRO) {
            engines.add(comp);
        } else if (type == SDSH_TOP_WING || type == SDSH_BOTTOM_WING ||
                   (type >= SDSH_FIN_WING && type <= SDSH_LAST_FLAPPING_WING)) {
            wings.add(comp);
        } else if ((type >= SDSH_FUSELAGE && type <= SDSH_COCKPIT) || type == SDSH_BRIDGE) {
            Share own;
            own.add(comp);
            if (!worst.whole || (own.whole && own.value() < worst.value())) worst = own;
        }
    }
    const Share shields = {ship.shield, hwsh_det_full_shield(ship)};
    return {shields.value(), engines.value(), worst.value(), wings.value()};
}

void rnsh_draw_ship_status(const HWSHT_ship& ship, uint32_t colour, int x, int y, int bar_width) {
    constexpr int BAR_X = 60, BAR_HEIGHT = 7;  // pixels
    constexpr uint32_t GREEN = 0x20c040, YELLOW = 0xe0d020, RED = 0xe02020, EMPTY = 0x203038;
    const RNSHT_status status = rnsh_det_ship_status(ship);
    const std::pair<const char*, float> lines[] = {{"SHIELDS", status.shields},
                                                   {"ENGINES", status.engines},
                                                   {"CRITICAL", status.critical},
                                                   {"WINGS", status.wings}};
    for (const auto& [word, share] : lines) {
        rndd_draw_text(ln_text(word), colour, x, y);
        rndd_fill_box(x + BAR_X, y + 2, bar_width, BAR_HEIGHT, EMPTY);
        rndd_fill_box(x + BAR_X, y + 2, int(ceilf(share * float(bar_width))), BAR_HEIGHT,
                      share < 0.3f   ? RED
                      : share < 0.6f ? YELLOW
                                     : GREEN);
        y += wn_char_height;
    }
}
