/*
 * Shows the pairs of a gang battle, with a button on each side to support it, and the prizes for
 * guessing below. _infoList holds what is to be shown and _sides the nodes that show it, both in
 * the same order. Loading builds the nodes without their changing parts, and draw fills these in.
 * Later updates change _infoList and call draw again, so the nodes aren't rebuilt.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/CopyModule/GangBattle/GangBattlePages.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{1048, 628}, Row{988, 80};
constexpr Color Edge{20, 30, 38, 255};
constexpr std::string_view Backed = "word/xianmenglingdi_zi_yizhichi.png";

} // namespace

void GangBattleGuessPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<GangBattleGuessData>();
    auto* window =
        NodeUtil::newBgLevel2(_root.get(), {.size = Frame, .title = data.title, .closeFunc = data.closeFunc});
    Rect room = window->area();
    auto* in = window->add<Node>()->pos(room.middle());
    _infoList = data.infoList;
    // The old entries point to nodes of an earlier build and would shift the new ones out of step
    // with _infoList.
    _sides.clear();
    float y = room.height / 2 - Row.height / 2;
    // Two sides share a row: an even index draws its background, an odd one moves down by 80
    // afterwards. So 0 and 1 stand at the first height, 2 and 3 at the next.
    for (std::size_t i = 0; i < _infoList.size(); ++i) {
        if (i % 2 == 0) {
            in->add<Sprite9>("word/xianmenglingdi_duijuedi.png", Size{Row.width, Row.height - 4})->pos(0, y);
            in->add<Sprite>("word/xianmenglingdi_zi_vs.png")->pos(0, y);
        }
        addSide(in->add<Node>()->pos(0, y), _infoList[i], data.supportFunc);
        if (i % 2) y -= Row.height;
    }
    addPrizes(in->add<Node>()->pos(0, -room.height / 2 + 56), data);
    draw();
}

// From the middle outward: its mark, its names, and the button.
void GangBattleGuessPage::addSide(Node* row, const GangBattleSide& side, const Callback<void(int)>& onSupport) {
    // Odd ranks stand on the left and even ones on the right, so rank 3 has its button at x -420
    // and rank 4 at 420.
    float way = side.rank % 2 ? -1 : 1;
    // Growing the vector may move its entries, so this reference is good only until the next side
    // is added.
    Side& made = _sides.emplace_back();
    row->add<Label>(side.name, 20, COLOR_Q_9)->outline(Edge)->pos(way * 250, 22);
    made.info = row->add<Label>("", 16, COLOR_NEW_12)->outline(Edge)->align(Align::Centre)->pos(way * 250, -14);
    made.state = row->add<Sprite>()->pos(way * 96, 0);
    made.support = row->add<Button>(UIUtil::YELLOW, L("copy_new_zhichi"), 20)
                       ->size(110, 46)
                       ->name("support" + std::to_string(side.rank))
                       ->pos(way * 420, 0)
                       ->greyLocks()
                       ->onTap({this, [onSupport, rank = side.rank](Button*) { onSupport(rank); }});
}

void GangBattleGuessPage::addPrizes(Node* in, const GangBattleGuessData& data) {
    in->add<Sprite9>("word/xianmenglingdi_duijuedi.png", Size{Row.width, 100});
    // The title stands at x and the first cell 70 further right, then one every 76: from -410 that
    // gives -340, -264 and so on. The exchange places a cell at the old x while moving on.
    auto add = [in](std::string_view title, const std::vector<Reward>& rewards, float x) {
        in->add<Sprite>(title)->pos(x, 0);
        x += 70;
        for (const Reward& reward : rewards)
            in->add<ItemCell>(reward)->setShowQualityEffect(true)->scale(.8f)->anchor(0, .5f)->pos(
                std::exchange(x, x + 76), 0);
    };
    add("word/xianmenglingdi_zi_zhichicanyujiang.png", data.participateList, -410);
    add("word/xianmenglingdi_zi_zhichishenglijiang.png", data.winList, 60);
    in->add<Button>(UIUtil::HELP)->name("guessRule")->pos(440, 0)->onTap({this, [call = data.guessHelpFunc](Button*) {
                                                                              call();
                                                                          }});
}

void GangBattleGuessPage::draw() {
    // Stops at the shorter of the two, as an update may bring more or fewer sides than there are
    // nodes.
    for (std::size_t i = 0; i < _sides.size() && i < _infoList.size(); ++i) {
        const GangBattleSide& side = _infoList[i];
        _sides[i].info->text(side.info);
        _sides[i].support->grey(side.btnGray, true);
        // An empty name leaves the picture as it is.
        if (!side.statefile.empty()) _sides[i].state->picture(side.statefile);
    }
}

// Ranks count from 1 and are used as places in the list, so the list has to be in order of rank. A
// rank outside it changes nothing. Afterwards no side can be supported any more, and the chosen
// one bears the mark.
void GangBattleGuessPage::updateSupport(int rank) {
    if (rank < 1 || rank > int(_infoList.size())) return;
    for (GangBattleSide& side : _infoList) side.btnGray = true, side.statefile = {};
    _infoList[std::size_t(rank) - 1].statefile = Backed;
    draw();
}

void GangBattleGuessPage::updateInfoList(std::vector<GangBattleSide> to) {
    _infoList = std::move(to);
    // The marks are blanked first, because draw skips empty names and an old mark would otherwise
    // stay.
    for (Side& side : _sides) side.state->picture("image/cm_null.png");
    draw();
}

ZK_PAGE(GangBattleGuessPage)

} // namespace zk
