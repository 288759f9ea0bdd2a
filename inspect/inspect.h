// inspect.h: the commands of tools/inspect, which shows developers what the game creates. A command prints
// lines, whose values are separated by tabs, or writes a picture file. It opens no window. Begin with the
// table of commands in inspect.cpp.
//
// The comments of the commands begin with their arguments:
//     HIP             a star's Hipparcos number (catalogue number); Sol's is 0
//     BODY            the number of a planet or moon in the star's system
//     LAT LON         a place on a body: latitude and longitude, in degrees
//     SUN             how high the sun stands there, in degrees above the horizon
//     FILE.png        the picture that the command writes
//     PANE:COMPONENT  presses this control of a window, for example 0:3; with =VALUE, sets the control
#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Each command is a function with a row in inspect.cpp, which explains the command to the user. arguments[0]
// is the first argument after the name of the command. The functions return the exit code of the program: 0
// on success, 1 or 2 on failure.
using Arguments = std::vector<std::string>;
int inspect_frames(const Arguments& arguments);
int inspect_play(const Arguments& arguments);
int inspect_monkey(const Arguments& arguments);
int inspect_stage(const Arguments& arguments);
int inspect_random(const Arguments& arguments);

int inspect_star(const Arguments& arguments);
int inspect_system(const Arguments& arguments);
int inspect_galaxy(const Arguments& arguments);
int inspect_sky(const Arguments& arguments);
int inspect_edit(const Arguments& arguments);
int inspect_import(const Arguments& arguments);

int inspect_body(const Arguments& arguments);
int inspect_bodies(const Arguments& arguments);
int inspect_older(const Arguments& arguments);
int inspect_texture(const Arguments& arguments);
int inspect_textures(const Arguments& arguments);
int inspect_ring(const Arguments& arguments);
int inspect_ringwalk(const Arguments& arguments);

int inspect_ground(const Arguments& arguments);
int inspect_surface(const Arguments& arguments);
int inspect_descent(const Arguments& arguments);
int inspect_land(const Arguments& arguments);
int inspect_trees(const Arguments& arguments);
int inspect_forest(const Arguments& arguments);
int inspect_animals(const Arguments& arguments);
int inspect_gaits(const Arguments& arguments);
int inspect_herd(const Arguments& arguments);
int inspect_buildings(const Arguments& arguments);
int inspect_cities(const Arguments& arguments);
int inspect_city(const Arguments& arguments);

int inspect_model(const Arguments& arguments);
int inspect_models(const Arguments& arguments);
int inspect_weapons(const Arguments& arguments);
int inspect_letters(const Arguments& arguments);
int inspect_ship(const Arguments& arguments);
int inspect_ships(const Arguments& arguments);
int inspect_template(const Arguments& arguments);
int inspect_templates(const Arguments& arguments);
int inspect_station(const Arguments& arguments);
int inspect_stations(const Arguments& arguments);

int inspect_station_list(const Arguments& arguments);
int inspect_census(const Arguments& arguments);
int inspect_endure(const Arguments& arguments);
int inspect_docking(const Arguments& arguments);
int inspect_damage(const Arguments& arguments);

int inspect_shop(const Arguments& arguments);
int inspect_shipyard(const Arguments& arguments);
int inspect_offers(const Arguments& arguments);
int inspect_contract(const Arguments& arguments);

int inspect_title(const Arguments& arguments);
int inspect_windows(const Arguments& arguments);
int inspect_help(const Arguments& arguments);
int inspect_dock(const Arguments& arguments);
int inspect_advert(const Arguments& arguments);
int inspect_options(const Arguments& arguments);
int inspect_designer(const Arguments& arguments);

int inspect_save(const Arguments& arguments);
int inspect_load(const Arguments& arguments);
int inspect_resave(const Arguments& arguments);
int inspect_mangle(const Arguments& arguments);

// ---- functions that several commands use. If they fail, they print or log the reason and end the program.

// Returns the index of the star with this Hipparcos number.
int find_star(const std::string& hip);
// Returns the absolute path of a file that the user has named. The program itself runs in the game folder, so
// a relative path would lead there.
std::string caller_path(const std::string& path);
// Writes a PNG file. The pixels are 0x00RRGGBB, row by row from the top.
void write_png(const std::string& path, const uint32_t* pixels, int width, int height);

// Prepares drawing without starting the game. What is drawn goes into a picture of this size in memory; no
// window opens. Loads textures and font, and sets a white material, a light from the upper left and a camera
// at the origin.
void start_picture(int width, int height);
// Writes what has been drawn into a PNG file. Returns 0, the exit code for success.
int save_picture(const std::string& path);

// Loads the surface of a planet or moon. The first two arguments are HIP and BODY.
void enter_ground(const Arguments& arguments);
// Reads LAT and LON from the arguments `first` and `first` + 1.
struct Ground_place read_ground_place(const Arguments& arguments, size_t first);
double time_ground_frame();  // draws the 3D scene, and returns how many milliseconds that has taken
