/*
 * Lists the runes in the bag in two columns and hands the tapped one to a callback that came with
 * the load data. doLoad works out from the rune to be replaced which stone type to show, and
 * readBag then fills _runes and _wornTypes, from which fillRune draws the cards. Runes that come
 * or go while the screen is open lead through onChanged to the same reading and a redraw. A tap
 * does not wear the rune by itself, since that is left to the callback; only the guide event sends
 * a wear request from here.
 */
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "loaddata/Rubbles.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/window/Window.h"
#include "module/modules/RubblesModule/RuneCard.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Rubbles.h"
#include "state/growth/RubblesManager.h"

namespace zk {

using namespace Palette;

// The rune bag. Whoever opens it gets the rune that the player taps.
class RubblesBagModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void readBag();
    void fillRune(ListRow& row);
    bool isRed(const RuneConfig& cfg) const;
    void onGuideSelect();
    void onChanged();
    void onGCRubbleObtainNotify(const GCRubbleObtainNotify&) { onChanged(); }
    void onGCRubbleLoseNotify(const GCRubbleLoseNotify&) { onChanged(); }

    // Holds the rune to be replaced, if there is one, and the callback that gets the choice. It is
    // filled in doLoad and emptied in doUnLoad.
    RubblesBagData _data;
    int _typeOnly = 0; // 0 for all
    std::vector<Ref<ItemData>> _runes;
    // Stone type to the quality of the worn rune of that type, which isRed compares with the
    // quality of the runes in the bag.
    std::map<int, int> _wornTypes;
    ListView* _list;
    Label* _fill;
    NpcTips* _empty;
};

ZK_MODULE(RubblesBagModule)

namespace {

constexpr Size WindowSize{760, 580}, View{712, 396}, Card{350, 112};
constexpr int OpenSound = 2001;

} // namespace

void RubblesBagModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&RubblesBagModule::onGCRubbleObtainNotify, isRegister);
    registerCmd(&RubblesBagModule::onGCRubbleLoseNotify, isRegister);
    addEvent(EventName::GUIDE_RUBBLES_SELECT_OBJ, &RubblesBagModule::onGuideSelect, isRegister);
}

void RubblesBagModule::build() {
    auto* window = NodeUtil::newBgLevel3(
        _root.get(), {.size = WindowSize, .title = "符石背包", .closeFunc = {this, &RubblesBagModule::onClose}});
    _list = window->add<ListView>(View, Card.height)->columns(2)->gap(6)->delayCreate();
    _list->anchor(.5f, .5f)->pos(0, 20);
    _empty = window->add<NpcTips>("", NpcTipsOptions{.scale = .8f})->pos(0, 20);
    _fill = window->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(-340, -224);
    auto* recycle = window->add<Button>(UIUtil::BLUE, "回收符石")->size(160, 54)->pos(90, -224);
    recycle->onTap({this, [](Button*) { the<ModuleManager>().open("RubblesRecycle"); }});
    auto* more = window->add<Button>(UIUtil::YELLOW_FLOWER, "获取符石")->size(160, 54)->pos(266, -224);
    more->onTap({this, [](Button*) { the<ModuleManager>().open("RubblesFrom"); }});
}

void RubblesBagModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<AudioManager>().playAudio(OpenSound);
    auto& service = the<RubblesManager>();
    _data = loadData.as<RubblesBagData>();
    // Without a rune to replace, or when that rune has no configuration, the filter stays 0 and
    // the whole bag is listed.
    const RuneConfig* only = _data.selectItemData ? service.getRuneCfg(_data.selectItemData->getItemId()) : nullptr;
    _typeOnly = only ? only->stoneType : 0;
    readBag();
    // readBag comes first, so the length and the rows that the list asks for already follow the
    // new filter.
    _list->rows({this, [this] { return int(_runes.size()); }}, {this, &RubblesBagModule::fillRune});
}

void RubblesBagModule::readBag() {
    auto& service = the<RubblesManager>();
    _runes.clear();
    for (ItemData* rune : service.getBagSortRubbleList(_typeOnly)) _runes.push_back(rune);
    _wornTypes = service.getAwakeTypeMap();
    bool hasOthers = service.getBagRubbelsCount() > 0;
    // The list can be empty for two reasons. If the bag still holds runes, the filter has left
    // none over, and the text says that none of the same type can replace the worn one; otherwise
    // the bag itself is empty.
    _empty->setText(hasOthers ? "没有同属性的符石可以替换" : "还没有获得任何符石")->visible(_runes.empty());
    _fill->text(format("背包容量：%s/%s", service.getBagRubbelsCount(), service.getRubblesBagMax()));
}

// Its own buttons lead to where runes are won and taken apart.
void RubblesBagModule::onChanged() {
    readBag();
    _list->refresh();
}

void RubblesBagModule::doUnLoad(const Data& loadData) {
    // Lets go of the rune and of the callback, which refers to the screen that opened the bag.
    _data = {};
    UIModule::doUnLoad(loadData);
}

// It can be worn beside the others, or is better than the one that it would replace.
bool RubblesBagModule::isRed(const RuneConfig& cfg) const {
    // For a type that is not worn, the mark needs the unfiltered bag, a rune that is no essence
    // stone, and room for one more. For a worn type it needs the bag opened for just that type:
    // with type 3 worn at quality 4, a type 3 rune of quality 5 is marked and one of quality 4 is
    // not. In the unfiltered bag _typeOnly is 0, so worn types get no mark.
    auto worn = _wornTypes.find(cfg.stoneType);
    if (worn == _wornTypes.end())
        return !_typeOnly && cfg.stoneType != RubblesManager::EssenceStone && the<RubblesManager>().canWearMore();
    return _typeOnly == cfg.stoneType && worn->second < cfg.quality;
}

void RubblesBagModule::fillRune(ListRow& row) {
    Ref<ItemData> rune = _runes[std::size_t(row.index()) - 1];
    const RuneConfig* cfg = the<RubblesManager>().getRuneCfg(rune->getItemId());
    row.removeChildren();
    // The old content is already gone here, so a rune without configuration leaves an empty row.
    if (!cfg) return;
    auto* card = row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Card)->anchor(0, 0)->pos(3, 0);
    // Keeps the rune itself and not its row number, because readBag may refill _runes before the
    // tap. The callback is copied since closing the screen leads to doUnLoad, which empties _data.
    auto choose = [this, rune](Node*) {
        auto told = _data.selectCallBack; // who is told may close this screen
        told(rune);
    };
    card->onTap({this, choose})->swallow(false);
    addRune(card, rune, 220);
    if (_wornTypes.contains(cfg->stoneType))
        card->add<Label>("已有该属性", 16, COLOR_Q_3)->anchor(1, .5f)->pos(322, 84);
    UIUtil::updateObjRedWid(card, isRed(*cfg), Point{Card.width / 2 - 14, Card.height / 2 - 14});
}

void RubblesBagModule::onGuideSelect() {
    // The guide skips the callback: it asks for the first listed rune to be worn in slot 1. With
    // an empty bag nothing is sent, but the screen closes all the same.
    if (!_runes.empty()) request(CGWearRubbleReq{.srcPos = _runes.front()->getPos(), .dstPos = 1});
    closeSelf();
}

} // namespace zk
