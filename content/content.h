// content.h: the program that fills a game folder with pictures, models, sounds and the files of data/.
//
// Begin here. pictures/, models/ and audio/ each have a kit: picture.h, model.h, and synth.h with score.h.
//
// Every file is one job. Jobs run in parallel, so a job writes its own file and shares no state; what it
// draws depends on nothing but its own seeds, and comes out the same on every machine.
#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct Job {
    std::string path;                                 // from the game folder, its folders included
    std::function<void(const std::string& to)> make;  // writes it there, under another name
    bool by_game = false;  // made by the game itself, from the other files: after them, one at a time
};

// One function for each kind of content, called by main; each adds its files to the list. The first takes
// everything in the folder `data`, *.gz unpacked.
void add_data_files(std::vector<Job>& jobs, const std::string& data);
void add_fonts(std::vector<Job>& jobs);
void add_ui_textures(std::vector<Job>& jobs);
void add_engine_textures(std::vector<Job>& jobs);
void add_ship_textures(std::vector<Job>& jobs);
void add_station_textures(std::vector<Job>& jobs);
void add_building_textures(std::vector<Job>& jobs);
void add_plant_textures(std::vector<Job>& jobs);
void add_animal_textures(std::vector<Job>& jobs);
void add_weapon_textures(std::vector<Job>& jobs);
void add_sky_textures(std::vector<Job>& jobs);
void add_ground_textures(std::vector<Job>& jobs);
void add_objects(std::vector<Job>& jobs);     // the 199 models
void add_animations(std::vector<Job>& jobs);  // the 64 of the animals
void add_texture_templates(std::vector<Job>& jobs);
void add_ship_templates(std::vector<Job>& jobs);  // the 24 ships and the city train
void add_sounds(std::vector<Job>& jobs);
void add_music(std::vector<Job>& jobs);

// Writes the whole file. A failure ends the program with a message.
void write_file(const std::string& path, const void* bytes, size_t size);
void write_file(const std::string& path, const std::string& text);
[[noreturn]] void fail(const std::string& message);
[[noreturn]] void fail_on_file(const char* verb, const std::string& path);  // with the reason that errno has
