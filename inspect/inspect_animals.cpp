// inspect_animals.cpp: commands that show the animals of a planet: their sizes, their poses, where their
// parts are in each frame, and herds.
#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "device/picture/shader_lib.h"
#include "inspect.h"
#include "life/animals/animation.h"
#include "life/animals/herds.h"
#include "life/animals/render_animal.h"
#include "render/projection.h"
#include "scenes/game.h"
#include "scenes/herds.h"
#include "sheet.h"
#include "ui/render_dd.h"

namespace {

constexpr int POSES = 5;    // pictures of each animal, side by side
constexpr int CELL = 190;   // width and height of a picture, in pixels
constexpr int PER_ROW = 2;  // animals in a row of the sheet

void start(bool with_picture) {
    d3d_no_window = !with_picture;
    start_picture(PER_ROW * POSES * CELL, (SDAN_PLANET_ANIMALS + PER_ROW - 1) / PER_ROW * CELL);
    sh_load_shaders();
    sdan_init();
}

// The first two arguments are HIP and BODY. `number` says which of the planet's animals to create. The next
// call overwrites the returned record.
SDANT_animal_design& create(const Arguments& arguments, int number) {
    static SDANT_animal_design design;
    sdan_create_planet_animal(int32_t(atoll(arguments[0].c_str())), atoi(arguments[1].c_str()), number,
                              design);
    return design;
}

// Returns how far from the camera the animal must be, so that its picture has room for all its movements.
float det_distance(SDANT_animal& animal, uint8_t motion) {
    const RNANT_extent extent = rnan_det_animal_extent(animal, motion);
    const double height_above = -extent.top;  // y points down, so extent.top is a negative number
    const double half_height = std::max({1.05 * extent.radius, 1.2 * extent.bottom, 1.2 * height_above});
    return float(half_height / tan(HALF_FIELD));
}

// `turn` is the angle by which the animal is turned about its vertical axis, in thousandths of a degree.
void draw_animal(SDANT_animal& animal, float distance, int32_t turn, const D3DT_view_port& cell) {
    // Tips the animal by 10 degrees, or 25 in flight, so that it is seen from above.
    int32_t x = sdan_is_flier(animal) ? 335'000 : 350'000, y = 0, z = 0;
    mt_combine_rotations(0, turn, 0, x, y, z);
    set_cell_view(cell);
    rnan_render_animal(animal, {0, 0, distance}, RN_FINEST, x, y, z);
}

// Draws the animal standing, and in four frames of its run or flight.
void draw_poses(SDANT_animal& animal, int number) {
    const int left = number % PER_ROW * POSES * CELL, top = number / PER_ROW * CELL;
    const bool flier = sdan_is_flier(animal);
    const uint8_t motion = flier ? SDAN_FLY : SDAN_RUN;
    const float distance = det_distance(animal, motion);
    sdan_install_motion(animal, motion);
    const uint32_t cycle = sdan_det_cycle_frames(animal);          // frames after which the motion repeats
    constexpr int32_t OBLIQUE = 135'000, FROM_THE_SIDE = 100'000;  // thousandths of a degree
    d3d_set_render_state(D3D_AMBIENT, 0x707070);

    sdan_pose_animal({&animal, uint8_t(number), SDAN_STAND, 0});
    draw_animal(animal, distance, OBLIQUE, {left, top, CELL, CELL});
    for (int i = 1; i < POSES; ++i) {
        const auto frame = uint16_t(i * cycle / (POSES - 1));
        sdan_pose_animal({&animal, uint8_t(number), motion, frame});
        draw_animal(animal, distance, flier ? OBLIQUE : FROM_THE_SIDE, {left + i * CELL, top, CELL, CELL});
    }
    rndd_draw_text(std::to_string(number).c_str(), 0xd0d8e0, left + 4, top + 4);
}

}  // namespace

// animals HIP BODY [FILE.png]: prints a line for each animal of the planet: number, type, texture slot,
// number of parts, length of the body, standing height, and the next random number. If this random number
// differs from what an older version of the game has printed, the game now creates the animal in another way.
int inspect_animals(const Arguments& arguments) {
    const bool picture = arguments.size() > 2;
    start(picture);
    for (int number = 0; number < SDAN_PLANET_ANIMALS; ++number) {
        SDANT_animal_design& design = create(arguments, number);
        SDANT_animal& animal = design.animal;
        printf("%d\t%d\t%d\t%d\t%.2f\t%.2f\t%d\n", number, animal.type, design.texture, animal.part_count,
               design.body.length, sdan_standing_height(animal), mt_random());
        if (picture) draw_poses(animal, number);
    }
    return picture ? save_picture(arguments[2]) : 0;
}

// gaits HIP BODY: prints where each part of each animal of the planet is in each frame: animal, motion,
// frame, part, type of the part, x, y, z.
int inspect_gaits(const Arguments& arguments) {
    constexpr bool WITH_PICTURE = false;
    start(WITH_PICTURE);
    for (int number = 0; number < SDAN_PLANET_ANIMALS; ++number) {
        SDANT_animal& animal = create(arguments, number).animal;
        for (uint8_t motion = SDAN_STAND; motion < SDAN_MOTIONS; ++motion) {
            sdan_install_motion(animal, motion);
            for (uint16_t frame = 0; frame < sdan_det_cycle_frames(animal); ++frame) {
                sdan_apply_animation_frame(animal, frame);
                for (int i = 0; i < animal.part_count; ++i) {
                    SDT_component& part = animal.parts[i];
                    rnan_place_animal_comps(animal, part);
                    const MTT_vector& at = part.world_position;
                    printf("%d\t%d\t%d\t%d\t%d\t%.3f\t%.3f\t%.3f\n", number, motion, frame, i, part.type,
                           at.x, at.y, at.z);
                }
            }
        }
    }
    return 0;
}

// herd HIP BODY LAT LON HEIGHT FILE.png: draws the animals that stand at a place, seen from this height above
// the ground. Prints how many animals there are, how many of them are awake (near enough to move) and how
// many visible, the draw calls and triangles for them, and the milliseconds for the whole picture.
int inspect_herd(const Arguments& arguments) {
    scene_start_game();
    enter_ground(arguments);
    scene_view_herds(read_ground_place(arguments, 2), atof(arguments[4].c_str()));
    const double milliseconds = time_ground_frame();
    const int result = save_picture(arguments[5]);

    const D3DT_counts before = d3d_counts;
    fran_render_animal();  // draws only the animals, to count their triangles
    printf("%d\t%d\t%d\t%u\t%u\t%.1f\n", fran_active.count, fran_counts.awake, fran_counts.visible,
           d3d_counts.draws - before.draws, d3d_counts.triangles - before.triangles, milliseconds);
    return result;
}
