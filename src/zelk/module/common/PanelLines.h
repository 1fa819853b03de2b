#pragma once
#include "engine/Node.h"

#include <array>
#include <string>
#include <vector>

// What the panels beside a fight have in common. They are 260 wide and dark; a line hangs down from its place.
namespace zk {

class Button;
class Countdown;
class Label;
class ProgressBar;

// A boss: its name, its life or when it is back, and the way to it.
//
//     auto* line = _root->add<BossLine>(boss.name)->onGo({this, [this, id] { goTo(id); }})->pos(0, -58 * float(i));
//     line->life(.64); line->backIn(300);
class BossLine : public NodeOf<BossLine> {
public:
    static constexpr float Height = 58;
    explicit BossLine(std::string_view name); // rich text

    BossLine* life(double rate); // 0 to 1; one that has fallen lies there until it is told when it is back
    BossLine* backIn(double seconds, Callback<void()> back = {});
    BossLine* onGo(Callback<void(Button*)> go); // without it there is no button

private:
    ProgressBar* _life;
    Label* _rate;
    Countdown* _back;
    Button* _go = nullptr;
};

// A short ranking with a head: place, name and a value. The first three have colours of their own.
class RankLines : public NodeOf<RankLines> {
public:
    static constexpr float LineHeight = 22;
    struct Row {
        std::string name, value;
    };
    explicit RankLines(std::array<std::string_view, 3> head = {"名次", "玩家", "伤害"});

    RankLines* show(const std::vector<Row>& rows, std::size_t most = 5); // best first
    static std::string share(double rate);                               // "32.5%"

private:
    void addLine(const std::array<std::string_view, 3>& texts, Color color, float y, Node* to);
    Node* _rows;
};

} // namespace zk
