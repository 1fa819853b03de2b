/*
 * Lets five balls float along an arc and, once one is touched, gathers them into a row and sends
 * ORIGIN_CHANGE_PAGE for the chapter. load and onUnload both go through putBack, so each showing
 * starts from the resting places with no old action running. The free functions declared in
 * Chapters.h also live here; they find an origin's skill, recolour its words and lay the ground of
 * a page.
 */
#include "core/Date.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "module/BasePage.h"
#include "module/modules/OriginModule/panel/Chapters.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"
#include "tables/Role.h"

#include <array>

namespace zk {

namespace {

constexpr float PlateAbove = 135, PlateAboveRow = 100, Floats = 10;
constexpr float RowY = 150, RowStep = 200, ToRow = .5f, PlateToRow = .4f;
constexpr float Times[] = {.5f, .6f, .7f, .8f};

// The arc grows with the screen's width.
constexpr Point Arc[] = {{-360, -50}, {-190, -20}, {0, 0}, {190, -20}, {360, -50}};
// Balls count from 1, and the x values of Arc are meant for a width of 960: ball 1 has -360 / 960
// = -.375 of the width.
float widthShare(int ball) { return Arc[ball - 1].x / 960; }
// On a screen 1280 wide ball 1 rests at x 1280 * -.375 + 10 = -470, y -50.
Point restingPlace(int ball) {
    return {the<Scene>().size().width * widthShare(ball) + (ball == 3 ? 25.f : 10.f), Arc[ball - 1].y};
}
// Unlike the arc, the row has fixed steps: ball 1 at x -400, ball 3 at 0, ball 5 at 400.
Point rowPlace(int ball) { return {float(ball - 3) * RowStep, RowY}; }
// load draws twice for each ball, so they don't all rise and sink in step.
float drawTime() { return Times[randomInt(0, int(std::size(Times)) - 1)]; }

} // namespace

// Null when the origin has no skill for the player's career, so callers must test the result.
const SkillConfig* originSkill(const OriginConfig& origin) {
    auto own = origin.skillId.find(int(the<RoleManager>().getProp(RoleProp::career)));
    return own == origin.skillId.end() ? nullptr : the<SkillManager>().getSkillCfg(own->second);
}

std::string originSkillWords(int skillId, int level, std::string_view colour) {
    std::string words = the<SkillManager>().getSkillDescStr(skillId, level).first;
    // The search starts from the front after every replacement, so colour must not itself contain
    // "3d4f5a", or the loop would not end.
    for (std::size_t at; (at = words.find("3d4f5a")) != std::string::npos;) words.replace(at, 6, colour);
    return words;
}

void addOriginGround(Node* root) {
    Size screen = the<Scene>().size();
    root->add<Sprite>("image/benyuan_beijing1.png")->fillScreen()->onTouch([](const TouchEvent&) {});
    root->add<Sprite>("image/benyuan_zibtn_normal.png")->pos(-screen.width / 2 + 90, screen.height / 2 - 60)->pin(0, 1);
}

// The chapters as balls that float side by side. Once one is touched they fly up, and the chapter opens.
class OriginEnterPanel : public BasePage {
public:
    explicit OriginEnterPanel(Node* container) : BasePage(container) {
        addOriginGround(_root.get());
        pushTextureKey("image/benyuan_beijing1.png");
        for (int i = 1; i <= Chapters; ++i) {
            Chapter& chapter = _chapters[std::size_t(i) - 1];
            chapter.ball = _root->add<Sprite>(chapterPicture(i));
            chapter.ball->onTouch({this, [this, i](const TouchEvent& event) {
                                       if (event.phase == TouchEvent::Began) choose(i);
                                   }});
            chapter.plate = _root->add<Sprite>("image/benyuan_zidi.png");
            chapter.plate->add<Label>(ChapterNames[i - 1], 22, Palette::COLOR_Q_9)
                ->pos(chapter.plate->width() / 2, chapter.plate->height() / 2);
        }
    }

    void load(const Data& loadData) override {
        BasePage::load(loadData);
        _chosen = 0;
        for (int i = 1; i <= Chapters; ++i) {
            Sprite* ball = putBack(i).ball;
            // Read after putBack, so the floating is measured from the resting place and not from
            // where the ball last was. Ball 1 rests at -50 and goes between -60 and -40.
            float y = ball->y();
            ball->run(sequence({moveYTo(drawTime(), y - Floats), moveYTo(drawTime(), y + Floats)})->forever());
        }
    }

protected:
    void onUnload() override {
        // The floating has no end of its own, and a flight still under way would call open after
        // the page is gone; putBack stops both.
        for (int i = 1; i <= Chapters; ++i) putBack(i);
        BasePage::onUnload();
    }

private:
    struct Chapter {
        Sprite *ball = nullptr, *plate = nullptr;
    };

    Chapter& putBack(int index) {
        Chapter& chapter = _chapters[std::size_t(index) - 1];
        // Stopped before they are placed, as a running action would carry them off again. The pin
        // repeats the same share of the width: for ball 1 it is .5 - .375 = .125.
        chapter.ball->stopActions();
        chapter.plate->stopActions();
        chapter.ball->pos(restingPlace(index))->pin(.5f + widthShare(index), .5f);
        chapter.plate->pos(restingPlace(index) + Point{0, PlateAbove})->pin(.5f + widthShare(index), .5f);
        return chapter;
    }
    void choose(int index) {
        if (std::exchange(_chosen, index)) return; // they fly already
        for (int i = 1; i <= Chapters; ++i) {
            Chapter& chapter = _chapters[std::size_t(i) - 1];
            // The endless floating would otherwise pull against the flight to the row.
            chapter.ball->stopActions();
            chapter.plate->run(moveTo(PlateToRow, rowPlace(i) + Point{0, PlateAboveRow}));
            Ref<Action> move = moveTo(ToRow, rowPlace(i));
            // Only the last ball carries the call, so the chapter opens once. By then, after .5
            // seconds, the plates have arrived too, as they take .4.
            chapter.ball->run(i < Chapters ? move : sequence({move, call({this, &OriginEnterPanel::open})}));
        }
    }
    void open() { the<EventManager>().dispatchEvent(EventName::ORIGIN_CHANGE_PAGE, PageEvent{2, _chosen}); }

    std::array<Chapter, Chapters> _chapters;
    // 0 means that no ball has been touched since the last load.
    int _chosen = 0;
};

ZK_PAGE(OriginEnterPanel)

} // namespace zk
