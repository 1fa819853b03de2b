/*
 * Draws one way to grow into a row and follows such a way when asked. Picture and name picture go
 * onto a ground that can be greyed as a whole, while the texts are added to the row itself. The
 * record's state decides the right end: a button, a stamp or the reason for the lock.
 */
#include "module/modules/PromoteModule/page/PromoteRow.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Promote.h"
#include "module/ModuleManager.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/task/TaskManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr float IconX = 48, TextX = 98, StarStep = 40, FromRight = 86;
constexpr Size Icon{46, 46};

// Empty for every other state, which the caller takes as no stamp.
std::string_view stampOf(PromoteState state) {
    if (state == PromoteState::kFinish) return "word/woyaobianqiang_yijieshu.png";
    return state == PromoteState::kComplete ? "word/renwu_yiwancheng.png" : "";
}

} // namespace

Button* fillPromoteRow(Node* row, const PromoteRecord& record, const PromoteRowLook& look) {
    const PromoteConfig& cfg = record.cfg;
    float middle = look.size.height / 2;
    bool isOpen = record.state == PromoteState::kOpen;
    auto* ground = row->add<Sprite9>(look.ground, look.size)->anchor(0, 0);
    ground->add<Sprite>("image/woyaobianqiang_tubiaodi.png")->pos(IconX, middle);
    // The icon makes room for a name picture: in a row 80 high it moves up from 40 to 48 and the
    // name sits at 16.
    ground->add<Sprite>(cfg.iconRes)->size(Icon)->pos(IconX, middle + (cfg.nameRes.empty() ? 0.f : 8.f));
    if (!cfg.nameRes.empty()) ground->add<Sprite>(cfg.nameRes)->scale(.85f)->pos(IconX, middle - 24);
    // Has to follow the pictures and reaches only the ground; labels, stars and stamp are its
    // siblings and keep their colours.
    UIUtil::setGray(ground, !isOpen, true);

    row->add<Label>(cfg.nameStr, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(TextX, middle + (look.showsDesc ? 17.f : 20.f));
    if (look.showsDesc) row->add<Label>(cfg.descStr, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(TextX, middle - 15);
    // Measured from the row's right edge: a width of 846 gives 760, and the stars start at 460 and
    // go on at 500 and 540.
    float right = look.size.width - FromRight;
    for (int star = 0; star < look.stars; ++star)
        row->add<Sprite>("image/woyaobianqiang_xingxing.png")->pos(right - 300 + StarStep * float(star), middle);

    if (std::string_view stamp = stampOf(record.state); !stamp.empty()) row->add<Sprite>(stamp)->pos(right, middle);
    if (record.state == PromoteState::kLock) {
        auto* reason = row->add<Label>(record.reason, 18, COLOR_Q_6)->pos(right, middle);
        // Long reasons shrink to 160, so one 200 wide is scaled to .8; short ones are never
        // enlarged. An empty label counts as 1 wide to avoid dividing by zero.
        reason->scale(std::min(1.f, 160 / std::max(1.f, reason->width())));
    }
    if (!isOpen) return nullptr;
    auto* go = row->add<Button>(look.go, look.goWord.ends_with(".png") ? "" : look.goWord, 18);
    // A word ending in .png is laid on the button as a picture, so the caption above was left
    // empty for it.
    if (look.goWord.ends_with(".png")) go->face(look.goWord);
    return go->size(look.goSize)->pos(right, middle);
}

void followPromoteWay(const PromoteConfig& way) {
    if (way.measure == PromoteConfig::DailyTasks) the<TaskManager>().toRunDailyTask();
    else the<LinkManager>().gotoLink(way.linkId);
    the<ModuleManager>().close(PromoteData::key);
}

} // namespace zk
