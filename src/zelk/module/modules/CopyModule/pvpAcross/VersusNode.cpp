/*
 * Draws two teams as mirrored panels around a "vs" picture: the constructor picks a heading
 * picture for each side, and addSide builds that side's panel, heading and rows of names and
 * levels.
 */
#include "module/modules/CopyModule/pvpAcross/VersusNode.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/battle/PvpAcrossManager.h"

namespace zk {

VersusNode::VersusNode(const std::vector<DuelFighter>& team2, const std::vector<DuelFighter>& team4,
                       std::optional<bool> hasTeam2Won) {
    constexpr std::string_view Won = "word/kuafu_zi_huosheng.png", Lost = "word/kuafu_zi_zhanbai.png";
    constexpr float X = 200;
    // The optional itself is tested first, so a missing result gives the neutral headings, while a
    // present false still counts as a result and marks this side as beaten.
    addSide(team2, -X, !hasTeam2Won ? "image/kuafu_er.png" : *hasTeam2Won ? Won : Lost);
    addSide(team4, X, !hasTeam2Won ? "image/kuafu_si.png" : *hasTeam2Won ? Lost : Won);
    add<Sprite>("word/xianmenglingdi_zi_vs.png")->scale(1.5f);
}

void VersusNode::addSide(const std::vector<DuelFighter>& team, float x, std::string_view word) {
    constexpr Size Ground{340, Height};
    constexpr float FontSize = 20, Row = 30, Side = 145;
    constexpr std::size_t Most = 4;
    add<Sprite9>("#common2plist/tongyong_tipsneikuang.png", Ground)->pos(x, 0);
    add<Sprite>(word)->pos(x, Height / 2 - 28);
    for (std::size_t i = 0; i < std::min(team.size(), Most); ++i) {
        // With a Height of 230 the rows fall at 45, 15, -15 and -45; a fighter past the fourth is
        // left out.
        float y = Height / 2 - 70 - Row * float(i);
        std::string name = PvpAcrossManager::getSelverRoleName(team[i]);
        add<Label>(GameUtil::getStringByWidth(name, 200, FontSize), FontSize, Palette::COLOR_NEW_12)
            ->anchor(0, .5f)
            ->pos(x - Side, y);
        add<Label>(std::to_string(team[i].level) + "级", FontSize, Palette::COLOR_9)->anchor(1, .5f)->pos(x + Side, y);
    }
}

} // namespace zk
