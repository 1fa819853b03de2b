#pragma once
#include "module/modules/CopyModule/ui/BossPanel.h"
#include "protocol/Player.h"
#include "protocol/World.h"

namespace zk {

// Base of the panels of scenes with several bosses that come back. While the player stands at none of them it lists all
// and asks anew every 5 seconds; at one it shows its life and who has hurt it most, players or guilds.
class BossSceneCopyUI : public BossPanel {
public:
    void dispose() override;
    void expand(bool isExpand) override;

protected:
    // What tells the scenes apart, beside what a panel does itself.
    struct Style {
        std::string_view rule{};                    // text of the help
        std::string_view firstTab = "gerenpaihang"; // word of the first ranking; none has no tabs
        bool knowsTeams = false;                    // the ranking holds teams too
        bool marksOwner = false;                    // the first of the ranking owns the boss
        bool byLife = true;                         // the order of the lists, else by id
    };
    explicit BossSceneCopyUI(const Style& style) : _style(style) {}

    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

    virtual std::string listTitle() const = 0;
    virtual void askStates() = 0;               // when fallen bosses are back
    virtual std::optional<int> fatigue() const; // nothing where it doesn't matter
    virtual int fatigueKey() const;             // property that tells it
    virtual int mostFatigue() const;
    virtual void showRules() { showHelp(_style.rule); }
    void showStates(const std::map<std::uint32_t, int>& states); // seconds by boss

    const Boss* standsAt() const override { return boss(_curBossId); }

private:
    void onGetNearBossRsp(const GCGetNearBossInfoRsp& near);
    void onObjEnterNotify(const GCObjEnterNotify& objs);
    void onObjLeaveNotify(const GCObjLeaveNotify& objs);
    void follow(std::uint32_t bossId, const ObjId& objId);
    void onBossHurtListRsp(const GCGetBossHurtListRsp& hurts);
    void onSceneBossHpListRsp(const GCGetSceneBossHPListRsp& bosses);
    void onUpdatePlayerDataRsp(const GCPlayerDataUpdata& change);

    void onChangeTitle(const std::string& tab);
    void showOtherBosses();
    void findListBoss(Button* go);
    std::vector<SceneBoss> rows(const GCGetSceneBossHPListRsp& bosses, std::uint32_t without) const;
    WorldBossInfoData ranking() const; // of the chosen tab

    Style _style;
    Ref<WorldBossInfoPage> _infoPage;
    Ref<WorldBossListPage> _listPage;
    Ref<WorldBossOtherListPage> _otherListPage;
    std::vector<HurtRank> _players, _guilds;
    std::string _curSelect; // tab, empty until there is a boss to show
    std::uint32_t _curBossId = 0;
    ObjId _curBossObjId;
};

} // namespace zk
