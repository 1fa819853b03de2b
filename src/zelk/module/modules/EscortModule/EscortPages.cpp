/*
 * Fills the side panel of the escort scene with one of two pages: one for an escort under way, one
 * for when there is none. EscortSide picks the page on loading and swaps it when an event says an
 * escort has begun or ended. Both pages share a base that places text lines, reward cells and a
 * button at fixed heights. Walking goes to the receiving host during an escort and to the taking
 * host before one.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Battle.h"
#include "events/World.h"
#include "loaddata/Escort.h"
#include "module/common/Countdown.h"
#include "module/common/fight/FightParts.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/EscortManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {
namespace {

using namespace FightLook;

constexpr float Height = 230, FirstY = -22, Step = 28, CellsY = -168, CellStep = 80, ButtonY = -202;

class EscortPanel : public FightPage {
public:
    using FightPage::FightPage;

protected:
    RichText* addLine(int number, const std::string& text) {
        // Lines are counted from 0 downwards: 0 lies at -22, 1 at -50 and 2 at -78.
        return line(_root.get(), text, {Side, FirstY - Step * float(number)}, 18);
    }
    void addRewards(const std::vector<Reward>& rewards, double times) {
        float x = Side;
        // The loop takes a copy of each reward, so multiplying the count does not alter the
        // caller's list. The exchange places the cell at the old x and moves x on by 80 for the
        // next.
        for (Reward reward : rewards) {
            reward.count = clampTo<std::int64_t>(double(reward.count) * times);
            auto* cell = _root->add<ItemCell>(reward)->setShowQualityEffect(true);
            cell->scale(.8f)->pos(std::exchange(x, x + CellStep), CellsY);
        }
    }
    // The text is a language key, not the words themselves.
    void addButton(std::string_view text, TapFunc onTap) {
        _root->add<Button>(UIUtil::YELLOW, L(text), 18)
            ->size(120, 38)
            ->pos(Width / 2, ButtonY)
            ->onTap(std::move(onTap));
    }
};

// While an escort is on its way. He goes with it at once; from elsewhere the button takes him back to it.
class EscortPage : public EscortPanel {
public:
    using EscortPanel::EscortPanel;

protected:
    void doLoad(const Data& loadData) override {
        const auto& escort = loadData.as<EscortInfo>();
        addGround(Height);
        addLine(0, L("escort_meinvpinzhi") + escort.qualityColor + escort.quality);
        auto* time = addLine(1, L("escort_shengyushijian"));
        auto* left = _root->add<Countdown>(18.f, Palette::COLOR_NEW_10,
                                           CountdownOptions{.over = "00:00", .format = [](double seconds) {
                                                                return GameUtil::timeFormat("%M:%S", seconds);
                                                            }});
        // Placed by the width of the line before it, so that line must have its text already.
        left->outline(Edge)->anchor(0, .5f)->pos(time->x() + time->width(), time->y());
        // Without a time the countdown is not started.
        if (escort.escortTime) left->lasts(*escort.escortTime);
        if (escort.isDouble) {
            auto* gain = addLine(2, L("escort_husongshouyi"));
            _root->add<Sprite>("word/tongyong_duobei.png")->anchor(0, .5f)->pos(gain->x() + gain->width(), gain->y());
        }
        // The bonus is added to the doubling and not multiplied with it: double with a bonus of .2
        // gives 2.2 times the reward, not 2.4.
        addRewards(escort.rewards, (escort.isDouble ? 2 : 1) + the<EscortManager>().getVipAddonRatio());
        // Where the hero stands is asked at each tap, because he may have left or entered the
        // scene since the page was built.
        addButton("escort_zidonghusong", {this, [this] {
                                              if (isThere()) walk();
                                              else the<EscortManager>().enterEscortScene();
                                          }});
        if (isThere()) walk();
    }

private:
    static bool isThere() { return the<RoleManager>().getCopyType() == CopyDef::Escort; }
    void walk() {
        ObjId there = the<EscortManager>().getCommitNpcId();
        walkHere({.toObjId = there, .selectData = {.selectObjId = there}});
        the<TaskFindWayManager>().resetOldFindInfo();
    }
};

// While none is.
class EscortPage2 : public EscortPanel {
public:
    using EscortPanel::EscortPanel;

protected:
    void registerAll(bool isRegister) override { registerCmd(&EscortPage2::onGCPlayerDataUpdata, isRegister); }
    void doLoad(const Data& loadData) override {
        const auto& data = loadData.as<EscortIdleData>();
        addGround(Height);
        // Made empty and filled by showLeft, so the first number and later updates are written in
        // one way.
        _left = addLine(0, "");
        showLeft(data.escortCount);
        addLine(1, L("escort_husongxiannvjiangli"));
        // Shown at plain value; neither doubling nor the VIP bonus is counted before an escort is
        // taken.
        addRewards(data.rewards, 1);
        // The function is copied into the callback, as the load data need not live until the
        // button is tapped.
        addButton("escort_qianwanghusongxianmu", {this, [find = data.findFunc] { find(); }});
    }

private:
    void showLeft(std::int64_t count) {
        _left->set(L("escort_jinrishengyucishu") + Palette::COLOR_NEW_10_STR + std::to_string(count));
    }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) { // a new day
        // What is tested is that the message carries the count. A count of 0 is carried as well
        // and gets written.
        if (auto left = RoleManager::valueIn(changes, RoleProp::escortTimes)) showLeft(*left);
    }

    RichText* _left = nullptr;
};

// One of the two, as the escort stands.
class EscortSide : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::WORLD_BOSS_SHOW_ESCORT_INFO_PAGE, &EscortSide::showEscort, isRegister);
        addEvent(EventName::WORLD_BOSS_HIDE_ESCORT_INFO_PAGE, &EscortSide::showIdle, isRegister);
    }
    void doLoad(const Data& loadData) override {
        // Kept because showIdle needs the rewards again when an escort ends, long after this load
        // data is gone.
        _rewards = loadData.as<EscortIdleData>().rewards;
        if (auto escort = the<EscortManager>().getEscortInfo()) showEscort(*escort);
        else showIdle();
    }

private:
    void showEscort(const EscortInfo& escort) { show("EscortPage", escort); }
    void showIdle() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        show("EscortPage2", EscortIdleData{.rewards = _rewards,
                                           .findFunc = {this, &EscortSide::findEscort},
                                           .escortCount = human ? int(human->getEscortTimes()) : 0,
                                           .robTimes = human ? int(human->getRobTimes()) : 0});
    }
    void show(std::string_view page, const Data& data) { // one that is there stays as it is
        // New data for a page that is already up is not passed on. The idle page keeps its count
        // current through its own message; otherwise the old page is disposed before the next is
        // shown, so the two do not overlap.
        if (_pages.find(page)) return;
        _pages.dispose();
        _pages.show(page, _root.get(), data);
    }
    // The count is read at the tap and not taken from the page. With none left, or without a
    // player, the hero stays where he is and a tip is shown.
    void findEscort() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (!human || human->getEscortTimes() <= 0) return the<TipsWordManager>().showKey("escort_jinriyihusong3ci");
        ObjId there = the<EscortManager>().getTakeNpcId();
        walkHere({.toObjId = there, .selectData = {.selectObjId = there}});
        the<TaskFindWayManager>().resetOldFindInfo();
    }

    std::vector<Reward> _rewards;
};

} // namespace

// EscortSide asks for the first two by these names as strings, so a renamed class needs its string
// changed too.
ZK_PAGE(EscortPage)
ZK_PAGE(EscortPage2)
ZK_PAGE(EscortSide)

} // namespace zk
