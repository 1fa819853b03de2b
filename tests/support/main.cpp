#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
#include <sanitizer/lsan_interface.h>
#include <unistd.h>

int main(int argc, char** argv) {
    // No display and no loudspeaker.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    setenv("TZ", "UTC0", 1); // the hours that tests speak of are the same wherever they run
    testing::InitGoogleTest(&argc, argv);
    int result = RUN_ALL_TESTS();
    std::fflush(nullptr);
    __lsan_do_leak_check(); // while the drivers still hold what is theirs
    _exit(result);
}
