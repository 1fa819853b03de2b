#pragma once
#include "loaddata/Bag.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/BagModule/EquipAttrs.h"

namespace zk {

class Button;
class CheckBox;
class ListView;
class RichText;
class TabGroup;

struct EquipTipsOptions {
    bool isRight = true;          // the piece in question, which compares itself with its partner
    bool inherits = false;        // one side of a transfer: the right one receives
    Ref<PlayerRecord> playerData; // who wears it, empty for the player himself
    bool hideBtn = false;
    std::vector<EquipTipsPopData::Button> btnCallData{};
    Callback<void()> closeCallBack{}; // the screen is to close
};

// The tips of one piece of equipment: what it is, what it gives, where it comes from, and what the player can do with
// it. A screen may place two beside each other as partners. They are filled in steps, so that a tap answers at once.
class EquipTipsPopCon : public Disposable {
public:
    static constexpr Size Panel{340, 477};

    EquipTipsPopCon(Node* parent, EquipTipsOptions options);
    void dispose() override;

    Node* getContainer() const { return _root.get(); }
    // `mode` is its bagType; 0 for a piece that nobody holds, whose missing values come from the tables. Nothing
    // empties it.
    void setItemData(const Ref<ItemData>& item, int mode, bool ignorUpdate = false);
    void delayUpdate();
    void setCompirsCon(EquipTipsPopCon* partner) { _partner = partner; }
    const Ref<ItemData>& getItemData() const { return _item; }
    std::int64_t getCompirsPower() const { return _attrs ? _attrs->power : 0; }

private:
    EquipTipsPopCon* partner() const { return _partner.get(); }
    bool receives() const { return _options.inherits && _options.isRight && partnerItem(); }
    const ItemData* partnerItem() const { return partner() ? partner()->_item.get() : nullptr; }
    const PlayerRecord* wearer() const;
    bool isWorn() const;

    void addFrame();
    void addPages();
    void showPage(int index); // 1 what it gives, 2 the ways to get it
    void sizePages();
    void addInheritParts();
    void compute();
    void updateHead();
    std::string requirement() const;
    void updateBtn();
    void updateBaseInfo();
    void updateSource();
    void updataDressIcon();
    void later(float delay, void (EquipTipsPopCon::*step)());

    struct Action {
        std::string label;
        void (EquipTipsPopCon::*act)();
    };
    std::vector<Action> standardActions() const;
    bool hasButtons() const;
    void onDress();
    void onUnDress();
    void onInherit();
    void onForge() { openForge(false); }
    void onAdvance() { openForge(true); }
    void openForge(bool advances);
    void onChangeItem();
    bool fits(const ItemData& candidate) const;
    void onHelp();
    void onClose();

    EquipTipsOptions _options;
    Ref<Node> _root, _buttons, _badge, _arrow;
    Ref<ItemCell> _cell;
    Ref<RichText> _name, _requirement;
    Ref<Node> _power;
    Ref<TabGroup> _tabs;
    Ref<ListView> _info, _source;
    Ref<Button> _change;
    Ref<ItemData> _item;
    std::optional<EquipAttrs> _attrs;
    Weak<EquipTipsPopCon> _partner;
    int _mode = 0;
};

} // namespace zk
