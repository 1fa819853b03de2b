/*
 * Carries one item of a guide step from its beginning to its end. The guide calls createItem and
 * then beginItem, which loads the item, announces it and runs the subclass's begin. Whatever
 * finishes the item leads to endItem, which cleans up and sends the event that the guide waits
 * for. An end asked for during begin is put on a timer, so the guide is never told while it is
 * still starting the step. Timers are recorded by name, so that dispose can take back those still
 * open.
 */
#include "module/modules/GuideModule/GuideBase.h"

#include "base/Log.h"
#include "engine/Button.h"
#include "events/Guide.h"
#include "module/LayerManager.h"
#include "module/util/UIUtil.h"
#include "state/task/GuideManager.h"

#include <charconv>

namespace zk {
namespace {

constexpr std::string_view SkipTimer = "guide_show_skip_btn_delay";
constexpr double SkipAfter = 10;
constexpr Point SkipAt{140, 60};
constexpr Size SkipSize{130, 44};
constexpr int SkipOrder = 20000;

// Accepts a text only if all of it is a number that fits an int: "12" gives 12, while "12a", ""
// and "+5" give nothing.
std::optional<int> wholeNumber(const std::string& text) {
    int number = 0;
    const char* end = text.data() + text.size();
    auto [last, fault] = std::from_chars(text.data(), end, number);
    return fault == std::errc() && last == end ? std::optional(number) : std::nullopt;
}

} // namespace

Data guideData(const LoadFields& fields) {
    if (fields.empty()) return {};
    // Only a single field with the key "1" stands for a bare value. One named "2" stays a field,
    // as do two or more.
    if (fields.size() > 1 || fields.begin()->first != "1") return fields;
    const std::string& value = fields.begin()->second;
    // Tried in the order truth value, number, text: "true" becomes a bool, "7" the int 7 and "7a"
    // stays a string.
    if (value == "true" || value == "false") return value == "true";
    if (auto number = wholeNumber(value)) return *number;
    return value;
}

void GuideBase::createItem(int itemId, const OperateConfig& cfg, int guideId, int step) {
    _itemId = itemId, _cfg = cfg, _guideId = guideId, _step = step;
    // Makes timer names differ between items: guide 12 and item 305 give "12_305", which tagged
    // puts behind the name.
    _tag = std::to_string(guideId) + "_" + std::to_string(itemId);
}

std::string GuideBase::field(const char* name) const {
    auto found = object().data.find(name);
    return found == object().data.end() ? std::string() : found->second;
}

void GuideBase::tell(std::string_view event, std::string_view word) const {
    // With the log level at 0 or below the event is left out along with the log line, so nothing
    // that the guide needs may depend on it.
    if (LOG_LEVEL <= 0) return;
    WRITE_INFO(std::string(word) + " guide operate guide = " + std::to_string(_guideId) +
                   " operate = " + std::to_string(_itemId),
               "guide");
    the<EventManager>().dispatchEvent(event, GuideOperateEvent{_cfg.name, _guideId, _itemId});
}

void GuideBase::beginItem() {
    // Set before load, so that an end asked for by anything from here on is put off by endItem.
    _begins = true;
    load();
    tell(EventName::GUIDE_BEGIN_OPERATE_EVENT, "begin");
    // Listeners of the begin event may have disposed the item, and then it must neither show nor
    // start anything.
    if (isDisposed()) return;
    if (_cfg.canSkip > 0) showSkipBtn();
    begin();
    _begins = false;
}

void GuideBase::endItem() {
    // The id is 0 before createItem and after dispose, so a late timer or tap ends nothing.
    if (isDisposed() || !_guideId) return;
    if (_begins) return endSoon();
    // The event at the end makes the guide drop its reference; without this one the object could
    // be gone while its method still runs.
    Ref<GuideBase> held = this; // the guide lets it go
    clear();
    unload();
    // Takes back the delayed end, which would otherwise still be waiting if something else ended
    // the item first.
    if (!_endTimer.empty()) removeTimer(_endTimer);
    tell(EventName::GUIDE_END_OPERATE_EVENT, "end");
    // Must come last, as the guide disposes this item while it handles the event. If a listener of
    // the end event has disposed it already, the guide is not told.
    if (!isDisposed()) the<EventManager>().dispatchEvent(EventName::guideItemDone(_guideId), _itemId);
}

void GuideBase::dispose() {
    if (isDisposed()) return;
    clear();
    // The list is moved out before the callers are removed, so it is empty should anything come
    // back to it.
    for (const std::string& timer : std::exchange(_timers, {})) the<SchedulerCaller>().removeCaller(timer);
    if (_skip) std::exchange(_skip, nullptr)->remove();
    Processable::dispose();
    _guideId = _itemId = 0;
}

// ---- time

void GuideBase::addTimer(const std::string& name, Callback<void(double)> function, int count, double interval) {
    if (isDisposed()) return; // what it has done has ended it
    _timers.push_back(name);
    the<SchedulerCaller>().addCaller(name, std::move(function), count, interval);
}

void GuideBase::removeTimer(const std::string& name) {
    std::erase(_timers, name);
    the<SchedulerCaller>().removeCaller(name);
}

// Ends the item by a timer that runs once. The name is kept so that endItem can remove it when
// another way to the end is quicker.
void GuideBase::delayEndItem(const std::string& name, double time) {
    _endTimer = name;
    addTimer(name, {this, &GuideBase::endItem}, 1, time);
}

void GuideBase::endGuide(bool comesAgain) {
    // Either the manager puts the guide off for another time, or an event has it killed.
    if (comesAgain) the<GuideManager>().postpone(_guideId);
    else the<EventManager>().dispatchEvent(EventName::GUIDE_KILL_GUIDE_EVENT, _guideId);
}

// ---- events

void GuideBase::hear(const std::vector<std::string>& event, std::function<void()> then) {
    // An event without values to compare is not listened to.
    if (event.size() < 2) return;
    std::vector<std::string> values(event.begin() + 1, event.end());
    auto& events = the<EventManager>();
    // What it carries is as the table writes it.
    if (std::ranges::all_of(values, [](const std::string& value) { return wholeNumber(value).has_value(); }))
        events.addEventListener<int>(event[0], this, [values, then](int value) {
            // The number is compared as text with the listed values: {"name", "3", "5"} reacts to
            // 3 and 5. A single value that is no whole number makes the listener expect strings
            // instead.
            if (std::ranges::count(values, std::to_string(value))) then();
        });
    else
        events.addEventListener<std::string>(event[0], this, [values, then](const std::string& value) {
            if (std::ranges::count(values, value)) then();
        });
}

void GuideBase::tellUnknown(std::string_view function) {
    if (LOG_LEVEL > 0)
        WRITE_ERROR("operate " + std::to_string(_itemId) + " has no function \"" + std::string(function) + "\"",
                    "guide");
    // An unknown function ends the item as a known one would, so the guide goes on past it.
    endSoon();
}

// ---- the way out

void GuideBase::showSkipBtn() {
    // The button is made at once but stays hidden without a handler until the timer fires. dispose
    // removes it.
    _skip = the<LayerManager>()
                .getLayer(LAYER::PLOT_LAYER)
                ->add<Button>(UIUtil::BLUE)
                ->size(SkipSize)
                ->face("word/xinshouyindao_zi_tiaoguoyindao.png")
                ->pos(SkipAt)
                ->pin(0, 0)
                ->z(SkipOrder)
                ->visible(false);
    // After ten seconds the button appears, and a tap on it takes the same way out as a normal
    // end.
    addTimer(tagged(SkipTimer),
             {this,
              [this] {
                  _skip->visible(true)->onTap({this, &GuideBase::endItem});
              }},
             1, SkipAfter);
}

} // namespace zk
