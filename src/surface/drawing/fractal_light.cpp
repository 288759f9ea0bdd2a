#include "surface/drawing/fractal_light.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/options.h"
#include "planets/atmosphere.h"
#include "render/render.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"

float fr_atmos_factor, fr_sky_factor;
FRT_viewer fr_viewer;

// ---- colours

using Colour = MTT_vector;  // x red, y green, z blue; 0 to 1

static Colour grey(double value) {
    return {float(value), float(value), float(value)};
}

static Colour unpack(uint32_t rgb) {
    return mt_scale_vector({float(rgb >> 16 & 255), float(rgb >> 8 & 255), float(rgb & 255)}, 1 / 255.0);
}

static uint32_t pack(const Colour& colour) {
    const auto byte = [](float share) { return uint32_t(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(colour.x) << 16 | byte(colour.y) << 8 | byte(colour.z);
}

static void store(const Colour& colour, float channels[3]) {
    channels[0] = colour.x, channels[1] = colour.y, channels[2] = colour.z;
}

// Multiplies two colours, channel by channel.
static Colour tint(const Colour& a, const Colour& b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

// Colours for the shaders that draw land and air: the sky, the light that falls from the sun and from the
// sky, the fog, and the glow of the fog around a low sun
static struct {
    Colour sky, sunlight, skylight, fog, glow;
    float fog_strength;  // how much the fog hides, 0 to 1
} air;

// ---- values for the whole scene. Parameters that several functions take:
// - `daylight`: 0 at night, 1 by day
// - `above_air`: the camera's height above the air, below 0 in the air
// - `air_growth`: rises from 0 to 1 while the air fades in; 0 for a planet without air
// - `sky_light`: brightness of the sky, 0 to 1
// - `sun_height`: sine of the sun's height above the horizon

// Mountains grow while the camera approaches, and in the first frames after the surface was loaded.
// `distance` is in planet radii. (mt_smooth_step(from, to, x) rises from 0 at `from` to 1 at `to`, even if
// `from` is greater.)
static float det_relief_growth(double distance) {
    return float(mt_smooth_step(1.9, 1.3, distance) *
                 mt_smooth_step(0, FR_GROWING_FRAMES, main_frame_count - fr_shown_frame));
}

static float det_split_growth(double above_ground) {
    const double radius = fr_planet->radius, growth = mt_smooth_step(0, 1, fr_split_growth);
    // Near the ground, new hills and valleys have their full size immediately: otherwise a ship in a new
    // valley could be below the drawn ground.
    return float(std::max(growth, mt_smooth_step(radius / 200, radius / 400, above_ground)));
}

static FRT_viewer det_viewer(const MTT_vector& position) {
    constexpr double AIR = 0.07;  // height of the air in planet radii
    // The sky is drawn if the camera is at most this far from the planet's centre. 1 is the top of the air.
    constexpr double SHELL_MARGIN = 1.01;
    const double radius = fr_planet->radius,
                 distance = mt_det_distance(position, fr_planet->object->position);
    FRT_viewer viewer;
    viewer.altitude = float(distance - radius);
    viewer.air_thickness = fr_planet->atmos_object ? float(AIR * radius) : 0;
    viewer.relief_growth = det_relief_growth(distance / radius);
    float above_ground;
    fr_det_pos_altitude(position, above_ground);
    const double start = fr_planet->atmos_object ? viewer.air_thickness + 1'000 : AIR * radius;
    const float altitude_of_ground = viewer.altitude - above_ground;
    // While the camera comes down from the height `start`, `descent` rises from 0 to 1 until sea level, and
    // `near_ground` until the ground, which may be a high mountain.
    viewer.descent = float(mt_smooth_step(start, 0, viewer.altitude));
    viewer.near_ground = float(mt_smooth_step(start, altitude_of_ground, viewer.altitude));
    viewer.split_growth = det_split_growth(above_ground);
    viewer.in_shell = fr_planet->atmos_object && distance < SHELL_MARGIN * (1 + AIR) * radius;
    viewer.sun_height = float(fr_det_sun_height(position));
    return viewer;
}

// Returns white by day, red at dusk and black at night.
static Colour det_sky_light(double daylight) {
    const Colour dusk = {float(pow(daylight, 0.125)), float(pow(daylight, 2)), float(pow(daylight, 3))};
    return mt_mix_vectors(grey(daylight), dusk, mt_smooth_step(0.85, 0.65, daylight));
}

// The air hides the stars, and just above the air so does a bright sky.
static double det_star_light(double sky_light, double air_growth) {
    const double outside =  // 0 in the air, rising to 1 at 1.5 times the thickness of the air
        mt_smooth_step(fr_viewer.air_thickness, 1.5 * fr_viewer.air_thickness, fr_viewer.altitude);
    const double through_sky = std::max(1 - 2 * sky_light, 0.0);
    return 1 - air_growth * (1 - outside * through_sky);
}

static void set_sky(double sky_light, double air_growth) {
    const uint8_t* sky = fr_planet->atmos.sky_colour;
    air.sky = mt_scale_vector({float(sky[0]), float(sky[1]), float(sky[2])}, sky_light / 255);
    rn_clear_colour = pack(air.sky);
    store(grey(1 - sky_light), rn_nebula_brightness);
    const double star_light = det_star_light(sky_light, air_growth);
    rn_star_colour = pack(grey(star_light));
    // Distant stars are drawn if rn_ambient_value is a grey above one half. The value has no other use.
    rn_ambient_value = star_light > 0 ? pack(grey(std::max(1 - sky_light, 0.51))) : 0;
}

// The shares of the colours are tuned by eye.
static void set_fog(double daylight, double air_growth) {
    const PLT_atmosphere& atmos = fr_planet->atmos;
    const Colour night = mt_scale_vector(unpack(atmos.night_fog_colour), 0.5);
    // By day, mix the planet's own fog colour with the sky. Fog of a pure colour, such as a full red, would
    // look like paint: the purer the colour, the more pale sky is added.
    const Colour own = unpack(atmos.fog_colour);
    const Colour pale_sky = mt_add_vector(grey(0.3 * daylight), air.sky, 0.8);
    const Colour day =
        mt_mix_vectors(mt_mix_vectors(own, air.sky, 0.3), pale_sky, 0.75 * plat_det_purity(own));
    air.fog = mt_mix_vectors(night, day, pow(daylight, 3));
    air.fog_strength = float(fr_viewer.descent * air_growth);  // descent: 0 high up, 1 at sea level
    rn_fog_enable = air.fog_strength > 0;
    rn_fog_colour = pack(air.fog);
    rn_haze_dist1 = fr_planet->radius / 2 * atmos.visibility;  // at this distance the fog hides everything
    rn_haze_dist2 = rn_haze_dist1 / 12.5f;                     // at this distance the fog begins
}

// The next four functions return colours of light. `nearness` is 0 for a camera high up, and 1 near the
// ground. `dusk` is 0 by day and 1 when the sun sets. All numbers are tuned by eye.

static Colour det_light_from_sky(double dusk, double nearness) {
    const Colour pale = mt_mix_vectors(air.sky, grey(mt_vector_length(air.sky)), 0.45);
    return mt_scale_vector(pale, (0.17 + 0.16 * dusk) * nearness);
}

// The ambient light, which also reaches the ground at night. Near the ground it is white. Seen from high up
// it is bluish, as on distant planets (common/night.txt).
static Colour det_ambient_light(double nearness) {
    const double ambient = op_user_options.ambient_level / 255.0;  // the player's setting, 0 to 1
    // The more ambient light the player has chosen, the less blue it is.
    const Colour in_space =
        mt_mix_vectors({0.36f, 0.48f, 0.74f}, grey(0.5), mt_smooth_step(0.251, 1, ambient));
    return mt_scale_vector(mt_mix_vectors(in_space, grey(1), nearness), ambient);
}

static Colour det_sunlight(double dusk, double nearness) {
    const Colour by_day = {1, 0.96f, 0.86f}, golden = {1.7f, 0.95f, 0.4f};
    return mt_mix_vectors(grey(1), mt_mix_vectors(by_day, golden, dusk), nearness);
}

// The glow is part of the fog around a low sun.
static Colour det_glow(double sun_height, double dusk) {
    const Colour orange = {1.25f, 0.72f, 0.3f}, red = {0.95f, 0.3f, 0.14f};
    const Colour sunset = mt_mix_vectors(orange, red, mt_smooth_step(0.1, -0.1, sun_height));
    const Colour pale_fog = mt_mix_vectors(unpack(fr_planet->atmos.fog_colour), grey(1), 0.5);
    return tint(mt_mix_vectors(grey(1), sunset, dusk), pale_fog);
}

// `growth` is how high the mountains are drawn, 0 to 1: the light changes while they grow.
static void set_land_light(double sun_height, double growth) {
    const bool has_air = fr_planet->atmos_object != nullptr;
    const double nearness = fr_viewer.descent * growth;
    const double dusk = has_air ? mt_smooth_step(0.4, 0, sun_height) : 0;
    const Colour from_sky = det_light_from_sky(dusk, nearness);
    store(from_sky, rn_ambient_from_sky);
    air.skylight = det_ambient_light(nearness) + from_sky;
    air.sunlight = has_air ? det_sunlight(dusk, nearness) : grey(1);
    air.glow = mt_mix_vectors(air.fog, det_glow(sun_height, dusk), mt_smooth_step(-0.25, 0, sun_height));
}

// If the camera is this high above the air, the ground has full sunlight at any hour, as seen from space.
constexpr double SPACE = 20'000;

static void set_air_factors(double above_air, double daylight) {
    const double thickness = fr_viewer.air_thickness;
    fr_atmos_factor = 0;
    fr_sky_factor = 0.1f;
    if (thickness <= 0) return;
    // Less than 1 if the camera is farther above the air than three times the air's height
    fr_atmos_factor = float(3 / std::max(above_air / thickness, 3.0));
    if (above_air <= SPACE)
        fr_sky_factor = float(std::clamp(1 - above_air / (2 * thickness), 0.1, 1.0) * daylight);
}

static double det_sky_brightness(double above_air, double daylight, double air_growth) {
    const double thickness = fr_viewer.air_thickness;
    if (thickness <= 0) return 0;  // a planet without air
    // Brightness by day: 1 in the lower half of the air, 0.5 at its top, 0 from 1.5 times its height on
    return std::clamp(0.5 - above_air / thickness, 0.0, 1.0) * daylight * air_growth;
}

void fr_set_atmos_lighting(const MTT_vector& viewer) {
    if (!fr_surface_active) return;
    fr_viewer = det_viewer(viewer);
    const double thickness = fr_viewer.air_thickness;
    const double above_air = fr_viewer.altitude - thickness;
    const double daylight = fr_det_night_factor(viewer);
    const double growth = fr_viewer.relief_growth, air_growth = thickness > 0 ? growth : 0;
    store(det_sky_light(daylight), rn_sky_light_colour);
    set_air_factors(above_air, daylight);
    set_sky(det_sky_brightness(above_air, daylight, air_growth), air_growth);
    set_fog(daylight, air_growth);
    set_land_light(fr_det_sun_height(viewer), growth);

    // How much the hour changes the sunlight: 1 in the air, 0 from the height SPACE on
    const double hour_effect = mt_smooth_step(SPACE, 0, above_air) * growth;
    store(mt_scale_vector(air.sunlight, 1 + hour_effect * (daylight - 1)), rn_sun_colour);
    std::copy_n(rn_sun_colour, 3, rn_sun_specular);
}

// ---- for renderers

MTT_vector frrn_det_view_direction_to_sun() {
    return mt_unit_vector(rn_det_view_place(rn_sun_position) -
                          rn_det_view_place(fr_planet->object->position));
}

// The shader file common/air.txt reads the constants in the same order.
void frrn_set_air_constants() {
    const FRT_viewer& v = fr_viewer;
    const float* haze = fr_planet->atmos.shell_colour;
    // The air is drawn as a shell around the planet, with 1.07 times the planet's radius.
    const float per_shell = 1 / (1.07f * fr_planet->radius);
    // 0 high above the ground, 1 near it. Also rises from 0 to 1 after the surface was loaded.
    const float nearness = v.descent * v.relief_growth;
    const struct {
        MTT_vector xyz;
        float w = 0;
    } constants[] = {
        // The planet's radius; how high mountains are drawn, 0 to 1; how near the ground the camera is, 0 to
        // 1; 1 if the camera is in the air
        {{fr_planet->radius, v.relief_growth, nearness}, float(v.in_shell)},
        // The planet's centre as seen from the camera, in radii of the air's shell; 1 / radius of the shell
        {mt_scale_vector(rn_det_view_place(fr_planet->object->position), per_shell), per_shell},
        {{haze[0], haze[1], haze[2]}},  // colour of the air
        {frrn_det_view_direction_to_sun()},
        // The fog: the distance at which it begins, the distance at which it is thickest, and how much it
        // hides at its thickest (0 to 1)
        {{rn_haze_dist2, rn_haze_dist1, air.fog_strength}},
        {air.fog},
        {air.sky},
        {air.sunlight},
        {air.skylight},
        {air.glow},
    };
    constexpr int FIRST = 30;  // the first constant is vc[30] in the shader file common/air.txt
    d3d_set_vertex_constants(FIRST, &constants[0].xyz.x, int(std::size(constants)));
    // The ambient light is a grey, whose brightness the player has set.
    d3d_set_render_state(D3D_AMBIENT, pack(grey(op_user_options.ambient_level / 255.0)));
    d3d_set_render_state(D3D_FOG, 0);  // switches the standard fog off: these shaders have their own
}

// Returns the colour of the haze that lies over a city when it is seen from high above. The shader file
// common/air.txt computes the haze over the land with the same formulas (haze_of).
static Colour det_haze() {
    constexpr double AMOUNT = 0.0218;                   // amount of air between camera and ground
    constexpr double SCATTERING = 14;                   // how strongly this air scatters light
    const float* haze = fr_planet->atmos.shell_colour;  // colour of the air: red, green, blue
    const double strongest = std::max({haze[0], haze[1], haze[2], 0.01f});
    const double day = mt_smooth_step(-0.2, 0.5, fr_viewer.sun_height);  // 0 at night, 1 by day
    const double ambient = (1 - 0.6 * day) * (op_user_options.ambient_level / 255.0);
    // Returns one channel of the haze. `own` is the same channel of the air's colour.
    const auto det_channel = [&](double sunlight, double own) {
        const double light = std::min(sunlight + ambient * own / strongest, 1.0);
        // How much of the light the air throws towards the camera, 0 to 1
        const double scattered = 1 - exp(-SCATTERING * AMOUNT * own);
        return float(light * scattered);
    };
    // The light of a low sun is red: green fades sooner than red, and blue sooner than green.
    return {det_channel(day, haze[0]), det_channel(day * std::lerp(0.6, 1.0, day), haze[1]),
            det_channel(day * day, haze[2])};
}

// Objects on the ground are drawn with a simpler fog than the land. At this distance from the camera (in
// planet radii), both fogs hide equally much.
constexpr double MEDIUM = 0.15;

// Returns how much fog and haze hide of the land at the distance MEDIUM, 0 to 1.
static double det_hidden_land() {
    constexpr double HAZE = 1.4;  // haze near the ground hides 1 - exp(-HAZE * distance in planet radii)
    const double medium = MEDIUM * fr_planet->radius;
    const double in_fog =  // 0 where the fog begins, 1 where it hides everything
        std::clamp((medium - rn_haze_dist2) / (rn_haze_dist1 - rn_haze_dist2), 0.0, 1.0);
    return air.fog_strength * (1 - (1 - in_fog) * exp(-HAZE * MEDIUM));
}

// Returns the colour of the fog over objects. It has some of the sun's glow: a share of 0.6 if the camera
// looks at the sun, 0.08 if it looks away. All shares are tuned by eye.
static Colour det_object_fog_colour() {
    const double glow_share = 0.16 / (1.16 - 0.9 * frrn_det_view_direction_to_sun().z);
    const Colour fog = mt_mix_vectors(air.fog, air.glow, glow_share);
    return mt_mix_vectors(fog, mt_scale_vector(air.sky, 0.6), 0.25);
}

// Sets a fog that grows evenly with the distance from the camera. It hides the share `in_haze` (0 to 1) of
// near objects, and `in_haze` + `in_fog` of objects at the distance MEDIUM.
static void set_fog_distances(double in_haze, double in_fog) {
    const double near = rn_haze_dist2 / 3;  // a third of the distance at which the fog over the land begins
    // How much more the fog hides with each world unit of distance
    const double growth = in_fog / (MEDIUM * fr_planet->radius - near);
    d3d_set_render_state(D3D_FOG_START, d3d_float_bits(float(near - in_haze / growth)));
    d3d_set_render_state(D3D_FOG_END, d3d_float_bits(float(near + (1 - in_haze) / growth)));
}

// Sets the fog for objects on the ground. When the camera is high up, haze also covers them, equally at all
// distances. `haze_share` says how much of this haze is added, from 0 (none) to 1 (all).
static void set_object_fog(double haze_share) {
    double in_fog = det_hidden_land();
    double in_haze = 0;
    Colour colour = det_object_fog_colour();
    if (haze_share > 0) {
        const Colour haze = det_haze();
        // The brighter the haze is, the more it hides. Its strongest colour channel counts as its brightness.
        const double strongest = std::max({haze.x, haze.y, haze.z, 0.001f});
        in_haze = haze_share * strongest;
        in_fog = std::max(in_fog, 0.001);  // not 0: set_fog_distances divides by it
        // Mix the colours of fog and haze in proportion to what they hide.
        colour = mt_mix_vectors(colour, mt_scale_vector(haze, 1 / strongest), in_haze / (in_haze + in_fog));
    }
    d3d_set_render_state(D3D_FOG, in_fog > 0);
    if (in_fog <= 0) return;
    d3d_set_render_state(D3D_FOG_COLOUR, pack(colour));
    set_fog_distances(in_haze, in_fog);
}

void frrn_set_ground_light(float specular) {
    rn_set_sun_light(1, specular);
    d3d_enable_light(true);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_AMBIENT, rn_packed_ambient());
    // A white material with light grey highlights. 50 is the sharpness of the highlights.
    d3d_set_material({{1, 1, 1, 1}, {1, 1, 1, 1}, {0.8f, 0.8f, 0.8f, 0.8f}, {}, 50});
    set_object_fog(0);  // 0: near objects have no haze
}

void frrn_set_city_light() {
    frrn_set_ground_light(1);
    // If the air is drawn as a shell, it is drawn over the cities afterwards, and they need no haze of their
    // own.
    if (fr_viewer.in_shell) set_object_fog(1 - fr_viewer.descent);
}
