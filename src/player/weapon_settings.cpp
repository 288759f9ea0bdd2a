#include "player/weapon_settings.h"

int32_t scwn_disable_railguns, scwn_disable_lasers, scwn_disable_plasma_cannons;
int32_t scwn_turret_mode, scwn_never_target_police, scwn_never_target_navy;

void scwn_reset_weapon_settings() {
    scwn_disable_railguns = scwn_disable_lasers = scwn_disable_plasma_cannons = 0;
    scwn_turret_mode = SCWN_TURRETS_DISABLED;
    scwn_never_target_police = scwn_never_target_navy = 1;
}
