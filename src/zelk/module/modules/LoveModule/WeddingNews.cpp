/*
 * Answers the server's wedding notice by building one text from both names and the package,
 * sending it as a notice event and logging it in the chat. It also closes the proposal window for
 * the two who married and plays a screen effect chosen by the package type.
 */
#include "core/Language.h"
#include "core/Processable.h"
#include "engine/RichText.h"
#include "events/Chat.h"
#include "module/ModuleManager.h"
#include "module/manager/Busy.h"
#include "module/manager/ScreenEffectManager.h"
#include "protocol/Love.h"
#include "state/people/ChatManager.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <array>

namespace zk {
namespace {

// Tells everybody who has married, with petals, hearts and fireworks as the package has them.
class WeddingNews : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&WeddingNews::onGCWeddingNotify, isRegister); }

private:
    void onGCWeddingNotify(const GCWeddingNotify& wedding) {
        // In the order of the package types, 1 to 3.
        constexpr std::array<int, 3> Effects{ScreenEffect::Petals, ScreenEffect::Flowers, ScreenEffect::Wedding};
        std::string package = the<LoveManager>().getProsNameByType(wedding.marryType);
        const auto& [playerId, one, dstPlayerId, other] = wedding.couple;
        NoticeEvent news{RichText::parse(L("love_wedding_news", one, other, package))};
        the<EventManager>().dispatchEvent(EventName::Chat_Show_Notice, news);
        the<ChatManager>().writeSysLog("love_wedding_news", one, other, package);
        PlayerId own = the<RoleManager>().getPlayerId();
        if (own == playerId || own == dstPlayerId) the<ModuleManager>().close("Marry"); // which has done its work
        // Keeps the index inside the array for unexpected types: 0 is treated as 1, 7 as 3.
        int type = std::clamp(wedding.marryType, 1, int(Effects.size()));
        // A conversation holds back only the effect; the notice and the chat line have already
        // gone out.
        if (!isPlayerTalking()) the<ScreenEffectManager>().playEffectById(Effects[std::size_t(type) - 1]);
    }
};
ZK_MANAGER(WeddingNews)

} // namespace
} // namespace zk
