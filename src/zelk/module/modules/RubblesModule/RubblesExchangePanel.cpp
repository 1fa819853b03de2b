/*
 * Offers runes for fragments in two columns of cards, each with a price and an exchange button.
 * The constructor fixes the list of offers; fillOffer draws a card from it together with the
 * player's tower level and fragments at that moment. A tap leads to exchange, which checks the
 * same conditions again and sends the request. When the runes arrive, onGCRubbleObtainNotify
 * refreshes amount and cards through showFragments and names what was gained.
 */
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/RubblesModule/RuneCard.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Rubbles.h"
#include "state/growth/RubblesManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

// Runes that fragments buy. The tower unlocks the better ones.
class RubblesExchangePanel : public BasePage {
public:
    explicit RubblesExchangePanel(Node* container);
    void onChosen(const Data&) override { showFragments(); }

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data&) override;

private:
    void fillOffer(ListRow& row);
    void exchange(std::size_t place);
    void showFragments();
    void onGCRubbleObtainNotify(const GCRubbleObtainNotify& gained);

    // Item id and price in fragments. Read once when the page is made, so places in it stay the
    // same for as long as the page lives.
    std::vector<std::pair<ItemId, int>> _offers;
    ListView* _list;
    Label* _fragments;
};

ZK_PAGE(RubblesExchangePanel)

namespace {

constexpr Size Body{1060, 560}, View{1044, 484}, Card{512, 130};
constexpr int OpenSound = 2001;
constexpr std::string_view Fragment = "image/icon_rubbleFragment.png";

std::int64_t fragments() { return the<RoleManager>().getProp(RoleProp::rubbleFragment); }

} // namespace

RubblesExchangePanel::RubblesExchangePanel(Node* container)
    : BasePage(container), _offers(the<RubblesManager>().getOpenExchangeCfg()) {
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Body);
    _list = _root->add<ListView>(View, Card.height)->columns(2)->gap(10)->delayCreate();
    _list->anchor(.5f, .5f)->pos(0, 30);
    _list->rows({this, [this] { return int(_offers.size()); }}, {this, &RubblesExchangePanel::fillOffer});
    _root->add<Label>("当前符石碎片", 20, COLOR_NEW_6)->anchor(1, .5f)->pos(-10, -248);
    _root->add<Sprite>(Fragment)->size(32, 32)->pos(14, -248);
    _fragments = _root->add<Label>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(38, -248);
}

void RubblesExchangePanel::registerAll(bool isRegister) {
    registerCmd(&RubblesExchangePanel::onGCRubbleObtainNotify, isRegister);
}

void RubblesExchangePanel::doLoad(const Data&) {
    the<AudioManager>().playAudio(OpenSound);
    _list->reload();
}

// The player sees what he has got.
void RubblesExchangePanel::onGCRubbleObtainNotify(const GCRubbleObtainNotify& gained) {
    // The held amount decides the colour of the prices too, so showFragments redraws the cards and
    // not just the number.
    showFragments();
    // One message for each entry: two runes of the same kind give two. An entry without
    // configuration has no name and is passed over.
    for (const ItemRecord& rune : gained.newRubbleList)
        if (const RuneConfig* cfg = the<RubblesManager>().getRuneCfg(rune.itemId))
            the<TipsWordManager>().showWord("获得符石：" + cfg->name);
}

void RubblesExchangePanel::showFragments() {
    _fragments->text(std::to_string(fragments()));
    _list->refresh();
}

void RubblesExchangePanel::fillOffer(ListRow& row) {
    auto& service = the<RubblesManager>();
    std::size_t place = std::size_t(row.index()) - 1;
    auto [itemId, price] = _offers[place];
    const RuneConfig* cfg = service.getRuneCfg(itemId);
    if (row.isNew()) { // the button stays, so that a double tap exchanges once
        // Holds the part of the row that is thrown away and built again at each fill, which is why
        // it is kept apart from the button.
        row.add<Node>()->name("offer");
        // The tap works out the place from the row's index at that moment. A row can be filled
        // again for another offer, and a place stored here would then be the old one.
        row.add<Button>(UIUtil::YELLOW, "兑  换", 18.f)
            ->size(120, 48)
            ->name("exchange")
            ->pos(428, 56)
            ->clickInterval(500)
            ->onTap({this, [this, row = &row] { exchange(std::size_t(row->index()) - 1); }});
    }
    Node* in = row.child("offer");
    in->removeChildren();
    // The button outlives the content of the row, so for an offer without configuration it has to
    // be hidden explicitly.
    auto* button = row.child<Button>("exchange")->visible(cfg != nullptr);
    if (!cfg) return;
    bool isLocked = service.getRubbleTowerLevel() < cfg->floor;
    auto* card = in->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Card)->anchor(0, 0)->pos(2, 0);
    // A sample at level 1, made just for drawing: addRune wants an item, and the offer is only an
    // id.
    addRune(card, new ItemData(ItemRecord{.itemId = itemId, .count = 1, .level = 1}), 240);
    auto* line = card->add<Node>()->pos(426, 98);
    line->add<Label>("[", 20, COLOR_NEW_6)->pos(-48, 0);
    line->add<Sprite>(Fragment)->size(28, 28)->pos(-26, 0);
    auto* cost = line->add<Label>(std::to_string(price), 20, price > fragments() ? COLOR_Q_6 : COLOR_NEW_6);
    cost->anchor(0, .5f)->pos(-8, 0);
    // Follows the width of the price. The number starts at -8, so at a width of 30 it ends at 22
    // and the bracket stands at 28.
    line->add<Label>("]", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(cost->width() - 2, 0);
    button->grey(isLocked, true);
    if (isLocked) card->add<Label>(format("通关符石塔[%s]层", cfg->floor), 16, COLOR_Q_6)->pos(426, 18);
}

void RubblesExchangePanel::exchange(std::size_t place) {
    auto& service = the<RubblesManager>();
    auto [itemId, price] = _offers[place];
    const RuneConfig* cfg = service.getRuneCfg(itemId);
    if (!cfg) return;
    // The floor comes before the price, so a locked offer names the floor it needs even when the
    // fragments would do. Reaching exactly that floor is enough.
    if (service.getRubbleTowerLevel() < cfg->floor)
        return the<TipsWordManager>().showWord(format("请先通关符石塔%s层", cfg->floor));
    // Having just the price is enough. Nothing is deducted here: the amount shown is read from
    // RoleManager after the runes have arrived.
    if (price <= fragments()) request(CGExchangeRubbleReq{itemId});
    else the<TipsWordManager>().showWord("符石碎片不足");
}

} // namespace zk
