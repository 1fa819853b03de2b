#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "loaddata/Rubbles.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/RunesCells.h"
#include "module/common/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Rubbles.h"
#include "state/growth/RubblesManager.h"

namespace zk {

using namespace Palette;

// The runes of one set with what each gives. The chosen one can be taken off or raised.
class RubblesAttrListModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void reload();
    void fillRune(ListRow& row);
    Ref<ItemData> chosen() const;
    void takeOff();
    void raise();
    void onGCUnloadRubbleRsp(const GCUnloadRubbleRsp&) { reload(); }

    int _awakeId = 0, _row = 1;
    std::vector<Ref<ItemData>> _runes;
    ListView* _list;
};

ZK_MODULE(RubblesAttrListModule)

namespace {

constexpr Size WindowSize{440, 540}, View{404, 360}, Card{400, 104};
constexpr std::string_view Plain = "#common2plist/cm_but_lan_normal.png",
                           Chosen = "#common2plist/cm_but_lan_pressed.png";
constexpr const char* None = "请选择符石！";

} // namespace

void RubblesAttrListModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&RubblesAttrListModule::onGCUnloadRubbleRsp, isRegister);
}

void RubblesAttrListModule::build() {
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    window->onClose({this, &RubblesAttrListModule::onClose});
    window->add<Label>("属性总览", 24, COLOR_NEW_6)->pos(0, 230);
    _list = window->add<ListView>(View, Card.height)->gap(6);
    _list->anchor(.5f, .5f)->pos(0, 18);
    _list->rows({this, [this] { return int(_runes.size()); }}, {this, &RubblesAttrListModule::fillRune});
    _list->onRowTap({this, [this](ListRow& row, Point) {
                         _row = row.index();
                         _list->refresh();
                     }});
    window->add<Button>(UIUtil::BLUE, "卸 下")->size(150, 54)->pos(-95, -214)->onTap({this, [this](Button*) {
                                                                                          takeOff();
                                                                                      }});
    window->add<Button>(UIUtil::YELLOW_FLOWER, "升 级")->size(150, 54)->pos(95, -214)->onTap({this, [this](Button*) {
                                                                                                  raise();
                                                                                              }});
}

void RubblesAttrListModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _awakeId = loadData.as<RubblesAttrListData>().awakeId;
    the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
    reload();
}

void RubblesAttrListModule::reload() {
    _runes.clear();
    for (const auto& [slot, rune] : the<RubblesManager>().getAwakeRubbles(_awakeId)) _runes.push_back(rune);
    _list->reload();
}

void RubblesAttrListModule::fillRune(ListRow& row) {
    Ref<ItemData> rune = _runes[std::size_t(row.index()) - 1];
    const RuneConfig* cfg = the<RubblesManager>().getRuneCfg(rune->getItemId());
    row.removeChildren();
    if (!cfg) return;
    std::size_t level = std::size_t(std::max(1, rune->getLevel()));
    auto* card = row.add<Sprite9>(row.index() == _row ? Chosen : Plain, Card)->anchor(0, 0)->pos(2, 0);
    card->add<RunesCells>(RunesOptions{.noShowName = true})
        ->setLayoutData(1, 1)
        ->setItemDatas({{1, rune}})
        ->rendCells()
        ->touchable(false)
        ->pos(14, 9);
    card->add<Label>(cfg->name + " lv." + std::to_string(level), 20, GameUtil::getQualityRGB(cfg->quality, 2))
        ->anchor(0, .5f)
        ->pos(112, 80);
    std::string text = level <= cfg->desc.size()   ? cfg->desc[level - 1]
                       : level <= cfg->attr.size() ? RubblesManager::getRubblesAttrDesc(cfg->attr[level - 1])
                                                   : "";
    card->add<RichText>(text, 16.f, COLOR_NEW_5)->wrap(270)->anchor(0, 1)->pos(112, 62);
}

Ref<ItemData> RubblesAttrListModule::chosen() const {
    return _row >= 1 && _row <= int(_runes.size()) ? _runes[std::size_t(_row) - 1] : nullptr;
}

void RubblesAttrListModule::takeOff() {
    if (Ref<ItemData> rune = chosen()) request(CGUnloadRubbleReq{.awakeId = _awakeId, .dstPos = rune->getPos()});
    else the<TipsWordManager>().showWord(None);
}

void RubblesAttrListModule::raise() {
    Ref<ItemData> rune = chosen();
    if (!rune) return the<TipsWordManager>().showWord(None);
    the<EventManager>().dispatchEvent(EventName::RUBBLE_UP_EVENT, RuneEvent{rune});
    onClose();
}

} // namespace zk
