/*
 * Links the server's fashion messages to a FashionPanel. A selection arrives through onSelectData
 * and is kept here, so that later messages can redraw the same entry.
 */
#pragma once
#include "core/Processable.h"
#include "protocol/Fashion.h"
#include "protocol/Player.h"
#include "state/growth/GrowthvaryEntry.h"

namespace zk {

class FashionPanel;

// Knows which fashion the page shows, and has it drawn anew after each answer of the server.
class FashionProcessor : public Processable {
public:
    explicit FashionProcessor(FashionPanel& page) : _page(page) {}

    void load(const Data& loadData = {}) override;
    void onSelectData(GrowthvaryEntry* entry);
    GrowthvaryEntry* getSelectData() const { return _selectData.get(); }
    void updateData();

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    // Redraws both the details and the menu; updateData alone does the details, which is enough
    // when just the selection changes.
    void update();
    void onGCDressFashionRsp(const GCDressFashionRsp&) { update(); }
    void onGCAddFashionNotify(const GCAddFashionNotify&) { update(); }
    void onGCUpgradeFashionStarRsp(const GCUpgradeFashionStarRsp&);
    void onGCUpgradeFashionLevelRsp(const GCUpgradeFashionLevelRsp&);
    void onGCItemChangeNotify(const GCItemChangeNotify&);

    // Held by reference, so the page must outlive its processor.
    FashionPanel& _page;
    // Empty until an entry is selected; until then updateData returns without drawing.
    Ref<GrowthvaryEntry> _selectData;
};

} // namespace zk
