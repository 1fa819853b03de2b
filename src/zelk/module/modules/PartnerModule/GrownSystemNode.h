#pragma once
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/ListView.h"
#include "engine/PageView.h"
#include "engine/RichText.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/PartnerModule/GrowthParts.h"

#include <array>
#include <memory>

namespace zk {

// What the page of a growth system shows, without knowing why. It has two forms: a system that grows by steps shows a
// figure for each of them, its stars and the one item that an attempt takes; one that grows by levels a single figure
// and three items to choose from.
class GrownSystemNode : public NodeOf<GrownSystemNode> {
public:
    static constexpr int Items = 3, Stars = 10, Pills = 3;

    explicit GrownSystemNode(bool byLevels);
    ~GrownSystemNode() override { disposeAllMovie(); }

    struct Avatar : growth::Form {
        bool showNextTips = false; // the player has not come so far, so that he can't take it along yet
    };
    void updateAvatarNode(const std::vector<Avatar>& avatars, int index, bool isWorn);
    void changeAvatar(int index, bool isWorn, int maxIndex);
    void pageAvatarNode(bool isWorn); // turns to the last page
    void disposeAllMovie();

    void updateProNode(const std::vector<growth::Prop>& props, std::int64_t power);
    void updateRewardNode(const std::vector<Reward>& rewards, const std::string& tips);
    struct Skill {
        std::string icon{};
        bool isOpen = false;
    };
    void updateSkillNode(const std::vector<Skill>& skills);
    struct Pill {
        std::string icon{};
        int useTimes = 0;
        bool isRed = false;
    };
    void updateDanYaoNode(const std::vector<Pill>& pills); // a pill without an icon is left out

    void updateItems(const std::vector<ItemCount>& items); // with how many the bag holds
    void updateUpgradeSelectItem(ItemId itemId, const std::string& name);
    void updateLevel(const std::string& text) { _level->text(text); }
    void playBlessing(bool to); // at the figure beside it
    void updateHeartNode(int count);
    void updateStarMovie(int count); // a star flies to its place
    void stopStar() { removeChild("flying"); }

    PageView* pageView = nullptr;
    Node* stage = nullptr; // over the figure
    Button *leftBtn = nullptr, *rightBtn = nullptr, *looksBtn = nullptr, *equipBtn = nullptr;
    Button *upBtn = nullptr, *autoBtn = nullptr;
    CheckBox* hideBtn = nullptr;
    growth::WearSign* wear = nullptr;
    growth::BlessingBar* blessing = nullptr;
    RichText* link = nullptr;
    std::array<ItemCell*, Items> itemCells{};
    std::vector<Button*> skillBtns, pillBtns;

private:
    void createAvatarNode();
    void createInfo();
    void createUpgradeNode();
    void updateGoOutBtn(int index, bool isWorn);

    bool _byLevels, _hasNext = false; // the last page shows the next step
    std::vector<GameUtil::ModelPlayers> _movies;
    Label *_tips = nullptr, *_level = nullptr, *_itemName = nullptr;
    Node *_power = nullptr, *_props = nullptr, *_upgrade = nullptr, *_npc = nullptr, *_effects = nullptr;
    std::array<ItemCell*, 2> _rewards{};
    std::array<Label*, Items> _counts{};
    Sprite* _selected = nullptr; // around the chosen item
    std::vector<Sprite*> _stars;
};

} // namespace zk
