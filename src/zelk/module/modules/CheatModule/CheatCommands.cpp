/*
 * Carries out typed console commands: run looks up the first word in a table and calls the
 * matching method with the whole list of words. Some methods act on this client alone, opening
 * modules, dispatching made-up messages or printing configs; others send requests to the server,
 * after mayAsk has agreed. The words are passed by reference and some methods rewrite them, which
 * the caller sees afterwards. An unknown word makes run return false, and test then passes that
 * command on to the server. The panels are toggles: the same command opens and disposes of them.
 */
#include "module/modules/CheatModule/CheatCommands.h"

#include "base/Log.h"
#include "base/Resources.h"
#include "core/TableFile.h"
#include "core/Tables.h"
#include "engine/DeviceStore.h"
#include "events/Guide.h"
#include "loaddata/Benefit.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CheatModule/CheatModule.h"
#include "module/modules/CheatModule/CheatPanel.h"
#include "module/modules/CheatModule/GuideLogPanel.h"
#include "module/modules/CheatModule/ScreenList.h"
#include "module/modules/CheatModule/cheatlist.h"
#include "protocol/Bag.h"
#include "protocol/Task.h"
#include "state/LoginManager.h"
#include "state/item/BagManager.h"
#include "state/task/GuideManager.h"
#include "state/task/TaskManager.h"

#include <algorithm>
#include <filesystem>

// Commands for the server, the screens and the tutorial; those for what is seen and heard stand in CheatScene.cpp.
namespace zk {
namespace {

// MostRepeats bounds the requests of one `image` command, and MostNested how deep test may call
// itself.
constexpr int NoticePage = 3, MostRepeats = 100, MostNested = 5;

// A missing word gives `otherwise`, so callers can read optional arguments without checking the
// count.
int number(const CheatWords& words, std::size_t at, int otherwise = 0) {
    int value = otherwise;
    if (at < words.size()) readText(words[at], value);
    return value;
}
// A missing word gives empty Data, so a screen can be opened without any fields.
Data told(const CheatWords& words, std::size_t at) {
    return at < words.size() ? Data(Notation::fields(words[at])) : Data();
}

// A part of its name will do; with a "*" behind it, the whole name is meant.
ItemId itemNamed(std::string name) {
    bool isWhole = name.find('*') != name.npos;
    if (isWhole) name.pop_back();
    // The first match in the order of the table wins, which matters for a part of a name that
    // several items share. 0 means that nothing matched.
    for (const auto& [id, cfg] : require<ItemConfig>())
        if (isWhole ? cfg.name == name : cfg.name.find(name) != std::string::npos) return ItemId(id.number);
    return 0;
}

} // namespace

CheatCommands::CheatCommands(CheatModule& console, Node* showcase) : _console(console), _showcase(showcase) {}
CheatCommands::~CheatCommands() = default;

const std::vector<CheatCommands::Command>& CheatCommands::all() {
    using C = CheatCommands;
    // Built at the first call and shared from then on. Several words may lead to one method, as
    // `i` and `additem` do, and words() lists them in this order.
    static const std::vector<Command> commands{{"i", &C::additem},
                                               {"additem", &C::additem},
                                               {"sh", &C::schedule},
                                               {"sps", &C::setProperties},
                                               {"image", &C::image},
                                               {"cleanbag", &C::cleanbag},
                                               {"send", &C::send},
                                               {"open", &C::open},
                                               {"close", &C::close},
                                               {"reopen", &C::reopen},
                                               {"cl", &C::layoutTool},
                                               {"notice", &C::notice},
                                               {"link", &C::link},
                                               {"receive", &C::receive},
                                               {"event", &C::event},
                                               {"allopen", &C::allopen},
                                               {"ss", &C::simulate},
                                               {"panel", &C::panel},
                                               {"screens", &C::screens},
                                               {"s", &C::scene},
                                               {"scene", &C::scene},
                                               {"addobj", &C::addobj},
                                               {"removeobj", &C::removeobj},
                                               {"skill", &C::skill},
                                               {"showblock", &C::showblock},
                                               {"pos", &C::position},
                                               {"spine", &C::spine},
                                               {"spine2", &C::spine2},
                                               {"skin", &C::skin},
                                               {"testgray", &C::testgray},
                                               {"playmovie", &C::playmovie},
                                               {"se", &C::effect},
                                               {"audio", &C::audio},
                                               {"stopaudio", &C::stopaudio},
                                               {"frame", &C::frame},
                                               {"timescale", &C::timescale},
                                               {"loglevel", &C::loglevel},
                                               {"logtype", &C::logtype},
                                               {"msg", &C::msg},
                                               {"m", &C::uiMode},
                                               {"guide", &C::guide},
                                               {"openguide", &C::openguide},
                                               {"closeguide", &C::closeguide},
                                               {"guidecfg", &C::guidecfg},
                                               {"task", &C::task},
                                               {"t", &C::test},
                                               {"test", &C::test},
                                               {"tf", &C::testFile},
                                               {"testf", &C::testFile},
                                               {"checkcfg", &C::checkcfg}};
    return commands;
}

std::vector<std::string_view> CheatCommands::words() {
    std::vector<std::string_view> words;
    for (const Command& command : all()) words.push_back(command.word);
    return words;
}

// Needs at least one word, since front() is read without a test. The word must match in full;
// abbreviations work just where the table lists them.
bool CheatCommands::run(CheatWords& words) {
    auto command = std::ranges::find(all(), words.front(), &Command::word);
    if (command == all().end()) return false;
    (this->*command->run)(words);
    return true;
}

// Shows the refusal itself, so callers simply stop on false. They check their arguments first, so
// an incomplete command doesn't raise the tip.
bool CheatCommands::mayAsk() {
    if (the<LoginManager>().isDeveloper()) return true;
    the<TipsWordManager>().showWord("服务器不接受该账号的控制台指令");
    return false;
}

// ---- the server

// The id takes the place of the name, so that the same is asked for when the command is repeated.
void CheatCommands::additem(CheatWords& words) {
    if (words.size() < 2) return;
    ItemId id = 0;
    // all_of is true for an empty word, so that case needs its own test to not count as a number.
    bool isNumber = std::ranges::all_of(words[1], [](char c) { return c >= '0' && c <= '9'; }) && !words[1].empty();
    if (!isNumber && !(id = itemNamed(words[1]))) return the<TipsWordManager>().showKey("Cheat_notCfg");
    // With a sword of id 1001, "i sword 5" becomes "additem 1001 5"; what follows the item is
    // passed on as typed.
    words[0] = "additem";
    if (!isNumber) words[1] = std::to_string(id);
    if (mayAsk()) the<MsgManager>().request(CGCheatReq{Notation::join(words)});
}

void CheatCommands::schedule(CheatWords& words) {
    // The short word typed here is replaced by the full one for the server; the arguments stay as
    // they are.
    words[0] = "schedule";
    if (mayAsk()) the<MsgManager>().request(CGCheatReq{Notation::join(words)});
}

void CheatCommands::setProperties(CheatWords& words) {
    if (words.size() < 4 || !mayAsk()) return;
    // Takes names and values in pairs and sends one request for each pair. "sps a 1 b 2" sends
    // two, while in "sps a 1 b" the last name has no value and is dropped.
    for (std::size_t i = 1; i + 1 < words.size(); i += 2)
        the<MsgManager>().request(CGCheatReq{"setproperty " + words[i] + " " + words[i + 1]});
}

void CheatCommands::image(CheatWords& words) {
    if (words.size() < 2 || !mayAsk()) return;
    // One request unless a count is given, and at most 100. A count of 0 or less sends nothing.
    for (int left = std::min(number(words, 2, 1), MostRepeats); left > 0; --left)
        the<MsgManager>().request(CGCheatReq{"image " + words[1]});
}

void CheatCommands::cleanbag(CheatWords&) {
    if (!mayAsk()) return;
    // One request for each bag entry, with its full count, so the whole stack goes. Nothing asks
    // for confirmation first.
    for (const auto& [pos, item] : the<BagManager>().getBagItems())
        the<MsgManager>().request(CGDestroyItemReq{pos, item->getCount()});
}

void CheatCommands::send(CheatWords& words) {
    if (words.size() < 2 || !mayAsk()) return;
    // Builds a frame from the message's name and its fields and gives it straight to the transport
    // instead of going through request. If there is no transport, nothing is sent.
    auto frame = Notation::message(words[1], words.size() > 2 ? words[2] : "");
    if (!frame) return print("the fields of " + words[1] + " can't be read");
    if (Transport* transport = the<MsgManager>().transport()) transport->send(*frame);
}

// ---- screens, messages and events

void CheatCommands::open(CheatWords& words) {
    if (words.size() < 2) return;
    auto& modules = the<ModuleManager>();
    if (!modules.exists(words[1])) return void(modules.openOrTell(words[1]));
    // The third word holds the load data as fields, and a 1 as the fourth sets the last argument
    // of open. Both may be left out.
    modules.open(words[1], told(words, 2), number(words, 3) == 1);
}

void CheatCommands::close(CheatWords& words) {
    if (words.size() < 2) return;
    the<ModuleManager>().close(words[1]);
    // A third word, whatever it says, has the module disposed of as well as closed.
    if (words.size() > 2) the<ModuleManager>().disposeModule(words[1]);
}

void CheatCommands::reopen(CheatWords& words) {
    // Both read the same words, so load data given for open also counts as the third word for
    // close: the module is then disposed of and made anew.
    close(words);
    open(words);
}

void CheatCommands::layoutTool(CheatWords&) { the<ModuleManager>().open("CL"); }

// As the table reads now.
void CheatCommands::notice(CheatWords&) {
    // The table is forgotten first, so that the record below is read afresh instead of coming from
    // what was loaded before.
    the<Tables>().forget(NoticeConfig::table);
    the<ModuleManager>().openOrTell(
        BenefitData{.openPage = NoticePage, .testNoticeData = requireRecord<NoticeConfig>()});
}

void CheatCommands::link(CheatWords& words) {
    if (words.size() > 1) the<LinkManager>().gotoLink(number(words, 1));
}

void CheatCommands::receive(CheatWords& words) {
    if (words.size() < 2) return;
    auto frame = Notation::message(words[1], words.size() > 2 ? words[2] : "");
    // The counterpart of send: the frame is handled here as if it had arrived. Nothing goes to the
    // server, so mayAsk isn't needed.
    if (frame) the<MsgManager>().dispatchFrame(*frame);
    else print("the fields of " + words[1] + " can't be read");
}

// A payload may be a number, a text, or fields.
void CheatCommands::event(CheatWords& words) {
    if (words.size() < 2) return;
    auto& events = the<EventManager>();
    int value = 0;
    // The order decides the type: a "=" makes fields, then a readable number is sent as an int,
    // and the rest goes as text. So "5" arrives as a number and "a=5" as Data, and listeners must
    // expect that type.
    if (words.size() < 3) events.dispatchEvent(words[1]);
    else if (words[2].find('=') != std::string::npos) events.dispatchEvent(words[1], told(words, 2));
    else if (readText(words[2], value)) events.dispatchEvent(words[1], value);
    else events.dispatchEvent(words[1], words[2]);
}

void CheatCommands::allopen(CheatWords&) {
    GCUpdataFuncRsp all;
    // Reports the ids 1 to 110 with state 1 to this client alone; the server isn't told.
    for (int id = 1; id <= 110; ++id) all.funcState.push_back({id, 1});
    the<MsgManager>().dispatchMsg(all);
}

// What the server might say, by its place among the sample messages.
void CheatCommands::simulate(CheatWords& words) {
    std::vector<CheatPreset> samples = cheatlist();
    // Presets that aren't messages are taken out first, so the number counts messages alone, from
    // 1. A missing number reads as 0 and, like one past the end, does nothing.
    std::erase_if(samples, [](const CheatPreset& preset) { return !preset.isMessage; });
    if (int at = number(words, 1); at >= 1 && at <= int(samples.size())) samples[std::size_t(at) - 1].action();
}

void CheatCommands::panel(CheatWords&) {
    // The member is nulled before dispose runs, so the next call opens a new panel.
    if (_panel) return std::exchange(_panel, nullptr)->dispose();
    _panel = new CheatPanel(_console);
    _panel->load();
}

void CheatCommands::screens(CheatWords&) { showScreenList(); }

// ---- tutorial and tasks

void CheatCommands::guide(CheatWords& words) {
    if (words.size() < 2) return;
    int id = number(words, 1);
    // Restarts a guide. Just this request depends on mayAsk; the steps below happen locally even
    // if it is refused. The guide is ended before addGuide takes it up again, with 1 unless a
    // third word gives another number.
    if (mayAsk()) the<MsgManager>().request(CGDoneGuideStepReq{{id, -1}});
    the<EventManager>().dispatchEvent(EventName::GUIDE_KILL_GUIDE_EVENT, id);
    the<EventManager>().dispatchEvent(EventName::GUIDE_STEP_CHANGE, GuideStep{id, 0}); // it no longer runs
    the<GuideManager>().addGuide(id, number(words, 2, 1));
}

void CheatCommands::openguide(CheatWords&) { GuideManager::LOCK_GUIDE = false; }

void CheatCommands::closeguide(CheatWords& words) {
    auto& store = the<DeviceStore>();
    // "closeguide 0" lifts the block on this device; other forms lead to the question below.
    bool takesBack = words.size() > 1 && words[1] == "0";
    if (takesBack) {
        store.setBoolForKey(GuideManager::OverOnDevice, false);
        return the<TipsWordManager>().showKey("本机已取消屏蔽任务引导");
    }
    // Already blocked, so there is nothing to confirm and the question is skipped.
    if (store.getBoolForKey(GuideManager::OverOnDevice))
        return the<TipsWordManager>().showKey("本机已设置屏蔽任务引导");
    // The flag is stored and the running guides are closed on YES alone; another answer leaves
    // both as they were.
    auto end = [](AlertMode answer) {
        if (answer != AlertMode::YES) return;
        the<DeviceStore>().setBoolForKey(GuideManager::OverOnDevice, true);
        the<GuideManager>().tempCloseAllGuide();
    };
    the<AlertManager>().showAlert(
        {.alertType = AlertType::SHOP_CLICK_BUY,
         .content = "你是否确定要在本机永久结束任务引导，这将导致无法进行自动进行任务引导和自动寻路",
         .finishHandler = {this, end},
         .yesLabel = "确定",
         .noLabel = "取消",
         .size = {480, 270},
         .btnConY = -90,
         .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

void CheatCommands::guidecfg(CheatWords& words) {
    // `p` toggles the log panel and needs no id, while `g` and `o` print the config with the id
    // given as the third word.
    if (words.size() < 3 && !(words.size() == 2 && words[1] == "p")) return;
    int id = number(words, 2);
    if (words[1] == "g") {
        if (const GuideConfig* cfg = the<GuideManager>().getGuideCfg(id)) print(Notation::written(*cfg));
    } else if (words[1] == "o") {
        if (const OperateConfig* cfg = the<GuideManager>().getOperateCfg(id)) print(Notation::written(*cfg));
    } else if (words[1] == "p") {
        if (_guideLog) return std::exchange(_guideLog, nullptr)->dispose();
        _guideLog = new GuideLogPanel(_console.getRoot());
        _guideLog->load();
    }
}

void CheatCommands::task(CheatWords& words) {
    if (words.size() < 3) return;
    int id = number(words, 2);
    if (words[1] == "info") {
        // `info` prints the task's live record and `cfg` its table entry. An unknown id prints
        // nothing.
        if (const TaskData* task = the<TaskManager>().getTaskById(id)) print(Notation::written(task->record));
    } else if (words[1] == "cfg") {
        if (const TaskInfoConfig* cfg = the<TaskManager>().getTaskCfgById(id)) print(Notation::written(*cfg));
    }
}

// ---- tools

// Several commands in one line, parted by ";".
void CheatCommands::test(CheatWords& words) {
    // The depth limit ends commands that call themselves: a test file with the line "tf" would
    // otherwise read itself again without end.
    if (words.size() < 2 || _depth >= MostNested) return;
    ++_depth;
    // A command in the line may close the console and release this object; the reference keeps it
    // alive until the loop is done.
    Ref<CheatCommands> held = this;
    // Joins the words after the first again before splitting, so "t i 5;pos" runs "i 5" and then
    // "pos".
    for (const std::string& line : Notation::split(Notation::join(words, " ", 1), ';')) {
        CheatWords own = Notation::split(line, ' ');
        // Once disposed of, the remaining commands are skipped. One that run doesn't know goes to
        // the server as it stands, if mayAsk agrees.
        if (!isDisposed() && !run(own) && mayAsk()) the<MsgManager>().request(CGCheatReq{Notation::join(own)});
    }
    --_depth;
}

// Those of a file on this device, one a line: "test" in the client's folder, unless another one is named.
void CheatCommands::testFile(CheatWords& words) {
    std::string file = words.size() > 1 ? words[1] : DeviceStore::folder() + "test";
    auto text = readFile(file);
    if (!text) return print("there is no " + file);
    for (const std::string& line : Notation::split(*text, '\n')) {
        // The line is passed as a single word. test joins and splits it again, so spaces and ";"
        // work in a file as they do when typed.
        CheatWords own{"t", line};
        if (!line.empty()) test(own);
    }
}

// Reads every table, and tells its faults.
void CheatCommands::checkcfg(CheatWords&) {
    int count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(resourcePath("cfg"))) {
        if (!entry.is_regular_file()) continue;
        std::string path = entry.path().string();
        print(path);
        // Counted before reading, so files that can't be read are part of the total.
        ++count;
        auto tell = [&path](int line, std::string_view fault) {
            print(path + ":" + std::to_string(line) + ": " + std::string(fault));
        };
        if (auto text = readFile(path))
            readTable(
                *text, [](TableValue::Field&) {}, tell);
        else print(path + " can't be read");
    }
    // The number of files looked at, not of faults found.
    print(L("Cheat_jiangChaCiShu") + std::to_string(count));
}

} // namespace zk
