/*
 * Shows one red packet: its giver and wishes, what the player got out of it, and the list of
 * takers with the biggest share first. doLoad looks the packet up by the id in the load data,
 * keeps a copy in _packet and builds the window from it. The add methods and fill draw from that
 * copy, so it has to be filled and sorted before they run. Later changes to the manager's record
 * do not show until the next load.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "loaddata/LuckyMoney.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/modules/LuckyMoney/RedPacketLook.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/LuckyMoneyManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {
constexpr Size WindowSize{415, 535}, ListSize{375, 128}, Row{375, 30};
} // namespace

// What was in a red packet: for the player, and for the others.
class LuckyMoneyGainModule : public UIModule {
public:
    void reOpenUpdate(const Data& loadData) override { // another one
        // The window is made in doLoad, so another packet is shown by opening the module again
        // with the new data.
        the<ModuleManager>().open(_moduleName, loadData, true);
    }

protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &LuckyMoneyGainModule::onClose});
        auto* window = NodeUtil::newBgLevel3(
            _root.get(), {.size = WindowSize, .closeFunc = {this, &LuckyMoneyGainModule::onClose}, .shield = false});
        const RedGiftRecord* known =
            the<LuckyMoneyManager>().getRedPacketInfoById(loadData.as<LuckyMoneyGainData>().redBagId);
        // An unknown id leaves an empty record: the giver and the player's own share are left out,
        // and the list has no rows. The sort works on the copy, so the manager's order stays as it
        // is, and takers with equal amounts keep their order among themselves.
        _packet = known ? *known : RedGiftRecord{};
        std::ranges::stable_sort(_packet.openPlayerList, std::ranges::greater{}, &RedGiftTaker::number);
        if (known) {
            addGiver(window);
            addOwn(window);
        }
        addTakers(window);
        window->add<Button>(UIUtil::BLUE, L("system_packet_look_record"))
            ->size(150, 46)
            ->pos(0, -234)
            ->onTap({this, [this] {
                         the<ModuleManager>().close(_moduleName);
                         the<ModuleManager>().open("LuckyMoneyRecord");
                     }});
    }

private:
    void addGiver(Node* window) {
        window->add<RichText>("#394c6d" + _packet.sendPlayer + "的红包", 22)->pos(0, 236);
        window->add<Sprite>(luckymoney::giverPicture(_packet))->scale(.8f)->pos(-156, 142);
        // The bubble is added first so that it lies behind the text, but it gets its size only
        // once the text can be measured: a text of 200 by 40 makes a bubble of 240 by 60.
        auto* bubble = window->add<Sprite9>("#main2plist/haoyouduihuadi2.png", Size{270, 70}, Rect{25, 35, 1, 1});
        auto* wishes = window->add<Label>(_packet.detail, 18, COLOR_NEW_5)->box(230, 52);
        bubble->size(wishes->width() + 40, wishes->height() + 20)->anchor(0, .5f)->pos(-118, 142);
        wishes->anchor(0, .5f)->pos(-92, 142);
    }

    void addOwn(Node* window) {
        window->add<Sprite>(luckymoney::packetPicture(_packet.openType))->pos(-140, 60);
        std::int64_t own = the<LuckyMoneyManager>().getMoneyFromPacket(_packet.redBagId);
        if (own > 0) {
            auto* digits = window->add<Node>()->anchor(.5f, .5f)->pos(10, 60);
            // The digits have to be in the node before its width is read, because the icon goes 28
            // beyond their right edge. Digits 80 wide put it at 10 + 40 + 28 = 78.
            GameUtil::numToPic(digits, own, NumCol::PUTONGGONGJI, 0);
            window->add<Sprite>(GameUtil::getPropIcon(_packet.moneyType))
                ->size(36, 36)
                ->pos(10 + digits->width() / 2 + 28, 60);
        } else {
            window->add<Label>(L("system_packet_to_slow"), 18, COLOR_Q_6)->pos(30, 60);
        }
        // Both pairs read as taken out of the whole, and what is taken is the whole less what is
        // left: 10 pieces with 4 left read 6/10, and 1000 coins with 350 left read 650/1000.
        window
            ->add<RichText>(format("#4e6070领取#0d773f%d/%d,#4e6070共#0d773f%d/%d",
                                   subClamped(_packet.openTimes, _packet.lastTimes), _packet.openTimes,
                                   subClamped(_packet.realMoney, _packet.lastMoney), _packet.realMoney),
                            18)
            ->anchor(0, .5f)
            ->pos(-180, 2);
    }

    void addTakers(Node* window) {
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{387, 184})->pos(0, -108);
        auto* list = window->add<ListView>(Size{ListSize.width, 168}, Row.height)->pos(0, -108);
        list->rows({this, [this] { return int(_packet.openPlayerList.size()); }}, {this, &LuckyMoneyGainModule::fill});
    }

    void fill(ListRow& row) {
        // The old content goes first, since a row may be filled again for another taker. Rows
        // count from 1 and the takers from 0, so row 1 shows the biggest share.
        row.removeChildren();
        const RedGiftTaker& taker = _packet.openPlayerList[std::size_t(row.index() - 1)];
        float middle = Row.height / 2;
        row.add<Label>(textByWidth(taker.roleName, 160, 18), 18, COLOR_NEW_5)->anchor(0, .5f)->pos(10, middle);
        if (taker.playerId == _packet.luckyPlayerId)
            row.add<Sprite>("image/hongbao_shouqizuijia.png")->pos(220, middle);
        row.add<Label>(std::to_string(taker.number), 18, COLOR_NEW_6)->anchor(1, .5f)->pos(Row.width - 44, middle);
        row.add<Sprite>(GameUtil::getPropIcon(_packet.moneyType))->size(24, 24)->pos(Row.width - 24, middle);
    }

    RedGiftRecord _packet; // its takers by what they have got
};
ZK_MODULE(LuckyMoneyGainModule)

} // namespace zk
