#pragma once
#include "module/BasePage.h"
#include "protocol/Team.h"

#include <array>

namespace zk {

class Button;
class Label;
class Sprite;

// Five cards, face down. Each player of the team turns one and has drawn his identity; the cards of the others turn by
// themselves.
class CopyIDSelectUI : public BasePage {
public:
    CopyIDSelectUI(Node* container, Callback<void()> onFight);
    void load(const Data& loadData = {}) override;

    void onGetTeamCopyHeroInfo(const GCGetTeamCopyHeroInfoRsp& info);
    void onGCTeamCopyChoiceHeroNotify(const GCTeamCopyChoiceHeroNotify& drawn);

private:
    static constexpr int MAX_ID = 5;
    struct Card {
        int heroType = 0; // 0 while it is face down
        Button* back = nullptr;
        Node *front = nullptr, *highlight = nullptr;
        Sprite *picture = nullptr, *skill = nullptr;
        Label *name = nullptr, *text = nullptr, *chooser = nullptr;
    };

    void initUI();
    void mkIDItem(int index); // from 1
    void onBtnClick(int index);
    int mkHeroType() const;     // one that nobody has, 0 for none
    int mkIndex() const;        // a card that nobody has touched, 0 for none
    void turnFor(int heroType); // a card shows what somebody has drawn
    void showOpenAction(int index, int heroType);
    void onSecond();
    Card& card(int index) { return _cards[std::size_t(index) - 1]; }

    Callback<void()> _onFight;
    std::array<Card, MAX_ID> _cards;
    std::map<int, PlayerId> _heroes; // who has drawn which
    int _own = 0;                    // card that the player has tapped
    int _secondsLeft = 0;
    Label* _countdown = nullptr;
};

} // namespace zk
