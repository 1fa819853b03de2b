#pragma once
#include "engine/Clip.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "protocol/Records.h"

namespace zk {

// A player beside what he has said. A tap on his portrait or his name introduces him.
class ChatHead : public NodeOf<ChatHead> {
public:
    explicit ChatHead(float scale, bool onTheRight = false);
    ChatHead* show(const PlayerInfo& player);

private:
    Ref<RoundPicture> _portrait;
    Ref<Sprite> _frame, _career;
    PlayerId _playerId;
};

// VIP level, name, immortal affinity and title, from his portrait inward.
class ChatNameLine : public NodeOf<ChatNameLine> {
public:
    ChatNameLine(float mostWidth, Color nameColor, bool onTheRight = false);
    ChatNameLine* show(const PlayerInfo& player, std::string_view title);

private:
    float _most;
    bool _onTheRight;
    Ref<DigitText> _vip, _step;
    Ref<Label> _name;
    Ref<Sprite> _badge, _title;
    PlayerId _playerId;
};

} // namespace zk
