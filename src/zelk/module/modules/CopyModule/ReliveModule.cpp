/*
 * Shows the screen of a dead hero in one of two forms, chosen by uiType: a bare countdown, or a
 * window with the killer and up to two ways to live again. The load data is copied first, then the
 * page is built and a timer started, which drives both forms once a second. When the time is over
 * the timer acts for the player and closes the screen. A server answer that he lives again closes
 * it as well.
 */
#include "module/modules/CopyModule/ReliveModule.h"

#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "module/common/NodeUtil.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/CopyLine.h"
#include "module/util/Palette.h"
#include "protocol/GameDef.h"
#include "state/copy/CopyManager.h"
#include "state/people/FriendManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"

namespace zk {

ZK_MODULE(ReliveModule)

namespace {

constexpr std::string_view Timer = "relive_left_time_update";
constexpr std::string_view LeaveMap = "word/jizhanboss_zi_ttuichuditudaojishi.png";
constexpr int MageSound = 5003, Sound = 5002;

constexpr Size WindowSize{435, 310}, BackingSize{400, 120}, KillerSize{384, 28};
constexpr float BackingY = 48, KillerY = 92, StrongerY = 42, ChoiceX = 100, ChoiceY = -44, NoteY = -88, TimeY = -113,
                ExtraY = -136;
constexpr Point BlacklistPlace{156, 129};
constexpr float TipY = -105;

// One picture stands for the whole number, so a countdown of 12 needs a picture of its own for 12
// and isn't put together from 1 and 2.
std::string digits(int seconds) { return "#num2plist/jizhanboss_zi_" + std::to_string(seconds) + ".png"; }

} // namespace

void ReliveModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&ReliveModule::onGCPlayerReliveRsp, isRegister);
    addEvent(EventName::RELIVE_MODULE_ON_ENTRANCE, &ReliveModule::onEntrance, isRegister);
}

void ReliveModule::resetInfoMap(const Data& loadData) {
    _data = loadData.as<ReliveData>();
    // The counting goes on in _left, and onSecond writes its result back to _data.leftTime, which
    // the other methods read.
    _left = _data.leftTime;
}

void ReliveModule::createInfoPage() {
    if (_data.uiType == 1) createCountdown();
    else createChoices();
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Without a player record the common sound is played.
    the<AudioManager>().playAudio(human && human->getCareer() == GameDef::FA_SHI ? MageSound : Sound);
    // Started after the page is built, since onSecond uses the nodes that were made there. The
    // name is what releaseInfoPage removes it by.
    the<SchedulerCaller>().addCaller(Timer, {this, &ReliveModule::onSecond}, 0, 1);
}

// The timer goes first: onSecond uses _digits or _time without a check for null.
void ReliveModule::releaseInfoPage() {
    the<SchedulerCaller>().removeCaller(Timer);
    _choices.clear();
    _digits = nullptr, _time = nullptr;
}

void ReliveModule::createCountdown() {
    NodeUtil::newShield(_root.get());
    _root->add<Sprite>("image/jizhanboss_daojishidi.png");
    _root->add<ProgressTimer>("image/jizhanboss_daojishi.png")->reverse(true)->run(float(_data.leftTime), 100, 1);
    // The load data may bring its own picture; an empty name falls back to the one for leaving the
    // map.
    _root->add<Sprite>(_data.tipsImg.empty() ? LeaveMap : _data.tipsImg)->pos(0, TipY);
    _digits = _root->add<Sprite>(digits(_data.leftTime));
}

void ReliveModule::createChoices() {
    NodeUtil::newShield(_root.get());
    auto* window = _root->add<Window>(WindowSize, "deal_fuhuo", WindowType::SecondLevel);
    window->add<Sprite9>("#common2plist/tongyong_diban_b.png", BackingSize)->pos(0, BackingY);
    // The killer's colours are made for dark grounds.
    window->add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", KillerSize)->pos(0, KillerY);
    window->add<RichText>(_data.killTxt, 20.f, Palette::COLOR_NEW_12)->pos(0, KillerY);
    NodeUtil::newTwoBeStrongBtn(window, the<CopyManager>().getBeStrongInfo())->pos(0, StrongerY);
    // There are places for two choices, so further ones are not shown. Buttons are added in the
    // order of reliveList, and updateChoices relies on _choices[i] belonging to reliveList[i].
    for (std::size_t i = 0; i < _data.reliveList.size() && i < 2; ++i) createChoice(i, window);
    // The button for the blacklist needs a killer with a player id; without one it is left out.
    if (!_data.hatredInfo.playerId.empty())
        window->add<Button>("#common2plist/cm_but_qianhuang_normal.png")
            ->face("word/jizhanboss_btn_jiaweichouren.png")
            ->pos(BlacklistPlace)
            ->onTap({this, &ReliveModule::onBlacklist});
    _time = window->add<Label>(_data.timeTxt, 18.f, Palette::COLOR_NEW_5)->pos(0, TimeY);
    window->add<RichText>(_data.extraTxt, 20.f, Palette::COLOR_NEW_5)->pos(0, ExtraY);
}

// The first choice stands on the right in green, the second on the left in yellow.
void ReliveModule::createChoice(std::size_t index, Node* window) {
    const ReliveData::Choice& choice = _data.reliveList[index];
    float x = index == 0 ? ChoiceX : -ChoiceX;
    ChoiceNodes nodes;
    nodes.greyTime = choice.greyTime;
    nodes.button = window->add<Button>(index == 0 ? UIUtil::GREEN : UIUtil::YELLOW_FLOWER, choice.btnTxt)
                       ->pos(x, ChoiceY)
                       ->grey(choice.btnGray)
                       ->greyLocks()
                       ->onTap({this, [this, index] { take(index); }});
    nodes.note = window->add<RichText>("", 18.f, Palette::COLOR_NEW_5)->set(CopyLine::runsOf(choice.txtMap));
    nodes.note->pos(x, NoteY);
    _choices.push_back(nodes);
}

// The time is counted down before anything is drawn, so with one second left this call reaches 0,
// updates the page and then acts. A time that is 0 from the start isn't counted below it and acts
// on the first call.
void ReliveModule::onSecond() {
    if (_data.leftTime > 0) _data.leftTime = --_left;
    if (_data.uiType != 1) updateChoices();
    else if (_data.leftTime > 0) _digits->picture(digits(_data.leftTime));
    if (_data.leftTime > 0) return;
    // When the time is over, the countdown runs its own callback and the window takes the second
    // choice. With a single choice, take(1) does nothing and the screen merely closes.
    if (_data.uiType == 1) _data.reliveFunc();
    else take(1);
    closeSelf();
}

void ReliveModule::updateChoices() {
    _time->text(L("deadModuleAutoBackRelive", std::max(0, _data.leftTime)));
    for (std::size_t i = 0; i < _choices.size(); ++i) {
        // A choice with no grey time left is skipped, so its button and note are changed once,
        // when the time runs out. With greyTime 3 the calls give 2, 1 and 0, and the third frees
        // the button and clears the note.
        int& left = _data.reliveList[i].greyTime;
        if (left <= 0 || (left = --_choices[i].greyTime) > 0) continue;
        _choices[i].button->grey(false);
        _choices[i].note->set("");
    }
}

void ReliveModule::take(std::size_t index) {
    // The timer passes 1 however many choices there are, so the index has to be checked here.
    if (index >= _data.reliveList.size()) return;
    // The local copy keeps the callback alive while it runs, even if the list it came from goes
    // away meanwhile.
    Callback<void()> relive = _data.reliveList[index].reliveFunc; // which may close this screen
    relive();
}

// He may live again before he has answered.
void ReliveModule::onBlacklist() {
    // The handler is tied to the friend manager and holds its own copy of the killer's id. It uses
    // nothing of this screen, so the question can still be answered after the screen has closed.
    auto& friends = the<FriendManager>();
    the<AlertManager>().showAlert({.alertType = "playermenu_tianjiaweiheimingdan",
                                   .content = L("playermenu_tianjiaweiheimingdan", _data.hatredInfo.name),
                                   .finishHandler = {&friends,
                                                     [&friends, killer = _data.hatredInfo.playerId](AlertMode answer) {
                                                         if (answer == AlertMode::YES)
                                                             friends.onAddBlacklistReq(killer);
                                                     }},
                                   .size = {480, 270},
                                   .btnConY = -90});
}

void ReliveModule::onEntrance() {
    // Resuming the hangup is put off before the request goes out. The screen stays until the
    // answer closes it.
    the<HangupManager>().delayResumeHangup();
    request(CGPlayerReliveReq{ReliveWay::Entrance});
}

} // namespace zk
