/*
 * Takes command lines from the edit box, the history list or CHEAT_STRING_EVENT, and runs them
 * here or passes them on to the server. All of them meet in doit(), which splits the line and
 * keeps its words in _command; process() then offers these to CheatCommands, and what that
 * declines becomes a CGCheatReq. Because _command outlives the run, a timer or another process()
 * call can run it again. CheatCommands exists from doLoad() to doUnLoad(), while the widgets it
 * draws into come from build(). Typed lines are stored newest first, and the list is made from
 * that store whenever it opens.
 */
#include "module/modules/CheatModule/CheatModule.h"

#include "base/Log.h"
#include "core/InGame.h"
#include "device/SysUtils.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/Scene.h"
#include "events/Module.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "protocol/Player.h"
#include "state/LoginManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(CheatModule)
ZK_IN_GAME(0, [] { // whoever changes his role loses all screens
    if (CheatModule::isAllowed) the<ModuleManager>().open("Cheat");
})

namespace {

// RepeatTimer is the name by which the caller is both added and removed, so there is one
// repetition at most.
constexpr std::string_view HistoryKey = "HistoryCmd_X", RepeatTimer = "CheatModule.onTimeing";
constexpr std::string_view Plate = "#common2plist/xinshouyindao_yindaoduihuakuang.png";
constexpr std::size_t MostRows = 18;
constexpr Size Key{40, 30}, Line{170, 30};
constexpr float RowStep = 32, LeftEdge = 330, BelowTop = 20;
constexpr int AboveAll = 1000000000;

std::string storedHistory() { return the<SysUtils>().getStringForKey(HistoryKey); }

} // namespace

void CheatModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&CheatModule::onGCLoginRsp, isRegister);
    addEvent(EventName::CHEAT_STRING_EVENT, &CheatModule::doit, isRegister);
}

void CheatModule::build() {
    _root->add<Button>(Plate, "H", 18)->size(Key)->pos(20, 0)->onTap({this, &CheatModule::toggleHistory});
    _box = _root->add<EditBox>(Line, "image/denglu_fuwuqiditu.png")->fontSize(16)->changeOnConfirm();
    _box->anchor(0, .5f)->pos(44, 0);
    _last = _root->add<Label>("", 16.f, Color::rgb(0x4e6070))->anchor(0, .5f)->pos(52, 0);
    // While he types, the box takes over the last line for editing and the label behind it is
    // hidden; onEnd turns this round.
    _box->onBegin({this, [this] {
                       _box->setText(_last->text());
                       _last->visible(false);
                   }});
    _box->onChange({this, &CheatModule::onTyped});
    _box->onEnd({this, [this] {
                     _box->clear();
                     _last->visible(true);
                 }});
    _root->add<Button>(Plate, "do", 18)->size(Key)->pos(238, 0)->onTap({this, &CheatModule::process});
    auto* plate = _root->add<Sprite9>("image/chenhao_dia.png", Size{160, 40})->pos(350, 0);
    _server = plate->add<Label>("", 20.f)->pos(80, 20);
    _showcase = _root->add<Node>();
}

void CheatModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    Size screen = the<Scene>().size();
    the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->addChild(_root.get(), AboveAll);
    _root->pos(LeftEdge, screen.height - BelowTop)->pin(0, 1);
    // The showcase is a child of _root, so the root's position is taken off to get the middle of
    // the screen, 70 lower. On 1280 x 720 the root is at (330, 700) and the showcase at (310,
    // -410), together (640, 290).
    _showcase->pos(screen.width / 2 - _root->x(), screen.height / 2 - 70 - _root->y());
    _last->text(Notation::split(storedHistory(), '$').front());
    _commands = new CheatCommands(*this, _showcase);
    showServer();
}

void CheatModule::doUnLoad(const Data& loadData) {
    // The timer goes first, so that no repeated command runs into a console that is half taken
    // down.
    the<SchedulerCaller>().removeCaller(RepeatTimer);
    if (_history) std::exchange(_history, nullptr)->remove();
    if (_commands) std::exchange(_commands, nullptr)->dispose();
    UIModule::doUnLoad(loadData);
}

void CheatModule::onGCLoginRsp(const GCLoginRsp&) { showServer(); }

void CheatModule::showServer() {
    auto& login = the<LoginManager>();
    _server->parent()->visible(!login.getAccount().empty());
    _server->text(login.getServerName() + ":" + login.getAccount());
    // The plate grows to the right only: a text 200 wide makes it 220 wide with its middle at 380,
    // so the left edge stays at 270, as it is with the least width of 160.
    float width = std::max(160.f, _server->width() + 20);
    _server->x(width / 2)->parent()->size(width, 40)->x(270 + width / 2);
}

// ---- commands

void CheatModule::doit(const std::string& line) {
    CheatWords words = Notation::split(line, ' ');
    // Only the first word is made lower case, and only A to Z; arguments such as file names keep
    // their case. This counts on split() giving at least one word, even for an empty line.
    std::ranges::transform(words[0], words[0].begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    // "repeat" doesn't become the present command, so the one before it stays in _command and is
    // what process() runs, at once and then by the timer.
    if (words[0] == "repeat") repeat(words.size() > 1 ? words[1] : "");
    else _command = std::move(words);
    process();
}

// "repeat 2" has the present command run every two seconds, "repeat 0" no more.
void CheatModule::repeat(std::string_view interval) {
    double seconds = 0;
    // Any older repetition ends before the new interval is read, so zero, a negative number or a
    // word that can't be read leaves none running.
    the<SchedulerCaller>().removeCaller(RepeatTimer);
    if (readText(interval, seconds) && seconds > 0)
        the<SchedulerCaller>().addCaller(RepeatTimer, {this, [this] { process(); }}, 0, seconds);
}

void CheatModule::process() {
    if (!_command) return print("there is no command yet");
    Ref<CheatModule> held = this; // a command may close the console
    if (clientProcess(*_command)) return;
    // The client has already declined "sp" by now. The new word stays in _command, so a repetition
    // starts from "setproperty".
    if (_command->front() == "sp") _command->front() = "setproperty";
    if (CheatCommands::mayAsk()) request(CGCheatReq{Notation::join(*_command)});
}

bool CheatModule::clientProcess(CheatWords& words) {
    // A command that closes the console makes doUnLoad() drop _commands; this reference keeps the
    // object alive until run() is back. Without a loaded console the answer is false.
    Ref<CheatCommands> held = _commands;
    return held && held->run(words);
}

// ---- what was typed before

void CheatModule::onTyped() {
    std::string line = _box->text();
    _last->text(line);
    _box->clear();
    doit(line);
    // The command may have closed the console, so from here on only the local line and the storage
    // are used, no members.
    std::string stored = storedHistory();
    // The newest line goes in front. A line that the stored text already contains changes nothing,
    // nor does an empty one, which is found in any text.
    if (stored.find(line) == stored.npos) the<SysUtils>().setStringForKey(HistoryKey, line + "$" + stored);
}

void CheatModule::toggleHistory() {
    if (_history) return std::exchange(_history, nullptr)->remove();
    CheatWords lines = Notation::split(storedHistory(), '$');
    // The store is cut only here, when the list opens: the oldest lines beyond MostRows are lost
    // for good.
    if (lines.size() > MostRows) {
        lines.resize(MostRows);
        the<SysUtils>().setStringForKey(HistoryKey, Notation::join(lines, "$"));
    }
    _history = _root->add<Node>();
    float y = -RowStep;
    for (const std::string& line : lines) {
        // The "$" after each stored line can leave an empty piece; skipping it before y moves
        // leaves no gap.
        if (line.empty()) continue;
        auto* row = _history->add<Button>(Plate, line, 18);
        row->size(std::max(Line.width, row->label()->width() + 20), Line.height);
        // The list closes before the command runs. A line run from here keeps its place in the
        // store, as only onTyped() writes new ones.
        row->pos(row->width() / 2, y)->onTap({this, [this, line] {
                                                  toggleHistory();
                                                  _last->text(line);
                                                  doit(line);
                                              }});
        y -= RowStep;
    }
}

} // namespace zk
