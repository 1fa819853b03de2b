#pragma once
#include "loaddata/Login.h"
#include "module/UIModule.h"

namespace zk {

// What the player sees of a broken connection: the tries to bring it back, or the box that says why it has ended.
class NetErrorModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Button {
        std::string_view picture;
        std::string text;
        float x;
        void (NetErrorModule::*onTap)();
    };
    void showBox(Size size, const std::string& text, const std::vector<Button>& buttons);
    void showTryReconnect();
    void onTry();
    void showNetErrorTips();
    void showServerMaintain(const NetErrorData& data);
    void showBlockadeAccount(const NetErrorData& data);

    void logout();
    void onReLogin();
    void onMaintained();
    void onReConnect();

    Ref<Node> _node;
    int _tries = 0;
};

} // namespace zk
