/*
 * Shows one growth system of another player, looks on the left and properties on the right.
 * CheckGrowthModule asks the server, while this page notes the type and reads the data from
 * GrowthSystemManager. updatePanel draws that data or, as long as there is none, puts up a waiting
 * sign; an answer for the type on show runs it again.
 */
#include "loaddata/Partner.h"
#include "module/BasePage.h"
#include "module/UIManager.h"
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
        _panels = _root->add<Node>()->visible(false);
        _view = _panels->add<BaseViewPanel>(true)->pos(ViewX, 0);
        // With true the panel has a longer list and leaves out gifts, next step and help, which
        // belong to raising one's own system.
        _side = _panels->add<BaseUpgradePanel>(true)->pos(SideX, 0);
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
    void onUnload() override {
        the<UIManager>().hideWaitingAction(this);
        _panels->visible(false); // the next player is another one
        BasePage::onUnload();
    }

private:
    // Serves three messages that each carry growthData. Just its type is used here; the values
    // come from the manager.
    template <class Answer> void onAnswer(const Answer& answer) {
        if (answer.growthData.type == _type) updatePanel();
    }

    // What showed before stays until the server has told.
    void updatePanel() {
        const GrowthData* data = the<GrowthSystemManager>().getOtherGrowthData(_type);
        // The sign goes over the left half while an earlier system is still on show, and into the
        // middle when the page is empty.
        if (!data) return the<UIManager>().showWaitingAction(this, _root.get(), _panels->visible() ? ViewX : 0, 0);
        the<UIManager>().hideWaitingAction(this);
        _panels->visible(true);
        // The type has to be set first, as the calls below don't name it.
        _view->setType(_type);
        _view->setSpineShow();
        _view->showEquip();
        _view->showSkill();
        _view->showMateWelfare();
        // Rounds to the nearest whole number, so 1234.6 shows as 1235 where a cast would give
        // 1234.
        _side->setWar(std::llround(the<GrowthSystemManager>().powerOf(*data)));
        _side->showPropertyList(growth::propsOf(data, false));
        if (data->level < 1) the<TipsWordManager>().showWord("系统未开启");
    }

    Node* _panels;
    BaseViewPanel* _view;
    BaseUpgradePanel* _side;
    int _type = 1;
};
ZK_PAGE(GrowUpPanel)

} // namespace zk
