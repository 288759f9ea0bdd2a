// The diagnostics: a report on the computer and the state of the game, and the window that shows it.
#include "options/diagnostics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>
#include <memory>

#include "galaxy/population.h"
#include "mesh/poly_def.h"
#include "options/options_win.h"
#include "scenes/controls.h"
#include "scenes/options.h"
#include "support/files.h"
#include "support/own_game.h"

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

struct diagnostics : testing::Test {
    static inline std::unique_ptr<Own_game> game;
    static void SetUpTestSuite() {
        d3d_no_window = true;
        game = std::make_unique<Own_game>();
        scene_run_frames(3);
    }
    static void TearDownTestSuite() { game.reset(); }
};

// Returns how often `part` occurs in the text.
static int count_in(const std::string& text, const std::string& part) {
    int count = 0;
    for (size_t at = 0; (at = text.find(part, at)) != std::string::npos; ++at) ++count;
    return count;
}

TEST_F(diagnostics, reports_on_the_computer) {
    scene_open_options("diagnostics");
    EXPECT_THAT(op_report, ContainsRegex("\nFile System            [a-z0-9]"));
    EXPECT_THAT(op_report, ContainsRegex("\nTOTAL MEMORY           [0-9]{9}"));
}

// The report has a line for each role of ships (trader, police and so on): how many there are now, and how
// many there were when the player arrived. For pirates, alien raiders, police and navies, a third number says
// how many the system should have.
TEST_F(diagnostics, reports_how_many_ships_the_system_has) {
    scene_open_options("diagnostics");
    EXPECT_THAT(op_report, ContainsRegex("\nALIEN ARMED SERVICES SHIPS     [0-9]{4} [0-9]{4} [0-9]{4}\n"));
    // The number of ships for sale now, and at the player's arrival: nobody has bought one since.
    const int count = int(sl_sys_ship_counts[HWSH_ROLE_FOR_SALE]);
    char for_sale[80];
    snprintf(for_sale, sizeof for_sale, "\nFOR SALE SHIPS                 %04d %04d\n", count, count);
    EXPECT_THAT(op_report, HasSubstr(for_sale));
}

// The report calls models POLYGONS, and groups them by the number of vertices that they may have. For each
// group it shows this number, how many models exist, for how many there is room, and how many bytes this room
// takes.
TEST_F(diagnostics, reports_on_the_models) {
    scene_open_options("diagnostics");
    EXPECT_THAT(op_report,
                ContainsRegex("\nTINY POLYGONS          00150   [0-9]{4} -> Out of [0-9]{4}  [0-9]+\n"));
    EXPECT_THAT(op_report, ContainsRegex("\nHUGE POLYGONS          13000   000. -> Out of 0001"));
    int models = 0;
    for (int c = 1; c <= INT_CLASSES; ++c)
        for (int i = 0; i < in_poly_classes[c].records; ++i) models += in_poly_defs[c][i].vertex_count != 0;
    EXPECT_EQ(count_in(op_report, "-> Vert"), models) << "each model has a line with its vertices";
}

TEST_F(diagnostics, buttons_clear_the_measured_times_and_write_a_dump) {
    WNT_win& win = *scene_open_options("diagnostics");
    constexpr const char *REFRESH = "0:1", *CLEAR = "0:2", *DUMP = "0:3";  // the buttons
    const char* timed = "sx_sound_fx";  // a function whose time is measured
    EXPECT_THAT(op_report, HasSubstr(timed));
    scene_use_control(win, CLEAR);
    EXPECT_THAT(op_report, Not(HasSubstr(timed)));
    scene_use_control(win, REFRESH);  // the function `timed` has run again since CLEAR
    EXPECT_THAT(op_report, HasSubstr(timed));
    for (const int dumps : {1, 2}) {
        scene_use_control(win, DUMP);
        EXPECT_EQ(count_in(read_text("diag_dump_fl.txt"), "START DUMP>"), dumps);
    }
}

// Fills the pools of models with models that have long names. The report lists all models, and so gets longer
// than it has room for.
TEST_F(diagnostics, a_report_that_is_too_long_is_cut) {
    std::vector<INT_d3d_poly_def*> filled;
    for (int c = 1; c <= INT_CLASSES; ++c)
        for (int i = 0; i < in_poly_classes[c].records; ++i)
            if (!in_poly_defs[c][i].vertex_count) filled.push_back(&in_poly_defs[c][i]);
    for (INT_d3d_poly_def* model : filled) {
        model->vertex_count = 1;
        memset(model->name, 'x', sizeof model->name);
    }
    op_det_diagnostics(OP_WITH_LISTS);
    EXPECT_EQ(strlen(op_report), size_t(OP_REPORT_SIZE - 1));
    for (INT_d3d_poly_def* model : filled) model->vertex_count = 0;
}
