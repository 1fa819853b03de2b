#pragma once
#include "protocol/Guild.h"

#include <string>
#include <vector>

// What the guild's pages have in common.
namespace zk::GangProcessor {

struct BtnTexts {
    std::vector<std::string> texts; // what a post may do with the guild
    int applyList = 0;              // the one that leads to the applications, 0 for none
};
BtnTexts getBtnTexts(GangPost post);

std::string getDisTime(std::int64_t time, std::int64_t now); // "3天前", both in seconds
std::string getDisTime(std::int64_t time);                   // by the server's clock

} // namespace zk::GangProcessor
