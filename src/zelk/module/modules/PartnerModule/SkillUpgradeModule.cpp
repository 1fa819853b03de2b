/*
 * Shows one growth skill as a tip and lets the player raise it for money. doLoad turns the asked
 * skill id into its config and builds the frame, then update fills the body with level,
 * description, requirement and price. A tap on the button sends the request and changes nothing on
 * screen; the response runs update again, which reads the new level from the manager. update uses
 * _skill and _body unchecked, so doLoad sets both before calling it.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "loaddata/Partner.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/PartnerModule/GrowthParts.h"
#include "module/modules/PartnerModule/GrowthTips.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/SkinManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

// Heights count from the middle of the frame: its lower edge is at -125, so the price and the
// button sit at -91, 34 above it.
constexpr float Height = 250, ActionY = 34 - Height / 2;
constexpr auto Hint = "#21ddff";

GrowthSystemManager& manager() { return the<GrowthSystemManager>(); }

// On which level of the system, or of the skin that it belongs to, a skill opens; nothing once it has.
std::string requirementOf(const SkillUpgradeData& asked, const GrowthSkillConfig& skill) {
    int level = asked.isSkin ? the<SkinManager>().getSkinLevel(asked.type, asked.skinKey)
                             : manager().getSystemLevel(asked.type);
    // An equal level is enough: a skill that opens at 10 needs nothing more at level 10, and the
    // empty text makes update leave the line out.
    if (skill.openLevel <= level) return {};
    // Mounts and pets name the step that the opening level belongs to instead of the level itself,
    // but their skins still name the plain level.
    bool bySteps = !asked.isSkin && (asked.type == GrowthSystemType::E_MOUNT || asked.type == GrowthSystemType::E_PET);
    int shown = bySteps ? growthStep(skill.openLevel) : skill.openLevel;
    return L((asked.isSkin ? "skill_grown_skin_desc" : "skill_grown_desc") + std::to_string(asked.type), shown);
}

// A skill of a growth system, and what opens it. One that he has learned can be raised here.
class SkillUpgrade : public GrowthTips {
protected:
    void registerAll(bool isRegister) override {
        GrowthTips::registerAll(isRegister);
        registerCmd(&SkillUpgrade::onGCUpgradeGrowthSkillRsp, isRegister);
    }

    void doLoad(const Data& loadData) override {
        GrowthTips::doLoad(loadData);
        _asked = loadData.as<SkillUpgradeData>();
        // The list is local but holds pointers, and _skill keeps one of them after the list is
        // gone, so the configs must outlive this window.
        auto skills = manager().getSkillNewCfg(_asked.type);
        auto found = std::ranges::find(skills, _asked.skillId, [](const auto* skill) { return skill->skillId; });
        if (found == skills.end()) return closeSelf();
        _skill = *found;
        Node* in = addFrame({.frame = "image/tips_chengkuang.png",
                             .icon = "icon/skill/" + _skill->icon,
                             .name = _skill->name,
                             .kind = L("skill_jinengleixing") + _skill->typeDesc},
                            Height);
        _body = in->add<Node>();
        update();
    }

private:
    // 0 stands for not learned. A skin's skill has no growth data looked up and so gives 0, while
    // a learned skill stored with 0 still counts as 1.
    int level() const {
        const GrowthData* data = _asked.isSkin ? nullptr : manager().getGrowthData(_asked.type);
        auto learned = data ? data->skillMap.find(_skill->skillId) : std::map<int, int>::const_iterator();
        return data && learned != data->skillMap.end() ? std::max(1, learned->second) : 0;
    }
    std::string describe(int level) const {
        const auto& texts = _skill->describe;
        // Levels outside the texts take the nearest one: with three texts, level 0 gives the first
        // and level 7 the third.
        return texts.empty() ? "" : texts[std::min(std::size_t(std::max(1, level)), texts.size()) - 1];
    }

    void update() {
        _body->removeChildren();
        float y = Height / 2 - Header - 8;
        // Each line hangs from its top left corner and moves y down by its own height and 8, so
        // wrapped text pushes the next lines down.
        auto write = [&](const std::string& text) {
            if (text.empty()) return;
            auto* line = _body->add<RichText>(text, 18, COLOR_NEW_12)->wrap(Inner)->anchor(0, 1)->pos(-Inner / 2, y);
            y -= line->height() + 8;
        };
        int now = level(), price = now ? manager().getSkillPrice(_asked.type, *_skill) : 0;
        bool isLast = !_skill->priceAfter(now);
        write((now ? COLOR_NEW_10_STR + ("Lv." + std::to_string(now)) + COLOR_NEW_12_STR + "  " : "") + describe(now));
        std::string needs = requirementOf(_asked, *_skill);
        if (!needs.empty()) write(Hint + needs);
        if (!now || isLast) return;
        write(L("growth_skill_next", describe(now + 1)));
        // There is a further level but no price for it yet, so a hint with the system's name and
        // the next level, 6 for a skill at 5, replaces price and button.
        if (!price)
            return write(Hint + L("growth_skill_limit", L("growth_name_" + std::to_string(_asked.type)), now + 1));
        _body->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)->money(RoleProp::tael, price)->pos(-62, ActionY);
        auto* raise = _body->add<Button>(UIUtil::YELLOW, "升级", 18)->size(110, 44)->pos(64, ActionY);
        // The price is held by value and is the one drawn beside the button; update replaces both
        // together.
        raise->onTap({this, [this, price] {
                          if (GameUtil::checkCostTael(RoleProp::tael, price))
                              manager().upgradeSkill(_asked.type, _skill->skillId);
                      }});
        UIUtil::updateObjRedWid(raise, manager().isSkillUpgarde(_asked.type, *_skill));
    }

    void onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp&) {
        update();
        // This has to follow update, which empties _body and would take anything just put there
        // with it.
        growth::showSuccess(_body);
    }

    SkillUpgradeData _asked;
    const GrowthSkillConfig* _skill = nullptr;
    Node* _body = nullptr;
};
ZK_MODULE(SkillUpgrade)

} // namespace
} // namespace zk
