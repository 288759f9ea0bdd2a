#include "base/memory.h"

#include <cstdlib>

#include "base/utility.h"

size_t in_malloc_total;

void* in_malloc(size_t bytes, const char* label) {
    in_malloc_total += bytes;
    ut_diag("Allocating Memory : %s -> %zu %zx\n", label, bytes, in_malloc_total);
    void* memory = calloc(bytes ? bytes : 1, 1);  // calloc may return null for 0 bytes
    if (!memory) UT_FATAL("FAIL to allocate memory : %s -> %zu", label, bytes);
    return memory;
}

void mem_touch(void* memory, size_t bytes) {
    constexpr size_t PAGE = 4'096;
    // Without `volatile` the compiler could leave the writes out, because nothing reads them.
    volatile char* const first = static_cast<char*>(memory);
    for (size_t at = 0; at < bytes; at += PAGE) first[at] = 0;
}

void mem_touch_heap() {
    // 24 MB: free() keeps blocks below 32 MB for malloc (see sy_keep_freed_memory), and returns larger blocks
    // to the operating system.
    constexpr size_t SPARE = 24 << 20;
    void* spare = malloc(SPARE);
    if (spare) mem_touch(spare, SPARE);
    free(spare);
}
