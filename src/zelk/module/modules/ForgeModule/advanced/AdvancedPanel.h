#pragma once
#include "core/AlertMode.h"
#include "module/BasePage.h"
#include "protocol/Forge.h"
#include "state/item/ItemData.h"

#include <map>

namespace zk {

class Button;
class PageTab;
class PiecePicker;

// Makes a worn bracelet, ring or treasure one of the next step, for others of its kind.
class AdvancedPanel : public BasePage {
public:
    explicit AdvancedPanel(Node* container);
    void load(const Data& loadData = {}) override;
    void showPage() override;
    void hidePage() override;

protected:
    void registerAll(bool isRegister) override;

private:
    void showSlots();
    void addSlot(int index);
    void select(int slot);
    void showCells();
    void dropGone();
    void addCost(int cell);
    void showAttributes();
    void addAttributes(float x, std::string_view title, const std::vector<ItemAttr>* base,
                       const std::vector<ItemAttr>* best, bool isPreview);
    int lowestStar() const;
    void openPicker(int cell);
    void takeOut(int cell);
    void onAdvance();
    void onAnswer(AlertMode answer);
    void onGCEquipAdvanceRsp(const GCEquipAdvanceRsp&);
    void updateRed();

    ItemData* worn() const;
    const struct EquipAdvanceConfig* way() const; // nothing while nothing can be advanced

    Node* _anvil;
    PageTab* _tab;
    Ref<Node> _slots, _cells, _attributes;
    std::map<int, Ref<ItemData>> _chosen; // by cell
    Button* _button;
    Ref<PiecePicker> _picker;
    int _slot = 0;
};

} // namespace zk
