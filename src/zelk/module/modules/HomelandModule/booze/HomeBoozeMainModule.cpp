/*
 * Supplies the shared banquet page with the home's grades from HomelandManager, with one venue
 * name for every grade, and with the step that opens the details of a chosen grade.
 */
#include "loaddata/Homeland.h"
#include "module/ModuleManager.h"
#include "module/common/banquet/BanquetMain.h"
#include "state/people/HomelandManager.h"

namespace zk {

// Banquets in the player's home.
class HomeBoozeMainModule : public BanquetMain {
protected:
    std::vector<const BoozeGrade*> grades() const override { return the<HomelandManager>().getHomeBoozeCfg(); }
    std::string_view venue(int) const override { return "家园宴会区"; }
    void openDetails(int grade) override { the<ModuleManager>().open(HomeBoozeDetailData{grade}); }
};
ZK_MODULE(HomeBoozeMainModule)

} // namespace zk
