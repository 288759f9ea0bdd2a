// main.cpp: the main function of the test program.
#include <gtest/gtest.h>

#include <cstdio>
#include <string>

#include "device/picture/d3d_lib.h"

// Returns whether each test suite is in a file of its name: the suite NAME in NAME_test.cpp. Prints those
// that aren't. ctest runs the suites by the names of the files, and would leave them out.
static bool files_are_named_after_suites() {
    bool good = true;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int k = 0; k < suite.total_test_count(); ++k) {
            const std::string file = suite.GetTestInfo(k)->file();
            const std::string wanted = "/" + std::string(suite.name()) + "_test.cpp";
            if (!file.ends_with(wanted)) {
                fprintf(stderr, "suite %s stands in %s\n", suite.name(), file.c_str());
                good = false;
            }
        }
    }
    return good;
}

namespace {
// Lets a test fail if OpenGL has reported an error during it.
struct Gl_errors : testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        if (d3d_counts.gl_errors) ADD_FAILURE() << "OpenGL reported wrong calls, see error_fl.txt";
        d3d_counts.gl_errors = 0;
    }
};
}  // namespace

// Runs the tests that the command line names, or all. Returns 0 if they succeed.
int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    d3d_check_calls = true;  // makes OpenGL report wrong calls
    testing::UnitTest::GetInstance()->listeners().Append(new Gl_errors);
    if (!files_are_named_after_suites()) return 1;
    const int result = RUN_ALL_TESTS();
    if (testing::UnitTest::GetInstance()->test_to_run_count() == 0) {
        fprintf(stderr, "no test has this name\n");
        return 1;
    }
    return result;
}
