#pragma once
#include "core/Processable.h"

namespace zk {

// The treasure bowl, which pays a reward several times over.
class TreasureManager : public BaseManager {
public:
    void clear() override { _beiLv = 1; }

    int getBeiLv() const { return _beiLv; } // how often the last one
    void setBeiLv(int times) { _beiLv = times; }

private:
    int _beiLv = 1;
};

} // namespace zk
