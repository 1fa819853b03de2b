#include "module/modules/ShopModule/BindGoldTipsModule.h"

#include "core/SchedulerCaller.h"
#include "engine/CheckBox.h"
#include "engine/RichText.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/shop/ShopManager.h"

namespace zk {

ZK_MODULE(BindGoldTipsModule)

using namespace Palette;

namespace {

constexpr ItemId BoundGold = 536870913;
constexpr Size WindowSize{500, 346}, WayPanel{468, 96}, WaySize{140, 42}, AnswerSize{150, 53};
constexpr float QuestionY = 104, CheckY = 42, AnswerY = -22, WaysY = -112, WayStep = 151;

} // namespace

void BindGoldTipsModule::build() {
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    window->onClose({this, &BindGoldTipsModule::onClose});
    _question = window->add<RichText>("", 20)->wrap(420)->align(Align::Centre)->anchor(.5f, .5f)->pos(0, QuestionY);
    _silent = window->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                                    "本次登陆不再显示", 18.f);
    _silent->labelColor(COLOR_NEW_5)->pos(-82, CheckY);
    window->add<Button>(UIUtil::BLUE, "取  消")
        ->size(AnswerSize)
        ->pos(-95, AnswerY)
        ->onTap({this, &BindGoldTipsModule::onCancel});
    window->add<Button>(UIUtil::YELLOW_FLOWER, "确  定")
        ->size(AnswerSize)
        ->pos(95, AnswerY)
        ->onTap({this, &BindGoldTipsModule::onSure});
    addWays(window->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", WayPanel)->pos(0, WaysY));
}

void BindGoldTipsModule::addWays(Node* panel) {
    panel->add<RichText>(std::string(COLOR_NEW_6_STR) + "[绑定元宝]" + COLOR_NEW_5_STR + "获得途径：", 18)
        ->anchor(0, .5f)
        ->pos(14, WayPanel.height - 18);
    const ItemConfig* gold = the<BagManager>().getCfg(BoundGold);
    if (!gold) return;
    int place = 0;
    for (int linkId : gold->source) {
        if (!the<LinkManager>().getLinkCfg(linkId)) continue;
        std::string title = the<LinkManager>().getTitle(linkId);
        title.erase(title.find_last_not_of(' ') + 1);
        float x = WayPanel.width / 2 + WayStep * float(place - 1);
        panel->add<Button>(UIUtil::YELLOW, std::to_string(++place) + "." + title, 18.f)
            ->size(WaySize)
            ->pos(x, 32)
            ->onTap({this, [this, linkId] {
                         onClose();
                         // Whoever has asked may open a screen when he hears of it, which must not cover this one.
                         the<SchedulerCaller>().addCaller(
                             "bind_gold_way", {&the<LinkManager>(), [linkId] { the<LinkManager>().gotoLink(linkId); }},
                             1, 0);
                     }});
    }
}

void BindGoldTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<BindGoldTipsData>();
    _question->set("#3d4f5a您当前的#a2501e绑定元宝#3d4f5a不足，将扣除#a2501e" + std::to_string(_data.lackCount) +
                   "元宝代替#3d4f5a，确定要扣除吗？");
    the<UIManager>().addUIShowEffect(_root.get(), {this, &BindGoldTipsModule::onClose});
}

void BindGoldTipsModule::onSure() {
    if (_silent->selected()) the<ShopManager>().setBinGoldTipsNoshow(_data.gold2BindGoldKey, true);
    auto data = std::exchange(_data, {});
    data.sureFunct(data.lackCount);
    onClose();
}

void BindGoldTipsModule::onCancel() {
    std::exchange(_data, {}).cancelFunct();
    onClose();
}

} // namespace zk
