#pragma once
#include "core/Processable.h"
#include "protocol/Homeland.h"
#include "tables/Homeland.h"

namespace zk {

// Banquets in the city: who has booked them, and which are being held.
class BoozeManager : public BaseManager {
public:
    static constexpr int Days = 3, Times = 6;
    struct BookState {
        BoozeState state = BoozeState::Free;
        bool isSelf = false;
    };

    void registerAll(bool isRegister) override;
    void clear() override;

    std::vector<const BoozeGrade*> getBoozeCfg() const;
    const BoozeGrade* getBoozeCfg(int index) const; // nothing for an unknown one
    std::string getBoozeName(int key) const;
    void requestBookDataList(int index) { request(CGGetBoozePreBookDataReq{index}); }
    void requestBook(const CGBoozePrebookReq& booking) { request(booking); }
    BookState getBookState(int key, int day, int slot) const;
    const BoozeRow* getBoozeData(int key, int day, int slot) const; // nothing while it is free

    void requestGoingBooz() { request(CGGetBoozeDataReq{}); }
    const BoozeRow* getGoing(int grade) const; // the first one; nothing while none is held
    void onClickHaninBooze(int index);         // the hero goes there

private:
    template <class Answer> void onBooked(const Answer& answer) { _booked[answer.posIndex] = answer.boozeList; }
    void onGCGetBoozeDataRsp(const GCGetBoozeDataRsp& answer) { _going = answer.boozeMap; }

    std::map<int, std::vector<BoozeRow>> _booked; // by key
    std::map<int, std::vector<BoozeRow>> _going;  // by grade
};

} // namespace zk
