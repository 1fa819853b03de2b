/*
 * Shows one of two sides in a window: giving flowers to a friend, or reading who has given some.
 * Each side is built at its first showing and then hidden and shown again. The load data decides
 * the side and the first receiver, and a gift that arrives while the module listens replaces it. A
 * gift passes from the button through the check of stock, gold and consent to the request, and the
 * server's reply resets the count and refreshes the stock.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Friend.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/AlertManager.h"
#include "module/manager/ByItself.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/ScreenEffectManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/FriendModule/friendFlower/DropList.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/people/FriendManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Give = "SendFlower", NobodyYet = "选择好友";
// Both are keys in AlertShowManager: the first holds the tick for buying by itself, the second the
// wish not to see the question again.
constexpr std::string_view AutoBuy = "Friend_aotu_buy", AskBuy = "Friend_aotu_buy_Tips"; // kept for this login
constexpr Size Frame{620, 420};
constexpr int MostFlowers = 1000, GiveEvery = 2000; // milliseconds
constexpr float CaptionX = -90, FieldX = 130;

} // namespace

// The player gives flowers, or hears who has given him some and can thank him.
class FriendFlowerModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FriendFlowerModule::onGCPresentFriendFlowerRsp, isRegister);
        addEvent(EventName::FRIEND_FLOWER_GIFT_UPDATE, &FriendFlowerModule::onUpdateGift, isRegister);
    }

    void build() override {
        _window = _root->add<Window>(Frame, L("friendnode_songhua"), WindowType::SecondLevel);
        _window->onTouch({this, [](const TouchEvent&) {}});
        _window->onClose({this, &FriendFlowerModule::onClose});
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FriendFlowerModule::onClose});
        // Stored before openType, which reads the page from it, as the two sides read the name,
        // the flower and the count.
        _loadData = loadData.as<FriendFlowerData>();
        openType(_loadData.type);
    }

private:
    void openType(std::string_view type) {
        // A page other than 0 opens the giving side whatever the type says.
        bool gives = type == Give || _loadData.openPage != 0;
        if (_send) _send->visible(false);
        if (_received) _received->visible(false);
        if (gives) showSend();
        else showReceived();
        // Comes after showSend, because selectKind needs the icon and the count that are built
        // there. Page 2 chooses kind 2; page 5 opens the giving side too but leaves the kind as it
        // was.
        if (gives && _loadData.openPage >= 1 && _loadData.openPage <= 3) selectKind(_loadData.openPage);
    }

    void onUpdateGift(const FriendFlowerData& gift) {
        _loadData = gift;
        openType(gift.type);
    }

    // ---- giving

    void showSend() {
        if (!_send) buildSend();
        _send->visible(true);
        // The receiver is taken from the load data at each showing. When the player answers a
        // gift, that data still names the giver, so he becomes the receiver.
        setTarget(_loadData.playerId, _loadData.name);
        // Reloading renews the names and the stock, and closing hides a panel that was left open.
        _friends->reload()->close();
        _kinds->reload()->close();
    }

    void buildSend() {
        _send = _window->add<Node>();
        _send->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{572, 236})->pos(0, 40);
        _icon = _send->add<ItemCell>()->anchor(.5f, .5f)->scale(1.6f)->pos(-190, 44);
        auto caption = [this](std::string_view text, float y) {
            _send->add<Label>(text, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(CaptionX, y);
        };
        caption("赠送给", 120);
        caption("鲜花", 66);
        caption("数量", 10);
        _friends = _send->add<DropList>(
            Callback<int()>{this, [] { return int(the<FriendManager>().getFriendList().size()); }},
            Callback<DropList::Entry(int)>{this,
                                           [](int index) {
                                               return DropList::Entry{friendAt(index).playerName, COLOR_NEW_5};
                                           }},
            Callback<void(int)>{this, [this](int index) {
                                    // If the friend has gone since, this is an empty record, and
                                    // setTarget goes back to nobody.
                                    FriendRecord one = friendAt(index);
                                    setTarget(one.playerId, one.playerName);
                                }});
        _friends->pos(FieldX, 120);
        _kinds = _send->add<DropList>(
            Callback<int()>{this, [] { return int(the<FriendManager>().getFlowereffectCfg().size()); }},
            Callback<DropList::Entry(int)>{this, &FriendFlowerModule::kindEntry},
            Callback<void(int)>{this, &FriendFlowerModule::selectKind});
        _kinds->pos(FieldX, 66);
        // Each list closes the other as it opens, since their fields lie 54 apart and an open
        // panel would cover the one below. The friends' list also says why it stays shut when
        // there are no friends.
        _friends->onOpening({this, [this] {
                                 _kinds->close();
                                 if (the<FriendManager>().getFriendList().empty())
                                     the<TipsWordManager>().showKey("friend_none");
                             }});
        _kinds->onOpening({this, [this] { _friends->close(); }});
        _count =
            _send->add<SetNumbBar>(SetNumbOptions{.minCount = 1, .maxCount = MostFlowers, .keybord = true, .width = 96},
                                   Callback<void(std::int64_t)>{this, [this](std::int64_t) { showKind(); }});
        _count->pos(FieldX - 20, 10);
        // Sets the count to what is held, but to at least 1: 57 held gives 57, and none held gives
        // 1.
        _send->add<Button>(UIUtil::SMALL_BLUE, "最大", 18)
            ->size(66, 36)
            ->pos(FieldX + 112, 10)
            ->onTap({this, [this] { _count->setCurCount(std::max(1, heldOf(_kind))); }});
        auto* buys = _send->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                          "#common2plist/tongyong_gouxuan.png", "自动购买", 18);
        buys->labelColor(COLOR_NEW_5)->pos(CaptionX + 16, -46);
        // Set before the handler is attached, so showing the remembered choice does not write it
        // again.
        buys->selected(remembered(AutoBuy));
        // The tick lives in AlertShowManager and not in a member; askToBuy reads it there.
        buys->onChange({this, [](bool on) {
                            the<AlertShowManager>().setNoNeedShow(AutoBuy, AlertNoShowTips::NO_TIP_THIS_LOGIN, on);
                        }});
        _send->add<Button>(UIUtil::YELLOW_FLOWER, "赠送")
            ->size(170, 58)
            ->pos(0, -134)
            ->onTap({this, &FriendFlowerModule::give});
        // Must be last: it uses the icon, the count and the list of kinds.
        selectKind(_kind);
    }

    static FriendRecord friendAt(int index) { // nobody where one has gone since the list was opened
        const auto& friends = the<FriendManager>().getFriendList();
        // Places start at 1, so in a list of three friends place 3 is friends[2] and place 4 gives
        // the empty record.
        return std::size_t(index) <= friends.size() ? friends[std::size_t(index) - 1] : FriendRecord();
    }
    void setTarget(const PlayerId& id, std::string_view name) {
        // An id of "0" also means nobody, and send then has just the empty string to test.
        _target = id == "0" ? "" : id;
        _targetName = name;
        _friends->text(name.empty() ? NobodyYet : name);
    }

    static int heldOf(int kind) {
        const FlowerEffectConfig* flower = the<FriendManager>().getFlowereffectCfg(kind);
        // A kind that is not in the table counts as none held.
        return flower ? the<BagManager>().getItemCount(flower->itemId) : 0;
    }

    DropList::Entry kindEntry(int kind) {
        const FlowerEffectConfig* flower = the<FriendManager>().getFlowereffectCfg(kind);
        int held = heldOf(kind);
        // The row reads as the name and the number held, as in "name 12", and its colour tells
        // whether any are held.
        return {(flower ? flower->name : "") + " " + std::to_string(held), held ? COLOR_Q_3 : COLOR_Q_6};
    }

    void selectKind(int kind) {
        _kind = kind;
        if (const FlowerEffectConfig* flower = the<FriendManager>().getFlowereffectCfg(kind))
            _icon->initForIcon(flower->itemId);
        // Another kind starts again at one flower, so a count chosen for the former kind is not
        // carried over.
        _count->setCurCount(1);
        showKind();
    }

    void showKind() {
        const FlowerEffectConfig* flower = the<FriendManager>().getFlowereffectCfg(_kind);
        _kinds->text(flower ? flower->name : "error");
    }

    static bool remembered(std::string_view choice) {
        return the<AlertShowManager>().isNoNeedShow(choice, AlertNoShowTips::NO_TIP_THIS_LOGIN) != 0;
    }

    // What he lacks is bought with gold, once he has agreed to that.
    void give() {
        std::int64_t now = GameUtil::getTimer();
        // The time is kept for accepted taps alone, so tapping on does not lengthen the wait:
        // after one at 10000, a tap at 11500 is refused and one at 12000 passes. An accepted tap
        // counts even if nothing is sent in the end.
        if (now - _gaveAt < GiveEvery) return the<TipsWordManager>().showWord("请稍等！");
        _gaveAt = now;
        // Ten chosen and seven held leave three to buy; with ten or more held the result is not
        // positive and the gift goes out at once.
        std::int64_t lacking = _count->count() - heldOf(_kind);
        if (lacking <= 0) return send();
        const FlowerEffectConfig* flower = the<FriendManager>().getFlowereffectCfg(_kind);
        const ItemConfig* item = flower ? the<BagManager>().getCfg(flower->itemId) : nullptr;
        std::optional<std::int64_t> cost;
        // Just the missing flowers are paid for: three at a price of 20 cost 60. Without an item
        // the cost stays unset, which the check of gold takes as 0.
        if (item) cost = item->buyPriceValue * lacking;
        auto afford = [this, cost](AlertMode answer) {
            if (answer == AlertMode::YES) askToBuy(cost);
        };
        GameUtil::checkGoldEnough({.needGoldCount = cost.value_or(0), .finishHandler = {this, afford}});
    }

    void askToBuy(std::optional<std::int64_t> cost) {
        constexpr std::int64_t NoCost = 99999;
        // The tick for buying comes first and skips the question. A silenced question without that
        // tick is not consent: the player hears that he has too few, and nothing is sent.
        if (remembered(AutoBuy)) return send();
        if (remembered(AskBuy)) return the<TipsWordManager>().showWord("数量不足");
        auto agreed = [this](AlertMode answer) {
            if (answer == AlertMode::YES) send();
        };
        the<AlertManager>().showAlert({.alertType = AskBuy,
                                       .content = format("你确定花费%d元宝送花吗？", cost.value_or(NoCost)),
                                       .finishHandler = {this, agreed},
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    void send() {
        // The receiver is tested here, where each way to a gift ends, and so after a question
        // about gold.
        if (_target.empty()) return the<TipsWordManager>().showWord(NobodyYet);
        // The name is kept apart, because another receiver may be chosen before the reply comes
        // and the thanks should name the one who got the flowers.
        _givenTo = _targetName;
        // The whole count is sent, not the held and missing parts; no separate purchase is
        // requested here.
        the<FriendManager>().onCGPresentFriendFlowerReq(_target, _kind, int(_count->count()));
    }

    void onGCPresentFriendFlowerRsp(const GCPresentFriendFlowerRsp&) {
        // Before the giving side was built there is no count and no list of kinds to update.
        if (!_send) return;
        the<ScreenEffectManager>().playEffectById(ScreenEffect::Petals);
        the<TipsWordManager>().showKey("friend_flower_thanks", _givenTo);
        _count->setCurCount(1);
        // The rows show the number held, which the gift has changed.
        _kinds->reload();
    }

    // ---- having been given some

    void showReceived() {
        if (!_received) {
            _received = _window->add<Node>();
            _received->add<Sprite9>("image/duanzao_ditu.png", Size{572, 236})->pos(0, 40);
            _received->add<Sprite>("image/haoyou_hua.png")->pos(-196, 44);
            _text = _received->add<RichText>("", 20, COLOR_NEW_12)
                        ->wrap(360)
                        ->lineSpacing(8)
                        ->anchor(.5f, .5f)
                        ->pos(76, 44);
            // The button changes sides within the same window. The load data stays, and from it
            // showSend takes the giver as receiver.
            _received->add<Button>(UIUtil::YELLOW_FLOWER, "回馈")->size(170, 58)->pos(0, -134)->onTap({this, [this] {
                                                                                                           openType(
                                                                                                               Give);
                                                                                                       }});
        }
        _received->visible(true);
        // Runs at each showing, also when a further gift arrives while this side is open.
        _received->run(call({this, [] { the<ScreenEffectManager>().playEffectById(ScreenEffect::Flowers); }}));
        const FlowerEffectConfig* flower = the<FriendManager>().getFlowereffectCfg(_loadData.flowerType);
        if (!flower) return;
        const ItemConfig* item = the<BagManager>().getCfg(flower->itemId);
        // The parts beginning with # colour the text that follows: the giver's name has one
        // colour, the flower that of its quality. Without an item, quality 3 and the word "gift"
        // stand in.
        _text->set(format("#7df130%s#f7fafa沉迷于您的魅力无法自拔，为您送上%s%s#f7fafa * %s，您此刻是否要表达感谢呢？",
                          _loadData.name, GameUtil::getQualityRGBString(item ? item->quality : 3, 3),
                          item ? item->name : "gift", _loadData.count));
    }

    FriendFlowerData _loadData;
    Window* _window = nullptr;
    // Null until the side is first shown; the pointers to the widgets below are set along with it.
    Ref<Node> _send, _received;
    ItemCell* _icon = nullptr;
    DropList *_friends = nullptr, *_kinds = nullptr;
    SetNumbBar* _count = nullptr;
    RichText* _text = nullptr;
    PlayerId _target; // empty: nobody
    std::string _targetName, _givenTo;
    // The first build chooses this kind, unless the page in the load data then names another.
    int _kind = 1;
    std::int64_t _gaveAt = 0;
};
ZK_MODULE(FriendFlowerModule)
ZK_COMES_AS(News)

} // namespace zk
