#pragma once
#include "core/AlertMode.h"
#include "events/Role.h"
#include "module/UIModule.h"

namespace zk {

class HeadPortrait;

// Where the player chooses his portrait and the frame around it.
class SettingHeadModule : public UIModule {
public:
    void registerAll(bool isRegister) override;

protected:
    void build() override;

private:
    void addSection(std::string_view title, float y);
    void addChoice(Node* shown, Point at, std::string_view label, void (SettingHeadModule::*onTap)());
    void onUsualPhoto();
    void onAlbum();
    void onUsualFrame();
    void onFrames();
    void onHeader(const PlayerHeaderEvent& changed);
    void ask(std::string_view question, Callback<void(AlertMode)> onAnswer);

    HeadPortrait* _own = nullptr;
};

} // namespace zk
