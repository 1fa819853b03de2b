#pragma once
#include "module/BasePage.h"
#include "protocol/Player.h"
#include "tables/Skill.h"

#include <array>
#include <map>
#include <vector>

namespace zk {

class Button;
class CheckBox;
class ScrollView;

// The skills of the player's career with what they do and, for those that he uses, the bar on which he puts them.
class SkillPassivePage : public BasePage {
public:
    void load(const Data& loadData = {}) override;

protected:
    SkillPassivePage(Node* container, int skillType, bool hasBar);
    void registerAll(bool isRegister) override { registerCmd(&SkillPassivePage::onGCItemChangeNotify, isRegister); }
    void onUnload() override;

private:
    struct Entry {
        int skillId = 0;
        bool isOpen = false;
    };
    Entry entryOf(const std::vector<int>& chain) const;
    void buildList();
    void addEntry(Node* list, const Entry& entry, Point at);
    void onSkill(int skillId);
    void select(int skillId);
    void showSkill();
    void showRed(); // what can be learned or raised
    void onGCItemChangeNotify(const GCItemChangeNotify&) { showRed(); }
    void onRaise();

    static int barSkill(int place); // that the player has there; 0 for a locked place
    void buildBar();
    void onBar(int place); // from 1
    void put(int place, int skillId);

    int _skillType, _selected = 0;
    bool _hasBar;
    bool _places = true; // the next tap on the bar puts the selected skill there
    ScrollView* _list;
    std::map<int, Button*> _buttons; // by skill
    Ref<Node> _mark, _info, _bar;
    std::array<int, 6> _use{};
};

class ActiveSkillPage : public SkillPassivePage {
public:
    explicit ActiveSkillPage(Node* container) : SkillPassivePage(container, 1, true) {}
};
class PassiveSkillPage : public SkillPassivePage {
public:
    explicit PassiveSkillPage(Node* container) : SkillPassivePage(container, 2, false) {}
};

} // namespace zk
