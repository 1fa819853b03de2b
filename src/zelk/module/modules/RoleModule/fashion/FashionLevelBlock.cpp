#include "module/modules/RoleModule/fashion/FashionLevelBlock.h"

#include "core/Language.h"
#include "core/MsgManager.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/window/HelpInfoPage.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/growth/FashionManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr float LevelY = -168, BarY = -194, ButtonY = -242;
constexpr Size Bar{285, 16}, ActionButton{150, 52};
constexpr Color Edge{20, 30, 38, 255};

} // namespace

FashionLevelBlock::FashionLevelBlock() {
    _level = add<Label>("", 20, COLOR_Q_9)->outline(Edge)->pos(0, LevelY);
    add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{Bar.width + 6, Bar.height + 6})->pos(0, BarY);
    _bar = add<ProgressBar>("#common2plist/qichong_jindutiao1.png", Bar);
    _bar->anchor(.5f, .5f)->pos(0, BarY);
    _count = add<Label>("", 16, COLOR_NEW_12)->outline(Edge)->pos(0, BarY);
    add<Button>(UIUtil::HELP)->pos(170, 206)->onTap({this, &FashionLevelBlock::openHelp});
    _resolve = add<Button>(UIUtil::BLUE, "")->onTap({this, &FashionLevelBlock::resolve});
    _resolve->size(ActionButton)->pos(-90, ButtonY);
    _upgrade = add<Button>(UIUtil::YELLOW_FLOWER, "升级")->onTap({this, &FashionLevelBlock::upgrade});
    _upgrade->size(ActionButton)->pos(90, ButtonY);
}

bool FashionLevelBlock::isTop() const { return the<FashionManager>().getLevelCost(_type) <= 0; }

void FashionLevelBlock::show(FashionType type) {
    _type = type;
    auto& fashions = the<FashionManager>();
    bool isWeapon = type == FashionType::Weapon, can = fashions.isCanUpdateLevel(type);
    int level = fashions.getFashionLevel(type);
    std::int64_t cost = fashions.getLevelCost(type);
    std::int64_t held =
        the<RoleManager>().getProp(isWeapon ? RoleProp::weaponFashionMoney : RoleProp::clothesFashionMoney);
    if (isTop()) {
        const FashionLevelConfig& last = rowOrNone<FashionLevelConfig>(level);
        cost = isWeapon ? last.weaponFashionCostNum : last.clothesFashionCostNum;
    }
    if (can || isTop()) held = cost;
    _level->text("LV:" + std::to_string(level));
    _count->text(std::to_string(held) + "/" + std::to_string(cost));
    _bar->percent(cost > 0 ? 100 * float(held) / float(cost) : 100);
    _resolve->text(isWeapon ? "武器分解" : "衣服分解");
    _upgrade->text(isTop() ? "已满级" : "升级");
    UIUtil::updateObjRedWid(_upgrade, can);
}

void FashionLevelBlock::upgrade() {
    if (isTop()) return the<TipsWordManager>().showWord("时装等级已满");
    if (!the<FashionManager>().isCanUpdateLevel(_type)) return the<TipsWordManager>().showWord("升级材料不足");
    the<MsgManager>().request(CGUpgradeFashionLevelReq{_type});
}

void FashionLevelBlock::resolve() { the<ModuleManager>().openOrTell(FashionPropData{_type}); }

void FashionLevelBlock::openHelp() {
    if (_help) return;
    _help = new HelpInfoPage(this);
    const char* text = _type == FashionType::Weapon ? "fashionElite_Help_wqText" : "fashionElite_Help_Text";
    _help->load(HelpInfoPageData{
        .infoList = {L(text)}, .closeFunc = {this, &FashionLevelBlock::closeHelp}, .title = "时装等级", .opacity = 0});
    _help->setLocalZOrder(100);
    _help->showPage();
}

void FashionLevelBlock::closeHelp() {
    if (Ref<HelpInfoPage> help = std::exchange(_help, {})) help->dispose();
}

} // namespace zk
