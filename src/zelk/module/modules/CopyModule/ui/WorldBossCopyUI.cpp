/*
 * Fills a boss panel for a scene with a single boss and refreshes it from the hurt list. initUI
 * reads the bosses, puts up an info page with placeholder values and then asks for the list, whose
 * answer replaces them. Buttons on that page lead back here to open the shield gift, ask for the
 * guild gift, show help or find the boss. The two gifts share one place, so each closes the other.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/modules/CopyModule/ui/BossPanel.h"
#include "state/world/HangupManager.h"

namespace zk {
namespace {

constexpr Point BesidePanel{475, -130};

// The world boss, the only one of its scene.
class WorldBossCopyUI : public BossPanel {
public:
    void dispose() override {
        // Guards the pages of this class; the base is called either way.
        if (!isDisposed()) {
            closePage(_shieldGiftPage);
            closePage(_infoPage);
        }
        BossPanel::dispose();
    }
    void expand(bool isExpand) override {
        // The gift lies beside the panel, so it goes when the panel is folded away.
        if (!isExpand) closePage(_shieldGiftPage);
        BossPanel::expand(isExpand);
    }

protected:
    void registerAll(bool isRegister) override {
        registerGifts(isRegister);
        registerFatigue(isRegister);
        registerCmd(&WorldBossCopyUI::onBossHurtListRsp, isRegister);
    }
    void initUI() override {
        // Comes first, because bossId() gives 0 while _bosses is empty and the request below needs
        // the real id.
        readBosses<BossConfig>(false);
        // The page has to exist before the request, as onBossHurtListRsp uses _infoPage without a
        // check.
        showInfoPage();
        request(CGGetBossHurtListReq{bossId()});
        showExit();
        the<HangupManager>().setHangup(true);
    }
    const Boss* standsAt() const override { return _bosses.empty() ? nullptr : &_bosses.begin()->second; }
    bool keepsPackets() const override { return true; } // the victory takes him out sooner than they are gone

private:
    std::uint32_t bossId() const { return standsAt() ? standsAt()->bossId : 0; }

    void showInfoPage() {
        _infoPage = makePage<WorldBossInfoPage>(
            WorldBossInfoData{.hpValue = 0,
                              .hurtValue = 0,
                              .rankList = std::vector<HurtRank>{{1, "1", "1"}}, // until the first ranking
                              .showShieldGiftFunc = {this, &WorldBossCopyUI::showShieldGiftPage},
                              .showGangGiftFunc = {this, &WorldBossCopyUI::askForGangGift},
                              .showHelpInfoFunc = {this, [this] { showHelp("copy_new_shijiebossmiaoshu"); }},
                              .findBossFunc = {this, [this] { findBoss(bossId()); }}});
    }
    // One of the two at a time: they share the place beside the panel.
    void askForGangGift() {
        closePage(_shieldGiftPage);
        request(CGGetBossGangGiftReq{bossId()});
    }
    void showShieldGiftPage() {
        // A second tap while the page is open does nothing, nor does a tap without a boss.
        if (_shieldGiftPage || !standsAt()) return;
        closePage(_gangGiftPage);
        _shieldGiftPage = makePage<WorldBossShieldGiftPage>(
            WorldBossShieldGiftData{standsAt()->shieldGiftId, {this, [this] { closePage(_shieldGiftPage); }}},
            BesidePanel);
    }
    void onBossHurtListRsp(const GCGetBossHurtListRsp& hurts) {
        // No life left counts as fallen, and the walk is told before the page is refreshed.
        if (hurts.hpRate <= 0) _walk.onFallen(bossId());
        // Both rates come as fractions: 0.25 is handed on as 25.
        _infoPage->updatePage(
            {.hpValue = hurts.hpRate * 100, .hurtValue = hurts.hurt * 100, .rankList = ranks(hurts.hurtList)});
    }

    Ref<WorldBossInfoPage> _infoPage;
    Ref<WorldBossShieldGiftPage> _shieldGiftPage;
};

} // namespace
ZK_CLASS(WorldBossCopyUI)
} // namespace zk
