// fractal_machine.cpp: builds the surface a step at a time. Each phase is a function that returns whether it
// is done; the table at the end is their order.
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

// Of a cycle. No need to build the same ground over and over as fast as it goes.
constexpr int LEAST_STEPS = 50;
static int fr_state_ticks;     // steps since the cull
static bool fr_split_pending;  // between the two halves of a level
static int fr_colour_cursor;   // next face
static uint32_t picture_row;   // painted next
static int window_slot;        // of the window that is painted next

void fr_restart_builder() {
    fr_fractal_state = FR_PHASE_DESIGNS;
    fr_shown_texture_slot = FR_PLANET_TEXTURE_SLOT;
    window_slot = FR_FIRST_CLOSE_UP_SLOT;
    picture_row = 0;
    if (fr_text_planet_id != fr_planet->body_id) fr_text_planet_id = -1;
    frcl_clear_clouds();
    frli_clear();
    frve_clear_vegetation();
    fran_forget_animals();
    frbd_forget_cities();
}

// ---- once after a load

static bool make_designs() {
    if (!frve_add_vegetation_design(sl_cur_hip_id, fr_planet->body_id, ve_planet_vegetation)) return false;
    if (!fran_add_animal_design(sl_cur_hip_id, fr_planet->body_id, sdan_animal_db)) return false;
    frbd_place_settlements(*fr_planet, fr_base_face_area);
    frcl_create_cloud_defs();
    return true;
}

static bool paint_picture() {
    return frsd_paint_texture(FR_PLANET_TEXTURE_SLOT, {}, picture_row,
                              uint32_t(op_user_options.fractal_texture_create));
}

static bool mark_picture() {
    frsd_paint_sites();
    return true;
}

static bool send_picture() {
    frsd_send_texture(FR_PLANET_TEXTURE_SLOT);
    fr_text_planet_id = fr_planet->body_id;
    return true;
}

// ---- the cycle

static bool cull() {
    UT_PERF("fr_fractal_p1");
    frsd_cull_base_faces(hwsh_player().object->position);
    fr_subdiv_level = FR_BASE_LEVEL;
    fr_level_area = fr_base_face_area;
    fr_state_ticks = fr_colour_cursor = fr_faces_before_split = 0;
    fr_split_pending = false;
    picture_row = 0;
    frcl_begin_clouds();
    frve_begin_vegetation();
    fran_begin_cycle();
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

static bool frsd_tessellate_step() {
    UT_PERF("fr_fractal_p4");
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    if (fr_subdiv_level == FR_BASE_LEVEL + 1 && frcl_face_cursor < mesh.face_count) {
        frcl_create_clouds();
    } else if (fr_split_pending) {
        frts_split_faces(fr_subdiv_level++);
        fr_level_area /= 4;
        fr_split_pending = false;
    } else if (mesh.face_count > 0 && mesh.face_count < FR_FACE_SPLIT_LIMIT &&
               mesh.vertex_count < FR_VERTEX_SPLIT_LIMIT && fr_subdiv_level < FR_FINEST_LEVEL) {
        fr_faces_before_split = mesh.face_count;
        frts_subdivide_all_verts();
        fr_split_pending = true;
    } else {
        return true;
    }
    return false;
}

static bool frts_colour_faces() {
    UT_PERF("fr_fractal_p5");
    constexpr int SLICE = 8'000;
    const int end = std::min(fr_colour_cursor + SLICE, fr_fractal_poly->face_count);
    while (fr_colour_cursor < end) frts_colour_face(fr_colour_cursor++);
    return end == fr_fractal_poly->face_count;
}

static int det_cycle_picture() {
    return fr_cycle_has_close_up() ? window_slot : FR_PLANET_TEXTURE_SLOT;
}

static bool finish_vertices() {
    UT_PERF("fr_fractal_p6");
    FRT_fractal_db& db = *fr_fractal_db;
    for (int i = 0; i < fr_fractal_poly->vertex_count; ++i) {
        db.vertex_normals[i] = mt_unit_vector(db.vertex_normals[i]);
        fr_det_texture_coords(fr_fractal_poly->directions[i], fr_texture_area, det_cycle_picture(),
                              db.texture_coords[i]);
    }
    return true;
}

static bool paint_window() {
    UT_PERF("fr_fractal_p6c");
    return frsd_paint_texture(window_slot, fr_texture_area, picture_row,
                              uint32_t(op_user_options.fractal_texture_create));
}

static bool mark_window() {
    frsd_paint_window_sites(window_slot);
    return true;
}

static bool send_window() {
    frsd_send_texture(window_slot);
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

static bool wake_animals() {
    UT_PERF("fr_fractal_p9");
    fran_create_act_animals();
    return true;
}

static bool settle() {
    if (fr_state_ticks < LEAST_STEPS) return false;
    frve_swap_vegetation_buffers();
    return true;
}

static bool publish() {
    UT_PERF("fr_fractal_end");
    constexpr float WAVE_DEPTH = 5;
    frcl_swap_cloud_buffers();
    frwv_create_waves(WAVE_DEPTH);
    frts_publish_volcanoes();
    std::copy_n(fr_fractal_db->in_range, FR_MAX_BASE_FACES, fr_fractal_db->was_in_range);
    fr_split_growth = fr_subdiv_level <= fr_shown_level || fr_load_pending;
    fr_shown_level = fr_subdiv_level;
    fr_shown_face_count = fr_fractal_poly->face_count;
    fr_publish_ground();
    frsd_create_d3d_vertex_lists();
    fr_shown_texture_slot = det_cycle_picture();
    if (fr_cycle_has_close_up())
        window_slot = FR_FIRST_CLOSE_UP_SLOT + (window_slot == FR_FIRST_CLOSE_UP_SLOT);
    ++fr_cycle_count;
    if (fr_load_pending) {
        fr_load_pending = false;
        fr_surface_active = true;
        fr_shown_frame = main_frame_count;
        frwv_reset_waves();
    }
    return true;
}

// The vertices of a new split grow out of the middles of their edges. They go back there just before a
// coarser surface is shown.
static void grow_split() {
    constexpr int STEPS = 16;  // half a second
    const bool coarser = fr_fractal_state > FR_PHASE_TESSELLATE && fr_subdiv_level < fr_shown_level &&
                         fr_state_ticks > LEAST_STEPS - STEPS;
    fr_split_growth = std::clamp(fr_split_growth + (coarser ? -1.0f : 1.0f) / STEPS, 0.0f, 1.0f);
}

// ---- the machine

static bool (*const PHASES[])() = {
    make_designs,  frbd_create_city, paint_picture,        mark_picture,      send_picture,    cull,
    clear_normals, group_faces,      frsd_tessellate_step, frts_colour_faces, finish_vertices, paint_window,
    mark_window,   send_window,      place_vegetation,     place_animals,     wake_animals,    settle,
    publish,
};
static_assert(std::size(PHASES) == FR_PHASE_SHOW + 1);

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
    // A change of settings has taken the windows away.
    if (fr_fractal_state > FR_PHASE_CYCLE_START && fr_cycle_has_close_up() && !fr_can_paint_close_ups())
        fr_fractal_state = FR_PHASE_CYCLE_START;
    ++fr_state_ticks;
    grow_split();
    if (PHASES[fr_fractal_state]()) fr_fractal_state = det_next_phase(fr_fractal_state);
    frnr_near_faces_sd(sc_camera_pos);
}

static bool is_loaded() {
    return fr_surface_active || frrg_ring_active || fr_load_pending;
}

void fr_complete_fractal_state() {
    if (!is_loaded()) return;
    do frsd_cull_sd_fractal_poly_faces();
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

void fr_execute_fractal_state(FRT_phase start) {
    if (!is_loaded()) return;
    if (fr_planet->ring) {
        while (fr_fractal_state < FR_PHASE_CYCLE_START) frsd_cull_sd_fractal_poly_faces();
    } else {
        if (start == FR_PHASE_DESIGNS) fr_restart_builder();
        while (fr_fractal_state < FR_PHASE_PAINT_PLANET) frsd_cull_sd_fractal_poly_faces();
        picture_row = 0;
        frsd_paint_texture(FR_PLANET_TEXTURE_SLOT, {}, picture_row, UINT32_MAX);
        mark_picture();
        send_picture();
    }
    fr_fractal_state = FR_PHASE_CYCLE_START;
    do {
        draw_progress();
        frsd_cull_sd_fractal_poly_faces();
    } while (fr_fractal_state != FR_PHASE_CYCLE_START);
    fr_split_growth = 1;
    frve_finish_motions();
    fr_shown_frame = main_frame_count - FR_GROWING_FRAMES;
}

void fr_format_fractal_stats(char* text, size_t size) {
    if (fr_fractal_state != FR_PHASE_CYCLE_START) return;
    snprintf(text, size, "D:%d V:%d F:%d VR %f MR %f VBR %d", fr_subdiv_level, fr_fractal_poly->vertex_count,
             fr_fractal_poly->face_count, double(fr_view_radius), double(fr_min_view_radius),
             fr_drawn_buffer_count);
}
