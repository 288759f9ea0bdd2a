// sys_ship_engine_design.h: builds the engines of ships, and places them in clusters with their flames.
//
// All engines of a kind share one model, which is built once for each ship. The component after an engine is
// its flame.
#pragma once
#include "shipgen/ship_records.h"

// Sets flame_rows of the template and its ship: the models of the engine flames.
void sdshen_set_exhaust_meshes(SDSHT_ship_temp& ship_template);

// Builds the model of an engine whose width and length are set, and sets its `mesh` and `radius`. Human and
// alien engines have different profiles.
void sdshen_create_engine_mesh(const SDSHT_ship_temp& ship_template, SDSHENT_engine& engine);
void sdshen_create_retro_engine_mesh(const SDSHT_ship_temp& ship_template, SDSHENT_retro_engine& engine);

// Values of SDSHENT_engine_cluster::layout for engines in pods and under wings. The values 0 to 3 are four
// arrangements of engines behind the fuselage.
enum : int32_t { SDSHEN_LEFT_POD = 10, SDSHEN_RIGHT_POD = 20, SDSHEN_RIGHT_WING = 50, SDSHEN_LEFT_WING = 60 };

// Adds the engines of a cluster with their flames, and a cowling around them. If the cluster is a pod, it
// also gets a strut, which holds it. Sets the size of the cluster, from which the hull takes its own size.
void sdshen_create_engine_cluster(SDSHT_ship_temp& ship_template, SDSHENT_engine_cluster& cluster);
// Moves an engine cluster from the origin, where it was built, to the underside of the wing. sd_work_poly
// must still hold the model of the wing.
void sdshen_add_wing_engine(SDSHT_ship_temp& ship_template, const SDT_wing_comp& wing,
                            SDSHENT_engine_cluster& cluster);
// Adds the right retro engine at this position, and the left retro engine as its mirror image. Each gets a
// flame.
void sdshen_add_retro_engines(SDSHT_ship_temp& ship_template, const MTT_vector& position);
