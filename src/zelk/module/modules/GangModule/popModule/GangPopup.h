#pragma once
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "protocol/Guild.h"

namespace zk {

// A window of the guild over what is open. Its cross and a tap beside it close it, and so does the end of the player's
// membership.
class GangPopup : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    Window* addWindow(Size size, std::string_view title, WindowType type = WindowType::SecondLevel,
                      const WindowOptions& options = {});

private:
    template <class Message> void onOut(const Message&) { closeSelf(); }
};

} // namespace zk
