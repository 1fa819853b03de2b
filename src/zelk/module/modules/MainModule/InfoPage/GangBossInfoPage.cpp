/*
 * Shows a gang's boss with its life and the ranking of hurts, the gang's panel for when no boss is
 * there, and the hurt ranking of a team. The first two build their nodes in doLoad and afterwards
 * replace only the values that an update carries. The team's page instead builds its rows anew
 * with each update and fits its ground to their number.
 */
#include "module/modules/MainModule/InfoPage/GangBossInfoPage.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {

using namespace FightLook;

// ---- the boss is there

void GangBossInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<GangBossInfoData>();
    addGround(230);
    addTitle(44);
    _life = _root->add<BossLife>(L("needday_qianwang"), data.findBossFunc)->pos(0, -22);
    _ranks = _root
                 ->add<HurtRanks>(Width, 100,
                                  HurtRanks::Heads{L("new_paihang"), L("copy_new_mingcheng"), L("copy_new_shanghai")})
                 ->pos(0, -58);
    // Comes last, as it writes to _life and _ranks.
    updatePage(data);
}

void GangBossInfoPage::updatePage(const GangBossInfoData& data) {
    if (data.progress) _life->set(*data.progress);
    if (data.rankList) _ranks->set(*data.rankList);
}

// ---- it is not

void GangInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<GangInfoData>();
    constexpr Size ButtonSize{112, 38};
    addGround(170);
    addTitle();
    _first = word(_root.get(), "", {Width / 2, -17}, 18, Palette::COLOR_Q_9);
    _second = line(_root.get(), "", {Side, -58});
    line(_root.get(), L("copy_new_boss_huodongshijian"), {Side, -90});
    _root->add<Button>(UIUtil::BLUE, L("copy_new_boss_weiyang"), 18)
        ->size(ButtonSize)
        ->pos(Width / 2 - 61, -138)
        ->onTap(data.feedFunc);
    // The caption is read only here; updatePage leaves it alone.
    _root->add<Button>(UIUtil::YELLOW, data.callTxt, 18)
        ->size(ButtonSize)
        ->pos(Width / 2 + 61, -138)
        ->onTap(data.callFunc);
    updatePage(data);
}

void GangInfoPage::updatePage(const GangInfoData& data) {
    if (data.txt1) _first->text(*data.txt1);
    if (data.txt2) _second->set(*data.txt2);
}

// ---- a team

namespace {
constexpr float TeamColumns[] = {36, 122, 218}, LeastTable = 123; // with room for three
void addTeamLine(Node* to, float y, const std::string (&texts)[3], Color color) {
    // Texts are cut to a width of 120 so that a long name does not run far into the next column.
    for (int i = 0; i < 3; ++i) word(to, GameUtil::getStringByWidth(texts[i], 120, 20), {TeamColumns[i], y}, 20, color);
}
} // namespace

void TeamHurtRankPage::doLoad(const Data& loadData) {
    _ground = addGround(LeastTable);
    addTitle(32);
    addTeamLine(_root.get(), -16, {L("GangListModule_paiming"), L("new_wanjia"), L("copy_new_shanghai")},
                Palette::COLOR_Q_9);
    // The rows have a node of their own, so clearing them spares the heads in _root.
    _rows = _root->add<Node>();
    updatePage(loadData.as<TeamHurtRankData>());
}

void TeamHurtRankPage::updatePage(const TeamHurtRankData& data) {
    _rows->removeChildren();
    float y = -30;
    // y is lowered before use, so the first row stands at -55.
    for (const HurtRank& each : data.hurtList)
        addTeamLine(_rows, y -= 25, {std::to_string(each.rank), each.name, each.hurt}, {});
    // Three rows end at y = -105 and need 18 + 105 = 123, just the least height. A fourth makes it
    // 148, while fewer rows leave it at 123.
    _ground->size(Width, std::max(LeastTable, 18 - y));
}

ZK_PAGE(GangBossInfoPage)
ZK_PAGE(GangInfoPage)
ZK_PAGE(TeamHurtRankPage)

} // namespace zk
