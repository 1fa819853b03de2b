#pragma once
#include "module/common/looks/LookShowcase.h"
#include "module/common/window/FullScreenModule.h"
#include "state/growth/GrowthvaryEntry.h"

#include <optional>

namespace zk {

class ChangeSkinDetail;
class ChangeSkinProcessor;
class Countdown;
class Label;
class LookTree;
class SkinLevelBlock;

// The wardrobe: all looks for the player and for what grows with him, and the suits that they make up. He sees them on
// a pedestal, what they give and how they are won, and puts them on. The processor decides what shows.
class ChangeSkinModule : public FullScreenModule {
public:
    bool checkCanOpen(const Data& loadData) override; // tells the player why not
    void dispose() override;

    void initMenuList(const std::vector<GrowthvaryMenu>& menu);
    void updateMenuState(std::optional<int> type = {});
    void setSelectPage(int type);
    void setSelectItem(const GrowthvaryEntry* entry);
    void show(const LookShowcase::Look& look, const std::string& name);
    ChangeSkinDetail& detail() { return *_detail; }
    void updateBtn();
    void cheer() { _figure->cheer(); }

protected:
    std::string_view titleName() const override { return "word/huanxing_zi_huanxing.png"; }
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void addFigure(Node* page);
    void onLinkHandler();
    void onDreesHandler();
    bool canWear(const GrowthvaryConfig& skin, bool inSuit) const; // tells the player why not

    Ref<ChangeSkinProcessor> _processor;
    LookTree* _tree = nullptr;
    LookShowcase* _figure = nullptr;
    Label* _name = nullptr;
    Node* _missing = nullptr;
    Button* _dress = nullptr;
    Countdown* _validity = nullptr;
    ChangeSkinDetail* _detail = nullptr;
    SkinLevelBlock* _level = nullptr;
};

} // namespace zk
