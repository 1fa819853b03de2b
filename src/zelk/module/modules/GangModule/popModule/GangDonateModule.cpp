/*
 * Shows a ranking of the guild's donors beside the controls for giving gold or tokens. A gift is
 * only requested here; the figures change when server messages arrive, whose handlers update
 * GangManager where needed and then redraw the labels. The ranking is a copy of GangManager's
 * daily or total list, taken by choose, which also serves to refresh the current tab. On closing,
 * the guild data is sent round as an event so that others can show the new state.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Guild.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/activity/RankRow.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/choice/TabRow.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertType.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GangModule/GangMembers.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {
constexpr ItemId Token = 0x20030101;
// The daily limit for tokens, applied both to what is sent and to what an answer reports.
constexpr int TokensADay = 50;
constexpr Size Row{420, 50};
} // namespace

// Gives gold or tokens to the guild, and shows who has given most.
class GangDonateModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangDonateModule::onGCGangDonateRsp, isRegister);
        registerCmd(&GangDonateModule::onGCOtherAttrChangeNotify, isRegister);
        registerCmd(&GangDonateModule::onMembers<GCGangInfoRsp>, isRegister);
        registerCmd(&GangDonateModule::onMembers<GCGangChangeNotify>, isRegister);
        registerCmd(&GangDonateModule::onGCPlayerDataUpdata, isRegister);
    }

    void doLoad(const Data& loadData) override {
        GangPopup::doLoad(loadData);
        _chosen.clear();
        auto* window = NodeUtil::newBgLevel2(
            _root.get(), {.size = {900, 540}, .title = "捐献", .closeFunc = {this, &GangDonateModule::closeSelf}});
        // choose refreshes _list, which doesn't exist yet, so the first tab is selected at the end
        // of doLoad.
        _tabs = window->add<TabRow>(the<GangManager>().getGangTagCfg(), Size{145, 44},
                                    Callback<void(int)>{this, &GangDonateModule::choose}, 19.f);
        _tabs->pos(-420, 188);
        constexpr std::string_view Heads[] = {"GangDonateModule_paiming", "GangDonateModule_name",
                                              "GangDonateModule_zhangong2"};
        constexpr float Columns[] = {52, 190, 340};
        // Columns are measured from the left edge of the list, which lies at -420, so a heading at
        // 190 stands at -230. fillRow uses the same 190 and 340.
        for (int i = 0; i < 3; ++i) window->add<Label>(L(Heads[i]), 20, COLOR_NEW_6)->pos(Columns[i] - 420, 140);
        _list = window->add<ListView>(Size{Row.width, 340}, Row.height)->gap(3)->anchor(0, 1)->pos(-420, 118);
        _list->rows({this, [this] { return int(_members.size()); }}, {this, &GangDonateModule::fillRow});
        _list->onRowTap({this, &GangDonateModule::onRow});

        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{404, 440})->pos(220, -16);
        window->add<Label>("我要捐献", 20, COLOR_NEW_6)->pos(220, 176);
        auto addButton = [&](float y, void (GangDonateModule::*tapped)()) {
            window->add<Button>(UIUtil::YELLOW_FLOWER, L("GangDonateModule_juanxian"), 20)
                ->size(110, 46)
                ->pos(346, y)
                ->onTap({this, tapped});
        };
        auto addLine = [&](float y) { return window->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(36, y); };
        auto addWealth = [&](int kind, float y) {
            window->add<Sprite>(GameUtil::getPropIcon(kind))->size(28, 28)->pos(50, y);
            return window->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(72, y);
        };
        _gold = addLine(136);
        // The bar needs a maximum of at least 1, even for a player without gold; giveGold checks
        // what he really has. The maximum is set once, when the window loads.
        std::int64_t most = std::max<std::int64_t>(1, GameUtil::getGoldCount());
        _count = window->add<SetNumbBar>(SetNumbOptions{.maxCount = most, .keybord = true, .width = 100});
        _count->pos(148, 92);
        addButton(92, &GangDonateModule::giveGold);
        _tokens = addLine(30);
        addButton(30, &GangDonateModule::giveTokens);
        window->add<Label>(L("GangDonateModule_tip"), 16, COLOR_Q_2)->wrap(368)->anchor(0, 1)->pos(36, -8);
        _funds = addWealth(RoleProp::gangExp, -150);
        _merit = addWealth(RoleProp::gangMoney, -186);
        _tabs->select(1);
        // Called directly as well, so the list is filled whether or not select reports the change.
        choose(1);
        updateFigures();
    }
    void doUnLoad(const Data& loadData) override {
        // gangExp may have grown in the shared guild data while the window was open, and listeners
        // learn of it here.
        the<EventManager>().dispatchEvent(EventName::GANG_INFO_PANEL_UPDATE,
                                          GangInfoEvent{the<GangManager>().getGangInfoData()});
        GangPopup::doUnLoad(loadData);
    }

private:
    // Tab 1 is the daily ranking and any other tab the total one. _chosen is left alone, so the
    // marked member stays marked across tabs and refreshes.
    void choose(int tab) {
        _tab = tab;
        auto& gang = the<GangManager>();
        _members.clear();
        for (const GangMember* member : tab == 1 ? gang.getDayDonateList() : gang.getDonateList())
            _members.push_back(*member);
        _list->refresh();
    }
    void fillRow(ListRow& row) {
        const GangMember& member = _members[std::size_t(row.index()) - 1];
        fillRank(row, row.index(),
                 {{190, member.memberName},
                  {340, std::to_string(_tab == 1 ? member.dayGangContribute : member.gangContribute)}},
                 member.memberId == (_chosen.empty() ? the<RoleManager>().getPlayerId() : _chosen), Row);
    }
    void onRow(ListRow& row, Point) {
        // Taken as a copy, so it stays valid if _members is filled again.
        GangMember member = _members[std::size_t(row.index()) - 1];
        _chosen = member.memberId;
        _list->refresh();
        // A tap on the leader marks his row but opens no menu. For others the menu gets the middle
        // of the row's right edge as its screen position.
        if (member.post != GangPost::Leader)
            openGangMemberMenu(_root.get(), member, row.toScreen({row.width(), row.height() / 2}));
    }
    void updateFigures() {
        auto& gang = the<GangManager>();
        // Can be null; the guild funds are then shown against 0.
        const GangConfig* cfg = gang.getGangCfg();
        _gold->text(L("GangDonateModule_yuanbao") + std::to_string(GameUtil::getGoldCount()));
        _tokens->text(L("GangDonateModule_yongyou") +
                      L("GangDonateModule_lingpai", the<BagManager>().getItemCount(Token)));
        _funds->text(L("GangDonateModule_zijin", gang.getGangInfoData().gangExp, cfg ? cfg->gangExp : 0));
        _merit->text(L("GangDonateModule_zhangong", the<RoleManager>().getProp(RoleProp::gangMoney)));
    }

    void giveGold() {
        std::int64_t count = _count->count();
        // The bar can stand higher than the gold held, since its maximum dates from loading and is
        // never below 1.
        if (GameUtil::getGoldCount() < count) return the<TipsWordManager>().showKey("GangDonateModule_tip1");
        the<AlertManager>().showAlert(
            {.alertType = AlertType::SHOP_CLICK_BUY,
             .content = L("GangDonateModule_gold_tip", count, count, count * 10),
             .finishHandler =
                 Callback<void(AlertMode)>{this,
                                           [this, count](AlertMode answer) {
                                               // Any other answer sends nothing. The count was
                                               // captured when the question was put, so moving the
                                               // bar afterwards doesn't change it.
                                               if (answer == AlertMode::YES)
                                                   request(CGGangDonateReq{GangDonation::Gold, int(count)});
                                           }},
             .yesLabel = L("GangDonateModule_juanxian"),
             .noLabel = L("common_cancel")});
    }
    // Gives as many tokens as possible at one tap, without a question. With 80 held and 20 given
    // today it sends min(80, 50 - 20) = 30.
    void giveTokens() {
        auto& tips = the<TipsWordManager>();
        int held = the<BagManager>().getItemCount(Token);
        int count = std::min(held, TokensADay - the<GangManager>().getDonateCount());
        // Tested before count, which would also be 0 without tokens and would bring up the message
        // for a used-up day.
        if (held <= 0) return tips.showKey("GangDonateModule_tip2");
        if (count <= 0) return tips.showKey("GangDonateModule_tip3");
        request(CGGangDonateReq{GangDonation::Token, count});
    }

    void onGCGangDonateRsp(const GCGangDonateRsp& answer) {
        auto& gang = the<GangManager>();
        // Adds the newly given tokens to the day's count, so 20 and an answer of 30 make 50 and
        // giveTokens then stops. Both parts are held within 0 to 50 first, which keeps a strange
        // value from overflowing the sum. Gold doesn't touch this count.
        if (answer.type == GangDonation::Token)
            gang.setDonateCount(std::clamp(answer.count, 0, TokensADay) +
                                std::clamp(gang.getDonateCount(), 0, TokensADay));
        updateFigures();
    }
    void onGCOtherAttrChangeNotify(const GCOtherAttrChangeNotify& change) {
        // An empty optional tells an attribute that is absent from the message apart from one that
        // is 0.
        auto value = [&change](int key) -> std::optional<std::int64_t> {
            auto found = change.baseAttr.find(key);
            return found == change.baseAttr.end() ? std::nullopt : std::optional(found->second);
        };
        auto& gang = the<GangManager>();
        // The guild's gangExp arrives as a gain and is added, with clamping, to the stored figure.
        if (auto gain = value(RoleProp::gangExp))
            gang.getGangInfoData().gangExp = addClamped(gang.getGangInfoData().gangExp, *gain);
        gang.setGangMoney(value(RoleProp::dayGangContribute), value(RoleProp::gangContribute));
        // Contributions may have changed, so the ranking is copied again for the tab in view.
        choose(_tab);
        updateFigures();
    }
    template <class News> void onMembers(const News&) { // others have given something
        choose(_tab);
        updateFigures();
    }
    // Keeps the gold and merit labels in step with the player's own data; the ranking isn't read
    // again for this.
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata&) { updateFigures(); }

    std::vector<GangMember> _members;
    PlayerId _chosen;
    int _tab = 1;
    TabRow* _tabs = nullptr;
    ListView* _list = nullptr;
    SetNumbBar* _count = nullptr;
    Label *_gold = nullptr, *_tokens = nullptr, *_funds = nullptr, *_merit = nullptr;
};
ZK_MODULE(GangDonateModule)

} // namespace zk
