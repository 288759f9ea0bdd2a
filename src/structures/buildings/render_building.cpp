#include "structures/buildings/render_building.h"

#include <ranges>

#include "base/clock.h"
#include "base/utility.h"
#include "device/picture/shader_lib.h"
#include "life/plants/vegetation.h"
#include "render/instances.h"
#include "render/render.h"
#include "shipgen/ship_records.h"

static RNT_instances instances;  // the components that are drawn next, together in one pass

void rnbd_init() {
    rn_create_instances(instances, 20'000, "Building Instances");
}

// ---- which components are drawn, and with which of their models

// Returns the coarsest detail level at which a component of this type is still drawn.
static int rnbd_comp_detail(int32_t type) {
    // For each type of component, from SDBD_FIRST_SHARED_COMP to SDBD_PAD_COMP
    constexpr int COARSEST_LEVELS[] = {1, 0, 0, 3, 1, 1, 3, 2, 3, 1, 3, 3, 1, 3, 3, 3, 2, 2, 3};
    static_assert(std::size(COARSEST_LEVELS) == SDBD_PAD_COMP + 1 - SDBD_FIRST_SHARED_COMP);
    return type < SDBD_FIRST_SHARED_COMP || type > SDBD_PAD_COMP
               ? 3
               : COARSEST_LEVELS[type - SDBD_FIRST_SHARED_COMP];
}

namespace {
enum RNBDT_pass { WALLS, GROUND, FRAMES, TREES, GLASS };  // in the order in which they are drawn
}  // namespace

static RNBDT_pass det_pass(const SDT_component& part) {
    constexpr uint8_t OLD_GLASS = 1;  // also stands for glass, but no building type uses it
    if (part.pass == OLD_GLASS || part.pass == RN_ALPHA || part.pass == RN_ALPHA_TWO_SIDED) return GLASS;
    if (part.pass == RN_TWO_SIDED) return part.type == SDBD_TREE_COMP ? TREES : FRAMES;
    return part.pass == RN_OPAQUE ? GROUND : WALLS;
}

// `pixels` is the size of one world unit on the screen.
static int det_model_level(const SDT_component& part, float pixels) {
    constexpr float FINE_STOREY = 60;  // a storey that is at least this many pixels high gets its fine model
    if (part.type != SDBD_TREE_COMP) return sdbd_unit_height * pixels < FINE_STOREY;
    const INT_d3d_poly_def* finest = sp_find_model(part.mesh);
    return finest ? ve_det_level(finest->radius * pixels) : 0;
}

static void add_parts(const RNBDT_building& building, RNBDT_pass pass, int detail_level) {
    for (int i = 0; i < building.type->part_count; ++i) {
        const SDT_component& part = building.type->part[i];
        if (det_pass(part) != pass || detail_level > rnbd_comp_detail(part.type)) continue;
        const uint16_t row = building.type->levels[i][det_model_level(part, building.pixels)];
        INT_d3d_poly_def* model = sp_find_model(row);
        if (!model) continue;
        if (!model->texture) model->texture = building.type->texture;  // the common texture of all buildings
        MTT_vector offset = part.position;
        mt_rotate_point(offset, building.x_angle, building.y_angle, building.z_angle);
        rn_add_instance(instances, row, building.position + offset, building.x_angle, building.y_angle,
                        (building.z_angle + part.z_angle) % MT_TURN);
    }
}

// ---- passes

static void set_states(uint32_t ambient) {
    // The material is half transparent. That only has an effect on glass, because everything else is drawn
    // without blending.
    d3d_set_material({.diffuse = {1, 1, 1, 0.5f},
                      .ambient = {1, 1, 1, 1},
                      .specular = {0.2f, 0.2f, 0.2f, 0.2f},
                      .emissive = {},
                      .power = 50});
    d3d_set_render_state(D3D_AMBIENT, ambient);
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);                 // opaque
    d3d_set_stage_state(0, D3D_COLOUR_OPERATION, D3D_OP_MODULATE);  // texture times light
    d3d_set_stage_state(0, D3D_ALPHA_OPERATION, D3D_OP_DISABLE);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_NEAREST_MIPMAP);
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_MIRROR);
    // The shaders for glowing windows and for the frames of glass read the texture a second time through
    // stage 1, unfiltered, to find black texels.
    d3d_set_stage_state(1, D3D_COLOUR_OPERATION, D3D_OP_DISABLE);
    d3d_set_sampler_state(1, D3D_FILTER, D3D_FILTER_POINT);
    d3d_set_sampler_state(1, D3D_ADDRESS, D3D_ADDRESS_CLAMP);
}

// The trains are drawn here, too. At night, the black texels of textures glow like lamps.
static void render_walls() {
    static const float lamp[4] = {1, 1, 0.7f, 1};
    d3d_set_pixel_constants(0, lamp, 1);
    d3d_set_pixel_shader(rn_lights_on ? sh_shader(SH_GLOW_PS) : nullptr);
    rn_render_instances(instances);
}

static void render_passes(std::span<const RNBDT_building> buildings, int detail_level, uint32_t ambient) {
    UT_PERF("frbd_render_build");
    UT_TRACE("Start Render Build : TICK %u", main_frame_ms);
    const RNT_restore_states at_end;
    const auto render = [&](RNBDT_pass pass, const D3DT_shader* shader) {
        for (const RNBDT_building& building : buildings) add_parts(building, pass, detail_level);
        d3d_set_pixel_shader(shader);
        rn_render_instances(instances);
    };
    set_states(ambient);
    for (const RNBDT_building& building : buildings) add_parts(building, WALLS, detail_level);
    render_walls();
    render(GROUND, nullptr);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);  // frames, trees and glass can be seen from both sides
    render(FRAMES, sh_shader(SH_COLOUR_KEY_PS));
    render(TREES, sh_shader(SH_CUT_OUT_PS));

    // Draw the glass last, from far to near, because what lies behind glass must be drawn first.
    for (const RNBDT_building& building : buildings | std::views::reverse)
        add_parts(building, GLASS, detail_level);
    d3d_set_pixel_shader(nullptr);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    rn_render_instances(instances);
}

void rnbd_render_buildings(std::span<const RNBDT_building> buildings, int detail_level) {
    render_passes(buildings, detail_level, rn_packed_ambient());
}

void rnbd_render_building(const SDBDT_building& type, const MTT_vector& position, int detail_level, int32_t x,
                          int32_t y, int32_t z) {
    // Size of one world unit on the screen: so large that the finest models are chosen
    constexpr float UNIT_PIXELS = 1'000;
    const RNBDT_building building = {&type, position, x, y, z, UNIT_PIXELS};
    render_passes({&building, 1}, detail_level, d3d_states().render[D3D_AMBIENT]);
}

// ---- trains

void rnbd_add_train(const MTT_vector& position, int32_t x, int32_t y, int32_t z) {
    for (uint32_t i = 0; i < sdbd_train_model.comp_count; ++i) {  // all cars have the train's angles
        const SDSHT_ship_comp& car = sdbd_train_model.comps[i];
        MTT_vector offset = car.position;
        mt_rotate_point(offset, x, y, z);
        rn_add_instance(instances, uint16_t(car.mesh), position + offset, x, y, z);
    }
}

void rnbd_render_trains() {
    const RNT_restore_states at_end;
    set_states(rn_packed_ambient());
    render_walls();
}
