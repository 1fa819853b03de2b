/*
 * Builds two columns, half the gap to either side of the origin, each with a pedestal, a figure, a
 * name and a stage tag. Models reach both columns through one call, and a column remembers its
 * spine name so that entering the screen can start the figure again. Leaving the screen disposes
 * its players.
 */
#include "module/common/looks/BaseUpgradeViewPanel.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/Palette.h"

namespace zk {

using namespace Palette;

namespace {

constexpr float Feet = -20, FigureScale = .0036f; // for each point of room below the name
constexpr Color Edge{20, 30, 38, 255};

} // namespace

class BaseUpgradeViewPanel::Column : public NodeOf<Column> {
public:
    explicit Column(float nameHeight) {
        add<Sprite>("image/qichong_dizuo.png")->pos(0, Feet - 8);
        // The figure grows with the room below the name: at the usual height of 222 the scale is
        // about .8.
        _figure = add<Node>()->scale(FigureScale * nameHeight)->pos(0, Feet);
        _name = add<Label>("", 22, COLOR_Q_9)->outline(Edge)->pos(0, nameHeight);
        _tag = add<Sprite9>("image/xianmeng_biaoqian.png", Size{84, 28})->pos(54, nameHeight);
        _stage = _tag->add<Label>("", 18, COLOR_NEW_6)->pos(42, 14);
    }

    void show(const Model& model) {
        // With a stage the name ends at the middle and leaves the right side to the tag.
        _name->text(model.name)->anchor(model.stage.empty() ? .5f : 1, .5f);
        _stage->text(model.stage);
        _tag->visible(!model.stage.empty());
        // The exchange stores the new name and yields the old one, so a change of name or stage
        // alone doesn't restart the figure.
        if (std::exchange(_spineName, model.spineName) != model.spineName) play();
    }

protected:
    void entered() override { play(); }
    void exiting() override { _players.dispose(); }

private:
    void play() {
        // Disposed first, as show() may have started a figure before entered() plays it again.
        _players.dispose();
        if (!_spineName.empty()) _players = GameUtil::createSpineOrMovie(_figure, {.spineName = _spineName});
    }

    Node *_figure, *_tag;
    Label *_name, *_stage;
    std::string _spineName;
    GameUtil::ModelPlayers _players;
};

BaseUpgradeViewPanel::BaseUpgradeViewPanel(float gap, float nameHeight) {
    _now = add<Column>(nameHeight)->pos(-gap / 2, 0);
    _next = add<Column>(nameHeight)->pos(gap / 2, 0);
}

void BaseUpgradeViewPanel::createTwoSpine(const Model& now, const Model& next) {
    _now->show(now);
    _next->show(next);
}

} // namespace zk
