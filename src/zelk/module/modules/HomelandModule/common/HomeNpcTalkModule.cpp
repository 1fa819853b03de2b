/*
 * Shows the board of a home's keeper with his picture, name and words, and up to eight links to
 * things that can be done there. doLoad stores the talk type and builds the board from the config
 * of that type. A tapped link passes its target to onClickIconLogic, which searches the Choices
 * table for a row with that label and the current talk type. The labels in the table therefore
 * have to equal the link targets in the config.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Homeland.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/modules/HomelandModule/common/HomeParts.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/HomelandManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;
using Talk = HomelandManager::NpcTalkType;

constexpr Size Board{363, 524}, Speech{325, 214};
constexpr float FromLeft = 220;
constexpr std::size_t Slots = 8;

// A template, so that each kind of upgrade yields a plain function that fits Choice::act.
template <HomeUpgradeType type> void upgrade() { the<ModuleManager>().open(HomeUpgradeData{type}); }
void open(std::string_view key) { the<ModuleManager>().open(key); }
void sow() { // he goes to his field while he chooses a seed
    the<HomelandManager>().findWayGrassArea();
    open("GrassSeedChose");
}

// One thing the keeper can offer. act is a plain function pointer, so its lambdas capture nothing
// and reach the managers globally.
struct Choice {
    std::string_view label;
    std::vector<Talk> talks; // that offer it
    void (*act)();
};
const Choice Choices[] = {
    {"设置装饰", {Talk::SelfHome}, [] { open("HomeSet"); }},
    {"升级宅邸", {Talk::SelfHome, Talk::MainBuildNpc}, &upgrade<HomeUpgradeType::Build>},
    {"升级围墙", {Talk::SelfHome, Talk::MainBuildNpc}, &upgrade<HomeUpgradeType::Wall>},
    {"召开宴会", {Talk::SelfHome, Talk::MainBuildNpc}, [] { open("HomeBoozeMain"); }},
    {"饲育灵兽", {Talk::SelfHome}, [] { home::openGarden(); }},
    {"种植灵田", {Talk::SelfHome}, &sow},
    {"拜访他人", {Talk::SelfHome, Talk::OtherHome}, [] { open("HomeVisit"); }},
    {"泡温泉", {Talk::SelfHome, Talk::OtherHome}, [] { the<HomelandManager>().findWaySpaArea(); }},
    {"拜访记录", {Talk::SelfHome, Talk::MainBuildNpc}, [] { open("HomeVisitRecord"); }},
    {"查看灵田", {Talk::OtherHome}, [] { the<HomelandManager>().findWayGrassArea(); }},
    {"查看灵兽", {Talk::OtherHome}, [] { the<HomelandManager>().findWayBossArea(); }},
    {"参加宴会", {Talk::OtherHome}, [] { the<HomelandManager>().findWayBoozeArea(); }},
};

// Who keeps a home, and what he offers.
class HomeNpcTalkModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _talk = Talk(loadData.as<HomeNpcTalkData>().talkType);
        // The board depends on _talk, so it is built at load, after the type is known.
        addBoard();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &HomeNpcTalkModule::onClose});
    }

private:
    void addBoard() {
        // x counts from the middle of the screen: at a width of 960 it is 220 - 480 = -260, which
        // lies 220 from the left edge.
        auto* board = _root->add<Node>()->pos(FromLeft - the<Scene>().size().width / 2, 10)->pin(0, .5f);
        board->add<Sprite9>("image/duanzao_ditu.png", Board)->onTouch({this, [](const TouchEvent&) {}});
        board->add<Sprite>("#main2plist/haoyou_touxiang4.png")->size(140, 140)->pos(-96, 174);
        board->add<Sprite9>("image/jiuyan_yanximingzidi.png", Size{170, 40})->pos(72, 150);
        board->add<Sprite9>("#common2plist/tongyong_toudi1.png", Speech)->pos(0, -14);
        board->add<Button>(UIUtil::GREEN)
            ->face("word/jiayuan_zi_suibianguanguang.png")
            ->size(170, 58)
            ->pos(0, -Board.height / 2 - 40)
            ->onTap({this, &HomeNpcTalkModule::onClose});
        const HomeNpcTalkConfig* cfg = the<HomelandManager>().getNpcTalkCfgByType(_talk);
        // Without a config the frame and the closing button still stand, so the player can leave.
        if (!cfg) return;
        auto* head = board->add<Sprite>(cfg->headImage); // of the figure its upper half
        // Scaled towards a height of 250, so a height of 500 gives .5. The lower bound of 1
        // prevents a division by zero for a picture without height.
        head->part({0, .34f, 1, .66f})->scale(250 / std::max(1.f, head->height()))->anchor(.5f, .5f)->pos(-96, 152);
        board->add<Label>(cfg->name, 20, COLOR_NEW_6)->pos(72, 150);
        board->add<RichText>(cfg->word, 18, COLOR_NEW_5)->wrap(280)->lineSpacing(6)->anchor(0, 1)->pos(-140, 78);
        for (std::size_t i = 0; i < std::min(Slots, cfg->linkList.size()); ++i) {
            // Two columns, with a new line after each pair: i = 5 is odd and 5 / 2 = 2, so it
            // lands at x = 14, y = -146 - 60 = -206. Links beyond the eighth are left out.
            float x = i % 2 ? 14 : -146, y = -146 - 30 * float(i / 2);
            board->add<Sprite>(cfg->linkList[i].icon)->size(26, 26)->pos(x + 13, y);
            board->add<RichText>(cfg->linkList[i].linkStr, 18)
                ->onLink({this, [this](const LinkEvent& link) { onClickIconLogic(link.target); }})
                ->anchor(0, .5f)
                ->pos(x + 34, y);
        }
    }

    // Who stands before the house waits for more.
    void onClickIconLogic(const std::string& label) {
        // The chosen action or the close below may release this module while the loop and the last
        // check still read _talk. The reference keeps it alive until the method returns.
        Ref<Object> held = this;
        for (const Choice& choice : Choices)
            if (choice.label == label && std::ranges::count(choice.talks, _talk)) choice.act();
        // Comes after the action and does not depend on a match: in these two talks an unknown
        // label closes the board too.
        if (_talk == Talk::SelfHome || _talk == Talk::OtherHome) the<ModuleManager>().close(_moduleName);
    }

    Talk _talk = Talk::OtherHome;
};

} // namespace
ZK_MODULE(HomeNpcTalkModule)
} // namespace zk
