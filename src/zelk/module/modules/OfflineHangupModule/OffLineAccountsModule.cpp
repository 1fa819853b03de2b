/*
 * Asks the server what was won offline and builds the whole window from the answer. Loading only
 * sends the request; offLineRewardRsp then either closes the module, if no offline time was used,
 * or lays out the times, the levels, the gains, a possible death and the equipment by quality. The
 * present level, the soul level and the sand come from the client's own managers, the rest from
 * the answer. Either way the notice about little time left is queued behind this window.
 */
#include "module/modules/OfflineHangupModule/OffLineAccountsModule.h"

#include "core/DateUtil.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Setting.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/manager/ByItself.h"
#include "module/modules/OfflineHangupModule/HourglassPanel.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/SoulManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"

namespace zk {

ZK_MODULE(OfflineAccountsModule)
ZK_COMES_AS(Greeting)

namespace {

// OfflineCard is the same shop entry as CardForGold in offLineShowModule.cpp, so the two numbers
// have to change together.
constexpr int SoulFunc = 419, OfflineCard = 10027, Qualities = 5;
constexpr float Left = -130, ValueLeft = 40; // of the right column, and of its values
constexpr Size EquipView{400, 86};

std::string risen(std::int64_t level) { return "提升至" + std::to_string(level) + "级"; }

} // namespace

void OfflineAccountsModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&OfflineAccountsModule::offLineRewardRsp, isRegister);
}

void OfflineAccountsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // The root stays without content until offLineRewardRsp gets the answer.
    request(CGGetNewOffLineRewardReq{});
}

// Below 10000 the number is written in full; above that one decimal is kept and rounded, so 9999
// stays "9999", 19960 becomes "2.0万" and 250000000 becomes "2.5亿".
std::string OfflineAccountsModule::getShowNum(std::int64_t number) {
    if (number < 10000) return std::to_string(number);
    if (number < 100000000) return format("%.1f万", double(number) / 10000);
    return format("%.1f亿", double(number) / 100000000);
}

void OfflineAccountsModule::offLineRewardRsp(const GCGetNewOffLineRewardRsp& answer) {
    // Queued before the early return, so that the notice gets its turn even when there is nothing
    // to account for.
    the<UIManager>().pushWaitingOpenModule("OfflineOnlineTips"); // after this, if little is left
    if (answer.offLineCostTime == 0) return closeSelf();
    // A second answer replaces the window instead of being drawn over the first.
    _root->removeChildren();
    auto* panel = _root->add<HourglassPanel>("word/lixianguaji_zi2.png", "word/lixianguaji_zi1.png",
                                             Callback<void()>(this, &OfflineAccountsModule::onClose));
    panel->setTime(DateUtil::getTimeStr5(double(answer.offLineTime)).value_or("0"));
    panel->setSand(the<SettingManager>().getOfflineTime(), 1);
    panel->addPath(L("offLineShow_chanchutujing_jiesuan"), {-310, -225});
    _root->add<Button>("#common2plist/cm_but_jiahao_normal.png")
        ->pos(-165, -150)
        ->onTap({this, [] { the<ModuleManager>().open(ShopData{.mallId = OfflineCard}); }});

    // Returns the label of the value, since some rows need it again: the level row for its width,
    // the death row for its colour.
    auto row = [this](float y, std::string_view title, const std::string& value) {
        _root->add<Label>(L(title), 20.f, Palette::COLOR_9)->anchor(0, .5f)->pos(Left, y);
        return _root->add<Label>(value, 20.f, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(ValueLeft, y);
    };
    int level = the<RoleManager>().getLevel();
    row(190, "OfflineAccounts_gua_ji_jie_time", DateUtil::getTimeStr5(double(answer.offLineCostTime)).value_or(""));
    auto* levels = row(155, "OfflineAccounts_gua_ji_level", std::to_string(answer.oldLevel));
    // The role already has its new level, while the answer holds the one from before. The arrow
    // follows the measured width of the old level: 30 wide puts it at 40 + 30 + 20 = 90 and the
    // new level at 110.
    if (level != answer.oldLevel) {
        auto* arrow = _root->add<Sprite>("#common2plist/tongyong_jiantoulv.png")
                          ->rotation(90)
                          ->pos(ValueLeft + levels->width() + 20, 155);
        _root->add<Label>(std::to_string(level), 20.f, Palette::COLOR_NEW_4)->anchor(0, .5f)->pos(arrow->x() + 20, 155);
    }
    addGains(answer, level != answer.oldLevel);
    float below = -60;
    // Both an empty name and "0" mean that nobody killed the character. With a death the row takes
    // y = -60 and the equipment moves down to -95; without one the equipment itself starts at -60.
    if (!answer.killPlayerName.empty() && answer.killPlayerName != "0") {
        std::string time = DateUtil::getTimeStr4(double(answer.killPlayerTime)).value_or("");
        row(below, "OfflineAccounts_jiaose_siwang", L("OfflineAccounts_beiwanjiajisha", time, answer.killPlayerName))
            ->color(Palette::COLOR_NEW_3);
        below -= 35;
    }
    row(below, "OfflineAccounts_gua_ji_shi_qu", "");
    // The list hangs from its top edge, so it starts 14 above the middle of the title's row; that
    // brings its first line, 25 high, about level with the title.
    addEquips(answer, below + 14);

    _root->add<Button>(UIUtil::YELLOW_FLOWER, L("OfflineAccounts_zhi_dao_la"))
        ->pos(110, -225)
        ->onTap({this, &OfflineAccountsModule::onClose});
    _root->add<Button>("#common2plist/cm_but_lvshexiao_normal.png", L("OfflineAccounts_gua_ji_she_zi"), 20.f)
        ->size(150, 54)
        ->pos(300, -225)
        ->onTap({this, &OfflineAccountsModule::openSettings});
}

// Three columns of an icon, an amount and the level reached; an empty string leaves the last line
// blank.
void OfflineAccountsModule::addGains(const GCGetNewOffLineRewardRsp& answer, bool hasRisen) {
    const auto& role = the<RoleManager>();
    auto* box = _root->add<Sprite9>("image/gongchengzhan_di9.png", Size{560, 165})->pos(165, 45);
    struct Gain {
        std::string_view icon;
        std::string amount, reached;
    };
    std::vector<Gain> gains{
        {"image/lixianguaji_jingyan.png", getShowNum(answer.addExp), hasRisen ? risen(role.getLevel()) : ""}};
    gains.push_back({"image/lixianguaji_xianyuan.png", getShowNum(answer.addXianYuanExp),
                     answer.addXianYuanExp ? risen(role.getProp(RoleProp::xianYuanLevel)) : ""});
    // The function's limit is the level from which souls are open. Without a config row it is 0,
    // which counts as open for everybody. Below the limit the column shows the opening level in
    // place of an amount.
    const FuncConfig* soul = the<FuncManager>().getFuncCfg(SoulFunc);
    int soulLevel = soul ? soul->limit : 0;
    if (role.getLevel() >= soulLevel) {
        SoulManager::Rise rise = the<SoulManager>().getCanUpdateSoulLevel(answer.addSoulExp);
        gains.push_back({"image/lixianguaji_linghun.png", getShowNum(answer.addSoulExp),
                         rise.rises && answer.addSoulExp > 0 ? risen(rise.level) : ""});
    } else {
        gains.push_back({"image/lixianguaji_linghun.png", std::to_string(soulLevel) + "级开通", ""});
    }
    for (std::size_t i = 0; i < gains.size(); ++i) {
        // The columns stand at 95, 280 and 465, so the second is in the middle of the box, which
        // is 560 wide. A fourth gain would fall outside.
        float x = 95 + float(i) * 185;
        box->add<Sprite>(gains[i].icon)->pos(x, 115);
        box->add<Label>(gains[i].amount, 22.f, Palette::COLOR_NEW_12)->anchor(.5f, .5f)->pos(x, 65);
        box->add<Label>(gains[i].reached, 18.f, Palette::COLOR_8)->anchor(.5f, .5f)->pos(x, 35);
    }
}

void OfflineAccountsModule::addEquips(const GCGetNewOffLineRewardRsp& answer, float top) {
    auto* list = _root->add<ListView>(EquipView, 25.f)->anchor(0, 1)->pos(ValueLeft, top);
    // Qualities count from 1 and the lists from 0, so quality 3 is entry 2. A list that is too
    // short gives 0 for the qualities it lacks.
    auto number = [](const std::vector<int>& list, int quality) {
        return quality <= int(list.size()) ? list[std::size_t(quality) - 1] : 0;
    };
    for (int quality = 1; quality <= Qualities; ++quality) {
        int won = number(answer.equipNum, quality);
        // Qualities of which nothing was won get no row, so the list closes up instead of showing
        // zeros.
        if (won <= 0) continue;
        Ref<Node> row = new Node;
        row->size(EquipView.width, 25);
        row->add<Label>(L("OfflineAccounts_eat_" + std::to_string(quality), won), 18.f,
                        GameUtil::getQualityRGB(quality, 3))
            ->anchor(0, .5f)
            ->pos(0, 12);
        row->add<Label>(L("OfflineAccounts_auto_eat", number(answer.equipCostNum, quality)), 18.f)
            ->anchor(0, .5f)
            ->pos(170, 12);
        list->append(row.get());
    }
}

void OfflineAccountsModule::openSettings() {
    the<ModuleManager>().open(SettingData{.openPageName = "HangUp"});
    onClose();
}

} // namespace zk
