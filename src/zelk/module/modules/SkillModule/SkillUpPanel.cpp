/*
 * Shows the skills as a grid beside the details of the selected one, and sends the request that
 * raises it. The grid is built once in the constructor; after that updatePanel redraws the marks,
 * the button and the details. updateUpPanel works out what stands in the way of a raise and leaves
 * it in members, which onClickSkillUpBtn turns into a jump to another page, a refusal or a
 * request. The server's answer comes back through updateShow, which may move the selection on. A
 * one-key run repeats the press by a named timer until stopOneKey removes it.
 */
#include "module/modules/SkillModule/SkillUpPanel.h"

#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "core/Spending.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/SkillModule/SkillTexts.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace zk {

ZK_PAGE(SkillUpPanel)
ZK_SPENDS(CGUpgradeSkillReq, GCUpgradeSkillRsp)

using namespace Palette;

namespace {

constexpr Size Room{520, 560}, Info{524, 560}, Effect{484, 122};
constexpr float ListX = -270, InfoX = 268, Heading = 40, IconSize = 76;
constexpr int Columns = 3;
constexpr Size Entry{164, 112};
constexpr auto Paper = "#common2plist/tongyong_toudi1.png", Frame = "#main2plist/cm_but_jineng_normal.png";

constexpr int RealmLink = 21004, FlyUpFunc = 380, Success = 2014;
constexpr std::string_view OneKeyTimer = "SkillUpPanel:onClickSkillUpBtn";
// The timer calls onClickSkillUpBtn directly, not through the button, so PressInterval limits the
// player's taps but not a one-key run.
constexpr double OneKeyTime = .4; // seconds
constexpr int PressInterval = 1000;

// Finds a skill of either table, or null when neither has it. Use this where realm skills count
// too; getSkillCfg alone leaves them out.
const SkillConfig* configOf(int skillId) {
    if (const SkillConfig* cfg = the<SkillManager>().getSkillCfg(skillId)) return cfg;
    return the<SkillManager>().getTitleSkillCfg(skillId);
}

} // namespace

SkillUpPanel::SkillUpPanel(Node* container) : BasePage(container) {
    _root->add<Sprite9>(Paper, Room)->pos(ListX, 0);
    _list = _root->add<ScrollView>(Size{Room.width - 16, Room.height - 16})->anchor(.5f, .5f)->pos(ListX, 0);
    _root->add<Sprite9>(Paper, Info)->pos(InfoX, 0);
    auto* setting = _root->add<Button>("image/cm_but_shezhi_normal.png")->scale(.7f)->pos(InfoX + 224, 246);
    setting->name("setting")->onTap({this, [] { the<ModuleManager>().openOrTell("SkillSwitch"); }});
    _root->add<Label>(L("skillUpSetting"), 16, COLOR_NEW_6)->pos(InfoX + 224, 216);
    // The button hangs on _root, not on _info, so it outlives the details that showSkill throws
    // away. updateUpPanel gives it its face.
    _upBtn = _root->add<Button>(UIUtil::YELLOW_FLOWER)->size(170, 58)->pos(InfoX, -240);
    _upBtn->clickInterval(PressInterval)->onTap({this, &SkillUpPanel::onClickSkillUpBtn});
    buildGrid();
}

void SkillUpPanel::registerAll(bool isRegister) {
    registerCmd(&SkillUpPanel::onGCUpgradeSkillRsp, isRegister);
    registerCmd(&SkillUpPanel::onGCItemChangeNotify, isRegister);
    registerCmd(&SkillUpPanel::onGCPlayerDataUpdata, isRegister);
    addEvent(EventName::GUIDE_SKILL_UP_EVENT, &SkillUpPanel::onGuide, isRegister);
}

void SkillUpPanel::load(const Data& loadData) {
    int asked = loadData.as<RoleData>().skillId;
    // The constructor has filled _cells by now, so an id that isn't in the grid falls back to the
    // default. updateShow may still move on from the skill asked for, if it can't be raised and
    // another can.
    _selectedSkillId = _cells.contains(asked) ? asked : the<SkillManager>().getDefaulSkillId();
    BasePage::load(loadData);
    updateShow();
}

void SkillUpPanel::onUnload() {
    // The timer belongs to the scheduler, not to this page, and would go on pressing the button
    // after the page is unloaded.
    stopOneKey();
    BasePage::onUnload();
}

// ---- the skills

void SkillUpPanel::buildGrid() {
    // top is the height at which the next group starts. It begins at 0 and falls, as the content
    // extends downwards, and addGroup moves it past what it has added.
    auto& skills = the<SkillManager>();
    float top = 0;
    auto shown = skills.getShowSkillCfg();
    for (int type : {GameDef::SKILL_CAREER_TYPE, GameDef::SKILL_ANGER_TYPE, GameDef::SKILL_ARTIFACTS_TYPE,
                     GameDef::SKILL_UNACT_TYPE}) {
        std::vector<int> ids;
        for (const SkillConfig* cfg : shown[type]) ids.push_back(cfg->skillId);
        // Taken before addGroup moves top, and negated because scrolling counts downwards from 0.
        // If a single group of 4 skills came before, top is -(40 + 2 * 112) = -264 and _passiveTop
        // is 264.
        if (type == GameDef::SKILL_UNACT_TYPE) _passiveTop = -top;
        if (!ids.empty()) addGroup(type, ids, top);
    }
    std::vector<int> realms;
    for (const TitleSkillConfig* cfg : skills.getTitleSkillCfgList()) realms.push_back(cfg->skillId);
    addGroup(GameDef::SKILL_TITLE_TYPE, realms, top);
}

void SkillUpPanel::addGroup(int skillType, const std::vector<int>& skillIds, float& top) {
    Node* list = _list->content();
    list->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(_list->width() / 2, top - 20);
    list->add<Label>(SkillTexts::getSkillTypeName(skillType), 18, COLOR_NEW_6)->pos(_list->width() / 2, top - 20);
    top -= Heading;
    for (int i = 0; i < int(skillIds.size()); ++i) {
        int id = skillIds[std::size_t(i)];
        // Fills the rows from the left: i = 4 lands in column 1 of row 1, at x = 164 + 6 = 170 and
        // 112 below the first row.
        auto* place =
            list->add<Node>()->pos(float(i % Columns) * Entry.width + 6, top - float(i / Columns) * Entry.height);
        auto* cell =
            place->add<Button>(ButtonImages{Frame})->size(IconSize, IconSize)->pos(Entry.width / 2, -IconSize / 2);
        // The cell lets touches through, so that the list can still be dragged by a finger that
        // starts on a skill.
        cell->name("skill" + std::to_string(id))->swallow(false);
        cell->onTap({this, [this, id] { select(id); }});
        cell->add<Sprite>(the<SkillManager>().getSkillIconBySkillId(id))
            ->size(IconSize - 14, IconSize - 14)
            ->pos(IconSize / 2, IconSize / 2)
            ->name("icon");
        // The label is added to place, beside the button, so greying the icon leaves the name as
        // it is.
        place->add<Label>(SkillTexts::getSkillName(id), 16, COLOR_NEW_5)->pos(Entry.width / 2, -IconSize - 12);
        _cells[id] = cell;
    }
    // Rounds up to whole rows: 7 skills take (7 + 2) / 3 = 3 rows, 6 take 2, and an empty group
    // takes none.
    top -= float((int(skillIds.size()) + Columns - 1) / Columns) * Entry.height;
}

void SkillUpPanel::select(int skillId) {
    if (skillId == _selectedSkillId) return;
    _selectedSkillId = skillId;
    // Doesn't scroll, since the player has just tapped the cell and the list should not jump away
    // under his finger.
    updatePanel(false);
}

void SkillUpPanel::updateShow() {
    auto& skills = the<SkillManager>();
    // A one-key run stays with its skill to the end. Otherwise the selection moves on, but only if
    // the present skill can't be raised and checkCanSkillUp names one that can (0 for none).
    if (!_isOneKeyUping) {
        int possible = skills.checkCanSkillUp();
        if (possible && !skills.checkSkillIdCanSkillUp(_selectedSkillId)) _selectedSkillId = possible;
    }
    updatePanel(true);
}

void SkillUpPanel::updatePanel(bool scrolls) {
    updateGrid();
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(_selectedSkillId);
    // Only passive skills move the list. getSkillCfg gives null for a realm skill, which therefore
    // leaves it where it is.
    if (scrolls && cfg && cfg->skillType == GameDef::SKILL_UNACT_TYPE) _list->scroll({0, _passiveTop})->clampScroll();
    updateUpPanel();
    showSkill();
}

void SkillUpPanel::updateGrid() {
    auto& skills = the<SkillManager>();
    // The mark is a child of the cell selected before, so it has to go before another cell gets
    // one.
    if (_mark) _mark->remove();
    for (const auto& [id, cell] : _cells) {
        // Finds the sprite by the name that addGroup gave it. Grey means level 0, a skill not yet
        // learned.
        cell->child("icon")->grey(SkillTexts::getLevel(id) == 0);
        if (id == _selectedSkillId)
            _mark = cell->add<Sprite>("image/jineng_xuanzhong.png")
                        ->size(IconSize + 8, IconSize + 8)
                        ->pos(IconSize / 2, IconSize / 2);
        UIUtil::updateObjRedWid(cell, skills.checkSkillIdCanSkillUp(id), {}, true);
    }
}

// ---- the selected one

void SkillUpPanel::updateUpPanel() {
    // Works out afresh whether the selected skill can be raised. Everything is reset first because
    // the early returns below would otherwise leave the reasons of the previous skill standing.
    auto& skills = the<SkillManager>();
    const SkillConfig* cfg = configOf(_selectedSkillId);
    _isMaxLevel = _isNoFly = _bookNotEnough = false;
    _missingLevel = 0;
    _bookCfg = nullptr;
    _upBtn->visible(false)->grey(false, true);
    if (!cfg) return;
    // A realm skill isn't raised here; its button only leads to where it is won.
    if (skills.isTitleSkill(_selectedSkillId)) {
        _upBtn->visible(true)->face("word/chenhao_zi_huodejingjie.png");
        return;
    }
    // Skills of the remaining types keep the button hidden, as only passive ones are raised by
    // hand.
    if (cfg->skillType != GameDef::SKILL_UNACT_TYPE) return;
    int level = skills.getSkillLevel(_selectedSkillId), next = level + 1;
    if (int most = skills.getSkillMaxLevel(_selectedSkillId); most < next) {
        _isMaxLevel = true;
        // Being at the cap has two meanings. With maxLevel 10, a player at 10 of 10 can fly up for
        // more and gets a button for that; at 15 of 15 only _isMaxLevel is set and the button
        // stays hidden.
        _isNoFly = level == cfg->maxLevel;
        if (_isNoFly) _upBtn->visible(true)->face("word/feisheng_zi_qianwangfeisheng.png");
        return;
    }
    _upBtn->visible(true)->face(level ? "word/zhujiemian_zi_shengji.png" : "word/jineng_zi_jihuo.png");
    _upBtn->grey(!skills.checkSkillIdCanSkillUp(_selectedSkillId), true);
    // The tables are keyed by the level to be reached. A level without a row in one of them
    // doesn't ask for that condition.
    if (auto cost = cfg->item1.find(next); cost != cfg->item1.end()) {
        _bookCfg = the<BagManager>().getItemCfg(cost->second.itemId);
        // True only when _bookCfg is set, which lets onClickSkillUpBtn read the item's name and
        // quality without a check of its own.
        _bookNotEnough = _bookCfg && the<BagManager>().getItemCount(cost->second.itemId) < cost->second.count;
    }
    // The level and the transfers share one number, transfers * 10000 + level: 20150 asks for
    // level 150 after 2 transfers. _missingLevel keeps it packed, and 0 means that nothing is
    // lacking.
    if (auto needed = cfg->level.find(next); needed != cfg->level.end())
        if (!the<RoleManager>().isLevelEnough(needed->second % 10000, needed->second / 10000))
            _missingLevel = needed->second;
}

void SkillUpPanel::showSkill() {
    // The details are rebuilt whole, which also loses how far their texts were scrolled. onChange
    // avoids calling this without need for that reason.
    if (_info) _info->remove();
    _info = _root->add<Node>()->pos(InfoX, 0);
    // addEffect dereferences the config without a check and relies on this return.
    if (!configOf(_selectedSkillId)) return;
    _info->add<Sprite>(Frame)->size(92, 92)->pos(-200, 214);
    _info->add<Sprite>(the<SkillManager>().getSkillIconBySkillId(_selectedSkillId))->size(76, 76)->pos(-200, 214);
    _info->add<Label>(SkillTexts::getSkillName(_selectedSkillId), 24, COLOR_NEW_6)->anchor(0, .5f)->pos(-140, 246);
    auto* about = _info->add<RichText>("", 20, COLOR_NEW_5)->set(SkillTexts::getSkillDesceTb(_selectedSkillId));
    about->wrap(380)->lineSpacing(4)->anchor(0, 1)->pos(-140, 224);
    about->onLink({this, &SkillUpPanel::onClickedDesc});
    int level = SkillTexts::getLevel(_selectedSkillId);
    // At level 0 the first box tells how to win the skill and the second shows level 1. At the
    // highest level the second box gets level + 1, which addEffect recognises as beyond the
    // maximum.
    addEffect("当前效果", 112, level);
    addEffect("下一级效果", -50, level + 1);
}

// The effect of a level: what it does, and what it is worth in combat power.
void SkillUpPanel::addEffect(std::string_view title, float y, int level) {
    _info->add<Label>(title, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(-Effect.width / 2, y);
    _info->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Effect)->pos(0, y - 16 - Effect.height / 2);
    auto* list = _info->add<ScrollView>(Size{Effect.width - 24, Effect.height - 16})->anchor(.5f, .5f);
    list->pos(0, y - 16 - Effect.height / 2);
    Node* content = list->content();
    float middle = list->width() / 2;
    const SkillConfig* cfg = configOf(_selectedSkillId);
    if (level == 0) {
        content->add<Sprite>("word/jineng_zi_shangweijihuo.png")->pos(middle, -30);
        content->add<RichText>("", 18, COLOR_NEW_5)
            ->set(SkillTexts::getSkillSourceTb(*cfg))
            ->anchor(.5f, 1)
            ->pos(middle, -56)
            ->onLink({this, [](const LinkEvent& event) { gotoSource(event); }});
        return;
    }
    if (level > SkillTexts::getMaxLevel(_selectedSkillId)) {
        content->add<Sprite>("word/jineng_zi_yidazuigaoji.png")->pos(middle, -44);
        return;
    }
    auto [text, attrs] = the<SkillManager>().getSkillDescStr(_selectedSkillId, level);
    // The attributes go on one line under the description: a line break before the first, three
    // spaces between the others.
    for (std::size_t i = 0; i < attrs.size(); ++i)
        text += (i ? "   " : "\n") + std::string(COLOR_Q_3_STR) + GameUtil::getPropAdd(attrs[i]);
    auto* words = content->add<RichText>(text, 20)->wrap(list->width())->lineSpacing(4)->anchor(0, 1);
    if (attrs.empty()) return;
    // The text hangs from y = 0, so its lower edge is at minus its height, known only once it is
    // wrapped. A text 80 high puts the combat power at -100.
    float line = -words->height() - 20;
    content->add<Sprite>("image/zhuanzhi_biaotidi.png")->anchor(0, .5f)->pos(-8, line);
    content->add<Sprite>("word/chenhao_zhanli.png")->anchor(0, .5f)->pos(20, line);
    auto* power = content->add<Node>();
    GameUtil::numToPic(power, int(std::ceil(GameUtil::getPowerByAttr(attrs))), NumCol::ZHANLI_RW);
    power->anchor(0, .5f)->pos(72, line);
}

// Splits targets of the form "itemId|123" or "linkId|123", as getSkillDesceTb writes them. An item
// opens its tips and the page stays; a link leads elsewhere and closes the character screen.
// Targets without a bar are ignored.
void SkillUpPanel::onClickedDesc(const LinkEvent& event) {
    std::size_t bar = event.target.find('|');
    if (bar == std::string::npos) return;
    std::string_view kind = std::string_view(event.target).substr(0, bar);
    std::uint32_t id = 0;
    std::from_chars(event.target.data() + bar + 1, event.target.data() + event.target.size(), id);
    if (kind == "itemId") GameUtil::clickItemDataHandler(new ItemData(id));
    if (kind != "linkId") return;
    the<LinkManager>().gotoLink(int(id));
    the<ModuleManager>().close(RoleData::key);
}

// The targets of getSkillSourceTb carry no kind in front, so they go to the LinkManager as they
// are.
void SkillUpPanel::gotoSource(const LinkEvent& event) { the<LinkManager>().gotoLink(event.target); }

// ---- raising it

void SkillUpPanel::onClickSkillUpBtn() {
    updateUpPanel(); // he may have risen meanwhile
    if (the<SkillManager>().isTitleSkill(_selectedSkillId)) {
        the<LinkManager>().gotoLink(RealmLink);
        return the<ModuleManager>().close(RoleData::key);
    }
    // Comes before the check of _isMaxLevel, which is set as well in this case and would refuse
    // the press. The screen closes only if the other page has really opened.
    if (_isNoFly) {
        if (the<FuncManager>().checkLevelAndShowError(FlyUpFunc) && the<ModuleManager>().openOrTell("FlyUp"))
            the<ModuleManager>().close(RoleData::key);
        return;
    }
    // Sent before the refusals, so listeners hear of a press even if nothing is raised by it.
    // Presses that lead to another page have returned already.
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("skillUpBtn"));
    // Only the first obstacle is told: the cap, then the player's level, then the material.
    if (_isMaxLevel) return refuse(L("skillUpAlreadyMaxLv"));
    if (_missingLevel) return refuse(L("skillUpRoleLvNotEoungh") + "，需达到" + RoleManager::levelText(_missingLevel));
    if (_bookNotEnough)
        return refuse(GameUtil::getQualityRGBString(_bookCfg->quality) + _bookCfg->name + L("skillUpMateNotEnough"));
    // Nothing changes on the page yet; the new level shows when onGCUpgradeSkillRsp has the
    // answer.
    request(CGUpgradeSkillReq{_selectedSkillId});
}

void SkillUpPanel::refuse(std::string_view why) {
    // The tip has to come before stopOneKey, which clears _noShowTips. The other way round, a
    // silent run would end with a message.
    if (!_noShowTips) the<TipsWordManager>().showWord(why);
    stopOneKey();
}

void SkillUpPanel::onGCUpgradeSkillRsp(const GCUpgradeSkillRsp& answer) {
    // Level 1 means that the skill was just learned. The name comes from the answer, as the player
    // may have selected another skill since he asked.
    if (!_noShowTips)
        the<TipsWordManager>().showWord(SkillTexts::getSkillName(answer.skillId) +
                                        L(answer.level == 1 ? "skillUpStudySuccess" : "skillUpSkillUpSuccess"));
    the<AudioManager>().playAudio(Success);
    updateShow();
}

// The text stays as it is read, unless it tells of something that he has now.
void SkillUpPanel::onChange() {
    auto lacks = [this] { return std::pair(_bookNotEnough, _missingLevel); };
    // Copied before updateUpPanel overwrites both members. If 3 books are needed and the count
    // goes from 2 to 3, _bookNotEnough flips and the details are redrawn; going from 3 to 4
    // changes nothing and leaves them alone.
    auto before = lacks();
    updateGrid();
    updateUpPanel();
    if (lacks() != before) showSkill();
}

void SkillUpPanel::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // Other changes to the player's data are passed over, since of these only his level counts for
    // a raise.
    if (RoleManager::valueIn(changes, RoleProp::level)) onChange();
}

void SkillUpPanel::onGuide() {
    // Set before the run starts, because its first press follows at once and may already be
    // refused.
    setNoShowTips(true);
    onOneKeySkillUpBtn();
}

void SkillUpPanel::onOneKeySkillUpBtn() {
    _isOneKeyUping = true;
    // The timer is added before the first press. If that press is refused, stopOneKey must find
    // the timer there to remove it; added afterwards, it would keep running.
    the<SchedulerCaller>().addCaller(OneKeyTimer, {this, &SkillUpPanel::onClickSkillUpBtn}, 0, OneKeyTime);
    onClickSkillUpBtn();
}

void SkillUpPanel::stopOneKey() {
    // Clears the silence along with the run, so the player's own next press gives messages again.
    // Each refusal comes through here, whether or not a run is under way.
    _noShowTips = _isOneKeyUping = false;
    the<SchedulerCaller>().removeCaller(OneKeyTimer);
}

} // namespace zk
