#include "galaxy/name.h"

#include <cstdint>
#include <cstdio>
#include <cstring>

#include "base/maths.h"
#include "base/memory.h"
#include "base/utility.h"
#include "galaxy/name_local.h"
#include "galaxy/star_system.h"

constexpr int MAX_CITY_NAMES = 2'000;

namespace {
struct NMT_city_name {
    char text[31];
};
struct City_names {
    NMT_city_name* names;
    int count;
};
}  // namespace
static City_names human_names, alien_names;

// Reads a whole list of names, one in each line.
static void nm_create_city_name(const char* path, City_names& list) {
    FILE* file = fopen(path, "r");
    if (!file) UT_FATAL("Unable to open File %s", path);
    char line[200];
    list.count = 0;
    while (list.count < MAX_CITY_NAMES && in_read_line(file, line)) {
        if (char* end = strstr(line, "\r\n")) strcpy(end, "\n");  // the file may have carriage returns
        constexpr size_t LONGEST = 30;
        const size_t length = strlen(line);  // length of the name and its line feed
        if (length < 2 || length > LONGEST) continue;
        if (line[length - 1] == '\n') line[length - 1] = 0;
        ut_copy_text(list.names[list.count++].text, sizeof(NMT_city_name), line);
    }
    fclose(file);
    ut_diag("\nNumber of Cities %d", list.count);
    if (!list.count) UT_FATAL("No names in File %s", path);
}

void nm_load_city_names() {
    human_names.names = in_malloc_array<NMT_city_name>(MAX_CITY_NAMES, "City Names");
    alien_names.names = in_malloc_array<NMT_city_name>(MAX_CITY_NAMES, "Alien City Names");
    nm_create_city_name("galaxy/city.txt", human_names);
    nm_create_city_name("galaxy/alien.txt", alien_names);
}

void nm_create_numbered_name(PLT_planet& body) {
    if (body.parent)
        snprintf(body.name, sizeof body.name, "%d%c", body.parent, 'A' + body.moon_no - 1);
    else
        snprintf(body.name, sizeof body.name, "%d", body.body_id);
}

// All names come from one group. Each body gets a random name that suits its type or, if none is left, any
// other name of the group. If all names are used, the body's name is its number.
void nm_create_planet_names(PLT_planet* bodies, int count) {
    struct Entry {
        int type;
        const char* name;
    };
    constexpr int MOST_NAMES = NM_GROUP_TYPES * 4;
    Entry entries[MOST_NAMES];  // the group's names; the first `left` of them aren't used yet
    int left = 0;
    mt_seed_random(bodies[0].hip_id);
    const NMT_name_group& group = nm_name_groups[mt_random() % NM_GROUPS];
    for (int column = 0; column < NM_GROUP_TYPES; ++column)
        for (const char* name : group.names[column])
            if (name) entries[left++] = {NM_TYPE_ORDER[column], name};

    for (int i = 1; i < count; ++i) nm_create_numbered_name(bodies[i]);
    for (int i = 1; i < count && left; ++i) {
        const int type = bodies[i].type;
        const int wanted = type == PL_RED_DESERT     ? PL_RED_ROCK
                           : type == PL_BROWN_DESERT ? PL_BROWN_ROCK
                                                     : type;  // deserts get names meant for rocky planets
        int suitable[MOST_NAMES], suitable_count = 0;
        for (int k = 0; k < left; ++k)
            if (entries[k].type == wanted) suitable[suitable_count++] = k;
        const int chosen = suitable_count ? suitable[mt_random() % suitable_count] : mt_random() % left;
        ut_copy_text(bodies[i].name, sizeof bodies[i].name, entries[chosen].name);
        entries[chosen] = entries[--left];  // the last name fills the gap
    }
}

void nm_create_planet_city_names(PLT_planet* bodies, int count) {
    mt_seed_random(bodies[0].hip_id);
    for (int i = 1; i < count; ++i) {
        for (int k = 0; k < bodies[i].city_count + bodies[i].base_count; ++k) {
            PLT_city& city = bodies[i].cities[k];
            // Draw a number even if the city has a name, so that naming one city doesn't change the others.
            const int number = mt_random();
            if (city.name[0]) continue;
            const City_names& list = city.alien ? alien_names : human_names;
            ut_copy_text(city.name, sizeof city.name, list.names[number % list.count].text);
        }
    }
}
