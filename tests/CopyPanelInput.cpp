/*
 * Enters one copy for each distinct panel and dispatches randomly filled server messages at it, to
 * see that the client gets through them. The copies are gathered by the panel name of their first
 * title, the practice server moves the player into each, and six rounds over the known messages
 * follow. Apart from the copy id after entering nothing is compared, so a failure shows as a crash
 * or an error raised while a message is handled.
 */
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "support/AnyMessage.h"
#include "support/PlayerTest.h"
#include "tables/Copy.h"

#include <algorithm>

namespace zk {
namespace {

class CopyPanelInput : public PlayerTest {};

// Whatever the server says to the panel of a copy, it bears it.
TEST_F(CopyPanelInput, ExtremeValuesShowAsSomethingOrNothing) {
    constexpr std::string_view Others[] = {"GCGetCopyInfoRsp",
                                           "GCCopyPickItemInfoRsp",
                                           "GCMonsterDeadNotify",
                                           "GCObjEnterNotify",
                                           "GCObjLeaveNotify",
                                           "GCGetPVEChallengeRsp",
                                           "GCGetPlayerPosRsp",
                                           "GCPickItemRsp",
                                           "GCCopyResultNotify",
                                           "GCPlayerDeadNotify",
                                           "GCGetRubbleTowerReliveTimeRsp",
                                           "GCAddBuffNotify",
                                           "GCPlayerAttrBroadcast"};
    constexpr std::string_view Kinds[] = {"Boss", "Arena", "Battle", "Escort", "Ligeance", "CrossPVP"};
    std::mt19937 random = wildNumbers();
    startsWith({"Guild"}); // whose city is one of them
    enterMainScreen();
    server().player()->setProp(RoleProp::vipLevel, 6);
    std::map<std::string, int> copies; // one for each panel
    for (auto& [id, copy] : require<CopyConfig>()) {
        const CopyTypeConfig* type = require<CopyTypeConfig>().find(copy.copyType);
        // The copy's own titles come first; the type's serve when it has none. With neither, the
        // empty own list is left and the next line passes the copy over.
        const auto& titles = copy.fontImg.empty() && type ? type->titleMap : copy.fontImg;
        // emplace does not replace, so the first copy met for a panel stands for the later ones.
        if (!titles.empty()) copies.emplace(titles.front().uiName, copy.copyId);
    }
    for (const auto& [panel, copy] : copies) {
        SCOPED_TRACE(panel);
        close("CopyOver"); // which takes him out of the last one
        wait(.5);
        practiceEnterScene(*server().player(), require<CopyConfig>().find(copy)->sceneList.front(), copy);
        wait(1);
        EXPECT_EQ(the<RoleManager>().getCopyId(), copy);
        the<HangupManager>().setHangup(false);
        for (int round = 0; round < 6; ++round)
            for (const AnyMessage& message : AnyMessage::all()) {
                bool isMeant = std::ranges::find(Others, message.name) != std::end(Others) ||
                               (message.name.starts_with("GC") && std::ranges::any_of(Kinds, [&](auto kind) {
                                    return message.name.find(kind) != std::string::npos;
                                }));
                if (!isMeant) continue;
                SCOPED_TRACE(message.name);
                the<MsgManager>().dispatchFrame(message.wildFrame(random));
                // Rounds 2 and 5 pause after a message so that the screen can act on it; in the
                // other four the messages follow one another without a wait.
                if (round % 3 == 2) wait(.1);
            }
        wait(1.1);
    }
}

} // namespace
} // namespace zk
