#include "base/Format.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Spring.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/window/Window.h"
#include "module/modules/SpringModule/SpringProcessor.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "tables/Spring.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size Frame{640, 410}, Card{138, 214};
constexpr float LineY = 118, CardsY = -16, CardStep = 146, HintY = -154, Side = 284;

std::string wholeSeconds(double left) { return std::to_string(int(left)); }

// Who wins the next heat of the hot spring's swimming contest?
class SpringGameModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&SpringGameModule::show, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root->add<Window>(Frame, L("sprint_youronjingcai"), WindowType::SecondLevel);
        window->onClose({this, &SpringGameModule::onClose});
        _heat = window->add<Countdown>(20.f, COLOR_NEW_5)->anchor(0, .5f)->pos(-Side, LineY);
        _guesses = window->add<Label>("", 20.f, COLOR_NEW_5)->anchor(1, .5f)->pos(Side, LineY);
        _swimmers = window->add<Node>()->pos(0, CardsY);
        window->add<Label>("比赛开始前选出冠军，猜中即得竞猜奖励", 16.f, COLOR_Q_2)->pos(0, HintY);
        const auto* data = loadData.find<SpringGameData>();
        show(data && data->process ? data->process->state() : GCSpringDataRsp());
        the<UIManager>().addUIShowEffect(_root.get(), {this, &SpringGameModule::onClose});
    }

private:
    void show(const GCSpringDataRsp& contest) {
        std::string heat =
            contest.isSwimming ? format("第%d轮比赛中", contest.round) : L("sprint_diJiLunZhenbei", contest.round);
        _heat->options({.text = heat + "  " + COLOR_Q_3_STR + "%s秒", .over = heat, .format = &wholeSeconds})
            ->lasts(contest.leftTime);
        _guesses->text(L("sprint_shengYuJingCaiCiShu") + std::to_string(contest.guessCount));
        _swimmers->removeChildren();
        float x = -CardStep * float(require<SpringNpcConfig>().size() - 1) / 2;
        for (auto& [id, npc] : require<SpringNpcConfig>()) {
            addSwimmer(_swimmers->add<Node>()->pos(x, 0), int(id.number), npc, contest);
            x += CardStep;
        }
    }

    void addSwimmer(Node* at, int npcId, const SpringNpcConfig& npc, const GCSpringDataRsp& contest) {
        at->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Card);
        at->add<Sprite>(npc.icon)->pos(0, 64);
        at->add<Label>(npc.name, 20.f, COLOR_NEW_6)->pos(0, -22);
        auto last = contest.rankMap.find(npcId);
        at->add<Label>(last == contest.rankMap.end() ? "" : format("上轮第%d名", last->second), 16.f, COLOR_NEW_5)
            ->pos(0, -48);
        constexpr Point Below{0, -78};
        if (contest.guess == npcId) return void(at->add<Label>("已竞猜", 20.f, COLOR_Q_3)->pos(Below));
        bool isOpen = !contest.isSwimming && !contest.guess && contest.guessCount > 0;
        at->add<Button>(UIUtil::YELLOW, "竞猜", 18.f)
            ->size(96, 38)
            ->pos(Below)
            ->grey(!isOpen)
            ->touchable(isOpen)
            ->onTap({this, [this, npcId] { request(CGSpringGuessReq{npcId}); }});
    }

    Countdown* _heat = nullptr;
    Label* _guesses = nullptr;
    Node* _swimmers = nullptr;
};

} // namespace
ZK_MODULE(SpringGameModule)
} // namespace zk
