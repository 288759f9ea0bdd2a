// model_file.h: reads the models of objects/, text files with a vertex or a face on each line.
//
// A file that is missing, short or wrong ends the program with a message that names it and its line.
#pragma once
#include "mesh/sys_design.h"

// Also gives the number of indices that drawing it takes.
void in_read_polygon_file(const char* path, SDT_work_poly& work, int32_t& index_count);
// The slot of "textures/NAME", loaded at the first call.
uint16_t in_load_poly_texture(const char* name);
// Reads a file into a part of that type, through sd_work_poly.
void sd_read_part_file(const char* path, int32_t type, SDT_poly_def& part);
// Reads a file into that row of the Poly Table, as a plain list of triangles and in place of the row's model.
void in_create_d3d_polygon_file(const char* path, uint16_t row);
