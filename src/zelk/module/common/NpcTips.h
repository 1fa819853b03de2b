#pragma once
#include "engine/Node.h"

#include <string>

namespace zk {

class RichText;
class Sprite9;

struct NpcTipsOptions {
    Color color = Color::rgb(0x4e6070);
    float scale = 1;
    float lableSize = 24;
    std::string_view bubble = "image/tongyong_duihuakuanglan.png";
    std::string linkText{}; // underlined, below the text
    Callback<void()> linkHandler{};
};

// Somebody who says something where there is nothing else to show. The speech bubble is as wide as its text.
//
//     _list->add<NpcTips>("暂无记录", NpcTipsOptions{.scale = .8f})->pos(0, -40);
class NpcTips : public NodeOf<NpcTips> {
public:
    explicit NpcTips(std::string_view text, const NpcTipsOptions& options = {});
    NpcTips* setText(std::string_view text); // rich text
    Sprite9* bubble() const { return _bubble; }

private:
    void fit();

    Sprite9* _bubble;
    RichText* _text;
    RichText* _link = nullptr;
    float _fontSize;
};

} // namespace zk
