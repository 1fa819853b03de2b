#pragma once
#include "module/modules/CopyModule/ui/BossWalk.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/CopyUINode.h"
#include "protocol/FieldBoss.h"
#include "protocol/Player.h"
#include "protocol/World.h"

namespace zk {

// Base of the panels of scenes with field bosses. While the player stands at none of them it lists all, with their life
// or when they are back; at one it shows who has hurt it. Each fallen boss has a tomb where it stood.
class BossCopyUI : public CopyInfoUI {
public:
    void dispose() override;
    void expand(bool isExpand) override;

protected:
    // What tells the scenes apart, beside what a panel draws.
    struct Style {
        int mode = 1;           // PK mode that the player takes there
        std::string_view tip{}; // that tells him so
        std::string_view title{}, rule{};
    };
    explicit BossCopyUI(const Style& style) : _style(style) {}

    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onUnload() override;

    // What a panel does itself.
    virtual void addOwn() {}                                                  // its own parts, once it is loaded
    virtual void showBoss(const GCGetNewBossHurtListRsp& hurts) = 0;          // that he stands at
    virtual void onBossListRsp(const GCGetSceneNewBossHPListRsp& bosses) = 0; // either of the lists below
    virtual bool isFollowed(std::uint32_t bossId) const { return _bosses.contains(bossId); }
    virtual double backIn(double refreshTime) const { return refreshTime / 1000; } // seconds
    virtual bool hidesLife(std::uint32_t) const { return false; }
    virtual void requestAllBossList() { request(CGGetSceneNewBossHPListReq{AllBosses}); }
    virtual void updateLeftTime(std::int64_t now);

    void showAllBossList(const GCGetSceneNewBossHPListRsp& bosses, bool reload = false);
    void showOtherBossList(const GCGetSceneNewBossHPListRsp& bosses);
    BossRow rowOf(const GCGetNewBossHurtListRsp& hurts) const;
    void onBossHurtListRsp(const GCGetNewBossHurtListRsp& hurts);

    enum Way { AllBosses = 0, OtherBosses = 1, Elite = 17 };
    Ref<CopyUINode> _uiNode; // while it is loaded
    BossWalk _walk;

private:
    struct Boss {
        MapPos at{};
        std::string name{};      // rich text
        std::string sceneName{}; // on its tomb
        int order = 0;
        double leftTime = 0; // seconds until it is back
        ObjId tomb{};
    };
    void findBosses();
    std::vector<BossRow> rows(const GCGetSceneNewBossHPListRsp& bosses, std::uint32_t without, int firstSlot);
    void countDown(BossRow& row, int slot);
    void showTomb(const Boss& boss, bool isDead);

    void onGetNearBossRsp(const GCGetNearNewBossInfoRsp& near);
    void onObjEnterNotify(const GCObjEnterNotify& objs);
    void onObjLeaveNotify(const GCObjLeaveNotify& objs);
    void follow(std::uint32_t bossId, const ObjId& objId);
    void onRuleClicked();
    void onFindBossClicked(std::uint32_t bossId);
    void onOtherBossClicked();

    Style _style;
    std::map<std::uint32_t, Boss> _bosses;
    std::map<int, double> _refreshTimes; // seconds until a boss is back, by its row; rows of the other list come later
    std::uint32_t _curBossId = 0;        // that he stands at, 0 for none
    ObjId _curBossObjId;
    int _showBossListTime = 0; // seconds until the list is asked for again, 0 while it isn't shown
};

} // namespace zk
