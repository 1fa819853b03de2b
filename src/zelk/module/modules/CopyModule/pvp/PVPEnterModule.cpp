/*
 * Gives the shared duel window its title picture and two pages, and takes the page to open first
 * from the load data.
 */
#include "loaddata/Arena.h"
#include "module/modules/CopyModule/pvp/DuelEnterModule.h"

namespace zk {

class PVPEnterModule : public DuelEnterModule {
public:
    PVPEnterModule() : DuelEnterModule("word/xianjiedoufa_zi_xianjiedoufa.png", "PVPActPanel", "PVPRankPanel") {}

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<PVPEnterData>().openPage; }
};
ZK_MODULE(PVPEnterModule)

} // namespace zk
