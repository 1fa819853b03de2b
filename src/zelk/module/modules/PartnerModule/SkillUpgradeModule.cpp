#include "core/Language.h"
#include "engine/RichText.h"
#include "loaddata/Partner.h"
#include "module/modules/PartnerModule/GrowthTips.h"
#include "module/util/Palette.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/SkinManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr int LevelsInStep = 10;

// On which level of the system, or of the skin that it belongs to, a skill opens; nothing once it has.
std::string requirementOf(const SkillUpgradeData& asked, const GrowthSkillConfig& skill) {
    int level = asked.isSkin ? the<SkinManager>().getSkinLevel(asked.type, asked.skinKey)
                             : the<GrowthSystemManager>().getSystemLevel(asked.type);
    if (skill.openLevel <= level) return {};
    bool bySteps = !asked.isSkin && (asked.type == GrowthSystemType::E_MOUNT || asked.type == GrowthSystemType::E_PET);
    int shown = bySteps ? (skill.openLevel - 1) / LevelsInStep + 1 : skill.openLevel;
    return L((asked.isSkin ? "skill_grown_skin_desc" : "skill_grown_desc") + std::to_string(asked.type), shown);
}

// A skill of a growth system, and what opens it.
class SkillUpgrade : public GrowthTips {
protected:
    void doLoad(const Data& loadData) override {
        GrowthTips::doLoad(loadData);
        auto asked = loadData.as<SkillUpgradeData>();
        auto skills = the<GrowthSystemManager>().getSkillNewCfg(asked.type);
        auto found = std::ranges::find(skills, asked.skillId, [](const auto* skill) { return skill->skillId; });
        if (found == skills.end()) return closeSelf();
        const GrowthSkillConfig& skill = **found;
        constexpr float Height = 250;
        Node* in = addFrame({.frame = "image/tips_chengkuang.png",
                             .icon = "icon/skill/" + skill.icon,
                             .name = skill.name,
                             .kind = L("skill_jinengleixing") + skill.typeDesc},
                            Height);
        Point at{-Inner / 2, Height / 2 - Header - 8};
        auto* words =
            in->add<RichText>(skill.describe.empty() ? "" : skill.describe.front(), 18, Palette::COLOR_NEW_12);
        words->wrap(Inner)->anchor(0, 1)->pos(at);
        in->add<RichText>("#21ddff" + requirementOf(asked, skill), 18)
            ->wrap(Inner)
            ->anchor(0, 1)
            ->pos(at.x, at.y - words->height() - 10);
    }
};
ZK_MODULE(SkillUpgrade)

} // namespace
} // namespace zk
