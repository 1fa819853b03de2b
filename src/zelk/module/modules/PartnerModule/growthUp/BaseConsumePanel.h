#pragma once
#include "module/common/item/ItemCell.h"
#include "module/modules/PartnerModule/GrowthParts.h"

namespace zk {

class CheckBox;
class RichText;

// What raising a growth system takes, and the buttons for it. Events tell what the player wants.
class BaseConsumePanel : public NodeOf<BaseConsumePanel> {
public:
    static constexpr Size Frame{656, 108};

    BaseConsumePanel();

    void setType(int type) { _type = type; }
    void updateMinPanel(ItemId itemId);
    void setItemNumString(std::string_view text);
    void setBlessing(std::int64_t value, std::int64_t most) { _blessing->show(value, most); }
    void showAddon(std::int64_t addon, bool isLucky) { _blessing->showAddon(addon, isLucky); }
    Countdown* time() const { return _time; } // until the blessing runs out
    void showInstead(std::string_view word);  // of all else, where nothing can be raised; empty for everything
    void setRed(bool to);
    void setCheckBoxBtn(bool to); // the player isn't asked to buy what is missing
    void showAuto(bool isRunning);
    const Button* autoButton() const { return _btnOneUpgrade; }
    void showUpgradeHint(bool to); // the next level is near

private:
    template <class Event> void tell(std::string_view name, Event event);

    int _type = 1;
    Node* _node; // all but the word in its place
    Label* _word;
    ItemCell* _icon;
    RichText* _itemNum;
    growth::BlessingBar* _blessing;
    Countdown* _time;
    CheckBox* _quiet;
    Button *_btnUpgrade, *_btnOneUpgrade;
    Node* _hintIcon;
};

} // namespace zk
