// Instances: drawing many copies of a model with a single draw call.
#include "render/instances.h"

#include "device/picture/shader_lib.h"
#include "mesh/convert.h"
#include "render/render.h"
#include "support/picture.h"
#include "support/solid.h"
#include "support/states.h"

struct instances : Picture {
    void SetUp() override { open(640, 480); }
};

// Draws 12 cubes far from the origin, first one by one and then as instances of two models. Compares the
// pictures.
TEST_F(instances, instances_look_like_objects_that_are_drawn_one_by_one) {
    mt_init_tables();
    in_create_poly_defs();
    sh_load_shaders();
    RNT_instances list;
    rn_create_instances(list, 12, "Test");
    uint16_t models[2] = {INT_NO_MODEL, INT_NO_MODEL};
    for (int i = 0; i < 2; ++i) {
        in_use_static_buffers = i;  // the first model gets no buffers on the graphics card
        make_cube(sd_work_poly);
        sd_prepare_d3d_structure(models[i], sd_work_poly);
    }
    const MTT_vector camera = {3e6, 0, -2e6};
    d3d_set_view_transform(camera, 0, 10'000, 20'000);
    d3d_set_proj_transform();
    d3d_set_light(d3d_make_point_light({0, -9e6, -9e6}, 0.7f, 0));
    d3d_enable_light(true);
    d3d_set_render_state(D3D_AMBIENT, 0x202040);
    d3d_set_render_state(D3D_FOG, 1);
    d3d_set_render_state(D3D_FOG_COLOUR, 0x800000);
    d3d_set_render_state(D3D_FOG_END, d3d_float_bits(60));

    d3d_clear_picture(0);
    rn_add_instance(list, INT_NO_MODEL, camera, 0, 0, 0);  // adds nothing, as there is no model
    for (int i = 0; i < 12; ++i) {
        RNT_poly_object cube;
        // Three rows of four cubes, each a little farther away than the last.
        cube.position = camera + MTT_vector{float(i % 4 * 4 - 3), float(i / 4 * 4 - 4), float(15 + i)};
        cube.x_angle = i * 20'000, cube.y_angle = i * 7'000, cube.z_angle = i * 11'000;
        cube.model = models[i % 2];
        rn_render_poly(cube);
        rn_add_instance(list, cube.model, cube.position, cube.x_angle, cube.y_angle, cube.z_angle);
    }
    rn_add_instance(list, models[0], camera, 0, 0, 0);  // adds nothing: the list has room for 12 cubes
    const std::vector<uint32_t> one_by_one = picture_part(0, 0, 640, 480);

    d3d_clear_picture(0);
    const D3DT_states states = d3d_states();
    const D3DT_counts before = d3d_counts;
    rn_render_instances(list);
    rn_render_instances(list);  // draws nothing: the list is empty now
    EXPECT_EQ(d3d_counts.draws - before.draws, 2u) << "one for each model";
    EXPECT_EQ(int(d3d_counts.triangles - before.triangles), 12 * sp_find_model(models[0])->index_count / 3);
    EXPECT_TRUE(states_are_as_before(states));
    const std::vector<uint32_t> at_once = picture_part(0, 0, 640, 480);
    int covered = 0, different = 0;  // pixels
    for (size_t i = 0; i < at_once.size(); ++i) {
        covered += at_once[i] != 0;
        different += !picture_near(at_once[i], one_by_one[i]);
    }
    EXPECT_GT(covered, 20'000);
    EXPECT_LT(different, 20);
}
