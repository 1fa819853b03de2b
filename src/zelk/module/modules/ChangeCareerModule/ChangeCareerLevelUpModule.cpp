/*
 * Celebrates a finished transfer with a caption, a moving figure, the old and new titles and lines
 * of text. doLoad lays everything out at once, but slideIn hides each piece and gives it a delay,
 * so they arrive one by one. The figure is a movie that has to be ended by hand, which both
 * doUnLoad and dispose do. Opening raises SCENE_SLOWLY with true, and onClose raises it with
 * false.
 */
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/ChangeCareer.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "state/growth/ChangeCareerManager.h"

#include <algorithm>

namespace zk {

namespace {

constexpr std::string_view Ground = "image/zhuanzhi_zhuanzhichenggong.png";
constexpr Point Caption{0, 132}, Figure{-190, -110}, Titles{60, 66}, FirstLine{30, 6};
// Each line of text is set 48 lower and 26 further right than the one before, like stairs.
constexpr float LineStep = 48, LineShift = 26;
constexpr float Slide = .2f, LineSlide = .15f;

} // namespace

// The player has made a transfer. One thing after another slides in.
class ChangeCareerLevelUpModule : public UIModule {
public:
    void dispose() override {
        // Here too, for the case that the module is disposed of without an unload. After one,
        // _figure is empty and nothing happens.
        endFigure();
        UIModule::dispose();
    }

protected:
    void build() override {
        // The shield's handler is empty: a tap beside the picture doesn't close the window.
        NodeUtil::newShield(_root.get(), {this, [] {}});
        auto* window = _root->add<Sprite>(Ground);
        window->onTouch({this, [](const TouchEvent&) {}});
        _root->add<Button>(UIUtil::CLOSE)
            ->z(20)
            ->pos(window->width() / 2 - 12, window->height() / 2 - 12)
            ->onTap({this, &ChangeCareerLevelUpModule::onClose});
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        int level = loadData.as<ChangeCareerLevelUpData>().transLevel;
        auto& career = the<ChangeCareerManager>();
        _now = career.getTransCareerLevelUpCfg(level);
        // The title before this transfer. Level 0 has none below it, so it takes its own instead
        // of asking for -1.
        std::string old = career.getTransCareerLevelUpCfg(std::max(0, level - 1)).titleImg;
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);

        slideIn(_root->add<Sprite>("word/zhuanzhi_zi_zhuanzhichenggong.png")->z(5), Caption, 900, 0, Slide);
        // The scale and the x and y of the movie's settings go to the holder, so the figure can be
        // sized and placed without touching the player.
        _holder = _root->add<Node>()->scale(_now.movie.scale);
        slideIn(_holder.get(), Figure + Point{_now.movie.x, _now.movie.y}, -380, Slide, Slide);
        playFigure();
        auto* titles = _root->add<Node>()->z(6);
        titles->add<Sprite>(old)->anchor(1, .5f)->pos(-30, 0);
        titles->add<Sprite>("image/kunlunshenshu_jiantou.png")->scale(.8f);
        titles->add<Sprite>(_now.titleImg)->anchor(0, .5f)->pos(30, 0);
        // The delays follow from Slide: caption at 0, figure at .2, titles at .4, lines from .6
        // seconds. Line i = 2 starts at .9 and rests at 1.05, at (82, -90).
        slideIn(titles, Titles, -900, 2 * Slide, Slide);
        for (std::size_t i = 0; i < _now.descImg.size(); ++i)
            slideIn(_root->add<Sprite>(_now.descImg[i])->anchor(0, .5f),
                    FirstLine + Point{LineShift * float(i), -LineStep * float(i)}, 700,
                    3 * Slide + LineSlide * float(i), LineSlide);
    }
    void doUnLoad(const Data& loadData) override {
        endFigure();
        UIModule::doUnLoad(loadData);
    }

private:
    // Nothing of it is seen before its turn.
    static void slideIn(Node* piece, Point to, float from, float after, float time) {
        // Set aside by from along x and hidden, then after the delay shown and moved to its place.
        // The pieces don't wait for each other: their order rests on the delays alone.
        piece->pos(to.x + from, to.y)->visible(false);
        piece->run(sequence({delay(after), show(), moveTo(time, to)}));
    }
    void playFigure() {
        // A level without a movie shows no figure; the holder slides in empty.
        if (_now.movie.id.empty()) return;
        _figure = ZelkUtil::playMovie({.movieName = std::string_view(_now.movie.id),
                                       .parent = _holder.get(),
                                       .direction = _now.movie.direction,
                                       .loopTime = -1});
    }
    void endFigure() {
        // The reference is emptied before dispose, so a repeated call does nothing.
        if (_figure) std::exchange(_figure, {})->dispose();
    }

    void onClose() {
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        closeSelf();
    }

    // A member, not a local of doLoad, since playFigure reads it and gives the player a view of
    // movie.id, not a string of its own.
    ChangeCareerManager::LevelUp _now;
    Ref<Node> _holder;
    Ref<MoviePlayer> _figure;
};

ZK_MODULE(ChangeCareerLevelUpModule)

} // namespace zk
