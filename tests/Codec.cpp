/*
 * Checks that messages survive being written and read, that damaged or foreign bytes do no harm,
 * and that a byte stream is cut back into its frames. The broad tests walk the list of AnyMessage
 * and use each entry through its name and readAndWrite, without knowing its type. The narrow ones
 * use two small structs that stand for two ages of one message. The random numbers have fixed
 * seeds, so a failure comes again on the next run.
 */
#include "base/Codec.h"

#include "base/Frames.h"
#include "protocol/Player.h"
#include "protocol/Records.h"
#include "support/AnyMessage.h"

#include <gtest/gtest.h>
#include <random>
#include <set>

namespace zk {

// The list is made on the first call, so it is there even for callers that run before main, in
// whatever order they come.
std::vector<AnyMessage>& AnyMessage::all() {
    static std::vector<AnyMessage> messages;
    return messages;
}

namespace {

Bytes bytesOf(const auto& message) {
    Bytes out;
    encode(message, out);
    return out;
}

// Small numbers mostly, as messages hold them, now and then anything.
Bytes anyBytes(std::mt19937& random) {
    // The length runs from 0 to 119, so empty input is tried as well.
    Bytes bytes(random() % 120);
    for (std::uint8_t& byte : bytes) byte = std::uint8_t(random() % 8 ? random() % 12 : random());
    return bytes;
}

TEST(Codec, EveryMessageBearsAnyBytesAndKeepsWhatItHasRead) {
    std::mt19937 random{11};
    // With an empty list the loop below would pass without checking a thing.
    ASSERT_GT(AnyMessage::all().size(), 900u);
    for (const AnyMessage& message : AnyMessage::all()) {
        SCOPED_TRACE(message.name);
        for (int round = 0; round < 40; ++round) {
            // Random bytes need not come back as they were. What was read from them is written in
            // the regular form, and that form has to stay the same when read again.
            Bytes sound = message.readAndWrite(anyBytes(random));
            ASSERT_EQ(message.readAndWrite(sound), sound);
            // The same with a byte changed, and cut anywhere.
            if (sound.empty()) continue;
            Bytes bent = sound;
            // The mask is 1 to 255, never 0, so the byte really changes. The cut below likewise
            // drops at least one byte. Neither result is compared; reading just has to come to an
            // end.
            bent[random() % bent.size()] ^= std::uint8_t(1 + random() % 255);
            message.readAndWrite(bent);
            message.readAndWrite(ByteView(sound).first(random() % sound.size()));
        }
    }
}

// The number on the wire follows from the name alone.
TEST(Codec, NoTwoMessagesShareANumber) {
    std::set<std::uint32_t> numbers;
    for (const AnyMessage& message : AnyMessage::all())
        EXPECT_TRUE(numbers.insert(nameHash(message.name)).second) << message.name;
}

// Client and server are not brought up to date at the same moment.
struct Older {
    int id = 0;
    std::string name = "nobody";
    ZK_FIELDS(id, name)
};
// Begins with the fields of Older in the same order and adds its own behind them. The default of
// gold is not zero, so a field that never came can be told from a zero that did.
struct Newer {
    int id = 0;
    std::string name = "nobody";
    std::vector<Older> friends{};
    std::int64_t gold = -1;
    std::optional<int> title{};
    ZK_FIELDS(id, name, friends, gold, title)
};

TEST(Codec, ReadersBearFieldsThatAreMissingOrUnknown) {
    // Values at the edges: a name equal to the default, the smallest number there is, and a title
    // that is present but 0, which must not come back as absent.
    Newer sent{.id = 7, .name = "云", .friends = {{1, "a"}, {2, "nobody"}}, .gold = INT64_MIN, .title = 0};
    Newer same{};
    ASSERT_TRUE(decode(bytesOf(sent), same));
    EXPECT_EQ(bytesOf(same), bytesOf(sent));
    EXPECT_EQ(same.gold, INT64_MIN);
    EXPECT_EQ(same.title, 0);
    Older old{};
    ASSERT_TRUE(decode(bytesOf(sent), old));
    EXPECT_EQ(old.name, "云");
    Newer half{};
    ASSERT_TRUE(decode(bytesOf(Older{.id = 9}), half));
    EXPECT_EQ(half.id, 9);
    EXPECT_EQ(half.name, "nobody");
    EXPECT_EQ(half.gold, -1);
}

TEST(Codec, ALengthBeyondTheBytesIsRefused) {
    Newer read{};
    EXPECT_FALSE(decode(Bytes{2, 0xFF, 0xFF, 0xFF, 0xFF, 0x0F, 'a'}, read)) << "a text";
    EXPECT_FALSE(decode(Bytes{2, 0, 0xFF, 0xFF, 0xFF, 0x7F, 1}, read)) << "a list";
    EXPECT_FALSE(decode(Bytes{0x80, 0x80}, read)) << "a number without an end";
}

TEST(Codec, FramesComeWholeHoweverTheyArrive) {
    std::mt19937 random{5};
    Bytes stream;
    std::vector<Bytes> sent;
    // An empty frame, some tiny ones and one longer than 16 bits can count. Each is filled with
    // the low byte of its length, 112 for 70000.
    for (std::size_t length : {0, 1, 3, 70000, 5}) {
        sent.emplace_back(length, std::uint8_t(length));
        appendFrame(stream, sent.back());
    }
    FrameReader reader;
    std::vector<Bytes> got;
    for (std::size_t at = 0; at < stream.size();) {
        std::size_t part = std::min<std::size_t>(stream.size() - at, 1 + random() % 5000);
        reader.add(stream.data() + at, part);
        at += part;
        // One part may complete several frames, so all that are ready are taken before more is
        // added. The long one needs at least fourteen parts.
        for (Bytes frame; reader.next(frame);) got.push_back(frame);
    }
    EXPECT_EQ(got, sent);
    EXPECT_FALSE(reader.isInMiddle());
}

} // namespace
} // namespace zk
