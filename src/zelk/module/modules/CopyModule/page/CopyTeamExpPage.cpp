/*
 * Runs the room page for one fixed copy, on top of the shared room handling in CopyRoomPage.
 * addCopies builds the controls once, begin fills them, and updateInfo redraws the name, the
 * ticket price, the runs left and the room. After that, server notices refresh single parts: copy
 * data redraws the runs, item changes redraw the ticket, and player data can reopen the purchase
 * window. Buying goes from the plus button through openVipBuyTime to buy, which sends the request.
 * The table entry and the player's progress are looked up anew at each use and not kept in the
 * page.
 */
#include "base/Format.h"
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/page/CopyRoomPage.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/modules/CopyModule/processor/Processor11.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "module/util/Palette.h"
#include "protocol/Copy.h"
#include "protocol/Player.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/copy/CopyUtil.h"
#include "state/item/BagManager.h"
#include "state/shop/VipManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr int CopyId = CopyDef::COPY_ID_EXP_TEAM;
// The text is 24 narrower than the picture, which leaves a margin of 12 on both sides: 612 - 2 *
// 12 = 588.
constexpr Size Board{636, 496}, Picture{612, 216}, Text{588, 118};
constexpr float BoardX = -212, BottomY = -214;
constexpr Color Enough{23, 255, 94}, Missing{254, 2, 8};

// Rooms for the copy in which a team gains experience. It takes a ticket, and more runs can be bought.
class CopyTeamExpPage : public CopyRoomPage {
public:
    explicit CopyTeamExpPage(Node* container)
        : CopyRoomPage(container, {.timer = "copy_team_update_auto_create_exp",
                                   .memberLeavesOnGreen = true,
                                   .captainLeavesOnGreen = true}) {}

protected:
    // The same list serves for adding and removing, as isRegister is passed on to each call. A
    // handler added here is therefore also taken off again. The base class has handlers of its
    // own, so its version must be called too.
    void registerAll(bool isRegister) override {
        CopyRoomPage::registerAll(isRegister);
        registerCmd(&CopyTeamExpPage::onCopyData, isRegister);
        registerCmd(&CopyTeamExpPage::onItems, isRegister);
        registerCmd(&CopyTeamExpPage::onPlayerData, isRegister);
        addEvent(EventName::COPY_EXP_CREATE_TEAM, &CopyTeamExpPage::onCreateTeam, isRegister);
        addEvent(EventName::COPY_EXP_START_BATTLE, &CopyTeamExpPage::onStartBattle, isRegister);
        addEvent(EventName::COPY_EXP_START_BATTLE_CONFIRM, &CopyTeamExpPage::onStartConfirm, isRegister);
    }

    // Gives 0, meaning no copy, while the table has no entry for it. concerns compares with the
    // constant instead and so doesn't depend on the table.
    int getCopyId() const override { return cfg() ? CopyId : 0; }
    bool concerns(int copyId) const override { return copyId == CopyId; }
    // The join conditions live in the processor for this type of copy. If there is none, or it is
    // of another class, the cast gives null and joining is refused.
    bool mayJoin() override {
        auto* rules = dynamic_cast<Processor11*>(the<CopyManager>().getProcessorByType(CopyDef::ExpTeam));
        return rules && rules->checkJoinTeamCdt(CopyId);
    }

    void addCopies() override {
        // Left edge of the picture, the text and the drops: half of the picture's 612 is 306, so
        // it lies at -212 - 306 = -518. The board itself starts at -212 - 318 = -530, which leaves
        // a rim of 12.
        constexpr float Left = BoardX - 306;
        _root->add<Sprite9>("image/duanzao_ditu.png", Board)->pos(BoardX, 0);
        _root->add<Sprite>("image/duorenfuben_jingyan.png")->size(Picture)->pos(BoardX, Top - 12 - Picture.height / 2);
        _root->add<Label>("副本信息", 20.f, COLOR_Q_9)->anchor(0, .5f)->pos(Left + 12, 2);
        auto* box = _root->add<ScrollView>(Text)->anchor(0, 1)->pos(Left + 12, -16);
        box->content()
            ->add<RichText>(cfg() ? cfg()->copyTxt : "", 16.f, COLOR_NEW_12)
            ->wrap(Text.width)
            ->lineSpacing(4)
            ->anchor(0, 1);
        _drops = _root->add<RewardBox>(RewardBoxOptions{.view = {612, 70}, .glows = true});
        _drops->pos(Left, -172);
        // An empty holder, so that showTicket can clear and rebuild the price without touching the
        // other controls.
        _ticket = _root->add<Node>();
        _runs = _root->add<Label>("", 18.f, COLOR_NEW_5)->anchor(0, .5f)->pos(PanelX + 248, BottomY);
        _root->add<Button>("#common2plist/cm_but_jiahao_normal.png")
            ->name("more")
            ->size(34, 34)
            ->pos(PanelX + PanelWidth - 30, BottomY)
            ->onTap({this, &CopyTeamExpPage::openVipBuyTime});
    }

    void begin(const CopyData&, bool) override {
        updateInfo();
        _drops->show(cfg() ? cfg()->rewardDescList : std::vector<Reward>());
    }

    void updateInfo() override {
        // Without a table entry nothing is drawn, and updateRoom is left out as well. The helpers
        // below read cfg() without asking again, so this test has to stay in front of them.
        if (!cfg()) return;
        _name->text(cfg()->name);
        showTicket();
        showRuns();
        updateRoom();
    }

private:
    static const CopyConfig* cfg() { return the<CopyManager>().getCopyCfg(CopyId); }
    // Returns a copy, with a default record in place of missing progress, so that callers can read
    // the fields without testing for null.
    static CopyProgress progress() {
        const CopyProgress* own = the<CopyManager>().getCopyItem(CopyId);
        return own ? *own : CopyProgress{};
    }

    // The next run's, of which the first one stands for all that the table doesn't tell.
    void showTicket() {
        _ticket->removeChildren();
        const std::vector<ItemCount>& tickets = cfg()->ticket;
        if (tickets.empty()) return;
        // The runs already made are the index of the next one's price. With three prices and times
        // = 1 it is tickets[1], the second; with times = 3 the index is past the end and the first
        // price is used. A negative count is raised to 0 before the cast, as it would otherwise
        // become a huge index.
        std::size_t run = std::size_t(std::max(0, progress().times));
        const ItemCount& ticket = run < tickets.size() ? tickets[run] : tickets.front();
        int held = the<BagManager>().getItemCount(ticket.itemId);
        constexpr float Left = PanelX + 16, Y = BottomY;
        // The cell and the numbers are placed by the measured width of this label, so a longer or
        // shorter text moves them along.
        auto* label = _ticket->add<Label>("消耗通行证", 18.f, COLOR_NEW_5)->anchor(0, .5f)->pos(Left, Y);
        _ticket->add<ItemCell>(Reward{ticket.itemId, 1, 1})
            ->setShowQualityEffect(true)
            ->anchor(0, .5f)
            ->scale(.7f)
            ->pos(Left + label->width() + 6, Y);
        _ticket->add<Label>(std::to_string(held) + "/" + std::to_string(ticket.count), 18.f, held ? Enough : Missing)
            ->outline({20, 30, 38, 255})
            ->anchor(0, .5f)
            ->pos(Left + label->width() + 66, Y);
    }
    // Shows the runs that are left, with anything below zero shown as 0.
    void showRuns() { _runs->text(format("刷本次数：%s", std::max(0, CopyUtil::getCopyTimes(CopyId)))); }

    void onCopyData(const GCUpdateCopyDataNotify& notify) {
        // The notice may be about other copies, and the label is null until addCopies has run.
        if (notify.copyList.contains(CopyId) && _runs) showRuns();
    }
    // The notice isn't searched for the ticket's item; any change in the bag rebuilds the price
    // with the new number held.
    void onItems(const GCItemChangeNotify&) {
        if (_ticket) showTicket();
    }
    void onPlayerData(const GCPlayerDataUpdata& changes) {
        // Opening again works out the limit from the VIP level as it is now, where the open window
        // would still hold the numbers it was given.
        if (CopyHall::endsSale(changes)) openVipBuyTime();
    }

    // ---- more runs

    void openVipBuyTime() {
        // A VIP level that is missing from the table may buy nothing. If the level allows 3
        // purchases and 1 is made, the window is told that 2 are left.
        auto allowed = cfg()->vipBuyCount.find(the<VipManager>().getVipLevel());
        int most = allowed == cfg()->vipBuyCount.end() ? 0 : allowed->second;
        // The limit is captured by value when the window opens, whereas buy reads the purchases
        // already made at the moment of the tap.
        the<ModuleManager>().openOrTell(CopyBuyTimeForVipData{.copyId = CopyId,
                                                              .cost = cfg()->buyMoney,
                                                              .vipBuyCount = cfg()->vipBuyCount,
                                                              .curLeftBuyTime = subClamped(most, progress().buyTimes),
                                                              .buyFunc = {this, [this, most] { buy(most); }}});
    }
    void buy(int most) {
        // The purchases are counted again for every tap, since the window can stay open over
        // several of them. Once the limit is reached, no request is sent: the player gets a
        // message and the window is closed.
        if (progress().buyTimes < most) return request(CGBuyCopyTimesReq{CopyId});
        the<TipsWordManager>().showKey("copypet_vip_buytime_buy_count_not_enough");
        the<ModuleManager>().close(CopyBuyTimeForVipData::key);
    }

    // ---- the tutorial's steps

    void onCreateTeam() {
        if (mayJoin()) openCreate();
    }
    void onStartBattle() { the<CopyTeamManager>().startCopyTeam(); }
    void onStartConfirm() {
        // The event gives the answer in place of the question's own button, so the question is
        // taken down before the start is confirmed.
        the<AlertManager>().clearAlert(CopyTeamManager::StartQuestion);
        the<CopyTeamManager>().startCopyTeamConfirm();
    }

    Ref<Node> _ticket;
    Label* _runs = nullptr;
};

} // namespace
ZK_PAGE(CopyTeamExpPage)
} // namespace zk
