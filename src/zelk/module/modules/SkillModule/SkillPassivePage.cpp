/*
 * Lists the skills of the player's career and of one skill type, describes the selected one and,
 * if the page has a bar, lets him rearrange it. load() copies the bar into _use, builds the list
 * and selects its first skill; select() then redraws the mark, the description and the bar.
 * Changes to the bar go through put(), which writes to _use and to SkillManager alike, and
 * onUnload() has them saved. _places tells whether the next tap on the bar places the selected
 * skill or just selects the one that is there.
 */
#include "module/modules/SkillModule/SkillPassivePage.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>

namespace zk {

ZK_PAGE(ActiveSkillPage)
ZK_PAGE(PassiveSkillPage)

using namespace Palette;

namespace {

constexpr Size Room{560, 560}, Info{484, 560}, EntrySize{270, 80}, Icon{62, 62};
constexpr float ListX = -250, InfoX = 288, BarHeight = 128, Heading = 40;
constexpr int TreasurePosition = 11, RagePosition = 12, LastOnBar = 10;
constexpr auto Paper = "#common2plist/tongyong_toudi1.png", Frame = "#main2plist/cm_but_jineng_normal.png";

// Positions for which showSkill() offers the box for automatic casting, provided that the player
// has the skill.
bool canCastAlone(int position) {
    return (position >= 2 && position <= 5) || position == TreasurePosition || position == RagePosition;
}

Sprite* addIcon(Node* to, int skillId, Point at) {
    return to->add<Sprite>(the<SkillManager>().getSkillIconBySkillId(skillId))->size(Icon)->pos(at);
}

} // namespace

SkillPassivePage::SkillPassivePage(Node* container, int skillType, bool hasBar)
    : BasePage(container), _skillType(skillType), _hasBar(hasBar) {
    // With a bar the list is 560 - 128 - 8 = 424 high and moves up by 68, so its top edge stays at
    // 280 and a gap of 8 is left above the bar.
    float height = hasBar ? Room.height - BarHeight - 8 : Room.height, y = (Room.height - height) / 2;
    _root->add<Sprite9>(Paper, Size{Room.width, height})->pos(ListX, y);
    _list = _root->add<ScrollView>(Size{Room.width - 12, height - 16})->anchor(.5f, .5f)->pos(ListX, y);
    _root->add<Sprite9>("image/duanzao_ditu.png", Info)->pos(InfoX, 0);
}

void SkillPassivePage::load(const Data& loadData) {
    BasePage::load(loadData);
    _places = true;
    // The bar has to be read before select(), which draws it from _use.
    for (int place = 1; place <= int(_use.size()); ++place) _use[std::size_t(place) - 1] = barSkill(place);
    buildList();
    select(_selected);
    // showSkill() updates the red marks only for skills with a raise button, so the list needs
    // this call of its own.
    showRed();
}

// What was moved on the bar goes to the server when the screen closes.
void SkillPassivePage::onUnload() {
    the<SkillManager>().saveChangeToServer();
    BasePage::onUnload();
}

// ---- the list

SkillPassivePage::Entry SkillPassivePage::entryOf(const std::vector<int>& chain) const {
    // Searches the chain from its end for a skill that the player has: with {101, 102, 103} and
    // the first two learned, the entry is 102 and open. If he has none, the first of the chain is
    // shown as closed. An empty chain, or a first skill without config, gives skill id 0, which
    // buildList() leaves out.
    auto& skills = the<SkillManager>();
    for (auto id = chain.rbegin(); id != chain.rend(); ++id) {
        const SkillConfig* cfg = skills.getSkillCfg(*id);
        const PlayerSkill* treasure = skills.getLingBaoSkill();
        // At the treasure position the skill of the treasure that he has stands in for the one in
        // the table.
        int shown = cfg && cfg->position == TreasurePosition && treasure ? treasure->skillType : *id;
        if (skills.getSkillGetted(shown)) return {shown, true};
    }
    return chain.empty() || !skills.getSkillCfg(chain.front()) ? Entry{} : Entry{chain.front(), false};
}

void SkillPassivePage::buildList() {
    Node* list = _list->content();
    list->removeChildren();
    // The buttons and the mark were children of the list that has just been emptied, so nothing
    // may refer to them any longer.
    _buttons.clear();
    _mark = {};
    _selected = 0;
    float top = 0;
    for (const auto& [key, group] : require<SkillGroupConfig>()) {
        if (group.type1 != the<RoleManager>().getProp(RoleProp::career) || group.type2 != _skillType) continue;
        list->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(Room.width / 2, top - 20);
        list->add<Label>(group.name, 18, COLOR_NEW_6)->pos(Room.width / 2, top - 20);
        top -= Heading;
        int place = 0;
        for (const std::vector<int>& chain : group.skillList) {
            Entry entry = entryOf(chain);
            if (!entry.skillId) continue;
            if (!_selected) _selected = entry.skillId;
            // Two entries to a row: place 3 is at x 270, and 3 / 2 + 1 = 2 rows of 80 below the
            // heading.
            addEntry(list, entry, {float(place % 2) * EntrySize.width, top - float(place / 2 + 1) * EntrySize.height});
            ++place;
        }
        // Rounds up to whole rows, so 3 entries move the next group down by 160.
        top -= float((place + 1) / 2) * EntrySize.height;
    }
}

void SkillPassivePage::addEntry(Node* list, const Entry& entry, Point at) {
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(entry.skillId);
    auto* place = list->add<Node>()->pos(at);
    auto* button = place->add<Button>(ButtonImages{Frame})->size(76, 76)->pos(44, 40);
    button->swallow(false);
    // The id is copied into the callback, because entry is gone once the list is built.
    button->name("skill" + std::to_string(entry.skillId))->onTap({this, [this, id = entry.skillId] { onSkill(id); }});
    addIcon(button, entry.skillId, {38, 38})->grey(!entry.isOpen);
    if (!entry.isOpen) button->add<Sprite>("#main2plist/xinshouyindao_jinengsuo.png")->size(76, 76)->pos(38, 38);
    if (cfg && cfg->position == TreasurePosition) button->add<Sprite>("word/jineng_miyi.png")->pos(38, 8);
    if (cfg && cfg->position == RagePosition) button->add<Sprite>("word/jineng_jueji.png")->pos(38, 8);
    place->add<Label>(cfg ? cfg->name : "", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(92, 52);
    bool canRise = the<SkillManager>().checkSkillIdCanSkillUp(entry.skillId);
    // Only closed skills show this text, coloured by whether they could be learned now.
    place->add<Label>(entry.isOpen || !cfg ? "" : cfg->describe3, 16, canRise ? COLOR_Q_3 : COLOR_Q_6)
        ->anchor(0, .5f)
        ->pos(92, 26);
    _buttons[entry.skillId] = button;
}

void SkillPassivePage::onSkill(int skillId) {
    // A skill that is not learned brings a hint but is selected all the same, so that its
    // description can be read. Tapping the list also lets the next tap on the bar place the skill.
    if (!the<SkillManager>().getSkill(skillId)) the<TipsWordManager>().showKey("skill_jinengweikaiqi2");
    _places = true;
    select(skillId);
}

void SkillPassivePage::select(int skillId) {
    _selected = skillId;
    if (_mark) _mark->remove();
    if (auto button = _buttons.find(skillId); button != _buttons.end())
        _mark = button->second->add<Sprite>("image/jineng_xuanzhong.png")->size(84, 84)->pos(38, 38);
    showSkill();
    // The bar marks the selected skill too, so it is drawn again with each selection.
    if (_hasBar) buildBar();
}

// ---- what it does

void SkillPassivePage::showSkill() {
    if (_info) _info->remove();
    _info = _root->add<Node>()->pos(InfoX, 0);
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(_selected);
    if (!cfg) return;
    _info->add<Sprite>(Frame)->size(96, 96)->pos(-170, 210);
    addIcon(_info.get(), _selected, {-170, 210})->size(78, 78);
    _info->add<Label>(cfg->name, 24, COLOR_Q_9)->anchor(0, .5f)->pos(-106, 232);
    // The config holds milliseconds: 1500 is shown as 1.5.
    std::string cooldown = format("%.1f", double(cfg->cooldownTime) / 1000) + L("common_miao");
    _info->add<Label>("冷却：" + cooldown, 18, COLOR_NEW_12)->anchor(0, .5f)->pos(-106, 196);
    const PlayerSkill* own = the<SkillManager>().getSkill(_selected);
    if (own && canCastAlone(cfg->position)) {
        auto onChange = [id = _selected](bool on, CheckBox*) { the<SkillManager>().setChangeAutoState(id, on); };
        auto* box = _info->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                         "#common2plist/tongyong_gouxuan.png", L("skill_zidongshifang"), 18.f);
        box->labelColor(COLOR_NEW_12)
            ->selected(the<SkillManager>().castsAlone(_selected))
            ->onChange({this, onChange})
            ->pos(100, 196);
    }
    _info->add<Label>(L("skill_xiaoguo"), 20, COLOR_Q_9)->anchor(0, .5f)->pos(-220, 136);
    auto* words = _info->add<ScrollView>(Size{440, 310})->anchor(.5f, .5f)->pos(0, -43);
    std::string text = cfg->describe + (cfg->describe2.empty() ? "" : "\n\n" + cfg->describe2);
    words->content()->add<RichText>(text, 20, COLOR_NEW_12)->wrap(440)->lineSpacing(6)->anchor(0, 1);
    // Skills of other types end here, without a button for learning or raising.
    if (cfg->skillType != GameDef::SKILL_UNACT_TYPE) return;
    auto* raise = _info->add<Button>(UIUtil::YELLOW_FLOWER, own ? "升级" : "学习")->size(170, 58)->pos(0, -236);
    // showRed() finds the button by this name, so the two must agree.
    raise->onTap({this, &SkillPassivePage::onRaise})->name("raise");
    showRed();
}

void SkillPassivePage::showRed() {
    auto canRise = [](int skillId) { return the<SkillManager>().checkSkillIdCanSkillUp(skillId); };
    for (const auto& [id, button] : _buttons) UIUtil::updateObjRedWid(button, canRise(id));
    if (Node* raise = _info ? _info->child("raise") : nullptr) UIUtil::updateObjRedWid(raise, canRise(_selected));
}

// Skills are learned and raised on the character screen, which may be open below this one.
void SkillPassivePage::onRaise() {
    auto& modules = the<ModuleManager>();
    Data raise(RoleData{.openPage = GameDef::ROLE_PAGE_SKILL, .skillId = _selected});
    // The skill screens close only after the character screen has opened; if that fails, the
    // player stays where he is.
    if (!modules.open(RoleData::key, raise, true)) return;
    for (std::string_view screen : {"Skill", "SkillSwitch"}) modules.close(screen);
}

// ---- the bar

int SkillPassivePage::barSkill(int place) {
    // The bar leaves out slot 0: place 1 is slots[1], and its function is looked up with 2. A
    // place that is empty or not open yet yields 0, which buildBar() draws as a lock and onBar()
    // ignores.
    auto slots = the<SkillManager>().getBattleSkill();
    bool isOpen = the<FuncManager>().getFuncState(the<SkillManager>().getSkillFunc(place + 1));
    const PlayerSkill* skill = place < int(slots.size()) ? slots[std::size_t(place)] : nullptr;
    return skill && isOpen ? skill->skillType : 0;
}

void SkillPassivePage::buildBar() {
    if (_bar) _bar->remove();
    _bar = _root->add<Node>()->pos(ListX, -(Room.height - BarHeight) / 2);
    _bar->add<Sprite9>("image/duanzao_ditu.png", Size{Room.width, BarHeight});
    _bar->add<Sprite>("word/jineng_jinenglan.png")->pos(-224, 48);
    _bar->add<Label>(L("skill_jinengshunxu"), 16, COLOR_Q_9)->pos(0, 48);
    for (int place = 1; place <= int(_use.size()); ++place) {
        int skillId = _use[std::size_t(place) - 1];
        auto* button = _bar->add<Button>(ButtonImages{Frame})->size(76, 76)->pos(-220 + 88 * float(place - 1), -8);
        button->name("SkillItem" + std::to_string(place + 1))->onTap({this, [this, place] { onBar(place); }});
        if (skillId) addIcon(button, skillId, {38, 38});
        else button->add<Sprite>("image/jineng_suo.png")->pos(38, 38);
        if (skillId && skillId == _selected)
            button->add<Sprite>("image/jineng_xuanzhong.png")->size(84, 84)->pos(38, 38);
    }
}

// The first tap after choosing in the list, or after loading, places the selected skill. It uses
// up _places even if the skill is refused, and later taps only select what is on the bar. Skills
// at position 1 or beyond 10, and those not learned, cannot be placed.
void SkillPassivePage::onBar(int place) {
    int there = _use[std::size_t(place) - 1];
    if (!there || there == _selected) return;
    if (!std::exchange(_places, false)) return select(there);
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(_selected);
    if (!cfg || cfg->position == 1 || cfg->position > LastOnBar)
        return the<TipsWordManager>().showKey("skill_bunengtihuan");
    if (!the<SkillManager>().getSkill(_selected)) return the<TipsWordManager>().showKey("skill_jinengweikaiqi");
    // Two that both are on the bar change places.
    if (auto own = std::ranges::find(_use, _selected); own != _use.end()) put(int(own - _use.begin()) + 1, there);
    put(place, _selected);
    buildBar();
}

// Places count from 1, the array from 0. Both copies change together, so the bar on screen matches
// what will be saved.
void SkillPassivePage::put(int place, int skillId) {
    _use[std::size_t(place) - 1] = skillId;
    the<SkillManager>().setChangeUseList(place, skillId);
}

} // namespace zk
