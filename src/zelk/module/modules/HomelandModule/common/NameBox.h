#pragma once
#include "base/Utf8.h"
#include "core/Lexicon.h"
#include "engine/EditBox.h"
#include "module/manager/TipsWordManager.h"

namespace zk {

// A box for a name of so many characters. Once it is typed, banned words in it are masked, and such a name is refused.
class NameBox : public NodeOf<NameBox, EditBox> {
public:
    NameBox(Size size, std::size_t most, std::string_view hint = "")
        : NodeOf(size, "#common2plist/tongyong_xianshikuang.png") {
        this->hint(hint);
        onEnd({this,
               [this, most] { setText(Lexicon::filter(utf8::cutCharacters(Lexicon::delErrorChar(text()), most))); }});
    }
    bool isRefused(std::string_view whenMasked) const { // and the player has been told why
        if (utf8::isBlank(text())) the<TipsWordManager>().showWord("请输入合法名");
        else if (text().find('*') != std::string::npos) the<TipsWordManager>().showWord(whenMasked);
        else return false;
        return true;
    }
};

} // namespace zk
