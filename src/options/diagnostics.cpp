#include "options/diagnostics.h"

#include <algorithm>
#include <cinttypes>
#include <cstdarg>
#include <cstdio>

#include "base/memory.h"
#include "base/system.h"
#include "base/utility.h"
#include "galaxy/population.h"
#include "mesh/poly_def.h"
#include "planets/near_planet.h"
#include "player/navigation.h"
#include "render/poly_object.h"
#include "ships/hw_ship_move.h"
#include "weapons/guns/shots.h"

char op_report[OP_REPORT_SIZE];
static int report_length;  // characters in the report so far

[[gnu::format(printf, 1, 2)]] static void add(const char* format, ...) {
    va_list values;
    va_start(values, format);
    report_length +=
        vsnprintf(op_report + report_length, size_t(OP_REPORT_SIZE - report_length), format, values);
    // vsnprintf also counts the characters that were cut off.
    report_length = std::min(report_length, OP_REPORT_SIZE - 1);
    va_end(values);
}

// ---- the machine

static void add_machine() {
    for (const char* folder : {"/", "."}) {  // the disks of the operating system and of the game
        const SYT_volume volume = sy_det_volume(folder);
        add("\nVolume                 %s", volume.device);
        add("\nSerial Number          %d ( 0x%x)", int32_t(volume.id), volume.id);
        add("\nFile System            %s\n", volume.type);
    }
    const SYT_memory memory = sy_det_memory();
    const int load =  // per cent of the memory that is in use
        memory.total ? int((memory.total - memory.available) * 100 / memory.total) : 0;
    add("\nTOTAL MEMORY           %" PRId64 " -> In Use %d", memory.total, load);
    add("\nAVAILABLE MEMORY       %" PRId64 " -> In Use %d", memory.available, load);
    add("\nTOTAL MEMORY ALLOCATED %zu", in_malloc_total);
    // Video memory isn't measured.
    add("\nTOTAL VIDEO MEMORY     0");
    add("\nUSED VIDEO MEMORY      0");
}

// In the game's font, \a is a horizontal line, \b a vertical line and \f a crossing.
static void add_profile() {
    const char* line = "\a\a\a\a\a\a\a\a\a\a\a\a\a\a\a\a\a\a\a\a\a";
    add("\n\n\nFUNCTION             \b TIME     \b FRAMES   \b TIME/FRAME");
    add("\n%.21s\f%.10s\f%.10s\f%.11s", line, line, line, line);
    const int64_t millisecond = sy_counter_frequency() / 1'000;
    for (const UTT_perf_slot& slot : main_perf_slots) {
        if (slot.frames == 0) continue;
        const int tenths = int(slot.total / slot.frames * 10 / millisecond);  // of a millisecond, per frame
        add("\n%-20.20s \b %-8d \b %-8d \b %d.%d", slot.name, int(slot.total / millisecond), slot.frames,
            tenths / 10, tenths % 10);
    }
}

// ---- the world
static void add_shots() {
    add("\n\n");
    add("\nRAIL GUN FIRE                  %4.4d", hwgnrg_rail_gun_fire.count());
    add("\nBEAM GUN FIRE                  %4.4d", hwgnbm_beam_gun_fire.count());
    add("\nLASER GUN FIRE                 %4.4d", hwgnls_laser_gun_fire.count());
}

// Shows for each role how many ships there are now, and how many the star system had when the player arrived.
// The third number, which only some roles have, says how many ships the system should have by its levels of
// crime, raiders, police and navy.
static void add_ships() {
    // clang-format off
    static constexpr struct {
        const char* label;
        int role;
        uint32_t (*det_by_levels)();
    } ROLES[] = {
        {"FOR SALE SHIPS",             HWSH_ROLE_FOR_SALE,       nullptr},
        {"LOCAL TRADE SHIPS",          HWSH_ROLE_LOCAL_TRADE,    nullptr},
        {"SYSTEM TRADE SHIPS",         HWSH_ROLE_SYSTEM_TRADE,   nullptr},
        {"GALACTIC TRADE SHIPS",       HWSH_ROLE_GALACTIC_TRADE, nullptr},
        {"ASTEROID MINING SHIPS",      HWSH_ROLE_MINING,         nullptr},
        {"SCAVENGER SHIPS",            HWSH_ROLE_SCAVENGER,      nullptr},
        {"BOUNTY HUNTER SHIPS",        HWSH_ROLE_BOUNTY_HUNTER,  nullptr},
        {"PIRATE SHIPS",               HWSH_ROLE_PIRATE,         sl_det_pirate_count},
        {"ALIEN RAIDER SHIPS",         HWSH_ROLE_RAIDER,         sl_det_alien_raider_count},
        {"POLICE SHIPS",               HWSH_ROLE_POLICE,         sl_det_police_count},
        {"ROYAL NAVY SHIPS",           HWSH_ROLE_NAVY,           sl_det_navy_count},
        {"ALIEN ARMED SERVICES SHIPS", HWSH_ROLE_ALIEN_NAVY,     sl_det_alien_navy_count},
    };
    // clang-format on
    add("\n\n");
    for (const auto& [label, role, det_by_levels] : ROLES) {
        add("\n%-31s%4.4u %4.4u", label, hwshmv_role_counts[role], sl_sys_ship_counts[role]);
        if (det_by_levels) add(" %4.4u", det_by_levels());
    }
}

static void add_near_planets() {
    add("\n\n");
    for (int i = 0; i < PLNR_PICTURES; ++i) {  // bodies that have a detailed texture, or are getting one
        const PLNRT_near_planet& picture = plnr_near_planets[i];
        add("\nNEAR PLANET %d                  ", i + 1);
        if (picture.body == -1)
            add("UNASSIGNED");
        else
            add("%d%s", picture.body, picture.state == PLNRT_near_planet::FINISHED ? "" : " LOADING");
    }
    add("\n\n");
    for (int i = 0; i < 3; ++i)
        if (nv_near_planets[i] != -1) add("\nNEAREST PLANET%d                %d", i + 1, nv_near_planets[i]);
}

// ---- models
// The classes have the numbers 1 to INT_CLASSES.
static const char* const CLASS_NAMES[INT_CLASSES + 1] = {"",       "TINY", "MINI",  "SMALL", "MIDI",
                                                         "MEDIUM", "BIG",  "LARGE", "HUGE"};

static void add_class_label(int size_class, const char* noun) {
    char label[24];
    snprintf(label, sizeof label, "%s %s", CLASS_NAMES[size_class], noun);
    add("\n%-23s", label);
}

// Models are kept in classes by their number of vertices, and each class has a pool.
static void add_pools() {
    // A free row has no poly_def, and a free record below has no vertices.
    const auto rows = std::count_if(in_poly_table, in_poly_table + INT_POLY_TABLE_ROWS,
                                    [](const INT_poly_table& row) { return row.poly_def; });
    add("\n\n\nPOLYGON DEFINITIONS            %4.4d -> Out of %4.4d", int(rows), INT_POLY_TABLE_ROWS);
    size_t total = 0;
    for (int i = 1; i <= INT_CLASSES; ++i) {
        const INT_poly_class& c = in_poly_classes[i];
        const auto used = std::count_if(in_poly_defs[i], in_poly_defs[i] + c.records,
                                        [](const INT_d3d_poly_def& model) { return model.vertex_count; });
        const size_t bytes = c.records * in_det_poly_record_size(c);
        add_class_label(i, "POLYGONS");
        add("%5.5d   %4.4d -> Out of %4.4d  %zu", c.max_vertices, int(used), c.records, bytes);
        total += bytes;
    }
    const auto objects = std::count_if(in_polygons, in_polygons + RN_MAX_POLYGONS,
                                       [](const RNT_poly_object& object) { return object.in_use; });
    add("\nGENERAL POLYGONS               %4.4d -> Out of %4.4d", int(objects), RN_MAX_POLYGONS);
    add("\n\nTOTAL MEMORY                        ->              %zu", total);
}

static void add_lists() {
    for (int i = 1; i <= INT_CLASSES; ++i) {
        add("\n\n\n%s POLYGONS", CLASS_NAMES[i]);
        for (int record = 0; record < in_poly_classes[i].records; ++record) {
            const INT_d3d_poly_def& model = in_poly_defs[i][record];
            if (model.vertex_count == 0) continue;
            add_class_label(i, "POLYGON");
            add("%4.4d -> Vert %5.5d  Index %5.5d   %.*s", record, model.vertex_count, model.index_count,
                int(sizeof model.name), model.name);
        }
    }
    add("\n\n\n");
}

// ---- the whole report

void op_det_diagnostics(OPT_lists lists) {
    report_length = 0;
    add_machine();
    add_profile();
    if (!in_poly_table || !in_polygons) return;  // a fault early in start-up: there is no world yet
    add_shots();
    add_ships();
    add_near_planets();
    add_pools();
    if (lists == OP_WITH_LISTS) add_lists();
}

void op_write_diag_dump() {
    op_det_diagnostics(OP_WITH_LISTS);
    sy_append("diag_dump_fl.txt",
              {"\n\nSTART DUMP>--------------------------------------------------\n", op_report, "\n"});
}

void op_log_diagnostics() {
    op_det_diagnostics(OP_WITHOUT_LISTS);
    ut_diag("\n\n%s\n", op_report);
}
