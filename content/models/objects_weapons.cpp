// Models of guns, of missiles, of the fins on both, of debris collectors, and of the cargo containers that
// float in space.
#include <string>

#include "model.h"

namespace {

constexpr const char *GUN = "gun.bmp", *MISSILE = "missile.bmp", *CARGO = "cargo_debris.bmp";
constexpr Cell GUN_SKIN = {0, 128, 19, 255}, MISSILE_SKIN = {0, 0, 19, 255}, ENGINE = {200, 200, 255, 255},
               FIN = {200, 0, 255, 39};

// ---- bodies: their profile joins a front half and a rear half of four points each, written as make_profile
// reads them. Point 0 is the muzzle or the nose. The game also uses the front half alone, for pods beside a
// gun.
// clang-format off
constexpr const char* FRONTS[] = {
    "0:0 25:10 60:24 100:40", "0:0 55:6 85:16 100:28", "0:0 80:0 100:8 100:24",
    "0:0 35:9 70:18 100:27",  "0:0 70:5 90:16 62:28",  "0:0 40:0 40:14 100:22",
};
constexpr const char* BACKS[] = {
    "100:50 100:72 100:96 0:100", "100:55 100:80 70:97 0:100", "72:48 72:80 100:88 0:100",
    "85:45 100:70 60:95 0:100",   "60:50 90:72 90:94 0:100",   "65:55 75:80 100:98 0:100",
};

constexpr struct {
    const char* name;
    const char* texture;
    Cell cell;
    int front, back;  // rows of FRONTS and BACKS, counted from 1
} BODIES[] = {
    {"gun1",       GUN,     GUN_SKIN,     6, 1},
    {"gun2",       GUN,     GUN_SKIN,     3, 2},
    {"gun3",       GUN,     GUN_SKIN,     6, 3},
    {"gun4",       GUN,     GUN_SKIN,     5, 4},
    {"gun5",       GUN,     GUN_SKIN,     3, 5},
    {"gun6",       GUN,     GUN_SKIN,     6, 6},
    {"gun7",       GUN,     GUN_SKIN,     2, 3},
    {"collector1", MISSILE, MISSILE_SKIN, 3, 1},
    {"collector2", MISSILE, MISSILE_SKIN, 6, 2},
};

// ---- fins: flat, visible from both sides, with the lower edge on the z axis
struct Corner {
    int up, back;  // in hundredths of the fin's height and length
};
constexpr struct {
    const char* name;
    const char* texture;
    Corner top, rear;  // the highest corner, and the upper corner at the rear end
} FINS[] = {
    {"gun_fin1",      GUN,     {100,  60}, {100, 100}},  // swept
    {"gun_fin2",      GUN,     {100,  25}, { 45, 100}},  // high in front, low behind
    {"gun_fin3",      GUN,     {100,  45}, {100,  75}},  // a trapezium
    {"gun_rear_fin4", GUN,     {100,  70}, { 85, 100}},
    {"missile_fin1",  MISSILE, {100,  75}, {100, 100}},
    {"missile_fin2",  MISSILE, {100,  50}, {100, 100}},
    {"missile_fin3",  MISSILE, {100,  30}, {100,  70}},
    {"missile_fin4",  MISSILE, {100,  85}, { 60, 100}},
    {"missile_fin5",  MISSILE, {100,  15}, { 35, 100}},
    {"missile_fin6",  MISSILE, {100,  60}, { 80,  85}},
    {"missile_fin7",  MISSILE, {100,  90}, { 95, 100}},
};
// clang-format on

// The corners are front, top, and the lower and the upper corner at the rear. The game takes vertex 1 for the
// highest and vertex 2 for the rearmost one.
Model make_fin(const char* texture, Corner top, Corner rear) {
    Model model = {.texture = texture, .vertices = {}, .faces = {}, .two_sided = true};
    for (const Corner& c : {Corner{0, 0}, top, {0, 100}, rear})
        model.vertices.push_back({0, -c.up / 100.0, -c.back / 100.0});
    add_faces(model, {{0, 1, 3, 2}});
    project_texels(model, 'x', FIN);
    return model;
}

// The fin has two blades, one behind the other, with a notch between them. `front_height` is the height of
// the front blade and `notch` that of the notch, both in hundredths of the rear blade's height. The game
// takes vertex 5 for the highest and vertex 6 for the rearmost one.
Model make_tail_fin(int front_height, int notch) {
    Model model = {.texture = GUN, .vertices = {}, .faces = {}, .two_sided = true};
    for (const Corner& c :
         {Corner{0, 0}, {front_height, 30}, {front_height, 45}, {notch, 50}, {0, 60}, {100, 85}, {35, 100}})
        model.vertices.push_back({0, -c.up / 100.0, -c.back / 100.0});
    add_faces(model, {{0, 1, 2, 3}, {0, 3, 4}, {3, 5, 6, 4}});
    project_texels(model, 'x', FIN);
    return model;
}

void add_body(std::vector<Job>& jobs, const std::string& name, const char* texture, Cell cell, int front,
              int back) {
    const std::string points = std::string(FRONTS[front - 1]) + " " + BACKS[back - 1];
    add_model(jobs, name, [=] { return make_profile(texture, cell, points); });
}

// Humans have 18 missiles ("missile1" and on), and aliens 18 ("missile_a1" and on). The first three rear
// halves are for humans, the last three for aliens.
void add_missiles(std::vector<Job>& jobs) {
    for (int k = 0; k < 18; ++k) {
        const std::string number = std::to_string(k + 1);
        const int front = k % 6 + 1, human_back = k / 6 + 1, alien_back = human_back + 3;
        add_body(jobs, "missile" + number, MISSILE, MISSILE_SKIN, front, human_back);
        add_body(jobs, "missile_a" + number, MISSILE, MISSILE_SKIN, front, alien_back);
    }
}

Model make_container() {
    constexpr Cell PANEL = {2, 2, 97, 97};
    return make_profile(CARGO, PANEL, "0:0 88:0 100:8 100:92 88:100 0:100", CONTAINER);
}

Model make_container_strap() {
    constexpr Cell UNUSED = {};  // make_profile ignores the cell of EDGES
    return make_profile(CARGO, UNUSED, "0:0 100:0 100:100 0:100", EDGES);
}

}  // namespace

void add_weapon_models(std::vector<Job>& jobs) {
    for (const auto& b : BODIES) add_body(jobs, b.name, b.texture, b.cell, b.front, b.back);
    add_missiles(jobs);
    add_model(jobs, "missile_engine2", [] {
        return make_profile(MISSILE, ENGINE, "0:0 100:0 100:20 100:40 100:60 100:80 100:100 0:100");
    });

    for (const auto& f : FINS) add_model(jobs, f.name, [f] { return make_fin(f.texture, f.top, f.rear); });
    add_model(jobs, "gun_rear_fin1", [] { return make_tail_fin(60, 30); });
    add_model(jobs, "gun_rear_fin2", [] { return make_tail_fin(85, 15); });

    add_model(jobs, "cargo_debris", make_container);
    add_model(jobs, "cargo_debris2", make_container_strap);
}
