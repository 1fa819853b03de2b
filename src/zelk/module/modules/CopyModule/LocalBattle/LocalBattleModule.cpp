/*
 * Fills the common SiegeScreen with the texts, pictures, rules and requests of the siege between
 * guilds. The base asks its questions through the overridden methods, and these answer from the
 * record and the config that LocalBattleManager holds. Server answers do not carry their data into
 * the screen directly: the data answer just triggers refresh(), and the methods read the manager's
 * record again. On top of the base this class adds the winning guild's name, its winning streak,
 * the privileges of the guild's leader and the two winners' figures, which it has to dispose of
 * itself.
 */
#include "core/Date.h"
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/CopyModule/LocalBattle/SiegeScreen.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/GameEnum.h"
#include "state/battle/LocalBattleManager.h"
#include "state/player/RoleManager.h"

#include <cstdlib>

namespace zk {
namespace {

using namespace Palette;

// FirstWeek is inclusive: day 7 since the server opened still belongs to it, day 8 does not.
constexpr int FirstWeek = 7, Friday = 6;

// The siege between the guilds of this server.
class LocalBattleModule : public SiegeScreen {
public:
    LocalBattleModule()
        : SiegeScreen({.texts = "localbattle_",
                       .screens = "LocalBattle",
                       .icon = ENUM::ICON_ID::LOCALBATTLE,
                       .cities = {"word/gongchengzhan_weicheng2.png", "word/gongchengzhan_weicheng.png",
                                  "word/gongchengzhan_weicheng1.png", "word/gongchengzhan_zhucheng.png"},
                       .titles = {},
                       .ownMark = "word/gongchengzhan_benmengzhanling.png",
                       .otherMark = "word/gongchengzhan_tamengzhanling.png",
                       .captions = {"word/gongchengzhan_zi_tianxiachengchengzhu.png",
                                    "word/gongchengzhan_zi_tianxiachengchengzhuairen.png"},
                       .stageHeight = 236}) {}

protected:
    void registerAll(bool isRegister) override {
        SiegeScreen::registerAll(isRegister);
        registerCmd(&LocalBattleModule::onDataRsp, isRegister);
        registerCmd(&LocalBattleModule::onTakeRewardRsp, isRegister);
        registerCmd(&LocalBattleModule::onInspireRsp, isRegister);
    }
    // The base has to load first, as _window, _join and _middle are used here right after. The
    // labels are made before showWinners(), which writes to them, and the request for fresh data
    // comes last, so what the manager already has is shown in the meantime.
    void doLoad(const Data& loadData) override {
        SiegeScreen::doLoad(loadData);
        _window->setTitle("word/gongchengzhan_zi_zhuzaixianmeng.png")->onClose({this, &LocalBattleModule::closeSelf});
        _holder = _window->add<Label>("", 24, COLOR_NEW_12);
        _holder->anchor(0, .5f)->pos(56, _window->winSize().height / 2 - 35); // behind the title
        // The popup is opened before the list is requested, so that it can already listen when the
        // answer comes. LocalBattlePlayer is the one that takes this answer.
        _join->onTap({this, [this](Button*) {
                          open("Player");
                          request(CGAskNsJoinListReq{});
                      }});
        createPriviligePage();
        showWinners();
        ask();
        request(CGAskNsJoinListReq{});
    }
    void doUnLoad(const Data& loadData) override {
        // The exchange empties the reference before the figure is disposed of, so a figure is
        // never disposed of twice. The label pointers are cleared too, which makes a later
        // showWinners() pass them by.
        for (Ref<MoviePlayer>& figure : _figures)
            if (figure) std::exchange(figure, nullptr)->dispose();
        _holder = nullptr, _streak = nullptr;
        SiegeScreen::doUnLoad(loadData);
    }

    Standing standing() const override { return standingOf(record()); }
    bool isOwn(const SiegeCity& city) const override { return LocalBattleManager::isOwnGuild(city.gangId); }
    bool hasToDo() const override { return the<LocalBattleManager>().hasToDo(); }
    // A guild id of "0" means no guild, just as an empty one does; mayInspire() applies the same
    // rule to the player.
    bool isHeld(const SiegeCity& city) const override { return !city.gangId.empty() && city.gangId != "0"; }
    const std::vector<Reward>& battleRewards() const override { return cfg().allAwardsShow; }
    const std::vector<Reward>& inspireRewards() const override { return cfg().supportAwards; }
    void ask() override { request(CGGetNewSiegeDataReq{}); }
    void takeReward(int city) override { request(CGGetNsDailyRewardsReq{city, record().battleId}); }
    // Cities count from 1, so city 1 reads cityList[0]; a city of 0 would reach outside the list.
    // An earlier popup is closed first because _popup holds one at a time.
    void showReward(int city) override {
        closePopup();
        auto* window = NodeUtil::newBgLevel3(_root.get(), {.size = {440, 250},
                                                           .title = text("dangqianjiangli"),
                                                           .closeFunc = {this, &LocalBattleModule::closePopup}});
        _popup = window->z(10);
        window->add<RewardRow>(RewardRowOptions{.glows = false})
            ->show(record().cityList[std::size_t(city) - 1].rewardItems)
            ->pos(window->area().middle());
    }
    // Has a side effect besides its answer: a player without a guild, or without a record yet, is
    // told why he may not inspire.
    bool mayInspire() override {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        bool hasGuild = human && !human->getGangId().empty() && human->getGangId() != "0";
        if (!hasGuild) tellKey("localbattle_ninhaiweijiaruxianmeng");
        return hasGuild;
    }
    void sendInspire() override { request(CGNewSiegeSupportReq{}); }

    // Sets the button's caption and nothing more; whether the player gets in is decided by
    // onEnter().
    void updateEnterBtnInfo() override {
        bool isOpen = GameUtil::getOpenServerDay() <= FirstWeek || Date().getWeekday() == Friday;
        _enter->text(text(isOpen ? "jinruhuodong" : "zhouliubaoming"));
    }
    // In its first week a server has its sieges on the third and the sixth day.
    void onEnter() override {
        // On day 5 the player is told about the opening days. On day 3 or 6, and from day 8 on,
        // this check lets him pass and the state of the siege decides.
        int day = GameUtil::getOpenServerDay();
        if (day <= FirstWeek && day != 3 && day != 6) return tellKey("localbattle_kaifu36kaiqi");
        if (record().state != SiegeState::Battle) return tellKey("localbattle_21diankaiqi");
        enterCity();
    }

    // Runs on loading and may run again later, so an old figure goes before a new one is made. The
    // checks of _holder and _streak allow a call while these labels do not exist.
    void showWinners() override {
        const GCGetNewSiegeDataRsp& now = record();
        for (int i = 0; i < 2; ++i) {
            const SiegeWinner& winner = now.winPlayers[std::size_t(i)];
            showWinner(i, winner.gangName, winner.name);
            Ref<MoviePlayer>& figure = _figures[i];
            if (figure) std::exchange(figure, nullptr)->dispose();
            // The avatar id is read as a hexadecimal number: "1F" gives movie 31. An empty or
            // unreadable id gives 0, and then the place stays without a figure.
            if (auto movie = std::uint32_t(std::strtoul(winner.avatarId.c_str(), nullptr, 16)))
                figure = ZelkUtil::playMovie({.movieName = movie,
                                              .parent = _winners[std::size_t(i)].place,
                                              .loopTime = -1,
                                              .scaleX = .8f,
                                              .scaleY = .8f});
        }
        if (_holder) _holder->text(now.winGangName);
        if (_streak)
            _streak->text(L("copy_new_lianshengcishu") + std::to_string(now.winStreakCount) + L("taoBaoShopModule_ci"));
    }

private:
    // Returns a reference into the manager, so a caller sees the current record and not a snapshot
    // from loading.
    static GCGetNewSiegeDataRsp& record() { return the<LocalBattleManager>().getDataCenter(); }
    static const LocalSiegeConfig& cfg() { return the<LocalBattleManager>().getBaseCfg(); }

    void createPriviligePage() {
        // From here to the end of the method the name Size means this constant and no longer the
        // type.
        constexpr Size Size{730, 100};
        auto* in = _middle->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size);
        float y = Size.height / 2;
        in->add<Label>(L("copy_new_mengzhutequan"), 20, COLOR_NEW_6)->pos(64, y);
        // The exchange hands out the old x and stores the next, so the cells stand at 124, 211,
        // 298 and so on.
        float x = 124;
        for (const Reward& reward : cfg().kingPowerShow)
            in->add<ItemCell>(reward)->anchor(0, .5f)->pos(std::exchange(x, x + 87), y);
        _streak = in->add<Label>("", 20, COLOR_NEW_5);
        _streak->pos(350, y);
        // The tap handler copies the popup's name as a view, which stays valid because the names
        // passed below are literals. What is captured by reference is used during the call alone.
        auto button = [&](std::string_view key, float at, std::string_view popup) {
            in->add<Button>(UIUtil::GREEN, L(key), 20)->size(130, 48)->pos(at, y)->onTap({this, [this, popup](Button*) {
                                                                                              open(popup);
                                                                                          }});
        };
        button("copy_new_lianshengjiangli", 506, "WinStreak");
        button("copy_new_lianshengzhongjie", 646, "WinBreak");
    }

    // The message itself is left unread, so the manager's record must be up to date by the time
    // refresh() runs.
    void onDataRsp(const GCGetNewSiegeDataRsp&) { refresh(); }
    void onTakeRewardRsp(const GCGetNsDailyRewardsRsp& answer) { rewardTaken(answer.cityId); }
    void onInspireRsp(const GCNewSiegeSupportRsp&) { inspired(); }

    Label *_holder = nullptr, *_streak = nullptr;
    Ref<MoviePlayer> _figures[2];
};

} // namespace
ZK_MODULE(LocalBattleModule)
} // namespace zk
