#pragma once
#include "events/Forge.h"
#include "module/BasePage.h"
#include "module/common/GameUtilNodes.h"

#include <string>
#include <vector>

namespace zk {

class ItemData;
class ListRow;
class ListView;
class NpcTips;
class TabRow;
class Window;

// The equipment that a page of the forge can work on, at its right, with one piece chosen. Whoever taps another one
// chooses that, and the page hears of it by FORGE_ITEMCELL_CLICK. Below the list there is room for the page's buttons.
class BagPanel : public BasePage {
public:
    static constexpr Size Frame{318, 504};

    BagPanel(Node* container, int forgeType); // a ForgeManager::typeList
    void showPage() override;
    void hidePage() override;
    void dispose() override;
    void setSelectEquipData(int bagType, int pos); // 0 for none; tells nobody

protected:
    void registerAll(bool isRegister) override;

private:
    struct Place {
        int bagType = 0, pos = 0;
        bool operator==(const Place&) const = default;
    };
    bool hasTabs() const;
    bool isFlying() const { return _tab == 2; }
    std::vector<ItemData*> pieces() const;
    void update();
    void updateTip();
    void updateRed();
    void scrollToSelected(bool always);
    void fillRow(ListRow& row);
    void fillGems(Node* row, const ItemData& piece) const;
    void onTab(int tab);
    void onRow(Place place);
    void select(Place place);
    void onChange(const EquipPlaceEvent& changed);
    void onGems(const EquipPlaceEvent& changed);
    void showFigure(const SpineTipsEvent& figure);
    void closeFigure();

    int _forgeType, _tab = 1;
    Place _selected;
    std::vector<Place> _places; // of the list
    ListView* _list;
    TabRow* _tabs = nullptr;
    Ref<NpcTips> _tip;
    Ref<Window> _figureWindow;
    GameUtil::MoviePlayers _figure;
};

} // namespace zk
