/*
 * Shows the milestones of a treasure activity on a bar and lets the player claim them one after
 * another, with a chest that opens for the prize. CarnivalPanel holds the whole flow, while its
 * two subclasses supply the messages and the place to go to. The server's data reaches show
 * through draw, and show works out _next. A tap sends the claim for that milestone, and the answer
 * comes back to onTaken, which opens the chest. In between, _taking keeps the number asked for,
 * because onTaken reads only the activity's id from the answer.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/activity/MilestoneBar.h"
#include "module/modules/OrvathActivityModule/CelebrationPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OrvathActivityManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr float BarLength = 500, FirstStretch = 30;
constexpr Point ChestAt{0, 24};
constexpr std::string_view Closed = "image/lianchong_xiang3.png", Opened = "image/lianchong_xiang3_kai.png";

} // namespace

// Prizes on the way that the player goes in a treasure activity. One is taken at a time, the first one first.
class CarnivalPanel : public CelebrationPage {
public:
    CarnivalPanel(Node* container, std::string_view title, std::string_view caption)
        : CelebrationPage(container, title) {
        _way = _root->add<MilestoneBar>(BarLength, FirstStretch)->pos(0, -20);
        auto* told = _root->add<Label>(caption, 20, COLOR_NEW_12)->anchor(1, .5f)->pos(60, -104);
        // The caption ends at x 60 and the number starts at 64, so a longer number grows to the
        // right and never pushes the caption.
        _process = _root->add<Label>("", 20, COLOR_Q_9)->anchor(0, .5f)->pos(told->x() + 4, told->y());
        // The same button claims and leads away, so the interval keeps the second tap of a double
        // tap from leaving the page right after the last claim.
        _button = addButton(L("我要探宝"), {this, &CarnivalPanel::onTap})->clickInterval(DoubleTap);
        _chest = _root->add<Sprite>(Closed)->scale(1.4f)->pos(ChestAt)->z(1)->visible(false);
        _show = _root->add<DrawShow>(Size{Room.width, 360})->pos(0, 52); // the next one can be taken meanwhile
    }
    void hidePage() override {
        // A page that is hidden in the middle of an opening would otherwise still have its chest
        // on view when it is shown again.
        _chest->visible(false);
        CelebrationPage::hidePage();
    }

protected:
    virtual void take(int milestone) = 0;
    virtual void goThere() = 0; // where the player comes further

    void show(std::int64_t process, const std::map<int, bool>& got, std::int64_t closeTime) {
        std::vector<Milestone> way;
        // Places count from 1, so 0 can mean that nothing is ready. With conditions 10, 50 and
        // 100, a process of 60 and only the first one taken, place 1 is passed over, place 2
        // becomes _next and place 3 isn't reached yet.
        _next = 0;
        for (const ActivityReward& reward : cfg().reward) {
            int place = int(way.size()) + 1;
            auto found = got.find(place);
            // A milestone without prizes still gets its entry, so that the places stay in step
            // with the rewards of the table. One that the map doesn't hold counts as not taken.
            way.push_back({reward.condition, reward.prize.empty() ? Prize() : reward.prize[0],
                           found != got.end() && found->second});
            if (!_next && !way.back().got && process >= reward.condition) _next = place;
        }
        _way->show(way, process);
        _process->text(std::to_string(process));
        // The text hangs on _next just as onTap does, so the button says what a tap will do.
        _button->text(_next ? std::string("领取奖励") : L("我要探宝"));
        UIUtil::updateObjRedWid(_button, _next > 0);
        countTo(closeTime, "#00ff00");
    }

    template <class Answer> void onTaken(const Answer& answer) {
        if (answer.activityId != activityId()) return;
        // _taking is 0 until something has been claimed here, and then there is no chest to open.
        if (_taking >= 1 && _taking <= int(cfg().reward.size()))
            openChest(cfg().reward[std::size_t(_taking) - 1].prize);
        arrived();
    }

private:
    void onTap() {
        // _taking is set before the claim goes out, as onTaken finds the prize by it and a redraw
        // may have moved _next on by then.
        if (_next) take(_taking = _next);
        else goThere();
    }

    // The chest of a milestone shakes, springs open, and its prize comes out.
    void openChest(const std::vector<Prize>& prizes) {
        if (prizes.empty() || !_root->isRunning()) return;
        // An earlier opening may still be running, or have left the chest open, faded and hidden.
        // Its actions are stopped first, so that they can't fade or hide the chest again after it
        // is put back to its closed state.
        _chest->stopActions();
        _chest->picture(Closed)->rotation(0)->opacity(255)->visible(true);
        std::vector<Ref<Action>> shaking;
        // Six turns of 0.1 seconds, each followed by its sound, make 0.6 seconds of shaking. The
        // last angle is 0, so the chest stands upright when it opens.
        for (float angle : {-7.f, 7.f, -10.f, 10.f, -5.f, 0.f}) {
            shaking.push_back(rotateTo(.1f, angle));
            shaking.push_back(call({this, [this] { _show->sound(DrawSound::Step); }}));
        }
        // The prize is copied, because this runs only after the shaking, when the caller's list is
        // no longer at hand.
        auto open = [this, prize = prizes[0]] {
            _chest->picture(Opened);
            _chest->run(sequence({delay(1), fadeOut(.3f), hide()}));
            flyOut(prize, {ChestAt.x, ChestAt.y + 20});
        };
        _show->play(_chest, sequence(std::move(shaking)), {this, open});
    }

    MilestoneBar* _way;
    Label* _process;
    Button* _button;
    Sprite* _chest;
    DrawShow* _show;
    int _next = 0;   // the one that can be taken
    int _taking = 0; // and that he has last asked for
};

// For gold spent in the treasure house.
class BaoKuActivityPanel : public CarnivalPanel {
public:
    explicit BaoKuActivityPanel(Node* container)
        : CarnivalPanel(container, "word/orvathshengdian_baokukuanghuan_zi.png", "当前解封花费元宝：") {}

protected:
    void registerAll(bool isRegister) override {
        CarnivalPanel::registerAll(isRegister);
        drawOn<GCChestCarnivalDataRsp>(isRegister);
        registerCmd(&BaoKuActivityPanel::onTaken<GCChestCarnivalPrizeRsp>, isRegister);
    }
    bool ask() override { return request(CGChestCarnivalDataReq{activityId()}), true; }
    void draw() override {
        // Nothing is drawn until the first answer is there.
        if (const auto* known = the<OrvathActivityManager>().data<GCChestCarnivalDataRsp>())
            show(known->process, known->prize, known->closeTime);
    }
    void take(int milestone) override { request(CGChestCarnivalPrizeReq{activityId(), milestone}); }
    void goThere() override { the<ModuleManager>().close("OrvathActivity"); }
};
ZK_PAGE(BaoKuActivityPanel)
ZK_SPENDS(CGChestCarnivalPrizeReq, GCChestCarnivalPrizeRsp)

// For treasure hunts.
class XunBaoActivityPanel : public CarnivalPanel {
public:
    explicit XunBaoActivityPanel(Node* container)
        : CarnivalPanel(container, "word/orvathshengdian_xunbaokuanghuan_zi.png", "当前寻宝次数：") {}

protected:
    void registerAll(bool isRegister) override {
        CarnivalPanel::registerAll(isRegister);
        drawOn<GCTreasureGiftDataRsp>(isRegister);
        registerCmd(&XunBaoActivityPanel::onTaken<GCTreasureGiftPrizeRsp>, isRegister);
    }
    bool ask() override { return request(CGTreasureGiftDataReq{activityId()}), true; }
    void draw() override {
        if (const auto* known = the<OrvathActivityManager>().data<GCTreasureGiftDataRsp>())
            show(known->process, known->prize, known->closeTime);
    }
    void take(int milestone) override { request(CGTreasureGiftPrizeReq{activityId(), milestone}); }
    void goThere() override {
        // The celebration closes only if the other module was opened, so the player isn't left
        // with neither.
        if (the<ModuleManager>().openOrTell("Treasure")) the<ModuleManager>().close("OrvathActivity");
    }
};
ZK_PAGE(XunBaoActivityPanel)
ZK_SPENDS(CGTreasureGiftPrizeReq, GCTreasureGiftPrizeRsp)

} // namespace zk
