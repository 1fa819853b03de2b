/*
 * Turns a skill into display text: its type, name, level, cooldown, cost and source, as runs of
 * rich text. Two kinds of skill pass through here. Ordinary ones have a SkillConfig and their
 * level in SkillManager, while realm skills have a TitleSkillConfig and their level in
 * TitleManager, stored under a type instead of the skill's id. The functions that take an id
 * therefore look it up first and branch on what they find. Links leave here as plain target
 * strings, which whoever shows the runs has to interpret.
 */
#include "module/modules/SkillModule/SkillTexts.h"

#include "base/Format.h"
#include "module/util/Palette.h"
#include "protocol/GameDef.h"
#include "state/growth/TitleManager.h"
#include "state/item/BagManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>
#include <cmath>

namespace zk::SkillTexts {

using namespace Palette;

namespace {

constexpr float Usual = 20, Small = 18;
constexpr int RageSkill = 100, MemberSkill = 81;
// Link targets. getSkillSourceTb hands them over bare, while aboutRealmSkill puts "linkId|" in
// front, so the two texts need different link handlers.
constexpr auto Artifacts = "9070", Realms = "21004", Membership = "1094";

TextRun run(std::string text, float size = Usual) { return {.text = std::move(text), .size = size}; }
TextRun link(std::string text, std::string target, Color color = COLOR_Q_4) {
    return {.text = std::move(text), .size = Usual, .color = color, .underline = true, .link = std::move(target)};
}
TextRun line() { return {.size = Usual, .breaks = true}; }

// What the next level of a passive skill takes, or that there is none.
void addMaterial(std::vector<TextRun>& runs, const SkillConfig& cfg, int level, int most) {
    runs.push_back(line());
    // most is the cap that holds for the player now, cfg.maxLevel the one in the table. With
    // maxLevel 10, a player at 10 of 10 is told that flying up unlocks more; one at 15 of 15 gets
    // the plain text.
    if (level >= most)
        return runs.push_back(run(level == cfg.maxLevel ? "已达到最大等级，飞升后解锁新等级" : "已达到最大等级"));
    auto cost = cfg.item1.find(level + 1);
    // item1 is keyed by the level to be reached, not the present one. With no row for it, or no
    // such item, nothing but the line break is added.
    const ItemConfig* item = cost == cfg.item1.end() ? nullptr : the<BagManager>().getItemCfg(cost->second.itemId);
    if (!item) return;
    bool enough = the<BagManager>().getItemCount(cost->second.itemId) >= cost->second.count;
    runs.push_back(run("材料："));
    runs.push_back(link(format("%s*%s", item->name, cost->second.count),
                        "itemId|" + std::to_string(cost->second.itemId), enough ? COLOR_Q_3 : COLOR_Q_6));
}

// A realm skill has a condition instead of a material. The link names the source of level + 1, so
// at level 0 it tells how to get the skill and from 1 on how to raise it.
std::vector<TextRun> aboutRealmSkill(const TitleSkillConfig& cfg, int type) {
    auto& titles = the<TitleManager>();
    int level = titles.getCurTitleSkillLevel(type), most = titles.getTitleSkillMaxLevel(type);
    std::vector<TextRun> runs{run("类型：" + getSkillTypeName(GameDef::SKILL_TITLE_TYPE)), line(),
                              run(format("等级：%s/%s", level, cfg.maxLevel)), line()};
    if (level >= most) runs.push_back(run("已达到最大等级"));
    else {
        runs.push_back(run(level ? "升级条件：" : "获取条件："));
        runs.push_back(link(titles.getTitleSkillSource(type, level + 1), std::string("linkId|") + Realms));
    }
    return runs;
}

} // namespace

std::string getSkillTypeName(int skillType) {
    switch (skillType) {
    case GameDef::SKILL_CAREER_TYPE: return "职业技能";
    case GameDef::SKILL_ANGER_TYPE: return "特殊技能";
    case GameDef::SKILL_ARTIFACTS_TYPE: return "神器技能";
    case GameDef::SKILL_TITLE_TYPE: return "境界技能";
    default: return "被动技能";
    }
}

// Type 0 means that the id is no realm skill, and so decides which manager is asked.
int getLevel(int skillId) {
    int type = the<SkillManager>().getTitleSkillTypeById(skillId);
    return type ? the<TitleManager>().getCurTitleSkillLevel(type) : the<SkillManager>().getSkillLevel(skillId);
}
int getMaxLevel(int skillId) {
    int type = the<SkillManager>().getTitleSkillTypeById(skillId);
    return type ? the<TitleManager>().getTitleSkillMaxLevel(type) : the<SkillManager>().getSkillMaxLevel(skillId);
}

std::string getSkillName(int skillId) {
    auto& skills = the<SkillManager>();
    if (const SkillConfig* cfg = skills.getSkillCfg(skillId)) return cfg->name;
    const TitleSkillConfig* cfg = skills.getTitleSkillCfg(skillId);
    // The name of a realm skill is itself a format that takes the level. One not yet won has level
    // 0 and is named as level 1.
    return cfg ? format(cfg->name, std::max(1, getLevel(skillId))) : "";
}

std::vector<TextRun> getSkillSourceTb(const SkillConfig& skill) {
    if (skill.skillType == GameDef::SKILL_CAREER_TYPE) return {run("完成新手引导可激活技能")};
    if (skill.skillType == GameDef::SKILL_ARTIFACTS_TYPE)
        return {run("可通过激活"), link("上古神器", Artifacts), run("提升技能")};
    if (skill.skillType == GameDef::SKILL_TITLE_TYPE) {
        int type = the<SkillManager>().getTitleSkillTypeById(skill.skillId);
        // Asks for the source of level 1, since this text is for a skill that the player doesn't
        // have yet.
        return {run("可通过"), link(the<TitleManager>().getTitleSkillSource(type, 1), Realms), run("获得技能")};
    }
    if (skill.skillId == MemberSkill) return {run("开通"), link("黄金会员", Membership), run("激活")};
    return {};
}

std::vector<TextRun> getSkillDesceTb(int skillId) {
    auto& skills = the<SkillManager>();
    const SkillConfig* cfg = skills.getSkillCfg(skillId);
    if (!cfg) {
        const TitleSkillConfig* realm = skills.getTitleSkillCfg(skillId);
        return realm ? aboutRealmSkill(*realm, skills.getTitleSkillTypeById(skillId)) : std::vector<TextRun>();
    }
    int level = skills.getSkillLevel(skillId), most = skills.getSkillMaxLevel(skillId);
    std::vector<TextRun> runs{run("类型：" + getSkillTypeName(cfg->skillType))};
    if (cfg->skillType == GameDef::SKILL_CAREER_TYPE) {
        // Dividing by 1000. keeps the fraction, so that ceil rounds up: 1500 ms reads as 2
        // seconds, and 0 gives the text for no cooldown.
        int seconds = int(std::ceil(cfg->cooldownTime / 1000.));
        runs.push_back(run(seconds ? format("(冷却时间%s秒)", seconds) : "(冷却时间无)"));
    }
    // Skills of the anger type get no level line; RageSkill alone has a note in its place.
    if (cfg->skillType != GameDef::SKILL_ANGER_TYPE) {
        runs.push_back(line());
        runs.push_back(run(format("等级：%s/%s", level, most)));
        if (cfg->skillType == GameDef::SKILL_CAREER_TYPE) runs.push_back(run("(随人物等级自动提升)", Small));
    } else if (skillId == RageSkill) {
        runs.push_back(line());
        runs.push_back(run("集满怒气后可释放(击杀小怪可获得怒气)", Small));
    }
    if (cfg->skillType == GameDef::SKILL_UNACT_TYPE) addMaterial(runs, *cfg, level, most);
    return runs;
}

} // namespace zk::SkillTexts
