/*
 * Lists the bosses from the guild token table with their map and the time until they return, and
 * lets the player set off to one of them. Loading fills the rows from the table at once and asks
 * the server for the times in one request; the answer is merged into _backIn by monster id and the
 * rows are drawn again. Setting off closes this window and the guild's main window, either right
 * after the tap or when the player enters a world.
 */
#include "core/DateUtil.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/Gang.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/FieldBoss.h"
#include "state/item/BagManager.h"
#include "state/people/GangManager.h"

namespace zk {

using namespace Palette;

namespace {

// The item whose count in the bag is shown below the list.
constexpr ItemId Fragment = 0x20020063;
constexpr Size Frame{700, 455}, List{670, 250}, Row{670, 61};
// Middles of the columns, measured from the left edge of a row; the heads above the list use them
// too.
constexpr float Columns[] = {92, 260, 420, 584}; // boss, map, time, the way

} // namespace

// Where the pieces of the token fall that founds a guild.
class GangTokenModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangTokenModule::onGCGetSceneNewBossInfoRsp, isRegister);
        // Covers the way to a boss on another map, where the windows close on arrival and not at
        // the tap.
        addEvent(EventName::MAP_ENTER_WORLD, &GangTokenModule::makeRoom, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = addWindow(Frame, "令牌获得");
        constexpr std::string_view Heads[] = {"Boss名称", "刷新地图", "刷新时间", "操作"};
        // The window places its children from its middle, a row from its left edge, so half the
        // list's width is taken off: the first head stands at 92 - 335 = -243.
        for (std::size_t i = 0; i < std::size(Heads); ++i)
            window->add<Label>(Heads[i], 20, COLOR_NEW_6)->pos(Columns[i] - List.width / 2, 148);
        _list = window->add<ListView>(List, Row.height)->gap(4)->anchor(.5f, 1)->pos(0, 128);
        _list->rows({this, [this] { return int(_bosses.size()); }}, {this, &GangTokenModule::fillRow});

        auto addFact = [&](float x, float y, std::string_view head, const std::string& text) {
            // The value starts 8 beyond the measured width of its caption, so captions of
            // different length need no positions of their own.
            auto* caption = window->add<Label>(head, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(x, y);
            window->add<Label>(text, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(x + caption->width() + 8, y);
        };
        addFact(-320, -152, "合成需求:", "10个");
        addFact(-60, -152, "拥有令牌碎片数量:", std::to_string(the<BagManager>().getItemCount(Fragment)) + "个");
        addFact(-320, -186, "说明:", "合成界面可合成仙盟令牌");

        _bosses = the<GangManager>().getBossTokenCfg();
        // The rows appear before the times are known. A boss without a time counts as back until
        // the answer says otherwise.
        _list->reload();
        CGGetSceneNewBossInfoReq ask;
        // One request names the map of every listed boss, in the order of the table.
        for (const GangTokenConfig* boss : _bosses) ask.sceneList.push_back(boss->copyId);
        request(ask);
    }

private:
    void fillRow(ListRow& row) {
        const GangTokenConfig& boss = *_bosses[std::size_t(row.index()) - 1];
        auto found = _backIn.find(boss.monsterId);
        // Milliseconds become seconds: 90000 gives 90. A boss that has no entry gets 0, which is
        // shown like one that is already back.
        double backIn = found == _backIn.end() ? 0 : double(found->second) / 1000;
        float middle = Row.height / 2;
        row.removeChildren();
        row.add<Sprite9>("#common2plist/cm_but_yeqianxiao_normal.png", Row)->anchor(0, 0);
        row.add<Label>(boss.bossName, 20, COLOR_NEW_5)->pos(Columns[0], middle);
        row.add<Label>(boss.bossPos, 20, COLOR_NEW_5)->pos(Columns[1], middle);
        // Text and colour follow the same test: a time above 0 is shown as a countdown text in the
        // colour of quality 6, else the word for "back" in that of quality 3.
        row.add<Label>(backIn > 0 ? DateUtil::getTimeStr3(backIn) : "已刷新", 20,
                       GameUtil::getQualityRGB(backIn > 0 ? 6 : 3, 2))
            ->pos(Columns[2], middle);
        // The ids are copied into the handler, as the row may be filled with another boss before
        // the tap.
        row.add<Button>(UIUtil::YELLOW, "前往", 18)
            ->size(84, 35)
            ->pos(Columns[3], middle)
            ->onTap({this, [this, copyId = boss.copyId, monsterId = boss.monsterId] {
                         // Setting off can itself close this window by way of the world event, so
                         // isLoaded is asked before closing it here.
                         if (goToBoss(copyId, monsterId) && isLoaded()) makeRoom(); // he was there, and walks
                     }});
    }

    // The guild's window would hide the boss that he goes to. He may have been asked first.
    void makeRoom() {
        the<ModuleManager>().close(GangMainData::key);
        onClose();
    }

    void onGCGetSceneNewBossInfoRsp(const GCGetSceneNewBossInfoRsp& answer) {
        // Only the monsters in this answer are overwritten; the others keep the time they had.
        for (const auto& [monsterId, time] : answer.bossList) _backIn[monsterId] = time;
        _list->refresh();
    }

    // Points at rows of the configuration, which are not freed here. A list row with index n
    // belongs to element n - 1.
    std::vector<GangTokenConfig*> _bosses;
    // Time until the return by monster id, as last told by the server; it doesn't count down by
    // itself.
    std::map<std::uint32_t, int> _backIn; // milliseconds
    ListView* _list = nullptr;
};
ZK_MODULE(GangTokenModule)

} // namespace zk
