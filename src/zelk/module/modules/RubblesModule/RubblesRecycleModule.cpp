/*
 * Opens a window in which runes are picked by quality boxes and a highest level, and then taken
 * apart. A changed box or level runs pick, which hands the picker a test for the runes; the picker
 * has showGain as its callback for the expected essence. The confirm button calls resolve, and
 * GCRubbleLoseNotify then clears the picks and shows the bag and the essence held anew.
 */
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/Window.h"
#include "module/modules/RubblesModule/RunePicker.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Rubbles.h"
#include "state/growth/RubblesManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

// Takes runes apart as a page of the rune screen does, chosen by their quality up to a level.
class RubblesRecycleModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void addLevels();
    void chooseLevel(int level);
    void showRunes();
    void showGain();
    void pick();
    void onGCRubbleLoseNotify(const GCRubbleLoseNotify&);
    void onSelect(const IndexEvent& event) { _picker->tapInFirstRow(event.index); }

    RunePicker* _picker;
    QualityBoxes* _qualities;
    Label *_gain, *_held, *_level;
    Node* _levels;
    // Inclusive upper limit for pick; addLevels writes the starting label from it, so text and
    // limit agree.
    int _mostLevel = 1;
};

ZK_MODULE(RubblesRecycleModule)

namespace {

constexpr Size WindowSize{740, 580}, View{692, 356}, Field{150, 36};
constexpr int OpenSound = 2001, Levels = 5;
constexpr std::string_view Plate = "#common2plist/tongyong_wenzidikuang.png";

std::string levelText(int level) { return "lv." + std::to_string(level) + "及以下"; }

} // namespace

void RubblesRecycleModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&RubblesRecycleModule::onGCRubbleLoseNotify, isRegister);
    addEvent(EventName::RUBBLES_RECYCLE_SELECT_EVENT, &RubblesRecycleModule::onSelect, isRegister);
}

void RubblesRecycleModule::build() {
    auto* window = NodeUtil::newBgLevel3(_root.get(), {.size = WindowSize,
                                                       .title = "rubble_from_xuanzehuishoufushi",
                                                       .closeFunc = {this, &RubblesRecycleModule::onClose}});
    // With three lines to a row the height is 3 * 86 + 3 * 33 + 8 = 365, where 33 is the vertical
    // gap given in space.
    RunePickerLook look{.view = View, .columns = 6, .lines = 3, .rowHeight = 3 * 86 + 3 * 33 + 8, .space = {28, 33}};
    _picker = window->add<RunePicker>(look, Callback<void()>{this, &RubblesRecycleModule::showGain});
    _picker->pos(0, -2);
    _qualities = window->add<QualityBoxes>(std::initializer_list<int>{3, 4, 6, 7}, "", 92.f,
                                           Callback<void()>{this, &RubblesRecycleModule::pick});
    _qualities->pos(-316, 206);
    _gain = window->add<Label>("", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(-330, -206);
    _held = window->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(-330, -240);
    window->add<Button>(UIUtil::YELLOW_FLOWER, "确认回收")
        ->size(170, 58)
        ->pos(250, -222)
        ->onTap({this, [this](Button*) { _picker->resolve(); }});
    addLevels();
}

void RubblesRecycleModule::addLevels() {
    auto* field = _root->add<Sprite9>(Plate, Field)->pos(250, 206);
    _level = field->add<Label>(levelText(_mostLevel), 18, COLOR_NEW_5)->pos(Field.width / 2, Field.height / 2);
    field->onTap({this, [this](Node*) {
                      _levels->visible(!_levels->visible());
                      the<Scene>().swallowSecondTap();
                  }});
    // The list shares the field's position and drops below it: level 1 lies at -36, level 5 at
    // -180. It starts hidden, and a tap on the field toggles it.
    _levels = _root->add<Node>()->pos(250, 206)->z(5)->visible(false);
    for (int level = 1; level <= Levels; ++level) {
        auto* line = _levels->add<Sprite9>(Plate, Field)->pos(0, -Field.height * float(level));
        line->add<Label>(levelText(level), 18, COLOR_NEW_5)->pos(Field.width / 2, Field.height / 2);
        // level is captured by value, because the loop variable is gone when the tap comes.
        line->onTap({this, [this, level](Node*) { chooseLevel(level); }});
    }
}

void RubblesRecycleModule::chooseLevel(int level) {
    // Choosing the level already in force does not run pick again, so the picks stay as they are.
    if (level == _mostLevel) return;
    _mostLevel = level;
    _level->text(levelText(level));
    _levels->visible(false);
    pick();
}

void RubblesRecycleModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<AudioManager>().playAudio(OpenSound);
    // pick is not run on loading, so no quality or level is applied until a box or level changes.
    showRunes();
}

void RubblesRecycleModule::showRunes() {
    _picker->showBag();
    _held->text("拥有的符石精华：" + std::to_string(the<RoleManager>().getProp(RoleProp::rubbleEssence)));
    showGain();
}

void RubblesRecycleModule::showGain() { _gain->text("本次回收可获得符石精华：" + std::to_string(_picker->essence())); }

void RubblesRecycleModule::pick() {
    _picker->pickOnly([this](const ItemData& rune, const RuneConfig& cfg) {
        // Both conditions must hold: with _mostLevel 3 and the box for quality 4 ticked, a rune of
        // quality 4 is picked at level 3 but not at level 4.
        return rune.getLevel() <= _mostLevel && _qualities->has(cfg.quality);
    });
}

void RubblesRecycleModule::onGCRubbleLoseNotify(const GCRubbleLoseNotify&) {
    // The picks are dropped before the refresh, else the gain could still count runes that are
    // gone.
    _picker->clearPicked();
    showRunes();
}

} // namespace zk
