// Crashes of every kind must end the program with code 1 and write one error into the log.
#include "frame/dump.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "base/utility.h"
#include "support/own_folder.h"

// ---- the ways to crash

static void write_nowhere() {
    volatile int* volatile nowhere = nullptr;
    *nowhere = 1;
}
// Calls itself until the stack is full. The return value has no meaning: without it, the compiler would leave
// out the calls.
static int fill_the_stack(int depth) {
    volatile char room[10'000] = {char(depth)};
    return depth < 0 ? 0 : fill_the_stack(depth + 1) + room[depth % 100];
}
static void overflow_the_stack() {
    fill_the_stack(0);
}
static void fault_in_the_handler() {  // the text to log is at an invalid address
    DUMP(reinterpret_cast<const char*>(8));
}

TEST(dump, a_crash_is_logged_once_and_ends_the_program) {
#ifdef CORVANE_SANITIZE
    GTEST_SKIP() << "builds with sanitizers have no crash handler";
#endif
    const struct {
        const char* name;
        void (*fault)();
        bool is_logged;  // whether the log files must tell of the crash; not if the logging itself crashes
    } cases[] = {{"write to nowhere", write_nowhere, true},
                 {"full stack", overflow_the_stack, true},
                 {"abort, as after an exception", abort, true},
                 {"fault while another is reported", fault_in_the_handler, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const Own_folder folder;
        ut_open_logs();
        UT_TRACE("before : %s", c.name);
        EXPECT_EXIT((dump_catch_faults(), c.fault()), testing::ExitedWithCode(1), "");  // in a new process
        // Returns how many lines of the file contain the text.
        const auto count = [](const char* path, const std::string& text) {
            std::ifstream file(path);
            int found = 0;
            for (std::string line; std::getline(file, line);) found += line.find(text) != std::string::npos;
            return found;
        };
        if (c.is_logged) {
            EXPECT_EQ(count("error_fl.txt", "FUNCTION : DUMP"), 1);
            EXPECT_EQ(count("trace_fl.txt", std::string("before : ") + c.name), 1);
            EXPECT_EQ(count("diag_dump_fl.txt", "START DUMP>"), 1);
        }
        ut_close_logs();
    }
}
