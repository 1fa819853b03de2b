/*
 * Shows the rune bag as a page, picks runes by quality and lets the player take the picked ones
 * apart. onOneKey has the picker resolve them; GCRubbleLoseNotify then plays an effect at the
 * picked places and starts a delayed call to afterLoss, which clears the picks and shows the bag
 * again. While that call is pending onOneKey does nothing, and unloading the page runs afterLoss
 * at once. The page also shows the essence held, the gain expected and, for an empty bag, a link
 * to get runes.
 */
#include "core/SchedulerCaller.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Movie.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NpcTips.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/LinkManager.h"
#include "module/modules/RubblesModule/RunePicker.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Rubbles.h"
#include "state/growth/RubblesManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

// The rune bag, out of which the player takes runes apart for their essence.
class RubblesRecyclePanel : public BasePage {
public:
    explicit RubblesRecyclePanel(Node* container);
    void showPage() override;
    void hidePage() override;
    void dispose() override;
    void onChosen(const Data&) override { showRunes(); } // he may have worn some, or won more

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data&) override;
    void onUnload() override;

private:
    void addEssence();
    void showRunes();
    void showGain();
    void pickQualities();
    void onGCRubbleLoseNotify(const GCRubbleLoseNotify&);
    void afterLoss();
    void onOneKey();
    void onSelect(const IndexEvent& event) { _picker->tapInFirstRow(event.index); }
    void toBoxes();

    RunePicker* _picker;
    QualityBoxes* _qualities;
    NpcTips* _empty;
    Label *_held, *_gain;
    // Null once dispose has run, hence the checks in showPage and hidePage.
    Ref<MoviePlayer> _glow;
};

ZK_PAGE(RubblesRecyclePanel)

namespace {

constexpr Size Side{316, 560}, Paper{728, 560}, View{712, 440}, Rune{132, 173};
constexpr float SideX = -372, PaperX = 166;
constexpr std::uint32_t Essence = 0x94100093, TakenApart = 0x94100094;
constexpr int OpenSound = 2001, BoxesLink = 30034, BoxesFunction = 458;
// Names the delayed call and, while it is pending, marks that an effect is running; onOneKey and
// onUnload both ask for it.
constexpr std::string_view LossTimer = "RubblesRecyclePanel_onGCRubbleLoseNotify";
constexpr double EffectLasts = .5;

} // namespace

RubblesRecyclePanel::RubblesRecyclePanel(Node* container) : BasePage(container) {
    addEssence();
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Paper)->pos(PaperX, 0);
    RunePickerLook look{
        .view = View, .columns = 4, .rowHeight = 186, .space = {40, 20}, .rune = Rune, .showDesc = true};
    _picker = _root->add<RunePicker>(look, Callback<void()>{this, &RubblesRecyclePanel::showGain});
    _picker->pos(PaperX, 48);
    _qualities = _root->add<QualityBoxes>(std::initializer_list<int>{3, 4, 6, 7}, "色", 104.f,
                                          Callback<void()>{this, &RubblesRecyclePanel::pickQualities});
    // Boxes and button hang on the root, so PaperX is added to place them against the paper: 166 -
    // 330 = -164.
    _qualities->pos(PaperX - 330, -228);
    _root->add<Button>(UIUtil::YELLOW_FLOWER, "一键分解")
        ->size(170, 58)
        ->pos(PaperX + 250, -228)
        ->onTap({this, [this](Button*) { onOneKey(); }});
    _empty = _root->add<NpcTips>(
        "还没有获得任何符石",
        NpcTipsOptions{.scale = .8f, .linkText = "获取符石", .linkHandler = {this, [this] { toBoxes(); }}});
    _empty->pos(PaperX, 40)->visible(false);
}

void RubblesRecyclePanel::addEssence() {
    auto* side = _root->add<Node>()->pos(SideX, 0);
    side->add<Sprite9>("image/duanzao_ditu.png", Side);
    side->add<Sprite>("image/lixianguaji_diwen.png")->scale(.9f)->pos(0, 90);
    side->add<Sprite>("icon/item/icon_fuwenjinghua.png")->scale(2)->pos(0, 90);
    _glow = ZelkUtil::playMovie({.movieName = Essence, .parent = side, .y = 90, .loopTime = -1});
    side->add<Sprite>("icon/item/icon_fuwenjinghua.png")->size(32, 32)->pos(-60, -70);
    _held = side->add<Label>("0", 24, COLOR_NEW_12)->anchor(0, .5f)->pos(-36, -70);
    _gain = side->add<Label>("+0", 24, COLOR_NEW_10)->pos(0, -112);
    side->add<Label>("符石精华可以用来升级符石", 18, COLOR_Q_9)->pos(0, -228);
}

void RubblesRecyclePanel::registerAll(bool isRegister) {
    registerCmd(&RubblesRecyclePanel::onGCRubbleLoseNotify, isRegister);
    // The guide event takes the same path as the button, so the wait for a running effect holds
    // for it too.
    addEvent(EventName::GUIDE_ONEKEY_SMELT, &RubblesRecyclePanel::onOneKey, isRegister);
    addEvent(EventName::RUBBLES_RECYCLE_SELECT_EVENT, &RubblesRecyclePanel::onSelect, isRegister);
}

// What is only good for its essence is picked from the start.
void RubblesRecyclePanel::doLoad(const Data&) {
    the<AudioManager>().playAudio(OpenSound);
    showRunes();
    // pickAlso follows pickOnly so that its runes are added to those of the quality boxes. A later
    // change of a box runs pickQualities alone.
    pickQualities();
    _picker->pickAlso(
        [](const ItemData&, const RuneConfig& cfg) { return cfg.stoneType == RubblesManager::EssenceStone; });
}

void RubblesRecyclePanel::showPage() {
    BasePage::showPage();
    if (_glow) _glow->play();
}
void RubblesRecyclePanel::hidePage() {
    if (_glow) _glow->stop();
    BasePage::hidePage();
}
void RubblesRecyclePanel::onUnload() {
    // Finishes a loss whose effect is still running: the timer must not fire on an unloaded page,
    // nor block onOneKey when it is loaded again.
    if (the<SchedulerCaller>().hasCaller(LossTimer)) afterLoss();
    BasePage::onUnload();
}
void RubblesRecyclePanel::dispose() {
    // The member is emptied first, so a second dispose or a late hidePage finds null.
    if (auto glow = std::exchange(_glow, nullptr)) glow->dispose();
    BasePage::dispose();
}

void RubblesRecyclePanel::showRunes() {
    _picker->showBag();
    showGain();
    // Asked after showBag, so that the answer fits the bag just shown.
    _empty->visible(_picker->isEmpty());
    _held->text(GameUtil::getNumShow(double(the<RoleManager>().getProp(RoleProp::rubbleEssence))));
}

void RubblesRecyclePanel::showGain() { _gain->text("+" + std::to_string(_picker->essence())); }

void RubblesRecyclePanel::pickQualities() {
    _picker->pickOnly([this](const ItemData&, const RuneConfig& cfg) { return _qualities->has(cfg.quality); });
}

// What has just been taken apart lies there until its effect is over.
void RubblesRecyclePanel::onOneKey() {
    // The picks are kept until afterLoss, so resolving now would ask for the same runes again.
    if (!the<SchedulerCaller>().hasCaller(LossTimer)) _picker->resolve();
}

void RubblesRecyclePanel::onGCRubbleLoseNotify(const GCRubbleLoseNotify&) {
    // The picks must still be there to give their places, which is why they are cleared later. The
    // places are screen points and are turned into the root's own, since the movies are its
    // children.
    for (Point place : _picker->pickedPlaces()) {
        Point own = _root->fromScreen(place);
        ZelkUtil::playMovie(
            {.movieName = TakenApart, .parent = _root.get(), .x = own.x, .y = own.y, .playEndRemove = true});
    }
    the<SchedulerCaller>().addCaller(LossTimer, {this, [this] { afterLoss(); }}, 1, EffectLasts);
}

void RubblesRecyclePanel::afterLoss() {
    // onUnload can get here before the timer has fired, so it is removed by name.
    the<SchedulerCaller>().removeCaller(LossTimer);
    _picker->clearPicked();
    showRunes();
}

void RubblesRecyclePanel::toBoxes() {
    the<ModuleManager>().close("Rubbles");
    the<LinkManager>().gotoLink(BoxesLink, {}, BoxesFunction);
}

} // namespace zk
