/*
 * Lists the guild's members in a window and hands the id of the tapped one to the callback that
 * came with the load data. doLoad stores that callback and a copy of the members, then builds the
 * window; the list asks the copy for its row count and has fillRow draw a row from it. A tap calls
 * back and does not itself close the window.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Battle.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/people/GangManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr float Columns[] = {110, 270, 410}, RowHeight = 56;

// Picks a member of the player's guild.
class LocalBattleGangMember : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _callFunc = loadData.as<LocalBattleGangMemberData>().callFunc;
        _members.clear();
        // Copies the members themselves, not their pointers, so the row count and the rows agree
        // while the window is open, whatever happens to the manager's list.
        for (const GangMember* member : the<GangManager>().getGangMemberData()) _members.push_back(*member);
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = {560, 520},
                                                           .title = "localbattle_xianmengchengyuan",
                                                           .closeFunc = {this, &LocalBattleGangMember::closeSelf}});
        Rect room = window->area();
        auto* paper = window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height});
        paper->pos(room.middle());
        constexpr std::string_view Heads[] = {"flower_rank_wanjiamingzi", "copy_new_dengji", "copy_new_caozuo"};
        // The heads stand 8 further right than the columns because the list below is inset by 8.
        for (int i = 0; i < 3; ++i)
            paper->add<Label>(L(Heads[i]), 20, COLOR_NEW_6)->pos(Columns[i] + 8, room.height - 24);
        auto* list = paper->add<ListView>(Size{room.width - 16, room.height - 56}, RowHeight);
        list->anchor(0, 0)->pos(8, 8);
        list->rows({this, [this] { return int(_members.size()); }}, {this, &LocalBattleGangMember::fillRow});
    }

private:
    void fillRow(ListRow& row) {
        // Rows count from 1 and the vector from 0, so row 1 shows _members[0].
        const GangMember& member = _members[std::size_t(row.index()) - 1];
        // A row can be filled again, and without this its old labels and button would stay under
        // the new ones.
        row.removeChildren();
        float y = RowHeight / 2;
        row.add<Label>(member.memberName, 18, COLOR_NEW_5)->pos(Columns[0], y);
        row.add<Label>(GameUtil::getLevelStrByOne(member.level), 18, COLOR_NEW_5)->pos(Columns[1], y);
        // The tap handler keeps its own copy of the id, so it does not depend on the reference to
        // the member.
        row.add<Button>(UIUtil::BLUE, L("localbattle_fenpei"), 20)
            ->size(110, 44)
            ->pos(Columns[2], y)
            ->onTap({this, [this, id = member.memberId](Button*) { _callFunc(id); }});
    }

    std::vector<GangMember> _members;
    Callback<void(const PlayerId& memberId)> _callFunc;
};

} // namespace
ZK_MODULE(LocalBattleGangMember)
} // namespace zk
