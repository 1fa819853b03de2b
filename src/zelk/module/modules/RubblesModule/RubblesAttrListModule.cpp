/*
 * Lists the runes worn in one set as cards, one of them highlighted, with two buttons that act on
 * the highlighted one. doLoad takes the set's id and calls reload, which copies the runes out of
 * RubblesManager into _runes; the list then takes its length from that copy and has fillRune draw
 * the rows from it. Both buttons find their rune through chosen(). Taking off only sends a
 * request, and the list changes when the server's answer calls reload, while raising passes the
 * rune on in an event and closes the screen.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "loaddata/Rubbles.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NpcTips.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/RubblesModule/RuneCard.h"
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

    // _row counts from 1, as the rows of the list do, so its rune is _runes[_row - 1]. It is not
    // reset by reload, so it may point past the end until chosen() checks it.
    int _awakeId = 0, _row = 1;
    std::vector<Ref<ItemData>> _runes;
    ListView* _list;
    Node* _empty;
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
    // The highlight is just the picture that fillRune picks by comparing a row with _row, so the
    // rows must be drawn again after the change.
    _list->onRowTap({this, [this](ListRow& row, Point) {
                         _row = row.index();
                         _list->refresh();
                     }});
    _empty = window->add<NpcTips>("还没有镶嵌任何符石", NpcTipsOptions{.scale = .8f})->pos(0, 18);
    auto* off = window->add<Button>(UIUtil::BLUE, "卸 下")->size(150, 54)->pos(-95, -214);
    off->clickInterval(500)->onTap({this, [this](Button*) { takeOff(); }}); // the next one moves up at once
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
    // The slot numbers are dropped, so the rows have no gaps: runes in slots 2 and 5 fill rows 1
    // and 2. That is why takeOff asks the rune for its position and does not use _row.
    for (const auto& [slot, rune] : the<RubblesManager>().getAwakeRubbles(_awakeId)) _runes.push_back(rune);
    _list->show();
    _empty->visible(_runes.empty());
}

void RubblesAttrListModule::fillRune(ListRow& row) {
    Ref<ItemData> rune = _runes[std::size_t(row.index()) - 1];
    row.removeChildren();
    auto* card = row.add<Sprite9>(row.index() == _row ? Chosen : Plain, Card)->anchor(0, 0)->pos(2, 0);
    addRune(card, rune, 270);
}

Ref<ItemData> RubblesAttrListModule::chosen() const {
    // Gives null for an empty list or a row past the end. With three runes and _row 3, taking off
    // the last leaves two, 3 <= 2 fails, and both buttons then show the hint to choose a rune.
    return _row >= 1 && _row <= int(_runes.size()) ? _runes[std::size_t(_row) - 1] : nullptr;
}

void RubblesAttrListModule::takeOff() {
    if (Ref<ItemData> rune = chosen()) request(CGUnloadRubbleReq{.awakeId = _awakeId, .dstPos = rune->getPos()});
    else the<TipsWordManager>().showWord(None);
}

void RubblesAttrListModule::raise() {
    Ref<ItemData> rune = chosen();
    if (!rune) return the<TipsWordManager>().showWord(None);
    // RubblesDressPanel listens for this event: it selects the rune's slot and shows its upgrade
    // view. The upgrade request is sent from there, not from here.
    the<EventManager>().dispatchEvent(EventName::RUBBLE_UP_EVENT, RuneEvent{rune});
    onClose();
}

} // namespace zk
