#pragma once
#include "engine/ScrollView.h"

#include <string>
#include <string_view>
#include <vector>

namespace zk {

class Label;
class Sprite;

struct AttrLine {
    int key = 0;
    std::int64_t value = 0;
    std::int64_t gain = 0;  // that would come to it
    bool showsGain = false; // also one of nothing
    bool isPercent = false; // ten-thousandths
};

// Attributes under each other, or two to a line.
class AttrList : public NodeOf<AttrList, ScrollView> {
public:
    explicit AttrList(Size view) : NodeOf(view) {}
    AttrList* show(const std::vector<AttrLine>& lines, int columns = 1);

private:
    struct Row {
        Node* node;
        Label *name, *value, *gain;
        Sprite* arrow;
    };
    Row& row(std::size_t place);

    std::vector<Row> _rows; // as many as have ever been needed
};

// What stands beside a look: the power that it gives, its attributes, and room for more below.
class LookSide : public NodeOf<LookSide> {
public:
    static constexpr Size Area{340, 560};

    LookSide();
    Label* addHeading(std::string_view text, float y, Node* parent = nullptr);
    void showPower(double power); // rounded up
    void onPower(Callback<void()> handler);
    Label* title() const { return _title; }
    AttrList* attrs() const { return _attrs; }

private:
    Node *_power, *_powerPlace;
    Label* _title;
    AttrList* _attrs;
};

} // namespace zk
