#pragma once
#include "core/Processable.h"
#include "events/Notice.h"

namespace zk {

// Shows what the services of the core want the player to see.
class NoticeManager : public BaseManager {
protected:
    void registerAll(bool isRegister) override;

private:
    void onTell(const std::string& text);
    void onAsk(const AskPlayerEvent& question);
    void onOpen(const OpenScreenEvent& screen);
    void onShowItem(const ItemRecord& item);
};

} // namespace zk
