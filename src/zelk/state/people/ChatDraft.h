#pragma once
#include "state/people/ChatText.h"

#include <map>

namespace zk {

// A message that is being written. It is shown with its emojis and items; for typing it becomes plain text, and takes
// that back with whatever the player has changed.
class ChatDraft {
public:
    static constexpr std::size_t Longest = 50; // characters with marks, from which on nothing is put in

    std::string text{};                           // with the marks of ChatText
    std::map<std::string, ItemRecord> itemList{}; // that the text shows, by their ids
    std::string partner{};                        // whom a private message goes to
    PlayerId partnerId{};                         // empty when his name was typed; others may have the same one

    std::vector<TextRun> runs(bool isPrivate) const;
    std::string editable(bool isPrivate) const;
    void takeEdited(std::string_view typed);

    bool addItem(const ItemRecord& item); // false when it finds no room
    bool addEmoji(int emojiId);

private:
    bool add(const std::string& mark);
    std::string restoreMarks(std::string_view typed);
};

} // namespace zk
