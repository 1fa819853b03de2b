#pragma once
#include "module/common/BaseUI.h"
#include "protocol/Records.h"

#include <optional>

namespace zk {

class Label;
class ListRow;
class ListView;

// A boss as a line shows it.
struct BossRow {
    std::uint32_t bossId = 0;
    int bossOrder = 0;
    std::string bossName{}; // rich text
    double hp = 0;          // 0 to 1
    double refreshTime = 0; // when it is back, as the server tells it; 0 while it is there
    std::string hpText{};
    Color hpColor{};
    bool hpHide = false; // nothing is told of its life
};

struct HurtLine {
    std::string rank{}, name{}, hurt{};
    Color color{};
};
struct HurtInfo {
    std::vector<HurtLine> hurtList{};
    std::string hurtTxt{}; // the player's own share
};

struct FirstPlace {
    PlayerId playerId{};
    std::string name{};
};

// Bosses one below the other. Rows are told by their place, from 1.
class BossRows : public NodeOf<BossRows> {
public:
    BossRows(Size view, Callback<void(std::uint32_t bossId)> onGo);
    void append(std::vector<BossRow> rows);
    void update(const std::vector<BossRow>& rows); // from the first on; further ones stay
    void clear();
    void setText(int index, std::string_view text);

private:
    void fillRow(ListRow& row);
    std::vector<BossRow> _rows;
    Callback<void(std::uint32_t)> _onGo;
    ListView* _list;
};

// What the panel of a boss scene is made of, downward from its upper left corner. It decides nothing: each part comes
// with its first data, follows further ones and goes with none, and taps go to the panel's handlers: "RuleClicked",
// "FindBossClicked" (uint32: the boss), "OtherBossClicked", "FindFirstClicked" (PlayerId), "ExchangeClicked".
class CopyUINode : public NodeOf<CopyUINode, BaseUI> {
public:
    CopyUINode* showBg(float width = 260, float height = 250);
    void showRuleBtn(bool isShown);

    // The boss that the player stands at, and who has hurt it.
    void showBossInfo(const std::optional<BossRow>& boss);
    void showType53Node(const std::optional<FirstPlace>& first);
    void showTypeGuideWorldBossNode(const std::optional<FirstPlace>& first);
    void showHurtInfo(const std::optional<HurtInfo>& hurts);

    // All bosses, or the others in a box beside the panel.
    void showBossList(const std::optional<std::vector<BossRow>>& bosses, bool reload = false);
    void updateBossItem(int index, std::string_view timeTxt);
    void showOtherBossBtn(bool isShown);
    void showOtherInfo(const std::optional<std::vector<BossRow>>& bosses);
    void updateOtherBossItem(int index, std::string_view timeTxt);
    void showExchangeInfo(std::optional<bool> tips); // the way to another list, and a hint at it

    void showPiLao(std::string_view pilaoTxt);
    void showAngryInfo(std::optional<int> angry);
    void showAngryTips(std::optional<int> leftTime); // seconds until he has to leave
    void showTips(std::string_view text, float x = 0, float y = 0);

private:
    // The part of that name, and whether it has just been made.
    std::pair<BaseUI*, bool> part(std::string_view name);
    void drop(std::string_view name);
    void showFirst(const std::optional<FirstPlace>& first, bool tellsView);
    Label* word(Node* to, std::string_view text, Point at, Color color = {}, float fontSize = 16);
    Callback<void(std::uint32_t)> onGo();
};

} // namespace zk
