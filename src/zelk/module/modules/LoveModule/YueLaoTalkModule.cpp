/*
 * Shows the matchmaker's window, which leads on to marrying or divorcing. Each button checks the
 * player's record first: if it doesn't fit, a message appears and the window stays; otherwise the
 * next module is opened and this one closes. The visit object at the end of the code ties the
 * window to a person in the city, so meeting her opens it.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "module/common/window/Window.h"
#include "module/manager/NpcVisit.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"

#include <utility>

namespace zk {
namespace {

using namespace Palette;

// The id of her movie; Person below is a different id, the one a visit is matched with.
constexpr std::uint32_t Matchmaker = 0x60126001;
constexpr std::string_view Person = "60106"; // in the city
constexpr Size WindowSize{560, 360}, Choice{190, 62};

// What the matchmaker can do for the player.
class YueLaoTalkModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root->add<Window>(WindowSize, "红娘", WindowType::SecondLevel);
        window->onClose({this, &YueLaoTalkModule::onClose});
        window->add<Sprite9>("image/duanzao_ditu.png", Size{216, 256})->pos(-148, -20);
        // Kept in a member because doUnLoad has to dispose it.
        _figure = ZelkUtil::playStateMovie(
            {.movieName = Matchmaker, .parent = window, .x = -148, .y = -130, .scaleX = 1.3f, .scaleY = 1.3f});
        window->add<Label>("千里姻缘一线牵，\n你想让我帮你做什么？", 20, COLOR_NEW_5)->lineSpacing(6)->pos(116, 66);
        window->add<Button>(UIUtil::YELLOW_FLOWER, "我要结婚")
            ->size(Choice)
            ->pos(116, -22)
            ->onTap({this, &YueLaoTalkModule::onMarry});
        window->add<Button>(UIUtil::BLUE, "我要离婚")
            ->size(Choice)
            ->pos(116, -98)
            ->onTap({this, &YueLaoTalkModule::onDivorce});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &YueLaoTalkModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // The figure goes before the base class unloads, and the member is already empty by then.
        if (Ref<MoviePlayer> figure = std::exchange(_figure, {})) figure->dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    void onMarry() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        int needed = the<LoveManager>().getMarryLimitLevel();
        // A missing record is treated like too low a level. Reaching the needed level exactly is
        // enough.
        if (!human || human->getLevel() < needed) return the<TipsWordManager>().showKey("yuelao_notLevel", needed);
        the<ModuleManager>().open("Marry");
        onClose();
    }
    void onDivorce() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // An empty spouse name means unmarried, the same test the proposal window uses.
        if (!human || human->getMarryRoleName().empty())
            return the<TipsWordManager>().showKey("yuelao_divorce_not_enough");
        the<ModuleManager>().open("DivorceApply");
        onClose();
    }

    Ref<MoviePlayer> _figure;
};
// Opened as "YueLaoTalk", the class name without its ending.
ZK_MODULE(YueLaoTalkModule)

const NpcVisit matchmaker(Person, [](const ObjId&) { the<ModuleManager>().open("YueLaoTalk"); });

} // namespace
} // namespace zk
