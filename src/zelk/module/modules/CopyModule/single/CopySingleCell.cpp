/*
 * Builds one card of the copy list and carries out what is tapped on it. setCopyInfo draws the
 * parts that depend on the row alone and ends in updateState, which puts the entries left, the red
 * dot or a banner under the separate node _state. Later progress therefore needs only updateState,
 * not a new card. A tap offers VIP for a locked VIP copy, enters a scene or opens a screen,
 * depending on the progress and on openModule.
 */
#include "module/modules/CopyModule/single/CopySingleCell.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/EntrySale.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view Host = "CopySingleEnter";
constexpr Size Scenery{222, 125}, Banner{192, 40};
constexpr Point PictureAt{141, 300}, TitleAt{24, 300}, TimeAt{141, 222}, RewardsAt{125, 158}, EntriesAt{125, 92};
constexpr Point VipAt{125, 40}, DotAt{236, 406}, BadgeAt{208, 396};
constexpr int MostRewards = 3;
constexpr float TapReach = 20;
constexpr Color Edge{20, 30, 38, 255};

std::string_view badgeOf(int secondType) {
    switch (secondType) {
    case CopyDef::sec_vip_exp: return "word/fuben_chuji.png";
    case CopyDef::sec_vip_money: return "word/fuben_zhongji.png";
    case CopyDef::sec_vip_3: return "word/fuben_gaoji.png";
    default: return "";
    }
}

} // namespace

CopySingleCell::CopySingleCell() {
    size(Card)->anchor(.5f, .5f);
    swallow(false); // a drag goes on to the list
    // Both conditions are needed: a finger that moved too far, or one that lifts while the list
    // scrolls, must not open the copy.
    onTouch({this, [this](const TouchEvent& event) {
                 if (event.isTap(TapReach) && !event.scrolling) onTapped();
             }});
}

std::vector<Reward> CopySingleCell::getRewardList() const {
    return cfg() ? cfg()->rewardDescList : std::vector<Reward>();
}

CopySingleCell* CopySingleCell::setCopyInfo(SingleCopyRow row) {
    _row = std::move(row);
    removeChildren();
    add<Sprite9>("image/huodong_di.png", Card)->anchor(0, 0);
    auto* plate = add<Sprite9>("image/huodong_mingzidi.png", Size{36, 150})->pos(TitleAt);
    plate->add<Label>(UIUtil::wordVertical(_row.title), 20, COLOR_NEW_12)->pos(18, 75);
    // A bare file name is looked up under "word/", while a name with a slash is taken as a full
    // path: "a.png" becomes "word/a.png", but "image/a.png" stays as it is.
    if (!_row.bg.empty())
        add<Sprite>(_row.bg.find('/') == std::string::npos ? "word/" + _row.bg : _row.bg)
            ->size(Scenery.width - 30, Scenery.height)
            ->pos(PictureAt);
    add<Label>(_row.time, 18, COLOR_NEW_5)->pos(TimeAt);
    // A row without a config keeps only its title, picture and time. On a new card _state is then
    // still unset, which is why onTapped tests it.
    if (!cfg()) return this;
    if (std::string_view badge = badgeOf(cfg()->secondType); !badge.empty()) add<Sprite>(badge)->pos(BadgeAt);
    addRewards();
    // The name "buy" is what updateState looks for when it places the count of entries, so the
    // button has to be added before that call.
    if (CopyUtil::getCopyBuyCount(_row.copyId) > 0)
        add<Button>("#common2plist/cm_but_jiahao_normal.png")
            ->size(34, 34)
            ->pos(EntriesAt + Point{76, 0})
            ->name("buy")
            ->onTap({this, &CopySingleCell::buy});
    updateState();
    return this;
}

void CopySingleCell::addRewards() {
    std::vector<Reward> own;
    // Items for other careers are dropped before the row applies its limit of three, so they take
    // no place from those the player can use.
    for (const Reward& reward : getRewardList())
        if (GameUtil::isMyCareerItem(reward.itemId)) own.push_back(reward);
    add<RewardRow>(RewardRowOptions{.step = 79, .scale = .95f, .most = MostRewards})->show(own)->pos(RewardsAt);
}

// The banner hangs on _state, not on the card, so the next updateState takes it away. _state must
// exist by then.
void CopySingleCell::addBanner(const std::string& text) {
    auto* banner = _state->add<Sprite9>("image/copyActingLineBg.png", Banner)->pos(PictureAt);
    banner->add<Label>(text, 20, COLOR_NEW_12)->outline(Edge)->pos(Banner.width / 2, Banner.height / 2);
}

// Needs a config. The VIP reason goes before the others, so a copy with a VIP level never shows
// its task or level condition.
std::string CopySingleCell::whyClosed() const {
    if (cfg()->vipLevel > 0) return L("copySingleVIPOpen", cfg()->vipLevel);
    if (CopyUtil::isSingleCopy(cfg()->copyType)) return L("copySingleTaskOpen");
    return GameUtil::getLevelStrByOne(cfg()->level) + L("copySingleOpen");
}

void CopySingleCell::updateState() {
    // The old node goes with all its children, so nothing from an earlier state can linger beside
    // the new one.
    if (_state) _state->remove();
    _state = add<Node>();
    // Without a config or a progress record _state stays an empty node.
    if (!cfg() || !the<CopyManager>().getCopyItem(_row.copyId)) return;
    // The text moves 20 to the left when the plus button stands beside it.
    _state->add<Label>(L("copySingleCellLeftTime", CopyUtil::getCopyTimes(_row.copyId)), 18, COLOR_NEW_5)
        ->pos(EntriesAt - Point{child("buy") ? 20.f : 0.f, 0});
    // Only one of the three cases is shown: a waiting reward comes before a lock, and a lock
    // before used-up entries.
    double state = the<CopyManager>().getSingleCopyState(_row.copyId);
    if (state == int(CopyDef::StateReward)) {
        _state->add<Sprite>("#main2plist/zhujiemian_hongdian.png")->name(UIUtil::RedDotName)->pos(DotAt);
    } else if (state == int(CopyDef::StateNotOpen)) {
        addBanner(whyClosed());
        if (cfg()->vipLevel > 0)
            _state->add<Button>(UIUtil::YELLOW_FLOWER, L("copySingleBecomeVIPX", cfg()->vipLevel), 20.f)
                ->size(150, 50)
                ->pos(VipAt)
                ->onTap({this, &CopySingleCell::becomeVip});
    } else if (CopyUtil::isNoCopyTimes(_row.copyId)) {
        addBanner(L("copySingleFinishAleady"));
    }
}

void CopySingleCell::onTapped() {
    UIUtil::runReleaseAction(this, 1.03f, .97f, .18f);
    // The dot goes at once on a tap, but the next updateState puts it back if the reward state
    // still holds.
    if (_state) _state->removeChild(UIUtil::RedDotName);
    const CopyProgress* progress = the<CopyManager>().getCopyItem(_row.copyId);
    // The record is needed here: without one the tap goes on to openModule even for a VIP copy.
    if (cfg() && cfg()->vipLevel > 0 && progress && progress->state == int(CopyDef::StateNotOpen)) {
        the<AlertManager>().showAlert({.alertType = AlertType::SINGLE_COPY_BECOME_VIP,
                                       .content = L("copySingleBecomeVIPAlert", cfg()->vipLevel),
                                       .finishHandler = {this,
                                                         [this](AlertMode answer) {
                                                             if (answer == AlertMode::YES) becomeVip();
                                                         }},
                                       .yesLabel = L("copySingleBecomeVIP")});
    } else if (int scene = std::atoi(_row.openModule.c_str())) {
        // atoi gives 0 for text that does not begin with a number. "110031" is thus entered as a
        // scene, while a key such as "TowerEnter" falls through to the branch that opens a screen.
        if (the<CopySceneManager>().checkToSceneAndShowReason(scene))
            the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = scene});
    } else if (!_row.openModule.empty()) {
        the<ModuleManager>().openOrTell(_row.openModule, _row.openData);
    }
}

void CopySingleCell::buy() {
    const CopyProgress* progress = the<CopyManager>().getCopyItem(_row.copyId);
    // Without a record nothing is added, so the sum equals the config's times and the purchase is
    // refused as full. Only a sum below that number leads to the sale.
    int left = addClamped(cfg()->times, progress ? subClamped(progress->buyTimes, progress->times) : 0);
    if (left >= cfg()->times) return the<TipsWordManager>().showKey("copySingleLeftTimeFull");
    the<EntrySale>().ask(_row.copyId);
}

void CopySingleCell::becomeVip() {
    the<ModuleManager>().openOrTell(VipData{.openPage = 1});
    // Closing comes last because it may take this card down with its screen; nothing of the card
    // is used afterwards.
    the<ModuleManager>().close(Host);
}

} // namespace zk
