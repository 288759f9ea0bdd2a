// texture_utility.h: from a template and a seed to a finished picture; the templates that the game has; the
// slots of the texture table that hold painted pictures.
//
// The same template, size and seed always give the same picture.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "planets/texture/texture_generator.h"
#include "planets/texture/texture_noise.h"

constexpr int TX_LARGEST_EDGE = 1'024;  // of any picture; painters have room for it

// At start-up; the same as the three below.
void txut_init();
void txut_init_painters();        // noise tables, the generators and their images
void txut_create_painted_maps();  // the other texture slots for painted pictures, at the player's sizes
void txut_load_templates();

// ---- templates, by the kind of body. Read-only after start-up; each list has at least one.
struct TXT_template_list {
    const char* folder;
    int room;
    int type;  // that layer 1 must have, -1 any
    TXT_template* templates;
    int count;
    int drawn = 0;  // the first of them: bodies draw from the game's own. A system file may name any
};
extern TXT_template_list tx_gas_planet_temp, tx_life_planet_temp, tx_desert_planet_temp, tx_rock_planet_temp,
    tx_planet_atmos_temp, tx_nebula_temp;
extern TXT_template tx_sun_temp[7];  // white, yellow, red, orange, green, blue, indigo

void txut_load_temp_files(TXT_template_list& list);

// ---- painting
// Paints the texture at its own width and sends it; texture.pixels, if it keeps them, hold the same picture.
void txut_create_text_map(const TXT_template& t, BMT_texture& texture, int32_t seed);
// Sends a painted picture of the texture's size to it. Pictures in memory have no alpha, textures are opaque.
void txut_send_picture(const uint32_t* picture, BMT_texture& texture);
// Sets a generator up to read or paint layer 1 as a sphere: the ground of solid planets, detail textures.
// The points to ask for are those of the unit sphere, plus 1 in x, y and z.
void txut_set_temp_generator(const TXT_template& t, int32_t seed, TXT_generator& g, TXT_noise_table& table);

// ---- the texture designer's state. Painting any texture borrows its images and leaves its settings alone.
extern TXT_generator tx_text_generators[1 + TX_LAYERS];  // 0 only lends the image of the result
extern TXT_blend tx_blend_steps[TX_STEPS];
extern TXT_template tx_work_temp;    // the template being edited
extern BMT_texture tx_temp_texture;  // scratch image of all painters

// Returns size x size pixels, which stay until the next picture is painted.
const uint32_t* txut_generate_temp(const TXT_template& t, int size, int32_t seed,
                                   TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]);
// The images that it has painted in are borrowed: they hold pictures of another size than the designer's. The
// designer clears them to black before it uses its images, or keeps them, brought from that size to its own.
void txut_clear_borrowed_images();
void txut_keep_borrowed_images(int size);
void txut_store_temp_layers(TXT_template& t, const TXT_generator generators[TX_LAYERS]);
void txut_load_temp_layers(const TXT_template& t, TXT_generator generators[TX_LAYERS]);
// Sizes in a template count pixels of its design; a picture of another size has as many more or fewer.
void txut_rescale(TXT_generator& g, uint32_t edge);
void txut_store_temp_blends(TXT_template& t, const TXT_blend steps[TX_STEPS]);
void txut_load_temp_blends(const TXT_template& t, TXT_blend steps[TX_STEPS]);
// "textures/templates/temp_NAME.tmp", by the name in tx_work_temp or t. 0, or 1 after logging.
// What is loaded takes the name of its file and the size of the designer.
int txut_save_temp(const TXT_generator generators[TX_LAYERS], const TXT_blend steps[TX_STEPS]);
int txut_load_temp(TXT_template& t, TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]);
constexpr int TX_MAX_TEMP_FILES = 500;
std::vector<std::string> txut_list_temp_files();  // their names

// ---- texture slots (device/picture/painted_slots.h)
// Each sets the recorded edge of its slots; txut_create_texture_map then makes them anew.
void txut_set_design_text_size(int edge);      // the designer's images; only tests call this
void txut_set_planet_text_size(int edge);      // gas giants
void txut_set_sys_planet_text_size(int edge);  // the other bodies of the system
void txut_set_near_planet_text_size(int edge);
void txut_set_nebula_text_size(int edge);
void txut_set_atmos_text_size(int edge);
void txut_set_sun_text_size(int edge);
void txut_set_surface_text_size(int edge);
void txut_set_preview_text_size(int edge);  // all that the galaxy windows show
// An empty picture of that size in the record; what it held is released.
void txut_create_texture_map(int width, int height, bool keep_pixels, bool make_texture,
                             BMT_texture& texture);

// ---- whole images
void txut_fill_image(BMT_texture& image, uint32_t colour);
// As many pixels as the smaller one has.
void txut_copy_image(BMT_texture& target, const BMT_texture& source);
// 0 below low, 1 above high, a soft slope between.
double txut_smooth_step(double low, double high, double x);
double txut_wrap_unit(double a, double b);  // a modulo b, 0 or more
// These change every channel of every pixel.
void txut_smooth_step_image(TXT_generator& g);   // between the generator's low and high step
void txut_threshold_image(TXT_generator& g);     // below the low step 0, above the high one full
void txut_wrap_image_colours(TXT_generator& g);  // full ones become 0; only tests call this
// Limits every channel to these shares of a full one. Only tools call this.
void txut_clamp_image(BMT_texture& image, double low, double high);
