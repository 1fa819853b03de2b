/*
 * Runs the escort window and the two hosts that lead to it. A tap on a host either opens the
 * window or sends the hero walking, and his arrival opens it. The window first asks the server: at
 * the taking host the answer builds it, at the receiving host the escort is handed in and the
 * answer closes it. After that, server messages redraw it through fill, which takes the count and
 * rank from the player's record and the price from the prize table, so the window keeps little
 * state of its own.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Escort.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/ModuleOpenCheckManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/EscortManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"
#include "state/world/CameraManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "tables/Escort.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

// Four cards of 247 make up the 988 of the list, so four ranks are in view at a time.
constexpr Size WindowSize{1170, 692}, Cards{988, 448}, Card{247, 448};
constexpr float CardsY = 44, LowY = -246;

// Ranks run from 1 to the number of rows, so the row count is also the best rank. An added row
// raises it with no change here.
int bestQuality() { return int(require<EscortInfoConfig>().size()); }
const EscortPrizeConfig* prizesOf(int key) { return the<CopyManager>().getEscortprizeconfig(key); }

} // namespace

// Where an escort is taken: whom there is to escort, better ones for an item, and the start. Where it is handed in, it
// does just that.
class EscortModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&EscortModule::onGCGetEscortDataRsp, isRegister);
        registerCmd(&EscortModule::onGCModifyQualityRsp, isRegister);
        registerCmd(&EscortModule::onGCGetEscortTaskRsp, isRegister);
        registerCmd(&EscortModule::onGCCommitEscortTaskRsp, isRegister);
        registerCmd(&EscortModule::onGCPlayerDataUpdata, isRegister);
        // These two messages do no more than redraw. They can come before the window is built,
        // which fill allows for.
        registerCmd(&EscortModule::onChange<GCItemChangeNotify>, isRegister);
        registerCmd(&EscortModule::onChange<GCCopyActivityStateNotify>, isRegister);
        addEvent(EventName::MAP_OBJ_UNSELECTED, &EscortModule::onUnselected, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _npcId = loadData.as<EscortData>().npcId;
        // Cleared on each load, because the widget pointers may still be those of an earlier
        // window. They count as valid only once _isShown is set again.
        _isShown = false;
        _asked = 0;
        if (!the<ModuleOpenCheckManager>().checkOpen("EscortEnter")) return closeSelf();
        // No window is built yet. Handing in never builds one: the request goes out and its answer
        // closes the module.
        if (_npcId == the<EscortManager>().getTakeNpcId()) request(CGGetEscortDataReq{});
        else if (_npcId == the<EscortManager>().getCommitNpcId()) request(CGCommitEscortTaskReq{});
    }
    void doUnLoad(const Data& loadData) override {
        // Cleared before anything else is torn down, so a message that arrives meanwhile makes
        // fill return instead of touching widgets that are going away.
        _isShown = false;
        UIModule::doUnLoad(loadData);
        the<SelectorManager>().objUnSelected();
    }

private:
    static int count() { return human() ? clampTo<int>(human()->getEscortTimes()) : 0; }
    // Kept between 1 and the best rank, and 1 while there is no player. The inner max matters for
    // an empty table: best would be 0, and clamp must not get an upper bound below its lower one.
    static int quality() {
        return std::clamp(human() ? clampTo<int>(human()->getNextEscortQuality()) : 1, 1, std::max(1, bestQuality()));
    }
    static PlayerRecord* human() { return the<RoleManager>().getHumanData(); }

    void onGCGetEscortDataRsp(const GCGetEscortDataRsp& data) {
        // A repeated answer stops here, or a second window would be laid over the first.
        if (std::exchange(_isShown, true)) return;
        // Set before the cards are added, since fillCard and price look up the prizes by this key.
        _prizeKey = data.prizeKey;
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = WindowSize,
                                                           .title = "word/husongxiannv_zi_husongxiannv.png",
                                                           .closeFunc = {this, &EscortModule::closeSelf}});
        auto tellRules = [] {
            the<ModuleManager>().open(CopyRuleData{.title = L("rule_escort_title"), .rule = L("rule_escort_content")});
        };
        window->add<Button>(UIUtil::HELP)->name("rule")->pos(524, 290)->onTap({this, tellRules});
        addCards(window);
        window->add<Label>(L("escort_husongcishu"), 20.f, COLOR_NEW_6)->anchor(1, .5f)->pos(-330, LowY + 20);
        _left = window->add<Label>("", 20.f, COLOR_NEW_5)->anchor(0, .5f)->pos(-326, LowY + 20);
        window->add<Label>(L("escort_xiaohaodaoju"), 20.f, COLOR_NEW_6)->anchor(1, .5f)->pos(-330, LowY - 20);
        _cell = window->add<ItemCell>()->scale(.45f)->pos(-324, LowY - 38);
        _cost = window->add<RichText>("", 20)->anchor(0, .5f)->pos(-282, LowY - 20);
        // The half rounds to the nearest percent instead of cutting off: .29 * 100 is a little
        // under 29 as a double and would otherwise show as 28. Without a bonus the line is left
        // out.
        if (double ratio = the<EscortManager>().getVipAddonRatio(); ratio > 0)
            window
                ->add<RichText>(L("escort_vipjiacheng", the<RoleManager>().getProp(RoleProp::vipLevel),
                                  std::to_string(int(ratio * 100 + .5))),
                                18, COLOR_NEW_6)
                ->anchor(.5f, .5f)
                ->pos(-50, LowY + 28);
        window->add<Button>(UIUtil::BLUE, L("escort_shuaxinpinzhi"))
            ->size(170, 58)
            ->pos(190, LowY)
            ->onTap({this, &EscortModule::refresh});
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("escort_kaishihusong"))
            ->size(170, 58)
            ->pos(400, LowY)
            ->onTap({this, &EscortModule::start});
        // Comes last because it writes to _left, _cell, _cost and _cards, which must all exist by
        // now.
        fill();
    }
    void addCards(Node* window) {
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Cards.width + 12, Cards.height + 8})
            ->pos(0, CardsY);
        _cards = window->add<ListView>(Cards, Card.width, ScrollView::Horizontal)->anchor(.5f, .5f)->pos(0, CardsY);
        _cards->rows({this, &bestQuality}, {this, &EscortModule::fillCard});
    }
    void fillCard(ListRow& row) {
        // The list's index serves directly as the rank, counted from 1. It finds the config row as
        // it is and the prize at rank - 1.
        int rank = row.index();
        const EscortInfoConfig& info = rowOrNone<EscortInfoConfig>(rank);
        const EscortPrizeConfig* prizes = prizesOf(_prizeKey);
        // While the activity has time left the cards show double prizes, so 500 is written as
        // 1000. The VIP bonus is not worked in here; it has its own line in the window.
        int times = the<CopyManager>().getCopyActivityTime(CopyDef::COPY_ID_ESCORT) > 0 ? 2 : 1;
        Point middle{Card.width / 2, Card.height / 2};
        // A row is filled again on each redraw, so its old content has to go first.
        row.removeChildren();
        row.add<Sprite9>("image/husongxiannv_di.png", Size{240, 440})->pos(middle);
        row.add<Sprite>(info.image)->pos(middle.x, middle.y + 40);
        row.add<Sprite9>("image/husongxiannv_expdi.png", Size{200, 36})->pos(middle.x, 400);
        row.add<Sprite>(info.namebg)->pos(middle.x, 400);
        row.add<Label>(info.quality, 20.f, GameUtil::parseColor3b(info.qualityColor))
            ->outline({20, 30, 38, 255})
            ->pos(middle.x, 112);
        // A missing prize table, or one with fewer ranks than there are cards, leaves the card
        // without prize lines.
        if (prizes && rank <= std::ssize(prizes->prize)) {
            const auto& prize = prizes->prize[std::size_t(rank) - 1];
            float y = 76;
            // At most two prizes fit, at heights 76 and 40. The first gets the exp picture
            // whatever its item is, so the table must list exp first; the second takes its icon
            // from the item.
            for (std::size_t i = 0; i < std::min<std::size_t>(2, prize.size()); ++i, y -= 36) {
                row.add<Sprite9>("image/husongxiannv_expdi.png", Size{200, 30})->pos(middle.x, y);
                if (i == 0) row.add<Sprite>("word/tongyong_zi_exp.png")->scale(.8f)->pos(56, y);
                else
                    row.add<Sprite>(GameUtil::getPropIcon(GameUtil::getItemProp(prize[i].itemId)))
                        ->size(26, 26)
                        ->pos(56, y);
                row.add<Label>(std::to_string(mulClamped(prize[i].count, times)), 20.f, COLOR_NEW_3)
                    ->anchor(0, .5f)
                    ->pos(84, y);
            }
        }
        if (rank == quality()) row.add<Sprite9>("image/husongxiannv_xuanzhong.png", Card)->pos(middle);
    }

    ItemCount price() const { // at the best rank nothing
        const EscortPrizeConfig* prizes = prizesOf(_prizeKey);
        ItemCount cost = prizes ? prizes->normalRefresh : ItemCount();
        // Just the count becomes 0 and the item stays, so the cell still has an icon to show and
        // fill finds the cost met.
        if (quality() >= bestQuality()) cost.count = 0;
        return cost;
    }
    void fill() {
        // The handlers call this without asking whether the window is up. Before it is built, and
        // after unloading has begun, there is nothing to write to.
        if (!_isShown) return;
        ItemCount cost = price();
        int own = the<BagManager>().getItemCount(cost.itemId);
        _left->text(std::to_string(count()));
        _cell->initForIcon(cost.itemId);
        // Having exactly enough counts as enough: 5 of 5 takes the first text, 3 of 5 the second.
        _cost->set(L(cost.count <= own ? "escort_manzushuliang" : "escort_bumanzushuliang", own, cost.count));
        // The first four ranks are in view without scrolling, so the list is moved from rank 5 on.
        if (_cards->show(quality()) && quality() > 4) _cards->toRow(quality());
    }

    // ---- a better one

    void refresh() {
        auto& tips = the<TipsWordManager>();
        if (count() <= 0) return tips.showKey("escort_yubiaocishuyiman");
        if (quality() >= bestQuality()) return tips.showKey("escort_danqianchengse");
        ItemCount cost = price();
        auto onAnswer = [this](AlertMode answer) {
            if (answer != AlertMode::YES) return;
            // Noted at the moment of the yes, not when the question opens, so the answer is
            // measured against the rank the request started from.
            _asked = quality();
            request(CGModifyQualityReq{.goldRefresh = 0});
        };
        GameUtil::quickBuyAlert({.alertType = "escort_alert_use_item_refresh",
                                 .itemId = cost.itemId,
                                 .count = clampTo<int>(cost.count),
                                 .finishHandler = {this, onAnswer}});
    }
    void onGCModifyQualityRsp(const GCModifyQualityRsp& better) {
        if (!_isShown) return;
        // The message is not asked for the new rank; quality reads it from the player's record,
        // which must be up to date by now. Going from 2 to 3 tells of success, and staying at 2
        // tells of failure.
        if (_asked)
            the<TipsWordManager>().showKey(_asked < quality() ? "copy_escort_pingzhitishengchenggong"
                                                              : "copy_escort_pingzhitishengshibai");
        // The new key must be in place before fill, which reads the price and redraws the cards by
        // it.
        _prizeKey = better.prizeKey;
        fill();
    }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
        // Tests whether the property is among the changes, not its value, so a drop to 0 redraws
        // too.
        if (RoleManager::valueIn(changes, RoleProp::escortTimes)) fill(); // perhaps a new day
    }
    // He has bought what a refresh takes, or escorts begin to pay twice as much.
    template <class Change> void onChange(const Change&) { fill(); }

    // ---- setting out

    void start() {
        auto& tips = the<TipsWordManager>();
        if (the<EscortManager>().getEscortInfo()) return tips.showKey("escort_dangqianhusongzhong");
        if (count() <= 0) return tips.showKey("escort_yubiaocishuyiman");
        if (human() && human()->getAwakeId() > 0) return tips.showKey("bianshen_bunenghusong");
        if (quality() >= bestQuality()) return request(CGGetEscortTaskReq{});
        auto onAnswer = [this](AlertMode answer) {
            if (answer == AlertMode::YES) request(CGGetEscortTaskReq{});
        };
        the<AlertManager>().showAlert(
            {.alertType = "alert_escort_get_not_max_quality",
             .content = L("escort_alert_bushizuigaopinzhi", rowOrNone<EscortInfoConfig>(quality()).quality),
             .finishHandler = {this, onAnswer},
             .yesLabel = L("escort_querenhusong"),
             .noLabel = L("common_cancel"),
             .size = {480, 270},
             .btnConY = -90,
             .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN,
             .noNeedShowMode = int(AlertMode::YES) | int(AlertMode::NO)});
    }
    void onGCGetEscortTaskRsp(const GCGetEscortTaskRsp&) { closeSelf(); }
    void onGCCommitEscortTaskRsp(const GCCommitEscortTaskRsp&) { closeSelf(); }
    // Closes when the event names no object or the host this window belongs to. One that names
    // some other object leaves the window open.
    void onUnselected(const ObjUnselectedEvent& left) {
        if (left.toObjId.empty() || left.toObjId == _npcId) closeSelf();
    }

    ObjId _npcId;
    bool _isShown = false;
    int _prizeKey = 0, _asked = 0; // the quality that was to be bettered, 0 for none
    ListView* _cards = nullptr;
    Label* _left = nullptr;
    ItemCell* _cell = nullptr;
    RichText* _cost = nullptr;
};
ZK_MODULE(EscortModule)

// Who sends escorts out and who receives them: the hero walks up to them when he taps them.
class EscortHosts : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &EscortHosts::onSelected, isRegister);
        addEvent(EventName::HERO_ARRIVED, &EscortHosts::onArrived, isRegister);
    }

private:
    // In the town he shows the way, unless the hero has come for a task.
    static bool isHost(const ObjId& id) {
        // In the escort copy both hosts count. Elsewhere the receiving one does not, and the
        // taking one does just while the feature is open and no task is tied to him, so that the
        // task goes first.
        const auto& escorts = the<EscortManager>();
        bool isThere = the<RoleManager>().getCopyType() == CopyDef::Escort;
        if (isThere) return id == escorts.getTakeNpcId() || id == escorts.getCommitNpcId();
        return id == escorts.getTakeNpcId() && the<ModuleOpenCheckManager>().checkOpen("EscortEnter") &&
               !the<TaskManager>().taskWith(id);
    }
    // Beyond 130 the hero walks up and onArrived opens the window. At 130 or nearer it opens at
    // once, as it does when the world holds no object for the host and no distance can be
    // measured.
    void onSelected(const TargetEvent& target) {
        constexpr float Near = 130;
        const Hero* hero = the<WorldManager>().getHero();
        if (!hero || !target.objInfo || !isHost(target.objInfo->getObjId())) return;
        const WorldObj* host = the<WorldManager>().getObj(target.objInfo->getObjId());
        if (host && distance(host->getPosition(), hero->getPosition()) > Near)
            walkHere({.toObjId = host->getObjId(), .selectData = {.selectObjId = host->getObjId()}});
        else open(target.objInfo->getObjId());
    }
    // Walks of every kind end in this event, so the target is checked again before anything opens.
    void onArrived(const FindWayEvent& way) {
        if (isHost(way.toObjId)) open(way.toObjId);
    }
    // Inside the escort copy the window is told which host it is for, as that decides between
    // taking and handing in. Elsewhere the entrance module opens instead.
    static void open(const ObjId& host) {
        if (the<RoleManager>().getCopyType() == CopyDef::Escort) the<ModuleManager>().open(EscortData{host});
        else the<ModuleManager>().open("EscortEnter");
    }
};
ZK_MANAGER(EscortHosts)

} // namespace zk
