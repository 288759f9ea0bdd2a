#include "sheet.h"

#include "ui/render_dd.h"

void set_cell_view(const D3DT_view_port& port) {
    d3d_half_fov_x = d3d_half_fov_y = HALF_FIELD;
    d3d_set_view_port(port);
    d3d_set_proj_transform();
}

D3DT_view_port Sheet::picture() const {
    return {cell % columns * cell_width + (cell_width - edge) / 2, cell / columns * (edge + CAPTION), edge,
            edge};
}

void Sheet::end_cell(const std::string& caption) {
    const D3DT_view_port port = picture();
    const int x = port.x + (edge - int(caption.size()) * wn_char_width) / 2;
    rndd_draw_text(caption.c_str(), 0xd0d8e0, x, port.y + edge);
    ++cell;
}
