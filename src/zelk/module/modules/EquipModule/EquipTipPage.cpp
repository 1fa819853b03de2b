/*
 * Builds the tips page for one piece of equipment: a header with icon and scores, a scrolling list
 * of sections and a footer with career and slot. The constructor works on a copy of the item,
 * fills the list first to learn how tall the text is, fixes _height from that, and only then
 * places header and footer. Later the same list is refilled when the player switches between the
 * sections and the ways to get the piece. The look of the piece and the column of buttons share
 * the space at the right, so one hides the other.
 */
#include "module/modules/EquipModule/EquipTipPage.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "module/common/NodeUtil.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "tables/Item.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr float Width = EquipTipPage::Width, Header = 118, Footer = 76, Lowest = 380, Highest = 520;
constexpr float Inner = Width - 36, IconSize = 44, ButtonStep = 40;
constexpr std::string_view Line = "#common2plist/tongyong_fengexian.png";
constexpr const char *Title = "#e3951c", *Plain = "#fffbe5", *Reached = "#22ea1b", *Missing = "#ff5a46";
constexpr int MostStars = 6, Everybody = 9; // a career
constexpr double MostScore = 1e15;

int stepOf(const ItemData& item) { return BagManager::getEquipLevel(item.getItemId()); }

} // namespace

// The members are initialised in the order of the header, and _slot reads _item, so _item has to
// stay declared before it.
EquipTipPage::EquipTipPage(Node* parent, const EquipTipsData& data)
    : _data(data), _cfg(the<EquipManager>().getEquipCfg(data.itemData->getItemId())), _item(data.itemData->copy()),
      _slot(BagManager::getEquipPos(_item->getItemId())), _root(parent->add<Node>()) {
    constexpr int HighQuality = 4, HighStep = 4;
    // A piece without base attributes of its own takes them from the config. They go into the
    // copy, so the caller's item isn't altered, and calcEquipPoint() counts them.
    if (_item->getBaseAttrList().empty()) _item->setBaseAttrList(_cfg->attr);
    // The best attributes stand in only for a piece with no mode, no extra attributes and none
    // supplied by the caller, and only from quality 4 and step 4 upwards.
    if (!_data.mode && _item->getExtraAttrList().empty() && _data.fakeBestAttrInfo.attrlist.empty() &&
        _cfg->quality >= HighQuality && stepOf(*_item) >= HighStep)
        _data.fakeBestAttrInfo = {_item->growthCount, the<EquipManager>().getBestAttrListById(_item->getItemId())};

    auto* back = _root->add<Sprite9>(GameUtil::getTipsBgByQuality(_cfg->quality), Size{Width, Lowest});
    back->onTouch({this, [](const TouchEvent&) {}});
    float text = fillList(sections());
    // Header and footer take 118 + 76 = 194. Text of 300 gives a page of 494; text of 100 would
    // give 294 and is raised to 380; text of 400 would give 594 and is cut to 520, which leaves
    // 326 for the list to scroll in.
    _height = std::clamp(text + Header + Footer, Lowest, Highest);
    back->size(Width, _height);
    _list->size(Inner, _height - Header - Footer)->pos(0, _height / 2 - Header);
    // fillList() went to the start while the list still had its first size, so this is done again
    // after the resize.
    static_cast<ListView*>(_list.get())->toStart();
    addHeader();
    addFooter();
}

void EquipTipPage::dispose() {
    // A second call does nothing. The look is taken down before the root to which it was attached.
    if (isDisposed()) return;
    hideSpine();
    _root->remove();
    Disposable::dispose();
}

// ---- scores

std::int64_t EquipTipPage::calcEquipPoint() const {
    double score = BagManager::calcEquipPoint(_item->getBaseAttrList(), _item->getExtraAttrList());
    // Limited before the cast, since turning a double outside the range of int64 into one is
    // undefined. Whole numbers up to 1e15 are exact in a double.
    return std::int64_t(std::floor(std::clamp(score, -MostScore, MostScore)));
}

std::int64_t EquipTipPage::calcEquipTotalPoint(std::int64_t score) const {
    auto& forge = the<ForgeManager>();
    // Adds the power of the intensify level and of each gem to the score of the bare piece; a gem
    // without config adds nothing. The score was rounded down and the sum is rounded up: 1200.7
    // became 1200, and with 33.2 on top it gives 1234.
    double total = double(score) +
                   BagManager::power(forge.getIntensifyAttrList(_item->getItemId(), _data.eqstreData.intensifyLevel));
    for (const auto& [hole, gem] : _data.eqstreData.gemMap)
        if (const GemConfig* cfg = forge.getGemCfg(gem)) total += BagManager::power(cfg->prop);
    return std::int64_t(std::ceil(std::clamp(total, -MostScore, MostScore)));
}

void EquipTipPage::setContrast(std::string_view url) {
    // The former arrow goes first, so repeated calls leave just one.
    if (_contrast) _contrast->remove();
    _contrast = _root->add<Sprite>(url)->pos(Width / 2 - 24, _height / 2 - 52);
}

// ---- header and footer

void EquipTipPage::addHeader() {
    float top = _height / 2, left = -Width / 2 + 104;
    auto* cell = _root->add<ItemCell>()->anchor(.5f, .5f)->pos(56 - Width / 2, top - 60);
    cell->setNoshowLeftime(true)->setNotShowUseMask(true)->touchable(false);
    cell->setItemData(_item.get());
    cell->setLevel(_data.eqstreData.intensifyLevel);
    if (int fake = _data.fakeBestAttrInfo.attrlist.empty() ? 0 : std::clamp(_data.fakeBestAttrInfo.star, 0, MostStars))
        cell->showStar(std::vector(std::size_t(std::min(MostStars, the<EquipManager>().getEquipStar(*_item) + fake)),
                                   ItemAttr{.quality = 2}));
    std::string name = _cfg->name;
    if (_data.eqstreData.intensifyLevel > 0) name += "+" + std::to_string(_data.eqstreData.intensifyLevel);
    auto* label = _root->add<Label>(name, 20, GameUtil::getQualityRGB(_cfg->quality, 3));
    label->outline({20, 20, 20, 255})->anchor(0, .5f)->pos(left, top - 28);
    // A long name shrinks to the 286 - 114 = 172 that are free: a width of 215 gives a scale of
    // 0.8. Shorter names keep their size, and the inner max avoids dividing by 0.
    label->scale(std::min(1.f, (Width - 114) / std::max(1.f, label->width())));
    std::int64_t score = calcEquipPoint();
    bool isHighEnough = the<RoleManager>().getLevel() >= _cfg->minLevel;
    std::string lines[] = {
        "装备评分:" + std::to_string(score), "综合评分:" + std::to_string(calcEquipTotalPoint(score)),
        std::string("穿戴等级:") + (isHighEnough ? Reached : Missing) + std::to_string(_cfg->minLevel)};
    float y = top - 52;
    for (const std::string& line : lines) {
        _root->add<RichText>(line, 16, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(left, y);
        y -= 22;
    }
    if (_data.mode == GameDef::BAGTYPE_EQUIP)
        _root->add<Sprite>("word/duanzhao_chuandaizhong.png")->pos(Width / 2 - 44, top - 96);
}

void EquipTipPage::addFooter() {
    float below = -_height / 2;
    _root->add<Sprite>(Line)->size(Inner, 3)->pos(0, below + Footer - 4);
    _root->add<RichText>("职业:" + careerText() + "\n" + Plain + "部位:" + slotText(), 16, Palette::COLOR_NEW_12)
        ->anchor(0, .5f)
        ->pos(-Inner / 2, below + Footer / 2 - 2);
    // Without a source there is no button, so onSourceHandler() runs only when _sourceBtn exists.
    if (_cfg->source.empty()) return;
    _sourceBtn = _root->add<Button>(UIUtil::YELLOW, L("popTips_huoqutujin"), 18.f)->size(104, 40);
    _sourceBtn->pos(Width / 2 - 70, below + Footer / 2 - 2)
        ->countsOnce()
        ->onTap({this, &EquipTipPage::onSourceHandler});
}

std::string EquipTipPage::careerText() const {
    // Both 9 and 0 count as wearable by every career.
    if (_cfg->career == Everybody || !_cfg->career) return std::string(Reached) + "全职业";
    auto& roles = the<RoleManager>();
    std::string name = _cfg->career == 1 ? "剑灵" : _cfg->career == 2 ? "花姬" : "通用";
    // The inner call makes the key out of career and transLevel, the outer one looks up the name
    // under that key.
    if (_cfg->transLevel) name = L(L("career_name_with_trans_format", _cfg->career, _cfg->transLevel));
    // The colour for a fit needs the very same career and at least the required transLevel.
    bool fits = _cfg->transLevel <= roles.getTransLevel() && _cfg->career == roles.getProp(RoleProp::career);
    return (fits ? Reached : Missing) + name;
}

std::string EquipTipPage::slotText() const {
    // Only 9 means any slot here; a career of 0 still shows the real slot, with its step in front
    // if that is above 0.
    if (_cfg->career == Everybody) return "任意部位";
    int step = stepOf(*_item);
    return (step > 0 ? GameUtil::numToChineseNum(step) + "阶" : "") + GameUtil::getEquipPosName(_item->getItemId());
}

// ---- the list of sections, or of the ways to get it

float EquipTipPage::fillList(const std::vector<Section>& sections) {
    // The list is made once and emptied on each later call. The sum of the row heights is returned
    // for the constructor; a refill from onSourceHandler() ignores it, so the page keeps its
    // height and longer text scrolls.
    if (!_list) _list = _root->add<ListView>(Size{Inner, Lowest})->anchor(.5f, 1);
    auto* list = static_cast<ListView*>(_list.get());
    list->removeAllRows();
    float whole = 0;
    for (const Section& section : sections) {
        // Comparing addresses works because the loop variable is a reference into the vector. The
        // last section gets no line below it.
        bool isLast = &section == &sections.back();
        // Line breaks at the end are cut off, as they would add empty height to the row.
        std::string_view words = section.text;
        while (words.ends_with('\n')) words.remove_suffix(1);
        Ref<Node> row = new Node;
        // An icon takes 44 + 8 = 52 from the width, so the text beside it wraps at 250 - 52 = 198.
        float left = section.icon.empty() ? 0 : IconSize + 8;
        std::string title = section.title.empty() ? "" : Title + section.title + "\n";
        std::vector<TextRun> runs = RichText::parse(title + Plain + std::string(words));
        // These runs are added after parsing, so their text isn't read as markup.
        runs.insert(runs.end(), section.runs.begin(), section.runs.end());
        auto* text = row->add<RichText>("", 16)
                         ->set(std::move(runs))
                         ->lineSpacing(3)
                         ->wrap(Inner - left)
                         ->onLink({this, [](const LinkEvent& link) {
                                       the<EventManager>().dispatchEvent(EventName::CLOSE_EQUIP_TIP);
                                       // The target is the number that sources() wrote into the
                                       // line tag, here turned back from text. The tips are told
                                       // to close before the link is followed.
                                       the<LinkManager>().gotoLink(std::atoi(link.target.c_str()));
                                   }});
        // The row is at least as tall as its icon: text of 30 gives 52 + 16 = 68 with an icon and
        // 46 without. The extra 16 leave room for the line at the bottom.
        float height = std::max(text->height(), left) + 16;
        text->anchor(0, 1)->pos(left, height);
        if (left)
            row->add<Sprite>(section.icon)->size(IconSize, IconSize)->pos(IconSize / 2, height - IconSize / 2 - 4);
        if (!isLast) row->add<Sprite>(Line)->size(Inner, 3)->pos(Inner / 2, 8);
        list->append(row.get(), {Inner, height});
        whole += height;
    }
    list->toStart();
    return whole;
}

void EquipTipPage::onSourceHandler() {
    // The flag flips first; the button's words then name where the next tap leads, and the list
    // shows the current side.
    _showsSource = !_showsSource;
    _sourceBtn->text(_showsSource ? "返回" : L("popTips_huoqutujin"));
    fillList(_showsSource ? sources() : sections());
}

std::vector<EquipTipPage::Section> EquipTipPage::sources() const {
    std::string text;
    for (int linkId : _cfg->source)
        if (the<LinkManager>().getLinkCfg(linkId))
            text +=
                "#7df130[<line:" + std::to_string(linkId) + ">" + the<LinkManager>().getTitle(linkId) + "#7df130]\n";
    return {{L("popTips_huoqutujin"), text}};
}

// ---- what can be done with it

void EquipTipPage::addFuncBtns(const std::vector<EquipTipsData::Button>& buttons) {
    _buttons = _root->add<Node>()->pos(Width / 2 + 52, _height / 2 - 30);
    float y = 0;
    for (const EquipTipsData::Button& each : buttons) {
        auto* button = _buttons->add<Button>(UIUtil::YELLOW, each.name, 18.f)->size(101, 38)->pos(0, y);
        // The function is copied into the callback, so the caller's vector needn't outlive this
        // call.
        button->onTap({this, [func = each.func] { func(); }});
        y -= ButtonStep;
    }
}

bool EquipTipPage::hasSpine() const { return require<ItemShowConfig>().find(_item->getItemId()) != nullptr; }

// How it looks stands in place of the buttons.
void EquipTipPage::showSpine() {
    // While a look is up, another call changes nothing.
    if (_spine.node) return;
    _spine = UIUtil::createSpineShowTips(_root.get(), {Width + 16, 0}, _item->getItemId(), _height);
    // If no look could be made, the buttons stay visible and there is nothing to go back from.
    if (!_spine.node) return;
    if (_buttons) _buttons->visible(false);
    _back = _spine.node->add<Button>(UIUtil::YELLOW, "返回", 18.f)->size(101, 38)->pos(0, 30 - _height / 2);
    static_cast<Button*>(_back.get())->onTap({this, &EquipTipPage::hideSpine});
}

void EquipTipPage::hideSpine() {
    _spine.dispose();
    // Emptied so that showSpine() can run again, as it returns early while a node is set. The
    // buttons come back only if addFuncBtns() has made them.
    _spine = {};
    _back = nullptr;
    if (_buttons) _buttons->visible(true);
}

} // namespace zk
