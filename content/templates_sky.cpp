#include "templates.h"
void add_sky_templates(std::vector<Job>&) {}
