// sys_ship_engine_design.h: engines of ships: their models, the clusters they come in, and their flames.
//
// All engines of a kind share one mesh, made once for each design. Each flame is the component just behind
// its engine.
#pragma once
#include "shipgen/ship_records.h"

// Copies the rows of the flame models into the design.
void sdshen_set_exhaust_meshes(SDSHT_ship_temp& temp);

// Make the mesh of an engine whose width and length are set, in the profile of the design's style; mesh and
// radius are written.
void sdshen_create_engine_mesh(const SDSHT_ship_temp& temp, SDSHENT_engine& engine);
void sdshen_create_retro_engine_mesh(const SDSHT_ship_temp& temp, SDSHENT_retro_engine& engine);

// Adds the engines of the cluster's layout with their flames, then the cowling around them and, for layouts
// 10 and 20, the strut that holds it. Writes the extents, by which hulls are sized.
void sdshen_create_engine_cluster(SDSHT_ship_temp& temp, SDSHENT_engine_cluster& cluster);
// Moves a cluster that was built at the origin onto the wing, which sd_work_poly still holds.
void sdshen_add_wing_engine(SDSHT_ship_temp& temp, const SDT_wing_comp& wing,
                            SDSHENT_engine_cluster& cluster);
// Puts temp.retros[0] and its flame at that place, and temp.retros[1], its mirror, at the other side.
void sdshen_add_retro_engines(SDSHT_ship_temp& temp, const MTT_vector& position);
