#pragma once
#include "core/Processable.h"
#include "module/modules/MainModule/ui/MonsterHeader.h"
#include "protocol/Combat.h"

namespace zk {

class BossHeaderProcessor;
class BuffUI;
class HatredHeader;
class MoviePlayer;
class ProgressBar;
class UIMultiHPBar;

// A boss that the player has selected: its layers of life, its buffs, whom it is after, and its shield.
class BossHeader : public MonsterHeader {
public:
    ~BossHeader() override;
    void showHeader(const ObjInfo& objInfo) override;
    void clear() override;

    void updateHatredHeader(const ObjInfo& holder);
    void updateShieldInfo(std::int64_t shield);
    void setMaxShieldNum(std::int64_t most);

protected:
    void setBg() override;
    void setHpBar() override;
    void updateHpBar() override;
    void setHeaderSkin() override;
    Point levelPlace() const override { return {86, -66}; }
    Point cancelPlace() const override { return {352, -85}; }

private:
    void showShield();
    void showShieldEffect();
    void delShieldInfo();
    void updateBuffAndHPos(bool isDown);

    Ref<BuffUI> _buffUI;
    Ref<UIMultiHPBar> _hpBar;
    Ref<HatredHeader> _hatredHeader;
    Ref<BossHeaderProcessor> _processor;
    Ref<Node> _shieldPanel, _effectNode;
    Ref<ProgressBar> _shieldBar;
    Ref<Label> _shieldText;
    Ref<MoviePlayer> _effect;
    std::int64_t _curShieldNum = 0, _maxShieldNum = 0; // the latter stays until the next boss's answer
};

// What the server tells of the boss that is shown.
class BossHeaderProcessor : public Processable {
public:
    BossHeaderProcessor(BossHeader* page, const ObjRecord& boss) : _page(page), _boss(boss) {}
    void askForMaxShield() { request(CGBossGetMaxShieldNumReq{_boss.objType}); }

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onGCUpdateHatredNotify(const GCUpdateHatredNotify& notify);
    void onGCHeaderInfoRsp(const GCHeaderInfoRsp& info);
    void onGCPlayerAttrBroadcast(const GCPlayerAttrBroadcast& change);
    void onGCBossGetMaxShieldNumRsp(const GCBossGetMaxShieldNumRsp& answer);

    BossHeader* _page; // which outlives it
    ObjRecord _boss;
    ObjId _hatredId;
};

} // namespace zk
