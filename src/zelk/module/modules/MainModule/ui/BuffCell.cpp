/*
 * Draws one row for a buff and turns a buff record into seconds left, a time text and a
 * description. The constructor looks up the buff's table entry and builds the row once with these
 * helpers; afterwards updateTimer moves only the sweep. The time text is therefore as old as the
 * cell, and a fresh one needs a new cell.
 */
#include "module/modules/MainModule/ui/BuffCell.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/people/GangManager.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"
#include "state/player/WorldLevelManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr float Width = 300;
constexpr int Strength = 76, Weakness = 77; // tell their share in their parameters
constexpr int WorldLevel = 1000, Banner = 5100, WeddingRing = 5101;

std::string ringDesc(const std::string& name) {
    auto& love = the<LoveManager>();
    std::string text = name + "\n";
    for (const ItemAttr& attr : love.getBuffAttr(love.getRingLevel()))
        text +=
            GameUtil::getAttrNameByKey(attr.key) + "+" + the<RoleManager>().getAttrValue(attr.key, attr.value) + " ";
    return text;
}

} // namespace

double buffTimeLeft(const BuffRecord& buff) {
    // lastTime is in seconds and the timer in milliseconds: a buff of 30 that started 12500 ms ago
    // has 17.5 left.
    return buff.lastTime - double(GameUtil::getTimer() - buff.startTime) / 1000;
}

std::string getBufferTime(const BuffRecord& buff) {
    const BuffConfig* cfg = the<SkillManager>().getBufferCfg(buff.buffId);
    // These cases have no end to count down to, so they get a fixed text without numbers.
    if (!cfg || cfg->effectTime == -1 || buff.lastTime < 0) return L("BuffUI_shenYuShiJiang_wuXiang");
    // Fractions are cut off and a buff that is over stays at 0. 3725.9 gives 1 and 2 in the first
    // form, 125 gives 2 and 5 in the second.
    auto left = std::int64_t(std::max(0., buffTimeLeft(buff)));
    if (left >= 3600) return L("BuffUI_shenYuShiJiang_shi", left / 3600, left % 3600 / 60);
    if (left >= 60) return L("BuffUI_shenYuShiJiang_feng", left / 60, left % 60);
    return L("BuffUI_shenYuShiJiang_Miao", left);
}

std::string getBuffDesc(const BuffRecord& buff) {
    const BuffConfig* cfg = the<SkillManager>().getBufferCfg(buff.buffId);
    if (!cfg) return "";
    // A place beyond the list reads as 0, as the callers below only make sure that the list is not
    // empty.
    auto param = [&buff](std::size_t place) { return place < buff.param.size() ? buff.param[place] : 0; };
    if (buff.buffId == Strength && !buff.param.empty()) return format(cfg->desc, param(0), param(1) / 100);
    if (buff.buffId == Weakness && !buff.param.empty()) return format(cfg->desc, param(1) / 100);
    if (buff.buffId == WorldLevel)
        return format(cfg->desc, std::to_string(the<WorldLevelManager>().getWorldLevelExpAddition()) + "%");
    if (buff.buffId == Banner) return format(cfg->desc, the<GangManager>().getFlagEffec());
    if (buff.buffId == WeddingRing) return ringDesc(cfg->name);
    return cfg->desc;
}

BuffCell::BuffCell(const BuffRecord& buff, bool isNotice) : _buff(buff) {
    size(Width, Length);
    const BuffConfig* cfg = the<SkillManager>().getBufferCfg(buff.buffId);
    if (!cfg) return;
    Point icon{26, Length / 2};
    add<Sprite>("icon/buff/" + cfg->icon)->size(44, 44)->pos(icon);
    _sweep = add<ProgressTimer>("image/beibao_kaiqizhong.png")->reverse(true)->scale(.5f)->pos(icon);
    add<Label>(cfg->name, 16.f, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(56, 46);
    add<Label>(getBufferTime(buff), 16.f, Palette::COLOR_NEW_5)->anchor(1, .5f)->pos(Width - 4, 46);
    add<RichText>(getBuffDesc(buff), 16.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(56, 20);
    if (buff.overlayCount > 1 && !isNotice)
        add<Label>(std::to_string(buff.overlayCount), 18.f)->outline({20, 30, 38, 255})->anchor(1, 0)->pos(48, 10);
    updateTimer();
}

void BuffCell::updateTimer() {
    // The constructor leaves this null when it finds no table entry.
    if (!_sweep) return;
    // 7.5 seconds left of 30 give 25. A lastTime of 0 or less must not be divided by, and the
    // clamp catches a buff that is already over.
    double share = _buff.lastTime > 0 ? std::floor(buffTimeLeft(_buff) * 100 / _buff.lastTime) : 0;
    _sweep->percent(float(std::clamp(share, 0., 100.)));
}

} // namespace zk
