#include "render/render_debris.h"

#include "base/utility.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_ship.h"
#include "weapons/debris.h"

void rndb_render_debris() {
    UT_PERF("rndb_render_debris");
    const RNT_restore_states at_end;
    rnsh_set_sunlit_hull_states();
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        HWEXT_debris& debris = hwex_debris[i];
        if (!debris.type) continue;  // a free record
        RNT_cull_object seen = {};
        seen.object = &debris.object;
        seen.type = RN_FRAGMENT;  // in the list of objects under the mouse, this type stands for debris
        seen.slot = i;
        seen.radius = debris.radius;
        scpj_project(seen);
        if (seen.culled) continue;
        scpj_add_mouse_sel_object(seen);
        rn_render_poly(debris.object);
    }
}

void rndb_render_fragments(bool fading) {
    UT_PERF("rndb_render_fragments");
    const RNT_restore_states at_end;
    rnsh_set_sunlit_hull_states();
    d3d_set_render_state(D3D_DEPTH_WRITE, !fading);
    for (int i = 0; i < RN_MAX_POLYGONS; ++i) {
        RNT_poly_object& fragment = in_polygons[i];
        // A fading fragment has the mode RN_ALPHA_PERCENT.
        if (!fragment.in_use || fragment.type != RN_FRAGMENT || (fragment.mode == RN_ALPHA_PERCENT) != fading)
            continue;
        const INT_d3d_poly_def* model = sp_find_model(fragment.model);
        if (!model) continue;
        RNT_cull_object seen = {};
        seen.object = &fragment;
        seen.radius = model->radius * fragment.scale;
        scpj_project(seen);
        if (!seen.culled) rn_render_poly(fragment);
    }
    rn_set_plain_material();  // the last fragment may have left a transparent material
}
