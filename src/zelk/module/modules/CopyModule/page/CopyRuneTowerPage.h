#pragma once
#include "engine/ScrollView.h"
#include "module/BasePage.h"
#include "protocol/Tower.h"

#include <vector>

namespace zk {

class Button;
class ItemData;
class Label;
class ListRow;
class ListView;
class RewardRow;
class RichText;
class Sprite9;
struct RuneTowerConfig;

// The rune tower: its floors to look through, what the chosen one brings, and the reward of the day.
class CopyRuneTowerPage : public BasePage {
public:
    explicit CopyRuneTowerPage(Node* container);
    void load(const Data& loadData = {}) override;
    void fill(Size room); // of a hall without buttons above its pages

protected:
    void registerAll(bool isRegister) override;

private:
    void addTower();
    void addRewards();
    void onGCGetRubbleTowerDataRsp(const GCGetRubbleTowerDataRsp& data);
    void jumpToFloor(int floor);
    void onTouchTower(const ScrollView::Event& event);
    void updatePage();
    void showDaily();
    void showUnlock();
    void fillFloor(ListRow& row);
    void onStartFight();
    void onReward();
    int lastFloor() const { return int(_floors.size()); }

    std::vector<RuneTowerConfig*> _floors;
    int _curFloor = 1, _selectFloor = 1, _rewardFloor = 0;
    bool _isAsked = false, _isSnapping = false;
    Sprite9* _board;
    ListView* _tower;
    Node *_mark, *_passed, *_top, *_runes;
    Label *_title, *_unlockTitle, *_unlock;
    RewardRow *_rewards, *_daily;
    Button *_fight, *_claim;
};

} // namespace zk
