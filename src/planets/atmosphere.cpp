// atmosphere.cpp: chooses the colours of a body's air, builds its transparent shell, and paints the textures
// of such shells.
#include "planets/atmosphere.h"

#include <algorithm>

#include "base/utility.h"
#include "galaxy/galaxy_db.h"
#include "planets/planet.h"
#include "planets/planet_local.h"
#include "planets/planet_sphere.h"
#include "planets/texture/texture_utility.h"
#include "render/poly_object.h"
#include "ui/win.h"

// ---- colours

// Colours of the air, 0xRRGGBB: haze and clouds as seen from space, sky and fog as seen from the ground.
// Deserts, and planets with life, always have the first set. Don't add sets: the random choice depends on
// their number, so all rock planets would change.
static constexpr struct {
    uint32_t shell, sky, clouds, fog, night_fog;
} plat_atmos_colours[] = {
    {0x455786, 0x3563ff, 0xffffff, 0xffffff, 0x404040},  // blue air, white clouds
    {0x3c8a47, 0x64d3d3, 0x3cfefe, 0x00ffff, 0x002020},  // green air, cyan clouds
    {0x852c39, 0x97001d, 0xff2cff, 0x96001d, 0x200010},  // crimson air, violet clouds
    {0xd67a00, 0xb01c00, 0xffc000, 0x845500, 0x401a00},  // orange air, gold clouds
    {0x00554d, 0x005200, 0x00ff00, 0x006224, 0x004021},  // dark teal air, bright green clouds
    {0x7d2e00, 0x3a1f00, 0x0000ff, 0x0000ae, 0x000021},  // rust-coloured air, blue clouds
    {0x753900, 0x774100, 0xff2100, 0x9a7a00, 0x402600},  // brown air, red clouds
    {0x753900, 0x774100, 0xffffff, 0x9a7a00, 0x402600},  // brown air, white clouds
    {0x753900, 0x774100, 0xffff77, 0x9a7a00, 0x402600},  // brown air, yellow clouds
    {0x5c7800, 0x507500, 0xffff77, 0x468100, 0x1c4000},  // olive air, yellow clouds
    {0x5c7878, 0x507573, 0xffff77, 0x468181, 0x0d373c},  // grey-green air, yellow clouds
    {0x6b6bd1, 0x506dce, 0xd86eff, 0x465081, 0x0d213c},  // lavender air, pink clouds
    {0xa18200, 0x7f6900, 0x009300, 0x9c7800, 0x3f1e00},  // mustard air, green clouds
};

static int det_channel(uint32_t rgb, int channel) {
    return int(rgb >> (16 - 8 * channel) & 255);
}
static void set_fractions(float fractions[3], uint32_t rgb) {
    for (int i = 0; i < 3; ++i) fractions[i] = float(det_channel(rgb, i) / 255.0);
}
static void set_bytes(uint8_t bytes[3], uint32_t rgb) {
    for (int i = 0; i < 3; ++i) bytes[i] = uint8_t(det_channel(rgb, i));
}

void plat_set_colours(PLT_atmosphere& air, int set) {
    const auto& colours = plat_atmos_colours[set];
    set_fractions(air.shell_colour, colours.shell);
    set_fractions(air.cloud_colour, colours.clouds);
    set_bytes(air.sky_colour, colours.sky);
    air.fog_colour = colours.fog;
    air.night_fog_colour = colours.night_fog;
}

static void use_air_from_file(PLT_planet& body) {
    // `body` already holds the values from the system file: -1 for no texture, 0 for no colour or fog.
    PLT_atmosphere& air = body.atmos;
    if (body.atmos_type_req >= PLAT_FIRST_SLOT && body.atmos_type_req < PLAT_FIRST_SLOT + PLAT_TEXTURES)
        body.atmos_type = body.atmos_type_req;
    // Haze and clouds, as seen from space
    const uint32_t haze = body.atmos_sky_colour, clouds = body.atmos_cloud_colour;
    if (haze) set_fractions(air.shell_colour, haze);
    if (clouds) set_fractions(air.cloud_colour, clouds);
    // Sky and fog, as seen from the ground
    if (body.sky_colour) set_bytes(air.sky_colour, body.sky_colour);
    if (body.fog_colour) {
        air.fog_colour = body.fog_colour;
        air.night_fog_colour = body.fog_colour >> 2 & 0x3f3f3f;  // a quarter as bright as by day
    }
    // In spite of its name, a greater fog_density means thinner fog.
    if (body.fog_density > 0 && body.fog_density < 4) air.visibility = body.fog_density;
}

void plat_det_atmos_colour(PLT_planet& body) {
    mt_seed_random(pl_det_planet_seed(body));
    const int set = pl_is_rock(body.type) ? mt_random() % int(std::size(plat_atmos_colours)) : 0;
    PLT_atmosphere& air = body.atmos;
    plat_set_colours(air, set);
    body.atmos_type = PLAT_FIRST_SLOT + mt_random() % PLAT_TEXTURES;
    const bool hazy = pl_is_rock(body.type) || pl_is_desert(body.type);
    air.visibility = hazy ? float(mt_random() % 50 / 50.0 + 0.5) : 1;
    use_air_from_file(body);
}

double plat_det_purity(const MTT_vector& colour) {
    const auto [least, greatest] = std::minmax({colour.x, colour.y, colour.z});
    return greatest > 0 ? mt_smooth_step(0.25, 0.8, 1 - least / greatest) : 0;
}

// ---- the shell

RNT_poly_object* plat_start_shell(PLT_planet& body) {
    RNT_poly_object* shell = body.atmos_object ? body.atmos_object : rn_take_polygon();
    if (!shell) return nullptr;
    // Keep the old model's row in the Poly Table: the new model replaces the old one.
    const uint16_t row = body.atmos_object ? shell->model : INT_NO_MODEL;
    *shell = {};
    shell->in_use = 1;
    shell->position = body.position;
    shell->type = RN_ATMOSPHERE;
    shell->colour = PL_OBJECT_COLOUR;
    shell->model = row;
    return body.atmos_object = shell;
}

int plat_finish_shell(PLT_planet& body) {
    if (body.atmos_object->model != INT_NO_MODEL) return 0;
    body.atmos_object->in_use = 0;
    body.atmos_object = nullptr;
    return 1;
}

int plat_create_planet_atmos(PLT_planet& body) {
    UT_PERF("pl_create_planet_atmos");
    RNT_poly_object* shell = plat_start_shell(body);
    if (!shell) return 1;
    plat_det_atmos_colour(body);
    SDT_work_poly& mesh = pl_copy_sphere(*pl_medium_planet_mesh, body.radius * PLAT_HEIGHT, "ATMOSPHERE");
    // Any texture for air will do here, because the renderer replaces it by that of body.atmos_type.
    pl_set_texture(mesh, PLAT_FIRST_SLOT);
    pl_convert_body(mesh, shell->model);
    return plat_finish_shell(body);
}

void plat_create_atmos_text(int star) {
    constexpr int PERCENT[PLAT_TEXTURES] = {10, 30, 45, 60, 75, 90};  // progress that the status box shows
    for (int i = 0; i < PLAT_TEXTURES; ++i) {
        wn_draw_status("CREATING : Atmospheric Textures", PERCENT[i], WN_STATUS_BOTTOM);
        const int t = std::min(i, tx_planet_atmos_temp.count - 1);  // too few templates: repeat the last one
        txut_create_text_map(tx_planet_atmos_temp.templates[t], bm_textures[PLAT_FIRST_SLOT + i],
                             gl_galaxy_db[star].hip + i * SL_BODY_SEED_STEP);
    }
}
