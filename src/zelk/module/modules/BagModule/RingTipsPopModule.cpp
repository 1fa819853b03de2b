/*
 * Shows a ring's tips: its power, level and experience, its attributes, and for the wedding ring
 * also the couple's names and the skills it brings. doLoad copies the load data, works out the
 * attributes for the ring's level once and passes them to the header, for the power, and to
 * infoText, for the lines. The mode in _data tells where the ring is, and it decides about the
 * button, the names and the source of the experience. Without an item config the panel stays
 * nearly empty and asks for a ring to be chosen.
 */
#include "module/modules/BagModule/RingTipsPopModule.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Love.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"
#include "tables/Love.h"

#include <cmath>

namespace zk {

ZK_MODULE(RingTipsPopModule)

namespace {

constexpr Size Panel{340, 477};
constexpr float Header = 132, Inner = Panel.width - 36, ButtonRoom = 80;
constexpr int EmptyQuality = 5, RingPage = 2;
const std::string Heading = Palette::COLOR_Q_9_STR, Value = Palette::COLOR_NEW_10_STR,
                  Plain = Palette::COLOR_NEW_12_STR;

bool isWeddingRing(ItemId id) {
    // The wedding ring is whichever item the first row of the table names; without that row no
    // ring counts as one.
    const MarryConfig* rings = require<MarryConfig>().find(1);
    return rings && rings->marryRingItemId == id;
}

} // namespace

void RingTipsPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* data = loadData.find<RingTipsData>();
    _data = data ? *data : RingTipsData();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &RingTipsPopModule::onClose});
    const ItemConfig* cfg = _data.itemData ? the<BagManager>().getCfg(_data.itemData->getItemId()) : nullptr;
    std::vector<ItemAttr> attrs;
    if (cfg) {
        // Attributes that the ring carries itself win over those of its config. Either list is
        // then worked out for the level, which reads the item and so may only be asked for when
        // there is one.
        const auto& own = _data.itemData->getBaseAttrList();
        attrs = the<EquipManager>().getBaseAttrListByLevel(_data.itemData->getItemId(), own.empty() ? cfg->attr : own,
                                                           level());
    }
    auto* panel =
        _root->add<Sprite9>(GameUtil::getTipsBgByQuality(cfg ? cfg->quality : EmptyQuality), Panel)->anchor(.5f, .5f);
    // Touches on the panel are taken here and do nothing.
    panel->onTouch({this, [](const TouchEvent&) {}});
    addHeader(panel, cfg, attrs);
    panel->add<Button>(UIUtil::CLOSE)
        ->scale(.8f)
        ->pos(Panel.width - 6, Panel.height - 6)
        ->onTap({this, &RingTipsPopModule::onClose});
    // hideBtn overrules the rest. Otherwise a ring in the bag gets a button, and so does one that
    // came with a label for it. The label changes only the words: the tap leads to onUse in both
    // cases.
    bool hasButton = !_data.hideBtn && (_data.mode == GameDef::BAGTYPE_BAG || !_data.btnCallData.empty());
    float below = hasButton ? ButtonRoom : 18;
    // The list takes what the header and the button leave: 477 - 132 - 80 = 265 with a button, 327
    // without.
    auto* list = panel->add<ListView>(Size{Inner, Panel.height - Header - below})->anchor(0, 0)->pos(18, below);
    if (cfg) {
        Ref<RichText> text = new RichText(infoText(*cfg, attrs), 18);
        list->append(text->lineSpacing(3)->wrap(Inner));
    }
    if (hasButton)
        panel->add<Button>(UIUtil::GREEN, _data.btnCallData.empty() ? L("itemQuick_use") : _data.btnCallData, 24)
            ->size(150, 54)
            ->pos(Panel.width / 2, 42)
            ->onTap({this, &RingTipsPopModule::onUse});
}

const PlayerRecord* RingTipsPopModule::wearer() const {
    // Tips about another player carry that player's record; without one the ring is taken to be
    // the user's own.
    return _data.playerData ? _data.playerData.get() : the<RoleManager>().getHumanData();
}

// Mode 0 raises the level to at least 1, while in any other mode a ring may stand at 0. The item
// must not be null here.
int RingTipsPopModule::level() const { return std::max(_data.mode ? 0 : 1, _data.itemData->getEquipLevel()); }

void RingTipsPopModule::addHeader(Node* panel, const ItemConfig* cfg, const std::vector<ItemAttr>& attrs) {
    float left = 112, top = Panel.height;
    auto* cell = panel->add<ItemCell>()->anchor(.5f, .5f)->pos(58, top - 62);
    cell->setNoshowLeftime(true)->setNotShowUseMask(true)->setShowQualityEffect(true)->touchable(false);
    cell->setItemData(_data.itemData.get());
    std::string name = GameUtil::getQualityRGBString(cfg ? cfg->quality : EmptyQuality, 3);
    panel->add<RichText>(name + (cfg ? cfg->name : "请选择装备"), 22)->anchor(0, .5f)->pos(left, top - 32);
    panel->add<Label>(L("popTips_zhangli"), 18, Palette::COLOR_Q_9)->anchor(0, .5f)->pos(left, top - 110);
    auto* digits = panel->add<Node>()->anchor(0, .5f)->pos(left + 56, top - 110);
    bool worn = _data.mode == GameDef::BAGTYPE_EQUIP;
    // The power is a floating value, so it is held within 1e15 either way before the cast; a value
    // too large for the integer type would make the cast undefined.
    GameUtil::numToPic(digits, std::int64_t(std::floor(std::clamp(GameUtil::getPowerByAttr(attrs, worn), -1e15, 1e15))),
                       NumCol::ZHUJIEMIANVIP);
    // Everything below reads the item, which is certain to exist only if its config was found.
    if (!cfg) return;
    // The experience of the ring the player wears is kept by LoveManager. A ring in the bag, or
    // one on somebody else, shows what the item itself carries.
    bool isOwn = _data.mode == GameDef::BAGTYPE_EQUIP && !_data.playerData;
    std::int64_t exp = isOwn ? the<LoveManager>().getRingExp() : _data.itemData->getExp();
    // A ring at level 0 has no row to look up, and its experience is then shown against 0.
    const auto* row = level() > 0 ? require<WeddingRingIntensifyConfig>().find(level()) : nullptr;
    panel
        ->add<RichText>(
            format("等级：%s%s\n%s经验：%s%s/%s", Plain, level(), Heading, Plain, exp, row ? row->expMax : 0), 18,
            Palette::COLOR_Q_9)
        ->anchor(0, .5f)
        ->pos(left, top - 71);
}

std::string RingTipsPopModule::infoText(const ItemConfig& cfg, const std::vector<ItemAttr>& attrs) const {
    std::string text;
    if (auto left = the<BagManager>().getItemLeftTimeDesc(_data.itemData->getVanishTime()))
        text += Palette::COLOR_NEW_14_STR + *left + "\n";
    bool isWedding = isWeddingRing(_data.itemData->getItemId());
    // The wedding parts frame the common ones: names before the attributes, skills after the
    // description.
    if (isWedding) text += coupleText();
    if (!attrs.empty()) text += Heading + L("popTips_suxingjiacheng") + ":\n";
    for (const ItemAttr& attr : attrs) text += attrLine(attr);
    if (!cfg.desc.empty()) text += "\n" + Heading + L("RingTips_wpms") + "\n" + Plain + "  " + cfg.desc + "\n";
    if (isWedding)
        text += skillText() + "\n" + Heading + L("RingTips_qsskill") + "\n" + Plain + "  " + L("RingTips_qsskilldesc");
    return text;
}

// The names of the player and the one he is married to, the husband's first.
std::string RingTipsPopModule::coupleText() const {
    const PlayerRecord* human = wearer();
    // Names make sense only for a ring that is being worn, by someone who has a partner; in all
    // other cases the paragraph is left out.
    if (_data.mode != GameDef::BAGTYPE_EQUIP || !human || human->getMarryRoleName().empty()) return "";
    std::string own = GameUtil::getServerAndName(human->getPlayerId(), human->getRoleName()),
                other = GameUtil::getServerAndName(human->getMarryPlayerId(), human->getMarryRoleName());
    // The wearer's career tells which of the two is the husband, so the order is the same
    // whichever of them is looked at.
    bool isHusband = human->getCareer() == GameDef::BOY;
    return Heading + L("RingTips_aiqingzm") + "\n" + Plain + "  " + L("RingTips_hasbName", isHusband ? own : other) +
           "\n  " + L("RingTips_wiftName", isHusband ? other : own) + "\n\n";
}

std::string RingTipsPopModule::skillText() const {
    const MarryOtherConfig* other = require<MarryOtherConfig>().find(1);
    // Both the table row and a level above 0 are needed before the buff is looked up, and without
    // a buff there is no skill paragraph.
    const BuffConfig* buff = other && level() > 0 ? the<SkillManager>().getBufferCfg(other->buffId) : nullptr;
    if (!buff) return "";
    std::string gains;
    for (const ItemAttr& attr : the<LoveManager>().getBuffAttr(level()))
        gains +=
            GameUtil::getAttrNameByKey(attr.key) + "+" + the<RoleManager>().getAttrValue(attr.key, attr.value) + "  ";
    // The gains are put into the buff's own description, which serves as the format string.
    return "\n" + Heading + L("RingTips_hjskill") + "\n" + Value + "  " + buff->name + "\n" + Plain + "  " +
           format(buff->desc, gains) + "\n";
}

// A percentage also tells the points that it adds.
std::string RingTipsPopModule::attrLine(const ItemAttr& attr) const {
    auto name = RoleProp::propKey().find(attr.key);
    auto& roles = the<RoleManager>();
    std::string text = Heading + "  " + GameUtil::getAttrNameByKey(attr.key, true) + ":" + Value + "+" +
                       roles.getAttrValue(attr.key, attr.value);
    bool isPure = name != RoleProp::propKey().end() && RoleProp::attrPurePercentMap.contains(name->second);
    // Percentages are stored in ten-thousandths: 500 becomes 0.05, and the points that this adds
    // follow in brackets. Those listed as pure percentages get no such figure, and neither do
    // plain values.
    if (RoleProp::isPercent(attr.key) && !isPure)
        text += "(+" +
                std::to_string(roles.getAttrValueByAddPercent(attr.key, double(attr.value) / 10000,
                                                              _data.mode == GameDef::BAGTYPE_EQUIP)) +
                ")";
    return text + "\n";
}

// Whoever wears none puts this one on, and sees there how it grows.
void RingTipsPopModule::onUse() {
    auto& bag = the<BagManager>();
    // A ring already on the finger is never swapped here; the page is opened in either case.
    if (_data.mode == GameDef::BAGTYPE_BAG && !bag.getEquipByPos(GameDef::MARRY_RING))
        bag.dressEquip(_data.itemData->getPos());
    the<ModuleManager>().openOrTell(LoveData{.openPage = RingPage});
    onClose();
}

} // namespace zk
