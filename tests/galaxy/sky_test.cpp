// The lists of near stars and of stars at the border of human space, and the sky as it looks from a star.
#include "galaxy/sky.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "galaxy/galaxy.h"
#include "galaxy/galaxy_db.h"
#include "mesh/poly_def.h"
#include "scenes/galaxy.h"
#include "support/files.h"
#include "support/own_folder.h"

// Returns the index of the star with this Hipparcos number.
static int star_of(int hip) {
    return gldb_find_hip_id(hip);
}
constexpr int SIRIUS = 32349;  // Hipparcos number

// gl_sort_near_stars writes each star's distance from the given star, in parsecs, into the field `parallax`.
TEST(sky, near_stars_are_sorted_by_distance) {
    scene_start_galaxy();
    gl_sort_near_stars(star_of(SIRIUS));
    EXPECT_EQ(gl_near_index[0], star_of(SIRIUS));
    EXPECT_TRUE(std::is_sorted(gl_near_index, gl_near_index + gl_star_count, [](int a, int b) {
        return gl_galaxy_db[a].parallax < gl_galaxy_db[b].parallax;
    }));
    EXPECT_NEAR(gl_galaxy_db[gl_sol_index].parallax, 2.64, 0.01);
}

// The list holds all stars within 8 parsecs of certain stars that mark the border of human space. Many stars
// are near several of these.
TEST(sky, border_systems_are_listed_once) {
    constexpr int FIRST_MARK = 60866;  // Hipparcos number of the first star that marks the border
    scene_start_galaxy();
    gl_create_border_stars();
    const std::set<int> border(gl_border_index, gl_border_index + gl_border_count);
    EXPECT_EQ(border.size(), size_t(gl_border_count)) << "a star is listed twice";
    EXPECT_TRUE(border.count(star_of(FIRST_MARK)));
    EXPECT_LE(gldb_det_star_distance(gl_border_index[0], star_of(FIRST_MARK)), 8)
        << "the order has changed, although contracts choose stars by their position in this list";
}

// Stars are points at a distance of 1,000. Their directions must follow from right ascension and declination.
TEST(sky, the_sky_of_sol_shows_stars_in_their_catalogue_directions) {
    scene_start_galaxy();
    gl_create_distant_stars(gl_sol_index);
    // One model shows 1,164 bright stars as triangles, with three vertices each. The other shows 3,492 faint
    // stars as points. So both models have 3,492 vertices.
    for (const uint16_t row : {gl_bright_sky_row, gl_faint_sky_row})
        EXPECT_EQ(sp_find_model(row)->vertex_count, 3'492);
    EXPECT_EQ(gl_bright_stars[0].star, star_of(SIRIUS));
    for (int i = 0; i < GL_BRIGHT_STARS; ++i) {
        const GLT_bright_star& bright = gl_bright_stars[i];
        const GLT_galaxy_db& star = gl_galaxy_db[bright.star];
        ASSERT_NE(bright.star, gl_sol_index) << "Sol must not be in its own sky";
        const double dc = star.dc * MT_PI / 180, ra = star.ra * MT_PI / 12;
        ASSERT_NEAR(bright.point.x, 1'000 * cos(dc) * cos(ra), 0.1) << star.hip;
        ASSERT_NEAR(bright.point.y, 1'000 * cos(dc) * sin(ra), 0.1) << star.hip;
        ASSERT_NEAR(bright.point.z, 1'000 * sin(dc), 0.1) << star.hip;
    }
    // Seen from the aliens' home star, Sol has a magnitude of 8.2.
    gl_create_distant_stars(gl_hip_index[GL_ALIEN_HOME_HIP]);
    EXPECT_NEAR(gl_galaxy_db[gl_sol_index].app_mag, 8.2, 0.2);
}

// The star table lists three stars that stand at the same position. One of them is the aliens' home star,
// because the game doesn't start without it. The game adds Sol. So the galaxy has only four stars, although
// the sky could show thousands.
TEST(sky, a_sky_of_few_stars_leaves_out_stars_at_the_viewpoint) {
    const Own_folder folder;
    // Returns a line of the star table. `place` fills the columns with position, distance and brightness. The
    // star has no designation (ffff) and the spectral class G2V (47 02 05).
    const auto line = [](int hip, const char* place) {
        char text[200];
        snprintf(text, sizeof text, "%6d                   ffff ffff ffff ffff 47 02 05 %s A%d\n", hip, place,
                 hip);
        return std::string(text);
    };
    const char* const same = "00 00 00.0  +00 00 00.0  100.00   1.00";
    write_text("galaxy/gal_db.txt", "HIP\n" + line(GL_ALIEN_HOME_HIP, same) + line(5, same) + line(6, same));
    mt_init_tables();
    in_create_poly_defs();
    gl_init();
    EXPECT_EQ(gl_star_count, 4);
    for (const int star : {gl_sol_index, star_of(5)}) {
        gl_create_distant_stars(star);
        const INT_d3d_poly_def& model = *sp_find_model(gl_bright_sky_row);
        // All stars except Sol are at the same position. So only Sol can be seen from there.
        const int visible_stars = star == gl_sol_index ? 3 : 1;
        EXPECT_EQ(model.index_count, 3 * visible_stars) << "a triangle for each star";
        for (int i = 0; i < model.index_count; ++i) EXPECT_TRUE(std::isfinite(model.vertices[i].x));
    }
    gl_star_count = 0;
}
