#include "galaxy/exploration.h"

#include <algorithm>
#include <cstdio>

#include "career/contracts/mission_events.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "ships/hw_ship.h"
#include "ui/language.h"
#include "ui/win.h"

uint32_t* gl_explore_db;
static_assert(SL_MAX_BODIES <= 31, "gl_explore_db has 31 bits for a star's bodies: widen it first");

void gldb_init_explore_db() {
    constexpr uint32_t ALL_EXPLORED = 0x7fff'ffff;
    wn_draw_status("CREATING GALACTIC DB", 1, WN_STATUS_BOTTOM);
    std::fill_n(gl_explore_db, GL_MAX_STARS, 0);
    for (int star = 0; star < gl_star_count; ++star)
        if (sl_det_system_race(star) == SL_HUMAN) gl_explore_db[gl_galaxy_db[star].hip] = ALL_EXPLORED;
}

bool gldb_det_planet_explored(int star, int body) {
    return gl_explore_db[gl_galaxy_db[star].hip] >> body & 1;
}

static void send_message(const char* subject, const char* text) {
    mg_add_message(ln_text(subject), ln_text("Royal Society"), text);
}

void gldb_set_planet_explored(int star, int body) {
    mi_planet_visited(star, body);  // a contract may ask for a visit to a body that is already explored
    if (gldb_det_planet_explored(star, body)) return;
    uint32_t& explored = gl_explore_db[gl_galaxy_db[star].hip];
    explored |= 1u << body;
    ++hwsh_player().history[HWSH_PLANETS_EXPLORED];

    char star_name[GL_STAR_NAME_SIZE], body_name[GL_PLANET_NAME_SIZE], text[400];
    gldb_det_star_name(gl_galaxy_db[star], star_name);
    gldb_det_planet_name(star, pl_planets[body], body_name);
    snprintf(text, sizeof text, "%s %s %s %s %s", ln_text("Planet"), body_name, ln_text("in"), star_name,
             ln_text("explored"));
    send_message("Planet Explored", text);

    const uint32_t all_planets = (1u << pl_planet_count) - 2;  // the bits of all bodies except the sun
    if ((explored & all_planets) != all_planets) return;
    ++hwsh_player().history[HWSH_SYSTEMS_EXPLORED];
    snprintf(text, sizeof text, "%s %s %s", ln_text("System"), star_name, ln_text("explored"));
    send_message("System Explored", text);
}
