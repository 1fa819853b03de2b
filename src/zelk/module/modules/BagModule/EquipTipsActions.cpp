#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "loaddata/Chat.h"
#include "loaddata/Common.h"
#include "loaddata/Forge.h"
#include "module/ModuleManager.h"
#include "module/manager/ItemUse.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/BagModule/EquipTipsPopCon.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"

// What the player can do with the piece that its tips show. It happens once they have closed.
namespace zk {
namespace {

constexpr double AfterClosing = .3;
constexpr std::string_view DressTimer = "EquipTipsPopCon.onDress", ForgeTimer = "EquipTipsPopCon_onForge";
constexpr Size ActionSize{88, 42};

ItemId kindOf(const ItemData& item) { return ObjType::getThirdType(item.getItemId()); }
int careerOf(const ItemData& item) {
    const ItemConfig* cfg = the<BagManager>().getEquipCfg(item.getItemId());
    return cfg ? cfg->career : 0;
}

} // namespace

std::vector<EquipTipsPopCon::Action> EquipTipsPopCon::standardActions() const {
    std::vector<Action> actions;
    bool isHeld = _mode == GameDef::BAGTYPE_BAG || isWorn();
    if (!_item || _options.playerData || _options.hideBtn || !isHeld ||
        the<BagManager>().checkItemInvalid(_item->getVanishTime()))
        return actions;
    if (!isWorn()) return {{L("popTips_zhuangbei"), &EquipTipsPopCon::onDress}};
    bool isRing = BagManager::getEquipPos(_item->getItemId()) == GameDef::IMM_RING_1;
    bool forges = _mode == GameDef::BAGTYPE_EQUIP || the<ForgeManager>().getFlyEquipForgeOpen();
    actions.push_back({L("popTips_xuexia"), &EquipTipsPopCon::onUnDress});
    if (!isRing) actions.push_back({L("EquipTipsPopCon_zhuanYi"), &EquipTipsPopCon::onInherit});
    if (forges && isRing) actions.push_back({L("popTips_jinjie"), &EquipTipsPopCon::onAdvance});
    else if (forges) actions.push_back({L("popTips_duangzao"), &EquipTipsPopCon::onForge});
    return actions;
}

bool EquipTipsPopCon::hasButtons() const { return !standardActions().empty() || !_options.btnCallData.empty(); }

void EquipTipsPopCon::updateBtn() {
    if (_buttons) _buttons->remove();
    _buttons = _root->add<Node>()->pos(-Panel.width / 2, 45 - Panel.height / 2);
    std::vector<std::pair<std::string, Callback<void()>>> all;
    for (const Action& action : standardActions()) all.push_back({action.label, {this, action.act}});
    if (_item)
        for (const EquipTipsPopData::Button& own : _options.btnCallData)
            all.push_back({own.name, {this, [this, func = own.func] {
                                          func(_item);
                                          onClose();
                                      }}});
    float count = float(all.size()), step = Panel.width / (count + 1);
    for (std::size_t i = 0; i < all.size(); ++i) {
        float outward = all.size() == 3 ? (float(i) - 1) * 10 : 0; // three stand a little further apart
        auto* button = _buttons->add<Button>(UIUtil::YELLOW, all[i].first, 20.f)->size(ActionSize);
        button->scale(std::min(1.f, (Panel.width - 16) / count / ActionSize.width));
        button->pos(step * float(i + 1) + outward, 0)->onTap({this, [act = all[i].second] { act(); }});
    }
}

void EquipTipsPopCon::onClose() {
    Ref<EquipTipsPopCon> held = this;
    _options.closeCallBack();
}

void EquipTipsPopCon::onDress() {
    auto& bag = the<BagManager>();
    if (std::string why = bag.whyNotUsable(*_item); !why.empty()) return the<TipsWordManager>().showWord(why);
    if (!GameUtil::isStillThere(*_item)) return onClose(); // something else may lie there now
    the<SchedulerCaller>().addCaller(DressTimer, {&bag, [&bag, pos = _item->getPos()] { bag.dressEquip(pos); }}, 1,
                                     AfterClosing);
    onClose();
}

void EquipTipsPopCon::onUnDress() {
    auto& bag = the<BagManager>();
    the<SchedulerCaller>().addCaller(
        DressTimer,
        {&bag, [&bag, pos = _item->getPos(), bagType = _item->getBagType()] { bag.unDressEquip(pos, bagType); }}, 1,
        AfterClosing);
    onClose();
}

void EquipTipsPopCon::onInherit() {
    the<ModuleManager>().openOrTell(
        EquipInheritData{.sorceData = _item, .targetData = partner() ? partner()->_item : nullptr});
    onClose();
}

// Flying pieces aren't intensified there; all of them can be washed.
void EquipTipsPopCon::openForge(bool advances) {
    int usual = ObjType::isFlyEquip(_item->getItemId()) ? ForgeManager::type_wash : ForgeManager::type_intensify;
    ForgeData data{.openPage = advances ? ForgeManager::type_advance : usual,
                   .bagType = _item->getBagType(),
                   .bagPos = _item->getPos()};
    the<ModuleManager>().close("Role");
    the<SchedulerCaller>().addCaller(ForgeTimer,
                                     {&the<BagManager>(), [data] { the<ModuleManager>().openOrTell(data); }}, 1, 0);
    onClose();
}

// ---- one side of a transfer

// A piece of the other one's kind, or anything of the same career while that side is empty.
bool EquipTipsPopCon::fits(const ItemData& candidate) const {
    if (const ItemData* other = partnerItem()) {
        bool isOwn = _item && candidate.getPos() == _item->getPos() && candidate.getBagType() == _item->getBagType();
        return !isOwn && kindOf(candidate) == kindOf(*other);
    }
    int career = careerOf(candidate);
    return !_item || !career || career == careerOf(*_item);
}

void EquipTipsPopCon::onChangeItem() {
    auto& bag = the<BagManager>();
    bool ofKid = partnerItem() && partnerItem()->getBagType() == GameDef::BAGTYPE_Fly_EQUIP_KID;
    auto fitting = [&](std::initializer_list<int> containers) {
        std::vector<Ref<ItemData>> chosen;
        for (int container : containers)
            for (const auto& [pos, item] : bag.items(container))
                if (ObjType::isEquip(item->getItemId()) && fits(*item)) chosen.push_back(item);
        return chosen;
    };
    the<ModuleManager>().openOrTell(ShowItemData{
        .selectItemData = partner() ? partner()->_item : nullptr,
        .dresName = L(ofKid ? "ShowItemModule_kid" : "ShowItemModule_inRole"),
        .itemDataList = {ofKid ? fitting({GameDef::BAGTYPE_EQUIP_KID, GameDef::BAGTYPE_Fly_EQUIP_KID})
                               : fitting({GameDef::BAGTYPE_EQUIP, GameDef::BAGTYPE_Fly_EQUIP}),
                         fitting({GameDef::BAGTYPE_BAG})},
        .callBack = {this, [this](const Ref<ItemData>& item) { setItemData(item, item ? item->getBagType() : 0); }}});
}

void EquipTipsPopCon::onHelp() {
    the<ModuleManager>().openOrTell(
        RuleData{.titleTxt = L("EquipTipsPopCon_tipsName"), .contentTxt = L("EquipTipsPopCon_tipsDesc")});
}

} // namespace zk
