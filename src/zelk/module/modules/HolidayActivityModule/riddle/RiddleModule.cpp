/*
 * Runs the window of the poem riddle, from guessing a place to digging there. RiddleManager holds
 * the riddle and its progress; show() reads it anew and rebuilds what stands below the poem, so
 * messages, arrivals and scene changes just lead back to show(). Unsolved, the window lists places
 * to walk to; solved, it tells the spot, and the button walks there or digs. Walking is asked for
 * by an event, and digging is sent once the mallet has played. The server's answer then brings up
 * a board with the prizes.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "module/common/activity/ActivityHead.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/RiddleManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <cstdlib>

namespace zk {

using namespace Palette;

namespace {

constexpr Color Edge{20, 30, 38, 255}, Ink{110, 66, 30, 255};
constexpr Size Frame{640, 360};
constexpr float PlaceStep = 82, LineSize = 18;

} // namespace

// A poem means a place of the world. Whoever goes there has solved it, and digs at a spot that he is then told.
class RiddleModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&RiddleModule::onGCRiddleRsp, isRegister);
        registerCmd(&RiddleModule::onGCRiddleDigRsp, isRegister);
        // Arriving changes no riddle, but it can bring him near enough to dig, and the button's
        // text has to follow.
        addEvent(EventName::HERO_ARRIVED, &RiddleModule::show, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &RiddleModule::onScene, isRegister);
    }

    void build() override {
        _window = _root->add<Node>()->pos(0, 40);
        _window->add<Sprite>("image/taqing_beijing.png")->onTouch({this, [] {}});
        _window->add<Sprite9>("image/zhanchangdating_changjingkuang.png", Frame);
        _window->add<Label>("踏青诗谜", 26, COLOR_Q_9)->outline(Edge)->pos(0, 150);
        _poem = _window->add<Node>();
        for (int line : {0, 1}) {
            float y = 96 - 56 * float(line);
            _poem->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{470, 50})->opacity(225)->pos(0, y);
            _lines[line] = _poem->add<Label>("", 32, Ink)->letterSpacing(20)->pos(8, y);
        }
        // Holds what show() makes anew each time. Whatever must survive a redraw belongs on
        // _window instead.
        _stage = _window->add<Node>();
        _button = _window->add<Button>(UIUtil::YELLOW_FLOWER, "前往")->size(170, 58)->clickInterval(1000);
        _button->pos(44, -146)->onTap({this, &RiddleModule::goOrDig});
        auto* help = _window->add<Button>(UIUtil::HELP)->pos(286, -146);
        help->onTap({this, [] { ActivityHead::showRules(L("riddle_rule")); }});
        _window->add<Button>(UIUtil::CLOSE)
            ->pos(Frame.width / 2 - 8, Frame.height / 2 - 8)
            ->onTap({this, &RiddleModule::askToGiveUp});
        _show = _window->add<DrawShow>(Frame);
    }

    void doLoad(const Data& loadData) override {
        constexpr float Light = 50; // he can watch himself on his way
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &RiddleModule::onClose}, Light);
        // What is already known is shown at once; the answer to ask() redraws it through
        // onGCRiddleRsp.
        show();
        the<RiddleManager>().ask();
    }

private:
    void askToGiveUp() {
        // Without a riddle there is nothing to give up, so the window closes unasked. Otherwise
        // just a YES closes it and clears the riddle; any other answer leaves both as they are.
        if (!the<RiddleManager>().getDigData()) return onClose();
        auto onAnswer = [this](AlertMode answer) {
            if (answer != AlertMode::YES) return;
            onClose();
            the<RiddleManager>().clear(true);
        };
        the<AlertManager>().showAlert({.alertType = "TreasureDigModule_onClickClose",
                                       .content = L("dig_treasure_close_tips"),
                                       .finishHandler = {this, onAnswer}});
    }

    // ---- what stands below the poem

    void show() {
        auto& riddles = the<RiddleManager>();
        auto riddle = riddles.getDigData();
        _lines[0]->text(riddle ? riddle->content1 : "");
        _lines[1]->text(riddle ? riddle->content2 : "");
        _poem->visible(riddle.has_value());
        _button->visible(riddle.has_value());
        _stage->removeChildren();
        // Until the manager has been told, the stage stays empty, as a missing riddle could not
        // yet be explained.
        if (!riddles.isTold()) return;
        _stage->add<Sprite9>("image/fuben_heidi.png", Size{Frame.width - 24, 92})->pos(0, -62);
        updateTreasuerDigCount(riddles.getDigCount());
        if (!riddle) {
            // No riddle though some are left means that the activity is not on; none left means
            // that today's are used up.
            bool isClosed = riddles.getLeft() > 0;
            return void(
                line(isClosed ? "踏青活动还没有开始" : "今日的诗谜已经猜完，明天再来踏青吧", COLOR_NEW_4, -170, -62));
        }
        if (!riddles.isSolved()) showSeachScene();
        else showTreasure(*riddle);
    }

    // Anchored at the left, so x is where the text begins. Made on _stage, the label lasts until
    // the next show().
    Label* line(std::string_view text, Color color, float x, float y, float size = LineSize) {
        auto* made = _stage->add<Label>(text, size, color)->outline(Edge);
        return made->anchor(0, .5f)->pos(x, y);
    }

    void updateTreasuerDigCount(int count) {
        constexpr int RareEvery = 10;
        // True when the coming dig completes a ten: at 9 or 19 digs made, but not at 10.
        bool isNext = count % RareEvery == RareEvery - 1;
        line(format("已踏青：%d次", count), COLOR_NEW_12, -300, -132);
        line(L(isNext ? "dig_treasure_specialTips2" : "dig_treasure_specialTips1"), isNext ? COLOR_NEW_14 : COLOR_NEW_4,
             -300, -158, 16);
    }

    void showSeachScene() {
        constexpr int InFirstRow = 3;
        line("本次踏青地点包括:", COLOR_NEW_12, -296, -38);
        line("(前往正确踏青地图即可解开诗谜)", COLOR_NEW_4, -296, -90, 16);
        int number = 0;
        for (const RiddleSceneConfig* place : the<RiddleManager>().getRiddleSceneCfg()) {
            // The caption takes up the left of the first row, so three places fit beside it and
            // the rest begin further left below. Places 1 to 3 stand at x -126, -44 and 38, place
            // 4 at -208 and place 5 at -126.
            bool isFirst = ++number <= InFirstRow;
            float x =
                isFirst ? -126 + PlaceStep * float(number - 1) : -208 + PlaceStep * float(number - InFirstRow - 1);
            // The scene's number travels as the target of the link and is read back by atoi in
            // onLink.
            auto* link = _stage->add<RichText>(
                "#7df130<line:" + std::to_string(place->copy_id) + ">" + place->copy_name, LineSize);
            link->outline(Edge)->anchor(0, .5f)->pos(x, isFirst ? -38 : -64);
            link->onLink({this, [this](const LinkEvent& to) { goTo(std::atoi(to.target.c_str())); }});
        }
        _button->text("寻找踏青地");
    }

    void showTreasure(const RiddleManager::DigData& riddle) {
        constexpr std::uint32_t Found = 0x94100043;
        // The place may be missing from the table; the spot is then told without a name.
        const RiddleSceneConfig* place = the<RiddleManager>().getRiddleSceneObjBySceneId(riddle.copyId);
        _stage->add<Sprite>("word/taqing_zi_yijie.png")->rotation(-10)->pos(220, 146)->z(1);
        auto* caption = line("本次踏青地点：", COLOR_NEW_12, -190, -62);
        // Starts where the caption ends, so it follows the caption's real width.
        line(format("(%s%.0f,%.0f)", place ? place->copy_name : "", riddle.pos.x, riddle.pos.y), COLOR_NEW_4,
             caption->x() + caption->width(), -62);
        auto* light = _stage->add<Node>()->scale(.5f)->pos(232, -44);
        ZelkUtil::playMovie({.movieName = Found, .parent = light, .loopTime = -1});
        light->run(sequence({scaleTo(.4f, 1), delay(.05f), scaleTo(.05f, .66f)}));
        _button->text(isThere(riddle) ? "踏青" : "前往踏青");
    }

    // ---- going and digging

    bool isThere(const RiddleManager::DigData& riddle) const {
        // The scene is compared as well, since equal coordinates in another scene mean another
        // spot. Without a hero he counts as not there.
        constexpr float Near = 60;
        const Hero* hero = the<WorldManager>().getHero();
        return hero && the<RoleManager>().getSceneId() == riddle.copyId &&
               distance(hero->getPosition(), {riddle.pos.x, riddle.pos.y}) < Near;
    }

    void walk(int sceneId, MapPos pos) {
        the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ,
                                          FindWayEvent{.worldId = sceneId, .worldPt = pos});
    }

    // To any of the places: whether it is the right one shows there.
    void goTo(int sceneId) {
        const WorldConfig* scene = the<WorldManager>().getWorldCfg(sceneId);
        // A scene without configuration has no size to aim at, so nothing happens and an earlier
        // guess stays.
        if (!scene) return;
        _guess = sceneId;
        // The middle of the map is the goal, as a guess has no spot of its own: 2000 by 1200 gives
        // 1000, 600.
        walk(sceneId, {float(scene->maxRect.width) / 2, float(scene->maxRect.height) / 2});
    }

    void goOrDig() {
        auto riddle = the<RiddleManager>().getDigData();
        if (!riddle) return;
        // Checked again at the tap, because he may have moved since the button got its text. This
        // walk leads to the riddle's own spot and leaves _guess alone.
        if (!the<RiddleManager>().isSolved() || !isThere(*riddle)) return walk(riddle->copyId, riddle->pos);
        constexpr float Dig = .35f;
        auto* mallet = _stage->add<Sprite>("image/zadan_chuizi.png")->scale(.8f)->pos(262, -16)->z(2);
        std::vector<Ref<Action>> blows;
        // A blow takes .21 seconds to swing one way and .14 to strike back, then sounds. Three of
        // them last 1.05 seconds, and dig() is called after that.
        for (int blow = 0; blow < 3; ++blow) {
            blows.push_back(rotateTo(Dig * .6f, 40));
            blows.push_back(rotateTo(Dig * .4f, -30)->ease("in"));
            blows.push_back(call({this, [this] { _show->sound(DrawSound::Hit); }}));
        }
        _show->play(mallet, sequence(std::move(blows)), {this, [] { the<RiddleManager>().dig(); }});
    }

    void onScene() {
        auto riddle = the<RiddleManager>().getDigData();
        int scene = the<RoleManager>().getSceneId();
        // Speaks up just in the scene he chose himself, so passing through others on the way stays
        // silent.
        if (riddle && scene == _guess && scene != riddle->copyId)
            the<TipsWordManager>().showWord("此处并非诗谜所指，再想想吧");
        // Cleared after the comparison above, which needs it, and so that coming back later does
        // not repeat the words.
        if (scene == _guess) _guess = 0;
        show();
    }

    void onGCRiddleRsp(const GCRiddleRsp&) { show(); }

    void onGCRiddleDigRsp(const GCRiddleDigRsp& found) {
        constexpr float Shown = 2.4f;
        // Takes away the board of an earlier dig, so that two never lie on each other. A board
        // also goes when tapped or after 2.4 seconds.
        _window->removeChild("found");
        auto* board = _window->add<Sprite9>("image/duanzao_ditu.png", Size{420, 190})->name("found")->z(3);
        float x = board->width() / 2;
        board->add<Label>(found.isRare ? "踏青寻得珍稀奖励！" : "踏青所得", 24, COLOR_Q_9)->pos(x, 160);
        auto* prizes = board->add<RewardRow>()->show(found.prize)->pos(x, 76);
        popUp(prizes);
        board->onTap({this, [](Node* shown) { shown->remove(); }});
        board->run(sequence({delay(Shown), removeSelf()}));
    }

    Node *_window = nullptr, *_poem = nullptr, *_stage = nullptr;
    Label* _lines[2]{};
    Button* _button = nullptr;
    DrawShow* _show = nullptr;
    int _guess = 0; // scene that he has chosen
};
ZK_MODULE(RiddleModule)

} // namespace zk
