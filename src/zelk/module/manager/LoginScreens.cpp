#include "core/Processable.h"
#include "events/Net.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"

namespace zk {
namespace {

// Shows what the login asks for.
class LoginScreens : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        addEvent(EventName::LOGIN_SHOW_SERVER_LIST, &LoginScreens::showServerList, isRegister);
        addEvent(EventName::LOGIN_BACK_TO_SERVERS, &LoginScreens::backToServers, isRegister);
        addEvent(EventName::LOGIN_UNREACHABLE, &LoginScreens::tellUnreachable, isRegister);
    }

private:
    void showServerList() { the<ModuleManager>().open("ServerList"); }
    void tellUnreachable() { the<TipsWordManager>().showKey("Net_Alert_Connect_Error_Online"); }

    // Nothing of the game stays on the screen, nor are its closed screens kept for the next player.
    void backToServers() {
        the<AlertManager>().clearAlertAll();
        the<ModuleManager>().disposeAllModules({"NetState", "NetError"});
        the<ModuleManager>().open("ServerSelect");
    }
};

ZK_MANAGER(LoginScreens)

} // namespace
} // namespace zk
