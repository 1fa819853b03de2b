/*
 * Shows the VIP copies as a list on the left and the chosen one's badge, prizes, monster and enter
 * button on the right. load builds the controls the first time, then counts the entries and
 * chooses the first row. Taps and events both go through select, which redraws the list and lets
 * showInfo rebuild the right side from nothing. Notices about copies or the VIP level lead to
 * refresh, which recounts but keeps the chosen row. Rows count from 1, and _selected is 0 while
 * nothing is chosen. The monster's movie is held apart from the other nodes and has to be ended
 * before they are removed.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "module/BasePage.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Copy.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"
#include "state/world/ResourceManager.h"

namespace zk {
namespace {

using namespace Palette;

// An entry is 14 narrower than the view, hence the offset of 7 in fill that centres it.
constexpr Size List{320, 540}, View{304, 524}, Entry{290, 95}, Board{724, 540};
constexpr Point ListAt{-370, 0}, BoardAt{168, 0};
// From the middle of the board.
constexpr Point BadgeAt{0, 226}, FigureAt{-130, -130}, WarningAt{-130, 170}, PrizesAt{220, 60}, EnterAt{220, -200};
// Three cells at steps of 60 fill the width of 180, so InRow and these sizes belong together.
constexpr Size Prizes{180, 180}, PrizeRow{180, 60};
constexpr int InRow = 3;
constexpr float CellScale = .7f;

// Copies that open with the player's VIP level.
class CopyVipPage : public BasePage {
public:
    using BasePage::BasePage;
    void load(const Data& loadData = {}) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        // The controls outlast an unload as long as the root keeps its children, so a second load
        // fills the existing ones instead of adding them twice.
        if (_root->children().empty()) addControls();
        countEntries();
        // select ignores the row that is already chosen. Without this reset, select(1) would do
        // nothing on a later load if row 1 had been chosen before, and the right side would keep
        // its old contents.
        _selected = 0;
        _list->reload();
        select(1);
    }
    void unload() override {
        // Comes before the base class's unload, while the nodes that the movie plays in are still
        // in place.
        endFigure();
        BasePage::unload();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&CopyVipPage::onCopyData, isRegister);
        registerCmd(&CopyVipPage::onPlayerData, isRegister);
        addEvent(EventName::COPY_MODULE_SELECT_VIP_COPY, &CopyVipPage::onSelect, isRegister);
        addEvent(EventName::COPY_MODULE_VIP_START_BATTLE_EVENT, &CopyVipPage::enter, isRegister);
    }

private:
    struct Copy {
        const CopyVipConfig* cfg;
        int count; // entries left today
    };
    int count() const { return int(_entries.size()); }

    void countEntries() {
        _entries.clear();
        // Table entries with an index of 0 or less aren't listed. The rest keep the order in which
        // the manager gives them.
        for (const CopyVipConfig* cfg : the<CopyManager>().getCopyVipConfig())
            if (cfg->index > 0) _entries.push_back({cfg, CopyUtil::getCopyTimes(cfg->copyId)});
    }
    void onCopyData(const GCUpdateCopyDataNotify&) { refresh(); }
    void onPlayerData(const GCPlayerDataUpdata& changes) { // he may have recharged meanwhile
        if (RoleManager::valueIn(changes, RoleProp::vipLevel)) refresh();
    }
    // The entries must be counted first, as both the rows and the right side read them. With an
    // empty list _selected is 0 and showInfo, which needs a chosen row, is passed over.
    void refresh() {
        countEntries();
        _list->refresh();
        if (_selected) showInfo();
    }

    void addControls() {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", List)->pos(ListAt);
        _list = _root->add<ListView>(View, Entry.height)->gap(4)->anchor(.5f, .5f)->pos(ListAt);
        _list->rows({this, &CopyVipPage::count}, {this, &CopyVipPage::fill});
        _list->onRowTap({this, [this](ListRow& row, Point) { select(row.index()); }});
        _root->add<Sprite9>("image/duanzao_ditu.png", Board)->pos(BoardAt);
        // Placed at the middle of the board, so that the points above can be used for its children
        // as they are.
        _info = _root->add<Node>()->pos(BoardAt);
    }

    void fill(ListRow& row) {
        // This count is the entry's own and hides the method of the same name, which gives the
        // number of rows.
        const auto& [cfg, count] = _entries[std::size_t(row.index()) - 1];
        bool isChosen = row.index() == _selected;
        Color heading = isChosen ? COLOR_NEW_5 : COLOR_NEW_6;
        row.removeChildren();
        row.add<Sprite9>(isChosen ? "#common2plist/cm_but_tuhuangda_pressed.png"
                                  : "#common2plist/cm_but_tuhuangda_normal.png",
                         Entry)
            ->anchor(0, 0)
            ->pos(7, 0);
        row.add<Sprite>(cfg->icon)->size(60, 60)->pos(48, Entry.height / 2);
        row.add<Label>(cfg->title, 20, heading)->anchor(0, .5f)->pos(90, 72);
        // The remaining entries can be below zero; they are shown as 0, and the mark at the end of
        // the row uses the same limit.
        row.add<Label>(L("copy_new_shengyucishu") + std::to_string(std::max(0, count)), 16, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(90, 46);
        // The condition is put together from left to right, with each piece placed by the measured
        // width of the one before.
        auto* needs = row.add<Label>(L("copy_new_jinrutiaojian"), 16, COLOR_NEW_5)->anchor(0, .5f)->pos(90, 22);
        auto* vip = row.add<Sprite>("word/fubenz-zi-vip.png")->anchor(0, .5f)->pos(90 + needs->width() + 4, 22);
        row.add<Label>(std::to_string(cfg->vipLevel), 18,
                       cfg->vipLevel > the<VipManager>().getVipLevel() ? COLOR_Q_6 : COLOR_Q_3)
            ->anchor(0, .5f)
            ->pos(vip->x() + vip->width() + 4, 22);
        if (count <= 0) row.add<Sprite>("word/fubenz-yitongguan.png")->pos(250, 68);
    }

    void select(int place) {
        // Leaves the choice alone for a row outside the list, which covers an event with a bad
        // index and select(1) on an empty list. A repeated tap stops here too, so the monster's
        // movie doesn't start over.
        if (place == _selected || place < 1 || place > count()) return;
        _selected = place;
        _list->refresh();
        showInfo();
    }
    void onSelect(const IndexEvent& event) { select(event.index); }

    void showInfo() {
        const auto& [cfg, count] = _entries[std::size_t(_selected) - 1];
        bool isAllowed = the<VipManager>().getVipLevel() >= cfg->vipLevel;
        // The old movie plays inside _info, so it is ended before the children are removed. Its
        // reference would otherwise be replaced further down without dispose having been called.
        endFigure();
        _info->removeChildren();
        addBadge(cfg->vipLevel);
        if (!isAllowed) _info->add<Label>(L("copy_new_vipdengjibuzu"), 20, COLOR_NEW_14)->pos(WarningAt);
        _info->add<Label>(L("copy_new_tongguanjiangli"), 20, COLOR_Q_9)->pos(PrizesAt + Point{0, 112});
        auto* prizes = _info->add<ListView>(Prizes, PrizeRow.height)->anchor(.5f, .5f)->pos(PrizesAt);
        // Cuts the prizes into rows of three: 7 of them give rows of 3, 3 and 1. The cell's place
        // within its row is j - i, so the x positions are 3, 63 and 123 in each row.
        for (std::size_t i = 0; i < cfg->rewardItems.size(); i += InRow) {
            Ref<Node> row = new Node;
            for (std::size_t j = i; j < std::min(i + InRow, cfg->rewardItems.size()); ++j)
                row->add<ItemCell>(cfg->rewardItems[j])->scale(CellScale)->pos(60 * float(j - i) + 3, 3);
            prizes->append(row.get(), PrizeRow);
        }
        _info->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/fubenz-zi_jinrutiaozhan.png")
            ->size(170, 58)
            ->grey(!isAllowed || count <= 0)
            ->pos(EnterAt)
            ->onTap({this, &CopyVipPage::enter});
        // For a monster that isn't in the table no movie is started, and _figure stays null from
        // endFigure.
        if (const ObjConfig* monster = the<CopyManager>().getObjCfg(cfg->monsterId))
            _figure = ZelkUtil::playStateMovie({.movieName = the<ResourceManager>().getMonsterMovie(*monster),
                                                .parent = _info,
                                                .x = FigureAt.x,
                                                .y = FigureAt.y});
    }

    // "VIP 4 专属", centred.
    void addBadge(int level) {
        auto* badge = _info->add<Node>();
        auto* vip = badge->add<Sprite>("word/fubenz-zi-vipda.png")->anchor(0, .5f);
        auto* number = badge->add<Node>()->pos(vip->width() + 6, 0);
        auto* digits = GameUtil::numToPic(number, level, NumCol::FUBEN_ZI, -5);
        // Moves the digits down by half their height, to bring them to the middle line of the two
        // pictures beside them.
        number->y(-digits->height() / 2);
        auto* only = badge->add<Sprite>("word/fubenz-zi-zhuanshu.png")->anchor(0, .5f);
        only->pos(number->x() + digits->width() + 6, 0);
        // The pieces were laid out from 0 to the right, so the end of the last one is the full
        // width. With widths of 80, 30 and 70 and two gaps of 6 that is 192, and the badge moves
        // left by 96 to be centred.
        badge->pos(BadgeAt - Point{(only->x() + only->width()) / 2, 0});
    }

    // Can be called with no movie running and also twice in a row, since the reference is cleared
    // after the disposal.
    void endFigure() {
        if (_figure) _figure->dispose();
        _figure = nullptr;
    }

    void enter() {
        // The event can arrive with no row chosen, and then nothing happens. The VIP level and the
        // entries left aren't tested here.
        if (_selected) CopyHall::enter({.worldId = _entries[std::size_t(_selected) - 1].cfg->copyId, .line = 1});
    }

    // Holds pointers to the manager's table entries, not copies of them, and is rebuilt with every
    // count.
    std::vector<Copy> _entries;
    int _selected = 0;
    ListView* _list = nullptr;
    Node* _info = nullptr;
    Ref<MoviePlayer> _figure;
};

} // namespace
ZK_PAGE(CopyVipPage)
} // namespace zk
