/*
 * Shows seven day cards in a horizontal strip, one of them large, and below it the rewards of that
 * day with a claim button. Server answers lead to update, which picks a day; select then rewrites
 * the words of the cards, shows the rewards and lets open move the layout from the old card to the
 * new one. What is reached or claimed is read from BenefitManager each time and not kept here. A
 * day picked by the player holds until its gift is claimed. The last lines let the window come up
 * by itself while a gift waits.
 */
#include "core/InGame.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "device/GameLauncher.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/manager/ByItself.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/BenefitManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <array>

namespace zk {

using namespace Palette;

namespace {

constexpr int Days = 7, HallFunction = 503;
constexpr Size Ground{940, 600}, Strip{860, 386}, Small{205, 306}, Large{400, 335};
constexpr float StripY = 60, Gap = 6, AfterLarge = 30, Opens = .2f, CellStep = 95;
constexpr float CellsY = -222, TitleX = -410, TitleY = -168, ButtonX = 350;

// How the gift of a day is shown on a small and on the large card.
struct Showcase {
    float small, large;
};
// Indexed by day - 1. The first day's showcase, for instance, grows from .6 to 1.2 as its card
// opens.
constexpr Showcase Showcases[Days] = {{.6f, 1.2f}, {.5f, 1}, {.5f, 1}, {.5f, 1}, {.55f, .9f}, {.5f, 1}, {.8f, 1}};

bool contains(const std::vector<int>& list, int value) { return std::ranges::count(list, value) > 0; }
float between(float from, float to, float share) { return from + (to - from) * share; }

// Of several, parted by commas, the one for his career.
std::string forCareer(const std::string& all) {
    // Starts with one empty part, so front() is valid even for an empty text, and an empty part
    // between two commas keeps its place.
    std::vector<std::string> each{""};
    for (char letter : all) {
        if (letter == ',') each.emplace_back();
        else each.back() += letter;
    }
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Careers count from 1. Without player data 1 is taken, and the lower bound keeps career - 1
    // from wrapping round below zero.
    std::size_t career = std::size_t(std::max(1, human ? human->getCareer() : 1));
    // Fewer than three parts aren't told apart by career: the first serves everyone. From "a,b,c"
    // career 2 gets "b", while career 4 falls back to "a".
    return each.size() >= 3 && career <= each.size() ? each[career - 1] : each.front();
}

std::string dayText(int day) {
    return L("LoginGiftModule_di") + GameUtil::numToChineseNum(day) + L("LoginGiftModule_tian");
}

} // namespace

// A gift for each of the first seven days on which the player logs in.
class LoginGiftModule : public UIModule {
public:
    bool checkCanOpen(const Data&) override { return !GameLauncher::IS_AUDIT_VERSION; }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&LoginGiftModule::onGCGetLoginGiftRsp, isRegister);
        registerCmd(&LoginGiftModule::onGCGetLoginGiftDataRsp, isRegister);
        addEvent(EventName::LOGIN_GIFT_MODULE_SELECT_ITEM, &LoginGiftModule::choose, isRegister);
        addEvent(EventName::LOGIN_GIFT_MODULE_ON_GETBTN, &LoginGiftModule::claim, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
        _root->add<Sprite9>("image/qitiandinglu_di1.png", Ground)->onTouch({this, [](const TouchEvent&) {}});
        _strip = _root->add<ScrollView>(Strip, ScrollView::Horizontal)->anchor(.5f, .5f)->pos(0, StripY);
        for (int day = 1; day <= Days; ++day) addCard(day);
        _title = _root->add<Label>("", 24.f, COLOR_Q_9)->anchor(0, .5f)->pos(TitleX, TitleY);
        _waits = _root->add<Label>(L("LoginGiftModule_ke_ling"), 20.f, COLOR_NEW_12);
        _waits->anchor(0, .5f)->pos(TitleX + 84, TitleY);
        _rewards = _root->add<Node>()->pos(TitleX, CellsY);
        _button = _root->add<Button>("#common2plist/cm_but_huangseda_normal.png", L("LoginGiftModule_shouxialo"));
        _button->size(115, 50)->pos(ButtonX, -205)->onTap({this, &LoginGiftModule::claim});
        _root->add<Button>(UIUtil::CLOSE)
            ->pos(Ground.width / 2 - 12, Ground.height / 2 - 12)
            ->onTap({this, &LoginGiftModule::onClose});
        // Day 0 belongs to no card, which tells select to lay the strip out at once instead of
        // animating from an earlier day.
        _day = 0;
        _isChosen = false;
        update();
    }
    void doUnLoad(const Data& loadData) override {
        // The players are disposed before the base class unloads, and the cards' raw pointers are
        // dropped with them. The null _strip then makes choose ignore an event that comes late.
        for (Card& card : _cards) card.player.dispose(), card = {};
        _strip = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    struct Card {
        // Moves as a whole along the strip. Ground, showcase and words are its children, so that
        // each can be resized or rebuilt without the others.
        Node* node = nullptr;
        Sprite9* ground = nullptr;
        Node *showcase = nullptr, *words = nullptr;
        GameUtil::ModelPlayers player;
        float open = 0; // 1 for the large one
    };

    void onGCGetLoginGiftRsp(const GCGetLoginGiftRsp& gift) {
        // After a claim of the day on show, update is free to go to the next waiting gift. An
        // answer for another day leaves the player's choice alone.
        if (gift.day == _day) _isChosen = false; // it leads on to the next
        update();
    }
    void onGCGetLoginGiftDataRsp(const GCGetLoginGiftDataRsp&) { update(); }

    bool isReached(int day) const {
        const auto& data = the<BenefitManager>().getLoginData();
        // loginGiftReceive lists the days reached and loginGiftReceived those claimed; the names
        // differ by one letter. Without data both checks say no, so nothing can be claimed.
        return data && contains(data->loginGiftReceive, day);
    }
    bool isClaimed(int day) const {
        const auto& data = the<BenefitManager>().getLoginData();
        return data && contains(data->loginGiftReceived, day);
    }

    // The one that he has chosen, else the first that waits, else the one that comes next.
    void update() {
        if (_isChosen) return select(_day);
        // With days 1 to 4 reached and 1 and 2 claimed, this stops at 3. If nothing waits it runs
        // on to 8.
        int day = 1;
        while (day <= Days && (!isReached(day) || isClaimed(day))) ++day;
        // Goes back from 7 until the day before is claimed: days 1 to 3 claimed give 4, none
        // claimed gives 1, all claimed give 7.
        if (day > Days)
            for (day = Days; day > 1 && !isClaimed(day - 1);) --day;
        select(day);
    }

    // ---- the cards

    void addCard(int day) {
        Card& card = _cards[std::size_t(day) - 1];
        const GiftLoginConfig& cfg = rowOrNone<GiftLoginConfig>(day);
        card.node = _strip->content()->add<Node>();
        card.ground = card.node->add<Sprite9>("image/qitiandinglu_di.png", Small);
        card.ground->onTap({this, [this, day] { choose(day); }});
        card.showcase = card.node->add<Node>();
        card.words = card.node->add<Node>();
        // A movie goes before a spine, and a spine before a plain picture. The spine name is
        // blanked when there is a movie, so just one of the two is passed on.
        std::string movie = forCareer(cfg.animation), spine = forCareer(cfg.spine), image = forCareer(cfg.image);
        if (!movie.empty() || !spine.empty()) {
            card.player = GameUtil::createSpineOrMovie(
                card.showcase, {.spineName = movie.empty() ? spine : "", .movieName = movie, .y = -70});
        } else if (!image.empty()) {
            // Up 8 and down 8 in .8 each cancel out, so the picture doesn't drift. The picture
            // moves inside the showcase node, whose own position open sets, and the two don't
            // disturb each other.
            constexpr float Bob = 8, Time = .8f;
            card.showcase->add<Sprite>("image/" + image)
                ->pos(0, 15)
                ->run(sequence({moveBy(Time, {0, Bob}), moveBy(Time, {0, -Bob})})->forever());
        }
    }

    void choose(const int& day) {
        if (!_strip || day < 1 || day > Days) return;
        // From here on update keeps this day when server answers come in.
        _isChosen = true;
        select(day);
    }
    void select(int day) {
        // _day has to change before showWords and showGift run, since both read it.
        int before = std::exchange(_day, day);
        // Done even if the day stays the same, because a gift may have been claimed since. The
        // layout below moves just for a new day.
        for (int i = 1; i <= Days; ++i) showWords(i);
        showGift();
        if (before == day) return;
        // Two animations at once would both set sizes and scroll, so the earlier one is stopped
        // first.
        _strip->stopActions();
        if (!before) open(0, day, 1);
        else
            _strip->run(change(Opens, 0, 1, {this, [this, before, day](float share) { open(before, day, share); }})
                            ->ease("in"));
    }
    // One card grows while another shrinks.
    void open(int before, int day, float share) {
        // Lays out the whole strip from left to right for a share from 0 to 1. Halfway, both cards
        // are 302.5 wide and 320.5 high and have a gap of 6 + 15 after them. The two shares add up
        // to 1, so the content stays 1696 wide throughout.
        float x = 0, middle = 0;
        for (int i = 1; i <= Days; ++i) {
            Card& card = _cards[std::size_t(i) - 1];
            card.open = i == day ? share : i == before ? 1 - share : 0;
            Size size{between(Small.width, Large.width, card.open), between(Small.height, Large.height, card.open)};
            card.ground->size(size);
            // The growing card is raised above its neighbours.
            card.node->pos(x + size.width / 2, -Strip.height / 2)->z(i == day);
            if (i == day) middle = x + size.width / 2;
            x += size.width + Gap + AfterLarge * card.open;
            const Showcase& scales = Showcases[i - 1];
            card.showcase->scale(between(scales.small, scales.large, card.open))->pos(0, between(8, -12, card.open));
        }
        _strip->contentSize({x - Gap, Strip.height});
        // Puts the middle of the card in the middle of the strip, within the ends. Fully open, day
        // 4 has its middle at 833 and scrolls to 403, day 1 would need -230 and gets 0, and day 7
        // is held at 836. The inner max keeps the upper bound from falling below the lower one,
        // which std::clamp requires.
        float to = std::clamp(middle - Strip.width / 2, 0.f, std::max(0.f, x - Gap - Strip.width));
        // Goes from the present scroll, not from where the animation began, so the steps close in
        // on the target and share 1 lands exactly on it. A first layout jumps there.
        if (before) _strip->scroll({between(_strip->scroll().x, to, share), 0});
        else _strip->scroll({to, 0});
    }

    void showWords(int day) {
        const GiftLoginConfig& cfg = rowOrNone<GiftLoginConfig>(day);
        // "a,b" is split at its first comma. The large card joins the parts as "a-b", the small
        // one puts them on two lines. Without a comma the second part is empty.
        std::size_t comma = cfg.show_name.find(',');
        std::string first = cfg.show_name.substr(0, comma),
                    second = comma == std::string::npos ? "" : cfg.show_name.substr(comma + 1);
        bool isLarge = day == _day;
        Size size = isLarge ? Large : Small;
        Card& card = _cards[std::size_t(day) - 1];
        card.ground->picture(isLarge ? "image/qitiandinglu_di3.png" : "image/qitiandinglu_di.png");
        Node* words = card.words;
        // The words are rebuilt in their final form at once, while open may still be resizing the
        // card. The showcase is a separate node, so its movie goes on.
        words->removeChildren();
        if (isLarge) {
            words->add<Sprite>("word/qitiandenglu_song.png")->pos(-158, 126);
            words->add<Sprite>("word/qitiandinglu_zi_" + std::to_string(day))->pos(0, 140);
            words->add<Sprite9>("image/qitiandenglu_ditiao.png", Size{200, 40})->pos(0, -136);
            words->add<Label>(second.empty() ? first : first + "-" + second, 20.f, COLOR_Q_9)->pos(0, -136);
        } else {
            words->add<Label>(dayText(day), 20.f, COLOR_Q_9)->pos(0, 128);
            words->add<Sprite>("word/qitiandenglu_song.png")->scale(.5f)->pos(-76, 96);
            words->add<Label>(first, 18.f, COLOR_NEW_12)->pos(0, -100);
            words->add<Label>(second, 18.f, COLOR_NEW_12)->pos(0, -126);
        }
        if (!isClaimed(day)) return;
        // The shade leaves 6 free on each side, which makes it 388 by 323 on the large card.
        words->add<ColorLayer>(Color{0, 0, 0, 50}, Size{size.width - 12, size.height - 12});
        words->add<Sprite>("word/qitiandenglu_yilingqu.png")->scale(isLarge ? 1.4f : 1)->pos(0, 20);
    }

    // ---- what the chosen day brings

    void showGift() {
        const GiftLoginConfig& cfg = rowOrNone<GiftLoginConfig>(_day);
        bool canClaim = isReached(_day) && !isClaimed(_day);
        _title->text(dayText(_day));
        _waits->visible(canClaim);
        _button->text(L(isClaimed(_day) ? "LoginGiftModule_yi_ling_qu" : "LoginGiftModule_shouxialo"));
        _button->grey(!canClaim, true)->touchable(canClaim);
        UIUtil::updateObjRedWid(_button, canClaim);
        _rewards->removeChildren();
        // Cells are placed by their middle, so the first stands half a cell in. Both loops below
        // advance the same x and form one row; items for other careers are skipped without a gap.
        float x = ItemCell::WIDTH / 2;
        auto add = [&](ItemCell* cell) {
            cell->setShowQualityEffect(true)->anchor(.5f, .5f)->scale(.9f)->pos(std::exchange(x, x + CellStep), 0);
        };
        for (const auto& [itemId, attrs] : cfg.propList)
            if (GameUtil::isMyCareerItem(itemId))
                add(_rewards->add<ItemCell>(itemId, ItemCellParam{.bind = 0, .extraAttrList = attrs}));
        for (const Prize& gift : cfg.giftValue)
            if (GameUtil::isMyCareerItem(gift.itemId)) add(_rewards->add<ItemCell>(gift));
    }
    void claim() {
        // The select and claim events get here without the button, so the state is checked again.
        // A day not yet reached does nothing, and the window changes when the server has answered,
        // not on sending.
        if (isClaimed(_day))
            return the<TipsWordManager>().showKey("LoginGiftModule_ling_qu_tips",
                                                  rowOrNone<GiftLoginConfig>(_day).vipLevel);
        if (isReached(_day)) request(CGGetLoginGiftReq{_day});
    }

    std::array<Card, Days> _cards;
    ScrollView* _strip = nullptr;
    Label *_title = nullptr, *_waits = nullptr;
    Node* _rewards = nullptr;
    Button* _button = nullptr;
    int _day = 0;
    bool _isChosen = false; // by him
};
ZK_MODULE(LoginGiftModule)

static bool isOneWaiting() { return the<BenefitManager>().canGetByIndex(BenefitManager::kLogin); }
ZK_COMES_AS(Greeting, [](const Data&) { return isOneWaiting(); })

// Whoever comes back finds it open while one waits for him.
ZK_IN_GAME(22, [] {
    // The gift must be waiting and the function open. The window is then put in the manager's
    // queue instead of being opened on the spot.
    if (isOneWaiting() && the<FuncManager>().getFuncState(HallFunction))
        the<UIManager>().pushWaitingOpenModule("LoginGift");
})

} // namespace zk
