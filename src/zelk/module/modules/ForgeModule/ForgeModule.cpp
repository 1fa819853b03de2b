/*
 * Gathers the ways of bettering equipment as tabs of one TabScreen and supplies what that base
 * asks for: the page to open, the red dots, and whether the present page may be left. The page
 * number is also the ForgeManager type, so ForgeManager learns the chosen page and is asked for
 * its red state by the same number. Leaving the page for washing takes two passes through
 * mayLeave, joined by _leaves.
 */
#include "core/AlertMode.h"
#include "events/Forge.h"
#include "loaddata/Forge.h"
#include "module/common/window/TabScreen.h"
#include "state/item/ForgeManager.h"

namespace zk {

// Where equipment is made better, a page for each way.
class ForgeModule : public TabScreen {
public:
    ForgeModule();

protected:
    int askedPage(const Data& loadData) const override;
    void beforePage(const Page& page) override;
    bool isRed(const Page& page) override;
    bool mayLeave(int to) override;
    void registerAll(bool isRegister) override;
    void doUnLoad(const Data& loadData) override;

private:
    void checkRedWidget(int page);

    bool _leaves = false; // the page for washing has agreed
};

ZK_MODULE(ForgeModule)

namespace {

using Forge = ForgeManager;
// Each row gives the number, the panel's name, the function that opens it, and then the pictures
// and words of its tab. The number must stay a ForgeManager type, because beforePage and isRed
// hand it on unchanged.
const TabScreen::Page Pages[] = {
    {Forge::type_intensify,
     "IntensifyPanel",
     Forge::openFunction(Forge::type_intensify),
     {"image/duanzao_hechengtuhuei.png", "image/duanzao_hechengtuliang.png"},
     {"word/duanzao_zi_qianghuahuei.png", "word/duanzao_zi_qianghualiang.png"}},
    {Forge::type_gemmounting,
     "GemMountingPanel",
     Forge::openFunction(Forge::type_gemmounting),
     {"image/xiangqian1.png", "image/xiangqian2.png"},
     {"word/xiangqian_zi_xiangqianhui.png", "word/xiangqian_zi_xiangqianliang.png"}},
    {Forge::type_equipSuit,
     "SuitPanel",
     Forge::openFunction(Forge::type_equipSuit),
     {"image/taozhuang1.png", "image/taozhuang2.png"},
     {"word/taozhuang_zi_taozhuang.png", "word/taozhuang_zi_taozhuang1.png"}},
    {Forge::type_advance,
     "AdvancedPanel",
     Forge::openFunction(Forge::type_advance),
     {"image/jingjietubiao.png", "image/jingjietubiao2.png"},
     {"word/jinjie_zi_jinjiei2.png", "word/jinjie_zi_jinjiei1.png"}},
    {Forge::type_wash, "WashPanel", Forge::openFunction(Forge::type_wash), {"image/duanzao_xilian.png"}, {"洗练"}},
    {Forge::type_smelt, "SmeltPanel", Forge::openFunction(Forge::type_smelt), {"image/duanzao_ronglian.png"}, {"熔炼"}},
    {Forge::type_enchant,
     "EnchantPanel",
     Forge::openFunction(Forge::type_enchant),
     {"image/duanzao_mohua.png"},
     {"魔化"}},
    {Forge::type_equipRefine,
     "RefinePanel",
     Forge::openFunction(Forge::type_equipRefine),
     {"image/duanzao_jinglian.png"},
     {"精炼"}},
    {Forge::type_equiplevel,
     "EquipLevelPanel",
     Forge::openFunction(Forge::type_equiplevel),
     {"image/duanzao_shengji.png"},
     {"升级"}},
};

} // namespace

ForgeModule::ForgeModule() : TabScreen("word/duanzao_zi_duanzao.png", Pages, EventName::FORGE_MODULE_SELECT_PAGE) {}

void ForgeModule::registerAll(bool isRegister) {
    TabScreen::registerAll(isRegister);
    addEvent(EventName::FORGE_MODULE_CHECK_RED_WIDGET, &ForgeModule::checkRedWidget, isRegister);
}

int ForgeModule::askedPage(const Data& loadData) const { return loadData.as<ForgeData>().openPage; }
void ForgeModule::beforePage(const Page& page) { the<ForgeManager>().setSelectedIndex(page.number); }
bool ForgeModule::isRed(const Page& page) { return !the<ForgeManager>().getRedRedState(page.number).empty(); }

// What washing has brought would be lost, so that page asks first.
bool ForgeModule::mayLeave(int to) {
    // The exchange is reached only while washing is selected, and it clears the flag, so one
    // agreement serves for one leaving. Without it, select(to) in goOn would ask again instead of
    // changing the page.
    if (getSelected() != Forge::type_wash || std::exchange(_leaves, false)) return true;
    auto goOn = [this, to](AlertMode answer) {
        if (answer != AlertMode::YES) return;
        _leaves = true;
        select(to);
    };
    // The answer may come later through goOn, so this attempt is refused in any case; a YES starts
    // a new one.
    the<EventManager>().dispatchEvent(EventName::LEFT_WASH_EQUIP_EVENT, LeaveWashEvent{{this, goOn}});
    return false;
}

void ForgeModule::doUnLoad(const Data& loadData) {
    TabScreen::doUnLoad(loadData);
    // ForgeManager outlives this screen, so its index is put back and doesn't keep the last page.
    the<ForgeManager>().setSelectedIndex(ForgeManager::type_intensify);
}

void ForgeModule::checkRedWidget(int page) {
    // The tab's dot is renewed for whichever page was named, but the second event goes out only if
    // that page is the selected one.
    updateRed(page);
    if (page != getSelected()) return;
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_UPDATE_RED_POINT_VISIBLE, page);
}

} // namespace zk
