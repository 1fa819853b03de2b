/*
 * Wraps the world boss page to show the beast in the home. The inner page starts with zeros and is
 * filled from the hurt list, which is requested each time the panel is shown. The inner page calls
 * back into this class for help and for finding the beast, so both child pages are held here and
 * disposed of with the panel.
 */
#include "core/Language.h"
#include "module/common/window/HelpInfoPage.h"
#include "module/modules/MainModule/InfoPage/WorldBossInfoPage.h"
#include "protocol/Homeland.h"
#include "state/people/HomelandManager.h"
#include "state/world/TaskFindWayManager.h"

#include <utility>

namespace zk {

// The beast that has been called into the home: its life, who has hurt it most, and the way to it.
class HomeBossInfoPanel : public BasePage {
public:
    explicit HomeBossInfoPanel(Node* container) : BasePage(container) {
        _bossPos = the<HomelandManager>().getBossBirthPos();
        _infoPage = new WorldBossInfoPage(_root.get());
        _infoPage->load(WorldBossInfoData{.hpValue = 0,
                                          .hurtValue = 0,
                                          .rankList = std::vector<HurtRank>{{}},
                                          .isNotShowHuDunBtn = true,
                                          .showHelpInfoFunc = {this, &HomeBossInfoPanel::showHelp},
                                          .findBossFunc = {this, &HomeBossInfoPanel::findBoss}});
    }
    void dispose() override {
        if (!isDisposed()) {
            // The children go before the base class, as they were created on its root. The check
            // keeps a second call from repeating this.
            closeHelp();
            if (auto page = std::exchange(_infoPage, {})) page->dispose();
        }
        BasePage::dispose();
    }
    void showPage() override {
        BasePage::showPage();
        request(CGGetHomeBossHurtListReq{});
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&HomeBossInfoPanel::onGCGetHomeBossHurtListRsp, isRegister);
    }

private:
    void onGCGetHomeBossHurtListRsp(const GCGetHomeBossHurtListRsp& hurts) {
        // An answer can still come in after dispose has emptied _infoPage.
        if (!_infoPage) return;
        std::vector<HurtRank> ranks;
        // Ranks follow the order of the message, with no sorting here: the first row finds ranks
        // empty and gets 1. Shares are fractions turned into percent, so 0.256 becomes 25.6.
        for (const HurtRow& row : hurts.hurtList)
            ranks.push_back({int(ranks.size()) + 1, row.playerName, format("%.1f", row.hurt * 100)});
        _infoPage->updatePage({.hpValue = hurts.hpRate * 100, .hurtValue = hurts.hurt * 100, .rankList = ranks});
    }

    void findBoss() { sendHero("find_boss", {.worldPt = _bossPos, .selectData = {.autoAttack = true}}); }

    void showHelp() {
        // Only one help page at a time; closeHelp empties the field, which lets it be opened
        // again.
        if (_helpPage) return;
        _helpPage = new HelpInfoPage(_root.get());
        _helpPage->load(HelpInfoPageData{.infoList = {L("homelandmodule_boss_help")},
                                         .closeFunc = {this, &HomeBossInfoPanel::closeHelp}});
        _helpPage->setPosition(260, -240);
        _helpPage->showPage();
    }
    void closeHelp() {
        // The field is emptied before dispose runs, so a nested or later call finds nothing to
        // close.
        if (auto page = std::exchange(_helpPage, {})) page->dispose();
    }

    MapPos _bossPos;
    Ref<WorldBossInfoPage> _infoPage;
    Ref<HelpInfoPage> _helpPage;
};
ZK_PAGE(HomeBossInfoPanel)

} // namespace zk
