/*
 * Lets the player choose how many missed runs to buy back and sends that choice to the server.
 * checkCanOpen decides whether the window may appear, then doLoad copies the row it was asked
 * about, builds the slider, step buttons and price text, and calls showPrice for the first
 * drawing. From then on the slider position is the only record of the choice: count reads it,
 * price is worked out from count, and confirm puts the same count in the request. The window stays
 * open after confirm until the response arrives.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Slider.h"
#include "engine/Sprite.h"
#include "loaddata/DailyActivity.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/Palette.h"
#include "state/activity/DailyActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

// How many missed runs are to be bought back, and for how much.
class FindResDialogModule : public UIModule {
public:
    // Looks the resource up in the manager's current list, since the row held in the load data may
    // be older than that. With no data at all the window may still open, and doLoad then shows
    // only its frame.
    bool checkCanOpen(const Data& loadData) override { // not for what he has back
        const auto& asked = loadData.as<FindResDialogData>();
        return !asked.data || std::ranges::none_of(the<DailyActivityManager>().getFindResDataList(asked.findType),
                                                   [&](const Ref<FindResData>& now) {
                                                       return now->row.resType == asked.data->row.resType &&
                                                              now->state == DailyState::kComplete;
                                                   });
    }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FindResDialogModule::onGCRetrieveOldDataRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& asked = loadData.as<FindResDialogData>();
        auto* window = NodeUtil::newBgLevel3(_root.get(), {.size = {466, 326},
                                                           .title = "dailyactivity_ziyuanzhaohui",
                                                           .closeFunc = {this, &FindResDialogModule::closeSelf}});
        // Without data the slider and labels stay null, which is harmless because the buttons that
        // would reach them are not built either.
        if (!asked.data) return;
        _missed = asked.data->row;
        _isGold = asked.findType == DailyActivityManager::kGold;
        // Extra runs are offered for gold only. With 3 missed and 2 extra the slider goes up to 5,
        // but starts at the 3 missed.
        int extra = _isGold ? _missed.extraTimes : 0, most = _missed.times + extra;
        const std::string& name = asked.data->typeName;
        window
            ->add<RichText>(extra > 0 ? L("dailyactivity_kezhaohuicishu2", name, _missed.times, extra)
                                      : L("dailyactivity_kezhaohuicishu1", name, _missed.times),
                            20, COLOR_NEW_5)
            ->anchor(.5f, .5f)
            ->pos(0, 92);
        // The slider's maximum is kept at 1 or more because showPrice divides by it. _most holds
        // the real limit, which may be 0.
        _slider = window->add<Slider>(SliderWidth, float(std::max(1, most)))->size(SliderWidth, 15)->pos(0, 18);
        _most = most;
        // The starting value is set before onChange is attached, so showPrice can't run while the
        // marker, number and price nodes are still null.
        _slider->set(float(_missed.times))->onChange({this, &FindResDialogModule::showPrice});
        _marker = window->add<Sprite>("image/richang_shuzitishi.png")->pos(0, 50);
        _number = _marker->add<Label>("", 18.f, COLOR_Q_9)->pos(_marker->width() / 2, _marker->height() / 2);
        addStep(window, "#common2plist/cm_but_jianhao_normal.png", -1);
        addStep(window, "#common2plist/cm_but_jiahao_normal.png", 1);
        _price = window->add<RichText>("", 16, COLOR_NEW_5)->wrap(420)->align(Align::Centre)->anchor(.5f, .5f);
        _price->pos(0, -42);
        window->add<Button>(UIUtil::BLUE, L("dailyactivity_quxiao"))
            ->size(150, 54)
            ->pos(-95, -106)
            ->onTap({this, &FindResDialogModule::closeSelf});
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("dailyactivity_queding"))
            ->size(150, 54)
            ->pos(95, -106)
            ->onTap({this, &FindResDialogModule::confirm});
        showPrice();
    }

private:
    static constexpr float SliderWidth = 210;

    // The slider moves in fractions, so 3.9 counts as 3. The cap matters when _most is 0 and the
    // slider can still reach 1.
    int count() const { return std::min(_most, int(_slider->get())); }
    void addStep(Node* window, std::string_view picture, int step) {
        // The step's sign also picks the side: 210 / 2 + 44 puts the buttons at -149 and 149.
        window->add<Button>(picture)
            ->pos((SliderWidth / 2 + 44) * float(step), 18)
            ->onTap({this, [this, step] {
                         // Steps start from the whole count, so a slider resting at 3.7 goes to 4
                         // on plus and 2 on minus.
                         _slider->set(float(std::clamp(count() + step, 0, _most)));
                         showPrice();
                     }});
    }
    std::int64_t unitPrice() const { return _isGold ? _missed.goldPrice : _missed.talePrice; }
    std::int64_t price() const {
        // The unit price applies to the whole count, and the extra price is added on top for runs
        // beyond the missed ones. With unit 10, extra price 4, 3 missed and 5 chosen, that is 50 +
        // 8 = 58.
        return addClamped(mulClamped(unitPrice(), count()),
                          mulClamped(_missed.extraPrice, std::max(0, count() - _missed.times)));
    }
    void showPrice() {
        std::int64_t unit = unitPrice(), total = price();
        std::string money = L(_isGold ? "dailyactivity_money_2" : "dailyactivity_money_1");
        _price->set(_most > _missed.times
                        ? L("dailyactivity_zhaohuijiage2", total, money, unit, money, _missed.extraPrice, money)
                        : L("dailyactivity_zhaohuijiage1", total, money, unit, money));
        _number->text(std::to_string(count()));
        float way = SliderWidth - _slider->thumbWidth();
        // The thumb's centre travels the slider's width less its own, centred on 0. With a thumb
        // 30 wide the way is 180, so the marker runs from -90 to 90. It follows the raw slider
        // value, not the whole count.
        _marker->x(way * _slider->get() / _slider->maximum() - way / 2);
    }
    void confirm() {
        if (count() <= 0) return;
        // The count is captured at the tap, so moving the slider before an answer comes can't
        // alter what is requested.
        auto buy = [this, count = count()](AlertMode answer) {
            int way = _isGold ? DailyActivityManager::kGold : DailyActivityManager::kTale;
            if (answer == AlertMode::YES) request(CGRetrieveOldDataReq{_missed.resType, way, count});
        };
        // Gold goes through the balance check, which gets buy as its handler; the other way has no
        // check here and buys at once.
        if (_isGold) GameUtil::checkGoldEnough({.needGoldCount = price(), .useBind = 1, .finishHandler = {this, buy}});
        else buy(AlertMode::YES);
    }
    void onGCRetrieveOldDataRsp(const GCRetrieveOldDataRsp&) { closeSelf(); }

    DailyRetrieveRow _missed;
    bool _isGold = true;
    int _most = 0;
    Slider* _slider = nullptr;
    Sprite* _marker = nullptr;
    Label* _number = nullptr;
    RichText* _price = nullptr;
};
ZK_MODULE(FindResDialogModule)

} // namespace zk
