#pragma once
#include "events/Combat.h"
#include "events/Main.h"
#include "events/Role.h"
#include "module/BasePage.h"
#include "protocol/Player.h"

namespace zk {

class ObjHeader;
class RoleHeader;

// The portraits of a fight: the player's own in the upper left corner, and that of whom he has selected.
class HeaderPanel : public BasePage {
public:
    HeaderPanel();
    ~HeaderPanel() override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onUnload() override;

private:
    enum class Kind { Boss, Monster, Human };
    static Kind getHeaderType(std::uint32_t objType);
    void onMenu(const IconExpandEvent& menu);
    void onShowTarget(const TargetEvent& event);
    void updateTarget(const ObjId& id, const ObjInfo& objInfo);
    void updateRoleHeader();
    void onReconnect();

    void onPlayerData(const GCPlayerDataUpdata& update);
    void onHeaderInfo(const GCHeaderInfoRsp& info);
    void onAttributes(const GCPlayerAttrBroadcast& change);
    void onHp(const ObjHpEvent& event);
    void onPkMode(const GCSwitchPKModeRsp& answer);
    void onFullHp(const GCFullHpNotify& notify);
    void onLevel(const RoleValueEvent& change);
    void onPortrait(const PlayerHeaderEvent& event);
    void onFightMode(const FightModeEvent& event);
    void onBuff(const RoleBuffEvent& event);
    void onMoney();

    Ref<RoleHeader> _role;
    Node* _targets = nullptr;                // where the others are
    std::map<Kind, Ref<ObjHeader>> _headers; // kept for the next target of their kind
    Ref<ObjHeader> _target;
    ObjId _targetId;
};

} // namespace zk
