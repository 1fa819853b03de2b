#include "state/people/ChatDraft.h"

#include "base/Utf8.h"
#include "core/Lexicon.h"

#include <algorithm>

namespace zk {
namespace {

bool isItem(const TextRun& run) { return run.link.starts_with("<i>"); }
bool isEmoji(const TextRun& run) { return ChatText::markOf(run).starts_with("<e>"); }
std::string editableOf(const TextRun& run) { return isEmoji(run) ? ChatText::markOf(run) : run.text; }

} // namespace

std::vector<TextRun> ChatDraft::runs(bool isPrivate) const {
    std::vector<ItemRecord> items;
    for (const auto& [id, item] : itemList) items.push_back(item);
    std::vector<TextRun> made = ChatText::parse(text, items);
    if (isPrivate && !partner.empty()) made.insert(made.begin(), ChatText::word("@" + partner + " "));
    return made;
}

std::string ChatDraft::editable(bool isPrivate) const {
    std::string all;
    for (const TextRun& run : runs(isPrivate)) all += editableOf(run);
    return all;
}

void ChatDraft::takeEdited(std::string_view typed) {
    std::string before = std::exchange(partner, {});
    if (std::size_t blank = typed.find(' '); typed.starts_with("@") && blank != typed.npos && blank > 1) {
        partner = typed.substr(1, blank - 1);
        typed.remove_prefix(blank + 1);
    }
    if (partner != before) partnerId.clear();
    text = Lexicon::filter(restoreMarks(typed));
}

// What stood for an item or an emoji becomes its mark again. An item that is no longer there is no longer shown;
// without one of its emojis the text has lost its meaning and goes.
std::string ChatDraft::restoreMarks(std::string_view typed) {
    struct Mark {
        std::string form, mark; // as it was typed, and as it is kept
        bool isItem, isUsed = false;
    };
    std::vector<Mark> marks;
    for (const TextRun& run : runs(false))
        if (isItem(run) || isEmoji(run)) marks.push_back({editableOf(run), ChatText::markOf(run), isItem(run)});
    // The longest that stands here counts; of several equal ones the next in turn.
    auto markAt = [&](std::string_view rest) {
        Mark* best = nullptr;
        for (Mark& mark : marks) {
            if (!rest.starts_with(mark.form)) continue;
            std::size_t length = best ? best->form.size() : 0;
            if (mark.form.size() > length || (mark.form.size() == length && best->isUsed && !mark.isUsed)) best = &mark;
        }
        return best;
    };
    std::string made;
    while (!typed.empty()) {
        if (Mark* mark = markAt(typed)) {
            made += mark->mark + (mark->isItem ? "</i>" : "</e>");
            typed.remove_prefix(mark->form.size());
            mark->isUsed = true;
        } else {
            made += typed.front();
            typed.remove_prefix(1);
        }
    }
    for (const Mark& mark : marks) {
        bool isLost =
            std::ranges::none_of(marks, [&](const Mark& other) { return other.isUsed && other.mark == mark.mark; });
        if (isLost && mark.isItem) itemList.erase(mark.mark.substr(3));
        if (isLost && !mark.isItem) made.clear();
    }
    return made;
}

bool ChatDraft::add(const std::string& mark) {
    if (utf8::count(text + mark) > Longest) return false;
    text += mark;
    return true;
}

bool ChatDraft::addItem(const ItemRecord& item) {
    std::string id = std::to_string(item.sId);
    if (!add("<i>" + id + "</i>")) return false;
    itemList[id] = item;
    return true;
}

bool ChatDraft::addEmoji(int emojiId) { return add("<e>" + std::to_string(emojiId) + "</e>"); }

} // namespace zk
