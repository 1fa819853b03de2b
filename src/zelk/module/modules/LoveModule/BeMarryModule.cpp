/*
 * Puts a marriage proposal before the player and sends the reply. Loading stores the proposer's
 * id, then either refuses at once or builds a window whose close handler and two buttons all end
 * in answer(), which sends the request and closes the module. While the question is open, an
 * update of player data repeats the check made at loading, so a marriage concluded in the meantime
 * also ends in a refusal.
 */
#include "core/Language.h"
#include "core/Lexicon.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Love.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/manager/ByItself.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Love.h"
#include "protocol/Player.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr Size WindowSize{460, 380}, Answer{150, 56};
constexpr int Accepts = 1, Refuses = 0;

// Somebody has proposed to the player, who has to answer.
class BeMarryModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&BeMarryModule::onPlayerData, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& proposal = loadData.as<BeMarryData>();
        _proposer = proposal.playerId;
        // The id has to be stored before this, since isTaken() compares with it and answer() sends
        // it. Returning here means that no window is built.
        if (isTaken()) return answer(Refuses);
        auto* window = _root->add<Window>(WindowSize, "求婚", WindowType::SecondLevel);
        // Closing the window sends a refusal, so leaving without touching either button still
        // gives the proposer a reply.
        window->onClose({this, [this] { answer(Refuses); }});
        window->add<Sprite>("image/qingyuan_xin.png")->pos(0, 104);
        std::string package = the<LoveManager>().getProsNameByType(proposal.marryType);
        std::string oath = Lexicon::delErrorChar(proposal.oath);
        window->add<RichText>(L("bemarry_content", proposal.playerName, package, oath), 20, Palette::COLOR_NEW_5)
            ->wrap(280)
            ->align(Align::Centre)
            ->lineSpacing(6)
            ->anchor(.5f, .5f)
            ->pos(0, 10);
        window->add<Button>(UIUtil::BLUE, "拒绝")->size(Answer)->pos(-95, -124)->onTap({this, [this] {
                                                                                            answer(Refuses);
                                                                                        }});
        window->add<Button>(UIUtil::YELLOW_FLOWER, "接受")->size(Answer)->pos(95, -124)->onTap({this, [this] {
                                                                                                    answer(Accepts);
                                                                                                }});
        the<UIManager>().addUIShowEffect(_root.get(), {});
    }

private:
    void onPlayerData(const GCPlayerDataUpdata&) {
        if (isTaken()) answer(Refuses);
    }
    // By somebody else meanwhile; a couple may celebrate once more.
    bool isTaken() const {
        // The ids are compared only for a married player. An unmarried one is not taken, and
        // neither is one whose spouse is the proposer.
        return the<LoveManager>().isMarry() && the<RoleManager>().getHumanData()->getMarryPlayerId() != _proposer;
    }
    void answer(int echo) {
        request(CGProposeMarriageEchoReq{echo, _proposer});
        closeSelf();
    }

    PlayerId _proposer;
};

} // namespace
ZK_MODULE(BeMarryModule)
ZK_COMES_AS(Question)
} // namespace zk
