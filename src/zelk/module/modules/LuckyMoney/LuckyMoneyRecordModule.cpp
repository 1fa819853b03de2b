/*
 * Lists the red packets that the manager knows, with a button on each row to open the packet or to
 * see its details. The packets stay with the manager: doLoad gives the list count and fill as its
 * sources and then asks the server for the data. The three server messages carry nothing over
 * themselves but make the list read the manager again, the answer to the request through show and
 * the later news through refresh.
 */
#include "core/Language.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "loaddata/LuckyMoney.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/modules/LuckyMoney/RedPacketLook.h"
#include "module/util/UIUtil.h"
#include "state/people/LuckyMoneyManager.h"

namespace zk {
namespace {
constexpr Size WindowSize{606, 480}, ListSize{550, 360}, Row{550, 95};
} // namespace

// The red packets that players have given, each to open or to look into.
class LuckyMoneyRecordModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&LuckyMoneyRecordModule::onGCRedGiftDataRsp, isRegister);
        registerCmd(&LuckyMoneyRecordModule::onGCRedGiftNotify, isRegister);
        registerCmd(&LuckyMoneyRecordModule::onGCOpenRedGiftRsp, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &LuckyMoneyRecordModule::onClose});
        auto* window = NodeUtil::newBgLevel3(_root.get(), {.size = WindowSize,
                                                           .title = "红包记录",
                                                           .closeFunc = {this, &LuckyMoneyRecordModule::onClose},
                                                           .shield = false});
        // Made before the list, because count uses it whenever the list asks for the number of
        // rows.
        _nobody = window->add<NpcTips>(L("system_haimeiyourenfa"), NpcTipsOptions{.scale = .75f})->pos(0, -20);
        _list = window->add<ListView>(ListSize, Row.height)->gap(4)->pos(0, -22);
        _list->rows({this, &LuckyMoneyRecordModule::count}, {this, &LuckyMoneyRecordModule::fill});
        the<LuckyMoneyManager>().RedGiftDataReq();
    }

    void doUnLoad(const Data& loadData) override {
        // Both belong to the window of this load; the next doLoad makes new ones.
        _list = nullptr, _nobody = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    // Asking for the number also shows or hides the note for an empty list, so the note follows
    // each count without a call of its own.
    int count() {
        int packets = int(the<LuckyMoneyManager>().getRedPacketList().size());
        _nobody->visible(packets == 0);
        return packets;
    }

    void fill(ListRow& row) {
        auto& service = the<LuckyMoneyManager>();
        row.removeChildren();
        const auto& packets = service.getRedPacketList();
        // Rows count from 1, so the last valid index equals the number of packets. A row beyond
        // that stays blank, as its old content is already gone.
        if (std::size_t(row.index()) > packets.size()) return;
        const RedGiftRecord& packet = packets[std::size_t(row.index() - 1)];
        row.add<Sprite9>("#main2plist/liaotian_hongbao.png", Row)->anchor(0, 0);
        row.add<Sprite>(luckymoney::packetPicture(packet.openType))->pos(52, Row.height / 2);
        row.add<Sprite>(luckymoney::giverPicture(packet))->scale(.75f)->pos(126, Row.height / 2);
        row.add<RichText>(
               "#ffe14d" + packet.sendPlayer + "#ffffff\n发了一个#ffe14d" + L(luckymoney::kindKey(packet.openType)), 18)
            ->lineSpacing(6)
            ->anchor(0, .5f)
            ->pos(172, Row.height / 2);
        bool canOpen = service.isCanOpen(packet.redBagId);
        auto* button = row.add<Button>(canOpen ? UIUtil::YELLOW_FLOWER : UIUtil::BLUE,
                                       L(canOpen ? "system_packet_open_packet" : "system_packet_look_detail"), 20.f);
        button->size(130, 48)->pos(Row.width - 86, Row.height / 2);
        // The id is copied into the handler, because packet is only a reference into the manager's
        // list and that list may have changed by the time of the tap.
        button->onTap({this, [this, button, id = packet.redBagId] { choose(button, id); }});
    }

    // Taps do nothing while the LuckyMoneyTipsData window is open. Whether the packet can be
    // opened is asked again, since that may have changed after the row was filled; if it cannot,
    // the details open instead. The button's text changes at once, its colours only when the row
    // is next filled.
    void choose(Button* button, std::int64_t id) {
        if (the<ModuleManager>().isOpen(LuckyMoneyTipsData::key)) return;
        if (!the<LuckyMoneyManager>().isCanOpen(id)) return void(the<ModuleManager>().open(LuckyMoneyGainData{id}));
        button->text(L("system_packet_look_detail"));
        the<ModuleManager>().open(LuckyMoneyTipsData{id});
    }

    // The three handlers use _list without a test, so they rely on doLoad having made it.
    void onGCRedGiftDataRsp(const GCRedGiftDataRsp&) { _list->show(); }
    void onGCRedGiftNotify(const GCRedGiftNotify&) { _list->refresh(); }
    void onGCOpenRedGiftRsp(const GCOpenRedGiftRsp&) { _list->refresh(); }

    Ref<ListView> _list;
    Ref<Node> _nobody;
};
ZK_MODULE(LuckyMoneyRecordModule)

} // namespace zk
