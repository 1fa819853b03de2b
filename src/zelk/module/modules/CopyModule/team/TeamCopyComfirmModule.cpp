/*
 * Shows a panel with a question, the members with their ticks, a countdown bar and two buttons.
 * doLoad feeds createPanel a fixed ten-second question, and createPanel builds the nodes and
 * starts the one-second caller that runs countDown. The panel closes when the time is up or on
 * cancel, while agreeing only changes the ticks on this screen and sends nothing. The sprites in
 * _ticks are keyed by member name, which is how updatePanel finds the row to change.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/RoleManager.h"

#include <map>

namespace zk {
namespace {

using namespace Palette;

// The caller is added and removed under this same key, so both places have to use the constant.
constexpr std::string_view Timer = "team_copy_comfirm_left_time_update";
constexpr std::string_view Off = "#common2plist/tongyong_gouxuankuang.png", On = "#common2plist/tongyong_gouxuan.png";
constexpr Size Panel{340, 440}, Members{300, 250}, Bar{300, 20}, ButtonSize{100, 40};
constexpr float MemberStep = 40;

struct StartQuestion {
    int leftTime = 0; // seconds
    std::string name{};
    std::map<std::string, bool> nameList{}; // who has agreed
};

// Asks the members of a team whether its copy may start. The server doesn't ask yet: it shows an example.
class TeamCopyComfirmModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        createPanel({10, "fuben", {{"洛小溪", true}, {"云中客", false}, {"听雨眠", false}, {ownName(), false}}});
        the<UIManager>().addUIShowEffect(_root.get(), {});
    }
    void doUnLoad(const Data& loadData) override {
        // The caller goes first, because countDown writes to the label and the bar of this panel.
        the<SchedulerCaller>().removeCaller(Timer);
        _ticks.clear();
        UIModule::doUnLoad(loadData);
    }

private:
    static std::string ownName() {
        // Without a player record the name is empty, so callers need no null check of their own.
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        return human ? human->getRoleName() : "";
    }

    void createPanel(const StartQuestion& question) {
        auto* panel = _root->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Panel);
        float middle = Panel.width / 2;
        panel->add<Label>(question.name, 20.f, COLOR_Q_9)->pos(middle, 410);
        panel->add<Label>(L("team_copy_faqiren", L("team_duizhang")), 18.f, COLOR_NEW_12)->pos(middle, 382);
        panel->add<Button>(UIUtil::CLOSE)
            ->name("close")
            ->size(44, 44)
            ->pos(Panel.width - 10, Panel.height - 10)
            ->onTap({this, &TeamCopyComfirmModule::onClose});
        auto* members = panel->add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Members)->pos(middle, 240);
        // Height of the next row, which addMember lowers through its reference capture: 250 - 26 =
        // 224 for the first, then 184, 144 and 104.
        float y = Members.height - 26;
        auto addMember = [&](const std::string& name, bool hasAgreed) {
            bool isOwn = name == ownName();
            members->add<Label>(name, 18.f, isOwn ? COLOR_NEW_10 : COLOR_NEW_12)->anchor(0, .5f)->pos(20, y);
            _ticks[name] = members->add<Sprite>(hasAgreed ? On : Off)->pos(Members.width - 34, y);
            y -= MemberStep;
        };
        // The player's own row comes first. The loop below skips that name, so it isn't listed
        // twice, and adds the others in the key order of the map.
        auto own = question.nameList.find(ownName());
        if (own != question.nameList.end()) addMember(own->first, own->second);
        for (const auto& [name, hasAgreed] : question.nameList)
            if (name != ownName()) addMember(name, hasAgreed);

        panel->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Bar)->pos(middle, 88);
        _bar = panel->add<ProgressBar>("image/zhujiemian_jindutiao.png", Size{Bar.width - 4, Bar.height - 4});
        _bar->anchor(.5f, .5f)->pos(middle, 88);
        _time = panel->add<Label>("", 18.f, COLOR_NEW_12)->outline({53, 28, 8, 255}, 2)->pos(middle, 88);
        auto addButton = [&](const ButtonImages& images, std::string_view key, float x) {
            return panel->add<Button>(images, L(key), 18.f)->size(ButtonSize)->pos(x, 40);
        };
        addButton(UIUtil::BLUE, "Sit_quXiao", middle - 70)->onTap({this, &TeamCopyComfirmModule::onClose});
        _ok = addButton(UIUtil::YELLOW, "copyEnterEnter", middle + 70)->onTap({this, &TeamCopyComfirmModule::onOk});
        _ok->grey(own != question.nameList.end() && own->second);

        // _all has to be set before showTime, which divides by it.
        _left = _all = question.leftTime;
        showTime();
        the<SchedulerCaller>().addCaller(Timer, {this, &TeamCopyComfirmModule::countDown}, 0, 1);
    }

    // Names without a row are passed over. The button is only ever greyed here, so a later false
    // for the player takes the tick away but doesn't enable the button again.
    void updatePanel(const std::map<std::string, bool>& agreed) {
        for (const auto& [name, to] : agreed)
            if (auto tick = _ticks.find(name); tick != _ticks.end()) tick->second->picture(to ? On : Off);
        if (auto own = agreed.find(ownName()); own != agreed.end() && own->second) _ok->grey(true);
    }

    // Starting from 10, the calls show 9 down to 1, and the tenth closes the panel instead of
    // showing 0.
    void countDown() {
        if (--_left <= 0) onClose();
        else showTime();
    }
    void showTime() {
        _time->text(std::to_string(_left) + L("DealSure_miao"));
        // The floats keep the fraction that an integer division would drop: 9 of 10 seconds give
        // 90 percent.
        _bar->percent(100.f * float(_left) / float(_all));
    }

    void onOk() { updatePanel({{ownName(), true}}); }

    std::map<std::string, Sprite*> _ticks;
    int _left = 0, _all = 1; // seconds
    ProgressBar* _bar = nullptr;
    Label* _time = nullptr;
    Button* _ok = nullptr;
};

} // namespace
ZK_MODULE(TeamCopyComfirmModule)
} // namespace zk
