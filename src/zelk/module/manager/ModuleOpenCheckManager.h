#pragma once
#include "core/Processable.h"

namespace zk {

struct ModuleCfg;

// Whether the player's level, with 10000 more for each career transfer, lets a module or a feature be opened.
class ModuleOpenCheckManager : public Disposable {
public:
    bool checkOpen(std::string_view moduleName, bool needTips = false); // false for an unknown key
    bool checkOpenByCfg(const ModuleCfg& moduleCfg, bool needTips = true);
    void showLevelAlert(std::string_view moduleShowName, std::string_view levelTips); // leads to the daily activities
    void showMarrylAlert(std::string_view moduleShowName);                            // leads to the marriage screen
};

} // namespace zk
