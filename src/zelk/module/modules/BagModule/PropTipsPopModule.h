#pragma once
#include "module/UIModule.h"
#include "module/common/UIUtilWidgets.h"
#include "state/item/ItemData.h"

namespace zk {

class Button;
struct ItemConfig;

// What there is to know about an ordinary item, the ways to get it, and what can be done with one of the player's own.
class PropTipsPopModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void addHeader(const ItemConfig& cfg);
    void addBody(const ItemConfig& cfg);
    void showBody(const std::string& text, float fontSize, float lineSpacing);
    std::string infoText(const ItemConfig& cfg) const;
    void addButtons(const ItemConfig& cfg);
    void onSourceHandler();
    void onPathHandler(const std::string& linkId);
    void onSplit();
    void onSeal();
    void sell();
    void move(bool intoWarehouse);
    void onUse();

    Ref<ItemData> _item;
    Node *_panel = nullptr, *_body = nullptr;
    Button* _sourceBtn = nullptr;
    float _height = 0;
    bool _showsSource = false;
    UIUtil::ShowTips _model;
};

} // namespace zk
