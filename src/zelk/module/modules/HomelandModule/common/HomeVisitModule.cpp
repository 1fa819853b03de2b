/*
 * Lists homes that can be visited, one list per tab, and takes the player to the one tapped.
 * _lists holds a copy of the manager's lists, and _rows holds what is on screen, which is either
 * one of those lists or a search result. Both choose and search go through show, the one place
 * that replaces _rows. Loading asks for fresh data, and the answer refills _lists and reselects
 * the current tab, which also replaces a search result.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NpcTips.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/window/Window.h"
#include "module/modules/HomelandModule/common/NameBox.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/HomelandManager.h"
#include "state/people/TeamsManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{550, 460}, View{508, 250}, Row{508, 60};
// Shared by the header and the rows so that they line up: three texts take the first three places,
// and the visit button takes the last one at 448.
constexpr float Columns[] = {90, 220, 335, 448};
constexpr std::size_t LongestName = 8;

// Homes of others: of friends, of the guild, and all; or those whose owner's name is looked for.
class HomeVisitModule : public UIModule {
protected:
    void build() override {
        _lists = the<HomelandManager>().getCanVisitListData();
        auto* window = _root->add<Window>(WindowSize, "word/jiayuan_zi_baifangliebiao.png", WindowType::SecondLevel);
        window->onClose({this, &HomeVisitModule::onClose});
        _name = window->add<NameBox>(Size{390, 34}, LongestName, "请输入玩家名字");
        _name->anchor(.5f, .5f)->pos(-58, 152);
        window->add<Button>(UIUtil::BLUE, "搜索", 18)
            ->size(90, 35)
            ->pos(200, 152)
            ->onTap({this, &HomeVisitModule::search});
        auto* head = window->add<Sprite9>("image/fenjie_heitiao.png", Size{View.width, 32})->pos(0, 112);
        constexpr std::string_view Titles[] = {"名称", "等级", "战力", "操作"};
        for (int i = 0; i < 4; ++i) head->add<Label>(Titles[i], 18, COLOR_NEW_12)->pos(Columns[i], 16);
        _list = window->add<ListView>(View, Row.height);
        _list->anchor(.5f, .5f)->pos(0, -34);
        _list->rows({this, [this] { return int(_rows.size()); }}, {this, &HomeVisitModule::fill});
        _none = window->add<Label>("", 20, COLOR_Q_2)->pos(0, -34);
        window->add<Button>(UIUtil::GREEN)
            ->face("word/duiwu_zi_shuaxin.png")
            ->size(150, 48)
            ->clickInterval(500)
            ->pos(0, -190)
            ->onTap({this, [this] { request(CGGetHomeListReq{}); }});
        std::vector<std::string> labels = the<TeamsManager>().getTeamsTagCfg();
        _tabs = window->add<TabColumn>(labels, Size{47, 100}, Callback<void(int)>{this, &HomeVisitModule::choose});
        _tabs->pos(WindowSize.width / 2 + 18, 160)->z(20);
        // Must stay last, since choose uses _tabs, _list and _none. It shows what the manager
        // already holds until the answer to the request made in doLoad comes.
        choose(1);
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&HomeVisitModule::onGCGetHomeListRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<HomelandManager>().onRequestListData();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &HomeVisitModule::onClose});
    }

private:
    void show(std::vector<HomeRow> rows) {
        // _rows has to be replaced before the list is shown, because the row count and fill both
        // read it.
        _rows = std::move(rows);
        _list->show(_tab);
        // The hint points to the last tab only if that tab has homes; otherwise it says there are
        // none to visit.
        bool hasOthers = !_lists.empty() && !_lists.back().empty(); // under the last tab are all homes
        _none->text(hasOthers ? "这里暂无家园，去“附近”看看吧" : "暂无可拜访的家园")->visible(_rows.empty());
    }
    void choose(int tab) {
        _tabs->select(_tab = tab);
        // Tabs count from one: with three lists, tab 3 shows _lists[2]. The labels come from
        // another manager, so their number may differ from the number of lists; a tab without a
        // list shows no rows.
        show(tab >= 1 && tab <= int(_lists.size()) ? _lists[std::size_t(tab) - 1] : std::vector<HomeRow>());
    }
    void search() {
        // isRefused has already told the player why, so nothing more is shown here.
        if (_name->isRefused("不能搜索屏蔽字")) return;
        show(the<HomelandManager>().getSearchListByName(_name->text()));
        // Set after show, which writes its own hint for tabs. Whether the hint is visible was
        // settled there and depends on _rows being empty.
        _none->text("没有找到他的家园");
    }
    void onGCGetHomeListRsp(const GCGetHomeListRsp&) {
        _lists = the<HomelandManager>().getCanVisitListData();
        choose(_tab);
    }

    void fill(ListRow& row) {
        const HomeRow& home = _rows[std::size_t(row.index()) - 1];
        // The row is built anew on each fill, so whatever it held before has to go first. Row
        // indexes start at one, and odd rows get the stripe.
        row.removeChildren();
        if (row.index() % 2)
            row.add<Sprite9>("word/zinv_jiluxingxidi.png", Size{Row.width, Row.height - 2})->anchor(0, 0)->pos(0, 1);
        std::string texts[] = {GameUtil::getStringByWidth(home.name, 150, 18), std::to_string(home.homeLevel) + "级",
                               GameUtil::getNumShow(double(home.power))};
        for (int i = 0; i < 3; ++i) row.add<Label>(texts[i], 18, COLOR_NEW_5)->pos(Columns[i], Row.height / 2);
        row.add<Button>(UIUtil::YELLOW, "拜访", 18)
            ->size(90, 35)
            ->pos(Columns[3], Row.height / 2)
            ->onTap({this, [this, home] { visit(home); }});
    }
    void visit(const HomeRow& home) {
        auto& homes = the<HomelandManager>();
        // Any state other than Open counts as closed. The window closes in both cases, even when
        // only the tip is shown.
        if (homes.getPlayerHomeStateByPlayerId(home.playerId) == HomeState::Open) homes.gotoHomeScene(home.line);
        else the<TipsWordManager>().showWord("玩家闭关中");
        onClose();
    }

    std::vector<std::vector<HomeRow>> _lists;
    std::vector<HomeRow> _rows;
    int _tab = 1;
    NameBox* _name = nullptr;
    ListView* _list = nullptr;
    Label* _none = nullptr;
    TabColumn* _tabs = nullptr;
};

} // namespace
ZK_MODULE(HomeVisitModule)
} // namespace zk
