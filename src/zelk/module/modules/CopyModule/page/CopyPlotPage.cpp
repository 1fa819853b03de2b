/*
 * Shows the story copies as cards and keeps them in step with the player's progress. takeEntries
 * joins the plot table with the copy table, progress and entries left into one sorted list, which
 * count, card, enter, the sweep and the guide all read. Each progress message runs update again,
 * which redraws cards, preview and chapter chest from that fresh list. Places on the page are
 * counted from 1 in sorted order, so a place means something only until the next update.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/CopyModule/page/CopyCards.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Copy.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "tables/CopyChapter.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float CardHeight = 420, CardY = 66;
constexpr Point WordAt{-360, -214}, PreviewAt{-110, -214}, SweepAt{280, -214}, ChapterAt{472, -204};
constexpr Size Preview{300, 70}, Cell{60, 70}, Back{830, 104};

// Copies that tell a story. What was passed is swept in one go, and what that brings is shown before.
class CopyPlotPage : public CopyCards {
public:
    using CopyCards::CopyCards;
    // The controls are built once and kept by the root node. They have to exist before update,
    // which writes to the preview, the sweep button and the chapter node without testing them.
    void load(const Data& loadData = {}) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        if (_root->children().empty()) addControls();
        update(true);
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&CopyPlotPage::onCopyData, isRegister);
        registerCmd(&CopyPlotPage::onSwept, isRegister);
        addEvent(EventName::COPY_MODULE_PLOT_START_BATTLE_EVENT, &CopyPlotPage::onGuide, isRegister);
    }

    int count() const override { return int(_entries.size()); }
    // A place counts from 1, the vector from 0, so place 1 reads _entries[0]. The cfg pointer
    // needs no test here, for takeEntries stores only pointers it has already read through.
    CopyCard card(int place) const override {
        const Entry& entry = _entries[std::size_t(place) - 1];
        const CopyPlotConfig& cfg = *entry.cfg;
        CopyCard card{.picture = cfg.bg, .title = cfg.title.empty() ? "title" : cfg.title};
        // The items for a first clear are offered only until the copy is passed; the rewards and
        // drops stay on the card after that.
        if (entry.state < CopyDef::StatePassed) card.first = cfg.firstItems;
        card.rewards = cfg.rewardItems;
        card.drops = cfg.dropItems;
        for (Reward& drop : card.drops) drop.count = 1; // it isn't told how many
        // The order of the tests matters: a locked copy shows its level even if entries are left,
        // and the two lines about state are reached only when no entry is left.
        card.isGrey = entry.level > the<RoleManager>().getLevel() || entry.state <= 0;
        if (card.isGrey) card.line = L("copy_new_dengjijiesuo", entry.level);
        else if (entry.count > 0) card.button = L("arena_tiaozhan");
        else if (entry.state == CopyDef::StateOpen) card.line = L("copy_new_tiaozhanshibai");
        else if (entry.state == CopyDef::StatePassed) card.line = L("copy_new_jinriyitongguan");
        return card;
    }
    void enter(int place) override { start(_entries[std::size_t(place) - 1].cfg->copyId); }

private:
    // A snapshot of one copy, valid until the next takeEntries. The state is 0 where the player
    // has no progress yet, and count is what CopyUtil gives as the entries to go.
    struct Entry {
        const CopyPlotConfig* cfg;
        int state, count, level;
    };

    void addControls() {
        addCards(CardHeight, CardY);
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Back)->pos(0, SweepAt.y);
        _root->add<Label>("扫荡奖励", 18, Palette::COLOR_NEW_6)->pos(WordAt);
        _preview = _root->add<ListView>(Preview, Cell.width, ListView::Horizontal)->anchor(.5f, .5f)->pos(PreviewAt);
        _sweep = _root->add<Button>(UIUtil::GREEN)->face("word/fuben_zi_yijianshaodang.png")->size(150, 54);
        _sweep->pos(SweepAt)->onTap({this, &CopyPlotPage::sweep});
        _hint = CopyHall::addSweepHint(_root.get(), _sweep);
        _chapter = _root->add<Node>()->pos(ChapterAt);
    }

    // Passed ones first, then those that are open.
    void takeEntries() {
        auto& copies = the<CopyManager>();
        _entries.clear();
        for (const CopyPlotConfig* cfg : copies.getCopyPlotConfig()) {
            const CopyConfig* copy = copies.getCopyCfg(cfg->copyId);
            const CopyProgress* progress = copies.getCopyItem(cfg->copyId);
            // A plot row whose copy isn't in the copy table is left out, since its level couldn't
            // be told.
            if (copy)
                _entries.push_back(
                    {cfg, progress ? progress->state : 0, CopyUtil::getCopyTimes(cfg->copyId), copy->level});
        }
        // Equal states keep the order of the table: states 0, 2, 1, 2 come out as 2, 2, 1, 0, with
        // the two 2s as they stood.
        std::ranges::stable_sort(_entries, std::greater(), &Entry::state);
    }

    // The entries are taken first because the cards and the preview both read them. Loading passes
    // true, a progress message false.
    void update(bool anew) {
        takeEntries();
        showCards(anew);
        std::vector<Reward> rewards;
        for (const Entry& entry : _entries) {
            // Only a passed copy with an entry left and a level the player has reached adds to the
            // preview. It adds its items once, however many entries are left.
            if (entry.state != CopyDef::StatePassed || entry.count <= 0 || entry.level > the<RoleManager>().getLevel())
                continue;
            rewards.insert(rewards.end(), entry.cfg->rewardItems.begin(), entry.cfg->rewardItems.end());
            rewards.insert(rewards.end(), entry.cfg->dropItems.begin(), entry.cfg->dropItems.end());
        }
        showPreview(GameUtil::mergeItems(rewards));
        showChapter();
    }

    void showPreview(const std::vector<Reward>& rewards) {
        _preview->removeAllRows();
        for (const Reward& reward : rewards) {
            // The cell gets a count of 1 in place of the merged amount, so the preview tells which
            // items come and not how many.
            auto* cell = new ItemCell(Reward{reward.itemId, 1, reward.bind});
            _preview->append(cell->scale(.7f), Cell);
        }
        // With nothing to sweep, one row as wide as the whole preview holds a line of text, so the
        // list is never blank. The Ref owns the node while the label is put in.
        if (rewards.empty()) {
            Ref<Node> row = new Node;
            row->add<Label>(L("copy_new_dangqianwusaodang"), 18, Palette::COLOR_Q_2)
                ->anchor(0, .5f)
                ->pos(0, Preview.height / 2);
            _preview->append(row.get(), Preview);
        }
        _preview->show();
        // Button and hint follow the same test as the text above, so the three can't disagree.
        _sweep->grey(rewards.empty(), true);
        _hint->visible(!rewards.empty());
    }

    // Takes the id of a chapter as well as that of a copy, because a chapter's own state is kept
    // among the copies' progress. No progress counts as not open.
    static int stateOf(int copyId) {
        const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId);
        return progress ? progress->state : int(CopyDef::StateNotOpen);
    }
    // A prize that waits for him comes first, then the next one that he can earn.
    static int currentChapter() {
        int current = 0;
        for (auto& [id, chapter] : require<CopyChapterConfig>()) {
            if (stateOf(int(id.number)) == CopyDef::StateReward) return int(id.number);
            if (!current || stateOf(current) == CopyDef::StatePassed) current = int(id.number);
        }
        return current;
    }
    void showChapter() {
        _chapter->removeChildren();
        // The node is emptied before the chapter is looked up, so if none is found nothing of the
        // former one stays.
        int id = currentChapter(), state = stateOf(id);
        const CopyChapterConfig* chapter = require<CopyChapterConfig>().find(id);
        if (!chapter) return;
        auto passed =
            std::ranges::count_if(chapter->copies, [](int copyId) { return stateOf(copyId) >= CopyDef::StatePassed; });
        std::string progress = std::to_string(passed) + "/" + std::to_string(chapter->copies.size());
        _chapter->add<Label>(chapter->title + " " + progress, 16, Palette::COLOR_NEW_5)->pos(0, -44);
        // For a chapter, passed means that the prize has been taken: there is an opened chest
        // without a tap, and no button is made.
        if (state == CopyDef::StatePassed) {
            _chapter->add<Sprite>("image/fuben_baoxiangb.png")->size(72, 72);
            _chapter->add<Sprite>("word/fuben_yilingqu.png");
            return;
        }
        auto* chest = _chapter->add<Button>("image/fuben_baoxianga.png")->size(72, 72)->name("chapter");
        UIUtil::updateObjRedWid(chest, state == CopyDef::StateReward);
        // The tap keeps the state of this drawing. That holds because each update throws the chest
        // away and makes a new one. The chest can be tapped before the prize is earned, and the
        // window is then told to be grey.
        chest->onTap({this, [id, chapter, state] {
                          the<ModuleManager>().open(CopyRewardData{.groupId = id,
                                                                   .title = "通关" + chapter->title + "的全部剧情副本",
                                                                   .rewards = chapter->rewards,
                                                                   .isGray = state != CopyDef::StateReward});
                      }});
    }

    void sweep() {
        CGAccomplishCopyGroupReq all;
        for (const Entry& entry : _entries)
            if (entry.state > 0 && entry.count > 0) all.copyList.push_back(entry.cfg->copyId);
        request(all);
    }

    void onCopyData(const GCUpdateCopyDataNotify&) { update(false); }
    void onSwept(const GCAccomplishCopyGroupRsp& answer) {
        // The result pops up only while this page is shown.
        if (isShown()) CopyHall::showSweepResult(answer.rewardItemList);
    }

    void onGuide(const CopyStartEvent& event) {
        auto found = std::ranges::find(_entries, event.copyId, [](const Entry& entry) { return entry.cfg->copyId; });
        // An index within the page wins over the copy id and means the place after sorting. With 8
        // cards, index 3 enters the third card, while index 0 or 9 falls back to the copy id,
        // which is started only if it is in the list.
        if (event.index >= 1 && event.index <= count()) enter(event.index);
        else if (found != _entries.end()) start(event.copyId);
    }

    std::vector<Entry> _entries;
    ListView* _preview = nullptr;
    Button* _sweep = nullptr;
    Node *_hint = nullptr, *_chapter = nullptr;
};

} // namespace
ZK_PAGE(CopyPlotPage)
} // namespace zk
