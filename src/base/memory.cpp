#include "base/memory.h"

#include <cstdlib>

#include "base/utility.h"

void* in_malloc(size_t bytes, const char* label) {
    static size_t total;
    total += bytes;
    ut_diag("Allocating Memory : %s -> %zu %zx\n", label, bytes, total);
    void* memory = calloc(bytes ? bytes : 1, 1);
    if (!memory) UT_FATAL("FAIL to allocate memory : %s -> %zu", label, bytes);
    return memory;
}
