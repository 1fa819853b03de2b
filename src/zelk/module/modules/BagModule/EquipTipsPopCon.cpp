#include "module/modules/BagModule/EquipTipsPopCon.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/CheckBox.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/LinkManager.h"
#include "module/modules/BagModule/EquipTipsText.h"
#include "module/util/GameUtil.h"
#include "protocol/ObjType.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr Size Panel = EquipTipsPopCon::Panel;
constexpr float Top = Panel.height / 2, Left = -Panel.width / 2;
constexpr float Header = 132, Tabs = 44, Footer = 76, Margin = 18, Inner = Panel.width - 2 * Margin;
constexpr float TextX = Left + 108, TextWidth = Panel.width - 126;
constexpr int Quality = 5; // whose colours an empty panel has
constexpr std::string_view ArrowUp = "#common2plist/tongyong_jiantoulv.png",
                           ArrowDown = "#common2plist/tongyong_jiantouhong.png";

} // namespace

EquipTipsPopCon::EquipTipsPopCon(Node* parent, EquipTipsOptions options)
    : _options(std::move(options)), _root(parent->add<Node>()) {
    addFrame();
    addPages();
    if (_options.inherits) addInheritParts();
    updateHead();
}

void EquipTipsPopCon::dispose() {
    if (isDisposed()) return;
    _root->remove();
    Disposable::dispose();
}

// ---- its parts

void EquipTipsPopCon::addFrame() {
    if (!_options.inherits) {
        auto* back = _root->add<Sprite9>(GameUtil::getTipsBgByQuality(Quality), Panel)->name("back");
        back->onTouch({this, [](const TouchEvent&) {}});
    }
    _cell = _root->add<ItemCell>()->anchor(.5f, .5f)->pos(Left + 58, Top - 62);
    _cell->setNoshowLeftime(true)->setNotShowUseMask(true)->setShowQualityEffect(true)->touchable(false);
    _name = _root->add<RichText>("", 20.f, EquipColor::Label)->anchor(0, .5f)->pos(TextX, Top - 34);
    _root->add<Label>(L("popTips_zhangli"), 18, EquipColor::Label)->anchor(0, .5f)->pos(TextX, Top - 62);
    _power = _root->add<Node>()->anchor(0, .5f)->pos(TextX + 56, Top - 62);
    _requirement = _root->add<RichText>("", 18.f, EquipColor::Label)->anchor(0, 1)->pos(TextX, Top - 78);
    if (_options.isRight && !_options.inherits && _options.closeCallBack)
        _root->add<Button>(UIUtil::CLOSE)
            ->scale(.8f)
            ->z(10)
            ->pos(Panel.width / 2 - 6, Top - 6)
            ->onTap({this, &EquipTipsPopCon::onClose});
}

void EquipTipsPopCon::addPages() {
    bool hasTabs = !_options.inherits;
    for (Ref<ListView>* list : {&_info, &_source}) {
        *list = _root->add<ListView>(Size{Inner, 0});
        (*list)->anchor(.5f, 1)->pos(0, Top - Header - (hasTabs ? Tabs : 0));
    }
    if (hasTabs) {
        TabGroupLook look{.off = "#common2plist/tab_but_tips_normal.png",
                          .on = "#common2plist/tab_but_tips_pressed.png",
                          .fontSize = 18,
                          .offColor = Palette::COLOR_NEW_6,
                          .onColor = Palette::COLOR_NEW_5,
                          .inRow = true,
                          .margin = 6,
                          .tabSize = {140, 36}};
        _tabs = _root->add<TabGroup>(std::vector{L("popTips_xingxi"), L("popTips_chanchutujin")}, look,
                                     Callback<void(int)>{this, &EquipTipsPopCon::showPage});
        _tabs->pos(-143, Top - Header - 16);
    }
    sizePages();
    showPage(1);
}

void EquipTipsPopCon::showPage(int index) {
    _info->visible(index == 1);
    _source->visible(index == 2);
    if (_tabs) _tabs->select(index);
}

void EquipTipsPopCon::sizePages() {
    float below = _options.inherits || hasButtons() ? Footer : Margin;
    float height = Panel.height - Header - (_options.inherits ? 0 : Tabs) - below;
    for (Ref<ListView>* list : {&_info, &_source}) (*list)->size(Inner, height);
}

void EquipTipsPopCon::addInheritParts() {
    _root->add<Sprite>("image/chenhao_tishidia.png")->pos(0, Top + 10);
    _root
        ->add<Label>(L(_options.isRight ? "EquipTipsPopCon_huoDeFang" : "EquipTipsPopCon_zhuanYiFang"), 18,
                     Palette::COLOR_NEW_12)
        ->pos(0, Top + 10);
    _change = _root->add<Button>(UIUtil::BLUE, "", 20.f)->size(120, 46);
    _change->pos(0, Footer / 2 - Top)->onTap({this, &EquipTipsPopCon::onChangeItem});
    if (_options.isRight)
        _root->add<Button>(UIUtil::HELP)->pos(Panel.width / 2 - 30, Top - 24)->onTap({this, &EquipTipsPopCon::onHelp});
}

// ---- what it shows

const PlayerRecord* EquipTipsPopCon::wearer() const {
    return _options.playerData ? _options.playerData.get() : the<RoleManager>().getHumanData();
}
bool EquipTipsPopCon::isWorn() const { return _mode == GameDef::BAGTYPE_EQUIP || _mode == GameDef::BAGTYPE_Fly_EQUIP; }

void EquipTipsPopCon::setItemData(const Ref<ItemData>& item, int mode, bool ignorUpdate) {
    bool isKnown = item && the<BagManager>().getEquipCfg(item->getItemId());
    _item = !isKnown ? nullptr : mode ? item : previewOfEquip(*item);
    _mode = mode;
    compute();
    if (ignorUpdate) return;
    // One piece never stands on both sides.
    if (_item && _item->getSId() && partnerItem() && partnerItem()->getSId() == _item->getSId())
        partner()->setItemData(nullptr, 0, true);
    if (partner()) partner()->delayUpdate();
    delayUpdate();
}

void EquipTipsPopCon::compute() {
    _attrs.reset();
    if (_item)
        _attrs.emplace(*_item, isWorn(), wearer() ? wearer()->getLevel() : 0, receives() ? partnerItem() : nullptr);
}

void EquipTipsPopCon::later(float delay, void (EquipTipsPopCon::*step)()) {
    _root->run(sequence({zk::delay(delay + (_options.isRight ? .1f : 0)), call({this, step})}));
}

void EquipTipsPopCon::delayUpdate() {
    compute();
    updateHead();
    _root->stopActions();
    if (!_options.inherits) later(.1f, &EquipTipsPopCon::updateBtn);
    later(.2f, &EquipTipsPopCon::updateBaseInfo);
    later(.3f, &EquipTipsPopCon::updataDressIcon);
}

void EquipTipsPopCon::updateHead() {
    GameUtil::numToPic(_power.get(), getCompirsPower(), NumCol::ZHUJIEMIANVIP);
    if (_change) _change->text(L(_item ? "EquipTipsPopCon_gengHuan" : "EquipTipsPopCon_fangRu"));
    const ItemConfig* cfg = _item ? the<BagManager>().getEquipCfg(_item->getItemId()) : nullptr;
    if (_tabs) _tabs->tab(2)->visible(cfg && !cfg->source.empty());
    if (!cfg) {
        _name->set(GameUtil::getQualityRGBString(Quality, 3) + L("EquipTipsPopCon_pushEquip"));
        _requirement->set("");
        _cell->clear();
        return;
    }
    if (auto* back = _root->child<Sprite9>("back")) back->picture(GameUtil::getTipsBgByQuality(cfg->quality));
    const GrowthEquipConfig* grows = the<GrowthSystemManager>().getEquipCfgById(_item->getItemId());
    std::string name = GameUtil::getQualityRGBString(cfg->quality, 3) + the<EquipManager>().getEquipName(*_item);
    if (!_attrs->isFlying && cfg->quality >= Quality)
        name += "(" + std::to_string(grows ? grows->limitLevel : BagManager::getEquipLevel(_item->getItemId())) + "阶)";
    if (_attrs->intensifyLevel > 0) name += " +" + std::to_string(_attrs->intensifyLevel);
    _name->set(name)->scale(std::min(1.f, TextWidth / std::max(1.f, _name->width())));
    _requirement->set(GameUtil::getEquipPosName(_item->getItemId()) + "\n" + requirement());
    _cell->setItemData(_item.get());
    _cell->setLevel(_attrs->intensifyLevel);
    if (_attrs->isFlying) _cell->showStar({}); // its further attributes bring none
}

// Who may wear it.
std::string EquipTipsPopCon::requirement() const {
    const ItemConfig& cfg = *the<BagManager>().getEquipCfg(_item->getItemId());
    auto needs = [](std::string_view what, int value, std::string_view unit, bool reached, std::string_view why) {
        std::string colour = GameUtil::parseColor3bString(reached ? EquipColor::Value : EquipColor::Missing);
        return "要求:" + colour + std::string(what) + std::to_string(value) + std::string(unit) +
               (reached ? "" : std::string(why));
    };
    if (const auto* grows = the<GrowthSystemManager>().getEquipCfgById(_item->getItemId()))
        return needs(L("growth_name_" + std::to_string(grows->growthType)), grows->limitLevel, "阶",
                     the<GrowthSystemManager>().getSystemStep(grows->growthType) >= grows->limitLevel, "(阶数不足)");
    if (cfg.minLevel > 0)
        return needs("人物", cfg.minLevel, "级", wearer() && wearer()->getLevel() >= cfg.minLevel, "(等级不足)");
    return needs("飞升", cfg.flyupLevel, "阶", wearer() && wearer()->getFlyStep() >= cfg.flyupLevel, "(阶数不足)");
}

void EquipTipsPopCon::updateBaseInfo() {
    sizePages();
    _info->removeAllRows();
    if (_arrow) _arrow->remove();
    _arrow = nullptr;
    updateSource();
    if (!_item) return;
    const EquipAttrs* other = _options.isRight && partnerItem() ? &*partner()->_attrs : nullptr;
    Ref<RichText> text = new RichText("", 18, EquipColor::Label);
    text->lineSpacing(3)->wrap(Inner)->set(equipTipsText(*_item, *_attrs,
                                                         {.other = other,
                                                          .flyStep = wearer() ? int(wearer()->getFlyStep()) : 0,
                                                          .isOthers = _options.playerData && _options.isRight}));
    _info->append(text.get());
    _info->show(_item->getSId());
    if (int better = other ? _attrs->compare(*other) : 0)
        _arrow =
            _root->add<Sprite>(better > 0 ? ArrowUp : ArrowDown)->pos(_power->x() + _power->width() + 16, _power->y());
}

void EquipTipsPopCon::updateSource() {
    if (!_tabs) return;
    const ItemConfig* cfg = _item ? the<BagManager>().getEquipCfg(_item->getItemId()) : nullptr;
    UIUtil::setPathwayToListView(_source.get(), cfg ? cfg->source : std::vector<int>(),
                                 {this, [this](int linkId) {
                                      the<LinkManager>().gotoLink(linkId);
                                      onClose();
                                  }});
    showPage(1);
}

// Who wears it.
void EquipTipsPopCon::updataDressIcon() {
    if (_badge) _badge->remove();
    _badge = nullptr;
    if (_options.inherits) {
        if (!_item || (!receives() && !isWorn())) return;
        _badge = _root->add<Sprite>(receives() ? "word/duanzhao_zhuanyihou.png" : "word/duanzhao_chuandaizhong.png")
                     ->pos(Left + 58, Top - 112);
    } else if (!_options.isRight && _item) {
        _badge = _root->add<Sprite>("image/chenhao_tishidia.png")->pos(0, Top + 4);
        bool ofKid = _item->getBagType() == GameDef::BAGTYPE_Fly_EQUIP_KID;
        _badge->add<Label>(ofKid ? "子女穿戴" : "人物穿戴", 16, Palette::COLOR_NEW_12)
            ->pos(_badge->width() / 2, _badge->height() / 2);
    }
}

} // namespace zk
