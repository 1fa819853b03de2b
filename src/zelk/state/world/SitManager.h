#pragma once
#include "core/Processable.h"

namespace zk {

// Whether the hero sits, which wins him experience.
class SitManager : public Disposable {
public:
    bool isSitting() const { return _sitting; }
    void setSitting(bool sits) { _sitting = sits; }

private:
    bool _sitting = false;
};

} // namespace zk
