/*
 * Presents the champion of the cross-server battle: name and level, the figure between two columns
 * of fireworks, the champion's rewards and the player's own. Everything shown comes from the load
 * data, apart from the player's id, which picks the text of the button. The movies started in
 * addFigure are collected in _movies and disposed of when the module unloads.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Battle.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr std::uint32_t Firework = 0x94100048;
// The left half of the window is lined up on FigureX; FigureY is the foot of the fireworks' and
// the figure's common node.
constexpr float FigureX = -130, FigureY = -96;

// Who has won the championship.
class GoldBattleChampionModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& champion = loadData.as<GoldBattleChampionData>();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleChampionModule::onClose});
        auto* window = _root->add<Window>(Size{750, 520}, "", WindowType::SpecialLevel);
        window->add<Sprite9>("image/duanzao_ditu.png", Size{710, 456})->pos(0, -18);
        window->add<Sprite9>("#common2plist/tongyong_biaotilan_b.png", Size{360, 40})->pos(0, 232);
        window->add<Label>(L("gold_battle_kuafuzhengbaguanjun"), 24, COLOR_NEW_6)->pos(0, 232);
        window->add<Label>("LV" + std::to_string(champion.level) + "   " + champion.name, 22, COLOR_NEW_12)
            ->pos(FigureX, 176);
        addFigure(window, champion);
        window->add<Sprite>("word/kuafuzhenba_guanjunjiangli.png")->pos(FigureX, -118);
        window->add<RewardRow>(RewardRowOptions{.step = 80, .mostWidth = 400})
            ->pos(FigureX, -168)
            ->show(champion.itemList);
        window->add<Sprite>("word/kuafuzhenba_wodejiangli.png")->pos(220, 60);
        window->add<RewardRow>(RewardRowOptions{.step = 81, .scale = .8f, .mostWidth = 250})
            ->pos(220, 6)
            ->show(champion.selfItemList);
        // Without rewards of his own the player would see an empty row, so a text takes its place.
        if (champion.selfItemList.empty()) window->add<Label>(L("copySingleNoThisTime"), 18, COLOR_9)->pos(220, 6);
        // The champion himself reads a different text on the button than everybody else; both
        // versions just close the window.
        bool isOwn = champion.playerId == the<RoleManager>().getPlayerId();
        window->add<Button>(UIUtil::YELLOW_FLOWER, L(isOwn ? "gold_battle_wohaoqiang" : "gold_battle_huitouganta"))
            ->size(170, 58)
            ->pos(220, -164)
            ->onTap({this, &GoldBattleChampionModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // The exchange empties the member before the loop starts, so a second unload finds nothing
        // to dispose of again. This comes before the base class unloads, while the module's nodes
        // haven't yet been handed to its cleanup.
        for (auto& movie : std::exchange(_movies, {})) movie->dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    void addFigure(Node* window, const GoldBattleChampionData& champion) {
        constexpr int OnEachSide = 5;
        auto* figure = window->add<Node>()->pos(FigureX, FigureY);
        // The first five go to the left of the figure, the other five to the right.
        for (int i = 0; i < 2 * OnEachSide; ++i) {
            bool isRight = i >= OnEachSide;
            // Both columns zigzag: the distance alternates between 90 and 102, while the height
            // climbs from 20 to 204 in steps of 46. For i = 6 the place in the column is 1, which
            // gives 102 to the right at height 66.
            float away = 90 + 12 * float(i % OnEachSide % 2), height = 20 + 46 * float(i % OnEachSide);
            // A movie that couldn't be made is left out, so _movies holds no empty entry from
            // here. The negative scaleX mirrors the right column.
            if (auto movie = ZelkUtil::playMovie({.movieName = Firework,
                                                  .parent = figure,
                                                  .x = isRight ? away : -away,
                                                  .y = height,
                                                  .loopTime = -1,
                                                  .scaleX = isRight ? -.6f : .6f,
                                                  .scaleY = .6f}))
                _movies.push_back(movie);
        }
        // Created after the fireworks under the same node. One role can consist of several
        // players, and each must go into _movies to be disposed of with the rest.
        for (auto& player : GameUtil::createRoleSpine(figure, {.scale = 1.2f,
                                                              .career = champion.career,
                                                              .avatarId = champion.avatarId,
                                                              .weaponId = champion.weaponId,
                                                              .wingId = champion.wingId}))
            _movies.push_back(player);
    }

    // The fireworks and the parts of the role, kept from addFigure until doUnLoad.
    GameUtil::MoviePlayers _movies;
};

} // namespace
ZK_MODULE(GoldBattleChampionModule)
} // namespace zk
