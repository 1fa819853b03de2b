#pragma once
#include "practice/PracticeServer.h"

// What the features of a couple ask of each other.
namespace zk {

// Why the server refuses what a couple, or who wants to be one, asks for.
enum MarriageError : int {
    AlreadyMarried = 126001,
    OtherIsMarried,
    SameSex,
    LevelTooLowToMarry,
    TooLittleIntimacy,
    RingMissing,
    OtherConsiders,
    OtherIsBusy,
    ProposalIsOver,
    OtherIsAway,
    OtherCantPay,
    NotMarried,
    NotTogether,
    OtherDidntCome,
    NotYetDue,
};

PlayerId practiceSpouse(const PracticeRole& role);          // "" for who isn't married
PracticeRole* practiceSpouseRole(PracticePlayer& player);   // here or away, nothing for who is played by the server
PracticePlayer* practiceSpouseHere(PracticePlayer& player); // in the game
void practiceBeginCouple(PracticePlayer& player);           // what it grows together, unless it has begun already
void practiceExpectChild(PracticePlayer& player);           // unless the couple has one
void practiceChildGrew(PracticePlayer& player);             // the other parent gets something

} // namespace zk
