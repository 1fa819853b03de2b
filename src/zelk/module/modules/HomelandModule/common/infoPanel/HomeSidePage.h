#pragma once
#include "module/common/fight/FightParts.h"

namespace zk {

class Label;

// What the panels of a home have in common: lines of a caption and a value, with two buttons below them. Their timer
// runs while they are loaded, hidden or not.
class HomeSidePage : public FightPage {
public:
    using FightPage::FightPage;
    void dispose() override;

protected:
    static constexpr Size Board{260, 230};

    virtual std::string_view timer() const = 0;
    virtual void onSecond() = 0;
    void doLoad(const Data& loadData) override;
    void onUnload() override;

    // The first line stands in the title's strip.
    void addLines(const std::vector<std::string_view>& captions, float step);
    Label* caption(int line) const { return _captions[std::size_t(line)]; }
    RichText* value(int line) const { return _values[std::size_t(line)]; }
    void placeValue(int line); // behind its caption
    std::array<Button*, 2> addButtons(std::string_view left, std::string_view right, Callback<void(Button*)> onTap);

private:
    std::vector<Label*> _captions;
    std::vector<RichText*> _values;
};

} // namespace zk
