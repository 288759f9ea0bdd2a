// memory.h: allocates the game's pools (arrays of fixed size) at start-up, and finds free slots in them.
#pragma once
#include <cstddef>

// Allocates memory, filled with zeros, that is never freed. Logs `label` and the size to the diagnostics log.
// If there isn't enough memory, the program ends. Don't clear records before they are used: the operating
// system provides memory only when it is first written to, so untouched records cost nothing.
void* in_malloc(size_t bytes, const char* label);
extern size_t in_malloc_total;  // bytes that in_malloc has allocated so far

// Does the same for an array of `count` records.
template <typename T>
T* in_malloc_array(size_t count, const char* label) {
    return static_cast<T*>(in_malloc(count * sizeof(T), label));
}

// Writes to every page of newly allocated memory, so that the operating system provides the memory now and
// not during the game. Use this for blocks of several megabytes: on a virtual machine, the frame that first
// fills such a block would take twice as long. Existing contents are damaged.
void mem_touch(void* memory, size_t bytes);
// Writes to 24 MB of the heap, so that the operating system provides them now: the graphics driver will use
// them while the game is played.
void mem_touch_heap();

// Remembers where to search a pool for a free slot. The pool's own records say which slots are free.
struct MEMT_pool {
    const char* label;     // name of the pool, for the log
    int size;              // number of slots
    int first_maybe_free;  // all slots before this one are in use
};

// Returns the lowest slot for which is_free(slot) is true, or -1 if the pool is full. The caller then marks
// the slot's record as used, and logs an error if the pool was full.
template <typename Is_free>
int mem_find_free_slot(MEMT_pool& pool, Is_free is_free) {
    while (pool.first_maybe_free < pool.size && !is_free(pool.first_maybe_free)) ++pool.first_maybe_free;
    return pool.first_maybe_free < pool.size ? pool.first_maybe_free : -1;
}

// Call this after freeing a slot, or mem_find_free_slot won't find it.
inline void mem_note_free_slot(MEMT_pool& pool, int slot) {
    if (slot < pool.first_maybe_free) pool.first_maybe_free = slot;
}
