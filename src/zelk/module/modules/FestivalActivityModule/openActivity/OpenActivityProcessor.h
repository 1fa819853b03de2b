#pragma once
#include "tables/Activity.h"

#include <string>
#include <string_view>
#include <vector>

namespace zk {

// A prize of an activity as its page lists it.
struct OpenActivityRow {
    enum State { NotReached, CanGet, Got, AgainNow, AgainAfterRecharge }; // the last two: the same prize once more

    int key = 0; // that it is claimed by
    State state = NotReached;
    std::string title{};                  // rich text for a dark ground
    std::int64_t process = 0, target = 0; // a target of 0 has no progress to show
    bool isEnough = false;                // the process
    bool byMail = false;                  // nothing to claim
    bool first = false;                   // before all others
    const std::vector<Prize>* prizes = nullptr;
};

// What the open activities differ in: what their prizes take, how far the player is, and how he claims them.
class OpenActivityProcessor {
public:
    OpenActivityProcessor(int activityId, const ActivityConfig& cfg);

    bool isRanking() const; // its first row stands beside the list
    std::vector<OpenActivityRow> rows(int group = 1) const;
    std::vector<int> groups() const; // of group buying: how many players each asks for
    bool canGet(int group) const;

    std::string progressText() const;  // rich text, empty for none
    std::string_view linkText() const; // of the button that leads on, empty for none
    int claimKey(const OpenActivityRow& row) const;

private:
    struct Reach {
        std::int64_t process = 0, target = 0;
        bool reached = false;
    };
    std::vector<const ActivityReward*> rewardsOf(int group) const;
    int firstKey(int group) const;
    bool isByMail(int key) const;
    bool isOfStars() const; // steps * 100 + stars are counted
    bool isOfPlace() const; // the lower, the better
    Reach reachOf(const ActivityReward& reward, int key) const;
    std::string titleOf(const ActivityReward& reward, int key) const;
    OpenActivityRow::State stateOf(int key, bool reached) const;
    bool hasGot(int key) const;

    int _id, _type;
    const ActivityConfig& _cfg;
    std::int64_t _process;
    ActivityReward _repeatable; // the prize that can be earned again and again
    bool _isDaily = false;
    int _day = 1, _leftTimes = 0, _allTimes = 0;
    std::int64_t _leftMoney = 0;
};

} // namespace zk
