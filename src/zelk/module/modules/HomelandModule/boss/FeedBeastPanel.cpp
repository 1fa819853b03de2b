/*
 * Shows the home's beast with its level, growth and rewards, and offers two ways to feed it and a
 * button to call it. The taps check what can be known locally and then send a request; the page
 * itself changes when an answer or an item change arrives and runs updatePage. Both ways of
 * feeding pass through mayGrow first. Calling also depends on _cannotCall, which the constructor
 * asks the server for and which stays empty until the reply.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/HomelandModule/boss/Beast.h"
#include "module/modules/HomelandModule/common/HomeParts.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Bag.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/people/GangManager.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Board{522, 250}, FeedButton{150, 58};
constexpr float FeedX = 110, FeedY = -196, BarWidth = 380;

// Feeds the home's beast, and calls it into the home to be fought.
class FeedBeastPanel : public BasePage {
public:
    explicit FeedBeastPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("image/duanzao_ditu.png", Board)->pos(0, 104);
        _name = _root->add<Label>("", 24, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(0, 204)->z(1);
        _rank = _root->add<Node>()->pos(0, 204)->z(1);
        _root->add<Sprite>("image/jiayuan_di.png")->scale(.62f)->pos(0, 16);
        // Starts with the default look of a Beast, which updatePage replaces once the level has
        // been read.
        _figure = ZelkUtil::playStateMovie(
            {.movieName = home::Beast().movie, .parent = _root.get(), .y = 20, .direction = ObjDirection::SOUTH_WEST});
        _root->add<Button>(UIUtil::HELP)->pos(-232, 204)->onTap({this, &FeedBeastPanel::showRule});
        _calls = _root->add<Label>("", 16, COLOR_NEW_12)->outline({20, 30, 38, 255})->anchor(1, .5f)->pos(250, 36);
        _call = _root->add<Button>(UIUtil::YELLOW, L("feedbeast_summon"), 18)->size(92, 38)->pos(202, 4);
        _call->onTap({this, &FeedBeastPanel::clickSummon});

        _root->add<Sprite>("word/fuben_zi_jishajiangli.png")->pos(-196, -66);
        _rewards = _root->add<RewardRow>(RewardRowOptions{.scale = .9f})->pos(20, -70);
        _root->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{BarWidth + 4, 20})->pos(0, -132);
        _bar = _root->add<ProgressBar>("image/zhujiemian_jindutiao.png", Size{BarWidth, 16});
        _bar->anchor(.5f, .5f)->pos(0, -132);
        _exp = _root->add<Label>("", 16, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(0, -132);

        addFeeding(-FeedX, UIUtil::BLUE, "word/jiayuan_zi_putongweiyang.png", {this, &FeedBeastPanel::clickNormal});
        addFeeding(FeedX, UIUtil::GREEN, "word/jiayuan_zi_yuanbaoweiyang.png", {this, &FeedBeastPanel::clickFeed});
        // The left button costs items (comWei) and the right one money (moneyWei). The price is
        // written once here, while the item count is left to updatePage because the number held
        // changes.
        const HomeSteadConfig& stead = the<HomelandManager>().getHomeSteadCfg();
        _root->add<ItemCell>(stead.comWei.itemId)->scale(.4f)->anchor(.5f, .5f)->pos(-FeedX + 4, FeedY - 46);
        _food = _root->add<Label>("", 18)->anchor(0, .5f)->pos(-FeedX + 26, FeedY - 46);
        const Price& price = stead.moneyWei.price;
        _root->add<Sprite>(GameUtil::getPropIcon(price.currency))->size(28, 28)->pos(FeedX + 4, FeedY - 46);
        _root->add<Label>(std::to_string(price.amount), 18, COLOR_NEW_5)->anchor(0, .5f)->pos(FeedX + 22, FeedY - 46);
        // The reply comes to onGCHomeBoseDieRsp; until then a tap on the call button can send
        // nothing.
        request(CGHomeBoseDieReq{});
    }
    void dispose() override {
        // Ends the movie before the base class disposes of the page, and leaves the member empty
        // so that a second call does no harm.
        if (auto figure = std::exchange(_figure, {})) figure->dispose();
        BasePage::dispose();
    }
    void onChosen(const Data&) override {
        updatePage();
        // Gives _rise the present level each time the page is chosen, without a node or a word.
        // onGCHomeUpBossRsp passes those along with the level after an upgrade.
        _rise.tell(level());
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&FeedBeastPanel::onGCHomeBoseDieRsp, isRegister);
        registerCmd(&FeedBeastPanel::onGCHomeUpBossRsp, isRegister);
        registerCmd(&FeedBeastPanel::onChange<GCHomeCallBossRsp>, isRegister);
        // Item changes matter because the food line shows how many are held.
        registerCmd(&FeedBeastPanel::onChange<GCItemChangeNotify>, isRegister);
    }

private:
    static HomelandManager& homes() { return the<HomelandManager>(); }
    static int level() { return homes().getHomeData().bossLevel; }
    // Null when there is no config for the following level, which updatePage and mayGrow take to
    // mean that the beast is fully grown.
    static const HomeBossRipenConfig* next() { return homes().getHomeBossRipenCfgByLevel(addClamped(level(), 1)); }
    static int callsMade() { return int(the<RoleManager>().getProp(RoleProp::homeCallBoss)); }

    void addFeeding(float x, const ButtonImages& look, std::string_view word, Callback<void()> onTap) {
        _root->add<Button>(look)->face(word)->size(FeedButton)->pos(x, FeedY)->onTap({this, [onTap] { onTap(); }});
        // Ends 14 left of the button's centre. The constructor puts the icon and the amount to the
        // right of it, so that the three read as one line.
        _root->add<Label>(L("feedbeast_need_items"), 18, COLOR_NEW_6)->anchor(1, .5f)->pos(x - 14, FeedY - 46);
    }

    template <class Message> void onChange(const Message&) { updatePage(); }
    void onGCHomeUpBossRsp(const GCHomeUpBossRsp&) {
        updatePage();
        _rise.tell(level(), _figure ? _figure->getContainer() : nullptr, "灵兽");
    }
    void onGCHomeBoseDieRsp(const GCHomeBoseDieRsp& answer) { _cannotCall = answer.flag == 1; }

    void updatePage() {
        // At level 0 the beast of level 1 is shown as a preview, and showRank says that it is not
        // active yet.
        const HomeBossRipenConfig* shown = homes().getHomeBossRipenCfgByLevel(std::max(1, level()));
        home::Beast beast = home::Beast::of(shown ? shown->monsterId : 0);
        if (_figure) {
            _figure->setMovieName(beast.movie, ObjAction::STAND, ObjDirection::SOUTH_WEST);
            // Shrinks a beast taller than 205 and leaves a smaller one at full size: one of 410
            // gets .5, one of 150 gets 1.
            _figure->getContainer()->scale(beast.scaleFor(205));
        }
        _name->text(beast.name);
        // Must follow the change of name, since the rank is placed by the width of that text.
        showRank();
        if (shown) _rewards->show(shown->rewards);

        const HomeBossRipenConfig* after = next();
        // At the highest level there is no next config; needed becomes 1 to keep the sum valid,
        // and the bar is hidden anyway.
        int exp = homes().getHomeData().bossExp, needed = after ? after->killExp : 1;
        // With 30 of 120 this gives 25. The lower bound of 1 prevents a division by zero if a
        // config asks for no experience.
        float percent = 100 * float(exp) / float(std::max(1, needed));
        _bar->percent(percent)->visible(after && percent > 0);
        _exp->text(after ? L("homelandmodule_expstr", exp, needed) : L("feedbeast_max_level"));

        const ItemCount& food = homes().getHomeSteadCfg().comWei;
        int held = the<BagManager>().getItemCount(food.itemId);
        // Reads as held/needed, so 3/5 gets the colour for too few and 5/5 the one for enough.
        _food->text(std::to_string(held) + "/" + std::to_string(food.count))
            ->color(held >= food.count ? COLOR_NEW_5 : COLOR_Q_6);
        _calls->text(L("feedbeast_today_summon_time") + std::to_string(callsMade()) + "/" +
                     std::to_string(homes().getHomeSteadCfg().callHomeBossCount));
    }

    void showRank() {
        _rank->removeChildren();
        // The name is centred on 0, so for a width of 100 the rank begins at 50 + 14 = 64.
        _rank->x(_name->width() / 2 + 14);
        if (level() == 0) return void(_rank->add<Label>(L("feedbeast_not_active"), 18, COLOR_NEW_14)->anchor(0, .5f));
        constexpr float Edge = 8, High = 22;
        auto* frame = _rank->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{60, 28})->anchor(0, .5f);
        // Runs along the right end of the pictures, which are brought to a height of 22 and set 3
        // apart. Two pictures of 44 by 44 become 22 wide, so it goes from 8 to 33 to 58. The frame
        // is then 58 - 3 + 8 = 63 wide: the last gap is taken off and the edge added.
        float right = Edge;
        for (const std::string& picture : {the<GangManager>().getTextNum(level()), std::string("juexing_zi_ji.png")}) {
            auto* word = _rank->add<Sprite>("word/" + picture)->anchor(0, .5f)->pos(right, 0);
            word->scale(High / std::max(1.f, word->height()));
            right += word->width() * word->scale() + 3;
        }
        frame->size(right - 3 + Edge, 28);
    }

    // The garden sets a limit to its growth.
    bool mayGrow() const {
        // Each refusal shows its own tip, so callers simply return on false. The comma expressions
        // show the tip and then yield false. The missing next level is handled first because after
        // is read further down.
        auto& tips = the<TipsWordManager>();
        const HomeBossRipenConfig* after = next();
        if (!after) return tips.showKey("feedbeast_max_level"), false;
        int garden = homes().getHomeBossGardenLevel();
        // The garden must have reached the level the beast would grow to: if the next bossLevel is
        // 6, a garden at 5 refuses and one at 6 allows it.
        if (homes().isOpenHomeBossGarden() && garden > 0 && garden >= after->bossLevel) return true;
        return tips.showKey("feedbeast_cant_upgrade"), false;
    }

    void clickNormal() {
        const ItemCount& food = homes().getHomeSteadCfg().comWei;
        // Comes before the food count, so that a beast which cannot grow gets that tip and not the
        // one about missing items.
        if (!mayGrow()) return;
        if (the<BagManager>().getItemCount(food.itemId) < food.count)
            return the<TipsWordManager>().showKey("feedbeast_none_enough_items");
        request(CGHomeUpBossReq{HomeBossUpgrade::Feed});
    }

    void clickFeed() {
        if (!mayGrow()) return;
        const auto& [price, exp] = homes().getHomeSteadCfg().moneyWei;
        std::string question = L("feedbeast_cost_confirm", price.amount, exp);
        // Three steps in a row: the check of the money, the question, then the request. The
        // question text is captured by value because this runs after clickFeed may have returned.
        // An answer other than YES ends the chain without sending anything.
        auto onChecked = [this, question](AlertMode canPay) {
            if (canPay != AlertMode::YES) return;
            the<AlertManager>().showAlert({.alertType = "FEED_BEAST",
                                           .content = question,
                                           .finishHandler = {this,
                                                             [this](AlertMode answer) {
                                                                 if (answer == AlertMode::YES)
                                                                     request(
                                                                         CGHomeUpBossReq{HomeBossUpgrade::GoldFeed});
                                                             }},
                                           .size = {450, 235}});
        };
        GameUtil::checkGoldEnough({.needGoldCount = price.amount,
                                   .useBind = price.currency == RoleProp::gold ? 0 : 1,
                                   .finishHandler = {this, onChecked}});
    }

    void clickSummon() {
        auto& tips = the<TipsWordManager>();
        // The checks run from the daily limit to the level to the server's word, and the first
        // that fails gives the tip.
        if (callsMade() >= homes().getHomeSteadCfg().callHomeBossCount) return tips.showKey("feedbeast_summon_limit");
        if (level() <= 0) return tips.showKey("feedbeast_zero_level");
        if (_cannotCall == true) return tips.showKey("feedbeast_cant_summon");
        // An empty optional equals neither true nor false, so before the server has answered both
        // tests fail and the tap does nothing.
        if (_cannotCall == false) request(CGHomeCallBossReq{});
    }

    void showRule() {
        the<ModuleManager>().open(
            CopyRuleData{.title = L("homelandmodule_copy_rule_title"), .rule = L("homelandmodule_copy_rule")});
    }

    Ref<MoviePlayer> _figure;
    // These have no default value; the constructor sets every one of them before it returns.
    Label *_name, *_calls, *_exp, *_food;
    Node* _rank;
    Button* _call;
    RewardRow* _rewards;
    ProgressBar* _bar;
    std::optional<bool> _cannotCall; // until the server has told
    home::Rise _rise;
};

} // namespace
ZK_PAGE(FeedBeastPanel)
} // namespace zk
