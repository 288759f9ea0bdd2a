// messages.h: the messages that the player gets from the Police, the Royal Navy and others.
#pragma once
#include <cstdint>
#include <ctime>

#include "ui/win.h"

struct MGT_message {
    char subject[31], sender[31];
    char unused[2];
    char date[24];  // "12:30:05 01/02/2326"
    char body[5'000];
};
static_assert(sizeof(MGT_message) == 5'088);

// A ring: the next message takes slot mg_next, over the oldest when all are in use. All three are saved.
constexpr int MG_MAX_MESSAGES = 100;
extern MGT_message* mg_messages;
extern int32_t mg_count, mg_next;

void mg_init();
void mg_clear();            // for a new game
std::tm mg_det_calendar();  // what it shows in the game: the player's own time, 300 years ahead
// Dated by that. Texts that are too long are cut.
void mg_add_message(const char* subject, const char* sender, const char* body);

// ---- for the MESSAGES windows: a row for each message, newest first
extern WNT_row mg_rows[MG_MAX_MESSAGES];  // mg_count of them; their values are slots of mg_messages
extern int32_t mg_current;                // the row whose message is shown; -1 none
extern char mg_current_text[5'200];       // that message, as the window shows it
extern void (*mg_list_changed)();         // set by the windows: rows or selection are other than they were

void mg_build_msg_list();              // after mg_messages has changed
void mg_set_current_message(int row);  // -1 for none
void mg_delete_message(int row);
