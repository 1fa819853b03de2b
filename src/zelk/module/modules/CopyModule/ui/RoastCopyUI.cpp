#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "events/Main.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/CityInfoPages.h"
#include "state/activity/DataManager.h"

#include <cstdlib>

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
    void onSecond() {
        auto roast = the<DataManager>().getRoastData();
        if (_left == 1) return the<SchedulerCaller>().removeCaller(Timer);
        if (!_left && !roast) return; // nothing has been told yet
        _left = _left ? _left - 1 : std::max(1, clampTo<int>(std::abs(std::int64_t(roast->time))));
        RoastInfoData now{.time = _left};
        if (roast && roast->exp > _exp) now.exp = _exp = roast->exp;
        _page->updatePage(now);
    }

    Ref<RoastInfoPage> _page;
    int _left = 0;
    std::int64_t _exp = 0;
};

} // namespace
ZK_CLASS(RoastCopyUI)
} // namespace zk
