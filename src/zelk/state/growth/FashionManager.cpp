#include "state/growth/FashionManager.h"

#include "events/Role.h"
#include "protocol/GameEnum.h"
#include "state/item/BagManager.h"

namespace zk {

ZK_MANAGER(FashionManager)

void FashionManager::registerAll(bool isRegister) {
    registerCmd(&FashionManager::onGCAddFashionNotify, isRegister);
    registerCmd(&FashionManager::onGCDressFashionRsp, isRegister);
    registerCmd(&FashionManager::onGCUpgradeFashionStarRsp, isRegister);
}

void FashionManager::clear() {
    _fashions.clear();
    _worn = {};
    _known = false;
    _onKnown = {};
}

void FashionManager::onGCAddFashionNotify(const GCAddFashionNotify& gained) {
    for (const FashionRecord& fashion : gained.fashionList) _fashions[fashion.fashionId] = fashion;
    _known = true;
    if (auto known = std::exchange(_onKnown, {})) known();
}

void FashionManager::onGCUpgradeFashionStarRsp(const GCUpgradeFashionStarRsp& raised) {
    FashionRecord& fashion = _fashions[raised.fashionId];
    fashion.fashionId = raised.fashionId;
    fashion.fashionStar = raised.fashionStar;
}

bool FashionManager::checkFashionRedWidget() const { return !the<BagManager>().getFashionInBag().empty(); }

bool FashionManager::checkCanGemMountWidget(bool, int) {
    the<EventManager>().dispatchEvent(EventName::ROLE_MODULE_CHECK_RED_WIDGET, IndexEvent{GameDef::ROLE_PAGE_FASON});
    return checkFashionRedWidget();
}

} // namespace zk
