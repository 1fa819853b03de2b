#pragma once
#include "core/Processable.h"
#include "events/Net.h"

namespace zk {

namespace SDKDef {
enum class LoginState { kLogin, kLogout };
enum class PutDataTiming { kCreateRole, kEnterGame };
} // namespace SDKDef

namespace GameLauncher {
inline std::string GAME_VERSION = "1.0.0";
inline bool IS_AUDIT_VERSION = false; // a build for a store's review, in which offers stay closed
} // namespace GameLauncher

// The phone's platform: its account service and payment. Where there is none, the account is typed by hand.
class SDKManager : public Disposable {
public:
    bool isAccessSDK() const { return false; }
    bool isInitSDKSuccess() const { return false; }
    SDKDef::LoginState getLoginState() const { return SDKDef::LoginState::kLogout; }
    void showLogin() {}
    void logout() {}
    void exitGame();
    // The servers of a page of ten, later.
    void getServerPageInfo(int segId, int pageId, Callback<void(const std::vector<ServerRecord>&)> callback);
};

} // namespace zk
