/*
 * Lists the tips that ElevateTipsManager holds, one button each, and hands a tapped one back to
 * it. doLoad makes the window, but the scroll view is made in createList, which is passed to the
 * show effect as a callback. Until it has run _list is null, and updateData does nothing.
 * Afterwards each update event rebuilds the whole list.
 */
#include "module/modules/MainModule/ui/ElevateTipsModule.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "state/item/ElevateTipsManager.h"

namespace zk {

ZK_MODULE(ElevateTipsModule)

namespace {

constexpr Size WindowSize{268, 302}, Panel{226, 190}, Entry{216, 50};
constexpr float FromLeft = 158, PanelY = 30, ClearY = -102, Step = 54, TextScale = .75f;

} // namespace

void ElevateTipsModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::ELEVATETIPS_UPDATE_EVENT, &ElevateTipsModule::updateData, isRegister);
    addEvent(EventName::ELEVATETIPS_CLICK_KEY, &ElevateTipsModule::onClickKey, isRegister);
}

void ElevateTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _window =
        _root->add<Window>(WindowSize, "", WindowType::SpecialLevel)->onClose({this, &ElevateTipsModule::onClose});
    _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(0, PanelY);
    _window->add<Button>(UIUtil::BLUE, L("ElevateTips_qingKongTiShi"), 24.f)
        ->size(170, 50)
        ->pos(0, ClearY)
        ->onTap({this, &ElevateTipsModule::onClear});
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ElevateTipsModule::onClose}, 180, 2001,
                                     {this, &ElevateTipsModule::createList});
}

void ElevateTipsModule::doUnLoad(const Data& loadData) {
    // With _list null again, an update during the next loading waits for createList instead of
    // filling the old view.
    _window = nullptr;
    _list = nullptr;
    UIModule::doUnLoad(loadData);
}

void ElevateTipsModule::createList() {
    // x is turned from a distance to the left edge into one from the middle: in a scene 960 wide,
    // 158 - 480 = -322.
    _window->pos(FromLeft - the<Scene>().size().width / 2, 0)->pin(0, .5f);
    _list = _window->add<ScrollView>(Size{Panel.width, Panel.height - 8})->anchor(.5f, .5f)->pos(0, PanelY);
    updateData();
}

void ElevateTipsModule::updateData() {
    if (!_list) return;
    _list->content()->removeChildren();
    std::vector<Node*> buttons;
    // y falls from the top edge, and each button is placed by its middle: -27, -81, -135. Buttons
    // 50 high at steps of 54 leave gaps of 4.
    float y = -Step / 2;
    for (const ElevateTipsConfig* entry : the<ElevateTipsManager>().getShowTipsCfgList()) {
        auto* button = _list->content()->add<Button>("#common2plist/cm_but_xialahongbai_normal.png");
        button->size(Entry)->pos(Panel.width / 2, y);
        // The pointer is captured, not the entry, so the entry has to outlive the button.
        button->onTap({this, [entry] { the<ElevateTipsManager>().onClick(*entry); }});
        auto* text = button->add<RichText>("#541414【" + entry->name + "】 #7c491a" + entry->desc, 23);
        // The wrap width applies before scaling: 208 / 0.75 is about 277, which is drawn 208 wide
        // and fits the button.
        text->wrap((Entry.width - 8) / TextScale)->align(Align::Centre)->scale(TextScale);
        text->anchor(.5f, .5f)->pos(Entry.width / 2, Entry.height / 2);
        buttons.push_back(button);
        y -= Step;
    }
    if (buttons.empty())
        _list->content()
            ->add<RichText>("有什么可以提升，\n会在这里提醒少侠。", 18, Palette::COLOR_Q_2)
            ->align(Align::Centre)
            ->anchor(.5f, .5f)
            ->pos(Panel.width / 2, -Panel.height / 2);
    _list->toStart();
    the<UIManager>().showObjListAction(buttons, {.vdirection = ObjListAction::Up});
}

void ElevateTipsModule::onClickKey(const TipsKeyEvent& event) {
    // Does the same as a tap on that tip, whether or not it is in the list; a key that the table
    // lacks is ignored.
    if (const ElevateTipsConfig* entry = require<ElevateTipsConfig>().find(event.key))
        the<ElevateTipsManager>().onClick(*entry);
}

void ElevateTipsModule::onClear() {
    the<ElevateTipsManager>().delectElevateTipsAll();
    onClose();
}

} // namespace zk
