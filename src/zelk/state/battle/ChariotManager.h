#pragma once
#include "core/Processable.h"
#include "protocol/Combat.h"

namespace zk {

// Tells when the hero turns into a chariot of the territory war, and back. A buff makes him one.
class ChariotManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _isChariot = false; }
    bool isChariot() const { return _isChariot; }

private:
    void onGCBuffListNotify(const GCBuffListNotify&) { update(); }
    void onGCAddBuffNotify(const GCAddBuffNotify&) { update(); }
    void onGCRemoveBuffNotify(const GCRemoveBuffNotify&) { update(); }
    void update();

    bool _isChariot = false;
};

} // namespace zk
