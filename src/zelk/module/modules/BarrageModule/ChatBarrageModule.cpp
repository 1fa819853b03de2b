/*
 * Lets chat lines from chosen channels fly over the screen: the load data brings the channel list,
 * and a chat event whose channel is on it becomes a line for the lanes that doLoad creates.
 */
#include "events/Chat.h"
#include "loaddata/Barrage.h"
#include "module/UIModule.h"
#include "module/modules/BarrageModule/BarrageLanes.h"
#include "state/people/ChatText.h"

#include <algorithm>

namespace zk {

// What is said on some channels flies over the screen.
class ChatBarrageModule : public UIModule {
public:
    // Replaces the whole list. doLoad calls it too, so a first opening and a reopening set the
    // channels alike.
    void reOpenUpdate(const Data& loadData) override { _channels = loadData.as<ChatBarrageData>().barrageChannel; }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::CHAT_SHOW_BARRAGE, &ChatBarrageModule::onLine, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        reOpenUpdate(loadData);
        _root->scale(1)->pos(0, 0)->pin(0, 0);
        _lanes = _root->add<BarrageLanes>();
    }

    void doUnLoad(const Data& loadData) override {
        _lanes = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    void onLine(const ChatBarrageEvent& said) {
        if (!std::ranges::count(_channels, said.channel)) return;
        BarrageLine line{.text = said.word};
        // The line has its own copy of the runs, so recolouring them and dropping their links
        // leaves the event unchanged.
        for (TextRun& run : line.text) {
            run.color = ChatText::onDark(run.color);
            run.link.clear();
        }
        // At VIP level 0 the sender stays unset.
        if (said.sendInfo.vipLevel > 0) line.sender = said.sendInfo;
        _lanes->add(std::move(line));
    }

    std::vector<int> _channels;
    Ref<BarrageLanes> _lanes;
};
ZK_MODULE(ChatBarrageModule)

} // namespace zk
