#include "screens/magazine_view.h"

#include <algorithm>
#include <cstring>

#include "base/options.h"
#include "render/render.h"
#include "ships/hw_ship.h"
#include "ui/help.h"
#include "ui/language.h"
#include "ui/win_util.h"

void in_draw_weapon(int x, int y, int size, int32_t x_angle, int32_t y_angle, int32_t z_angle,
                    uint16_t model) {
    const INT_d3d_poly_def* poly_def = sp_find_model(model);
    if (!poly_def) return;
    const RNT_restore_states at_end;
    wn_set_view_port(x, y, size);
    hl_set_view_light();
    d3d_clear_depth();
    RNT_poly_object weapon = {.position = {0, 0, poly_def->radius / WN_VIEW_TANGENT}, .model = model};
    weapon.x_angle = x_angle;
    weapon.y_angle = y_angle;
    weapon.z_angle = z_angle;
    rn_render_poly(weapon);
    d3d_set_proj_transform();  // back to the projection of the whole screen
}

// x and y are the upper left corner of the lowest box.
static void draw_label(const SCT_magazine_look& look, int x, int y) {
    const int lines = look.label[1] ? 2 : 1;
    for (int i = 0; i < lines; ++i)
        rndd_draw_text(ln_text(look.label[i]), op_window_options.text, x + look.width + 6,
                       y + (look.row_height - lines * wn_char_height) / 2 + 1 + i * wn_char_height);
}

void sc_draw_magazine(const HWSHT_missile_rack& rack, const SCT_magazine_look& look, int x, int y,
                      int bottom) {
    const int count = int(std::min<size_t>(rack.capacity, std::size(rack.missiles)));
    // The first place in the rack has the lowest box.
    const auto top = [&](int position) { return y + (count - 1 - position) * look.row_height; };
    const auto shows = [&](int position) { return top(position) + look.row_height < bottom; };
    const auto find_missile = [&](int position) {
        const int32_t row = rack.missiles[position];
        return row >= 0 && row < HWMS_MISSILE_COUNT ? &hwms_missile_defs[row] : nullptr;
    };
    constexpr int32_t FROM_THE_SIDE = 90'000;  // thousandths of a degree
    // First all models, then all boxes and names: switching between 3D and 2D drawing costs time.
    for (int i = 0; i < count; ++i)
        if (const HWMST_missile_def* missile = find_missile(i); missile && shows(i))
            in_draw_weapon(x + 2, top(i) + (look.row_height - look.model_size) / 2, look.model_size, 0,
                           FROM_THE_SIDE, 0, uint16_t(missile->model_slot));

    // Names begin beside the model, and are cut off at the right edge of the box.
    const int name_x = look.model_size + 6, characters = (look.width - name_x - 1) / wn_char_width;
    for (int i = 0; i < count; ++i) {
        if (!shows(i)) continue;
        rndd_draw_clipped_box(x, top(i), look.width, look.row_height + 1, 0xffffff);
        if (const HWMST_missile_def* missile = find_missile(i)) {
            const char* name = ln_text(missile->name);
            rndd_draw_text(name, std::min(int(strlen(name)), characters), op_window_options.text, x + name_x,
                           top(i) + (look.row_height - wn_char_height) / 2 + 1);
        }
    }
    if (count && shows(0)) draw_label(look, x, top(0));
}
