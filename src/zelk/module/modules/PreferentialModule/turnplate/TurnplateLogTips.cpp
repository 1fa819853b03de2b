/*
 * A window with two tabs lists prizes won on the wheel, those of the whole server and those of the
 * player. Both logs are turned into the same kind of line by showLog and add, and fillLine draws a
 * line when the list asks for it. The manager must already hold the logs, as nothing is requested
 * from the server here.
 */
#include "base/Format.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NpcTips.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "state/activity/TurnplateManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{470, 420}, Lines{400, 390};
constexpr float LineHeight = 30;
constexpr int Most = 20;

// Ranks 1 to 3 have names; 0 or 4 gives an empty text, which add takes as a sign to show the
// item's name instead.
std::string rankName(std::int64_t rank) {
    constexpr std::string_view Names[] = {"一等奖", "二等奖", "三等奖"};
    return rank >= 1 && rank <= 3 ? std::string(Names[rank - 1]) : "";
}

} // namespace

// What the lucky wheel has given: to everybody, and to the player himself.
class TurnplateLogTips : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(Frame, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
        window->onClose({this, &TurnplateLogTips::onClose});
        _list = window->add<ListView>(Lines, LineHeight)->pos(-14, 0);
        _nobody = window->add<NpcTips>("暂无中奖记录", NpcTipsOptions{.scale = .8f});
        _tabs = _root->add<TabColumn>(std::vector<std::string>{"全服记录", "个人记录"}, Size{50, 130},
                                      Callback<void(int)>{this, &TurnplateLogTips::showLog});
        _tabs->pos(Frame.width / 2 + 26, Frame.height / 2 - 50);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &TurnplateLogTips::onClose});
        showLog(1);
    }

private:
    // An empty prize is filled in by add, and a time of 0 means that none is shown.
    struct Line {
        std::string name, prize;
        ItemId itemId = 0;
        std::int64_t time = 0;
    };

    void showLog(int log) {
        auto& wheel = the<TurnplateManager>();
        _tabs->select(log);
        _lines.clear();
        if (log == 1) {
            for (const TurnPlateWin& won : wheel.getAllItemSaveList()) {
                // A win whose slot is unknown or has no prize is left out, since the first prize
                // is read below.
                const TurnplateConfig* slot = wheel.getItemIdBuyKey(won.prizeIndex);
                if (!slot || slot->prize.empty()) continue;
                // Rank 2 with 500 gives "二等奖500元宝". It is used just for wins with money; the line
                // still carries the slot's first item for its colour and its tips.
                std::string gold = rankName(slot->prizeRank) + std::to_string(won.money) + "元宝";
                add({won.roleName, won.money > 0 ? gold : "", slot->prize[0].itemId}, slot->prize[0].count);
            }
        } else {
            // The player's own wins carry no name, so it comes from his record, or stays empty
            // without one.
            const PlayerRecord* own = the<RoleManager>().getHumanData();
            for (const TurnPlateOwnWin& won : wheel.getSelfItemSaveList())
                add({own ? own->getRoleName() : "", rankName(won.rank), won.itemId, won.time}, won.count);
        }
        // Keeps the first 20 in the manager's order; shorter lists are left as they are.
        if (_lines.size() > Most) _lines.resize(Most);
        _nobody->visible(_lines.empty());
        _list->rows({this, [this] { return int(_lines.size()); }}, {this, &TurnplateLogTips::fillLine});
    }
    // Lines whose item has no config are dropped. Without a prize text, 5 of an item become its
    // name followed by "*5".
    void add(Line line, std::int64_t count) {
        const ItemConfig* item = the<BagManager>().getCfg(line.itemId);
        if (!item) return;
        if (line.prize.empty()) line.prize = item->name + "*" + std::to_string(count);
        _lines.push_back(std::move(line));
    }

    void fillLine(ListRow& row) {
        const Line& line = _lines[std::size_t(row.index()) - 1];
        const ItemConfig* item = the<BagManager>().getCfg(line.itemId);
        row.removeChildren();
        // The colour codes inside the text set the winner's name apart from the word after it.
        auto* name = row.add<RichText>("#0b8109" + line.name + "#25180c获得", 18);
        name->anchor(0, .5f)->pos(8, LineHeight / 2);
        auto* prize = row.add<Label>(line.prize, 18, GameUtil::getQualityRGB(item ? item->quality : 1, 2))->underline();
        prize->anchor(0, .5f)->pos(name->x() + name->width() + 4, LineHeight / 2);
        // The id is copied, as the line it comes from is gone once the other log is shown.
        prize->onTap({this, [id = line.itemId](Node*) { GameUtil::clickItemDataHandler(new ItemData(id)); }});
        if (line.time <= 0) return;
        // Times line up at 290 unless the prize is too long: one that ends at 300 moves its time
        // to 308.
        float x = std::max(290.f, prize->x() + prize->width() + 8);
        row.add<RichText>(GameUtil::timeFormat("#3d4f5a%m/%d %H:%M", double(line.time)), 16)
            ->anchor(0, .5f)
            ->pos(x, LineHeight / 2);
    }

    ListView* _list = nullptr;
    NpcTips* _nobody = nullptr;
    TabColumn* _tabs = nullptr;
    std::vector<Line> _lines;
};
ZK_MODULE(TurnplateLogTips)

} // namespace zk
