#pragma once
#include "module/UIModule.h"

namespace zk {

class TabRow;

// Before a duel: what it is about and what it brings, or its ranking.
class DuelEnterModule : public UIModule {
protected:
    DuelEnterModule(std::string_view title, std::string_view activity, std::string_view ranking)
        : _title(title), _names{activity, ranking} {}

    void doLoad(const Data& loadData) override;
    virtual int askedPage(const Data& loadData) const = 0;

private:
    void choose(int page);

    std::string_view _title, _names[2];
    Ref<Node> _place;
    TabRow* _tabs = nullptr;
};

} // namespace zk
