// rules.h: what always holds in the running game, whatever the player does. The monkey, the career and
// `inspect endure` check it.
//
// One that is broken goes into the error log with frame and slot, once for each slot.
#pragma once

void scene_check_rules();  // after each frame
