// inspect.h: the words of tools/inspect. It prints tab-separated lines or writes a picture, and needs no
// window. Begin with the table in inspect.cpp.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Each word has a function, and a row in inspect.cpp that tells what it does. arguments[0] is what follows
// the word. Returns the exit code.
using Words = std::vector<std::string>;
int inspect_frames(const Words& arguments);
int inspect_play(const Words& arguments);
int inspect_monkey(const Words& arguments);
int inspect_stage(const Words& arguments);
int inspect_random(const Words& arguments);

int inspect_star(const Words& arguments);
int inspect_system(const Words& arguments);
int inspect_galaxy(const Words& arguments);
int inspect_sky(const Words& arguments);
int inspect_edit(const Words& arguments);
int inspect_import(const Words& arguments);

int inspect_body(const Words& arguments);
int inspect_bodies(const Words& arguments);
int inspect_older(const Words& arguments);
int inspect_texture(const Words& arguments);
int inspect_textures(const Words& arguments);
int inspect_ring(const Words& arguments);
int inspect_ringwalk(const Words& arguments);

int inspect_ground(const Words& arguments);
int inspect_surface(const Words& arguments);
int inspect_descent(const Words& arguments);
int inspect_land(const Words& arguments);
int inspect_trees(const Words& arguments);
int inspect_forest(const Words& arguments);
int inspect_animals(const Words& arguments);
int inspect_gaits(const Words& arguments);
int inspect_herd(const Words& arguments);
int inspect_buildings(const Words& arguments);
int inspect_cities(const Words& arguments);
int inspect_city(const Words& arguments);

int inspect_model(const Words& arguments);
int inspect_models(const Words& arguments);
int inspect_weapons(const Words& arguments);
int inspect_letters(const Words& arguments);
int inspect_ship(const Words& arguments);
int inspect_ships(const Words& arguments);
int inspect_template(const Words& arguments);
int inspect_templates(const Words& arguments);
int inspect_station(const Words& arguments);
int inspect_stations(const Words& arguments);

int inspect_station_list(const Words& arguments);
int inspect_census(const Words& arguments);
int inspect_endure(const Words& arguments);
int inspect_docking(const Words& arguments);
int inspect_damage(const Words& arguments);

int inspect_shop(const Words& arguments);
int inspect_shipyard(const Words& arguments);
int inspect_offers(const Words& arguments);
int inspect_contract(const Words& arguments);

int inspect_title(const Words& arguments);
int inspect_windows(const Words& arguments);
int inspect_help(const Words& arguments);
int inspect_dock(const Words& arguments);
int inspect_advert(const Words& arguments);
int inspect_options(const Words& arguments);
int inspect_designer(const Words& arguments);

int inspect_save(const Words& arguments);
int inspect_load(const Words& arguments);
int inspect_resave(const Words& arguments);
int inspect_mangle(const Words& arguments);

int find_star(const std::string& hip);             // its index; ends the program when no star has that number
std::string caller_path(const std::string& path);  // as whoever called it means it: we run in the game folder
// 0x00RRGGBB, top row first. Ends the program when the file can't be written.
void write_png(const std::string& path, const uint32_t* pixels, int width, int height);

// Opens a picture without a window, with textures, font and a light from the upper left; and writes it.
void start_picture(int width, int height);
int save_picture(const std::string& path);

// For the words that begin with HIP BODY: loads that surface (scenes/ground.h), or ends the program.
void enter_ground(const Words& arguments);
struct Ground_place read_ground_place(const Words& arguments, size_t first);  // LAT LON
double time_ground_frame();                                                   // draws it; milliseconds
