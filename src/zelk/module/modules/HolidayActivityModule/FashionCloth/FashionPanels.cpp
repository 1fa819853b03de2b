/*
 * Builds two holiday pages on which a set of items is exchanged for a prize that a figure shows.
 * `CollectingPage` holds the common course: it asks for the state, draws costs, prize and figure,
 * sends the exchange and asks again after the answer. The two pages derived from it add their
 * surroundings, the figure's name and the message for missing items. Their constructors must call
 * `buildIn`, since drawing uses the nodes made there.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/HolidayActivity.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/activity/ActivityHead.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/CostRow.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/activity/PrizeButton.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/Player.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/RoleManager.h"
#include "state/world/ResourceManager.h"
#include "tables/Item.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Room = ActivityPage::Room;
constexpr float HeadHeight = 108, Gap = 6, Below = Room.height - HeadHeight - Gap;
constexpr int FacingUs = 2;

} // namespace

// Trades a set of things, one exchange for each player, for something to wear, which a figure shows.
class CollectingPage : public ActivityPage {
public:
    using ActivityPage::ActivityPage;
    void dispose() override {
        _figure.dispose();
        ActivityPage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        drawOn<GCFashionConvertRsp>(isRegister);
        registerCmd(&CollectingPage::onGCConvertFashionRsp, isRegister);
        registerCmd(&CollectingPage::onItems, isRegister);
    }
    bool ask() override { return request(CGFashionConvertReq{activityId()}), true; }

    virtual MovieName figureOf(ItemId prize) const = 0;
    // May be a language key or the text itself, as the two pages show; `exchange` passes it
    // through `textOrKey` for that reason.
    virtual std::string_view whatIsMissing() const = 0;

    // 600 x 350 around its middle.
    void buildIn(Node* place) {
        constexpr float Right = 118;
        _stage = place->add<Node>()->pos(-190, -132);
        place->add<Sprite>("image/juese_jiaodi.png")->pos(-190, -132)->z(-1);
        place->add<Label>(L("fashion_cloth_slogan"), 18, COLOR_Q_9)->pos(Right, 148);
        _costs = place->add<CostRow>(CostRowOptions{.scale = .95f, .step = 90, .onDark = true})->pos(Right, 78);
        place->add<Sprite>("image/huangjinghuiyuan_jiantou.png")->rotation(90)->pos(Right, 6);
        _prize = place->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(Right, -58);
        _button = place->add<PrizeButton>(
            PrizeLook{.text = "兑换时装", .size = {170, 58}, .got = "word/zadan_zi_yiduihuan.png"});
        _button->pos(Right, -134)->onTake({this, &CollectingPage::exchange});
    }

    void draw() override {
        // Everything below reads the first prize of the first reward, so without one the page
        // stays as it was.
        if (cfg().reward.empty() || cfg().reward[0].prize.empty()) return;
        const Prize& prize = cfg().reward[0].prize[0];
        _prize->setReward(prize);
        showCosts();
        // Drawing happens more than once, so the former figure has to go before the next is put on
        // the same stage.
        _figure.dispose();
        _figure = GameUtil::createSpineOrMovie(
            _stage, {.movieName = figureOf(prize.itemId), .scale = .92f, .direction = FacingUs});
    }

private:
    bool isDone() const {
        // Until the state has arrived there is no data, and the prize counts as not yet taken.
        const auto* known = the<OpenActivityManager>().data<GCFashionConvertRsp>(activityId());
        return known && known->flag;
    }

    void showCosts() {
        // Checked here again, because `onItems` comes straight to this method without passing
        // through `draw`.
        if (cfg().reward.empty()) return;
        // The row must be filled first: `isEnough` below is asked of the costs it shows.
        _costs->show(cfg().reward[0].item);
        _button->state(isDone() ? AMState::kGot : AMState::kCanGet);
        _button->button()->grey(!_costs->isEnough(), true);
        // The mark appears only while the exchange is both affordable and still open.
        UIUtil::updateObjRedWid(_button->button(), !isDone() && _costs->isEnough());
    }

    void exchange() {
        // Remembers that the request went out from this page, for `onGCConvertFashionRsp` to read.
        // With too few items nothing is exchanged; the player gets the message and the state is
        // asked for again.
        _exchanges = _costs->isEnough();
        if (_exchanges) return request(CGConvertFashionReq{activityId()});
        the<TipsWordManager>().showWord(textOrKey(whatIsMissing()));
        ask();
    }

    void onItems(const GCItemChangeNotify&) {
        // The items the player holds decide whether the costs are met, so a change redraws costs
        // and button at once, without asking for the state or making the figure anew.
        if (activityId()) showCosts();
    }

    void onGCConvertFashionRsp(const GCConvertFashionRsp&) {
        if (!activityId()) return;
        // The answer can also reach a page that didn't send the request. Only the one with the
        // flag set announces the success, and resetting it keeps a later answer from announcing it
        // again. Either page then asks for the state, from which `isDone` is worked out.
        if (std::exchange(_exchanges, false)) {
            the<TipsWordManager>().showKey("fashion_cloth_redeem_sucess");
            popUp(_prize);
        }
        ask();
    }

    Node* _stage = nullptr;
    CostRow* _costs = nullptr;
    ItemCell* _prize = nullptr;
    PrizeButton* _button = nullptr;
    GameUtil::ModelPlayers _figure;
    bool _exchanges = false; // here, and not on the same page of another window
};

// During holidays, as the player would wear it.
class FashionClothPanel : public CollectingPage {
public:
    explicit FashionClothPanel(Node* container) : CollectingPage(container) {
        _head = _root->add<ActivityHead>(Size{Room.width, HeadHeight})->pos(0, (Room.height - HeadHeight) / 2);
        _head->timeText(L("costrebate_shengyushijian") + "%s");
        // Positions are those of the middle. In a room 500 high the head would lie at 196 and
        // reach from 142 to 250, and this part, 386 high, at -57 and reach from -250 to 136, which
        // leaves the gap of 6.
        auto* place = _root->add<Node>()->pos(0, (Below - Room.height) / 2);
        place->add<Sprite9>("image/duanzao_ditu.png", Size{Room.width, Below})->z(-2);
        buildIn(place);
    }

protected:
    void draw() override {
        _head->show(cfg());
        CollectingPage::draw();
    }
    MovieName figureOf(ItemId prize) const override {
        const ItemShowConfig* look = require<ItemShowConfig>().find(prize);
        const PlayerRecord* player = the<RoleManager>().getHumanData();
        // Without a look, its movies or the player's data there is no name to give. Ruling out an
        // empty list here also keeps the bounds of the clamp below in order.
        if (!look || look->movieList.empty() || !player) return {};
        // Careers count from 1. With three movies, career 0 is taken as 1 and career 5 as 3, so
        // the index stays between 0 and 2.
        std::size_t career = std::size_t(std::clamp(player->getCareer(), 1, int(look->movieList.size())));
        return the<ResourceManager>().getUIMovieName(look->movieList[career - 1]);
    }
    std::string_view whatIsMissing() const override { return "fashion_cloth_redeem_failed"; }

private:
    ActivityHead* _head;
};
ZK_PAGE(FashionClothPanel)

// At the magpie festival, where four words make a saying.
class InstrumentPanel : public CollectingPage {
public:
    explicit InstrumentPanel(Node* container) : CollectingPage(container) {
        _root->add<Sprite>("image/queqiao_yekong.png")->z(-3);
        auto* place = _root->add<Node>()->pos(0, -10);
        place->add<Sprite9>("image/duanzao_ditu.png", Size{640, 370})->opacity(200)->z(-2);
        buildIn(place);
        _left =
            _root->add<Countdown>(18.f, COLOR_NEW_12, CountdownOptions{.text = "活动倒计时:%s", .over = "活动已结束"});
        // Zero is only a beginning; `draw` sets the activity's closing time each time it runs.
        _left->until(0)->anchor(1, .5f)->pos(400, 206);
        auto* source = _root->add<RichText>("#5fe03d<line:234>获取来源", 19);
        source->anchor(.5f, .5f)->pos(262, -145)->onLink(
            {this, [] { the<ModuleManager>().open(HolidayActivityData{.openPage = 20}); }});
    }

protected:
    void draw() override {
        _left->until(double(the<OpenActivityManager>().getCloseTime(activityId())));
        CollectingPage::draw();
    }
    // The same figure for whatever prize, so neither the item tables nor the player's career
    // matter here.
    MovieName figureOf(ItemId) const override { return 0x50230002; }
    std::string_view whatIsMissing() const override { return "请努力集齐四字哦"; }

private:
    Countdown* _left;
};
ZK_PAGE(InstrumentPanel)

} // namespace zk
