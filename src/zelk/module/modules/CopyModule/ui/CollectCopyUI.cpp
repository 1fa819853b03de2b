/*
 * Puts a collecting page on the panel's root and keeps its tally in step with the server. Loading
 * builds the page with the way to the chests and the reward to show; after that two messages
 * refresh it, the answer to a query and the notice of a new gain. Both take their numbers through
 * count(), which reads the table and DataManager again instead of the message. The notice also
 * warns the player once the limit is reached.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "events/World.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/CityInfoPages.h"
#include "state/activity/DataManager.h"
#include "tables/CityCollect.h"

namespace zk {
namespace {

constexpr int City = 1001, NoMoreToday = 8551;
constexpr MapPos Ground{3048, 3112};
constexpr Reward FullReward{538050561, 1, 0};

// While chests lie about in the city.
class CollectCopyUI : public CopyInfoUI {
protected:
    void registerAll(bool isRegister) override {
        registerCmd(&CollectCopyUI::onCollected, isRegister);
        registerCmd(&CollectCopyUI::onCount, isRegister);
    }
    void doLoad(const Data&) override {
        _page = new CollectInfoPage(_root.get());
        CollectInfoData data = count();
        data.findWayFunc = {this, &CollectCopyUI::findWay};
        data.rewardItems = {FullReward};
        _page->load(data);
        _page->showPage();
    }
    void onUnload() override {
        // _page is emptied before the page is disposed, so a second unload finds nothing to do.
        if (auto page = std::exchange(_page, {})) page->dispose();
    }

private:
    CollectInfoData count() const {
        const auto* cfg = require<CityCollectConfig>().find(1);
        int most = cfg ? cfg->collectCount : 0, has = the<DataManager>().getCurCollectCount();
        // Without the table row most is 0, and has > 0 then keeps 0/0 from counting as full. With
        // a limit of 20, a count of 20 is full and 19 is not.
        return {.count = std::to_string(has) + "/" + std::to_string(most), .isMax = has > 0 && has == most};
    }
    void onCount(const GCGetCityCollectCountRsp&) { _page->updatePage(count()); }
    void onCollected(const GCCityCollectCountNotify&) {
        CollectInfoData now = count();
        _page->updatePage(now);
        // Below the limit only the page changes. At the limit the player gets both a passing tip
        // and an alert that he has to close.
        if (!now.isMax) return;
        the<TipsWordManager>().showErrorCode(NoMoreToday);
        the<AlertManager>().showAlert({.alertType = "collect_max_count_alert",
                                       .content = L("tips_new_yicaiji20ci"),
                                       .mode = AlertMode::OK,
                                       .yesLabel = L("common_ok")});
    }
    void findWay() {
        the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ,
                                          FindWayEvent{.worldId = City, .worldPt = Ground});
    }

    Ref<CollectInfoPage> _page;
};

} // namespace
ZK_CLASS(CollectCopyUI)
} // namespace zk
