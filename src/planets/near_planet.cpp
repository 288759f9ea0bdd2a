#include "planets/near_planet.h"

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/painted_slots.h"
#include "planets/planet_texture.h"
#include "planets/texture/texture_sphere.h"
#include "player/screen_mode.h"

PLNRT_near_planet plnr_near_planets[PLNR_PICTURES];
int32_t fr_text_planet_id = -1;

// What painting a detailed texture needs from one frame to the next. In this file, `picture` is the index of
// such a texture.
static struct {
    TXT_generator generator;
    TXT_noise_table table;
    uint32_t row;  // the next row to paint
} painters[PLNR_PICTURES];
constexpr int MAP_PICTURE = 1;  // the detailed texture that shows the body chosen on a map

// These screens show the bodies in gl_planets, which mostly don't belong to the current system.
static bool map_shown() {
    return sc_screen_mode == SC_GALACTIC_MAP || sc_screen_mode == SC_SYSTEM_EDITOR;
}

static bool is_solid(int type) {
    return pl_is_rock(type) || type == PL_LIFE || pl_is_desert(type);
}

static void finish(int picture) {
    BMT_texture& texture = bm_textures[BM_NEAR_PLANETS.first + picture];
    txut_send_picture(texture.pixels, texture);
    plnr_near_planets[picture].state = PLNRT_near_planet::FINISHED;
}

// Prepares a detailed texture for painting this body. If the body can't have one, frees the texture and
// returns false.
static bool prepare(int picture, const PLT_planet& body) {
    PLNRT_near_planet& near = plnr_near_planets[picture];
    auto& painter = painters[picture];
    const TXT_template_list* list = pltx_det_templates(body.type);
    if (!is_solid(body.type) || body.text_temp < 0 || body.text_temp >= list->count) {
        near = {};
        return false;
    }
    // Prepare the noise of the body's texture template.
    txut_set_temp_generator(list->templates[body.text_temp], body.text_seed, painter.generator,
                            painter.table);
    painter.generator.image = &bm_textures[BM_NEAR_PLANETS.first + picture];
    painter.row = 0;
    near.state = PLNRT_near_planet::PAINTING;
    near.on_map = map_shown();
    return true;
}

// Paints about `texels` more texels, in whole rows. `body` is the planet to show; it can be null once the
// texture has been begun. Returns false if there was nothing to paint.
static bool paint(int picture, const PLT_planet* body, uint32_t texels) {
    PLNRT_near_planet& near = plnr_near_planets[picture];
    // A texture for the galactic map or the system editor is no longer needed when these screens are closed.
    if (near.on_map && !map_shown()) near = {};
    const bool in_use = near.body >= 0;
    if (!in_use || near.state == PLNRT_near_planet::FINISHED) return false;
    UT_PERF("sltx_load_near_planet_text");
    if (near.state == PLNRT_near_planet::REQUESTED && (!body || !prepare(picture, *body))) return false;
    auto& painter = painters[picture];
    const bool complete =
        txpe_sphere_perlin_noise_ts(painter.generator, painter.table, painter.row, texels) != 0;
    if (complete) finish(picture);
    return true;
}

static void request(int picture, const PLT_planet& body, uint32_t texels) {
    // `prepare` sets on_map when the painting begins.
    plnr_near_planets[picture] = {
        .body = body.body_id, .state = PLNRT_near_planet::REQUESTED, .on_map = false};
    paint(picture, &body, texels);
}

void plnr_paint_near_planets() {
    const uint32_t texels = uint32_t(op_user_options.near_planet_texels);
    for (int i = 0; i < PLNR_PICTURES; ++i)
        if (paint(i, nullptr, texels)) return;  // only one texture in each frame
}

// `body` is a body of the current system. The texture may still be unfinished.
static bool shows(int picture, int32_t body) {
    return plnr_near_planets[picture].body == body && !plnr_near_planets[picture].on_map;
}

namespace {
struct Two_bodies {  // indices of bodies, -1 for none
    int32_t first, second;
};
}  // namespace

// Chooses which of the three nearest bodies should have a detailed texture. Leaves out bodies without solid
// ground, and the planet fr_text_planet_id: it already has a finer texture, that of its ground.
static Two_bodies choose_bodies(const int32_t nearest[3]) {
    int32_t wanted[3];
    for (int i = 0; i < 3; ++i) {
        const int32_t n = nearest[i];
        const bool suitable =
            n >= 0 && n < pl_planet_count && n != fr_text_planet_id && is_solid(pl_planets[n].type);
        wanted[i] = suitable ? n : -1;
    }
    // If one of the two nearest bodies isn't suitable, the third takes its place.
    Two_bodies chosen = {wanted[0], wanted[1]};
    if (chosen.first == -1) chosen.first = wanted[2];
    if (chosen.second == -1 && wanted[2] != chosen.first) chosen.second = wanted[2];
    return chosen;
}

static int32_t find_without_texture(const Two_bodies& bodies) {
    for (int32_t body : {bodies.first, bodies.second})
        if (body != -1 && !shows(0, body) && !shows(1, body)) return body;
    return -1;
}

void plnr_update_near_planets(const int32_t nearest[3]) {
    if (sc_screen_mode == SC_SOLAR_MAP || map_shown()) return;  // a map uses MAP_PICTURE for itself
    // Near its ground, a planet is drawn with the texture of the ground, which is even finer. So its detailed
    // texture is free for another planet.
    for (PLNRT_near_planet& near : plnr_near_planets)
        if (near.body == fr_text_planet_id) near = {};

    const Two_bodies chosen = choose_bodies(nearest);
    // Only the first few texels of a new texture are painted here. plnr_paint_near_planets paints the others
    // in the next frames.
    const uint32_t first_texels = uint32_t(op_user_options.near_planet_texels) / 8;
    for (int i = 0; i < PLNR_PICTURES; ++i) {
        const bool still_needed = (chosen.first != -1 && shows(i, chosen.first)) ||
                                  (chosen.second != -1 && shows(i, chosen.second));
        if (still_needed) continue;
        const int32_t body = find_without_texture(chosen);
        if (body != -1) request(i, pl_planets[body], first_texels);
    }
}

void plnr_show_on_map(const PLT_planet& body) {
    request(MAP_PICTURE, body, uint32_t(op_user_options.near_planet_texels));
}

void plnr_recreate_near_texts() {
    for (int i = 0; i < PLNR_PICTURES; ++i) {
        const PLNRT_near_planet& near = plnr_near_planets[i];
        if (near.body < 0 || near.state == PLNRT_near_planet::REQUESTED) continue;
        txpe_fill_sphere(painters[i].generator, painters[i].table, {});
        finish(i);
    }
}

int pltx_select_planet_text(const PLT_planet& body, int slot) {
    // Compare on_map, too, because a body on the map can have the same number as a body in the current
    // system.
    const auto finished = [&body](int picture) {
        const PLNRT_near_planet& near = plnr_near_planets[picture];
        return near.body == body.body_id && near.state == PLNRT_near_planet::FINISHED &&
               near.on_map == map_shown();
    };
    if (map_shown()) return finished(MAP_PICTURE) ? BM_NEAR_PLANETS.first + MAP_PICTURE : slot;
    if (body.body_id == fr_text_planet_id) return BM_GROUND;
    // At most one of the two detailed textures shows the body, so their order doesn't matter.
    for (int i = PLNR_PICTURES - 1; i >= 0; --i)
        if (finished(i)) return BM_NEAR_PLANETS.first + i;
    return slot;
}
