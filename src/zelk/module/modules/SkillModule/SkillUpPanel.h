#pragma once
#include "module/BasePage.h"
#include "protocol/Player.h"
#include "protocol/Skill.h"
#include "tables/Skill.h"

#include <map>

namespace zk {

class Button;
class Label;
class RichText;
class ScrollView;
class Sprite;
struct ItemConfig;
struct LinkEvent;

// The page of the character screen on which the player learns skills and raises them.
class SkillUpPanel : public BasePage {
public:
    explicit SkillUpPanel(Node* container);
    void load(const Data& loadData = {}) override;
    void updateShow(); // goes on to another skill when the selected one can't be raised

    void setNoShowTips(bool to) { _noShowTips = to; }
    void onOneKeySkillUpBtn(); // raises the selected skill as far as it goes
    void stopOneKey();

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    // ---- the skills
    void buildGrid();
    void addGroup(int skillType, const std::vector<int>& skillIds, float& top);
    void select(int skillId);
    void updatePanel(bool scrolls);
    void updateGrid();

    // ---- the selected one
    void updateUpPanel();
    void showSkill();
    void addEffect(std::string_view title, float y, int level);
    void onClickedDesc(const LinkEvent& event);
    static void gotoSource(const LinkEvent& event);

    // ---- raising it
    void onClickSkillUpBtn();
    void refuse(std::string_view why);
    void onGCUpgradeSkillRsp(const GCUpgradeSkillRsp& answer);
    void onChange(); // of his level or his things
    void onGCItemChangeNotify(const GCItemChangeNotify&) { onChange(); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onGuide();

    int _selectedSkillId = 0;
    bool _isMaxLevel = false, _isNoFly = false, _bookNotEnough = false;
    int _missingLevel = 0; // with its transfers, that the player hasn't reached yet
    const ItemConfig* _bookCfg = nullptr;
    bool _isOneKeyUping = false, _noShowTips = false;

    ScrollView* _list;
    float _passiveTop = 0; // where the passive ones begin
    std::map<int, Button*> _cells;
    Ref<Node> _mark, _info;
    Button* _upBtn;
};

} // namespace zk
