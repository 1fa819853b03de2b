#pragma once

// Copies, scenes and timed activities. They share one space of ids.
namespace zk::CopyDef {

// The types of copies.
enum Type : int {
    MainScene = 1, // the open world
    Hangup = 7,    // also the id of the activity
    Arena = 9,
    ExpTeam = 11,
    PVP = 13,
    NewTeam = 26,
    Ligeance = 30,
    Home = 49,
    RuneTower = 51,
    BOSS53 = 53,
    BOSS54 = 54,
    BOSS55 = 55,
    LocalBattle = 56,
    BattleField = 101,
    CrossBoss,
    CrossFairyland,
    Escort,
    ExpTower,
    Fairyland,
    FlaseFamBoss,
    FlyBoss,
    GangScene,
    GoldBattle,
    GoldVip,
    GrabBoss,
    MiJing,
    Money,
    Multiple,
    NewVip,
    PeakBattle,
    Pet,
    Plot,
    PlotBoss,
    PVPAcross,
    PVPAcrossReady,
    PVPReady,
    PVPTower,
    Question,
    Siege,
    Single,
    SingleBoss,
    Spring,
    SuperGoldVip,
    Tower,
    TowerDefense,
    WorldBoss,
    FamBoss = 111001,
};

// What tells copies of a type apart.
enum SecondType : int {
    sec_pet = 1,
    sec_wing,
    sec_mount,
    sec_mount_equip,
    sec_skill,
    sec_magicweapon,
    sec_matrix,
    sec_stone,
    sec_gem,
    sec_comder,
    sec_comder_equip,
    sec_equip,
    sec_exp,
    sec_money,
    sec_new_money,
    sec_new_exp,
    sec_vip_exp,
    sec_vip_money,
    sec_vip_3,
};

// Single copies and activities.
enum Id : int {
    RoastID = 1001, // also the main city
    COPY_ID_FAIRYLAND = 2090,
    COPY_ID_EXP_TEAM = 2701,
    COPY_ID_TOWER = 3001, // also the scene of its first floor
    COPY_ID_EXP_TOWER = 3101,
    COPY_ID_TOWER_DEFENSE = 3201,
    COPY_ID_SIEGE = 5001,
    COPY_BOOZE_ACT_ID,
    CollectId,
    COPY_ID_BATTLE_2,
    COPY_ID_ESCORT,
    COPY_ID_GOLD_BATTLE,
    COPY_ID_GRAB_BOSS,
    Copy_ID_LIGEAN,
    COPY_ID_PVP_READY,
    COPY_ID_PVPACROSS_READY,
    COPY_QUESTION,
    COPY_SPRING,
    LOVE_ID,
    COPY_ID_PVP_TOWER,
    COPY_ID_ARENA = 9001,
    COPY_ID_WEREWOLF_FIRST = 40001,
    COPY_ID_WEREWOLF_LAST = 40005,
};

// How far a player is with a copy.
enum State : int { StateNotOpen = 0, StateOpen = 1, StatePassed = 2, StateReward = 3 };

constexpr int ActStateDoing = 2; // an activity runs

} // namespace zk::CopyDef
