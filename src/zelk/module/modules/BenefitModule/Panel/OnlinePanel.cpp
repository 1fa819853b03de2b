/*
 * Lists the online rewards of the day as slots and plays a small lottery in a slot when its draw
 * comes back. Showing the page asks for the online data; the answer leads to update, which builds
 * the slots once, restates them and starts a clock that calls tick. The draw button sends a
 * request, whose answer fills a queue that a second timer empties through show. At the end of its
 * animation a slot is set again from what OnLineManager says was won.
 */
#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "loaddata/Benefit.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OnLineManager.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace zk {

using namespace Palette;

namespace {

// Timers are removed by these names. The clock stops when the page is hidden or unloaded, the one
// for draws only on unload.
constexpr std::string_view ClockTimer = "OnlinePanel_updateTime", DrawTimer = "OnlinePanel_create";
constexpr int Awards = 4;
constexpr Size Whole{810, 565}, List{600, 545}, Slot{300, 230}, Side{186, 545};
constexpr float ListX = -97, SideX = 304;
constexpr Point Chest{72, 128}, Grid{214, 122};
// Offsets from the middle of the grid, in the order of the awards. The light in show follows the
// same order, so place 1 is the first entry.
constexpr Point Places[Awards] = {{-40, 38}, {40, 38}, {40, -38}, {-40, -38}}; // clockwise
constexpr float CellScale = .88f;

} // namespace

// Draws for time online: each brings one of four things once its minutes are over.
class OnlinePanel : public BasePage {
public:
    explicit OnlinePanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Whole);
        _list = _root->add<ScrollView>(List)->anchor(.5f, .5f)->pos(ListX, 0);
        auto* side = _root->add<Sprite9>("image/duanzao_ditu.png", Side)->pos(SideX, 0);
        side->add<Label>(L("copy_new_zaixian_shijian"), 20.f, COLOR_Q_9)->pos(Side.width / 2, Side.height - 60);
        _time = side->add<Label>(DateUtil::getTimeStr3(0), 24.f, COLOR_NEW_10)->pos(Side.width / 2, Side.height - 96);
        side->add<Sprite>("image/hecheng_juese.png")->scale(.62f)->pos(Side.width / 2, Side.height / 2);
        _draw = side->add<Button>(UIUtil::YELLOW_FLOWER, L("DailyRechargePanel_chou_jiang"));
        _draw->size(160, 58)->pos(Side.width / 2, 52)->onTap({this, &OnlinePanel::draw});
    }
    void showPage() override {
        BasePage::showPage();
        if (!isLoaded()) return;
        // Set before the request, so that its answer redraws the slots even on the same day.
        _isFresh = true;
        the<OnLineManager>().onCGGetDailyOnlineDataReq();
    }
    void hidePage() override {
        the<SchedulerCaller>().removeCaller(ClockTimer);
        BasePage::hidePage();
    }
    void onUnload() override {
        the<SchedulerCaller>().removeCaller(ClockTimer);
        the<SchedulerCaller>().removeCaller(DrawTimer);
        // The queue goes together with its timer, or old draws would be played with the next ones.
        _drawn.clear();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&OnlinePanel::onGCGetDailyOnlineDataRsp, isRegister);
        registerCmd(&OnlinePanel::onGCGetDailyOnlineAwardRsp, isRegister);
        registerCmd(&OnlinePanel::onGCDailyOnlineAwardNotify, isRegister);
    }

private:
    struct View {
        const OnlineAwardConfig* cfg = nullptr;
        Button* chest = nullptr;
        Label* left = nullptr;
        ProgressBar* bar = nullptr;
        Node* grid = nullptr;
        // There are four cells even if fewer awards are configured; those left over get no icon.
        std::array<ItemCell*, Awards> cells{};
        Sprite *frame = nullptr, *got = nullptr;
    };

    void onGCGetDailyOnlineDataRsp(const GCGetDailyOnlineDataRsp& data) {
        // Online time that falls back by more than a minute means that the count began anew. With
        // 630 seconds on the clock an answer of 10 minutes (600) is within the slack of 60, while
        // one of 0 minutes is a new day.
        bool isNewDay = data.onlineMin * 60LL < _seconds - 60;
        // The exchange stands first so that the flag is cleared whatever the second test says.
        if (std::exchange(_isFresh, false) || isNewDay) update();
    }
    void onGCDailyOnlineAwardNotify(const GCDailyOnlineAwardNotify&) { update(); }

    void update() {
        // Built with the first update only; later ones change the nodes that the views point to.
        if (_views.empty()) build();
        for (View& view : _views) showSlot(view, the<OnLineManager>().wonIn(view.cfg->key));
        tick();
        // An answer may come while the page has no parent, and then the clock must not start.
        if (_root->parent()) the<SchedulerCaller>().addCaller(ClockTimer, {this, &OnlinePanel::tick}, 0, 1);
        UIUtil::updateObjRedWid(_draw, the<OnLineManager>().canDraw());
    }

    void build() {
        int index = 0;
        for (const OnlineAwardConfig* cfg : the<OnLineManager>().getNewCfg()) {
            // Two slots to a row, going down from the top at negative heights: the first lies at
            // 0, -230, the second at 300, -230, the third at 0, -460.
            Point at{Slot.width * float(index % 2), -Slot.height * float(index / 2 + 1)};
            // Counted up before the tap handler copies it, so the tips receive 1 for the first
            // slot.
            ++index;
            auto* slot = _list->content()->add<Node>()->pos(at);
            slot->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Slot.width - 8, Slot.height - 8})
                ->pos(Slot.width / 2, Slot.height / 2);
            View view{.cfg = cfg};
            slot->add<Label>(std::to_string(cfg->key) + "分钟", 20.f, COLOR_NEW_6)->pos(Chest.x, 200);
            view.chest = slot->add<Button>("image/fuli_baoxiang4.png")->pos(Chest);
            view.chest->onTap({this, [index] { the<ModuleManager>().open(OnLileTipsData{"onLineTips", index}); }});
            slot->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{116, 16})->pos(Chest.x, 62);
            view.bar = slot->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", Size{112, 12})->pos(Chest.x, 62);
            view.left = slot->add<Label>("", 18.f, COLOR_NEW_5)->pos(Chest.x, 36);
            view.grid = slot->add<Node>()->pos(Grid);
            for (int i = 0; i < Awards; ++i) {
                view.cells[std::size_t(i)] = view.grid->add<ItemCell>()->anchor(.5f, .5f)->scale(CellScale);
                if (i < std::ssize(cfg->award))
                    view.cells[std::size_t(i)]->initForIcon(cfg->award[std::size_t(i)].itemId);
            }
            // A child of the grid like the cells, so that Places serves for both; unseen until a
            // draw is shown.
            view.frame = view.grid->add<Sprite>("image/zuoqi_xuanzhong.png")->size(78, 78)->z(3)->opacity(0);
            view.got = slot->add<Sprite>("word/fuli_viplibao_yilingqu.png")->z(4)->pos(Grid.x, 36);
            _views.push_back(view);
        }
        // Rounds up to full rows: five slots need three rows, 690 high.
        _list->contentSize({List.width, Slot.height * float((index + 1) / 2)});
    }

    // Once it is drawn only what it has brought can be seen.
    void showSlot(View& view, ItemId won) {
        // A light that is still running has to stop first, or its remaining steps would move the
        // frame and make it visible again.
        view.frame->stopActions();
        view.frame->opacity(0);
        for (int i = 0; i < Awards; ++i) {
            // The win is recognised by its item id. Its cell moves near the middle and the others
            // are hidden; with a win of 0 all the cells go back to their corners.
            bool isWon = won && i < std::ssize(view.cfg->award) && view.cfg->award[std::size_t(i)].itemId == won;
            view.cells[std::size_t(i)]->pos(won ? Point{0, 10} : Places[i])->visible(!won || isWon);
        }
        view.got->visible(won != 0);
        view.left->visible(won == 0);
        view.chest->grey(won != 0, true)->touchable(won == 0);
    }

    void tick() {
        _seconds = std::llround(the<OnLineManager>().seconds());
        for (View& view : _views) {
            // A slot of 30 minutes needs 1800 seconds: after 1200 there are 600 left and the bar
            // stands at about 67. Past the goal left stays 0, which also keeps a need of 0 from
            // being divided by.
            std::int64_t needs = view.cfg->key * 60LL, left = std::max<std::int64_t>(0, needs - _seconds);
            view.left->text(left ? DateUtil::getTimeStr3(double(left)) : "可领取")
                ->color(left ? COLOR_NEW_5 : COLOR_Q_3);
            view.bar->percent(left ? 100 * float(_seconds) / float(needs) : 100);
        }
        _time->text(DateUtil::getTimeStr3(double(_seconds)));
    }

    // ---- drawing

    void draw() {
        if (the<OnLineManager>().isOnLineFinish()) return the<TipsWordManager>().showWord("今日在线奖励已完成");
        // Whether enough time has passed is not tested here; an answer without awards brings the
        // tip.
        the<OnLineManager>().onCGGetDailyOnlineAwardReq();
    }
    void onGCGetDailyOnlineAwardRsp(const GCGetDailyOnlineAwardRsp& drawn) {
        UIUtil::updateObjRedWid(_draw, the<OnLineManager>().canDraw());
        // Minutes without a slot are dropped, because next looks the view up without checking that
        // it was found. Places are forced into 1 to 4, as show counts them from 1.
        for (const auto& [key, place] : drawn.minAwards) // behind those that are still being shown
            if (std::ranges::any_of(_views, [key = key](const View& view) { return view.cfg->key == key; }))
                _drawn.emplace_back(key, std::clamp(place, 1, Awards));
        if (drawn.minAwards.empty()) the<TipsWordManager>().showWord("在线时间还不够哦");
        if (_drawn.empty()) return;
        auto next = [this] {
            auto [key, place] = _drawn.front();
            _drawn.erase(_drawn.begin());
            show(*std::ranges::find_if(_views, [key = key](const View& view) { return view.cfg->key == key; }), place);
        };
        // One run for each draw in the queue, including those left from an earlier answer. The
        // function takes the front unchecked, so there must not be more runs than entries.
        the<SchedulerCaller>().addCaller(DrawTimer, {this, next}, int(_drawn.size()), .2);
    }
    // The light goes round, comes to rest on what was won, and blinks.
    void show(View& view, int place) {
        // The slot first goes back to its undrawn look, though the manager may already know the
        // win; the countdown and the chest then stay off until the last step.
        showSlot(view, 0);
        view.left->visible(false);
        view.chest->touchable(false);
        auto to = [&view](int step) {
            // Frame and place are copied into the step, since it runs long after this method and
            // its helper are gone.
            return call({view.frame, [frame = view.frame, at = Places[step % Awards]] { frame->pos(at); }});
        };
        std::vector<Ref<Action>> steps{to(0), fadeIn(.2f)};
        // Two full rounds, the second slower; step 8 is the first place again.
        for (int i = 1; i <= 8; ++i) steps.push_back(delay(i <= 4 ? .2f : .3f)), steps.push_back(to(i));
        // Then place - 1 slower steps: for place 3 the light moves twice more and rests on the
        // third entry of Places.
        for (int i = 1; i < place; ++i) steps.push_back(delay(.4f)), steps.push_back(to(i));
        steps.push_back(delay(.4f));
        // Each blink ends unseen, so after six of them, 2.4 seconds in all, the frame is hidden.
        Ref<Action> blink = sequence({delay(.2f), fadeTo(0, 255), delay(.2f), fadeTo(0, 0)});
        steps.push_back(blink->times(6));
        // Finds the slot by its minutes instead of keeping a reference to the view, then shows the
        // real result.
        steps.push_back(call({this, [this, key = view.cfg->key] {
                                  for (View& one : _views)
                                      if (one.cfg->key == key) showSlot(one, the<OnLineManager>().wonIn(key));
                              }}));
        view.frame->run(sequence(std::move(steps)));
    }

    ScrollView* _list;
    Label* _time;
    Button* _draw;
    std::vector<View> _views;
    std::vector<std::pair<int, int>> _drawn; // minutes of the draws that are still to be shown, and what they have won
    // As of the last tick, and what the next answer is compared with to notice a new day.
    std::int64_t _seconds = 0;               // online today
    bool _isFresh = false;                   // no answer has been drawn since it was shown
};
ZK_PAGE(OnlinePanel)

} // namespace zk
