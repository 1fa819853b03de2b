/*
 * Puts together the cards of the growth copies and acts on their taps. Managers and tables are
 * read once into _entries, sorted by what the player can still do, and count(), card() and enter()
 * then serve the base class from that list, with places counted from 1. So the entries have to be
 * rebuilt before the cards are shown. A server notice rebuilds them and refreshes the cards.
 * Members of one gold grade also get a button that adds up the sweep of all copies and offers it
 * in a dialog, without or with bought entries.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "events/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/EntrySale.h"
#include "module/modules/CopyModule/page/CopyCards.h"
#include "module/util/GameUtil.h"
#include "protocol/Copy.h"
#include "protocol/RoleProp.h"
#include "state/activity/ActivityManager.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float CardHeight = 460, CardY = 48;
constexpr Point SweepAt{330, -226};
constexpr int SweepGrade = 3; // of the gold membership
constexpr ItemId Experience = 0xA0400001;

// Without a player record this gives 0, so such a load adds no sweep button.
int goldGrade() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return human ? int(human->getGoldMember()) : 0;
}

// The loop takes each reward by value, so the config's own counts stay as they are. The same item
// may end up in the list several times; onAccomplishClicked() merges later.
void add(std::vector<Reward>& list, const std::vector<Reward>& rewards, std::int64_t times) {
    for (Reward reward : rewards) {
        reward.count = mulClamped(reward.count, times);
        list.push_back(reward);
    }
}

// Copies that bring what the player grows with. Further entries are bought, and then pay twice.
class CopyAdvancePage : public CopyCards {
public:
    using CopyCards::CopyCards;
    // The entries come before the controls and cards because the list asks count() and card() for
    // its rows.
    void load(const Data& loadData = {}) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        resetCopyInfo();
        if (_root->children().empty()) addControls();
        showCards(true);
        // The hint points at the sweep button until the player has once opened the sum of all
        // sweeps, which sets this state.
        if (!the<CopyManager>().getCopyAdvanceState()) showGuideInfo();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&CopyAdvancePage::onUpdateCopyDataNotify, isRegister);
        registerCmd(&CopyAdvancePage::onSwept, isRegister);
        addEvent(EventName::COPY_MODULE_START_BATTLE_EVENT, &CopyAdvancePage::onGuide, isRegister);
    }

    int count() const override { return int(_entries.size()); }

    // The place has to lie within 1 and count(), as it indexes _entries directly. A card for a
    // player of too low a level returns early with no button, so the base class shows its line on
    // a plate and takes no taps.
    CopyCard card(int place) const override {
        const Entry& entry = _entries[std::size_t(place) - 1];
        const CopySingleConfig& cfg = *entry.cfg;
        CopyCard card{.picture = cfg.bg, .title = cfg.title.empty() ? "title" : cfg.title};
        if (entry.isFirst) card.first = entry.copy->firstFinishReward;
        card.rewards = cfg.rewardItems;
        // Once only bought entries are left, the card shows what such an entry pays: an item count
        // of 50 becomes 100, while Experience keeps its number.
        for (Reward& reward : card.rewards)
            if (entry.isReset && reward.itemId != Experience) reward.count = mulClamped(reward.count, 2);
        card.drops = cfg.dropItems;
        card.isDouble = entry.isDouble;
        // With the free and the bought entries used up, the card gets the mark for new ones.
        card.comesBack = entry.isReset && entry.count == 0;
        if (entry.copy->level > the<RoleManager>().getLevel()) {
            card.isGrey = true;
            card.line = std::to_string(entry.copy->level) + L("wingPanel_jiKaiQi");
            return card;
        }
        const Price& price = entry.copy->buyMoney;
        card.line = entry.count > 0
                        ? L("copy_new_shengyucishu_you", entry.count)
                        : L("copy_new_shengyucishu_mei", price.amount, GameUtil::getPropName(price.currency));
        // The cases mirror the branches of enter(), so change both together. The last one also
        // covers a card with nothing left and nothing to buy, which is then locked.
        card.button = entry.count > 0 && entry.state >= int(CopyDef::StatePassed) ? "word/fuben_zi_shaodang.png"
                      : entry.count <= 0 && entry.canBuyCount > 0                 ? "word/fuben_zi_chongzhi.png"
                                                                                  : "word/fuben_zi_jinru.png";
        card.isLocked = entry.count <= 0 && entry.canBuyCount <= 0;
        return card;
    }

    // A copy that was passed is swept, as its button says.
    void enter(int place) override {
        // Entries at hand go before buying: with one left and two on sale, a passed copy is swept
        // and another one started. With neither left nor on sale nothing happens.
        const Entry& entry = _entries[std::size_t(place) - 1];
        if (entry.count > 0 && entry.state >= int(CopyDef::StatePassed)) sweep({entry.cfg->copyId}, 0);
        else if (entry.count > 0) start(entry.cfg->copyId);
        else if (entry.canBuyCount > 0) the<EntrySale>().ask(entry.cfg->copyId);
    }

private:
    // A snapshot of one copy, taken in resetCopyInfo(). The two pointers lead to configuration
    // that the entry doesn't own.
    struct Entry {
        const CopySingleConfig* cfg;
        const CopyConfig* copy;
        // A fraction is possible: group() tests for exactly .5 and 1.
        double state;
        int count, canBuyCount;          // entries left today, and that can still be bought
        bool isDouble, isReset, isFirst; // reset: only bought entries are left, if any

        // The sort key, lowest first. State 1 gives 1; state .5 gives 2 while entries can be
        // bought and 4 when none can; other states give 3, and so stand before the copies that are
        // used up.
        int group() const {
            if (state == 1) return 1;
            return state != .5 ? 3 : canBuyCount > 0 ? 2 : 4;
        }
    };

    void addControls() {
        addCards(CardHeight, CardY);
        // For other grades _sweep stays null, and showGuideInfo() relies on that to leave out the
        // hint.
        if (goldGrade() != SweepGrade) return;
        _sweep = _root->add<Button>(UIUtil::GREEN)->face("word/fuben_zi_yijianshaodang.png")->size(170, 58);
        _sweep->pos(SweepAt)->onTap({this, &CopyAdvancePage::onAccomplishClicked});
    }

    // Builds the list anew from the current managers. A row without a CopyConfig is skipped, so a
    // place is no index into the table.
    void resetCopyInfo() {
        auto& copies = the<CopyManager>();
        const auto doubles = the<ActivityManager>().getDoubleCopyList();
        _entries.clear();
        for (const CopySingleConfig* cfg : copies.getCopySingleConfig()) {
            const CopyConfig* copy = copies.getCopyCfg(cfg->copyId);
            if (!copy) continue;
            const CopyProgress* found = copies.getCopyItem(cfg->copyId);
            CopyProgress progress = found ? *found : CopyProgress{};
            // A copy without progress is read through a default CopyProgress. isReset compares
            // entries left with entries bought: 1 left after 1 bought means that the free ones are
            // gone, 2 left after 1 bought means that a free one remains.
            _entries.push_back({.cfg = cfg,
                                .copy = copy,
                                .state = copies.getSingleCopyState(cfg->copyId),
                                .count = CopyUtil::getCopyTimes(cfg->copyId),
                                .canBuyCount = the<EntrySale>().left(cfg->copyId),
                                .isDouble = doubles.contains(cfg->copyId),
                                .isReset = CopyUtil::getCopyTimes(cfg->copyId) <= progress.buyTimes,
                                .isFirst = progress.state < CopyDef::StatePassed});
        }
        // The stable sort keeps the table's order within a group, so cards don't change places
        // without need.
        std::ranges::stable_sort(_entries, std::less(), &Entry::group);
    }

    // The cards are refreshed where they are scrolled to. An open sweep dialog is closed because
    // its sums and copy ids come from the entries just replaced.
    void onUpdateCopyDataNotify(const GCUpdateCopyDataNotify&) {
        resetCopyInfo();
        showCards();
        the<ModuleManager>().close(CopyClearData::key);
    }

    // A valid place in the event wins; otherwise the copy id is looked up and its index turned
    // into a place, so the third entry, at distance 2, is place 3. If neither fits, nothing is
    // entered.
    void onGuide(const CopyStartEvent& event) {
        auto found = std::ranges::find(_entries, event.copyId, [](const Entry& entry) { return entry.cfg->copyId; });
        if (event.index >= 1 && event.index <= count()) enter(event.index);
        else if (found != _entries.end()) enter(int(found - _entries.begin()) + 1);
    }

    // ---- the sweep of all

    void onAccomplishClicked() {
        CopyClearData all;
        // These are references into itemList and must follow the order of its members. Changes
        // made through itemList further down are therefore seen through these names too.
        auto& [paidRewards, freeRewards, paidDrops, freeDrops] = all.itemList;
        std::vector<int> freeCopies, paidCopies;
        for (const Entry& entry : _entries) {
            // A copy that hasn't been passed yet can't be swept, so it counts for neither choice.
            if (entry.isFirst) continue;
            std::int64_t pays = entry.isDouble ? 2 : 1;
            if (entry.count > 0) {
                // Entries at hand go into both sums, since the paid choice uses them up as well.
                for (auto* list : {&freeRewards, &paidRewards}) add(*list, entry.cfg->rewardItems, pays * entry.count);
                for (auto* list : {&freeDrops, &paidDrops}) add(*list, entry.cfg->dropItems, entry.count);
                freeCopies.push_back(entry.cfg->copyId);
            }
            if (entry.canBuyCount > 0) {
                // A bought entry pays twice, and a double day doubles that again: a reward of 100
                // with 3 entries on sale gives 2 * 2 * 3 = 12 times, or 1200. Drops leave out the
                // double day and get 2 * 3 = 6 times.
                add(paidRewards, entry.cfg->rewardItems, 2 * pays * entry.canBuyCount);
                add(paidDrops, entry.cfg->dropItems, std::int64_t(2) * entry.canBuyCount);
                all.clearCost = addClamped(all.clearCost, mulClamped(entry.copy->buyMoney.amount, entry.canBuyCount));
            }
            if (entry.count > 0 || entry.canBuyCount > 0) paidCopies.push_back(entry.cfg->copyId);
            all.freeRemainTimes = addClamped(all.freeRemainTimes, entry.count);
            all.payRemainTimes = addClamped(all.payRemainTimes, addClamped(entry.count, entry.canBuyCount));
        }
        // Merging has to come before the drops are set to 1, or equal drops of several copies
        // could add up to more than 1 again.
        for (auto& list : all.itemList) list = GameUtil::mergeItems(list);
        for (auto* drops : {&paidDrops, &freeDrops}) // it isn't told how many
            for (Reward& drop : *drops) drop.count = 1;
        // The id lists are captured by value because the dialog calls back long after this method
        // has returned.
        all.leftCallback = {this, [this, freeCopies] { sweep(freeCopies, 0); }};
        all.rightCallback = {this, [this, paidCopies] { sweep(paidCopies, 1); }};
        the<ModuleManager>().openOrTell(std::move(all));
        the<CopyManager>().setCopyAdvanceState(true);
        closeGuideInfo();
    }

    // An empty list sends no request and shows a tip instead, for instance when the free choice is
    // taken with no entries left.
    void sweep(const std::vector<int>& copies, int buyFlag) {
        if (copies.empty()) return the<TipsWordManager>().showKey("copy_new_meiyoukasaodang");
        request(CGAccomplishCopyGroupReq{copies, buyFlag});
    }
    void onSwept(const GCAccomplishCopyGroupRsp& answer) {
        // The answer may arrive when the page is off the screen; then no result pops up.
        if (isShown()) CopyHall::showSweepResult(answer.rewardItemList);
    }

    // Adds at most one hint, and none without the sweep button.
    void showGuideInfo() {
        if (!_hint && _sweep) _hint = CopyHall::addSweepHint(_root.get(), _sweep);
    }
    void closeGuideInfo() {
        if (_hint) _hint->remove();
        _hint = nullptr;
    }

    std::vector<Entry> _entries; // by group, then as the table has them
    Button* _sweep = nullptr;    // for gold members
    Ref<Node> _hint;
};

} // namespace
ZK_PAGE(CopyAdvancePage)
} // namespace zk
