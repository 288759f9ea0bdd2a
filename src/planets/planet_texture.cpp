#include "planets/planet_texture.h"

#include <cstring>

#include "base/maths.h"
#include "planets/planet.h"

const TXT_template_list* pltx_det_templates(int type) {
    if (pl_is_gas_giant(type)) return &tx_gas_planet_temp;
    if (pl_is_rock(type)) return &tx_rock_planet_temp;
    if (type == PL_LIFE) return &tx_life_planet_temp;
    if (pl_is_desert(type)) return &tx_desert_planet_temp;
    return nullptr;
}

int pltx_find_template(const TXT_template_list& templates, const char* text) {
    const auto find = [&](size_t length) {
        for (int i = 0; i < templates.count; ++i)
            if (!strncmp(templates.templates[i].name, text, length)) return i;
        return -1;
    };
    const int whole = find(strlen(text) + 1);  // + 1 compares the final 0, too: only a whole name matches
    return whole != -1 ? whole : find(strlen(text));
}

// If the body has no texture template yet, template_seed decides which one it gets.
static void paint(PLT_planet& body, BMT_texture& texture, const TXT_template_list& list,
                  int32_t template_seed) {
    const int32_t text_seed = pl_det_planet_seed(body);
    mt_seed_random(template_seed);
    if (body.text_seed == -1) body.text_seed = text_seed;
    if (body.text_temp < 0 || body.text_temp >= list.count)
        body.text_temp = mt_random() % list.random_choices;  // leaves out templates that the player has added
    txut_create_text_map(list.templates[body.text_temp], texture, body.text_seed);
}

// A sum that is too large wraps around.
static int32_t add_seeds(int32_t a, int32_t b) {
    return int32_t(uint32_t(a) + uint32_t(b));
}

void pltx_create_gas_planet_text(PLT_planet& body, BMT_texture& texture) {
    paint(body, texture, tx_gas_planet_temp,
          add_seeds(pl_det_gas_planet_seed(body), pl_det_gas_planet_seed2(body)));
}

static int32_t det_solid_seed(PLT_planet& body) {
    return add_seeds(pl_det_planet_seed(body), pl_det_planet_seed2(body));
}

void pltx_create_rock_planet_text(PLT_planet& body, BMT_texture& texture) {
    paint(body, texture, tx_rock_planet_temp, det_solid_seed(body));
}
void pltx_create_life_planet_text(PLT_planet& body, BMT_texture& texture) {
    paint(body, texture, tx_life_planet_temp, det_solid_seed(body));
}
void pltx_create_desert_planet_text(PLT_planet& body, BMT_texture& texture) {
    paint(body, texture, tx_desert_planet_temp, det_solid_seed(body));
}

void pltx_create_sun_text(PLT_planet& body, BMT_texture& texture) {
    const int colour = pl_is_sun(body.type) ? body.type - PL_FIRST_SUN : 0;
    txut_create_text_map(tx_sun_temp[colour], texture, pl_det_planet_seed(body));
}

void pltx_create_system_texts(PLT_planet* bodies, int count) {
    for (PLT_planet* body = bodies; body < bodies + count; ++body) {
        const int type = body->type;
        void (*create)(PLT_planet&, BMT_texture&) = pl_is_gas_giant(type) ? pltx_create_gas_planet_text
                                                    : pl_is_rock(type)    ? pltx_create_rock_planet_text
                                                    : type == PL_LIFE     ? pltx_create_life_planet_text
                                                    : pl_is_desert(type)  ? pltx_create_desert_planet_text
                                                    : pl_is_sun(type)     ? pltx_create_sun_text
                                                                          : nullptr;
        if (create) create(*body, bm_textures[body->texture_slot]);
    }
}
