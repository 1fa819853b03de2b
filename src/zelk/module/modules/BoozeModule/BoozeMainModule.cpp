/*
 * Supplies the common banquet page with the city's grades and hands the chosen one on to the
 * booking page, which looks it up by that number.
 */
#include "loaddata/Booze.h"
#include "module/ModuleManager.h"
#include "module/common/banquet/BanquetMain.h"
#include "state/people/BoozeManager.h"

namespace zk {

// Banquets in the city.
class BoozeMainModule : public BanquetMain {
protected:
    std::vector<const BoozeGrade*> grades() const override { return the<BoozeManager>().getBoozeCfg(); }
    void openDetails(int grade) override { the<ModuleManager>().open(BoozeDetailData{grade}); }
};
ZK_MODULE(BoozeMainModule)

} // namespace zk
