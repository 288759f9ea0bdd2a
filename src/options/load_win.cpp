// load_win.cpp: the windows LOAD GAME and RECYCLE BIN. Each lists the saved games of a folder and shows a
// preview of the selected one.
#include <algorithm>
#include <cstring>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "dock/dock.h"
#include "galaxy/star_names.h"
#include "options/options_local.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "options/saves/save_image.h"
#include "ships/hw_station.h"
#include "ui/language.h"

enum { LIST_PANE, PREVIEW_PANE };
constexpr size_t MOST_ROWS = 200;  // older games aren't listed

namespace {
struct Folder {  // a folder of saved games, and its window
    const char* path;
    WNT_win*& win;
    int rows_shown;
    std::vector<std::string> names = {};  // of all files; a row's `value` is an index in `names`
    std::vector<WNT_row> rows = {};
    int selected = 0;  // row
    bool has_preview = false;
    SVT_save_header header = {};
    BMT_texture picture = {};
};
}  // namespace
static Folder saves = {SV_SAVES_FOLDER, op_load_win, 18}, bin = {SV_RECYCLE_FOLDER, op_recycle_win, 20};

static std::string det_path(const Folder& folder, const std::string& name) {
    return std::string(folder.path) + "/" + name;
}

static const std::string& det_name(const Folder& folder, int row) {
    return folder.names[size_t(folder.rows[size_t(row)].value)];
}

static const std::string& selected_name(const Folder& folder) {
    return det_name(folder, folder.selected);
}

// ---- the preview

// The header says where the file's directory lies: a list of offsets, of which the first is that of the
// picture.
static void read_preview(Folder& folder) {
    // This many bytes at the start of the file are enough for header, directory and picture.
    constexpr int32_t HEAD = 301'000;
    constexpr int32_t LARGEST_PICTURE = 54 + 256 * 256 * 3;  // bytes: a bitmap's header and its pixels
    folder.has_preview = false;
    if (folder.rows.empty() || !sv_save_image) return;
    if (ut_load_file(det_path(folder, selected_name(folder)).c_str(), sv_save_image, HEAD))
        return;  // the file can't be read
    const SVT_save_header& header = folder.header = sv_save_image->header;
    if (header.star < 0 || header.star >= gl_star_count) return;  // the preview names the star
    const auto* bytes = reinterpret_cast<const uint8_t*>(sv_save_image);
    int32_t picture;  // offset of the picture in the file
    if (header.directory < 0 || header.directory > HEAD - int32_t(sizeof picture)) return;
    memcpy(&picture, bytes + header.directory, sizeof picture);
    folder.has_preview = picture >= 0 && picture <= HEAD - LARGEST_PICTURE &&
                         sn_read_save_thumbnail(bytes + picture, folder.picture) == 0;
}

// x and y are the corner of the pane on the screen.
static void draw_preview(const Folder& folder, int x, int y) {
    constexpr int FIRST_LINE = 240;  // pixels from the top of the pane to the first line
    if (!folder.has_preview) return;
    rndd_draw_sprite(x + 1, y + 1, folder.picture, RNDD_OPAQUE);
    const SVT_save_header& header = folder.header;
    const SVT_time& t = header.time;
    char star[GL_STAR_NAME_SIZE], lines[3][200];
    gldb_det_star_name(gl_galaxy_db[header.star], star);
    snprintf(lines[0], sizeof lines[0], "%-13s : %2.2d:%2.2d:%2.2d %2.2d/%2.2d/%4.4d", ln_text("Saved at"),
             t.hour, t.minute, t.second, t.day, t.month, t.year);
    snprintf(lines[1], sizeof lines[1], "%-13s : %s", ln_text("Star System"), star);
    snprintf(lines[2], sizeof lines[2], "%-13s : %d x %d", ln_text("Screen Dim"), header.screen_width,
             header.screen_height);
    for (int i = 0; i < 3; ++i)
        rndd_draw_text(lines[i], op_window_options.text, x + 10, y + FIRST_LINE + i * wn_char_height);
}

// ---- the list

// File names contain a date. These characters of a name separate the numbers of the date.
constexpr int SEPARATORS[] = {7, 10, 13, 16, 19};

static bool has_separators(const WNT_row& row, const char* signs) {
    return std::ranges::all_of(SEPARATORS, [&](int at) { return row.text[at] == *signs++; });
}

// The date in names like "game_12_30_05T01_02_26.sav" is shown as "12:30:05 01/02/26".
static WNT_row create_row(const std::string& name, int32_t value) {
    WNT_row row = {"", value};
    snprintf(row.text, sizeof row.text, "%-29.29s", name.c_str());
    if (const char* signs = ":: //"; has_separators(row, "__T__"))
        for (const int at : SEPARATORS) row.text[at] = *signs++;
    return row;
}

// Games without a date in their name come first, then the newest games. Games with the same date are sorted
// by name, because `value` is the index in the sorted list of names.
static bool opld_compare_saves(const WNT_row& a, const WNT_row& b) {
    const auto det_date = [](const WNT_row& row) {
        std::string digits;
        // Where a row has year, month, day, hour, minute and second
        if (has_separators(row, ":: //"))
            for (const int at : {20, 17, 14, 5, 8, 11}) digits.append(row.text + at, 2);
        return std::pair(digits.empty(), digits);
    };
    return std::tuple(det_date(b), a.value) < std::tuple(det_date(a), b.value);
}

static void list_files(Folder& folder) {
    folder.names = sy_list_files(folder.path, "", ".sav");
    folder.rows.clear();
    for (const std::string& name : folder.names)
        folder.rows.push_back(create_row(name, int32_t(folder.rows.size())));
    std::ranges::sort(folder.rows, opld_compare_saves);
    folder.rows.resize(std::min(folder.rows.size(), MOST_ROWS));
}

static void show_list(Folder& folder, int selected, int scroll) {
    const int count = int(folder.rows.size());
    folder.selected = selected;
    WNT_component& list =
        wn_add_list(folder.win->panes[LIST_PANE], OP_SAVES_LIST, 10, 20, 30,
                    std::min(count, folder.rows_shown), folder.rows.data(), count, selected);
    list.scroll = scroll;
    wn_show_list_selection(list);
    read_preview(folder);
}

static void update_list(Folder& folder) {
    list_files(folder);
    show_list(folder, 0, 0);
}

// Lists the folder again, with the same game selected. If this game is gone, selects the next game below it,
// so that the player can delete several games by clicking DELETE again.
static void refresh_list(Folder& folder) {
    std::vector<std::string> candidates;  // names of the selected game and those below it in the old list
    for (int row = folder.selected; row < int(folder.rows.size()); ++row)
        candidates.push_back(det_name(folder, row));
    const int scroll = folder.win->panes[LIST_PANE].components[OP_SAVES_LIST].scroll;
    list_files(folder);
    const int count = int(folder.rows.size());
    for (const std::string& name : candidates)
        for (int row = 0; row < count; ++row)
            if (det_name(folder, row) == name) return show_list(folder, row, scroll);
    show_list(folder, std::max(count - 1, 0), scroll);
}

void opld_update_load_list() {
    update_list(saves);
}

void opld_update_recycle_list() {
    update_list(bin);
}

// Shows the preview of the game that the player has selected. Returns false if the list is empty.
static bool follow_selection(Folder& folder) {
    if (folder.rows.empty()) return false;
    const int selected = folder.win->panes[LIST_PANE].components[OP_SAVES_LIST].selected;
    if (std::exchange(folder.selected, selected) != selected) read_preview(folder);
    return true;
}

// ---- the buttons

static void move_save(const Folder& from, const Folder& to) {
    const std::string& name = selected_name(from);
    sy_move_file(det_path(from, name).c_str(), det_path(to, name).c_str());
    refresh_list(saves);
    refresh_list(bin);
}

// Makes the player as rich as the player of a saved game (value of ship and cargo, and cash), and copies that
// player's ranks. The player keeps the current ship and its cargo, so only the cash changes. If the cash
// would get less, only shows an error.
static void transfer_assets(const char* path) {
    std::string text = "Assets too small to transfer";
    const int32_t assets = ld_det_save_assets(path, text);  // on failure returns 0 and changes `text`
    if (assets <= 0) return op_show_error(text.c_str());
    if (!hwst_stations[0].in_use)  // a station's prices are needed to value the ship
        return op_show_error("Space Station required to determine assets");
    HWSHT_ship& player = hwsh_player();
    const int64_t cash = assets - sv_det_ship_assets(player);
    if (cash < player.cash) return op_show_error(text.c_str());
    hwsh_pay(player, cash - player.cash);
    char news[200];
    snprintf(news, sizeof news, ln_text("Assets Transfered - Cash £%d"), player.cash);
    op_show_error(news);
    ld_load_status(path, text, player);  // points and statistics, which decide the ranks
    dc_refresh_market();                 // shows the new cash in the shops
}

static void opld_load_win_cb(int, int component) {
    if (!follow_selection(saves)) return;
    const std::string path = det_path(saves, selected_name(saves));
    std::string text;
    if (component == OP_SAVES_LOAD && ld_load_game(path.c_str(), text)) op_show_error(text.c_str());
    if (component == OP_SAVES_JUMP && ld_load_game_jump(path.c_str(), text)) op_show_error(text.c_str());
    if (component == OP_SAVES_DELETE) move_save(saves, bin);
    if (component == OP_SAVES_ASSETS) transfer_assets(path.c_str());
}

static void opld_recycle_win_cb(int, int component) {
    if (!follow_selection(bin)) return;
    if (component == OP_BIN_RESTORE) move_save(bin, saves);
    if (component != OP_BIN_PURGE) return;
    // If there are more than MOST_ROWS games, the others are listed afterwards.
    for (const WNT_row& row : bin.rows) remove(det_path(bin, bin.names[size_t(row.value)]).c_str());
    update_list(bin);
}

// ---- the windows

// Returns the pane with the list, to which the caller adds buttons.
static WNT_pane& create_window(Folder& folder, const char* caption, WNT_callback callback, WNT_draw draw) {
    WNT_win& win = *folder.win;
    wn_set_window(win, caption, {20, 20, 570, 340}, WN_LEAST_SIZE);
    WNT_pane& list = wn_add_components(win, LIST_PANE, {20, 20, 250, 280}, WN_FRAMED, callback);
    list.min_width = 100;  // how small the pane gets when the player makes the window smaller
    list.min_height = 40;
    WNT_pane& preview = wn_add_draw_area(win, PREVIEW_PANE, {290, 20, 258, 280}, WN_FRAMED, nullptr, draw);
    preview.min_width = preview.min_height = 50;
    folder.rows.clear();
    folder.has_preview = false;
    return list;
}

void opld_create_load_window() {
    WNT_pane& pane = create_window(saves, "LOAD GAME", opld_load_win_cb,
                                   [](WNT_pane&, int x, int y) { draw_preview(saves, x, y); });
    wn_add_button(pane, OP_SAVES_LOAD, "LOAD", 10, 230, 70);
    wn_add_button(pane, OP_SAVES_DELETE, "DELETE", 90, 230, 70);
    wn_add_button(pane, OP_SAVES_ASSETS, "ASSETS", 170, 230, 70);
    wn_add_button(pane, OP_SAVES_JUMP, "JUMP", 170, 250, 70);
}

void opld_create_recycle_window() {
    WNT_pane& pane = create_window(bin, "RECYCLE BIN", opld_recycle_win_cb,
                                   [](WNT_pane&, int x, int y) { draw_preview(bin, x, y); });
    wn_add_button(pane, OP_BIN_RESTORE, "RESTORE", 10, 250, 90);
    wn_add_button(pane, OP_BIN_PURGE, "PURGE ALL", 110, 250, 90);
}
