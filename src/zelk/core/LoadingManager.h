#pragma once
#include "core/Processable.h"

namespace zk {

// What a player needs before he can play: the requests that the managers send while the loading bar runs, and the
// pictures and tips that it shows meanwhile.
class LoadingManager : public Disposable {
public:
    struct BackImages {
        std::vector<std::string> images, tips, activeImages;
    };
    const BackImages& getBackImageCfg() const;
    int getRandomBackImage() const; // a place in its list, from 1, 0 for none; so is the next
    int getRandomTip() const;
    std::vector<int> getRandomActiveImage() const; // up to three

    // Sends all of them, and tells after each answer how many have come.
    void startRequestData(Callback<void(int index, int count)> progress);
    void requestMissing(); // once more, after a lost connection
    bool isWaiting() const { return !_waiting.empty(); }
    void removeCallback() { _progress = {}; }

private:
    friend struct StartupEntry;
    template <class Answer> void onAnswer(const Answer&) { answered(nameHash(typeName<Answer>())); }
    void answered(std::uint32_t message);

    std::vector<std::uint32_t> _waiting; // answers still to come
    int _count = 0;
    Callback<void(int, int)> _progress;
};

// ZK_STARTUP(CGBagDataReq, GCBagDataRsp) in a manager's source file asks for its data at every login.
struct StartupEntry {
    template <class Request, class Answer> static StartupEntry of() {
        return StartupEntry(nameHash(typeName<Answer>()), [](LoadingManager& loading) {
            the<MsgManager>().registerMsg(&loading, &LoadingManager::onAnswer<Answer>, MsgManager::MSG_MIN_LEVEL);
            the<MsgManager>().request(Request{});
        });
    }

private:
    StartupEntry(std::uint32_t answer, void (*send)(LoadingManager&));
};
#define ZK_STARTUP(Request, Answer)                                                                                    \
    static const ::zk::StartupEntry startupEntryOf##Request = ::zk::StartupEntry::of<Request, Answer>();

} // namespace zk
