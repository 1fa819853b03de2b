/*
 * Shows a grid of emojis in one of two layouts and reports the chosen one by an event, then closes
 * itself. doLoad picks the layout and collects the ids the player may use. The list then asks fill
 * to draw each row, and choose answers a tap; both find the emoji by its position in _emojis, so
 * that order must not change while the list is shown. Moving emojis are kept aside so that
 * unloading can dispose of them.
 */
#include "core/Tables.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Chat.h"
#include "loaddata/Chat.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "state/shop/VipManager.h"
#include "tables/Chat.h"

namespace zk {
namespace {

struct Mode {
    Size window, cell;
};
// Indexed by _where: the first is the large window with still pictures, the second the small one
// with moving ones.
constexpr Mode Modes[] = {{{436, 240}, {80, 66}}, {{230, 140}, {55, 50}}};
constexpr Rect Corners{50, 46, 1, 1};
constexpr Point Inside{25, 21};
constexpr float Frame = 30; // that the view is smaller than the window
constexpr std::uint32_t Faces = 0x94200001;

} // namespace

// The player chooses an emoji: a still one for what he writes, or a moving one for all around him.
class EmojiModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto data = loadData.as<EmojiData>();
        // The comparison leaves only 0 or 1, so any other value in the load data falls back to the
        // first layout and the index stays in range.
        _where = data.where == 1;
        const Mode& mode = Modes[_where];
        _emojis.clear();
        int vip = the<VipManager>().getVipLevel();
        // Takes the emojis of this layout whose VIP level the player has reached; a level equal to
        // his own is enough.
        for (const auto& [key, emoji] : require<EmojiConfig>())
            if (emoji.vipLevel <= vip && emoji.where == _where) _emojis.push_back(int(key.number));

        Size screen = the<Scene>().size();
        Point corner = _where ? Point{screen.width / 2 - 220, screen.height / 2 - 230} : Point{data.posx, data.posy};
        // With the root at the origin and unscaled, the positions below are plain screen
        // coordinates.
        _root->scale(1)->pos(0, 0)->pin(0, 0);
        // Lies behind the window and closes the module when a touch beside it ends.
        _root->add<Node>()->size(screen)->fillScreen()->onTouch({this, [this](const TouchEvent& event) {
                                                                     if (event.phase == TouchEvent::Ended) close();
                                                                 }});
        auto* window = _root->add<Sprite9>("#main2plist/liaotian_biaoqingditu.png", mode.window, Corners);
        // The empty handler takes the touches on the window itself, which could otherwise reach
        // the node behind and close it.
        window->anchor(0, 0)->pos(corner)->onTouch({this, [] {}});
        Size view{mode.window.width - Frame, mode.window.height - Frame};
        auto* list = window->add<ListView>(view, mode.cell.height)->anchor(0, 0)->pos(Inside.x - 10, Inside.y - 6);
        // As many whole cells as fit: 406 / 80 gives 5 columns in the large window, 200 / 55 gives
        // 3 in the small one.
        list->columns(int(view.width / mode.cell.width));
        list->rows({this, [this] { return int(_emojis.size()); }}, {this, &EmojiModule::fill});
        list->onRowTap({this, &EmojiModule::choose});
    }

    void doUnLoad(const Data& loadData) override {
        for (const Ref<MoviePlayer>& movie : std::exchange(_movies, {})) movie->dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    void fill(ListRow& row) {
        // Rows count from 1 and the vector from 0, so row 1 shows the first id.
        int id = _emojis[std::size_t(row.index() - 1)];
        // The id was collected from this same table in doLoad, so the entry is taken to exist and
        // the result of find is not tested.
        const EmojiConfig& emoji = *require<EmojiConfig>().find(id);
        row.removeChildren();
        row.name(std::to_string(id));
        Point middle{row.width() / 2, row.height() / 2};
        if (_where == 0) {
            row.add<Sprite>("#emoji2plist/" + emoji.file)->pos(middle);
            return;
        }
        auto* cell = row.add<Sprite9>("#main2plist/zhujiemian_biaoqingkuang.png", Size{50, 50})->pos(middle);
        // For a moving emoji the file field holds the number of an action within one shared movie,
        // not the name of a picture. The movie is kept in _movies because doUnLoad has to dispose
        // of it.
        _movies.push_back(ZelkUtil::playMovie({.movieName = Faces,
                                               .parent = cell,
                                               .x = 25,
                                               .y = 5,
                                               .action = std::atoi(emoji.file.c_str()),
                                               .loopTime = -1,
                                               .scaleX = .5f,
                                               .scaleY = .5f}));
    }

    void choose(ListRow& row, Point) {
        // The event carries _where, by which listeners tell the two uses apart; the bar of the
        // main screen answers only to 1.
        the<EventManager>().dispatchEvent(EventName::CHAT_SELECT_EMOJI_EVENT,
                                          SelectEmojiEvent{_where, _emojis[std::size_t(row.index() - 1)]});
        close();
    }

    void close() { the<ModuleManager>().close(_moduleName); }

    int _where = 0;
    std::vector<int> _emojis;
    std::vector<Ref<MoviePlayer>> _movies;
};
ZK_MODULE(EmojiModule)

} // namespace zk
