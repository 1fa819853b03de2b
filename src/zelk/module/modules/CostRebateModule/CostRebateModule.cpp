/*
 * Shows one pack at a time in a shop window: a row of pack buttons chooses it, and the prizes,
 * price and buy button below follow the choice. The lasting parts are made once in build(), while
 * updateAward() clears and refills the content node for the chosen pack and ends in
 * updateButton(). The chosen pack is kept in _pack, and whether it can be bought is asked of
 * CostRebateManager each time rather than stored here. Server answers therefore mainly cause a
 * fresh look at the manager. Running movies are held in _players and have to be stopped before the
 * content they hang in is cleared.
 */
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Movie.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "loaddata/FirstRecharge.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/common/activity/FirstRechargeWindow.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertType.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/CostRebateManager.h"

#include <algorithm>
#include <map>

namespace zk {

using namespace Palette;

namespace {

// Columns divides the awards into rows, so six awards at three columns fill two rows exactly.
constexpr int Function = 75, MostAwards = 6, Columns = 3;
constexpr float PackStep = 193, PacksY = 158, AwardStep = 92;
constexpr Size Pack{172, 62};
constexpr Point MainPrize{-250, -60}, Info{150, 84}, Awards{36, -26}, Buy{150, -200}, Cost{150, -150},
    TimeLeft{-250, -226};

} // namespace

// Packs that are sold for gold for a limited time.
class CostRebateModule : public UIModule {
public:
    // Movies are stopped here as well as in doUnLoad(), and before the base class takes the window
    // down. A second stop is harmless because stopMovies() leaves its list empty.
    void dispose() override {
        stopMovies();
        UIModule::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&CostRebateModule::onGCGetCostRebateDataRsp, isRegister);
        registerCmd(&CostRebateModule::onGCBuyCostRebateAwardRsp, isRegister);
    }

    void build() override {
        auto* window = _root->add<FirstRechargeWindow>(Callback<void()>{this, &CostRebateModule::onClose},
                                                       "word/baibeifanli_zi_baibeifanli.png");
        std::vector<int> packs = the<CostRebateManager>().getCostRebateIndexList();
        // The row is centred on x = 0. Three packs start at -193 * 2 / 2 = -193 and go on to 0 and
        // 193; two start at -96.5. With no packs the loop doesn't run and the start point isn't
        // used.
        Point at{-PackStep * float(packs.size() - 1) / 2, PacksY};
        for (int pack : packs) {
            const CostRebateConfig& cfg = *the<CostRebateManager>().getAwardCfgByIndex(pack);
            auto* button = window->add<Button>(UIUtil::BLUE, cfg.name, 20)->labelOffset(22, 0)->size(Pack)->pos(at);
            button->add<Sprite>(cfg.adImage)->size(44, 44)->pos(34, Pack.height / 2);
            button->onTap({this, [this, pack] { updateAward(pack); }});
            // Kept by pack index so that updateAward() can restyle the whole row without asking
            // the manager for the list again.
            _buttons[pack] = button;
            at.x += PackStep;
        }
        _content = window->add<Node>();
        _left = window->add<Countdown>(
            18, COLOR_NEW_12,
            CountdownOptions{.text = L("costrebate_shengyushijian") + " #7df130%s",
                             .over = L("costrebate_shengyushijian") + " #ff5a46" + L("costrebate_yijieshu")});
        _left->pos(TimeLeft);
        _price = window->add<PriceLabel>(20.f, COLOR_NEW_12, COLOR_NEW_14)->pos(Cost);
        _buy = window->add<Button>(UIUtil::YELLOW_FLOWER)->size(190, 62)->pos(Buy)->clickInterval(1000);
        _buy->face("word/baibeifanli_zi_mashanghuode.png")->onTap({this, &CostRebateModule::onGetReward});
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto& packs = the<CostRebateManager>();
        packs.reqRebateData();
        // The window is filled at once from what the manager holds now; the answer to the request
        // above later corrects the countdown and the buy button.
        updateAward(firstPack(loadData.as<CostRebateData>().openPage));
        countTo(packs.getCloseTime());
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CostRebateModule::onClose});
        // When the function is on, loading ends here with the event. Otherwise a tip is shown and
        // the window closes itself; the close is queued as an action on _root instead of being
        // called in the middle of doLoad().
        if (the<FuncManager>().getFuncState(Function))
            return the<EventManager>().dispatchEvent(EventName::MAIN_ICON_ADD_BAIBEIFANLI, false);
        the<TipsWordManager>().showKey("AdTips_Title_noActive");
        _root->run(sequence({delay(0), call({this, &CostRebateModule::closeSelf})}));
    }

    void doUnLoad(const Data& loadData) override {
        stopMovies();
        UIModule::doUnLoad(loadData);
    }

private:
    // The one that is asked for by its place, else the first, or an earlier one that can still be bought.
    int firstPack(int place) const {
        auto& packs = the<CostRebateManager>();
        std::vector<int> all = packs.getCostRebateIndexList();
        // 0 stands for no pack at all.
        if (all.empty()) return 0;
        // Places count from 1 and are cut to the length of the list: place 5 with three packs
        // gives all[2], the last one. A place of 0 or less means that no special pack was asked
        // for.
        if (place >= 1) return all[std::size_t(std::min(place, int(all.size())) - 1)];
        for (int pack : all)
            if (packs.getCostRebateState(pack) == CostRebateState::kCanGet) return pack;
        return all.front();
    }

    // Shows another pack. Movies go first because their parent nodes are children of _content,
    // which is emptied next.
    void updateAward(int pack) {
        _pack = pack;
        stopMovies();
        _content->removeChildren();
        for (auto [index, button] : _buttons) {
            // The chosen button is disabled, so a second tap on it can't rebuild the same content
            // and restart its movie.
            button->images(index == pack ? UIUtil::YELLOW_FLOWER : UIUtil::BLUE)->enabled(index != pack);
            // The size is given again after the change of pictures, so both looks keep the same
            // Pack size before scaling.
            button->size(Pack)->scale(index == pack ? 1.2f : 1);
        }
        // Without a config the content stays empty, but the buy button below is still brought up
        // to date for the new _pack.
        if (const CostRebateConfig* cfg = the<CostRebateManager>().getAwardCfgByIndex(pack)) {
            auto ground = _content->add<Sprite>("image/xinshouyindao_faguangdi.png");
            ground->pos(MainPrize.x, MainPrize.y + 20);
            addMainPrize(cfg->showInfo);
            _content->add<Sprite>(cfg->infoImage)->pos(Info);
            // Awards past the sixth are not shown. Cells run left to right and then down: i = 4 is
            // column 1 of row 1, at x = 36 + 92 = 128 and y = -26 - 92 = -118.
            for (int i = 0; i < std::min(int(cfg->showAwards.size()), MostAwards); ++i)
                _content->add<ItemCell>(cfg->showAwards[std::size_t(i)])
                    ->setShowQualityEffect(true)
                    ->pos(Awards.x + AwardStep * float(i % Columns), Awards.y - AwardStep * float(i / Columns));
            _price->money(RoleProp::gold, cfg->costLimit);
        }
        updateButton();
    }

    // Picks one of three looks: a picture for type 1, else a role figure if the config has an
    // avatar for this career, else a movie if one is named. If none fits, the holder stays empty.
    // Figures and movies are put in _players so that stopMovies() can end them.
    void addMainPrize(const CostRebateConfig::Show& show) {
        Node* holder = _content->add<Node>()->pos(MainPrize.x + show.x, MainPrize.y + show.y)->scale(show.scale);
        const PlayerRecord* player = the<RoleManager>().getHumanData();
        // Without player data, career 1 decides the avatar and the figure holds no weapon.
        int career = player ? player->getCareer() : 1;
        if (show.type == 1) holder->add<Sprite>(show.res);
        else if (auto avatar = show.role.find(career); avatar != show.role.end())
            _players = GameUtil::createRoleSpine(
                holder, {.career = career, .avatarId = avatar->second, .weaponId = player ? player->getWeaponId() : 0});
        else if (show.movie)
            _players.push_back(
                ZelkUtil::playStateMovie({.movieName = show.movie, .parent = holder, .direction = show.direction}));
        // Up 10 and down 10 cancel out, so the prize hovers around its place without drifting
        // however long it runs.
        if (show.move) holder->run(sequence({moveBy(.8f, {0, 10}), moveBy(.8f, {0, -10})})->forever());
    }

    // A disabled pack keeps whatever face the button had and is only greyed; the bought face is
    // for kGot alone.
    void updateButton() {
        CostRebateState state = the<CostRebateManager>().getCostRebateState(_pack);
        if (state == CostRebateState::kGot) _buy->face("word/baibeifanli_zi_yigoumai.png");
        else if (state != CostRebateState::kDisable) _buy->face("word/baibeifanli_zi_mashanghuode.png");
        _buy->grey(state != CostRebateState::kCanGet, true);
    }

    // When the countdown runs out the state is asked for again, so the button follows it without
    // an answer from the server.
    void countTo(std::int64_t closeTime) { _left->until(double(closeTime), {this, &CostRebateModule::updateButton}); }

    void onGetReward() {
        // The pack is copied because _pack may change while the questions are open; the request
        // then still names the pack the player was asked about.
        int pack = _pack;
        const CostRebateConfig* cfg = the<CostRebateManager>().getAwardCfgByIndex(pack);
        if (!cfg || the<CostRebateManager>().getCostRebateState(pack) != CostRebateState::kCanGet) return;
        // This is the second step: useGoldDoST() gets the price and this callback first, and the
        // question with price and name comes from the callback. The config pointer has to stay
        // valid until then.
        auto ask = [this, pack, cfg] {
            the<AlertManager>().showAlert({.alertType = AlertType::COSTREBATE_BUY_TIPS,
                                           .content = L("costrebate_goumaitishi", cfg->costLimit, cfg->name),
                                           .finishHandler = {this,
                                                             [this, pack](AlertMode answer) {
                                                                 // Any answer other than YES ends the purchase
                                                                 // without a request.
                                                                 if (answer == AlertMode::YES)
                                                                     request(CGBuyCostRebateAwardReq{pack});
                                                             }},
                                           .yesLabel = L("common_ok"),
                                           .noLabel = L("common_cancel"),
                                           .size = {440, 240}});
        };
        ZelkUtil::useGoldDoST(cfg->costLimit, {this, ask}, true);
    }

    void onGCGetCostRebateDataRsp(const GCGetCostRebateDataRsp& all) {
        countTo(all.closeTime);
        updateButton();
    }
    void onGCBuyCostRebateAwardRsp(const GCBuyCostRebateAwardRsp&) { updateButton(); }

    void stopMovies() {
        // The list is taken out of the member before anything is disposed, so a call that comes in
        // meanwhile finds nothing to dispose twice.
        for (auto& player : std::exchange(_players, {})) player->dispose();
    }

    // The buttons belong to the window; the map only points to them.
    std::map<int, Button*> _buttons;
    Ref<Node> _content;
    Countdown* _left = nullptr;
    PriceLabel* _price = nullptr;
    Button* _buy = nullptr;
    GameUtil::MoviePlayers _players;
    // Set by updateAward() during loading, before the buy button can use it.
    int _pack = 1;
};
ZK_MODULE(CostRebateModule)

} // namespace zk
