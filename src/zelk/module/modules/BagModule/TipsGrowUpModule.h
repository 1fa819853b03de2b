#pragma once
#include "events/Bag.h"
#include "module/UIModule.h"
#include "state/item/ElevateTipsManager.h"

namespace zk {

class Button;
class CheckBox;
class Label;
class SideNotice;
class Sprite;

// Slides in from the right with something that can be raised now, and leads there.
class TipsGrowUpModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override;

protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void fill();
    void onGo();
    void onClose();
    void onRemoved(const GrowUpTypeEvent& removed);

    ElevateTipsManager::GrowUpTip _tip;
    Ref<Node> _panel;
    Ref<SideNotice> _notice;
    Ref<Sprite> _icon, _word;
    Ref<Label> _text;
    Ref<Button> _go;
    Ref<CheckBox> _noTips;
};

} // namespace zk
