/*
 * Shows the love flower's level, experience and attributes, and lets a married player feed it
 * flowers or use the two items that strengthen it. The panel draws from _flower, its own copy of
 * the manager's data, which finish() renews. An answer to cultivating first runs the bar forward
 * on a timer, and _stepsLeft above 0 marks that run: further cultivating is refused and item
 * changes are not drawn. The last step calls finish(), which stops the timer, renews the copy and
 * draws everything.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "loaddata/Love.h"
#include "module/BasePage.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/people/LoveManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;
using love::AttributeSheet;

// The timer is added and removed under this name; finish() and dispose() both count on it.
constexpr std::string_view RunTimer = "LoveFlowerPanel_UpdatePer";
// A full bar of 100 steps thus takes about one second.
constexpr double RunStep = .01; // seconds for one percent
constexpr std::uint32_t Flower = 0x94100041;
// Once and Automatically are the operate values that go out in the cultivating request.
constexpr int HighestLevel = 100, Once = 1, Automatically = 2;
constexpr float FlowerY = 60, CoupleY = -178, TitleY = 246, ItemX = 252, ItemY = 70;
// Together the two sheets need 552 of the side's height. One is set flush with its top and the
// other with its bottom, and what remains is the gap between them.
constexpr float AttributesHeight = 286, CultivateHeight = 266;
constexpr Size Bar{320, 18};

// The love flower, and the two items that raise for good what it gives.
class LoveFlowerPanel : public BasePage {
public:
    explicit LoveFlowerPanel(Node* container) : BasePage(container) {
        auto& manager = the<LoveManager>();
        // The smaller of table and constant sets the top: 80 rows give 80, 120 rows give 100.
        _topLevel = std::min(HighestLevel, int(manager.getLoveFlowerData().size()));
        Node* stage = love::addStage(_root.get());
        stage->add<Sprite9>("image/zhanchang_biaotou.png", Size{200, 44})->pos(0, TitleY);
        _title = stage->add<Label>("", 24, COLOR_NEW_12)->pos(0, TitleY);
        love::addHelp(stage, "love_flower_flag_tipsName", "love_flower_flag_tipsDesc");
        _movie = ZelkUtil::playMovie({.movieName = Flower, .parent = stage, .y = FlowerY, .loopTime = -1});
        _growth = addItem(stage, -ItemX, LoveFlowerItem::Growth);
        _quality = addItem(stage, ItemX, LoveFlowerItem::Quality);
        _lines = stage->add<love::BonusLines>(love::BonusLines::Texts{.total = "love_flower_sum_attr",
                                                                      .next = "love_flower_active",
                                                                      .own = "我的爱神花:",
                                                                      .other = L("love_third_person_tree", "TA"),
                                                                      .level = "love_level"});
        _lines->pos(0, CoupleY);

        _attributes = _root->add<AttributeSheet>(AttributesHeight, .7f, .7f);
        _attributes->pos(love::SideX, (love::Side.height - AttributesHeight) / 2);
        Node* sheet =
            love::addSheet(_root.get(), (CultivateHeight - love::Side.height) / 2, CultivateHeight, "爱神花培养");
        _top = sheet->add<Label>(L("transPanel_yiDaZuiDaDengJi"), 24, COLOR_NEW_6)->visible(false);
        // Holds what goes away at the top level, when draw() shows _top in its place. It must
        // exist before addButton() is called, which hangs the buttons in it.
        _cultivate = sheet->add<Node>();
        _cultivate->add<Label>("拥有:", 20, COLOR_NEW_6)->anchor(1, .5f)->pos(-44, 64);
        _cultivate->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{190, 34})->pos(62, 64);
        _held = _cultivate->add<Label>("", 20, COLOR_NEW_5)->pos(62, 64);
        // The ground is 6 larger than the bar both ways, which leaves an edge of 3 around it.
        _cultivate->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{Bar.width + 6, Bar.height + 6})
            ->pos(0, 22);
        _bar = _cultivate->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", Bar)->pos(0, 22);
        _exp = _cultivate->add<Label>("", 16)->outline(love::Edge)->pos(0, 22);
        _auto = addButton(UIUtil::BLUE, "自动培养", -90, Automatically);
        _once = addButton(UIUtil::YELLOW_FLOWER, "培养", 90, Once);
        _cultivate->add<Label>("爱情花可以通过情缘副本获得", 16, COLOR_Q_2)->pos(0, -104);
    }

    // The timer is kept by the scheduler and not by the page's nodes, so it has to be taken off
    // here; a bar still running would otherwise go on stepping on a disposed page.
    void dispose() override {
        if (isDisposed()) return;
        _movie->dispose();
        the<SchedulerCaller>().removeCaller(RunTimer);
        BasePage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&LoveFlowerPanel::onGCGetLoveFlowerDataRsp, isRegister);
        registerCmd(&LoveFlowerPanel::onGCGrowLoveFlowerRsp, isRegister);
        registerCmd(&LoveFlowerPanel::onGCLoveFlowerManureRsp, isRegister);
        registerCmd(&LoveFlowerPanel::onGCItemChangeNotify, isRegister);
    }
    // Nothing is drawn yet: the answer leads through finish() to the first full draw().
    void doLoad(const Data&) override { request(CGGetLoveFlowerDataReq{}); }

private:
    struct Item {
        Node* place = nullptr;
        ItemCell* cell = nullptr;
        Label* count = nullptr;
        // After a divorce the item can stay in view, but without its red mark and its count.
        void show(const LoveManager::ItemUse& use, bool isDivorced) const {
            place->visible(use.isShown);
            bool isUsable = use.isRed && !isDivorced;
            UIUtil::updateObjRedWid(cell, isUsable);
            count->visible(isUsable)->text("可用" + std::to_string(use.count) + "个");
        }
    };

    // ---- building

    Item addItem(Node* stage, float x, LoveFlowerItem kind) {
        ItemId id = itemOf(kind);
        Item item{.place = stage->add<Node>()->pos(x, ItemY)};
        // An item without a configuration keeps its place and gets an empty name.
        const ItemConfig* cfg = the<BagManager>().getCfg(id);
        item.cell = item.place->add<ItemCell>(id)->anchor(.5f, .5f);
        item.cell->onTap({this, [this, kind] { useItem(kind); }});
        item.place->add<Label>(cfg ? cfg->name : "", 18, COLOR_Q_9)->pos(0, -54);
        item.count = item.place->add<Label>("", 16, COLOR_NEW_10)->pos(0, -78);
        return item;
    }
    Button* addButton(const ButtonImages& images, std::string_view text, float x, int operate) {
        auto* button = _cultivate->add<Button>(images, text)->size(160, 56)->pos(x, -40);
        return button->onTap({this, [this, operate] { cultivate(operate); }});
    }

    static ItemId itemOf(LoveFlowerItem kind) {
        auto& manager = the<LoveManager>();
        return kind == LoveFlowerItem::Growth ? manager.getGrowItemId() : manager.getQualityItemId();
    }
    // Caps the level at 100, while _topLevel may be lower; whoever looks up a row by it must
    // reckon with finding none.
    int level() const { return std::min(_flower.loveFlowerLevel, HighestLevel); }
    static int heldFlowers() { return the<BagManager>().getItemCount(the<LoveManager>().getLoveFlowerItemId()); }

    // ---- messages

    void onGCGetLoveFlowerDataRsp(const GCGetLoveFlowerDataRsp&) { finish(); }
    // The message itself is not read, here or in the handler above: finish() takes the flower from
    // the manager, which must have taken in the answer by then.
    void onGCLoveFlowerManureRsp(const GCLoveFlowerManureRsp&) { finish(); }

    void onGCItemChangeNotify(const GCItemChangeNotify&) {
        // While the bar runs the counts wait; finish() draws them with the rest.
        if (_stepsLeft <= 0) drawItems();
    }

    // The bar runs up to where it now stands, beyond its end for a new level.
    void onGCGrowLoveFlowerRsp(const GCGrowLoveFlowerRsp& grown) {
        // The goal is worked out from the message, since _flower still holds the old state.
        // Example: the bar is at 70 and the answer brings the next level with 30 of 200
        // experience. The goal is 15, so there are 15 - 70 + 100 = 45 steps: 30 take the bar over
        // its end to 0, and 15 more to the goal.
        const LoveFlowerConfig* row = the<LoveManager>().getLoveFlowerData(grown.loveFlowerLevel);
        // Without a row or a cost there is nothing to divide by and the goal is 0. The clamp holds
        // it within 0 to 100.
        int goal =
            row && row->costValue > 0 ? 100 * std::clamp(grown.loveFlowerExp, 0, row->costValue) / row->costValue : 0;
        int now = int(_bar->percent());
        bool isNewLevel = grown.loveFlowerLevel != _flower.loveFlowerLevel;
        // A rise of several levels also adds 100 just once, so the bar passes its end a single
        // time.
        _stepsLeft = goal - now + (isNewLevel ? 100 : 0);
        // A gain too small to reach the next whole percent leaves no step to run, so the result is
        // drawn at once.
        if (_stepsLeft <= 0) return finish();
        _exp->text("培养中");
        the<SchedulerCaller>().addCaller(RunTimer, {this, &LoveFlowerPanel::runOn}, 0, RunStep);
    }
    void runOn() {
        // Flooring drops the fraction that draw() may have left: 42.7 becomes 43, which fits the
        // start of 42 from which the steps were counted.
        float percent = std::floor(_bar->percent() + 1);
        // Reaching 100 begins the next level's bar at 0.
        _bar->percent(percent >= 100 ? 0 : percent);
        if (--_stepsLeft <= 0) finish();
    }
    void finish() {
        // Also called when no timer was started, as after the plain data answer. The copy is
        // renewed before draw(), which reads the flower from it and not from the manager.
        the<SchedulerCaller>().removeCaller(RunTimer);
        _stepsLeft = 0;
        _flower = the<LoveManager>().getFlower();
        draw();
    }

    // ---- drawing

    void draw() {
        auto& manager = the<LoveManager>();
        bool isDivorced = manager.isDivorece();
        // A couple's bonus goes by the weaker flower: levels 12 and 7 count as 7. An unmarried
        // player is judged by his own.
        int lower = manager.isMarry() ? std::min(level(), _flower.otherLoveFlowerLevel) : level();
        // A level with no row gives nullopt and not 0, so that it can be told from a rate of zero.
        auto rateOf = [&](int of) {
            const LoveFlowerConfig* row = manager.getLoveFlowerData(of);
            return row ? std::optional(row->addRate) : std::nullopt;
        };
        auto bonus = love::Bonus::of(lower, isDivorced, rateOf);
        _title->text("等级: " + std::to_string(level()));
        _lines->show(bonus, level(), _flower.otherLoveFlowerLevel, isDivorced);
        const LoveFlowerConfig* row = manager.getLoveFlowerData(level());
        drawAttributes(row, bonus.rate);
        bool isTop = level() >= _topLevel;
        _cultivate->visible(!isTop);
        _top->visible(isTop);
        drawItems();
        int full = row ? row->costValue : 0;
        // Worked out in float, so 50 of 300 stands at about 16.67; without a row or a cost the bar
        // is empty.
        _bar->percent(full > 0 ? 100 * float(_flower.loveFlowerExp) / float(full) : 0);
        _exp->text(std::to_string(_flower.loveFlowerExp) + "/" + std::to_string(full));
        for (Button* button : {_once, _auto}) button->grey(!manager.isMarry(), true);
        manager.checkLoveFlowerWidget();
    }

    // Kept apart from draw() so that a change in the bag leaves the bar and the attributes alone.
    void drawItems() {
        auto& manager = the<LoveManager>();
        _growth.show(manager.isCanUseTongXinJie(), manager.isDivorece());
        _quality.show(manager.isCanUseYuanYangSuo(), manager.isDivorece());
        _held->text(L("love_flower_cost", heldFlowers()))->color(heldFlowers() ? COLOR_NEW_5 : COLOR_Q_6);
    }

    // The couple's rate raises what the flower gives, and the quality items that; the others add to it.
    void drawAttributes(const LoveFlowerConfig* row, double rate) {
        auto& manager = the<LoveManager>();
        // Example: a value of 1000 with a rate of .2 and a quality bonus of .1 becomes 1000 * 1.2
        // * 1.1 = 1320, and 50 from growth makes it 1370.
        double quality = manager.getAddAttrByQuality(_flower.loveFlowerQuality);
        auto growth = manager.getAddAttrByGrowth(_flower.loveFlowerGrowth);
        auto valueOf = [](const std::vector<ItemAttr>& attrs, int key) {
            // A key that is absent counts as 0. Growth under a key that the row lacks gets no
            // line.
            auto found = std::ranges::find(attrs, key, &ItemAttr::key);
            return found == attrs.end() ? 0 : found->value;
        };
        std::vector<AttributeSheet::Line> lines;
        // Either branch yields a temporary vector that lives until the loop ends. Without a row it
        // is empty, so the body can use row unchecked.
        for (const ItemAttr& attr : row ? row->allAttrList : std::vector<ItemAttr>()) {
            double raised = double(attr.value) * (1 + rate) * (1 + quality);
            // The tiny addition keeps a product that comes out as 1319.9999999 from being floored
            // to 1319.
            lines.push_back({attr.key, std::int64_t(std::floor(raised + 1e-6)) + valueOf(growth, attr.key),
                             valueOf(row->attrList, attr.key)});
        }
        _attributes->show(std::move(lines), row ? GameUtil::getPowerByAttr(row->allAttrList) : 0);
    }

    // ---- what he does

    void cultivate(int operate) {
        auto& tips = the<TipsWordManager>();
        // A second answer during a run would count its steps from the middle of the moving bar.
        if (_stepsLeft > 0) return tips.showWord("正在培养中");
        if (!heldFlowers()) return tips.showKey("love_notLoveFlower");
        if (level() >= _topLevel) return tips.showWord("已达最大等级");
        request(CGGrowLoveFlowerReq{operate});
    }

    // One that would have no effect is explained.
    void useItem(LoveFlowerItem kind) {
        auto& manager = the<LoveManager>();
        bool grows = kind == LoveFlowerItem::Growth;
        int used = grows ? _flower.loveFlowerGrowth : _flower.loveFlowerQuality;
        auto mostAt = [&](int at) {
            return grows ? manager.getMaxCountGrowByLevel(at) : manager.getMaxCountQualityByLevel(at);
        };
        // Example: 3 used of 5 sends a request for one item. With 5 of 5 the window opens and
        // names the next level's limit, say 8; if that is 0, the present limit is named again.
        int most = mostAt(level()), next = mostAt(level() + 1);
        // The request needs an item in the bag, room under the limit and a marriage; lacking one
        // of them leads to the window.
        if (the<BagManager>().getItemCount(itemOf(kind)) > 0 && most > used && manager.isMarry())
            return request(CGLoveFlowerManureReq{1, kind});
        the<ModuleManager>().open(LoveUpDanTipsData{
            .showType = grows ? 2 : 1, .type = 1, .curCount = used, .maxCount = most, .nextCount = next ? next : most});
    }

    GCGetLoveFlowerDataRsp _flower{1, 1, 0, 0, 1}; // as it is shown, behind what is known while the bar runs
    int _topLevel, _stepsLeft = 0;
    Ref<MoviePlayer> _movie;
    Item _growth, _quality;
    Label *_title, *_top, *_held, *_exp;
    love::BonusLines* _lines;
    AttributeSheet* _attributes;
    Node* _cultivate;
    ProgressBar* _bar;
    Button *_once, *_auto;
};

} // namespace
ZK_PAGE(LoveFlowerPanel)
} // namespace zk
