/*
 * Draws the fashion page: a menu tree, a stage with the figure and a side with attributes and
 * costs. A choice in the tree goes to the processor, which calls back into the panel's update
 * methods. The side has two states sharing the same room: updateBtn shows a single fashion with
 * its star and cost, updateGradeArrtrList the sum of a kind with its level rates. showOverview
 * switches between them. The buttons act on the entry the processor holds as selected, and raise
 * and dress pass it on to the server or the FashionManager.
 */
#include "module/modules/RoleModule/FashionPanel.h"

#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/looks/LookSide.h"
#include "module/common/looks/LookTree.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/RoleModule/fashion/FashionLevelBlock.h"
#include "module/modules/RoleModule/fashion/FashionProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/FashionManager.h"

namespace zk {

ZK_PAGE(FashionPanel)

using namespace Palette;

namespace {

constexpr Size Menu{306, 560}, Tree{290, 520}, Stage{398, 560}, MainButton{170, 58};
constexpr float MenuX = -377, StageX = -17, SideX = 360;
constexpr Point Feet{0, -96}, Plate{0, 248}, DressAt{0, -226};
constexpr float StarY = 206, StarGap = 40;
constexpr float CostY = 22, CellY = -42, CountY = -104, NoteY = -158, ButtonY = -226;
constexpr Color Edge{20, 30, 38, 255}, Enough{34, 224, 57}, Short{234, 26, 26};
constexpr int Opened = 2001, Closed = 2002;
constexpr int DoubleTap = 500; // milliseconds in which nobody wants a second thing

// Supplies LookTree with the fashion entries, their skin state and their red marks.
class FashionTree : public LookTree {
public:
    explicit FashionTree(Size view) : LookTree(view, 30) {}

protected:
    const std::map<int, std::vector<Ref<GrowthvaryEntry>>>& entries() const override {
        return the<FashionManager>().getGrowthvaryCfgMap();
    }
    SkinState stateOf(const GrowthvaryEntry& entry) const override {
        return the<FashionManager>().checkSkinState(entry.id);
    }
    bool isRed(const GrowthvaryEntry& entry) const override {
        auto& fashions = the<FashionManager>();
        // A real fashion is marked when it can be activated or given a star. The remaining entries
        // are the sum lines, marked when something of their whole kind can be raised.
        if (entry.isFashon) return fashions.checkSkinCanCompound(entry.id);
        auto type = entry.id == GrowthvaryEntry::Clothes ? FashionType::Clothes : FashionType::Weapon;
        return fashions.isCanUpdateStar(type) || fashions.isCanUpdateLevel(type);
    }
    Ref<FashionTreeChildNode> makeRow(Size size, GrowthvaryEntry* entry) override {
        auto row = LookTree::makeRow(size, entry);
        row->setRoleClickHandler({row.get(), [](ItemId item) { GameUtil::clickItemDataHandler(new ItemData(item)); }});
        return row;
    }
};

} // namespace

// The processor gets the panel before its widgets exist, so its constructor must not call the
// panel's update methods.
FashionPanel::FashionPanel(Node* container) : BasePage(container), _processor(new FashionProcessor(*this)) {
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Menu)->pos(MenuX, 0);
    _tree = _root->add<FashionTree>(Tree);
    _tree->anchor(.5f, .5f)->pos(MenuX, 0);
    _tree->onSelectData({_processor.get(), &FashionProcessor::onSelectData});
    // Has to run before addSide, which hides the _stars made here.
    addFigure();
    addSide();
}

void FashionPanel::addFigure() {
    auto* stage = _root->add<Node>()->pos(StageX, 0)->z(1); // its help lies over what stands beside it
    stage->add<Sprite9>("image/duanzao_ditu.png", Stage);
    _figure = stage->add<LookShowcase>();
    _figure->pos(Feet);
    stage->add<Sprite9>("image/qichong_di.png", Size{260, 40})->pos(Plate);
    _name = stage->add<Label>("", 22, COLOR_NEW_12)->outline(Edge)->pos(Plate);
    _stars = stage->add<Node>()->pos(0, StarY);
    float x = -2 * StarGap;
    // Five places from -80 to 80 in steps of 40. The unlit star stays visible under the lit one,
    // so hiding the lit one is enough to show it as missing.
    for (Sprite*& lit : _lit) {
        _stars->add<Sprite>("#common2plist/tongyong_xingxing1.png")->pos(x, 0);
        lit = _stars->add<Sprite>("#common2plist/tongyong_xingxing.png");
        lit->pos(std::exchange(x, x + StarGap), 0);
    }
    _dress = stage->add<Button>(UIUtil::YELLOW, "穿戴");
    _dress->size(MainButton)->pos(DressAt)->visible(false);
    _dress->clickInterval(DoubleTap)->onTap({this, &FashionPanel::dress});
    _level = stage->add<FashionLevelBlock>();
    _level->visible(false);
}

void FashionPanel::addSide() {
    _side = _root->add<LookSide>();
    _side->pos(SideX, 0);
    _side->title()->text("时装属性");
    _side->onPower({this, [] { the<ModuleManager>().openOrTell("FashionPropTips"); }});
    _costTitle = _side->addHeading("激活消耗", CostY);
    // Holds cell and count together, so that both vanish with one call.
    _cost = _side->add<Node>();
    _cell = _cost->add<ItemCell>();
    _cell->anchor(.5f, .5f)->pos(0, CellY);
    _cost->add<Sprite9>("image/chuangjue_xianshikuang.png", Size{120, 30})->pos(0, CountY);
    _count = _cost->add<Label>("", 20)->pos(0, CountY);
    _top = _side->add<Label>("已达到最高星级", 22, COLOR_Q_3)->pos(0, CellY);
    _note = _side->add<Label>("", 18, COLOR_Q_2)->align(Align::Centre)->pos(0, NoteY);
    _raise = _side->add<Button>(UIUtil::YELLOW_FLOWER)->clickInterval(DoubleTap)->onTap({this, &FashionPanel::raise});
    _raise->size(MainButton)->pos(0, ButtonY)->visible(false);
    _rates = _side->add<AttrList>(Size{304, 120});
    _rates->anchor(0, 1)->pos(-152, CostY - 18)->visible(false);
    // Hidden until an entry is shown. The casts give the list one element type, without which it
    // wouldn't compile.
    for (Node* part : {_cost, static_cast<Node*>(_top), _stars}) part->visible(false);
}

// ---- its life

void FashionPanel::load(const Data& loadData) {
    // Loading a page that is already loaded must neither play the sound nor load the processor
    // again.
    if (isLoaded()) return;
    BasePage::load(loadData);
    the<AudioManager>().playAudio(Opened);
    _processor->load();
}

void FashionPanel::onUnload() {
    _processor->unload();
    _level->closeHelp();
    the<AudioManager>().playAudio(Closed);
    BasePage::onUnload();
}

void FashionPanel::dispose() {
    if (isDisposed()) return;
    BasePage::dispose();
    _processor->dispose();
}

// ---- the menu

void FashionPanel::initMenuList(const std::vector<GrowthvaryMenu>& menu) { _tree->initMenuList(menu); }
void FashionPanel::updateMenuState() { _tree->updateMenuState(); }

void FashionPanel::select(const GrowthvaryEntry* entry) {
    // The page of the entry's type comes first, then the entry on it.
    _tree->setSelectPage(entry->type);
    _tree->setSelectItem(entry);
}

const GrowthvaryEntry* FashionPanel::selected() const { return _processor->getSelectData(); }

// ---- a fashion

void FashionPanel::updateName(const std::string& name) { _name->text(name); }

// Both lists are matched by index, not by key, so they must have the same order. 100 now and 130
// next give a gain of 30. Where next is shorter or empty the line shows no gain.
void FashionPanel::updateAttrList(const std::vector<ItemAttr>& now, const std::vector<ItemAttr>& next) {
    std::vector<AttrLine> lines;
    for (std::size_t i = 0; i < now.size(); ++i)
        lines.push_back({.key = now[i].key,
                         .value = now[i].value,
                         .gain = i < next.size() ? next[i].value - now[i].value : 0,
                         .showsGain = i < next.size()});
    _side->title()->text("时装属性");
    _side->attrs()->show(lines);
    _side->showPower(GameUtil::getPowerByAttr(now, true));
}

// Switching to a single fashion only hides the overview's parts, and updateBtn then decides on the
// rest. _note is not touched here, so both callers set it themselves.
void FashionPanel::showOverview(bool to) {
    _level->visible(to);
    _rates->visible(to);
    if (!to) return;
    for (Node* part : {static_cast<Node*>(_raise), static_cast<Node*>(_top), _stars, static_cast<Node*>(_dress), _cost})
        part->visible(false);
}

void FashionPanel::updateBtn(const GrowthvaryEntry& entry) {
    // Needs an entry with a fashion config. The sum lines go through updateGradeArrtrList instead.
    const FashionConfig& cfg = *entry.fashion;
    auto& fashions = the<FashionManager>();
    int star = fashions.getFashionStar(entry.id);
    // A negative star means not activated, and 0 is activated without a star. A growthType of 0 or
    // less means the fashion has no stars to gain.
    bool isActive = star >= 0, hasStars = cfg.growthType > 0, isTop = isActive && star >= cfg.maxStar();
    // The cost of the next step: at star -1 this is costOf(0), the activation.
    int held = the<BagManager>().getItemCount(cfg.propId), needed = cfg.costOf(star + 1);
    // At the top star this is false however many are held, so the button gets no red mark.
    bool isEnough = held >= needed && !isTop;
    showOverview(false);
    _costTitle->text("激活消耗");
    _cost->visible(!isTop);
    _cell->initForIcon(cfg.propId, {.bind = 1});
    _count->text(std::to_string(held) + "/" + std::to_string(needed))->color(isEnough ? Enough : Short);
    _top->visible(isTop)->text(hasStars ? "已达到最高星级" : "已激活");
    _note->visible(!hasStars)->text("下次活动过期");
    _stars->visible(isActive && hasStars);
    // At star 3 the places 0, 1 and 2 are lit.
    for (int i = 0; i < int(std::size(_lit)); ++i) _lit[i]->visible(i < star);
    // A fashion without stars loses this button once it is activated, as nothing is left to raise.
    _raise->visible(!isActive || hasStars)->text(!isActive ? "激活" : isTop ? "已满星" : "升星");
    UIUtil::updateObjRedWid(_raise, isEnough);
    SkinState state = fashions.checkSkinState(entry.id);
    // Read before the images change and set again afterwards, so the button keeps its size
    // whatever images() does to it.
    Size size = _dress->size();
    bool isWorn = state.state == SkinState::Worn;
    _dress->images(isWorn ? UIUtil::GREEN : UIUtil::YELLOW)->text(isWorn ? "脱下" : "穿戴");
    _dress->size(size)->visible(state.has());
}

// A new one is put on as soon as it is his.
void FashionPanel::raise() {
    const GrowthvaryEntry* entry = selected();
    if (!entry) return;
    auto& fashions = the<FashionManager>();
    auto& tips = the<TipsWordManager>();
    int star = fashions.getFashionStar(entry->id);
    bool isNew = star < 0;
    // The star is compared with the maximum only for an activated fashion. This check comes before
    // the material check, so a full one is told so and not that material is short.
    if (!isNew && star >= entry->fashion->maxStar()) return tips.showWord("时装星级已满");
    if (!fashions.checkSkinCanCompound(entry->id)) return tips.showWord(isNew ? "激活材料不足" : "升星材料不足");
    request(CGUpgradeFashionStarReq{entry->id});
    // Runs right after the request, without waiting for an answer.
    if (isNew) dress();
}

void FashionPanel::dress() {
    const GrowthvaryEntry* entry = selected();
    // The sum lines can be selected too, but there is nothing to wear in them.
    if (!entry || !entry->isFashon) return;
    auto& fashions = the<FashionManager>();
    // One button for both ways: a worn fashion is taken off, another one is put on.
    fashions.wear(entry->id, fashions.checkSkinState(entry->id).state != SkinState::Worn);
}

// ---- all of a kind

void FashionPanel::updateGradeArrtrList(FashionType type) {
    constexpr std::size_t Summed = 3;
    auto& fashions = the<FashionManager>();
    auto totals = fashions.getStarTotals(type);
    // Only the first three totals are listed, and the power below counts just these.
    if (totals.size() > Summed) totals.resize(Summed);
    const auto& rates = FashionManager::getLevelRates(type, fashions.getFashionLevel(type));
    const auto& next = FashionManager::getLevelRates(type, fashions.getFashionLevel(type) + 1);
    showOverview(true);
    // Also sets the title and the plain power, so the two lines after it must stay behind it to
    // replace them. The empty list leaves out the gains.
    updateAttrList(totals, {});
    _side->title()->text(type == FashionType::Clothes ? "衣服时装总属性" : "武器时装总属性");
    // This power includes the level rates, while the attribute lines show the totals without them.
    _side->showPower(GameUtil::getPowerByAttr(FashionManager::raised(totals, rates), true));
    _costTitle->text("时装等级加成");
    _note->visible(true)->text("活动和限时类\n时装不受加成");
    std::vector<AttrLine> lines;
    // Pairs the rates of this level with those of the next by index: 5 now and 8 next show a gain
    // of 3. Without a counterpart in next, no gain is shown.
    for (std::size_t i = 0; i < rates.size(); ++i)
        lines.push_back({.key = rates[i].key,
                         .value = rates[i].value,
                         .gain = i < next.size() ? next[i].value - rates[i].value : 0,
                         .showsGain = i < next.size(),
                         .isPercent = true});
    _rates->show(lines);
    _level->show(type);
}

} // namespace zk
