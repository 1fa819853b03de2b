#pragma once
#include "module/UIModule.h"
#include "module/common/window/Window.h"

namespace zk {

// A window of the guild over what is open. Its cross and a tap beside it close it.
class GangPopup : public UIModule {
protected:
    Window* addWindow(Size size, std::string_view title, WindowType type = WindowType::SecondLevel,
                      const WindowOptions& options = {});
};

} // namespace zk
