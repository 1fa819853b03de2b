/*
 * Shows what both players offer and lets this one agree once both are prepared. The offers and the
 * state of each side live in DealManager; update() reads them afresh and redraws the whole window,
 * after building, after a tap on the button and on each LOCAL_DEAL_UPDATA. The window itself
 * remembers only _isSure, that the player has tapped. When both sides are sure, onUpdate() has the
 * manager clear the deal.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Shop.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/manager/DealManager.h"
#include "module/modules/DealModule/DealCell.h"
#include "module/modules/DealModule/DealModule.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{1050, 626}, SureSize{230, 65};
constexpr float Middle = -20, CellY = -23, Apart = 553, TimeY = 180, OwnY = 70, OthersY = -40, SureY = -220;
constexpr std::string_view Ready = "image/jiaoyi_lvjiantou.png", NotReady = "image/jiaoyi_jiantou.png";

// Both offers side by side. Everything changes hands once both players have agreed to them.
class DealSureModule : public UIModule {
protected:
    void build() override {
        auto* window =
            _root->add<Window>(WindowSize, "word/jiaoyi_zi_jiaoyi.png", WindowType::FirstLevel, TitleInMiddle);
        window->onClose({this, &DealSureModule::onCloseButton});
        // The two cells lie evenly around Middle: -20 - 276.5 = -296.5 for the own offer and -20 +
        // 276.5 = 256.5 for the other one.
        _own = window->add<DealCell>(true)->pos(Middle - Apart / 2, CellY);
        _others = window->add<DealCell>(true)->pos(Middle + Apart / 2, CellY);
        _time = window->add<Label>("", 28, COLOR_Q_6)->anchor(1, .5f)->pos(Middle + 4, TimeY);
        window->add<Label>(L("DealSure_miao"), 20, COLOR_NEW_5)->anchor(0, .5f)->pos(Middle + 10, TimeY);
        window->add<Label>(L("DealSure_ziDongGuangBi"), 18, COLOR_NEW_5)->pos(Middle, TimeY - 30);
        window->add<Sprite>(Ready)->pos(Middle, OwnY);
        window->add<Label>(L("DealSure_niYiZengBei"), 18, COLOR_Q_3)->pos(Middle, OwnY - 38);
        _arrow = window->add<Sprite>(NotReady)->pos(Middle, OthersY);
        _state = window->add<Label>("", 18)->pos(Middle, OthersY - 38);
        _sure = window->add<Button>(UIUtil::YELLOW_FLOWER, "")->size(SureSize)->pos(Middle, SureY);
        _sure->onTap({this, [this] {
                          // Set before the manager is told, so that an update during that call
                          // would already find the button locked. Nothing in this class resets it,
                          // so a player agrees only once per window.
                          _isSure = true;
                          the<DealManager>().onSureDeal();
                          update();
                      }});
        update();
    }

    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::LOCAL_DEAL_UPDATA, &DealSureModule::onUpdate, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // The manager gets the label for the time on loading and null on unloading, before the
        // base class unloads, so that it isn't left with a pointer into a closed window.
        the<DealManager>().setTimeText2(_time);
        // The callback does nothing here, where DealSelectModule passes onClose; leaving this
        // window goes through onCloseButton().
        the<UIManager>().addUIShowEffect(_root.get(), {this, [] {}});
    }
    void doUnLoad(const Data& loadData) override {
        the<DealManager>().setTimeText2(nullptr);
        UIModule::doUnLoad(loadData);
    }

private:
    void update() {
        auto& deals = the<DealManager>();
        const auto& dealer = deals.getDealer();
        _own->setItemDataList(deals.packItemDataList(true));
        // The own offer bears the other player's name as its target, and his offer bears the text
        // for this player. Without a dealer a fixed text stands in for the name, and his gold
        // shows as 0.
        _own->setTargetName(dealer && !dealer->name.empty() ? dealer->name : L("Deal_meiYouJiaoYiZhe"));
        _own->setMoneyNum(std::to_string(deals.getLocalDealMoney(RoleProp::gold)), RoleProp::gold);
        _others->setItemDataList(deals.packItemDataList(false));
        _others->setTargetName(L("DealSure_wo"), COLOR_NEW_10);
        _others->setMoneyNum(std::to_string(dealer ? dealer->gold : 0), RoleProp::gold);

        // Agreeing takes three things: no tap so far, this player prepared and the other one
        // prepared. If the other takes back his preparation, the next update locks the button
        // again.
        bool isReady = deals.isPrepare(false), mayAgree = !_isSure && deals.isPrepare(true) && isReady;
        _arrow->picture(isReady ? Ready : NotReady)->rotation(isReady ? 180 : 0);
        _state->text(L(isReady ? "DealSure_duiFangYiZenBei" : "DealSure_duiFangZengBeiZhong"));
        _state->color(isReady ? COLOR_Q_3 : COLOR_Q_6);
        // The words follow the manager's state and not _isSure, so they change only when the
        // manager counts this player as sure, while the lock below takes effect right after the
        // tap.
        _sure->text(L(deals.isSure(true) ? "DealSure_yiQueRenJiaoYi" : "DealSure_queRenJiaoYi"));
        _sure->grey(!mayAgree, true)->touchable(mayAgree);
    }

    void onUpdate() {
        // Drawn before the clearing, so that the window still shows the offers on which both
        // agreed.
        update();
        if (the<DealManager>().isSure(true) && the<DealManager>().isSure(false)) the<DealManager>().clearnDealdata();
    }

    // Once he has agreed the swap goes on without this window.
    void onCloseButton() {
        // Either flag is enough: _isSure covers the time after the tap in which the manager may
        // not yet report the player as sure. Otherwise closing means giving up the swap, which
        // onCancel() handles.
        if (_isSure || the<DealManager>().isSure(true)) onClose();
        else DealModule::onCancel();
    }

    DealCell *_own = nullptr, *_others = nullptr;
    Label *_time = nullptr, *_state = nullptr;
    Sprite* _arrow = nullptr;
    Button* _sure = nullptr;
    bool _isSure = false;
};

ZK_MODULE(DealSureModule)

} // namespace
} // namespace zk
