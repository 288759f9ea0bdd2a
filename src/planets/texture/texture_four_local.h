// texture_four_local.h: computes with four floats at a time. The results are exactly the same as with single
// floats.
#pragma once
#include <cstring>

using Four = float __attribute__((vector_size(16)));
using Four_ints = int __attribute__((vector_size(16)));

inline Four read_four(const float* from) {
    Four four;
    memcpy(&four, from, sizeof four);
    return four;
}
template <class T, class Vector>
void write_four(T* to, Vector four) {
    memcpy(to, &four, sizeof four);
}
