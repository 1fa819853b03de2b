/*
 * Shows one growth system as a set of pages, a form to a page, with skills, equipment and pills
 * around them. setType() only stores the type; setSpineShow() then turns the level table into
 * _levels, where entry n - 1 is the level on which the form of page n begins. Filling pages,
 * wearing a form and telling a preview all read that list. Turning a page runs page(), which makes
 * the nearby models and refreshes pills and wear sign. The show methods draw whatever the managers
 * hold when they are called, so they have to be called again after a change.
 */
#include "module/modules/PartnerModule/growthUp/BaseViewPanel.h"

#include "core/Language.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "loaddata/Partner.h"
#include "module/ModuleManager.h"
#include "module/common/looks/GrowthButtons.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/SkinManager.h"
#include "state/people/ChildManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Pager{440, 330};
constexpr float PagerY = 100, FootY = -84, ArrowX = 196, ArrowY = 60;
constexpr float EquipX = -278, PillX = 278, BarTop = 150, BarStep = 84;
constexpr float SkillY = -138, SkillStep = 74;
constexpr std::size_t MostSkills = 5;
constexpr Color Edge{20, 30, 38, 255};

GrowthSystemManager& manager() { return the<GrowthSystemManager>(); }

// The wear sign's two words, one to offer the form and one for when it is on. Mounts are ridden
// and pets sent to fight; other types are worn.
struct Words {
    std::string_view wear, worn;
};
Words wordsOf(int type) {
    if (type == GrowthSystemType::E_MOUNT) return {"骑乘", "已骑乘"};
    if (type == GrowthSystemType::E_PET) return {"出战", "已出战"};
    return {"佩戴", "已佩戴"};
}

} // namespace

BaseViewPanel::BaseViewPanel(bool isOther) : _isOther(isOther) {
    add<Sprite9>("image/qichong_diban.png", Frame);
    addGallery();
    addBars();
}

// The preview word and the wear sign share one spot, and updateChangeBtn() shows at most one of
// them. The taps read _type when they fire, so one set of nodes serves whichever type setType()
// stored last.
void BaseViewPanel::addGallery() {
    _pedestal = add<Sprite>()->pos(0, FootY);
    _pages = add<PageView>(Pager)->onPageChange({this, &BaseViewPanel::page})->pos(0, PagerY);
    auto arrow = [this](float x, int way) {
        auto* made = add<Button>("#common2plist/tongyong_jiantou.png")->pos(x, ArrowY);
        made->onTap({this, [this, way] { _pages->turn(way); }});
        return made;
    };
    _previous = arrow(-ArrowX, -1);
    _next = arrow(ArrowX, 1);
    _next->scaleX(-1);
    _preview = add<Sprite>("word/xiulian_xiajieyulan.png")->pos(0, FootY + 12);
    _wear = add<growth::WearSign>()->onWear({this, &BaseViewPanel::wear})->pos(0, FootY + 12);
    _wear->visible(false);
    _looks = NodeUtil::newHuanXing(this)->pos(EquipX + 10, 246);
    _looks->onTap({this, [this] { the<ModuleManager>().openOrTell(SkinData{_type}); }});
    // At 150 - 2 * 84 = -18 it comes third in the column that the two pills begin at 150 and 66.
    _practice =
        add<Button>(UIUtil::SMALL_BLUE, L("growth_practice"), 18.f)->size(76, 42)->pos(PillX, BarTop - 2 * BarStep);
    _hide = NodeUtil::newHidetn(this)->onChange({this, &BaseViewPanel::onClickHideSpine})->pos(-304, 206);
    _hide->label()->text("隐藏神兵形象");
}

void BaseViewPanel::addBars() {
    _equips = add<Node>()->pos(EquipX, BarTop);
    for (int slot = 1; slot <= Slots; ++slot) {
        auto* cell = _equips->add<ItemCell>()->anchor(.5f, .5f)->scale(.9f)->pos(0, -BarStep * float(slot - 1));
        cell->onTap({this, [this, slot] { openEquipTips(slot); }});
        _cells[std::size_t(slot - 1)] = cell;
    }
    _welfare = add<Node>()->pos(EquipX, BarTop);
    _welfare->add<Sprite>("word/zinv_zi_peioufuli.png")->scale(.7f)->pos(20, 56);
    _welfareCell = _welfare->add<ItemCell>()->anchor(.5f, .5f)->scale(.9f);
    // pills() gives an array of two whatever the type, with blank entries if there is no row, so
    // its size can be taken before a type has been set.
    for (std::size_t i = 0; i < pills().size(); ++i) {
        auto* pill = growth::addIconButton(this, {PillX, BarTop - BarStep * float(i)});
        // showGrowUp() finds both labels by their names.
        pill->add<Label>("", 16, COLOR_NEW_10)->outline(Edge)->anchor(1, 0)->pos(60, 2)->z(1)->name("count");
        pill->add<Label>("", 16, COLOR_NEW_12)->outline(Edge)->anchor(0, 1)->pos(8, 60)->z(1)->name("held");
        pill->onTap({this, [this, i] { openDanIdex(i); }});
        _pills.push_back(pill);
    }
    for (std::size_t i = 0; i < MostSkills; ++i) {
        // (i - 2) * 74 puts the five at -148, -74, 0, 74 and 148. The 2 is the middle index of
        // MostSkills, so the two numbers have to change together.
        auto* skill = growth::addIconButton(this, {(float(i) - 2) * SkillStep, SkillY});
        skill->add<Label>("", 16, COLOR_NEW_12)->outline(Edge)->anchor(1, 0)->pos(60, 2)->z(1)->name("level");
        skill->touchable(!_isOther)->onTap({this, [this, i] { openSkillTips(i); }});
        _skills.push_back(skill);
    }
}

// Without a record in the manager a shared default one stands in, so callers read levels and maps
// without a null check.
const GrowthData& BaseViewPanel::data() const {
    static const GrowthData none;
    const GrowthData* data = _isOther ? manager().getOtherGrowthData(_type) : manager().getGrowthData(_type);
    return data ? *data : none;
}

// ---- its forms

void BaseViewPanel::setSpineShow() {
    // The old models go while their pages still stand, and _models is emptied so that fill()
    // doesn't take a new page for one that already has its model.
    disposeModels();
    _pages->removePages();
    _levels.clear();
    int shown = std::max(1, data().wearLevel), worn = 1;
    std::string last;
    // A level opens a page when its model differs from that of the level before. The walk ends
    // with the table or with the first form that begins above the present level, which is the
    // preview. Say forms begin at 1, 11 and 21, the level is 14 and the worn level 11: _levels
    // becomes {1, 11, 21} and worn stays 2, since 21 is above 11. For another player only the row
    // of the worn level is taken.
    for (int at = _isOther ? shown : 1; const GrowthConfig* row = manager().getCfg(_type, at); ++at) {
        std::string model = growth::formOf(*row).spineName;
        if (std::exchange(last, model) != model || _levels.empty()) _levels.push_back(at);
        if (at <= shown) worn = int(_levels.size());
        if (_isOther || _levels.back() > data().level) break;
    }
    for (std::size_t i = 0; i < _levels.size(); ++i) _pages->addPage((new Node)->size(Pager)->anchor(.5f, .5f));
    bool isChild = _type == GrowthSystemType::E_CHILD_ADWANCE;
    _pedestal->picture(isChild ? "image/zinv_dizuo.png" : "image/qichong_dizuo.png");
    // page() reads _worn through updateChangeBtn(), so it is set before the turn.
    _worn = worn;
    _pages->turnTo(worn, false);
    updateViewBtn();
}

BaseViewPanel* BaseViewPanel::onPractice(Callback<void()> handler) {
    _practice->onTap({this, [handler] { handler(); }});
    return this;
}

// Refreshes the buttons without rebuilding the pages, so the page in sight stays. The box says
// "hidden" while showFlag says "shown", hence the negation.
void BaseViewPanel::updateViewBtn() {
    _hide->visible(!_isOther && _type == GrowthSystemType::E_SHEN_BING)->selected(!data().showFlag);
    updateChangeBtn();
    _looks->visible(!_isOther && the<ChangeSkinManager>().getMaxCount(_type));
    _practice->visible(!_isOther && data().level > 0 && the<FuncManager>().getFuncState(growthPracticeFunc(_type)));
    UIUtil::updateObjRedWid(_looks, the<RedPointManager>().getRedState(SkinManager::redId(_type)));
    UIUtil::updateObjRedWid(_practice, manager().isPracticeRed(_type));
}

void BaseViewPanel::disposeModels() {
    for (auto& [page, model] : _models) model.dispose();
    _models.clear();
}

// Figures are heavy: only those that can come into sight next are made.
void BaseViewPanel::fill(int number) {
    Node* page = _pages->pageNode(number);
    // page() also asks for the neighbours of the first and the last page; where there is no node
    // it stops here, before _levels is indexed.
    if (!page || _models.contains(number)) return;
    // The row exists because setSpineShow() found this level in the same table. After a change of
    // _type the pages must be rebuilt before one is filled.
    const GrowthConfig& row = *manager().getCfg(_type, _levels[std::size_t(number - 1)]);
    growth::Form form = growth::formOf(row);
    std::string child = the<RoleManager>().getHumanData() ? the<RoleManager>().getHumanData()->getChildName() : "";
    if (_type == GrowthSystemType::E_CHILD_ADWANCE && !child.empty()) form.name = child;
    _models[number] = growth::addForm(page, Pager, form);
}

void BaseViewPanel::page(int number) {
    for (int near : {number, number - 1, number + 1}) fill(near);
    _previous->visible(number > 1);
    _next->visible(number < _pages->count());
    // Pills are hidden on a preview, so a turn can change them.
    showGrowUp();
    updateChangeBtn();
    // Being on the last page is enough here, even if its form has been reached. GrowthUpProcessor
    // hands this on to the attribute panel.
    if (!_isOther)
        the<EventManager>().dispatchEvent(EventName::GROWTH_SYSTEM_MANAGER_SHOW_NEXT_PANEL,
                                          ShowEvent{number == _pages->count()});
}

// With _levels {1, 11, 21} and level 14, page 3 is a preview because 21 > 14. Once the last form
// of the table is reached, no page is one. The empty check has to come before back().
bool BaseViewPanel::isPreview() const {
    return !_isOther && _pages->page() == _pages->count() && !_levels.empty() && _levels.back() > data().level;
}

void BaseViewPanel::updateChangeBtn() {
    auto [wear, worn] = wordsOf(_type);
    _preview->visible(isPreview());
    _wear->visible(!_isOther && !isPreview());
    // While hidesForm() is true even the worn page counts as not worn and offers itself again.
    _wear->show(_pages->page() == _worn && !the<ChangeSkinManager>().hidesForm(_type), worn, wear);
}

// Sends the level on which the form in sight begins, not the present level: page 2 of {1, 11, 21}
// asks for 11. The view follows when GrowthUpProcessor hears the answer and calls setSpineShow().
void BaseViewPanel::wear() { manager().onCGSwitchWearLevelReq(_type, _levels[std::size_t(_pages->page() - 1)]); }

void BaseViewPanel::onClickHideSpine(bool isHidden) {
    // The two flags have opposite senses: showFlag true with the box cleared returns here,
    // showFlag true with the box ticked goes on and asks for false.
    if (data().showFlag != isHidden) return; // it only shows what is so already
    the<EventManager>().dispatchEvent(EventName::GROWTH_SYSTEM_MANAGER_REQUEST_SET_HIDE_SHEN_BING,
                                      GrowthStateEvent{_type, !isHidden});
}

// ---- its skills

void BaseViewPanel::showSkill() {
    auto skills = manager().getSkillNewCfg(_type);
    for (std::size_t i = 0; i < _skills.size(); ++i) {
        // The number of buttons is fixed; those beyond the type's list are hidden, and skills past
        // MostSkills would get none.
        _skills[i]->visible(i < skills.size());
        if (i >= skills.size()) continue;
        growth::setIcon(_skills[i], "icon/skill/" + skills[i]->icon);
        auto learned = data().skillMap.find(skills[i]->skillId);
        bool isOpen = learned != data().skillMap.end();
        _skills[i]->grey(!isOpen, true);
        _skills[i]->child<Label>("level")->text(isOpen ? "lv" + std::to_string(learned->second) : "");
        UIUtil::updateObjRedWid(_skills[i], !_isOther && manager().isSkillUpgarde(_type, *skills[i]));
    }
}

void BaseViewPanel::openSkillTips(std::size_t index) {
    // The list is read again at the tap, as the type may have changed since the button was made.
    auto skills = manager().getSkillNewCfg(_type);
    if (index < skills.size())
        the<ModuleManager>().openOrTell(SkillUpgradeData{.type = _type, .skillId = skills[index]->skillId});
}

// ---- its equipment

void BaseViewPanel::showEquip() {
    _equips->visible(manager().wearsEquip(_type));
    for (int slot = 1; slot <= Slots; ++slot) {
        auto at = std::size_t(slot - 1);
        auto worn = data().equipMap.find(slot);
        // An entry with item id 0 counts as an empty slot, just like a missing one.
        // openEquipTips() decides by what is kept here, so this has to run after a change of type
        // or equipment.
        _dressed[at] = worn == data().equipMap.end() || !worn->second.itemId ? nullptr : new ItemData(worn->second);
        if (_dressed[at]) _dressed[at]->setBagType(GameDef::BAGTYPE_GROWTH);
        _cells[at]->setItemData(_dressed[at].get());
        bool isBetter = !_isOther && manager().isHeveGoodEquip(_type, slot);
        if (!_isOther && !_dressed[at]) _cells[at]->showAddSymbol({this, [this, slot] { openEquipTips(slot); }});
        _cells[at]->showRightBottomTips(isBetter ? "可替换" : "");
        _cells[at]->setRedWig(!_isOther && (isBetter || manager().isWearEquip(_type, slot)));
    }
}

// What is worn tells about itself, unless there is something better to choose from.
void BaseViewPanel::openEquipTips(int slot) {
    const Ref<ItemData>& worn = _dressed[std::size_t(slot - 1)];
    // An empty slot of another player fits neither case, and the tap does nothing.
    if (worn && (_isOther || !manager().isHeveGoodEquip(_type, slot)))
        GameUtil::clickItemDataHandler(worn, {.hideBtn = _isOther});
    else if (!_isOther) the<ModuleManager>().openOrTell(SelectEquipData{_type, slot});
}

// Nothing put by leaves a grey cell that tells about itself.
void BaseViewPanel::showMateWelfare() {
    _welfare->visible(!_isOther && _type == GrowthSystemType::E_CHILD_ADWANCE);
    if (!_welfare->visible()) return;
    auto& children = the<ChildManager>();
    bool isThere = children.checkMateWelfareRed();
    _welfareCell->initForIcon(requireRecord<ChildBirthConfig>().childGrowItemReward,
                              {.count = children.getChildDataInfo().welfareItemCount});
    _welfareCell->setColourGray(!isThere)->setRedWig(isThere);
    // The tap changes with the state, either asking for the gift or showing the item.
    // GrowthUpProcessor calls this method again on GCMateWelfareNotify.
    if (isThere) _welfareCell->onTap({this, [] { the<ChildManager>().getMateWelfareReq(); }});
    else _welfareCell->onTap({this, [](const Ref<ItemData>& item) { GameUtil::clickItemDataHandler(item); }});
}

// ---- its pills

std::array<BaseViewPanel::Pill, 2> BaseViewPanel::pills() const {
    const GrowthConfig* row = manager().getCfg(_type, data().level);
    if (!row) return {};
    // Growth first, quality second: openDanIdex() and the array of bag counts below rely on this
    // order. The limit comes from the row of the present level.
    std::array<Pill, 2> pills{Pill{row->growthDanItemId, data().growthDan, row->growthDan},
                              Pill{row->qualityDanItemId, data().qualityDan, row->qualityDan}};
    // For another player held stays 0 and canUse false, so his pills get neither a bag count nor a
    // red mark.
    if (_isOther) return pills;
    const GrowthSystemManager::Pills own[] = {manager().getGrowthDanNumTab(_type),
                                              manager().getQualityDanNumTab(_type)};
    for (std::size_t i = 0; i < pills.size(); ++i) {
        pills[i].held = own[i].bagNum;
        pills[i].canUse = own[i].canUse() > 0;
    }
    return pills;
}

void BaseViewPanel::showGrowUp() {
    auto all = pills();
    for (std::size_t i = 0; i < all.size(); ++i) {
        // Without an item, or with a limit of 0, there is no pill to show. With 3 taken of 10 the
        // label reads "3/10".
        _pills[i]->visible(all[i].itemId && all[i].most > 0 && !isPreview());
        if (!all[i].itemId) continue;
        growth::setIcon(_pills[i], GameUtil::getItemIcon(all[i].itemId));
        _pills[i]->child<Label>("count")->text(std::to_string(all[i].used) + "/" + std::to_string(all[i].most));
        _pills[i]->child<Label>("held")->text(all[i].canUse ? std::to_string(all[i].held) : "");
        UIUtil::updateObjRedWid(_pills[i], all[i].canUse);
    }
}

// Takes one; what can't be taken tells about itself.
void BaseViewPanel::openDanIdex(std::size_t index) {
    Pill pill = pills()[index];
    if (_isOther) GameUtil::clickItemDataHandler(new ItemData(pill.itemId));
    else if (!pill.canUse)
        the<ModuleManager>().openOrTell(DanyaoUseData{.type = _type, .itemId = pill.itemId, .useTimes = pill.used});
    else if (index == 0) manager().useGrowthDan(_type);
    else manager().useQualityDan(_type);
}

} // namespace zk
