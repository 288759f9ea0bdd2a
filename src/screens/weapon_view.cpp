#include "screens/weapon_view.h"

#include <algorithm>
#include <cstring>

#include "base/options.h"
#include "base/utility.h"
#include "career/economy.h"
#include "render/render.h"
#include "screens/ship_view.h"
#include "ships/hw_ship_loadout.h"
#include "ui/help.h"
#include "ui/language.h"

uint16_t dcwp_find_weapon_model(int group, int number) {
    if (group == EC_GUNS) return uint16_t(hwgn_gun_defs[number].model_slot);
    return uint16_t(group == EC_BEAMS ? hwgnbm_beam_defs[number].model_slot
                                      : hwms_missile_defs[number].model_slot);
}

// ---- the model

void dcwp_draw_weapon_view(const WNT_pane& pane, int x, int y, int group, int number, int32_t& angle) {
    const RNT_restore_states at_end;
    dcwp_draw_background(pane, x, y);
    dcwp_draw_turning_weapon(hl_det_model_place(pane, x, y), angle, dcwp_find_weapon_model(group, number));
}

static WNT_box prepare_inset(int x, int y, int width) {
    hl_set_view_light();
    return {x, y, width, wnut_det_view_height(width)};
}

void dcwp_draw_weapon_inset(int x, int y, int group, int number, int32_t& angle) {
    constexpr int WIDTH = 198;  // pixels
    const RNT_restore_states at_end;
    dcwp_draw_turning_weapon(prepare_inset(x, y, WIDTH), angle, dcwp_find_weapon_model(group, number));
}

void dcwp_draw_missile_icon(int x, int y, int number) {
    constexpr int WIDTH = 48;                  // pixels
    constexpr int32_t FROM_THE_SIDE = 90'000;  // thousandths of a degree
    const RNT_restore_states at_end;
    dcwp_draw_weapon(prepare_inset(x, y, WIDTH), 0, FROM_THE_SIDE, 0,
                     dcwp_find_weapon_model(EC_MISSILES, number));
}

// ---- a weapon's data: damage, weight, price and so on

void dcwp_create_weapon_text(char (&text)[DCWP_TEXT], int group, int number, const char* price,
                             const char* stock) {
    static const char* const KINDS[] = {"Destructive", "EM Shockwave", "Anti-Missile", "Defensive Cluster"};
    const int word_width = group == EC_MISSILES ? 15 : 20;
    const auto add = [&text, word_width](const char* english, const char* format, auto... values) {
        ut_append_text(text, sizeof text, "\n%-*s : ", word_width, ln_text(english));
        ut_append_text(text, sizeof text, format, values...);
    };
    const auto add_damage = [&add](const auto& cannon) {
        add("SHIELD DAMAGE", "%d", cannon.shield_damage);
        add("HULL DAMAGE", "%d", cannon.hull_damage);
    };
    ut_copy_text(text, sizeof text, ec_find_good_name(group, number));
    if (group == EC_GUNS) add_damage(hwgn_gun_defs[number]);
    if (group == EC_BEAMS) add_damage(hwgnbm_beam_defs[number]);
    if (group == EC_MISSILES) {
        add("MISSILE CLASS", "%d", hwms_missile_defs[number].rack_class + 1);
        add("MISSILE TYPE", "%s", ln_text(KINDS[hwms_missile_defs[number].kind]));
    }
    add("WEIGHT", "%d %s", hwsh_det_unit_mass(group, number), ln_text("Tons"));
    add("PRICE", "%s", price);
    if (stock) add("QUANTITY AVL", "%s", stock);
}

// The left margin gets smaller if the longest line needs the room.
void dcwp_draw_weapon_text(const WNT_pane& pane, int x, int y, const char* text) {
    const auto for_each_line = [text](const auto& use) {
        for (const char* line = text; line; line = strchr(line, '\n') ? strchr(line, '\n') + 1 : nullptr)
            use(line, int(strcspn(line, "\n")));
    };
    int margin = 10;  // pixels
    for_each_line([&](const char*, int length) {
        margin = std::clamp(pane.width - 2 - length * wn_char_width, 0, margin);
    });
    for_each_line([&](const char* line, int length) {
        rndd_draw_text(line, length, op_window_options.text, x + margin, y);
        y += wn_char_height;
    });
}
