#pragma once
#include "module/UIModule.h"
#include "state/item/ItemData.h"

namespace zk {

struct RuneConfig;

// What there is to know about a rune.
class RubbleTipsPopModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void fill(const ItemData& rune, const RuneConfig& cfg);
};

} // namespace zk
