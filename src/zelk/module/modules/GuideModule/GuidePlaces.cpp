/*
 * Finds where on the screen a control lies that a guide wants to point at. Both lookups walk the
 * node tree depth first through search(), one by name or shown text, the other by the item in a
 * cell, and accept a match when the node on top at its middle belongs to it. The manager at the
 * end answers the two asking events with the middle of the place found, and stays silent when
 * there is none.
 */
#include "module/modules/GuideModule/GuidePlaces.h"

#include "core/Processable.h"
#include "engine/Scene.h"
#include "events/Guide.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/util/TopNode.h"
#include "state/item/ItemData.h"

#include <functional>

namespace zk {
namespace {

constexpr Size Largest{520, 300}; // of a control; what is larger is a panel that holds some

Rect placeOf(const Node* node) {
    bool hasSize = node->width() > 0 && node->height() > 0;
    // A node without a size of its own is measured by its content box instead.
    return node->toScreen().apply(hasSize ? Rect{0, 0, node->width(), node->height()} : node->contentBox());
}

// The cells of a bag leave their touches to it.
const Node* cellOf(const Node* node) {
    while (node && !dynamic_cast<const ItemCell*>(node)) node = node->parent();
    return node;
}

// Words lie on their control or beside its picture.
std::optional<Rect> reachable(const Node* words) {
    Rect place = placeOf(words);
    Size screen = the<Scene>().size();
    Point middle = place.middle();
    if (!Rect{0, 0, screen.width, screen.height}.contains(middle)) return std::nullopt;
    const Node* top = topNodeAt(middle, the<LayerManager>().getLayer(LAYER::PLOT_LAYER));
    // The top node belongs to the words if one lies inside the other, or if it lies under the
    // words' parent, as a picture beside its label does.
    if (!top || !(isPartOf(words, top) || isPartOf(top, words) || isPartOf(top, words->parent()))) return std::nullopt;
    const Node* cell = cellOf(words);
    // For a cell, top may be the bag around it, which could fail the size check below, so the
    // cell's own box is taken.
    place = placeOf(cell ? cell : top);
    if (place.width > Largest.width || place.height > Largest.height) return std::nullopt;
    return place;
}

std::optional<Rect> search(const Node* node, const std::function<bool(const Node*)>& isMeant) {
    // An unseen node rules out its whole branch. Opacity 0 does so only where it cascades, because
    // otherwise the children can still be seen.
    if (!node->visible() || (node->cascadesOpacity() && node->opacity() <= 0)) return std::nullopt;
    // A match that no touch reaches does not end the search: a covered button gives way to a later
    // one with the same text.
    if (isMeant(node))
        if (auto place = reachable(node)) return place;
    for (const Ref<Node>& child : node->children())
        if (auto place = search(child.get(), isMeant)) return place;
    return std::nullopt;
}

// Answers steps that ask for a place as soon as there is one.
class GuidePlaceFinder : public BaseManager {
protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::GUIDE_CLICK_GET_DYNAMIC_POS_EVENT, &GuidePlaceFinder::onPlace, isRegister);
        addEvent(EventName::GUIDE_CLICK_MOVE_BAG_ITEM_POSITION, &GuidePlaceFinder::onItem, isRegister);
    }

private:
    static ScreenPos middle(const Rect& place) { return {place.middle().x, place.middle().y}; }
    void onPlace(const GuidePlaceEvent& asked) {
        if (auto place = GuidePlaces::find(asked.where))
            the<EventManager>().dispatchEvent(EventName::GUIDE_CLICK_SET_DYNAMIC_POS_EVENT,
                                              GuidePlaceEvent{asked.where, middle(*place)});
    }
    void onItem(ItemId itemId) {
        if (auto place = GuidePlaces::findItem(itemId))
            the<EventManager>().dispatchEvent(EventName::GUIDE_CLICK_GET_BAG_ITEM_POSITION,
                                              GuideItemPosEvent{itemId, middle(*place)});
    }
};
ZK_MANAGER(GuidePlaceFinder)

} // namespace

std::optional<Rect> GuidePlaces::find(std::string_view where) {
    const Node* in = the<Scene>().root();
    // The text is split at its first colon; for "Forge:强化" the search for 强化 starts at the root of
    // the module Forge, and yields nothing unless that module is open.
    if (std::size_t colon = where.find(':'); colon != std::string_view::npos) {
        std::string_view key = where.substr(0, colon);
        auto* module = dynamic_cast<UIModule*>(the<ModuleManager>().getModule(key));
        if (!module || !the<ModuleManager>().isOpen(key)) return std::nullopt;
        in = module->getRoot();
        where.remove_prefix(colon + 1);
    }
    const Node* own = the<LayerManager>().getLayer(LAYER::PLOT_LAYER);
    // The captured view still points at the caller's characters, which is enough because search()
    // is done before find() returns. Nodes in the plot layer are left out, so that a guide's own
    // words are not taken for the control they speak of.
    return search(in, [where, own](const Node* node) {
        return (node->name() == where || node->shownText() == where) && !isPartOf(node, own);
    });
}

std::optional<Rect> GuidePlaces::findItem(std::uint32_t itemId) {
    return search(the<Scene>().root(), [itemId](const Node* node) {
        auto* cell = dynamic_cast<const ItemCell*>(node);
        // A cell without item data is passed over.
        return cell && cell->getItemData() && cell->getItemData()->getItemId() == itemId;
    });
}

} // namespace zk
