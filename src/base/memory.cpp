#include "base/memory.h"

#include <cstdlib>

#include "base/utility.h"

size_t in_malloc_total;

void* in_malloc(size_t bytes, const char* label) {
    in_malloc_total += bytes;
    ut_diag("Allocating Memory : %s -> %zu %zx\n", label, bytes, in_malloc_total);
    void* memory = calloc(bytes ? bytes : 1, 1);
    if (!memory) UT_FATAL("FAIL to allocate memory : %s -> %zu", label, bytes);
    return memory;
}
