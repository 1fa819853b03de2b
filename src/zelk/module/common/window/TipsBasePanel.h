#pragma once
#include "engine/Node.h"
#include "engine/text/TextLayout.h"

#include <string>
#include <string_view>
#include <vector>

namespace zk {

class ListView;
class PageView;
class RichText;
class TabGroup;
class Window;

// Tips at the right side of the screen about something that can be had or used: what its owner tells about it, and on a
// second page the ways to get it:
//
//     auto* tips = _root->add<TipsBasePanel>()->setCloseFun({this, [this](TipsBasePanel*) { onClose(); }});
//     tips->createUpInfoNode(itemRow, -140, 130);
//     tips->createBaseNode(effects);
//     tips->setShowSource(item->source);
class TipsBasePanel : public NodeOf<TipsBasePanel> {
public:
    static constexpr Size Frame{340, 472}, Info{300, 216}; // the window, and the view of a page

    TipsBasePanel();
    Window* getWindow() const { return _window; } // its origin is its middle
    TipsBasePanel* setCloseFun(Callback<void(TipsBasePanel*)> fun) { return _closeFun = std::move(fun), this; }

    void createUpInfoNode(Node* node, float x, float y); // at the top, in place of the one before
    void createBaseNode(Node* node);                     // a row more on the page of information
    void setShowSource(const std::vector<int>& source);  // links; without any there is no second page
    void showEquipText(bool isShow);                     // it is worn

    struct ButtonLook {
        std::string_view picName = "#common2plist/cm_but_lvse_normal.png";
        float posX = 0, posY = -185;
        float sizeX = 150, sizeY = 63;
        Callback<void(int tag)> callFucn{};
        int tag = 1;
        std::string_view btnTetx = "word/zhujiemian_zi_shengji.png"; // picture of its words
    };
    void showBtn(const std::vector<ButtonLook>& buttons);

    // Text for its pages, placed by its lower left corner. With a size it wraps there.
    static Ref<RichText> createRichText(std::string_view text, Point at = {}, Size size = {},
                                        Align align = Align::Centre);

    void onInfo();
    void onGetPath();
    void onClose();

private:
    Window* _window;
    TabGroup* _group;
    PageView* _pages;
    ListView *_info, *_source;
    Ref<Node> _upInfoNode, _equipPic;
    Callback<void(TipsBasePanel*)> _closeFun;
};

} // namespace zk
