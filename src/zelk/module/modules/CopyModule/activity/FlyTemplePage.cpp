#include "base/Format.h"
#include "core/Language.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/CopyModule/activity/BossHallPage.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr int TempleFloor = 2, Shown = 6, TooTired = 200;
constexpr std::string_view Question = "fly_temple_enter_copy";

// The temple, a floor for each band of ascension steps. The player goes to the one that fits him.
class FlyTemplePage : public BossHallPage {
public:
    explicit FlyTemplePage(Node* container)
        : BossHallPage(container, {.enter = "word/shendian_zi_jinrushendian.png", .hasScore = true}) {}

protected:
    void registerAll(bool isRegister) override {
        BossHallPage::registerAll(isRegister);
        registerCmd(&FlyTemplePage::onStates, isRegister);
        registerCmd(&FlyTemplePage::onLife, isRegister);
    }

    void showGroup(int) override {
        std::vector<Floor> floors;
        for (const auto& [key, row] : require<BossSceneConfig>())
            if (row.InterService == TempleFloor)
                floors.push_back({int(key.number), row.level, row.maxLevel, row.costMoney.amount});
        if (floors.empty()) return showBosses({}, 0);
        std::ranges::sort(floors, {}, [](const Floor& floor) { return std::pair(floor.from, floor.sceneId); });
        int own = floorFor(floors, step()), count = int(floors.size());
        _floor = floors[std::size_t(own)];
        int first = std::clamp(own - (Shown - 1) / 2, 0, std::max(0, count - Shown));
        std::vector<Boss> rows;
        for (int i = first; i < std::min(count, first + Shown); ++i) rows.push_back(rowOf(floors[std::size_t(i)]));
        showBosses(std::move(rows), own - first + 1);
        showNeed(L("copy_new_shendianshuoming1"));
        if (step() > 0) request(CGGetThirdBossInfoReq{{_floor.sceneId}});
    }

    bool canChoose(const Boss& boss) const override { return boss.sceneId == _floor.sceneId; }
    std::string limit(const Boss&) const override { return step() < 1 ? L("copy_tips_feishegndengjibuzu") : ""; }

    void enterClicked(const Boss&) override {
        if (step() < _floor.from) return void(refuse("copy_tips_feishegndengjibuzu"));
        if (the<RoleManager>().getHumanData()->getFatigueValue() >= TooTired)
            return void(refuse("copy_tips_pilaodudiyujinru"));
        GameUtil::checkGoldEnough(
            {.needGoldCount = _floor.price, .useBind = 1, .finishHandler = {this, [this](AlertMode answer) {
                                                                                if (answer == AlertMode::YES)
                                                                                    askPrice();
                                                                            }}});
    }

private:
    struct Floor {
        int sceneId = 0, from = 0, to = 0; // ascension steps
        std::int64_t price = 0;
    };

    static int step() { return int(the<RoleManager>().getHumanData()->getFlyStep()); }

    static int floorFor(const std::vector<Floor>& floors, int step) {
        if (step < floors.front().from) return 0;
        auto own =
            std::ranges::find_if(floors, [step](const Floor& floor) { return floor.from <= step && step <= floor.to; });
        return int(own == floors.end() ? floors.size() - 1 : std::size_t(own - floors.begin()));
    }

    static Boss rowOf(const Floor& floor) {
        Boss row{.sceneId = floor.sceneId, .level = floor.from, .isDead = true};
        for (const auto& [key, boss] : require<Boss3Config>())
            if (boss.sceneId == floor.sceneId) row.id = std::uint32_t(key.number), row.drops = boss.showItemList;
        if (const CopyConfig* copy = the<CopyManager>().getCopyCfg(floor.sceneId)) {
            row.name = copy->name;
            if (!copy->rewardDescList.empty()) row.drops = copy->rewardDescList;
        }
        row.need = format("%s~%s", floor.from, floor.to) + L("traning_jie");
        return row;
    }

    void onStates(const GCGetThirdBossInfoRsp& answer) {
        const Boss* floor = chosen();
        if (!floor || answer.bossList.empty()) return;
        // Any boss that is up makes the floor worth a visit.
        int state = answer.bossList.begin()->second;
        for (const auto& [id, seconds] : answer.bossList)
            if (seconds == 0) state = 0;
        showStates({{floor->id, state}});
    }

    bool paysBound() const { return the<RoleManager>().getHumanData()->getBindGold() >= _floor.price; }

    void askPrice() {
        const Boss* floor = chosen();
        if (!floor) return;
        if (!floor->isDead) return request(CGGetThirdBossSceneReq{_floor.sceneId});
        ask(Question, L(paysBound() ? "copy_new_jinrushendian1" : "copy_new_jinrushendian3", _floor.price),
            _floor.sceneId, false);
    }

    void onLife(const GCGetThirdBossSceneRsp& answer) {
        double life = 0;
        for (const auto& [id, rate] : answer.monsterHpMap) life = std::max(life, rate);
        std::string percent = format("%s%%", int(std::lround(std::clamp(life, 0., 1.) * 100)));
        ask(Question, L(paysBound() ? "copy_new_jinrushendian2" : "copy_new_jinrushendian4", _floor.price, percent),
            _floor.sceneId, false);
    }

    Floor _floor;
};

} // namespace

ZK_PAGE(FlyTemplePage)

} // namespace zk
