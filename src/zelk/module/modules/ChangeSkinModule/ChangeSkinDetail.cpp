/*
 * Fills the detail panel of the wardrobe: attributes with their power, conditions or a special
 * reward, sources, and the button at the bottom. The constructor makes the nodes once, and the
 * update methods change their contents, so they can be called again for another choice. Conditions
 * and reward share one block, which updateConditionListView() resets before showTitle() puts a
 * picture there. Conditions and sources are each grouped under a node of their own, so that a
 * whole section can be hidden at once.
 */
#include "module/modules/ChangeSkinModule/ChangeSkinDetail.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/growth/PartnerManager.h"

#include <charconv>

namespace zk {

using namespace Palette;

namespace {

constexpr float ListWidth = 304, TextWidth = 300;
constexpr float FewAttrs = 92, AllAttrs = 430;
constexpr float TipY = 88, ConditionY = 58, SourceY = -58, LinkY = -226;

// A target without an underscore goes to the link manager. One like "itemId_123" opens the tips of
// item 123, the number being read from behind the prefix. Any other target with an underscore is
// ignored.
void follow(const LinkEvent& link) {
    constexpr std::string_view Item = "itemId_";
    std::string_view target = link.target;
    if (target.find('_') == std::string_view::npos) return the<LinkManager>().gotoLink(target);
    if (!target.starts_with(Item)) return;
    ItemId item = 0;
    std::from_chars(target.data() + Item.size(), target.data() + target.size(), item);
    GameUtil::clickItemDataHandler(new ItemData(item));
}

} // namespace

ChangeSkinDetail::ChangeSkinDetail() {
    _tip = add<Label>("", 16, COLOR_Q_2)->pos(0, TipY);
    _conditions = add<Node>();
    _conditionTitle = addHeading("穿戴条件", ConditionY, _conditions);
    _conditionText = addList(_conditions, ConditionY - 18, 76);
    _reward = _conditions->add<Node>()->pos(0, ConditionY - 56);
    _sources = add<Node>();
    addHeading("获取途径", SourceY, _sources);
    _sourceText = addList(_sources, SourceY - 18, 116);
    // The button is a child of the sources, so it disappears with them.
    _link = _sources->add<Button>(UIUtil::GREEN)->size(170, 58);
    _link->pos(0, LinkY);
}

// Returns the text, not the view around it. The text lies in the view's content node, two levels
// down, and updateSoureceListView() counts on that to get back to the view.
RichText* ChangeSkinDetail::addList(Node* section, float top, float height) {
    auto* view = section->add<ScrollView>(Size{ListWidth, height});
    view->anchor(0, 1)->pos(-TextWidth / 2, top);
    return view->content()
        ->add<RichText>("", 18.f, COLOR_NEW_5)
        ->wrap(TextWidth)
        ->anchor(0, 1)
        ->onLink({this, &follow});
}

void ChangeSkinDetail::onLink(Callback<void()> handler) {
    _link->onTap({this, [handler] { handler(); }});
}

// Only the Level type applies the wardrobe's rates. With a rate of .25 now and .5 next, a value of
// 1000 is shown as 1250 with a gain of 250. For the other types both rates are 0, so values stay
// as they are and no gain is shown.
void ChangeSkinDetail::updateAttrList(const std::vector<ItemAttr>& attrs, ShowType type) {
    bool isLevel = type == Level;
    const auto& wardrobe = the<ChangeSkinManager>();
    double now = isLevel ? wardrobe.getAddRate() : 0, next = isLevel ? wardrobe.getAddRate(true) : 0;
    std::vector<AttrLine> lines;
    // A copy, since the caller's list is constant and the raised values are needed again for the
    // power at the end.
    std::vector<ItemAttr> raised = attrs;
    for (ItemAttr& attr : raised) {
        // Taken from the base value, so it must come before attr.value is overwritten. The maximum
        // keeps a next rate below the present one from giving a negative gain.
        std::int64_t more = std::int64_t(double(attr.value) * std::max(0., next - now));
        bool grows = next > 0 && attr.value > 0;
        attr.value = std::int64_t(double(attr.value) * (1 + now));
        lines.push_back({.key = attr.key, .value = attr.value, .gain = more, .showsGain = grows});
    }
    // The parameter hides the method of the same name, hence `this->`. For a level the list gets
    // 430 instead of 92 in height and one column fewer; the tip moves below it and the conditions
    // are hidden.
    this->attrs()->size(ListWidth, isLevel ? AllAttrs : FewAttrs);
    this->attrs()->show(lines, isLevel ? 1 : 2);
    title()->text(type == Suit ? "套装加成" : "加成总属性");
    _tip->text(isLevel        ? "（不包含已激活的时装幻形属性）"
               : type == Suit ? "激活套装可获特殊称号奖励"
                              : "（激活幻形即可获得加成属性）");
    _tip->y(isLevel ? -252 : TipY);
    _conditions->visible(!isLevel);
    showPower(GameUtil::getPowerByAttr(raised, true));
}

// Also undoes showTitle(): the reward's picture goes and the usual heading returns.
void ChangeSkinDetail::updateConditionListView(const std::string& text) {
    _reward->removeChildren();
    _conditionTitle->text("穿戴条件");
    _conditionText->set(text);
}

void ChangeSkinDetail::showTitle(int titleId, ItemId titleItemId) {
    // Clears the old text and picture first. The heading must be set after this call, which puts
    // the usual one back.
    updateConditionListView("");
    _conditionTitle->text("特殊奖励");
    std::string picture = the<PartnerManager>().getItemShow(ItemId(titleId));
    // Without a picture just the heading remains. With one, it can be tapped for tips if the title
    // has an item, that is, if titleItemId isn't 0.
    if (picture.empty()) return;
    auto* title = _reward->add<Sprite>(picture);
    if (titleItemId) title->onTap({this, [titleItemId] { GameUtil::clickItemDataHandler(new ItemData(titleItemId)); }});
}

// An empty text hides the whole section, the button included. Otherwise the list goes back to its
// start, as it may still be scrolled down from the text before.
void ChangeSkinDetail::updateSoureceListView(const std::string& text, float space) {
    _sources->visible(!text.empty());
    _sourceText->lineSpacing(space)->set(text);
    static_cast<ScrollView*>(_sourceText->parent()->parent())->toStart();
}

// Being done outweighs the rest: the button then shows the activated text, turns grey and takes no
// touch, for a suit as for a single piece. `isSuit` chooses between the other two texts.
void ChangeSkinDetail::updateLink(bool isSuit, bool isRed, bool isDone) {
    _link->face(isDone   ? "word/huanxing_zi_yijihuo.png"
                : isSuit ? "word/huanxing_zi_jihuotaozhuang.png"
                         : "word/huanxing_zi_lijiduihuan.png");
    _link->grey(isDone)->touchable(!isDone);
    UIUtil::updateObjRedWid(_link, isRed, {}, true);
}

} // namespace zk
