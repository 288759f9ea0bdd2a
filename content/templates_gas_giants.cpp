#include "templates.h"
void add_gas_giant_templates(std::vector<Job>&) {}
