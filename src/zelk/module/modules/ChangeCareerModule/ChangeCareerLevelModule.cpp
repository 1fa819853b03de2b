/*
 * Shows the stages of one transfer as a list on the left and the chosen stage's picture, name and
 * text on the right. build makes the empty parts; show then loads the stages for the asked
 * transfer and fills both sides. A tap on an entry goes through select, which changes _selected
 * and redraws list and details together. _selected counts from 1 like the list's rows, while
 * _stages counts from 0.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/ChangeCareer.h"
#include "module/common/window/Window.h"
#include "module/modules/ChangeCareerModule/TransferScreen.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/ChangeCareerManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{865, 545}, List{240, 430}, Entry{240, 75}, Details{552, 446};
constexpr float ListX = -282, DetailsX = 126, MiddleY = -20;

} // namespace

// The goals of a transfer, stage by stage.
class ChangeCareerLevelModule : public TransferScreen {
protected:
    void build() override {
        _root->add<Window>(Frame, "change_career_level_title", WindowType::SecondLevel)
            ->onClose({this, &ChangeCareerLevelModule::onClose})
            ->onTouch({this, [](const TouchEvent&) {}});
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{List.width + 12, Details.height})
            ->pos(ListX, MiddleY);
        _list = _root->add<ListView>(List, Entry.height)->anchor(.5f, .5f)->pos(ListX, MiddleY);
        // The list asks for the count and the rows through these callbacks, so it follows _stages
        // without a copy of its own.
        _list->rows({this, [this] { return int(_stages.size()); }}, {this, &ChangeCareerLevelModule::fillEntry});
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Details)->pos(DetailsX, MiddleY);
        _image = _root->add<Sprite>()->pos(DetailsX, 76);
        _name = _root->add<Label>("", 24, COLOR_NEW_6)->pos(DetailsX, -68);
        _content = _root->add<RichText>("", 20, COLOR_NEW_5)->wrap(520)->align(Align::Centre);
        // Anchored at its top edge, so a longer text grows downwards and doesn't run into the name
        // above.
        _content->anchor(.5f, 1)->pos(DetailsX, -96);
    }
    void show(const Data& loadData) override {
        const auto& asked = loadData.as<ChangeCareerLevelData>();
        // Stages and selection are set before reload, since the callbacks read both while the list
        // is filled.
        _stages = the<ChangeCareerManager>().getLevelGoalCfgByCount(asked.changeIndex);
        _selected = asked.selectIndex;
        _list->reload();
        showDetails();
    }

private:
    void fillEntry(ListRow& row) {
        bool isSelected = row.index() == _selected;
        std::string numeral = GameUtil::numToChineseNum(row.index());
        // A row is filled again on every refresh; without this the new parts would lie on top of
        // the old ones.
        row.removeChildren();
        auto* button = row.add<Button>(
            ButtonImages{isSelected ? "#common2plist/cm_but_lan_pressed.png" : "#common2plist/cm_but_lan_normal.png"});
        // The button doesn't keep the touch to itself, so that the list beneath can still be
        // dragged.
        button->size(Entry.width - 6, Entry.height - 6)->pos(Entry.width / 2, Entry.height / 2)->swallow(false);
        // The index is copied, because row is only a reference for the length of this call.
        button->onTap({this, [this, index = row.index()] { select(index); }});
        row.add<Sprite>("#main2plist/cm_but_jineng_normal.png")->size(52, 52)->pos(42, Entry.height / 2);
        row.add<Label>(numeral, 20, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(42, Entry.height / 2);
        row.add<Label>("第" + numeral + "阶段", 20, isSelected ? COLOR_NEW_5 : COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(80, Entry.height / 2);
        if (isSelected)
            row.add<Sprite>("image/kuafuzhenba_jiantou.png")->scale(.8f)->pos(Entry.width - 26, Entry.height / 2);
    }
    void select(int stage) {
        // A tap on the chosen entry would only rebuild what is already there.
        if (stage == _selected) return;
        _selected = stage;
        // Both the old and the new entry change their look. The number of stages is the same, so
        // refresh does instead of reload.
        _list->refresh();
        showDetails();
    }
    void showDetails() {
        // The asked index comes from outside and may not fit. With 5 stages, 3 shows _stages[2],
        // while 0 or 6 shows a default goal with the null picture, and no entry is marked.
        bool isKnown = _selected >= 1 && _selected <= int(_stages.size());
        const auto stage = isKnown ? _stages[std::size_t(_selected) - 1] : TransCareerConfig::Goal();
        _image->picture(isKnown ? stage.image : "image/cm_null.png");
        _name->text(stage.name);
        _content->set(stage.content, 20);
    }

    std::vector<TransCareerConfig::Goal> _stages;
    int _selected = 1;
    ListView* _list = nullptr;
    Sprite* _image = nullptr;
    Label* _name = nullptr;
    RichText* _content = nullptr;
};

ZK_MODULE(ChangeCareerLevelModule)

} // namespace zk
