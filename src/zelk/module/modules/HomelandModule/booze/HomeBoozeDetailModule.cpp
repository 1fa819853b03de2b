/*
 * Shows one grade of home banquet with four starting times, and passes a chosen time on to be
 * confirmed. build makes the slots through BanquetDetails, doLoad sets the grade, and updateModule
 * fills in texts and booking marks from HomelandManager. Server messages about orders merely
 * trigger updateModule again.
 */
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Homeland.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/banquet/BanquetDetails.h"
#include "module/manager/TipsWordManager.h"
#include "state/people/HomelandManager.h"

namespace zk {
namespace {

constexpr int Slots = 4;

// Orders a banquet at home, to begin some minutes from now.
class HomeBoozeDetailModule : public BanquetDetails {
protected:
    void build() override {
        BanquetDetails::build();
        addDay("预约今天", 123, Slots, 16, _slots, {this, &HomeBoozeDetailModule::onClickBookHandler}, {})->pos(0, 86);
        side()->add<Sprite>("word/jiuyan_zi_dangqixuanzhe.png")->anchor(0, .5f)->pos(-186, 2);
        side()->add<Sprite9>("image/duanzao_ditu.png", Size{384, 190})->pos(0, -116);
        _detail = side()->add<RichText>("", 22)->wrap(356)->lineSpacing(4)->anchor(0, .5f);
        _detail->pos(-174, -116);
    }
    void registerAll(bool isRegister) override {
        BanquetDetails::registerAll(isRegister);
        registerCmd(&HomeBoozeDetailModule::onBooked<GCOrderHomeBoozeRsp>, isRegister);
        registerCmd(&HomeBoozeDetailModule::onBooked<GChomeBoozeNotify>, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _grade = loadData.as<HomeBoozeDetailData>().index;
        updateModule();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &HomeBoozeDetailModule::onClose});
    }

private:
    // The message content is not read, as updateModule takes the state from HomelandManager. One
    // template therefore serves both messages.
    template <class Message> void onBooked(const Message&) { updateModule(); }

    void updateModule() {
        const auto& homes = the<HomelandManager>();
        const BoozeGrade* grade = homes.getHomeBoozeCfgByType(_grade);
        // Without a config for the grade the page stays as it was.
        if (!grade) return;
        fill(_grade, *grade);
        for (int slot = 1; slot <= Slots; ++slot) {
            bool isBooked = homes.isGoingBoozeByType(_grade, slot);
            // Slots count from 1 in the manager and in the order, but from 0 in the vector, so
            // slot 4 is _slots[3]. build must have filled the vector first. A booked slot gets its
            // mark and a false last argument.
            _slots[std::size_t(slot) - 1]->set(std::to_string(homes.getBoozeTimeLongCfgByType(_grade, slot)) + "分钟后",
                                               isBooked ? "word/jiuyan_zi_woyiyue.png" : "",
                                               "#common2plist/cm_but_zhuangbeilanb_normal.png", !isBooked);
        }
        _detail->set(homes.getBoozeDetailStr(_grade));
    }

    void onClickBookHandler(int slot) {
        // An existing reservation blocks every slot, not just the one that was booked.
        if (the<HomelandManager>().isReservationBooze()) return the<TipsWordManager>().showWord("当前已预约");
        // The invitations and the theme are read at the moment of the tap. Nothing is sent from
        // here; the order travels inside the data of the question.
        CGOrderHomeBoozeReq order{_grade, slot, inviteFriendFlag(), inviteGangFlag(), theme()};
        the<ModuleManager>().open(HomeBoozeBuyTipsData{order});
    }

    int _grade = 1;
    std::vector<BanquetSlot*> _slots;
    RichText* _detail = nullptr;
};

} // namespace
ZK_MODULE(HomeBoozeDetailModule)
} // namespace zk
