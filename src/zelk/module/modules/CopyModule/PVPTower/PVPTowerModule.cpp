/*
 * Switches between two pages of a tower contest, the entry page and the log of the last climb, and
 * takes the player in. Loading shows the entry page, whose callbacks lead back into this class;
 * the log button sends a request, and the answer replaces the entry page with a ranked table.
 * Closing that table calls showEntry again, so the two pages take turns in _pages.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/modules/MainModule/InfoPage/PVPTowerInfoPage.h"
#include "module/util/GameUtil.h"
#include "protocol/Battlefield.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr int Tower = CopyDef::COPY_ID_PVP_TOWER;

// The way into the tower that players fight their way up, or how everybody has fared in the last climb.
class PVPTower : public UIModule {
public:
    bool renewPage() override { return false; } // the whole screen opens anew

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&PVPTower::onLog, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPTower::onClose});
        showEntry();
    }

private:
    // Serves both for loading and as the closeFunc of the log, which is why it clears _pages
    // before it shows its own page. Without a configuration the page gets level 0 and no rewards.
    void showEntry() {
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(Tower);
        PVPTowerEnterData data{.level = copy ? copy->level : 0,
                               .openTime = L("copy_new_huashankaiqishijian"),
                               .closeFunc = {this, &PVPTower::onClose},
                               .enterFunc = {this, [this] { onEnter(); }},
                               .showRuleFunc = {this, [this] { onRule(); }},
                               .showLogFunc = {this, [this] { request(CGHuaShanLogDataReq{}); }},
                               .showHonerShopFunc = {this, [this] { onShop(); }}};
        if (copy) data.rewardItems = copy->rewardDescList;
        _pages.dispose(); // the log
        _pages.show("PVPTowerEnterPage", _root.get(), data);
    }
    void onRule() {
        the<ModuleManager>().open(CopyRuleData{.title = L("rule_huashanbiaoti"), .rule = L("rule_huashanneirong")});
    }
    void onShop() { the<ModuleManager>().open(ShopData{.openPage = 4}); }
    void onLog(const GCHuaShanLogDataRsp& answer);
    void onEnter();
};

void PVPTower::onLog(const GCHuaShanLogDataRsp& answer) {
    // Asks for the log page in particular, because the entry page is normally up when the answer
    // comes and must not block it. The cast gives null for another page as well as for none.
    if (dynamic_cast<PVPTowerLogPage*>(_pages.current())) return;
    PVPTowerLogData data{.closeFunc = {this, &PVPTower::showEntry}};
    for (const HuaShanLogRow& row : answer.battleLogList)
        data.logInfo.push_back({.name = GameUtil::getServerAndName(row.playerId, row.roleName),
                                .maxFloor = row.maxFloor,
                                .killed = row.maxKill,
                                .maxKilled = row.multiKill,
                                .score = row.score});
    // Highest score first; equal scores keep the order of the answer. Ranks are given after
    // sorting and are not shared: scores of 50, 80, 80 become 80, 80, 50 with ranks 1, 2, 3.
    std::ranges::stable_sort(data.logInfo, std::greater(), &PVPTowerLogData::Row::score);
    for (std::size_t i = 0; i < data.logInfo.size(); ++i) data.logInfo[i].rank = int(i) + 1;
    _pages.dispose();
    _pages.show("PVPTowerLogPage", _root.get(), data);
}

void PVPTower::onEnter() {
    if (the<RoleManager>().getCopyId() == Tower) return tellKey("copy_tips_yizaigaichangjing");
    if (the<CopyManager>().getCopyActivityTime(Tower) <= 0) return tellKey("copy_tips_huodongweikaiqi");
    double left = the<CopyManager>().getLeavePVPTowerSceneTime();
    // What is left of the wait since he last left the tower. Were ENTER_CD 30, with him leaving at
    // 1000 and now being 1010.5, 19.5 would remain and 20 be told. Rounding up keeps the last
    // fraction of a second from counting as 0. A leaving time of 0 or less means no wait.
    int wait = int(std::ceil(ENUM::PVP_TOWER::ENTER_CD - GameUtil::getTimerS() + left));
    if (left > 0 && wait > 0) return tellKey("copy_new_jinrucdzhong", wait);
    if (!the<CopySceneManager>().checkToSceneAndShowReason(Tower)) return;
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = Tower});
    the<ModuleManager>().close("CopyHall");
    onClose();
}

} // namespace
ZK_MODULE(PVPTower)
} // namespace zk
