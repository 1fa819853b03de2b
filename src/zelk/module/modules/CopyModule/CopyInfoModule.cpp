/*
 * Runs the side display of a copy: one or two tabs with their panels, the exit and exchange
 * buttons, and the countdowns. The current processor supplies the titles, and each title names the
 * panel class that is created on first use and then kept in _panels. Entering a scene resets
 * titles and state; later copy states are stored and handed to all panels, and a panel made
 * afterwards gets the stored one. A trigger that fires each second moves the countdowns on and
 * passes the time to the panels.
 */
#include "module/modules/CopyModule/CopyInfoModule.h"

#include "core/DateUtil.h"
#include "core/TriggerManager.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/processor/Processor0.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"

namespace zk {

ZK_MODULE(CopyInfoModule)

namespace {

constexpr std::string_view PanelPath = ".module.modules.CopyModule.ui.", TaskPanel = "TaskCopyUI",
                           SecondTrigger = "copy_info_second_trigger";
constexpr std::string_view NoGround = "#common2plist/cm_null.png",
                           OnlyGround = "#main2plist/cm_but_renwuzhuizhong_pressed.png",
                           ChosenGround = "#main2plist/cm_but_duiwu_pressed.png";
// The x values are measured from the left edge. Folding shifts the line of tabs by -260, while the
// exit button only moves from 289 to 79 and so stays in view beside the arrow.
constexpr float AboveCentre = 140, LineY = 23, Folded = -260, FoldTime = .2f;
constexpr float ArrowX = 27, ExitX = 289, FoldedExitX = 79, ExchangeX = 286, BesideExit = 58;
constexpr int FoldInterval = 300; // milliseconds
constexpr Size OnlyTab{206, 40}, FirstTab{103, 40}, SecondTab{105, 40}, EndBar{236, 57};
constexpr float OnlyX = 155, FirstX = 103, SecondX = 205, WordsY = 175, EndFromTop = 38;

BaseProcessor& rules() { return BaseProcessor::current(); }
// Gives null when the processor is of another type, so callers have to test it.
Processor0* global() { return dynamic_cast<Processor0*>(the<CopyManager>().getProcessor0()); }

// A title without a picture for the chosen state uses its normal one.
const std::string& chosenWord(const CopyTitle& title) {
    return title.fontImgS.empty() ? title.fontImg : title.fontImgS;
}

void setTab(Button* tab, std::string_view ground, Size size, const std::string& word) {
    // A lone tab is never enabled, so it keeps its own ground in the last picture too, where a tab
    // of a pair gets the chosen one.
    tab->images({ground, ChosenGround, ground == OnlyGround ? OnlyGround : ChosenGround})->size(size);
    tab->face(word.empty() ? NoGround : word);
}

} // namespace

void CopyInfoModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&CopyInfoModule::onCopyInfo, isRegister);
    addEvent(EventName::COPY_INFO_RESET_INFO, &CopyInfoModule::onResetInfo, isRegister);
    addEvent(EventName::COPY_INFO_RESET_TITLE_INFO, &CopyInfoModule::onResetTitles, isRegister);
    addEvent(EventName::COPY_INFO_SET_LEFT_TIME, &CopyInfoModule::onTimes, isRegister);
    addEvent(EventName::COPY_EXIT_TIME, &CopyInfoModule::onExitTime, isRegister);
    addEvent(EventName::MAIN_ICON_EXPAND_OR_HIDE, &CopyInfoModule::onMenu, isRegister);
}

void CopyInfoModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->z(10);
    _content = _root->add<Node>()->z(1);
    _line = _root->add<Node>();
    _clock = _root->add<Node>();
    _line->add<Sprite9>("image/fenjie_heitiao.png", Size{210, 40})->anchor(0, .5f)->pos(50, LineY);
    for (int i = 0; i < 2; ++i) {
        _tabs[i] = _line->add<Button>(NoGround);
        // Tabs are numbered 1 and 2 from here on; 0 in _selected means that none is chosen yet.
        _tabs[i]->onTap({this, [this, i] { selectTab(i + 1); }});
    }
    _arrow = _content->add<Button>("#main2plist/cm_but_renwu_jiantou_normal.png")->pos(ArrowX, LineY)->z(2);
    _arrow->name("fold")->clickInterval(FoldInterval)->onTap({this, &CopyInfoModule::fold});
    the<TriggerManager>().addSecTrigger(SecondTrigger, {this, &CopyInfoModule::onSecond});
    // It may open long after the hero has come here.
    onResetInfo();
    // This has to follow onResetInfo, which clears _state and would throw the stored copy state
    // away again.
    if (const Processor0* copies = global(); copies && copies->getCopyState()) onCopyInfo(*copies->getCopyState());
}

void CopyInfoModule::doUnLoad(const Data& loadData) {
    the<TriggerManager>().delSecTrigger(SecondTrigger);
    closePanels();
    // showExit and showTitles keep a button that they already have, so these must be null for the
    // next load to make new ones.
    _exit = _exchange = nullptr;
    _start = _leave = _end = {};
    _state.reset();
    _isFolded = false;
    UIModule::doUnLoad(loadData);
}

void CopyInfoModule::dispose() {
    // The trigger calls into this object and has to be gone before the object is. Panels that an
    // unload has already closed are no longer in the map, so closing them again does nothing.
    the<TriggerManager>().delSecTrigger(SecondTrigger);
    closePanels();
    UIModule::dispose();
}

// ---- what there is to see in this scene

void CopyInfoModule::onResetInfo() {
    closePanels(TaskPanel); // which has much to read again
    // The kept panel is hidden until the new titles ask for it, when showPanel finds it and shows
    // it again.
    hidePanel(std::string(TaskPanel));
    // Otherwise showPanel would hand the last copy's state to a panel made for the new one.
    _state.reset();
    const CopyTypeConfig* type = rules().getCurTypeCfg();
    _hangup = type && type->hangup == 1;
    // Each scene may start the hangup once more.
    _hasHungUp = false;
    // The left edge of the scene, counted from its centre: a width of 960 gives -480. The copy
    // type can shift the height.
    Point place{-the<Scene>().size().width / 2, AboveCentre + float(type ? type->offsetY : 0)};
    _content->pos(place)->pin(0, .5f);
    // The fold outlives a change of scene, so the line goes straight to its folded place.
    _line->pos(place.x + (_isFolded ? Folded : 0), place.y)->pin(0, .5f);
    // Comes before showTitles, which places the exchange button according to whether there is an
    // exit.
    showExit(hasExit());
    readTitles();
    showTitles();
}

void CopyInfoModule::onResetTitles(const CopyTitlesEvent& event) {
    // These panels are disposed and not just hidden, so a title that names one again gets a fresh
    // panel.
    for (const std::string& name : event.clearUiList) closePanel(name);
    readTitles();
    showTitles();
}

void CopyInfoModule::readTitles() {
    _titles = rules().getTitleInfoList();
    _exchangeTitle = rules().getExchangeInfo();
    _isExchanged = _exchangeTitle.has_value();
    if (!_isExchanged) return;
    // The exchange title takes over the first tab and leaves a second one alone. Without usual
    // titles it becomes the only one.
    if (_titles.empty()) _titles.push_back(*_exchangeTitle);
    else _titles.front() = *_exchangeTitle;
}

bool CopyInfoModule::hasExit() {
    const CopyTypeConfig* type = rules().getCurTypeCfg();
    return type && type->exitState > 0;
}

void CopyInfoModule::showExit(bool isShown) {
    // Calling this again with the same value changes nothing: a button is removed only if there is
    // one and made only if there is none.
    if (!isShown && _exit) std::exchange(_exit, nullptr)->remove();
    if (!isShown || _exit) return;
    _exit = _content->add<Button>("#main2plist/cm_but_tuichu.png")->pos(_isFolded ? FoldedExitX : ExitX, LineY)->z(2);
    _exit->name("exit")->onTap({this, [] { rules().doExitCopy(); }});
}

// ---- tabs

void CopyInfoModule::showTitles() {
    // Without this selectTab would return early when the same number is chosen again, and the new
    // titles would get no panel.
    _selected = 0;
    bool hasTwo = _titles.size() > 1;
    _line->visible(!_titles.empty());
    _tabs[1]->visible(hasTwo);
    _tabs[0]->enabled(hasTwo)->pos(hasTwo ? FirstX : OnlyX, LineY);
    _tabs[1]->pos(SecondX, LineY);
    if (hasTwo) {
        setTab(_tabs[0], NoGround, FirstTab, _titles[0].fontImg);
        setTab(_tabs[1], NoGround, SecondTab, _titles[1].fontImg);
        // The second tab wins unless the first is marked as selected.
        selectTab(_titles[0].isSelect ? 1 : 2);
    } else if (!_titles.empty()) {
        setTab(_tabs[0], OnlyGround, OnlyTab, chosenWord(_titles[0]));
        showPanel(_titles[0].uiName);
    }
    if (!_exchangeTitle && _exchange) std::exchange(_exchange, nullptr)->remove();
    if (!_exchangeTitle || _exchange) return;
    // With an exit the button moves from 286 to 344 to clear it. It hangs on the line and folds
    // along with it.
    _exchange = _line->add<Button>("#main2plist/cm_but_qiehuan.png")->pos(ExchangeX + (_exit ? BesideExit : 0), LineY);
    _exchange->name("exchange")->countsOnce()->onTap({this, &CopyInfoModule::exchange});
}

void CopyInfoModule::selectTab(int number) {
    if (_titles.size() < 2 || number == _selected) return;
    _selected = number;
    // For two tabs 1 - chosen is the other index: number 2 gives chosen 1 and other 0.
    std::size_t chosen = std::size_t(number) - 1, other = 1 - chosen;
    // The chosen tab is disabled, so only the other one can be tapped.
    _tabs[chosen]->enabled(false)->face(chosenWord(_titles[chosen]));
    _tabs[other]->enabled(true)->face(_titles[other].fontImg);
    hidePanel(_titles[other].uiName);
    showPanel(_titles[chosen].uiName);
}

// The first tab shows what it usually does, or again what goes on just now.
void CopyInfoModule::exchange() {
    if (_selected == 2 || _titles.empty()) return;
    // Copied, because the titles are replaced below and the old panel still has to be hidden.
    std::string old = _titles.front().uiName;
    if (_isExchanged) {
        std::vector<CopyTitle> usual = rules().getTitleInfoList();
        // With nothing to change to, the method leaves before the flag is turned, so _isExchanged
        // keeps matching what is shown.
        if (usual.empty()) return;
        _titles = std::move(usual);
    } else if (auto title = rules().getExchangeInfo()) {
        _titles.front() = *title;
    } else {
        return;
    }
    _isExchanged = !_isExchanged;
    hidePanel(old);
    _tabs[0]->face(chosenWord(_titles.front()));
    showPanel(_titles.front().uiName);
}

// ---- panels

CopyInfoUI* CopyInfoModule::panel(std::string_view uiName) const {
    auto found = _panels.find(uiName);
    return found == _panels.end() ? nullptr : found->second.get();
}

void CopyInfoModule::showPanel(const std::string& uiName) {
    // A panel made earlier is only shown again; it has had every state in the meantime, as
    // onCopyInfo also reaches hidden panels.
    if (CopyInfoUI* made = panel(uiName)) return made->show();
    auto made = ClassRegistry::newInstance<CopyInfoUI>(std::string(PanelPath) + uiName);
    if (!made) return;
    // An unknown class name has left by now, so the map holds no null panels.
    _panels[uiName] = made;
    made->create(_content);
    made->getContainer()->z(3); // its windows lie over the tabs and the buttons beside them
    made->load();
    // A new panel starts unfolded and must be told of the fold, then of the state that arrived
    // before it existed.
    if (_isFolded) made->expand(false);
    if (_state) made->updateUI(*_state, rules().getCurCopyCfg(), rules().getCurSceneCfg());
}

void CopyInfoModule::hidePanel(const std::string& uiName) {
    if (CopyInfoUI* shown = panel(uiName)) shown->hide();
}

void CopyInfoModule::closePanel(std::string_view uiName) {
    auto found = _panels.find(uiName);
    if (found == _panels.end()) return;
    // Holds the panel while its entry is erased, so that dispose runs on a live object which the
    // map no longer lists.
    Ref<CopyInfoUI> closed = found->second;
    _panels.erase(found);
    closed->dispose();
}

void CopyInfoModule::closePanels(std::string_view except) {
    // Runs over a copy of the map, since closePanel erases from the real one and would break the
    // loop.
    for (const auto& [name, panel] : std::map(_panels))
        if (name != except) closePanel(name);
}

void CopyInfoModule::fold() {
    _isFolded = !_isFolded;
    _arrow->scaleX(_isFolded ? -1 : 1);
    // The target is absolute: with the content at -480 the line goes to -740 and back. The exit
    // button is a child of the content and needs its own move.
    _line->run(moveXTo(FoldTime, _content->x() + (_isFolded ? Folded : 0)));
    if (_exit) _exit->run(moveXTo(FoldTime, _isFolded ? FoldedExitX : ExitX));
    for (const auto& [name, panel] : std::map(_panels)) panel->expand(!_isFolded);
}

// ---- the state of the copy, and its countdowns

void CopyInfoModule::onCopyInfo(const GCGetCopyInfoRsp& state) {
    // A state of another copy must not reach these panels or the end clock.
    if (!rules().isOfThisCopy(state.copyId)) return;
    _state = state;
    // The copy keeps the loop and each panel valid even if an update opens or closes panels.
    for (const auto& [name, panel] : std::map(_panels))
        panel->updateUI(state, rules().getCurCopyCfg(), rules().getCurSceneCfg());
    _end.left = state.time;
}

void CopyInfoModule::onTimes(const CopyTimesEvent& times) {
    // An event may carry only some of the times; those it leaves out go on counting as they were.
    if (times.startLeftTime) _start.left = times.startLeftTime;
    if (times.leaveLeftTime) _leave.left = times.leaveLeftTime;
    if (times.overLeftTime) _end.left = times.overLeftTime;
}

void CopyInfoModule::onSecond(std::int64_t now) {
    _start.step();
    showCountdown(_start, "word/fubendating_ksihi.png");
    _leave.step();
    showCountdown(_leave, "word/fubendating_tuichufuben.png");
    // Noted before the step, so that the second in which the time runs out still reaches
    // showCopyEnd, which then removes the clock.
    bool wasRunning = _end.left.has_value();
    _end.step();
    // While the start countdown runs, the end clock is not drawn and the hangup does not begin.
    if (wasRunning && !_start.left) {
        showCopyEnd();
        // The flag is set on the first pass whether or not this copy type hangs up, so setHangup
        // is called at most once after each reset.
        if (!std::exchange(_hasHungUp, true) && _hangup) the<HangupManager>().setHangup(true);
    }
    for (const auto& [name, panel] : std::map(_panels)) panel->onSecondUpdate(now, _end.left);
}

void CopyInfoModule::showCountdown(Countdown& countdown, std::string_view word) {
    if (!countdown.left) {
        // The member is cleared along with the removal, so a later countdown builds a new view.
        if (countdown.view) std::exchange(countdown.view, nullptr)->remove();
        return;
    }
    if (!countdown.view) {
        countdown.view = _root->add<Node>()->pos(0, WordsY);
        countdown.view->add<Sprite>(word)->anchor(0, .5f);
        // The number ends 6 left of the word, so more digits grow away from it.
        countdown.view->add<Node>()->name("number")->anchor(1, .5f)->pos(-6, 0);
    }
    GameUtil::numToPic(countdown.view->child("number"), int(*countdown.left), NumCol::COPYDAOJISHI);
}

void CopyInfoModule::showCopyEnd() {
    if (!_end.left) {
        if (_end.view) std::exchange(_end.view, nullptr)->remove();
        return;
    }
    if (!_end.view) {
        _end.view = _clock->add<Sprite9>("#main2plist/zhujiemian_xitongtishitiao.png", EndBar)
                        ->pos(0, the<Scene>().size().height / 2 - EndFromTop)
                        ->pin(.5f, 1);
        _end.view->add<Node>()->name("number")->anchor(.5f, .5f)->pos(EndBar.width / 2, EndBar.height / 2);
    }
    Node* number = _end.view->child("number");
    GameUtil::numToPic(number, DateUtil::getTimeStr3(*_end.left), NumCol::DAOJISHI, 3);
    // Shrinks a number too wide for the bar: 236 - 40 leaves 196, so a width of 245 is scaled by
    // 0.8, and a narrower one keeps its size.
    number->scale(std::min(1.f, (EndBar.width - 40) / number->width()));
}

} // namespace zk
