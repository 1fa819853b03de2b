/*
 * Builds the frame that the celebration's pages share and finds the table row that an activity
 * belongs to. A page puts the board on its root first and then adds its own nodes, among them the
 * button from addButton. Once the server has told the closing time, countTo starts the countdown
 * on the board. The board can also be used without the page, as it is a node of its own.
 */
#include "module/modules/OrvathActivityModule/CelebrationPage.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/ItemCell.h"
#include "module/util/Palette.h"
#include "state/activity/OrvathActivityManager.h"

#include <cmath>

namespace zk {
namespace {

constexpr float ButtonY = -168;
constexpr Size Strip{300, 30}, LargeButton{190, 62}; // the strip for the usual text

} // namespace

CelebrationBoard::CelebrationBoard(std::string_view title, const CelebrationLook& look) {
    add<Sprite9>(look.ground, ActivityPage::Room);
    if (!title.empty()) add<Sprite>(title)->scale(1.4f)->pos(look.title);
    // The strip is widened or narrowed with the text. A size of 16 against the usual 18 gives 300
    // * 16 / 18, rounded to 267, while the height stays 30.
    float scale = look.leftSize / CelebrationLook().leftSize;
    add<Sprite9>("image/orvathshengdian_shijiandi.png", Size{std::round(Strip.width * scale), Strip.height})
        ->pos(look.left);
    _left = add<Countdown>(look.leftSize, Palette::COLOR_NEW_10)->anchor(.5f, .5f)->pos(look.left);
}

void CelebrationBoard::countTo(std::int64_t closeTime, std::string_view overColor) {
    std::string text = L("consumerank_huodongdaojishi");
    // The same text serves twice: as the pattern while time is left, and, filled with the word for
    // the end and put behind the colour, once it is over.
    _left->options({.text = text, .over = std::string(overColor) + format(text, L("consumerank_yijieshu"))});
    _left->until(double(closeTime));
}

int celebrationKey(int funcId, int activityId) {
    // The map leads from the activity's id to the row's key. An activity that isn't in it is
    // looked up by its own id.
    if (const auto* open = the<OrvathActivityManager>().getOpenActMap(funcId))
        if (auto found = open->find(activityId); found != open->end()) return found->second;
    return activityId;
}

CelebrationPage::CelebrationPage(Node* container, std::string_view title, const CelebrationLook& look)
    : ActivityPage(container), _board(_root->add<CelebrationBoard>(title, look)) {}

const CelebrationConfig& CelebrationPage::game() const {
    return rowOrNone<CelebrationConfig>(celebrationKey(funcId(), activityId()));
}

Button* CelebrationPage::addButton(std::string_view text, Callback<void()> onTap) {
    auto* button = _root->add<Button>("image/cm_but_tiandibaokuhuangse_normal.png", text)->size(LargeButton);
    return button->pos(0, ButtonY)->onTap({this, [onTap] { onTap(); }});
}

void CelebrationPage::flyOut(const Prize& prize, Point from) {
    constexpr int AboveAll = 120;
    constexpr float JumpHeight = 130, UsualWidth = 960;
    auto* won = _root->add<ItemCell>(prize)->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(from)->z(AboveAll);
    popUp(won);
    // The way to the right grows with the screen: 470 at a width of 960, 587.5 at 1200.
    Point bag{470 * the<Scene>().size().width / UsualWidth, 45};
    // The prize leaps, rests, draws back a little and then shrinks on its way to the bag. The move
    // takes 0.4 seconds and the shrinking 0.8, so it goes on dwindling at its goal. It removes
    // itself at the end, or each win would leave a node behind.
    won->run(sequence({delay(.4f), jumpTo(.4f, {0, 0}, JumpHeight), delay(.8f), moveBy(.15f, {-40, -40}),
                       together({moveBy(.4f, bag), scaleTo(.8f, 0)}), removeSelf()}));
}

} // namespace zk
