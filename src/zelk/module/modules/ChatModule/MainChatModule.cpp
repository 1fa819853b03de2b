/*
 * Keeps the chat bar of the main screen, with up to two recent lines as ready-drawn pictures and
 * buttons for emojis, bag and friends. A new line passes through onUpdateChatList, which takes its
 * picture from the render texture manager or orders a new one, and ends in place, which makes room
 * and arranges the lines. _drawing holds the key of the one line on its way, and a result with
 * another key is discarded. Pictures are shared by key, so dropOldest releases one only when no
 * other line of the bar needs it. The remaining methods answer touches and events around the bar,
 * or send an emoji or the position of the hero.
 */
#include "module/modules/ChatModule/MainChatModule.h"

#include "core/HeartBeat.h"
#include "core/RedPointManager.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "events/Main.h"
#include "loaddata/Friend.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/manager/RenderTextureManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"
#include "state/people/ChatText.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MODULE(MainChatModule)

namespace {

constexpr int BagFunction = 2, FriendsFunction = 17, FriendsRed = 134;
constexpr int FewCells = 3;
constexpr std::string_view BackgroundTimer = "chat_event_hide_bg";
constexpr double BackgroundTime = 4;

constexpr float FromMiddle = -70, Up = 10, Down = -140;
constexpr Size BarSize{360, 95};
constexpr Point BagPlace{-212, 42}, FriendsPlace{212, 42}, FacesPlace{164, 26}; // the last one beside the lines
constexpr float FacesSize = 32;
constexpr float TextWidth = 315, PictureWidth = 350, MostText = 75, CutTo = 80, OneRow = 30;
constexpr float LinesX = -165, LoneTop = 88, FirstTop = 70, SecondTop = 40;
constexpr Color White{255, 255, 255, 255}, Edge{20, 30, 38, 200};

// The bar is dark: what is written in the usual colour shows in white.
std::vector<TextRun> onDark(std::vector<TextRun> runs) {
    for (TextRun& run : runs) {
        run.link.clear(); // a picture has none
        run.color = ChatText::onDark(run.color);
        // A colour without alpha is left without an outline.
        if (!run.color.a) continue;
        run.outline = 1;
        run.outlineColor = Edge;
    }
    return runs;
}

// Equal lines share one picture.
std::string keyOf(const std::vector<TextRun>& runs) {
    // Joins colour, picture and text of each run, so a white "hi" without a picture gives
    // "chat|255,255,255 hi". Links are not part of it, which is right only because onDark has
    // cleared them before.
    std::string key = "chat";
    for (const TextRun& run : runs)
        key += format("|%d,%d,%d %s%s", int(run.color.r), int(run.color.g), int(run.color.b), run.picture, run.text);
    return key;
}

} // namespace

// A picture more than 30 high has more than one row and gets the bar to itself.
bool MainChatModule::Line::isTall() const { return picture->height() > OneRow; }

void MainChatModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::CHAT_ADD_TO_LIST, &MainChatModule::onUpdateChatList, isRegister);
    addEvent(EventName::CHAT_SELECT_EMOJI_EVENT, &MainChatModule::onSelectEmojiEvent, isRegister);
    addEvent(EventName::MAIN_TALK_SHOW_OR_HIDE, &MainChatModule::onShowOrHide, isRegister);
    addEvent(EventName::CHAT_SET_VISIBLE, &MainChatModule::onShowOrHide, isRegister);
    addEvent(EventName::MAIN_CHAT_MOVE, &MainChatModule::onMoveChatPanel, isRegister);
    addEvent(EventName::CHAT_BG_EVENT, &MainChatModule::onShowBgOrHide, isRegister);
    addEvent(EventName::EVENT_BAGFILLED, &MainChatModule::showpBagFilledTips, isRegister);
    registerCmd(&MainChatModule::onUpdataFuncRsp, isRegister);
}

void MainChatModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(0, 0)->pin(0, 0)->scale(1);
    // Has to match the position the bar is built at, since onMoveChatPanel ignores a way equal to
    // this one.
    _way = "up";
    _bar = _root->add<Node>()->pos(the<Scene>().size().width / 2 + FromMiddle, Up)->pin(.5f, 0);
    _background = _bar->add<Sprite9>("#main2plist/liaotian_tishikuang.png", BarSize)->anchor(.5f, 0);
    _background->opacity(0)->onTouch({this, &MainChatModule::openChat}); // shown with the first line
    // place finds this label by its name and removes it with the first line.
    _bar->add<Label>("点击聊天", 18.f, White)
        ->outline(Edge)
        ->anchor(.5f, .5f)
        ->pos(0, BarSize.height / 2)
        ->name("hint");
    _bar->add<Button>("#main2plist/cm_but_biaoaing_normal.png")
        ->size(FacesSize, FacesSize)
        ->pos(FacesPlace)
        ->name("faces")
        ->onTap({this, [] { the<ModuleManager>().openOrTell(EmojiData{.where = 1}); }});
    _bag = _bar->add<Button>("#main2plist/icon_beibao.png")->pos(BagPlace);
    _bag->onTap({this, [] { the<ModuleManager>().openOrTell(RoleData{.openPage = GameDef::ROLE_PAGE_BAG}); }});
    _friends = _bar->add<Button>("#main2plist/cm_but_haoyou_normal.png")->pos(FriendsPlace);
    _friends->onTap({this, [] { the<ModuleManager>().openOrTell(FriendData{}); }});
    updateButtons();
    // The bag may have become nearly full before the bar was opened, so the present state is
    // looked at once; later changes come by event.
    if (the<BagManager>().getFreeCellNum() <= FewCells) showpBagFilledTips(true);
    // Registered under this object, and doUnLoad has to take it back with the same list, because
    // the callback uses _friends.
    the<RedPointManager>().addRedListTrigger({FriendsRed}, this,
                                             {this, [this](int, bool state) {
                                                  UIUtil::updateObjRedWid(_friends.get(), state, Point{20, 15});
                                              }});
}

void MainChatModule::doUnLoad(const Data& loadData) {
    the<RedPointManager>().delRedListTrigger({FriendsRed}, this);
    // The timer fades _background, so it must be gone before that pointer is cleared below.
    the<SchedulerCaller>().removeCaller(BackgroundTimer);
    while (!_lines.empty()) dropOldest({});
    // With the key cleared, a picture that is finished only after closing no longer matches in
    // place and is released there.
    _drawing.clear();
    _bar->remove();
    _bar = nullptr, _background = nullptr, _bag = nullptr, _friends = nullptr, _bagFull = nullptr;
    UIModule::doUnLoad(loadData);
}

// ---- lines

void MainChatModule::onUpdateChatList(const ChatLineEvent& line) {
    // _drawing doubles as the sign that a line is on its way; one that arrives in the meantime is
    // skipped, not queued.
    if (line.info.empty() || !_drawing.empty()) return;
    auto runs = onDark(line.info);
    // The key is taken from the converted runs before they are moved into the text below.
    _drawing = keyOf(runs);
    auto& pictures = the<RenderTextureManager>();
    // The key goes in as a copy because place clears _drawing before it stores the key. A
    // reference to _drawing would be empty by then.
    if (auto picture = pictures.getTexture(_drawing)) return place(std::string(_drawing), picture);

    Ref<RichText> text = new RichText();
    text->wrap(TextWidth)->lineSpacing(-1)->letterSpacing(-1)->set(std::move(runs));
    // A text 60 high gets a picture of 60, but one of 90 gets a picture of 80. It is anchored at
    // its top, so the first rows stay and the rest is cut off below.
    float height = text->height() > MostText ? CutTo : text->height();
    text->anchor(0, 1)->pos(0, height);
    // The callback holds a reference to the text, which keeps it alive until it has been drawn.
    pictures.addToRender(_drawing, {PictureWidth, height}, {this, [text] { return Ref<Node>(text); }},
                         {this, &MainChatModule::place});
}

void MainChatModule::place(const std::string& key, const Ref<Picture>& picture) {
    if (key != _drawing) return the<RenderTextureManager>().removeTexture(key); // the bar has closed meanwhile
    // Cleared before the test for a missing picture, so that a failed drawing does not block the
    // lines after it.
    _drawing.clear();
    if (!picture) return;
    if (_bar->child("hint")) {
        _bar->removeChild("hint");
        _background->opacity(255);
    }
    // The key of the new line goes along to dropOldest, so that a shared picture survives when the
    // old line leaves. A tall line on either side empties the bar first; otherwise the older of
    // two lines makes way.
    Line line{_bar->add<Sprite>(picture)->anchor(0, 1), key};
    // Two lines of one row share the bar.
    while (_lines.size() == 2 || (!_lines.empty() && (line.isTall() || _lines.front().isTall()))) dropOldest(key);
    _lines.push_back(line);
    bool isLone = _lines.size() == 1;
    // A single line has its top at 88. Two lines have theirs at 70 and 40, which is one row of 30
    // apart.
    _lines.front().picture->pos(LinesX, isLone ? LoneTop : FirstTop);
    if (!isLone) _lines.back().picture->pos(LinesX, SecondTop);
}

// The line is copied first, since erasing it would end a reference into the vector. If both lines
// show the same picture, the first drop leaves it and the second releases it. On closing the new
// key is empty and matches none, as every key begins with "chat".
void MainChatModule::dropOldest(std::string_view newKey) {
    Line line = _lines.front();
    _lines.erase(_lines.begin());
    line.picture->remove();
    bool isUsed = line.key == newKey || (!_lines.empty() && _lines.front().key == line.key);
    if (!isUsed) the<RenderTextureManager>().removeTexture(line.key);
}

// ---- the player

Claim MainChatModule::openChat(const TouchEvent& event) {
    // Opens on the first contact only, but claims the later phases of the touch too.
    if (event.phase != TouchEvent::Began) return true;
    const auto& chat = the<ChatManager>();
    // Goes back to the last chat if there is one, otherwise to the channel last written in.
    the<ModuleManager>().openOrTell(
        chat.getLastChatInfo().value_or(ChatLoadData{.channel = chat.getLastSendChannel()}));
    return true;
}

void MainChatModule::onSelectEmojiEvent(const SelectEmojiEvent& emoji) {
    // Still emojis, chosen for the input line, come by the same event and are not meant for the
    // bar.
    if (emoji.where != 1 || the<HeartBeat>().refuses()) return;
    PlayerId self = the<RoleManager>().getPlayerId();
    // If another human is selected the emoji goes to him as a private message; with no selection,
    // or a creature of another kind, it goes to the channel of those nearby.
    const WorldObj* other = the<WorldManager>().getObj(the<TargetManager>().getCurrSelectObjId(self));
    CGChatEmojiReq message{.channel = ENUM::CHAT_CHANNEL::NEAR, .emojiId = emoji.emojiId};
    GCChatEmojiNotify own{.emojiId = emoji.emojiId, .playerInfo = {.playerId = self}};
    if (other && other->getCategory() == ObjCategory::HUMAN) {
        message.channel = own.channel = ENUM::CHAT_CHANNEL::PM;
        message.toPlayerId = other->getObjId();
        own.playerInfo.name = other->getObjName();
        the<ChatManager>().addPlayerInfo({.playerId = message.toPlayerId, .name = own.playerInfo.name});
    }
    request(message);
    // The player's own emoji is handed to the chat here as if it were a notification, without
    // waiting for an answer to the request.
    the<ChatManager>().onChatEmojiNotify(own);
}

void MainChatModule::sendPosition() {
    auto& chat = the<ChatManager>();
    if (chat.isSendMsgLock()) return the<TipsWordManager>().showKey("chat_leng_que_zhong");
    auto& world = the<WorldManager>();
    // Without a hero there is no position to tell. The lock is set only after this, so a failed
    // attempt does not cost the player a pause.
    if (!world.getHero()) return;
    int sceneId = world.getQuarnel().getWorldId();
    const WorldConfig* scene = world.getWorldCfg(sceneId);
    Point at = world.getHero()->getPosition();
    ChatText::Place place{sceneId, {at.x, at.y}, int(the<RoleManager>().getHumanData()->getLine())};
    chat.setSendMsgLocker();
    // A scene that is not in the table appears under its number.
    chat.sendWordMsg({.channel = ENUM::CHAT_CHANNEL::WORLD,
                      .message = ChatText::markPlace(
                          L("chat_new_wozai") + (scene ? scene->sceneName : std::to_string(sceneId)), place)});
}

// The start of the touch opens the recorder and its end closes it, each with the position of the
// finger. RecordModule compares the two to decide whether to send. While sending is locked the
// touch is refused with a tip.
Claim MainChatModule::onRecord(const TouchEvent& event) {
    if (the<ChatManager>().isSendMsgLock()) {
        the<TipsWordManager>().showKey("MainChatModule_showWord");
        return false;
    }
    ScreenPos at{event.at.x, event.at.y};
    if (event.phase == TouchEvent::Began)
        the<ModuleManager>().open(RecordData{.pos = at, .channel = ENUM::CHAT_CHANNEL::WORLD});
    else if (event.phase == TouchEvent::Ended) the<ModuleManager>().close(RecordData::key, at);
    return true;
}

void MainChatModule::onClickText(const LinkEvent& event) { the<ChatManager>().chatInfoLinkto(event.target); }

// ---- the main screen around it

void MainChatModule::onShowOrHide(bool show) { _bar->visible(show); }

// Any word other than "up" moves the bar down. A running move is stopped first, as two of them
// would pull at the same position.
void MainChatModule::onMoveChatPanel(const std::string& way) {
    if (way == _way) return;
    _way = way;
    _bar->stopActions();
    if (way == "up") _bar->run(sequence({delay(.1f), moveYTo(.4f, Up)->ease("backOut")}));
    else _bar->run(moveYTo(.2f, Down)->ease("backOut"));
}

void MainChatModule::onShowBgOrHide(bool show) {
    // Removing the old timer first makes each showing last its full 4 seconds, even if the
    // background was already visible.
    the<SchedulerCaller>().removeCaller(BackgroundTimer);
    _background->opacity(show ? 255 : 0);
    if (show)
        the<SchedulerCaller>().addCaller(BackgroundTimer, {this, [this] { _background->opacity(0); }}, 1,
                                         BackgroundTime);
}

// _bagFull tells whether the mark is there, so repeated events neither add a second one nor remove
// one that is missing.
void MainChatModule::showpBagFilledTips(bool full) {
    if (!full && _bagFull) std::exchange(_bagFull, nullptr)->remove();
    if (full && !_bagFull) _bagFull = _bag->add<Sprite>("#main2plist/zhujiemian_beibaoyiman.png")->pos(4, 44);
}

void MainChatModule::onUpdataFuncRsp(const GCUpdataFuncRsp& functions) {
    // One match is enough, since updateButtons refreshes both buttons.
    for (const FuncState& one : functions.funcState)
        if (one.id == BagFunction || one.id == FriendsFunction) return updateButtons();
}

void MainChatModule::updateButtons() {
    _bag->visible(the<FuncManager>().getFuncState(BagFunction));
    _friends->visible(the<FuncManager>().getFuncState(FriendsFunction));
}

} // namespace zk
