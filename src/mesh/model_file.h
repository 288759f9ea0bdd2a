// model_file.h: reads the models in the folder objects/, text files with a vertex or a face in each line.
//
// If a file is missing, too short, too large or faulty, the program ends with a message that names the file
// and mostly the line.
#pragma once
#include "mesh/sys_design.h"

// Reads a file into a working model. Sets index_count to the number of indices that are needed to draw it.
void in_read_polygon_file(const char* path, SDT_work_poly& work, int32_t& index_count);
// Returns the slot of the texture "textures/NAME". Loads the file if it isn't loaded yet.
uint16_t in_load_poly_texture(const char* name);
// Reads a file into a part and sets the part's type. Overwrites sd_work_poly.
void sd_read_part_file(const char* path, int32_t type, SDT_poly_def& part);
// Reads a file into this row of the Poly Table, as a plain list of triangles. Replaces the model that was
// there. Only tests call this.
void in_create_d3d_polygon_file(const char* path, uint16_t row);
