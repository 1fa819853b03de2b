#pragma once
#include "base/Instance.h"

namespace zk {

class PracticePlayer;

// What comes of paying with money on the practice server. With Nothing the money is taken, and no word comes of it
// until the same order is asked for again.
struct PracticePayment : Object {
    enum Answer { Yes, No, Nothing };
    Answer answer = Yes;
};
int practicePaid(PracticePlayer& player);               // money
void practiceCredit(PracticePlayer& player, int money); // gold and all else, whatever has paid for it

} // namespace zk
