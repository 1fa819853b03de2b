#include "module/modules/RoleModule/WisdomBookTipsModule.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "loaddata/Role.h"
#include "module/UIManager.h"
#include "module/common/Countdown.h"
#include "module/manager/AlertManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/item/EquipManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

namespace zk {

ZK_MODULE(WisdomBookTipsModule)

using namespace Palette;

namespace {

constexpr ItemId Book = 537067800;
constexpr int UsualPrice = 328, DaySeconds = 86400;
const ShopConfig* goods() { return the<ShopManager>().getShopDeailByItemId(1, Book); }

std::string timeText(double left) {
    int seconds = int(left);
    if (seconds >= DaySeconds)
        return L("wisdom_book_time1", seconds / DaySeconds, seconds / 3600 % 24, seconds % 3600 / 60);
    return L("wisdom_book_time2", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}

} // namespace

void WisdomBook::askToBuy(std::string_view alertType) {
    const ShopConfig* row = goods();
    if (!row) return;
    auto answer = [key = row->key](AlertMode mode) {
        if (mode == AlertMode::YES) the<ShopManager>().buyNorMalShop(key);
    };
    the<AlertManager>().showAlert(
        {.alertType = alertType,
         .content = L("wisdom_buy_tips", row->price(), GameUtil::getPropName(row->buyPriceType), L("wisdom_book_Time")),
         .finishHandler = {&the<ShopManager>(), answer}});
}

bool WisdomBook::isIn(const GCPlayerDataUpdata& update) {
    return RoleManager::valueIn(update, RoleProp::wisdomBookLastTime).has_value();
}

void WisdomBookTipsModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&WisdomBookTipsModule::onGCPlayerDataUpdata, isRegister);
}

void WisdomBookTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    auto data = loadData.as<WisdomBookTipsData>();
    auto* board = _root->add<Sprite>("image/shenzhishu_shudi.png")->onTap({this, [](Node*) {}});
    _root->add<Button>(ButtonImages{"image/shenzhishu_cha.png"})
        ->pos(board->width() / 2 - 20, board->height() / 2 - 20)
        ->onTap({this, &WisdomBookTipsModule::onClose});
    _root->add<Sprite>("image/shenzhishu_daojukuang.png")->pos(-250, 130);
    _root->add<Sprite>("image/icon_shenzhishu.png")->pos(-250, 130);
    _root->add<Label>(L("wisdom_book_name"), 20, COLOR_Q_9)->anchor(0, .5f)->pos(-180, 164);
    _state = _root->add<Label>(L("wisdom_book_guoqi"), 20, COLOR_NEW_14)->anchor(0, .5f)->pos(-180, 130);
    CountdownOptions options{.text = "%s" + L("wisdom_book_houguoqi"), .over = "", .format = &timeText};
    _time = _root->add<Countdown>(20, COLOR_NEW_12, options);
    _time->anchor(0, .5f)->pos(-180, 96);
    const ShopConfig* row = goods();
    _root->add<Sprite>(GameUtil::getPropIcon(row ? row->buyPriceType : int(RoleProp::gold)))
        ->size(28, 28)
        ->pos(190, 164);
    _root->add<Label>(std::to_string(row ? row->price() : UsualPrice), 20, COLOR_NEW_12)->anchor(0, .5f)->pos(210, 164);
    _root->add<Button>(UIUtil::YELLOW, L("wisdom_book_addTime"), 18.f)
        ->size(130, 46)
        ->grey(data.isOther, true)
        ->pos(216, 116)
        ->onTap({this, [] { WisdomBook::askToBuy("wisdom_buy_tips"); }});
    addWords(_root.get());
    lasts(data.leftTime);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &WisdomBookTipsModule::onClose}, 100);
}

void WisdomBookTipsModule::addWords(Node* window) {
    std::string text = "#f7b71e" + L("popTips_jichusuxing") + "：\n";
    for (const ItemAttr& attr : the<EquipManager>().getWisdombookconfig().attrShow)
        text += "#fdf8ea  " + GameUtil::getAttrNameByKey(attr.key, true) + "： #7df130+" +
                the<RoleManager>().getAttrValue(attr.key, attr.value) + "\n";
    text += "#f7b71e" + L("popTips_texuxiaoguo") + "：\n#fdf8ea  " + L("wisdom_skill_tips");
    auto* list = window->add<ScrollView>(Size{600, 220})->anchor(.5f, .5f)->pos(0, -70);
    list->content()->add<RichText>(text, 18)->wrap(600)->lineSpacing(6)->anchor(0, 1);
}

void WisdomBookTipsModule::lasts(int seconds) {
    _state->text(L(seconds > 0 ? "wisdom_book_shengxiaozhong" : "wisdom_book_yiguoqi"));
    _state->color(seconds > 0 ? COLOR_NEW_10 : COLOR_NEW_14);
    if (seconds > 0) _time->lasts(seconds, {this, [this] { lasts(0); }});
    else _time->halt();
}

void WisdomBookTipsModule::onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
    if (WisdomBook::isIn(update)) lasts(the<RoleManager>().getWisdomBookLeftTime());
}

} // namespace zk
