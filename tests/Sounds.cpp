/*
 * Renders tones by their ids at 44100 samples a second and checks that each is loud enough to
 * hear, stays below the limit of 16 bits and starts and ends near silence.
 */
#include "engine/Tones.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>

namespace zk {
namespace {

TEST(Sounds, HaveTonesThatBeginAndEndWithoutACrack) {
    for (int id :
         {2001, 2002, 2003, 2006, 2009, 2011, 2014, 2015, 3001, 3002, 3003, 3004, 3005, 5018, 5022, 5023, 5024}) {
        std::vector<std::int16_t> samples = Tones::render(id, 44100);
        ASSERT_FALSE(samples.empty()) << id;
        auto loud = [](int a, int b) { return std::abs(a) < std::abs(b); };
        int loudest = std::abs(*std::max_element(samples.begin(), samples.end(), loud));
        EXPECT_GT(loudest, 1500) << id;
        EXPECT_LT(loudest, 32000) << id;
        EXPECT_LT(std::abs(samples.front()), 600) << id;
        EXPECT_LT(std::abs(samples.back()), 300) << id;
    }
    // An unknown id gives no samples at all.
    EXPECT_TRUE(Tones::render(1, 44100).empty());
}

} // namespace
} // namespace zk
