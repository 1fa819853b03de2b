#pragma once
#include "engine/Node.h"

namespace zk {

class Button;
class Sprite9;

enum class WindowType {
    FirstLevel = 1,
    SecondLevel,
    SpecialLevel, // without a title; `showContentBg` adds a light panel for its content
    BgLevel,      // as large as the screen, with a way back in place of the cross
    PlatformType,
    SecondLevelNew,
};

struct WindowOptions {
    float titleX = -240;        // of a FirstLevel title
    bool showContentBg = false; // of a SpecialLevel frame
    float offx = 8;             // from the frame's sides to that panel
    float offy = 8;             // from its top
    float offHeight = -1;       // from its bottom, below 0 as offy
};

// The frame that nearly every screen and popup is drawn in. The node's origin is the window's centre, so content is
// placed from there:
//
//     auto* window = _root->add<Window>(Size{490, 365}, "公告", WindowType::SecondLevel)->onClose({this,
//     &X::closeSelf});
//
// The title is a picture, or a text or its key. "picture|icon" puts a small icon beside it.
class Window : public NodeOf<Window> {
public:
    explicit Window(Size size, std::string_view title = "", WindowType type = WindowType::FirstLevel,
                    const WindowOptions& options = {});

    Window* onClose(Callback<void()> handler); // with a close button; an empty handler takes it away
    Window* setTitle(std::string_view title);
    Window* setBg(Size size, const WindowOptions& options = {}); // a new frame
    Size winSize() const { return _winSize; }
    Rect area() const; // the room for its content, counted from its middle
    Button* getCloseBtn() const { return _closeBtn.get(); }
    Sprite9* getBg() const { return _bg.get(); }

private:
    Point titlePlace() const;
    Point closePlace() const;

    WindowType _type;
    WindowOptions _options;
    Size _winSize;
    Ref<Sprite9> _bg;
    Ref<Node> _title;
    Ref<Button> _closeBtn;
};

} // namespace zk
