#pragma once
#include "events/Net.h"
#include "module/UIModule.h"
#include "protocol/Login.h"

namespace zk {

class Button;
class EditBox;
class Label;
class Sprite;

// The first screen: the account, the server, and the way on with the account's role or to a new one.
class ServerSelectModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void loadPanel();
    void flyIn(Node* button, float from, float to);
    void onEntered();
    void showLogin();
    void onServerClick();
    void onAccountTyped();
    void onSelectEventback(const ServerRecord& server);
    void onShowChangeBtn(const SdkLoginEvent& event);
    void onInitServerRsp(const GCInitRsp& answer);
    void onLoginRsp(const GCLoginRsp& answer);

    Ref<Label> _serverNameText;
    Ref<Node> _dropState;
    Ref<EditBox> _accountInput;
};

} // namespace zk
