/*
 * Lets the player book a banquet of one grade by day and time, and look at bookings that others
 * have made. Loading finds the grade and asks for its bookings; the answers redraw the slots from
 * BoozeManager, which holds the data. Picking a slot opens either a question with the price or a
 * card about the booking, both in the single pop-up _pop. Days and slots count from 1 throughout,
 * and _grade is null when the grade isn't known, so it is tested before use.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Booze.h"
#include "module/UIManager.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/banquet/BanquetDetails.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "state/people/BoozeManager.h"
#include "state/player/RoleManager.h"

#include <utility>

namespace zk {
namespace {

using namespace Palette;

constexpr int BookLevel = 60, Day = 86400, TimeTaken = 128011;
constexpr std::string_view DayNames[] = {"今天", "明天", "后天"};
constexpr std::string_view Free = "#common2plist/cm_but_zhuangbeilanb_normal.png",
                           Own = "#common2plist/cm_but_zhuangbeilanb_pressed.png",
                           Taken = "#common2plist/cm_but_zhuangbeilanc_pressed.png";

// Books a banquet in the city for one of the next three days.
class BoozeDetailModule : public BanquetDetails {
protected:
    void build() override {
        BanquetDetails::build();
        auto* list = side()->add<ListView>(Size{392, 384}, 181);
        list->anchor(.5f, .5f)->pos(0, -40);
        for (int day = 1; day <= BoozeManager::Days; ++day) {
            // addDay gets _slots[day - 1] to fill; updateSlots later relies on finding
            // BoozeManager::Times slots in it.
            Node* row = addDay("预约" + std::string(DayNames[day - 1]), 173, BoozeManager::Times, 20, _slots[day - 1],
                               {this, [this, day](int slot) { book(day, slot); }},
                               {this, [this, day](int slot) { showBooking(day, slot); }});
            // Holds the row while it has no parent. Without this reference, detach could free it
            // before place takes it in.
            Ref<Node> held = row;
            row->detach();
            Ref<Node> place = new Node;
            place->size(392, 181)->addChild(row);
            // The middle of the 392 x 181 place that the list lays out.
            row->pos(196, 90);
            list->append(place.get(), {392, 181});
        }
    }
    void registerAll(bool isRegister) override {
        BanquetDetails::registerAll(isRegister);
        registerCmd(&BoozeDetailModule::onBookings<GCGetBoozePreBookDataRsp>, isRegister);
        registerCmd(&BoozeDetailModule::onBookings<GCBoozePrebookRsp>, isRegister);
        registerCmd(&BoozeDetailModule::onError, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        int index = loadData.as<BoozeDetailData>().index;
        _grade = the<BoozeManager>().getBoozeCfg(index);
        // An unknown grade leaves the page unfilled, and the later handlers return on the null
        // _grade.
        if (_grade) fill(index, *_grade);
        if (index) the<BoozeManager>().requestBookDataList(index);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &BoozeDetailModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // The pop-up goes first, so that its callbacks can't reach a page that is already
        // unloaded.
        closePop();
        UIModule::doUnLoad(loadData);
    }

    // What was today's is yesterday's: neither its times nor a question about one of them count any more.
    void showDay() override {
        BanquetDetails::showDay();
        closePop();
        if (_grade) the<BoozeManager>().requestBookDataList(_grade->key);
    }

private:
    // Both answers end in the same redraw. The message itself isn't read; the states come from
    // BoozeManager.
    template <class Answer> void onBookings(const Answer&) { updateSlots(); }
    void onError(const GCError& error) { // somebody else was faster
        // Other errors change nothing here. For a taken time the list is asked for again, and its
        // answer redraws the slots with the new owner.
        if (error.errorcode == TimeTaken && _grade) the<BoozeManager>().requestBookDataList(_grade->key);
    }

    std::string timeOf(int slot) const {
        // slot must be at least 1, and _grade must be set. A grade with fewer times than
        // BoozeManager::Times gives an empty text for the rest.
        return slot <= int(_grade->bookTime.size()) ? _grade->bookTime[std::size_t(slot) - 1] : "";
    }

    void updateSlots() {
        if (!_grade) return;
        for (int day = 1; day <= BoozeManager::Days; ++day)
            for (int slot = 1; slot <= BoozeManager::Times; ++slot) {
                auto [state, isSelf] = the<BoozeManager>().getBookState(_grade->key, day, slot);
                // Starts from the taken look, which Booked by others, Over and Going keep. An
                // unexpected state gets the free ground but can't be booked, since set is told so
                // only for BoozeState::Free.
                std::string_view word, ground = Taken;
                if (state == BoozeState::Free) ground = Free;
                else if (state == BoozeState::Booked && isSelf) word = "word/jiuyan_zi_woyiyue.png", ground = Own;
                else if (state == BoozeState::Booked) word = "word/jiuyan_zi_yiyue.png";
                else if (state == BoozeState::Over) word = "word/jiuyan_zi_jieshu.png";
                else if (state == BoozeState::Going) word = "word/jiuyan_zi_jiuyan.png";
                else ground = Free;
                _slots[day - 1][std::size_t(slot) - 1]->set(timeOf(slot), word, ground, state == BoozeState::Free);
            }
    }

    std::string describe(int day, int slot) const {
        // Day 1 is today, so day 3 adds 2 * 86400 seconds.
        std::string date = GameUtil::timeFormat("%Y年%m月%d日", GameUtil::getTimerS() + (day - 1) * Day),
                    time = timeOf(slot);
        // "20:30" gives 20点30分, and "20:00" gives just 20点. Without a colon the minutes count as
        // "00" and substr takes the whole text as the hour.
        std::size_t colon = time.find(':');
        std::string minute = colon == std::string::npos ? "00" : time.substr(colon + 1);
        date += time.substr(0, colon) + "点" + (minute == "00" ? "" : minute + "分");
        return L("booze_book_tips", date, the<BoozeManager>().getBoozeName(_grade->key));
    }

    Node* openPop(float shade) {
        // One pop-up at a time: an open one is removed before _pop is overwritten, or nothing
        // would point to it any more.
        closePop();
        _pop = _root->add<Node>()->z(1100);
        UIUtil::addShowEffect(_pop.get(), {this, &BoozeDetailModule::closePop}, shade);
        return _pop.get();
    }
    void closePop() {
        // _pop is emptied before the node is removed, so a second call finds nothing to do, and
        // the local reference keeps the node alive until remove returns.
        if (auto pop = std::exchange(_pop, {})) pop->remove();
    }

    // Whose banquet it is.
    void showBooking(int day, int slot) {
        const BoozeRow* row = _grade ? the<BoozeManager>().getBoozeData(_grade->key, day, slot) : nullptr;
        // The callback may come for a slot in any state, or after the data has changed; only a
        // booked one has a host to show.
        if (!row || row->state != BoozeState::Booked) return;
        auto* card = openPop(130)->add<Node>()->pos(190, -20);
        card->add<Sprite9>("image/jiuyan_baitoumingtanchuang.png", Size{340, 260})
            ->onTouch({this, [](const TouchEvent&) {}});
        card->add<Label>(describe(day, slot), 16, COLOR_NEW_5)->wrap(300)->align(Align::Centre)->pos(0, 88);
        card->add<Label>("酒店主题", 18, COLOR_NEW_6)->pos(0, 44);
        card->add<Label>(row->boozeName, 24, COLOR_NEW_6)->pos(0, 10);
        card->add<Label>("设宴玩家：" + row->playerName, 18, COLOR_NEW_5)->pos(0, -34);
        card->add<Label>("期待各位光临", 18, COLOR_Q_2)->pos(0, -78);
        card->add<Button>(UIUtil::CLOSE)->scale(.7f)->pos(158, 118)->onTap({this, &BoozeDetailModule::closePop});
    }

    void book(int day, int slot) {
        if (the<RoleManager>().getAllLevel() < BookLevel)
            return the<TipsWordManager>().showKey("booze_book_level_tips", BookLevel);
        if (!_grade) return;
        // Filled in when the question opens and copied into the callback, so the answer sends the
        // theme and invitations as they were then.
        CGBoozePrebookReq booking{_grade->key, day, slot, theme(), inviteFriendFlag(), inviteGangFlag()};
        addBanquetQuestion(openPop(100), {"#a2501e您将预订" + describe(day, slot),
                                          _grade->costMoney,
                                          {this,
                                           [this, booking] {
                                               // Sent before the pop-up closes, since closing
                                               // removes the question that this callback belongs
                                               // to. The slot changes only when the server answers.
                                               the<BoozeManager>().requestBook(booking);
                                               closePop();
                                           }},
                                          {this, &BoozeDetailModule::closePop}});
    }

    const BoozeGrade* _grade = nullptr;
    std::vector<BanquetSlot*> _slots[BoozeManager::Days];
    Ref<Node> _pop;
};

} // namespace
ZK_MODULE(BoozeDetailModule)
} // namespace zk
