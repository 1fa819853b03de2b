/*
 * Shows the ways to grow as lists, one page class for each kind of list. PromoteListPage fetches
 * the records when a type is chosen and keeps them, and its list then asks back for the count and
 * for each row. The derived pages only fill a row: they let fillPromoteRow draw the common part
 * and give the returned button to addGo. ToBeFashionPage stands apart and builds its column in the
 * constructor.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/modules/PromoteModule/page/PromoteRow.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size Panel{852, 512}, View{846, 506}, Row{846, 80};

// A verdict and the share of the goal below which it holds.
struct Word {
    double below;
    std::string_view textKey;
    Color color;
};
// Limits must rise, as the first one above the share wins: .5 is not below .5 and gets the second
// word, and a share of 1 gets the last. The huge last limit catches whatever is left.
constexpr Word Words[] = {{.5, "promote_jixutisheng", {219, 44, 44, 255}},
                          {.8, "promote_zaijiezaili", {244, 127, 58, 255}},
                          {1, "promote_ketisheng", {85, 254, 63, 255}},
                          {1e300, "promote_wanmei", {247, 183, 30, 255}}};

} // namespace

// A list of ways to grow. What is chosen tells its type.
class PromoteListPage : public BasePage {
public:
    explicit PromoteListPage(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel);
        _list = _root->add<ListView>(View, Row.height)->gap(2);
    }

protected:
    void onChosen(const Data& type) override {
        // Kept in the page because the callbacks below read the records again whenever the list
        // asks for a row.
        _records = the<PromoteManager>().getDataListByType(type.as<PromoteType>());
        _list->rows({this, [this] { return int(_records.size()); }}, {this, [this](ListRow& row) {
                                                                          // Emptied first, or a row filled a second time would
                                                                          // show both contents on top of each other.
                                                                          row.removeChildren();
                                                                          // Rows count from 1 and records from 0, so row 1
                                                                          // shows record 0.
                                                                          fill(row,
                                                                               _records[std::size_t(row.index()) - 1]);
                                                                      }});
    }
    virtual void fill(ListRow& row, const PromoteRecord& record) = 0;

    // A row that isn't open has no button, so null is expected here. The handler holds its own
    // copy of the config and doesn't depend on the record staying in the list.
    void addGo(Button* go, const PromoteRecord& record) {
        if (go) go->onTap({this, [way = record.cfg] { followPromoteWay(way); }});
    }

private:
    std::vector<PromoteRecord> _records;
    ListView* _list;
};

// Where the player is weaker than others.
class ToBeStrongerPage : public PromoteListPage {
public:
    using PromoteListPage::PromoteListPage;

protected:
    void fill(ListRow& row, const PromoteRecord& record) override {
        constexpr float BarX = 98, BarY = 24;
        bool isOpen = record.state == PromoteState::kOpen;
        // The description is left out because the bar takes its place.
        addGo(fillPromoteRow(&row, record, {.showsDesc = false}), record);
        auto* trough = row.add<Sprite9>("image/lingchong_jindudi.png", Size{580, 27})->anchor(0, .5f)->pos(BarX, BarY);
        // A goal of 0 counts as 1, which avoids dividing by zero.
        double share = double(record.curPro) / double(std::max<std::int64_t>(1, record.maxPro));
        auto* bar = trough->add<ProgressBar>("image/lingchong_jindutiao.png", Size{556, 18});
        // Only the bar stops at 100. With 50 of 40 the share stays 1.25, the bar shows 100 and the
        // word below is chosen from 1.25.
        bar->percent(float(std::min(1., share) * 100))->pos(290, 13.5f);
        trough->grey(!isOpen, true);
        constexpr Color Edge{20, 30, 38, 255}; // over the bar
        trough->add<Label>(std::to_string(record.curPro) + "/" + std::to_string(record.maxPro), 16)
            ->outline(Edge)
            ->pos(290, 13.5f);
        // A closed way still shows its numbers, but no verdict on them.
        if (!isOpen) return;
        const Word& word = *std::ranges::find_if(Words, [=](const Word& one) { return share < one.below; });
        trough->add<Label>(L(word.textKey), 16, word.color)->outline(Edge)->anchor(1, .5f)->pos(562, 13.5f);
    }
};
ZK_PAGE(ToBeStrongerPage)

// Where experience, gold and equipment come from.
class ToGetExpPage : public PromoteListPage {
public:
    using PromoteListPage::PromoteListPage;

protected:
    void fill(ListRow& row, const PromoteRecord& record) override {
        constexpr int MostStars = 5;
        // One star less than configured, within 0 to 5: 1 shows none, 4 shows three and 9 shows
        // five.
        addGo(fillPromoteRow(&row, record, {.stars = std::clamp(record.cfg.star - 1, 0, MostStars)}), record);
    }
};
ZK_PAGE(ToGetExpPage)

// Ways to look finer, as a narrow column.
class ToBeFashionPage : public BasePage {
public:
    explicit ToBeFashionPage(Node* container) : BasePage(container) {
        constexpr Size Entry{199, 74};
        auto* list = _root->add<ListView>(Size{202, Panel.height}, Entry.height)->gap(4)->pos(425, 0);
        // Read once, when the page is made; a later change of the records doesn't reach this
        // column.
        for (const PromoteRecord& record : the<PromoteManager>().getDataListByType(PromoteType::kToBeFashion)) {
            auto* entry = new Button(ButtonImages{"image/cm_but_lana_normal.png", "image/cm_but_lana_pressed.png"},
                                     record.cfg.nameStr, 20);
            entry->size(Entry)->onTap({this, [](Button*) {}});
            entry->add<Sprite>(record.cfg.iconRes)->scale(.7f)->pos(32, Entry.height / 2);
            list->append(entry, Entry);
        }
    }
};
ZK_PAGE(ToBeFashionPage)

} // namespace zk
