#pragma once
#include "module/modules/MainModule/ui/BaseHeader.h"
#include "protocol/Player.h"

namespace zk {

class DigitText;
struct FightModeEvent;
struct RoleBuffEvent;

// The player himself, in the upper left corner, with his power, his money and the PK mode.
class RoleHeader : public BaseHeader {
public:
    void showHeader(const ObjInfo& objInfo) override;
    void clear() override;

    void updatePower(std::int64_t power, bool atOnce); // a rise bursts and rolls, unless at once
    void updateGold();
    void updateFightMode();
    void onChangeFightMode(const FightModeEvent& event);
    void onUpdateRoleBuffData(const RoleBuffEvent& event);
    void onUpdatePlayerData(const GCPlayerDataUpdata& update);

protected:
    void onClickHeader() override;
    Point buffPlace() const override;

private:
    void initPkMode();
    void initGold();
    void scheduleAddPower();
    void addClientBuff(int buffId, int lastTime);
    void removeClientBuff(int buffId);
    void updatePkBuff();
    void updateVipBuffs(int vipLevel);

    Ref<Sprite> _pkWord;
    Ref<Label> _gold, _bindGold, _tael;
    Ref<DigitText> _powerText;
    std::int64_t _power = 0, _shownPower = 0, _powerStep = 0;
    bool _isLocked = false; // he can't leave the PK mode
};

} // namespace zk
