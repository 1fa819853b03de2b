/*
 * Lists the player's stalls that are still running and lets him advertise one in the chat. A tap
 * on a cell goes to choose(), and the send button opens a question that ends in onAnswer(). On
 * yes, the chosen item is handed to the callback that came with the load data and its sId is kept
 * in _sent. The success text waits until a chat word with that item comes in.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Consign.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NpcTips.h"
#include "module/common/window/Window.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ConsignModule/ConsignModule.h"
#include "module/modules/ConsignModule/SalesCell.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/Chat.h"
#include "protocol/RoleProp.h"
#include "state/shop/ConsignManager.h"

namespace zk {

namespace {

constexpr Size WindowSize{611, 406}, Content{576, 246}, View{548, 232}, SendSize{235, 54};
constexpr float ContentY = 12, SendY = -150, RowStep = 107;

class AdvertisePop : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&AdvertisePop::onGCChatWordNotify, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<AdvertisePopData>();
        // The cells are built anew below, so a pointer from an earlier load must not outlive them.
        _chosen = nullptr;
        auto* window = _root->add<Window>(WindowSize, "word/jishou_zi_faguanggao.png", WindowType::SecondLevel);
        window->onClose({this, &AdvertisePop::closeSelf});
        ConsignModule::createComBg(window, Content)->pos(0, ContentY);
        auto* list = window->add<ListView>(View, RowStep)->columns(2)->anchor(.5f, .5f);
        list->pos(0, ContentY);
        for (const ConsignItem& item : the<ConsignManager>().getStalls()) {
            // An item without a timeLeft counts as 0 and is left out, just like one whose time has
            // run out.
            if (item.timeLeft.value_or(0) <= 0) continue;
            Ref<SalesCell> cell = new SalesCell(item);
            // The handler holds a plain pointer: a Ref kept inside the cell's own handler would
            // keep the cell alive for good.
            cell->anchor(.5f, .5f)->onTap({this, [this, one = cell.get()] { choose(one); }});
            list->append(cell.get(), {View.width / 2, RowStep});
        }
        list->reload();
        // Asked only after reload(), which brings in the appended cells.
        if (list->loadedRows().empty())
            window->add<NpcTips>(L("trade_no_adverts"), NpcTipsOptions{.scale = .8f})->pos(0, ContentY);
        auto* send = window->add<Button>(UIUtil::YELLOW_FLOWER, "5  " + L("consign_pop_sendAd"))->size(SendSize);
        send->pos(0, SendY)->onTap({this, &AdvertisePop::onSend});
        send->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(30, 30)->pos(44, SendSize.height / 2 + 2);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &AdvertisePop::closeSelf});
    }

private:
    void choose(SalesCell* cell) {
        // The old mark goes first, so a second tap on the same cell turns it off and on again and
        // leaves it chosen.
        if (_chosen) _chosen->setSelectState(false);
        _chosen = cell->setSelectState(true);
    }

    void onSend() {
        the<AlertManager>().showAlert({.alertType = AlertType::CONSIGN_SEND_AD,
                                       .content = L("AdvertisePop_queDingFaMa"),
                                       .finishHandler = {this, &AdvertisePop::onAnswer},
                                       .yesLabel = L("AdvertisePop_faGuangGao"),
                                       .noLabel = L("AdvertisePop_quXiao"),
                                       .size = {440, 240},
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }
    void onAnswer(AlertMode mode) {
        if (mode != AlertMode::YES) return;
        // The question can be opened with no cell chosen, so the choice is checked here, after the
        // yes.
        if (!_chosen) return the<TipsWordManager>().showWord(L("consign_pop_sendAdTips"));
        // Set before the callback runs, so that the chat word finds it whenever it arrives.
        _sent = _chosen->getConsignItemData().itemData.sId;
        _data.callback(_chosen->getConsignItemData());
    }
    // It may be refused: only what stands in the chat has been sent.
    void onGCChatWordNotify(const GCChatWordNotify& word) {
        // Only the first item of a word is compared. Without the test of _sent, an item whose sId
        // is 0 would match while nothing is awaited.
        if (!_sent || word.itemList.empty() || word.itemList.front().sId != _sent) return;
        // Cleared so that later words with the same item don't report success again.
        _sent = 0;
        the<TipsWordManager>().showWord(L("consign_pop_sendAdSuccess"));
    }

    AdvertisePopData _data;
    // A cell of the list, null until the first tap.
    SalesCell* _chosen = nullptr;
    ItemSId _sent = 0; // what he has advertised, until it is read
};

ZK_MODULE(AdvertisePop)

} // namespace
} // namespace zk
