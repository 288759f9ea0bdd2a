// How a contract ends: the reward, the last message, and the effect on the player's rank.
#include "career/contracts/mission_local.h"
#include "ui/language.h"

void mi_pay_total(int64_t pounds) {
    hwsh_pay(hwsh_player(), pounds);
    mi_append_to_statement("\n\n");
    mi_append_to_statement("Contract Complete your account has been credited by £%d", int(pounds));
}

void mi_end_mission(MIT_mission& mission, MIT_outcome outcome) {
    mi_send_statement(mission, outcome == MI_SUCCESS   ? "Contract Complete"
                               : outcome == MI_FAILURE ? "Contract Failure"
                                                       : "Contract Statement");
    mi_update_employment(mission, outcome);
    miwn_delete_mission(mission.id);
}

void mi_complete_mission(MIT_mission& mission) {
    hwsh_pay(hwsh_player(), mission.reward);
    mi_append_to_statement("\n\n");
    mi_append_to_statement("Your account has been credited by £%d.", mission.reward);
    mi_end_mission(mission, MI_SUCCESS);
}

void mi_forfeit_mission(MIT_mission& mission) {
    const char* verdict = ln_text("TIME ELAPSED - CONTRACT FORFEIT");
    mi_append_to_statement("\n\n\n%s\n", verdict);
    for (const char* c = verdict; *c; ++c)
        mi_append_to_statement("%c", *c == ' ' || *c == '-' ? ' ' : '-');  // underlines each word
    mi_end_mission(mission, MI_FAILURE);
}

void mi_expire_mission(MIT_mission& mission) {
    mi_begin_statement(mission);
    mi_forfeit_mission(mission);
}
