// Writes the text of a contract, and the messages about it.
#include <cstdarg>
#include <cstring>

#include "base/utility.h"
#include "career/contracts/mission_local.h"
#include "galaxy/star_names.h"
#include "player/messages.h"
#include "ui/language.h"

// ---- the text of a contract

MIT_star_name mi_det_destination_name(const MIT_mission& mission) {
    MIT_star_name name;
    static_assert(sizeof name.text == GL_STAR_NAME_SIZE);
    gldb_det_star_name(gl_galaxy_db[mission.dest_star], name.text);
    return name;
}

void mi_append_terms(MIT_mission& mission, const char* format, ...) {
    va_list values;
    va_start(values, format);
    ut_append_values(mission.text, MI_TEXT_LENGTH + 1, ln_contract_text(format), values);
    va_end(values);
}

static void begin_row(MIT_mission& mission, const char* label) {
    mi_append_terms(mission, "\n%-20s : ", ln_text(label));
}

void mi_create_mission_summary(MIT_mission& mission, const char* title) {
    ut_copy_text(mission.title, sizeof mission.title, ln_contract_text(title));
    ut_copy_text(mission.sender, sizeof mission.sender, mi_det_employer_name(mission.employer));
    strcpy(mission.text, "\n");

    const MIT_star_name star = mi_det_destination_name(mission);
    begin_row(mission, "Destination System");
    mi_append_terms(mission, "%s", star.text);
    if (strncmp(star.text, "Hi", 2) != 0)  // otherwise the star's name is already its Hipparcos number
        mi_append_terms(mission, "  - ( Hi%d)", gl_galaxy_db[mission.dest_star].hip);
    begin_row(mission, "Distance");
    mi_append_terms(mission, "%f %s", gldb_det_star_distance(sl_cur_star_id, mission.dest_star),
                    ln_text("Parsecs"));
    if (mission.dest_planet > 0) {  // not every contract leads to a certain planet
        char planet[GL_PLANET_NAME_SIZE];
        gldb_det_planet_name(mission.dest_star, mi_mission_planets[mission.dest_planet], planet);
        begin_row(mission, "Destination Planet");
        mi_append_terms(mission, "%s", planet);
    }
    begin_row(mission, "Duration");
    mi_append_terms(mission, "%d %s", mi_det_hours(mission), ln_text("Hours"));
    begin_row(mission, "Reward");
    mi_append_terms(mission, "£%d ", mission.reward);
    begin_row(mission, "Required Rank");
    mi_append_terms(mission, "%s ", mi_det_rank_name(mission.employer, mission.required_rank));

    const char* heading = ln_text("DESCRIPTION");
    mi_append_terms(mission, "\n\n\n%s\n", heading);
    for (size_t i = strlen(heading); i > 0; --i) mi_append_terms(mission, "-");  // underlines the heading
}

// ---- statements

static char statement[sizeof(MGT_message::body)];  // the message that is being written

void mi_append_to_statement(const char* format, ...) {
    va_list values;
    va_start(values, format);
    ut_append_values(statement, sizeof statement, ln_text(format), values);
    va_end(values);
}

void mi_begin_statement(const MIT_mission& mission) {
    statement[0] = 0;
    mi_append_to_statement("Re : %s", mission.text);
}

void mi_begin_update(const MIT_mission& mission) {
    mi_begin_statement(mission);
    mi_append_to_statement("\n\n%s : \n", ln_text("Contract Update"));
}

void mi_add_target_line(uint32_t state, uint32_t format, const char* registration) {
    // There are two states for "Captured by Aliens": the player or another ship has handed the ship over.
    static constexpr const char* OUTCOMES[MI_STATES] = {nullptr,
                                                        "Destroyed",
                                                        "Captured",
                                                        "Destroyed by 3rd Party",
                                                        "Captured by 3rd Party",
                                                        "Captured by Aliens",
                                                        "Captured by Aliens"};
    if (state == MI_ACTIVE || state >= MI_STATES) return;
    mi_append_to_statement("\n%-16s - %s %7.7s  : %s", hwsh_det_ship_type_name(format),
                           ln_text("Registration"), registration, ln_text(OUTCOMES[state]));
}

void mi_add_target_lines(MIT_mission& mission) {
    for (const MIT_mission_target& t : mi_targets(mission))
        mi_add_target_line(t.state, t.format, t.registration);
}

void mi_send_statement(const MIT_mission& mission, const char* subject) {
    mg_add_message(ln_text(subject), mission.sender, statement);
}
