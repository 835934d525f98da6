// Runs the tests of a program; with --below=PATH only those whose file lies there.
#include <gtest/gtest.h>

// Builds a GoogleTest filter, in which colons part the names, as in
// "Toolbox.First:Toolbox.Second:". The path may match anywhere in a test's file name.
static std::string TestsBelow(std::string_view path)
{
    std::string names;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j)
            if (const testing::TestInfo& test = *suite.GetTestInfo(j);
                std::string_view(test.file()).find(path) != std::string_view::npos)
                names += std::string(suite.name()) + "." + test.name() + ":";
    }
    return names;
}

int main(int count, char** arguments)
{
    testing::InitGoogleTest(&count, arguments);
    constexpr std::string_view below = "--below=";
    // GoogleTest has already taken its own flags out of the arguments, so this may be first even
    // if it wasn't typed first.
    if (count > 1 && std::string_view(arguments[1]).starts_with(below)) {
        const std::string names = TestsBelow(arguments[1] + below.size());
        // An unmatched path ends with exit code 1 rather than with a run of no tests.
        if (names.empty())
            return std::fprintf(stderr, "There is no test %s\n", arguments[1]), 1;
        GTEST_FLAG_SET(filter, names);
    }
    return RUN_ALL_TESTS();
}
