/*
 * Shows the worn wedding ring with its level, experience and attributes, and spends materials from
 * the bag on it. showPage() draws at once from what the managers already hold and then asks for
 * the ring data, whose arrival redraws just the experience. An upgrade, a change of equipment or a
 * change in the bag leads to a full draw(). That pass stores the ring in _worn and the usable
 * stacks in _stuff; the bar, the attributes and the upgrade request work from these two, so it has
 * to come first.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "loaddata/Main.h"
#include "module/BasePage.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/util/GameUtil.h"
#include "protocol/GameDef.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/people/LoveManager.h"

namespace zk {
namespace {

using namespace Palette;
using love::AttributeSheet;

// The limit is one of display: of ten fitting stacks eight are seen, and the request still names
// ten.
constexpr int Shown = 8; // materials; an upgrade takes them all
constexpr float RingY = 138, LevelY = 40, BarY = -4, StuffY = -110, CellStep = 76;
constexpr Size Bar{420, 16};

// The ring that the player wears, and what it grows by.
class RingsPanel : public BasePage {
public:
    explicit RingsPanel(Node* container) : BasePage(container) {
        Node* stage = love::addStage(_root.get());
        love::addHelp(stage, "ring_update_tipsName", "ring_update_tipsDesc");
        stage->add<Sprite>("image/xinshouyindao_faguangdi.png")->size(300, 300)->pos(0, RingY);
        _ring = stage->add<ItemCell>()->anchor(.5f, .5f)->scale(1.5f)->pos(0, RingY);
        _ring->setShowQualityEffect(true);
        _level = stage->add<Label>("", 24, COLOR_NEW_12)->pos(0, LevelY);
        // The groove is 6 larger than the bar both ways, which leaves a rim of 3 on each side.
        stage->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{Bar.width + 6, Bar.height + 6})
            ->pos(0, BarY);
        _bar = stage->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", Bar)->pos(0, BarY);
        _exp = stage->add<Label>("", 16)->outline(love::Edge)->pos(0, BarY);
        stage->add<Label>("升级材料", 20, COLOR_Q_9)->pos(0, StuffY + 66);
        for (int i = 0; i < Shown; ++i) {
            _cells[i] = stage->add<ItemCell>()->anchor(.5f, .5f)->scale(.9f);
            // Centres the row on x 0: the first cell lies at 76 * -3.5 = -266 and the last at 266.
            _cells[i]->pos(CellStep * (float(i) - float(Shown - 1) / 2), StuffY);
        }
        stage->add<Button>(UIUtil::BLUE, L("rings_gain"))
            ->size(love::MainButton)
            ->pos(-love::ButtonX, love::ButtonY)
            ->onTap({this, &RingsPanel::onGain});
        _button = stage->add<Button>(UIUtil::YELLOW_FLOWER, "升级")->size(love::MainButton);
        _button->pos(love::ButtonX, love::ButtonY)->onTap({this, &RingsPanel::onUpgrade});
        _attributes = _root->add<AttributeSheet>(love::Side.height, .7f, .7f)->pos(love::SideX, 0);
    }

    void showPage() override {
        BasePage::showPage();
        // Besides filling the page, this sets _worn, without which drawExp() would ignore the
        // answer to the request.
        draw();
        request(CGGetWeddingRingDataReq{});
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&RingsPanel::onGCGetWeddingRingDataNotify, isRegister);
        registerCmd(&RingsPanel::onGCWeddingRingIntinsifyRsp, isRegister);
        registerCmd(&RingsPanel::onGCDressEquipRsp, isRegister);
        registerCmd(&RingsPanel::onGCItemChangeNotify, isRegister);
    }

private:
    void onGCGetWeddingRingDataNotify(const GCGetWeddingRingDataNotify&) { drawExp(); }
    void onGCWeddingRingIntinsifyRsp(const GCWeddingRingIntinsifyRsp&) {
        draw();
        the<LoveManager>().checkRingsWidget();
    }
    void onGCDressEquipRsp(const GCDressEquipRsp&) { draw(); }
    void onGCItemChangeNotify(const GCItemChangeNotify&) { draw(); }

    void draw() {
        auto& bag = the<BagManager>();
        auto& love = the<LoveManager>();
        // Null when no ring is worn; the steps that follow have to allow for that.
        _worn = bag.getEquipByPos(GameDef::MARRY_RING);
        _ring->setItemData(_worn.get());
        if (_worn) _level->text(L("rings_show_level", _worn->getEquipLevel()));
        auto worth = love.getRingsStuff();
        // Built anew at each draw, since stacks may have moved, shrunk or gone. The list holds
        // counted references, so the items outlive their removal from the bag until the next draw.
        _stuff.clear();
        for (const auto& [pos, item] : bag.getBagItems())
            if (item && worth.contains(item->getItemId())) _stuff.push_back(item);
        // Cells beyond the last stack are given null, so that none keeps an item from an earlier
        // draw.
        for (std::size_t i = 0; i < Shown; ++i) _cells[i]->setItemData(i < _stuff.size() ? _stuff[i].get() : nullptr);
        drawExp();
        drawAttributes();
        // Grey without a ring, without materials or at the highest level.
        _button->grey(!_worn || _stuff.empty() || _worn->getEquipLevel() >= love.getMaxLevel(), true);
    }

    void drawExp() {
        if (!_worn) return;
        auto& love = the<LoveManager>();
        std::int64_t now = love.getRingExp(), goal = love.getUpdateExpBy(_worn->getEquipLevel());
        _exp->text(std::to_string(now) + "/" + std::to_string(goal));
        // 30 of 120 gives 25 percent. A goal of 0 or less counts as a full bar, which also avoids
        // the division by zero.
        _bar->percent(goal > 0 ? float(100. * double(now) / double(goal)) : 100);
    }

    // They grow with its level.
    void drawAttributes() {
        std::vector<ItemAttr> attrs;
        // Both the worn ring and its configuration are needed; if either is missing, the sheet is
        // given an empty list.
        const ItemConfig* cfg = _worn ? the<BagManager>().getCfg(_worn->getItemId()) : nullptr;
        if (cfg) {
            const auto& own = _worn->getBaseAttrList();
            // The ring's own base attributes come first, and the configured ones stand in when it
            // carries none. Either list is then worked out for the ring's level.
            attrs = the<EquipManager>().getBaseAttrListByLevel(_worn->getItemId(), own.empty() ? cfg->attr : own,
                                                               _worn->getEquipLevel());
        }
        std::vector<AttributeSheet::Line> lines;
        for (const ItemAttr& attr : attrs) lines.push_back({attr.key, attr.value});
        _attributes->show(std::move(lines), GameUtil::getPowerByAttr(attrs));
    }

    void onUpgrade() {
        auto& tips = the<TipsWordManager>();
        // These two cases also turn the button grey; here each gets its own message.
        if (!_worn) return tips.showWord("请先佩戴婚戒");
        if (_stuff.empty()) return tips.showWord("背包中没有升级材料");
        CGWeddingRingIntinsifyReq all;
        // The map goes from bag position to amount and takes whole stacks: 5 pieces at position 3
        // and 2 at position 9 become {3: 5, 9: 2}. Two stacks of the same item stay apart, because
        // their positions differ.
        for (const Ref<ItemData>& item : _stuff) all.costItemPosMap[item->getPos()] = item->getCount();
        request(all);
    }

    void onGain() {
        // The ring is looked up by the manager's id and not through _worn, so the sources can be
        // shown to a player who wears none.
        const ItemConfig* ring = the<BagManager>().getCfg(the<LoveManager>().getMarryRingId());
        if (ring)
            the<ModuleManager>().openOrTell(
                SourcePopData{.showType = 2, .itemName = ring->name, .quality = ring->quality, .source = ring->source});
    }

    Ref<ItemData> _worn;
    std::vector<Ref<ItemData>> _stuff;
    ItemCell *_ring, *_cells[Shown];
    Label *_level, *_exp;
    ProgressBar* _bar;
    Button* _button;
    AttributeSheet* _attributes;
};

} // namespace
ZK_PAGE(RingsPanel)
} // namespace zk
