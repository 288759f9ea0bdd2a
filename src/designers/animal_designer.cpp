#include "designers/animal_designer.h"

#include "base/utility.h"
#include "designers/designers.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "device/picture/init_screen.h"
#include "life/animals/render_animal.h"
#include "render/projection.h"
#include "ui/win_build.h"

SDANT_animal_design sdan_designer_animal;
SDANT_animation sdan_edit_animation;
uint32_t sdan_anim_frame;
SDT_frame sdan_edit_frame;
WNT_win* sdanwn_windows[2];

static int32_t sdan_designer_type, sdan_view_x_angle, sdan_view_y_angle;
static bool sdan_run_sequence;
static char sdan_anim_name[32];
static uint32_t sdan_expand_frames;
static SDANT_animation sdan_undo_animation;  // copy of the animation before the last EXPAND
static bool can_undo;

constexpr uint32_t LAST_FRAME = SDAN_MAX_FRAMES - 1;

static void show_frame() {
    sdan_edit_frame = sdan_edit_animation.frames[sdan_anim_frame];
}

// ---- the animal

void sdan_update_designer() {
    const SDANT_animal& animal = sdan_designer_animal.animal;
    if (animal.part_count == 0 || animal.type != sdan_designer_type)
        sdan_compose_animal(sdan_designer_animal, sdan_designer_type);
}

// `s` is the distance of the square's corners from its middle, `h` the height of the animal's origin above
// the ground (y points down).
static void sdan_draw_ground(const MTT_vector& position, float s, float h) {
    const D3DT_vertex corners[] = {
        // The two triangles of the square. Each corner: position, normal (up), texture coordinates.
        {-s, h, 0, 0, -1, 0, 0, 0}, {0, h, -s, 0, -1, 0, 0, 1}, {s, h, 0, 0, -1, 0, 1, 1},
        {s, h, 0, 0, -1, 0, 1, 1},  {0, h, s, 0, -1, 0, 1, 0},  {-s, h, 0, 0, -1, 0, 0, 0},
    };
    D3DT_matrix world;
    d3d_create_world_matrix(position, 1, 0, 0, 0, world);  // scale 1, all angles 0
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_texture(0, bm_textures[BM_DESIGNER_GROUND_SLOT].texture);
    d3d_set_stage_state(0, D3D_COLOUR_OPERATION, D3D_OP_MODULATE);
    d3d_set_stage_state(0, D3D_ALPHA_OPERATION, D3D_OP_DISABLE);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_LINEAR);
    d3d_draw_primitive(D3D_TRIANGLES, D3D_MODEL_FORMAT, corners, int(std::size(corners)));
}

void sdan_draw_animal() {
    SDANT_animal& animal = sdan_designer_animal.animal;
    // The animation of the back limbs says how many frames the sequence has.
    if (sdan_run_sequence && animal.states[SDAN_BACK_LIMBS].animation) {
        sdan_anim_frame = (sdan_anim_frame + 1) % sdan_det_cycle_frames(animal);
        show_frame();
    }
    sdan_apply_animation_frame(animal, uint16_t(sdan_anim_frame));

    ds_start_scene();
    // At the distance radius / in_view_tangent, the animal would fill the picture.
    constexpr float TIMES_AS_FAR = 1.6f;
    const MTT_vector position = {0, 0, TIMES_AS_FAR * animal.radius / in_view_tangent};
    rnan_render_animal(animal, position, RN_FINEST, sdan_view_x_angle, sdan_view_y_angle, 0);
    sdan_draw_ground(position, animal.radius, sdan_standing_height(animal));
    ds_draw_radius(animal.radius);
}

// ---- "MAIN WINDOW": the type of the animal, and how it moves

constexpr int TYPE = 10;          // slot of the slider for the type of the animal
constexpr int FIRST_MOTION = 30;  // slot of the first button that lets the animal run, walk and so on
static constexpr struct {
    const char* caption;
    SDANT_motion_id motion;
} MOTIONS[] = {{"RUNNING", SDAN_RUN}, {"WALKING", SDAN_WALK}, {"FLYING", SDAN_FLY}, {"STANDING", SDAN_STAND}};

static void sdanwn_main_win_cb(int, int component) {
    if (component == TYPE) sdan_update_designer();
    if (component >= FIRST_MOTION)
        sdan_install_motion(sdan_designer_animal.animal, MOTIONS[component - FIRST_MOTION].motion);
}

static void sdanwn_create_main_win(WNT_win& win) {
    // Position and size, then the smallest and the largest size that the player can give the window.
    wn_set_window(win, "MAIN WINDOW", {20, 20, 510, 280}, {80, 120}, {510, 400});
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 440, 360}, WN_FRAMED, sdanwn_main_win_cb);
    // Sliders: slot, caption, x, y, width, variable, minimum, maximum, step.
    wn_add_slider(p, 0, "Y Rotation Angle", 120, 20, 180, &sdan_view_y_angle, 0, MT_TURN, 1);
    wn_add_slider(p, 1, "X Rotation Angle", 320, 20, 180, &sdan_view_x_angle, 0, MT_TURN, 1);
    wn_add_slider(p, TYPE, "Animal Type", 320, 60, 180, &sdan_designer_type, 0, SDAN_TYPES - 1, 1);
    for (int i = 0; i < SDAN_MOTIONS; ++i)
        wn_add_button(p, FIRST_MOTION + i, MOTIONS[i].caption, 90, 60 + 30 * i, 100);
    // The x positions above are meant for the middles of the controls, not for their left ends.
    for (WNT_component& c : std::span(p.components, FIRST_MOTION + SDAN_MOTIONS)) c.anchor = WN_CENTRE;
}

// ---- the animation window

enum {  // slots of the controls
    NAME,
    SAVE,
    LOAD,
    ADD,
    NEXT = 5,
    FRAME = 10,
    FRAME_COUNT,
    PAIRING,
    RUN,
    EXPAND = 15,
    UNDO,
    EXPAND_TO,
    FIRST_ANGLE = 30,  // three slots for each joint: its x, y and z angle
};

static void store_frame() {
    sdan_edit_animation.frames[sdan_anim_frame] = sdan_edit_frame;
}

// `read` is sdan_load_animation, which replaces the animation, or sdan_add_animation, which appends the
// frames of the file to it.
static void read_file(int (*read)(const char* path, SDANT_animation& animation)) {
    const bool was_read =
        ds_check_result(sdan_check_animation_name(sdan_anim_name) ||
                        read(sdan_animation_path(sdan_anim_name).c_str(), sdan_edit_animation));
    if (was_read) show_frame();
}

static void copy_pose_to_next_frame() {
    if (sdan_anim_frame >= LAST_FRAME) return;
    ++sdan_anim_frame;
    store_frame();
}

// Spreads the present frames evenly over the number of frames that the player has chosen, and interpolates
// the angles between them. If that number is smaller, frames are lost.
static void add_frames_between() {
    const SDANT_animation& keys = sdan_undo_animation = sdan_edit_animation;
    can_undo = true;
    sdan_edit_animation.frame_count = sdan_expand_frames;
    sd_expand_key_frames(int32_t(keys.frame_count), keys.frames, int32_t(sdan_expand_frames),
                         sdan_edit_animation.frames);
    show_frame();
}

static void undo_added_frames() {
    if (!can_undo) return;
    sdan_edit_animation = sdan_undo_animation;
    show_frame();
}

static void sdanwn_anim_win_cb(int, int component) {
    if (component >= FIRST_ANGLE) return store_frame();
    switch (component) {
        case FRAME: show_frame(); break;
        case SAVE: ds_check_result(sdan_save_animation(sdan_anim_name, sdan_edit_animation)); break;
        case LOAD: read_file(sdan_load_animation); break;
        case ADD: read_file(sdan_add_animation); break;
        case NEXT: copy_pose_to_next_frame(); break;
        case EXPAND: add_frames_between(); break;
        case UNDO: undo_added_frames(); break;
    }
}

static void sdanwn_create_anim_win(WNT_win& win) {
    wn_set_window(win, "ANIMATION", {20, 50, 610, 240}, WN_LEAST_SIZE, {610, 600});
    win.rolled_up = 1;
    win.rolled_up_x = 20;
    win.rolled_up_y = 304;
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 550, 460}, WN_FRAMED, sdanwn_anim_win_cb);
    SDANT_animation& animation = sdan_edit_animation;
    wn_add_button(p, SAVE, "SAVE", 300, 20, 60);
    wn_add_button(p, LOAD, "LOAD", 380, 20, 60);
    wn_add_button(p, ADD, "ADD", 460, 20, 60);
    // "Pairing Offset": how many frames the left limb of a pair is ahead of the right limb
    wn_add_slider(p, FRAME_COUNT, "Max Iterations", 120, 60, 200, &animation.frame_count, 1, LAST_FRAME, 1);
    wn_add_slider(p, PAIRING, "Pairing Offset", 370, 60, 200, &animation.pairing_offset, 0, LAST_FRAME, 1);
    wn_add_button(p, NEXT, "NEXT", 180, 100, 60).each_press_counts = 1;
    wn_add_slider(p, FRAME, "ANIMATION SEQUENCE", 370, 100, 200, &sdan_anim_frame, 0, LAST_FRAME, 1);
    wn_add_slider(p, EXPAND_TO, "Expand Iterations", 120, 140, 200, &sdan_expand_frames, 0, LAST_FRAME, 1);
    wn_add_button(p, EXPAND, "EXPAND", 50, 180, 60);
    wn_add_button(p, UNDO, "UNDO", 130, 180, 60);
    for (int j = 0; j < SD_JOINTS; ++j) {
        SDT_joint_angles& joint = sdan_edit_frame.joints[j];
        const int slot = FIRST_ANGLE + 3 * j, y = 260 + 36 * j;
        wn_add_spin(p, slot, "X ANGLE", 120, y, 130, &joint.x, 0, MT_TURN, 1);
        wn_add_spin(p, slot + 1, "Y ANGLE", 270, y, 130, &joint.y, 0, MT_TURN, 1);
        wn_add_spin(p, slot + 2, "Z ANGLE", 420, y, 130, &joint.z, 0, MT_TURN, 1);
    }
    // The x positions above are meant for the middles of the controls. The next two controls are placed by
    // their left ends.
    for (WNT_component& c : std::span(p.components, FIRST_ANGLE + 3 * SD_JOINTS)) c.anchor = WN_CENTRE;
    wn_add_text_field(p, NAME, "ANIMATION NAME", 20, 20, sdan_anim_name, 30).anchor = WN_LEFT;
    wn_add_check_box(p, RUN, "RUN SEQUENCE", 10, 100, &sdan_run_sequence).anchor = WN_LEFT;
}

// ---- both windows

void sdan_create_windows() {
    sdan_designer_animal = {};
    sdan_edit_animation = {};
    sdan_edit_frame = {};
    sdan_designer_type = sdan_view_x_angle = sdan_view_y_angle = 0;
    sdan_anim_frame = sdan_expand_frames = 0;
    sdan_run_sequence = can_undo = false;
    sdan_anim_name[0] = 0;
    sdanwn_create_main_win(*(sdanwn_windows[0] = wn_new_window("sdanwn_main_win")));
    sdanwn_create_anim_win(*(sdanwn_windows[1] = wn_new_window("sdanwn_anim_win")));
    wn_link_windows(sdanwn_windows, 2);
}

void sdan_draw_design_win() {
    UT_TRACE("Start Drawing Options");
    ds_draw_window_table(sdanwn_windows);
}

bool sdan_get_user_input() {
    return wn_table_get_user_input(sdanwn_windows, 2);
}
