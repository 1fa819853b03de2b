#include "core/Language.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "events/Values.h"
#include "loaddata/Main.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/Realm.h"
#include "state/growth/DrugManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

// Elixirs that raise an attribute for good, stage by stage.
class DrugPanel : public BasePage {
public:
    explicit DrugPanel(Node* container);
    void onChosen(const Data&) override { updateShowList(); }

protected:
    void registerAll(bool isRegister) override;

private:
    void openPage(int stage);
    void updateShowList();
    void updateContent(ListRow& row);
    void goToBtn(ItemId elixir);
    void takeAll(ItemId elixir, int count);
    void showSource(ItemId elixir);
    void onGCDrugUseRsp(const GCDrugUseRsp&) { updateShowList(); }
    void onGCItemChangeNotify(const GCItemChangeNotify&) { updateShowList(); }

    int _stage = 1;
    std::vector<ItemId> _elixirs;
    TabGroup* _tabs;
    ListView* _list;
};

ZK_PAGE(DrugPanel)

namespace {

constexpr int Stages = 4;
constexpr Size Paper{960, 560}, View{940, 484}, Row{940, 104}, Tab{64, 110};

} // namespace

DrugPanel::DrugPanel(Node* container) : BasePage(container) {
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Paper)->pos(-50, 0);
    _root->add<Sprite>("word/jiaose_zi_dangqianfuyongdanyao.png")->pos(-50, 246);
    TabGroupLook look{.off = "#common2plist/cm_but_yeqianheng_normal.png",
                      .on = "#common2plist/cm_but_yeqianheng_pressed.png",
                      .fontSize = 22,
                      .offColor = COLOR_NEW_6,
                      .onColor = COLOR_NEW_5,
                      .tabSize = Tab};
    _tabs = _root->add<TabGroup>(std::vector<std::string>{"一\n阶", "二\n阶", "三\n阶", "四\n阶"}, look,
                                 Callback<void(int)>{this, &DrugPanel::openPage});
    _tabs->pos(482, 225);
    _tabs->select(_stage);
    _list = _root->add<ListView>(View, Row.height)->gap(6);
    _list->anchor(.5f, .5f)->pos(-50, -28);
    _list->rows({this, [this] { return int(_elixirs.size()); }}, {this, &DrugPanel::updateContent});
}

void DrugPanel::registerAll(bool isRegister) {
    registerCmd(&DrugPanel::onGCDrugUseRsp, isRegister);
    registerCmd(&DrugPanel::onGCItemChangeNotify, isRegister);
}

void DrugPanel::openPage(int stage) {
    _stage = stage;
    _tabs->select(stage);
    updateShowList();
    _list->reload();
}

void DrugPanel::updateShowList() {
    auto& drugs = the<DrugManager>();
    _elixirs = drugs.getTypeList(_stage);
    _list->refresh();
    for (int stage = 1; stage <= Stages; ++stage)
        UIUtil::updateObjRedWid(_tabs->tab(stage), std::ranges::any_of(drugs.getTypeList(stage), [&](ItemId elixir) {
                                    return drugs.getUseNum(elixir) > 0;
                                }));
    the<EventManager>().dispatchEvent(EventName::ROLE_MODULE_CHECK_RED_WIDGET, IndexEvent{GameDef::ROLE_PAGE_DAN_DRUG});
}

void DrugPanel::updateContent(ListRow& row) {
    ItemId elixir = _elixirs[std::size_t(row.index()) - 1];
    const DrugConfig* cfg = the<DrugManager>().getCfg(elixir);
    auto use = the<DrugManager>().getCanUseData(elixir);
    if (row.isNew()) { // the button stays, so that a double tap takes them once
        row.add<Node>()->name("elixir");
        row.add<Button>(UIUtil::YELLOW, "全部使用", 18.f)
            ->size(130, 50)
            ->clickInterval(500)
            ->pos(Row.width - 96, 52)
            ->onTap({this, [this, row = &row] { goToBtn(_elixirs[std::size_t(row->index()) - 1]); }})
            ->name("use");
    }
    Node* in = row.child("elixir");
    in->removeChildren();
    UIUtil::updateObjRedWid(row.child("use"), use && use->canUseNum > 0);
    auto* card = in->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width - 8, Row.height});
    card->anchor(0, 0)->pos(4, 0);
    card->add<ItemCell>(elixir)->pos(16, 13);
    if (!cfg || !use) return;
    const ItemConfig* item = the<BagManager>().getCfg(elixir);
    Color name = GameUtil::getQualityRGB(GameUtil::getConfigQuality(elixir), 2);
    card->add<Label>(item ? item->name : "", 20, name)->anchor(0, .5f)->pos(112, 74);
    auto addText = [card](const std::string& text, float x, float y) {
        card->add<RichText>(text, 18.f)->anchor(0, .5f)->pos(x, y);
    };
    if (!cfg->attr.empty()) {
        const ItemAttr& attr = cfg->attr.front();
        addText("#5d6e7b" + GameUtil::getAttrNameByKey(attr.key) + "#ba03fe+" +
                    the<RoleManager>().getAttrValue(attr.key, attr.value),
                112, 34);
    }
    addText(format("#5d6e7b已服用 %s/%s", use->useNum, use->useMaxNum), 360, 74);
    addText(format("#5d6e7b(当前拥有:%s%d#5d6e7b)", use->bagNum > 0 ? "#0b8109" : "#da1a27", use->bagNum), 360, 34);
}

void DrugPanel::goToBtn(ItemId elixir) {
    auto use = the<DrugManager>().getCanUseData(elixir);
    auto& tips = the<TipsWordManager>();
    if (!use) return;
    if (use->isCanUseMax) return tips.showKey("丹药使用已达到最大值");
    if (!use->isToDayCan) return tips.showKey("该丹药今日使用已达到最大量");
    if (!use->isDayCan) return tips.showKey("今天丹药使用已达到最大量");
    if (use->canUseNum > 0) return takeAll(elixir, use->canUseNum);
    tips.showKey("丹药不足");
    showSource(elixir);
}

// Those of one place in the bag.
void DrugPanel::takeAll(ItemId elixir, int count) {
    auto held = the<BagManager>().getBagIdItems();
    auto places = held.find(elixir);
    if (places == held.end() || places->second.empty()) return;
    const auto& [pos, item] = *places->second.begin();
    request(CGUseItemReq{pos, std::min(item->getCount(), count)});
}

void DrugPanel::showSource(ItemId elixir) {
    if (const ItemConfig* item = the<BagManager>().getCfg(elixir))
        the<ModuleManager>().openOrTell(
            SourcePopData{.itemName = item->name, .quality = item->quality, .source = item->source});
}

} // namespace zk
