/*
 * Shows ten territories on a map and keeps what the server tells of them, over which one page on a
 * territory and one for the guess can open. Loading sets up the map with empty facts first and
 * then asks the server; the answer fills the territories' records and the map and guess pages are
 * redrawn from them. The last answer is kept whole, because the guess and the entry check read it
 * later. A notice about activity states replays that answer, as the guess also depends on whether
 * the war is running. Pairs of neighbouring numbers, 1 with 2 up to 9 with 10, meet each other.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/Boss.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/fight/TerritoryWarTime.h"
#include "module/common/item/MoneyBar.h"
#include "module/modules/CopyModule/GangBattle/GangBattlePages.h"
#include "module/util/Palette.h"
#include "protocol/CopyDef.h"
#include "protocol/Territory.h"
#include "state/battle/GangBattleManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "tables/Battle.h"

#include <algorithm>
#include <cstdlib>

namespace zk {

ZK_SPENDS(CGGuessWinGangReq, GCGuessWinGangRsp)

namespace {

constexpr int CopyId = CopyDef::Copy_ID_LIGEAN;
constexpr std::size_t ShownRewards = 2, DailyItems = 4;
// Both pop-ups hang on the same root, so the order decides which lies on top: the territory's page
// goes over the guess.
constexpr int InfoOrder = 100, GuessOrder = 20;
constexpr std::string_view Info = "GangBattleRoomInfoPage", Guess = "GangBattleGuessPage";

// Odd numbers pair upward and even ones downward: 3 gives 4 and 4 gives 3. Numbers start at 1, and
// as the last one, 10, is even, the partner stays within the ten.
int partnerOf(int number) { return number % 2 ? number + 1 : number - 1; }
// An id that doesn't start with a number parses as 0, so an empty id counts as nobody's too.
bool isGuild(const GangId& id) { return std::strtoull(id.c_str(), nullptr, 10) > 10; } // ids up to 10 are nobody's
// Used for the player's own guild and his guess, where empty and "0" both mean that there is none.
// It's narrower than isGuild: "5" is not none, yet is no guild either.
bool isNone(const GangId& id) { return id.empty() || id == "0"; }
// Looks up without inserting, so it works on const answers. The pointer leads into the map and is
// good only as long as that entry stays; null means no entry.
template <class Map> const typename Map::mapped_type* in(const Map& map, const typename Map::key_type& key) {
    auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// The war of the guilds over ten territories: who holds them, who meets whom, and the way into it.
class GangBattleModule : public UIModule {
public:
    bool checkCanOpen(const Data&) override {
        bool isOpen = the<FuncManager>().getFuncState(GangBattleManager::Function);
        if (!isOpen) tellKey("copy_new_huodongshangweikaiqi");
        return isOpen;
    }
    bool renewPage() override { return false; } // the whole screen opens anew

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GangBattleModule::onDataRsp, isRegister);
        registerCmd(&GangBattleModule::onGuessRsp, isRegister);
        registerCmd(&GangBattleModule::onActivities, isRegister);
    }
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override {
        _popups[0].dispose(), _popups[1].dispose();
        _pages.dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    struct Room {
        const LigeanceWelfareConfig* cfg = nullptr;
        // These texts stand on the map until an answer names a real holder.
        std::string gangName = L("copy_new_weibeizhanling"), playerName = L("SearchPop_wu");
        std::string color = Palette::COLOR_Q_6_STR;
    };

    static const LigeanceConfig& cfg() { return rowOrNone<LigeanceConfig>(); }
    // Without a player record the id is empty, which isNone takes as having no guild.
    static GangId ownId() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        return human ? human->getGangId() : "";
    }
    static bool runs() { return the<CopyManager>().getCopyActivityTime(CopyId) > 0; }
    // Takes a number from 1 to 10, as the array has no guard of its own. A territory without a
    // table row has an empty name, and the map page keeps its old text on an empty one.
    std::string nameOf(int room) const {
        const LigeanceWelfareConfig* cfg = _rooms[std::size_t(room) - 1].cfg;
        return cfg ? cfg->name1 : "";
    }

    void addBackground();
    GangBattleRoomsData roomsData();
    std::vector<GangBattleRoom> roomList() const;

    void onDataRsp(const GCGetLiegeanceDataRsp& answer);
    // Works out the next war's time anew, then runs the last answer through again to redraw the
    // pages. It passes a copy, since onDataRsp assigns its argument to _data and would otherwise
    // read from the object it writes to.
    void onActivities(const GCCopyActivityStateNotify&) {
        _openTime = nextTerritoryWar();
        onDataRsp(GCGetLiegeanceDataRsp(_data));
    }
    void onEnterClick();
    void onShowHelpClick() {
        the<ModuleManager>().open(CopyRuleData{.title = L("rule_lingdizhan"), .rule = L("rule_lingdizhanneirong")});
    }

    // ---- one territory
    PageHost& info() { return _popups[0]; }
    void onShowInfoClick(int room);
    std::vector<Reward> dailyItems(int room) const;

    // ---- the guess
    PageHost& guess() { return _popups[1]; }
    void onShowGuessClick();
    std::vector<GangBattleSide> sides() const;
    void onSupport(int rank);
    void onGuessRsp(const GCGuessWinGangRsp& answer);
    // When the guess isn't open, find yields no such page and nothing is drawn; opening it later
    // builds the list afresh from _data.
    void refreshGuess() {
        if (auto* page = dynamic_cast<GangBattleGuessPage*>(guess().find(Guess))) page->updateInfoList(sides());
    }

    // Territory n lies at index n - 1, here and in the lists handed to the pages.
    std::array<Room, Territories> _rooms;
    std::string _openTime;
    // The answer to a guess changes only guessGangId in it; the rest is replaced as a whole by
    // onDataRsp.
    GCGetLiegeanceDataRsp _data; // the last answer
    PageHost _popups[2];
};

// The records need their table rows before roomsData, which reads the names from them, and the map
// is shown before the request, so that the answer finds a page to update. Clearing _data and the
// records keeps holders and guesses of an earlier opening from showing.
void GangBattleModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = {};
    for (int room = 1; room <= Territories; ++room) {
        _rooms[std::size_t(room) - 1] = {};
        _rooms[std::size_t(room) - 1].cfg = require<LigeanceWelfareConfig>().find(room);
    }
    _openTime = nextTerritoryWar();
    addBackground();
    _pages.show("GangBattleRoomPage", _root.get(), roomsData());
    request(CGGetLiegeanceDataReq{});
}

void GangBattleModule::addBackground() {
    Size screen = the<Scene>().size();
    _root->add<Sprite>("image/xianmenglingdi_ditu.jpg")->fillScreen()->onTouch([](const TouchEvent&) { return true; });
    _root->add<Sprite>("word/xianmenglingdi_zi_xianmenglingdi.png")
        ->pos(-screen.width / 2 + 120, screen.height / 2 - 40)
        ->pin(0, 1);
    _root->add<Button>("#common2plist/cm_but_fanhui_normal.png")
        ->name("back")
        ->pos(screen.width / 2 - 50, screen.height / 2 - 42)
        ->pin(1, 1)
        ->onTap({this, &GangBattleModule::onClose});
    updateMoney(_root.get(), Point{0, screen.height / 2 - 36})->pin(.5f, 1);
}

std::vector<GangBattleRoom> GangBattleModule::roomList() const {
    std::vector<GangBattleRoom> rooms;
    for (const Room& room : _rooms) rooms.push_back({room.cfg ? room.cfg->name2 : "", room.gangName, room.color});
    return rooms;
}

GangBattleRoomsData GangBattleModule::roomsData() {
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(CopyId);
    std::vector<Reward> rewards = copy ? copy->rewardDescList : std::vector<Reward>();
    // Only ever shortens: with five rewards two stay, with one it stays one. Taking the smaller
    // number avoids padding the row with empty rewards.
    rewards.resize(std::min(rewards.size(), ShownRewards));
    // The three facts about his guild begin as the "none" text and are replaced only when an
    // answer holds something on them.
    return {.roomList = roomList(),
            .rewardItems = std::move(rewards),
            .time = _openTime,
            .curRoomName = L("SearchPop_wu"),
            .nextRivalName = L("SearchPop_wu"),
            .rivalName = L("SearchPop_wu"),
            .roomInfoFunc = {this, &GangBattleModule::onShowInfoClick},
            .showGuessFunc = {this, &GangBattleModule::onShowGuessClick},
            .showHelpFunc = {this, &GangBattleModule::onShowHelpClick},
            .showEnterFunc = {this, &GangBattleModule::onEnterClick}};
}

// A territory keeps its holder where the answer names no guild, and so do the facts about his own guild.
void GangBattleModule::onDataRsp(const GCGetLiegeanceDataRsp& answer) {
    _data = answer;
    GangBattleRoomsData shown;
    // Fetched with each answer and not kept, so a change of guild shows with the next one.
    GangId own = ownId();
    for (int room = 1; room <= Territories; ++room) {
        if (const auto* holder = in(answer.ligeanceToGangData, room)) {
            // The records are only overwritten by a real guild. An id such as "3" leaves the
            // previous holder's name, master and colour in place.
            if (isGuild(holder->gangId)) {
                Room& record = _rooms[std::size_t(room) - 1];
                record.gangName = holder->gangName, record.playerName = holder->masterName;
                record.color = L("copy_new_zhanlingxianmengming");
            }
            if (!isNone(own) && holder->gangId == own) shown.curRoomName = nameOf(room);
        }
        const auto* entrant = in(answer.ligeanceList, room);
        // With no guild of his own the comparison must not run: an own id of "0" would match a
        // slot whose id is "0" as well.
        if (!entrant || isNone(own) || entrant->gangId != own) continue;
        // With his guild in slot 3, the next fight shows the name of territory 4, and the rival is
        // the guild entered in slot 4. If that slot has no real guild, rivalName stays unset and
        // the map keeps its former text.
        int partner = partnerOf(room);
        shown.nextRivalName = nameOf(partner);
        if (const auto* rival = in(answer.ligeanceList, partner); rival && isGuild(rival->gangId))
            shown.rivalName = rival->gangName;
    }
    // Taken after the loop, so that it carries the holders just stored.
    shown.roomList = roomList();
    // Must be set on each update: the page writes the time unconditionally, and an unset one would
    // blank it.
    shown.time = _openTime;
    if (auto* page = dynamic_cast<GangBattleRoomPage*>(_pages.current())) page->updatePage(shown);
    refreshGuess();
}

// Each refusal has its own message, and the checks go from the general to the particular: the war
// must run, he must have a guild, and the guild must hold a slot in the last answer. Until an
// answer has come the list is empty, so the third check refuses.
void GangBattleModule::onEnterClick() {
    GangId own = ownId();
    if (!runs()) return tellKey("copy_tips_huodongweikaiqi");
    if (isNone(own)) return tellKey("copy_tips_xianmengchengyuanhuodong");
    if (std::ranges::none_of(_data.ligeanceList, [&](const auto& slot) { return slot.second.gangId == own; }))
        return tellKey("copy_tips_xianmengmeizige");
    // The order to enter goes out first; then both halls and this screen close, so that none of
    // them remains over the world.
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = CopyId});
    the<ModuleManager>().close("CopyHall");
    the<ModuleManager>().close(CopyHall2Data::key);
    closeSelf();
}

// ---- one territory

// Those of the highest chests.
std::vector<Reward> GangBattleModule::dailyItems(int room) const {
    std::vector<Reward> items;
    const LigeanceWelfareConfig* cfg = _rooms[std::size_t(room) - 1].cfg;
    if (!cfg) return items;
    for (auto chest = cfg->welfare.rbegin(); chest != cfg->welfare.rend(); ++chest)
        for (const Reward& item : chest->items)
            if (items.size() < DailyItems) items.push_back(item);
    return items;
}

void GangBattleModule::onShowInfoClick(int room) {
    // A second tap while the page is open does nothing, so pages don't pile up.
    if (info().find(Info)) return;
    const Room& record = _rooms[std::size_t(room) - 1];
    // The lower number of the pair, so the left name is the odd territory's whichever of the two
    // was tapped. For room 4 it is 3: index 2 is territory 3, and index 3, plain odd, is territory
    // 4.
    int odd = std::min(room, partnerOf(room));
    info().show(Info, _root.get(),
                GangBattleRoomInfoData{.title = L("copy_new_chengchimingcheng", nameOf(room), room),
                                       .gangName = record.gangName,
                                       .playerName = record.playerName,
                                       .gangName1 = _rooms[std::size_t(odd) - 1].gangName,
                                       .gangName2 = _rooms[std::size_t(odd)].gangName,
                                       .timeTxt = _openTime,
                                       .dailyItems = dailyItems(room),
                                       .scoreItems = cfg().showAwards,
                                       .closeFunc = {this, [this] { info().dispose(); }}});
    if (BasePage* page = info().current()) page->setLocalZOrder(InfoOrder);
}

// ---- the guess

// Before a war each guild can be backed, until he has backed one; afterwards the winners are marked.
std::vector<GangBattleSide> GangBattleModule::sides() const {
    // Guessing is open only while no winners are known and the war isn't running. Either one
    // closes it, so the buttons are already grey during the war, before there are winners to mark.
    bool isOpen = _data.ligeanceWinMap.empty() && !runs();
    std::vector<GangBattleSide> sides;
    for (int slot = 1; slot <= Territories; ++slot) {
        GangBattleSide& side = sides.emplace_back();
        // Filled for a slot without a guild as well, so the list has ten entries and rank matches
        // the position. Such a slot keeps its grey button and no sign.
        side.rank = slot, side.name = nameOf(slot), side.info = L("SearchPop_wu");
        const auto* entrant = in(_data.ligeanceList, slot);
        if (!entrant || !isGuild(entrant->gangId)) continue;
        side.info = L("copy_new_xianmengxinxizhanli", entrant->gangName, entrant->gangPower);
        // The three cases exclude each other. If he has backed guild 101, its slot gets the
        // "backed" sign and the others nothing, and all buttons stay grey; once winners are in,
        // the sign goes to the winning guilds instead.
        if (isOpen && isNone(_data.guessGangId)) side.btnGray = false;
        else if (isOpen && _data.guessGangId == entrant->gangId) side.statefile = "word/xianmenglingdi_zi_yizhichi.png";
        else if (!isOpen && _data.ligeanceWinMap.contains(entrant->gangId))
            side.statefile = "word/xianmenglingdi_zi_shengli.png";
    }
    return sides;
}

void GangBattleModule::onShowGuessClick() {
    if (guess().find(Guess)) return;
    guess().show(Guess, _root.get(),
                 GangBattleGuessData{.title = L("copy_new_lingdizhanjingcai"),
                                     .infoList = sides(),
                                     .winList = cfg().guessWinAwards,
                                     .participateList = cfg().guessFaildAwards,
                                     .supportFunc = {this, &GangBattleModule::onSupport},
                                     .guessHelpFunc = {this,
                                                       [] {
                                                           the<ModuleManager>().open(CopyRuleData{
                                                               .title = L("rule_lingdizhanjingcaibiaoti"),
                                                               .rule = L("rule_lingdizhanjingcaineirong")});
                                                       }},
                                     .closeFunc = {this, [this] { guess().dispose(); }}});
    if (BasePage* page = guess().current()) page->setLocalZOrder(GuessOrder);
}

// The page knows only slot numbers, so the slot is turned into the guild's id here. Nothing is
// marked yet: that waits for onGuessRsp.
void GangBattleModule::onSupport(int rank) {
    if (const auto* entrant = in(_data.ligeanceList, rank)) request(CGGuessWinGangReq{entrant->gangId});
}

void GangBattleModule::onGuessRsp(const GCGuessWinGangRsp& answer) {
    // Stored even when the page is closed, so that sides() shows the choice at the next opening.
    _data.guessGangId = answer.gangId;
    auto* page = dynamic_cast<GangBattleGuessPage*>(guess().find(Guess));
    // The answer names a guild while the page marks by slot, so the slot is searched for. The
    // isNone test keeps an answer of "0" from marking slots whose id is "0".
    for (const auto& [slot, entrant] : _data.ligeanceList)
        if (page && !isNone(answer.gangId) && entrant.gangId == answer.gangId) page->updateSupport(slot);
}

} // namespace
ZK_MODULE(GangBattleModule)
} // namespace zk
