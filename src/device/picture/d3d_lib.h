// d3d_lib.h: drawing with OpenGL. This header includes the three that make up the library:
//
//   d3d_lib_screen.h   the window, display modes, the 2D layer for windows and text, showing the picture
//   d3d_lib_states.h   how to draw: transforms, light, blending, textures, shaders
//   d3d_lib_draw.h     textures, vertex and index buffers, drawing and clearing
//
// Only the code in device/ calls SDL, OpenGL and OpenAL. For keys, mouse and joystick, begin with
// input/di_lib.h, for sound with sound/sound_fx.h.
//
// Callers first set states, then draw. Only states that have changed since the last draw are sent to the
// graphics card, so setting a state to the value that it already has costs nothing.
//
// Conventions: x points right, y down and z ahead. Vectors are rows: point * world * view * projection. Row 0
// of a picture is its top row. Colours are 0xAARRGGBB. D3D_CULL_CLOCKWISE hides the backs of the game's
// models.
#pragma once
#include "device/picture/d3d_lib_draw.h"
#include "device/picture/d3d_lib_screen.h"
#include "device/picture/d3d_lib_states.h"
