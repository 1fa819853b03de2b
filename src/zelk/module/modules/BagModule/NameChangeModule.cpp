#include "module/modules/BagModule/NameChangeModule.h"

#include "base/Format.h"
#include "base/Utf8.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "core/Spending.h"
#include "engine/EditBox.h"
#include "engine/RichText.h"
#include "loaddata/Bag.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertShowManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/GameDef.h"
#include "state/item/BagManager.h"
#include "state/people/GangManager.h"

namespace zk {

ZK_SPENDS(CGChangeNameReq, GCChangeNameRsp)

ZK_MODULE(NameChangeModule)

namespace {

constexpr Size WindowSize{340, 250};
constexpr std::size_t MostBytes = 15;
constexpr double MostWeight = 15, ByteWeight = 1, LetterWeight = 1.5;

bool isOfRole(ItemId card) { return card == GameDef::NAME_CHANGE_ROLE; }

} // namespace

void NameChangeModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&NameChangeModule::onChanged, isRegister);
}

void NameChangeModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* data = loadData.find<NameChangeData>();
    _card = data ? data->itemId : GameDef::NAME_CHANGE_ROLE;
    _name.clear();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &NameChangeModule::onClose});
    auto* window = _root->add<Window>(WindowSize, isOfRole(_card) ? "角色改名" : "仙盟改名", WindowType::SecondLevel)
                       ->onClose({this, &NameChangeModule::onClose});
    addField(window);
    int held = the<BagManager>().getItemCount(_card);
    window->add<Label>("需要：", 18, Palette::COLOR_NEW_6)->anchor(1, .5f)->pos(-24, -22);
    window->add<ItemCell>(_card)->scale(.5f)->anchor(.5f, .5f)->touchable(false)->pos(0, -22);
    window->add<RichText>((held >= 1 ? "#a25f3a" : "#da1a27") + std::to_string(held) + "/1", 18)
        ->anchor(0, .5f)
        ->pos(28, -22);
    window->add<Button>(UIUtil::BLUE, "确定改名")
        ->size(130, 50)
        ->pos(0, -82)
        ->onTap({this, &NameChangeModule::onConfirm});
}

void NameChangeModule::addField(Node* window) {
    window->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{230, 40})->pos(0, 34);
    _edit = window->add<EditBox>(Size{210, 34})->pos(0, 34);
    _shown = window->add<RichText>()->pos(0, 34);
    _edit->onBegin({this, [this] {
                        _hasTyped = false;
                        _shown->visible(false);
                        _edit->setText(_name);
                    }});
    _edit->onChange({this, [this] { _hasTyped = true; }});
    _edit->onEnd({this, &NameChangeModule::onEdited});
    showName();
}

void NameChangeModule::showName() {
    std::string hint = isOfRole(_card) ? "请输入新的角色名字" : "请输入新的仙盟名字";
    if (_name.empty()) _shown->set(hint, 16, Palette::COLOR_Q_2);
    else _shown->set(_name, 20, Palette::COLOR_NEW_5);
    _shown->visible(true);
}

void NameChangeModule::onEdited() {
    std::string typed = Lexicon::delErrorChar(_edit->text());
    _edit->setText("");
    if (_hasTyped) {
        if (typed.size() > MostBytes) the<TipsWordManager>().showKey("login_err_name_long");
        _name = accepted(typed);
    }
    showName();
}

std::string NameChangeModule::accepted(std::string_view typed) {
    double weight = 0;
    std::size_t end = 0;
    while (end < typed.size()) {
        std::size_t length = utf8::length(typed, end);
        weight += length == 1 ? LetterWeight : ByteWeight * double(length);
        if (weight > MostWeight || end + length > MostBytes) break;
        end += length;
    }
    return Lexicon::filter(typed.substr(0, end));
}

void NameChangeModule::onConfirm() {
    auto& tips = the<TipsWordManager>();
    if (_name.empty()) return tips.showKey("login_err_name_reinput");
    if (_name.find('*') != std::string::npos) return tips.showKey("login_err_name_reinput2");
    if (!isOfRole(_card) && !the<GangManager>().isGangBangZhu()) return tips.showWord("只有盟主才可以修改仙盟名字！");
    if (the<BagManager>().getItemCount(_card) < 1) return buyCard();
    request(CGChangeNameReq{isOfRole(_card) ? RenameKind::Role : RenameKind::Guild, _name});
}

// The player may pay for the card instead. The question about gold outlives this popup.
void NameChangeModule::buyCard() {
    const ItemConfig* cfg = the<BagManager>().getCfg(_card);
    if (!cfg) return;
    auto send = [request =
                     CGChangeNameReq{isOfRole(_card) ? RenameKind::Role : RenameKind::Guild, _name}](AlertMode answer) {
        if (answer == AlertMode::YES) the<MsgManager>().request(request);
    };
    the<AlertManager>().showAlert(
        {.alertType = "NameChangeModule_gold",
         .content = L("name_change_buy_tips", cfg->buyPriceValue),
         .finishHandler =
             {this,
              [this, send, price = cfg->buyPriceValue](AlertMode answer) {
                  if (answer != AlertMode::YES) return;
                  GameUtil::checkGoldEnough({.needGoldCount = price, .finishHandler = {&the<MsgManager>(), send}});
                  onClose();
              }},
         .size = {440, 240},
         .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

void NameChangeModule::onChanged(const GCChangeNameRsp&) {
    the<TipsWordManager>().showWord("改名成功！");
    onClose();
}

} // namespace zk
