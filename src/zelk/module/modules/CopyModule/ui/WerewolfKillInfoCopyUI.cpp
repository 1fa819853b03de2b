/*
 * Draws the fight page of the werewolf copy and keeps it in step with the server.
 * WerewolfKillCopyUI passes in the wave and the tower's id, while score, anger, skill answers and
 * the chosen target arrive through the page's own registrations. Wave and score both feed one
 * reward list, which is also stored in CopyManager. Anger fills a gauge round the skill button,
 * and a tap sends the skill request once target and anger allow it. load builds all widgets before
 * it asks for the first values, because the handlers use them without a null check.
 */
#include "module/modules/CopyModule/ui/WerewolfKillInfoCopyUI.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressTimer.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/WerewolfKillManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "tables/Werewolf.h"

#include <algorithm>

namespace zk {
namespace {

// The reward entry to which setRewardList adds the score.
constexpr ItemId ITEM_COPY_SCORE_ID = 0xA1600001;
// The scale of a full tower bar; the share of life left is multiplied by it.
constexpr float HP_SCALE_X = .7f;
// The skills of these identities can be used with nobody selected.
constexpr int IGNORE_USE_SKILL_TARGET[] = {4, 5}; // identities

constexpr Color Edge{20, 30, 38, 255};
constexpr float Down = 40, Left = 12, Width = 260;                   // of the page, its lines and its ground
constexpr float WaveY = 20, TowerY = -8, RewardsY = -36, BoxY = -50; // heights in it
constexpr float IdentityY = -122, SkillY = -256, GroundHeight = 348;
constexpr float BarX = 64, RateX = 222, GaugeTime = 1;

} // namespace

// ---- building

void WerewolfKillInfoCopyUI::registerAll(bool isRegister) {
    registerCmd(&WerewolfKillInfoCopyUI::onGetTeamCopyScoreAndAngerNotify, isRegister);
    registerCmd(&WerewolfKillInfoCopyUI::onTeamCopyUseSkillRsp, isRegister);
    registerCmd(&WerewolfKillInfoCopyUI::onCopyResultNotify, isRegister);
    addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &WerewolfKillInfoCopyUI::onShowTargetHeader, isRegister);
}

void WerewolfKillInfoCopyUI::load(const Data& loadData) {
    if (isLoaded()) return;
    BasePage::load(loadData);
    initUI();
    request(CGGetTeamCopyScoreAndAngerReq{});
}

void WerewolfKillInfoCopyUI::initUI() {
    // The root sits 40 lower and the ground is moved back up by 40, so its top edge stays at the
    // parent's 0 while the lines keep their distance from it.
    _root->pos(0, -Down);
    _root->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", Size{Width, GroundHeight})
        ->anchor(0, 1)
        ->pos(0, Down);
    auto line = [this](float y, std::string_view text, Color color) {
        return _root->add<RichText>(text, 18.f, color)->outline(Edge)->anchor(0, .5f)->pos(Left, y);
    };
    _waveLine = line(WaveY, "", Palette::COLOR_NEW_12);
    line(TowerY, L("cun_zhuang"), Palette::COLOR_Q_9);
    _root->add<Sprite>("image/zhujiemian_jindutiaodi.png")->scaleX(HP_SCALE_X)->anchor(0, .5f)->pos(BarX, TowerY);
    _tower = _root->add<Sprite>("image/zhujiemian_jindutiao.png")->anchor(0, .5f)->pos(BarX, TowerY);
    _towerRate = _root->add<Label>("", 16.f, Palette::COLOR_NEW_12)->outline(Edge)->pos(RateX, TowerY);
    // The tower counts as whole until its first change of life is reported.
    showTowerHp(1);
    line(RewardsY, L("copy_new_leijijingyanjiangli"), Palette::COLOR_Q_9);
    _rewards = _root->add<RewardBox>()->pos(Left, BoxY);
    _identity = _root->add<RichText>("", 16.f, Palette::COLOR_NEW_12)->wrap(Width - 2 * Left);
    _identity->outline(Edge)->anchor(0, 1)->pos(Left, IdentityY);

    _skill = _root->add<Button>("#main2plist/zhujiemian_jienng_jindutiaodi.png")->pos(Width / 2, SkillY);
    _skill->name("identity skill")->onTap({this, &WerewolfKillInfoCopyUI::onBtnSkill});
    Point middle{_skill->width() / 2, _skill->height() / 2};
    _icon = _skill->add<Sprite>()->scale(.8f)->pos(middle)->grey(true);
    _gauge = _skill->add<ProgressTimer>("#main2plist/zhujiemian_jienng_jindutiao.png")->percent(0)->pos(middle);
    // Both calls write to widgets made above, so they come last.
    showIdentity();
    setRewardList();
}

void WerewolfKillInfoCopyUI::dispose() {
    if (isDisposed()) return;
    the<CopyManager>().setExitBtnState(false);
    BasePage::dispose();
}

// ---- the fight

void WerewolfKillInfoCopyUI::updateUI(const GCGetCopyInfoRsp& copyInfo) {
    // The fight page is refreshed by a poll, so an unchanged wave ends here. The test for text
    // lets the first call through even when the wave is 0, the value _wave starts with.
    if (_wave == copyInfo.wave && !_waveLine->runs().empty()) return;
    _wave = copyInfo.wave;
    // Counts the waves already behind: wave 3 shows 2, and waves 1 and 0 both show 0.
    _waveLine->set(L("copy_new_dangqianguangshu", std::max(0, subClamped(_wave, 1))));
    setRewardList();
}

void WerewolfKillInfoCopyUI::showTowerHp(double rate) {
    // Keeps the bar within its frame. A rate of 0.25 gives 25.00% and a scale of 0.25 * 0.7 =
    // 0.175.
    rate = std::clamp(rate, 0., 1.);
    _tower->scaleX(float(rate) * HP_SCALE_X);
    _towerRate->text(format("%.2f%%", rate * 100));
}

void WerewolfKillInfoCopyUI::updateTowerHp(const ObjId& towerId) {
    const WorldObj* tower = the<WorldManager>().getObj(towerId);
    // A tower that is not found, or has no maximum, shows as 0. Dividing as double keeps the
    // fraction: 250 of 1000 is 0.25, where whole numbers would give 0.
    showTowerHp(tower && tower->getMaxHp() > 0 ? double(tower->getHp()) / double(tower->getMaxHp()) : 0);
}

void WerewolfKillInfoCopyUI::onCopyResultNotify(const GCCopyResultNotify& result) {
    // Any result but 1 empties the bar, whatever life was last reported.
    if (result.result != 1) showTowerHp(0);
}

// What the waves so far have brought, and the score with it.
void WerewolfKillInfoCopyUI::setRewardList() {
    auto& copies = the<CopyManager>();
    std::vector<Reward> rewards;
    // Without a config for the current copy the list stays empty, and that empty list is still
    // stored and shown.
    if (const CopyConfig* copy = copies.getCopyCfg(the<RoleManager>().getCopyId()))
        for (const auto& [wave, brought] : copy->waveReward)
            if (wave >= 1 && wave < _wave) rewards.insert(rewards.end(), brought.begin(), brought.end());
    // Merged before the search, since find stops at the first match and the score is to be added
    // once to the total.
    rewards = GameUtil::mergeItems(rewards);
    auto score = std::ranges::find(rewards, ITEM_COPY_SCORE_ID, &Reward::itemId);
    // The score raises an entry that the waves have brought; it does not create one.
    if (score != rewards.end()) score->count = addClamped(score->count, _score);
    SomeCopyInfo* info = copies.getSomeCopyInfo(CopyDef::Multiple);
    // An entry is created on first use, so there is one to hold the list.
    if (!info) info = copies.setSomeCopyInfo(CopyDef::Multiple, SomeCopyInfo{});
    info->rewardItems = rewards;
    _rewards->show(rewards);
}

// ---- his identity and its skill

const CopyTeamOtherConfig* WerewolfKillInfoCopyUI::identity() const {
    return require<CopyTeamOtherConfig>().find(the<WerewolfKillManager>().getMyselfHeroType());
}

// False as long as he has no identity, which also keeps the skill from being sent.
bool WerewolfKillInfoCopyUI::hasAnger() const { return identity() && _anger >= identity()->skillRelieve; }

void WerewolfKillInfoCopyUI::showIdentity() {
    const CopyTeamOtherConfig* own = identity();
    // The pointer serves as the condition: no identity, no button.
    _skill->visible(own);
    if (own) _icon->picture("icon/skill/" + own->skillImage);
}

void WerewolfKillInfoCopyUI::onGetTeamCopyScoreAndAngerNotify(const GCGetTeamCopyScoreAndAngerNotify& gained) {
    the<WerewolfKillManager>().setGetCopyScore(gained.addTeamCopyScore);
    // Set before updateSkillIcon, which works out the gauge from it.
    _anger = gained.angerValue;
    showIdentity();
    updateSkillIcon();
    if (const CopyTeamOtherConfig* own = identity())
        _identity->set(L("shen_fen_miao_shu", gained.heroNum, own->name, own->copyTxt));
    if (std::exchange(_score, gained.addTeamCopyScore) != _score) setRewardList();
}

void WerewolfKillInfoCopyUI::updateSkillIcon() {
    // A gauge that is full and still has its anger is left alone; otherwise each notice would grey
    // the icon and run the animation again.
    if (!identity() || (_gauge->percent() >= 100 && hasAnger())) return;
    _icon->grey(true);
    // At least 1, so that a requirement of 0 does not divide by zero. An anger of 30 out of 120
    // gives 25 percent.
    double needed = std::max(1, identity()->skillRelieve);
    float percent = float(std::clamp(_anger * 100. / needed, 0., 100.));
    // The icon lights up when the gauge arrives, not before, and the anger is looked at again at
    // that moment.
    _gauge->run(GaugeTime, _gauge->percent(), percent, {this, [this] { _icon->grey(!hasAnger()); }});
}

void WerewolfKillInfoCopyUI::onBtnSkill() {
    bool needsTarget = !std::ranges::count(IGNORE_USE_SKILL_TARGET, the<WerewolfKillManager>().getMyselfHeroType());
    bool isHimself = !_target.empty() && _target == the<WorldManager>().getQuarnel().getHeroId();
    // Selecting himself is refused for all identities, even those that need no target.
    if ((needsTarget && _target.empty()) || isHimself) return the<TipsWordManager>().showKey("please_select_target");
    if (!hasAnger()) return the<TipsWordManager>().showKey("nu_qi_bu_zu_tips");
    // The target may be empty here, for the identities that need none.
    request(CGTeamCopyUseSkillReq{_target});
}

void WerewolfKillInfoCopyUI::onTeamCopyUseSkillRsp(const GCTeamCopyUseSkillRsp&) {
    // Stopped before the reset, or the running animation would go on filling the gauge and its
    // callback could light the icon.
    _gauge->stopActions();
    _gauge->percent(0);
    _icon->grey(true);
}

void WerewolfKillInfoCopyUI::onShowTargetHeader(const TargetEvent& event) {
    // Losing the selection clears the target, so the skill does not go to somebody chosen earlier.
    _target = event.objInfo ? event.objInfo->getObjId() : ObjId();
}

} // namespace zk
