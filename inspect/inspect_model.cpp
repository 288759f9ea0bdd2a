// inspect_model.cpp: commands that draw models, white and lit, from several sides. The files of some models
// hold only a profile; it is turned around its axis first. A face is drawn only from its front, so a face
// that points inwards looks like a hole.
#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/maths.h"
#include "base/system.h"
#include "device/picture/bmp.h"
#include "device/picture/d3d_lib.h"
#include "frame/init_designs.h"
#include "inspect.h"
#include "mesh/convert.h"
#include "mesh/cylinder.h"
#include "mesh/model_file.h"
#include "mesh/vertices.h"
#include "sheet.h"
#include "ui/render_dd.h"
#include "weapons/sys_weapon_design.h"
#include "weapons/weapon_tables.h"

void start_picture(int width, int height) {
    constexpr uint32_t BACKGROUND = 0x203040;
    constexpr bool WINDOWED = true;
    mt_init_tables();
    in_create_poly_defs();                                      // the pools for models
    if (d3d_open({width, height, 32}, WINDOWED) != 0) exit(1);  // d3d_open has logged why
    bm_load_bmp_files();
    rndd_load_font();
    rndd_clip_to_screen();
    d3d_set_view_port({0, 0, width, height});
    d3d_clear_picture(BACKGROUND);
    D3DT_material white = {};
    for (int i = 0; i < 4; ++i) white.diffuse[i] = white.ambient[i] = 1;
    d3d_set_material(white);
    D3DT_light light = {};
    light.type = D3D_DIRECTIONAL_LIGHT;
    for (int i = 0; i < 4; ++i) light.diffuse[i] = 0.85f;
    light.direction = {0.5f, 0.7f, 0.6f};
    d3d_set_light(light);
    d3d_enable_light(true);
    d3d_set_render_state(D3D_AMBIENT, 0x303030);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    d3d_set_view_transform({0, 0, 0}, 0, 0, 0);
}

int save_picture(const std::string& path) {
    std::vector<uint32_t> pixels;
    d3d_read_picture(pixels);
    write_png(path, pixels.data(), d3d_screen_width, d3d_screen_height);
    return 0;
}

namespace {

// A model file can hold only a profile around the z axis. Then the first half of its vertices is the profile,
// and the second half is the same line after a part of the turn.
bool is_profile(const SDT_poly_def& part) {
    const int points = part.vertex_count / 2;
    if (part.vertex_count % 2 || points < 4) return false;
    for (int k = 0; k < points; ++k) {
        const MTT_vector &a = part.vertices[k], &b = part.vertices[points + k];
        if (a.x != 0 || a.z != b.z || fabs(hypot(b.x, b.y) - fabs(a.y)) > 1e-4) return false;
    }
    return true;
}

// Returns the model's row in the Poly Table, or ends the program.
uint16_t make_model(const std::string& name) {
    static SDT_poly_def part;
    sd_read_part_file(("objects/" + name + ".txt").c_str(), 0, part);
    if (is_profile(part)) {
        constexpr int SEGMENTS = 12;                // corners of each circle around the axis
        constexpr float RADIUS = 1, LENGTH = 2.5f;  // of the finished solid
        sd_lathe_profile(part, sd_part_poly_def, SEGMENTS, RADIUS, LENGTH);
    } else {
        sd_part_poly_def = part;
    }
    sd_empty_work_poly(sd_work_poly, name.c_str());
    sd_add_poly_def_to_work_poly(sd_part_poly_def, sd_work_poly);
    uint16_t row = INT_NO_MODEL;
    sd_prepare_d3d_structure(row, sd_work_poly);
    if (row != INT_NO_MODEL) return row;
    fprintf(stderr, "inspect: no model could be made of %s\n", name.c_str());
    exit(1);
}

// Returns the sum of the normals of all triangles, where large triangles count more. The sum points to the
// side to which most of the surface faces. For a closed solid the normals cancel out, and the sum is about 0.
MTT_vector sum_normals(const INT_d3d_poly_def& model) {
    MTT_vector sum = {0, 0, 0};
    const auto corner = [&](int i) {
        const D3DT_vertex& v = model.vertices[model.indices[i]];
        return MTT_vector{v.x, v.y, v.z};
    };
    for (int i = 0; i < model.index_count; i += 3) {
        MTT_vector normal;  // its length is twice the area of the triangle
        mt_cross_product(corner(i + 1) - corner(i), corner(i + 2) - corner(i), normal);
        sum = sum + normal;
    }
    return sum;
}

struct View {
    // The model is turned around its vertical axis, and then tipped towards the viewer. Thousandths of a
    // degree.
    int32_t turn, tip;
};
constexpr View VIEWS[] = {{145'000, 335'000}, {325'000, 335'000}, {145'000, 25'000}, {325'000, 25'000}};

// Returns the angle about the x axis that sets a model upright. In models of buildings -z points up, in those
// of the ground around buildings +z, and in all others -y.
int32_t det_upright(const INT_d3d_poly_def& model) {
    const std::string name = model.name;
    if (name.find("earth") != name.npos || name == "build_garden") return 270'000;
    return name.starts_with("build_") || name == "city_base1" || name == "landing_pad1" ? 90'000 : 0;
}

// Returns the view that shows most of the model's surface. This matters for models that aren't closed, such
// as a single wall, because a face is drawn only from its front. For a closed solid, all views are as good,
// and the function returns the first.
View find_best_view(const INT_d3d_poly_def& model) {
    const MTT_vector normals = sum_normals(model);
    View best = VIEWS[0];
    float best_score = 1e-3f;  // a lower score is only a rounding error
    for (const View& view : VIEWS) {
        // In the best view, the sum of the normals points farthest towards the viewer, in the direction -z.
        // Turns the sum in the same way as draw_model turns the model.
        MTT_vector turned = normals;
        mt_rotate_point(turned, det_upright(model), 0, 0);
        mt_rotate_point(turned, 0, view.turn, 0);
        mt_rotate_point(turned, view.tip, 0, 0);
        if (-turned.z <= best_score * 1.01f) continue;  // not clearly better than the best view so far
        best_score = -turned.z;
        best = view;
    }
    return best;
}

void draw_model(const INT_d3d_poly_def& model, const D3DT_view_port& port, View view) {
    const SDT_box box = sd_det_poly_def_bounds(model);
    const MTT_vector middle = {(box.min_x + box.max_x) / 2, (box.min_y + box.max_y) / 2,
                               (box.min_z + box.max_z) / 2};
    float radius = 0;  // from the middle to the farthest vertex
    for (int i = 0; i < model.vertex_count; ++i) {
        const D3DT_vertex& v = model.vertices[i];
        radius = std::max(radius, mt_vector_length(MTT_vector{v.x, v.y, v.z} - middle));
    }
    // Each of these matrices has a position, a scale, and angles about the x, y and z axes.
    D3DT_matrix centred, upright, turned, tipped;
    d3d_create_world_matrix({-middle.x, -middle.y, -middle.z}, 1, 0, 0, 0, centred);
    d3d_create_world_matrix({0, 0, 0}, 1, det_upright(model), 0, 0, upright);
    d3d_create_world_matrix({0, 0, 0}, 1, 0, view.turn, 0, turned);
    // At this distance, the model fills the view.
    d3d_create_world_matrix({0, 0, float(radius / sin(HALF_FIELD))}, 1, view.tip, 0, 0, tipped);
    d3d_set_transform(D3D_WORLD, centred * upright * turned * tipped);
    set_cell_view(port);
    d3d_draw_index_primitive_vb(D3D_TRIANGLES, model.vertex_buffer, model.index_buffer, 0, model.index_count);
}

}  // namespace

// model NAME FILE.png: draws a model file in the view that shows most of its surface, from the opposite
// direction, from the side and from above.
int inspect_model(const Arguments& arguments) {
    constexpr int VIEW = 500;  // width and height of each of the four pictures
    start_picture(2 * VIEW, 2 * VIEW);
    const std::string& name = arguments[0];
    if (!sy_file_exists(("objects/" + name + ".txt").c_str())) {
        fprintf(stderr, "inspect: no model %s\n", name.c_str());
        return 1;
    }
    const INT_d3d_poly_def& model = *sp_find_model(make_model(name));
    const View best = find_best_view(model),
               opposite = {mt_wrap_angle(best.turn + MT_TURN / 2), MT_TURN - best.tip};
    constexpr View SIDE = {90'000, 0}, TOP = {180'000, 270'000};
    const View views[] = {best, opposite, SIDE, TOP};
    for (int i = 0; i < 4; ++i) draw_model(model, {i % 2 * VIEW, i / 2 * VIEW, VIEW, VIEW}, views[i]);
    return save_picture(arguments[1]);
}

// models FILE.png: draws a sheet of all model files.
int inspect_models(const Arguments& arguments) {
    const std::vector<std::string> files = sy_list_files("objects", "", ".txt");
    Sheet sheet = {.columns = 15, .edge = 120, .cell_width = 130};
    start_picture(sheet.width(), sheet.height(int(files.size())));
    for (const std::string& file : files) {
        const std::string name = file.substr(0, file.size() - 4);  // without ".txt"
        uint16_t row = make_model(name);
        const INT_d3d_poly_def& model = *sp_find_model(row);
        draw_model(model, sheet.picture(), find_best_view(model));
        sheet.end_cell(name);
        sp_release_model(row);
    }
    return save_picture(arguments[0]);
}

// weapons FILE.png: draws a sheet of all guns, beam weapons and missiles.
int inspect_weapons(const Arguments& arguments) {
    Sheet sheet = {.columns = 10, .edge = 134, .cell_width = 186};
    constexpr View FROM_ABOVE = {235'000, 335'000};
    start_picture(sheet.width(), sheet.height(HWGN_GUN_COUNT + HWGNBM_BEAM_COUNT + HWMS_MISSILE_COUNT));
    sd_init_design_library();
    sdwd_init();
    auto draw = [&sheet](const auto& def) {
        const bool has_model = def.model_slot >= 0;  // sparks, the first rows of the gun table, have none
        if (!has_model) return;
        const INT_d3d_poly_def& model = *sp_find_model(uint16_t(def.model_slot));
        d3d_set_texture(0, bm_textures[model.texture].texture);
        draw_model(model, sheet.picture(), FROM_ABOVE);
        sheet.end_cell(def.name);
    };
    for (const HWGNT_gun_def& def : hwgn_gun_defs) draw(def);
    for (const HWGNBMT_beam_def& def : hwgnbm_beam_defs) draw(def);
    for (const HWMST_missile_def& def : hwms_missile_defs) draw(def);
    return save_picture(arguments[0]);
}
