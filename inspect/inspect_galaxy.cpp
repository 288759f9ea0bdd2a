// inspect_galaxy.cpp: commands that find stars, print star systems and read star catalogues.
#include <cstdio>
#include <cstdlib>

#include "base/maths.h"
#include "galaxy/galaxy.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_db_import.h"
#include "galaxy/star_names.h"
#include "galaxy/system_text.h"
#include "inspect.h"
#include "scenes/galaxy.h"
#include "scenes/game.h"

// system HIP...: prints the planets and moons of these stars. sl_print_system explains the lines.
int inspect_system(const Arguments& arguments) {
    scene_start_galaxy();
    for (const std::string& argument : arguments) {
        std::string text;
        constexpr uint32_t TIME = 0;  // has no effect on the lines
        sl_print_system(find_star(argument), TIME, text);
        fputs(text.c_str(), stdout);
    }
    return 0;
}

// star TEXT: finds a star by its name. Prints its Hipparcos number, name, distance from Sol in parsecs, and
// spectral class.
int inspect_star(const Arguments& arguments) {
    scene_start_galaxy();
    std::string text;
    for (const std::string& word : arguments) text += (text.empty() ? "" : " ") + word;
    const int star = gldb_find_star_name(text.c_str());
    if (star == -1) {
        fprintf(stderr, "inspect: no star is called %s\n", text.c_str());
        return 1;
    }
    char name[GL_STAR_NAME_SIZE], spectra[8];
    gldb_det_star_name(gl_galaxy_db[star], name);
    gldb_det_star_spectra(gl_galaxy_db[star], spectra);
    printf("%d\t%s\t%.2f\t%s\n", gl_galaxy_db[star].hip, name, double(sl_det_sol_distance(star)), spectra);
    return 0;
}

// galaxy: creates the systems of all stars. Prints their number, the seconds that it took, and a checksum. If
// the checksum has changed, so have worlds that players know.
int inspect_galaxy(const Arguments&) {
    scene_start_galaxy();
    constexpr int EVERY_STAR = 1;
    SLT_galaxy_sum sum;
    const double seconds = scene_time([&sum] { sum = sl_sum_systems(EVERY_STAR); }) / 1'000;
    printf("%d\t%.2f\t%016llx\n", sum.systems, seconds, static_cast<unsigned long long>(sum.sum));
    return 0;
}

// import hipparcos MAIN [DESIGNATIONS [NAMES]], or import combined FILE: reads star catalogues and prints a
// line for each star: Hipparcos number, Henry Draper number, name, spectral class, distance, absolute
// magnitude, x, y, z.
int inspect_import(const Arguments& arguments) {
    scene_start_galaxy();
    if (arguments[0] == "hipparcos") {
        gldbhp_read_galaxy_file(caller_path(arguments[1]).c_str(), gl_galaxy_db);
        gldb_create_hipparcos_table();  // designations find their stars by this table
        if (arguments.size() > 2)
            gldbhp_read_designation_file(caller_path(arguments[2]).c_str(), gl_galaxy_db);
        if (arguments.size() > 3) gldbhp_add_common_name(caller_path(arguments[3]).c_str(), gl_galaxy_db);
    } else if (arguments[0] == "combined" && arguments.size() == 2) {
        gldbbk_read_galaxy_file(caller_path(arguments[1]).c_str(), gl_galaxy_db);
    } else {
        fprintf(stderr, "inspect: import takes hipparcos and one to three files, or combined and one\n");
        return 2;
    }
    for (int i = 0; i < gl_star_count; ++i) {
        const GLT_galaxy_db& star = gl_galaxy_db[i];
        char name[GL_STAR_NAME_SIZE], spectra[8];
        gldb_det_star_name(star, name);
        gldb_det_star_spectra(star, spectra);
        printf("%d\t%d\t%s\t%s", star.hip, star.hd, name, spectra);
        // The field `parallax` holds the distance in parsecs.
        for (const double value : {star.parallax, star.abs_mag, star.x, star.y, star.z})
            printf("\t%.4f", value);
        printf("\n");
    }
    return 0;
}
