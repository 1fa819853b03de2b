/*
 * Leads a guide through its steps: load takes the configuration, startGuide listens for ended
 * items, and nextStep creates and begins all items of the next step. The first item to report its
 * end brings the guide to the following step, which disposes the rest. Past the last step the
 * guide stops listening and reports that it is done. load must succeed before startGuide, as the
 * event it listens to is built from the id.
 */
#include "module/modules/GuideModule/Guide.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "events/Guide.h"

namespace zk {

constexpr int First = 100; // before all others hear that something has ended

static void logError(const std::string& text) {
    if (LOG_LEVEL > 0) WRITE_ERROR(text, "guide");
}

bool Guide::load(int guideId) {
    const GuideConfig* cfg = require<GuideConfig>().find(guideId);
    if (!cfg) logError("get guide config error, guide id is " + std::to_string(guideId));
    else _id = guideId, _cfg = *cfg;
    return cfg != nullptr;
}

void Guide::startGuide(int step) {
    disposeItems();
    the<EventManager>().addEventListener(EventName::guideItemDone(_id), this, &Guide::onItemDone, First);
    // One less, since nextStep counts up before it begins: a start at 3 sets 2.
    _step = step - 1;
    WRITE_INFO("guide " + std::to_string(_id) + " starts at step " + std::to_string(step), "guide");
    nextStep();
}

void Guide::disposeItems() {
    // The map is emptied before the items are disposed, so a call that comes back here meanwhile
    // finds nothing to dispose twice.
    for (auto& [id, item] : std::exchange(_items, {})) item->dispose();
}

Ref<GuideBase> Guide::createItem(int itemId) const {
    const OperateConfig* cfg = require<OperateConfig>().find(itemId);
    if (!cfg) {
        logError("init guide operate error. can not find config, guide operate = " + std::to_string(itemId));
        return nullptr;
    }
    // The first entry of func is the class: "GuideAction" is looked up as
    // ".module.modules.GuideModule.GuideAction".
    std::string kind = cfg->object.func.empty() ? "" : cfg->object.func[0];
    auto item = ClassRegistry::newInstance<GuideBase>(".module.modules.GuideModule." + kind);
    if (item) item->createItem(itemId, *cfg, _id, _step);
    else logError("init guide operate, but operate func is error,opeate=" + std::to_string(itemId));
    return item;
}

void Guide::nextStep() {
    disposeItems();
    ++_step;
    if (_step > int(_cfg.operate.size())) return stopGuide();
    int own = ++_begun;
    // Walks over a copy, as an item may change the guide while it begins.
    for (int id : std::vector(_cfg.operate[std::size_t(_step - 1)])) {
        Ref<GuideBase> item = createItem(id);
        if (!item) continue;
        // Entered before it begins, because onItemDone ignores items that are not in the map.
        _items[id] = item;
        item->beginItem();
        if (own != _begun || isDisposed()) return; // what it has done leads elsewhere
    }
}

void Guide::onItemDone(int itemId) {
    if (!_items.contains(itemId)) return; // of a step that is over
    the<EventManager>().dispatchEvent(EventName::GUIDE_STEP_CHANGE, GuideStep{_id, _step});
    if (!isDisposed()) nextStep();
}

void Guide::jumpToStep(int step) {
    // With five steps, 0 sets _step to 5; nextStep makes it 6, which is past the end, and stops
    // the guide.
    _step = (step > 0 ? step : int(_cfg.operate.size()) + 1) - 1;
    nextStep();
}

void Guide::stopGuide() {
    // Makes a nextStep loop that is still beginning items give up.
    ++_begun;
    the<EventManager>().removeAll(this);
    the<EventManager>().dispatchEvent(EventName::GUIDE_DONE_EVENT, _id);
}

void Guide::dispose() {
    disposeItems();
    the<EventManager>().removeAll(this);
    Disposable::dispose();
}

} // namespace zk
