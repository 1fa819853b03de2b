#pragma once
#include "base/Data.h"

#include <string_view>

// A screen that comes by itself says what it is to the player, beside its ZK_MODULE, and when it has something to tell
// if that may be over before its turn comes:
//
//     ZK_COMES_AS(Greeting)
//     ZK_COMES_AS(Greeting, [](const Data&) { return the<BenefitManager>().hasGift(); })
#define ZK_COMES_AS(Kind, ...)                                                                                         \
    static const ::zk::ByItselfEntry comesByItself(__FILE__, ::zk::ByItself::Kind __VA_OPT__(, ) __VA_ARGS__);

namespace zk {

// It settles when its turn is.
enum class ByItself {
    No,       // he has asked for it, or it has to be there at once
    Moment,   // something great: comes at once if he is free
    Question, // waits for his answer: comes over his windows too, but for those that he draws in
    News,     // one after another
    Greeting, // after his login: he gets time to do something in between, and none opens under his finger
    Hint,     // what he could wear, use or raise: after all others
    Card      // stays at the side for as long as he likes, and nothing waits for it
};

struct ByItselfEntry {
    using HasNews = bool (*)(const Data& loadData);
    ByItselfEntry(std::string_view sourceFile, ByItself kind, HasNews hasNews = nullptr);
};

ByItself comesAs(std::string_view screen); // its key
bool hasNews(std::string_view screen, const Data& loadData);

} // namespace zk
