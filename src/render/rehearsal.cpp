#include "render/rehearsal.h"

#include "device/picture/shader_lib.h"
#include "render/render.h"

namespace {
// The kinds of textures. The graphics driver compiles separate code for textures with and without mipmaps,
// and for textures whose width and height aren't powers of two. So each kind must be tried.
enum Picture {
    NO_PICTURE,
    SHEET,     // width and height are powers of two, no mipmaps
    SKIN,      // powers of two, with mipmaps
    PLATE,     // not powers of two, without mipmaps
    POSTER,    // not powers of two, with mipmaps
    PICTURES,  // number of these textures
};

struct Sampling {  // how a texture is read
    Picture picture;
    uint32_t filter, address;  // D3D_FILTER_* and D3D_ADDRESS_*
};
struct Blending {
    uint32_t source, destination;  // D3D_BLEND_*
};
// What drawing does with the depth buffer: ignores it, tests it, or tests and writes it.
enum Depth { IGNORED, TESTED, WRITTEN };

struct Draw {                  // one combination of shaders, blending and so on, with which the game draws
    SHT_shader vertex, pixel;  // the two shaders; FIXED stands for the standard shader
    uint32_t format;           // format of the vertices
    Depth depth;
    Blending blending;
    Sampling stages[3];  // the textures that the pixel shader reads
};
}  // namespace

// clang-format off
constexpr SHT_shader FIXED = SH_COUNT;
constexpr uint32_t MODEL = D3D_MODEL_FORMAT, LINE = D3D_LINE_FORMAT, LAND = D3D_LAND_FORMAT,
                   TINTED = D3D_TINTED_FORMAT, SPARK = D3D_PARTICLE_FORMAT, SEA = D3D_SEA_FORMAT;

constexpr Blending SOLID  = {D3D_BLEND_ONE,           D3D_BLEND_ZERO},
                   ADDED  = {D3D_BLEND_ONE,           D3D_BLEND_ONE},
                   SOFT   = {D3D_BLEND_ONE,           D3D_BLEND_INVERSE_SOURCE_COLOUR},
                   MURKY  = {D3D_BLEND_ONE,           D3D_BLEND_SOURCE_COLOUR},
                   HAZY   = {D3D_BLEND_ONE,           D3D_BLEND_INVERSE_SOURCE_ALPHA},
                   GLASSY = {D3D_BLEND_SOURCE_ALPHA,  D3D_BLEND_INVERSE_SOURCE_ALPHA},
                   SMOKY  = {D3D_BLEND_SOURCE_ALPHA,  D3D_BLEND_INVERSE_SOURCE_COLOUR},
                   FLASH  = {D3D_BLEND_SOURCE_ALPHA,  D3D_BLEND_ONE},
                   STARRY = {D3D_BLEND_SOURCE_COLOUR, D3D_BLEND_ONE};

constexpr Sampling SHEET_WRAP   = {SHEET,  D3D_FILTER_LINEAR,         D3D_ADDRESS_WRAP},
                   SHEET_MIRROR = {SHEET,  D3D_FILTER_LINEAR,         D3D_ADDRESS_MIRROR},
                   SHEET_CLAMP  = {SHEET,  D3D_FILTER_LINEAR,         D3D_ADDRESS_CLAMP},
                   SKIN_WRAP    = {SKIN,   D3D_FILTER_LINEAR,         D3D_ADDRESS_WRAP},
                   SKIN_MIRROR  = {SKIN,   D3D_FILTER_LINEAR,         D3D_ADDRESS_MIRROR},
                   SKIN_CLAMP   = {SKIN,   D3D_FILTER_LINEAR,         D3D_ADDRESS_CLAMP},
                   FAST_WRAP    = {SKIN,   D3D_FILTER_NEAREST_MIPMAP, D3D_ADDRESS_WRAP},
                   FAST_MIRROR  = {SKIN,   D3D_FILTER_NEAREST_MIPMAP, D3D_ADDRESS_MIRROR},
                   FAST_CLAMP   = {SKIN,   D3D_FILTER_NEAREST_MIPMAP, D3D_ADDRESS_CLAMP},
                   MARKS_WRAP   = {SKIN,   D3D_FILTER_POINT,          D3D_ADDRESS_WRAP},
                   MARKS_CLAMP  = {SKIN,   D3D_FILTER_POINT,          D3D_ADDRESS_CLAMP},
                   PLATE_CLAMP  = {PLATE,  D3D_FILTER_LINEAR,         D3D_ADDRESS_CLAMP},
                   POSTER_CLAMP = {POSTER, D3D_FILTER_NEAREST_MIPMAP, D3D_ADDRESS_CLAMP};

static constexpr Draw DRAWS[] = {
    // vertex        pixel              format  depth    blend   textures          what is drawn so

    // Shaders and states for the sky and bodies
    {FIXED,          FIXED,             MODEL,  IGNORED, SOLID,  {SHEET_WRAP}},    // nebula
    {FIXED,          FIXED,             MODEL,  IGNORED, ADDED,  {SHEET_WRAP}},    // faint stars
    {SH_STAR_VS,     FIXED,             MODEL,  IGNORED, ADDED,  {SKIN_WRAP}},     // bright stars
    {FIXED,          FIXED,             MODEL,  WRITTEN, SOLID,  {SKIN_WRAP}},     // sun
    {FIXED,          FIXED,             MODEL,  TESTED,  ADDED,  {SKIN_WRAP}},     // corona of the sun
    {FIXED,          SH_SUN_GLOW_PS,    MODEL,  IGNORED, ADDED,  {}},              // glow of the sun
    {SH_PLANET_VS,   SH_PLANET_PS,      MODEL,  WRITTEN, GLASSY, {SKIN_WRAP}},     // planets
    {SH_PLANET_VS,   SH_PLANET_PS,      MODEL,  TESTED,  GLASSY, {SKIN_WRAP}},     // the local planet
    {FIXED,          SH_AIR_PS,         MODEL,  TESTED,  HAZY,   {SKIN_WRAP}},     // air of planets
    {FIXED,          SH_ALPHA_BLEND_PS, MODEL,  TESTED,  GLASSY, {SHEET_WRAP}},    // rings
    {FIXED,          FIXED,             TINTED, WRITTEN, SOLID,  {FAST_MIRROR}},   // near asteroids
    {FIXED,          FIXED,             LINE,   WRITTEN, SOLID,  {}},              // distant asteroids, orbits

    // Shaders and states for ships and stations in windows and on the map
    {FIXED,          FIXED,             MODEL,  WRITTEN, SOLID,  {SKIN_CLAMP}},    // hulls
    {FIXED,          FIXED,             MODEL,  WRITTEN, SOLID,  {SHEET_CLAMP}},   // engines
    {FIXED,          FIXED,             MODEL,  WRITTEN, ADDED,  {}},              // glow of a marked component
    {FIXED,          SH_STATION_PS,     MODEL,  WRITTEN, SOLID,  {FAST_CLAMP}},    // stations
    {FIXED,          SH_STATION_PS,     MODEL,  TESTED,  GLASSY, {FAST_CLAMP}},    // glass of stations
    {FIXED,          SH_CUT_OUT_PS,     MODEL,  WRITTEN, SOLID,  {FAST_CLAMP}},    // trees in stations

    // Shaders and states for ships and stations in the world
    {SH_HULL_VS,     FIXED,             MODEL,  WRITTEN, SOLID,  {SKIN_CLAMP}},    // hulls
    {SH_HULL_VS,     FIXED,             MODEL,  WRITTEN, SOLID,  {SHEET_CLAMP}},   // engines
    {SH_HULL_VS,     SH_STATION_PS,     MODEL,  WRITTEN, SOLID,  {FAST_CLAMP}},    // stations
    {SH_HULL_VS,     SH_STATION_PS,     MODEL,  TESTED,  GLASSY, {FAST_CLAMP}},    // glass of stations
    {SH_HULL_VS,     SH_CUT_OUT_PS,     MODEL,  WRITTEN, SOLID,  {FAST_CLAMP}},    // trees in stations
    {SH_HULL_VS,     SH_STATION_PS,     MODEL,  WRITTEN, SOLID,  {POSTER_CLAMP}},  // advertisements

    // Shaders and states for the pictures on advertisements
    {FIXED,          FIXED,             MODEL,  IGNORED, SOLID,  {SKIN_CLAMP}},    // backdrop of an advertisement
    {FIXED,          FIXED,             MODEL,  IGNORED, SOLID,  {PLATE_CLAMP}},   // name plate of an advertisement

    // Shaders and states for fights
    {FIXED,          FIXED,             LINE,   WRITTEN, ADDED,  {}},              // streaks
    {FIXED,          FIXED,             MODEL,  TESTED,  ADDED,  {SHEET_WRAP}},    // flames, shots
    {FIXED,          FIXED,             MODEL,  TESTED,  ADDED,  {SHEET_CLAMP}},   // flames of a ship that a window shows
    {FIXED,          FIXED,             MODEL,  TESTED,  SOFT,   {SHEET_WRAP}},    // trails
    {FIXED,          FIXED,             SPARK,  TESTED,  SMOKY,  {SHEET_WRAP}},    // particles
    {SH_HULL_VS,     FIXED,             MODEL,  WRITTEN, SOLID,  {SKIN_WRAP}},     // missiles, containers
    {SH_HULL_VS,     FIXED,             MODEL,  WRITTEN, SOLID,  {SKIN_MIRROR}},   // fragments of hulls
    {SH_HULL_VS,     FIXED,             MODEL,  WRITTEN, SOLID,  {SHEET_MIRROR}},  // fragments of engines
    {SH_HULL_VS,     FIXED,             MODEL,  TESTED,  GLASSY, {SKIN_MIRROR}},   // fading fragments of hulls
    {SH_HULL_VS,     FIXED,             MODEL,  TESTED,  GLASSY, {SHEET_MIRROR}},  // fading fragments of engines

    // Shaders and states for the ground
    {SH_TERRAIN_VS,  SH_TERRAIN_FAR_PS, LAND,   WRITTEN, SOLID,  {FAST_WRAP}},     // distant land
    {SH_TERRAIN_VS,  SH_TERRAIN_PS,     LAND,   WRITTEN, SOLID,  {FAST_WRAP, FAST_WRAP, FAST_WRAP}},  // near land
    {SH_WATER_VS,    SH_RIPPLE_PS,      SEA,    WRITTEN, GLASSY, {FAST_WRAP}},     // water
    {SH_WATER_VS,    SH_SHORE_PS,       SEA,    WRITTEN, GLASSY, {FAST_WRAP}},     // water at the shore
    {SH_SKY_VS,      SH_SKY_PS,         MODEL,  TESTED,  HAZY,   {}},              // sky
    {SH_CLOUD_VS,    SH_CLOUD_PS,       TINTED, TESTED,  GLASSY, {FAST_MIRROR}},   // clouds
    {FIXED,          FIXED,             MODEL,  TESTED,  FLASH,  {SHEET_MIRROR}},  // lightning
    {SH_INSTANCE_VS, SH_CUT_OUT_PS,     MODEL,  WRITTEN, SOLID,  {FAST_CLAMP}},    // trees
    {SH_INSTANCE_VS, FIXED,             MODEL,  WRITTEN, SOLID,  {SKIN_WRAP}},     // animals

    // Shaders and states for cities
    {SH_INSTANCE_VS, FIXED,             MODEL,  WRITTEN, SOLID,  {FAST_MIRROR}},               // walls
    {SH_INSTANCE_VS, SH_GLOW_PS,        MODEL,  WRITTEN, SOLID,  {FAST_MIRROR, MARKS_CLAMP}},  // walls at night
    {SH_INSTANCE_VS, SH_COLOUR_KEY_PS,  MODEL,  WRITTEN, SOLID,  {FAST_MIRROR, MARKS_CLAMP}},  // frames of glass buildings
    {SH_INSTANCE_VS, SH_CUT_OUT_PS,     MODEL,  WRITTEN, SOLID,  {FAST_MIRROR}},               // trees
    {SH_INSTANCE_VS, FIXED,             MODEL,  TESTED,  GLASSY, {FAST_MIRROR}},               // glass
    {FIXED,          SH_GLOW_PS,        MODEL,  WRITTEN, SOLID,  {SKIN_WRAP, MARKS_WRAP}},     // bases of buildings
    {FIXED,          FIXED,             MODEL,  TESTED,  GLASSY, {SKIN_WRAP}},                 // tubes
    {FIXED,          FIXED,             MODEL,  WRITTEN, MURKY,  {SKIN_WRAP}},                 // water

    // Shaders and states for the galactic map, and for windows that show a planet or a plant
    {FIXED,          FIXED,             LINE,   IGNORED, ADDED,  {}},
    {FIXED,          SH_COLOUR_KEY_PS,  MODEL,  IGNORED, STARRY, {SKIN_MIRROR, SKIN_MIRROR}},
    {FIXED,          SH_COLOUR_KEY_PS,  MODEL,  IGNORED, SOLID,  {SKIN_MIRROR, SKIN_MIRROR}},
    {FIXED,          FIXED,             MODEL,  IGNORED, FLASH,  {SKIN_MIRROR}},
    {FIXED,          FIXED,             MODEL,  WRITTEN, GLASSY, {SKIN_WRAP}},
    {FIXED,          SH_CUT_OUT_PS,     MODEL,  WRITTEN, SOLID,  {SKIN_MIRROR}},
};
// clang-format on

// `pictures` has a texture for each kind of Picture.
static void set_states(const Draw& draw, D3DT_texture* const pictures[PICTURES]) {
    d3d_set_vertex_shader(draw.vertex == FIXED ? nullptr : sh_shader(draw.vertex));
    d3d_set_pixel_shader(draw.pixel == FIXED ? nullptr : sh_shader(draw.pixel));
    d3d_set_render_state(D3D_DEPTH_TEST, draw.depth != IGNORED);
    d3d_set_render_state(D3D_DEPTH_WRITE, draw.depth == WRITTEN);
    rn_set_blending(draw.blending.source, draw.blending.destination);
    for (int i = 0; const Sampling& stage : draw.stages) {
        d3d_set_texture(i, pictures[stage.picture]);
        d3d_set_sampler_state(i, D3D_FILTER, stage.filter);
        d3d_set_sampler_state(i++, D3D_ADDRESS, stage.address);
    }
}

// A triangle without an area doesn't change the picture. But the graphics driver compiles its code for it.
static void draw_nothing(const Draw& draw) {
    static constexpr D3DT_vertex CORNERS[6] = {};  // room for three vertices, also of larger formats
    if (draw.vertex != SH_INSTANCE_VS) {           // this shader needs d3d_draw_instances
        d3d_draw_primitive(D3D_TRIANGLES, draw.format, CORNERS, 3);
        return;
    }
    D3DT_buffer* vertices = d3d_create_vertex_buffer(sizeof CORNERS, draw.format);
    const D3DT_instance instance = {};
    d3d_copy_vert_to_vb(vertices, 3, CORNERS);
    d3d_draw_instances(vertices, nullptr, 3, &instance, 1);
    d3d_release_buffer(vertices);
}

void rn_rehearse_draws() {
    constexpr int WITH_MIPMAPS = D3D_TEXTURE_TARGET | D3D_TEXTURE_MIPMAPS;
    D3DT_texture* pictures[PICTURES] = {
        nullptr,                                        // NO_PICTURE
        d3d_create_texture(4, 4, 0),                    // SHEET
        d3d_create_texture(4, 4, D3D_TEXTURE_MIPMAPS),  // SKIN
        d3d_create_texture(3, 3, 0),                    // PLATE
        d3d_create_texture(3, 4, WITH_MIPMAPS),         // POSTER
    };
    static constexpr uint32_t BLACK[4 * 4] = {};
    for (D3DT_texture* picture : pictures) d3d_fill_texture(picture, BLACK);  // does nothing for null
    // The triangles are drawn into a texture with mipmaps, so that the driver also compiles its code for
    // making mipmaps.
    D3DT_texture* stage = d3d_create_texture(3, 4, WITH_MIPMAPS);

    const RNT_restore_states keep;
    d3d_set_target(stage);
    for (const Draw& draw : DRAWS) {
        set_states(draw, pictures);
        draw_nothing(draw);
    }
    d3d_set_target(nullptr);
    d3d_set_texture(0, keep.before.stages[0].texture);  // the only texture that `keep` doesn't restore
    d3d_release_texture(stage);
    for (D3DT_texture*& picture : pictures) d3d_release_texture(picture);
}
