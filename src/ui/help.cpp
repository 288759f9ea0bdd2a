#include "ui/help.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/key_codes.h"
#include "ui/help_local.h"
#include "ui/language.h"
#include "ui/language_local.h"
#include "ui/text_wrap.h"
#include "ui/win_build.h"

uint8_t hl_help_shown;
WNT_win* hl_help_win;

constexpr int TITLE_LIST = 0;         // slot of the list of titles in its pane
constexpr int TITLE_CHARACTERS = 31;  // width of the list of titles
constexpr int TEXT_COLUMNS = 66;      // characters in a line of a page
constexpr int MAX_TITLES_SHOWN = 21;  // rows of the list, which leaves room for other panes below it
constexpr WNT_box PICTURE_PLACE = {20, 330, 240, 150};

// The titles in the list: first the pages of text, then the topics that show models. A page number is an
// index in this list, so topics have page numbers too.
static WNT_row title_rows[40];
static int shown_page;
static std::string page_text;       // the text of the shown page, broken into lines
static const BMT_texture* picture;  // shown beside the text; null if the page has none
static std::vector<HLT_topic> topics;
static bool topic_is_open;  // open() of the shown topic has been called, close() not yet

// ---- pages
static const char* find_key_name(const std::string& action, const KBT_key_map* first) {
    const auto find = [&action](const KBT_key_map* table) -> const char* {
        for (; table && table->action >= 0; ++table) {
            const char* english = kb_english_text(table->action);
            if (english && action == english) return di_key_name(table->key);
        }
        return nullptr;
    };
    // Players can't change the key Escape, so no table has it.
    if (action == "ESCAPE") return di_key_name(DI_KEY_ESCAPE);
    const char* name = find(first);
    for (int i = 0; !name && i < KB_TABLES; ++i) name = find(kb_tables[i]);
    return name;
}

static std::string insert_key_names(const std::string& line, const KBT_key_map* keys) {
    std::string result;
    for (size_t at = 0; at < line.size();) {
        const size_t end = line[at] == '<' ? line.find('>', at) : std::string::npos;
        const char* name =
            end == std::string::npos ? nullptr : find_key_name(line.substr(at + 1, end - at - 1), keys);
        if (name) {
            result.append("<").append(name).append(">");  // menus show keys in angle brackets too
            at = end + 1;
        } else {
            result += line[at++];
        }
    }
    return result;
}

static void append_key_table(const std::string& name, std::string& out) {
    static const struct {
        const char* name;
        const KBT_key_map* keys;
    } TABLES[] = {
        {"MAIN CONTROLS", kb_main_keys},         {"MAIN/ TACTICAL", kb_tactical_keys},
        {"INFO SCREEN", kb_info_keys},           {"DOCK SCREEN", kb_dock_keys},
        {"SOLAR SYSTEM MAP", kb_solar_map_keys}, {"GALACTIC MAP", kb_galaxy_keys},
        {"LOCKED MODE", kb_galaxy_view_keys},    {"UNLOCKED MODE", kb_galaxy_move_keys},
    };
    for (const auto& table : TABLES)
        if (name == table.name)
            for (const KBT_key_map* key = table.keys; key->action >= 0; ++key) {  // -1 ends the table
                // `action` is the number of the text that names the action.
                std::string row = std::string(" ") + ln_general_texts[key->action];
                row.resize(std::max(row.size(), size_t(40)), ' ');  // the key's name begins in column 40
                out += row + di_key_name(key->key) + "\n";
            }
}

std::string hl_format_page(const char* source, const KBT_key_map* keys, int columns) {
    std::string out, paragraph;
    const auto end_paragraph = [&] {
        if (!paragraph.empty()) wn_wrap_paragraph(insert_key_names(paragraph, keys), size_t(columns), out);
        paragraph.clear();
    };
    while (source) {
        const char* end = strchr(source, '\n');
        const std::string line = end ? std::string(source, size_t(end - source)) : source;
        source = end ? end + 1 : nullptr;
        if (line.empty() || line[0] == ' ' || line[0] == '@') end_paragraph();
        if (line.empty())
            out += '\n';
        else if (line[0] == '@')
            append_key_table(line.substr(1), out);
        else if (line.compare(0, 8, "PICTURE ") != 0)  // the path of a picture isn't part of the text
            paragraph += (paragraph.empty() ? "" : " ") + line;
    }
    end_paragraph();
    return out;
}

// ---- the window
static void draw_picture(WNT_pane& pane, int x, int y) {
    if (picture)
        rndd_draw_sprite(x + (pane.width - picture->width) / 2, y + (pane.height - picture->height) / 2,
                         *picture);
}

static void create_text_panes() {
    WNT_win& win = *hl_help_win;
    wn_add_text(win, HL_TEXT_PANE, {280, 24, TEXT_COLUMNS * wn_char_width + 12, 476}, WN_FRAMED, "");
    wn_add_draw_area(win, HL_PICTURE_PANE, PICTURE_PLACE, WN_BARE, nullptr, draw_picture);
    // Only topics use these two panes.
    win.panes[HL_LIST_PANE].kind = win.panes[HL_VIEW_PANE].kind = WN_NO_PANE;
}

void hl_set_model_panes(const char* data_text, WNT_draw draw, const WNT_box& text_place) {
    wn_add_text(*hl_help_win, HL_TEXT_PANE, text_place, WN_FRAMED, data_text);
    wn_add_draw_area(*hl_help_win, HL_PICTURE_PANE, {280, 24, 474, 296}, WN_FRAMED, draw, nullptr);
}

// Returns null for a page of text.
static const HLT_topic* find_topic(int page) {
    return page < hl_general_page_count ? nullptr : &topics[size_t(page - hl_general_page_count)];
}

void hl_close_topic() {
    if (topic_is_open && find_topic(shown_page)->close) find_topic(shown_page)->close();
    topic_is_open = false;
}

static const BMT_texture* find_picture(const char* page) {
    if (strncmp(page, "PICTURE ", 8) != 0) return nullptr;
    const char* path = page + 8;
    const int slot = bm_find_texture(std::string(path, strcspn(path, "\n")).c_str());
    return slot >= 0 && bm_textures[slot].pixels ? &bm_textures[slot] : nullptr;
}

static void show_text(const HLT_page& p) {
    const char* translated = ln_find(ln_pack.help, p.title);
    const char* source = translated ? translated : p.text;
    // The first line of a translated page is its title.
    if (translated) source = strchr(source, '\n') ? strchr(source, '\n') + 1 : "";
    page_text = hl_format_page(source, p.keys, TEXT_COLUMNS);
    hl_help_win->panes[HL_TEXT_PANE].text = page_text.c_str();

    picture = find_picture(source);
    hl_help_win->panes[HL_PICTURE_PANE].kind = picture ? WN_DRAW_AREA : WN_NO_PANE;
}

static void show_page(int page) {
    if (page != shown_page) {
        hl_close_topic();
        create_text_panes();
    }
    shown_page = page;
    if (!find_topic(shown_page)) return show_text(hl_general_pages[shown_page]);
    if (!topic_is_open) find_topic(shown_page)->open();
    topic_is_open = true;
}

static void choose_page(int, int component) {
    if (component == TITLE_LIST)
        show_page(hl_help_win->panes[HL_TOPICS_PANE].components[TITLE_LIST].selected);
}

static void write_titles() {
    WNT_component& list = hl_help_win->panes[HL_TOPICS_PANE].components[TITLE_LIST];
    list.row_count = hl_general_page_count + int(topics.size());
    list.rows_shown = std::min(list.row_count, MAX_TITLES_SHOWN);
    for (int i = 0; i < list.row_count; ++i) {
        const char* title = find_topic(i) ? find_topic(i)->title : hl_general_pages[i].title;
        const char* translated = ln_find(ln_pack.help, title);
        const std::string shown_title =
            translated ? std::string(translated, strcspn(translated, "\n")) : title;
        ut_copy_text(title_rows[i].text, sizeof title_rows[i].text, shown_title.c_str());
        title_rows[i].value = i;
    }
}

void hl_init() {
    hl_help_win = wn_new_window("hl_help_win");
    WNT_win& win = *hl_help_win;
    wn_set_window(win, "HELP", {0, 0, 780, 520}, {400, 200});
    win.close_box = 1;
    wnut_centre_window(win);
    WNT_pane& list = wn_add_components(win, HL_TOPICS_PANE, {20, 24, 240, 236}, WN_BARE, choose_page);
    wn_add_list(list, TITLE_LIST, 0, 0, TITLE_CHARACTERS, hl_general_page_count, title_rows,
                hl_general_page_count, 0);
    create_text_panes();
    topics.clear();  // the pages that show models; other files add them later (hl_add_topic)
    topic_is_open = false;
    shown_page = 0;
    write_titles();
}

void hl_add_topic(const HLT_topic& topic) {
    topics.push_back(topic);
    write_titles();
}

void hl_draw_help_win() {
    // The texts are made again in each frame, as the player may have changed the keys or the language.
    write_titles();
    show_page(shown_page);
    const WNT_win& win = *hl_help_win;
    // Darken the screen's own windows behind the help.
    if (!win.rolled_up) wnut_darken_area(win.x, win.y, win.width, win.height);
    wn_draw_window_table(&hl_help_win, 1);
}

bool hl_get_user_input() {
    const bool taken = wn_table_get_user_input(&hl_help_win, 1);
    // If the player has clicked the close box, which hides the window, close the help. The window itself must
    // not stay hidden, or it would be missing when the player opens the help again.
    if (hl_help_win->hidden) {
        hl_help_win->hidden = 0;
        hl_help_shown = 0;
    }
    return taken;
}

// ---- views of 3D models
WNT_view hl_prepare_view_port(const WNT_pane& pane, int x, int y) {
    const WNT_view view = wnut_set_d3d_clipped_view_port(x + 2, y + 2, pane.width - 4);
    d3d_clear_depth();
    hl_set_view_light();
    return view;
}

void hl_set_view_light() {
    d3d_set_view_transform({0, 0, 0}, 0, 0, 0);
    d3d_set_render_state(D3D_SPECULAR, 1);
    d3d_enable_light(true);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_AMBIENT, 0x505050);
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    d3d_set_light(d3d_make_point_light({0, 0, 0}, 1, 1));
    d3d_set_material({{1, 1, 1, 1}, {1, 1, 1, 1}, {1, 1, 1, 1}, {0, 0, 0, 0}, 50});
}

// All views of models have the same proportions (wnut_det_view_height). So the width is the greatest for
// which a view has this height: the 1 makes up for the rounding down in wnut_det_view_height.
WNT_box hl_det_model_place(const WNT_pane& pane, int x, int y) {
    const int height = std::min(pane.height - 4, wnut_det_view_height(pane.width - 4));
    const int width = std::min(pane.width - 4, (height + 1) * 1'000 / wnut_det_view_height(1'000));
    return {x + (pane.width - width) / 2, y + 2, width, height};
}
