#pragma once
#include "loaddata/Copy.h"
#include "protocol/World.h"
#include "state/copy/CopyProcessor.h"
#include "state/copy/CopySceneManager.h"

#include <functional>
#include <set>

namespace zk {

// What a type of copy does when the hero dies, passes it, leaves it or wants in, and what its activities show. A type
// with rules of its own derives from it and replaces what differs: "Processor7" is the one of type 7.
class BaseProcessor : public CopyProcessor {
public:
    using EnterFunc = std::function<bool(const CopyEntry&)>;

    static BaseProcessor& current();     // of the scene that the player is in
    bool isOfThisCopy(int copyId) const; // a message that names no copy is as well

    void unload() override;
    void onLeaveWorld() override { _pickData.reset(); }

    // The side bar's tabs, as the table holds them, and one more that comes and goes.
    virtual std::vector<CopyTitle>& getTitleInfoList();
    virtual std::optional<CopyTitle> getExchangeInfo() { return {}; }
    virtual void reqCopyInfo(); // asks for the state of the copy, where the type has one

    // The end. What was picked up counts to the result, and is forgotten with it.
    void setPickItems(std::optional<GCCopyPickItemInfoRsp> items) { _pickData = std::move(items); }
    const std::optional<GCCopyPickItemInfoRsp>& getPickData() const { return _pickData; }
    virtual CopyOverData getResultData(const GCCopyResultNotify& result,
                                       std::optional<GCCopyPickItemInfoRsp> pickData = {});
    virtual std::optional<CopyOverData> getAccomplishData(const GCGetAccomplishRewardRsp& sweep);
    static std::string getShowNum(std::int64_t number); // "1.20万"

    // Coming back to life.
    virtual ReliveData getReliveData(const GCPlayerDeadNotify& death);
    virtual ReliveData getForceReliveData(ReliveWay where);
    virtual int canAutoRelive(); // 1 for nothing, 4 for gold, 0 not at all
    virtual void requestRelive(ReliveWay where);

    // Leaving.
    void doExitCopy(bool atOnce = false) override;
    void toNextScene() override;
    virtual void reqExitCopy();

    // Entering. With tips a refusal tells its reason.
    virtual int getEnterCount(const CopyConfig& copy); // free entries a day
    virtual bool checkEnterEvil(const CopyConfig& copy, bool tips);
    virtual bool checkEnterLevel(const CopyConfig& copy, bool tips);
    virtual bool checkEnterCount(const CopyConfig& copy, bool tips);
    virtual bool checkEnterTicket(const CopyConfig& copy, bool tips);
    virtual bool checkAndEnterScene(const CopyEntry& entry);
    virtual bool checkEnterCdt(const CopyEntry& entry, const EnterFunc& enterFunc) { return enterFunc(entry); }

    // A timed activity, every second: its icon on the main screen and, once it has opened, a notice.
    virtual bool isActFuncOpen(const CopyActConfig& act);
    virtual void updateActTime(int actId, const CopyActConfig& act, int leftTime);
    virtual void updateActIcon(int actId, const CopyActConfig& act, int leftTime);
    virtual void updateActTips(int actId, const CopyActConfig& act, int leftTime);
    virtual void onActIconClicked(int linkId);

private:
    std::optional<GCCopyPickItemInfoRsp> _pickData;
    std::set<int> _actTipLocks; // activities whose notice has been shown
};

} // namespace zk
