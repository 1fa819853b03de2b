#pragma once
#include "core/Processable.h"
#include "protocol/Player.h"
#include "tables/Main.h"

namespace zk {

// Which functions are open to the player, and their red states.
class FuncManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    bool getFuncState(int funcId) const; // one without an entry is closed; 0 is no function and always open
    bool checkFuncOpenLevel(int funcId) const { return getFuncState(funcId); }
    const std::map<int, bool>& getFuncStateMap() const { return _states; }
    const std::map<int, bool>& getNewState() const { return _newStates; } // what has just opened, while that is told
    // Why a closed function is closed, for a tip; empty for an open one. What opens with another function has a name of
    // its own.
    std::string whyClosed(int funcId, std::string_view name = "") const;
    bool checkLevelAndShowError(int funcId, std::string_view name = "") const; // and tells him

    void setFuncState(int funcId, bool open) { _states[funcId] = open; } // tells nobody
    void onUpdateFuncRsp(const GCUpdataFuncRsp& changes);                // as if the server had sent it

    bool getFunRedState(int funcId) const;
    void setFunRedState(int funcId, bool state);
    void addFuncRedCallback(std::string_view key, Callback<void(int funcId, bool state)> callback);
    void delFuncRedCallback(std::string_view key);

    FuncConfig* getFuncCfg(int funcId) const;
    std::string getFuncDesc(int funcId, int career) const;
    MainIconConfig* getIconCfg(int iconId) const;

private:
    std::map<int, bool> _states, _newStates, _red;
    std::map<std::string, Callback<void(int, bool)>, std::less<>> _redCallbacks;
};

} // namespace zk
