/*
 * Lets the player rename, upgrade, open or close the home, switch its guard and choose its looks.
 * Looks are first tried out: a tap changes _selected, and saving sends the slots that differ from
 * what is worn. The other buttons send a request or open another window at once. The window shows
 * a new state when the server's message comes in, and messages about looks also reset _selected to
 * what is worn. The rows of the list and the slots of _selected follow the same set type, counted
 * from 1.
 */
#include "base/Format.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Homeland.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/HomelandModule/common/HomeParts.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>
#include <array>

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{600, 585}, View{540, 284}, Row{530, 160};
constexpr std::string_view Timer = "HomeSetModule.updateTime";
constexpr float LeftX = -262, ValueX = LeftX + 96, RowStep = 32, FirstY = 206;

// Names, closes and adorns the player's home.
class HomeSetModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(WindowSize, "word/shezhi_zi_shezhi.png", WindowType::SecondLevel);
        window->onClose({this, &HomeSetModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{552, 160})->pos(0, 148);
        constexpr std::string_view Captions[] = {"我的家园:", "宅邸等级:", "闭关潜修:", "护院神兽:"};
        for (int i = 0; i < 4; ++i) {
            // Lines lie 32 apart from 206 down, so the fourth is at 110. The order of the captions
            // fixes what each index of _values means in updateContents.
            float y = FirstY - RowStep * float(i);
            window->add<Label>(Captions[i], 18, COLOR_NEW_6)->anchor(0, .5f)->pos(LeftX, y);
            _values[i] = window->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(ValueX, y);
        }
        // Makes a button without a position. updateContents places it, since that depends on the
        // width of the text before it.
        auto button = [&](std::string_view label, Callback<void(Button*)> onTap) {
            return window->add<Button>(UIUtil::YELLOW, label, 18)
                ->size(92, 32)
                ->anchor(0, .5f)
                ->onTap(std::move(onTap));
        };
        _rename = button("改名", {this, [] { the<ModuleManager>().open("BuilderChangeName"); }});
        _upgrade = button("升级", {this, [] { the<ModuleManager>().open(HomeUpgradeData{}); }});
        _open = button("暂停潜修", {this, &HomeSetModule::onClickOverCloseHome});
        _close = button("闭关潜修", {this, &HomeSetModule::onClickCloseHome});
        _defence = button("", {this, &HomeSetModule::onClickOpenDefense});
        window->add<Label>("(潜修期间任何玩家均无法进入你的家园 )", 16, COLOR_Q_2)->anchor(0, .5f)->pos(LeftX, 82);
        _list = window->add<ListView>(View, Row.height);
        _list->anchor(.5f, .5f)->pos(0, -78);
        _list->rows({this, [this] { return int(_rows.size()); }}, {this, &HomeSetModule::fill});
        window->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/jiayuan_zi_baocunxingxiang.png")
            ->size(160, 50)
            ->pos(0, -252)
            ->onTap({this, &HomeSetModule::onSaveOptionLogic});
        _coins = window->add<home::CoinLine>()->pos(262, -240);
        // Fills _selected before updateModule first draws the rows, which mark their chosen look
        // by it.
        takeWorn();
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&HomeSetModule::onGCHomeCloseRsp, isRegister);
        registerCmd(&HomeSetModule::onGCHomeReNameRsp, isRegister);
        // Three different messages share one handler, as each can change what is worn or owned.
        registerCmd(&HomeSetModule::onLooks<GCHomeUpDogStateNotify>, isRegister);
        registerCmd(&HomeSetModule::onLooks<GCHomeImageNotify>, isRegister);
        registerCmd(&HomeSetModule::onLooks<GCHomeUpgradeRsp>, isRegister);
        registerCmd(&HomeSetModule::onGCItemChangeNotify, isRegister);
        registerCmd(&HomeSetModule::onUpdate, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        updateModule();
        // Renews just the line with the remaining time. doUnLoad removes the caller under the same
        // name.
        the<SchedulerCaller>().addCaller(Timer, {this, &HomeSetModule::showClosing}, 0, 1);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &HomeSetModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(Timer);
        UIModule::doUnLoad(loadData);
    }

private:
    static HomelandManager& homes() { return the<HomelandManager>(); }
    static HomeState state() { return homes().getHomeData().state; }

    // Overwrites the whole selection, so choices that were not saved are lost. Set types count
    // from 1, hence the - 1 for the slot.
    void takeWorn() {
        for (int setType = 1; setType <= int(_selected.size()); ++setType)
            _selected[std::size_t(setType) - 1] = homes().getSkinWorn(setType);
    }

    void updateModule() {
        // Has to come before the refresh, because the row count and fill both read _rows.
        _rows = homes().getOptionPriviewCfg();
        updateContents();
        _list->refresh();
        _coins->set(the<RoleManager>().getProp(RoleProp::homeBi));
    }

    // Each button stands behind the value that it is about.
    void updateContents() {
        const HomeData& home = homes().getHomeData();
        _values[0]->text(homes().getHomeName());
        _values[1]->text("Lv." + std::to_string(homes().getHomeLevel()));
        _values[3]->text(homes().getHomeSeeDoorDogName());
        // Writes the text of _values[2]. It must run before place, which measures the width of
        // that label.
        showClosing();
        auto place = [this](Button* button, int line, float gap) {
            button->pos(_values[line]->x() + _values[line]->width() + gap, _values[line]->y());
        };
        place(_rename, 0, 20);
        place(_upgrade, 1, 50);
        place(_open, 2, 50);
        place(_close, 2, 150);
        place(_defence, 3, 50);
        // The button names the action and not the present state: in state 1 it offers to switch
        // the defence on. It is hidden while the home has no guard.
        _defence->text(home.seeDoorDogState == 1 ? "开启防御" : "关闭防御")
            ->labelSize(18)
            ->visible(home.seeDoorDogKey > 0);
        // Greys the button of the state that the home is already in. The handlers check the state
        // again and answer with a tip.
        _open->grey(state() == HomeState::Open, true);
        _close->grey(state() == HomeState::Close, true);
    }
    void showClosing() {
        _values[2]->text("剩余:" + homes().getCloseHomeRetainTimeStr() +
                         (state() == HomeState::Open ? "(已开放)" : "(已闭关)"));
    }

    // ---- closing and defence

    void onClickCloseHome() {
        // Looked at before the state, so without time left the player is offered the shop even if
        // the home is already closed.
        if (homes().getCloseHomeRetainTime() == 0)
            return home::ask(AlertType::Teams_Apply_TIPS, "当前没有闭关可用时间，是否前往家园商店购买增加闭关时间道具",
                             {this, [] { the<ModuleManager>().open(ShopData{.openPage = ShopManager::HOME_SHOP}); }});
        if (state() == HomeState::Close) return the<TipsWordManager>().showWord("家园已是闭关状态");
        // Nothing is redrawn here. onGCHomeCloseRsp does that when the answer arrives.
        request(CGHomeCloseReq{HomeState::Close});
    }
    void onClickOverCloseHome() {
        if (state() == HomeState::Open) return the<TipsWordManager>().showWord("家园已是开放状态");
        request(CGHomeCloseReq{HomeState::Open});
    }
    // From state 2 it asks for 1, from any other for 2. The label changes later, when the guard's
    // state message reaches onLooks.
    void onClickOpenDefense() { request(CGHomeSetDogReq{homes().getHomeData().seeDoorDogState == 2 ? 1 : 2}); }

    // ---- looks

    void fill(ListRow& row) {
        // Children are made once per row and found by name afterwards. A reused row thus keeps its
        // pager, together with the page it was on.
        if (row.isNew()) {
            row.add<Label>("", 18, COLOR_NEW_6)->name("title")->anchor(0, .5f)->pos(12, Row.height - 14);
            // The callback asks the row for its index at the time of the tap, because a reused row
            // may by then show another set. The pager is a child of the row, which is why it can
            // hold a reference to it.
            row.add<home::LookPager>(
                   Size{Row.width - 10, 126},
                   Callback<void(int)>{this, [this, &row](int look) { onClickPriviewBtn(row.index(), look); }})
                ->name("looks")
                ->pos(Row.width / 2, 66);
        }
        const HomelandManager::SkinRow& shown = _rows[std::size_t(row.index()) - 1];
        row.child<Label>("title")->text(shown.title);
        std::vector<home::LookPager::Look> looks;
        for (int skin : shown.listData) {
            const HomeSkinConfig* look = homes().getSkinCfg(skin);
            if (!look) continue;
            // The colour code follows the name, so it tints just the mark for a look that is not
            // active yet.
            std::string name = look->name + (homes().isActiveSkinBySkinId(skin) ? "" : "#ff5a46(未激活)");
            // The title stays empty, which leaves the picture more room, and the name goes into
            // the note. The chosen mark follows _selected and so also shows a choice that is not
            // saved.
            looks.push_back({"", look->mapImg, name, _selected[std::size_t(row.index()) - 1] == skin});
        }
        row.child<home::LookPager>("looks")->show(looks);
    }

    void onClickPriviewBtn(int setType, int number) {
        const std::vector<int>& looks = _rows[std::size_t(setType) - 1].listData;
        int skin = looks[std::size_t(number) - 1];
        const HomeSkinConfig* look = homes().getSkinCfg(skin);
        if (!look) return;
        // An active look is merely selected and redrawn. The server learns of it in
        // onSaveOptionLogic.
        if (homes().isActiveSkinBySkinId(skin)) {
            _selected[std::size_t(setType) - 1] = skin;
            return void(_list->refresh());
        }
        // A look without a shop entry cannot be bought, so the tip names the level that brings it.
        if (!look->shopId)
            return the<TipsWordManager>().showWord(
                format("该%s形象升至%d级可自动获得", setType == 1 ? "宅邸" : "围墙", look->level));
        Price cost = homes().getBuySkinCostBySkinId(skin);
        // A yes buys one piece but does not select the look; the player taps it again once it is
        // active. The lambda copies the shop id, so it does not depend on the config pointer.
        home::ask(AlertType::Teams_Apply_TIPS,
                  format("该形象未激活，是否花费#0b8109%d#44403d%s进行购买?", cost.amount,
                         GameUtil::getPropName(cost.currency)),
                  {this, [goods = look->shopId] { the<ShopManager>().buyNorMalShop(goods, 1); }});
    }

    void onSaveOptionLogic() {
        CGHomeChangeSkinReq changes;
        for (int setType = 1; setType <= int(_selected.size()); ++setType) {
            int skin = _selected[std::size_t(setType) - 1];
            const HomeSkinConfig* look = homes().getSkinCfg(skin);
            // Passes over slots whose look has no config and those that already match what is
            // worn, so the request holds real changes.
            if (!look || skin == homes().getSkinWorn(setType)) continue;
            bool isDog = setType == HomelandManager::SeeDoorDog;
            // The kind that is sent is not always the set type. The guard goes as 4, a look with a
            // level keeps its set type, and one with level 0 goes as 3: in set 2, level 5 sends
            // {2, skin} and level 0 sends {3, skin}.
            changes.setMap.push_back({isDog ? 4 : look->level ? setType : 3, skin});
        }
        // An empty request is not sent; the player gets a tip instead.
        if (changes.setMap.empty()) the<TipsWordManager>().showWord("没有更改，不需要保存");
        else request(changes);
    }

    // ---- what the server tells

    template <class Message> void onLooks(const Message&) {
        // Has to precede updateModule, whose rows take their chosen mark from _selected.
        takeWorn();
        updateModule();
    }
    void onGCHomeCloseRsp(const GCHomeCloseRsp&) { updateModule(); }
    // A new name has another width, so the texts are set and the buttons placed again. The looks
    // are not touched.
    void onGCHomeReNameRsp(const GCHomeReNameRsp&) { updateContents(); }
    void onGCItemChangeNotify(const GCItemChangeNotify&) { _list->refresh(); } // a bought look has come
    void onUpdate(const GCPlayerDataUpdata& update) {
        // An update without home coins yields no value, and the shown balance then stays.
        if (auto held = RoleManager::valueIn(update, RoleProp::homeBi)) _coins->set(*held);
    }

    std::vector<HomelandManager::SkinRow> _rows;
    std::array<int, 3> _selected{}; // looks by their setType
    Label* _values[4]{};
    Button *_rename = nullptr, *_upgrade = nullptr, *_open = nullptr, *_close = nullptr, *_defence = nullptr;
    ListView* _list = nullptr;
    home::CoinLine* _coins = nullptr;
};

} // namespace
ZK_MODULE(HomeSetModule)
} // namespace zk
