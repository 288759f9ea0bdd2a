#include "frame/init_designs.h"

#include "base/utility.h"
#include "life/animals/animal.h"
#include "mesh/design_library.h"
#include "shipgen/sys_ship_part_design.h"
#include "structures/buildings/building.h"
#include "structures/station/station_design.h"

void sd_init_design_library() {
    sd_create_thrust_objects();
    sdsh_load_ship_parts();
    sdst_load_station_parts();
    sdbd_load_build_parts();
    sdan_init();
    ut_diag("\n\nSIZE OF SDT_poly_def : %d\n", int(sizeof(SDT_poly_def)));
}
