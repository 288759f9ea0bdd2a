// fractal_machine.cpp: the surface builder. It does a little work each frame, phase by phase.
//
// FRT_phase (fractal.h) lists the phases, and DO_PHASE below has a function for each. The function does one
// frame's share of the phase and returns true when the phase is complete.
#include <algorithm>
#include <cstdio>

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "life/animals/herds.h"
#include "life/plants/surface_vegetation.h"
#include "planets/near_planet.h"
#include "player/screen_camera.h"
#include "ships/hw_ship.h"
#include "structures/cities/city.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/fractal_local.h"
#include "surface/fractal_near.h"
#include "surface/fractal_wave.h"
#include "surface/ring/ring_machine.h"
#include "surface/weather/fractal_cloud.h"
#include "surface/weather/fractal_lightning.h"
#include "ui/win.h"

FRT_phase fr_fractal_state;
int fr_subdiv_level, fr_shown_level, fr_shown_face_count, fr_faces_before_split;
float fr_level_area;
float fr_split_growth = 1;
uint32_t fr_cycle_count, fr_shown_frame;

// The ground is built again and again, each time in at least this many frames. Building it more often would
// only cost time.
constexpr int LEAST_CYCLE_FRAMES = 50;
static int fr_state_ticks;  // frames since the work on the new ground began
// A split takes two frames. This flag is true between the two: the edges have their midpoints, but the faces
// aren't split yet.
static bool fr_split_pending;
static int fr_colour_cursor;

static uint32_t painted_row;  // next row to paint of the texture that is being painted
// Texture slot for the next close-up. The close-up that is shown has the other slot.
static int close_up_slot;

void fr_restart_builder() {
    fr_fractal_state = FR_PHASE_DESIGNS;
    fr_shown_texture_slot = FR_PLANET_TEXTURE_SLOT;
    close_up_slot = FR_FIRST_CLOSE_UP_SLOT;
    painted_row = 0;
    // The texture of the ground will be painted over. Until it is complete, it belongs to no planet (-1),
    // unless it shows this planet already. (A jump to another star system also sets -1.)
    if (fr_text_planet_id != fr_planet->body_id) fr_text_planet_id = -1;
    frcl_clear_clouds();
    frli_clear();
    frve_clear_vegetation();
    fran_forget_animals();
    frbd_forget_cities();
}

// ---- once after a load

// Each call creates one design of a plant or an animal, until all designs are there.
static bool make_designs() {
    if (!frve_add_vegetation_design(sl_cur_hip_id, fr_planet->body_id, ve_planet_vegetation)) return false;
    if (!fran_add_animal_design(sl_cur_hip_id, fr_planet->body_id, sdan_animal_db)) return false;
    frbd_place_settlements(*fr_planet, fr_base_face_area);
    frcl_create_cloud_defs();
    return true;
}

static bool paint_planet_texture() {
    return frsd_paint_texture(FR_PLANET_TEXTURE_SLOT, {}, painted_row,
                              uint32_t(op_user_options.fractal_texture_create));
}

static bool paint_sites() {
    frsd_paint_sites();
    return true;
}

static bool send_planet_texture() {
    frsd_send_texture(FR_PLANET_TEXTURE_SLOT);
    fr_text_planet_id = fr_planet->body_id;
    return true;
}

// ---- the phases of a cycle, which builds the ground around the player again

static bool start_cycle() {
    UT_PERF("fr_fractal_p1");
    frsd_cull_base_faces(hwsh_player().object->position);
    fr_subdiv_level = FR_BASE_LEVEL;
    fr_level_area = fr_base_face_area;
    fr_state_ticks = 0;
    fr_colour_cursor = fr_faces_before_split = 0;
    fr_split_pending = false;
    painted_row = 0;
    frcl_begin_clouds();
    frve_begin_vegetation();
    fran_begin_cycle();  // animals
    return true;
}

static bool clear_normals() {
    UT_PERF("fr_fractal_p2");
    std::fill_n(fr_fractal_db->vertex_normals, FR_MAX_VERTICES, MTT_vector{});
    return true;
}

static bool group_faces() {
    UT_PERF("fr_fractal_p3");
    frsd_group_faces();
    return true;
}

bool fr_can_split(int finest_level) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    return mesh.face_count > 0 && mesh.face_count < FR_FACE_SPLIT_LIMIT &&
           mesh.vertex_count < FR_VERTEX_SPLIT_LIMIT && fr_subdiv_level < finest_level;
}

static bool frsd_tessellate_step() {
    UT_PERF("fr_fractal_p4");
    const int faces = fr_fractal_poly->face_count;
    // Clouds are placed over faces that have been split once, some in each call. Then the splits go on.
    const bool clouds_missing = fr_subdiv_level == FR_BASE_LEVEL + 1 && frcl_face_cursor < faces;
    if (clouds_missing) {
        frcl_create_clouds();
    } else if (fr_split_pending) {  // second half of a split
        frts_split_faces(fr_subdiv_level++);
        fr_level_area /= 4;
        fr_split_pending = false;
    } else if (fr_can_split(FR_FINEST_LEVEL)) {
        // first half of a split
        fr_faces_before_split = faces;
        frts_subdivide_all_verts();
        fr_split_pending = true;
    } else {
        return true;
    }
    return false;
}

static bool frts_colour_faces() {
    UT_PERF("fr_fractal_p5");
    constexpr int FACES_PER_FRAME = 8'000;
    const int end = std::min(fr_colour_cursor + FACES_PER_FRAME, fr_fractal_poly->face_count);
    while (fr_colour_cursor < end) frts_colour_face(fr_colour_cursor++);
    return end == fr_fractal_poly->face_count;
}

static int det_new_texture_slot() {
    return fr_cycle_has_close_up() ? close_up_slot : FR_PLANET_TEXTURE_SLOT;
}

static bool finish_vertices() {
    UT_PERF("fr_fractal_p6");
    FRT_fractal_db& db = *fr_fractal_db;
    for (int i = 0; i < fr_fractal_poly->vertex_count; ++i) {
        db.vertex_normals[i] = mt_unit_vector(db.vertex_normals[i]);
        fr_det_texture_coords(fr_fractal_poly->directions[i], fr_texture_area, det_new_texture_slot(),
                              db.texture_coords[i]);
    }
    return true;
}

static bool paint_close_up() {
    UT_PERF("fr_fractal_p6c");
    return frsd_paint_texture(close_up_slot, fr_texture_area, painted_row,
                              uint32_t(op_user_options.fractal_texture_create));
}

static bool paint_close_up_sites() {
    frsd_paint_window_sites(close_up_slot);
    return true;
}

static bool send_close_up() {
    frsd_send_texture(close_up_slot);
    return true;
}

static bool place_vegetation() {
    UT_PERF("fr_fractal_p7");
    return frve_create_vegetation();
}

static bool place_animals() {
    UT_PERF("fr_fractal_p8");
    return fran_create_animals();
}

static bool replace_animals() {
    UT_PERF("fr_fractal_p9");
    fran_create_act_animals();
    return true;
}

static bool wait_for_cycle() {
    if (fr_state_ticks < LEAST_CYCLE_FRAMES) return false;
    frve_swap_vegetation_buffers();  // shows the new trees, one frame before the new ground
    return true;
}

static void show_texture() {
    fr_shown_texture_slot = det_new_texture_slot();
    if (fr_cycle_has_close_up())
        close_up_slot = FR_FIRST_CLOSE_UP_SLOT + (close_up_slot == FR_FIRST_CLOSE_UP_SLOT);
}

static void finish_loading() {
    fr_load_pending = false;
    fr_surface_active = true;
    fr_shown_frame = main_frame_count;
    frwv_reset_waves();  // has an effect only if waves were switched on after the planet was loaded
}

static bool show_surface() {
    UT_PERF("fr_fractal_end");
    constexpr float WAVE_DEPTH = 5;  // the waves lie this deep in the water, so that only their crests show
    frcl_swap_cloud_buffers();       // shows the new clouds
    frwv_create_waves(WAVE_DEPTH);
    frts_publish_volcanoes();
    std::copy_n(fr_fractal_db->in_range, FR_MAX_BASE_FACES, fr_fractal_db->was_in_range);
    // The new hills of finer ground begin flat and rise. After loading, all mountains rise in another way
    // (FR_GROWING_FRAMES).
    const bool finer = fr_subdiv_level > fr_shown_level && !fr_load_pending;
    fr_split_growth = finer ? 0 : 1;
    fr_shown_level = fr_subdiv_level;
    fr_shown_face_count = fr_fractal_poly->face_count;
    fr_publish_ground();  // for queries, such as the height above the ground
    frsd_create_d3d_vertex_lists();
    show_texture();
    ++fr_cycle_count;
    if (fr_load_pending) finish_loading();
    return true;
}

// When the ground gets finer, its new hills rise a little in each frame. Just before coarser ground is shown,
// they sink again, so that the ground never jumps.
static void grow_new_detail() {
    constexpr int FRAMES = 16;  // half a second
    const bool coarser_soon = fr_fractal_state > FR_PHASE_TESSELLATE && fr_subdiv_level < fr_shown_level &&
                              fr_state_ticks > LEAST_CYCLE_FRAMES - FRAMES;
    fr_split_growth = std::clamp(fr_split_growth + (coarser_soon ? -1.0f : 1.0f) / FRAMES, 0.0f, 1.0f);
}

// ---- the builder

// One function for each FRT_phase, in the same order
static bool (*const DO_PHASE[])() = {
    make_designs,    frbd_create_city, paint_planet_texture, paint_sites,          send_planet_texture,
    start_cycle,     clear_normals,    group_faces,          frsd_tessellate_step, frts_colour_faces,
    finish_vertices, paint_close_up,   paint_close_up_sites, send_close_up,        place_vegetation,
    place_animals,   replace_animals,  wait_for_cycle,       show_surface,
};
static_assert(std::size(DO_PHASE) == FR_PHASE_SHOW + 1);

// Skips the phases for a close-up if the ground gets none.
static FRT_phase det_next_phase(FRT_phase phase) {
    if (phase == FR_PHASE_SHOW) return FR_PHASE_CYCLE_START;
    if (phase == FR_PHASE_FINISH_VERTICES && !fr_cycle_has_close_up()) return FR_PHASE_VEGETATION;
    return FRT_phase(phase + 1);
}

void frsd_cull_sd_fractal_poly_faces() {
    if (fr_planet && fr_planet->ring) return frrg_cull_sd_fractal_poly_faces();
    if (!fr_surface_active && !fr_load_pending) return;
    UT_TRACE("TICK BEFORE SUB %u PHASE %d Subdiv %d Faces %d", main_frame_ms, fr_fractal_state,
             fr_subdiv_level, fr_fractal_poly->face_count);
    // If the ground was to get a sharper texture (a close-up), and the player has just switched these
    // textures off, begin to build the ground again without one.
    if (fr_fractal_state > FR_PHASE_CYCLE_START && fr_cycle_has_close_up() && !fr_can_paint_close_ups())
        fr_fractal_state = FR_PHASE_CYCLE_START;
    ++fr_state_ticks;
    grow_new_detail();
    if (DO_PHASE[fr_fractal_state]()) fr_fractal_state = det_next_phase(fr_fractal_state);
    frnr_near_faces_sd(sc_camera_pos);  // places grass and small plants
}

// A clearer name for this function, which does one frame's share of building the surface
constexpr auto build_a_little = frsd_cull_sd_fractal_poly_faces;

static bool is_loaded() {
    return fr_surface_active || frrg_ring_active || fr_load_pending;
}

void fr_complete_fractal_state() {
    if (!is_loaded()) return;
    do build_a_little();
    while (fr_fractal_state != FR_PHASE_CYCLE_START);
    fr_split_growth = 1;
    frve_finish_motions();
}

static void draw_face_progress(const char* format, int face) {
    char text[100];
    snprintf(text, sizeof text, format, face);
    wn_draw_status(text, face * 100 / std::max(fr_fractal_poly->face_count, 1), WN_STATUS_BOTTOM);
}

static void draw_progress() {
    if (fr_fractal_state == FR_PHASE_VEGETATION)
        draw_face_progress("CREATING : Fractal Vegetation %d", frve_face_cursor);
    else if (fr_fractal_state == FR_PHASE_ANIMALS)
        draw_face_progress("CREATING : Fractal Fauna %d", fran_face_cursor);
    else if (fr_fractal_state == FR_PHASE_SHOW)
        wn_draw_status("LOADING : Fractal Vertex Buffers", 90, WN_STATUS_BOTTOM);
    else
        wn_draw_status("EXECUTING : Fractal State", fr_fractal_state * 100 / FR_PHASE_SHOW, WN_STATUS_BOTTOM);
}

static void build_until(FRT_phase phase) {
    while (fr_fractal_state < phase) build_a_little();
}

static void paint_whole_planet() {
    constexpr uint32_t ALL_TEXELS = UINT32_MAX;
    painted_row = 0;
    frsd_paint_texture(FR_PLANET_TEXTURE_SLOT, {}, painted_row, ALL_TEXELS);
    paint_sites();
    send_planet_texture();
}

// Does what must be done before the ground or a ring's asteroids can be built.
static void prepare_planet(FRT_phase start) {
    if (fr_planet->ring) return build_until(FR_PHASE_CYCLE_START);
    if (start == FR_PHASE_DESIGNS) fr_restart_builder();
    build_until(FR_PHASE_PAINT_PLANET);
    // The caller goes on with FR_PHASE_CYCLE_START, so it skips the phases that paint the planet's texture.
    paint_whole_planet();
}

void fr_execute_fractal_state(FRT_phase start) {
    if (!is_loaded()) return;
    prepare_planet(start);
    fr_fractal_state = FR_PHASE_CYCLE_START;
    do {
        draw_progress();
        build_a_little();
    } while (fr_fractal_state != FR_PHASE_CYCLE_START);  // the ground is complete when this phase comes again
    fr_split_growth = 1;
    frve_finish_motions();  // trees stand at their places immediately
    // Pretend that the ground has been shown long enough to rise to its full height.
    fr_shown_frame = main_frame_count - FR_GROWING_FRAMES;
}

void fr_format_fractal_stats(char* text, size_t size) {
    if (fr_fractal_state != FR_PHASE_CYCLE_START) return;
    snprintf(text, size, "D:%d V:%d F:%d VR %f MR %f VBR %d", fr_subdiv_level, fr_fractal_poly->vertex_count,
             fr_fractal_poly->face_count, double(fr_view_radius), double(fr_min_view_radius),
             fr_drawn_buffer_count);
}
