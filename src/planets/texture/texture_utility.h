// texture_utility.h: paints a finished texture from a template and a seed. Also holds the game's templates
// and sets up the texture slots for painted textures.
//
// The same template, size and seed always give the same picture.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "planets/texture/texture_generator.h"
#include "planets/texture/texture_noise.h"

constexpr int TX_LARGEST_EDGE = 1'024;  // greatest width and height of a painted picture

// ---- start-up
void txut_init();                 // calls the three functions below
void txut_init_painters();        // prepares the noise, and the generators with their images
void txut_create_painted_maps();  // prepares the texture slots for painted textures, in the sizes of the
                                  // settings
void txut_load_templates();

// ---- templates, one list for each kind of body. They don't change after start-up, and no list is empty.
struct TXT_template_list {
    const char* folder;
    int room;  // greatest number of templates
    int type;  // type that layer 1 must have (TXT_layer_type), -1 for any
    TXT_template* templates;
    int count;
    // Bodies choose at random among this many templates from the start of the list, which came with the game.
    // The templates after them were added by players; only system files can choose these.
    int random_choices = 0;
};
extern TXT_template_list tx_gas_planet_temp, tx_life_planet_temp, tx_desert_planet_temp, tx_rock_planet_temp,
    tx_planet_atmos_temp, tx_nebula_temp;
extern TXT_template tx_sun_temp[7];  // white, yellow, red, orange, green, blue, indigo

// Loads all templates of the list's folder. Logs an error for each invalid file. Puts a plain template in
// place of missing or invalid files that belong to the game, and into an empty list.
void txut_load_temp_files(TXT_template_list& list);

// ---- painting
// Paints a texture at its own size and sends it to the graphics device. If the record keeps its pixels, they
// are updated too.
void txut_create_text_map(const TXT_template& t, BMT_texture& texture, int32_t seed);
// Sends a picture of the texture's size to the graphics device, and makes all its pixels opaque.
void txut_send_picture(const uint32_t* picture, BMT_texture& texture);
// Sets up a generator to compute the noise of the template's layer 1 on a sphere: for the ground of solid
// planets and their finer textures. To get the noise in a direction, take the vector of length 1, and add 1
// to x, y and z.
void txut_set_temp_generator(const TXT_template& t, int32_t seed, TXT_generator& g, TXT_noise_table& table);

// ---- state of the texture designer. All textures are painted in its images, but its settings are restored.
extern TXT_generator
    tx_text_generators[1 + TX_LAYERS];  // 0: only its image is used, for the combined picture
extern TXT_blend tx_blend_steps[TX_STEPS];
extern TXT_template tx_work_temp;    // the template that is being edited
extern BMT_texture tx_temp_texture;  // temporary image for all effects and pictures

// Paints a picture of size x size pixels and returns it. The next picture overwrites it. Uses the images of
// the generators, but restores the settings of `generators` and `steps`.
const uint32_t* txut_generate_temp(const TXT_template& t, int size, int32_t seed,
                                   TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]);
// txut_generate_temp leaves pictures of another size in the designer's images. Before the designer uses its
// images again, it calls one of these: the first makes the changed images black, the second scales them from
// `size` to the designer's size.
void txut_clear_borrowed_images();
void txut_keep_borrowed_images(int size);
// Copy layers and blending steps from the designer's generators to a template (store) and back (load).
void txut_store_temp_layers(TXT_template& t, const TXT_generator generators[TX_LAYERS]);
void txut_load_temp_layers(const TXT_template& t, TXT_generator generators[TX_LAYERS]);
void txut_store_temp_blends(TXT_template& t, const TXT_blend steps[TX_STEPS]);
void txut_load_temp_blends(const TXT_template& t, TXT_blend steps[TX_STEPS]);
// Sets the size of the generator's image to edge x edge, and scales all settings that are measured in pixels.
void txut_rescale(TXT_generator& g, uint32_t edge);
// Save and load the designer's template file "textures/templates/temp_NAME.tmp". NAME is the name in
// tx_work_temp or in `t`. A loaded template gets this name and is scaled to the designer's size. If a file
// can't be saved or loaded, log an error and return 1, otherwise 0.
int txut_save_temp(const TXT_generator generators[TX_LAYERS], const TXT_blend steps[TX_STEPS]);
int txut_load_temp(TXT_template& t, TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]);
constexpr int TX_MAX_TEMP_FILES = 500;
std::vector<std::string> txut_list_temp_files();  // returns the names of the designer's templates

// ---- texture slots (device/picture/painted_slots.h)
// These set the width and height in the records of some slots. To apply the new size, call
// txut_create_texture_map for each slot afterwards.
void txut_set_design_text_size(int edge);      // images of the texture designer; only tests call this
void txut_set_planet_text_size(int edge);      // gas giants
void txut_set_sys_planet_text_size(int edge);  // solid planets and moons
void txut_set_near_planet_text_size(int edge);
void txut_set_nebula_text_size(int edge);
void txut_set_atmos_text_size(int edge);
void txut_set_sun_text_size(int edge);
void txut_set_surface_text_size(int edge);
void txut_set_preview_text_size(int edge);  // bodies that the windows of the galactic map show
// Makes the record an empty picture of this size, and frees its old picture.
void txut_create_texture_map(int width, int height, bool keep_pixels, bool make_texture,
                             BMT_texture& texture);
enum : bool { TX_NO_TEXTURE = false, TX_MAKE_TEXTURE = true };  // make_texture: on the graphics device, too

// ---- whole images
void txut_fill_image(BMT_texture& image, uint32_t colour);
// Copies the pixels of one image to another, as many as the smaller image has.
void txut_copy_image(BMT_texture& target, const BMT_texture& source);
// Returns 0 if x is below `low`, 1 if it is at least `high`, and a value that rises smoothly in between.
double txut_smooth_step(double low, double high, double x);
double txut_wrap_unit(double a, double b);  // returns the remainder of a / b, which is never negative
// These change each colour channel of each pixel.
void txut_smooth_step_image(TXT_generator& g);  // by txut_smooth_step, from low_step to high_step
void txut_threshold_image(TXT_generator& g);    // below low_step: to 0; above high_step: to 255
// Only tests and tools call these two. The first sets channels of 255 to 0, the second brings all channels
// into a range, where 0 stands for 0 and 1 for 255.
void txut_wrap_image_colours(TXT_generator& g);
void txut_clamp_image(BMT_texture& image, double low, double high);
