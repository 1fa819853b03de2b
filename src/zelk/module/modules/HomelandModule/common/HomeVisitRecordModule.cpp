/*
 * Shows the log of visits to the player's home as rich text lines, each ending in a link that
 * leads to the visitor's home. Opening the window or tapping refresh requests the log; the answer
 * is turned into finished strings by lineOf, and the list draws its rows from those. A tapped link
 * hands its target to visit as a player id. The state and scene line of that home come from
 * HomelandManager, which is why doLoad requests the home list as well.
 */
#include "base/Format.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/HomelandManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{540, 495}, View{510, 320}, Row{510, 60};

// Parameter 0 becomes the link target and so must be the visitor's player id, 1 is the time as a
// number, and 2 to 6 fill the text configured for the log type.
std::string lineOf(const HomeLog& log) {
    // A log may carry fewer parameters than are asked for. With three of them, places 3 to 6 give
    // empty strings instead of reading past the end; a missing time is read as 0.
    auto param = [&log](std::size_t place) { return place < log.param.size() ? log.param[place] : std::string(); };
    std::string time = Date(std::atoll(param(1).c_str())).format("%Y.%m.%d %H:%M");
    std::string body = format(the<HomelandManager>().getHomeLogCfgShowByType(log.logId), param(2), param(3), param(4),
                              param(5), param(6));
    return time + " " + body + "#388d12<line:" + param(0) + ">前往拜访";
}

// Who was at the player's home; each of them can be visited in turn.
class HomeVisitRecordModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel);
        window->onClose({this, &HomeVisitRecordModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{515, 400})->pos(0, 32);
        window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, 206);
        window->add<Label>("拜访记录", 24, COLOR_NEW_5)->pos(0, 206);
        _list = window->add<ListView>(View, Row.height);
        _list->anchor(.5f, .5f)->pos(0, 14);
        _list->rows({this, [this] { return int(_lines.size()); }}, {this, &HomeVisitRecordModule::fill});
        // Hidden until an answer arrives, so the window does not claim that nobody came while the
        // log is still on its way.
        _none = window->add<Label>("还没有人来过，邀请好友来做客吧", 20, COLOR_Q_2)->pos(0, 14)->visible(false);
        window->add<Button>(UIUtil::GREEN)
            ->face("word/orvathshengdian_shuaxin.png")
            ->size(140, 54)
            ->pos(0, -206)
            ->onTap({this, [this] { request(CGHomeGetLogReq{}); }});
        request(CGHomeGetLogReq{});
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&HomeVisitRecordModule::onGCHomeGetLogRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<HomelandManager>().onRequestListData(); // who was here may have built his home since, or closed it
        the<UIManager>().addUIShowEffect(_root.get(), {this, &HomeVisitRecordModule::onClose});
    }

private:
    void onGCHomeGetLogRsp(const GCHomeGetLogRsp& answer) {
        // The old lines are dropped first, so a refresh replaces the log and does not append to
        // it. The list is shown last because its row count comes from _lines.
        _lines.clear();
        for (const HomeLog& log : answer.logs) _lines.push_back(lineOf(log));
        _none->visible(_lines.empty());
        _list->show();
    }

    void fill(ListRow& row) {
        row.removeChildren();
        if (row.index() % 2)
            row.add<Sprite9>("word/zinv_jiluxingxidi.png", Size{Row.width, Row.height - 2})->anchor(0, 0)->pos(0, 1);
        // Starting at 10 and wrapping at 490, the text leaves 10 free at the right of a row 510
        // wide.
        row.add<RichText>(_lines[std::size_t(row.index()) - 1], 20, COLOR_NEW_5)
            ->wrap(490)
            ->onLink({this, [this](const LinkEvent& link) { visit(link.target); }})
            ->anchor(0, .5f)
            ->pos(10, Row.height / 2);
    }
    void visit(const PlayerId& playerId) {
        auto& homes = the<HomelandManager>();
        // A closed home returns early and leaves the window open, so another visitor can be
        // picked.
        if (homes.getPlayerHomeStateByPlayerId(playerId) == HomeState::Close)
            return the<TipsWordManager>().showWord("该玩家闭关中，无法进入");
        if (int line = homes.getSceneLineByPlayerId(playerId)) homes.gotoHomeScene(line);
        else the<TipsWordManager>().showWord("该玩家还没有家园");
        onClose();
    }

    std::vector<std::string> _lines;
    ListView* _list = nullptr;
    Label* _none = nullptr;
};

} // namespace
ZK_MODULE(HomeVisitRecordModule)
} // namespace zk
