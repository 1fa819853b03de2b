/*
 * Shows the power, rewards and ticket of one copy and takes the player into it. Loading looks up
 * the config by copy id and draws everything from it; without a config only the bare window with
 * its close button appears. The enter button runs the checks in turn, asks for a team where one is
 * needed, sends the event that changes the world and then closes the windows around it.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Team.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"

namespace zk {

// A single copy before it is entered: what power it takes, and what it brings.
class CopyEnterModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root->add<Window>(Size{480, 410}, "", WindowType::SecondLevel);
        window->onClose({this, &CopyEnterModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{445, 250})->pos(0, 22);
        _cfg = the<CopyManager>().getCopyCfg(loadData.as<CopyEnterData>().copyId);
        // The enter button is made inside addCopy, so onEnterCopy can use _cfg without a test for
        // null.
        if (_cfg) addCopy(window);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyEnterModule::onClose});
    }

private:
    void addCopy(Node* window) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // Until the player's record is there his power counts as 0, which shows as too little for
        // a copy that asks for any.
        std::int64_t power = human ? human->getPower() : 0;
        if (!_cfg->enterTitle.empty()) {
            auto* title = window->add<Sprite>(_cfg->enterTitle[0])->pos(0, 176);
            // The second picture is placed from the first one's right edge: with a title 200 wide
            // it stands at 113.
            if (_cfg->enterTitle.size() > 1)
                window->add<Sprite>(_cfg->enterTitle[1])->pos(title->width() / 2 + 13, 176);
        } else {
            window->add<Label>(_cfg->name, 24, Palette::COLOR_NEW_5)->pos(0, 176);
        }
        window->add<RichText>(L("copyEnterRecommondPower") + std::to_string(_cfg->power), 20, Palette::COLOR_NEW_5)
            ->pos(0, 116);
        // This only picks the wording and colour; the enter button is made either way.
        bool isEnough = power >= _cfg->power;
        window
            ->add<RichText>(L(isEnough ? "copyEnterMyPower" : "copyEnterMyPowerNot") + std::to_string(power), 20,
                            isEnough ? Palette::COLOR_Q_3 : Palette::COLOR_Q_6)
            ->pos(0, 84);
        window->add<Sprite9>("#common2plist/tongyong_biaotilan_b.png", Size{420, 32})->pos(0, 46);
        window->add<Label>(L("copyEnterReward"), 20, Palette::COLOR_NEW_6)->pos(0, 46);
        window->add<RewardRow>(RewardRowOptions{.step = 92, .mine = true, .mostWidth = 420})
            ->show(_cfg->rewardDescList)
            ->pos(0, -28);
        std::string label = L("copyEnterEnter");
        auto* button = window->add<Button>(UIUtil::YELLOW_FLOWER, label, 24.f)->size(159, 63)->pos(0, -146);
        button->onTap({this, &CopyEnterModule::onEnterCopy});
        // What follows draws the ticket alone, and only the first entry of the list is shown.
        if (_cfg->ticket.empty()) return;
        window->add<Sprite>("word/fuben_ruchangquan.png")->pos(118, -146);
        window->add<Label>("×" + std::to_string(_cfg->ticket[0].count), 20, Palette::COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(156, -146);
    }

    void onEnterCopy() {
        // The scene list is tested first because its first entry is the target below. Each failed
        // check ends the attempt and leaves this window open.
        if (_cfg->sceneList.empty() || !the<CopySceneManager>().checkToSceneAndShowReason(_cfg->copyId)) return;
        if (!CopyUtil::checkEnterCondition(_cfg->copyId)) return;
        // The team is asked for before the event goes out, and only for a copy of the Multiple
        // type when the player has none.
        if (_cfg->copyType == CopyDef::Multiple && !the<TeamsManager>().hasTeam())
            the<MsgManager>().request(CGCreateTeamReq{});
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = _cfg->sceneList.front()});
        the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("CopyEnterBtn"));
        the<ModuleManager>().close("PlotCopy");
        CopyHall::close();
        // Comes last, after everything that reads _cfg and once the other windows are closed.
        onClose();
    }

    const CopyConfig* _cfg = nullptr;
};
ZK_MODULE(CopyEnterModule)

} // namespace zk
