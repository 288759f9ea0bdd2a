// Tests the 3D letters of the title screen.
#include "frame/init.h"
#include "screens/title.h"
#include "support/picture.h"
#include "support/stage.h"

struct title_words : Stage {
    static void SetUpTestSuite() { play("screen 1024 768"); }
    static void TearDownTestSuite() { in_shut_down(); }
};

TEST_F(title_words, the_letters_of_the_games_name_end_up_as_one_word) {
    play("new");
    for (int i = 0; i < 200 && scin_phase == SCIN_NAME; ++i) play("frames 1");  // until the name has risen
    // Draws only the words of the title screen, on a black picture without ships and stars.
    d3d_clear_picture(0);
    scin_run_title();
    // The name stands in the upper sixth of the picture.
    const int width = d3d_screen_width, height = d3d_screen_height / 6;
    const std::vector<uint32_t> pixels = picture_part(0, 0, width, height);
    std::vector<int> columns;  // the columns of pixels in which there is a letter
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (pixels[size_t(y * width + x)]) {
                columns.push_back(x);
                break;
            }
    ASSERT_FALSE(columns.empty());
    int widest_gap = 0;  // pixels between two letters
    for (size_t i = 1; i < columns.size(); ++i)
        widest_gap = std::max(widest_gap, columns[i] - columns[i - 1]);
    const int word_width = columns.back() - columns.front();
    EXPECT_LT(widest_gap, word_width / 25) << "a letter isn't at its place yet";
}
