#include <cstdlib>
#include <gtest/gtest.h>

int main(int argc, char** argv) {
    // No display and no loudspeaker.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
