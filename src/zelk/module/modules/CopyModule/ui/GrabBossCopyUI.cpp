/*
 * Shows the top of two score tables, guilds or members, and lets the player follow whoever leads
 * the members' one. The request sent by initUI is answered in onRanks, which stores both tables;
 * showRanks draws from that store, so changing the tab asks for nothing new. The fight mode is
 * locked from initUI until dispose unlocks it.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/World.h"
#include "loaddata/Boss.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GuildContest.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"

#include <array>

namespace zk {
namespace {

constexpr std::string_view ResultTimer = "grab_boss_delay_show_result";
constexpr int ResultSound = 2013;
constexpr double ResultDelay = 1;
enum : int { Free = 1, AgainstOthers = 2 }; // PK modes

constexpr float Height = 246, TabY = -26, TitleY = -62, FirstY = -90, Step = 27, ButtonY = -218;
constexpr Size Tab{116, 38};
constexpr float NameWidth = 130;
constexpr std::size_t Lines = 4, NameBytes = 16, ScoreBytes = 3;
// Put in front of the text of the line with the same index, so the last colour also goes with the
// fallback text of the fourth line.
constexpr const char* Colors[Lines] = {Palette::COLOR_8_STR, Palette::COLOR_9_STR, Palette::COLOR_6_STR,
                                       Palette::COLOR_8_STR};

// Counts bytes, not characters: "7" padded to 3 becomes "7" and two spaces. Text that is already
// long enough is returned whole, never cut.
std::string padded(std::string text, std::size_t bytes) {
    if (text.size() < bytes) text.append(bytes - text.size(), ' ');
    return text;
}

// Guilds fight for points from many bosses. The best four guilds are told, or the best of his own.
class GrabBossCopyUI : public CopyInfoUI {
public:
    void dispose() override {
        if (!isDisposed()) {
            // The result window may still be waiting for its delay; without this it would open
            // after the panel has gone.
            the<SchedulerCaller>().removeCaller(ResultTimer);
            the<ModuleManager>().close(GrabBossResultData::key);
            the<ModuleManager>().close("GrabBossList");
            setMode(Free, false);
        }
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        setMode(AgainstOthers, true);
        addGround(Height)->onTouch([](const TouchEvent&) { return true; });
        addButton(UIUtil::BLUE, "copy_grab_boss_gang_rank", 0, TabY, [this] { showRanks(false); });
        addButton(UIUtil::BLUE, "copy_grab_boss_member_rank", 1, TabY, [this] { showRanks(true); });
        // The helpers take the distance as a positive number, hence the changed sign: the lines go
        // to 90, 117, 144 and 171.
        _title = addHeading(-TitleY, "");
        for (std::size_t i = 0; i < Lines; ++i) _lines[i] = addLine(-FirstY + Step * float(i));
        addButton(UIUtil::YELLOW, "copy_grab_boos_show_all_boss", 0, ButtonY,
                  [] { the<ModuleManager>().openOrTell("GrabBossList"); });
        addButton(UIUtil::YELLOW, "grabbosscopy_gensui", 1, ButtonY, [this] { follow(); });
        request(CGGetGrabBossInfoReq{});
    }
    void registerAll(bool isRegister) override {
        registerCmd(&GrabBossCopyUI::onRanks, isRegister);
        registerCmd(&GrabBossCopyUI::onLeader, isRegister);
        registerCmd(&GrabBossCopyUI::onResult, isRegister);
    }

private:
    template <class Call>
    void addButton(const ButtonImages& look, std::string_view text, int column, float y, Call onTap) {
        // The centres lie 62 to either side of the middle, 124 apart, which leaves a gap of 8
        // between buttons 116 wide.
        _root->add<Button>(look, L(text), 18.f)
            ->size(Tab)
            ->pos(PanelWidth / 2 + (column ? 62 : -62), y)
            ->onTap({this, onTap});
    }
    static void setMode(int mode, bool isLock) {
        the<EventManager>().dispatchEvent(EventName::CHANGE_FIGHT_MODE, FightModeEvent{mode, isLock});
    }

    void onRanks(const GCGetGrabBossInfoRsp& ranks) {
        _ranks = ranks;
        showRanks(_ofMembers);
    }
    void showRanks(bool ofMembers) {
        // Remembered even before the first reply, so that onRanks then draws the tab chosen
        // meanwhile.
        _ofMembers = ofMembers;
        if (!_ranks) return;
        _title->text(L(ofMembers ? "copy_grab_boss_title_member_list" : "copy_grab_boss_title_gang_list"));
        const auto& rows = ofMembers ? _ranks->playerScoreMap : _ranks->gangScoreMap;
        for (std::size_t i = 0; i < Lines; ++i) {
            // A line without a row is blank, except the fourth. With two rows, lines one and two
            // are filled, the third is empty and the fourth shows the loser text.
            std::string text = i + 1 < Lines ? "" : L("copy_grab_boss_loser");
            if (i < rows.size())
                text = std::to_string(rows[i].rank) + ": " +
                       padded(GameUtil::getStringByWidth(rows[i].name, NameWidth, 18), NameBytes) +
                       padded(std::to_string(rows[i].score), ScoreBytes);
            _lines[i]->set(Colors[i] + text);
        }
    }

    // Whoever leads the guild's ranking is followed by the others.
    void follow() {
        // The first row is taken for the leader, so this relies on the order in which the table
        // arrives. If it is the player himself, no request is needed.
        if (!_ranks || _ranks->playerScoreMap.empty()) return;
        if (_ranks->playerScoreMap.front().playerId == the<RoleManager>().getPlayerId()) return lead();
        request(CGGrabBossFollowReq{});
    }
    void onLeader(const GCGrabBossFollowRsp& leader) {
        // A zero in either coordinate means that there is nobody to go to, so the player is told
        // to lead instead.
        if (leader.pos.x == 0 || leader.pos.y == 0) return lead();
        fightAt(leader.pos);
    }
    static void lead() {
        the<TipsWordManager>().showKey("copy_grab_boss_you_are_bellwether");
        the<HangupManager>().setHangup(true);
    }

    void onResult(const GCGrabBossResultNotify& result) {
        the<AudioManager>().playAudio(ResultSound);
        // Captures a copy, because the message is only a reference here and the window opens a
        // second after the sound.
        auto show = [result] { the<ModuleManager>().open(GrabBossResultData{result}); };
        the<SchedulerCaller>().addCaller(ResultTimer, {this, show}, 1, ResultDelay);
    }

    // Empty until the first reply; showRanks and follow do nothing with it till then.
    std::optional<GCGetGrabBossInfoRsp> _ranks;
    bool _ofMembers = false;
    Label* _title = nullptr;
    std::array<RichText*, Lines> _lines{};
};

} // namespace
ZK_CLASS(GrabBossCopyUI)
} // namespace zk
