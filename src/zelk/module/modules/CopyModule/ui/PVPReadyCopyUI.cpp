/*
 * Keeps asking for an opponent while the player waits, and shows when the next try is due. A match
 * request goes out at the start and after a reconnect; an answer to it is followed at once by the
 * challenge, while a failed match starts a countdown in the main layer. The duel page is drawn by
 * DuelCopyUI from _info, a copy that ranking notices update in part.
 */
#include "core/ClassRegistry.h"
#include "core/Notices.h"
#include "engine/Sprite.h"
#include "events/Net.h"
#include "module/LayerManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/ui/DuelCopyUI.h"
#include "module/util/GameUtil.h"
#include "state/copy/CopyManager.h"

#include <cmath>

namespace zk {
namespace {

constexpr std::string_view ReadyTimer = "PVPReadyCopyUI.readyTimeCountDown";

// The waiting room, until the server has found somebody.
class PVPReadyCopyUI : public DuelCopyUI {
public:
    void dispose() override {
        if (!isDisposed()) {
            // The countdown is a child of the main layer, so it would outlast this window if it
            // were not removed here.
            endCountdown();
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
        // A request made before the connection broke may have gone unanswered, so it is sent
        // again.
        addEvent(EventName::NET_RECONNECT_SUCCESS, &PVPReadyCopyUI::askForMatch, isRegister);
    }

private:
    void askForMatch() { request(CGPVPMatchReq{}); }
    void onMatch(const GCPVPMatchRsp&) { request(CGPVPChallengeReq{}); }
    void onInfo(const GCGetPVPInfoRsp& info) {
        // Kept because a ranking notice carries the list of players alone, while showInfo() needs
        // the whole record.
        _info = info;
        showInfo(*_info);
        wait(info.time);
    }
    void onRanking(const GCUpdatePVPRankNotify& notify) {
        // Without a first record there is nothing to put the list into.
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
        // The new deadline also holds for a countdown that is already running; the nodes are built
        // just once. With 0 seconds or less none is started.
        _until = GameUtil::getTimerS() + seconds;
        if (seconds <= 0 || _countdown) return;
        _countdown = new Node;
        the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->addChild(_countdown.get(), 10);
        _countdown->pos(580, 510)->pin(.5f, .5f);
        _digits = _countdown->add<Node>();
        _word = _countdown->add<Sprite>("word/fubendating_ksihi.png");
        _word->anchor(0, .5f);
        the<SchedulerCaller>().addCaller(ReadyTimer, {this, &PVPReadyCopyUI::countDown}, 0, 1);
        countDown();
    }
    void countDown() {
        // Rounded up, so 0.4 seconds still show as 1, and the countdown goes when the deadline is
        // reached.
        int left = int(std::ceil(_until - GameUtil::getTimerS()));
        if (left <= 0) return endCountdown();
        auto* digits = GameUtil::numToPic(_digits.get(), left, NumCol::COPYDAOJISHI);
        // The word follows the digits, whose width changes as the number does, for instance from
        // 10 to 9, so it is placed anew at each step.
        _word->pos(digits->width() + 8, 20);
    }
    void endCountdown() {
        the<SchedulerCaller>().removeCaller(ReadyTimer);
        // Emptying _countdown lets wait() build it again after the next failed match.
        if (_countdown) std::exchange(_countdown, nullptr)->remove();
    }

    std::optional<GCGetPVPInfoRsp> _info;
    Ref<Node> _countdown, _digits, _word;
    double _until = 0;
};

} // namespace
ZK_CLASS(PVPReadyCopyUI)
} // namespace zk
