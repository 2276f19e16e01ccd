#include <gtest/gtest.h>

// What Mesa doesn't give back when a window closes is no leak of ours.
extern "C" const char* __lsan_default_suppressions() { return "leak:libEGL_mesa\nleak:libgallium\n"; }

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}
