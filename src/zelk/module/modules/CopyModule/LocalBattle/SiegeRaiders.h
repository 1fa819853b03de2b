#pragma once
#include "module/UIModule.h"

namespace zk {

// How the cities of a siege are taken: the royal one, or the others.
class SiegeRaiders : public UIModule {
protected:
    struct Look {
        std::string_view titles[2], pictures[2]; // of the royal city, of the others
    };
    explicit SiegeRaiders(const Look& look) : _look(look) {}
    void show(int type); // 1 for the royal one

private:
    Look _look;
};

} // namespace zk
