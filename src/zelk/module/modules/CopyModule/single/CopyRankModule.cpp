/*
 * Shows the ranking of one copy in a window, with headings, a list of rows and the player's own
 * place below it. doLoad keeps the loaded data and picks a Kind from the copy's type or id; that
 * Kind supplies both the heading words and the function that turns a row into its last two texts.
 * Both _ranking and _kind must be set before anything is built, because addHeading and fill read
 * them.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/activity/RankRow.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{620, 560}, Row{564, 50};
constexpr float TitleY = 238, HeadY = 196, OwnY = -242;
constexpr Size Head{564, 36}, List{564, 384};
constexpr Point ListAt{0, -24};
constexpr float Columns[] = {52, 196, 352, 486}; // place, name, record, power
constexpr std::string_view Gap = "　　　";       // between the words of a heading
constexpr Color Colors[] = {COLOR_Q_6, COLOR_NEW_6, COLOR_Q_3, COLOR_NEW_5};

std::string minutes(int seconds) { return GameUtil::timeFormat("%M:%S", seconds); }

// What the records of a copy count.
struct Kind {
    // Language key of a single string that holds the words of the columns, parted by Gap.
    std::string_view heading;
    // Gives the texts of the third and fourth columns. It is a plain function pointer, so a lambda
    // put here can capture nothing and gets the copy's id as an argument.
    std::pair<std::string, std::string> (*texts)(int copyId, const CopyRankRow& row);
};
std::string powerOf(const CopyRankRow& row) { return std::to_string(row.power); }

const Kind Boss{"copy_rank_dengjipaiming", [](int copyId, const CopyRankRow& row) {
                    const CopyConfig* copy = the<CopyManager>().getCopyCfg(copyId);
                    // One number packs two values: the thousands tell the boss, counted back from
                    // 10, and the rest is a time in seconds. A floor of 7125 gives place 3 and 125
                    // seconds.
                    int place = 10 - row.floor / 1000;
                    // A place outside the boss list, or a copy without a config, shows dashes for
                    // the level; the time is still shown.
                    bool isThere = copy && place >= 1 && place <= int(copy->attach.bossIdList.size());
                    const MonsterConfig* boss =
                        isThere ? the<CopyManager>().getMonsterCfg(copy->attach.bossIdList[std::size_t(place) - 1])
                                : nullptr;
                    return std::pair(boss ? std::to_string(boss->level) : "--", minutes(row.floor % 1000));
                }};
const Kind Floors{"copy_rank_cengshupaiming",
                  [](int, const CopyRankRow& row) { return std::pair(std::to_string(row.floor), powerOf(row)); }};
// Floors has to stay above this line, since its function pointer is copied while the constants are
// set up in order.
const Kind Waves{"copy_rank_boshupaiming", Floors.texts};
const Kind Times{"copy_rank_shijianpaiming",
                 [](int, const CopyRankRow& row) { return std::pair(minutes(row.floor), powerOf(row)); }};

// The type is tested before the ids, and whatever matches none of them is ranked by time. The
// constants returned live as long as the program, so the module may keep a pointer to one.
const Kind& kindOf(int copyId) {
    if (the<CopyManager>().getCopyType(copyId) == CopyDef::SingleBoss) return Boss;
    if (copyId == CopyDef::COPY_ID_TOWER) return Floors;
    return copyId == CopyDef::COPY_ID_TOWER_DEFENSE ? Waves : Times;
}

// The best runs of a copy, and the player's place among them.
class CopyRankModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _ranking = loadData.as<CopyRankData>();
        _kind = &kindOf(_ranking.copyId);
        auto* window =
            _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                ->onClose({this, &CopyRankModule::onClose});
        addHeading(window);
        auto* list = window->add<ListView>(List, Row.height)->gap(4)->anchor(.5f, .5f)->pos(ListAt);
        list->rows({this, [this] { return int(_ranking.rankList.size()); }}, {this, &CopyRankModule::fill});
        int own = ownRank();
        window
            ->add<Label>(own ? L("copy_rank_wodepaiming") + std::to_string(own) : L("copy_rank_weishangbang"), 20,
                         COLOR_NEW_6)
            ->pos(0, OwnY);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyRankModule::onClose});
    }

private:
    void addHeading(Node* window) {
        auto* title = window->add<Label>(L("copy_rank_zuiyouchengji"), 24, COLOR_NEW_6)->pos(0, TitleY);
        // The ornaments stand 70 beyond each end of the title, so they move outwards when a
        // translation is longer.
        for (float side : {-1.f, 1.f})
            window->add<Sprite>("#common2plist/zuoqi_biaotihuawen.png")
                ->flip(side > 0)
                ->pos(side * (title->width() / 2 + 70), TitleY);
        auto* head = window->add<Sprite9>("image/huoyuedu_taitou.png", Head)->pos(0, HeadY);
        std::string words = L(_kind->heading);
        for (float x : Columns) {
            // Cuts one word off the front for each column. After the last word there is no Gap, so
            // find gives npos and substr takes all that remains.
            std::size_t end = words.find(Gap);
            head->add<Label>(words.substr(0, end), 18, COLOR_NEW_6)->pos(x, Head.height / 2);
            words = end == std::string::npos ? "" : words.substr(end + Gap.size());
        }
    }

    // Counts from 1, which leaves 0 free to mean that the player is not in the list.
    int ownRank() const {
        auto own = std::ranges::find(_ranking.rankList, the<RoleManager>().getPlayerId(), &CopyRankRow::playerId);
        return own == _ranking.rankList.end() ? 0 : int(own - _ranking.rankList.begin()) + 1;
    }

    void fill(ListRow& row) {
        // List rows count from 1, the vector from 0.
        const CopyRankRow& entry = _ranking.rankList[std::size_t(row.index()) - 1];
        auto [record, last] = _kind->texts(_ranking.copyId, entry);
        // The first three places have a colour each and later ones share the fourth: row 7 is cut
        // to 4 and takes Colors[3].
        Color color = Colors[std::min(row.index(), 4) - 1];
        fillRank(row, row.index(),
                 {{Columns[1], entry.playerName, color}, {Columns[2], record, color}, {Columns[3], last, color}},
                 row.index() == ownRank(), Row);
    }

    CopyRankData _ranking;
    const Kind* _kind = nullptr;
};

} // namespace
ZK_MODULE(CopyRankModule)
} // namespace zk
