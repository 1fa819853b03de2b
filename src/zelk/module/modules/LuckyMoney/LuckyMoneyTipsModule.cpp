/*
 * Plays a movie once for a red packet, and when it completes sends the request to open that packet
 * and closes the module. The packet's id travels from the load data through a field to the movie's
 * callback.
 */
#include "loaddata/LuckyMoney.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "state/people/LuckyMoneyManager.h"

namespace zk {

// A red packet bursts open, and then is opened.
class LuckyMoneyTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<ModuleManager>().close(LuckyMoneyGainData::key);
        _redBagId = loadData.as<LuckyMoneyTipsData>().redBagId;
        _movie = ZelkUtil::createMovie({.movieName = "0x94100054",
                                        .parent = _root.get(),
                                        .loopTime = 1,
                                        .completeFunc = {this, &LuckyMoneyTipsModule::onOpened}});
        _movie->play();
    }

    void doUnLoad(const Data& loadData) override {
        // The field is emptied before the player is disposed, so it never points at a disposed
        // one.
        if (_movie) std::exchange(_movie, nullptr)->dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    void onOpened() {
        auto& service = the<LuckyMoneyManager>();
        // An id from the load data wins over the manager's; if both are 0 no request goes out, yet
        // the module still closes.
        if (std::int64_t id = _redBagId ? _redBagId : service.getUnOpenPacketId()) service.OpenRedGiftReq(id);
        the<ModuleManager>().close(_moduleName);
    }

    std::int64_t _redBagId = 0; // 0 for any that isn't open yet
    Ref<MoviePlayer> _movie;
};
ZK_MODULE(LuckyMoneyTipsModule)

} // namespace zk
