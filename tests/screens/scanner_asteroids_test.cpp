// The scanner's list of asteroids, in Saturn's ring.
#include "player/target.h"
#include "scenes/controls.h"
#include "screens/scanner/scanner.h"
#include "screens/scanner/scanner_lists.h"
#include "screens/screen_win.h"
#include "support/ring.h"

struct scanner_asteroids : In_ring {
    // Controls of the scanner's window
    static constexpr int LIST = 10, BY_COMPOSITION = 22, ASTEROIDS_TAB = 42;
    void SetUp() override {
        In_ring::SetUp();
        player().equipment[HWSH_ASTEROID_ANALYSER] = 1;
        scwn_ship_win->hidden = 0;
        scene_run_frames(1);
        ASSERT_TRUE(scene_press_control(*scwn_ship_win, 0, ASTEROIDS_TAB));
    }
    static FRRGT_asteroid& in_row(int row) {
        return *frrg_scan_asteroids[size_t(lr_rows[row].value)].asteroid;
    }
};

TEST_F(scanner_asteroids, the_selected_asteroid_stays_the_target_until_it_is_destroyed) {
    ASSERT_EQ(lr_row_count, 44);  // the asteroids within the scanner's range at this place
    EXPECT_EQ(tg_find_target_asteroid(), &nearest());
    ASSERT_TRUE(scene_set_control(*scwn_ship_win, 0, LIST, 3));
    const FRRGT_identity chosen = frrg_det_identity(in_row(3));

    ASSERT_TRUE(scene_press_control(*scwn_ship_win, 0, BY_COMPOSITION));
    // Sorted by composition, asteroids that consist mostly of ferrous material come last.
    EXPECT_LT(in_row(0).composition[FRRG_FERROUS], 50);
    EXPECT_GE(in_row(lr_row_count - 1).composition[FRRG_FERROUS], 50);
    // From time to time the game creates all asteroids again, and stores them in a different order. Waits
    // until it has done so: the target must still be the same asteroid.
    scene_stay_in_ring(*saturn, start);
    ASSERT_TRUE(tg_find_target_asteroid());
    EXPECT_EQ(frrg_det_identity(*tg_find_target_asteroid()), chosen);

    frrg_destroy_asteroid(*tg_find_target_asteroid());
    scene_run_frames(2);
    EXPECT_EQ(lr_row_count, 43);
    EXPECT_EQ(tg_find_target_asteroid(), &in_row(0));
}
