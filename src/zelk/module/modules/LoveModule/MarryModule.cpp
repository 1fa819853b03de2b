/*
 * Runs the window where a player picks a friend and a wedding package and sends a proposal.
 * Loading resets the state, builds the parts and, for a player who already has a spouse, asks the
 * server for that spouse's ring data. Otherwise a tap on the empty place fetches the friends, a
 * choice fills _partner and requests the ring data, and the answer completes _partner, redraws the
 * window and sets the condition lamps. draw, the lamps and propose all work from the two shared
 * members _partner and _package.
 */
#include "base/Utf8.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "events/Role.h"
#include "loaddata/Main.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/modules/LoveModule/MarryItemCell.h"
#include "module/util/GameUtil.h"
#include "protocol/GameDef.h"
#include "state/item/BagManager.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{1120, 668}, Person{326, 556}, Friend{279, 42};
constexpr Point Middle{-20, -23}, FriendsAt{-375, -30}; // of the window's room; of the list of friends
constexpr float PersonX = -375, CardsX = -83, CardStep = 250, CardsY = 83, ConditionsY = -152, ProposeY = -228;
constexpr float HeadX = 84, HeadY = 206, HeadNameY = 142, RingsY = -88, RingStep = 78;
// These size the member arrays and bound the loops, so a new condition needs a larger count, a
// label and an enumerator together.
constexpr int Packages = 3, Slots = 4, Conditions = 5;
// In the order of Condition, because the same index picks both the label and its lamp in _flags.
constexpr std::string_view Labels[] = {"双方60级", "双方在线", "亲密度达到99", "双方拥有灵戒", "求婚者元宝足够"};
enum Condition { Grown, Here, Close, Ringed, Rich };

// Cuts to 40 characters before filtering, so the two Lexicon steps never see more than that: of 50
// typed characters the last 10 are dropped first.
std::string tidyOath(std::string_view typed) {
    constexpr std::size_t Most = 40;
    return Lexicon::filter(Lexicon::delErrorChar(utf8::cutCharacters(typed, Most)));
}

// Proposes marriage to a friend: with an oath and a wedding package.
class MarryModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&MarryModule::onGCGetMarryFriendRsp, isRegister);
        registerCmd(&MarryModule::onGCGetOtherWeddingRingDataRsp, isRegister);
        registerCmd(&MarryModule::onGCDressEquipRsp, isRegister);
        // Money may change while the window is open, so the last lamp is worked out again each
        // time.
        addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &MarryModule::checkMoney, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Nothing chosen in an earlier load may survive into the first draw.
        _package = nullptr;
        _partner = {};
        _friends.clear();
        auto* window = _root->add<Window>(WindowSize, "求婚", WindowType::FirstLevel, TitleInMiddle);
        window->onClose({this, &MarryModule::onClose});
        _in = window->add<Node>()->pos(Middle);
        addPeople();
        addCards();
        addConditions();
        _in->add<Button>(UIUtil::YELLOW_FLOWER, "求婚")
            ->size(love::MainButton)
            ->pos(CardsX + CardStep, ProposeY)
            ->onTap({this, &MarryModule::propose});
        // Comes after the other parts and gets a raised z, as the list has to lie over them.
        addFriends();
        // A player with a spouse gets him as a fixed partner. The name and id come from the
        // player's own record; the intimacy is simply set to 100, as no friend entry is read here.
        if (const PlayerRecord* human = the<RoleManager>().getHumanData();
            human && !human->getMarryRoleName().empty()) {
            _partner = {
                .id = human->getMarryPlayerId(), .name = human->getMarryRoleName(), .intimacy = 100, .isSpouse = true};
            request(CGGetOtherWeddingRingDataReq{_partner.id});
        }
        // Draws before any answer has come. A spouse's head stays hidden for now, but his name
        // already stands on the cards. This also gives each card its cost before it can be tapped.
        draw();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &MarryModule::onClose});
    }

    void doUnLoad(const Data& loadData) override {
        // The cards are disposed before the base class unloads, and each slot is emptied first so
        // that no disposed card stays reachable through _cards.
        for (Ref<MarryItemCell>& card : _cards)
            if (Ref<MarryItemCell> old = std::exchange(card, {})) old->dispose();
        // A plain pointer to one of the cards just disposed, so it must not outlive them.
        _package = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    // isShown follows two rules: a friend counts as shown once his career is known, with or
    // without a ring, while a spouse is shown only when his ring has arrived. A career of 0
    // therefore has to keep meaning that no answer has come.
    struct Partner {
        PlayerId id{};
        std::string name{};
        int intimacy = 0, career = 0; // 0 until the server has told about his ring
        Ref<ItemData> ring{};
        bool isSpouse = false;
        bool isShown() const { return isSpouse ? bool(ring) : career != 0; }
    };

    // ---- building

    void addPeople() {
        auto* side = _in->add<Node>()->pos(PersonX, 0);
        side->add<Sprite9>(love::Paper, Person);
        side->add<Button>(UIUtil::HELP)
            ->scale(.8f)
            ->pos(0, HeadY + 44)
            ->onTap({side, [] {
                         the<ModuleManager>().openOrTell(
                             CopyRuleData{.title = L("marry_tipsName"), .rule = L("marry_tipsDesc")});
                     }});
        side->add<Sprite>("image/qingyuan_xin.png")->pos(0, HeadY - 6);
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // Without a player record the window still builds, with career 1 and empty names.
        int career = human ? human->getCareer() : 1;
        auto addHead = [side](float x, const std::string& picture) {
            auto* head = side->add<Node>()->pos(x, HeadY);
            head->add<Sprite>("#main2plist/haoyou_touxiang4.png")->size(96, 96);
            // draw looks this sprite up by its name to change the picture, so both places must use
            // the same word.
            head->add<Sprite>(picture)->name("face")->size(80, 80);
            return head;
        };
        addHead(-HeadX, UIUtil::getPlayerHead(human ? human->getPlayerId() : "", false, career));
        side->add<Label>(human ? human->getRoleName() : "", 18, COLOR_NEW_5)->pos(-HeadX, HeadNameY);
        // The faint frame is never hidden; it marks the empty place until _head, added after it at
        // the same spot, is shown.
        side->add<Sprite>("#main2plist/haoyou_touxiang4.png")->size(96, 96)->opacity(110)->pos(HeadX, HeadY);
        _head = addHead(HeadX, GameUtil::getCareerImage(career == 1 ? 2 : 1));
        _name = side->add<Label>("", 18, COLOR_NEW_5)->pos(HeadX, HeadNameY);
        // Shares its place with _name. draw never shows both, and shows neither while a spouse's
        // ring is awaited.
        _choose = side->add<RichText>("#0b8109<line:9057>选择好友列表", 18)->anchor(.5f, .5f)->pos(HeadX, HeadNameY);
        // Takes the taps for choosing a friend over the whole head, not just on the words below
        // it. draw switches it off for a spouse.
        _chooseArea = side->add<Node>()->size(120, 120)->anchor(.5f, .5f)->pos(HeadX, HeadY - 12);
        _chooseArea->onTap({this, [this] { request(CGGetMarryFriendReq{}); }});

        side->add<Sprite9>(love::Strip, Size{306, 2})->pos(0, 118);
        _oath = side->add<love::OwnWords>(Size{290, 120}, "求婚誓言", L("marry_revise"), &tidyOath)->pos(0, 46);
        _oath->set(L("marry_default_oath"));
        side->add<Sprite9>(love::Strip, Size{306, 2})->pos(0, -32);

        // The outer slots hold the rings the two own, the inner ones a preview of what these
        // become as wedding rings.
        constexpr std::string_view Names[] = {"灵戒", "婚戒", "婚戒", "灵戒"};
        for (int i = 0; i < Slots; ++i) {
            // Centres four slots on the sheet: x runs -117, -39, 39, 117.
            float x = RingStep * (float(i) - 1.5f);
            _rings[i] = side->add<ItemCell>()->anchor(.5f, .5f)->scale(.8f)->pos(x, RingsY);
            _rings[i]->setShowQualityEffect(true);
            _ringNames[i] = side->add<Label>(Names[i], 16, COLOR_NEW_6)->pos(x, RingsY - 44);
        }
        // The arrows stand halfway between an outer and an inner slot, at -78 and 78; the second
        // is mirrored.
        side->add<Sprite>("image/tongyong_yuchajiantou.png")->size(22, 22)->pos(-RingStep, RingsY);
        side->add<Sprite>("image/tongyong_yuchajiantou.png")->flip(true)->size(22, 22)->pos(RingStep, RingsY);
        // Lies exactly where the name of the first slot is; draw shows the link without a ring of
        // one's own and the name with one.
        _get = side->add<RichText>("#0b8109<line:9056>获取", 18)->anchor(.5f, .5f)->pos(-1.5f * RingStep, RingsY - 44);
        _get->onLink({this, [this](const LinkEvent&) { showWaysToRing(); }});
        side->add<Label>("在线的异性好友，亲密度达到99即可求婚。\n对方同意后才会支付婚礼费用。", 16, COLOR_Q_2)
            ->align(Align::Centre)
            ->pos(0, -200);
    }

    void addCards() {
        for (int i = 0; i < Packages; ++i) {
            // Package types start at 1, so slot 0 holds type 1.
            _cards[i] = new MarryItemCell(i + 1);
            _cards[i]->getContainer()->pos(CardsX + CardStep * float(i), CardsY);
            _in->addChild(_cards[i]->getContainer());
            // Catches a plain pointer: a Ref would sit in a handler kept by the card's own node,
            // and the card would then keep itself alive.
            _cards[i]->addClickedEvent({this, [this, card = _cards[i].get()] { choosePackage(*card); }});
        }
    }

    void addConditions() {
        // Starts at the left edge of the first card: -83 - 121 = -204.
        float x = CardsX - MarryItemCell::Card.width / 2;
        _in->add<Sprite9>(love::Paper, Size{742, 52})->anchor(0, .5f)->pos(x, ConditionsY);
        x += 14;
        // x moves on by the measured width of each text, so longer or translated labels push the
        // following ones along.
        x += _in->add<Label>("结婚条件:", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(x, ConditionsY)->width() + 10;
        for (int i = 0; i < Conditions; ++i) {
            _flags[i] = _in->add<Sprite>("#common2plist/denglu_tongchang.png")->size(18, 18)->pos(x + 9, ConditionsY);
            x += 22;
            x += _in->add<Label>(Labels[i], 16, COLOR_NEW_5)->anchor(0, .5f)->pos(x, ConditionsY)->width() + 12;
            // Every lamp starts grey until an answer or a choice proves its condition.
            light(Condition(i), false);
        }
    }

    void addFriends() {
        constexpr Size Ground{301, 272};
        _friendList = _in->add<Node>()->pos(FriendsAt)->z(10)->visible(false);
        // A bare node of the window's size behind the list, so that a tap beside the list closes
        // it. Its position undoes FriendsAt, (375, 30) against (-375, -30), to centre it on the
        // window's room again.
        _friendList->add<Node>()
            ->size(WindowSize)
            ->anchor(.5f, .5f)
            ->pos(-FriendsAt.x, -FriendsAt.y)
            ->onTap({this, [this] { _friendList->visible(false); }});
        _friendList->add<Sprite9>("image/duanzao_ditu.png", Ground)->onTouch({this, [](const TouchEvent&) {}});
        _list = _friendList->add<ListView>(Size{Friend.width, Ground.height - 16}, Friend.height)->anchor(.5f, .5f);
        // The row count is read from _friends when the list asks for it, so a new answer needs no
        // new setup, just show.
        _list->rows({this, [this] { return int(_friends.size()); }}, {this, &MarryModule::fillFriend});
    }
    void fillFriend(ListRow& row) {
        // Rows count from 1, so row 1 shows _friends[0].
        const MarryFriend& one = _friends[std::size_t(row.index()) - 1];
        // The same limit that propose applies; a friend below it can still be picked, but his
        // number is drawn in red instead of green.
        bool isClose = one.relationValue >= the<LoveManager>().getMarryHoneyValue();
        row.removeChildren();
        // The handler keeps its own copy of the friend, since _friends may be replaced by a later
        // answer while the row still exists.
        row.add<Button>("image/qianghua_dengjidi.png")
            ->size(Friend.width, Friend.height - 4)
            ->pos(Friend.width / 2, Friend.height / 2)
            ->onTap({this, [this, one] { chooseFriend(one); }});
        row.add<Label>(one.playerName, 19, COLOR_NEW_12)->anchor(0, .5f)->pos(12, Friend.height / 2);
        row.add<RichText>(format(isClose ? "#f7fafa亲密度:#5fe03d%d" : "#f7fafa亲密度:#ff5a46%d", one.relationValue),
                          16)
            ->anchor(1, .5f)
            ->pos(Friend.width - 12, Friend.height / 2);
    }

    // ---- drawing

    static ItemData* ownRing() { return the<BagManager>().getEquipData(GameDef::BAGTYPE_EQUIP, GameDef::MARRY_RING); }
    // Works on a copy, because changing the item id on the original would alter the ring the
    // player wears or the one kept in _partner.
    static Ref<ItemData> asWeddingRing(const ItemData& ring) {
        Ref<ItemData> preview = ring.copy();
        preview->setItemId(the<LoveManager>().getMarryRingId());
        return preview;
    }

    // Brings everything that depends on the partner or the rings into line with the current state.
    // It sends nothing and leaves the lamps alone, so callers set those themselves.
    void draw() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        bool isShown = _partner.isShown();
        _head->visible(isShown);
        _name->visible(isShown)->text(_partner.name);
        // Only a spouse's id is passed on for the head; a friend's picture is asked for with an
        // empty id and his career.
        if (isShown)
            _head->child<Sprite>("face")
                ->picture(
                    UIUtil::getPlayerHead(_partner.isSpouse ? _partner.id : "", false, std::max(1, _partner.career)))
                ->size(80, 80);
        // A spouse can't be exchanged for a friend, so the invitation to choose is hidden even
        // before his ring arrives.
        _choose->visible(!isShown && !_partner.isSpouse);
        _chooseArea->touchable(!_partner.isSpouse);

        // Null when the player wears no such ring: the first slot and its name vanish, the preview
        // is emptied and the link to get one appears.
        ItemData* own = ownRing();
        _rings[0]->visible(own != nullptr);
        _rings[0]->setItemData(own);
        _rings[1]->setItemData(own ? asWeddingRing(*own).get() : nullptr);
        _rings[2]->setItemData(_partner.ring ? asWeddingRing(*_partner.ring).get() : nullptr);
        _rings[3]->setItemData(_partner.ring.get());
        _ringNames[0]->visible(own != nullptr);
        _get->visible(!own);

        // The partner's name reaches the cards once he is shown, or at once for a spouse; before
        // that it is empty, which makes the cards use their general wording.
        MarryScreenData data{human ? human->getRoleName() : "", isShown || _partner.isSpouse ? _partner.name : "",
                             human ? human->getCareer() : 1};
        for (const Ref<MarryItemCell>& card : _cards) card->updateCell(data);
    }
    // Takes the condition as met or not and turns it round, as grey means not met.
    void light(Condition which, bool to) { _flags[which]->grey(!to); }

    // ---- choosing

    static std::int64_t held(int currency) {
        // The two kinds of gold have counters of their own; other currencies are read as a
        // property of the role.
        if (currency == RoleProp::gold) return GameUtil::getGoldCount();
        return currency == RoleProp::bindGold ? GameUtil::getBindGoldCount() : the<RoleManager>().getProp(currency);
    }
    // Having exactly the price is enough.
    static bool isEnoughFor(const Price& cost) { return held(cost.currency) >= cost.amount; }

    void choosePackage(MarryItemCell& chosen) {
        _package = &chosen;
        // Compares by address, so one card gets the tick and the others lose theirs.
        for (const Ref<MarryItemCell>& card : _cards) card->setSelectState(card.get() == _package);
        checkMoney();
    }
    // Stays grey until a package is chosen, even for a rich player, since there is no price to
    // compare with.
    void checkMoney() { light(Rich, _package && isEnoughFor(_package->getCoinValue())); }

    void onGCGetMarryFriendRsp(const GCGetMarryFriendRsp& answer) {
        _friends = answer.marryFriendList;
        // An empty answer hides the list and tells the player why; otherwise the list is made
        // visible and then filled.
        _friendList->visible(!_friends.empty());
        if (_friends.empty()) return the<TipsWordManager>().showWord("未有符合条件的异性好友");
        _list->show();
    }

    // He is shown once the server has told about his ring.
    void chooseFriend(const MarryFriend& one) {
        // A new Partner starts with career 0 and no ring, so isShown is false until the answer to
        // the request below sets them.
        _partner = {.id = one.playerId, .name = one.playerName, .intimacy = one.relationValue};
        _friendList->visible(false);
        request(CGGetOtherWeddingRingDataReq{one.playerId});
    }

    void onGCGetOtherWeddingRingDataRsp(const GCGetOtherWeddingRingDataRsp& answer) {
        // Without a partner there is nobody the ring could belong to.
        if (_partner.id.empty()) return;
        // Raised to at least 1, because 0 would still read as not answered and keep a friend
        // hidden.
        _partner.career = std::max(1, answer.career);
        _partner.ring = nullptr;
        // Item id 0 means he has no ring; the pointer then stays null and the last lamp but one
        // stays grey.
        if (answer.weddingRingData.itemId) {
            _partner.ring = new ItemData(answer.weddingRingData);
            _partner.ring->setExp(0);
            _partner.ring->setBagType(0);
        }
        draw();
        // The arrival of an answer lights these two. The next two are worked out here, from the
        // intimacy and from both players having a ring.
        light(Grown, true);
        light(Here, true);
        light(Close, _partner.intimacy >= the<LoveManager>().getMarryHoneyValue());
        light(Ringed, ownRing() && _partner.ring);
    }
    void onGCDressEquipRsp(const GCDressEquipRsp&) { // he may have got his ring meanwhile
        // The player's own ring is read afresh from the bag, so slots and preview catch up before
        // the lamp is set.
        draw();
        light(Ringed, ownRing() && _partner.ring);
    }

    // ---- asking

    void propose() {
        // The checks run from package to partner, intimacy and money; the first that fails shows
        // its message and nothing is sent. The lamps take no part in this: ring, level and
        // presence aren't tested before the request.
        auto& tips = the<TipsWordManager>();
        if (!_package) return tips.showWord("请先选择结婚套餐");
        if (_partner.id.empty()) return tips.showWord("请先选择结婚对象");
        if (_partner.intimacy < the<LoveManager>().getMarryHoneyValue()) return tips.showWord("亲密度不足");
        if (!isEnoughFor(_package->getCoinValue())) return tips.showWord("金额不足");
        // The window stays open after this; it is closed when the news of the player's own wedding
        // arrives.
        request(CGProposeMarriageReq{_partner.id, _oath->text(), _package->getType()});
    }

    void showWaysToRing() {
        ItemId id = the<LoveManager>().getLoveRingId();
        // Without a config for the ring there is no source to show, so the link does nothing.
        if (const ItemConfig* ring = the<BagManager>().getCfg(id))
            the<ModuleManager>().openOrTell(SourcePopData{
                .showType = 2, .itemId = id, .itemName = ring->name, .quality = ring->quality, .source = ring->source});
    }

    Partner _partner;
    std::vector<MarryFriend> _friends;
    // Holds the cards for as long as the window is loaded; _package merely points at one of them.
    Ref<MarryItemCell> _cards[Packages];
    MarryItemCell* _package = nullptr;
    Ref<Node> _in, _head, _chooseArea, _friendList;
    Ref<Label> _name, _ringNames[Slots];
    Ref<RichText> _choose, _get;
    Ref<love::OwnWords> _oath;
    Ref<ItemCell> _rings[Slots];
    Ref<Sprite> _flags[Conditions];
    Ref<ListView> _list;
};

} // namespace
// Opened elsewhere under the name "Marry", without the ending.
ZK_MODULE(MarryModule)
} // namespace zk
