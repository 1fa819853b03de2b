#pragma once
#include "core/Processable.h"
#include "events/Growth.h"
#include "protocol/Fashion.h"
#include "state/growth/GrowthvaryEntry.h"

namespace zk {

class ChangeSkinModule;
class EatSkinAddPop;

// Knows which look the wardrobe shows, tells the screen what there is to say about it, and keeps both up to date with
// the server. It also lets the player feed pieces to the wardrobe.
class ChangeSkinProcessor : public Processable {
public:
    explicit ChangeSkinProcessor(ChangeSkinModule& screen) : _screen(screen) {}

    void load(const Data& loadData = {}) override;
    void onSelectData(GrowthvaryEntry* entry); // nothing for the wardrobe's level
    GrowthvaryEntry* getSelectData() const { return _selectData.get(); }
    bool isLevelUp() const { return _isLevelUp; }
    void updateData();
    void onEnded(); // the time of what shows is over
    void showEatAddPop(Node* root);

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    void resetMenu();
    void select(const Data& loadData);
    void showEntry(const GrowthvaryEntry& entry);
    void showSuit(const GrowthvaryEntry& entry);
    void showLevelUp();
    void update(int type);
    void requestUpSkin(const std::vector<int>& places);

    void onGCVaryChipDevourRsp(const GCVaryChipDevourRsp&);
    void onGCDressFashionRsp(const GCDressFashionRsp&) { update(0); }
    void onGCAddFashionNotify(const GCAddFashionNotify&) { update(0); }
    void onGCUpgradeFashionStarRsp(const GCUpgradeFashionStarRsp&) { update(0); } // on the page that lies over it
    void onGCActivateVaryNotify(const GCActivateVaryNotify& gained) { update(gained.growthType); }
    void onGCClearVaryNotify(const GCClearVaryNotify& lost) { update(lost.growthType); }
    void onGCUseGrowthVaryRsp(const GCUseGrowthVaryRsp& worn) { update(worn.growthType); }
    void onGCConvertVaryItemRsp(const GCConvertVaryItemRsp& gained);
    void onGCActivateVarySuitRsp(const GCActivateVarySuitRsp&);
    void onGCEquipVarySuitRsp(const GCEquipVarySuitRsp&) { update(GrowthvaryEntry::Suits); }
    void onSkinItem(const GrowthStateEvent& change);

    ChangeSkinModule& _screen;
    Ref<GrowthvaryEntry> _selectData;
    bool _isLevelUp = false;
    Weak<EatSkinAddPop> _selectUi;
};

} // namespace zk
