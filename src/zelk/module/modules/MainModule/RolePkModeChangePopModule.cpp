/*
 * Lists the attack modes as rows of a window and switches to the one that is tapped. A tap goes
 * through onChosen, which may refuse with a message and leave the window open, and then on to
 * switchTo, which sends the request and closes the window. A guide's event goes straight to
 * switchTo, past the checks made for a tap.
 */
#include "module/modules/MainModule/RolePkModeChangePopModule.h"

#include "base/Instance.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/Combat.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

namespace zk {

ZK_MODULE(RolePkModeChangePopModule)

namespace {

constexpr int OverIcons = 50000;
constexpr Point FromCorner{110, -114}; // of its own upper left corner, from that of the screen
constexpr Size Row{255, 57};
constexpr float RowStep = 58, Width = 285, Frame = 34;
constexpr int AllMode = 4, AllModeWait = 30; // seconds since the last change to it
constexpr Color Brown = Color::rgb(0x795648);

} // namespace

void RolePkModeChangePopModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::GUIDE_SELECT_MODE_EVENT, &RolePkModeChangePopModule::onGuide, isRegister);
}

void RolePkModeChangePopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->z(OverIcons);
    std::vector<PkModeConfig*> modes = the<SkillManager>().getPkModeDataList();
    Size own{Width, RowStep * float(modes.size()) + Frame};
    Size screen = the<Scene>().size();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &RolePkModeChangePopModule::closeSelf}, 1);
    Point corner = Point{FromCorner.x, screen.height + FromCorner.y} - the<Scene>().centre();
    auto* window = _root->add<Window>(own, "", WindowType::SpecialLevel);
    // The window is placed by its middle, so half its size is added to bring its upper left corner
    // to the wanted point.
    window->onClose({this, &RolePkModeChangePopModule::closeSelf})
        ->pos(corner + Point{own.width / 2, -own.height / 2})
        ->pin(0, 1);
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{own.width - 20, own.height - 20});
    // The rows lie evenly about the window's middle: four modes make it 4 * 58 + 34 = 266 high,
    // the first row is at (266 - 34 - 58) / 2 = 87, and the rest follow at 29, -29 and -87.
    float y = (own.height - Frame - RowStep) / 2;
    for (const PkModeConfig* mode : modes) {
        auto* row = window->add<Button>("#common2plist/tongyong_wenzidikuang.png")->size(Row)->pos(0, y);
        row->tag(mode->modeType);
        row->add<Label>(the<PictureCache>().get(mode->flaUrl)->words, 22, Palette::COLOR_NEW_6)
            ->pos(42, Row.height / 2);
        row->add<RichText>(mode->desc, 16.f, Brown)->wrap(155)->anchor(0, .5f)->pos(84, Row.height / 2);
        // The type is copied into the handler, which runs after this loop has ended.
        row->onTap({this, [this, type = mode->modeType] { onChosen(type); }});
        y -= RowStep;
    }
}

void RolePkModeChangePopModule::onChosen(int mode) {
    auto& tips = the<TipsWordManager>();
    auto& role = the<RoleManager>();
    const PlayerRecord* human = role.getHumanData();
    if (human && human->getPkMode() == mode) return tips.showKey("pkModeIsCurrent");
    const CopyProcessor* copy = the<CopyManager>().getCurProcessor();
    // Outside a copy there is no processor and so no refusal; inside one, a text that is not empty
    // forbids the mode and is shown as the reason.
    if (std::string refusal = copy ? copy->getPkModeChangeTips(mode) : ""; !refusal.empty())
        return tips.showWord(refusal);
    if (mode == AllMode) {
        // With the last change at second 1000 and the server now at 1012, 1000 + 30 - 1012 leaves
        // 18 seconds to wait; from 1030 on the switch goes through.
        std::int64_t wait = role.getPkChangeTime() + AllModeWait - the<SchedulerCaller>().getServerTime();
        if (wait > 0) return tips.showKey("boss_haishengmiaofanjimoshi", wait);
        // Reached only when nothing has refused the switch, so a refused tap leaves the stored
        // time alone.
        role.resetPkChangeTime();
    }
    switchTo(mode);
}

// The client answers itself, so that all follow at once.
void RolePkModeChangePopModule::switchTo(int mode) {
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("fightModeBtn"));
    request(CGSwitchPKModeReq{mode});
    the<MsgManager>().dispatchMsg(GCSwitchPKModeRsp{mode});
    closeSelf();
}

void RolePkModeChangePopModule::onGuide(const GuidePkModeEvent& event) { switchTo(event.pkMode); }

} // namespace zk
