#pragma once
#include "module/BasePage.h"
#include "module/modules/SettingModule/SettingRows.h"
#include "protocol/Hangup.h"

namespace zk {

// What the hero does by himself while he fights on his own, and for how long he may do it while the player is away.
class SettingHangUpPage : public BasePage {
public:
    explicit SettingHangUpPage(Node* container);
    void registerAll(bool isRegister) override;
    void dispose() override;

private:
    void addOfflineTime();
    SettingRows::OnSwitch change(int setting);
    void onChange(int setting, bool on);
    void lock();
    void showTime(std::int64_t seconds);
    void onGCOffLineDataNotify(const GCOffLineDataNotify& notify);

    Label* _time = nullptr;
    bool _locked = false; // a change has just been made, and the next one may take a moment
};

} // namespace zk
