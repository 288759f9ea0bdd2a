// content.h: the program that fills a game folder with pictures, models, sounds and the files of data/.
//
// Begin here. Each folder has a header with its tools: pictures/picture.h, models/model.h, audio/synth.h for
// sounds and audio/score.h for music.
//
// A job makes one file. Jobs run in parallel, so a job writes its own file only and shares no state with
// others. What it makes depends on nothing but its own seeds, and is the same on every machine.
#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct Job {
    std::string path;  // of the finished file, relative to the game folder
    // Writes the file to the path `to`. That is a temporary name: make_file renames the file afterwards.
    std::function<void(const std::string& to)> make;
    // True if the game's own code makes the file. These jobs read files that other jobs make, and use the
    // game's global state. So they run last, one at a time.
    bool by_game = false;
};

// Each of these adds the jobs for one kind of content to the list; main calls them all.

// Adds jobs that copy all files of the folder `data`, and unpack those whose names end in ".gz".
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
void add_objects(std::vector<Job>& jobs);     // the 199 models of parts that the game builds things from
void add_animations(std::vector<Job>& jobs);  // the 64 animations of animals
void add_texture_templates(std::vector<Job>& jobs);  // from which the game paints planets, suns and nebulae
void add_ship_templates(std::vector<Job>& jobs);     // the 24 ships and the city train
void add_sounds(std::vector<Job>& jobs);
void add_music(std::vector<Job>& jobs);

// Writes a whole file, replacing an old one. On failure, ends the program with a message.
void write_file(const std::string& path, const void* bytes, size_t size);
void write_file(const std::string& path, const std::string& text);

[[noreturn]] void fail(const std::string& message);
// Ends the program with "can't VERB PATH" and the system's reason from errno.
[[noreturn]] void fail_on_file(const char* verb, const std::string& path);
