// convert.h: turns a working model, which is still being built, into a finished model in the Poly Table.
#pragma once
#include "mesh/sys_design.h"

// Puts a finished version of the working model into the Poly Table; most builders end with this call.
// `slot` is the builder's variable for the model's row: the previous model there is freed. After an error,
// which is logged, `slot` is INT_NO_MODEL.
void sd_prepare_d3d_structure(uint16_t& slot, SDT_work_poly& work);

// Step 1 of sd_prepare_d3d_structure: splits vertices at which faces have different texture coordinates, and
// gives two-sided faces a second face for their back. If the model would become too large, logs an error,
// changes nothing and returns 1.
int sdpg_prepare_d3d_poly(SDT_work_poly& work);
// Step 2 of sd_prepare_d3d_structure: makes the finished model.
void sd_create_d3d_structure(uint16_t& slot, SDT_work_poly& work);

// These functions copy a working model into a record that sp_find_free_poly_def has returned. The caller puts
// this record into the Poly Table. If the model doesn't fit, the functions log an error, leave the record
// free and return 1, otherwise 0.

// Copies the model with indices, so that triangles can share vertices.
int in_convert_d3d_def(const SDT_work_poly& work, INT_d3d_poly_def& poly_def);
// Copies the model as a plain list of triangles.
int in_convert_d3d_poly_def(const SDT_work_poly& work, INT_d3d_poly_def& poly_def);
// Copies the model as a plain list of triangles, but keeps only the y of its normals. Sends nothing to the
// graphics device. Only tests call this.
int in_convert_d3d_lpoly_def(const SDT_work_poly& work, INT_d3d_poly_def& poly_def);
