/*
 * Records a voice message for as long as the module is open, and decides on closing whether to
 * send it. doLoad starts the recorder and its timers, and doUnLoad judges the position passed by
 * whoever closes it. Letting go, cancelling and reaching the longest time therefore all take the
 * same way through the module manager. finish checks the length, sends the data and also adds the
 * message to the player's own chat.
 */
#include "core/SchedulerCaller.h"
#include "device/RecorderManager.h"
#include "device/VoicePlayer.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Chat.h"
#include "loaddata/Chat.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"

#include <cmath>

namespace zk {
namespace {

constexpr std::string_view BarsTimer = "record_update_db_schedule", MostTimer = "record_max_record_time",
                           CloseTimer = "record_delay_close";
constexpr double BarsEvery = .5, Most = 10; // seconds
constexpr std::int64_t Least = 1000;        // milliseconds
constexpr float Cancels = 10;               // points above where the finger came down
constexpr int Bars = 5;

} // namespace

// Records what the player says while he holds a button, and sends it when he lets go.
class RecordModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::CHAT_CANCEL_RECORD, &RecordModule::cancel, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _record = loadData.as<RecordData>();
        _start = GameUtil::getTimer();
        auto& recorder = the<RecorderManager>();
        _id = recorder.getRecordId();
        showPanel();
        auto& timers = the<SchedulerCaller>();
        // Channel 0 does not start a recording; it closes again without the tip that a failed
        // recorder gives.
        _started = _record.channel != 0 && recorder.startRecorder(_id);
        if (!_started) {
            if (_record.channel != 0) the<TipsWordManager>().showKey("RecordModule_showDesc");
            // Closing is left to a timer without delay, so that the module does not close in the
            // middle of its own doLoad.
            return timers.addCaller(CloseTimer, {this, &RecordModule::cancel}, 1, 0);
        }
        timers.addCaller(BarsTimer, {this, &RecordModule::updateBars}, 0, BarsEvery);
        // After 10 seconds the starting position is passed as the place of release, so the
        // recording counts as wanted and is sent.
        timers.addCaller(MostTimer, {this, [this] { the<ModuleManager>().close(_moduleName, _record.pos); }}, 1, Most);
    }

    void doUnLoad(const Data& loadData) override {
        for (std::string_view timer : {BarsTimer, MostTimer, CloseTimer}) the<SchedulerCaller>().removeCaller(timer);
        // Null when the module is closed without a position, which counts as not wanted.
        const ScreenPos* release = loadData.find<ScreenPos>();
        // With the finger down at a height of 100, letting go at 110 still sends and 111 cancels.
        // The flag is cleared in the same step, so one recording is finished only once.
        if (std::exchange(_started, false)) finish(release && release->y <= _record.pos.y + Cancels);
        // Comes after finish, which needs the recorder to hand over its data; it also ends a
        // recording that was cancelled or too short.
        the<RecorderManager>().stopRecorder();
        _record = {};
        _bars.clear();
        UIModule::doUnLoad(loadData);
    }

private:
    void showPanel() {
        auto* panel = _root->add<Sprite9>("image/liaotian_yuyindi.png", Size{240, 180}, Rect{30, 25, 1, 1});
        panel->add<Sprite>("image/liaotian_yuyintubiao.png")->pos(96, 108);
        panel->add<Label>(L("RecordModule_notSeng3"), 18)->pos(120, 32);
        for (int bar = 1; bar <= Bars; ++bar) {
            // The bars grow wider upwards, from 15 at a height of 88 to 23 at 128, and start
            // hidden.
            auto* strip = panel->add<Sprite9>("image/liaotian_yuyin.png", Size{13 + 2 * float(bar), 6});
            _bars.push_back(strip->anchor(0, .5f)->pos(150, 78 + 10 * float(bar))->visible(false));
        }
    }

    // As many as the voice is loud, beside the loudest so far.
    void updateBars() {
        double level = the<RecorderManager>().getRecordDB();
        // With the loudest at 20, a level of 8 shows 8 * 5 / 20 = 2 bars. A level of 40 becomes
        // the new loudest and shows all five.
        _loudest = std::max(_loudest, level);
        for (std::size_t bar = 0; bar < _bars.size(); ++bar)
            _bars[bar]->visible(double(bar + 1) <= level * Bars / _loudest);
    }

    // Closes with a position one point past the limit, so doUnLoad takes it for a cancelled
    // recording.
    void cancel() { the<ModuleManager>().close(_moduleName, ScreenPos{_record.pos.x, _record.pos.y + Cancels + 1}); }

    void finish(bool isWanted) {
        auto& tips = the<TipsWordManager>();
        std::int64_t lasted = GameUtil::getTimer() - _start;
        // Tested before the length, so a cancelled recording is reported as not sent even if it
        // was also too short.
        if (!isWanted) return tips.showKey("RecordModule_notSend");
        if (lasted < Least) return tips.showKey("RecordModule_min");
        // Rounds up to whole seconds: 1000 milliseconds give 1, and 1001 give 2.
        int seconds = int((lasted + 999) / 1000);
        auto voice = the<RecorderManager>().stopRecorderReturnData(seconds);
        if (!voice) return tips.showKey("RecordModule_notSeng2");
        voice->length = seconds;
        tips.showKey("RecordModule_send");
        request(CGChatVoiceReq{_record.channel, _record.playerId, *voice, std::int64_t(GameUtil::getTimerS())});
        std::string voiceId = "self_" + std::to_string(_id);
        // Kept under its own id before the chat is told, so that the voice is there when the
        // message refers to it.
        the<VoicePlayer>().keep(voiceId, *voice);
        the<ChatManager>().onChatVoiceNotify(
            {_record.channel, _record.playerId, voiceId, seconds, {.playerId = the<RoleManager>().getPlayerId()}});
        the<ChatManager>().setSendMsgLocker();
    }

    RecordData _record;
    std::int64_t _start = 0; // milliseconds
    int _id = 0;
    bool _started = false;
    // Starts above zero, which keeps the division in updateBars valid in silence and stops a faint
    // sound from filling all the bars.
    double _loudest = 20;
    std::vector<Ref<Node>> _bars;
};
ZK_MODULE(RecordModule)

} // namespace zk
