/*
 * Builds and refreshes a row of three money amounts, each with a backing strip and an icon.
 * updateMoney finds or makes the bar on a root, and show rewrites the amounts. Between entered and
 * exiting, the bar also listens for UPDATE_MONEY_SHOW, which calls the same show.
 */
#include "module/common/item/MoneyBar.h"

#include "core/EventManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr std::string_view BarName = "moneyBar";
constexpr float CellWidth = 168, BarTop = 292;

class MoneyBar : public NodeOf<MoneyBar> {
public:
    MoneyBar() {
        float x = 0;
        // show walks this same list in the same order and pairs kinds with _amounts by index, so
        // both lists must change together.
        for (int kind : {RoleProp::tael, RoleProp::gold, RoleProp::bindGold}) {
            auto* back = add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{142, 30})->pos(x, 0);
            back->onTap({this, [kind] { GameUtil::showWaysToGet(kind); }});
            add<Sprite>(GameUtil::getPropIcon(kind))->size(34, 34)->pos(x - 66, 0);
            _amounts.push_back(add<Label>("", 18, Palette::COLOR_NEW_12)->pos(x + 8, 0));
            x += CellWidth;
        }
        show();
    }
    void show() {
        std::size_t i = 0;
        for (int kind : {RoleProp::tael, RoleProp::gold, RoleProp::bindGold})
            _amounts[i++]->text(GameUtil::getQMoneyNumShow(double(GameUtil::getGoldCountByType(kind))));
    }

protected:
    void entered() override {
        the<EventManager>().addEventListener(EventName::UPDATE_MONEY_SHOW, this, &MoneyBar::show);
        // Catches up on changes that came while no listener was registered.
        show();
    }
    void exiting() override { the<EventManager>().removeEventListener(EventName::UPDATE_MONEY_SHOW, this); }

private:
    std::vector<Ref<Label>> _amounts;
};

} // namespace

Node* updateMoney(Node* root, std::optional<Point> at) {
    // The name is the key for finding an earlier bar, which is then only refreshed: at counts
    // solely when the bar is made.
    auto* bar = root->child<MoneyBar>(BarName);
    if (!bar) bar = root->add<MoneyBar>()->name(BarName)->z(5)->pos(at.value_or(Point{60, BarTop + 22}));
    bar->show();
    return bar;
}

} // namespace zk
