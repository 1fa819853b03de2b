/*
 * Shows one of five small popups about the tower, chosen by a name in the data it is opened with.
 * Loading keeps that data in _data, from which the page methods and the row callbacks of their
 * lists read. Four pages are built in a window from addWindow; the one for a reached floor draws
 * straight on the root and can close itself by a timer, which unloading removes.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

namespace zk {

using namespace Palette;

namespace {

// The one key under which the timer is both added and removed; the two calls must agree on it.
constexpr std::string_view CloseTimer = "pvptower_tips_page3_delay";
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png";

// What a player of the tower asks about: one small popup with the page that was asked for.
class PVPTowerTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Has to be set before a page is built. It is a member because the lists' callbacks read
        // the names and ranks from it after doLoad is done.
        _data = loadData.as<PVPTowerTipsData>();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPTowerTipsModule::onClose});
        // Ties the name in the data to the method that builds the page. A name that is not in the
        // table matches nothing, and the popup stays without content; a new page needs a row here.
        constexpr std::pair<std::string_view, void (PVPTowerTipsModule::*)()> Pages[] = {
            {"showPage1", &PVPTowerTipsModule::showPage1},
            {"showPage2", &PVPTowerTipsModule::showPage2},
            {"showPage3", &PVPTowerTipsModule::showPage3},
            {"showPage4", &PVPTowerTipsModule::showPage4},
            {"showPage5", &PVPTowerTipsModule::showPage5}};
        for (auto [name, show] : Pages)
            if (name == _data.func) (this->*show)();
    }
    void doUnLoad(const Data& loadData) override {
        // Runs for every page, also for those that have added no timer, so that a popup closed
        // early leaves none behind to call onClose later.
        the<SchedulerCaller>().removeCaller(CloseTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    Window* addWindow(Size size, std::string_view title = "") {
        // The title decides the kind of window too: without one it is a SpecialLevel window, with
        // one a SecondLevel.
        auto* window =
            _root->add<Window>(size, title, title.empty() ? WindowType::SpecialLevel : WindowType::SecondLevel);
        window->onClose({this, &PVPTowerTipsModule::onClose});
        Rect room = window->area();
        window->add<Sprite9>(Paper, Size{room.width, room.height})->pos(room.middle())->onTouch([](const TouchEvent&) {
            return true;
        });
        return window;
    }

    // The bonus from the kills of his guild.
    void showPage1() {
        auto* window = addWindow({420, 210});
        window->add<Label>(L("copy_new_xianmengjiacheng") + ":", 22, COLOR_NEW_6)->anchor(0, .5f)->pos(-170, 46);
        window->add<RichText>(L("copy_new_jiashajiacheng", _data.curCount, _data.maxCount), 20, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(-170, -20);
    }
    // The prize of the first one at the top, and who that was.
    void showPage2() {
        auto* window = addWindow({400, 230});
        window->add<Sprite9>("image/kuafu_ditiao.png", Size{260, 34})->pos(0, 72);
        window->add<Sprite>("word/juezhanhuashan_zi_dengdingjiangli.png")->pos(0, 72);
        window->add<ItemCell>(Reward{_data.itemId, _data.count, _data.bind})->anchor(.5f, .5f)->pos(0, 8);
        window->add<Label>(L("copy_new_huodezhe") + ":" + _data.name, 20, COLOR_NEW_5)->pos(0, -66);
    }
    // A floor that he has reached.
    void showPage3() {
        _root->add<Sprite9>("image/juezhanhuashan_di1.png", Size{640, 200});
        auto* word = _root->add<Sprite>("word/juezhanhuashan_zi_guoguandi.png");
        auto* floor = _root->add<Node>()->anchor(0, .5f);
        // The digits must be in place before the width is measured below.
        GameUtil::numToPic(floor, _data.floor, NumCol::PVPTOWER);
        // Centres word and number as one group with a gap of 14. With a word of 200 and a number
        // of 60 the width is 274: the word runs from -137 to 63, the number from 77 to 137.
        float width = word->width() + 14 + floor->width();
        word->anchor(0, .5f)->pos(-width / 2, 0);
        floor->pos(width / 2 - floor->width(), 0);
        // With no time left to count, no timer is added and the page does not close by itself.
        if (_data.leftTime > 0)
            the<SchedulerCaller>().addCaller(CloseTimer, {this, &PVPTowerTipsModule::onClose}, 1, _data.leftTime);
    }
    // Who has won the treasure.
    void showPage4() {
        auto* window = addWindow({400, 480}, "copy_new_mibaojilu");
        window->add<Label>(L("copy_new_huodezhe"), 20, COLOR_NEW_6)->pos(0, 152);
        // Row numbers start at 1, hence the 1 taken off for the vector. The text stands at 165,
        // 20, the middle of a row 330 wide and 40 high.
        addList(window, {330, 314}, int(_data.nameList.size()), [this](ListRow& row) {
            row.removeChildren();
            row.add<Label>(_data.nameList[std::size_t(row.index() - 1)], 20, COLOR_NEW_5)->pos(165, 20);
        })->pos(0, -26);
    }
    // The ranking, and his own place.
    void showPage5() {
        // Measured from the left edge of a row. Being static, the row callback can use it without
        // capturing it.
        static constexpr float Columns[] = {60, 250, 440};
        auto* window = addWindow({560, 540}, "copyBattleRankTitle2");
        const std::string_view heads[] = {"new_paihang", "new_wanjia", "towerdefensecopy_jifen"};
        // The heads hang in the window, whose x counts from the middle, so half the list's width
        // of 500 comes off: 60, 250, 440 become -190, 0, 190, right above their columns.
        for (int i = 0; i < 3; ++i) window->add<Label>(L(heads[i]), 20, COLOR_NEW_6)->pos(Columns[i] - 250, 182);
        addList(window, {500, 350}, int(_data.rankList.size()), [this](ListRow& row) {
            const auto& player = _data.rankList[std::size_t(row.index() - 1)];
            row.removeChildren();
            const std::string texts[] = {std::to_string(player.rank), player.name, std::to_string(player.score)};
            for (int i = 0; i < 3; ++i) row.add<Label>(texts[i], 20, COLOR_NEW_5)->pos(Columns[i], 20);
        })->pos(0, -18);
        window->add<Label>(L("copy_rank_wodepaiming") + std::to_string(_data.rank), 20, COLOR_NEW_6)->pos(-130, -218);
        window->add<Label>(L("towerdefensecopy_jifen") + ":" + std::to_string(_data.score), 20, COLOR_NEW_6)
            ->pos(130, -218);
    }
    // Builds a list with rows 40 high and returns it for the caller to place. The count is copied
    // when the page is built, so it must match the vector that fill reads.
    template <class Fill> ListView* addList(Node* window, Size size, int count, Fill fill) {
        auto* list = window->add<ListView>(size, 40);
        list->anchor(.5f, .5f);
        list->rows({this, [count] { return count; }}, {this, fill});
        return list;
    }

    PVPTowerTipsData _data;
};

} // namespace
ZK_MODULE(PVPTowerTipsModule)
} // namespace zk
