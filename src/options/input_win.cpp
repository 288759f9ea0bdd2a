// input_win.cpp: the window INPUT OPTIONS: control method, mouse, joystick and force feedback.
#include <cstdio>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/force_feedback.h"
#include "options/options_local.h"
#include "ui/language.h"

static constexpr int METHODS = OP_JOYSTICK_PITCH_ROLL_YAW + 1, MOUSE_METHODS = OP_MOUSE_SCROLLING + 1;
static constexpr int FIRST_METHOD_TEXT = 170, DEVICES_TEXT = 180;  // indices in ln_general_texts

// Indices of the controls in the main pane and, for SAVE, in the pane with the buttons
enum {
    METHOD_LIST = 10,
    METHOD_NAME = 12,
    SAVE = 20,
    WHEEL_POV = 44,  // this and the next two: check boxes for what the mouse wheel does
    WHEEL_THROTTLE,
    WHEEL_ROLL_YAW,
    JOYSTICK_DEAD_ZONE = 50,
    FIRST_FORCE = 80,
    LAST_FORCE = 84,
};
enum { MAIN_PANE, DEVICES_PANE, BUTTON_PANE };

static WNT_pane* main_pane;
static WNT_row method_rows[METHODS];
// The check boxes for what the wheel does: only one of them is 1.
static int32_t op_wheel_pov, op_wheel_throttle, op_wheel_roll_yaw;
static char devices[1'500];      // text that lists the joysticks
static uint32_t listed_changes;  // the counter di_joysticks.changes when `devices` was written

void op_init_control_methods() {
    listed_changes = di_joysticks.changes;
    for (int i = 0; i < METHODS; ++i) {
        ut_copy_text(method_rows[i].text, sizeof method_rows[i].text,
                     ln_general_texts[FIRST_METHOD_TEXT + i]);
        method_rows[i].value = i;
    }
    // Without a joystick, the list leaves out the methods for joysticks. If the player has chosen such a
    // method earlier, the game keeps the method, and no row of the list is selected.
    const int count = di_joystick_ready ? METHODS : MOUSE_METHODS, method = op_input_options.control_method;
    wn_add_list(*main_pane, METHOD_LIST, 14, 44, 32, 6, method_rows, count, method < count ? method : -1);
    wn_set_caption(main_pane->components[METHOD_NAME], method_rows[method].text);

    snprintf(devices, sizeof devices, "\n\n%s\n", ln_general_texts[DEVICES_TEXT]);
    for (int i = 0; i < di_joysticks.count; ++i)
        ut_append_text(devices, sizeof devices, "\n %-40.40s -> Type %x", di_joysticks.device[i].name,
                       di_joysticks.device[i].type);
}

void op_update_input_devices() {
    if (listed_changes != di_joysticks.changes) op_init_control_methods();
}

static void set_wheel_boxes() {
    op_wheel_pov = op_input_options.wheel_use == OP_WHEEL_VIEW;
    op_wheel_throttle = op_input_options.wheel_use == OP_WHEEL_THROTTLE;
    op_wheel_roll_yaw = op_input_options.wheel_use == OP_WHEEL_ROLL_YAW;
}

// When the player changes from the mouse to a joystick that can't be twisted, the sensitivity for twisting
// becomes 0.
static void choose_method(int method) {
    int32_t& current = op_input_options.control_method;
    if (method < 0) return;  // no row of the list is selected
    if (method != current && current < MOUSE_METHODS && method >= MOUSE_METHODS &&
        !(di_joystick_state.parts & DI_TWIST))
        op_input_options.twist_sensitivity = 0;
    current = method;
    wn_set_caption(main_pane->components[METHOD_NAME], method_rows[method].text);
}

static void op_input_win_cb(int pane, int component) {
    choose_method(main_pane->components[METHOD_LIST].selected);  // the player may have chosen another
    // The check boxes stand in the order of OP_WHEEL_VIEW, OP_WHEEL_THROTTLE and OP_WHEEL_ROLL_YAW.
    if (pane == MAIN_PANE && component >= WHEEL_POV && component <= WHEEL_ROLL_YAW)
        op_input_options.wheel_use = component - WHEEL_POV;
    set_wheel_boxes();
    // A new dead zone must be applied. The forces that the joystick is playing (spring and friction) keep
    // their old strength, so they are created again.
    // The slider "Twist Dead Zone" isn't among these controls: its new value is applied with the next change
    // of one of them, or at the next start.
    if (pane == MAIN_PANE &&
        ((component >= FIRST_FORCE && component <= LAST_FORCE) || component == JOYSTICK_DEAD_ZONE)) {
        di_set_joystick_param();
        ff_stop_conditions();
        ff_release_conditions();
        ff_recreate_conditions();
        ff_start_conditions();
    }
    if (pane == BUTTON_PANE && component == SAVE)
        op_check_save(ut_save_file("user/input.sav", &op_input_options, sizeof op_input_options));
}

void op_create_input_window() {
    WNT_win& win = *op_input_win;
    OPT_input_options& o = op_input_options;
    wn_set_window(win, "INPUT OPTIONS", {20, 20, 730, 540}, WN_LEAST_SIZE);

    main_pane = &wn_add_components(win, MAIN_PANE, {20, 120, 670, 340}, WN_FRAMED, op_input_win_cb);
    WNT_pane& p = *main_pane;
    wn_add_label(p, 11, "Control Method : ", 10, 8);
    wn_add_label(p, METHOD_NAME, "", 10, wn_char_height + 8);
    wn_add_text(win, DEVICES_PANE, {20, 20, 670, 80}, WN_FRAMED, devices);

    wn_add_check_box(p, 30, "Invert Pitch         ", 275, 40, &o.invert_pitch);
    wn_add_check_box(p, 31, "Invert Yaw           ", 275, 60, &o.invert_yaw);
    wn_add_check_box(p, 32, "Invert Roll          ", 275, 80, &o.invert_roll);
    wn_add_check_box(p, 33, "Atmosphere Auto-right", 275, 100, &o.atmosphere_auto_right);
    wn_add_slider(p, 34, "Velocity vs.Turn Rate", 465, 40, 180, &o.speed_turn_rate, 1, 100, 0);
    wn_add_frame(p, 39, "GENERAL SETTINGS", 30, 39);

    wn_add_slider(p, 40, "Dead Zone", 20, 165, 210, &o.mouse_dead_zone, 1, 100, 1);
    wn_add_slider(p, 41, "Sensitivity", 20, 205, 210, &o.mouse_sensitivity, 1, 100, 1);
    wn_add_slider(p, 42, "Wheel Sensitivity: 0=Disable", 20, 245, 210, &o.wheel_sensitivity, 0, 100, 1);
    wn_add_slider(p, 43, "Double Click Speed ( ms)", 20, 285, 210, &o.double_click_time, 100, 2'000, 1);
    set_wheel_boxes();
    wn_add_check_box(p, WHEEL_POV, "Wheel Controls POV        ", 20, 365, &op_wheel_pov);
    wn_add_check_box(p, WHEEL_THROTTLE, "Wheel Controls Throttle   ", 20, 385, &op_wheel_throttle);
    wn_add_check_box(p, WHEEL_ROLL_YAW, "Wheel Controls Roll/Yaw   ", 20, 405, &op_wheel_roll_yaw);
    wn_add_check_box(p, 47, "Invert Mouse Wheel        ", 20, 345, &o.invert_wheel);
    wn_add_check_box(p, 48, "Control via Right Click   ", 20, 325, &o.right_click_control);
    wn_add_frame(p, 49, "MOUSE CONTROL", 40, 49);

    wn_add_slider(p, JOYSTICK_DEAD_ZONE, "Dead Zone", 275, 165, 180, &o.joystick_dead_zone, 1, 100, 1);
    wn_add_slider(p, 51, "Twist Dead Zone", 465, 165, 180, &o.twist_dead_zone, 1, 100, 1);
    wn_add_slider(p, 52, "Sensitivity", 275, 205, 180, &o.joystick_sensitivity, 1, 100, 1);
    wn_add_slider(p, 53, "Twist Sensitivity: 0=None", 465, 205, 180, &o.twist_sensitivity, 0, 100, 1);
    wn_add_check_box(p, 54, "Use Joystick Throttle ", 275, 245, &o.joystick_throttle);
    wn_add_check_box(p, 55, "Invert Throttle       ", 275, 265, &o.invert_throttle);
    wn_add_slider(p, 65, "POV Sensitivity: 0=Disable", 465, 245, 180, &o.pov_sensitivity, 0, 10, 1);
    wn_add_frame(p, 69, "JOYSTICK CONTROL", 50, 69);

    wn_add_slider(p, FIRST_FORCE, "Overall Force", 275, 330, 180, &o.overall_force, 1, 100, 0);
    wn_add_slider(p, 81, "Spring Strength", 275, 370, 180, &o.spring, 0, 100, 1);
    wn_add_slider(p, 82, "Friction Strength", 275, 410, 180, &o.friction, 0, 100, 1);
    wn_add_check_box(p, 83, "REFRESH CONDITIONS     ", 275, 460, &o.refresh_conditions);
    wn_add_check_box(p, 90, "GUN FIRE EFFECT   ", 482, 330, &o.gun_force);
    wn_add_check_box(p, 91, "EXPLOSION EFFECT  ", 482, 350, &o.explosion_force);
    wn_add_check_box(p, 92, "HIT EFFECT        ", 482, 370, &o.hit_force);
    wn_add_check_box(p, 93, "COLLISION EFFECT  ", 482, 390, &o.collision_force);
    wn_add_frame(p, 79, "FORCE FEEDBACK", 80, 94);

    WNT_pane& buttons = wn_add_components(win, BUTTON_PANE, {20, 460, 600, 60}, WN_BARE, op_input_win_cb);
    wn_add_button(buttons, SAVE, "SAVE", 15, 20, 100);
}
