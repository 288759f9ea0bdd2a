#include "frame/init_designs.h"

#include "base/utility.h"
#include "life/animals/animal.h"
#include "mesh/design_library.h"
#include "shipgen/sys_ship_part_design.h"

void sd_init_design_library() {
    sd_create_thrust_objects();
    sdsh_load_ship_parts();
    // the parts of stations and buildings come here, in this order, each with its subsystem
    sdan_init();
    ut_diag("\n\nSIZE OF SDT_poly_def : %d\n", int(sizeof(SDT_poly_def)));
}
