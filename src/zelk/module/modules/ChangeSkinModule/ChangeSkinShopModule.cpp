/*
 * Lists looks by type under title rows and lets the player exchange pieces for them. build()
 * flattens the manager's map into _lines once, and the list view then has fillLine() fill its rows
 * by index. For each cell Terms works out the price and what the bag holds; a tap sends the
 * exchange, or opens the sources if pieces are lacking. Answers and item changes only refresh the
 * rows, as the lines themselves stay. build() has to come before doLoad(), which searches _lines
 * for the type asked for.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "events/Growth.h"
#include "loaddata/ChangeSkin.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Fashion.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

// All looks of the wardrobe, line by line, and the pieces that each of them takes in exchange.
class ChangeSkinShopModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    // Empty entries are what marks a title, so a line of looks has to hold at least one.
    struct Line { // of the list: a title, or looks side by side
        int type = 0;
        std::vector<Ref<GrowthvaryEntry>> entries{};
    };
    void fillLine(ListRow& row);
    void fillTitle(ListRow& row, int type);
    void fillCell(Node* at, GrowthvaryEntry& entry);
    void refresh();
    void onGCConvertVaryItemRsp(const GCConvertVaryItemRsp&);

    std::vector<Line> _lines;
    ListView* _list = nullptr;
};

ZK_MODULE(ChangeSkinShopModule)

namespace {

constexpr Size Frame{890, 600}, View{842, 500}, Cell{168, 212}, Card{160, 204}, Bar{128, 10};
constexpr int Columns = 5, Interval = 2000;
constexpr float TitleHeight = 48, IconSize = 70;

constexpr std::pair<int, std::string_view> Titles[] = {
    {0, "word/huanxing_zi_shizhuanghuanxing.png"}, {1, "word/huanxing_zi_zuoqihuanxing.png"},
    {2, "word/huanxing_zi_xianyuhuanxing.png"},    {3, "word/huanxing_zi_faqihuanxing.png"},
    {4, "word/huanxing_zi_lingchonghuanxing.png"}, {8, "word/huanxing_zi_shenbinghuanxing.png"},
    {100, "word/huanxing_zi_zujihuanxing.png"}};

// What one takes. Without pieces it can't be exchanged here, and its own item tells where it comes from.
struct Terms {
    ItemId itemId = 0;
    // These defaults make isEnough() false for a look without pieces, as 0 is less than 1.
    std::int64_t cost = 1, owned = 0;
    explicit Terms(const GrowthvaryEntry& entry) : itemId(entry.itemId) {
        if (!entry.skin || !entry.skin->costItem.itemId) return;
        itemId = entry.skin->costItem.itemId;
        // At least 1, so that a count of 0 makes nothing free and fillCell() never divides by 0.
        cost = std::max<std::int64_t>(1, entry.skin->costItem.count);
        owned = the<BagManager>().getItemCount(itemId);
    }
    bool isEnough() const { return owned >= cost; }
};

} // namespace

void ChangeSkinShopModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&ChangeSkinShopModule::onGCConvertVaryItemRsp, isRegister);
    addEvent(EventName::SKIN_ITEM_UPDATE, &ChangeSkinShopModule::refresh, isRegister);
}

void ChangeSkinShopModule::build() {
    auto& wardrobe = the<ChangeSkinManager>();
    for (int type : wardrobe.getChangeShowType()) {
        // The title goes in ahead of its looks; doLoad() relies on that to land on it.
        _lines.push_back({type});
        // at() throws for a type that isn't in the map, so the types to show have to be among its
        // keys.
        const auto& entries = wardrobe.getGrowthvaryCfgMap().at(type);
        // Cuts the looks into lines of five, the last one shorter: 12 entries give 5, 5 and 2.
        for (std::size_t i = 0; i < entries.size(); i += Columns)
            _lines.push_back(
                {type, {entries.begin() + long(i), entries.begin() + long(std::min(i + Columns, entries.size()))}});
    }
    auto* window = _root->add<Window>(Frame, "word/huanxing_zi_huanxingduihuan.png", WindowType::SecondLevel);
    window->onClose({this, &ChangeSkinShopModule::onClose});
    // The height given is that of a line of looks; fillTitle() sets its own, lower one.
    _list = window->add<ListView>(View, Cell.height)->anchor(.5f, .5f);
    _list->pos(0, -22);
    _list->rows({this, [this] { return int(_lines.size()); }}, {this, &ChangeSkinShopModule::fillLine});
}

void ChangeSkinShopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ChangeSkinShopModule::onClose});
    auto asked = loadData.as<ChangeSkinShopData>().toType;
    // Finds the first line of the type, which is its title. If no type is asked for, nothing
    // matches.
    auto line = std::ranges::find_if(_lines, [&](const Line& one) { return asked && one.type == *asked; });
    // The list counts its rows from 1: a title at index 3 of _lines is row 4, and without a match
    // the list starts at row 1.
    _list->reload(line == _lines.end() ? 1 : int(line - _lines.begin()) + 1);
}

void ChangeSkinShopModule::refresh() { _list->refresh(); }

void ChangeSkinShopModule::onGCConvertVaryItemRsp(const GCConvertVaryItemRsp&) {
    refresh();
    the<ChangeSkinManager>().updateRedWind();
}

void ChangeSkinShopModule::fillLine(ListRow& row) {
    const Line& line = _lines[std::size_t(row.index()) - 1];
    // A row can be filled more than once, after a refresh for instance, and would otherwise pile
    // up its old content.
    row.removeChildren();
    if (line.entries.empty()) return fillTitle(row, line.type);
    row.size(View.width, Cell.height);
    // The card is drawn for all five places, so a last line with two looks ends in three empty
    // ones. The fifth starts at 4 * 168 + 2 = 674 and ends at 834, within the 842 of the view.
    for (int i = 0; i < Columns; ++i) {
        auto* at = row.add<Node>()->pos(float(i) * Cell.width + 2, 4);
        at->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Card)->anchor(0, 0);
        if (i < int(line.entries.size())) fillCell(at, *line.entries[std::size_t(i)]);
    }
}

void ChangeSkinShopModule::fillTitle(ListRow& row, int type) {
    row.size(View.width, TitleHeight);
    row.add<Sprite9>("image/jiaose_shuxingzidi.png", Size{360, 32})->pos(View.width / 2, TitleHeight / 2);
    // A type without a picture keeps the bare strip.
    auto title = std::ranges::find(Titles, type, &std::pair<int, std::string_view>::first);
    if (title != std::end(Titles)) row.add<Sprite>(title->second)->pos(View.width / 2, TitleHeight / 2);
}

void ChangeSkinShopModule::fillCell(Node* at, GrowthvaryEntry& entry) {
    const auto& bag = the<BagManager>();
    Terms terms(entry);
    // The first is what the player gets, the second what he pays. Without pieces both are the same
    // item. Either may be null, and the lines below check for that.
    const ItemConfig* own = bag.getCfg(entry.itemId);
    const ItemConfig* cost = bag.getCfg(terms.itemId);
    float middle = Card.width / 2;
    int quality = own ? own->quality : 1;
    at->add<Label>(own ? own->name : "兑换物品", 18, GameUtil::getQualityRGB(quality, 2))->pos(middle, 186);
    auto* border = at->add<Sprite>(GameUtil::getBorderSkin(quality))->size(IconSize, IconSize)->pos(middle, 134);
    if (own) border->add<Sprite>(GameUtil::getItemIcon(entry.itemId))->scale(.9f)->pos(IconSize / 2, IconSize / 2);
    border->onTap({border, [id = entry.itemId] { GameUtil::clickItemDataHandler(new ItemData(id)); }});
    std::string counter = std::to_string(terms.owned) + "/" + std::to_string(terms.cost);
    at->add<Label>(cost ? cost->name + " " + counter : counter, 16, terms.isEnough() ? COLOR_Q_3 : COLOR_NEW_5)
        ->pos(middle, 84);
    at->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{Bar.width + 4, Bar.height + 4})->pos(middle, 66);
    // Left out at 0, where only the background shows. With 3 of 12 it stands at 25.
    if (terms.owned > 0)
        at->add<ProgressBar>("#common2plist/qichong_jindutiao1.png", Bar)
            ->percent(100 * float(terms.owned) / float(terms.cost))
            ->anchor(.5f, .5f)
            ->pos(middle, 66);
    SkinState state = the<ChangeSkinManager>().checkSkinState(entry.id, entry.isFashon);
    // A look with an end time doesn't count as done, so it can be exchanged again while it still
    // runs.
    bool isDone = state.has() && !state.endTime, hasSource = cost && !cost->source.empty();
    // With too few pieces the button stays usable as long as there are sources to show.
    bool leadsNowhere = !terms.isEnough() && !hasSource;
    auto* button = at->add<Button>(UIUtil::GREEN, isDone ? "已兑换" : "兑换", 18.f)->clickInterval(Interval);
    button->size(112, 40)->pos(middle, 32)->grey(isDone || leadsNowhere)->touchable(!isDone && !leadsNowhere);
    UIUtil::updateObjRedWid(button, terms.isEnough() && !isDone, {}, true);
    // Holds what was true when the cell was filled, so a tap does what the cell shows. A refresh
    // replaces the button and these values together.
    auto exchange = [this, id = entry.id, isEnough = terms.isEnough(), cost] {
        if (isEnough) request(CGConvertVaryItemReq{id});
        else if (cost)
            the<ModuleManager>().openOrTell(
                SourcePopData{.itemName = cost->name, .quality = cost->quality, .source = cost->source});
    };
    button->onTap({this, exchange});
}

} // namespace zk
