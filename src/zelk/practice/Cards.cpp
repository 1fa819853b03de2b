/*
 * Deals cards, lets a player pay gold to open them one at a time, and hands out what they hold.
 * Requests go through play, which gets a CardTable to work on; what lasts is in the Deal it refers
 * to, kept by activity. The same table serves two games: in the ordinary one the player himself
 * refreshes and resets, in the lucky one new cards come shortly after the last is opened. Notable
 * lucky wins go into a list shared by the whole server.
 */
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Company.h"
#include "practice/World.h"
#include "protocol/LuckyCard.h"
#include "protocol/RoleProp.h"
#include "tables/Celebration.h"

#include <algorithm>

// The games of cards: that of the celebration, and the lucky cards, whose multipliers pay gold. The server deals, and
// knows what lies where.
namespace zk {
namespace {

constexpr int Game = 93; // reason of what a player gets
enum Error : int { TooLittleGold = 3, NotNow = NoSuchActivity };

struct Deal {
    bool isStarted = false;
    std::vector<int> list{};   // the prizes
    // Only this one is shuffled at the start, so list, which is sent to the client, does not
    // betray the places.
    std::vector<int> lies{};   // the same, where they lie
    std::map<int, int> open{}; // by place
    int times = 1;             // that the next prize is given
    int freeTaken = 0;
    std::string day{};
    ZK_FIELDS(isStarted, list, lies, open, times, freeTaken, day)
};
struct Deals {
    std::map<int, Deal> games{}; // by activity
    ZK_FIELDS(games)
};
struct AtTheTable {
    int activity = 0; // that he has last asked for
    int nextDeal = 0; // seconds until the lucky cards are dealt anew
};

// What was won lately, by anybody here.
struct CardWins {
    std::vector<LuckyCardWin> all{
        {"紫烟", 80, 3, 0, 240}, {"云中君", 40, 0, 0x20A00001, 0}, {"小桃", 20, 2, 0, 40}, {"青萝", 180, 5, 0, 900}};
};

// Goes from the end to the front and swaps each card with one at or before its own place, itself
// included.
void shuffle(std::vector<int>& cards) {
    for (std::size_t i = cards.size(); i > 1; --i)
        std::swap(cards[i - 1], cards[std::size_t(randomInt(0, int(i) - 1))]);
}

struct CardTable : PracticeActivity {
    static constexpr int LuckyKind = 91, LuckyKey = 1001, Hidden = 20000;
    // A number that stands twice is drawn twice as often: 15 and 20 each have 2 chances in 7.
    static constexpr int FreeADay = 3, Reveals[] = {12, 15, 15, 20, 20, 30, 50}; // tenths

    CardTable(PracticePlayer& player, int id, const ActivityConfig& cfg)
        : PracticeActivity(player, id, cfg), key(isLucky() ? LuckyKey : id),
          game(*require<SecretCardConfig>().find(key)), deal(player.data<Deals>().games[id]) {
        if (practiceNewDay(deal.day)) deal.freeTaken = 0;
        if (deal.list.empty()) dealAnew();
    }
    bool isLucky() const { return cfg.activityType == LuckyKind; }
    int freeLeft() const { return isLucky() ? 0 : std::max(0, FreeADay - deal.freeTaken); }
    bool isOver() const { return deal.open.size() == deal.lies.size(); }

    void dealAnew() {
        std::vector<int> all, cards;
        for (const auto& [card, prize] : game.secretCardPrize) all.push_back(card);
        shuffle(all);
        if (isLucky()) cards = {Hidden, Hidden, Hidden};
        else
            for (auto [card, times] : game.secretCardOther.timesPrize) cards.push_back(card);
        constexpr std::size_t LuckyCards = 8, Cards = 9;
        // A lucky table gets 3 hidden cards and 5 prizes. In the other game the multipliers come
        // first and prizes fill it up to 9, so 2 multipliers leave room for 7. With too few prizes
        // the table is smaller, which is why places are checked against lies.size().
        for (int card : all)
            if (cards.size() < (isLucky() ? LuckyCards : Cards)) cards.push_back(card);
        shuffle(cards);
        deal.isStarted = false, deal.times = 1;
        deal.list = deal.lies = cards;
        deal.open.clear();
    }

    std::map<int, int> list() const {
        std::map<int, int> all;
        for (int card : deal.list) all[int(all.size()) + 1] = card;
        return all;
    }
    std::map<int, int> shown() const {
        if (!deal.isStarted) return list();
        std::map<int, int> all;
        for (int place = 1; place <= int(deal.lies.size()); ++place) all[place] = 0;
        for (auto [place, card] : deal.open) all[place] = card;
        return all;
    }
    void tell() override {
        player.send(GCSecretCardDataRsp{deal.isStarted, freeLeft(), shown(), list(), closeTime(), key});
    }

    void refresh() {
        if (deal.isStarted || isLucky()) return player.error(NotNow);
        if (freeLeft() > 0) ++deal.freeTaken;
        else if (!player.pay(RoleProp::gold, game.secretCardOther.freshMoney)) return player.error(TooLittleGold);
        dealAnew();
        player.send(GCRefreshSecretCardRsp{freeLeft(), shown(), list()});
    }
    void start() {
        if (deal.isStarted) return player.error(NotNow);
        deal.isStarted = true;
        shuffle(deal.lies);
        player.send(GCStartSecretCardRsp{1, shown()});
    }
    void reset() {
        dealAnew();
        player.send(GCResetSecretCardRsp{0, shown(), list()});
    }

    void open(int place) {
        if (!deal.isStarted || place < 1 || place > int(deal.lies.size()) || deal.open.contains(place))
            return player.error(NotNow);
        // The price goes by how many cards are already open, so it is read before this one is
        // added. Checks and payment come before any change to the deal, and a refusal leaves it as
        // it was.
        std::int64_t price = game.priceAfter(int(deal.open.size()));
        if (!player.pay(RoleProp::gold, price)) return player.error(TooLittleGold);
        int card = deal.lies[std::size_t(place) - 1];
        LuckyCardWin win{.name = player.role.roleName, .putInto = price};
        if (card >= Hidden) {
            // From here card is a multiplier in tenths. It also replaces one Hidden in list, so
            // the next listing shows it. At a price of 40, a 30 means a rate of 3 and 120 gold.
            card = Reveals[randomInt(0, int(std::size(Reveals)) - 1)];
            *std::ranges::find(deal.list, Hidden) = card;
            win.rate = card / 10., win.getGold = double(card * price / 10);
            player.addProp(RoleProp::gold, card * price / 10, Game);
        } else if (auto times = game.secretCardOther.timesPrize.find(card);
                   times != game.secretCardOther.timesPrize.end())
            deal.times *= times->second;
        else if (const Reward* prize = game.prizeOf(card, player.role.career)) {
            // A copy, for the table's row must keep its count. Multipliers opened earlier have
            // been multiplied together, and the next prize uses them up: 2 and 3 turn a count of 5
            // into 30, and times returns to 1.
            Reward won = *prize;
            won.count *= std::exchange(deal.times, 1);
            win.itemId = won.itemId;
            practiceGive(player, {won}, Game);
        }
        deal.open[place] = card;
        player.send(GCOpenSecretCardRsp{isLucky() ? id : 0, place, card});
        if (!isLucky()) return;
        // Of the revealed multipliers, 20, 30 and 50 pass by their rate, 12 and 15 only if
        // secretCardFinal names them.
        if (win.rate >= 2 || std::ranges::find(game.secretCardFinal, card) != game.secretCardFinal.end()) tellAll(win);
        constexpr int Pause = 4;
        if (isOver()) player.data<AtTheTable>().nextDeal = Pause;
    }

    void tellAll(const LuckyCardWin& win) {
        constexpr std::size_t MostKept = 20;
        auto& all = player.server.common.data<CardWins>().all;
        // Newest first, so cutting the list to 20 drops the oldest.
        all.insert(all.begin(), win);
        if (all.size() > MostKept) all.resize(MostKept);
        practiceTellAll(player.server, GCSecretCardBroadRsp{all});
    }

    // Has to be declared before game, whose initializer looks up its row by it: members are set up
    // in order of declaration.
    int key;
    const SecretCardConfig& game;
    Deal& deal;
};
ZK_PRACTICE_ACTIVITY(CardTable, 74, 91)

template <class Play> void play(PracticePlayer& player, int activityId, Play what) {
    auto table = practiceActivity<CardTable>(player, activityId);
    if (!table) return player.error(NotNow);
    // Noted for the lucky redeal, which looks only at the table asked for last.
    player.data<AtTheTable>().activity = activityId;
    what(*table);
}

} // namespace

ZK_ANSWER(CGSecretCardDataReq) {
    if (!practiceActivity(player, request.activityId)) return;
    play(player, request.activityId, [&](CardTable& table) {
        // If he turned to another activity during the pause, the redeal passed this table by, so
        // it is made up for here.
        if (table.isLucky() && table.isOver()) table.dealAnew();
        table.tell();
        if (table.isLucky()) player.send(GCSecretCardBroadRsp{player.server.common.data<CardWins>().all});
    });
}
ZK_ANSWER(CGRefreshSecretCardReq) {
    play(player, request.activityId, [](CardTable& table) { table.refresh(); });
}
ZK_ANSWER(CGStartSecretCardReq) {
    play(player, request.activityId, [](CardTable& table) { table.start(); });
}
ZK_ANSWER(CGOpenSecretCardReq) {
    play(player, request.activityId, [&](CardTable& table) { table.open(request.cardIndex); });
}
ZK_ANSWER(CGResetSecretCardReq) {
    // Only an ordinary game that has started and has a card open can be reset by request; before
    // the start, new cards come through refresh, for a free turn or gold.
    play(player, request.activityId, [&](CardTable& table) {
        if (table.isLucky() || !table.deal.isStarted || table.deal.open.empty()) player.error(NotNow);
        else table.reset();
    });
}

// Once all lucky cards lie open, others are dealt.
ZK_ON_SECOND {
    auto& seat = player.data<AtTheTable>();
    if (seat.nextDeal <= 0 || --seat.nextDeal > 0) return;
    if (auto table = practiceActivity<CardTable>(player, seat.activity); table && table->isLucky() && table->isOver())
        table->reset();
}

} // namespace zk
