/*
 * Shows the popup in which one item is bought, put up for sale or changed while on sale. The mode
 * and the presence of a consignItem in the load data decide which rows appear and whether count
 * and price can be edited. Edits are gathered in _choice, and onCount keeps the total in step with
 * the count. An answer closes the popup and passes _choice to the opener's callback; nothing is
 * requested from the server here.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Chat.h"
#include "loaddata/Common.h"
#include "loaddata/Consign.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/choice/NumInputLabel.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{513, 421}, Plate{455, 94}, Field{160, 36}, AnswerSize{170, 54}, TalkSize{72, 34};
constexpr float PlateY = 94, SellerY = 25, FirstY = -16, RowStep = 42, AnswerY = -154, Left = -212, ValueX = 0;
constexpr int Buys = 1, Deposit = 100;

class CellPop : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<CellPopData>();
        // The rows below dereference itemData without asking, so a missing one is replaced by an
        // empty item.
        if (!_data.itemData) _data.itemData = new ItemData;
        // The position and sId are noted at opening, so that the opener can tell later whether the
        // same piece still lies there. The price of goods on the market wins over initPrice.
        _choice = {.pos = _data.itemData->getPos(),
                   .sId = _data.itemData->getSId(),
                   .price = _data.consignItem ? _data.consignItem->price : _data.initPrice};
        _window = _root->add<Window>(WindowSize, buys() ? "word/vip_zi_goumai.png" : "word/jishou_zi_chushou.png",
                                     WindowType::SecondLevel);
        _window->onClose({this, &CellPop::onClose});
        addItem();
        addCount();
        addMoney();
        if (buys()) addSeller();
        else
            _window->add<Button>(UIUtil::HELP)
                ->pos(206, SellerY)
                ->onTap({this, [] {
                             the<ModuleManager>().open(RuleData{.titleTxt = L("CellPop_chuShouGuiZhe"),
                                                                .contentTxt = L("CellPop_guiZheTiShi")});
                         }});
        addAnswers();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CellPop::onClose}, 1);
    }

private:
    // Any other mode counts as selling; SalePanel passes 2.
    bool buys() const { return _data.mode == Buys; }
    bool isOnSale() const { return !buys() && _data.consignItem; } // as one pile, at one price

    void addItem() {
        ItemId id = _data.itemData->getItemId();
        auto* plate = _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Plate)->pos(0, PlateY);
        plate->add<ItemCell>(_data.itemData.get())->tipsOptions({.hideBtn = true})->pos(12, 8);
        const ItemConfig* cfg = the<BagManager>().getCfg(id);
        if (!cfg) return;
        // Power is shown for equipment except that of soldiers. Without it the name moves from
        // height 68 to the middle of the plate, 47.
        bool hasPower = ObjType::isEquip(id) && !ObjType::isSoldierEquip(id);
        plate->add<Label>(cfg->name, 22, GameUtil::getQualityRGB(cfg->quality, 2))
            ->anchor(0, .5f)
            ->pos(104, hasPower ? 68 : Plate.height / 2);
        if (!hasPower) return;
        auto* power = plate->add<Label>(L("consign_pop_power"), 20, COLOR_NEW_5)->anchor(0, .5f)->pos(104, 32);
        auto* digits = plate->add<Node>()->pos(108 + power->width(), 22);
        GameUtil::numToPic(digits, std::int64_t(GameUtil::getEquipPower(*_data.itemData)), NumCol::ZHANLI);
        // Shrinks tall digits to a height of 20 and never enlarges them: 40 gives a scale of 0.5,
        // while 10 gives 1.
        digits->scale(20 / std::max(20.f, digits->height()));
    }

    // With a way to write to him.
    void addSeller() {
        if (!_data.consignItem) return;
        auto* seller = _window->add<RichText>(
            "#25180c" + L("consign_pop_seller") + ": #000000" + _data.consignItem->playerName, 22);
        seller->anchor(0, .5f)->pos(Left, SellerY);
        _window->add<Button>(UIUtil::YELLOW, L("consign_pop_tall"), 18)
            ->size(TalkSize)
            ->pos(Left + seller->width() + 14 + TalkSize.width / 2, SellerY)
            ->onTap({this, &CellPop::onTalk});
    }

    void addCount() {
        label(0, L("consign_pop_count"));
        // At least 1, so that the number bar has a range even for an empty item.
        int held = std::max(1, _data.itemData->getCount());
        // The pile on sale is changed only as a whole, so its count is plain text and no bar is
        // made.
        if (isOnSale())
            return void(
                box(0)->add<Label>(std::to_string(held), 20, COLOR_NEW_5)->pos(Field.width / 2, Field.height / 2));
        SetNumbOptions options{.maxCount = held, .keybord = true};
        _window->add<SetNumbBar>(options, Callback<void(std::int64_t)>{this, &CellPop::onCount})->pos(ValueX, FirstY);
    }

    void addMoney() {
        label(1, L("consign_pop_price"));
        label(2, buys() ? L("consign_pop_totalPrice") + ":" : L("consign_pop_deposit") + "：");
        auto* price = field(1, RoleProp::gold);
        Point middle{Field.width / 2 + 14, Field.height / 2};
        if (buys() || isOnSale()) {
            price->add<Label>(std::to_string(_choice.price), 20, COLOR_NEW_5)->pos(middle);
        } else {
            auto* number = price->add<NumInputLabel>(std::to_string(_choice.price), 20.f, COLOR_NEW_5);
            number->anchor(.5f, .5f)->pos(middle);
            // No total has to be redrawn, because this field exists only when selling, where the
            // last row shows the fixed deposit.
            number->onChange({this, [this](std::int64_t to) { _choice.price = to; }});
        }
        _total = field(2, buys() ? RoleProp::gold : RoleProp::tael)->add<Label>("", 20, COLOR_NEW_5);
        _total->pos(middle);
        // Fills in the total and sets the count to 1, so _choice is complete even if the player
        // never touches the bar. It must come after _total is made, since onCount writes to it.
        onCount(1);
    }

    void label(int row, const std::string& text) {
        _window->add<Label>(text, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, FirstY - RowStep * float(row));
    }
    Node* box(int row) {
        return _window->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Field)
            ->pos(ValueX, FirstY - RowStep * float(row));
    }
    Node* field(int row, int currency) {
        Node* box = this->box(row);
        box->add<Sprite>(GameUtil::getPropIcon(currency))->size(28, 28)->pos(20, Field.height / 2);
        return box;
    }

    void onCount(std::int64_t count) {
        _choice.count = int(count);
        // A price of 300 and a count of 4 show 1200 when buying; the product is clamped because a
        // large price times a count could overflow. When selling, the deposit stays 100 for any
        // count.
        _total->text(std::to_string(buys() ? mulClamped(_choice.price, count) : Deposit));
        if (!buys()) return;
        bool isEnough = mulClamped(_choice.price, count) <= GameUtil::getGoldCount();
        // Too little gold only changes the colour; the answer button still works, so the opener's
        // callback has to expect such a choice.
        _total->color(isEnough ? COLOR_NEW_5 : COLOR_Q_6);
    }

    void addAnswers() {
        // The second button depends on the callback, not on the name: with lBtnName alone there is
        // one button, in the middle. With two, the "r" answer stands on the left at -110 and the
        // "l" answer on the right at 110.
        bool hasTwo = bool(_data.lBtnCallback);
        float x = hasTwo ? 110 : 0;
        _window->add<Button>(UIUtil::YELLOW_FLOWER, _data.rBtnName, 24)
            ->size(AnswerSize)
            ->pos(-x, AnswerY)
            ->onTap({this, [this] { onAnswer(_data.rBtnCallback); }});
        if (hasTwo)
            _window->add<Button>(UIUtil::YELLOW_FLOWER, _data.lBtnName, 24)
                ->size(AnswerSize)
                ->pos(x, AnswerY)
                ->onTap({this, [this] { onAnswer(_data.lBtnCallback); }});
    }

    // The callback comes by value and the choice is copied before closing, so nothing of the popup
    // is read once onClose has run. Closing first also lets the callback open another window
    // without this one in the way.
    void onAnswer(Callback<void(const CellPopData::Choice&)> callback) {
        CellPopData::Choice choice = _choice;
        onClose();
        callback(choice);
    }

    // The consignItem is there whenever this runs, because addSeller makes the button only if it
    // is.
    void onTalk() {
        ChatLoadData talk{
            .channel = ENUM::CHAT_CHANNEL::PM,
            .playerInfo = {.playerId = _data.consignItem->playerId, .name = _data.consignItem->playerName}};
        // An open chat is told by an event whom to talk to; a closed one gets the same data as it
        // opens. Either way the market and this popup then close.
        if (the<ModuleManager>().isOpen(ChatLoadData::key))
            the<EventManager>().dispatchEvent(EventName::CHAT_INIT_CHATING_EVENT, talk);
        else the<ModuleManager>().open(talk);
        the<ModuleManager>().close("Consign");
        onClose();
    }

    CellPopData _data;
    CellPopData::Choice _choice;
    Window* _window = nullptr;
    Label* _total = nullptr;
};

ZK_MODULE(CellPop)

} // namespace
} // namespace zk
