#pragma once
#include "events/Copy.h"
#include "events/World.h"
#include "module/common/fight/FightParts.h"
#include "module/common/window/HelpInfoPage.h"
#include "protocol/Boss.h"
#include "protocol/Combat.h"
#include "protocol/World.h"
#include "tables/Boss.h"

namespace zk {

struct FairylandInfoData {
    int floor = 1;
    int killNum = 0;
    bool isHaveBoss = false;
    bool isHaveBuff = false;
    TapFunc useItemFunc{};               // buys the buff
    Callback<void()> showItemInfoFunc{}; // tells about it
};

// What both tabs share: the rules, in a window on the panel that outlasts a change of tabs.
class FairylandPage : public FightPage {
public:
    using FightPage::FightPage;
    void dispose() override;

protected:
    void onUnload() override { closeHelp(); }
    void showHelp();
    void closeHelp();

private:
    Ref<HelpInfoPage> _help;
};

// The task of a fairyland's floor, the buff that can be bought there, and the ways to the floors beside it.
class FairylandInfoPage : public FairylandPage {
public:
    using FairylandPage::FairylandPage;
    static bool hasBuff(); // the player has the one that is sold there
    static bool isOpen(int floor, int keyFlag); // he has paid his keys for it
    void updateKillNum(int killNum);
    void onGateWayEvent(const GateWayEvent& gate); // the hero stands at a gateway

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void addTask(const FairylandInfoData& data);
    void addBuff(const FairylandInfoData& data);
    void addWay(const ObjId& gate, std::string_view text, std::string_view reason, float x);
    template <class News> void onBuffs(const News&) { showBuff(); }
    void showBuff();
    void askForKeys(int cost, const Callback<void()>& enter);

    int _floor = 1, _goal = 0;
    RichText* _kills = nullptr;
    Node* _got = nullptr;
    Button* _use = nullptr;
};

// The bosses of the floor: all of them, or who has hurt the one that the player stands at.
class FairylandBossInfoPage : public FairylandPage {
public:
    using FairylandPage::FairylandPage;
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onNear(const GCGetNearBossInfoRsp& near);
    void onHurts(const GCGetBossHurtListRsp& hurts);
    void onBosses(const GCGetSceneBossHPListRsp& bosses);
    void onEnter(const GCObjEnterNotify& objs);
    void onLeave(const GCObjLeaveNotify& objs);
    void setBoss(std::uint32_t bossId, const ObjId& objId);
    void findBoss(Button* target);
    void showBosses(bool isShown);
    void buildRanks();

    std::map<std::uint32_t, MapPos> _places; // of the fairyland's bosses here
    std::uint32_t _bossId = 0;               // that he stands at, 0 for none
    ObjId _bossObj;
    Ref<Node> _all, _one; // one of them is shown
    BossList* _list = nullptr;
    BossLife* _life = nullptr;
    HurtRanks* _ranks = nullptr;
    RichText* _own = nullptr;
};

struct FairylandItemInfoData {
    ItemId itemId = 0;
    bool isHaveBuff = false;
    TapFunc useFunc{};
    Callback<void()> closeFunc{};
    float opacity = 125;
};

// The item that stands for the buff, with a button that uses it.
class FairylandItemInfoPage : public FightPage {
public:
    using FightPage::FightPage;

protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
