/*
 * Declares a forge page that lists worn pieces and shows the gem holes of one of them with their
 * conditions. A hole can lead to a picker of gems or to a shop, and mount() takes the hole and the
 * gem to put in. Server answers about taking gems out and changing clothes come back through
 * refresh().
 */
#pragma once
#include "engine/Movie.h"
#include "module/BasePage.h"
#include "protocol/Bag.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"
#include "state/item/ForgeManager.h"

namespace zk {

class ItemCell;
class Label;
class PageTab;
class PiecePicker;
class WornList;

// Puts gems into the six holes of what the player wears.
class GemMountingPanel : public BasePage {
public:
    explicit GemMountingPanel(Node* container);
    void showPage() override;
    void hidePage() override;
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;

private:
    void fillPiece(Node* row, const ItemData& piece);
    void onSelect();
    void showHoles();
    void updateHoleRed();
    void addHole(int hole);
    void addCondition(Node* at, const GemHoleConfig::Condition& condition, bool isClosed);
    void openPicker(int hole);
    void openShop(int gemType);
    void mount(int hole, const Ref<ItemData>& gem);
    void refresh();
    void updateRed(int page);
    void onGCAddEquipGemRsp(const GCAddEquipGemRsp&);
    // This answer and the one below serve as signals: their contents are ignored and refresh()
    // does the work.
    void onGCDecEquipGemRsp(const GCDecEquipGemRsp&) { refresh(); }
    void onGCDressEquipRsp(const GCDressEquipRsp&) { refresh(); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);

    WornList* _list;
    PageTab* _tab;
    Node* _plate;
    ItemCell* _cell;
    Label* _name;
    Ref<Node> _holes;
    std::map<int, ItemCell*> _cells; // of the holes
    Ref<PiecePicker> _picker;
    Ref<MoviePlayer> _glow;
    ForgeManager::GemHoleCfg _cfg;
};

} // namespace zk
