/*
 * Draws the map with a button, name and holder for each territory, a box with the facts about the
 * player's guild, and a bar of rewards and buttons below. Loading builds all nodes and keeps
 * pointers to the labels that can change; updatePage then only rewrites their texts. It therefore
 * needs a loaded page, as the pointers are null before. Taps go out through the callbacks given at
 * loading, and callbacks in later data are ignored.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/CopyModule/GangBattle/GangBattlePages.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

namespace {

// Index n - 1 is the place of territory n from the middle of the root. The first five make the
// upper half of the map, the others the lower.
constexpr Point Spots[Territories] = {{120, 172}, {-80, 146}, {320, 146}, {-276, 108},  {516, 108},
                                      {120, -76}, {-80, -92}, {320, -92}, {-276, -112}, {516, -112}};
constexpr std::string_view Dark = "#common2plist/tongyong_tipsdiban.png";
constexpr Color Edge{20, 30, 38, 255};
constexpr Size Box{236, 336};
constexpr Point BoxPlace{-506, 28};
constexpr float BarHeight = 96, HolderWidth = 180;

// Used both when building and when updating, so a name is cut alike in both and fits the 180 wide
// strip behind it.
std::string shortened(std::string_view name) { return GameUtil::getStringByWidth(name, HolderWidth, 18); }

} // namespace

void GangBattleRoomPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<GangBattleRoomsData>();
    // Bounded by the list and by the ten places, since Spots and _rooms have no entry beyond them.
    // A shorter list leaves the remaining territories undrawn.
    for (int room = 1; room <= int(data.roomList.size()) && room <= Territories; ++room)
        addRoom(room, data.roomList[std::size_t(room) - 1], data.roomInfoFunc);
    addOwnGuild(data);
    addBar(data);
}

void GangBattleRoomPage::addRoom(int room, const GangBattleRoom& data, const Callback<void(int)>& onTap) {
    std::string number = std::to_string(room);
    auto* in = _root->add<Node>()->pos(Spots[room - 1]);
    in->add<Button>("image/xianmenglingdi_chengci" + number + ".png")
        ->name("territory" + number)
        ->onTap({this, [onTap, room] { onTap(room); }});
    in->add<Sprite9>(Dark, Size{104, 30})->pos(0, 68);
    auto* name = in->add<Label>(data.roomName, 20, COLOR_Q_9)->pos(0, 68);
    in->add<Sprite9>(Dark, Size{HolderWidth, 28})->pos(0, -80);
    auto* badge = in->add<Sprite>("image/xianmenglingdi_hao.png")->pos(0, -52);
    badge->add<Sprite>("word/xianmenglingdi_zi_" + number + ".png")->pos(badge->width() / 2, badge->height() / 2);
    auto* holder = in->add<RichText>(shortened(data.gangName), 18, COLOR_NEW_12)->outline(Edge);
    holder->anchor(.5f, .5f)->pos(0, -80);
    // Kept for updatePage; a null name there means that this territory was never drawn.
    _rooms[std::size_t(room) - 1] = {name, holder};
}

void GangBattleRoomPage::addOwnGuild(const GangBattleRoomsData& data) {
    auto* box = _root->add<Sprite9>(Dark, Box)->pos(BoxPlace);
    // Counts down from the box's top. With the steps below, the heading is at 310, the first
    // caption at 274 with its value at 248, and the time ends up at 68.
    float y = Box.height - 26;
    // Writes a centred line at y, moves y down by step for the next one and returns the label, so
    // that the caller can keep it.
    auto word = [&](std::string_view text, float size, Color color, float step) {
        auto* label = box->add<Label>(text, size, color)->pos(Box.width / 2, y);
        y -= step;
        return label;
    };
    word(L("copy_new_benbangxinxi"), 20, COLOR_Q_9, 36);
    // Draws a caption and its value below it, returning only the value's label. An absent value
    // makes an empty label and not none, because updatePage may fill it later.
    auto fact = [&](std::string_view key, const std::optional<std::string>& value) {
        word(L(key), 18, COLOR_9, 26);
        return word(value.value_or(""), 18, COLOR_NEW_12, 34);
    };
    _curRoom = fact("copy_new_dangqianlingdi", data.curRoomName);
    _nextRival = fact("copy_new_xiacizhengduo", data.nextRivalName);
    _rival = fact("copy_new_zhengduoxianmeng", data.rivalName);
    word(L("copy_new_xiacikaiqishijian"), 18, COLOR_9, 26);
    _time = word(data.time, 16, COLOR_NEW_10, 0);
}

void GangBattleRoomPage::addBar(const GangBattleRoomsData& data) {
    Size screen = the<Scene>().size();
    // Places the bar's middle half its height above the bottom edge: on a screen 640 high that is
    // -272, with the edge at -320.
    auto* bar = _root->add<Node>()->pos(0, (BarHeight - screen.height) / 2)->pin(.5f, 0);
    bar->add<Sprite9>("image/kuafu_ditiao.png", Size{screen.width * 1.3f, BarHeight});
    bar->add<Sprite>("word/xianmenglingdi_zi_zhanchangjiangli.png")->pos(-540, 0);
    float x = -470;
    for (const Reward& reward : data.rewardItems)
        bar->add<ItemCell>(reward)->setShowQualityEffect(true)->anchor(0, .5f)->pos(std::exchange(x, x + 92), 0);
    bar->add<Button>(UIUtil::HELP)->name("rule")->pos(90, 0)->onTap({this, [call = data.showHelpFunc](Button*) {
                                                                         call();
                                                                     }});
    bar->add<Button>(UIUtil::BLUE, L("copy_new_zuizhanjingcai"))
        ->size(170, 58)
        ->pos(220, 0)
        ->onTap({this, [call = data.showGuessFunc](Button*) { call(); }});
    bar->add<Button>(UIUtil::GREEN)
        ->face("word/xianmenglingdi_zi_jinruzhanchang.png")
        ->size(200, 62)
        ->pos(440, 0)
        ->onTap({this, [call = data.showEnterFunc](Button*) { call(); }});
}

// An empty room or guild name and an unset fact leave the old text. A fact that is set but empty
// does clear its label, and the time is written each time, so callers must supply it.
void GangBattleRoomPage::updatePage(const GangBattleRoomsData& data) {
    for (std::size_t i = 0; i < data.roomList.size() && i < _rooms.size(); ++i) {
        const GangBattleRoom& room = data.roomList[i];
        // The list at loading may have been shorter than this one; such a territory has no labels
        // to write to.
        if (!_rooms[i].name) continue;
        if (!room.roomName.empty()) _rooms[i].name->text(room.roomName);
        // The colour goes before the name only after the cut, so it neither counts towards the
        // width nor gets cut itself.
        if (!room.gangName.empty()) _rooms[i].holder->set(room.color + shortened(room.gangName));
    }
    _time->text(data.time);
    if (data.curRoomName) _curRoom->text(*data.curRoomName);
    if (data.nextRivalName) _nextRival->text(*data.nextRivalName);
    if (data.rivalName) _rival->text(*data.rivalName);
}

ZK_PAGE(GangBattleRoomPage)

} // namespace zk
