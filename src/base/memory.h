// memory.h: the memory of all fixed pools, taken once at start-up, and the search for free slots.
#pragma once
#include <cstddef>

// Zeroed memory that lives until exit, written to the diagnostics log with the running total. When there is
// none the program ends. Untouched pages cost nothing, so leave unused records alone.
void* in_malloc(size_t bytes, const char* label);
extern size_t in_malloc_total;  // bytes

template <typename T>
T* in_malloc_array(size_t count, const char* label) {
    return static_cast<T*>(in_malloc(count * sizeof(T), label));
}

// Has the system hand over the pages of a new pool now. For megabytes that a single frame would be the first
// to fill: on a virtual machine that frame would take twice as long.
void mem_touch(void* memory, size_t bytes);
void mem_touch_heap();  // the same for what the graphics driver will take in play

// Finds free slots of a fixed pool, lowest first. Whether a slot is free stands in its record;
// `first_maybe_free` only remembers below which slot none is, so whoever frees one tells it.
struct MEMT_pool {
    const char* label;
    int size;
    int first_maybe_free;
};

// The lowest free slot, -1 when all are taken. The caller marks the record and, when -1, logs the loss.
template <typename Is_free>
int mem_find_free_slot(MEMT_pool& pool, Is_free is_free) {
    while (pool.first_maybe_free < pool.size && !is_free(pool.first_maybe_free)) ++pool.first_maybe_free;
    return pool.first_maybe_free < pool.size ? pool.first_maybe_free : -1;
}

inline void mem_note_free_slot(MEMT_pool& pool, int slot) {
    if (slot < pool.first_maybe_free) pool.first_maybe_free = slot;
}
