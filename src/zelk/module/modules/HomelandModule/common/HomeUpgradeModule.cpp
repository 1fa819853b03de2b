/*
 * Shows one window for raising the house, the wall or the spring, with the building picked at
 * load. doLoad points _building at a table entry, and part() and level() then turn that entry into
 * questions to HomelandManager, so no level is stored in the window. updateModule redraws texts,
 * looks and coins from the managers, at load and again after an upgrade answer. A tap goes from
 * onClickUpgradeLogic through a confirmation to upgrade, which sends the request; the new level
 * appears once the answer arrives.
 */
#include "base/Format.h"
#include "base/Numbers.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Homeland.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/HomelandModule/common/HomeParts.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{600, 585};
constexpr float LeftX = -250, RowStep = 30;

// What a building is called where it is raised.
struct Building {
    HomeUpgradeType type;
    std::string_view window, name, level;
};
// The window field holds either title text or the path of a word image, and both are handed to the
// window as they stand. The first entry is also the fallback of buildingOf and the start value of
// _building.
constexpr Building Buildings[] = {{HomeUpgradeType::Build, "升级宅邸", "宅邸", "宅邸等级："},
                                  {HomeUpgradeType::Wall, "word/jiayuan_zi_shengjiweiqiang.png", "围墙", "围墙等级："},
                                  {HomeUpgradeType::Spa, "升级温泉", "温泉", "温泉等级："}};
// Returns a reference into the constant table, so the pointer kept in _building stays valid and is
// not null. An unlisted type gets the house entry.
const Building& buildingOf(HomeUpgradeType type) {
    for (const Building& building : Buildings)
        if (building.type == type) return building;
    return Buildings[0];
}
// The caller treats a part of 0 as nothing missing, so 0 does not get here. A number outside the
// three types reads as the beast garden.
std::string_view missingTip(int part) {
    switch (part) {
    case int(HomeUpgradeType::Build): return "宅邸等级不足";
    case int(HomeUpgradeType::Wall): return "围墙等级不足";
    case int(HomeUpgradeType::Spa): return "温泉等级不足";
    default: return "兽园等级不足";
    }
}

// Raises the house, the wall or the spring by a level.
class HomeUpgradeModule : public UIModule {
protected:
    void build() override {
        _window = _root->add<Window>(WindowSize, Buildings[1].window, WindowType::SecondLevel);
        _window->onClose({this, &HomeUpgradeModule::onClose});
        _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{552, 132})->pos(0, 162);
        constexpr std::string_view Captions[] = {"我的家园：", "", "升级需求：", "升级消耗："};
        // The rows sit at y 207, 177, 147 and 117, evenly about 162, the y of the backing sprite.
        // Row 1 has no caption yet because its text depends on the building, which is known only
        // at load.
        for (int i = 0; i < 4; ++i) {
            float y = 207 - RowStep * float(i);
            _captions[i] = _window->add<Label>(Captions[i], 18, COLOR_NEW_6)->anchor(0, .5f)->pos(LeftX, y);
            _values[i] = _window->add<RichText>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(LeftX + 100, y);
        }
        _title = _window->add<Label>("", 20, COLOR_NEW_6)->pos(0, 74);
        _looks = _window->add<home::LookPager>(Size{540, 168},
                                               Callback<void(int)>{this, &HomeUpgradeModule::onClickPriviewLogic});
        _looks->pos(0, -28);
        _effect = _window->add<RichText>("", 18, COLOR_NEW_5)->wrap(510)->anchor(.5f, .5f)->pos(0, -142);
        _window->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/hunshou_tishengdengji.png")
            ->size(170, 58)
            ->pos(0, -226)
            ->onTap({this, &HomeUpgradeModule::onClickUpgradeLogic});
        _coins = _window->add<home::CoinLine>()->pos(262, -224);
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&HomeUpgradeModule::onGCHomeUpgradeRsp, isRegister);
        registerCmd(&HomeUpgradeModule::onUpdate, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<HomeUpgradeData>();
        // This comes first because part() and level() read _building. toPage has to wait for
        // updateModule, which hands the pager its pages.
        _building = &buildingOf(data.upgradeType);
        updateModule();
        _rise.tell(level());
        _looks->toPage(data.selectIndex);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &HomeUpgradeModule::onClose});
    }

private:
    int part() const { return int(_building->type); }
    int level() const { return the<HomelandManager>().getUpgradeLevel(part()); }

    void updateModule() {
        const auto& homes = the<HomelandManager>();
        bool isTop = homes.isMaxLevel(part());
        _window->setTitle(_building->window);
        _captions[1]->text(_building->level);
        _values[0]->set(homes.getHomeName());
        _values[1]->set("Lv." + std::to_string(level()));
        // At the top level there is nothing left to meet, so isTop overrides the checks in this
        // row and the next.
        _values[2]->set(home::marked(isTop || homes.isEngouhNeedByUpgradeType(part()),
                                     homes.getUpgradeNeedByUpgradeType(part(), level())));
        // The cost is asked for the next level, while need, title and effect take the current one:
        // at level 4 this call gets 5. At the top a fixed text replaces it, as no next level
        // exists.
        _values[3]->set(
            home::marked(isTop || homes.isEngouhCostByUpgradeType(part()),
                         isTop ? "已满级" : homes.getResumeTextByUpgradeType(part(), addClamped(level(), 1))));
        _title->text(homes.getUpgradeTitleByUpgradeType(part(), level()));
        _effect->set("升级效果：" + homes.getUpgradeEffectByUpgradeType(part(), level()));
        std::vector<home::LookPager::Look> looks;
        for (const auto& look : homes.getPriviewCfgByUpgradeType(part()))
            looks.push_back({look.priviewTitle, look.priviewImg});
        _looks->show(looks);
        _coins->set(the<RoleManager>().getProp(RoleProp::homeBi));
    }

    // The message itself is not read. The manager must already hold the new level when this runs,
    // or the old one would be drawn and passed to _rise.
    void onGCHomeUpgradeRsp(const GCHomeUpgradeRsp&) {
        updateModule();
        _rise.tell(level(), _looks, _building->name);
    }
    // An update that carries no homeBi leaves the shown amount as it was.
    void onUpdate(const GCPlayerDataUpdata& update) {
        if (auto held = RoleManager::valueIn(update, RoleProp::homeBi)) _coins->set(*held);
    }

    void onClickPriviewLogic(int number) {
        auto looks = the<HomelandManager>().getPriviewCfgByUpgradeType(part());
        // Pages count from one, so page 3 reads looks[2]. The list comes from the same call that
        // filled the pager, which keeps page and entry in step. With needed at 5 the tip shows at
        // level 4 but not at level 5.
        int needed = looks[std::size_t(number) - 1].level;
        if (needed > level())
            the<TipsWordManager>().showWord(format("该%s形象升至%d级可自动获得", _building->name, needed));
    }

    void onClickUpgradeLogic() {
        const auto& homes = the<HomelandManager>();
        auto& tips = the<TipsWordManager>();
        // The top level is ruled out first, so that no cost is looked up for a level beyond it.
        // Coins are not checked here but in upgrade, after the player has agreed.
        if (homes.isMaxLevel(part())) return tips.showWord(format("当前%s已满级，无法再升级", _building->name));
        if (int missing = homes.getMissingPart(part())) return tips.showWord(missingTip(missing));
        std::string cost = homes.getResumeTextByUpgradeType(part(), addClamped(level(), 1));
        home::ask(AlertType::HOME_UPGRADE_AGAIN_SURE, format("是否花费#0b8109%s#44403d升级%s", cost, _building->name),
                  {this, &HomeUpgradeModule::upgrade}, AlertNoShowTips::NO_TIP_THIS_LOGIN);
    }
    void upgrade() { // what a spring costs is left to the server
        // For the house and the wall, too few coins means that no request is sent and the player
        // gets the tip below instead.
        if (_building->type == HomeUpgradeType::Spa || the<HomelandManager>().isEngouhCostByUpgradeType(part()))
            return request(CGHomeUpgradeReq{_building->type});
        the<TipsWordManager>().showWord("家园币不足");
        home::showWaysTo(RoleProp::homeBi);
    }

    const Building* _building = &Buildings[0];
    // These node pointers are null until build has run. doLoad and the message handlers use them
    // without a check, so build must come first.
    Window* _window = nullptr;
    Label *_captions[4]{}, *_title = nullptr;
    RichText *_values[4]{}, *_effect = nullptr;
    home::LookPager* _looks = nullptr;
    home::CoinLine* _coins = nullptr;
    home::Rise _rise;
};

} // namespace
ZK_MODULE(HomeUpgradeModule)
} // namespace zk
