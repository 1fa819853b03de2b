/*
 * Asks before an item is sold and lists what the sale brings. askToSell puts a window into a node
 * of its own, so that cancelling or closing takes away everything by removing that node. The text
 * joins the item's name and count with gainText, which adds up the money and the recycled parts.
 */
#include "module/common/window/SaleWindow.h"

#include "base/Format.h"
#include "engine/RichText.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "state/item/BagManager.h"

namespace zk {
namespace {

constexpr Size WindowSize{470, 371}, AnswerSize{122, 54};
constexpr int TaelQuality = 5; // whose colour the money has

std::string coloured(const ItemConfig& cfg) { return GameUtil::getQualityRGBString(cfg.quality, 2) + cfg.name; }

std::string gainText(const ItemConfig& cfg, int count) {
    std::string gain = "#4e6070可获得 ";
    // Price and parts are given for a single item: three items at a price of 50 bring 150.
    if (cfg.sellPriceValue > 0)
        gain += format("%s铜钱 * %s,", GameUtil::getQualityRGBString(TaelQuality, 2), cfg.sellPriceValue * count);
    for (const Reward& part : cfg.recycleItem)
        if (const ItemConfig* gained = the<BagManager>().getCfg(part.itemId))
            gain += format("%s * %s,", coloured(*gained), part.count * count);
    // Each entry ends with a comma, so the last one has to go.
    if (gain.ends_with(',')) gain.pop_back();
    return gain;
}

} // namespace

bool canBeSold(const ItemConfig& cfg) { return cfg.sellPriceValue > 0 || !cfg.recycleItem.empty(); }

void askToSell(Node* root, const ItemConfig& cfg, int count, Callback<void()> yes) {
    Ref<Node> box = root->add<Node>()->z(100);
    // Holds a plain pointer, because the handlers are kept below the box and a Ref in them would
    // keep it alive.
    auto drop = [box = box.get()] { box->remove(); };
    auto* window = NodeUtil::newBgLevel3(
        box.get(), {.size = WindowSize, .title = "提示", .closeFunc = {box.get(), drop}, .opacity = 50});
    window
        ->add<RichText>(format("#4e6070是否出售%s#4e6070 * %s?%s\n#4e6070确定后该道具将永久消失!", coloured(cfg), count,
                               gainText(cfg, count)),
                        20.f)
        ->wrap(340)
        ->pos(0, 30);
    window->add<Button>(UIUtil::BLUE, "取消")->size(AnswerSize)->pos(-90, -110)->onTap({box.get(), drop});
    window->add<Button>(UIUtil::YELLOW_FLOWER, "确定")->size(AnswerSize)->pos(90, -110)->onTap({box.get(), [yes] {
                                                                                                    yes();
                                                                                                }});
}

} // namespace zk
