/*
 * Lists the guild's members and lets the player tap one and ask to expel him. The list is drawn
 * from a copy of GangManager's members, which is read again whenever guild info or a guild change
 * arrives. The choice is kept as a member id rather than a row, so it survives rows moving.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GangModule/GangMembers.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"

namespace zk {

namespace {
constexpr std::string_view Caption = "word/bangpai_zi_zhuchuxianmeng.png";
// Head and rows share this look, which keeps the columns under their headings.
constexpr GangMemberLook Look{{761, 57}, {150, 300, 426, 0, 546, 672}};
} // namespace

// The members of the guild, of whom the chosen one can be expelled. The server judges whether the player may.
class GangDismissModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangDismissModule::onMembers<GCGangInfoRsp>, isRegister);
        registerCmd(&GangDismissModule::onMembers<GCGangChangeNotify>, isRegister);
    }
    void doLoad(const Data& loadData) override {
        GangPopup::doLoad(loadData);
        _chosen.clear();
        readMembers();
        auto* window = addWindow({809, 508}, Caption);
        addGangMemberHead(window, {-Look.row.width / 2, 178}, Look);
        _list = window->add<ListView>(Size{Look.row.width, 325}, Look.row.height)->gap(4)->anchor(.5f, 1)->pos(0, 158);
        _list->rows({this, [this] { return int(_members.size()); }}, {this, &GangDismissModule::fillRow});
        _list->onRowTap({this, [this](ListRow& row, Point) {
                             // Row indexes start at 1 and the vector at 0, hence the - 1 here and
                             // in fillRow.
                             _chosen = _members[std::size_t(row.index()) - 1].memberId;
                             _list->refresh();
                         }});
        window->add<Button>(UIUtil::YELLOW_FLOWER)->face(Caption)->size(194, 56)->pos(0, -202)->onTap({this, [this] {
                                                                                                           expel();
                                                                                                       }});
    }

private:
    // Copies the members, so that drop can remove one here without touching GangManager's data.
    void readMembers() {
        _members.clear();
        for (const GangMember* member : the<GangManager>().getGangMemberData()) _members.push_back(*member);
    }
    template <class News> void onMembers(const News&) {
        readMembers();
        _list->refresh();
    }
    void fillRow(ListRow& row) {
        const GangMember& member = _members[std::size_t(row.index()) - 1];
        fillGangMember(row, member, member.memberId == _chosen, Look);
    }
    // Looks the chosen id up afresh. If nobody was chosen, or the chosen one has left meanwhile,
    // no member matches and the tip is shown.
    void expel() {
        // The id is captured by value, because a reference into _members could be gone by the time
        // the callback runs.
        for (const GangMember& member : _members)
            if (member.memberId == _chosen) return askToExpel(this, member, [this, id = member.memberId] { drop(id); });
        the<TipsWordManager>().showKey("GangDismissModule_weixuanze");
    }
    // Removes the row from the local copy; the next guild message replaces that copy with
    // GangManager's members.
    void drop(const PlayerId& memberId) {
        std::erase_if(_members, [&](const GangMember& member) { return member.memberId == memberId; });
        _list->refresh();
    }

    std::vector<GangMember> _members;
    PlayerId _chosen;
    ListView* _list = nullptr;
};
ZK_MODULE(GangDismissModule)

} // namespace zk
