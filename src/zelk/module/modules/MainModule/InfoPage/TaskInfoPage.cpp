/*
 * Lists the tasks in rows of varying height, with one of them selected. The list asks fillRow for
 * each row, which builds the parts once and then fills them from _taskInfo. Row indices start at
 * 1, and a selection of 0 means none. The selection mark and the origin strip exist once each and
 * are handed from row to row, so a reused row must let go of them. Taps and outside calls meet in
 * selectTaskByIndex, which selects the task and runs its callback.
 */
#include "module/modules/MainModule/InfoPage/TaskInfoPage.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/ZelkUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"

namespace zk {

namespace {

constexpr Size PageSize{260, 220}, ButtonSize{90, 40}, SmallButton{76, 24};
constexpr float TextX = 8, TextWidth = 240, TextMargin = 4;
constexpr float ButtonStrip = 47; // what a button adds to its row
constexpr float DoneBelow = 33;   // the middle of the second line
constexpr float DoneAtEdge = 14;  // of the first one, where the second is long, or of the last of three
constexpr float Gap = 3;
constexpr std::uint32_t MarkMovie = 0x95100009;
constexpr float MarkHeight = 55;
constexpr int GroundOrder = -2, MarkOrder = -1; // below the texts

// Puts the title, with the word for its type if it has one, on the first line and the description
// on the second; a way to go adds a third. fillTask relies on this order when it places the done
// sign.
std::string textOf(const TaskRow& task) {
    bool hasWord = (task.type >= 1 && task.type <= 13) || task.type == TaskRow::Hunting || task.type == 60;
    std::string word = hasWord ? Palette::COLOR_Q_9_STR + L(format("task_type_string_%d", task.type)) : "";
    std::string text = word + task.title + "\n" + task.desc;
    return task.navigate.empty() ? text : text + "\n" + task.navigate;
}

} // namespace

TaskInfoPage::TaskInfoPage(Node* container) : TaskPage(container) {
    _root->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", PageSize)->anchor(0, 1);
    _list = _root->add<ListView>(PageSize, OriginStrip::Height)->gap(Gap)->anchor(0, 1);
    _list->rows({this, [this] { return int(_taskInfo.size()); }}, {this, &TaskInfoPage::fillRow});
    _list->onRowTap({this, &TaskInfoPage::onRowTap});
    // Made without a parent: showMark hangs it into the selected row, and the glow goes with it as
    // its child.
    _mark = new Sprite9("image/jizhanboss_xuanzhong.png");
    _mark->anchor(0, 0)->z(MarkOrder)->name("mark");
    _glow = ZelkUtil::playMovie({.movieName = MarkMovie, .parent = _mark.get(), .loopTime = -1});
}

// ---- what it shows

void TaskInfoPage::updatePage(Rows rows) {
    // Remembers the task by its id, since its index may differ in the new rows: a task in row 3
    // may come back in row 1. The old selection is cleared before the rows are replaced, so no
    // stale index is used while the list refreshes. If the task is gone, nothing is selected.
    int selected = _curSelectIndex ? rowAt(_curSelectIndex).taskId() : 0;
    select(0);
    _taskInfo = std::move(rows);
    _list->refresh();
    if (selected) selectTaskById(selected);
    _origin->refresh();
}

void TaskInfoPage::updateDesc(const std::map<int, std::string>& descs) {
    for (TaskRow& task : _taskInfo)
        if (auto desc = descs.find(task.taskId()); desc != descs.end()) {
            task.desc = desc->second;
            task.navigate.clear(); // he is there already
        }
    // A new text may change the height of its row, so the whole list is laid out again.
    _list->refresh();
}

void TaskInfoPage::updateShowTimeItem(const std::map<int, std::string>& times) {
    // Replaces all times, so a task missing from the new map loses its label. Only loaded rows are
    // touched here; the others get theirs when they are filled.
    _timeListByTaskId = times;
    for (ListRow* row : _list->loadedRows())
        if (row->index() <= int(_taskInfo.size())) showTime(*row);
}

// ---- rows

void TaskInfoPage::buildRow(ListRow& row) {
    // Runs once for a new row. The names are what fillTask, showTime and fillRow find the parts
    // by, so they have to change together.
    row.add<Sprite9>("#main2plist/zhujiemian_renwukuang.png", PageSize)->anchor(0, 0)->z(GroundOrder)->name("ground");
    Node* task = row.add<Node>()->name("task");
    task->add<RichText>("", 16)->wrap(TextWidth)->anchor(0, 1)->name("text");
    task->add<Sprite>("#main2plist/renwuxitong_ketijiao.png")->anchor(1, .5f)->name("done");
    task->add<RichText>("", 18, Palette::COLOR_6)->anchor(0, .5f)->pos(TextX, ButtonStrip / 2)->name("time");
    task->add<Button>(UIUtil::YELLOW)->name("button");
}

void TaskInfoPage::fillRow(ListRow& row) {
    if (row.isNew()) buildRow(row);
    const TaskRow& task = rowAt(row.index());
    bool isOrigin = task.type == ENUM::TASK_TYPE::SOURCE;
    row.child("task")->visible(!isOrigin);
    if (isOrigin) {
        row.size(PageSize.width, OriginStrip::Height);
        row.addChild(_origin.get());
    } else {
        // This row may have carried the strip before it was reused for a task. The parent is
        // checked because the strip may meanwhile hang in another row.
        if (_origin->parent() == &row) _origin->detach();
        fillTask(row, task);
    }
    // Ground and mark follow the row's size, which is only known once the branch above has set it.
    row.child("ground")->size(row.size());
    showMark(row);
}

void TaskInfoPage::fillTask(ListRow& row, const TaskRow& task) {
    Node* parts = row.child("task");
    auto* text = parts->child<RichText>("text");
    text->set(textOf(task));
    bool hasButton = !task.btnText.empty();
    // The text decides the height: 40 of text gives 40 + 8 = 48, and a button below it makes that
    // 95. A button beside the text adds nothing.
    row.size(PageSize.width, text->height() + 2 * TextMargin + (hasButton && !task.isBtnBeside ? ButtonStrip : 0));
    text->pos(TextX, row.height() - TextMargin);
    Node* done = parts->child("done");
    // Measures the description alone, without wrapping, in a temporary text of the same font size.
    // It counts as long if it would run into the done sign: with a sign 60 wide the limit is 260 -
    // 16 - 60 = 184.
    bool isLong = Ref(new RichText(task.desc, 16))->width() > PageSize.width - 2 * TextX - done->width();
    // Heights count from the bottom of the row. In a row of 48 the sign stands at 15, beside the
    // second line, or at 34, beside the first, if the description is long. With a third line it
    // stands at 14.
    float doneY = task.navigate.empty() ? row.height() - (isLong ? DoneAtEdge : DoneBelow) : DoneAtEdge;
    done->visible(task.isDone)->pos(PageSize.width - TextX, doneY);
    auto* button = parts->child<Button>("button");
    Size size = task.isBtnBeside ? SmallButton : ButtonSize;
    button->size(size)->pos(PageSize.width - size.width / 2 - TextX,
                            task.isBtnBeside ? size.height / 2 + 1 : ButtonStrip / 2);
    button->labelSize(task.isBtnBeside ? 16 : 18)->text(task.btnText)->visible(hasButton);
    // The button holds its own copy of the function, so it doesn't depend on the row data staying
    // in place.
    button->onTap({this, [run = task.btnFunc] { run(); }});
    showTime(row);
}

void TaskInfoPage::showTime(ListRow& row) {
    // Rows are reused, so the label is also hidden here when the task has no time.
    auto time = _timeListByTaskId.find(rowAt(row.index()).taskId());
    auto* label = row.child("task")->child<RichText>("time");
    label->visible(time != _timeListByTaskId.end());
    if (time != _timeListByTaskId.end()) label->set(time->second);
}

void TaskInfoPage::showMark(ListRow& row) {
    if (row.index() == _curSelectIndex) {
        _mark->size(row.size());
        // The glow is stretched only in height, relative to 55: a row of 110 gives a scale of 2.
        _glow->getContainer()->pos(row.width() / 2, row.height() / 2)->scaleY(row.height() / MarkHeight);
        row.addChild(_mark.get());
    } else if (_mark->parent() == &row) {
        // The row was selected, or has been reused for another task, and must not keep the mark.
        _mark->detach();
    }
}

// ---- selection

void TaskInfoPage::select(int index) {
    _curSelectIndex = index;
    _mark->detach();
    // A row that isn't loaded gets no mark now; fillRow adds it when the row appears, because the
    // index is already set.
    if (ListRow* row = index ? _list->row(index) : nullptr) showMark(*row);
}

void TaskInfoPage::selectTaskById(int taskId) {
    for (std::size_t i = 0; i < _taskInfo.size(); ++i)
        if (_taskInfo[i].taskId() == taskId) return select(int(i) + 1);
    // An unknown id clears the selection instead of keeping the old one.
    select(0);
}

void TaskInfoPage::selectTaskByIndex(int index) {
    // An index out of range is ignored, and the present selection stays.
    if (index < 1 || index > int(_taskInfo.size())) return;
    select(index);
    TaskRow task = rowAt(index); // the list may change meanwhile
    task.callFunc(task.name);
}

void TaskInfoPage::toRunTaskById(int taskId) {
    selectTaskById(taskId);
    // If the id wasn't found the index is now 0, which the range check turns away, so nothing
    // runs.
    selectTaskByIndex(_curSelectIndex);
}

void TaskInfoPage::onRowTap(ListRow& row) {
    // The origin row only opens its page and leaves the selection as it is.
    if (rowAt(row.index()).type == ENUM::TASK_TYPE::SOURCE) OriginStrip::openOrigin();
    else selectTaskByIndex(row.index());
}

} // namespace zk
