// models.h: counts all models, for tests that look for models that nobody deletes.
#pragma once
#include <gtest/gtest.h>

#include "mesh/poly_def.h"

// Returns how many models are in use. Fails the test unless each has both a record in a pool and a row in the
// Poly Table.
inline int count_models() {
    int records = 0, rows = 0;
    for (int c = 1; c <= INT_CLASSES; ++c)
        for (int i = 0; i < in_poly_classes[c].records; ++i) records += in_poly_defs[c][i].vertex_count != 0;
    for (uint16_t row = 0; row < INT_POLY_TABLE_ROWS; ++row) rows += sp_find_model(row) != nullptr;
    EXPECT_EQ(records, rows);
    return records;
}
