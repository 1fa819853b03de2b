#pragma once
#include "module/Modulable.h"

namespace zk {

// Opens what a player is welcomed with a moment after he has come in: for now the server's announcement. On his very
// first time nothing distracts him.
class LoadInOpenModule : public Modulable {
public:
    bool checkCanOpen(const Data& loadData) override;
    void dispose() override;

protected:
    void doLoad(const Data& loadData) override;

private:
    bool shouldAnnounce() const;
};

} // namespace zk
