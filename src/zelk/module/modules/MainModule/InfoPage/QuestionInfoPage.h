#pragma once
#include "module/common/fight/FightParts.h"
#include "protocol/DailyActivity.h"

namespace zk {

// The quiz: its best three players, the player's own score, and the experience that it has brought him.
class QuestionInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updateRankPoint(const std::vector<QuizRankRow>& ranks); // best first
    void updateGetExp(std::int64_t exp);

protected:
    void doLoad(const Data& loadData) override;

private:
    std::array<Label*, 3> _names{}, _points{};
    Label* _own = nullptr;
    Node* _exp = nullptr;
};

} // namespace zk
