#pragma once
#include "core/Processable.h"
#include "protocol/Records.h"

namespace zk {

// Whom the hero has selected, and whom he is to attack.
class TargetManager : public Disposable {
public:
    const ObjId& getCurrSelectObjId(const ObjId& /*owner*/ = {}) const { return _selected; }
    void setCurrSelectObjId(const ObjId& owner, const ObjId& target = {}); // tells MAP_SHOW_TARGET_HEADER_EVENT
    const ObjId& getToAttackObjId(const ObjId& /*owner*/ = {}) const { return _toAttack; }
    void setToAttackObjId(const ObjId& /*owner*/, const ObjId& target = {}) { _toAttack = target; }
    void clear() { _selected.clear(), _toAttack.clear(); }

private:
    ObjId _selected, _toAttack;
};

} // namespace zk
