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

// The messages are a circular buffer: a new message goes into slot mg_next, and replaces the oldest message
// if all slots are in use. Saved games hold all three variables.
constexpr int MG_MAX_MESSAGES = 100;
extern MGT_message* mg_messages;
extern int32_t mg_count, mg_next;

void mg_init();   // allocates the messages; called once, at start-up
void mg_clear();  // deletes all messages, for a new game
// Returns date and time in the game: the computer's local time at the start of this frame, 300 years later.
std::tm mg_det_calendar();
// Adds a message with the current date of the game. Texts that are too long are cut off.
void mg_add_message(const char* subject, const char* sender, const char* body);

// ---- what the MESSAGES windows show: a row for each message, newest first
// The first mg_count rows are in use. The field `value` of a row is the message's slot in mg_messages.
extern WNT_row mg_rows[MG_MAX_MESSAGES];
extern int32_t mg_current;           // row of the message that is shown in full, -1 for none
extern char mg_current_text[5'200];  // text of that message, broken into lines
extern void (*mg_list_changed)();    // called when the rows or mg_current have changed; set by the windows

void mg_build_msg_list();              // writes the rows again after mg_messages has changed
void mg_set_current_message(int row);  // shows the message in this row, or none for -1
void mg_delete_message(int row);
