/*
 * Shows the day's weddings beside the prizes, with a button that either claims a reward or leads
 * to a wedding. build() creates the nodes and must have run before doLoad() puts the movie into
 * _stage, asks for the records and starts the clock. The answer replaces _records and what is
 * drawn from them; a wedding notice or a new day asks again. Both answers that carry rewardNum go
 * through setButton(), whose _takes decides what the next tap does.
 */
#include "base/Format.h"
#include "core/Date.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Love.h"
#include "state/player/RoleManager.h"
#include "tables/Love.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view TimeTimer = "LoveRankingGift_updateTime";
constexpr std::uint32_t Couple = 0x9920000C;
constexpr int ToWedding = 9078;
constexpr int ClickPause = 1000; // the button that has paid leads away the next time
constexpr Color Edge{60, 20, 10, 255};
constexpr Size WindowSize{900, 540}, Row{373, 35}, List{373, 193};
constexpr float ListX = -216, PrizesX = 212, RankX = 34, FirstX = 142, HeartX = 222, SecondX = 302;

// The luxury weddings of the day, and what they bring the couples.
class LoveRankingGiftModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&LoveRankingGiftModule::onGCGetMarryRecordRsp, isRegister);
        registerCmd(&LoveRankingGiftModule::onGCGetMarryActivityRewardRsp, isRegister);
        registerCmd(&LoveRankingGiftModule::onGCWeddingNotify, isRegister);
        addEvent(EventName::NEW_DAY, &LoveRankingGiftModule::ask, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(WindowSize, "今日婚礼", WindowType::SecondLevel);
        window->onClose({this, &LoveRankingGiftModule::onClose});
        auto* in = window->add<Node>()->pos(0, -20);
        in->add<Sprite9>("image/duanzao_ditu.png", Size{852, 448});
        _headline = in->add<RichText>("", 22, COLOR_Q_9)->outline(Edge, 2)->anchor(.5f, .5f)->pos(0, 192);
        _time = in->add<Label>("今日活动剩余时间:00:00:00", 18, COLOR_NEW_10)->pos(0, 156);

        in->add<Sprite9>("image/zhanchang_biaotou.png", Size{Row.width + 20, 36})->pos(ListX, 112);
        in->add<Label>("排行", 18, COLOR_NEW_12)->pos(ListX - Row.width / 2 + RankX + 6, 112);
        in->add<Label>("玩家名称", 18, COLOR_NEW_12)->pos(ListX - Row.width / 2 + HeartX, 112);
        _list = in->add<ListView>(List, Row.height)->anchor(.5f, .5f)->pos(ListX, -10);
        _list->rows({this, [this] { return int(_records.size()); }}, {this, &LoveRankingGiftModule::fill});
        _rank = in->add<Label>("", 20, COLOR_Q_9)->pos(ListX, -140);

        in->add<RichText>("举办豪华婚礼可领取", 22, COLOR_Q_9)->outline(Edge, 2)->anchor(.5f, .5f)->pos(PrizesX, 112);
        _stage = in->add<Node>()->pos(PrizesX, -94);
        const auto& prizes = rowOrNone<MarryOtherConfig>().rewardTop100;
        // A slot is 64 wide and at most five are in view: three prizes make a strip of 192, seven
        // one of 320. Sizing it to its content keeps a short row centred on PrizesX.
        auto* strip = in->add<ListView>(Size{std::min(5.f, float(prizes.size())) * 64, 62}, 64, ListView::Horizontal);
        strip->anchor(.5f, .5f)->pos(PrizesX, -128);
        for (const Reward& prize : prizes) {
            Ref<Node> place = new Node;
            // The scale applies to the cell alone; the node around it fills the fixed slot of 64
            // by 60.
            place->add<ItemCell>(prize)->scale(.77f);
            strip->append(place.get(), {64, 60});
        }
        _button = in->add<Button>(UIUtil::YELLOW_FLOWER, "")->size(170, 58)->pos(PrizesX, -190);
        _button->clickInterval(ClickPause)->onTap({this, &LoveRankingGiftModule::onButton});
        // Until the first answer arrives the button offers the reward without a red mark, and a
        // tap already sends the claim.
        setButton(true, false);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &LoveRankingGiftModule::onClose});
        _movie = ZelkUtil::playMovie({.movieName = Couple,
                                      .parent = _stage,
                                      .action = 2,
                                      .direction = 8,
                                      .loopTime = -1,
                                      .scaleX = .6f,
                                      .scaleY = .6f});
        ask();
        the<SchedulerCaller>().addCaller(TimeTimer, {this, &LoveRankingGiftModule::showTime}, 0, 1);
    }
    void doUnLoad(const Data& loadData) override {
        // showTime() writes to _time, so the timer has to stop before the base class unloads.
        the<SchedulerCaller>().removeCaller(TimeTimer);
        if (Ref<MoviePlayer> movie = std::exchange(_movie, {})) movie->dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    void ask() { request(CGGetMarryRecordReq{}); }

    // The day ends a minute after midnight.
    void showTime() {
        // Taking 60 seconds off the clock moves the end of the day to 00:01:00. At 20:15:30 the
        // shifted time is 20:14:30, which leaves 03:45:30.
        Date at(std::int64_t(GameUtil::getTimerS()) - 60);
        _time->text(
            format("今日活动剩余时间 %02d:%02d:%02d", 23 - at.getHour(), 59 - at.getMinute(), 60 - at.getSeconds()));
    }

    // _records has to be replaced first: the list, the headline and the player's rank are all
    // taken from it.
    void onGCGetMarryRecordRsp(const GCGetMarryRecordRsp& answer) {
        _records = answer.marryRecordList;
        setButton(answer.rewardNum > 0, answer.rewardNum > 0);
        _list->show();
        _headline->set(format("今日全平台已有%s对情侣举行豪华婚礼", _records.size()));
        PlayerId own = the<RoleManager>().getPlayerId();
        // The player can stand on either side of a record. The first match gives the rank, which
        // is its position counted from 1, so a match at index 2 shows as 3.
        auto place = std::ranges::find_if(
            _records, [&](const MarryRecord& one) { return one.playerId == own || one.dstPlayerId == own; });
        bool hasNone = place == _records.end();
        _rank->text(hasNone ? "无排名信息" : format("我的排名 : %d", place - _records.begin() + 1));
    }
    // The notice's own content is not used; asking again brings the whole list, and with it the
    // headline and the rank.
    void onGCWeddingNotify(const GCWeddingNotify&) { ask(); }
    // Above zero the button goes on claiming; at zero it turns into the way to a wedding. The
    // records stay as they are.
    void onGCGetMarryActivityRewardRsp(const GCGetMarryActivityRewardRsp& answer) {
        setButton(answer.rewardNum > 0, answer.rewardNum > 0);
    }

    void fill(ListRow& row) {
        // Rows count from 1, so the index doubles as the rank shown, and row 1 reads _records[0].
        const MarryRecord& one = _records[std::size_t(row.index()) - 1];
        float middle = Row.height / 2;
        row.removeChildren();
        std::string_view ground =
            row.index() % 2 ? "#common2plist/tongyong_wenzidikuang.png" : "#common2plist/tongyong_xianshikuang.png";
        row.add<Sprite9>(ground, Size{Row.width, Row.height - 2})->pos(Row.width / 2, middle);
        row.add<Label>(std::to_string(row.index()), 18, COLOR_NEW_6)->pos(RankX, middle);
        // Names are cut to a width of 132 to stay in their columns. Centred on 142 and 302 they
        // reach from 76 to 208 and from 236 to 368, which clears the heart at 212 to 232 and stays
        // within the row's 373.
        auto addName = [&](float x, const PlayerId& id, const std::string& name) {
            row.add<Label>(GameUtil::getStringByWidth(GameUtil::getServerAndName(id, name), 132, 16), 16, COLOR_NEW_5)
                ->pos(x, middle);
        };
        addName(FirstX, one.playerId, one.roleName);
        row.add<Sprite>("image/qingyuan_xin.png")->size(20, 18)->pos(HeartX, middle);
        addName(SecondX, one.dstPlayerId, one.dstRoleName);
    }

    // Sets the caption, the red mark and _takes together. onButton() goes by _takes, so changing
    // the caption elsewhere would let the words and the action drift apart.
    void setButton(bool takes, bool isRed) {
        _takes = takes;
        _button->text(takes ? "领取奖励" : "举办婚礼");
        UIUtil::updateObjRedWid(_button, isRed);
    }
    void onButton() {
        // A claim leaves the screen open, and its answer sets the button anew. The way to a
        // wedding closes the screen once the link has been followed.
        if (_takes) return request(CGGetMarryActivityRewardReq{});
        the<LinkManager>().gotoLink(ToWedding);
        onClose();
    }

    std::vector<MarryRecord> _records;
    bool _takes = true;
    Ref<MoviePlayer> _movie;
    Node* _stage;
    RichText* _headline;
    Label *_time, *_rank;
    ListView* _list;
    Button* _button;
};

} // namespace
ZK_MODULE(LoveRankingGiftModule)
} // namespace zk
