/*
 * Shows a board with rows of copies, each with a button that follows a link, and works through a
 * queue of groups. doLoad fills _groups and calls showGroup, which moves the front group into
 * _rows and _type and gives the notice its 20 seconds. The timeout, the close button and a
 * followed link lead to goOn, which shows the next group or ends. Entering a world ends it at once
 * if the player has a copy.
 */
#include "device/GameLauncher.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/UIModule.h"
#include "module/common/window/SideNotice.h"
#include "module/manager/ByItself.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"
#include "state/copy/CopyTipsManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <deque>
#include <iterator>

namespace zk {
namespace {

// The list shows two rows at a time, as 120 / 60 = 2; further rows have to be scrolled to.
constexpr Size Board{380, 186}, View{332, 120}, RowSize{332, 60}, Plate{301, 56};
constexpr float HeadingY = 66;
constexpr double ShownFor = 20;
constexpr int NewsSound = 9201, Elsewhere = 1001; // where a row without a link leads

// Copies that are worth a visit, each with a way there, group after group.
class CopyPopTipsModule : public UIModule {
public:
    bool checkCanOpen(const Data&) override { return !GameLauncher::IS_AUDIT_VERSION; }
    // Only the queue grows. The group on show keeps its rows and its time, and the new groups come
    // after those already waiting.
    void reOpenUpdate(const Data& loadData) override {
        std::ranges::move(groupsOf(loadData), std::back_inserter(_groups));
    }
    // The test of the load data that is passed to ZK_COMES_AS below. A filled infoList is enough
    // by itself; otherwise rowsOf has to find at least one row.
    static bool hasRows(const CopyPopTipsData& data) { return !data.infoList.empty() || !rowsOf(data).empty(); }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::WORLD_ENTER_END, &CopyPopTipsModule::onEntered, isRegister);
    }
    void build() override {
        _board = _root->add<Sprite9>("image/zhujiemian_fubenkaiqindi.png", Board)->pin(1, .5f);
        _notice = _board->add<SideNotice>();
        auto* in = _board->add<Node>()->pos(Board.width / 2, Board.height / 2);
        _news = in->add<Sprite>("word/zhujiemian_zi_gongxikaiqingfuben.png")->scale(.8f)->pos(0, HeadingY);
        in->add<Button>("image/cm_but_guanbi_normal.png")
            ->size(50, 50)
            ->pos(Board.width / 2 - 12, HeadingY)
            ->onTap({this, &CopyPopTipsModule::goOn});
        _heading = in->add<Label>("", 24, Palette::COLOR_NEW_6)->pos(0, HeadingY);
        _list = in->add<ListView>(View, RowSize.height)->anchor(.5f, .5f)->pos(0, -18);
        _list->rows({this, [this] { return int(_rows.size()); }}, {this, &CopyPopTipsModule::fill});
        _board->run(moveTo(.5f, SideNotice::place(Board)));
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _groups = groupsOf(loadData);
        showGroup();
        if (!loadData.as<CopyPopTipsData>().infoList.empty()) the<AudioManager>().playAudio(NewsSound);
    }

private:
    using Rows = std::vector<CopyPopTipsData::Row>;
    struct Group {
        int type;
        Rows rows;
    };

    // Each list in infoList becomes a group of type New, whatever data.type says, so three lists
    // give three groups. Without infoList there is one group, even if rowsOf finds nothing for it,
    // so the queue is not empty after doLoad. data is a copy, which is why its rows may be moved
    // out.
    static std::deque<Group> groupsOf(const Data& loadData) {
        auto data = loadData.as<CopyPopTipsData>();
        if (data.infoList.empty()) return {{data.type, rowsOf(data)}};
        std::deque<Group> groups;
        for (Rows& rows : data.infoList) groups.push_back({CopyTipsManager::New, std::move(rows)});
        return groups;
    }
    // Type New begins with the legal copies for data.index, and gets none of them if that index
    // has no config. The functions of the type follow, but only those that have a config and whose
    // red state is set.
    static Rows rowsOf(const CopyPopTipsData& data) {
        Rows rows;
        auto& reminders = the<CopyTipsManager>();
        if (data.type == CopyTipsManager::New) {
            const CopyTipsConfig* asked = reminders.getCfg(data.index);
            for (int index : asked ? reminders.getLegalList(*asked) : std::vector<int>())
                if (const CopyTipsConfig* row = reminders.getCfg(index)) rows.push_back({row->name, row->linkId});
        }
        for (const auto& function : CopyPopTipsData::functions(data.type)) {
            const FuncConfig* cfg = the<FuncManager>().getFuncCfg(function.funcId);
            if (cfg && the<FuncManager>().getFunRedState(function.funcId)) rows.push_back({cfg->name, function.linkId});
        }
        return rows;
    }

    // Needs a group in the queue: doLoad has just filled it, and goOn checks before calling.
    void showGroup() {
        _type = _groups.front().type, _rows = std::move(_groups.front().rows);
        _groups.pop_front();
        // The picture and the heading share one place, so the heading is emptied whenever the
        // picture is visible.
        _news->visible(_type == CopyTipsManager::New);
        _heading->text(_type == CopyTipsManager::New ? "" : "有副本可以挑战"); // not all of them can be swept
        _list->reload();
        _notice->lasts(ShownFor, {this, &CopyPopTipsModule::goOn});
    }

    void fill(ListRow& row) {
        // The list counts its rows from 1 and the vector from 0, so row 1 shows _rows[0].
        const CopyPopTipsData::Row& entry = _rows[std::size_t(row.index()) - 1];
        row.removeChildren();
        Point middle{RowSize.width / 2, RowSize.height / 2};
        row.add<Sprite9>("image/zhujiemian_fubenkaiqiai1.png", Plate)->pos(middle);
        row.add<Label>(entry.name, 22, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(32, middle.y);
        row.add<Button>("#common2plist/cm_but_qianhuang_normal.png", "前往", 18.f)
            ->pos(middle.x + Plate.width / 2 - 60, middle.y)
            ->onTap({this, [this, link = entry.linkId] {
                         Ref<Object> self = this; // the link may close it
                         the<LinkManager>().gotoLink(link ? link : Elsewhere);
                         // One followed link finishes the whole group, even if it has more rows.
                         // If the link has closed the board, going on would work on an unloaded
                         // module.
                         if (isLoaded()) goOn();
                     }});
    }

    void onEntered() {
        if (the<RoleManager>().getCopyId()) end(); // he has one to go through
    }
    void goOn() {
        if (!_groups.empty()) showGroup();
        else end();
    }
    void end() {
        // Read before closeSelf, so that removeCopy gets the type that was on show whatever
        // closing does to the module.
        int type = _type;
        closeSelf();
        the<CopyTipsManager>().removeCopy(type);
    }

    std::deque<Group> _groups; // not shown yet
    Rows _rows;
    int _type = 1;
    Ref<Node> _board, _news;
    Ref<SideNotice> _notice;
    Ref<Label> _heading;
    Ref<ListView> _list;
};

} // namespace
ZK_MODULE(CopyPopTipsModule)
ZK_COMES_AS(Card, [](const Data& loadData) { return CopyPopTipsModule::hasRows(loadData.as<CopyPopTipsData>()); })
} // namespace zk
