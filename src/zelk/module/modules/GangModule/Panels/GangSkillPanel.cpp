/*
 * Lists the guild's skills on the left and shows the chosen one on the right, with its present
 * bonus, the next one and the price. On every refresh entryOf merges config and the player's own
 * levels into plain entries, and both the rows and the details are drawn from those. Tapping a row
 * changes the choice and refreshes everything. The upgrade button sends a request; the new level
 * appears when the server's reply or a change of merit leads to the next refresh.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size List{316, 560}, Row{300, 88}, Details{728, 560};

// All that a row and the details need of one skill, worked out once for each refresh. The defaults
// describe a skill that can't be upgraded, which is what remains when its attribute config isn't
// found.
struct Entry {
    int skillId = 0, level = 0, levelLimit = 0;
    std::string icon, name, now, next;
    std::int64_t price = 0;
    bool isMax = true;
};

std::string bonus(const AttributeSkillConfig& cfg, int level) {
    // Levels count from 1 and the table from 0, so level 3 reads addprop[2]. Level 0, a level
    // beyond the table and a level without attributes give an empty text; of several attributes
    // the first is shown.
    if (level < 1 || std::size_t(level) > cfg.addprop.size() || cfg.addprop[std::size_t(level) - 1].empty()) return "";
    const ItemAttr& attr = cfg.addprop[std::size_t(level) - 1].front();
    return GameUtil::getAttrNameByKey(attr.key) + "  " + COLOR_NEW_10_STR + "+" +
           GameUtil::getAttrValueByKey(attr.key, attr.value) + (attr.key > 1000 ? "%" : "");
}

Entry entryOf(const GangSkillConfig& skill) {
    auto& gang = the<GangManager>();
    Entry entry{.skillId = skill.skillId};
    auto own = gang.getSkillData().find(skill.skillId);
    // A skill that the player has not learned is missing from the map and stays at level 0. A
    // negative level is raised to 0, since it is used as an index further down.
    if (own != gang.getSkillData().end()) entry.level = std::max(0, own->second);
    const AttributeSkillConfig* cfg = gang.getAttributeSkillCfg().find(skill.skillId);
    // Returns with isMax still true, so the upgrade button is greyed and the row gets no red dot.
    if (!cfg) return entry;
    entry.icon = "icon/skill/" + cfg->icon;
    entry.name = cfg->name;
    entry.now = entry.level ? bonus(*cfg, entry.level) : L("gang_skill_shengjihuohoude");
    entry.isMax = entry.level >= cfg->maxLevel;
    entry.next = entry.isMax ? L("gang_skill_jinengmanji") : "下一级：基础" + bonus(*cfg, entry.level + 1);
    if (entry.isMax) return entry;
    // The own level serves as the index of the next one: at level 3 the fourth limit is read, the
    // one for reaching level 4. If the list is too short, levelLimit stays 0 and the row isn't
    // locked.
    std::size_t at = std::size_t(entry.level);
    if (at < skill.playerLevelLimit.size()) entry.levelLimit = skill.playerLevelLimit[at];
    entry.price = skill.priceAt(entry.level, *cfg).value_or(0);
    return entry;
}

} // namespace

// Skills that members buy with the merit that they have earned.
class GangSkillPanel : public BasePage {
public:
    explicit GangSkillPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", List)->pos(-372, 0);
        _list = _root->add<ListView>(Size{Row.width, 540}, Row.height)->gap(6)->anchor(.5f, .5f)->pos(-372, 0);
        // The list numbers its rows from 1 and _entries from 0, so the handlers subtract 1: row 1
        // is _entries[0].
        _list->rows({this, [this] { return int(_entries.size()); }}, {this, &GangSkillPanel::fillRow});
        _list->onRowTap({this, [this](ListRow& row, Point) {
                             _chosen = std::size_t(row.index()) - 1;
                             refresh();
                         }});
        _root->add<Sprite9>("image/duanzao_ditu.png", Details)->pos(166, 0);
        // Holds just the parts that refresh throws away and showDetails builds again. Whatever
        // must outlive a refresh belongs on _root.
        _in = _root->add<Node>()->pos(166, 0);
        _upgrade = _root->add<Button>(UIUtil::YELLOW_FLOWER, "升级技能")->size(170, 58)->pos(166, -148);
        _upgrade->clickInterval(500)->onTap({this, &GangSkillPanel::upgrade});
    }
    void onChosen(const Data&) override { refresh(); }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangSkillPanel::onGCUpgradeGangSkillRsp, isRegister);
        registerCmd(&GangSkillPanel::onGCPlayerDataUpdata, isRegister);
    }

private:
    void refresh() {
        // The entries must be complete before the list is refreshed, because its callbacks read
        // their number and contents. _chosen is an index and is kept, so the same row stays
        // marked.
        _entries.clear();
        for (const GangSkillConfig* skill : the<GangManager>().getGangSkillCfg()) _entries.push_back(entryOf(*skill));
        _list->refresh();
        _in->removeChildren();
        // With no entry at _chosen, as when there are no skills, the button is hidden. upgrade
        // relies on this, for it uses _chosen without a check.
        _upgrade->visible(_chosen < _entries.size());
        if (_chosen < _entries.size()) showDetails(_entries[_chosen]);
    }

    void fillRow(ListRow& row) {
        const Entry& entry = _entries[std::size_t(row.index()) - 1];
        // Compared with the limit for the next level, so a skill already learned can be locked
        // too. At the highest level the limit is 0 and no lock appears.
        bool isLocked = the<RoleManager>().getLevel() < entry.levelLimit;
        row.removeChildren();
        row.add<Sprite9>(std::size_t(row.index()) - 1 == _chosen ? "#common2plist/cm_but_lan_pressed.png"
                                                                 : "#common2plist/cm_but_lan_normal.png",
                         Row)
            ->anchor(0, 0);
        row.add<Sprite>(entry.icon)->size(64, 64)->pos(48, 44);
        if (isLocked) row.add<Sprite>("image/jineng_suo.png")->pos(48, 44);
        row.add<Label>(entry.name, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(94, isLocked ? 60 : 44);
        row.add<Label>("Lv." + std::to_string(entry.level), 18, COLOR_NEW_5)
            ->anchor(1, .5f)
            ->pos(284, isLocked ? 60 : 44);
        if (isLocked)
            row.add<Label>(std::to_string(entry.levelLimit) + "级开启", 18, COLOR_Q_6)->anchor(0, .5f)->pos(94, 28);
        // Price and merit may be equal. At the highest level the price is 0 and this is true,
        // which is why the red dot also asks for isMax.
        bool isInReach = the<RoleManager>().getProp(RoleProp::gangMoney) >= entry.price;
        UIUtil::updateObjRedWid(&row, !entry.isMax && !isLocked && isInReach); // one of them lights the page's tab
    }

    void showDetails(const Entry& entry) {
        auto& role = the<RoleManager>();
        std::int64_t merit = role.getProp(RoleProp::gangMoney);
        // Only chooses the colour of the price, which therefore also changes when the player's
        // level is too low although the merit would do.
        bool enough = merit >= entry.price && role.getLevel() >= entry.levelLimit;
        _in->add<Sprite>(entry.icon)->size(110, 110)->pos(0, 170);
        _in->add<Label>(entry.name + "  " + std::to_string(entry.level) + "级", 24, COLOR_Q_9)->pos(0, 86);
        _in->add<RichText>(entry.now, 20, COLOR_NEW_12)->anchor(.5f, .5f)->pos(0, 34);
        _in->add<RichText>(entry.next, 20, COLOR_NEW_12)->anchor(.5f, .5f)->pos(0, -6);
        if (!entry.isMax)
            _in->add<RichText>(L("gang_skill_dengjixianzhi",
                                 (enough ? COLOR_NEW_10_STR : COLOR_NEW_14_STR) + std::to_string(entry.price)),
                               20, COLOR_NEW_12)
                ->anchor(.5f, .5f)
                ->pos(0, -86);
        // The button is switched off at the highest level alone. With too little merit it can
        // still be tapped, and upgrade then tells the player what is lacking.
        _upgrade->grey(entry.isMax, true)->touchable(!entry.isMax);
        _in->add<Label>(L("GangMemberModule_dangqianzhangong") + std::to_string(merit), 18, COLOR_NEW_12)
            ->anchor(0, .5f)
            ->pos(-330, -232);
        _in->add<Button>(UIUtil::BLUE, L("GangMemberModule_huodezhangong"), 20)
            ->size(130, 46)
            ->pos(276, -232)
            ->onTap({this, [] { the<ModuleManager>().openOrTell("GangDonate"); }});
    }

    void upgrade() {
        const Entry& entry = _entries[_chosen];
        if (the<RoleManager>().getProp(RoleProp::gangMoney) < entry.price)
            return the<TipsWordManager>().showKey("GangShopBufferPanel_zanGongLack2");
        // The entry isn't changed here: level and price stay as they are until the reply makes
        // refresh read them again.
        request(CGUpgradeGangSkillReq{entry.skillId});
    }

    void onGCUpgradeGangSkillRsp(const GCUpgradeGangSkillRsp&) { refresh(); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
        // Updates without the merit are passed over, since a refresh rebuilds the whole list and
        // the details.
        if (RoleManager::valueIn(update, RoleProp::gangMoney)) refresh();
    }

    std::vector<Entry> _entries;
    std::size_t _chosen = 0;
    ListView* _list;
    Ref<Node> _in;
    Button* _upgrade; // it stays, so that a double tap learns one level
};
ZK_PAGE(GangSkillPanel)

} // namespace zk
