/*
 * Shows text notices one at a time in a strip, repeats scheduled ones by timer, hangs a separate
 * ticker for trumpets, and opens or closes the barrage by the type of the current copy. A plain
 * notice goes straight to enqueue; one with phpInfo passes through schedule and showScheduled
 * first. showFirst runs a sequence of actions on the root that ends in showNext, which removes the
 * finished notice and starts the following one. The front of the queue therefore stays in place
 * for as long as it is on show, and the next one depends on that sequence running to its end.
 */
#include "core/SchedulerCaller.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "events/Combat.h"
#include "events/World.h"
#include "loaddata/Barrage.h"
#include "loaddata/Chat.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/manager/Busy.h"
#include "module/modules/ChatModule/TrumpetTicker.h"
#include "protocol/Chat.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyManager.h"
#include "state/people/ChatManager.h"

#include <deque>
#include <utility>

namespace zk {
namespace {

constexpr Size Strip{684, 35}, View{600, 32};
constexpr float Middle = 6, StillWidth = 355, StillX = 220, RunsTo = 440, Speed = 90;
constexpr float GrowTime = .5f, RestTime = 2, BetweenTime = .7f, LinksReach = 560;
constexpr Color Usual{241, 195, 42, 255};
constexpr float TrumpetFromTop = 120, BesideChat = -290;
constexpr float UnderHeader = 240; // from the top, below the portrait of the hero's target or the question of a quiz
constexpr int AfterHeader = -1;
constexpr int ShowsOnce = 5; // seconds between two showings, up to which there is no second one

// One timer name for each id, so that a scheduled notice can be renewed or cancelled without
// touching the others.
std::string timerOf(int id) { return "chat_notice_php_msg_schedule" + std::to_string(id); }

} // namespace

// The notices of the game over the main screen, one after the other, and what players say through trumpets.
class ChatNoticeModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::Chat_Show_Notice, &ChatNoticeModule::onAddNotice, isRegister);
        addEvent(EventName::SHOW_TRUMPET_MESSAGE, &ChatNoticeModule::onShowTrumpet, isRegister);
        addEvent(EventName::CHAT_SET_VISIBLE, &ChatNoticeModule::onChatBar, isRegister);
        // placeTicker reads isTargetShown and takes nothing from the event, so that flag has to be
        // up to date before it runs; hence the extra order argument.
        addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &ChatNoticeModule::placeTicker, isRegister, AfterHeader);
        addEvent(EventName::WORLD_ENTER_END, &ChatNoticeModule::onEntered, isRegister);
        registerCmd(&ChatNoticeModule::onChatPHPDeleteNotify, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto data = loadData.as<ChatNoticeData>();
        if (data.layer) {
            // With a layer in the load data the root hangs there at the given position; without
            // one it stays where the base class put it.
            the<LayerManager>().getLayer(data.layer)->addChild(_root.get());
            _root->pos(data.positionX, data.positionY);
        }
        _root->z(100);
        _strip = _root->add<Node>()->visible(false);
        _strip->add<Sprite9>("#main2plist/zhujiemian_xitongtishitiao.png", Strip)->pos(0, Middle);
        _clip = _strip->add<ClipNode>(View)->anchor(.5f, .5f)->pos(0, Middle);
        updateBarrage();
    }

    void doUnLoad(const Data& loadData) override {
        // The names of the timers are built from the keys of the map, so they have to be removed
        // before it is cleared. A timer left over would call into a closed module.
        for (const auto& [id, notice] : _scheduled) the<SchedulerCaller>().removeCaller(timerOf(id));
        _scheduled.clear();
        _queue.clear();
        _root->stopActions(); // they would go on when it is opened again
        the<ModuleManager>().close(ChatBarrageData::key);
        if (_ticker) std::exchange(_ticker, nullptr)->remove(); // it hangs above the main screen
        _strip = nullptr, _clip = nullptr;
        isNoticeShown = false;
        UIModule::doUnLoad(loadData);
    }

private:
    struct Notice {
        std::vector<TextRun> word;
        int id = 0; // of a scheduled one
    };

    // ---- notices

    void onAddNotice(const NoticeEvent& notice) {
        if (notice.phpInfo) schedule(notice);
        else enqueue({notice.word});
    }

    // A queue of exactly one after the push means that nothing was on show, so this notice starts
    // at once. With more than one, showNext gets to it later.
    void enqueue(Notice notice) {
        if (notice.word.empty()) return;
        _queue.push_back(std::move(notice));
        if (_queue.size() == 1) showFirst();
    }

    void showStrip(bool to) {
        _strip->visible(to);
        isNoticeShown = to;
    }

    // A text narrower than 355 stands still in the middle; a wider one starts at the left edge and
    // runs until its end is at 440. A text 800 wide has 360 to go, which takes 4 seconds at a
    // speed of 90. Together with opening (0.5), the two rests (2 each) and the gap (0.7) it holds
    // the queue for 9.2 seconds.
    void showFirst() {
        _clip->removeChildren();
        showStrip(true);
        auto* text = _clip->add<RichText>("", 16, Usual)->set(_queue.front().word);
        text->onLink({this, &ChatNoticeModule::onLink});
        bool isStill = text->width() < StillWidth;
        text->anchor(isStill ? .5f : 0, .5f)->pos(isStill ? StillX : 0, View.height / 2);
        // The window starts with no width, so the text is hidden until the first step widens it
        // through open.
        _clip->window(Rect{0, 0, 0, View.height});
        std::vector<Ref<Action>> steps{
            change(GrowTime, 0, View.width, {this, &ChatNoticeModule::open})->ease("backOut"), delay(RestTime)};
        if (!isStill) {
            // A text between 355 and 440 wide counts as running but has no way to go, so the
            // maximum keeps the distance and the delay from becoming negative.
            float way = std::max(0.f, text->width() - RunsTo);
            // The move runs on the text itself, beside the sequence on the root. The next step
            // therefore has to wait for the whole move as well as the rest.
            steps.push_back(call({this, [text = Ref(text), way] { text->run(moveBy(way / Speed, {-way, 0})); }}));
            steps.push_back(delay(way / Speed + RestTime));
        }
        steps.push_back(call({this, [this] { showStrip(false); }}));
        if (!isStill) steps.push_back(delay(BetweenTime));
        steps.push_back(call({this, &ChatNoticeModule::showNext}));
        _root->run(sequence(steps));
    }

    // The easing "backOut" overshoots its target before it settles, so the width is capped at that
    // of the view.
    void open(float width) { _clip->window(Rect{0, 0, std::min(width, View.width), View.height}); }

    // The id is read from the front before it is popped. A scheduled notice may be queued again
    // from here on; one that was deleted meanwhile is simply not found.
    void showNext() {
        _clip->removeChildren();
        if (auto known = _scheduled.find(_queue.front().id); known != _scheduled.end()) known->second.isWaiting = false;
        _queue.pop_front();
        if (!_queue.empty()) showFirst();
    }

    void onLink(const LinkEvent& link) {
        float x = link.at.x - _strip->toScreen({0, 0}).x;
        if (x >= 0 && x <= LinksReach) the<ChatManager>().chatInfoLinkto(link.target);
    }

    // ---- those that come again and again

    struct Scheduled {
        NoticeEvent notice;
        bool isWaiting = false; // or on show
    };

    // A notice with a known id replaces the earlier words and times but keeps isWaiting, so a
    // renewal does not queue it a second time while the first is pending. The old timer goes
    // first, since the interval may have changed.
    void schedule(const NoticeEvent& notice) {
        int id = notice.phpInfo->id;
        _scheduled[id].notice = notice;
        the<SchedulerCaller>().removeCaller(timerOf(id));
        // An interval of 5 seconds or less gets no timer and the notice shows once; with 6 it
        // comes again every 6 seconds.
        if (notice.phpInfo->time > ShowsOnce)
            the<SchedulerCaller>().addCaller(timerOf(id), {this, [this, id] { showScheduled(id); }}, 0,
                                             notice.phpInfo->time);
        showScheduled(id);
    }

    // Runs once from schedule and then on each tick of the timer. An end time equal to the server
    // time already counts as over, and the timer is then removed.
    void showScheduled(int id) {
        auto known = _scheduled.find(id);
        if (known == _scheduled.end()) return;
        auto& [notice, isWaiting] = known->second;
        if (notice.phpInfo->endTime <= the<SchedulerCaller>().getServerTime())
            return the<SchedulerCaller>().removeCaller(timerOf(id));
        // Marks the notice as waiting and stops if it already was, so a short interval cannot fill
        // the queue with copies. If it comes every 6 seconds and takes 9.2 to show, the tick at 6
        // is skipped and the one at 12 queues it again.
        if (std::exchange(isWaiting, true)) return;
        enqueue({notice.word, id});
    }

    void onChatPHPDeleteNotify(const GCDeletePHPMsgNotify& notify) {
        the<SchedulerCaller>().removeCaller(timerOf(notify.id));
        _scheduled.erase(notify.id);
    }

    // ---- the barrage

    // In the peak battle nobody has a hand for the chat window: what is said there flies over the fight.
    void updateBarrage() {
        // Looked at on load and after each entry into a world, so the barrage follows the copy
        // type without an event of its own.
        bool isBattle = the<CopyManager>().getCopyType() == CopyDef::PeakBattle;
        if (isBattle) the<ModuleManager>().open(ChatBarrageData{{ENUM::CHAT_CHANNEL::PEAKBATTLE}});
        else the<ModuleManager>().close(ChatBarrageData::key);
    }

    // ---- trumpets

    // Their strip lies over all screens and goes on when this one closes.
    void onShowTrumpet(const TrumpetEvent& trumpet) {
        // A ticker that is still hanging somewhere and still running takes the new message at its
        // end. Otherwise a new one is made, as an ended or removed ticker is not used again.
        if (_ticker && _ticker->parent() && !_ticker->hasEnded()) return _ticker->append(trumpet);
        _ticker = new TrumpetTicker(trumpet);
        _ticker->pin(.5f, 1)->z(100001);
        placeTicker();
        the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->addChild(_ticker.get());
    }

    // The chat bar hides while the chat window is open: both strips stand beside that one.
    void onChatBar(bool isShown) {
        // The event tells whether the bar is visible, which is the opposite of the chat being
        // open.
        _isChatOpen = !isShown;
        _strip->x(_isChatOpen ? BesideChat : 0);
        placeTicker();
    }
    void onEntered() {
        updateBarrage();
        placeTicker();
    }
    // Does nothing without a ticker, so any event may call it. On a screen 640 high the ticker
    // stands at 520, or at 400 when there is a header to keep clear of.
    void placeTicker() {
        Size screen = the<Scene>().size();
        bool hasHeader = isTargetShown || the<CopyManager>().getCopyType() == CopyDef::Question;
        if (_ticker)
            _ticker->pos(screen.width / 2 + (_isChatOpen ? BesideChat : 30),
                         screen.height - (hasHeader ? UnderHeader : TrumpetFromTop));
    }

    Ref<Node> _strip;
    Ref<ClipNode> _clip;
    std::deque<Notice> _queue; // the first one is on show
    // By the id of the notice. The queue refers to an entry by that id and holds its own copy of
    // the words, so an entry can be erased while its notice is queued.
    std::map<int, Scheduled> _scheduled;
    Ref<TrumpetTicker> _ticker;
    bool _isChatOpen = false;
};
ZK_MODULE(ChatNoticeModule)

} // namespace zk
