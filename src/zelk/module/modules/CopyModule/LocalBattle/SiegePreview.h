#pragma once
#include "module/UIModule.h"
#include "protocol/Records.h"

namespace zk {

// What a siege brings: to leaders and members of those who hold the royal city or another one, for the first change of
// owner, and to all who take part.
class SiegePreview : public UIModule {
protected:
    struct Prizes {
        std::string_view background;
        std::string_view texts;             // what their keys begin with
        std::string_view title;             // a picture, and so are the headings then; without one the words are texts
        std::vector<Reward> cities[2][2]{}; // royal, others; leader, members
        std::vector<Reward> joining{};
        std::string note{}; // beside those
    };
    void show(const Prizes& prizes);
};

} // namespace zk
