// rules.h: checks after each frame what must always hold in the running game, whatever the player does: no
// ship has a negative cargo, for example. Used by the monkey (monkey.h), the career (career.h) and `inspect
// endure`.
//
// A broken rule is written to the error log with the frame and the slot of the ship, station or missile: once
// for each rule and slot.
#pragma once

void scene_check_rules();
