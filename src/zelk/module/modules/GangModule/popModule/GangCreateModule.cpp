/*
 * Draws the window in which a player founds a guild and sends the request for it. The money and
 * the token that founding costs are read from GangManager whenever they are needed, so the two
 * condition lines and the check made at the tap follow the same figures. Changes of money or items
 * repaint those lines while the window is open. Founding takes two round trips: the create answer
 * makes the module ask for the guild's info, and the info's arrival closes the window once the
 * player counts as a member.
 */
#include "core/Language.h"
#include "core/Lexicon.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Guild.h"
#include "events/Role.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Bag.h"
#include "state/item/BagManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

// Founds a guild, for money and a token.
class GangCreateModule : public UIModule {
public:
    // A player who already belongs to a guild can't open the window. The info handler below tests
    // the same condition to learn that founding has worked.
    bool checkCanOpen(const Data&) override { return !the<GangManager>().isGangMember(); }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GangCreateModule::onGCCreateGangRsp, isRegister);
        registerCmd(&GangCreateModule::onGCGangInfoRsp, isRegister);
        registerCmd(&GangCreateModule::onGCItemChangeNotify, isRegister);
        // Money and items change by different routes, an event and a server message, and both end
        // in showConditions.
        addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &GangCreateModule::showConditions, isRegister);
        // The guide event runs the same found as the button, so a guided player passes the same
        // checks.
        addEvent(EventName::GUIDE_GANG_CREATE_NEW_GANG, &GangCreateModule::found, isRegister);
        addEvent(EventName::GUIDE_GANG_CLOSE_CREATE_PANEL, &GangCreateModule::closeSelf, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto& gang = the<GangManager>();
        auto* window = NodeUtil::newBgLevel2(
            _root.get(), {.size = {520, 350}, .title = "创建仙盟", .closeFunc = {this, &GangCreateModule::closeSelf}});
        window->add<Label>("创建仙盟条件:", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-226, 96);
        _money = addCondition(window, 58, "icon/item/icon_tongbi.png");
        _token = addCondition(window, 14, GameUtil::getItemIcon(gang.getCreateGangProp().itemId));
        // Writes into _money and _token, so it has to come after both addCondition calls.
        showConditions();
        window->add<Button>(UIUtil::YELLOW, "购买", 18)
            ->size(76, 36)
            ->pos(128, 14)
            ->onTap({this, [] { the<ModuleManager>().openOrTell(ShopData{.mallId = 10028}); }});
        // Opens the place where tokens are got and then closes this window, while the buy button
        // beside it leaves the window open.
        window->add<Button>(UIUtil::YELLOW, "获得", 18)->size(76, 36)->pos(208, 14)->onTap({this, [this] {
                                                                                                the<ModuleManager>()
                                                                                                    .openOrTell(
                                                                                                        "GangToken");
                                                                                                closeSelf();
                                                                                            }});
        window->add<Label>(L("GangListModule_name"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-226, -42);
        _name = window->add<EditBox>(Size{260, 38}, "#common2plist/tongyong_xianshikuang.png")->anchor(.5f, .5f);
        // The name is limited to 7 here; what it may contain is checked in found.
        _name->hint("点击输入")->limit(7)->pos(30, -42);
        window->add<Button>(UIUtil::YELLOW_FLOWER, "创建仙盟")
            ->size(170, 58)
            ->pos(0, -116)
            ->onTap({this, &GangCreateModule::found});
    }

private:
    static bool hasMoney() {
        Price money = the<GangManager>().getCreateGangMoney();
        return the<RoleManager>().getProp(money.currency) >= money.amount;
    }
    static bool hasToken() {
        ItemCount token = the<GangManager>().getCreateGangProp();
        return the<BagManager>().getItemCount(token.itemId) >= token.count;
    }
    static RichText* addCondition(Node* to, float y, const std::string& icon) {
        to->add<Sprite>(icon)->size(40, 40)->pos(-206, y);
        return to->add<RichText>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(-178, y);
    }
    // He may go and get what is missing.
    void showConditions() {
        // The count shown is the amount that founding takes, not what the player holds. With a
        // price of 100 and 250 held the line still says 100, and the green or red ending tells
        // whether it is met.
        auto show = [](RichText* text, std::int64_t count, const std::string& name, bool isMet) {
            text->set("拥有" + std::to_string(count) + name + (isMet ? "#0d773f ( 已达成 )" : "#dd1c1c ( 未达成 )"));
        };
        Price money = the<GangManager>().getCreateGangMoney();
        ItemCount token = the<GangManager>().getCreateGangProp();
        // An item without a config gives an empty name, and the line is still drawn.
        const ItemConfig* item = the<BagManager>().getCfg(token.itemId);
        show(_money, money.amount, GameUtil::getPropName(money.currency), hasMoney());
        show(_token, token.count, item ? item->name : "", hasToken());
    }
    void onGCItemChangeNotify(const GCItemChangeNotify&) { showConditions(); }

    // Checks run from the name to the cost, and the first that fails shows its tip and ends the
    // attempt, so the player sees one reason at a time. The window stays open for another try.
    void found() {
        auto& tips = the<TipsWordManager>();
        std::string name = _name->text(), fault;
        if (name.empty()) return tips.showKey("GangListModule_bangPaiMingZiBuNengWeiKong");
        // A name with an asterisk is refused before the lexicon is asked.
        if (name.find('*') != std::string::npos) return tips.showKey("GangListModule_shuRuHeFa");
        // isLegal gets fault to fill in, and its text is put in front of the message.
        if (!Lexicon::isLegal(name, &fault)) return tips.showWord(fault + L("GangListModule_feifa"));
        // Asked again at the tap, because the button can be tapped even while a condition line is
        // red.
        if (!hasMoney() || !hasToken()) return tips.showWord("条件未达到");
        // The guild starts with a standard notice from the language table, as the window has no
        // field for one.
        request(CGCreateGangReq{name, L("GangCreateModule_notice")});
    }

    // Asks for the guild's info instead of closing at once; onGCGangInfoRsp finishes the job.
    void onGCCreateGangRsp(const GCCreateGangRsp&) { request(CGGangInfoReq{}); }
    void onGCGangInfoRsp(const GCGangInfoRsp&) {
        // Guild info that arrives while the player is still in no guild doesn't mean success, so
        // the window stays.
        if (!the<GangManager>().isGangMember()) return;
        the<TipsWordManager>().showKey("GangListModule_createGangOk");
        closeSelf();
    }

    RichText *_money = nullptr, *_token = nullptr;
    EditBox* _name = nullptr;
};
ZK_MODULE(GangCreateModule)

} // namespace zk
