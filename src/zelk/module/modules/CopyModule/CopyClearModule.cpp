/*
 * Offers two ways of sweeping copies side by side, a free one on the left and one that includes
 * paid entries on the right. Each side lists its rewards and possible drops, and each button leads
 * to a question before anything happens. The paid way first weighs the price against the player's
 * gold in onAll. A yes to the question runs the callback that came with the load data, so this
 * module sends no request of its own.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr std::string_view Question = "gold_vip_alert_copy_clear";
constexpr Size WindowSize{700, 520}, Plate{300, 280}, FreeButton{170, 60}, PayButton{170, 55};
constexpr float SideX = 158, LineX = -150, FirstLine = 174, SecondLine = 148, PlateY = -8, ButtonY = -188;
constexpr float CellStep = 80, RowStep = 75, CellScale = .88f, ViewWidth = 280;
constexpr int FewColumns = 3;

} // namespace

// Sweeps many copies at once: only their free entries, or also those that can be bought. Who opens it does the
// sweeping.
class CopyClearModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<CopyClearData>();
        auto* window =
            _root->add<Window>(WindowSize, "word/fuben_zi_xuanzeshaodangnrixing.png", WindowType::SecondLevel);
        window->onClose({this, &CopyClearModule::onClose});
        addLines(window);
        // The lists come by index: 1 and 3 are the rewards and drops of the free way, 0 and 2
        // those of the paid way, so their order in the load data matters.
        addWay(window, -SideX, _data.itemList[1], _data.itemList[3]);
        addWay(window, SideX, _data.itemList[0], _data.itemList[2]);
        window->add<Button>("#common2plist/cm_but_lvse_normal.png")
            ->face("word/fuben_zi_mianfeishaodang.png")
            ->size(FreeButton)
            ->pos(-SideX, ButtonY)
            ->grey(_data.freeRemainTimes <= 0)
            ->onTap({this, [this](Node*) { ask(L("gold_copy_clear_free_alert"), _data.leftCallback); }});
        window->add<Button>("#common2plist/cm_but_huangsea_normal.png")
            ->face("word/fuben_zi_quanbushaodang.png")
            ->size(PayButton)
            ->pos(SideX, ButtonY)
            ->grey(_data.payRemainTimes <= 0)
            ->onTap({this, [this](Node*) { onAll(); }});
        // Says that all is done when neither count has anything left. Empty load data is left out,
        // as its zeros would tell nothing.
        if (!loadData.empty() && _data.freeRemainTimes + _data.payRemainTimes == 0)
            the<TipsWordManager>().showKey("gold_copy_clear_complete");
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyClearModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // Both ways ask under the same key, so this one call takes away whichever question is
        // still open when the window goes.
        the<AlertManager>().clearAlert(Question);
        UIModule::doUnLoad(loadData);
    }

private:
    void addLines(Node* window) {
        auto add = [&](std::string_view key, std::string number, Point at, const char* color) {
            // The colour codes are part of the text: the label takes the given colour and the
            // number after it always has the same one.
            auto* line = window->add<RichText>(color + L(key) + "#107e00" + number, 20, Palette::COLOR_NEW_5);
            return line->anchor(0, .5f)->pos(at);
        };
        add("gold_copy_clear_free_times", std::to_string(_data.freeRemainTimes), {-SideX + LineX, FirstLine},
            "#44403d");
        add("gold_copy_clear_cost_times", std::to_string(_data.payRemainTimes), {SideX + LineX, FirstLine}, "#44403d");
        add("gold_copy_clear_info_label", "", {-SideX + LineX, SecondLine}, "#9c2298");
        auto* cost =
            add("gold_copy_clear_cost_money", std::to_string(_data.clearCost), {SideX + LineX, SecondLine}, "#9c2298");
        // The icon follows the cost text, which starts at 8 and grows to the right. A text 100
        // wide puts the icon's middle at 128, which leaves a gap of 7 before its edge.
        window->add<Sprite>("#common2plist/icon_yuanbao.png")
            ->size(26, 26)
            ->pos(SideX + LineX + cost->width() + 20, SecondLine);
    }
    // What one way of sweeping brings, and what may drop.
    void addWay(Node* window, float x, const std::vector<Reward>& rewards, const std::vector<Reward>& drops) {
        auto* plate = window->add<Node>()->pos(x, PlateY);
        plate->add<Sprite9>("#common2plist/tongyong_diban_d.png", Plate);
        plate->add<Label>(L("gold_copy_clear_award"), 18, Palette::COLOR_NEW_6)->pos(0, 124);
        int count = int(rewards.size());
        // Up to 6 rewards fill rows of 3. Beyond that the columns grow so that two rows are
        // enough: 7 rewards give 4 columns, 10 give 5.
        addCells(plate, rewards, count <= 2 * FewColumns ? FewColumns : (count + 1) / 2, 2 * RowStep)->pos(0, 36);
        plate->add<Sprite9>("image/fuben_jianglidi.png", Size{150, 28})->pos(0, -52);
        plate->add<Sprite>("word/fuben_zi_jilvhuode.png")->pos(0, -52);
        // Drops stay in a single row however many there are, with one column as the least.
        addCells(plate, drops, std::max(1, int(drops.size())), RowStep)->pos(0, -103);
    }
    static Node* addCells(Node* plate, const std::vector<Reward>& rewards, int columns, float height) {
        auto* view = plate->add<ScrollView>(Size{ViewWidth, height}, ScrollView::Horizontal);
        // Three columns of 80 fit into the width of 280, so dragging starts with the fourth.
        view->draggable(columns > FewColumns)->anchor(.5f, .5f);
        // Centres a narrow block: 3 columns leave 20 on the left and 2 leave 60, while 4 or more
        // start at the edge.
        float left = std::max(0.f, (ViewWidth - CellStep * float(columns)) / 2);
        for (int i = 0; i < int(rewards.size()); ++i)
            view->content()
                ->add<ItemCell>(rewards[std::size_t(i)])
                ->setShowQualityEffect(true)
                ->scale(CellScale)
                ->pos(left + 6 + CellStep * float(i % columns), 4 - RowStep * float(i / columns + 1));
        return view;
    }

    // Not even one entry may be within his means; entries cost the same on average.
    void onAll() {
        std::int64_t cost = _data.clearCost, gold = GameUtil::getGoldCount();
        // The paid count includes the free entries, so the difference is what has to be bought.
        int bought = _data.payRemainTimes - _data.freeRemainTimes;
        // Multiplying avoids a division by bought. At a cost of 300 for 3 entries, 80 gold gives
        // 240 and is refused, while 120 gives 360 and goes on to the second question, which says
        // nothing of the full price.
        if (cost > 0 && double(gold) * bought < double(cost)) return the<TipsWordManager>().showWord("元宝不足");
        ask(gold >= cost ? L("gold_copy_clear_cost_alert", cost) : L("gold_copy_clear_cost_alert_second"),
            _data.rightCallback);
    }
    void ask(std::string content, Callback<void()> sweep) {
        the<AlertManager>().showAlert({.alertType = Question,
                                       .content = std::move(content),
                                       .finishHandler = {this,
                                                         [sweep](AlertMode answer) {
                                                             // The callback was copied into the handler, so it
                                                             // does not depend on _data; any answer but yes
                                                             // leaves things as they are.
                                                             if (answer == AlertMode::YES) sweep();
                                                         }},
                                       .yesLabel = L("alert_sure"),
                                       .size = {540, 235}});
    }

    CopyClearData _data;
};
ZK_MODULE(CopyClearModule)

} // namespace zk
