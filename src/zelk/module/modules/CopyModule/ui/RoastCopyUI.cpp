#include "core/ClassRegistry.h"
#include "events/Main.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/CityInfoPages.h"
#include "state/activity/DataManager.h"

namespace zk {
namespace {

constexpr std::string_view Timer = "roast_update_timer";

// While the bonfire burns in the city.
class RoastCopyUI : public CopyInfoUI {
protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MAIN_MIN_MENU_ITEM, &RoastCopyUI::onSideBox, isRegister);
    }
    void doLoad(const Data&) override {
        _page = new RoastInfoPage(_root.get());
        _page->load(RoastInfoData{0, 0});
        onSecond();
        _page->showPage();
        the<SchedulerCaller>().addCaller(Timer, {this, &RoastCopyUI::onSecond}, 0, 1);
    }
    void onUnload() override {
        the<SchedulerCaller>().removeCaller(Timer);
        if (auto page = std::exchange(_page, {})) page->dispose();
    }

private:
    void onSideBox(const MinBoxItemEvent& item) {
        if (item.type == "RoastInfo") _root->visible(item.isShow);
    }
    // By the clock, which goes on while the player is in another app. At the end the last second stays.
    void onSecond() {
        auto roast = the<DataManager>().getRoastData();
        if (!roast) return;
        RoastInfoData now{.time = roast->time};
        if (roast->exp > _exp) now.exp = _exp = roast->exp;
        _page->updatePage(now);
    }

    Ref<RoastInfoPage> _page;
    std::int64_t _exp = 0;
};

} // namespace
ZK_CLASS(RoastCopyUI)
} // namespace zk
