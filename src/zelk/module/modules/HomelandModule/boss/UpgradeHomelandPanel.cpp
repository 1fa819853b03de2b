/*
 * Shows the level of the beast garden, what the next one demands and costs, and a preview of two
 * neighbouring beasts that can be paged through. The texts come from updatePage and the preview
 * from updateBeastPriviewUI, which depends on _chosen. upgradeSucceed sets _chosen from the garden
 * level and runs both; the arrows move it and redraw the preview alone. An upgrade is checked and
 * confirmed in onClickUpgrade, and the page follows when the server's answer arrives.
 */
#include "base/Format.h"
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/HomelandModule/boss/Beast.h"
#include "module/modules/HomelandModule/common/HomeParts.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Preview{522, 190};
constexpr float LeftX = -250, RowStep = 30, SlotX = 112, GroundY = -58, NameY = 76;

// Enlarges the beast garden, which lets the beast grow further.
class UpgradeHomelandPanel : public BasePage {
public:
    explicit UpgradeHomelandPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{522, 132})->pos(0, 168);
        // The order fixes what each entry of _values means in updatePage: name, level, demand,
        // cost.
        constexpr std::string_view Captions[] = {"upgradehome_myhome", "upgradehome_homelevel",
                                                 "upgradehome_upgradedemand", "upgradehome_upgradecost"};
        for (int i = 0; i < 4; ++i) {
            // The rows stand at 213, 183, 153 and 123. Each value starts 4 behind its own caption,
            // whose width depends on the language text.
            float y = 213 - RowStep * float(i);
            auto* caption = _root->add<Label>(L(Captions[i]), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(LeftX, y);
            _values[i] = _root->add<RichText>("", 20, COLOR_NEW_5)->anchor(0, .5f);
            _values[i]->pos(LeftX + caption->width() + 4, y);
        }
        _title = _root->add<Label>("", 20, COLOR_NEW_6)->pos(0, 82);
        _root->add<Sprite9>("image/duanzao_ditu.png", Preview)->pos(0, -28);
        _root->add<Sprite9>("#common2plist/jiaose_wenzidi.png", Size{2, 160})->pos(0, -28);
        for (int i = 0; i < 2; ++i) {
            Slot& slot = _slots[i];
            slot.place = _root->add<Node>()->pos(i ? SlotX : -SlotX, -28);
            slot.place->add<Sprite>("image/jiayuan_di.png")->scale(.38f)->pos(0, GroundY);
            slot.figure = ZelkUtil::playStateMovie({.movieName = home::Beast().movie,
                                                    .parent = slot.place,
                                                    .y = GroundY,
                                                    .direction = ObjDirection::SOUTH_WEST,
                                                    .scaleX = .5f,
                                                    .scaleY = .5f});
            slot.name = slot.place->add<RichText>("未知灵兽", 18, COLOR_NEW_12)->outline({20, 30, 38, 255});
            slot.name->anchor(.5f, .5f)->pos(0, NameY);
            // The negative scale mirrors the same picture to make the left arrow. It steps by -1,
            // the right one by 1.
            _arrows[i] = _root->add<Button>("image/benyuan_jiantou_normal.png")->scale(i ? .7f : -.7f, .7f);
            _arrows[i]->pos(i ? 236 : -236, -28)->onTap({this, [this, i] { onClickPage(i ? 1 : -1); }});
        }
        _effect = _root->add<Label>("", 18, COLOR_NEW_5)->pos(0, -144);
        _root->add<Button>(UIUtil::GREEN)
            ->face("word/hunshou_tishengdengji.png")
            ->size(150, 56)
            ->pos(0, -222)
            ->onTap({this, &UpgradeHomelandPanel::onClickUpgrade});
        _coins = _root->add<home::CoinLine>()->pos(252, -218);
    }
    void dispose() override {
        // The figures are ended before the base class disposes of the page that holds their
        // places.
        for (Slot& slot : _slots)
            if (auto figure = std::exchange(slot.figure, {})) figure->dispose();
        BasePage::dispose();
    }
    void onChosen(const Data&) override {
        // _chosen is 0 until the page has been chosen once, and then the best beast is looked up.
        // Later visits refresh the texts and keep the beast the player had paged to.
        if (_chosen) updatePage();
        else upgradeSucceed();
        _rise.tell(level());
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&UpgradeHomelandPanel::onGCHomeUpBossRsp, isRegister);
        registerCmd(&UpgradeHomelandPanel::onUpdate, isRegister);
    }

private:
    static HomelandManager& homes() { return the<HomelandManager>(); }
    static int level() { return homes().getHomeBossGardenLevel(); }
    // Null when no config exists for the following level; the page and the button treat that as
    // the highest level.
    static const HomeUpgradeConfig* next() { return homes().getUpgradeCfg(HomeGarden, addClamped(level(), 1)); }

    void onGCHomeUpBossRsp(const GCHomeUpBossRsp&) {
        // FeedBeastPanel listens to this message for feeding as well. Its arrival moves the
        // preview back to the best beast the garden allows, even if the player had paged away.
        upgradeSucceed();
        _rise.tell(level(), _slots[0].place, "兽园");
    }
    void onUpdate(const GCPlayerDataUpdata& update) {
        // Messages without homeBi leave the coin line as it is.
        if (auto held = RoleManager::valueIn(update, RoleProp::homeBi)) _coins->set(*held);
    }

    // The beast is shown as it is at the best level that the garden allows.
    void upgradeSucceed() {
        auto beasts = homes().getHomeBossRipenCfg();
        // Stays 1 if no beast is within the garden's level. Otherwise the last match wins, which
        // is the best one if the list rises by level: with beasts of level 1, 2 and 3 and a garden
        // at 2, _chosen becomes 2.
        _chosen = 1;
        for (std::size_t i = 0; i < beasts.size(); ++i)
            if (beasts[i]->bossLevel <= level()) _chosen = int(i) + 1;
        updatePage();
        updateBeastPriviewUI();
    }

    void updatePage() {
        const HomeUpgradeConfig* after = next();
        _values[0]->set(homes().getHomeName());
        _values[1]->set(level() ? L("upgradehome_level", level()) : L("feedbeast_not_active"));
        // Level 0 has its own text in each row, so the marks for met or unmet demands apply from
        // level 1 on. At the highest level after is null and !after is tested first, which counts
        // the demand as met.
        _values[2]->set(!level() ? L("upgradehome_upgrade_need")
                                 : home::marked(!after || homes().getHomeLevel() >= after->houseLevel,
                                                homes().getUpgradeNeedByUpgradeType(HomeGarden, level())));
        _values[3]->set(!level() ? "无"
                        : !after ? home::marked(true, L("feedbeast_max_level"))
                                 : home::marked(the<RoleManager>().getProp(RoleProp::homeBi) >= after->cost.amount,
                                                L("upgradehome_cost", after->cost.amount,
                                                  GameUtil::getPropName(after->cost.currency))));
        _title->text(level() ? homes().getUpgradeTitleByUpgradeType(HomeGarden, level()) : "");
        // Empty at level 0 and at the highest level, where there is no next effect to announce.
        _effect->text(level() && after ? "升级效果：" + after->effect : "");
        _coins->set(the<RoleManager>().getProp(RoleProp::homeBi));
    }

    void updateBeastPriviewUI() {
        auto beasts = homes().getHomeBossRipenCfg();
        // The pair starts at _chosen, or one earlier at the end of the list. Of five beasts, 2
        // shows 2 and 3, while 5 shows 4 and 5. With a single beast the pair is 0 and 1, so the
        // left place is hidden; with an empty list both are.
        int first = _chosen < int(beasts.size()) ? _chosen : _chosen - 1;
        for (int i = 0; i < 2; ++i) {
            int number = first + i;
            bool isThere = number >= 1 && number <= int(beasts.size());
            _slots[i].place->visible(isThere);
            if (!isThere) continue;
            const HomeBossRipenConfig& beast = *beasts[std::size_t(number) - 1];
            home::Beast shown = home::Beast::of(beast.monsterId);
            _slots[i].figure->setMovieName(shown.movie, ObjAction::STAND, ObjDirection::SOUTH_WEST);
            // The room from the ground to just below the name is 76 - 12 + 58 = 122. A beast 488
            // tall gets .25 to fit it; one of 200 would fit at .61 but is held to .5.
            _slots[i].figure->getContainer()->scale(std::min(.5f, shown.scaleFor(NameY - 12 - GroundY)));
            _slots[i].name->set(beast.name + (level() < beast.bossLevel ? "#ff5a46(未激活)" : ""));
        }
        _arrows[0]->visible(_chosen > 1);
        // With five beasts the right arrow goes at 4, since 4 and 5 are both in view by then.
        _arrows[1]->visible(_chosen <= 1 || _chosen < int(beasts.size()) - 1);
    }
    void onClickPage(int dir) {
        // The inner max keeps the upper bound at 1 for an empty list, because std::clamp requires
        // that it is not below the lower one.
        _chosen = std::clamp(_chosen + dir, 1, std::max(1, int(homes().getHomeBossRipenCfg().size())));
        updateBeastPriviewUI();
    }

    void onClickUpgrade() {
        auto& tips = the<TipsWordManager>();
        // Read once for all the checks below. It may be null, so the test for the highest level
        // has to stay ahead of those that use its cost and houseLevel.
        const HomeUpgradeConfig* after = next();
        if (level() <= 0) return tips.showKey("upgradehome_cant_upgrade"); // it comes with the house
        if (!after) return tips.showKey("feedbeast_max_level");
        if (homes().getHomeLevel() < after->houseLevel) return tips.showKey("upgradehome_unreach_upgrade_need");
        if (the<RoleManager>().getProp(after->cost.currency) < after->cost.amount) {
            tips.showKey("upgradehome_cost_not_enough");
            // Besides the tip, the missing currency is handed on to showWaysTo, and no question is
            // asked.
            return home::showWaysTo(after->cost.currency);
        }
        the<AlertManager>().showAlert({.alertType = "UPGRADE_BOSSHOMELAND",
                                       .content = L("upgradehome_cost_confirm", after->cost.amount),
                                       .finishHandler = {this,
                                                         [this](AlertMode answer) {
                                                             // YES sends the request; the level on the page
                                                             // changes when onGCHomeUpBossRsp is called.
                                                             if (answer == AlertMode::YES)
                                                                 request(CGHomeUpBossReq{HomeBossUpgrade::Garden});
                                                         }},
                                       .size = {450, 235}});
    }

    // One half of the preview. updateBeastPriviewUI hides or shows place as a whole, and dispose
    // has to end figure.
    struct Slot {
        Node* place = nullptr;
        Ref<MoviePlayer> figure;
        RichText* name = nullptr;
    } _slots[2];
    Button* _arrows[2];
    RichText* _values[4];
    Label *_title, *_effect;
    home::CoinLine* _coins;
    // Used as a place in the list of getHomeBossRipenCfg, counted from 1; 0 means that the page
    // has not been chosen yet.
    int _chosen = 0; // level of the beast
    home::Rise _rise;
};

} // namespace
ZK_PAGE(UpgradeHomelandPanel)
} // namespace zk
