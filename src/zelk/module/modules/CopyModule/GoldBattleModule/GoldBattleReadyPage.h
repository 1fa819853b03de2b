#pragma once
#include "engine/Label.h"
#include "module/common/item/RewardRow.h"
#include "tables/Values.h"

namespace zk {

class Button;
class Countdown;
class RichText;
class RoundPicture;
class Window;

// What a fighter sees before his duel.
struct GoldBattleReadyInfo {
    std::string title{}, name{};
    std::vector<Reward> itemList{};
    int life = 5;
    std::int64_t goldCount = 0; // that full lives cost
    bool buyBtnGray = true;
    std::string zoneName{};
    std::string rivalImg = "word/kuafuzhenba_wenhao.png", rivalName = "? ? ?", rivalPower{}, rivalGuessNum{};
    std::string guessNum{}; // empty for nothing; so is the one above
    std::string btnName = "EnterBattle", btnImg = "word/fuben_zi_qianwangcanyu.png";
};

// The window that the championship's ready rooms share. The screen says what its buttons do.
class GoldBattleReadyPage : public NodeOf<GoldBattleReadyPage> {
public:
    static constexpr int MaxLife = 5;
    struct Taps {
        Callback<void()> close{}, refill{}, enter{}, zones{};
    };
    GoldBattleReadyPage(const GoldBattleReadyInfo& info, const Taps& taps);

    void update(const GoldBattleReadyInfo& info); // what changes from phase to phase
    void lockRefill();
    void showRefillArrow(bool isShown);
    Countdown* countdown() const { return _left; }

private:
    void showRival(const GoldBattleReadyInfo& info);
    void showEnterHint(bool isShown);
    static void nudge(Node* node);

    Window* _window;
    RewardRow* _rewards;
    std::vector<Sprite*> _hearts;
    Button *_refill, *_enter;
    Countdown* _left;
    Label *_stage, *_bets, *_rivalName, *_rivalPower, *_rivalBets;
    RichText* _price;
    Node* _rival;
    Ref<Node> _arrow, _hint;
};

} // namespace zk
