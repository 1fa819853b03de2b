/*
 * Puts a question with date, delay and price before the player, and sends the banquet order when
 * he agrees. doLoad builds the question from the data it is opened with and keeps that data in
 * _asked. If a new day begins meanwhile, askAnew opens the module again with the same data, so
 * that the date in the text is worked out afresh.
 */
#include "base/Format.h"
#include "events/Day.h"
#include "loaddata/Homeland.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/banquet/BanquetDetails.h"
#include "module/util/GameUtil.h"
#include "state/people/HomelandManager.h"

namespace zk {
namespace {

// Asks before a banquet at home is ordered.
class HomeBoozeBuyTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::NEW_DAY, &HomeBoozeBuyTipsModule::askAnew, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& homes = the<HomelandManager>();
        _asked = loadData.as<HomeBoozeBuyTipsData>();
        CGOrderHomeBoozeReq order = _asked.sendData;
        // May be null for an unknown type; the question then gets an empty Price.
        const BoozeGrade* grade = homes.getHomeBoozeCfgByType(order.boozeType);
        std::string what =
            format("#a2501e您将预订%s%d分钟后的酒宴", GameUtil::timeFormat("%Y年%m月%d日", GameUtil::getTimerS()),
                   homes.getBoozeTimeLongCfgByType(order.boozeType, order.timeType));
        addBanquetQuestion(_root.get(), {what,
                                         grade ? grade->costMoney : Price{},
                                         {this,
                                          [this, order] {
                                              // order was captured by value, so the request
                                              // carries what this question described, whatever
                                              // _asked holds by then.
                                              request(order);
                                              onClose();
                                          }},
                                         {this, &HomeBoozeBuyTipsModule::onClose}});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &HomeBoozeBuyTipsModule::onClose}, 100);
    }

private:
    // With the date of today.
    void askAnew() { the<ModuleManager>().open(HomeBoozeBuyTipsData::key, Data(_asked), true); }

    HomeBoozeBuyTipsData _asked;
};

} // namespace
ZK_MODULE(HomeBoozeBuyTipsModule)
} // namespace zk
