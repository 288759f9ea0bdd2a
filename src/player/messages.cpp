#include "player/messages.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

#include "base/clock.h"
#include "base/memory.h"
#include "base/system.h"
#include "base/utility.h"
#include "ui/text_wrap.h"

MGT_message* mg_messages;
int32_t mg_count, mg_next;

WNT_row mg_rows[MG_MAX_MESSAGES];
int32_t mg_current = -1;
char mg_current_text[5'200];
void (*mg_list_changed)();

static constexpr int YEARS_AHEAD = 300;  // the game is set in the future
static constexpr size_t COLUMNS = 56;    // characters in a line of a message on the screen

void mg_init() {
    mg_messages = in_malloc_array<MGT_message>(MG_MAX_MESSAGES, "Messages");
}

void mg_clear() {
    memset(mg_messages, 0, sizeof(MGT_message) * MG_MAX_MESSAGES);
    mg_count = mg_next = 0;
    mg_build_msg_list();
    mg_set_current_message(-1);
}

std::tm mg_det_calendar() {
    std::tm now = sy_local_time(main_date);
    now.tm_year += YEARS_AHEAD;
    return now;
}

void mg_add_message(const char* subject, const char* sender, const char* body) {
    MGT_message& m = mg_messages[mg_next];
    memset(&m, 0, sizeof m);
    ut_copy_text(m.subject, sizeof m.subject, subject);
    ut_copy_text(m.sender, sizeof m.sender, sender);
    ut_copy_text(m.body, sizeof m.body, body);
    const std::tm t = mg_det_calendar();
    strftime(m.date, sizeof m.date, "%H:%M:%S %d/%m/%Y", &t);

    mg_next = (mg_next + 1) % MG_MAX_MESSAGES;
    if (mg_count < MG_MAX_MESSAGES) ++mg_count;
    mg_build_msg_list();
    // The list shows the newest message first, so all rows have moved down by one. Keep showing the message
    // that the player is reading.
    if (mg_current >= 0) mg_set_current_message(mg_current + 1);
}

void mg_build_msg_list() {
    for (int row = 0; row < mg_count; ++row) {
        const int slot = (mg_next - 1 - row + MG_MAX_MESSAGES) % MG_MAX_MESSAGES;
        const MGT_message& m = mg_messages[slot];
        // The list shows only day and month, "01/02" of "12:30:05 01/02/2326".
        snprintf(mg_rows[row].text, sizeof mg_rows[row].text, "%-30s %.5s", m.subject, m.date + 9);
        mg_rows[row].value = slot;
    }
    if (mg_list_changed) mg_list_changed();
}

void mg_set_current_message(int row) {
    mg_current = row >= 0 && row < mg_count ? row : -1;
    mg_current_text[0] = 0;
    if (mg_list_changed) mg_list_changed();
    if (mg_current < 0) return;
    const MGT_message& m = mg_messages[mg_rows[mg_current].value];
    snprintf(mg_current_text, sizeof mg_current_text, "%s\n%s\n%s\n\n%s", m.subject, m.sender, m.date,
             m.body);
    ut_copy_text(mg_current_text, sizeof mg_current_text,
                 wn_wrap_long_lines(mg_current_text, COLUMNS).c_str());
}

// While all slots are in use, the oldest message can be in any slot, because each new message replaces the
// oldest one.
static void move_oldest_to_first_slot() {
    MGT_message* oldest = mg_messages + (mg_count == MG_MAX_MESSAGES ? mg_next : 0);
    std::rotate(mg_messages, oldest, mg_messages + MG_MAX_MESSAGES);
}

void mg_delete_message(int row) {
    if (row < 0 || row >= mg_count) return;
    // From now on slots 0 to mg_count - 1 are in use, from the oldest message to the newest.
    move_oldest_to_first_slot();
    MGT_message* gone = mg_messages + mg_count - 1 - row;  // the newest message is in row 0
    std::move(gone + 1, mg_messages + mg_count, gone);
    mg_next = --mg_count;
    mg_messages[mg_count] = {};
    mg_build_msg_list();
    if (mg_current >= row) mg_set_current_message(mg_current == row ? -1 : mg_current - 1);
}
