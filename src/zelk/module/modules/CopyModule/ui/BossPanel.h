#pragma once
#include "core/Tables.h"
#include "module/BasePage.h"
#include "module/modules/CopyModule/ui/BossWalk.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/WorldBossInfoPage.h"
#include "protocol/Boss.h"
#include "tables/Boss.h"

namespace zk {

class HelpInfoPage;

// What the panels beside a boss have in common: where the bosses of the scene stand and the ways to them and out, what
// a boss gives, and what is told of the player's fatigue. They draw the pages of the fight and feed them.
class BossPanel : public CopyInfoUI {
public:
    void dispose() override;
    void expand(bool isExpand) override; // what lies beside the panel closes with it

protected:
    struct Boss {
        std::uint32_t bossId = 0;
        MapPos at{};
        ItemId shieldGiftId = 0;
    };

    // The bosses of the scene that such a table knows, or all of them. Nothing else works before.
    template <class Config> void readBosses(bool onlyKnown = true) {
        for (const auto& [id, at] : placesOfBosses()) {
            const Config* cfg = require<Config>().find(id);
            if (!cfg && onlyKnown) continue;
            Boss& boss = _bosses[id] = {id, at};
            if (!cfg) continue;
            _exitGateway = cfg->exit;
            _isCross = cfg->InterService == 1;
            if constexpr (requires { cfg->shieldGiftId; }) boss.shieldGiftId = cfg->shieldGiftId;
        }
    }
    static std::map<std::uint32_t, MapPos> placesOfBosses();
    const Boss* boss(std::uint32_t bossId) const;

    // Ways. The exit is a gateway, to which the main screen's button leads.
    void showExit();
    void findExitPos() { _walk.toObj(_exitGateway, "find_exit_pos"); }
    void findBoss(std::uint32_t bossId);

    // Gifts. Which boss they are for, the panel says.
    void registerGifts(bool isRegister);
    virtual const Boss* standsAt() const { return nullptr; }
    virtual bool keepsPackets() const { return false; } // also once he has left
    void onGetGangGiftRsp(const GCGetBossGangGiftRsp& pool);
    void onGangGiftNofity(const GCBossGangGiftNofity& packets);
    void onShieldGiftNofity(const GCBossShieldGiftNotify& shield);

    // His fatigue is full, or nearly.
    void registerFatigue(bool isRegister) { registerCmd(&BossPanel::onPiLaoManNotify, isRegister); }
    void onPiLaoManNotify(const GCBossFatigueCdNotify&);
    void warnOfFatigue(std::int64_t value, int most); // once

    void showHelp(std::string_view textKey);
    template <class Page> Ref<Page> makePage(const Data& data, Point at = {}) {
        Ref<Page> page = new Page(_root.get());
        page->load(data);
        page->pos(at.x, at.y);
        return page;
    }
    template <class Page> static void closePage(Ref<Page>& page) {
        if (auto closed = std::exchange(page, {})) closed->dispose();
    }
    static std::vector<HurtRank> ranks(const std::vector<HurtRow>& hurts, bool knowsTeams = false);

    // One title above the page, or two rankings to choose from: "Single" and "Gang".
    static constexpr float TitleHeight = 36;
    void showTitle(std::string_view text);
    void showTabs(std::string_view firstWord, Callback<void(const std::string& name)> onTab);
    void selectTab(const std::string& name);

    std::map<std::uint32_t, Boss> _bosses;
    ObjId _exitGateway;
    bool _isCross = false; // players of all servers meet here
    BossWalk _walk;
    Ref<WorldBossGangGiftPage> _gangGiftPage;

private:
    Ref<HelpInfoPage> _helpInfoPage;
    Ref<Node> _title;
    std::string _firstWord;
    bool _hasGifts = false, _isWarned = false;
};

} // namespace zk
