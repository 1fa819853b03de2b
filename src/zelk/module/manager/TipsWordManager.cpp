/*
 * Queues short texts and floats them up the screen one at a time, and shows three other tips that
 * skip the queues. A queued text goes through push, which starts the timer if it is not running. A
 * tick takes one word from the first queue that has some: refusals, then ordinary words, then
 * gains. While a result is shown, only refusals pass. A tick that finds all three queues empty
 * stops the timer. Error codes become texts by the table and then go the way of showWord.
 */
#include "module/manager/TipsWordManager.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/manager/Busy.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"
#include "state/world/SitManager.h"
#include "tables/Text.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(TipsWordManager)

namespace {

constexpr std::string_view TipTimer = "TipsWordManager.onTiming";
// A tip rises 120 in 2.5 seconds, so about 40 in this time. The strip is 35 high, so the next tip
// starts just clear of the one above it, and about three are seen at once.
constexpr double TipInterval = .83;
constexpr std::size_t MostWaiting = 10;
constexpr float TipY = 180; // over the middle of the screen
constexpr float TipRise = 120;
constexpr float BelowNotice = 46, BelowTarget = 78; // from there they end below the strip, or the target's portrait
constexpr float TipTime = 2.5f;
constexpr float FontSize = 16;
constexpr int ItemError = 1521; // tells an item by its id
constexpr std::string_view AfterItemColor = "#fffbe5";
constexpr std::string_view TipBack = "#main2plist/zhujiemian_xitongtishitiao.png";
constexpr std::string_view BottomBack = "image/fuben_heidi.png";
constexpr std::string_view ActivityBack = "#common2plist/tongyong_tipsdiban.png";

// Tips are dark. A text that is written for light windows shows in the colours that can be read here.
std::string onDark(std::string_view word) {
    using namespace Palette;
    constexpr std::pair<std::string_view, std::string_view> Colors[] = {{COLOR_NEW_5_STR, COLOR_NEW_12_STR},
                                                                        {COLOR_NEW_6_STR, COLOR_Q_9_STR},
                                                                        {COLOR_Q_2_STR, COLOR_9_STR},
                                                                        {COLOR_Q_3_STR, COLOR_NEW_10_STR},
                                                                        {COLOR_Q_6_STR, COLOR_NEW_14_STR}};
    std::string text(word);
    // The search goes on behind the inserted colour, so a pair does not match its own replacement
    // and the inner loop comes to an end.
    for (auto [light, dark] : Colors)
        for (std::size_t at = text.find(light); at != text.npos; at = text.find(light, at + dark.size()))
            text.replace(at, light.size(), dark);
    return text;
}

Ref<Node> makeTip(const std::string& word) {
    Ref<Node> tip = new Node;
    tip->name(word)->cascadeOpacity(true);
    // The strip takes its width from the text and is therefore added after it; z 1 keeps the text
    // in front all the same.
    auto* text = tip->add<RichText>(onDark(word), FontSize)->z(1)->pos(0, -2);
    tip->add<Sprite9>(TipBack, Size{text->width() + 80, 35});
    return tip;
}

// Comes, stays until a moment, and goes within a second.
Ref<Action> appearUntil(float moment) { return sequence({fadeIn(.5f), delay(moment - .5f), fadeOut(1), removeSelf()}); }

std::string codePrefix(int errorcode) { return "errorCode:" + std::to_string(errorcode); }

} // namespace

void TipsWordManager::registerAll(bool isRegister) {
    registerCmd(&TipsWordManager::onErrorCodeRsp, isRegister, MsgManager::MSG_NORMAL_LEVEL);
}

void TipsWordManager::clear() {
    // The timer is left alone here: its next tick finds the queues empty and stops it.
    _toShowWords.clear(), _gains.clear(), _refusals.clear();
    removeAvtivityTips();
}

void TipsWordManager::dispose() {
    startTimer(false);
    clear();
    if (_bottomWordNode) _bottomWordNode->remove();
    _bottomWordNode = nullptr;
    BaseManager::dispose();
}

void TipsWordManager::push(std::string word) {
    // Only a word pushed while the finger is down on a result counts as a refusal. Gains name
    // their queue themselves and don't pass here.
    bool isRefusal = drawsOnShow == 0 && showsResult() && the<Scene>().isTouching();
    push(std::move(word), isRefusal ? _refusals : _toShowWords);
}

void TipsWordManager::push(std::string word, std::deque<std::string>& to) {
    // Each queue is measured by itself, so a flood of gains takes no room from refusals. A word
    // for a full queue is dropped without a sign.
    if (to.size() > MostWaiting) return;
    to.push_back(std::move(word));
    startTimer(true);
}

void TipsWordManager::startTimer(bool start) {
    if (_isStart == start) return;
    _isStart = start;
    if (!start) return the<SchedulerCaller>().removeCaller(TipTimer);
    // The first tip shows now and not after the first interval. push has queued its word before it
    // calls this, so onTiming can't find the queues empty and stop a timer that is only added on
    // the next line.
    onTiming();
    the<SchedulerCaller>().addCaller(TipTimer, {this, &TipsWordManager::onTiming}, 0, TipInterval);
}

void TipsWordManager::onTiming() {
    // A reference, so that the pop below takes the word from the queue that was chosen. With
    // nothing waiting it is the empty _gains, which ends the timer.
    auto& words = !_refusals.empty() ? _refusals : _toShowWords.empty() ? _gains : _toShowWords;
    if (words.empty()) return startTimer(false);
    // The words stay queued and the timer goes on, so they follow by themselves once the result is
    // gone.
    if (_refusals.empty() && showsResult()) return; // it would run over that
    Ref<Node> tip = makeTip(words.front());
    words.pop_front();
    Point centre = the<Scene>().centre();
    the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->addChild(tip.get(), 100000);
    // A notice goes before a target when both are shown. With the rise of 120 a tip ends 166, 198
    // or 300 above the centre.
    tip->pos(centre.x, centre.y + (isNoticeShown ? BelowNotice : isTargetShown ? BelowTarget : TipY));
    tip->run(sequence({together({moveBy(TipTime, {0, TipRise}), fadeOut(TipTime)}), removeSelf()}));
}

// ---- the server's error codes

void TipsWordManager::onErrorCodeRsp(const GCError& error) {
    if (!preProcessError(error)) showErrorCode(error.errorcode);
}

bool TipsWordManager::preProcessError(const GCError& error) {
    if (error.errorcode == ItemError) {
        if (const ItemConfig* item = the<BagManager>().getItemCfg(ItemId(error.param))) {
            std::string prefix = DEBUG ? codePrefix(ItemError) + "  " : "";
            showWord(prefix + GameUtil::getQualityRGBString(item->quality) + item->name + std::string(AfterItemColor) +
                     getErrorCodeTips(ItemError));
        }
        // The code counts as dealt with even if the item is unknown; then no tip is shown.
        return true;
    }
    return false;
}

std::string TipsWordManager::getErrorCodeTips(int errorcode) const {
    const ErrorCodeConfig* row = require<ErrorCodeConfig>().find(errorcode);
    return row ? row->text : std::string();
}

void TipsWordManager::showErrorCode(int errorcode) {
    std::string text = getErrorCodeTips(errorcode);
    // A code without a row, say 7, gives "errorCode:7" in a debug build and no tip at all
    // otherwise.
    if (DEBUG) text = codePrefix(errorcode) + (text.empty() ? "" : "  " + text);
    if (!text.empty()) showWord(text);
}

void TipsWordManager::showErrorTips(int errorcode) {
    if (std::string text = getErrorCodeTips(errorcode); !text.empty()) showWord(text);
}

// ---- single tips

void TipsWordManager::showBottomWord(std::string_view word) {
    // The node may have left the screen by its own action already; the Ref has kept it alive until
    // now.
    if (_bottomWordNode) _bottomWordNode->remove();
    Point centre = the<Scene>().centre();
    _bottomWordNode =
        the<LayerManager>().getLayer(LAYER::ALERT_LAYER)->add<Node>()->pos(centre.x, centre.y - 120)->pin(.5f, .5f);
    _bottomWordNode->cascadeOpacity(true)->opacity(0);
    _bottomWordNode->add<Sprite9>(BottomBack, Size{533, 73});
    _bottomWordNode->add<RichText>(onDark(word), FontSize);
    // In by .5 seconds, still until 2, out by 3. The middle tip, with 1, is gone after 2 seconds.
    _bottomWordNode->run(appearUntil(2));
}

void TipsWordManager::showMiddleTips(Node* node) {
    if (!node) return;
    the<LayerManager>().getLayer(LAYER::ALERT_LAYER)->addChild(node);
    node->pos(the<Scene>().centre())->pin(.5f, .5f)->cascadeOpacity(true)->opacity(0);
    node->run(appearUntil(1));
}

void TipsWordManager::showActivityTips(std::string_view word, Callback<void()> handler) {
    if (!_activityTips) {
        _activityTips = the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->add<Node>();
        _activityTips->add<Sprite9>(ActivityBack, Size{0, 48})->name("back")->onTap({this, [handler] { handler(); }});
        _activityTips->add<RichText>("", FontSize)->name("text");
    }
    auto* text = _activityTips->child<RichText>("text");
    text->set(word, FontSize);
    // The wider of two measures wins. A word of 40 bytes asks for 196; if its text is 170 wide,
    // that asks for 210 and the strip gets 210. The bytes of any markup count in the first.
    _activityTips->child("back")->size(std::max(4.9f * float(word.size()), text->width() + 40), 48);
    Point centre = the<Scene>().centre();
    // Whether the player sits is asked only here, so the tip keeps its height until the next call.
    _activityTips->pos(centre.x, centre.y - (the<SitManager>().isSitting() ? 155 : 210))->pin(.5f, .5f);
}

void TipsWordManager::removeAvtivityTips() {
    if (_activityTips) _activityTips->remove();
    _activityTips = nullptr;
}

} // namespace zk
