#pragma once
#include "engine/CheckBox.h"
#include "engine/PageView.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/PartnerModule/GrowthParts.h"
#include "protocol/Growth.h"

#include <array>
#include <map>

namespace zk {

// A growth system on its pedestal, in each form that it has had and the next one, with its skills, equipment and pills
// around it. Of another player it shows the form that he has chosen, and nothing can be changed.
class BaseViewPanel : public NodeOf<BaseViewPanel> {
public:
    static constexpr Size Frame{656, 560};
    static constexpr int Slots = 3; // for equipment

    explicit BaseViewPanel(bool isOther);
    ~BaseViewPanel() override { disposeModels(); }

    void setType(int type) { _type = type; } // what is filled next belongs to it
    int getType() const { return _type; }

    void setSpineShow();  // from the start, with the worn form in front
    void updateViewBtn(); // whether it is worn, and what else can be done with it
    BaseViewPanel* onPractice(Callback<void()> handler);

    void showSkill();
    void showEquip();
    void showGrowUp();      // its pills
    void showMateWelfare(); // what the spouse has put by, for the child

private:
    void addGallery();
    void addBars();
    const GrowthData& data() const;
    void page(int number);
    void fill(int number);
    void disposeModels();
    void updateChangeBtn();
    bool isPreview() const; // the last page shows a level that he hasn't reached
    void wear();
    void onClickHideSpine(bool isHidden);
    void openSkillTips(std::size_t index);
    void openEquipTips(int slot);
    void openDanIdex(std::size_t index);

    struct Pill {
        ItemId itemId = 0;
        int used = 0, most = 0, held = 0;
        bool canUse = false;
    };
    std::array<Pill, 2> pills() const; // for growth and for quality

    bool _isOther;
    int _type = 1;
    PageView* _pages;
    std::vector<int> _levels; // on which each form begins, one a page
    int _worn = 1;            // its page
    std::map<int, GameUtil::ModelPlayers> _models;
    Button *_next, *_previous;
    Button *_looks, *_practice;
    Sprite* _preview;
    growth::WearSign* _wear;
    CheckBox* _hide;
    std::vector<Button*> _skills, _pills;
    Sprite* _pedestal;
    Node* _welfare;
    ItemCell* _welfareCell;
    Node* _equips;
    std::array<ItemCell*, Slots> _cells{};
    std::array<Ref<ItemData>, Slots> _dressed;
};

} // namespace zk
