/*
 * Shows a team copy's rewards and drops for the player's career, and a page of damage ranks that a
 * button opens and closes. Damage messages rebuild _hurtList whether or not the page is open, so
 * it opens with the latest ranks. Pickups take another path: each starts a short timer, the timer
 * asks the server for the picked items, and the answer is merged into the copy's record in
 * CopyManager. initUI() creates that record and sets hangup and the exit button; dispose() takes
 * back the timer and the button.
 */
#include "base/Format.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "module/modules/MainModule/InfoPage/GangBossInfoPage.h"
#include "module/util/GameUtil.h"
#include "protocol/CopyRoom.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace zk {
namespace {

constexpr std::string_view PickTimer = "NewVipCopyUI:onPickItemRsp";
constexpr double PickDelay = .3; // so that a heap of things is asked about once
constexpr Size Ground{263, 250};

// A copy that a team fights: what it brings, and on demand who has done how much.
class CopyTeamUI : public CopyInfoUI {
public:
    void dispose() override {
        // The guard makes the cleanup run once. The timer is known to the scheduler by name, so it
        // has to be taken out here, or it could still ask for items after the panel is gone.
        if (!isDisposed()) {
            closeRanks();
            the<SchedulerCaller>().removeCaller(PickTimer);
            the<CopyManager>().setExitBtnState(false, "");
        }
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        auto [rewards, drops] = this->rewards();
        // Without drops the ground is half as high, 125 instead of 250, and the button moves up to
        // its new middle.
        float height = drops.empty() ? Ground.height / 2 : Ground.height;
        addGround(height);
        addHeading(22, L("copy_new_tongguanjiangli"));
        _root->add<RewardBox>()->pos(LineX, -40)->show(rewards);
        if (!drops.empty()) {
            addHeading(134, L("copy_new_diaoluojiangli"));
            _root->add<RewardBox>()->pos(LineX, -152)->show(drops);
        }
        _toggle = _root->add<Button>("#main2plist/cm_but_teshushousuo_normal.png")
                      ->name("ranks")
                      ->pos(Ground.width + 18, -height / 2)
                      ->countsOnce()
                      ->onTap({this, &CopyTeamUI::showHurtRankInfo});
        // An empty record at the start, so that items from an earlier run do not mix with this
        // one's.
        the<CopyManager>().setSomeCopyInfo(CopyDef::NewTeam, SomeCopyInfo{});
        the<HangupManager>().setHangup(true);
        the<CopyManager>().setExitBtnState(true, "");
    }
    void registerAll(bool isRegister) override {
        registerCmd(&CopyTeamUI::onDamage, isRegister);
        registerCmd(&CopyTeamUI::onPickItemRsp, isRegister);
        registerCmd(&CopyTeamUI::onCopyPickItemInfoRsp, isRegister);
    }

private:
    static std::pair<RewardList, RewardList> rewards() { // for the victory, and what may drop
        auto& copies = the<CopyManager>();
        int copyId = the<RoleManager>().getCopyId();
        auto rows = copies.getCopyTeamconfig();
        auto row = std::ranges::find(rows, copyId, &CopyTeamConfig::copyId);
        // Takes the list by value, so that filtering out other careers' items leaves the table
        // rows untouched.
        auto mine = [](std::vector<Reward> all) {
            std::erase_if(all, [](const Reward& each) { return !GameUtil::isMyCareerItem(each.itemId); });
            return all;
        };
        // The reward then comes from the copy's own row, and the empty second list makes initUI()
        // leave out the drops.
        if (row == rows.end()) { // a copy without a card in the hall
            const CopyConfig* copy = copies.getCopyCfg(copyId);
            return {mine(copy ? copy->item : std::vector<Reward>()), {}};
        }
        return {mine((*row)->rewardItems), mine((*row)->dropItems)};
    }

    // ---- what was picked up

    void onPickItemRsp(const GCPickItemRsp&) {
        the<SchedulerCaller>().addCaller(PickTimer, {this, [this] { request(CGCopyPickItemInfoReq{}); }}, 1, PickDelay);
    }
    // A shorter list leaves the rest as it was.
    void onCopyPickItemInfoRsp(const GCCopyPickItemInfoRsp& picked) {
        auto& copies = the<CopyManager>();
        SomeCopyInfo* own = copies.getSomeCopyInfo(CopyDef::NewTeam);
        if (!own) own = copies.setSomeCopyInfo(CopyDef::NewTeam, SomeCopyInfo{});
        // The list only grows, which gives the copy below room: with 2 items held and 5 arriving
        // it becomes 5, with 5 held and 3 arriving the first 3 are overwritten.
        own->rewardItems.resize(std::max(own->rewardItems.size(), picked.baseItemList.size()));
        std::ranges::copy(picked.baseItemList, own->rewardItems.begin());
    }

    // ---- who has done how much

    void onDamage(const GCCopyRoomDamageNotify& damage) {
        // Names come from the team list. A player missing there is skipped and takes up no rank.
        const auto& team = the<CopyTeamManager>().getTempMemberList();
        std::vector<std::pair<std::int64_t, std::string>> hurts;
        for (const auto& [playerId, hurt] : damage.playerDamageMap)
            if (auto member = team.find(playerId); member != team.end())
                hurts.push_back({hurt, member->second.playerName});
        // Highest damage first. Equal damage keeps the order of the message's map, so ties do not
        // swap places between updates.
        std::ranges::stable_sort(hurts, std::greater(), &std::pair<std::int64_t, std::string>::first);
        _hurtList.clear();
        // The rank is the list's size before the row is added, plus one. Ties get ranks of their
        // own.
        for (const auto& [hurt, name] : hurts)
            _hurtList.push_back({.rank = int(_hurtList.size()) + 1, .name = name, .hurt = inWords(hurt)});
        // With the page closed the list simply waits for showHurtRankInfo().
        if (_ranks) _ranks->updatePage({_hurtList});
    }
    static std::string inWords(std::int64_t hurt) {
        // Above 10000 the number is given in ten-thousands with one decimal: 25000 becomes 2.5 and
        // the unit, while 10000 itself is written out.
        return hurt > 10000 ? format("%.1f", double(hurt) / 10000) + L("numinput_wan") : std::to_string(hurt);
    }

    void showHurtRankInfo() {
        // Read before the page changes: an open page is about to close, so the button turns back
        // to 1, and a closed one mirrors it.
        _toggle->scaleX(_ranks ? 1 : -1);
        if (_ranks) return closeRanks();
        _ranks = new TeamHurtRankPage(_root.get());
        _ranks->pos(305, -130);
        _ranks->load(TeamHurtRankData{_hurtList});
        _ranks->showPage();
    }
    void closeRanks() {
        // _ranks is empty before the page is disposed, so onDamage() and the button cannot reach a
        // disposed page.
        if (_ranks) std::exchange(_ranks, nullptr)->dispose();
    }

    std::vector<HurtRank> _hurtList;
    Button* _toggle = nullptr;
    Ref<TeamHurtRankPage> _ranks;
};

} // namespace
ZK_CLASS(CopyTeamUI)
} // namespace zk
