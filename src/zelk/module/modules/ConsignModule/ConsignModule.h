#pragma once
#include "module/UIModule.h"

namespace zk {

class Button;
class Label;
class TabColumn;

// The market on which players sell to each other: one page to buy, one to sell.
class ConsignModule : public UIModule {
public:
    static constexpr Size PanelSize{840, 450}; // of a page, whose origin is its middle

    // What both pages are made of.
    static Node* createComBg(Node* parent, Size size);
    static Node* createPanelTitle(Node* parent, float width, std::string_view text);
    // In the strip below the page; the first place is the rightmost.
    static Button* createBaseBtn(Node* page, int place, std::string_view text, Callback<void(Button*)> callback);

protected:
    void build() override;
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void updateMoney();
    void choose(int page);

    Node* _place = nullptr;
    Label* _gold = nullptr;
    TabColumn* _tabs = nullptr;
    int _page = 1;
};

} // namespace zk
