#pragma once
#include "module/common/activity/ActivityPage.h"

#include <string>

namespace zk {

class Countdown;
class ListView;
class TabColumn;

// A game, and behind a second tab a shop for it. A subclass builds the game on _stage.
class GameShopPage : public ActivityPage {
public:
    void hidePage() override;

protected:
    static constexpr float TabWidth = 46;
    static constexpr Size Stage{Room.width - TabWidth - 6, Room.height};
    static constexpr float StageX = (Stage.width - Room.width) / 2; // its middle in the page

    struct Look {
        std::string game, shop; // names of the tabs
        std::string_view button = "购买";
        float rowHeight = 122;
    };
    struct Goods {
        Reward item{};
        std::string name{}; // empty for the item's own
        int currency = 0;   // as property key; 0 for points of the game
        std::int64_t price = 0;
        std::string note{}; // what is left of them
        bool isLimited = false;
        bool isTooDear = false; // he has too few points
    };
    GameShopPage(Node* container, const Look& look);

    virtual int goodsCount() const = 0;
    virtual Goods goods(int index) const = 0; // from 1
    virtual void take(int index) = 0;
    virtual void onView(bool) {} // the game comes or goes
    void draw() override;        // the shop
    void refreshGoods();
    void markGame(bool red);

    Node* _stage;
    Countdown* _left; // until the activity ends; the game finds a place for it

private:
    void showView(int view);
    void fillGoods(class ListRow& row);

    Look _look;
    TabColumn* _tabs;
    Node* _shop;
    ListView* _list;
    int _sold = 0; // the activity whose goods are in the list
};

} // namespace zk
