#pragma once
#include "events/Combat.h"
#include "module/PageHost.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/GoldBattleInfoPage.h"
#include "protocol/Combat.h"
#include "protocol/GoldBattle.h"
#include "protocol/Player.h"
#include "protocol/World.h"

#include <set>

namespace zk {

// A duel of the championship, or the trial of one against somebody who stays unknown. Each side has several lives; two
// buffs are for sale.
class GoldBattlePanel : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig*) override;
    void dispose() override;

protected:
    explicit GoldBattlePanel(bool isTrial) : _isTrial(isTrial) {}
    void initUI() override;
    void registerAll(bool isRegister) override;

private:
    GoldBattleBuff buff(int id) const { return _info.buff1.id == id ? _info.buff1 : _info.buff2; }
    GoldBattleInfoPage* page() const;
    void refresh();
    void takeRival(const GoldBattleRival& rival);
    void takeRivalHp(std::int64_t hp, std::int64_t maxHp);
    void showArrow(bool isShown);

    void onGame(const GCCrossPVPGetGameRsp& game);
    void onLives(const GCCrossPVPUpdateLifeNotify& lives);
    void onAttributes(const GCPlayerAttrBroadcast& change);
    void onTarget(const TargetEvent& target);

    void onStart(int secondsLeft);
    void release();
    void onDead(const GCPlayerDeadNotify&);
    void onRelive(const GCPlayerReliveRsp&);

    void useBuff(int id);
    void updateLocks();
    void onError(const GCError&);
    void showBuff(int id);
    void closeBuff();
    void onBuffs(const GCAddBuffNotify& notify);
    void warn(int id); // the rival has used one

    bool _isTrial;
    bool _knowsTime = false, _isWaiting = true; // for the start
    GoldBattleInfoData _info;
    std::map<int, int> _useLockTime; // seconds until a buff can be bought again
    int _asked = 0;                  // the one that he waits for
    std::set<int> _buffTipsLock;     // of which he has just been warned
    PageHost _pages, _details;
    Ref<Node> _arrow;
};

} // namespace zk
