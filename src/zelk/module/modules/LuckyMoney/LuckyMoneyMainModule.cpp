/*
 * Offers red packets of two kinds on two tabs, each with a sideways list of cells that is made
 * when its tab is first chosen. build sets up the window and picks the first tab. doLoad and both
 * server messages go through showAllHeld, which renews the counts in the cells made so far and the
 * red marks on the tabs. A tap on a cell leads to the sending window if the player has such a
 * packet, and otherwise to a panel with ways to get one.
 */
#include "core/Language.h"
#include "engine/CheckBox.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "loaddata/CopyHall.h"
#include "loaddata/LuckyMoney.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/choice/TabRow.h"
#include "module/common/window/LinkGotoPanel.h"
#include "module/common/window/Window.h"
#include "module/modules/LuckyMoney/RedPacketLook.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Bag.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/people/LuckyMoneyManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{890, 535}, ListSize{840, 326}, Cell{260, 326}, TabSize{155, 60};
constexpr float TabsY = -222, HeadY = 180, ListY = -8;

} // namespace

// The red packets that the player can give, with how many of each he has.
class LuckyMoneyMainModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&LuckyMoneyMainModule::onGCSendRedGiftRsp, isRegister);
        registerCmd(&LuckyMoneyMainModule::onGCItemChangeNotify, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel,
                                          WindowOptions{.showContentBg = true, .offHeight = 78});
        window->onClose({this, &LuckyMoneyMainModule::onClose});
        window->add<Label>("发放红包", 24, COLOR_NEW_6)->pos(0, WindowSize.height / 2 - 34);
        window->add<Label>(L("system_select_packet_to_send"), 18, COLOR_NEW_5)->anchor(0, .5f)->pos(-412, HeadY);
        auto* rule = window->add<Label>(L("system_packet_see_rule"), 18, COLOR_Q_4)->underline();
        rule->anchor(1, .5f)->pos(412, HeadY)->onTap({this, [] {
                                                          the<ModuleManager>().open(
                                                              CopyRuleData{.title = L("lucky_Money_help_title"),
                                                                           .rule = L("lucky_Money_help_content")});
                                                      }});
        // Tabs count from 1 and RedGiftKind from 0, so the two are shifted by one here, in select
        // and in updateRed.
        auto onTab = [this](int tab) { select(RedGiftKind(tab - 1)); };
        _tabs = window->add<TabRow>(std::vector<std::string>{"世界红包", "仙盟红包"}, TabSize,
                                    Callback<void(int)>{this, onTab}, 22.f);
        _tabs->pos(-418, TabsY);
        window->add<Button>(UIUtil::BLUE, L("system_packet_look_record"))
            ->size(170, 54)
            ->pos(330, TabsY)
            ->onTap({this, [this] {
                         the<ModuleManager>().close(_moduleName);
                         the<ModuleManager>().open("LuckyMoneyRecord");
                     }});
        // This has to come after _tabs is set, since select marks the tab before it makes the
        // list.
        select(RedGiftKind::World);
        updateRed();
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        showAllHeld();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &LuckyMoneyMainModule::onClose});
    }

    void doUnLoad(const Data& loadData) override {
        // The panel of sources hangs on the root beside the window, so it is taken away here and
        // does not outlast this load.
        closeSource();
        UIModule::doUnLoad(loadData);
    }

private:
    void select(RedGiftKind kind) {
        _tabs->select(int(kind) + 1);
        for (int index = 0; index < 2; ++index)
            if (_panels[index]) _panels[index]->visible(index == int(kind));
        // A list is made once and afterwards only shown or hidden. Its order therefore stays as it
        // was when the tab was first chosen, even if the counts change later.
        if (!_panels[int(kind)]) _panels[int(kind)] = addPanel(kind);
    }

    Node* addPanel(RedGiftKind kind) {
        auto kinds = the<LuckyMoneyManager>().getredPacketConfigByType(kind);
        // The larger itemNum comes first, and among equals the smaller order: 3 with order 9 goes
        // before 0 with order 1. The number is negated because pairs compare upwards.
        std::ranges::sort(kinds, [](const RedGiftConfig* one, const RedGiftConfig* other) {
            return std::pair(-one->itemNum, one->order) < std::pair(-other->itemNum, other->order);
        });
        auto* list = _root->add<ListView>(ListSize, Cell.width, ScrollView::Horizontal)->gap(20)->pos(0, ListY);
        // The temporary Ref from makeCell holds the cell until append has returned.
        for (const RedGiftConfig* one : kinds) list->append(makeCell(*one).get(), {Cell.width, ListSize.height});
        return list;
    }

    Ref<Node> makeCell(const RedGiftConfig& kind) {
        Ref<Node> cell = new Node;
        cell->size(Cell);
        cell->add<Sprite9>("#common2plist/tongyong_toudi1.png", Cell)->anchor(0, 0);
        float middle = Cell.width / 2;
        cell->add<Label>(kind.name, 20, COLOR_NEW_6)->pos(middle, Cell.height - 28);
        cell->add<Sprite>(luckymoney::packetPicture(kind.openType))->scale(2)->pos(middle, 190);
        std::string unit = L(kind.moneyType == RoleProp::bindGold ? "system_packet_banyuan" : "system_packet_yuanbao");
        cell->add<Label>(std::to_string(kind.money) + unit + L("system_redpacket"), 20, COLOR_Q_6)->pos(middle, 88);
        _held[kind.itemId] = cell->add<RichText>("", 18)->pos(middle, 46);
        showHeld(kind.itemId);
        cell->onTap({this, [this, itemId = kind.itemId] { choose(itemId); }});
        return cell;
    }

    // The item must already have its line in _held, which is why makeCell stores the line first:
    // for an unknown item operator[] would add a null one, and set would be called on it. The
    // count is green, or red when it is 0.
    void showHeld(ItemId itemId) {
        int count = the<BagManager>().getItemCount(itemId);
        _held[itemId]->set("#4e6070拥有：" + std::string(count ? "#107e00" : "#ce380a") + std::to_string(count));
    }

    // The count is asked for again at the tap and not read from the cell. With none left, an item
    // without a config does nothing at all; otherwise an open panel of sources is closed first, so
    // there is never more than one.
    void choose(ItemId itemId) {
        if (the<BagManager>().getItemCount(itemId) > 0)
            return void(the<ModuleManager>().open(LuckyMoneySendData{itemId}));
        const ItemConfig* cfg = the<BagManager>().getItemCfg(itemId);
        if (!cfg) return;
        closeSource();
        _source = _root->add<LinkGotoPanel>(cfg->source, Callback<void()>{this, &LuckyMoneyMainModule::closeSource});
    }

    void closeSource() {
        // The member is emptied before the node is removed, so a second call during the removal
        // finds nothing to do. The Ref that exchange hands out keeps the node alive until remove
        // has returned.
        if (_source) std::exchange(_source, nullptr)->remove();
    }

    void showAllHeld() {
        // Each key comes from the map itself, so showHeld inserts nothing during the walk. The
        // cells of a tab not yet chosen are missing here and read their count when they are made.
        for (const auto& [itemId, line] : _held) showHeld(itemId);
        updateRed();
    }
    void onGCSendRedGiftRsp(const GCSendRedGiftRsp&) { showAllHeld(); }
    void onGCItemChangeNotify(const GCItemChangeNotify&) { showAllHeld(); } // he has followed a way to get some

    void updateRed() {
        for (int kind = 0; kind < 2; ++kind) _tabs->red(kind + 1, the<LuckyMoneyManager>().isRed(RedGiftKind(kind)));
    }

    TabRow* _tabs = nullptr;
    Ref<Node> _panels[2], _source;
    std::map<ItemId, Ref<RichText>> _held; // how many the player has, by kind
};
ZK_MODULE(LuckyMoneyMainModule)

} // namespace zk
