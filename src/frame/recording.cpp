#include "frame/recording.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <optional>
#include <sstream>
#include <string>

#include "base/clock.h"
#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "frame/init_options.h"
#include "frame/main_loop.h"

// ---- the settings in a recorded run of the game. The file holds them as lists of numbers: the 32-bit words
// of each settings record, and the keys of each key table.
using Words = std::vector<int32_t>;

template <typename Options>
static bool are_valid_options(const Words& words) {
    Options record;
    if (words.size() * 4 != sizeof record || words[0] != record.version) return false;
    memcpy(static_cast<void*>(&record), words.data(), sizeof record);
    in_limit_options(record);  // changes values that are out of range
    return !memcmp(&record, words.data(), sizeof record);
}

namespace {
struct Record {
    const char* name;
    void* at;
    size_t words;  // size in 32-bit words
    bool (*is_valid)(const Words&);
};
static const Record RECORDS[] = {
    {"video", &op_video_options, sizeof op_video_options / 4, are_valid_options<OPT_video_options>},
    {"input", &op_input_options, sizeof op_input_options / 4, are_valid_options<OPT_input_options>},
    {"window", &op_window_options, sizeof op_window_options / 4, are_valid_options<OPT_window_options>},
    {"user", &op_user_options, sizeof op_user_options / 4, are_valid_options<OPT_user_options>},
};

// A line of settings, such as "settings video 3 1 0": `name` is the name of a settings record, or "keys0",
// "keys1" and so on for the keys of a key table.
struct Setting {
    std::string name;
    Words words;
};
}  // namespace
static std::vector<Setting> run_settings;  // the settings of the recorded run that was loaded

static bool is_valid_setting(const Setting& s) {
    for (const Record& r : RECORDS)
        if (s.name == r.name) return r.is_valid(s.words);
    for (int t = 0; t < KB_TABLES; ++t) {
        if (s.name != "keys" + std::to_string(t)) continue;
        size_t count = 0;
        while (kb_tables[t][count].action >= 0) ++count;  // action -1 ends a table
        return s.words.size() == count &&
               std::ranges::all_of(s.words, [](int32_t key) { return key >= 1 && key <= 255; });
    }
    return false;
}

static std::optional<int64_t> run_start_date;  // when the loaded run was recorded, if its file says so

void rec_use_settings() {
    main_date = run_start_date.value_or(main_date);
    for (const Setting& s : run_settings) {
        for (const Record& r : RECORDS)
            if (s.name == r.name) memcpy(r.at, s.words.data(), r.words * 4);
        for (int t = 0; t < KB_TABLES; ++t)
            if (s.name == "keys" + std::to_string(t))
                for (size_t i = 0; i < s.words.size(); ++i) kb_tables[t][i].key = s.words[i];
    }
}

DIT_frame_input rec_at_rest() {
    DIT_frame_input in{};
    in.joystick.pov = -1;  // the hat isn't pushed
    return in;
}

// ---- writing
static FILE* file;                             // the file that the game is recorded in, or null
static DIT_frame_input last;                   // the input of the last frame that was written
static std::vector<DIT_frame_input> recorded;  // where di_read_devices puts the input of the current frame

static void write_settings() {
    for (const Record& r : RECORDS) {
        fprintf(file, "settings %s", r.name);
        for (size_t i = 0; i < r.words; ++i) fprintf(file, " %d", static_cast<int32_t*>(r.at)[i]);
        fprintf(file, "\n");
    }
    for (int t = 0; t < KB_TABLES; ++t) {
        fprintf(file, "settings keys%d", t);
        for (const KBT_key_map* key = kb_tables[t]; key->action >= 0; ++key)  // action -1 ends a table
            fprintf(file, " %d", key->key);
        fprintf(file, "\n");
    }
}

void rec_start(const char* path, int32_t newcomer_cash) {
    rec_stop();
    sy_remove_link(path);  // through a link, the recording would overwrite another file
    file = fopen(path, "w");
    if (!file) {
        UT_ERROR("Failed to open %s", path);
        return;
    }
    fprintf(file, "# A run of Corvane: src/frame/recording.h tells what the lines say.\nscreen %d %d\n",
            d3d_screen_width, d3d_screen_height);
    write_settings();
    fprintf(file, "started %lld\n", static_cast<long long>(main_date));
    if (newcomer_cash >= 0) fprintf(file, "newcomer %d\n", newcomer_cash);
    last = rec_at_rest();        // only changes are written, and at first nothing is pressed
    di_record_input(&recorded);  // from now on, the input of each frame is added to `recorded`
}

void rec_write_frame() {
    if (!file || recorded.empty()) return;
    const DIT_frame_input in = recorded.back();  // di_read_devices has just added it
    recorded.clear();
    for (int i = 0; i < 256; ++i)
        if (!in.keys[i] != !last.keys[i])  // any value but 0 means pressed
            fprintf(file, "key %d %d\n", i, in.keys[i] != 0);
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
    // x, y, the throttle lever, the twist, the hat, and which of these parts the joystick has
    const DIT_joystick_state &j = in.joystick, &j0 = last.joystick;
    if (j.x != j0.x || j.y != j0.y || j.z != j0.z || j.rz != j0.rz || j.pov != j0.pov || j.parts != j0.parts)
        fprintf(file, "stick %d %d %d %d %d %d\n", j.x, j.y, j.z, j.rz, j.pov, j.parts);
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
// `name` can also be the key's code.
static int find_key(const std::string& name) {
    const int number = atoi(name.c_str());
    if (number > 0 && number < 256) return number;
    for (int i = 1; i < 256; ++i)
        if (name == di_key_name(i)) return i;
    return -1;
}

template <typename Number>
static bool read_number(std::istringstream& line, Number& number, int64_t least, int64_t most) {
    std::string word;
    int64_t value = 0;
    line >> word;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || *end || value < least || value > most) return false;
    number = Number(value);
    return true;
}

static bool has_more(std::istringstream& line) {
    return !(line >> std::ws).eof();
}

template <size_t N>
static bool set_button(std::istringstream& line, uint8_t (&buttons)[N]) {
    size_t button = 0;
    return read_number(line, button, 0, N - 1) && read_number(line, buttons[button], 0, 1);
}

// Typed text and the movement of the mouse only last for one frame.
static void add_frame(DIT_frame_input& in, uint32_t milliseconds, RECT_run& run) {
    in.frame_ms += milliseconds;
    run.frames.push_back(in);
    in.typed_text[0] = 0;
    in.mouse.dx = in.mouse.dy = 0;
}

// ---- the lines of a recorded run. Each function reads what follows after the first word of a line, and
// returns false if that makes no sense.

constexpr int WIDEST = 3'840, HIGHEST = 2'160;  // the largest picture of a recorded run
constexpr int64_t MOST_MOVED = 100'000;         // how far mouse or wheel can move in a frame

static bool read_setting(std::istringstream& line) {
    Setting s;
    line >> s.name;
    while (has_more(line))
        if (!read_number(line, s.words.emplace_back(), INT32_MIN, INT32_MAX)) return false;
    if (!is_valid_setting(s)) return false;
    run_settings.push_back(s);
    return true;
}

static bool read_key(std::istringstream& line, DIT_frame_input& in) {
    std::string name, part;
    while (line >> part) name += (name.empty() ? "" : " ") + part;  // names can have spaces: "Page Up 1"
    const size_t blank = name.rfind(' ');
    const int key = blank == std::string::npos ? -1 : find_key(name.substr(0, blank));
    if (key < 0 || (part != "0" && part != "1")) return false;
    in.keys[key] = part == "1";
    return true;
}

static bool read_typed_text(std::istringstream& line, DIT_frame_input& in) {
    size_t length = 0;
    while (length < sizeof in.typed_text - 1 && has_more(line))
        if (!read_number(line, in.typed_text[length++], 1, 127)) return false;
    in.typed_text[length] = 0;
    return length > 0;
}

static bool read_mouse(std::istringstream& line, DIT_mouse_state& mouse) {
    // Allow any position that exists in the largest picture: a later line may still change the display mode.
    // When the run is played back, the game keeps the pointer inside the picture.
    const int32_t x = mouse.x, y = mouse.y;
    if (!read_number(line, mouse.x, 0, WIDEST - 1) || !read_number(line, mouse.y, 0, HIGHEST - 1))
        return false;
    mouse.dx = mouse.x - x;
    mouse.dy = mouse.y - y;
    return !has_more(line) || (read_number(line, mouse.dx, -MOST_MOVED, MOST_MOVED) &&
                               read_number(line, mouse.dy, -MOST_MOVED, MOST_MOVED));
}

static bool read_stick(std::istringstream& line, DIT_joystick_state& stick) {
    stick.parts = DI_ALL_PARTS;
    return read_number(line, stick.x, -1'000, 1'000) && read_number(line, stick.y, -1'000, 1'000) &&
           read_number(line, stick.z, 0, 1'000) && read_number(line, stick.rz, -1'000, 1'000) &&
           read_number(line, stick.pov, -1, 35'999) &&
           (!has_more(line) || read_number(line, stick.parts, 0, DI_ALL_PARTS));
}

// `word` is the first word of the line, and `line` holds the rest.
static bool read_command(const std::string& word, std::istringstream& line, DIT_frame_input& in,
                         RECT_run& run) {
    constexpr int64_t MOST_FRAMES = 1'000'000;      // eight hours
    constexpr int64_t LAST_DATE = 253'402'300'799;  // the end of the year 9999
    if (word == "screen") {
        if (!read_number(line, run.mode.width, 320, WIDEST) ||
            !read_number(line, run.mode.height, 200, HIGHEST))
            return false;
        in.mouse.x = run.mode.width / 2;
        in.mouse.y = run.mode.height / 2;
        return true;
    }
    if (word == "settings") return read_setting(line);
    if (word == "key") return read_key(line, in);
    if (word == "typed") return read_typed_text(line, in);
    if (word == "mouse") return read_mouse(line, in.mouse);
    if (word == "button") return set_button(line, in.mouse.buttons);
    if (word == "wheel") {
        const int64_t before = run.frames.empty() ? 0 : run.frames.back().mouse.wheel;
        return read_number(line, in.mouse.wheel, std::max<int64_t>(before - MOST_MOVED, INT32_MIN),
                           std::min<int64_t>(before + MOST_MOVED, INT32_MAX));
    }
    if (word == "stick") return read_stick(line, in.joystick);
    if (word == "trigger") return set_button(line, in.joystick.buttons);
    if (word == "close") {
        in.close_window = 1;
        return true;
    }
    if (word == "newcomer") return read_number(line, run.newcomer_cash, 0, INT32_MAX);
    if (word == "started") return read_number(line, run_start_date.emplace(), 0, LAST_DATE);
    if (word == "date") return read_number(line, in.date, 0, LAST_DATE);
    uint32_t number = 0;
    if (word == "frame" && read_number(line, number, 0, UINT32_MAX)) {
        add_frame(in, number, run);
        return true;
    }
    if (word != "frames" || !read_number(line, number, 0, MOST_FRAMES - int64_t(run.frames.size())))
        return false;
    for (uint32_t i = 0; i < number; ++i) add_frame(in, MAIN_FRAME_MS, run);
    return true;
}

// Comments and empty lines are valid, too, and change nothing.
bool rec_read_line(const std::string& text, DIT_frame_input& in, RECT_run& run) {
    std::istringstream line(text.substr(0, text.find('#')));
    std::string word;
    return !(line >> word) || (read_command(word, line, in, run) && !has_more(line));
}

int rec_load_run(const char* path, RECT_run& run) {
    run = {};
    run_settings.clear();
    run_start_date.reset();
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
