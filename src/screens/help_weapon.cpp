// help_weapon.cpp: the help's topic WEAPONS: all that shops may sell, one of them turning beside its figures.
#include <cstdio>
#include <cstring>

#include "base/utility.h"
#include "career/economy.h"
#include "screens/help_ship.h"
#include "screens/weapon_view.h"
#include "ui/help.h"
#include "ui/language.h"
#include "weapons/weapon_tables.h"

constexpr int MOST_WEAPONS = HWGN_GUN_COUNT + HWGNBM_BEAM_COUNT + HWMS_MISSILE_COUNT;
static WNT_row rows[MOST_WEAPONS];  // the value is its number,
static int groups[MOST_WEAPONS];    // in this group
static int selected;
static char text[DCWP_TEXT];
static int32_t angle;

static void select_weapon(int row) {
    selected = row;
    int low, high;
    ec_det_price_range(groups[row], rows[row].value, low, high);
    char prices[32], figures[DCWP_TEXT];
    snprintf(prices, sizeof prices, "£%d - £%d", low, high);
    dcwp_create_weapon_text(figures, groups[row], rows[row].value, prices, nullptr);
    ut_copy_text(text, sizeof text, rows[row].text);  // in place of their first line
    ut_append_text(text, sizeof text, "%s", figures + strcspn(figures, "\n"));
}

// Alien missiles bear the names of their human twins, and here both stand in one list.
static void write_name(WNT_row& row, int group, int number) {
    row.text[0] = 0;
    if (group == EC_MISSILES && hwms_missile_defs[number].alien)
        ut_append_text(row.text, sizeof row.text, "%s ", ln_text("ALIEN"));
    ut_append_text(row.text, sizeof row.text, "%s", ec_find_good_name(group, number));
}

static void hlwp_help_win_da_cb(WNT_pane& pane, int x, int y) {
    dcwp_draw_weapon_view(pane, x, y, groups[selected], rows[selected].value, angle);
}

static void open_topic() {
    int count = 0;
    for (const int group : {EC_GUNS, EC_BEAMS, EC_MISSILES})
        for (int i = EC_GROUP[group].first_sold; i < EC_GROUP[group].used; ++i) {
            write_name(rows[count], group, i);
            rows[count].value = i;
            groups[count++] = group;
        }
    select_weapon(selected);

    // The figures need the wide place, and the names can do with the narrow one.
    WNT_win& win = *hl_help_win;
    hl_set_model_panes(text, hlwp_help_win_da_cb, HL_BELOW_MODEL);
    WNT_pane& list =
        wn_add_components(win, HL_LIST_PANE, HL_BELOW_TOPICS, WN_BARE, [](int pane, int component) {
            select_weapon(hl_help_win->panes[pane].components[component].selected);
        });
    wn_add_list(list, 0, 0, 0, 31, HL_BELOW_TOPICS.height / wn_char_height - 1, rows, count, selected);
}

void hlwp_init() {
    hl_add_topic({"WEAPONS", open_topic, nullptr});
}
