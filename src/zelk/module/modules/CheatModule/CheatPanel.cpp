/*
 * Shows three lists and an edit box around the console: lines run from here on the left, presets
 * on the right and sample widgets in the middle. load() builds them and has to come before doit(),
 * which refreshes the history list. A typed line or a tapped history row goes through doit(),
 * which records it, redraws the history and hands it to the console. Presets call their own
 * actions, and samples only fill the preview node.
 */
#include "module/modules/CheatModule/CheatPanel.h"

#include "device/SysUtils.h"
#include "engine/EditBox.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/CheatModule/CheatModule.h"
#include "module/modules/CheatModule/cheatlist.h"

#include <algorithm>

namespace zk {
namespace {

// This history is apart from the console's own: another key, and "@" between the lines instead of
// "$".
constexpr std::string_view HistoryKey = "HistoryCommmend";
constexpr std::size_t MostLines = 30;
constexpr float Side = 200;

// Widgets as they are without any wishes.
struct Sample {
    // The name is the text of the row, and create adds the widget to the node it is given. The
    // lambdas below capture nothing, which is what lets them be plain function pointers in a
    // constexpr table.
    const char* name;
    void (*create)(Node* to);
};
constexpr Sample Samples[] = {
    {"createButton", [](Node* to) { to->add<Button>(UIUtil::YELLOW_FLOWER, "确定"); }},
    {"createCountdown", [](Node* to) { to->add<Countdown>(24)->lasts(3600); }},
    {"createItemCell", [](Node* to) { to->add<ItemCell>(ItemId(0x101120A0)); }},
    {"createNpcTips", [](Node* to) { to->add<NpcTips>("暂无记录"); }},
    {"createPrizeButton", [](Node* to) { to->add<PrizeButton>(); }},
    {"createRewardRow",
     [](Node* to) {
         to->add<RewardRow>()->show({{0x20010001, 5}, {0xA0300001, 2000}});
     }},
    {"createSetNumbBar", [](Node* to) { to->add<SetNumbBar>(SetNumbOptions{}); }},
    {"createTabRow",
     [](Node* to) {
         to->add<TabRow>(std::vector<std::string>{"一", "二"}, Size{145, 51}, Callback<void(int)>{});
     }},
    {"createWindow",
     [](Node* to) {
         to->add<Window>(Size{460, 392}, "窗口", WindowType::SecondLevel);
     }},
};

} // namespace

// ---- lines of text

TextList::TextList(Size size, std::vector<Entry> entries) {
    add<ColorLayer>(Color{0, 0, 0, 150}, size)->anchor(0, 0);
    _list = add<ListView>(size, 26)->anchor(0, 0);
    show(std::move(entries));
}

void TextList::show(std::vector<Entry> entries) {
    // The rows find their entries by index, so _entries and the rows have to be replaced together.
    _entries = std::move(entries);
    _list->removeAllRows();
    for (std::size_t i = 0; i < _entries.size(); ++i) {
        Ref<RichText> line = new RichText(_entries[i].text, 20);
        // The width is set before the height is read below, because wrapping decides how high the
        // row must be; 24 is the least.
        line->wrap(_list->width())->anchor(0, 0);
        // The callback is copied before it is called, since it may call show() on this same list
        // and so destroy the entry it came from. A tap in the panel's history does just that
        // through doit() and updateHistory().
        line->onTap({this, [this, i] { Callback<void()>(_entries[i].onTap)(); }})->swallow(false);
        _list->append(line.get(), {_list->width(), std::max(24.f, line->height())});
    }
    _list->toStart();
}

// ---- the panel

CheatPanel::CheatPanel(CheatModule& console) : _console(console) {}

void CheatPanel::load() {
    Size screen = the<Scene>().size();
    Node* under = _console.getRoot();
    // Taking off the console's position lets everything below use screen coordinates: with the
    // console at (330, 700) this node sits at (-330, -700). The z of -1 puts it behind the
    // console's own widgets.
    _root = under->add<Node>()->pos(-under->x(), -under->y())->z(-1);
    _root->add<ColorLayer>(Color{0, 0, 0, 0});
    _preview = _root->add<Node>()->pos(screen.width / 2, screen.height / 2);
    // The columns are 10 apart. On 1280 x 720 the left list covers x from 10 to 210, the middle
    // one 220 to 1060 and the right one 1070 to 1270; the middle one starts at y = 80 to leave
    // room for the edit box.
    _history = _root->add<TextList>(Size{Side, screen.height - 20}, std::vector<TextList::Entry>());
    _quick = _root->add<TextList>(Size{Side, screen.height - 20}, std::vector<TextList::Entry>());
    _content = _root->add<TextList>(Size{screen.width - 440, screen.height - 130}, std::vector<TextList::Entry>());
    _history->pos(10, 10);
    _quick->pos(screen.width - 210, 10);
    _content->pos(220, 80);
    // Empty pieces and repeated lines are left out. As the latest comes first in the store, a
    // repeated line keeps its latest place.
    for (const std::string& line : Notation::split(the<SysUtils>().getStringForKey(HistoryKey), '@'))
        if (!line.empty() && !std::ranges::count(_lines, line)) _lines.push_back(line);
    updateHistory();
    updateQuick();
    updateContent();
    showEditBox();
}

void CheatPanel::dispose() {
    // The field is emptied before the node is removed, so a second call finds nothing left to
    // remove.
    if (_root) std::exchange(_root, nullptr)->remove();
    Disposable::dispose();
}

void CheatPanel::doit(const std::string& line) {
    Ref<CheatPanel> held = this; // the command may close it
    _lines.push_front(line);
    if (_lines.size() > MostLines) _lines.pop_back();
    // Storing and redrawing come before the command, which may close the panel; the line is then
    // recorded all the same.
    the<SysUtils>().setStringForKey(HistoryKey, Notation::join({_lines.begin(), _lines.end()}, "@"));
    updateHistory();
    _console.doit(line);
}

void CheatPanel::updateHistory() {
    std::vector<TextList::Entry> rows;
    // Each row holds its own copy of the line, because doit() changes _lines while a row's
    // callback is running.
    for (const std::string& line : _lines) rows.push_back({line, {this, [this, line] { doit(line); }}});
    _history->show(std::move(rows));
}

void CheatPanel::updateQuick() {
    std::vector<TextList::Entry> rows;
    // A tap calls the action directly and not doit(), so this panel adds nothing to its history
    // for it.
    for (const CheatPreset& preset : cheatlist())
        rows.push_back({preset.label, {this, [action = preset.action] { action(); }}});
    _quick->show(std::move(rows));
}

void CheatPanel::updateContent() {
    std::vector<TextList::Entry> rows;
    for (const Sample& sample : Samples)
        rows.push_back({sample.name, {this, [this, create = sample.create] {
                                          // The last sample is removed first, so that one at a
                                          // time is on show.
                                          _preview->removeChildren();
                                          create(_preview.get());
                                      }}});
    _content->show(std::move(rows));
}

void CheatPanel::showEditBox() {
    auto* box = _root->add<EditBox>(Size{400, 60}, "image/denglu_fuwuqiditu.png");
    // The anchor is the middle of the top edge, so the box covers y from 10 to 70, just under the
    // middle list.
    box->anchor(.5f, 1)->pos(the<Scene>().size().width / 2, 70);
    box->changeOnConfirm()->onChange({this, [this, box] {
                                          // The text is copied and the box cleared before doit(),
                                          // since the command may close the panel and the box with
                                          // it.
                                          std::string line = box->text();
                                          box->clear();
                                          if (!line.empty()) doit(line);
                                      }});
}

} // namespace zk
