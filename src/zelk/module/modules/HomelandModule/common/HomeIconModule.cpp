/*
 * Shows a row of icon buttons for the kind of place given at load and carries out the one that is
 * tapped. updateIcons fetches the icons for _type into _icons, which the list's callbacks then
 * read row by row. A tap passes the icon's name to onClickIcon, which goes by name and type
 * together. Meanwhile a scheduled caller renews the remaining bathing time, and the reply to
 * building a spring fetches the icons again. What costs gold goes through pay first.
 */
#include "base/Format.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Homeland.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/HomelandModule/common/HomeParts.h"
#include "module/util/Palette.h"
#include "state/people/HomelandManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {
namespace {

using IconType = HomelandManager::IconType;

constexpr std::string_view Timer = "HomeIconModule.updateTime", Bathe = "泡温泉";
constexpr Size View{400, 100};
constexpr float Cell = 100, Low = -236; // below the hero's feet

// What can be done at the place of the home where the hero stands.
class HomeIconModule : public UIModule {
protected:
    void build() override {
        _list = _root->add<ListView>(View, Cell, ListView::Horizontal)->anchor(0, 0);
        // Icons and names are two parallel lists. Counting the shorter one keeps fill inside both
        // when their lengths differ.
        _list->rows({this, [this] { return int(std::min(_icons.icon.size(), _icons.iconName.size())); }},
                    {this, &HomeIconModule::fill});
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&HomeIconModule::onGCHomeBuildWenRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Has to be set before updateIcons, which asks for the icons of this type.
        _type = IconType(loadData.as<HomeIconData>().iconType);
        updateIcons();
        the<SchedulerCaller>().addCaller(Timer, {this, &HomeIconModule::updateTime}, 0, 1);
    }
    void doUnLoad(const Data& loadData) override {
        // Takes away under the same name what doLoad added, so that updateTime is not called for a
        // module that is no longer loaded.
        the<SchedulerCaller>().removeCaller(Timer);
        UIModule::doUnLoad(loadData);
    }

private:
    void onGCHomeBuildWenRsp(const GCHomeBuildWenRsp&) { updateIcons(); }

    // Few stand in the middle; more can be dragged.
    void updateIcons() {
        _icons = the<HomelandManager>().getConstructIconDataByType(_type);
        int count = int(_icons.icon.size());
        // Up to four cells of 100 are centred in the view of 400 by shifting its left edge: one
        // icon gives -200 + 150 = -50, two give -100, four give -200. From five on the view stays
        // at -200 and can be dragged.
        _list->pos(-200 + (count <= 4 ? 150 - 50 * float(count - 1) : 0), Low)->draggable(count > 4);
        _list->show();
    }

    void fill(ListRow& row) {
        // Rows count from 1, the icon lists from 0.
        std::size_t i = std::size_t(row.index()) - 1;
        const std::string& name = _icons.iconName[i];
        // A row may come back with the button of an earlier fill, so it is emptied and built anew.
        row.removeChildren();
        auto* button = row.add<Button>("image/cm_null.png"); // its name belongs to it
        // The button carries the icon's name because updateTime finds the bathing button by it.
        // Touches are not swallowed, so that a drag of the list can begin on a button.
        button->size(Cell - 6, Cell)->swallow(false)->name(name)->pos(Cell / 2, Cell / 2);
        float middle = button->width() / 2;
        button->add<Sprite>("#main2plist/cm_but_jinengb_normal.png")->size(66, 66)->pos(middle, 67);
        auto* picture = button->add<Sprite>(_icons.icon[i]);
        home::fit(picture, {42, 42});
        picture->pos(middle, 67);
        auto addText = [button, middle](std::string_view text, float y, float size) {
            return button->add<Label>(text, size, Color{255, 246, 200, 255})
                ->outline({60, 36, 20, 255})
                ->pos(middle, y);
        };
        addText(name, 25, 18);
        // Each button gets this label, but it shows on the bathing one alone. updateTime looks it
        // up by the name "time".
        addText(_icons.timeStr, 9, 16)->name("time")->visible(name == Bathe);
        // The lambda keeps its own copy of the name, since the reference points into _icons, which
        // updateIcons replaces.
        button->onTap({this, [this, name] { onClickIcon(name); }});
    }

    void updateTime() {
        for (ListRow* row : _list->loadedRows())
            if (Node* bathing = row->child(Bathe))
                bathing->child<Label>("time")->text(the<HomelandManager>().getSpaRetainTimeStr());
    }

    void onClickIcon(const std::string& name) {
        auto& homes = the<HomelandManager>();
        auto& modules = the<ModuleManager>();
        // The shop opens whatever the type is. Below, name and type must both fit, so "升级" counts
        // at the spring alone, and a pair that is not listed does nothing.
        if (name == "家园商城") return void(modules.open(ShopData{.openPage = ShopManager::HOME_SHOP}));
        if (_type == IconType::Booze && name == "酒宴") modules.open("HomeBoozeMain");
        else if (_type == IconType::Boss && name == "升级兽园") home::openGarden(2);
        else if (_type == IconType::Boss && name == "饲养灵兽") home::openGarden(1);
        else if (_type == IconType::Grass && name == "种植") modules.open("GrassSeedChose");
        else if (_type == IconType::Grass && name == "浇水") homes.waterField();
        else if (_type == IconType::Grass && name == "全体催熟") ripen();
        else if (_type == IconType::Grass && name == "一键收获") homes.harvest();
        else if (_type == IconType::Spa && name == "建造温泉") buildSpring();
        else if (_type == IconType::Spa && name == "升级") modules.open(HomeUpgradeData{HomeUpgradeType::Spa});
        else if (_type == IconType::Spa && name == Bathe) homes.findWaySpaWaterArea();
    }

    void buildSpring() {
        const auto& homes = the<HomelandManager>();
        // The requirements of level 1 are those for building. Without a config for it the tap has
        // no effect.
        const HomeUpgradeConfig* first = homes.getUpgradeCfg(int(HomeUpgradeType::Spa), 1);
        if (!first) return;
        if (homes.getHomeLevel() < first->houseLevel)
            return the<TipsWordManager>().showWord("宅邸等级需要" + std::to_string(first->houseLevel) + "级");
        pay(AlertType::Teams_Apply_TIPS, "建造温泉需消耗#0b8109%d#44403d元宝，确定建造？", first->cost.amount,
            [] { the<HomelandManager>().buildSpa(); });
    }

    void ripen() {
        const auto& homes = the<HomelandManager>();
        // A price of 0 is taken to mean that nothing is growing, and leads to the tip below
        // instead of a question.
        if (std::int64_t price = homes.getRipenCost())
            return pay("RIPEN_FIELD", "催熟全部作物需消耗#0b8109%d#44403d元宝，确定催熟？", price,
                       [] { the<HomelandManager>().ripenField(); });
        the<TipsWordManager>().showWord("灵田中没有生长中的作物");
    }

    // Asks, and looks whether he has the gold. He may walk on meanwhile, and these buttons be gone when he answers.
    static void pay(std::string_view alertType, std::string_view question, std::int64_t price, void (*then)()) {
        // Runs on a yes to the question, and calls then if the gold check answers YES as well.
        // Both callbacks are bound to HomelandManager and hold just the price and a plain function
        // pointer, so they need nothing of this module. For the same reason the lambdas passed as
        // then cannot capture anything.
        auto check = [price, then] {
            GameUtil::checkGoldEnough(
                {.needGoldCount = price, .finishHandler = {&the<HomelandManager>(), [then](AlertMode canPay) {
                                                               if (canPay == AlertMode::YES) then();
                                                           }}});
        };
        // The price is written into the text here: 200 turns "#0b8109%d#44403d" into
        // "#0b8109200#44403d", which colours the number apart from the words after it.
        home::ask(alertType, format(question, price), {&the<HomelandManager>(), check},
                  AlertNoShowTips::NO_TIP_THIS_LOGIN);
    }

    IconType _type = IconType::Spa;
    HomelandManager::Icons _icons;
    ListView* _list = nullptr;
};

} // namespace
ZK_MODULE(HomeIconModule)
} // namespace zk
