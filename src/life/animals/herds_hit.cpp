// Damages and kills the animals that weapons hit.
#include <algorithm>

#include "device/picture/bmp_list.h"
#include "life/animals/herds_local.h"
#include "surface/fractal.h"
#include "weapons/explosion.h"

void fran_destroy_animal(FRANT_animal& animal) {
    animal.dead = true;
    const SDANT_animal& kind = *animal.slot.animal;
    constexpr float SPEED = 0, SCALE = 1;
    // Fragments aren't needed: the animal's own parts fly off.
    hwex_create_explosion(animal.position, animal.down, kind.radius, SPEED, BM_STONE_SLOT, HWEX_NO_FRAGMENTS,
                          HWEX_WITH_SOUND);
    for (int i = 0; i < kind.part_count; ++i)
        hwex_create_fragment(animal.position, kind.radius, SCALE, animal.down, kind.parts[i].mesh);
}

bool fran_det_animal_hits(LFT_shot& shot) {
    constexpr int DEADLY = 10;
    // There are only animals while a planet's surface is shown, not in space or in a ring of asteroids.
    if (!fr_surface_active || frrg_ring_active) return false;
    bool hit = false;
    for (int i = 0; i < fran_near_count; ++i) {
        FRANT_animal& animal = *fran_near_animals[i];
        if (animal.dead || !lf_shot_hits(shot, animal.position, animal.slot.animal->radius)) continue;
        // The limit keeps the sum from overflowing.
        animal.damage = uint16_t(animal.damage + std::clamp(shot.damage, 0, DEADLY));
        if (animal.damage >= DEADLY) fran_destroy_animal(animal);
        if (shot.kind == LF_ROUND) return true;
        hit = true;
    }
    return hit;
}
