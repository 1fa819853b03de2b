/*
 * Shows the home tree with its rabbits, its two piles and what they have gained, and lets the
 * player take the yield. build lays out nodes with placeholder texts, and doLoad then fills them
 * through updateModule if the tree has a level. From then on player data messages drive the page:
 * onUpdatePlayerDataRsp swaps the pile movies, rewrites the stock text and plays an effect for a
 * new high. _shown remembers which piles are on screen, so makePiles must have run before a pile
 * can be swapped. Taking the yield just sends a request.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "events/Main.h"
#include "loaddata/CopyHall.h"
#include "loaddata/FirstRecharge.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/Window.h"
#include "module/manager/ByItself.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{1150, 660}, Slot{330, 132};
constexpr float SideX = 310; // of the rabbits
constexpr int Play = 4, Gain = 2;
constexpr std::uint32_t Tree = 0x98300040, Rabbit = 0x98300045, SuperRabbit = 0x98300046, GainMoney = 0x98300047,
                        GainExp = 0x98300048;
// Indexed by slot: 0 is the ordinary rabbit, 1 the super rabbit, which updateModule greys until it
// is active.
constexpr std::string_view RabbitIcons[] = {"figure/rabbit-1.png", "figure/rabbit-gold-1.png"};

// The tree of the player's home: rabbits gather money and experience in it, which he takes.
class TreeActivityModule : public UIModule {
public:
    void dispose() override {
        // std::exchange empties the member before the movie is ended, so a second dispose finds
        // nothing to do. A pile is still empty here if makePiles never ran, hence the test. The
        // movies end before the base class disposes of the page they play on.
        for (Ref<MoviePlayer>* movie : {&_tree, &_rabbit, &_super, &_money, &_exp})
            if (auto ended = std::exchange(*movie, {})) ended->dispose();
        UIModule::dispose();
    }

protected:
    void build() override {
        auto* window = _root->add<Window>(WindowSize, "神树", WindowType::FirstLevel, WindowOptions{.titleX = -320});
        window->onClose({this, &TreeActivityModule::onClose});
        addGarden(window);
        for (int i = 0; i < 2; ++i) addSlot(window, i);
        window->add<Sprite>("image/benyuan_jiantou_normal.png")->rotation(90)->scale(.6f)->pos(SideX, 76);
        _help = window->add<RichText>("激活月兔每秒比别人多赚2倍", 20, COLOR_NEW_6)->wrap(340)->anchor(.5f, .5f);
        _help->pos(SideX, -108);
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Slot.width, 74})->pos(SideX, -172);
        // Anchored at its left edge, so the text starts at 310 - 145 = 165 and wraps after 290, at
        // 455. That keeps it centred on SideX inside the backing of width 330.
        _stock = window->add<RichText>("建造家园后，神树会为您攒下收益", 18, COLOR_NEW_5)
                     ->wrap(290)
                     ->anchor(0, .5f)
                     ->pos(SideX - 145, -172);
        window->add<Button>(UIUtil::YELLOW_FLOWER, "领取收益")
            ->size(120, 50)
            ->pos(SideX, -250)
            ->onTap({this, &TreeActivityModule::onClickGainMoney});
        // Works out as the point (100, 295): 1150 / 2 - 475 and 660 / 2 - 35.
        updateMoney(_root.get(), Point{WindowSize.width / 2 - 475, WindowSize.height / 2 - 35});
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        // The guide event runs the same handler as the button, so a guided tap also sends the
        // request.
        addEvent(EventName::GUIDE_CLICK_GAIN_INCOME, &TreeActivityModule::onClickGainMoney, isRegister);
        addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &TreeActivityModule::onIconStateChangeEvent, isRegister);
        registerCmd(&TreeActivityModule::onUpdatePlayerDataRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // At level 0 the placeholder texts of build stay and no piles are made. _money and _exp
        // are then empty, which onUpdatePlayerDataRsp has to allow for.
        if (treeLevel()) updateModule();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &TreeActivityModule::onClose});
    }

private:
    static HomelandManager& homes() { return the<HomelandManager>(); }
    static int treeLevel() { return int(the<RoleManager>().getProp(RoleProp::homeTreeLevel)); }

    static Ref<MoviePlayer> play(Node* at, std::uint32_t movie, Point place, int action = Play, float scale = 1) {
        return ZelkUtil::playMovie({.movieName = movie,
                                    .parent = at,
                                    .x = place.x,
                                    .y = place.y,
                                    .action = action,
                                    .loopTime = -1,
                                    .scaleX = scale,
                                    .scaleY = scale});
    }

    void addGarden(Node* window) {
        _garden = window->add<Node>()->pos(-200, -26);
        _garden->add<Sprite9>("image/duanzao_ditu.png", Size{660, 520});
        auto* view = _garden->add<Sprite>("image/queqiao_jiayuan.png")->size(640, 500);
        view->opacity(190);
        _tree = play(_garden, Tree, {0, -130}, ObjAction::HURT, 1.35f);
        _rabbit = play(_garden, Rabbit, {-190, -170});
        _rabbit->getMovie()->playTime(.08f);
        _super = play(_garden, SuperRabbit, {190, -170});
        // Hidden until updateModule learns that the super rabbit is active.
        _super->getContainer()->visible(false);
        _piles = _garden->add<Node>()->pos(0, -206);
        _level = _garden->add<RichText>("", 22)->outline({20, 30, 38, 255})->anchor(0, .5f)->pos(-300, 222);
        _garden->add<Button>(UIUtil::BLUE, "升级神树", 18)
            ->size(105, 40)
            ->pos(252, 222)
            ->onTap({this, [] { the<TipsWordManager>().showWord("功能暂未开启，敬请期待"); }});
        _garden->add<Button>(UIUtil::HELP)->pos(296, 168)->onTap({this, [] {
                                                                      the<ModuleManager>().open(CopyRuleData{
                                                                          .title = L("TreeActivityPanel_Help_Title"),
                                                                          .rule = L("TreeActivityPanel_Help_Content")});
                                                                  }});
    }

    void addSlot(Node* window, int i) {
        auto* slot = window->add<Node>()->pos(SideX, i ? 0.f : 158.f);
        slot->add<Sprite9>("#common2plist/tongyong_toudi1.png", Slot);
        slot->add<Sprite9>("image/duanzao_ditu.png", Size{96, 108})->pos(-106, 0);
        _icons[i] = slot->add<Sprite>(RabbitIcons[i]);
        // Brings the icon to a height of 80, so one of 160 is scaled by .5. The lower bound of 1
        // prevents a division by zero if the picture reports no height.
        _icons[i]->scale(80 / std::max(1.f, _icons[i]->height()))->pos(-106, 0);
        _incomes[i] = slot->add<RichText>("", 16, COLOR_NEW_5)->lineSpacing(4)->wrap(220)->anchor(0, .5f);
        _incomes[i]->pos(-48, i ? 18.f : 0.f);
        // The button to activate belongs to the second slot alone, so _activate is set when i is
        // 1. Its income text starts 18 higher to leave room for that button.
        if (i == 0) return;
        _activate = slot->add<Button>(UIUtil::YELLOW, L("TreeActivityPanel_Money_BtnText"), 18)->size(110, 34);
        _activate->pos(40, -40)->onTap({this, [] { the<ModuleManager>().open(FirstRechargeData{}); }});
    }

    void updateModule() {
        // Must hold at least two texts, one for each slot in the order of RabbitIcons, since they
        // are indexed without a check.
        std::vector<std::string> texts = homes().getRabbitTexts();
        bool isSuper = homes().isActivitySuperRabbit();
        for (int i = 0; i < 2; ++i) _incomes[i]->set(texts[std::size_t(i)]);
        // With the super rabbit active the button is hidden, so the text moves from 18 back to the
        // middle of the slot.
        _incomes[1]->y(isSuper ? 0 : 18);
        _activate->visible(!isSuper);
        _icons[1]->grey(!isSuper);
        _super->getContainer()->visible(isSuper);
        _help->set(homes().getRabbitHelpText());
        _level->set(format("#eedd1c神树等级:#1cee44%d级", treeLevel()));
        showStock();
        makePiles();
    }
    void showStock() { _stock->set(homes().getRabbitStockTexts()); }
    void makePiles() {
        // Replaces both movies instead of changing them, and ends the old ones first because
        // updateModule can run again while the page is open. _shown is set last to match what now
        // plays, as later updates are compared with it.
        HomelandManager::Piles piles = homes().getMoenyExpAnimationId();
        for (Ref<MoviePlayer>* movie : {&_money, &_exp})
            if (auto old = std::exchange(*movie, {})) old->dispose();
        _money = play(_piles, piles.moneyAniId, {-64, 0});
        _exp = play(_piles, piles.expAniId, {64, 0});
        _shown = piles;
    }

    void onUpdatePlayerDataRsp(const GCPlayerDataUpdata& update) {
        auto money = RoleManager::valueIn(update, RoleProp::homeTreeTeal);
        auto exp = RoleManager::valueIn(update, RoleProp::homeTreeExp);
        // Player data messages carry many kinds of change; one without either tree value is
        // ignored.
        if (!money && !exp) return;
        HomelandManager::Piles piles = homes().getMoenyExpAnimationId();
        // The test of _money comes first, so _shown stays untouched while there is no movie.
        // std::exchange stores the new value and returns the old one in a single step, and the
        // movie is set again just when the two differ. This spares a restart of the animation at
        // each gain.
        if (_money && std::exchange(_shown.moneyState, piles.moneyState) != piles.moneyState)
            _money->setMovieName(piles.moneyAniId, ObjAction::STAND, ObjDirection::SOUTH);
        if (_exp && std::exchange(_shown.expAniId, piles.expAniId) != piles.expAniId)
            _exp->setMovieName(piles.expAniId, ObjAction::STAND, ObjDirection::SOUTH);
        showStock();
        // The comma keeps both actions under the if. The effect plays when the value passes the
        // highest one seen so far: after 500, an update to 300 plays nothing, while 600 plays it
        // and becomes the new mark. As the mark starts at 0, the first positive value plays it
        // too.
        if (money && *money > _mostMoney) _mostMoney = *money, showGain(GainMoney, -64);
        if (exp && *exp > _mostExp) _mostExp = *exp, showGain(GainExp, 64);
    }
    // The x values passed in, -64 and 64, are the places makePiles gives to the money and the
    // experience. The movie removes itself at its end, so no Ref is kept for dispose.
    void showGain(std::uint32_t effect, float x) {
        ZelkUtil::playMovie({.movieName = effect, .parent = _piles, .x = x, .action = Gain, .playEndRemove = true});
    }

    void onIconStateChangeEvent(const IconStateEvent& icon) {
        // The event says nothing about the rabbit itself; updateModule asks HomelandManager again
        // and rearranges the second slot by its answer.
        if (icon.type == ENUM::ICON_ID::SHOUCHONG && icon.state == "add") updateModule();
    }
    // Changes nothing on screen. The stock text follows when player data with the new values
    // arrives in onUpdatePlayerDataRsp.
    void onClickGainMoney() { request(CGGetHomeTreeAwardsReq{}); }

    Node *_garden = nullptr, *_piles = nullptr;
    // These need an explicit dispose, unlike the plain node pointers around them, which are not
    // released here.
    Ref<MoviePlayer> _tree, _rabbit, _super, _money, _exp;
    Sprite* _icons[2]{};
    RichText *_incomes[2]{}, *_help = nullptr, *_stock = nullptr, *_level = nullptr;
    Button* _activate = nullptr;
    HomelandManager::Piles _shown;
    std::int64_t _mostMoney = 0, _mostExp = 0; // that he has seen
};

} // namespace
ZK_MODULE(TreeActivityModule)
ZK_COMES_AS(News)
} // namespace zk
