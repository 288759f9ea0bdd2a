// convert.h: from a working model to a poly def with its row in the Poly Table.
#pragma once
#include "mesh/sys_design.h"

// The way of nearly every builder. The slot holds the row of the model's last version, which is given back,
// or INT_NO_MODEL; afterwards that of the new one, INT_NO_MODEL when it is too large or no room is left
// (logged).
void sd_prepare_d3d_structure(uint16_t& slot, SDT_work_poly& work);

// The same in two steps. Preparing gives each vertex one pair of texture coordinates (splitting it where
// faces disagree), and two-sided faces a back. A model that would outgrow its lists stays as it was: 1, else
// 0.
int sdpg_prepare_d3d_poly(SDT_work_poly& work);
void sd_create_d3d_structure(uint16_t& slot, SDT_work_poly& work);

// For builders that keep records of their own: fills one that sp_find_free_poly_def gave, with indices or as
// a plain list of triangles. 0, or 1, an entry and a free record when the model doesn't fit.
int in_convert_d3d_def(const SDT_work_poly& work, INT_d3d_poly_def& poly_def);
int in_convert_d3d_poly_def(const SDT_work_poly& work, INT_d3d_poly_def& poly_def);
// The plain list again, but its normals keep only their y, and the record's buffers aren't filled.
int in_convert_d3d_lpoly_def(const SDT_work_poly& work, INT_d3d_poly_def& poly_def);
