#pragma once
#include "module/common/fight/FightParts.h"

namespace zk {

// The hot spring: what it has brought, and the contest that its guests bet on.
class SpringInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updateLeftTime(int seconds);
    void updateStateStr(const std::string& text);
    void updateSelfLeftTimes(int count);
    void updateRankData(const std::map<int, int>& places);
    void updateGetExp(std::int64_t exp);

protected:
    void doLoad(const Data& loadData) override;

private:
    void addContest(Node* to);

    Node* _exp = nullptr; // nothing of these without the spring's table
    Label *_state = nullptr, *_time = nullptr, *_guesses = nullptr;
    RichText* _ranks = nullptr;
};

} // namespace zk
