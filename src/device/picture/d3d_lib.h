// d3d_lib.h: the picture, in three parts.
//
// device/ is the only code that talks to SDL, OpenGL and OpenAL. Begin here for the picture, with
// input/di_lib.h for keys and sticks, with sound/sound_fx.h for sound.
//
//   d3d_lib_screen.h   window and modes, the 2D layer over the picture, presenting it
//   d3d_lib_states.h   the one record of states that draws go by: transforms, light, texture stages, shaders
//   d3d_lib_draw.h     textures, buffers, draws and clears
//
// Callers write states; a draw sends only what differs from what the graphics card last got, so setting a
// state to what it already is costs nothing.
//
// Conventions: x right, -y up, +z ahead; row vectors (p * world * view * projection); the picture's row 0 is
// its top row; colours are 0xAARRGGBB. Clockwise culling is the usual one: it drops the backs of our models.
#pragma once
#include "device/picture/d3d_lib_draw.h"
#include "device/picture/d3d_lib_screen.h"
#include "device/picture/d3d_lib_states.h"
