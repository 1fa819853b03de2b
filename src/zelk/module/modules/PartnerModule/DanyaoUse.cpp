/*
 * Shows a pill in a small window, with its count and limit in the head and one text in the body.
 * doLoad looks the pill up, builds the frame, and calls show(), which fills the list with either
 * the description or the ways to get more. The toggle calls show() again with the other choice.
 */
#include "core/Language.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "loaddata/Partner.h"
#include "module/manager/LinkManager.h"
#include "module/modules/PartnerModule/GrowthTips.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"

namespace zk {
namespace {

constexpr float Height = 300, Footer = 66;

// So many of a pill have an effect on the present level.
int mostOf(int type, ItemId pill) {
    const GrowthConfig* row = the<GrowthSystemManager>().getCfg(type, the<GrowthSystemManager>().getSystemLevel(type));
    // Without a row for the level the limit is 0, and so it is for a pill that is none of the
    // row's three. The head then reads, for instance, 3/0.
    if (!row) return 0;
    if (pill == row->qualityDanItemId) return row->qualityDan;
    if (pill == row->qualityDan2ItemId) return row->qualityDan2;
    return pill == row->growthDanItemId ? row->growthDan : 0;
}

// A pill that can't be taken now: how many have been, what it does, and where there are more.
class DanyaoUse : public GrowthTips {
protected:
    void doLoad(const Data& loadData) override {
        GrowthTips::doLoad(loadData);
        auto asked = loadData.as<DanyaoUseData>();
        _item = the<BagManager>().getCfg(asked.itemId);
        // show() reads _item without asking, so the window closes before a button exists that
        // could call it.
        if (!_item) return closeSelf();
        std::string used = std::to_string(asked.useTimes) + "/" + std::to_string(mostOf(asked.type, asked.itemId));
        Node* in = addFrame({.frame = GameUtil::getTipsBgByQuality(_item->quality),
                             .icon = GameUtil::getItemIcon(asked.itemId),
                             .name = _item->name,
                             .kind = L("pet_danyaoTips", used),
                             .quality = _item->quality,
                             .closesInside = false},
                            Height);
        _body = in->add<ListView>(Size{Inner, Height - Header - Footer - 12});
        // The list hangs from its top edge, 8 below the head, with y counted from the middle of
        // the frame. Head, footer and 12 for the gaps are taken off its height, so that it ends
        // above the button.
        _body->anchor(.5f, 1)->pos(0, Height / 2 - Header - 8);
        _toggle = in->add<Button>(UIUtil::YELLOW, "", 18)->size(130, 42)->pos(0, Footer / 2 - Height / 2 + 2);
        _toggle->countsOnce()->onTap({this, [this] { show(!_showsWays); }});
        show(false);
    }

private:
    void show(bool ways) {
        _showsWays = ways;
        // The button names the view that a tap leads to, not the one that is open.
        _toggle->text(ways ? "返回" : "获取途径");
        _body->removeAllRows();
        Ref<RichText> text =
            new RichText(ways ? the<LinkManager>().getWays(_item->source) : _item->desc, 18, Palette::COLOR_NEW_12);
        text->wrap(Inner)->onLink({this, [](const LinkEvent& link) { the<LinkManager>().gotoLink(link.target); }});
        _body->append(text.get());
        _body->show(ways);
    }

    const ItemConfig* _item = nullptr;
    ListView* _body = nullptr;
    Button* _toggle = nullptr;
    bool _showsWays = false;
};
ZK_MODULE(DanyaoUse)

} // namespace
} // namespace zk
