#include "frame/recording.h"

#include <cstdlib>
#include <cstring>
#include <fstream>
#include <sstream>
#include <string>

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "frame/main_loop.h"
#include "galaxy/star_system.h"
#include "life/plants/surface_vegetation.h"
#include "player/navigation.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "ships/hw_ship.h"
#include "surface/fractal.h"
#include "ships/hw_station.h"
#include "weapons/debris.h"
#include "weapons/particles.h"

// ---- settings: all words of each record, and the keys of each table
struct Record {
    const char* name;
    void* at;
    size_t words;
};
static const Record RECORDS[] = {
    {"video", &op_video_options, sizeof op_video_options / 4},
    {"input", &op_input_options, sizeof op_input_options / 4},
    {"window", &op_window_options, sizeof op_window_options / 4},
    {"user", &op_user_options, sizeof op_user_options / 4},
};

struct Setting {
    std::string name;
    std::vector<int32_t> words;
};
static std::vector<Setting> run_settings;  // of the run that is played

void rec_use_settings() {
    for (const Setting& s : run_settings) {
        for (const Record& r : RECORDS)
            if (s.name == r.name && s.words.size() == r.words) memcpy(r.at, s.words.data(), r.words * 4);
        for (int t = 0; t < KB_TABLES; ++t)
            if (s.name == "keys" + std::to_string(t))
                for (size_t i = 0; i < s.words.size() && kb_tables[t][i].action >= 0; ++i)
                    kb_tables[t][i].key = s.words[i];
    }
}

DIT_frame_input rec_at_rest() {
    DIT_frame_input in{};
    in.joystick.pov = -1;
    return in;
}

// ---- writing
static FILE* file;
static DIT_frame_input last;                // what the file's lines say so far
static std::vector<DIT_frame_input> taken;  // what the devices gave since then

static void write_settings() {
    for (const Record& r : RECORDS) {
        fprintf(file, "settings %s", r.name);
        for (size_t i = 0; i < r.words; ++i) fprintf(file, " %d", static_cast<int32_t*>(r.at)[i]);
        fprintf(file, "\n");
    }
    for (int t = 0; t < KB_TABLES; ++t) {
        fprintf(file, "settings keys%d", t);
        for (const KBT_key_map* key = kb_tables[t]; key->action >= 0; ++key) fprintf(file, " %d", key->key);
        fprintf(file, "\n");
    }
}

void rec_start(const char* path) {
    rec_stop();
    file = fopen(path, "w");
    if (!file) {
        UT_ERROR("Failed to open %s", path);
        return;
    }
    fprintf(file, "# A run of Corvane: src/frame/recording.h tells what the lines say.\nscreen %d %d\n",
            d3d_screen_width, d3d_screen_height);
    write_settings();
    last = rec_at_rest();
    di_record_input(&taken);
}

void rec_write_frame() {
    if (!file || taken.empty()) return;
    const DIT_frame_input in = taken.back();
    taken.clear();
    for (int i = 0; i < 256; ++i)
        if (!in.keys[i] != !last.keys[i]) fprintf(file, "key %d %d\n", i, in.keys[i] != 0);
    if (in.typed_text[0]) {
        fprintf(file, "typed");
        for (const char* c = in.typed_text; *c; ++c) fprintf(file, " %d", *c);
        fprintf(file, "\n");
    }
    const DIT_mouse_state &m = in.mouse, &before = last.mouse;
    if (m.x != before.x || m.y != before.y || m.dx || m.dy)
        fprintf(file, "mouse %d %d %d %d\n", m.x, m.y, m.dx, m.dy);
    for (int i = 0; i < DI_MOUSE_BUTTONS; ++i)
        if (!m.buttons[i] != !before.buttons[i]) fprintf(file, "button %d %d\n", i, m.buttons[i] != 0);
    if (m.wheel != before.wheel) fprintf(file, "wheel %d\n", m.wheel);
    const DIT_joystick_state &j = in.joystick, &j0 = last.joystick;
    if (j.x != j0.x || j.y != j0.y || j.z != j0.z || j.rz != j0.rz || j.pov != j0.pov)
        fprintf(file, "stick %d %d %d %d %d\n", j.x, j.y, j.z, j.rz, j.pov);
    for (int i = 0; i < DI_JOYSTICK_BUTTONS; ++i)
        if (!j.buttons[i] != !j0.buttons[i]) fprintf(file, "trigger %d %d\n", i, j.buttons[i] != 0);
    if (in.close_window) fprintf(file, "close\n");
    if (in.date != last.date) fprintf(file, "date %lld\n", static_cast<long long>(in.date));
    fprintf(file, "frame %u\n", in.frame_ms - last.frame_ms);
    fflush(file);
    last = in;
}

void rec_stop() {
    if (!file) return;
    di_record_input(nullptr);
    fclose(file);
    file = nullptr;
}

// ---- reading
static int key_of(const std::string& name) {
    const int number = atoi(name.c_str());
    if (number > 0 && number < 256) return number;
    for (int i = 1; i < 256; ++i)
        if (name == di_key_name(i)) return i;
    return -1;
}

template <size_t N>
static bool set_button(std::istringstream& line, uint8_t (&buttons)[N]) {
    size_t button;
    int down;
    if (!(line >> button >> down) || button >= N) return false;
    buttons[button] = down != 0;
    return true;
}

static void pass_frame(DIT_frame_input& in, uint32_t milliseconds, RECT_run& run) {
    in.frame_ms += milliseconds;
    run.frames.push_back(in);
    in.typed_text[0] = 0;
    in.mouse.dx = in.mouse.dy = 0;
}

bool rec_read_line(const std::string& text, DIT_frame_input& in, RECT_run& run) {
    std::istringstream line(text.substr(0, text.find('#')));
    std::string word;
    if (!(line >> word)) return true;
    if (word == "screen") {
        line >> run.mode.width >> run.mode.height;
        in.mouse.x = run.mode.width / 2;
        in.mouse.y = run.mode.height / 2;
        return bool(line);
    }
    if (word == "settings") {
        Setting s;
        line >> s.name;
        for (int32_t number; line >> number;) s.words.push_back(number);
        run_settings.push_back(s);
        return true;
    }
    if (word == "key") {
        std::string name, part;
        while (line >> part) name += (name.empty() ? "" : " ") + part;  // "Page Up 1"
        const size_t blank = name.rfind(' ');
        const int key = blank == std::string::npos ? -1 : key_of(name.substr(0, blank));
        if (key < 0) return false;
        in.keys[key] = name.substr(blank + 1) != "0";
        return true;
    }
    if (word == "typed") {
        size_t length = 0;
        for (int c; length < sizeof in.typed_text - 1 && line >> c;) in.typed_text[length++] = char(c);
        in.typed_text[length] = 0;
        return length > 0;
    }
    if (word == "mouse") {
        const int32_t x = in.mouse.x, y = in.mouse.y;
        if (!(line >> in.mouse.x >> in.mouse.y)) return false;
        if (line >> in.mouse.dx >> in.mouse.dy) return true;
        in.mouse.dx = in.mouse.x - x;
        in.mouse.dy = in.mouse.y - y;
        return true;
    }
    if (word == "button") return set_button(line, in.mouse.buttons);
    if (word == "wheel") return bool(line >> in.mouse.wheel);
    DIT_joystick_state& stick = in.joystick;
    if (word == "stick") return bool(line >> stick.x >> stick.y >> stick.z >> stick.rz >> stick.pov);
    if (word == "trigger") return set_button(line, stick.buttons);
    if (word == "close") {
        in.close_window = 1;
        return true;
    }
    if (word == "date") return bool(line >> in.date);
    uint32_t number;
    if ((word != "frame" && word != "frames") || !(line >> number)) return false;
    if (word == "frame")
        pass_frame(in, number, run);
    else
        for (uint32_t i = 0; i < number; ++i) pass_frame(in, MAIN_FRAME_MS, run);
    return true;
}

int rec_load_run(const char* path, RECT_run& run) {
    run = {};
    run_settings.clear();
    std::ifstream in(path);
    if (!in) {
        fprintf(stderr, "%s can't be read\n", path);
        return 1;
    }
    DIT_frame_input input = rec_at_rest();
    std::string line;
    for (int number = 1; std::getline(in, line); ++number)
        if (!rec_read_line(line, input, run)) {
            fprintf(stderr, "%s, line %d makes no sense: %s\n", path, number, line.c_str());
            return 1;
        }
    return 0;
}

// ---- the sum, field by field: padding and pointers must not count
struct Sum {
    uint64_t value = UT_EMPTY_SUM;
    template <typename T>
    void add(const T& field) {
        static_assert(std::is_arithmetic_v<T>);
        value = ut_add_to_sum(value, &field, sizeof field);
    }
    void add(const MTT_vector& v) {
        for (const float f : {v.x, v.y, v.z}) add(f);
    }
};

static void add_effects(Sum& sum) {
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        const HWEXT_debris& d = hwex_debris[i];
        if (!d.type) continue;
        for (const uint32_t n : {d.slot, d.type, d.age, d.damage, d.cargo.units}) sum.add(n);
        for (const MTT_vector& v : {d.object.position, d.thrown.direction}) sum.add(v);
        for (const float f : {d.thrown.speed, d.drift.speed}) sum.add(f);
    }
    for (int i = 0; i < RN_MAX_LINES; ++i)
        if (in_lines[i].in_use) sum.add(in_lines[i].to);
    for (int i = 0; i < pt_particle_count; ++i) sum.add(pt_particles[i].position);
}

uint64_t rec_det_world_sum() {
    Sum sum;
    for (const uint32_t n : {main_seconds, mt_random_state, sc_screen_mode, uint32_t(sl_cur_star_id)})
        sum.add(n);
    sum.add(nv_origin_offset);
    if (fr_planet) {
        sum.add(fr_fractal_poly->origin);
        sum.add(int32_t(fr_fractal_state));
        for (const FRVET_vegetation& tree : frve_trees) {
            sum.add(tree.position);
            sum.add(tree.damage);
        }
    }
    for (int i = 0; i < RN_MAX_POLYGONS; ++i) {
        const RNT_poly_object& o = in_polygons[i];
        if (!o.in_use) continue;
        sum.add(i);
        sum.add(o.position);
        sum.add(o.scale);
        for (const int32_t angle : {o.x_angle, o.y_angle, o.z_angle}) sum.add(angle);
    }
    for (int i = 0; i < HWSH_MAX_SHIPS; ++i) {
        const HWSHT_ship& s = hwsh_ships[i];
        if (!s.object) continue;
        for (const float f : {s.speed, s.acceleration, s.altitude}) sum.add(f);
        for (const int32_t n :
             {int32_t(s.mode), int32_t(s.mode_ticks), s.dest_kind, s.dest_id, int32_t(s.shield), s.cash})
            sum.add(n);
        for (const int32_t n :
             {s.purpose, s.leg, s.order_a_id, s.order_b_id, s.station, s.bay, s.cargo_mass, int32_t(s.format),
              int32_t(s.design), int32_t(s.mode_limit), int32_t(s.damage_total), int32_t(s.crime_status),
              s.target ? int32_t(s.target->index) : -1})
            sum.add(n);
        sum.add(s.dest_point);
        for (const int32_t tons : s.commodities) sum.add(tons);
    }
    add_effects(sum);
    for (int i = 0; i < HWST_MAX_STATIONS; ++i) {
        const HWSTT_station& s = hwst_stations[i];
        if (!s.in_use) continue;
        for (const int32_t n : {i, s.type, s.rotation}) sum.add(n);
        for (const MTT_vector& place : {s.position, s.entrance}) sum.add(place);
        for (const HWSTT_bay& bay : s.bays) sum.add(bay.ship);
        for (const ECT_market_item& item : s.market.items) sum.add(item.stock);
    }
    sum.add(tg_target_type);
    for (const int32_t n : {tg_target_ship, tg_target_station, tg_target_planet}) sum.add(n);
    return sum.value;
}
