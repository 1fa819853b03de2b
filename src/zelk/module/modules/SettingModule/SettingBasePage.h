#pragma once
#include "module/BasePage.h"

namespace zk {

class ListView;
class SetNumbBar;

// Sound, refusals, flying, what is hidden in the world, and the ways out of the game.
class SettingBasePage : public BasePage {
public:
    explicit SettingBasePage(Node* container);

private:
    void addSwitches(ListView* list);
    void addPlayerCount(ListView* list);
    void addHidePanel(ListView* list);
    void addButtons();
    void refusePrivateChat(bool refuses);
    void onPlayerCount(std::int64_t count);
    void changeAccount();
    void backToLogin();

    SetNumbBar* _players = nullptr;
};

} // namespace zk
