/*
 * Announces a child to the player: a panel with a movie, the name of what was gained and some
 * pictures of words, which closes itself after a countdown. doLoad builds the panel and starts the
 * count, and two timers known by name then drive it, one for the seconds and one for the words.
 * The button, the tap effect on the root and the end of the count all meet in leave(), which
 * closes the panel and opens the next module. Unloading and disposing both go through end(), which
 * stops the timers and gives up the movie and the model.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "loaddata/Love.h"
#include "loaddata/Partner.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/ByItself.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

enum Gained { Fetus = 1, Child };
constexpr std::string_view CountTimer = "ChildBirthEffectModule_count", WordTimer = "child_open_effect_show_font_img";
constexpr int ShownSeconds = 15, BirthSound = 5018, BirthTab = 6;
constexpr std::uint32_t FetusMovie = 0x94100050, ChildMovie = 0x9410004D;
constexpr std::string_view ChildModel = "50B10001";

// A child is on its way, or born. Then the player is led on to it.
class ChildBirthEffectModule : public UIModule {
public:
    void dispose() override {
        end();
        UIModule::dispose();
    }

protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<ChildBirthEffectData>();
        _left = ShownSeconds;
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { leave(); }});
        the<AudioManager>().playAudio(BirthSound);
        build(_root->add<Node>());
        // This has to follow build(), since it writes to the label made there. The first call
        // already takes 15 down to 14, so 14 is the first number shown. If the count were to end
        // right here, _left would be 0 and no timer would start.
        countDown();
        if (_left) the<SchedulerCaller>().addCaller(CountTimer, {this, &ChildBirthEffectModule::countDown}, 0, 1);
    }
    void doUnLoad(const Data& loadData) override {
        end();
        UIModule::doUnLoad(loadData);
    }

private:
    void end() {
        the<SchedulerCaller>().removeCaller(CountTimer);
        the<SchedulerCaller>().removeCaller(WordTimer);
        // The field is emptied before the movie is disposed, so that a second end(), from
        // dispose() after doUnLoad(), finds nothing left to do.
        if (_movie) std::exchange(_movie, nullptr)->dispose();
        _model.dispose();
    }

    void build(Node* panel) {
        // Only Fetus is asked for; whatever else the data holds is shown as a child.
        bool isFetus = _data.type == Fetus;
        _panel = panel;
        panel->add<Sprite>("image/xinshouyindao_faguangzhuanpan.png")->run(rotateBy(5, 360)->forever());
        panel->add<Sprite>("image/xinshouyindao_faguangdi.png");
        panel->add<Sprite>("image/xinshouyindao_dizuo.png")->pos(0, isFetus ? -96.f : -66.f);
        panel->add<Sprite>("word/xinshouyindao_zi_huode.png")->anchor(1, .5f)->pos(-4, 190);
        panel->add<Sprite>(isFetus ? "word/xinshouyindao_zi_xiantai.png" : "word/xinshouyindao_zi_mengwa.png")
            ->anchor(0, .5f)
            ->pos(4, 190);
        panel->add<Button>(UIUtil::GREEN)
            ->face("word/xinshouyindao_zi_queding.png")
            ->size(150, 52)
            ->pos(0, -210)
            ->onTap({this, &ChildBirthEffectModule::leave});
        _count = panel->add<Label>(L("open_effect_yanchidianjihuode"), 18, Palette::COLOR_NEW_12);
        _count->pos(0, -160);
        auto* stage = panel->add<Node>()->pos(0, -80);
        // The fetus movie loops without end and so has no complete function. The child movie plays
        // once and is removed, and showChild() then puts the standing model in the same place.
        _movie = ZelkUtil::playMovie(
            {.movieName = isFetus ? FetusMovie : ChildMovie,
             .parent = stage,
             .loopTime = isFetus ? -1 : 1,
             .completeFunc = isFetus ? Callback<void()>() : Callback<void()>{this, [this, stage] { showChild(stage); }},
             .playEndRemove = true});
        if (!_data.fontList.empty()) showWord(1);
    }

    void showChild(Node* stage) {
        _model.dispose();
        _model = GameUtil::createSpineOrMovie(stage, {.spineName = ChildModel, .y = 35});
    }

    // The first one fades in, each other is drawn from above, one a second.
    void showWord(int number) {
        // Past the last picture the timer removes itself. With a single picture the direct call
        // below finds nothing to draw, and the timer added after it ends on its first tick, with
        // number 3.
        if (number > int(_data.fontList.size())) return the<SchedulerCaller>().removeCaller(WordTimer);
        const std::string& picture = _data.fontList[std::size_t(number - 1)];
        if (number == 1) {
            _panel->add<Sprite>(picture)->anchor(.5f, 1)->pos(250, 110)->run(fadeIn(.2f));
            _nextWord = 2;
            showWord(_nextWord++);
            the<SchedulerCaller>().addCaller(WordTimer, {this, [this] { showWord(_nextWord++); }}, 0, 1);
            return;
        }
        auto* word = _panel->add<ProgressBar>(picture, Size{}, ProgressBar::Down)->anchor(0, 1);
        // Each word stands 35 further left and 40 lower than the one before: number 2 at (195,
        // 70), number 3 at (160, 30).
        word->pos(265 - 35 * float(number), 150 - 40 * float(number));
        word->run(change(1, 0, 100, {word, [word](float shown) { word->percent(shown); }}));
    }

    void countDown() {
        if (--_left <= 0) return leave();
        _count->text(L("open_effect_dian_ji_huo_de", _left));
    }

    void leave() {
        onClose();
        if (_data.type == Fetus) the<ModuleManager>().openOrTell(LoveData{.openPage = BirthTab});
        else the<ModuleManager>().openOrTell("Child");
    }

    ChildBirthEffectData _data;
    Node* _panel = nullptr;
    Label* _count = nullptr;
    Ref<MoviePlayer> _movie;
    GameUtil::ModelPlayers _model;
    int _left = 0, _nextWord = 0;
};
ZK_MODULE(ChildBirthEffectModule)
ZK_COMES_AS(Moment)

} // namespace
} // namespace zk
