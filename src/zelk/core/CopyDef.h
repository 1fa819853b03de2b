#pragma once

// Copies, scenes and timed activities. They share one space of ids.
namespace zk::CopyDef {

// The types of copies.
enum Type : int {
    MainScene = 1, // the open world
    Hangup = 7, Arena = 9, ExpTeam = 11, PVP = 13, NewTeam = 26, Home = 49, BOSS53 = 53, BOSS54 = 54, BOSS55 = 55,
    BattleField = 101, CrossBoss, CrossFairyland, Escort, ExpTower, Fairyland, FlaseFamBoss, FlyBoss, GangScene, GoldBattle, GoldVip, GrabBoss, MiJing,
    Money, Multiple, NewVip, PeakBattle, Pet, Plot, PlotBoss, PVPAcross, PVPAcrossReady, PVPReady, PVPTower, Question, Siege, Single, SingleBoss,
    Spring, SuperGoldVip, Tower, TowerDefense, WorldBoss,
};

// Single copies and activities.
enum Id : int {
    RoastID = 1001, // also the main city
    COPY_ID_TOWER = 3001, COPY_ID_FAIRYLAND = 2090, COPY_ID_SIEGE = 5001, COPY_BOOZE_ACT_ID = 5002, CollectId = 5003,
};

constexpr int ActStateDoing = 2; // an activity runs

} // namespace zk::CopyDef
