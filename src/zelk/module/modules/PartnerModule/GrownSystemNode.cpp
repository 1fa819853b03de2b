/*
 * Draws the page of a growth system from plain values and leaves it to the caller to attach
 * handlers to the public buttons. The constructor lays out the figure, what it gives, and the bar
 * for advancing; the update functions then refill these parts. Figures and properties are made
 * anew each time, while the buttons for skills and pills, the cells and the stars are used again.
 * Pages and stars are counted from 1. The figures have to be set before pages are turned, because
 * updateAvatarNode() notes whether the last page is a preview and the wear sign depends on it.
 */
#include "module/modules/PartnerModule/GrownSystemNode.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Shapes.h"
#include "module/common/ZelkUtil.h"
#include "module/common/looks/GrowthButtons.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Room{1060, 560}, Side{404, 560}, Pager{460, 330};
constexpr float Beside = -460;                            // what leads away, where no tips pass
constexpr float AvatarX = -203, SideX = 328, FootY = -98; // of the figure
constexpr float StarGap = 36, SkillGap = 74, PillGap = 112;
constexpr Point GoOut{AvatarX, FootY + 12}; // on the pedestal
constexpr int TurnInterval = 500;
constexpr Color Edge{20, 30, 38, 255};
constexpr std::uint32_t BlessingMovie = 0x94400003;

// Number 5.5 is the middle of ten, so the row is centred under the figure: star 1 lies at x = -365
// and star 10 at x = -41.
Point starAt(int number) { return {AvatarX + (float(number) - 5.5f) * StarGap, -128}; }

} // namespace

GrownSystemNode::GrownSystemNode(bool byLevels) : _byLevels(byLevels) {
    add<Sprite9>("image/qichong_diban.png", Room);
    add<Sprite9>("#common2plist/qichong_diban1.png", Side)->pos(SideX, 0);
    createAvatarNode();
    createInfo();
    createUpgradeNode();
}

// ---- the figure

void GrownSystemNode::createAvatarNode() {
    add<Sprite>("image/qichong_dizuo.png")->pos(AvatarX, FootY + 14);
    // Swiping is off because a turn must also set the arrows and the wear sign, which is done in
    // changeAvatar() and not by the page view.
    pageView = add<PageView>(Pager)->swipes(false)->anchor(.5f, .5f)->pos(AvatarX, 100);
    stage = add<Node>()->pos(AvatarX, 60);
    constexpr auto Arrow = "#common2plist/tongyong_jiantou.png";
    leftBtn = add<Button>(Arrow)->name("Left")->clickInterval(TurnInterval)->pos(AvatarX - 262, 60);
    rightBtn = add<Button>(Arrow)->name("Right")->clickInterval(TurnInterval)->pos(AvatarX + 262, 60);
    rightBtn->scaleX(-1);
    looksBtn = NodeUtil::newHuanXing(this)->pos(Beside, 240);
    // Takes its size from looksBtn, which therefore has to be made first.
    equipBtn = add<Button>(UIUtil::SMALL_BLUE, L("growth_forms"), 18.f)->size(looksBtn->size());
    equipBtn->pos(Beside, 190);
    hideBtn = NodeUtil::newHidetn(this)->pos(-500, 146);
    wear = add<growth::WearSign>()->pos(GoOut);
}

// The models are kept here apart from the pages they stand on, so they are disposed one by one.
// The list is empty afterwards, and a second call does nothing.
void GrownSystemNode::disposeAllMovie() {
    for (GameUtil::ModelPlayers& movie : _movies) movie.dispose();
    _movies.clear();
}

void GrownSystemNode::updateAvatarNode(const std::vector<Avatar>& avatars, int index, bool isWorn) {
    // The models go before the pages that carry them, and both before new ones are added.
    disposeAllMovie();
    pageView->removePages();
    for (const Avatar& avatar : avatars) {
        auto* page = new Node;
        page->size(Pager)->anchor(.5f, .5f);
        _movies.push_back(growth::addForm(page, Pager, avatar));
        if (avatar.showNextTips) page->add<Sprite>("word/xiulian_xiajieyulan.png")->pos(Pager.width - 52, 44);
        pageView->addPage(page);
    }
    // Only the last avatar is asked, so a preview has to come last in the list. This must be known
    // before updateGoOutBtn() runs below.
    _hasNext = !avatars.empty() && avatars.back().showNextTips;
    pageView->turnTo(index, false);
    updateGoOutBtn(index, isWorn);
}

void GrownSystemNode::updateGoOutBtn(int index, bool isWorn) {
    // With three pages of which the last is a preview, the sign shows on pages 1 and 2 only;
    // without a preview it shows on all three.
    wear->visible(!_hasNext || index < pageView->count());
    wear->show(isWorn, L("pet_yichuzhan"), L("pet_chuzhan"));
}

void GrownSystemNode::changeAvatar(int index, bool isWorn, int maxIndex) {
    updateGoOutBtn(index, isWorn);
    // On a single page index, maxIndex and 1 are the same, and both arrows vanish.
    rightBtn->visible(index != maxIndex);
    leftBtn->visible(index != 1);
}

void GrownSystemNode::pageAvatarNode(bool isWorn) {
    // isWorn has to be asked for the last page, not for the one the player is leaving.
    pageView->turnTo(pageView->count());
    changeAvatar(pageView->count(), isWorn, pageView->count());
}

// ---- what it gives

void GrownSystemNode::createInfo() {
    add<Sprite>("#common2plist/qichong_zhanli.png")->pos(SideX - 80, 248);
    _power = add<Node>()->anchor(0, .5f)->pos(SideX - 40, 248);
    add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(SideX, 214);
    add<Label>(L("Growth_shu_xing_jia_cheng"), 18, COLOR_NEW_6)->pos(SideX, 214);
    _props = add<Node>()->pos(SideX - 170, 182);
    _tips = add<Label>("", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(SideX - 176, 38);
    float x = SideX + 54;
    // std::exchange hands over the old x and stores the next, so the cells stand at 382 and 444.
    for (ItemCell*& cell : _rewards) cell = add<ItemCell>()->scale(.7f)->pos(std::exchange(x, x + 62), 11);
}

void GrownSystemNode::updateProNode(const std::vector<growth::Prop>& props, std::int64_t power) {
    GameUtil::numToPic(_power, power, NumCol::QICHOU, -5);
    _props->removeChildren();
    float y = 0;
    // The rows go down by 30 each: 0, -30, -60.
    for (const growth::Prop& prop : props) growth::addProp(_props, prop, std::exchange(y, y - 30));
}

void GrownSystemNode::updateRewardNode(const std::vector<Reward>& rewards, const std::string& tips) {
    _tips->text(tips);
    // There are two cells: with one reward the second is hidden, and a third reward would not be
    // shown.
    for (std::size_t i = 0; i < _rewards.size(); ++i) {
        _rewards[i]->visible(i < rewards.size());
        if (i < rewards.size()) _rewards[i]->setReward(rewards[i]);
    }
}

void GrownSystemNode::updateSkillNode(const std::vector<Skill>& skills) {
    // Surplus buttons go from the back, so that button i still belongs to skill i. The caller
    // relies on this when it attaches its handlers by index.
    while (skillBtns.size() > skills.size()) {
        skillBtns.back()->remove();
        skillBtns.pop_back();
    }
    for (std::size_t i = 0; i < skills.size(); ++i) {
        // Five skills fill the row evenly around SideX, from 180 to 476 in steps of 74.
        if (i == skillBtns.size())
            skillBtns.push_back(growth::addIconButton(this, {SideX + (float(i) - 2) * SkillGap, -56}));
        growth::setIcon(skillBtns[i], skills[i].icon);
        skillBtns[i]->grey(!skills[i].isOpen, true);
    }
}

void GrownSystemNode::updateDanYaoNode(const std::vector<Pill>& pills) {
    // Buttons are added but not taken away. A pill without an icon is merely hidden, so the index
    // goes on telling which kind of pill a button stands for.
    while (pillBtns.size() < pills.size()) {
        Button* made = growth::addIconButton(this, {SideX + (float(pillBtns.size()) - 1) * PillGap, -146});
        made->add<Label>("", 16, COLOR_NEW_10)->outline(Edge)->anchor(1, 0)->pos(58, 2)->name("count");
        pillBtns.push_back(made);
    }
    for (std::size_t i = 0; i < pills.size(); ++i) {
        pillBtns[i]->visible(!pills[i].icon.empty());
        if (pills[i].icon.empty()) continue;
        growth::setIcon(pillBtns[i], pills[i].icon);
        // The cast holds because the child of this name is the label added when the button was
        // made.
        auto* count = static_cast<Label*>(pillBtns[i]->child("count"));
        count->text(std::to_string(pills[i].useTimes))->z(1);
        UIUtil::updateObjRedWid(pillBtns[i], pills[i].isRed);
    }
}

// ---- advancing

void GrownSystemNode::createUpgradeNode() {
    _upgrade = add<Node>();
    Point figure = _byLevels ? Point{-62, -158} : Point{-34, -206}; // the figure beside the bar
    blessing = _upgrade->add<growth::BlessingBar>()->pos(-270, -160);
    _npc = _upgrade->add<Sprite>("image/qichong_texiaokuan.png")->size(76, 76)->pos(figure);
    if (!_byLevels) _npc->add<Sprite>("image/qichong_caishen.png")->size(58, 58)->pos(38, 38);
    // In the form with steps the figure is grey until playBlessing(true) lights it; in the form
    // with levels it keeps its colour and carries the level.
    _npc->grey(!_byLevels);
    _level = _npc->add<Label>("", 20, COLOR_Q_9)->outline(Edge)->pos(38, 38);
    _effects = _upgrade->add<Node>()->pos(figure);

    // The form with steps fills only the first cell. The other pointers stay null, and the loops
    // over the cells stop at the first of these. Three cells stand at x = -484, -406 and -328.
    int items = _byLevels ? Items : 1;
    for (int i = 0; i < items; ++i) {
        float x = -484 + float(i) * 78;
        itemCells[std::size_t(i)] = _upgrade->add<ItemCell>()->anchor(.5f, .5f)->scale(.8f)->pos(x, -210);
        _counts[std::size_t(i)] = _upgrade->add<Label>("0", 16)->outline(Edge)->anchor(1, .5f)->pos(x + 26, -230);
    }
    _selected = _upgrade->add<Sprite>("image/qichong_xuanzhongkuang.png")->visible(false);
    _itemName = _upgrade->add<Label>("", 16, COLOR_NEW_12)->anchor(0, .5f)->pos(-512, -253);
    // In the form with steps upBtn stays null, so a caller has to test it.
    if (_byLevels)
        upBtn = _upgrade->add<Button>(UIUtil::BLUE, L("GrownthUp_parnerModule_up"))->size(150, 52)->pos(-176, -236);
    autoBtn = _upgrade->add<Button>(UIUtil::YELLOW_FLOWER, L("MountUpgradePanel_one_upgrade"))->size(170, 58);
    autoBtn->clickInterval(500)->pos(_byLevels ? 0.f : -176.f, -236); // a double tap begins, and doesn't stop it again
    link = add<RichText>("", 16.f, COLOR_NEW_5)->anchor(.5f, .5f)->pos(SideX, -232);
    link->align(Align::Centre)->wrap(360);
}

void GrownSystemNode::updateItems(const std::vector<ItemCount>& items) {
    for (std::size_t i = 0; i < items.size() && i < itemCells.size() && itemCells[i]; ++i) {
        // A cell is set up again only when its item changes; the count beside it is written each
        // time, in red when it is 0.
        if (!itemCells[i]->hasData() || itemCells[i]->getItemData()->getItemId() != items[i].itemId)
            itemCells[i]->initForIcon(items[i].itemId);
        _counts[i]
            ->text(std::to_string(items[i].count))
            ->color(items[i].count ? COLOR_NEW_12 : Color{221, 28, 28, 255});
    }
}

void GrownSystemNode::updateUpgradeSelectItem(ItemId itemId, const std::string& name) {
    _itemName->text(name);
    // Hidden first, so that no frame remains around an old choice when none of the cells holds the
    // item.
    _selected->visible(false);
    for (ItemCell* cell : itemCells) {
        if (!cell || !cell->hasData()) break;
        bool isChosen = cell->getItemData()->getItemId() == itemId;
        cell->showSelectIcon("#common2plist/tongyong_gou.png")->updateSelectIconFlag(isChosen);
        if (isChosen) _selected->visible(true)->pos(cell->pos());
    }
}

void GrownSystemNode::playBlessing(bool to) {
    // Each movie gets a node of its own under _effects, and clearing the children takes them all
    // away at once.
    if (!to) _effects->removeChildren();
    else ZelkUtil::playMovie({.movieName = BlessingMovie, .parent = _effects->add<Node>(), .useBlend = true});
    if (!_byLevels) _npc->grey(!to);
}

void GrownSystemNode::updateHeartNode(int count) {
    // The stars are made on the first call. With a count of 3 the indexes 0 to 2 get the lit
    // picture and the other seven the plain one.
    for (int i = int(_stars.size()) + 1; i <= Stars; ++i) _stars.push_back(add<Sprite>("")->pos(starAt(i)));
    for (int i = 0; i < Stars; ++i)
        _stars[std::size_t(i)]
            ->picture(i < count ? "#common2plist/tongyong_xingxing.png" : "#common2plist/tongyong_xingxing1.png")
            ->size(30, 30);
}

void GrownSystemNode::updateStarMovie(int count) {
    // As long as updateHeartNode() has not run there are no stars, so this returns for any count.
    if (count < 1 || count > int(_stars.size())) return;
    stopStar();
    auto* star = add<Sprite>("#common2plist/tongyong_xingxing.png")->size(30, 30)->pos(-252, -150)->name("flying");
    // The star grows as it leaves the bar, flies to its place and shrinks there, 1.5 seconds in
    // all. Only then is the row redrawn with the new count, so the place doesn't light up before
    // the star arrives.
    star->run(sequence({together({moveBy(.1f, {190, -20}), scaleTo(.1f, 2)}), moveTo(.8f, starAt(count)),
                        scaleTo(.6f, 1), call({this, [this, count] { updateHeartNode(count); }}), removeSelf()}));
}

} // namespace zk
