#include "player/messages.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "base/clock.h"

static void add(int number) {  // adds a message with this number as its subject
    mg_add_message(std::to_string(number).c_str(), "Royal Navy", "body");
}

static std::string subject(int row) {
    return mg_messages[mg_rows[row].value].subject;
}

struct messages : testing::Test {
    static void SetUpTestSuite() { mg_init(); }
    void SetUp() override { mg_clear(); }
};

TEST_F(messages, only_the_newest_100_are_kept_with_the_newest_first) {
    for (int i = 1; i <= 130; ++i) add(i);
    ASSERT_EQ(mg_count, MG_MAX_MESSAGES);
    for (int row = 0; row < mg_count; ++row) EXPECT_EQ(subject(row), std::to_string(130 - row));
}

// The subject of each message is its number. The list shows the newest 100 messages, in row 0 the newest of
// all. The comments at the ends of lines say which message is in the row.
TEST_F(messages, the_shown_message_stays_when_others_come_or_are_deleted) {
    for (int i = 1; i <= 150; ++i) add(i);
    mg_set_current_message(10);  // row 0 has message 150, row 10 message 140
    add(151);
    mg_delete_message(99);  // message 52, the oldest in the list
    mg_delete_message(0);   // message 151
    mg_delete_message(3);   // message 147
    EXPECT_EQ(mg_count, 97);
    EXPECT_EQ(subject(mg_current), "140");
    EXPECT_EQ(subject(2), "148");
    EXPECT_EQ(subject(3), "146");
    EXPECT_EQ(subject(96), "53");
    // Saved games rely on this: after a deletion, the messages lie in the slots from 0 on, oldest first.
    EXPECT_EQ(mg_next, 97);
    EXPECT_STREQ(mg_messages[0].subject, "53");
    add(152);
    EXPECT_EQ(subject(0), "152");
    mg_delete_message(mg_current);
    EXPECT_EQ(mg_current, -1);
    EXPECT_STREQ(mg_current_text, "");
}

TEST_F(messages, only_lines_that_are_too_long_for_the_window_are_wrapped) {
    const std::string table = "\nFighter          - Registration ABC-123  : ";
    mg_add_message("S", "P", (table + "Captured" + table + "Destroyed by 3rd Party\n").c_str());
    mg_set_current_message(0);
    EXPECT_TRUE(
        std::string(mg_current_text).ends_with(table + "Captured" + table + "Destroyed by\n3rd Party\n"))
        << mg_current_text;
}

// Subject and sender have room for 30 letters, the text for 4,999.
TEST_F(messages, long_texts_are_cut_and_dates_are_300_years_in_the_future) {
    setenv("TZ", "UTC", 1);
    main_date = 951'825'600 + 3'661;  // 29 February 2000, 12:00:00, and 1 hour, 1 minute and 1 second
    mg_add_message(std::string(80, 'S').c_str(), std::string(80, 'P').c_str(),
                   std::string(9'000, 'B').c_str());
    const MGT_message& m = mg_messages[0];
    EXPECT_EQ(std::string(m.subject), std::string(30, 'S'));
    EXPECT_EQ(std::string(m.sender), std::string(30, 'P'));
    EXPECT_STREQ(m.date, "13:01:01 29/02/2300");
    EXPECT_EQ(std::string(m.body), std::string(4'999, 'B'));
    mg_set_current_message(0);
    EXPECT_NE(std::string(mg_current_text).find(std::string(4'999, 'B')), std::string::npos);
}
