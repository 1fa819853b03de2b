/*
 * Lists the guild's members and opens a box of actions for the one chosen. fill copies the members
 * from GangManager and refreshes the list, on loading as well as when guild data or a change of
 * members arrive. Taps and the guide's event both go through choose, which keeps the chosen id for
 * the highlight.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "events/Guild.h"
#include "loaddata/CopyHall.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/modules/GangModule/GangMembers.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

// The members of the guild. A tap on one tells what the player may do with him.
class GangMemberPanel : public BasePage {
public:
    explicit GangMemberPanel(Node* container) : BasePage(container) {
        // Taken from the default look of a member row, so that paper, heading and list agree on
        // the width.
        constexpr Size Row = GangMemberLook{}.row;
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Row.width + 24, 438})->pos(0, 29);
        addGangMemberHead(_root.get(), {-Row.width / 2, 224});
        _list = _root->add<ListView>(Size{Row.width, 386}, Row.height)->gap(3);
        // Hangs from 204 down to -182, 8 above the lower edge of the paper at -190.
        _list->anchor(.5f, 1)->pos(0, 204);
        _list->rows({this, [this] { return int(_members.size()); }}, {this, &GangMemberPanel::fillRow});
        _list->onRowTap({this, [this](ListRow& row, Point) { choose(row.index()); }});
        _dismiss = _root->add<Button>(UIUtil::BLUE, L("GangMemberModule_zhuchu"), 20)
                       ->size(140, 46)
                       ->pos(240, -220)
                       ->onTap({this, [] { the<ModuleManager>().open("GangDismiss"); }});
        _root->add<Button>(UIUtil::BLUE, L("GangMemberModule_Rule_Btn"), 20)
            ->size(140, 46)
            ->pos(394, -220)
            ->onTap({this, [] {
                         the<ModuleManager>().openOrTell(CopyRuleData{.title = L("GangMemberModule_Rule_Title"),
                                                                      .rule = L("GangMemberModule_Rule_Content")});
                     }});
    }

    void load(const Data& loadData) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        fill();
        // Sent after fill, so whoever reacts to it finds the members already listed.
        the<EventManager>().dispatchEvent(EventName::GUIDE_GANG_LIST_EVENT, std::string("nomember"));
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangMemberPanel::onGCGangInfoRsp, isRegister);
        registerCmd(&GangMemberPanel::onGCGangChangeNotify, isRegister);
        addEvent(EventName::GUIDE_GANG_SHOW_CREATE_PANEL, &GangMemberPanel::create, isRegister);
        addEvent(EventName::GUIDE_GANG_SELECT_ONE_ITEM, &GangMemberPanel::onSelect, isRegister);
    }

private:
    void fill() {
        _members.clear();
        // Copies the records, so the rows do not depend on pointers into the manager between two
        // fills.
        for (const GangMember* member : the<GangManager>().getGangMemberData()) _members.push_back(*member);
        _list->refresh();
        // Read again at each fill, because a change in the guild may have given the player another
        // post. Only the leader and the vice leader see the button.
        GangPost post = the<GangManager>().getPlayerPost();
        _dismiss->visible(post == GangPost::Leader || post == GangPost::ViceLeader);
    }
    void fillRow(ListRow& row) {
        const GangMember& member = _members[std::size_t(row.index()) - 1];
        fillGangMember(row, member, member.memberId == _chosen);
    }
    void choose(int index) {
        // Rows count from 1. An index of 0, which onSelect passes on for an empty list, ends here.
        if (index < 1 || index > int(_members.size())) return;
        GangMember member = _members[std::size_t(index) - 1];
        _chosen = member.memberId;
        // Redraws the rows to move the highlight, as fillRow compares each member with _chosen.
        _list->refresh();
        // The player's own row is highlighted like the others but opens no box.
        if (member.memberId != the<RoleManager>().getPlayerId()) openGangListBox(_root.get(), member);
    }

    void create() { the<ModuleManager>().openOrTell("GangCreate"); }
    // An index past the end picks the last member: 9 among 6 becomes 6.
    void onSelect(const IndexEvent& event) { choose(std::min(event.index, int(_members.size()))); }
    void onGCGangInfoRsp(const GCGangInfoRsp&) { fill(); }
    void onGCGangChangeNotify(const GCGangChangeNotify& change) {
        // A notice that names no members leaves the list and the button untouched.
        if (!change.memberMap.empty()) fill();
    }

    std::vector<GangMember> _members;
    // An id rather than an index, so the highlight stays with the member when a new fill changes
    // the order.
    PlayerId _chosen;
    ListView* _list;
    Button* _dismiss;
};
ZK_PAGE(GangMemberPanel)

} // namespace zk
