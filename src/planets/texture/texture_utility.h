// texture_utility.h: paints a finished texture from a template and a seed. Also holds the game's templates
// and sets up the texture slots for painted textures.
//
// A template always gives the same picture for the same size and seed.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "planets/texture/texture_generator.h"
#include "planets/texture/texture_noise.h"

constexpr int TX_LARGEST_EDGE = 1'024;  // greatest width and height of a painted picture

// ---- start-up
void txut_init();                 // calls the next three functions
void txut_init_painters();        // prepares the noise, and the generators that paint a texture's layers
void txut_create_painted_maps();  // sets the sizes of painted textures, as the player's settings say
void txut_load_templates();

// ---- texture templates: the settings from which textures are painted. There is a list for each kind of
// planet, one for air and one for nebulae. They don't change after start-up, and none of them is empty.
struct TXT_template_list {
    const char* folder;
    int room;  // greatest number of templates
    int type;  // type that layer 1 must have (TXT_layer_type), -1 for any
    TXT_template* templates;
    int count;
    // Number of templates that came with the game. They stand at the start of the list, and planets get one
    // of them at random. Players can add more templates, but only the file of a star system can choose these.
    int random_choices = 0;
};
extern TXT_template_list tx_gas_planet_temp, tx_life_planet_temp, tx_desert_planet_temp, tx_rock_planet_temp,
    tx_planet_atmos_temp, tx_nebula_temp;
extern TXT_template tx_sun_temp[7];  // white, yellow, red, orange, green, blue, indigo

// Loads all templates of the list's folder. Logs an error for each invalid file. If one of the game's own
// templates can't be loaded, a plain template replaces it. If nothing can be loaded, the list gets one plain
// template.
void txut_load_temp_files(TXT_template_list& list);

// ---- painting
// Paints a texture at its own size (texture.width) and sends it to the graphics device. If the texture also
// keeps a copy of its pixels in main memory, updates this copy. Restarts the random generator.
void txut_create_text_map(const TXT_template& t, BMT_texture& texture, int32_t seed);
// Sends a picture of the texture's size to the graphics device, and makes all its pixels opaque.
void txut_send_picture(const uint32_t* picture, BMT_texture& texture);
// Sets up the generator `g` to compute the noise of layer 1 of the template `t` on a sphere: for the ground
// of solid planets, and for their detailed textures. For the direction (x, y, z) from the planet's centre, a
// vector of length 1, read the noise at (x + 1, y + 1, z + 1): coordinates must not be negative.
void txut_set_temp_generator(const TXT_template& t, int32_t seed, TXT_generator& g, TXT_noise_table& table);

// ---- the texture designer, a window in which the player edits templates. The game paints its own textures
// with the designer's generators and images, too. Afterwards it restores the designer's settings, but not the
// pictures in these images.

// The generators 1 to 4 paint the four layers. Of generator 0, only the image is used: the layers are
// combined there.
extern TXT_generator tx_text_generators[1 + TX_LAYERS];
extern TXT_blend tx_blend_steps[TX_STEPS];
extern TXT_template tx_work_temp;    // the template that is being edited in the texture designer
extern BMT_texture tx_temp_texture;  // scratch image, overwritten whenever a texture is painted

// Paints a template as a picture of size x size pixels. Returns the pixels, which are overwritten when the
// next picture is painted. Afterwards, `generators` and `steps` have their old settings again. Restarts the
// random generator.
const uint32_t* txut_generate_temp(const TXT_template& t, int size, int32_t seed,
                                   TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]);
// txut_generate_temp paints over images of the texture designer. Before the designer uses them again, it
// calls one of these functions. The first makes the images black that were painted over. The second scales
// the pictures painted there from size x size pixels to the size of the images.
void txut_clear_overwritten_images();
void txut_scale_overwritten_images(int size);
// These functions copy layers and blending steps from the texture designer to a template (store), or from a
// template to the texture designer (load).
void txut_store_temp_layers(TXT_template& t, const TXT_generator generators[TX_LAYERS]);
void txut_load_temp_layers(const TXT_template& t, TXT_generator generators[TX_LAYERS]);
void txut_store_temp_blends(TXT_template& t, const TXT_blend steps[TX_STEPS]);
void txut_load_temp_blends(const TXT_template& t, TXT_blend steps[TX_STEPS]);
// Sets the size of the generator's image to edge x edge, and scales all settings that are measured in pixels.
void txut_rescale(TXT_generator& g, uint32_t edge);
// These two functions save and load what the player edits in the texture designer, in the file
// "textures/templates/temp_NAME.tmp". NAME is tx_work_temp.name when saving, and t.name when loading. If the
// name, a setting or the file is bad, they log an error, return 1 and save or load nothing.
int txut_save_temp(const TXT_generator generators[TX_LAYERS], const TXT_blend steps[TX_STEPS]);
int txut_load_temp(TXT_template& t, TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]);
constexpr int TX_MAX_TEMP_FILES = 500;
std::vector<std::string> txut_list_temp_files();  // returns the NAME of each file temp_NAME.tmp

// ---- texture slots (device/picture/painted_slots.h)
// The next nine functions set the width and height in the records of some texture slots. If a slot already
// holds a picture, also call txut_create_texture_map for it.
void txut_set_design_text_size(int edge);       // images of the texture designer; only tests call this
void txut_set_planet_text_size(int edge);       // textures of gas giants
void txut_set_sys_planet_text_size(int edge);   // textures of solid planets and moons
void txut_set_near_planet_text_size(int edge);  // detailed textures of the two nearest solid planets
void txut_set_nebula_text_size(int edge);
void txut_set_atmos_text_size(int edge);
void txut_set_sun_text_size(int edge);
void txut_set_surface_text_size(int edge);
void txut_set_preview_text_size(int edge);  // textures of the bodies in the windows of the galactic map
// Deletes the texture's picture, and gives the texture this width and height. With keep_pixels, the texture
// gets memory for its pixels, so that the program can also read them. With make_texture, creates the texture
// on the graphics device immediately, and not when it is first painted.
void txut_create_texture_map(int width, int height, bool keep_pixels, bool make_texture,
                             BMT_texture& texture);
// Values for make_texture
enum : bool { TX_NO_TEXTURE = false, TX_MAKE_TEXTURE = true };

// ---- whole images
void txut_fill_image(BMT_texture& image, uint32_t colour);
// Copies the pixels of one image to another. If their sizes differ, copies as many as the smaller image has.
void txut_copy_image(BMT_texture& target, const BMT_texture& source);
// Returns 0 if x is below `low`, 1 if it is at least `high`, and a value that rises smoothly in between. If
// `high` is below `low`, the value jumps from 0 to 1 at `low`. (With mt_smooth_step it would fall.)
double txut_smooth_step(double low, double high, double x);
double txut_wrap_unit(double a, double b);  // returns the remainder of a / b, which is never negative
// These two functions change each colour channel of each pixel in the generator's image: channels below
// low_step become 0, and those above high_step 255. txut_threshold_image leaves the channels between these
// limits as they are; txut_smooth_step_image lets them rise smoothly from 0 to 255.
void txut_smooth_step_image(TXT_generator& g);
void txut_threshold_image(TXT_generator& g);
// ---- for tests and tools only. txut_wrap_image_colours sets channels of 255 to 0. txut_clamp_image limits
// all channels to the range from `low` to `high`, where 0 stands for a channel of 0, and 1 for 255.
void txut_wrap_image_colours(TXT_generator& g);
void txut_clamp_image(BMT_texture& image, double low, double high);
