// help_weapon.cpp: the topic WEAPONS of the help: a list of all weapons that shops can sell, and the selected
// weapon, turning beside its data.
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
// The rows of the list of weapons. A row's value is the weapon's number within its group of the market
// (EC_GUNS, EC_BEAMS or EC_MISSILES).
static WNT_row rows[MOST_WEAPONS];
static int groups[MOST_WEAPONS];  // the group of the weapon in each row
static int selected;              // row of the weapon that is shown
static char text[DCWP_TEXT];
static int32_t angle;  // how far the weapon has turned, thousandths of a degree

static void select_weapon(int row) {
    selected = row;
    int low, high;
    ec_det_price_range(groups[row], rows[row].value, low, high);
    char prices[32], data[DCWP_TEXT];
    snprintf(prices, sizeof prices, "£%d - £%d", low, high);
    dcwp_create_weapon_text(data, groups[row], rows[row].value, prices, nullptr);
    // The first line of `data` is the weapon's name. Replace it by the name in the list, which begins with
    // the word ALIEN if the weapon is an alien missile.
    ut_copy_text(text, sizeof text, rows[row].text);
    ut_append_text(text, sizeof text, "%s", data + strcspn(data, "\n"));
}

// Human and alien missiles have the same names.
static void write_name(WNT_row& row, int group, int number) {
    row.text[0] = 0;
    if (group == EC_MISSILES && hwms_missile_defs[number].alien)
        ut_append_text(row.text, sizeof row.text, "%s ", ln_text("ALIEN"));
    ut_append_text(row.text, sizeof row.text, "%s", ec_find_good_name(group, number));
}

static void draw_selected_weapon(WNT_pane& pane, int x, int y) {
    dcwp_draw_weapon_view(pane, x, y, groups[selected], rows[selected].value, angle);
}

static void open_topic() {
    int count = 0;
    // Each group is a table of goods. Shops sell the goods from the row `first_sold` on, and `used` is the
    // number of rows.
    for (const int group : {EC_GUNS, EC_BEAMS, EC_MISSILES})
        for (int i = EC_GROUP[group].first_sold; i < EC_GROUP[group].used; ++i) {
            write_name(rows[count], group, i);
            rows[count].value = i;
            groups[count++] = group;
        }
    select_weapon(selected);

    WNT_win& win = *hl_help_win;
    hl_set_model_panes(text, draw_selected_weapon, HL_BELOW_MODEL);
    WNT_pane& list =
        wn_add_components(win, HL_LIST_PANE, HL_BELOW_TOPICS, WN_BARE, [](int pane, int component) {
            select_weapon(hl_help_win->panes[pane].components[component].selected);
        });
    constexpr int CHARACTERS = 31;         // width of the list
    constexpr int SLOT = 0, X = 0, Y = 0;  // the list is the only control of its pane
    wn_add_list(list, SLOT, X, Y, CHARACTERS, HL_BELOW_TOPICS.height / wn_char_height - 1, rows, count,
                selected);
}

void hlwp_init() {
    hl_add_topic({"WEAPONS", open_topic, nullptr});
}
