/*
 * A screen with one card for each battlefield activity: tellCards picks the table rows once while
 * the screen is built, and the horizontal list then draws them through fillCard. The picture and
 * the button of a card both lead to open, which asks the module manager for the activity's own
 * screen and may close this one. The server day is read together with the cards, so timeOf judges
 * each of them by the same day. Loading and unloading also dispatch SCENE_SLOWLY, as true and as
 * false, so the two have to stay paired.
 */
#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/FuncManager.h"
#include "tables/CopyHall.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr int Opening = 2001, Closing = 2002;
constexpr Size Ground{1100, 600}, List{920, 540}, Card{200, 540}, Scene{188, 336};

// The hall of battlefields: a card for each, with when it is held and what it brings.
class CopyHallModule : public UIModule {
public:
    void dispose() override {
        // The list goes to delayed disposal before the base class tears down the rest; the check
        // keeps a repeated dispose from queueing it again.
        if (!isDisposed()) pushToDelayDispose<Node*>(_list);
        UIModule::dispose();
    }

protected:
    void build() override {
        NodeUtil::newShield(_root.get(), {this, &CopyHallModule::onClose});
        _root->add<Sprite9>("image/zhanchangdating_di.png", Ground);
        _root->add<Sprite>("word/zhanchangdating_zi_zhanchangdating.png")->pos(-Ground.width / 2 + 78, 0);
        _root->add<Button>(UIUtil::CLOSE)
            ->pos(Ground.width / 2 - 24, Ground.height / 2 - 24)
            ->onTap({this, [this](Button*) { onClose(); }});
        // Has to come before the list gets its callbacks, because both the row count and fillCard
        // read _cards.
        tellCards();
        _list = _root->add<ListView>(List, Card.width, ListView::Horizontal);
        _list->delayCreate()->anchor(.5f, .5f)->pos(60, 0);
        _list->rows({this, [this] { return int(_cards.size()); }}, {this, &CopyHallModule::fillCard});
        the<AudioManager>().playAudio(Opening);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
    }
    void doUnLoad(const Data& loadData) override {
        the<AudioManager>().playAudio(Closing);
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        UIModule::doUnLoad(loadData);
    }

private:
    // They stay as they are for as long as the screen is kept.
    void tellCards() {
        _day = GameUtil::getOpenServerDay();
        // A row without a funcId is listed for everybody, the others only while their function is
        // open.
        for (const CopyActivityConfig* row : rowsOf<CopyActivityConfig>())
            if (!row->funcId || the<FuncManager>().getFuncState(row->funcId)) _cards.push_back(row);
        // Stable, so cards with the same index keep the order of the table.
        std::ranges::stable_sort(_cards, {}, &CopyActivityConfig::index);
    }

    // Only the first limit is looked at, and both ends of its range count. With time {3, 5} the
    // limit's text shows on days 3 to 5, and on day 6 the card's usual time is back. A range with
    // fewer than two days is passed over.
    const std::string& timeOf(const CopyActivityConfig& card) const {
        if (card.limit.empty() || card.limit.front().time.size() < 2) return card.time;
        const auto& days = card.limit.front().time;
        return days[0] <= _day && _day <= days[1] ? card.limit.front().text : card.time;
    }

    void fillCard(ListRow& row) {
        row.removeChildren();
        // Rows count from 1, the vector from 0. The taps below keep a reference to the table's row
        // itself, not to the pointer in _cards.
        const CopyActivityConfig& card = *_cards[std::size_t(row.index()) - 1];
        float middle = Card.width / 2;
        row.add<Sprite>("image/zhanchangdating_xian.png")->size(Card.width, 4)->pos(middle, 522);
        row.add<Sprite>("image/zhanchangdating_dian.png")->pos(middle, 522);
        Point scene{middle, 334};
        auto* picture = row.add<Button>(ButtonImages{"image/cm_null.png"})->size(Scene)->pos(scene);
        picture->onTap({this, [this, &card](Button*) { open(card); }});
        CopyHall::addScene(picture, card.bg.empty() ? "image/zhanchangdating_changjing2.png" : card.bg, Scene)
            ->pos(Scene.width / 2, Scene.height / 2);
        row.add<Sprite9>("image/zhanchangdating_changjingkuang.png", Size{Scene.width + 6, Scene.height + 6})
            ->pos(scene);
        row.add<Sprite>(card.titlebg.empty() ? "word/zhanchangdating_zi_gongchengzhan.png" : card.titlebg)
            ->pos(middle, 464);
        row.add<RichText>(timeOf(card), 18, COLOR_NEW_12)->wrap(Card.width - 12)->anchor(.5f, .5f)->pos(middle, 138);
        row.add<RewardRow>(RewardRowOptions{.step = 82, .scale = .7f, .mostWidth = Card.width - 16})
            ->show(card.rewardDescList)
            ->pos(middle, 88);
        row.add<Button>(UIUtil::YELLOW, "查看", 18.f)
            ->size(120, 46)
            ->pos(middle, 30)
            ->onTap({this, [this, &card](Button*) { open(card); }});
    }

    // Nothing further happens unless the other screen really opened: a refusal leaves the hall up
    // and sends no event. The handler event goes out after the opening, and closing this screen
    // comes last.
    void open(const CopyActivityConfig& card) {
        const auto& [name, data] = card.openModule;
        if (name.empty() || !the<ModuleManager>().openOrTell(name, Data(data))) return;
        if (!card.handler.empty()) the<EventManager>().dispatchEvent(card.handler);
        if (card.closeHall) closeSelf();
    }

    std::vector<const CopyActivityConfig*> _cards;
    int _day = 0;
    ListView* _list = nullptr;
};

} // namespace

ZK_MODULE(CopyHallModule)

} // namespace zk
