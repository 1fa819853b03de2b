/*
 * Builds the page shown when a growth system has gained a level: its model, the power gained, its
 * attributes with the growth still ahead, and a skill opened by this very level. resetInfoMap()
 * has to run first, as it stores the type and level from which createInfoPage() and its helpers
 * read their tables. The page is drawn once and does not follow later changes. Where a table has
 * no row for the next level, the parts that need it are left out or fall back to the present one.
 */
#include "module/modules/MainModule/UpgradeEffectModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_MODULE(UpgradeEffectModule)

namespace {

constexpr int MostLevels = 999; // that a table has room for
constexpr Color Yellow = Color::rgb(0xefe04a);
constexpr const char *Grey = "#ebf0f6", *Green = "#0ef651";
constexpr Point ModelAt{-400, -40}, PowerAt{-400, -116};
constexpr float Texts = -230, Columns = 270, RowStep = 30, DescY = 54, HeadingY = 12, FirstRow = -22;
constexpr float SkillX = 330, SkillWidth = 260;

} // namespace

void UpgradeEffectModule::resetInfoMap(const Data& loadData) {
    _grownType = loadData.as<UpgradeEffectData>().growthType;
    // The level is read from the manager, not from the load data, and held between 0 and 999
    // before it is used to look up rows.
    _level = std::clamp(the<GrowthSystemManager>().getSystemLevel(_grownType), 0, MostLevels);
}

void UpgradeEffectModule::createInfoPage() {
    NodeUtil::newObtainBBg(_root.get(), "word/qichong_zi_jinjiechenggong.png", {this, &UpgradeEffectModule::closeSelf});
    _root->add<Button>(UIUtil::CLOSE)->pos(590, 130)->onTap({this, &UpgradeEffectModule::closeSelf});
    auto& growth = the<GrowthSystemManager>();
    // The model is that of the level to come, as a view of what lies ahead. At the top level there
    // is no such row and the present one is shown; with neither, the page has no model.
    const GrowthConfig* shown = growth.getCfg(_grownType, _level + 1);
    if (!shown) shown = growth.getCfg(_grownType, _level);
    if (shown)
        _model = GameUtil::createSpineOrMovie(
            _root.get(), {.spineName = shown->modelOf(int(the<RoleManager>().getProp(RoleProp::career))),
                          .x = ModelAt.x,
                          .y = ModelAt.y + (_grownType == GrowthSystemType::E_ROLE_WING ? 60.f : 0.f),
                          .scale = .8f});
    addPower();
    _root->add<RichText>(L("upgradeEffect_desc" + std::to_string(_grownType)), 22, Palette::COLOR_NEW_12)
        ->anchor(0, .5f)
        ->pos(Texts, DescY);
    addProps();
    addSkill();
}

void UpgradeEffectModule::addPower() {
    auto* frame = _root->add<Sprite9>("image/duanzao_shuzidi.png", Size{230, 34})->pos(PowerAt);
    frame->add<Sprite>("#common2plist/tongyong_zi_zhandouli.png")->pos(50, 17);
    frame->add<Sprite>("#common2plist/tongyong_jiantoulv.png")->pos(106, 17);
    // Rounded up, so a gain of 120.2 reads 121 and a small fraction never reads 0.
    auto power = std::int64_t(std::ceil(the<GrowthSystemManager>().getCurSystemUpPower(_grownType)));
    frame->add<Label>(std::to_string(power), 20, Yellow)->anchor(0, .5f)->pos(124, 17);
}

// What each attribute is now, and how much the next level adds.
void UpgradeEffectModule::addProps() {
    const GrowthConfig* row = the<GrowthSystemManager>().getCfg(_grownType, _level);
    const GrowthConfig* nextRow = the<GrowthSystemManager>().getCfg(_grownType, _level + 1);
    const GrowthData* data = the<GrowthSystemManager>().getGrowthData(_grownType);
    _root->add<Label>(L("pet_shuxing"), 22, Yellow)->anchor(0, .5f)->pos(Texts, HeadingY);
    // The heading is already up at this point, so at the top level it stands alone without lines.
    if (!row || !nextRow || !data) return;
    auto now = row->propOf(*data), next = nextRow->propOf(*data);
    // The two lists are matched by position, not by key, which relies on both rows giving their
    // attributes in the same order. The smaller size keeps the loop inside both.
    for (std::size_t i = 0; i < std::min(now.size(), next.size()); ++i) {
        auto [key, value] = std::pair{now[i].key, now[i].value};
        auto shown = [key = key](std::int64_t amount) { return the<RoleManager>().getAttrValue(key, amount); };
        // Two columns filled row by row: entry 3 goes to column 1, row 1, which is x = -230 + 270
        // = 40 and y = -22 - 30 = -52.
        Point at{Texts + Columns * float(i % 2), FirstRow - RowStep * float(i / 2)};
        auto* line = _root->add<RichText>(Grey + GameUtil::getPropName(key) + " : " + shown(value), 20);
        line->anchor(0, .5f)->pos(at);
        // The arrow follows the measured width of the text, so long names push it and the gain to
        // the right.
        at.x += line->width() + 14;
        _root->add<Sprite>("#common2plist/tongyong_jiantoulv.png")->pos(at);
        // Only the difference is shown: 100 now and 130 next gives 30, in the format of that
        // attribute.
        _root->add<RichText>(Green + shown(next[i].value - value), 20)->anchor(0, .5f)->pos(at.x + 14, at.y);
    }
}

void UpgradeEffectModule::addSkill() {
    auto skills = the<GrowthSystemManager>().getSkillNewCfg(_grownType);
    // The match is exact, so a skill appears only on the page of the level that opens it, and the
    // other levels leave this side empty.
    auto found = std::ranges::find_if(skills, [&](const auto* skill) { return skill->openLevel == _level; });
    if (found == skills.end()) return;
    const GrowthSkillConfig& skill = **found;
    _root->add<Label>(L("pet_jihuojineng"), 22, Yellow)->anchor(0, .5f)->pos(SkillX, HeadingY);
    _root->add<Sprite>("#main2plist/zhujiemian_kaiqitubiaodi.png")->pos(SkillX + 42, -44);
    _root->add<Sprite>("icon/skill/" + skill.icon)->pos(SkillX + 42, -44);
    if (!skill.describe.empty())
        _root->add<RichText>(skill.describe.front(), 18, Palette::COLOR_NEW_12)
            ->wrap(SkillWidth)
            ->anchor(0, 1)
            ->pos(SkillX, -92);
}

// The model's players are disposed of explicitly; the rest of the page consists of plain nodes
// under the root.
void UpgradeEffectModule::releaseInfoPage() { _model.dispose(); }

} // namespace zk
