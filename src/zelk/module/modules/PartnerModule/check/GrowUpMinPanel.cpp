#include "loaddata/Partner.h"
#include "module/BasePage.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/PartnerModule/growthUp/BaseUpgradePanel.h"
#include "module/modules/PartnerModule/growthUp/BaseViewPanel.h"
#include "state/growth/GrowthSystemManager.h"

#include <cmath>

namespace zk {
namespace {

constexpr float ViewX = -202, SideX = 328;

} // namespace

// A growth system of another player, as soon as the server has told of it.
class GrowUpPanel : public BasePage {
public:
    explicit GrowUpPanel(Node* container) : BasePage(container) {
        _view = _root->add<BaseViewPanel>(true)->pos(ViewX, 0);
        _side = _root->add<BaseUpgradePanel>(true)->pos(SideX, 0);
    }
    void onChosen(const Data& data) override {
        _type = data.as<CheckGrowthData>().type;
        updatePanel();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GrowUpPanel::onAnswer<GCOtherGrowthDataRsp>, isRegister);
        registerCmd(&GrowUpPanel::onAnswer<GCOtherPlayerWingedLevelRsp>, isRegister);
        registerCmd(&GrowUpPanel::onAnswer<GCGetPlayerMagicWeaponDataRsp>, isRegister);
    }

private:
    template <class Answer> void onAnswer(const Answer& answer) {
        if (answer.growthData.type == _type) updatePanel();
    }

    void updatePanel() {
        _view->setType(_type);
        _view->setSpineShow();
        _view->showEquip();
        _view->showSkill();
        _view->showMateWelfare();
        const GrowthData* data = the<GrowthSystemManager>().getOtherGrowthData(_type);
        _side->setWar(data ? std::llround(the<GrowthSystemManager>().powerOf(*data)) : 0);
        _side->showPropertyList(growth::propsOf(data, false));
        if (data && data->level < 1) the<TipsWordManager>().showWord("系统未开启");
    }

    BaseViewPanel* _view;
    BaseUpgradePanel* _side;
    int _type = 1;
};
ZK_PAGE(GrowUpPanel)

} // namespace zk
