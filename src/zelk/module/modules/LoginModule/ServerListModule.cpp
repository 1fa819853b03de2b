/*
 * Lets the player pick a server from pages of them. resetData puts the pages together from the
 * login manager, createPage builds the two lists that draw from them, and selectPage switches
 * between pages. _curIndex, counted from 1, is the state they share: the left list marks that
 * page, the right one shows its servers. A page whose servers aren't known yet is asked for when
 * it is chosen, and the answer is stored in the page. A tap on a server that may be entered hands
 * it to the login manager and closes the module.
 */
#include "module/modules/LoginModule/ServerListModule.h"

#include "core/Language.h"
#include "device/SDKManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "loaddata/Login.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/LoginManager.h"

namespace zk {

ZK_MODULE(ServerListModule)

namespace {

// FixedPages is the number of pages that resetData puts in front, and the segments are inserted
// behind them. Change it together with that list.
constexpr int FixedPages = 2, ServersInPage = 10;
constexpr int Maintained = 2; // from this type on a server can't be entered
constexpr Size PageButton{210, 60}, Tile{310, 65}, PageView{220, 415}, ServerView{650, 410};
constexpr Color PageColor{84, 122, 131, 255};
constexpr float BarTravel = 190;  // of the thumb, to each side
constexpr float FingerWidth = 34; // of the bar, for touches
constexpr std::string_view Waiting = "server_list_request";

// Named after its first and last server: 11 gives the prefixes of 11 and 20.
std::string pageName(int firstId) {
    auto name = [](int id) { return GameUtil::getServerPrefix(id); };
    return name(firstId) + "-" + name(firstId + ServersInPage - 1);
}

} // namespace

// The data come first, because createPage reads _top and its lists count _pages. selectPage needs
// both lists.
void ServerListModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    resetData();
    createPage();
    selectPage(1);
}

void ServerListModule::resetData() {
    auto& login = the<LoginManager>();
    std::vector<ServerRecord> recommended = login.getRecommendSeverList();
    _curIndex = 1;
    _top.reset();
    // Copied out before the vector is moved into its page below. With no recommended server _top
    // stays empty, and createPage shows a text instead.
    if (!recommended.empty()) _top = recommended.front();
    // These two keep pageId 0, so selectPage never asks for their servers, even when they are
    // empty.
    _pages = {{L("login_wo_de_fu_wu_qi"), login.getSelfSeverList()},
              {L("login_tui_jian_fu_wu_qi"), std::move(recommended)}};
    for (const LoginManager::Segment& segment : login.getSegInfo())
        for (int page = 1; page <= segment.pagenum; ++page) {
            // A segment that starts at a multiple of ten begins one later, so that pages run from
            // 1 to 10 and not from 0 to 9. With pseg 0, page 1 starts at 1 and page 2 at 11; with
            // pseg 1 the result is the same.
            int firstId = segment.pseg + (segment.pseg % 10 == 0 ? 1 : 0) + ServersInPage * (page - 1);
            Page made{pageName(firstId), {}, segment.pseg, page};
            // The segment may know fewer pages than it counts. The others stay empty until they
            // are chosen.
            if (page <= int(segment.pageList.size())) made.serverList = segment.pageList[std::size_t(page) - 1];
            // Each page goes in right behind the fixed ones and pushes the earlier ones down, so
            // pages 1, 2, 3 end up as 3, 2, 1, and a later segment stands above an earlier one.
            _pages.insert(_pages.begin() + FixedPages, std::move(made));
        }
}

void ServerListModule::createPage() {
    auto* beside = _root->add<ColorLayer>(Color{0, 0, 0, 120});
    beside->onTap({this, &ServerListModule::onClose});
    auto* panel = _root->add<Sprite9>("image/denglu_di.png", Size{960, 600});
    // The panel keeps its touches, or a tap between the tiles would reach the dark layer and close
    // the module.
    panel->onTouch({this, [](const TouchEvent&) {}});
    _root->add<Button>("#common2plist/cm_but_guanbi_normal.png")
        ->pos(470, 290)
        ->onTap({this, &ServerListModule::onClose});

    _root->add<Label>("最近登录服务器", 24.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(-435, 240);
    if (_top) createServerItem(_root.get(), *_top)->pos(-45, 240);
    else
        _root->add<RichText>("#7687a6还没有选择服务器哦~\n请在下面服务器列表选择一个吧!", 20.f)
            ->anchor(.5f, .5f)
            ->pos(40, 240);
    _root->add<Sprite9>("#common2plist/tongyong_fengexian.png", Size{880, 2})->pos(0, 195);

    _pageList = _root->add<ListView>(PageView, PageButton.height)->anchor(0, 0)->pos(-425, -230);
    _pageList->showBar(false);
    _pageList->rows({this, [this] { return int(_pages.size()); }}, {this, &ServerListModule::fillPageButton});
    createScrollBar({-440, -230 + PageView.height / 2});
    _serverList = _root->add<ListView>(ServerView, Tile.height + 5)->anchor(0, 0)->pos(-185, -225);
    // Two servers share a row, and an odd one gets a row of its own: five servers give (5 + 1) / 2
    // = 3 rows. The count follows _curIndex, so a reload is enough after another page is chosen.
    _serverList->rows({this, [this] { return (int(_pages[std::size_t(_curIndex) - 1].serverList.size()) + 1) / 2; }},
                      {this, &ServerListModule::fillServers});

    struct Sign {
        const char* picture;
        const char* text;
        float x;
    };
    for (const Sign& sign :
         {Sign{"#common2plist/denglu_tongchang.png", "畅通", 260}, {"#common2plist/denglu_baoman.png", "爆满", 360}}) {
        _root->add<Sprite>(sign.picture)->pos(sign.x, -262);
        _root->add<Label>(sign.text, 20.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(sign.x + 18, -262);
    }
}

// The bar only sets and reads the scroll of _pageList. The thumb isn't moved by the finger itself
// but by the frame handler, so it follows the list whichever way that was scrolled.
void ServerListModule::createScrollBar(Point at) {
    auto* tray = _root->add<Sprite9>("image/denglu_tuodongdi.png", Size{10, PageView.height})->pos(at);
    _thumb = _root->add<Sprite9>("image/denglu_tuodongtiao.png", Size{14, 54})->pos(at.x, at.y + BarTravel);
    auto* finger = _root->add<Node>()->size(FingerWidth, PageView.height)->anchor(.5f, .5f)->pos(at);
    finger->onTouch({this, [this, at](const TouchEvent& event) {
                         // How far the finger is below the top of the thumb's way. At the top this
                         // is 0, in the middle 190 of 380 and so half the range, and beyond either
                         // end it is clamped.
                         float down = at.y + BarTravel - _root->fromScreen(event.at).y;
                         // Ends a scroll that is still running, which would otherwise go on
                         // against the finger.
                         _pageList->stopScrolling();
                         _pageList->scroll({0, std::clamp(down / (2 * BarTravel), 0.f, 1.f) * _pageList->range().y});
                     }});
    _root->add<Node>()->onFrame({this, [this, at, tray] {
                                     float range = _pageList->range().y;
                                     // Tray and thumb are hidden while all pages fit in the view,
                                     // and touched only when this changes.
                                     if (bool scrolls = range > 0; scrolls != tray->visible()) {
                                         tray->visible(scrolls);
                                         _thumb->visible(scrolls);
                                     }
                                     // The test of range avoids a division by zero for a short
                                     // list. A share of a quarter puts the thumb at at.y + 190 -
                                     // 95.
                                     float share = range > 0 ? std::clamp(_pageList->scroll().y / range, 0.f, 1.f) : 0;
                                     float y = at.y + BarTravel - share * 2 * BarTravel;
                                     if (y != _thumb->y()) _thumb->y(y);
                                 }});
}

// Rows are used again for other pages, so the button is made once and its text and look are set at
// each call. The tap asks the row for its index at that moment, because the one it had when the
// button was made may be out of date.
void ServerListModule::fillPageButton(ListRow& row) {
    if (row.isNew()) {
        auto* button = row.add<Button>(ButtonImages{"#common2plist/cm_but_lanse_normal.png",
                                                    "#common2plist/cm_but_lanse_pressed.png",
                                                    "#common2plist/cm_but_lanse_pressed.png"},
                                       "", 24.f);
        button->size(PageButton.width, PageButton.height - 4)
            ->pos(PageView.width / 2, PageButton.height / 2)
            ->swallow(false)
            ->name("button");
        button->onTap({this, [this, &row] { selectPage(row.index()); }});
    }
    bool current = row.index() == _curIndex;
    row.child<Button>("button")
        ->text(_pages[std::size_t(row.index()) - 1].name)
        ->enabled(!current)
        ->labelColor(current ? Palette::COLOR_NEW_12 : PageColor)
        ->labelOutline({20, 50, 70, 255}, current ? 1.f : 0.f);
}

void ServerListModule::selectPage(int index) {
    // Set before the refresh, as fillPageButton compares each row with it.
    _curIndex = index;
    _pageList->refresh();
    const Page& page = _pages[std::size_t(index) - 1];
    if (page.pageId && page.serverList.empty()) {
        the<EventManager>().dispatchEvent(EventName::OPEN_WAITING_LAYRE, WaitingLayerEvent{std::string(Waiting), 8});
        the<SDKManager>().getServerPageInfo(
            page.segId, page.pageId,
            {this, [this, index](const std::vector<ServerRecord>& servers) { onPageListRsp(index, servers); }});
    }
    _serverList->reload();
}

void ServerListModule::onPageListRsp(int index, const std::vector<ServerRecord>& servers) {
    // The waiting layer is closed before the checks, so that it also goes away after an empty
    // answer. The name has to be the one it was opened with.
    the<EventManager>().dispatchEvent(EventName::CLOSE_WAITING_LAYER, WaitingLayerEvent{std::string(Waiting), 0});
    if (servers.empty() || !isLoaded()) return; // it is asked for again when it is chosen again
    Page& page = _pages[std::size_t(index) - 1];
    page.serverList = servers;
    if (index == _curIndex) _serverList->reload();
}

void ServerListModule::fillServers(ListRow& row) {
    // A row that is used again still holds the tiles of other servers.
    row.removeChildren();
    const std::vector<ServerRecord>& servers = _pages[std::size_t(_curIndex) - 1].serverList;
    for (std::size_t side = 0; side < 2; ++side) {
        // Rows count from 1 and places from 0: row 3 shows places 4 and 5. With five servers place
        // 5 doesn't exist, and the right half stays empty.
        std::size_t place = std::size_t(row.index() - 1) * 2 + side;
        if (place < servers.size())
            createServerItem(&row, servers[place])
                ->pos(Tile.width / 2 + float(side) * (Tile.width + 10), Tile.height / 2 + 2);
    }
}

Node* ServerListModule::createServerItem(Node* parent, const ServerRecord& server) {
    auto* tile = parent->add<Button>("image/cm_but_xuanfu_normal.png");
    // The tap keeps its own copy of the server, since the list it came from may be replaced while
    // the tile is there. Touches go on to the list, so that it can be dragged by its tiles.
    tile->size(Tile)->swallow(false)->onTap({this, [this, server] { onSelectClick(server); }});
    bool isNew = server.type == 0;
    tile->add<Sprite>(isNew ? "#common2plist/denglu_tongchang.png" : "#common2plist/denglu_baoman.png")
        ->pos(32, Tile.height / 2)
        ->grey(server.type >= Maintained);
    tile->add<Label>(server.name, 22.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(55, Tile.height / 2);
    if (isNew) tile->add<Sprite>("word/denglu_xinfu.png")->pos(Tile.width - 35, Tile.height / 2);
    // Handed back without a position, which the caller sets in its own parent.
    return tile;
}

void ServerListModule::onSelectClick(const ServerRecord& server) {
    // A test package may enter any server, whatever its type. Otherwise a maintained one shows its
    // own notice and higher types a common one, and the list stays open in both cases.
    if (!the<LoginManager>().isTestPackage()) {
        if (server.type == Maintained) {
            the<ModuleManager>().open(NetErrorData{.type = "showServerMaintain", .tips = server.tip_str});
            return;
        }
        if (server.type > Maintained) return the<TipsWordManager>().showKey("not_open_serve");
    }
    the<LoginManager>().selectServer(server);
    onClose();
}

} // namespace zk
