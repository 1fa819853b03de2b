/*
 * Shows a single task as a fixed card and keeps a copy of its row. A press on the ground, the
 * button and an event all end in run(), which calls the task's callback through selectTaskByIndex.
 * updatePage replaces the copy together with the texts, so what is run is always what is shown.
 */
#include "module/modules/MainModule/InfoPage/TaskInfoGuidePage.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Task.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

namespace {

constexpr Size PageSize{257, 228}, ButtonSize{105, 36};
constexpr float Top = -7, Left = 12, Middle = PageSize.width / 2;
constexpr float StoryY = -66, TitleY = -129, ConditionY = -146, ButtonY = -208;

} // namespace

TaskInfoGuidePage::TaskInfoGuidePage(Node* container) : TaskPage(container) {
    auto* ground = _root->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", PageSize)->anchor(0, 1)->pos(0, Top);
    // Reacts when the finger goes down, without waiting for its release.
    ground->onTouch({this, [this](const TouchEvent& event) {
                         if (event.phase == TouchEvent::Began) run();
                         return false;
                     }});
    _root->addChild(_origin.get());
    _origin->pos(0, Top - OriginStrip::Height)->onTap({this, &OriginStrip::openOrigin});
    _story = _root->add<RichText>("", 16, Palette::COLOR_1)->wrap(PageSize.width - 2 * Left)->anchor(0, 1);
    _story->pos(Left, StoryY);
    _root->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{PageSize.width - 2 * Left, 24})->pos(Middle, TitleY);
    _root->add<Label>("完成条件", 16.f, Palette::COLOR_Q_2)->anchor(.5f, .5f)->pos(Middle, TitleY);
    _condition = _root->add<RichText>("", 15, Palette::COLOR_1)->wrap(PageSize.width - 2 * Left)->anchor(0, 1);
    _condition->pos(Left, ConditionY);
    _root->add<Button>(UIUtil::YELLOW_FLOWER, "继续任务", 18.f)
        ->size(ButtonSize)
        ->pos(Middle, ButtonY)
        ->onTap({this, &TaskInfoGuidePage::run});
}

void TaskInfoGuidePage::registerAll(bool isRegister) {
    TaskPage::registerAll(isRegister);
    // Added to the base page's own events, which must be registered and removed along with it.
    addEvent(EventName::TASKINFO_DRESS_EFFECT, &TaskInfoGuidePage::run, isRegister);
}

void TaskInfoGuidePage::updatePage(Rows rows) {
    // Comes before the check for rows, so the strip is refreshed even when there is no task. Of
    // several rows only the first is used.
    _origin->refresh();
    if (rows.empty()) return;
    _task = rows.front();
    _story->set(_task.resetDesc);
    _condition->set(_task.desc);
}

void TaskInfoGuidePage::selectTaskByIndex(int index) {
    // The only row has index 1; others are ignored. Before the first update the callback is empty,
    // and a tap does nothing.
    if (index == 1 && _task.callFunc) _task.callFunc(_task.name);
}

} // namespace zk
