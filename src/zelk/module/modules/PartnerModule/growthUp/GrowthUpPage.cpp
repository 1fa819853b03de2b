/*
 * Puts the view, attribute and material panels of the player's own growth system on a page and
 * leaves their content to a GrowthUpProcessor. Choosing a tab hands its type to openUpdate(),
 * which redraws the panels. Loading, unloading and disposal are passed on to the processor as
 * well.
 */
#include "engine/RichText.h"
#include "module/BasePage.h"
#include "module/manager/LinkManager.h"
#include "module/modules/PartnerModule/GrownSystemPage.h"
#include "module/modules/PartnerModule/growthUp/BaseConsumePanel.h"
#include "module/modules/PartnerModule/growthUp/BaseUpgradePanel.h"
#include "module/modules/PartnerModule/growthUp/BaseViewPanel.h"
#include "module/modules/PartnerModule/growthUp/GrowthUpProcessor.h"
#include "module/util/Palette.h"
#include "state/growth/GrowthSystemManager.h"

namespace zk {
namespace {

constexpr float ViewX = -202, SideX = 328, ConsumeY = -224, WaysY = -220;

} // namespace

// A growth system with its equipment and every form that it has had.
class GrowthUpPage : public BasePage {
public:
    explicit GrowthUpPage(Node* container) : BasePage(container) {
        auto* view = _root->add<BaseViewPanel>(false)->pos(ViewX, 0);
        auto* side = _root->add<BaseUpgradePanel>(false)->pos(SideX, 0);
        auto* consume = _root->add<BaseConsumePanel>()->pos(ViewX, ConsumeY);
        _ways = _root->add<RichText>("", 16, Palette::COLOR_NEW_5)->anchor(.5f, .5f)->pos(SideX, WaysY);
        _ways->align(Align::Centre)->wrap(360)->onLink({this, [](const LinkEvent& link) {
                                                            the<LinkManager>().gotoLink(link.target);
                                                        }});
        // The popups go into the container's parent, outside this page's own nodes. The processor
        // has to exist before the practice button can be tied to it.
        _processor = new GrowthUpProcessor({view, side, consume, container->parent()});
        view->onPractice({_processor.get(), &GrowthUpProcessor::openPractice});
    }

    void onChosen(const Data& data) override {
        int type = data.as<GrownPageData>().growType;
        _ways->set(the<GrowthSystemManager>().getDanYaoSource(type));
        _processor->openUpdate(type);
    }
    void dispose() override {
        // The processor works on the panels by pointer, so it is disposed of before the base class
        // takes its turn.
        _processor->dispose();
        BasePage::dispose();
    }

protected:
    void doLoad(const Data&) override { _processor->load(); }
    void onUnload() override {
        // It is unloaded first, while the page is still whole.
        _processor->unload();
        BasePage::onUnload();
    }

private:
    RichText* _ways;
    Ref<GrowthUpProcessor> _processor;
};
ZK_PAGE(GrowthUpPage)

} // namespace zk
