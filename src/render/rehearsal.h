// rehearsal.h: every kind of draw is made once at start-up, where nobody sees it.
//
// Drivers compile at a program's first use. Software OpenGL does so again for each mix of blending, depth and
// sampling, for 30 to 100 ms when its cache on the disk is new: a stumble at the first shot, the first
// explosion and the first tree. A new kind of draw works without a row in the table, but stumbles once.
#pragma once

void rn_rehearse_draws();  // after the shaders are loaded; leaves picture and states as they were
