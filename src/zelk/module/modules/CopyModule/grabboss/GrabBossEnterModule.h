#pragma once
#include "module/UIModule.h"

#include <string>

namespace zk {

class RichText;
class TabGroup;

// Before the guilds' fight for many bosses: what it is about, or how the players stand in it.
class GrabBossEnterModule : public UIModule {
public:
    GrabBossEnterModule();

protected:
    struct Look {
        std::string_view title;
        std::string_view opensIn, closesIn, closed; // texts of the line below
        bool hasTabs = false;                       // without them the page stays as it was asked for
    };
    explicit GrabBossEnterModule(const Look& look) : _look(look) {}

    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void addTabs(Node* window);
    void choose(int page);
    void updateLeftTime();

    const Look _look;
    Node* _place = nullptr;
    RichText* _left = nullptr;
    TabGroup* _tabs = nullptr;
};

} // namespace zk
