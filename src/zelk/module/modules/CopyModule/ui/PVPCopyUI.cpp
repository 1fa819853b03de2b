#include "core/ClassRegistry.h"
#include "core/Notices.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "events/Net.h"
#include "loaddata/Copy.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/PageHost.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/DuelInfoPages.h"
#include "module/util/GameUtil.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "tables/Battle.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr std::string_view WaitLock = "PVPWaitStart", ReadyTimer = "PVPReadyCopyUI.readyTimeCountDown";

// Duels of one against one: the ranking, and the player's own score with the prize that comes next.
class DuelCopyUI : public CopyInfoUI {
public:
    void dispose() override {
        _pages.dispose();
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        the<ModuleManager>().close("PVPEnter");
        auto* place = _root->add<Node>()->pos(0, -40);
        _pages.show("PVPInfoPage", place);
        the<CopyManager>().setExitBtnState(true);
        request(CGGetPVPInfoReq{});
    }

    void showInfo(const GCGetPVPInfoRsp& info) {
        PVPInfoData data{.geren = OwnScore{.score = info.playerInfo.score}, .paihang = info.playerList};
        if (std::ranges::none_of(info.playerList, [](const auto& row) { return row.score != 0; }))
            data.paihang->clear();
        auto prizes = the<CopyManager>().getPVPAutoRewardCfg();
        auto next = std::ranges::find_if(prizes, [&](const auto* prize) { return prize->point > data.geren->score; });
        if (next == prizes.end() && !prizes.empty()) --next;
        if (next != prizes.end()) data.geren->nextScore = (*next)->point, data.geren->itemList = (*next)->autoAwards;
        if (auto* page = dynamic_cast<PVPInfoPage*>(_pages.current())) page->updatePage(data);
    }

private:
    PageHost _pages;
};

// The waiting room, until the server has found somebody.
class PVPReadyCopyUI : public DuelCopyUI {
public:
    void dispose() override {
        if (!isDisposed()) {
            endCountdown();
            the<CopyManager>().setExitBtnState(false);
            the<CopyManager>().showActLeftTime(false);
        }
        DuelCopyUI::dispose();
    }

protected:
    void initUI() override {
        DuelCopyUI::initUI();
        the<CopyManager>().showActLeftTime(true);
        askForMatch();
    }
    void registerAll(bool isRegister) override {
        registerCmd(&PVPReadyCopyUI::onInfo, isRegister);
        registerCmd(&PVPReadyCopyUI::onRanking, isRegister);
        registerCmd(&PVPReadyCopyUI::onMatch, isRegister);
        registerCmd(&PVPReadyCopyUI::onNoMatch, isRegister);
        addEvent(EventName::NET_RECONNECT_SUCCESS, &PVPReadyCopyUI::askForMatch, isRegister);
    }

private:
    void askForMatch() { request(CGPVPMatchReq{}); }
    void onMatch(const GCPVPMatchRsp&) { request(CGPVPChallengeReq{}); }
    void onInfo(const GCGetPVPInfoRsp& info) {
        _info = info;
        showInfo(*_info);
        wait(info.time);
    }
    void onRanking(const GCUpdatePVPRankNotify& notify) {
        if (!_info) return;
        _info->playerList = notify.playerList;
        showInfo(*_info);
    }
    void onNoMatch(const GCPVPMatchFailedNotify& notify) {
        if (!_info) return;
        tellKey("pvpready_copy_pipei_tip");
        wait(notify.time);
    }

    void wait(int seconds) {
        _until = GameUtil::getTimerS() + seconds;
        if (seconds <= 0 || _countdown) return;
        _countdown = new Node;
        the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->addChild(_countdown.get(), 10);
        _countdown->pos(-60, 150);
        _digits = _countdown->add<Node>();
        _word = _countdown->add<Sprite>("word/fubendating_ksihi.png");
        _word->anchor(0, .5f);
        the<SchedulerCaller>().addCaller(ReadyTimer, {this, &PVPReadyCopyUI::countDown}, 0, 1);
        countDown();
    }
    void countDown() {
        int left = int(std::ceil(_until - GameUtil::getTimerS()));
        if (left <= 0) return endCountdown();
        auto* digits = GameUtil::numToPic(_digits.get(), left, NumCol::COPYDAOJISHI);
        _word->pos(digits->width() + 8, 20);
    }
    void endCountdown() {
        the<SchedulerCaller>().removeCaller(ReadyTimer);
        if (_countdown) std::exchange(_countdown, nullptr)->remove();
    }

    std::optional<GCGetPVPInfoRsp> _info;
    Ref<Node> _countdown, _digits, _word;
    double _until = 0;
};

// The fight. The hero stands still until it begins.
class PVPCopyUI : public DuelCopyUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        the<CopyManager>().showExitBtn(true, state.time);
    }
    void dispose() override {
        if (!isDisposed()) {
            seesToLeaving(false);
            release();
            the<CopyManager>().showExitBtn(false);
        }
        DuelCopyUI::dispose();
    }

protected:
    void initUI() override {
        the<ModuleManager>().close("PVPResult");
        the<ModuleManager>().close("CopyHall");
        seesToLeaving(true);
        DuelCopyUI::initUI();
        the<LockManager>().lock(WaitLock);
        the<ModuleManager>().open(
            FightWaitData{.funcName = "waitStart3", .layer = 14, .callback = {this, [this](int) { begin(); }}});
    }
    void registerAll(bool isRegister) override {
        registerCmd(&PVPCopyUI::showInfo, isRegister);
        addEvent(EventName::COPY_LEAVE, &PVPCopyUI::release, isRegister);
    }

private:
    void showInfo(const GCGetPVPInfoRsp& info) { DuelCopyUI::showInfo(info); }
    void begin() {
        the<HangupManager>().setHangup(true);
        release();
    }
    void release() { the<LockManager>().unlock(WaitLock); }
    static void seesToLeaving(bool to) {
        the<EventManager>().dispatchEvent(EventName::COPY_INFO_IGNORE_LEAVE, CopyLeaveEvent{to});
    }
};

} // namespace
ZK_CLASS(PVPReadyCopyUI)
ZK_CLASS(PVPCopyUI)
} // namespace zk
