/*
 * Shows the entry screen of a guild contest: its times, its rewards, a rule popup, the ranking of
 * the last contest and a button that takes the player in. The ranking takes two steps: its button
 * only sends a request, and the page opens when the answer reaches onLastContest. Entering runs
 * through a chain of checks, and only when all have passed does it dispatch the event for the
 * change of world and close this screen.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/modules/MainModule/InfoPage/PVPBossInfoPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "protocol/GuildContest.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr int Minutes = 25; // that the contest lasts
constexpr Size Picture{690, 388};

// The way to the guilds' contest for a boss, and how the last one ended.
class PVPBoss : public UIModule {
public:
    bool renewPage() override { return false; } // the whole screen opens anew

protected:
    // Runs for both directions: the same call adds the handler of the answer or takes it away,
    // depending on isRegister.
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&PVPBoss::onLastContest, isRegister);
    }
    void doLoad(const Data& loadData) override;

private:
    void addButtons(Node* in);
    void onRule() {
        the<ModuleManager>().open(
            CopyRuleData{.title = L("rule_title_xianmengboss"), .rule = L("rule_content_xianmengboss")});
    }
    // Shows nothing by itself; onLastContest opens the page once the answer is there.
    void onRanking() { request(CGAskLastSiegeDataReq{}); }
    void onLastContest(const GCAskLastSiegeDataRsp& last);
    void onEnter();
};

void PVPBoss::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPBoss::onClose});
    auto* window =
        _root->add<Window>(Size{750, 580}, "word/xianmengzhengba_zi_xianmengzhengbabai.png", WindowType::SecondLevel);
    window->onClose({this, &PVPBoss::onClose});
    auto* in = window->add<Node>()->pos(0, -20);
    in->add<Sprite>("image/xianmengzhanba.jpg")->size(Picture)->pos(0, 46)->onTouch([](const TouchEvent&) {
        return true;
    });
    in->add<Sprite9>("image/kuafu_ditiao.png", Size{Picture.width, 84})->pos(0, 198);
    // Anchored at its left edge, so that x plus width gives the point where the text ends and the
    // next piece can follow.
    auto word = [in](std::string_view text, Point at, Color color) {
        auto* label = in->add<Label>(text, 20, color);
        label->anchor(0, .5f)->pos(at);
        return label;
    };
    auto* lasts = word(L("copy_new_huodongshijian") + ":", {-328, 218}, COLOR_Q_9);
    // Starts 4 behind the end of the text before it, whatever the language makes of its length:
    // with a width of 100 that text runs from -328 to -228, and this one starts at -224.
    auto* minutes = word(std::to_string(Minutes) + L("pvp_act_fenzhong"), {-324 + lasts->width(), 218}, COLOR_NEW_12);
    in->add<Button>("image/cm_but_wenhao_normal.png")
        ->name("rule")
        ->pos(minutes->x() + minutes->width() + 34, 216)
        ->onTap({this, [this](Button*) { onRule(); }});
    auto* open = word(L("copy_new_kaifangshijian"), {-328, 180}, COLOR_Q_9);
    in->add<RichText>(L("copy_new_bangpaizhankaiqi"), 20, COLOR_NEW_12)->anchor(0, .5f)->pos(-324 + open->width(), 180);
    addButtons(in);
}

void PVPBoss::addButtons(Node* in) {
    auto* ranking = in->add<Button>("#common2plist/cm_but_jilu_normal.png")->name("ranking")->pos(300, 206);
    ranking->onTap({this, [this](Button*) { onRanking(); }});
    in->add<Label>(L("new_paihang"), 18, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(300, 172);

    // May be null; the reward row is then shown with an empty list.
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(CopyDef::COPY_ID_SIEGE);
    in->add<Sprite9>("image/kuafu_ditiao.png", Size{Picture.width, 120})->pos(0, -88);
    in->add<Sprite>("word/shaluzhanchang_zi_zhanchangjiangli.png")->pos(0, -46);
    in->add<RewardRow>(RewardRowOptions{.scale = .8f, .mine = true, .mostWidth = 650})
        ->pos(0, -106)
        ->show(copy ? copy->rewardDescList : std::vector<Reward>());
    in->add<Button>(UIUtil::YELLOW_FLOWER, L("copyWorldBossEnter"))
        ->size(170, 58)
        ->pos(0, -196)
        ->clickInterval(1000)
        ->onTap({this, [this](Button*) { onEnter(); }});
}

void PVPBoss::onLastContest(const GCAskLastSiegeDataRsp& last) {
    // An answer that comes while a page is up is dropped, so that asking twice does not open the
    // ranking twice. The page's closeFunc disposes of it through the same _pages that is asked
    // here.
    if (_pages.current()) return;
    PVPBossRankData data{
        .rank = last.myGangRank, .score = last.myGangPoint, .closeFunc = {this, [this] { _pages.dispose(); }}};
    for (const ContestGangRow& guild : last.rankings)
        data.rankInfo.push_back({int(data.rankInfo.size()) + 1, guild.name, std::to_string(guild.point)});
    _pages.show("PVPBossRankPage", _root.get(), data);
}

// Each check that fails ends the attempt, and the first one decides what the player is told:
// already in the scene, not in a guild, or no activity time left.
void PVPBoss::onEnter() {
    if (the<RoleManager>().getSceneId() == CopyDef::COPY_ID_SIEGE) return tellKey("copy_tips_yizaigaichangjing");
    if (!the<GangManager>().isGangMember()) return tellKey("copy_tips_xianmengchengyuanhuodong");
    if (the<CopyManager>().getCopyActivityTime(CopyDef::COPY_ID_SIEGE) <= 0)
        return tellKey("copy_tips_huodongweikaiqi");
    // Comes last of the checks, and nothing is told here when it fails, as the call is left to
    // show the reason itself.
    if (!the<CopySceneManager>().checkToSceneAndShowReason(CopyDef::COPY_ID_SIEGE)) return;
    // The screens close only after the event has gone out, so a refused attempt leaves them open.
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = CopyDef::COPY_ID_SIEGE});
    the<ModuleManager>().close("CopyHall");
    onClose();
}

} // namespace
ZK_MODULE(PVPBoss)
} // namespace zk
