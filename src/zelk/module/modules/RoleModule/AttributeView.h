#pragma once
#include "engine/Node.h"

#include <map>
#include <vector>

namespace zk {

class BattleRecord;
class DigitText;
class HelpInfoPage;
class Label;
class PlayerRecord;
class ProgressBar;
class ScrollView;

// A player's power, experience, life and attributes in three groups, each with a help text.
class AttributeView : public NodeOf<AttributeView> {
public:
    AttributeView();
    void show(const PlayerRecord& human, const BattleRecord* battle); // nobody's battle record counts as 0
    void closeHelp();

private:
    struct Bar {
        ProgressBar* bar;
        Label* text;
        void show(std::int64_t now, std::int64_t most);
    };
    struct Group {
        const char *title, *help;
        std::vector<int> keys;
        int alone; // so many of them have a row for themselves
    };
    static const std::vector<Group>& groups();
    Bar addBar(std::string_view icon, std::string_view caption, float y);
    float addGroup(const Group& group, float top); // its lower end
    void addAttribute(Node* row, int key, float x, bool hasIcon);
    void openHelp(const Group& group);

    Node* _power;
    Bar _exp, _life;
    ScrollView* _list;
    std::map<int, Label*> _values;
    Ref<HelpInfoPage> _help;
    std::int64_t _shownPower = -1;
};

} // namespace zk
