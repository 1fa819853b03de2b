/*
 * Slides a strip in at the right edge that says whether the wisdom book is about to run out or has
 * done so. doLoad settles this once from the data's showType and keeps it in _isOver, which picks
 * the text and later the way that onBaseBtn leads. The strip and its button share that handler;
 * without a tap the notice closes the module after ShownSeconds.
 */
#include "module/modules/BagModule/WisdomRightTipsModule.h"

#include "base/Format.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "loaddata/Bag.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/window/SideNotice.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(WisdomRightTipsModule)

namespace {

constexpr Size Strip{322, 98};
constexpr float Speed = 800; // points a second
constexpr double ShownSeconds = 8;

// Whole minutes are split into days, hours and minutes, and the days are left out at zero. 93784
// seconds are 1563 minutes, which gives 1 day, 02 hours and 03 minutes.
std::string timeLeft(double seconds) {
    int minutes = int(seconds / 60), days = minutes / 1440;
    std::string clock = format("%02d时%02d分", minutes / 60 % 24, minutes % 60);
    return days > 0 ? std::to_string(days) + "天" + clock : clock;
}

} // namespace

void WisdomRightTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* data = loadData.find<WisdomRightTipsData>();
    WisdomRightTipsData told = data ? *data : WisdomRightTipsData();
    // Any showType other than 1 counts as run out.
    _isOver = told.showType != 1;
    auto* strip = _root->add<Node>();
    strip->add<Sprite9>("#main2plist/zhujiemian_huodexinzhuagnbei.png", Strip)
        ->onTap({this, &WisdomRightTipsModule::onBaseBtn});
    strip->add<Sprite>("image/shenzhishu_daojukuang.png")->size(74, 74)->pos(-112, 0);
    strip->add<Sprite>("image/icon_shenzhishu.png")->size(60, 60)->pos(-112, 0);
    strip->add<RichText>(_isOver ? "#f6ff00天书已过期" : "#f6ff00天书即将过期", 20)->anchor(0, .5f)->pos(-62, 20);
    auto* left = strip->add<Countdown>(
        18.f, Palette::COLOR_NEW_12,
        CountdownOptions{.over = std::string(Palette::COLOR_NEW_14_STR) + "已过期", .format = &timeLeft});
    // The countdown ends one second before the time that was told.
    left->lasts(told.leftTime - 1)->anchor(0, .5f)->pos(-62, -16);
    strip->add<Button>(UIUtil::YELLOW, L("MiniSit_chaKang"), 18.f)
        ->size(84, 38)
        ->pos(106, -14)
        ->onTap({this, &WisdomRightTipsModule::onBaseBtn});
    strip->add<SideNotice>()->lasts(ShownSeconds, {this, [this] { closeSelf(); }});
    Point rest = SideNotice::place(Strip);
    // Starts wholly off the screen: at a width of 1000 the centre is at 500 + 161 = 661.
    strip->pos(the<Scene>().size().width / 2 + Strip.width / 2, rest.y)->pin(1, .5f);
    strip->run(moveTo((strip->x() - rest.x) / Speed, rest));
}

void WisdomRightTipsModule::onBaseBtn() {
    auto& modules = the<ModuleManager>();
    if (_isOver) {
        modules.openOrTell("WisdomBookStateTips");
    } else {
        modules.openOrTell(RoleData{.openPage = GameDef::ROLE_PAGE_BAG, .flying = true});
        // Sent after the role screen has been opened, so that a listener which registers on
        // opening gets it too.
        the<EventManager>().dispatchEvent(EventName::EQUIP_TYPE_CHANGE_EQUIPT, int(GameDef::EQUIP_FLY));
        // The time left is asked for anew, since the told value has aged while the strip was
        // shown.
        modules.openOrTell(WisdomBookTipsData{.leftTime = the<RoleManager>().getWisdomBookLeftTime()});
    }
    closeSelf();
}

} // namespace zk
