/*
 * Shows alert boxes, one at a time for each alert type, and passes the player's answer to the
 * caller's handler. showAlert may answer at once from a remembered choice or refuse a type that is
 * already open; otherwise it makes a UIAlert and keeps it in _alert. A button or the cross leads
 * to answer(), and a tap on the mask normally to cancel(); both end in close(), which has the
 * manager take the box out. The manager also removes questions whose asker is gone when a module
 * unloads.
 */
#include "module/manager/AlertManager.h"

#include "base/Log.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "module/LayerManager.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Color ContentColor{68, 64, 61, 255};
constexpr float ContentMargin = 100;
constexpr float ContentY = 35; // the middle of the frame's inner panel
constexpr float PanelFromBottom = 78;
constexpr Size ButtonSize{120, 50};
constexpr std::string_view FrameName = "frame";
constexpr float ButtonFontSize = 20;
constexpr float CheckBoxOverButtons = 60, CheckBoxReach = 16, SideMargin = 20;

} // namespace

// The check box comes last because it is placed from the button row.
UIAlert::UIAlert(const AlertOptions& options)
    : _options(options), _alertType(options.alertType.value_or("")), _noShowTip(options.noShowTip) {
    auto* window = add<Window>(options.size, "", WindowType::SpecialLevel,
                               WindowOptions{.showContentBg = true, .offHeight = PanelFromBottom});
    // The cross reports CANCEL to the handler even where doNothing is set; that option matters
    // just for cancel().
    window->onClose({this, [this] { answer(AlertMode::CANCEL); }})->name(FrameName);
    addContent();
    auto* row = add<Node>()->pos(0, options.btnConY);
    addButtons(row);
    addCheckBox(row);
}

void UIAlert::addContent() {
    // A node from the caller replaces the text and is placed as it is, without making room for a
    // check box.
    if (_options.contentNode) {
        addChild(_options.contentNode.get());
        _options.contentNode->pos(0, ContentY);
        return;
    }
    auto* text = add<RichText>(_options.content, 20, ContentColor)
                     ->wrap(_options.size.width - ContentMargin)
                     ->align(Align::Centre)
                     ->lineSpacing(1)
                     ->pos(0, ContentY);
    if (_noShowTip.empty()) return;
    // A long one makes room for the check box.
    float lowest = _options.btnConY + CheckBoxOverButtons + CheckBoxReach;
    // With the buttons at -120 the check box reaches up to -44. A text 200 high is then raised to
    // 56, so that its lower edge ends there, while one 100 high stays at 35.
    text->y(std::max(ContentY, lowest + text->height() / 2));
}

void UIAlert::addButtons(Node* row) {
    auto button = [this, row](const ButtonImages& images, const std::string& label, Color color, float x,
                              AlertMode mode) {
        row->add<Button>(images, label, ButtonFontSize)
            ->labelColor(color)
            ->size(ButtonSize)
            ->pos(x, -6)
            ->onTap({this, [this, mode] { answer(mode); }});
    };
    std::string yes = _options.yesLabel.empty() ? L("common_alert_yes") : _options.yesLabel;
    std::string no = _options.noLabel.empty() ? L("common_alert_no") : _options.noLabel;
    // Any mode but YES_NO gets a single button in the middle, which answers OK.
    if (_options.mode != AlertMode::YES_NO)
        return button(UIUtil::YELLOW_FLOWER, yes, Palette::COLOR_BTN_YELLO, 0, AlertMode::OK);
    // In a box 400 wide the buttons are at 100 and -100, with yes on the right.
    float side = _options.size.width / 4;
    button(UIUtil::YELLOW_FLOWER, yes, Palette::COLOR_BTN_YELLO, side, AlertMode::YES);
    button(UIUtil::BLUE, no, Palette::COLOR_BTN_BLUE, -side, AlertMode::NO);
}

void UIAlert::addCheckBox(Node* row) {
    if (_noShowTip.empty()) return;
    _noShowBox = add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                               textOrKey(_noShowTip), 18)
                     ->labelColor(Palette::COLOR_NEW_7)
                     ->selected(_options.noShowTipSelect)
                     ->pos(row->x() + _options.noNeedLbX, row->y() + CheckBoxOverButtons);
    // Its label stays in the frame.
    float over = _noShowBox->toParent().apply(_noShowBox->contentBox()).right() - _options.size.width / 2 + SideMargin;
    if (over > 0) _noShowBox->move(-over, 0);
}

bool UIAlert::isNoShowTips() const {
    // Without a check box the cast gives null, which counts as not ticked.
    auto* box = dynamic_cast<CheckBox*>(_noShowBox.get());
    return box && box->selected();
}

// A question is pointless once the owner of its handler is gone, as nobody is left to take the
// answer. A box with just OK stays, and so does one without a handler.
bool UIAlert::isPointless() const {
    return _options.mode == AlertMode::YES_NO && _options.finishHandler && !_options.finishHandler.isAlive();
}

void UIAlert::answer(AlertMode mode) {
    // The handler may clear this very box, so the reference keeps it alive until close() is done.
    Ref<UIAlert> held = this;
    // Cancelling is not remembered, and other answers are only if their bit is in noNeedShowMode.
    // It is stored before the handler runs, so the same question asked from there is already
    // answered.
    if (mode != AlertMode::CANCEL && isNoShowTips() && (_options.noNeedShowMode & int(mode)))
        the<AlertShowManager>().setNoNeedShow(_alertType, _noShowTip, int(mode));
    _options.finishHandler(mode);
    close();
}

void UIAlert::cancel() {
    Ref<UIAlert> held = this;
    // With doNothing the box closes without telling the handler.
    if (!_options.doNothing) _options.finishHandler(AlertMode::CANCEL);
    close();
}

void UIAlert::close() {
    the<UIManager>().addCloseEffect([this] {
        // The answer may have cleared it already and asked the next question of its type.
        if (the<AlertManager>().getAlert(_alertType) == this) the<AlertManager>().clearAlert(_alertType);
    });
}

AlertManager::AlertManager() {
    the<EventManager>().addEventListener(EventName::MODULABLE_UNLOADED, this, &AlertManager::clearPointless);
    // Errors are put on the screen just in debug mode.
    if (DEBUG_FPS)
        the<EventManager>().addEventListener(EventName::ERROR_TRACK_BACK, this, &AlertManager::onShowErrorAlert,
                                             MsgManager::MSG_LOW_LEVEL);
}

void AlertManager::dispose() {
    clearAlertAll();
    the<EventManager>().removeAll(this);
    Disposable::dispose();
}

// Returns null when no box is made, so callers must check. The checks go in order: a type is
// required, then a remembered answer counts, then a box of that type that is still open.
UIAlert* AlertManager::showAlert(AlertOptions options) {
    if (!options.alertType) {
        the<TipsWordManager>().showWord("please define AlertType");
        return nullptr;
    }
    std::string_view type = *options.alertType;
    // 0 means the player must be asked; another value is the AlertMode to answer with. Without a
    // handler the box is shown all the same.
    int remembered = the<AlertShowManager>().isNoNeedShow(type, options.noShowTip);
    if (remembered && options.finishHandler) {
        options.finishHandler(AlertMode(remembered));
        return nullptr;
    }
    // The second request is dropped, and its handler is not called.
    if (getAlert(type)) return nullptr;

    Node* layer = the<LayerManager>().getLayer(options.layer);
    Ref<UIAlert> box = layer->add<UIAlert>(options)->pos(the<Scene>().centre())->pin(.5f, .5f)->z(10000);
    _alert.insert_or_assign(std::string(type), box);
    // The caller's own mask handler replaces cancelling, so the box stays open unless that handler
    // closes it.
    auto onMask = [box = box.get(), own = options.clickMaskHandler] {
        if (own) own();
        else box->cancel();
    };
    the<UIManager>().addUIShowEffect(box.get(), {box.get(), onMask}, options.maskopacity);
    return box.get();
}

UIAlert* AlertManager::getAlert(std::string_view alertType) const {
    auto found = _alert.find(alertType);
    return found == _alert.end() ? nullptr : found->second.get();
}

void AlertManager::clearAlert(std::string_view alertType) {
    auto found = _alert.find(alertType);
    if (found == _alert.end()) return;
    // Held because the map may have the last reference, and because close() passes a type name
    // that lives in the box itself. The entry goes first, so the type is free again while the box
    // is being removed.
    Ref<UIAlert> box = found->second;
    _alert.erase(found);
    box->remove();
}

void AlertManager::clearPointless() {
    // Goes through a copy, since clearAlert erases from the map during the loop.
    for (const auto& [type, box] : std::map(_alert))
        if (box->isPointless()) clearAlert(type);
}

// Starts from the first entry after each removal, so the loop holds no position that an erase
// could spoil.
void AlertManager::clearAlertAll() {
    while (!_alert.empty()) clearAlert(std::string(_alert.begin()->first));
}

void AlertManager::onShowErrorAlert(const std::string& error) {
    Size screen = the<Scene>().size();
    Ref<ScrollView> view = new ScrollView(Size{screen.width - 20, 460});
    view->opacity(200);
    view->content()
        ->add<Label>(L("alert_eorroinfo") + error, 20)
        ->color(Palette::COLOR_NEW_11)
        ->wrap(screen.width - 60)
        ->anchor(0, 1)
        ->x(20);
    // All errors share one type, so those that come while the box is open are not shown. The empty
    // mask handler keeps a stray tap from closing it.
    UIAlert* box = showAlert({.alertType = AlertType::COMMON_SHOW_ERROR,
                              .contentNode = view,
                              .mode = AlertMode::OK,
                              .size = {screen.width - 20, 600},
                              .btnConY = -250,
                              .layer = 14,
                              .clickMaskHandler = {this, [] {}}});
    // The background is made invisible together with its content panel, while the text and button,
    // which aren't its children, stay.
    if (box) box->child<Window>(FrameName)->getBg()->cascadeOpacity(true)->opacity(0); // white on the dark mask
}

} // namespace zk
