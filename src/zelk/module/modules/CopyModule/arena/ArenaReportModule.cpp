/*
 * Reads the stored fight reports of the current player from the device once at load, splits them
 * into text and opponent id, and lists them in a window. The list asks for its row count and fills
 * rows from the same vector that the parser has filled, so parsing comes first in the load. A tap
 * looks up the id in that vector and, if there is one, sends an event asking for that player's
 * menu.
 */
#include "core/Language.h"
#include "engine/DeviceStore.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NpcTips.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

namespace zk {

static constexpr Size List{640, 380}, Row{640, 56};

// The latest fights in the arena, as the device has kept them. A tap on the left half shows who the other one was.
class ArenaReportModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &ArenaReportModule::onClose});
        auto* window = _root->add<Window>(Size{700, 490}, "arena_zhanbao", WindowType::SecondLevel);
        window->onClose({this, &ArenaReportModule::onClose});
        readReports();
        auto* list = window->add<ListView>(List, Row.height);
        list->anchor(.5f, .5f)->pos(0, -20);
        list->rows({this, [this] { return int(_reports.size()); }}, {this, &ArenaReportModule::fillRow});
        list->onRowTap({this, &ArenaReportModule::onRow});
        if (_reports.empty()) window->add<NpcTips>(L("arena_no_report"), NpcTipsOptions{.scale = .8f})->pos(0, -20);
    }

private:
    struct Report {
        std::string text;
        PlayerId playerId;
    };

    // One string holds all fights: "url" ends a fight and "http" parts its text from the
    // opponent's id. "Ahttp7urlB" gives {A, 7} and then {B, no id}.
    void readReports() {
        constexpr std::string_view Next = "url", Opponent = "http";
        _reports.clear();
        std::string all = the<DeviceStore>().getStringForKey(the<RoleManager>().getPlayerId() + "arenaReport");
        for (std::size_t from = 0; from < all.size();) {
            // For the last piece find gives npos, which min cuts to the length. The step past the
            // separator then lands beyond the end and stops the loop.
            std::size_t end = std::min(all.find(Next, from), all.size());
            std::string piece = all.substr(from, end - from);
            std::size_t id = piece.find(Opponent);
            if (id == std::string::npos) _reports.push_back({piece, {}});
            else _reports.push_back({piece.substr(0, id), piece.substr(id + Opponent.size())});
            from = end + Next.size();
        }
    }
    void fillRow(ListRow& row) {
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, Row.height - 6})->anchor(0, 0);
        row.add<RichText>(_reports[std::size_t(row.index() - 1)].text, 20, Palette::COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(16, 25);
    }
    void onRow(ListRow& row, Point at) {
        // Rows count from 1, the vector from 0. An entry without an id has nobody to show, so its
        // tap does nothing.
        const PlayerId& playerId = _reports[std::size_t(row.index() - 1)].playerId;
        if (playerId.empty() || _root->fromScreen(at).x > 0) return;
        the<EventManager>().dispatchEvent(EventName::ROLE_SHOW_PLAYER_MENU, PlayerMenuEvent{.playerId = playerId});
    }

    std::vector<Report> _reports;
};
ZK_MODULE(ArenaReportModule)

} // namespace zk
