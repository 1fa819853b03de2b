#pragma once
#include <string_view>

// A screen that comes by itself says what it is to the player, beside its ZK_MODULE:
//
//     ZK_COMES_AS(Greeting)
#define ZK_COMES_AS(Kind) static const ::zk::ByItselfEntry comesByItself(__FILE__, ::zk::ByItself::Kind);

namespace zk {

// It settles when its turn is.
enum class ByItself {
    No,       // he has asked for it, or it has to be there at once
    Moment,   // something great: comes at once if he is free
    Question, // somebody waits for his answer: comes over his windows too
    News,     // one after another
    Greeting, // after his login: he gets time to do something in between, and none opens under his finger
    Hint,     // what he could wear, use or raise: after all others
    Card      // stays at the side for as long as he likes, and nothing waits for it
};

struct ByItselfEntry {
    ByItselfEntry(std::string_view sourceFile, ByItself kind);
};

ByItself comesAs(std::string_view screen); // its key

} // namespace zk
