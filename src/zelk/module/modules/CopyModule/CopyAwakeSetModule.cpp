/*
 * Lets the player drag hero icons onto numbered places and asks the server for the new order. The
 * upper list shows the heroes and the lower one the places; icons of both can be dragged. A touch
 * runs through follow, which moves a copy of the icon, and on release through placeUnder and drop,
 * which send a request. The places are not changed locally: onOrder replaces them when the answer
 * comes, and the lower list is drawn again from that. While something is dragged that redraw waits
 * for the end of the touch.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/AwakeOrderManager.h"

namespace zk {
namespace {

using namespace Palette;
using Awake = CopyAwakeSetData::Awake;

constexpr Size WindowSize{608, 505}, Hero{114, 130}, Place{102, 130}, Icon{84, 84};
constexpr float RowWidth = 560, HeroesY = 84, ArrowY = 2, PlacesY = -80, HintY = 166;
constexpr Point SureAt{0, -198};
constexpr float PlaceScale = .84f;
constexpr Color Edge{20, 30, 38, 255};

// The hero's picture in its frame, and a mark when he has fallen.
void addIcon(Node* at, const Awake& hero) {
    at->size(Icon)->anchor(.5f, .5f);
    at->add<Sprite>("image/jineng_jinengdi.png")->pos(Icon.width / 2, Icon.height / 2);
    if (!hero.awakeId) return;
    at->add<Sprite>(hero.heroHeadImg)->size(68, 68)->grey(!hero.isLive)->pos(Icon.width / 2, Icon.height / 2);
    if (!hero.isLive) at->add<Label>("阵亡", 20, COLOR_NEW_14)->outline(Edge, 2)->pos(Icon.width / 2, Icon.height / 2);
}
void addName(Node* at, const std::string& name, Point to) {
    at->add<Sprite>("image/juexing_jinengmingzidi.png")->pos(to);
    at->add<Label>(name, 16, COLOR_NEW_12)->pos(to);
}

// Sets the order in which the heroes fight: they are dragged to their places. Each change is sent at once.
class CopyAwakeSetModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&CopyAwakeSetModule::onOrder, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto data = loadData.as<CopyAwakeSetData>();
        // The lists have to be filled before addRow, which takes the width of each row from their
        // size.
        _heroes = std::move(data.btnInfoData);
        _places = std::move(data.posInfoData);
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = WindowSize,
                                                           .title = "word/juexing_zi_jiexingshunxushezhi.png",
                                                           .closeFunc = {this, &CopyAwakeSetModule::onClose},
                                                           .shield = false});
        window->add<Label>("拖动觉醒图标至下方,可调整觉醒顺序", 18, COLOR_Q_2)->pos(0, HintY);
        _heroList = addRow(window, _heroes, Hero, HeroesY);
        _heroList->rows({this, [this] { return int(_heroes.size()); }}, {this, &CopyAwakeSetModule::fillHero});
        window->add<Label>("觉醒顺序", 20, COLOR_NEW_6)->pos(-90, ArrowY);
        window->add<Sprite>("image/juexing_zhixiangjian.png")->pos(0, ArrowY);
        _placeList = addRow(window, _places, Place, PlacesY);
        _placeList->rows({this, [this] { return int(_places.size()); }}, {this, &CopyAwakeSetModule::fillPlace});
        window->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/haoyou_zi_queding.png")
            ->size(170, 58)
            ->pos(SureAt)
            ->onTap({this, &CopyAwakeSetModule::onClose});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyAwakeSetModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // Lets go of a copy whose touch has not ended, so that the next load does not start with a
        // drag under way.
        _dragged = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    // A short row stands in the middle.
    static ListView* addRow(Node* window, const std::vector<Awake>& heroes, Size cell, float y) {
        // At least one cell and at most RowWidth: 3 heroes of 114 give 342, 5 would give 570 and
        // are cut to 560, and an empty list still gets 114.
        float width = std::min(RowWidth, std::max(cell.width, cell.width * float(heroes.size())));
        return window->add<ListView>(Size{width, cell.height}, cell.width, ListView::Horizontal)
            ->anchor(.5f, .5f)
            ->pos(0, y);
    }

    void fillHero(ListRow& row) {
        // Rows count from 1 and the vector from 0.
        const Awake& hero = _heroes[std::size_t(row.index()) - 1];
        // A row can be filled more than once, so what it held before goes first.
        row.removeChildren();
        auto* icon = row.add<Node>()->pos(Hero.width / 2, 82);
        addIcon(icon, hero);
        addName(&row, hero.name, {Hero.width / 2, 18});
        drags(icon, hero);
    }

    void fillPlace(ListRow& row) {
        int number = row.index();
        const Awake& hero = _places[std::size_t(number) - 1];
        row.removeChildren();
        auto* icon = row.add<Node>()->pos(Place.width / 2, 84);
        addIcon(icon, hero);
        icon->scale(PlaceScale);
        // An empty place shows its number but no name plate.
        if (hero.awakeId) addName(&row, hero.name, {Place.width / 2, 30});
        row.add<Sprite>("image/juexing_jinengpaixudi.png")->size(28, 28)->pos(18, 112);
        row.add<Label>(std::to_string(number), 18, COLOR_NEW_12)->pos(18, 112);
        drags(icon, hero);
    }

    int heroAt(int place) const { return _places[std::size_t(place) - 1].awakeId; }
    // Gives the place counted from 1, as heroAt and the request use it, so 0 is free to mean that
    // he stands nowhere.
    int placeOf(int awakeId) const { // 0 for none
        for (std::size_t i = 0; i < _places.size(); ++i)
            if (_places[i].awakeId == awakeId) return int(i) + 1;
        return 0;
    }

    // Who stands there changes places with him; an empty place has nobody.
    void drop(int awakeId, int place) {
        int from = placeOf(awakeId);
        // A release outside the places, or on the one he already has, sends nothing. It also keeps
        // 0 away from heroAt, which subtracts 1 for its index.
        if (!place || place == from) return;
        CGRubbleTowerSetAwakeReq order;
        order.changeAwakeMap[awakeId] = place;
        // If hero 7 goes from place 1 to place 3 where hero 9 stands, the map holds 7 to 3 and 9
        // to 1. When 7 had no place, from is 0 and so 9 is sent with 0.
        if (int other = heroAt(place)) order.changeAwakeMap[other] = from;
        request(order);
    }

    // ---- dragging: a copy of the icon follows the finger

    void drags(Node* icon, const Awake& hero) {
        if (!hero.awakeId) return;
        // The hero is captured by value, because onOrder can replace _places during the drag and a
        // reference into it would dangle.
        icon->keepDrags(true)->onTouch({this, [this, hero](const TouchEvent& event) {
                                            follow(event, hero);
                                            // Only a proper release drops him; a cancelled touch
                                            // just takes the copy away in follow.
                                            if (event.phase == TouchEvent::Ended)
                                                drop(hero.awakeId, placeUnder(event.at));
                                        }});
    }
    void follow(const TouchEvent& event, const Awake& hero) {
        if (event.phase == TouchEvent::Began) {
            // A copy left from an earlier touch is removed, so there is one at most.
            if (_dragged) _dragged->remove();
            _dragged = _root->add<Node>()->z(100);
            addIcon(_dragged.get(), hero);
        }
        // Without a copy there is nothing to move, as when the window was unloaded since the touch
        // began.
        if (!_dragged) return;
        _dragged->pos(_root->fromScreen(event.at));
        if (event.phase != TouchEvent::Ended && event.phase != TouchEvent::Cancelled) return;
        _dragged->remove();
        _dragged = nullptr;
        // Draws whatever onOrder stored while the drag held the redraw back. _dragged has to be
        // null by now, as it is the sign that a drag is under way.
        _placeList->refresh();
    }
    int placeUnder(Point screen) const { // 0 for none
        // The screen point is turned into the coordinates of each loaded row and tested against a
        // cell of 102 by 130; the row index is the place number.
        for (ListRow* row : _placeList->loadedRows())
            if (Rect{0, 0, Place.width, Place.height}.contains(row->fromScreen(screen))) return row->index();
        return 0;
    }

    void onOrder(const GCGetRubbleTowerAwakeDataRsp& answer) {
        _places = AwakeOrderManager::placesOf(answer.awakeData);
        if (!_dragged) _placeList->refresh(); // else once he lets go: the icon under his finger has to stay
    }

    std::vector<Awake> _heroes, _places;
    Ref<ListView> _heroList, _placeList;
    Ref<Node> _dragged;
};

} // namespace
ZK_MODULE(CopyAwakeSetModule)
} // namespace zk
