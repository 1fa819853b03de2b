#pragma once
#include "engine/Button.h"
#include "engine/Node.h"

#include <string>

namespace zk {

class Sprite9;

struct PopWindowOptions {
    Size winSize{600, 300};
    int winType = 0; // 1 to 4 for the larger frames
    std::string titleRes{};
    bool titleInMiddle = false;
    bool isMask = false; // darkens the screen, and a touch beside the window closes it
    Color maskLayerColor{0, 0, 0, 180};
    bool isCloseBtn = true;
    Callback<void()> onExitCallBack{}; // by the cross, the mask or the answer no
    enum Buttons { None, Yes, No, Both } btnMode = Yes;
    std::string btnYesLabel{}, btnNoLabel{}; // empty: the usual ones
    Callback<void()> btnYesCallBack{};
    Callback<void()> btnNoCallBack{}; // in place of closing
    float btnHeight = 40;             // of their middles above the lower edge
    enum Entrance { Still, Pop, Move } effect = Still;
    Point effectFrom{}; // at or beyond an edge of the screen; the window moves in from there
};

// A small window with up to two answers. Its origin is its middle; content is placed from there with add.
class PopWindow : public NodeOf<PopWindow> {
public:
    explicit PopWindow(PopWindowOptions options);

    Button* yesButton() const { return _yes.get(); } // nothing where there is none
    Button* noButton() const { return _no.get(); }
    Sprite9* window() const { return _window.get(); }
    void close();

private:
    void enter();
    Button* addAnswer(float x, const std::string& label, std::string_view usual);

    PopWindowOptions _options;
    Ref<Sprite9> _window;
    Ref<Button> _yes, _no;
};

} // namespace zk
