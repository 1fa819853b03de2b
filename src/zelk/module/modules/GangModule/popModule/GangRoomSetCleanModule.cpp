/*
 * Shows three combo boxes for the step, quality and star of the cleaning rule and keeps what they
 * say in _rule. Loading builds the window and asks the server for the stored rule; the answer
 * fills _rule, preselects the boxes and decides whether they and the save button can be used. A
 * pick changes _rule alone, and nothing reaches the server until save is tapped. The boxes are
 * told apart by Limit, which indexes _boxes.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/choice/UIComboBox.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

// The rule by which the server cleans the guild's warehouse every day. The leader sets it, others see it.
class GangRoomSetCleanModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangRoomSetCleanModule::onGCGetWarehouseSetRsp, isRegister);
        registerCmd(&GangRoomSetCleanModule::onGCSetWarehouseSetRsp, isRegister);
    }

    void doLoad(const Data& loadData) override {
        GangPopup::doLoad(loadData);
        // Starts from the default rule, so that choices from an earlier load don't linger until
        // the answer comes.
        _rule = {};
        auto* window = addWindow({620, 420}, "清理设置");
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{572, 236})->pos(0, 18);
        window
            ->add<RichText>(
                "#44403d盟主可以设定仙盟仓库自动清理规则，每天0点按照盟主配置选择的规则自动清理符合条件的装备。", 18)
            ->wrap(536)
            ->anchor(.5f, 1)
            ->pos(0, 122);
        addBox(window, Step, "清理阶数", {-268, 30}, GangManager::getGrowStepBoxData());
        addBox(window, Quality, "清理品质", {14, 30}, GangManager::getGrowQualityBoxData());
        addBox(window, Star, "清理星级", {-268, -42}, GangManager::getGrowStarBoxData());
        window->add<Button>(UIUtil::BLUE, "清理日志")
            ->size(170, 56)
            ->pos(-105, -146)
            ->onTap({this, [] { the<ModuleManager>().openOrTell("GangCleanRecord"); }});
        _save = window->add<Button>(UIUtil::YELLOW_FLOWER, "保存设置")->size(170, 56)->pos(105, -146);
        // The rule is read at the tap and not when the button is built, so the request carries the
        // latest picks.
        _save->onTap({this, [this] { request(CGSetWarehouseSetReq{{_rule}}); }});
        // Asked last, since the handler of the answer uses the boxes and _save.
        request(CGGetWarehouseSetReq{});
    }

private:
    // The values index _boxes and the Values table in addBox and also set the stacking of the
    // boxes, so all of these must keep one order.
    enum Limit { Step, Quality, Star };
    struct Box {
        UIComboBoxEx* box = nullptr;
        std::vector<int> ids;
        // Names the field of the rule that this box sets, so that choose and the answer's loop
        // need no case for each limit.
        int GuildWarehouseRule::*value = nullptr;
    };

    void addBox(Node* window, Limit limit, std::string_view title, Point at, GangManager::BoxData choices) {
        constexpr int GuildWarehouseRule::*Values[] = {
            &GuildWarehouseRule::cleanStep, &GuildWarehouseRule::cleanQuality, &GuildWarehouseRule::cleanStar};
        constexpr float Entry = 34, MostShown = 6;
        window->add<Label>(title, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(at);
        // The list is as tall as its entries up to six: three choices give 3 * 34 = 102, ten give
        // 6 * 34 = 204.
        float shown = std::min(MostShown, float(choices.texts.size()));
        auto* box =
            window->add<UIComboBoxEx>(ComboBoxOptions{.texts = choices.texts,
                                                      .listSize = {150, Entry * shown},
                                                      .btnTextColor = COLOR_NEW_12,
                                                      .listItemSize = {150, Entry}},
                                      Callback<void(int)>{this, [this, limit](int index) { choose(limit, index); }});
        // An open list lies over the boxes below it.
        box->z(3 - limit)->pos(at + Point{172, 0});
        // Opening one list deselects the other two boxes. The null test covers those that addBox
        // has not reached yet, as the boxes are added one after another.
        box->onOpening({this, [this, limit] {
                            for (Limit other : {Step, Quality, Star})
                                if (other != limit && _boxes[other].box) _boxes[other].box->setButtonSelected(false);
                        }});
        // The ids stay beside the box because its callback reports just a position, which choose
        // turns back into an id.
        _boxes[limit] = {box, std::move(choices.ids), Values[limit]};
    }
    void choose(Limit limit, int index) {
        const Box& box = _boxes[limit];
        // Positions count from 1, ids from 0: with three ids, position 3 writes ids[2], while 0
        // and 4 leave the rule as it was.
        if (index >= 1 && index <= int(box.ids.size())) _rule.*box.value = box.ids[std::size_t(index) - 1];
    }

    // The star comes as the step of a second entry.
    void onGCGetWarehouseSetRsp(const GCGetWarehouseSetRsp& answer) {
        const auto& told = answer.warehouseSetMap;
        // Cleared first, so that an empty answer gives the default rule and one with a single
        // entry gives the default star.
        _rule = {};
        if (!told.empty()) _rule = {.cleanStep = told[0].cleanStep, .cleanQuality = told[0].cleanQuality};
        if (told.size() > 1) _rule.cleanStar = told[1].cleanStep;
        bool leads = the<GangManager>().isGangBangZhu();
        for (Box& each : _boxes) {
            // Position 0 means that the value is not among the ids; the box then keeps the
            // selection it has.
            if (int index = GangManager::getSelectBoxIndex(each.ids, _rule.*each.value))
                each.box->setButtonSelectIndex(index);
            // Members other than the leader still see the rule in the boxes, but greyed, and they
            // lose the save button below.
            if (!leads) each.box->setButtonGray(true);
        }
        _save->visible(leads);
    }
    void onGCSetWarehouseSetRsp(const GCSetWarehouseSetRsp&) { the<TipsWordManager>().showWord("保存成功"); }

    // The rule as the boxes show it, which may differ from the server's until it is saved.
    GuildWarehouseRule _rule;
    Box _boxes[3];
    Button* _save = nullptr;
};
ZK_MODULE(GangRoomSetCleanModule)

} // namespace zk
