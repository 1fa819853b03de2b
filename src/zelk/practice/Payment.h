#pragma once
#include "base/Instance.h"

#include <cstdint>

namespace zk {

class PracticePlayer;

// What comes of paying with money on the practice server. With Nothing the money is taken, and no word comes of it
// until the same order is asked for again.
struct PracticePayment : Object {
    enum Answer { Yes, No, Nothing };
    Answer answer = Yes;
};
int practicePaid(PracticePlayer& player);               // money
std::int64_t practiceRecharged(PracticePlayer& player); // gold

} // namespace zk
