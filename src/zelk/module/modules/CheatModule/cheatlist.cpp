/*
 * Builds the console's list of ready-made actions, which send requests, feed sample messages to
 * the client, open screens with sample data, or print its state. Small builder functions wrap each
 * kind into a CheatPreset, and the helpers between them hold the longer actions. Nothing runs
 * while the list is made, except that data given by value is built then; data made inside a lambda
 * is built at the tap. Actions that ask something of the server go through CheatCommands::mayAsk
 * first.
 */
#include "module/modules/CheatModule/cheatlist.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "device/SDKManager.h"
#include "engine/Movie.h"
#include "engine/Scene.h"
#include "events/Main.h"
#include "events/World.h"
#include "loaddata/Arena.h"
#include "loaddata/Battle.h"
#include "loaddata/Boss.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Escort.h"
#include "loaddata/Guide.h"
#include "loaddata/Main.h"
#include "loaddata/Shop.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/common/fight/FightParts.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CheatModule/CheatCommands.h"
#include "module/modules/CheatModule/ScreenList.h"
#include "module/util/GameUtil.h"
#include "protocol/Battlefield.h"
#include "protocol/Boss.h"
#include "protocol/Copy.h"
#include "protocol/CopyRoom.h"
#include "protocol/Duel.h"
#include "protocol/Friend.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/Tower.h"
#include "state/copy/CopyManager.h"
#include "state/copy/EscortManager.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"
#include "state/task/GuideManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"
#include "tables/Task.h"
#include "tables/Text.h"

#include <fstream>
#include <set>

namespace zk {
namespace {

// FirstTask is the id from which writeMainTasks starts; MainTask is not an id but the value of a
// task's type that it follows.
constexpr int FirstTask = 10002, MainTask = 1;
const PlayerId Somebody = "234343243243";
const std::vector<Reward> Rewards{{537329665, 1, 1}, {2695888897, 1, 1}, {2685403137, 1, 1}};

// The entries call this inside their lambdas, so each tap draws the name again.
std::string sampleName() { return "试剑人" + std::to_string(randomInt(0, 10)); }

DuelFighter sampleFighter() {
    return {.playerId = Somebody,
            .roleName = sampleName(),
            .level = 10,
            .power = 13434,
            .score = 13434,
            .battleCount = 123,
            .maxHp = 100};
}

// ---- what an entry does

template <class Message> CheatPreset asks(std::string_view label, Message message) {
    // The message is built once, with the list, and copied into the action. mayAsk is consulted at
    // the tap, so a change of its answer takes effect without a new list.
    return {std::string(label), [message] {
                if (CheatCommands::mayAsk()) the<MsgManager>().request(message);
            }};
}
template <class Make> CheatPreset says(std::string_view label, Make make) { // makes the message anew each time
    // Hands the message to the client's own dispatcher as if it had arrived, so the handlers can
    // be tried without a server's answer and mayAsk isn't needed. The screen stays empty and
    // isMessage is set.
    return {std::string(label), [make] { the<MsgManager>().dispatchMsg(make()); }, {}, true};
}
// Built afresh, unless it only opens.
CheatPreset shows(std::string_view label, std::string_view key, std::function<Data()> data = {}, bool afresh = true) {
    // Both the action and the preset's screen keep the key as a view, so its text must outlive the
    // list, as literals and the static keys of load data do. Never pass a key from a temporary
    // string.
    return {std::string(label),
            [key, data, afresh] {
                if (afresh) the<ModuleManager>().close(key);
                // Without a maker the screen gets an empty Data. With one, it runs at the tap,
                // after the close.
                the<ModuleManager>().openOrTell(key, data ? data() : Data());
            },
            key};
}
template <class LoadData>
requires requires { LoadData::key; }
// The constraint keeps this overload to types that carry their own key. Without it a literal such
// as "Dead" would match here better than the overload above, since that one needs a conversion to
// string_view.
CheatPreset shows(std::string_view label, LoadData data, bool afresh = true) {
    // The value is fixed when the list is built and each tap wraps a copy of it. Use the overload
    // with a maker for data that must be fresh, such as a random name or an npc id.
    return shows(
        label, LoadData::key, [data] { return Data(data); }, afresh);
}
// Takes a plain function pointer, so a lambda passed here can't capture anything.
CheatPreset does(std::string_view label, void (*action)()) { return {std::string(label), action}; }
template <class Make> CheatPreset writes(std::string_view label, Make make) {
    // The text is made at the tap, so it shows the state of that moment.
    return {std::string(label), [make] { print(make()); }};
}

// For load data that is a message as well.
template <class LoadData> LoadData filled(void (*fill)(LoadData&)) {
    // The caller names LoadData explicitly, which lets a generic lambda convert to this pointer.
    // Fields that fill leaves alone keep their defaults, so an entry needs to set only what it
    // wants to show.
    LoadData data;
    fill(data);
    return data;
}

// The figures are samples but the callbacks are real: otherClick opens the shop with openPage 4
// and closeFunc leaves the current copy. It is called from a lambda in the list, so the text from
// L is looked up at the tap.
CopyOverData copyOver() {
    CopyOverData data{.funcName = "createPanel6", .stateName = "word/juezhanhuashan_zi_zhanchangjiesuan.png"};
    data.leftTime = 10;
    data.rightClick = CopyOverData::Click{.img = "word/fubentongguan_zi_queding.png"};
    data.otherClick = CopyOverData::Click{.txt = L("copy_new_lilianduihuan"),
                                          .func = [] { the<ModuleManager>().openOrTell(ShopData{.openPage = 4}); }};
    data.closeFunc = [] { the<CopyManager>().leave(); };
    return data;
}

// ---- tools

// The main tasks in the order in which they lead on, as a table file.
void writeMainTasks() {
    // Walks the tasks depth first with open as a stack, so one branch is followed to its end
    // before the next begins. The first task is taken whatever its type.
    std::vector<int> order, open{FirstTask};
    std::set<int> seen;
    while (!open.empty()) {
        int id = open.back();
        open.pop_back();
        const TaskInfoConfig* task = require<TaskInfoConfig>().find(id);
        // A task reached by two ways keeps its first place, and a circle of tasks ends here
        // instead of looping forever. An id without a row is skipped.
        if (!task || !seen.insert(id).second) continue;
        order.push_back(id);
        // Pushed in reverse because the stack gives back the last one first: for followers A and
        // B, B is pushed before A, so A and all that it leads to come out before B. Followers of
        // another type are left out, together with whatever only they lead to.
        for (auto next = task->nextTask.rbegin(); next != task->nextTask.rend(); ++next)
            if (rowOrNone<TaskInfoConfig>(*next).type == MainTask) open.push_back(*next);
    }
    // The relative path puts the file in the working directory, and opening it this way replaces
    // an earlier one.
    std::ofstream file("maintask");
    if (!file) return print("maintask can't be written");
    file << "local t = {}\n";
    // The written table maps a task's id to its place counted from 1, so the first line is
    // t[10002] = 1.
    for (std::size_t i = 0; i < order.size(); ++i) file << "t[" << order[i] << "] = " << i + 1 << "\n";
    file << "return t\n";
}

// A guide that a task starts must not wait for another task.
void checkTasksAndGuides() {
    // Goes from each task to the guides it starts, then through every step of a guide to its
    // operations. Ids without a row are reported along the way, and the check goes on with the
    // next.
    for (const auto& [taskId, task] : require<TaskInfoConfig>())
        for (int guideId : task.guideId) {
            const GuideConfig* guide = require<GuideConfig>().find(guideId);
            if (!guide) print("找不到引导配置 id:" + std::to_string(guideId));
            if (!guide) continue;
            for (const std::vector<int>& step : guide->operate)
                for (int id : step) {
                    const OperateConfig* operation = require<OperateConfig>().find(id);
                    if (!operation) print("找不到引导operate配置,id:" + std::to_string(id));
                    // Only an operation whose second func word is "TaskState" depends on a task;
                    // the size is tested before that word is read. For task 5, an operation with
                    // taskId 5 passes and one with taskId 6 is reported. A missing operation must
                    // be caught first, as the later tests dereference it.
                    if (!operation || operation->object.func.size() < 2 || operation->object.func[1] != "TaskState" ||
                        operation->object.taskId == taskId.number)
                        continue;
                    print("任务开启的引导和引导需求的任务不对应,可能会出现断引导情况");
                    print("引导所在的任务idtaskId:" + std::to_string(taskId.number) + "\n\n引导Id" +
                          std::to_string(guideId) + " operateId" + std::to_string(id));
                    print("operate = " + Notation::written(*operation));
                }
        }
}

void showInfoPage() {
    Node* layer = the<LayerManager>().getLayer(LAYER::PLOT_LAYER);
    // The fixed name makes a repeated tap replace the page instead of stacking another on it.
    layer->removeChild("infoPage");
    Node* place = layer->add<Node>()->name("infoPage")->pos(the<Scene>().centre());
    place->add<HurtRanks>(260.f, 120.f, HurtRanks::Heads{"排名", "玩家", "伤害"})
        ->set({{.rank = 1, .name = "99", .hurt = "12"}, {.rank = 2, .name = "8", .hurt = "88"}});
}

void floodChat() {
    // Asked once, before the caller is added; the scheduled calls don't ask again.
    if (!CheatCommands::mayAsk()) return;
    // These are real messages to the world channel, not samples. The place is read anew at each
    // call, and a call that finds none sends nothing.
    auto say = [] {
        if (std::string place = the<ChatManager>().ownPlace(); !place.empty())
            the<ChatManager>().sendWordMsg({.channel = ENUM::CHAT_CHANNEL::WORLD, .message = place});
    };
    the<SchedulerCaller>().addCaller("dddddddddddd_update_chat", {&the<ChatManager>(), say}, 300, .1);
}

std::string playingMovies() {
    std::string all = "movies:";
    // A lambda can't name itself, so it receives itself as self in order to recurse. Returning
    // void explicitly is needed because the recursive call comes before a return type could be
    // deduced.
    auto visit = [&all](auto& self, Node* node) -> void {
        // The cast gives null for nodes that aren't movies. Children are visited either way, so a
        // movie below a stopped one is still found.
        if (auto* movie = dynamic_cast<Movie*>(node); movie && movie->isPlaying())
            all += " " + movie->movieName().digits();
        for (const Ref<Node>& child : node->children()) self(self, child.get());
    };
    visit(visit, the<Scene>().root());
    return all;
}

std::string worldObjects() {
    std::string all;
    // Prints the map's key beside the id that the object itself reports, so a difference between
    // the two can be seen.
    for (const auto& [id, obj] : the<WorldManager>().getQuarnel().getObjs())
        all += "objid " + id + " " + obj->getObjId() + " " + std::to_string(obj->getObjType()) + "\n";
    return all;
}

std::string calendar() {
    std::string days;
    // Starts at the current game time and steps by the 86400 seconds of a day, so day 2 is 172800
    // seconds from now.
    for (int day = 0; day < 7; ++day)
        days += Date(std::int64_t(GameUtil::getTimerS()) + day * 86400).format("%Y-%m-%d %H:%M:%S %w %j %Z\n");
    return days;
}

std::string guides() {
    std::string done;
    // Asks about every guide in the table, so a done guide that has no row there doesn't show up
    // in the second line.
    for (const auto& [id, cfg] : require<GuideConfig>())
        if (the<GuideManager>().isGuideDone(int(id.number))) done += " " + std::to_string(id.number);
    return "guideMap " + Notation::written(the<GuideManager>().getGuideMap()) + "\ndoneMap" + done;
}

const RoleRecord& role() {
    // The fallback is static because a reference to it is returned. It lets the role be printed
    // while there is no human data.
    static const RoleRecord none;
    const PlayerRecord* player = the<RoleManager>().getHumanData();
    return player ? player->role : none;
}

} // namespace

std::vector<CheatPreset> cheatlist() {
    // Entries written with says, asks, does, writes or shows fill in the preset's fields by
    // themselves; one that combines several steps is written out in braces.
    return {
        asks("请求准备地图信息", CGGet2v4InfoReq{}),
        asks("请求积分排行榜", CGGet2v4RankReq{}),
        asks("请求比赛地图信息", CGGet2v4GameInfoReq{}),
        says("#00ff0f 2V4匹配成功通知 msg",
             [] {
                 GC2v4MatchNotify found;
                 // The loop counts give the two sides of the match their sizes, two fighters
                 // against four.
                 for (int i = 0; i < 2; ++i) found.team2.push_back(sampleFighter());
                 for (int i = 0; i < 4; ++i) found.team4.push_back(sampleFighter());
                 return found;
             }),
        says("#00ff0f 2V4匹配失败通知 msg", [] { return GC2v4MatchFailedNotify{30}; }),
        says("#00ff0f 单场挑战结束返回 msg",
             [] {
                 return GC2v4ResultNotify{.result = 1,
                                          .rank = 2,
                                          .score = 12221,
                                          .changeScore = 40,
                                          .count = 323,
                                          .time = 49,
                                          .award = Rewards};
             }),
        says("#00ff0f 2v4结算奖励 msg",
             [] {
                 // The same message as in the entry before, but changeScore keeps its default, so
                 // both forms of the result can be tried.
                 return GC2v4ResultNotify{
                     .result = 1, .rank = 2, .score = 12221, .count = 33, .time = 49, .award = Rewards};
             }),
        says("#00ff0f 2v4第一名玩家更新 msg", [] { return GCUpdate2v4RankNotify{sampleFighter()}; }),
        says("#00ff0f 2v4战斗信息更新 msg",
             [] {
                 return GCUpdate2v4GameInfoNotify{Somebody, Somebody, randomInt(1, 5), randomInt(1, 5)};
             }),
        says("#00ff0f 2v4更新玩家血条 msg",
             [] {
                 return GCPlayerAttrBroadcast{Somebody, {{RoleProp::hp, randomInt(1, 100)}}};
             }),
        does("generate main task", writeMainTasks),
        does("#ff00f0 create ui panel", showScreenList),
        writes("#ff00ff movie", playingMovies),
        writes("show lock info", [] { return "lock info " + the<LockManager>().dump(); }),
        shows("#f0f0ff dead module", "Dead"),
        writes("#00ffff show obj ids", worldObjects),
        does("#0f0f0f change scene",
             [] {
                 // Raises the event within the client, without a message, yet still only if mayAsk
                 // agrees.
                 if (CheatCommands::mayAsk())
                     the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                                       EnterWorldEvent{.worldId = 11005, .teleportEffect = "copy"});
             }),
        writes("#ff00ffprint humandata",
               [] {
                   return Notation::written(role()) + "\npunishTime " +
                          std::to_string(the<RoleManager>().getProp(RoleProp::punishTime));
               }),
        writes("#ff00ffprint battleData",
               [] {
                   std::string all;
                   // Keys start at 1 and end before battleAttrMax. A value of 0 is false here, so
                   // only attributes that are set get a line.
                   for (int key = 1; key < RoleProp::battleAttrMax; ++key)
                       if (std::int64_t value = the<RoleManager>().getProp(key))
                           all += GameUtil::getAttrNameByKey(key) + " " + std::to_string(value) + "\n";
                   return all;
               }),
        writes("#ffffprint copyActTime", [] { return Notation::written(the<CopyManager>().getCopyActTimeMap()); }),
        does("#f0f0f0 open icon", [] { the<EventManager>().dispatchEvent(EventName::OPEN_MAIN_ICON_START, 102); }),
        // A program that is built has its global values from the start.
        writes("#0f0f0f lock global", [] { return "set global value disabled"; }),
        writes("#0fff0f print global",
               [] {
                   // The count at the end is plain text for the four values listed; whoever adds
                   // one must change it by hand.
                   return "LOG_LEVEL " + std::to_string(LOG_LEVEL) + "\nLOG_TYPE " + LOG_TYPE + "\nLOG_MSG " +
                          std::to_string(LOG_MSG) + "\nDEBUG " + std::to_string(DEBUG) + "\nglobal value count = 4";
               }),
        does("reload", [] { the<Tables>().forget(LanguageConfig::table); }),
        writes("schedule callers", [] { return Notation::join(the<SchedulerCaller>().keys(), "\n"); }),
        shows("#0000ff open PVPTowerTips", PVPTowerTipsData::key,
              [] {
                  // Built in a maker because the name is random. The key is passed beside it,
                  // since the returned Data no longer shows its type to shows.
                  PVPTowerTipsData data{.func = "showPage5"};
                  data.rankList = {{1, sampleName(), 1}};
                  data.rank = 1, data.score = 200;
                  return Data(data);
              }),
        shows("#ff0000 open BossGangGift",
              BossGangGiftData{.name = "试剑人", .num = 1111, .count = 222, .leftTime = 60}),
        says("#00ff0f pvptowerdata msg", [] { return GCTopPlayerDataRsp{.roleName = sampleName()}; }),
        {"#00ff00 open BossShieldGift",
         [] {
             // The order matters: the old screen goes, the new one opens, and only then is the
             // message dispatched, so that the new screen is there to take it. Neither shows nor
             // says does both, hence the preset in braces.
             the<ModuleManager>().close(BossShieldGiftData::key);
             the<ModuleManager>().openOrTell(BossShieldGiftData{.leftTime = 10});
             the<MsgManager>().dispatchMsg(GCBossRandomShieldGiftNumNotify{.name = sampleName(), .num = 100});
         },
         BossShieldGiftData::key},
        shows("#0ffff0 open PVPBOSS", "PVPBoss"),
        shows("open escort", EscortData::key, [] { return Data(EscortData{the<EscortManager>().getTakeNpcId()}); }),
        shows("commit escort", EscortData::key, [] { return Data(EscortData{the<EscortManager>().getCommitNpcId()}); }),
        shows("enter escort", "EscortEnter"),
        shows("escort result", filled<EscortResultData>([](auto& data) {
                  data.prizeKey = 40, data.escortQuality = 1, data.doublePrize = 1;
              })),
        shows("escort reward", "ObtainReward"),
        shows("grab boss result", filled<GrabBossResultData>([](auto& data) {
                  // The false that follows this data means an open result screen isn't closed
                  // before the opening.
                  data.gangInfoList = {"青云盟", "天机阁", "逍遥宗"};
                  data.gangRankIndex = data.extraPrizeIndex = data.personalRankIndex = 1;
              }),
              false),
        says("MsgManager",
             [] {
                 // The captain's id is the same as that of the only member, so the sample room
                 // consists of its captain alone.
                 return GCCopyRoomInfoNotify{{.roomId = 1,
                                              .copyId = 33001,
                                              .captainId = "2222222222",
                                              .memberList = {{.playerId = "2222222222",
                                                              .playerName = sampleName(),
                                                              .career = 1,
                                                              .power = 333,
                                                              .state = 1}}}};
             }),
        says("start msg", [] { return GCCopyRoomStartNotify{}; }),
        does("info page", showInfoPage),
        shows("pvp result", filled<PVPAwardData>([](auto& data) {
                  data.rank = {{"甲"}, {"乙"}, {"丙"}};
                  data.titleId = 6, data.exp = 1000, data.money = 10000;
                  data.rankAward = {{806354945, 3, 1}, {806354945, 3, 1}};
              })),
        shows("team copy comfirm", "TeamCopyComfirm"),
        does("open gamestore", [] { the<SDKManager>().openTheGameStore(); }),
        does("show facebook", [] { the<SDKManager>().showFBActivity(); }),
        shows("show adtipsl", AdTipsData{.type = "showFirstGiftAd", .x = -200}),
        says("exprience done", [] { return GCFreeWingDueNotify{}; }),
        says("enemy info rsp",
             [] {
                 return GCFindEnemyInfoRsp{.enoughGold = 1, .sceneId = 2101, .pos = {2486, 1654}};
             }),
        says("enemy transfer rsp", [] { return GCTransferToEnemyRsp{}; }),
        says("send exp copy info",
             [] {
                 return GCGetExpTowerInfoRsp{
                     .expCopyMaxWaveDaily = 6, .expCopyMaxWaveHistory = 15, .expCopyFirstRewardFlag = 5};
             }),
        shows("open copy multi module", "CopyMulti"),
        shows("copy team invite", "CopyTeamInvite"),
        shows("copy team create", "CopyTeamCreate"),
        shows("open copy module", "Copy"),
        shows("open copy Tips ",
              CopyTipsData{.funcName = "showExpRewardTips", .txtList = {"第一行示例", "第二行示例"}}),
        shows("#f00000open copy Over", CopyOverData::key, [] { return Data(copyOver()); }),
        shows("open main info", "MainInfo"),
        shows("open effect", OpenEffectData::key,
              [] {
                  OpenEffectData data{.type = "openPet", .title = "word/xinshouyindao_chongwu.png"};
                  data.animation = "animation/50010001/50010001_2_2";
                  data.x = 15, data.y = 20, data.scaleX = data.scaleY = 1.1f;
                  data.showTip = "一起上路吧";
                  // The line break sets the two characters one below the other.
                  data.name = "灵\n狐";
                  data.fontList = {"word/xinshouyindao_zi_dubuorvath.png", "word/xinshouyindao_zi_dubuorvath1.png",
                                   "word/xinshouyindao_zi_dubuorvath2.png"};
                  return Data(data);
              }),
        shows("open main task", "MainTask"),
        shows("open copy fight wait", FightWaitData{.funcName = "leftTime2", .layer = 12, .time = 10}),
        shows("#2f2f2fopen copy hall", "CopyHall2"),
        shows("open task talk", "TaskTalk"),
        shows("open plot talk", PlotTalkData{1000200}),
        shows("battle result", filled<BattleResultData>([](auto& data) {
                  data.campScore = {{1002, 100}};
                  // Gives three equal rewards, enough to see how several are laid out.
                  data.reward.assign(3, {2685403137, 20, 1});
              })),
        writes("guide info", guides),
        shows(
            "siege result", "SiegeResult",
            [] {
                // Made at the tap for the random name; like the grab boss result, it opens without
                // closing the screen first.
                SiegeResultData data{.result = 1, .gangName = "青云盟", .castellanName = sampleName()};
                data.personRewards = {{2689597441, 1, 0}};
                return Data(data);
            },
            false),
        shows("open arena result", filled<ArenaResultData>([](auto& data) {
                  data.result = data.rank = 1, data.historyRank = 1000, data.historyChangeRank = 1000;
                  data.rewardAttrs = {{RoleProp::arenaMoney, 100}};
              })),
        says("open test propList ",
             [] {
                 return GCCopyActivityStateNotify{{{666, 0}, {999, 999}}};
             }),
        does("检查任务和引导", checkTasksAndGuides),
        asks("test", CGCheatReq{"addexp 99999999"}),
        writes("test2", [] { return "vipExp " + std::to_string(the<VipManager>().getVipExp()); }),
        does("start chat list", floodChat),
        does("test alert",
             [] {
                 the<AlertManager>().showAlert({.alertType = "collect_max_count_alert",
                                                .content = L("tips_new_yicaiji20ci"),
                                                .mode = AlertMode::OK,
                                                .yesLabel = L("common_ok")});
             }),
        writes("support", calendar),
    };
}

} // namespace zk
