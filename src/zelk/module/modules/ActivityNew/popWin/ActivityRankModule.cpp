/*
 * Opens a window with the places of one ranking and the player's own rank below them. build
 * creates the frame with general captions; doLoad then takes the activity id from its data, adapts
 * the captions, copies the stored places and binds the list to them. It sends no request itself,
 * so it can show no more than the last stored answer.
 */
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/ActivityNew.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/activity/RankRow.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{620, 500}, Place{560, 57};
// Measured from the window's centre, the list runs from 164 - 22 = 142 down to -168, which leaves
// the line at -196 free for the own rank.
constexpr float ListHeight = 310, Head = 164;
// Counted from the left edge of a place; the heads add Left to them, while fillPlace passes them
// on as they are.
constexpr float RankX = 52, NameX = 240, ValueX = 450;

} // namespace

// The places of a ranking, as they were told last.
class ActivityRankModule : public UIModule {
protected:
    void build() override {
        _window = _root->add<Window>(Frame, "排行榜", WindowType::SecondLevel);
        _window->onClose({this, &ActivityRankModule::onClose});
        constexpr float Left = -Place.width / 2;
        _window->add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{Place.width, 34})->pos(0, Head);
        _window->add<Label>("排行", 18, COLOR_NEW_12)->pos(Left + RankX, Head);
        _window->add<Label>("角色", 18, COLOR_NEW_12)->pos(Left + NameX, Head);
        _value = _window->add<Label>("战力", 18, COLOR_NEW_12)->pos(Left + ValueX, Head);
        _list = _window->add<ListView>(Size{Place.width, ListHeight}, Place.height)->gap(2);
        _list->pos(0, Head - 22 - ListHeight / 2);
        _own = _window->add<Label>("", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left + 16, -196);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &ActivityRankModule::onClose});
        int id = loadData.as<ActivityRankData>().type;
        // Without a configuration the captions from build remain.
        if (const ActivityConfig* cfg = require<ActivityConfig>().find(id)) {
            _window->setTitle(cfg->name + "榜");
            _value->text(cfg->desckey);
        }
        const auto* known = the<OpenActivityManager>().data<GCRankActivityDataRsp>(id);
        // The places are copied, so an answer that comes in later doesn't change the rows under an
        // open window. With no answer the list is empty.
        _places = known ? known->rankList : std::vector<RankRow>();
        auto own = std::ranges::find(_places, the<RoleManager>().getPlayerId(), &RankRow::playerId);
        _own->text("我的排名:" + (own == _places.end() ? std::string("未上榜") : std::to_string(own->rank)));
        // Bound only after _places has been filled, since the row count is read from it.
        _list->rows({this, [this] { return int(_places.size()); }}, {this, &ActivityRankModule::fillPlace});
    }

private:
    void fillPlace(ListRow& row) {
        const RankRow& place = _places[std::size_t(row.index()) - 1];
        bool isMedal = row.index() <= 3;
        // The first three rows show their position in the list. Later ones show the told rank, but
        // at least 4, so that none repeats a medal: a fifth row told as rank 2 shows 4, one told
        // as 9 shows 9.
        fillRank(row, isMedal ? row.index() : std::max(place.rank, 4),
                 {{NameX, place.roleName}, {ValueX, std::to_string(place.number)}},
                 place.playerId == the<RoleManager>().getPlayerId(), Place);
    }

    Window* _window = nullptr;
    Label *_value = nullptr, *_own = nullptr;
    ListView* _list = nullptr;
    std::vector<RankRow> _places;
};
ZK_MODULE(ActivityRankModule)

} // namespace zk
