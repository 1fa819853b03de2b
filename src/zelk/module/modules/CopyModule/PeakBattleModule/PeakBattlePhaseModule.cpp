/*
 * Sells goods that are grouped by bands of the battle score. On loading, the module turns the
 * shop's configuration into PeakMall entries, gives them to the panel and then asks for the
 * purchase counts. Full data rebuilds the entries, while a single purchase updates just its own.
 * In the panel, tabs and list follow each other: a tab moves the list to its band, and scrolling
 * selects the tab of the top row. A tap on a good comes back as its position in the panel's
 * vector, from which the module fills the purchase window.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/common/BaseUI.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/FullScreenModule.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/battle/PeakBattleManager.h"
#include "state/shop/ShopManager.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

// Each of the Tabs has a text whose key ends in its number, from 1 to 6, so a change here needs
// matching texts.
constexpr int SegmentShop = 19, InRow = 3, Tabs = 6;
constexpr Size Cell{246, 242}, View{InRow * 250, 556}, Own{250, 380};
constexpr float RowHeight = 250;
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png",
                           Card = "#common2plist/tongyong_wenzidikuang.png";

// Goods as they are shown.
struct PeakMall {
    // Borrowed from the shop's configuration, not owned. It is read without a check, so an entry
    // has to be given one.
    const ShopConfig* cfg = nullptr;
    int segIndex = 1; // band of the score that they take
    std::string segName{};
    std::string limitTxt{};
    bool btnGray = false;

    // Works out the text and the grey look from what is left to buy. A negative count means no
    // limit. A total limit goes before a daily one: total 5 with daily 0 can still be bought and
    // shows the 5, while total -1 with daily 0 is grey. With both at -1 the text is empty.
    void limit(int segScore, int daily, int total) {
        // Too low a score ends it before the counts matter, and the text names the segment that is
        // needed.
        if (segScore < cfg->copy3v3Level) return void(limitTxt = L("peakbattle_dadaokegoumai", segName));
        btnGray = total >= 0 ? total == 0 : daily == 0;
        if (btnGray) limitTxt = L("peakbattle_yiquanbugoumai");
        else if (total > 0) limitTxt = L("peakbattle_zongshengxiangou", total);
        else limitTxt = daily > 0 ? L("peakbattle_jinrixiangou", daily) : "";
    }
};

class PeakBattlePhasePanel : public NodeOf<PeakBattlePhasePanel, BaseUI> {
public:
    void create() override {
        add<Sprite9>(Paper, Size{View.width + 16, View.height + 16})->pos(196, -52);
        _list = add<ListView>(View, RowHeight);
        _list->anchor(.5f, .5f)->pos(196, -52);
        // Rounds up, so that a last row with fewer goods still counts: 7 goods give (7 + 2) / 3 =
        // 3 rows.
        _list->rows({this, [this] { return (int(_goods.size()) + InRow - 1) / InRow; }},
                    {this, &PeakBattlePhasePanel::fillRow});
        _list->onScroll({this, [this](const ScrollView::Event& event) {
                             if (event.kind == ScrollView::Event::Moved) follow();
                         }});
    }
    // Makes the tabs, so it has to come before setSelectBtn() and before any scrolling, both of
    // which use _tabs.
    void setName(const std::vector<std::string>& names) {
        _tabs = add<TabColumn>(names, Size{50, 88}, Callback<void(int)>{this, &PeakBattlePhasePanel::setShowMallIndex});
        _tabs->pos(-596, 216);
        for (int i = 1; i <= _tabs->count(); ++i) _tabs->tab(i)->name("band" + std::to_string(i));
    }
    void setSelectBtn(int index) { _tabs->select(index); }
    void setMallList(std::vector<PeakMall> goods) {
        _goods = std::move(goods);
        _list->show();
    }
    // Gives out the vector itself for changes in place. The view doesn't notice them, so refresh()
    // has to follow.
    std::vector<PeakMall>& goods() { return _goods; }
    void refresh() { _list->refresh(); }
    // The first row that has goods of that band.
    void setShowMallIndex(int band) {
        // Looks only at the first and last good of each row, which relies on goods being ordered
        // by band. A row with bands 1, 1 and 2 is found for both 1 and 2. If no row matches, the
        // list stays where it is.
        for (std::size_t first = 0; first < _goods.size(); first += InRow) {
            std::size_t last = std::min(first + InRow, _goods.size()) - 1;
            // toRow() counts from 1: goods starting at 6 are the third row, 6 / 3 + 1.
            if (_goods[first].segIndex <= band && _goods[last].segIndex >= band)
                return void(_list->toRow(int(first / InRow) + 1));
        }
    }
    void setJiFen(const PeakSegmentConfig& segment, std::string_view nextTxt) {
        auto* board = add<Sprite9>(Paper, Own)->pos(-430, 36);
        float middle = Own.width / 2;
        board->add<Label>(L("peakbattle_wodedianfengduanwei"), 20, COLOR_NEW_6)->pos(middle, Own.height - 28);
        board->add<Sprite>(segment.icon1)->pos(middle, Own.height - 112);
        board->add<Sprite>(segment.nameImg)->pos(middle, Own.height - 192);
        board->add<RichText>(nextTxt, 18, COLOR_Q_3)->wrap(Own.width - 30)->align(Align::Centre)->pos(middle, 128);
        board->add<Button>(UIUtil::BLUE, L("peakbattle_shoptip"), 20)
            ->size(150, 50)
            ->name("ShopTip")
            ->pos(middle, 50)
            ->onTap({this, [this](Button*) { callHd("ShopTip")(); }});
    }

private:
    void follow() { // the row at the top of the view
        // Rounds to the nearest row, then goes to its first good. Scrolled by 300, 1.2 + 0.5 gives
        // row 1 and good 3; scrolled by 400, 1.6 + 0.5 gives row 2 and good 6. Pulling the list
        // beyond its top makes y negative, which max() turns into 0.
        auto top = std::size_t(std::max(0.f, _list->scroll().y) / RowHeight + .5f) * InRow;
        if (top < _goods.size()) _tabs->select(_goods[top].segIndex);
    }
    void fillRow(ListRow& row) {
        row.removeChildren();
        for (int i = 0; i < InRow; ++i) {
            std::size_t at = std::size_t(row.index() - 1) * InRow + std::size_t(i);
            // The last row may have fewer than three goods.
            if (at >= _goods.size()) break;
            addGoods(row.add<Sprite9>(Card, Cell)->anchor(0, 0)->pos(250 * float(i) + 2, 4), _goods[at], at);
        }
    }
    void addGoods(Node* card, const PeakMall& goods, std::size_t at) {
        const ShopConfig& cfg = *goods.cfg;
        float middle = Cell.width / 2;
        Color name = GameUtil::getQualityRGB(GameUtil::getConfigQuality(cfg.itemId), 2);
        card->add<Label>(cfg.name, 20, name)->pos(middle, Cell.height - 24);
        card->add<ItemCell>(Reward{cfg.itemId, 1, cfg.bind.value_or(1)})
            ->setShowQualityEffect(true)
            ->anchor(.5f, .5f)
            ->pos(middle, 156);
        card->add<Sprite>(GameUtil::getPropIcon(cfg.buyPriceType))->size(28, 28)->pos(middle - 30, 98);
        card->add<Label>(std::to_string(cfg.buyPriceValue), 20, COLOR_NEW_5)->anchor(0, .5f)->pos(middle - 8, 98);
        // The tap sends the position in _goods rather than the good's key, and onGouMai() looks it
        // up in the same vector.
        card->add<Button>(UIUtil::YELLOW, L("peakbattle_goumai"), 20)
            ->size(120, 44)
            ->name("buy" + std::to_string(cfg.key))
            ->pos(middle, 60)
            ->grey(goods.btnGray)
            ->onTap({this, [this, at](Button*) { callHd("GouMai", int(at))(); }});
        card->add<Label>(goods.limitTxt, 16, COLOR_Q_2)->pos(middle, 22);
    }

    std::vector<PeakMall> _goods;
    ListView* _list = nullptr;
    TabColumn* _tabs = nullptr;
};

// Sells what the segments of the peak battle open.
class PeakBattlePhaseModule : public FullScreenModule {
protected:
    std::string_view titleName() const override { return "word/dianfengduijue_zi_dianfengzhizhan.png"; }
    void build() override {
        FullScreenModule::build();
        _fullScreenBg->picture("image/kuafugongchengzhan_beijing.png")->fillScreen();
    }
    void registerAll(bool isRegister) override {
        FullScreenModule::registerAll(isRegister);
        registerCmd(&PeakBattlePhaseModule::onMall, isRegister);
        registerCmd(&PeakBattlePhaseModule::onBought, isRegister);
    }
    // The order matters here: the panel needs its tabs before one can be selected, and nextTxt()
    // counts the goods before they are moved into the panel.
    void doLoad(const Data& loadData) override {
        FullScreenModule::doLoad(loadData);
        updateMoney(_root.get());
        _panel = new PeakBattlePhasePanel;
        _panel->init(_root.get());
        _panel->setCallback("GouMai", {this, [this](const Data& at) { onGouMai(std::size_t(at.as<int>())); }});
        _panel->setCallback("ShopTip", {this, [](const Data&) {
                                            the<ModuleManager>().open(
                                                CopyRuleData{.title = L("peakbattle_duanweishangdianbiaoti"),
                                                             .rule = L("peakbattle_duanweishangdianneirong")});
                                        }});
        std::vector<std::string> names;
        for (int i = 1; i <= Tabs; ++i) names.push_back(L("peakbattle_shop_" + std::to_string(i)));
        _panel->setName(names);
        std::vector<PeakMall> goods = mallList();
        // Without a segment for the score, the player's own board is left out and the goods are
        // still shown.
        if (const PeakSegmentConfig* segment = battle().getSegment(segScore()))
            _panel->setJiFen(*segment, nextTxt(*segment, goods));
        _panel->setMallList(std::move(goods));
        _panel->setSelectBtn(1);
        // The list above uses the counts known so far. It is rebuilt by onMall() when the data
        // comes.
        the<ShopManager>().reqLimintBuyData();
    }

private:
    static PeakBattleManager& battle() { return the<PeakBattleManager>(); }
    static int segScore() { return battle().getBattleData().segScore; }
    struct Band {
        int index = 1;
        std::string name{};
    };
    // Finds the band that holds the score, both ends included, and numbers it from 1 to match the
    // tabs. A score outside all bands falls back to band 1 with an empty name.
    static Band bandOf(int score) {
        const auto& bands = battle().getBattleCfg().scoreLevel;
        auto band = std::ranges::find_if(
            bands, [score](const auto& one) { return one.lowest <= score && score <= one.highest; });
        return band == bands.end() ? Band() : Band{int(band - bands.begin()) + 1, band->name};
    }
    static std::vector<PeakMall> mallList() {
        std::vector<PeakMall> goods;
        for (const ShopConfig* cfg : the<ShopManager>().getGoodsByType(SegmentShop)) {
            Band band = bandOf(cfg->copy3v3Level);
            PeakMall& one = goods.emplace_back(PeakMall{.cfg = cfg, .segIndex = band.index, .segName = band.name});
            // What is left comes from the player's record. Without one, the configured limits
            // count as untouched, and a missing daily limit becomes -1, which limit() takes as
            // none.
            const MallRecord* left = the<ShopManager>().getMallDataMap(cfg->key);
            one.limit(segScore(), left ? left->aloneCount : cfg->aloneCount.value_or(-1),
                      left ? left->aloneAllCount : cfg->aloneAllCount);
        }
        return goods;
    }
    // Tells how many goods the next band opens. It is empty when there is no next band or that
    // band has no goods.
    static std::string nextTxt(const PeakSegmentConfig& own, const std::vector<PeakMall>& goods) {
        // Compares addresses, not contents, so own has to be the configuration's own object; a
        // copy would not be recognised as the highest segment.
        if (&own == battle().getSegmentCfg().back()) return L("peakbattle_yidadaozuigaoduanwei");
        const auto& bands = battle().getBattleCfg().scoreLevel;
        // Bands count from 1: in band 2 the next is 3, which is bands[2]. The check below keeps
        // that index inside the vector.
        int next = bandOf(segScore()).index + 1;
        auto count = std::ranges::count(goods, next, &PeakMall::segIndex);
        if (next > int(bands.size()) || !count) return "";
        return L("serverbattle_haichajifen", bands[std::size_t(next) - 1].name, count);
    }

    void onGouMai(std::size_t at) {
        const ShopConfig& goods = *_panel->goods()[at].cfg;
        const MallRecord* left = the<ShopManager>().getMallDataMap(goods.key);
        // The most that the window lets the player choose: the total left if positive, else the
        // daily left if positive, else 99. Total 3 gives 3, total -1 with daily 2 gives 2.
        int most = left && left->aloneAllCount > 0 ? left->aloneAllCount
                   : left && left->aloneCount > 0  ? left->aloneCount
                                                   : 99;
        ShopBuyPopData data{.goodsKey = goods.key,
                            .itemId = goods.itemId,
                            .bind = goods.bind.value_or(0),
                            .costType = goods.buyPriceType,
                            .goodsPrice = goods.buyPriceValue,
                            .maxCount = most};
        // Bound to the ShopManager and free of anything from this module, so a purchase under way
        // doesn't depend on this screen staying open.
        data.buyHandler = {&the<ShopManager>(), [](std::int64_t key, int count, std::int64_t price, int costType) {
                               bool isBound = costType == RoleProp::bindGold;
                               // The price has 64 bits, so the product is also worked out in 64
                               // bits. Both bound-gold switches are on only when the price is in
                               // bound gold.
                               GameUtil::checkGoldEnough(
                                   {.needGoldCount = count * price,
                                    .useBind = isBound,
                                    .notUseGold2Bind = isBound,
                                    .finishHandler = {&the<ShopManager>(), [key, count](AlertMode answer) {
                                                          // Any answer other than YES ends the purchase
                                                          // without a request.
                                                          if (answer == AlertMode::YES)
                                                              the<ShopManager>().buy(int(key), count);
                                                      }}});
                           }};
        the<ModuleManager>().open(data);
    }
    // The counts of all goods may have changed, so every entry is worked out anew, this time with
    // the records that have arrived.
    void onMall(const GCMallDataRsp&) {
        _panel->goods() = mallList();
        _panel->refresh();
    }
    void onBought(const GCMallBuyRsp& bought) {
        auto& goods = _panel->goods();
        auto one = std::ranges::find_if(goods, [&](const PeakMall& each) { return each.cfg->key == bought.id; });
        // Purchases of goods not listed here are ignored. So are those where neither count is
        // limited, since their text and button stay the same.
        if (one == goods.end() || (bought.mallData.aloneCount < 0 && bought.mallData.aloneAllCount < 0)) return;
        one->limit(segScore(), bought.mallData.aloneCount, bought.mallData.aloneAllCount);
        _panel->refresh();
    }

    Ref<PeakBattlePhasePanel> _panel;
};

} // namespace
ZK_MODULE(PeakBattlePhaseModule)
} // namespace zk
