/*
 * Checks two conversions, MD5 digests and the packing of voice samples, against tables of known
 * results.
 */
#include "device/Platform.h"

#include "device/RecorderManager.h"

#include <gtest/gtest.h>

namespace zk {
namespace {

TEST(PlatformTest, Md5AsTheServiceCentreChecksIt) {
    // The last text has 56 bytes, so its padding and length no longer fit the first 64-byte block.
    constexpr std::pair<std::string_view, std::string_view> Known[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"abc", "900150983cd24fb0d6963f7d28e17f72"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57edf4a22be3c955ac49da2e2107b67a"},
        {"abcdefghijklmnopqrstuvwxyzabcdefghijklmnopqrstuvwxyz1234", "a93cc16c660985717fe48e3453fe1344"},
    };
    for (const auto& [text, digits] : Known) EXPECT_EQ(Platform::md5(text), digits) << text;
}

TEST(PlatformTest, VoicesArePackedAsTelephonesDo) {
    // Mu-law: 1000 plus the bias 132 is 1132, segment 3, step 1, and 0x31 inverted is 0xCE.
    constexpr std::pair<int, int> Known[] = {{0, 0xFF}, {1000, 0xCE}, {-1000, 0x4E}, {32767, 0x80}, {-32768, 0x00}};
    for (auto [sample, byte] : Known) EXPECT_EQ(RecorderManager::pack(std::int16_t(sample)), byte) << sample;
}

} // namespace
} // namespace zk
