/*
 * Switches the guild city's panel between two pages according to the server's report on the boss.
 * While the boss has life, the boss page shows its progress and the ranking; otherwise an info
 * page offers to call it or to remind those who can. A report is asked for on opening during the
 * activity and again when the activity starts, and onShowInfoPageRsp picks the page from it. The
 * start, the end and the result of the activity come as notices.
 */
#include "base/Format.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Scene.h"
#include "loaddata/Copy.h"
#include "loaddata/Gang.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/BossPanel.h"
#include "module/modules/MainModule/InfoPage/GangBossInfoPage.h"
#include "protocol/GameEnum.h"
#include "protocol/Guild.h"
#include "state/copy/CopyManager.h"
#include "state/people/ChatManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr std::string_view LockTimer = "gang_city_lock_tips";
constexpr double LockTime = 5;
constexpr std::uint32_t EndEffect = 0x95100006;
constexpr int BossPage = 4; // of the guild's screen
constexpr std::size_t MostRanks = 5;

// The guild's city. Until its boss is there the panel tells who can call it, then who has hurt it most.
class GangCityCopyInfoUI : public BossPanel {
public:
    void dispose() override {
        if (!isDisposed()) {
            // The timer's callback writes to this object, so it must not outlive the panel.
            the<SchedulerCaller>().removeCaller(LockTimer);
            closePage(_bossPage);
            closePage(_infoPage);
            the<CopyManager>().showExitBtn(false);
        }
        BossPanel::dispose();
    }

protected:
    void initUI() override {
        for (const auto& [id, at] : placesOfBosses())
            _bosses[id] = {id, at, the<GangManager>().getGangBossByMonsterId(id)};
        // Outside the activity no question is sent; a default report goes down the same path as a
        // real one and opens a page at once.
        if (the<GangManager>().isInActivityTime()) request(CGGangActBossInfoReq{});
        else onShowInfoPageRsp({});
        the<CopyManager>().showExitBtn(true, 0);
    }
    void registerAll(bool isRegister) override {
        registerGifts(isRegister);
        registerCmd(&GangCityCopyInfoUI::onGangActivityStartNotify, isRegister);
        registerCmd(&GangCityCopyInfoUI::onGangActivityStopNotify, isRegister);
        registerCmd(&GangCityCopyInfoUI::onGangActResultNotify, isRegister);
        registerCmd(&GangCityCopyInfoUI::onShowInfoPageRsp, isRegister);
    }
    // The only one of the city, where it has a gift.
    const Boss* standsAt() const override {
        // Gives null when there is no boss or its gift id is unset. Otherwise the first entry
        // stands for the city.
        return _bosses.empty() || !_bosses.begin()->second.shieldGiftId ? nullptr : &_bosses.begin()->second;
    }

private:
    void onShowInfoPageRsp(const GCGangActBossInfoRsp& state) {
        // The info page is closed on every report and built again if still needed, while the boss
        // page is kept and updated as long as the boss has life.
        closePage(_infoPage);
        if (state.hpRate > 0) return showBoss(state);
        closePage(_bossPage);
        // A death count of exactly 1 selects the second kind of page; other counts select the
        // first.
        showGangInfoPage(state.deadCount == 1 ? 2 : 1);
    }

    void showBoss(const GCGangActBossInfoRsp& state) {
        GangBossInfoData data{.progress = state.hpRate * 100,
                              .rankList = rankList(state.hurtList),
                              .findBossFunc = {this, [this] {
                                                   if (!_bosses.empty()) findBoss(_bosses.begin()->first);
                                               }}};
        if (_bossPage) _bossPage->updatePage(data);
        else _bossPage = makePage<GangBossInfoPage>(data);
    }
    // His own place first, wherever he stands, then the best.
    static std::vector<HurtRank> rankList(const std::vector<GangBossHurt>& hurts) {
        std::vector<HurtRank> ranks;
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        for (const GangBossHurt& hurt : hurts)
            ranks.push_back({int(ranks.size()) + 1, hurt.name, format("%.1f", hurt.hurtRate * 100)});
        // Starts from zero hurt and no place from the list, which is what a player who has not
        // hurt the boss will see.
        HurtRank own{.name = L("copy_new_wodeshanghai1"), .hurt = "0.0"};
        for (const HurtRank& rank : ranks)
            if (human && rank.name == human->getRoleName()) own.rank = rank.rank, own.hurt = rank.hurt;
        // The player's row is put in front and his place in the list stays as well. If he is third
        // of six, the seven rows are cut to five: his own with rank 3, then ranks 1, 2, 3 and 4.
        // An empty list stays empty.
        if (!ranks.empty()) ranks.insert(ranks.begin(), own);
        if (ranks.size() > MostRanks) ranks.resize(MostRanks);
        return ranks;
    }

    // Before the first call, or after its end: 1, 2.
    void showGangInfoPage(int kind) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // With kind 2 everyone gets the call button. With kind 1 it takes a guild post of 2 or
        // lower, and the others get the reminder instead.
        bool mayCall = kind == 2 || (human && human->getGangPost() <= 2);
        std::string_view call = kind == 2 ? "copy_new_boss_chaojizhaohuan"
                                : mayCall ? "copy_new_boss_zhaohuan"
                                          : "copy_new_boss_tixing";
        // The kind is the ending of the two text keys, so a new kind needs its own pair of texts.
        std::string number = std::to_string(kind);
        TapFunc openGuild{this, [] { the<ModuleManager>().openOrTell(GangMainData{.openPage = BossPage}); }};
        _infoPage = makePage<GangInfoPage>(
            GangInfoData{.txt1 = L("copy_new_bossweizhaohuan" + number),
                         .txt2 = L("copy_new_mengzhukezhaohuan" + number),
                         .feedFunc = openGuild,
                         .callTxt = L(call),
                         .callFunc = mayCall ? openGuild : TapFunc{this, &GangCityCopyInfoUI::onWarnCall}});
    }

    // Asks those who can call it, in the guild's chat.
    void onWarnCall() {
        auto& tips = the<TipsWordManager>();
        // The pause is checked before the activity time, and neither refusal starts a new pause.
        // It begins only when a message is really sent.
        if (_isLocking) return tips.showKey("copy_new_bossfasongdengdai");
        if (!the<GangManager>().isInActivityTime()) return tips.showKey("copy_new_bosshuodongcaiketixing");
        _isLocking = true;
        // Runs once after five seconds and lets the player ask again.
        the<SchedulerCaller>().addCaller(LockTimer, {this, [this] { _isLocking = false; }}, 1, LockTime);
        the<ChatManager>().sendWordMsg(
            {.channel = ENUM::CHAT_CHANNEL::GUILD, .message = L("copy_new_boss_tixingzhaohuan")});
    }

    void onGangActivityStartNotify(const GCGangActivityStartNotify&) { request(CGGangActBossInfoReq{}); }
    void onGangActivityStopNotify(const GCGangActivityStopNotify&) {
        Point centre = the<Scene>().centre();
        // The effect plays on the plot layer at the middle of the scene, outside this panel, and
        // is removed when it ends.
        ZelkUtil::playMovie({.movieName = EndEffect,
                             .parent = the<LayerManager>().getLayer(LAYER::PLOT_LAYER),
                             .x = centre.x,
                             .y = centre.y,
                             .playEndRemove = true});
    }
    void onGangActResultNotify(const GCGangActResultNotify& result) {
        GangBossRewardData data;
        // Copies the notice into the part of the page data that it inherits; the data's remaining
        // fields keep their defaults.
        static_cast<GCGangActResultNotify&>(data) = result;
        the<ModuleManager>().open(data);
    }

    Ref<GangInfoPage> _infoPage;
    Ref<GangBossInfoPage> _bossPage;
    bool _isLocking = false; // he has just asked
};

} // namespace
ZK_CLASS(GangCityCopyInfoUI)
} // namespace zk
