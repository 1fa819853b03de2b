#pragma once
#include "events/Values.h"
#include "module/UIModule.h"

#include <functional>

namespace zk {

class Sprite;
class TabBar;

// Base of the screens that take the whole screen: background, title, close button, and a column of buttons if wanted.
class FullScreenModule : public UIModule {
public:
    static constexpr float BtnSpace = 85; // what the column of buttons takes at the right

    struct SideButton {
        int tag = 0;
        std::string icon{}, iconOn{};
        std::string word{}, wordOn{}; // pictures of its name
        std::string text{};           // or its name as a text
        Callback<bool()> checkRed{};
    };

protected:
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;
    virtual std::string_view titleName() const { return "word/juese_zi_juese.png"; }

    void setData(std::string_view background);
    void createListBtn(std::vector<SideButton> buttons);
    virtual void onSelected(int) {} // a tap on one of them
    void updateSelectBtn(int tag);  // looks chosen
    void checkLeftBtnlistRedWidget();

    Ref<Sprite> _fullScreenBg;

private:
    std::vector<SideButton> _sideButtons;
    Ref<TabBar> _btnList; // named by their tags
};

} // namespace zk
