/*
 * Holds the behaviour that copies share from entry to exit: checks before entering, revival after
 * a death, the result panel, the way out, and the icons and popups of activities. What differs
 * between copies is read from the configs of the current copy and its type, and a missing config
 * falls back to a default. Entering runs through checkAndEnterScene and its checks, leaving
 * through doExitCopy, toNextScene and reqExitCopy. Between calls it keeps the picked-up rewards
 * that wait for the result and the activities whose popup was already shown.
 */
#include "module/modules/CopyModule/processor/BaseProcessor.h"

#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "events/Copy.h"
#include "events/Main.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_CLASS(BaseProcessor)
ZK_SPENDS(CGPlayerReliveReq, GCPlayerReliveRsp) // on the spot for gold

namespace {

constexpr ItemId SweepScroll = 537526277;
constexpr int ReliveGold = 20, ReliveTime = 20, ForcedTime = 5, ResultTime = 10;
constexpr int TextSize = 20;

// What somebody has won: experience and silver are told in a line, the rest as items.
struct Gains {
    std::int64_t exp = 0, tael = 0;
    std::vector<Reward> items;

    // Can be called repeatedly and adds up. Experience or silver that comes as an item goes into
    // the sums and not into the items, so it isn't shown twice; the sums are clamped and can't
    // overflow.
    void add(const std::vector<Reward>& rewards) {
        for (const Reward& reward : rewards) {
            int prop = GameUtil::getItemProp(reward.itemId);
            if (prop == RoleProp::exp) exp = addClamped(exp, reward.count);
            else if (prop == RoleProp::tael) tael = addClamped(tael, reward.count);
            else items.push_back(reward);
        }
    }
    std::vector<LinePart> line(std::string (*show)(std::int64_t)) const {
        // Nothing is shown when both sums are zero, but one of them is enough for the whole line:
        // 500 experience and no silver shows 500 and 0.
        if (exp <= 0 && tael <= 0) return {};
        return {{.text = L("pvp_result_huodejingyan"), .size = TextSize},
                {.file = GameUtil::getPropIcon(RoleProp::exp)},
                {.text = show(exp), .size = TextSize, .color = "ffff00"},
                {.text = "    " + L("pvp_result_huodeyinliang"), .size = TextSize},
                {.file = GameUtil::getPropIcon(RoleProp::tael)},
                {.text = show(tael), .size = TextSize, .color = "ffff00"}};
    }
};

CopyOverData newResult() {
    return {.funcName = "createWinPanel14",
            .leftClick = CopyOverData::Click{.txt = L("moneyTree_queding")},
            .leftTime = ResultTime};
}

// Its result is false in any case, so a check can read "condition || refuse(...)" and the reason
// is put together only on failure. With tips off the same check is silent.
bool refuse(bool tips, const std::string& reason) {
    if (tips) the<TipsWordManager>().showWord(reason);
    return false;
}

} // namespace

BaseProcessor& BaseProcessor::current() {
    // The cast gives null both when no processor is current and when it is of another kind; the
    // shared BaseProcessor then stands in.
    auto* now = dynamic_cast<BaseProcessor*>(the<CopyManager>().getCurProcessor());
    return now ? *now : the<BaseProcessor>();
}

bool BaseProcessor::isOfThisCopy(int copyId) const {
    // 0 stands for whichever copy is current. Otherwise the id may be the copy's own or one that
    // CopyManager maps to it.
    return !copyId || copyId == getCurCopyId() || the<CopyManager>().getCopyId(copyId) == getCurCopyId();
}

void BaseProcessor::unload() {
    // Loot held for a result that never came must not be added to that of the next copy.
    _pickData.reset();
    CopyProcessor::unload();
}

std::vector<CopyTitle>& BaseProcessor::getTitleInfoList() {
    static std::vector<CopyTitle> none;
    // The copy's own titles go before those of its type. The reference leads into the config or to
    // the shared empty list, so a caller who writes to it changes it for everyone.
    if (getCurCopyCfg() && !getCurCopyCfg()->fontImg.empty()) return getCurCopyCfg()->fontImg;
    return getCurTypeCfg() ? getCurTypeCfg()->titleMap : none;
}

void BaseProcessor::reqCopyInfo() {
    if (getCurTypeCfg() && getCurTypeCfg()->reqState == 1) request(CGGetCopyInfoReq{getCurCopyId()});
}

// ---- the end

std::string BaseProcessor::getShowNum(std::int64_t number) {
    if (number < 10000) return std::to_string(number);
    if (number < 100000000) return format("%.2f万", double(number) / 10000);
    return format("%.2f亿", double(number) / 100000000);
}

CopyOverData BaseProcessor::getResultData(const GCCopyResultNotify& result,
                                          std::optional<GCCopyPickItemInfoRsp> pickData) {
    // The held loot is taken out even when the caller brings his own, which then wins. Either way
    // it can't be counted a second time.
    std::optional<GCCopyPickItemInfoRsp> held = std::exchange(_pickData, std::nullopt);
    if (!pickData) pickData = std::move(held);
    // Experience may come from three sides: 100 in the result, 50 as an item and 30 in the loot
    // make 180.
    Gains gains{.exp = result.exp};
    if (auto tael = result.rewardAttrs.find(RoleProp::tael); tael != result.rewardAttrs.end())
        gains.tael = tael->second;
    gains.add(result.rewardItems);
    if (pickData) {
        gains.add(pickData->baseItemList);
        gains.exp = addClamped(gains.exp, pickData->exp);
    }
    CopyOverData over = newResult();
    over.star = result.star;
    over.textMap2 = {{.text = L("copy_tuichuzidongshiqu"), .size = TextSize, .color = "dd1c1c"}};
    // Set before the outcome is looked at, so experience and silver are told after a defeat too.
    // The items are passed on only after a victory.
    over.textMap = gains.line(getShowNum);
    if (result.result == 1) {
        over.firstItems = result.firstRewardItems;
        over.itemList = GameUtil::mergeItems(gains.items);
        return over;
    }
    over.stateName = "word/fubendating_tiaozhnashibai.png";
    bool onlyFailures = getCurTypeCfg() && getCurTypeCfg()->openResult == 4;
    over.funcName = onlyFailures ? "createLosePanel15" : "createLosePanel14";
    return over;
}

std::optional<CopyOverData> BaseProcessor::getAccomplishData(const GCGetAccomplishRewardRsp& sweep) {
    Gains gains;
    gains.add(sweep.rewardItemList);
    CopyOverData over = newResult();
    over.stateName = "word/fubendating_saodangwancheng.png";
    if (const CopyProgress* progress = the<CopyManager>().getCopyItem(sweep.copyId))
        over.star = CopyUtil::getCopyStarFromWave(progress->star, sweep.copyId);
    over.itemList = GameUtil::mergeItems(gains.items);
    over.textMap = gains.line([](std::int64_t number) { return GameUtil::getNumShow(double(number)); });
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(sweep.copyId);
    // Leaves out the line about scrolls, which is for sweeps without a duration.
    if (copy && copy->accomplishTime > 0) return over; // it has cost him time, and no scrolls
    over.textMap2 = {
        {.text = L("copy_saodangxiaohao"), .size = TextSize},
        {.file = "image/fubendating_juanzhou.png"},
        {.text = format("%d/3", the<BagManager>().getItemCount(SweepScroll)), .size = TextSize, .color = "d140de"}};
    return over;
}

// ---- coming back to life

// Some types leave no choice, others let the player wait for the way back.
static constexpr struct {
    int copyType;
    // A forced way is taken without asking and its wait isn't read. Left empty, both buttons are
    // offered and wait greys the one for the entrance: 10 seconds in type 46. A type that isn't
    // listed has both buttons and no wait.
    std::optional<ReliveWay> forced;
    int wait; // seconds
} ReliveRules[] = {{10, ReliveWay::Entrance, 0},
                   {CopyDef::ExpTeam, ReliveWay::Entrance, 0},
                   {14, ReliveWay::Entrance, 0},
                   {15, ReliveWay::Entrance, 0},
                   {CopyDef::NewTeam, ReliveWay::Entrance, 0},
                   {CopyDef::BOSS54, ReliveWay::Back, 0},
                   {CopyDef::BOSS55, ReliveWay::Entrance, 0},
                   {42, {}, 5},
                   {46, {}, 10},
                   {47, {}, 15}};

ReliveData BaseProcessor::getReliveData(const GCPlayerDeadNotify& death) {
    auto rule = std::ranges::find_if(ReliveRules, [&](auto& rule) { return rule.copyType == getCurCopyType(); });
    int wait = rule == std::end(ReliveRules) ? 0 : rule->wait;
    if (rule != std::end(ReliveRules) && rule->forced) return getForceReliveData(*rule->forced);

    // The killer is named only if both id and name have come; otherwise the text speaks of a
    // monster.
    bool isKnown = !death.objId.empty() && !death.objName.empty();
    bool isPlayer = isKnown && ObjType::isRole(death.objId);
    std::string killer = "#0cd411";
    killer += L(isPlayer || (isKnown && ObjType::isImage(death.objId)) ? "deadModulePlayer" : "deadModuleMonster");
    if (isKnown) killer += ".#f4390d" + death.objName;

    ReliveData data{.leftTime = ReliveTime,
                    .timeTxt = L("deadModuleAutoBackRelive", ReliveTime),
                    .killTxt = L("deadModuleBeKilled", killer),
                    .extraTxt = the<CopyManager>().getDeadExtraTxt()};
    // An image is called a player in the text, but hatred is offered only against a real one.
    if (isPlayer) data.hatredInfo = {.playerId = death.objId, .name = death.objName};
    data.reliveList = {{.btnTxt = L("deadModuleHereRelive"),
                        .reliveFunc = {this, [this] { requestRelive(ReliveWay::Here); }},
                        .txtMap = {{.text = std::to_string(ReliveGold) + " ", .size = 18, .color = "4e6070"},
                                   {.file = GameUtil::getPropIcon(RoleProp::gold)},
                                   {.text = " " + L("boss_youxianxiaohaobangyuan"), .size = 18, .color = "0d773f"}}},
                       {.btnTxt = L("deadModuleEntranceRelive"),
                        .btnGray = wait > 0,
                        .greyTime = wait,
                        .reliveFunc = {this, [this] { requestRelive(ReliveWay::Entrance); }}}};
    return data;
}

// The data for a revival without choice: a countdown of 5 seconds and a single function that asks
// for the given way. The way back has no picture.
ReliveData BaseProcessor::getForceReliveData(ReliveWay where) {
    return {.leftTime = ForcedTime,
            .uiType = 1,
            .tipsImg = where == ReliveWay::Back ? "" : "word/jizhanboss_zi_fuhuodaojishi.png",
            .reliveFunc = {this, [this, where] { requestRelive(where); }}};
}

// Anything above 0 means that reviving on the spot is possible, and requestRelive looks no
// further. Remaining revivals are tried first, with 1 as the answer; after them gold counts, with
// 4.
int BaseProcessor::canAutoRelive() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (human && human->getReviveCount() > 0) return 1;
    return GameUtil::getAllColdCount() > ReliveGold ? 4 : 0;
}

void BaseProcessor::requestRelive(ReliveWay where) {
    // Who can't pay is led to the recharge page and no request is sent, so he can still choose the
    // entrance.
    if (where == ReliveWay::Here && canAutoRelive() <= 0) {
        the<AlertManager>().showAlert(
            {.alertType = AlertType::MOUNT_UPGRADE,
             .content = L("deadmodule_tip"),
             .finishHandler = {this, [] { the<ModuleManager>().open(VipData{.openPage = 1}); }},
             .mode = AlertMode::OK,
             .yesLabel = L("deadmodule_likechongzhi"),
             .size = {440, 240}});
        return;
    }
    // Arranged before the request, so that it is in place when the answer comes.
    if (getCurTypeCfg() && getCurTypeCfg()->reHangup == 1) the<HangupManager>().delayResumeHangup();
    request(CGPlayerReliveReq{where});
}

// ---- leaving

void BaseProcessor::doExitCopy(bool atOnce) {
    if (atOnce) return toNextScene();
    if (getCurTypeCfg() && getCurTypeCfg()->exitState == 1) {
        the<AlertManager>().showAlert(
            {.alertType = AlertType::COPY_LEAVE,
             .content = L("copy_new_querentuichu", getCurCopyCfg() ? getCurCopyCfg()->name : ""),
             .finishHandler = {this, [this](AlertMode answer) {
                                   if (answer == AlertMode::YES) toNextScene();
                               }}});
        return;
    }
    // Hangup would steer the player as well, so it ends before he walks.
    the<HangupManager>().setHangup(false);
    if (const ObjLayout* nearest = CopyUtil::nearestGateway()) walkHere({.toObjId = nearest->ObjId});
}

void BaseProcessor::toNextScene() {
    WorldConfig::NextScene next = getCurSceneCfg() ? getCurSceneCfg()->toSceneIdWhenFinish : WorldConfig::NextScene{};
    // Without a following scene the copy is simply left.
    if (!next.sceneId) return reqExitCopy();
    auto near = [&](float at) {
        // Scatters the arrivals around the target, separately for x and y. With a range of 100 a
        // draw of 0 gives -50 and one of 9999 gives 49.
        return next.range == 0 ? at : at + std::floor(next.range * float(randomInt(0, 9999)) / 10000 - next.range / 2);
    };
    // Its own limits don't keep him in a copy that is done.
    CopyEntry entry{.worldId = next.sceneId, .x = near(next.x), .y = near(next.y)};
    bool goesOn = checkEnterCdt(entry, [](const CopyEntry& to) { return the<CopySceneManager>().goOn(to); });
    the<HangupManager>().setHangup(false);
    // If he can't go on to the next scene, he still gets out by the ordinary exit.
    if (!goesOn) reqExitCopy();
}

void BaseProcessor::reqExitCopy() {
    the<HangupManager>().setHangup(false);
    // Listeners hear of the leaving before the request is sent and don't wait for an answer.
    the<EventManager>().dispatchEvent(EventName::COPY_LEAVE);
    request(CGExitCopyReq{getCurCopyId()});
}

// ---- entering

int BaseProcessor::getEnterCount(const CopyConfig& copy) {
    // Looks for exactly this VIP level. With 2 times and 1 more listed for level 3, level 3 has 3
    // entries, and a level that isn't listed has 2.
    auto more = copy.vipMemberCount.find(the<VipManager>().getVipLevel());
    return copy.times + (more == copy.vipMemberCount.end() ? 0 : more->second);
}

bool BaseProcessor::checkEnterEvil(const CopyConfig& copy, bool tips) {
    // The limit itself is already too much: with noEvil 100 a value of 99 may enter and 100 may
    // not. 0, or no type config, sets no limit.
    int most = getCurTypeCfg() ? getCurTypeCfg()->noEvil : 0, evil = the<RoleManager>().getPkValue();
    return most <= 0 || most > evil || refuse(tips, L("boss_shanerzhiman", evil, copy.name));
}

bool BaseProcessor::checkEnterLevel(const CopyConfig& copy, bool tips) {
    // The full number is compared but its remainder is told: a level of 20080 is shown as 80.
    return copy.level <= the<RoleManager>().getAllLevel() ||
           refuse(tips, L("boss_dengjibuzu", copy.level % 10000, copy.name));
}

bool BaseProcessor::checkEnterCount(const CopyConfig& copy, bool tips) {
    const CopyProgress* progress = the<CopyManager>().getCopyItem(copy.copyId);
    // No limit without times, and none as long as there is no progress record. With 2 times and 1
    // bought, a player who has entered twice may enter once more, and after the third he is
    // refused.
    if (copy.times <= 0 || !progress) return true;
    return progress->times < progress->buyTimes + getEnterCount(copy) || refuse(tips, L("copy_jinrucishubuzu"));
}

bool BaseProcessor::checkEnterTicket(const CopyConfig& copy, bool tips) {
    // Meant for copies that ask for tickets: an empty list gives false and no reason is shown.
    if (copy.ticket.empty()) return false;
    const CopyProgress* progress = the<CopyManager>().getCopyItem(copy.copyId);
    // The price goes by entries made: after two, the third ticket of the list is asked for. The
    // clamp keeps a negative count from becoming a huge index.
    std::size_t entry = std::size_t(progress ? std::max(0, progress->times) : 0);
    const ItemCount& ticket = entry < copy.ticket.size() ? copy.ticket[entry] : copy.ticket.front();
    return the<BagManager>().getItemCount(ticket.itemId) >= ticket.count || refuse(tips, L("boss_ruchangquanbuzu"));
}

// Who is there already has paid for it. Who can't leave for it is told so before he is asked to pay.
bool BaseProcessor::checkAndEnterScene(const CopyEntry& entry) {
    auto& scenes = the<CopySceneManager>();
    if (scenes.walkThere(entry)) return true;
    if (!scenes.checkToSceneAndShowReason(entry.worldId)) return false;
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(entry.worldId);
    // Stops at the first check that fails, so the player reads one reason and not three. A world
    // without a copy config skips them.
    if (copy && !(checkEnterEvil(*copy, true) && checkEnterLevel(*copy, true) && checkEnterCount(*copy, true)))
        return false;
    return checkEnterCdt(entry, [](const CopyEntry& to) { return the<CopySceneManager>().checkAndEnterScene(to); });
}

// ---- activities

bool BaseProcessor::isActFuncOpen(const CopyActConfig& act) { return the<FuncManager>().getFuncState(act.funcId); }

void BaseProcessor::updateActTime(int actId, const CopyActConfig& act, int leftTime) {
    // An activity whose function isn't open for this player touches neither icon nor popup.
    if (!isActFuncOpen(act)) return;
    updateActIcon(actId, act, leftTime);
    updateActTips(actId, act, leftTime);
}

void BaseProcessor::updateActIcon(int, const CopyActConfig& act, int leftTime) {
    if (act.iconId <= 0) return;
    auto& events = the<EventManager>();
    events.dispatchEvent(EventName::MAIN_ICON_SET_CLIENT_STATE,
                         IconClientStateEvent{.iconId = act.iconId, .clientState = leftTime > 0});
    // The state above is sent in any case, so the icon learns that time is up; a countdown text is
    // sent only while some is left.
    if (leftTime <= 0) return;
    events.dispatchEvent(EventName::MAIN_ICON_UPDATE_ICON_TEXT,
                         IconTextEvent{.iconId = act.iconId,
                                       .timeTxt = DateUtil::getTimeStr6(leftTime),
                                       .fontSize = 16,
                                       .callFunc = {this, [this](int linkId) { onActIconClicked(linkId); }},
                                       .info = act.linkId});
}

void BaseProcessor::updateActTips(int actId, const CopyActConfig& act, int leftTime) {
    if (leftTime <= 0) {
        // Releases the activity at the end of its time, so that its next run is announced again.
        _actTipLocks.erase(actId);
        return;
    }
    // Called again and again as time runs down, it gets past here once: 60 seconds left opens the
    // popup, 59 finds the id already in the set.
    if (!_actTipLocks.insert(actId).second) return;
    if (const MainIconConfig* icon = the<FuncManager>().getIconCfg(act.iconId))
        the<UIManager>().pushWaitingOpenModule(
            CopyActivityPopData::key,
            CopyActivityPopData{.icon = icon->imageName, .font = icon->name, .desc = act.desc, .linkId = act.linkId});
}

void BaseProcessor::onActIconClicked(int linkId) {
    // An activity without a link has 0, and a tap on its icon does nothing.
    if (linkId > 0) the<LinkManager>().gotoLink(linkId);
}

} // namespace zk
