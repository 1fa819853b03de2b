#pragma once
#include "core/Processable.h"
#include "events/Role.h"

namespace zk {

// Shows the player a function that he has reached with his new level: its icon opens with an effect, as soon as he
// isn't busy. Of several only the first one does, the others are just there.
class NewFunctionManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;
    void dispose() override;
    bool isShowing() const; // or about to
    bool isToShow(int funcId) const;

private:
    void onLevel(const RoleValueEvent& change);
    void onFunctions();
    bool mayShow() const;
    void show();
    void onShown();

    int _from = 0; // his level when he was last shown one
    int _icon = 0; // that waits
};

} // namespace zk
