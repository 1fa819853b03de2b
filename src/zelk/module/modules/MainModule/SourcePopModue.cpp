/*
 * Opens a window that lists ways to get an item, each with a button that leads there. doLoad
 * completes the request from the item's record, rowsOf turns the link ids into rows and appends
 * those the caller has made himself, and initWindow lays them out. A tap runs the row's handler
 * and then closes the window; for rows made from links that handler is follow, which may also
 * bring up the shop's offer for the item.
 */
#include "module/modules/MainModule/SourcePopModue.h"

#include "core/Language.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/Window.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"
#include "state/shop/ShopManager.h"
#include "tables/Item.h"

#include <cstdlib>

namespace zk {

ZK_MODULE(SourcePopModue)

namespace {

constexpr float Width = 470, Height = 297, MoreHeight = 180; // more for long lists
constexpr std::size_t ShortList = 4;
constexpr float TitleFromTop = 42, ListFromTop = 72, ListMargin = 24, RowHeight = 50;
constexpr Size ButtonSize{118, 42};

std::string textAt(const LinkConfig& link, std::size_t index) {
    return index < link.textTable.size() ? link.textTable[index].text : "";
}

// Where the way leads into a shop, the item is offered there at once.
void follow(int linkId, const LoadFields& params, ItemId itemId) {
    const LinkConfig* link = the<LinkManager>().getLinkCfg(linkId);
    the<LinkManager>().gotoLink(linkId, params);
    // Only a link that opens the shop, followed for a given item, goes on to the offer. A missing
    // openPage counts as page 0, and so does one that atoi cannot read as a number.
    if (!itemId || !link || link->func != "OpenModule" || link->params.module != "Shop") return;
    auto page = link->params.data.find("openPage");
    the<ShopManager>().openShopBuyPop(itemId, page == link->params.data.end() ? 0 : std::atoi(page->second.c_str()));
}

} // namespace

void SourcePopModue::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    SourcePopData data = loadData.as<SourcePopData>();
    // The item's record overrides the name, quality and source sent by the caller, whose values
    // stand only when there is no record. This changes a local copy, not the load data.
    if (const ItemConfig* cfg = the<BagManager>().getCfg(data.itemId)) {
        data.itemName = cfg->name;
        data.quality = cfg->quality;
        data.source = cfg->source;
    }
    std::string title = data.itemName.empty() ? L("sourcePop_keYiHuoDe_Title")
                                              : L("sourcePop_keYiHuoDe" + std::to_string(data.showType),
                                                  GameUtil::getQualityRGBString(data.quality), data.itemName);
    initWindow(title, rowsOf(data));
    the<UIManager>().addUIShowEffect(_root.get(), {this, &SourcePopModue::onClose});
}

std::vector<SourcePopData::Row> SourcePopModue::rowsOf(const SourcePopData& data) {
    std::vector<SourcePopData::Row> rows;
    for (std::size_t i = 0; i < data.source.size(); ++i) {
        const LinkConfig* link = the<LinkManager>().getLinkCfg(data.source[i]);
        if (!link) continue;
        // Parameters belong to links by their place in source, so i also counts links that were
        // skipped; a link past the end of the list gets empty ones.
        LoadFields params = i < data.paramsList.size() ? data.paramsList[i] : LoadFields();
        rows.push_back(
            {textAt(*link, 0), textAt(*link, 1), {this, [linkId = data.source[i], params, itemId = data.itemId] {
                                                      follow(linkId, params, itemId);
                                                  }}});
    }
    // The caller's own rows come last, with their handlers as given.
    rows.insert(rows.end(), data.linkDataList.begin(), data.linkDataList.end());
    return rows;
}

void SourcePopModue::initWindow(const std::string& title, const std::vector<SourcePopData::Row>& rows) {
    Size size{Width, Height + (rows.size() > ShortList ? MoreHeight : 0)};
    auto* window = _root->add<Window>(size, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                       ->onClose({this, &SourcePopModue::onClose});
    window->add<RichText>(title, 20, Palette::COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, size.height / 2 - TitleFromTop);
    // Up to four rows leave 297 - 72 - 24 = 201 for the list, just enough for four of 50. A fifth
    // makes the window 477 high and the list 381, which holds seven; longer lists have to be
    // scrolled.
    Size listSize{size.width - 2 * ListMargin, size.height - ListFromTop - ListMargin};
    auto* list = window->add<ScrollView>(listSize)->anchor(.5f, 1)->pos(0, size.height / 2 - ListFromTop);
    float y = -RowHeight / 2;
    for (std::size_t i = 0; i < rows.size(); ++i, y -= RowHeight) {
        list->content()
            ->add<RichText>(std::to_string(i + 1) + "." + rows[i].title, 22, Palette::COLOR_Q_3)
            ->anchor(0, .5f)
            ->pos(10, y);
        // The handler is copied out of rows, which no longer exists when the tap comes, and it
        // runs before the window closes.
        list->content()
            ->add<Button>(UIUtil::YELLOW_FLOWER, rows[i].btnName, 20)
            ->size(ButtonSize)
            ->pos(listSize.width - 10 - ButtonSize.width / 2, y)
            ->onTap({this, [this, go = rows[i].clickHandler] {
                         go();
                         onClose();
                     }});
    }
}

} // namespace zk
