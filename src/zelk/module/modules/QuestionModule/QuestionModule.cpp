/*
 * Draws the quiz panel with its question, seconds and counts, and the two answer buttons to the
 * left and right of the middle. It decides nothing about the quiz itself: build makes the nodes
 * and then a QuestionProcessor, which gets this screen as its QuestionView and calls the update
 * methods and showSelectBtn when there is something new to show. A tap on an answer goes another
 * way, straight to QuestionManager. The update methods use plain node pointers, so they must not
 * be called before build has filled them.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/window/SideNotice.h"
#include "module/modules/QuestionModule/QuestionProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/activity/QuestionManager.h"

#include <array>

namespace zk {

namespace {

// It leaves the hero free, who stands in the middle, and the ranking at the left side.
constexpr Size Frame{435, 200}, Inset{420, 145}, Strip{408, 32}, Line{410, 60}, Option{217, 100};
constexpr float FrameY = 234, TitleY = 77, InsetY = -19, LineY = 10, CountsY = -72, Side = 172;
// For the arrows OptionX and ArrowX add up: 225 + 138 = 363 to either side of the middle. MarkX
// counts inside the button, and OptionWidth stays below the button's width of 217, so a cut answer
// leaves a margin.
constexpr float OptionX = 225, OptionY = -38, ArrowX = 138, MarkX = 188, OptionWidth = 196;
constexpr int FirstSeconds = 18; // until the server tells them
constexpr Color Edge{20, 30, 38, 255}, Right{29, 224, 231, 255};

} // namespace

// The quiz: its question, the seconds that are left, and the way to either answer.
class QuestionModule : public UIModule, public QuestionView {
public:
    void updateQuestStr(const std::string& text) override { _question->set(text, 18); }
    void updateAswera(const std::string& text) override { _answers[0].text->text(cut(text)); }
    void updateAswerb(const std::string& text) override { _answers[1].text->text(cut(text)); }
    void updateQuestionLeftCount(int count) override {
        _leftCount->text(L("copyRuleQuestion_shengyutimu") + std::to_string(count));
    }
    void updateQuestionRightCount(int count) override {
        _rightCount->text(L("copyRuleQuestion_daduitimu") + std::to_string(count));
    }
    void updateQuestionIndex(int number) override { _title->text("第" + std::to_string(number) + "题"); }
    void updateLeftTime(int seconds) override { GameUtil::numToPic(_seconds, seconds, NumCol::TASKOPENSYS, -8); }
    // Slots count from 1 and the array from 0, so slot 2 is _answers[1]. A rightSlot of 0 matches
    // neither slot and gives both marks the wrong picture, which stays unseen as long as the state
    // is not ShowAnswer.
    void showSelectBtn(bool isShow, int rightSlot, QuizState state) override {
        for (int slot : {1, 2}) {
            const Answer& answer = _answers[std::size_t(slot) - 1];
            answer.button->visible(isShow);
            answer.arrow->visible(isShow);
            answer.mark->visible(isShow && state == QuizState::ShowAnswer);
            bool isRight = slot == rightSlot;
            answer.mark->picture(isRight ? "image/dati_dui.png" : "image/dati_cuo.png")
                ->name(isRight ? "right" : "wrong");
        }
    }
    // The exchange empties _processor before disposing it, so a second call finds nothing to end,
    // and doUnLoad has to test for it. The processor holds a plain pointer to this view and must
    // therefore end before the nodes it writes to.
    void dispose() override {
        if (auto processor = std::exchange(_processor, {})) processor->dispose();
        UIModule::dispose();
    }

protected:
    void build() override {
        auto* window = _root->add<Node>()->pos(0, FrameY);
        window->add<Sprite9>("#common2plist/tongyong_sanjidiban.png", Frame, Rect{160, 90, 1, 1})
            ->onTouch([](const TouchEvent&) { return true; });
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Inset)->pos(0, InsetY);
        window->add<Sprite>("image/dati_datidi.png")->size(Strip)->pos(0, CountsY);
        _title = window->add<Label>("第0题", 22, Palette::COLOR_NEW_6)->anchor(.5f, .5f)->pos(0, TitleY);
        _question = window->add<RichText>("", 18, Palette::COLOR_NEW_5)->wrap(Line.width - 20)->align(Align::Centre);
        _question->lineSpacing(5)->anchor(.5f, .5f)->pos(0, LineY);
        _leftCount = window->add<Label>("", 18)->outline(Edge)->anchor(0, .5f)->pos(-Side, CountsY);
        _rightCount = window->add<Label>("", 18, Right)->outline(Edge)->anchor(1, .5f)->pos(Side, CountsY);
        _seconds = window->add<Node>()->anchor(.5f, .5f)->pos(0, CountsY);
        // The seconds node must exist by now, and both answers must be added before showSelectBtn,
        // which reaches through their button, arrow and mark pointers.
        updateLeftTime(FirstSeconds);
        addAnswer(1, "A.选择");
        addAnswer(2, "B.选择");
        showSelectBtn(false, 0, QuizState::Normal);
        _processor = new QuestionProcessor(this);
    }
    // The processor draws its first state during load, so this must run after build. The
    // giveWay(true) here is taken back by giveWay(false) in doUnLoad; keep the two paired.
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        SideNotice::giveWay(true); // to the right answer of the two
        _processor->load();
    }
    void doUnLoad(const Data& loadData) override {
        SideNotice::giveWay(false);
        if (_processor) _processor->unload();
        UIModule::doUnLoad(loadData);
    }

private:
    struct Answer {
        Button* button = nullptr;
        Label* text = nullptr;
        Sprite *mark = nullptr, *arrow = nullptr;
    };
    // The processor puts "A." or "B." in front before the text gets here, so the letter uses up
    // part of the 196 as well.
    static std::string cut(const std::string& text) { return GameUtil::getStringByWidth(text, OptionWidth, 20); }

    // Slot 1 goes to the left with side -1, slot 2 to the right. The button for slot 1 thus stands
    // at x -225 and its arrow at -363.
    void addAnswer(int slot, std::string_view text) {
        float side = slot == 1 ? -1 : 1;
        Answer& answer = _answers[std::size_t(slot) - 1];
        answer.button = _root->add<Button>("#common2plist/cm_null.png")->size(Option)->pos(side * OptionX, OptionY);
        answer.button->onTap({this, [slot] { the<QuestionManager>().selectAnswer(slot); }});
        answer.button->add<Sprite9>("#common2plist/tongyong_teshudiban.png", Option, Rect{20, 24, 1, 1})->anchor(0, 0);
        answer.text = answer.button->add<Label>(text, 20, Palette::COLOR_NEW_5);
        answer.text->anchor(.5f, .5f)->pos(Option.width / 2, 64);
        answer.button->add<Label>("(点击前往此答案区域)", 18, Palette::COLOR_Q_3)
            ->anchor(.5f, .5f)
            ->pos(Option.width / 2, 30);
        answer.mark = answer.button->add<Sprite>("image/dati_cuo.png")->pos(MarkX, Option.height - 8);
        // The arrow hangs on the root and not on the button, so it is placed from the middle of
        // the screen and showSelectBtn has to switch it separately.
        answer.arrow = _root->add<Sprite>("image/zudui_jiantou.png")->flip(slot == 1);
        answer.arrow->pos(side * (OptionX + ArrowX), OptionY);
    }

    Ref<QuestionProcessor> _processor;
    std::array<Answer, 2> _answers{};
    Label *_title = nullptr, *_leftCount = nullptr, *_rightCount = nullptr;
    RichText* _question = nullptr;
    Node* _seconds = nullptr;
};
ZK_MODULE(QuestionModule)

} // namespace zk
