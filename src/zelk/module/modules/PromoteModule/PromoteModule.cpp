/*
 * Builds a tabbed screen that sets the player's combat power beside the power recommended for his
 * level and gives advice below. Loading makes the frame and the node that holds the pages, then
 * the header with both powers and a grade. A touched tab reaches onTouchTab, which picks the page
 * class by name and passes the tab number on as a PromoteType. Unloading disposes of the frame and
 * pages and takes back the scene event sent on loading.
 */
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "events/World.h"
#include "loaddata/Promote.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/window/BgPage.h"
#include "module/util/Palette.h"
#include "state/player/PromoteManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr int Tabs = 5, TargetLevel = 49, OpenSound = 2001, CloseSound = 2002;
constexpr Point Header{-54, 236}, Place{-54, -45};

// How far the player is with what others of his level have.
char gradeOf(double power, double recommended) {
    // Read from the top, so the limits must fall. A share has to lie above a limit, not on it:
    // 4500 of 5000 is .9, which misses 'a' and gives 'b', and exact equality of both powers gives
    // 'a'.
    constexpr std::pair<double, char> Grades[] = {{1, 's'}, {.9, 'a'}, {.8, 'b'}, {.7, 'c'}, {.5, 'd'}};
    // These are doubles, so a recommended power of 0 doesn't trap: any positive power then gives
    // infinity and the grade 's'.
    double share = power / recommended; // nothing is more than a grade when both are 0
    for (auto [above, grade] : Grades)
        if (share > above) return grade;
    return 'e';
}

} // namespace

// Tells the player how strong he is among others of his level, and where he can grow.
class PromoteModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        std::vector<BgTab> tabs;
        // Tabs count from 1 because the same number ends the picture's name and the text key, and
        // later becomes the PromoteType.
        for (int tab = 1; tab <= Tabs; ++tab) {
            std::string number = std::to_string(tab);
            tabs.push_back({.iconNormal = "image/woyaobianqiang_yeqian" + number + ".png",
                            .wordNormal = L("promote_tab_tag_" + number)});
        }
        _frame = new BgPage(_root.get());
        // Made before the frame is loaded, since onTouchTab puts its page in here.
        _place = new Node;
        // A page number outside 1 to 5 falls back to the first tab, so 0 and 6 both open tab 1.
        int first = loadData.as<PromoteData>().openPage;
        _frame->load({.title = "word/woyaobianqiang_zi_woyaobianqiang.png",
                      .closeFunc = {this, &PromoteModule::onClose},
                      .tabList = tabs,
                      .onTouchTab = {this, &PromoteModule::onTouchTab},
                      .selectIndex = first >= 1 && first <= Tabs ? first : 1});
        _root->addChild(_place.get());
        _place->pos(Place);
        addHeader();
        updateMoney(_root.get());
        the<AudioManager>().playAudio(OpenSound);
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PromoteModule::onClose});
    }

    void doUnLoad(const Data& loadData) override {
        _frame->dispose();
        _frame = nullptr;
        _pages.dispose();
        the<AudioManager>().playAudio(CloseSound);
        // Answers the true sent in doLoad; without it the listeners would never hear that the
        // screen is gone.
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        UIModule::doUnLoad(loadData);
    }

private:
    void onTouchTab(int tab) {
        // Tabs 2 to 4 share one page class and differ only in the type it is given.
        std::string_view page = tab == 1 ? "ToBeStrongerPage" : tab == Tabs ? "ToGetItemPage" : "ToGetExpPage";
        _pages.show(page, _place.get(), Data(PromoteType(tab)));
    }

    void addHeader() {
        auto& role = the<RoleManager>();
        int level = role.getLevel();
        std::int64_t power = role.getProp(RoleProp::power), recommended = the<PromoteManager>().getRecomPower(level);
        auto* strip = _root->add<Node>()->pos(Header);
        strip->add<Sprite>("image/woyaobianqiang_dia.png");
        // The number starts 4 behind the caption, however long the translation is: a caption 100
        // wide at -344 puts it at -240.
        auto addPower = [strip](std::string_view caption, std::int64_t value, float x) {
            auto* label = strip->add<Label>(caption, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(x, 0);
            GameUtil::numToPic(strip->add<Node>()->anchor(0, .5f)->pos(x + label->width() + 4, 0), value,
                               NumCol::ZHUJIEMIANVIP);
        };
        addPower(L("promote_wodezhanli"), power, -344);
        if (level >= TargetLevel)
            strip->add<Button>("#main2plist/cm_but_mubiao_normal.png")
                ->size(44, 44)
                ->pos(-106, 0)
                ->onTap({this, [] { the<ModuleManager>().openOrTell("Announce"); }});
        addPower(L("promote_tuijianzhanli", level), recommended, -74);
        strip->add<Sprite>("word/woyaobianqiang_zi_pingfen.png")->pos(262, 0);
        // The grade's letter is part of the picture's name, so each letter gradeOf can return
        // needs its own picture.
        strip
            ->add<Sprite>(
                format("word/woyaobianqiang_zi_%s.png", std::string(1, gradeOf(double(power), double(recommended)))))
            ->pos(312, 0);
    }

    Ref<BgPage> _frame;
    Ref<Node> _place;
};
ZK_MODULE(PromoteModule)

} // namespace zk
