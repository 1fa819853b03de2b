/*
 * Shows the guilds that have qualified for the siege, by zone, with buttons for the rules and for
 * going there. The constructor builds the rows and keeps the name labels in _guilds. Loading asks
 * for the siege data, and the answer writes names from LocalBattleManager into those labels.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Gang.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/battle/LocalBattleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

// The first four entries of Rows are zones with named guilds. The fifth stands for the remaining
// guilds and has no labels in _guilds.
constexpr int Zones = 4, GuildsOfZone = 4;
constexpr Size Board{1060, 500}, Row{1020, 50};
// The names of a row are centred at 330, 520, 710 and 900, within its width of 1020.
constexpr float FirstGuild = 330, BetweenGuilds = 190;
constexpr Color Edge{20, 30, 38, 255};
constexpr struct {
    std::string_view text;
    Color color, edge;
} Rows[] = {{"神级赛区资格", {255, 13, 13}, {97, 0, 0}},
            {"仙级赛区资格", {252, 255, 0}, {104, 86, 0}},
            {"天级赛区资格", {255, 126, 0}, {104, 56, 0}},
            {"地级赛区资格", {252, 0, 255}, {100, 0, 104}},
            {"人级赛区资格", {43, 125, 255}, {0, 52, 116}}};

} // namespace

// Which guilds have qualified for the siege, and the way to it.
class GangLocalBattlePanel : public BasePage {
public:
    explicit GangLocalBattlePanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("image/xianmeng_boss_beijing.png", Board);
        _root->add<Sprite>("word/gongchengzhan_zi_shenjisaiqu.png")->pos(0, 218);
        addZones();
        _root->add<Label>(L("localbattle_gang_desc"), 22, COLOR_NEW_12)->outline(Edge)->pos(0, -136);
        _root->add<Label>(L("localbattle_gang_time"), 18, COLOR_NEW_10)->outline(Edge)->anchor(0, .5f)->pos(-500, -206);
        _root->add<Button>(UIUtil::HELP)->pos(380, 218)->onTap({this, [] {
                                                                    the<ModuleManager>().openOrTell(CopyRuleData{
                                                                        .title = "localbattle_rule_biaoti",
                                                                        .rule = L("localbattle_rule_neirong")});
                                                                }});
        _root->add<Label>("玩法介绍", 18, COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(406, 218);
        _root->add<Button>(UIUtil::LARGE_YELLOW, "参与攻城战")->size(200, 62)->pos(0, -202)->onTap({this, [] {
                                                                                                        goToSiege();
                                                                                                    }});
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangLocalBattlePanel::onGCGetNewSiegeDataRsp, isRegister);
    }
    // The rows exist by now with placeholders, and the answer replaces those for which there is a
    // name.
    void doLoad(const Data&) override { request(CGGetNewSiegeDataReq{}); }

private:
    void addZones() {
        float y = 158;
        // Rows are 50 high and 56 apart, which leaves gaps of 6: they stand at 158, 102, 46, -10
        // and -66.
        for (int i = 0; i < int(std::size(Rows)); ++i, y -= 56) {
            auto* row = _root->add<Sprite9>("image/shijieboss_heitiao.png", Row)->pos(0, y);
            row->add<Label>(Rows[i].text, 22, Rows[i].color)->outline(Rows[i].edge)->pos(130, Row.height / 2);
            // The last row gets one common label instead of names. Leaving the loop here also
            // keeps the index within _guilds, which has only Zones rows.
            if (i == Zones) {
                row->add<Label>("其余仙盟", 20, COLOR_NEW_12)->pos(FirstGuild, Row.height / 2);
                break;
            }
            for (int at = 0; at < GuildsOfZone; ++at)
                _guilds[i][at] =
                    row->add<Label>("暂无", 20, COLOR_9)->pos(FirstGuild + BetweenGuilds * float(at), Row.height / 2);
        }
    }

    static void goToSiege() {
        // Closes the guild window first, so that it does not stay open behind the siege.
        the<ModuleManager>().close(GangMainData::key);
        the<ModuleManager>().open("LocalBattle");
    }

    void onGCGetNewSiegeDataRsp(const GCGetNewSiegeDataRsp&) {
        // The message itself is not read. The names come from the manager, which must have taken
        // in the answer before this handler runs.
        const auto& zones = the<LocalBattleManager>().getDataCenter().newSiegeAttendMap;
        for (int i = 0; i < Zones; ++i) {
            // The map counts zones from 1 and the labels from 0, so zone 1 fills the first row. A
            // zone that is absent leaves its labels as they are.
            auto zone = zones.find(i + 1);
            if (zone == zones.end()) continue;
            const auto& names = zone->second.gangNameList;
            // Bounded by both sides: of six names the first four are shown, and two names touch
            // only the first two labels. Each is cut to a width of 190 - 12 = 178 at font size 20,
            // so that neighbours do not run into each other.
            for (int at = 0; at < std::min(GuildsOfZone, int(names.size())); ++at)
                _guilds[i][at]
                    ->text(GameUtil::getStringByWidth(names[std::size_t(at)], BetweenGuilds - 12, 20))
                    ->color(COLOR_NEW_12);
        }
    }

    // Owned by the rows. Filled once in addZones, then only their text and colour change.
    Label* _guilds[Zones][GuildsOfZone]{};
};
ZK_PAGE(GangLocalBattlePanel)

} // namespace zk
