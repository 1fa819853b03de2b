/*
 * Shows what players write as lines flying over the screen, with a strip below to write one's own
 * and to switch the lines on or off. Messages from the server and from events pass through the
 * switch to BarrageLanes; send checks the text and the right to write, then asks the server. The
 * wait between two lines is kept in ChatManager, so it outlasts this module, while countDown only
 * shows it on the button.
 */
#include "base/PlayerText.h"
#include "base/Utf8.h"
#include "core/HeartBeat.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/Scene.h"
#include "events/Chat.h"
#include "events/Net.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/BarrageModule/BarrageLanes.h"
#include "module/util/UIUtil.h"
#include "protocol/Chat.h"
#include "protocol/GameEnum.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"

namespace zk {

using namespace ENUM::GOLDBATTLE_DEFINE;

namespace {

constexpr float StripHeight = 60, Aside = 150, LabelAside = 15, FontSize = 20;
constexpr Size ButtonSize{136, 48};
constexpr int MostCharacters = 30, HalfFrom = 3; // grade of gold membership from which one waits half as long
constexpr Color On{255, 246, 15, 255}, Off{210, 210, 210, 255};
constexpr std::string_view Timer = "update_barrage_send_cd";

} // namespace

// What the watchers of the championship write flies over it.
class BarrageModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&BarrageModule::onGCSubtitleNotify, isRegister);
        addEvent(EventName::SCREEN_RESIZED, &BarrageModule::onResized, isRegister);
        addEvent(EventName::SHOW_BARRAGE_MESSAGE, &BarrageModule::onShowBarrage, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        float width = the<Scene>().size().width;
        // The root goes to the lower left corner, since the lanes and the strip count their
        // positions from there.
        _root->scale(1)->pos(0, 0)->pin(0, 0);
        _lanes = _root->add<BarrageLanes>();
        auto* strip = _root->add<Sprite9>("#main2plist/liaotian_fasonglan.png", Size{width, StripHeight});
        strip->anchor(0, 0)->onTouch({this, [] {}});
        _switch =
            strip->add<Button>(UIUtil::YELLOW_FLOWER, "", FontSize)->size(ButtonSize)->pos(Aside, StripHeight / 2);
        _switch->countsOnce()->onTap({this, [this] { turn(!_isOn); }});
        // The switch is centred at 150 and 136 wide, so it ends at 218. The input, centred and 450
        // narrower than the screen, begins at 225 and leaves the same room for the send button.
        _input = strip->add<EditBox>(Size{width - 450, 40}, "image/kuafuzhenba_tuanmyshurudi.png");
        _input->pos(width / 2, StripHeight / 2);
        _input->hint(L("chat_dianjishuru"))->fontSize(FontSize);
        _send = strip->add<Button>(UIUtil::YELLOW_FLOWER, L("copy_new_fasong"), FontSize)->size(ButtonSize);
        _send->pos(width - Aside, StripHeight / 2)->onTap({this, &BarrageModule::send});
        // Needs _switch and _lanes, so it comes after both are made.
        turn(true);
        // Takes up the rest of a wait that began before this opening.
        countDown(the<ChatManager>().getSendBarrageCd());
    }

    void doUnLoad(const Data& loadData) override {
        // The timer's callback writes to _send, so it has to be gone before the widgets are let
        // go.
        the<SchedulerCaller>().removeCaller(Timer);
        _lanes = nullptr, _switch = nullptr, _send = nullptr, _input = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    void turn(bool on) {
        _isOn = on;
        _switch->images(on ? UIUtil::YELLOW_FLOWER : UIUtil::BLUE)->size(ButtonSize);
        _switch->text(L(on ? "copy_new_danmukai" : "copy_new_danmuguan"))->labelColor(on ? On : Off);
        _switch->labelOffset(on ? LabelAside : -LabelAside, 0);
        // Only the flying lines are taken off here; those that come while it is off are dropped by
        // the handlers below.
        if (!on) _lanes->clearScreen();
    }

    // It is as wide as the screen, so it opens anew.
    void onResized() {
        // Copied first, because the reopening builds a new input without the text.
        std::string typed = _input->text();
        auto& modules = the<ModuleManager>();
        modules.open(_moduleName, {}, true);
        auto& anew = static_cast<BarrageModule&>(*modules.getModule(_moduleName));
        anew._input->setText(typed);
        if (!_isOn) anew.turn(false);
    }

    // ---- hearing

    // What players write is text, whatever it looks like.
    void fly(const std::string& message, const PlayerId& from) {
        _lanes->add({.text = {{.text = plainLine(message), .size = FontSize}},
                     .isOwn = from == the<RoleManager>().getPlayerId()});
    }

    void onGCSubtitleNotify(const GCSubtitleNotify& line) {
        if (_isOn) fly(line.message, line.playerId);
    }

    void onShowBarrage(const BarrageEvent& line) {
        // One event can bring two lines: the plain message and, if msg is set, a text whose markup
        // is parsed.
        if (!_isOn) return;
        fly(line.message, line.playerId);
        if (line.msg) _lanes->add({.text = RichText::parse(line.msg->txt), .isOwn = line.msg->selfEffect});
    }

    // ---- writing

    void send() {
        auto& tips = the<TipsWordManager>();
        auto& chat = the<ChatManager>();
        // Either the level or the VIP level is enough; only someone short of both is turned away.
        if (the<RoleManager>().getLevel() < SEND_BARRAGE_LEVEL && the<VipManager>().getVipLevel() < SEND_BARRAGE_VIP)
            return tips.showKey("gold_battle_v365jikefasong");
        if (double left = chat.getSendBarrageCd(); left > 0) return tips.showKey("chat_labalengquezhong", left);
        // Cut after the filter, which may change the length, so what is sent has at most 30
        // characters.
        std::string text(utf8::cutCharacters(Lexicon::filter(_input->text()), MostCharacters));
        if (utf8::isBlank(text)) return tips.showKey("chat_no_kong_bai_zi_fu");
        // Asked before the input is cleared, so the typed text is still there after a refusal.
        if (the<HeartBeat>().refuses()) return;
        _input->clear();
        // Switched on so that the writer can see his own line come in.
        if (!_isOn) turn(true);
        request(CGSubtitleReq{text});
        bool waitsHalf = the<RoleManager>().getHumanData()->getGoldMember() >= HalfFrom;
        // The 2. makes the division one of doubles: half of 15 would be 7.5 and not 7.
        double seconds = waitsHalf ? SEND_BARRAGE_CD / 2. : SEND_BARRAGE_CD;
        chat.setSendBarrageCd(seconds);
        countDown(seconds);
    }

    // Greys the send button and counts down on it once a second. From 3 it shows 3, 2 and 1, and
    // the third tick brings back the label and the colour. Zero or less leaves the button as it
    // is.
    void countDown(double seconds) {
        if (seconds <= 0) return;
        _left = seconds;
        _send->grey(true);
        _send->text(format("%s", _left));
        the<SchedulerCaller>().addCaller(Timer,
                                         {this,
                                          [this] {
                                              if (--_left >= 1) return void(_send->text(format("%s", _left)));
                                              the<SchedulerCaller>().removeCaller(Timer);
                                              _send->text(L("copy_new_fasong"));
                                              _send->grey(false);
                                          }},
                                         0, 1);
    }

    // These four are null from doUnLoad until the next doLoad.
    Ref<BarrageLanes> _lanes;
    Ref<Button> _switch, _send;
    Ref<EditBox> _input;
    // Also decides whether incoming lines are passed on to the lanes.
    bool _isOn = true;
    double _left = 0; // seconds until the next line may be sent
};
ZK_MODULE(BarrageModule)

} // namespace zk
