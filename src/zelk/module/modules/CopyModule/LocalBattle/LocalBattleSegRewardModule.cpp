#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/FullScreenModule.h"
#include "module/common/ItemCell.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/battle/ServerBattleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Row{360, 100}, Own{420, 560};
constexpr float TrackWidth = 250, FillWidth = 228;
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png";

// The grades that the player's server reaches in a season of the siege between servers, and their prizes.
class ServerBattleSegReward : public FullScreenModule {
protected:
    void registerAll(bool isRegister) override {
        FullScreenModule::registerAll(isRegister);
        registerCmd(&ServerBattleSegReward::onTakeGroupRewardRsp, isRegister);
    }
    std::string_view titleName() const override { return "word/saijiduanweijiangli_zi.png"; }
    void build() override {
        FullScreenModule::build();
        _fullScreenBg->picture("image/kuafugongchengzhan_beijing.png")->fillScreen();
    }
    void doLoad(const Data& loadData) override {
        FullScreenModule::doLoad(loadData);
        _grades.clear();
        for (const CrossSiegeGradeConfig* cfg : the<ServerBattleManager>().getGradingCfg())
            if (cfg->score > 0) _grades.push_back({cfg, stateOf(*cfg, int(_grades.size()) + 2)});
        addOwn();
        auto* board = _root->add<Sprite9>(Paper, Size{Row.width + 40, Own.height})->pos(230, -30);
        board->add<Sprite>("word/kuafugongchengzhan_zi.png")->pos(board->width() / 2, Own.height - 30);
        _list = board->add<ListView>(Size{Row.width, Own.height - 76}, Row.height)->gap(6);
        _list->anchor(0, 0)->pos(20, 14);
        _list->rows({this, [this] { return int(_grades.size()); }}, {this, &ServerBattleSegReward::fillRow});
    }

private:
    enum State { NotReached, CanTake, Taken };
    struct Grade {
        const CrossSiegeGradeConfig* cfg;
        State state;
    };
    static GCGetCrossSiegeDataRsp& siege() { return the<ServerBattleManager>().getDataCenter(); }
    static State stateOf(const CrossSiegeGradeConfig& cfg, int grade) {
        if (cfg.score > siege().score) return NotReached;
        auto taken = siege().segRewardState.find(grade);
        return taken != siege().segRewardState.end() && taken->second ? Taken : CanTake;
    }

    void addOwn();
    void fillRow(ListRow& row);

    // One claim for each grade: it counts as taken at once.
    void onTakeRewardClicked(int index) {
        request(CGGetCsGradAwardsReq{index + 1});
        _grades[std::size_t(index) - 1].state = Taken;
        _list->refresh();
    }
    void onTakeGroupRewardRsp(const GCGetCsGradAwardsRsp& answer) { siege().segRewardState[answer.grade] = true; }

    std::vector<Grade> _grades; // from the second on
    ListView* _list = nullptr;
};

// How far it is to the next grade, and what its server has done.
void ServerBattleSegReward::addOwn() {
    auto grades = the<ServerBattleManager>().getGradingCfg();
    if (grades.empty()) return;
    const GCGetCrossSiegeDataRsp& now = siege();
    auto next = std::ranges::find_if(grades, [&](auto* grade) { return grade->score > 0 && grade->score > now.score; });
    const CrossSiegeGradeConfig& own = **(next == grades.begin() ? next : next - 1);
    auto* board = _root->add<Sprite9>(Paper, Own)->pos(-230, -30);
    float middle = Own.width / 2, y = Own.height - 28;
    board->add<Label>(L("serverbattle_benfuduanwei"), 20, COLOR_NEW_6)->pos(middle, y);
    board->add<Sprite>(own.icon1)->pos(middle, y -= 76);
    board->add<Sprite>(own.nameImg)->pos(middle, y -= 72);
    board->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{TrackWidth, 22})->pos(middle, y -= 34);
    float share = 1;
    std::string progress, missing = L("peakbattle_yidadaozuigaoduanwei");
    if (next != grades.end()) {
        int gained = now.score - own.score, span = std::max(1, (*next)->score - own.score);
        share = std::clamp(float(gained) / float(span), 0.f, 1.f);
        progress = std::to_string(gained) + "/" + std::to_string(span);
        missing = L("serverbattle_haichajifen1", (*next)->score - now.score, (*next)->name);
    }
    if (share > 0)
        board->add<Sprite9>("image/zhujiemian_jindutiao.png", Size{FillWidth * share, 14})
            ->name("progress")
            ->anchor(0, .5f)
            ->pos(middle - FillWidth / 2, y);
    board->add<Label>(progress, 16, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(middle, y);
    board->add<Label>(missing, 18, COLOR_Q_3)->pos(middle, y -= 30);
    y -= 10;
    const std::pair<std::string_view, std::string> facts[] = {
        {"serverbattle_jifenhuode", std::to_string(now.score)},
        {"serverbattle_canzhanchangci", std::to_string(now.joinCount)},
        {"serverbattle_zhanlingweichengchangci", std::to_string(now.normalCount)},
        {"serverbattle_zhanlingwangchengchangci", std::to_string(now.kingCount)},
        {"serverbattle_lianzhanwagnchengcishu", std::to_string(now.kingContinueCount)},
        {"serverbattle_saijijieshushijian", L("serverbattle_saijijieshushijian1")}};
    for (const auto& [key, value] : facts) {
        board->add<Label>(L(key), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(60, y -= 36);
        board->add<Label>(value, 18, COLOR_NEW_5)->anchor(1, .5f)->pos(Own.width - 60, y);
    }
}

void ServerBattleSegReward::fillRow(ListRow& row) {
    const auto& [cfg, state] = _grades[std::size_t(row.index()) - 1];
    row.removeChildren();
    row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
    row.add<Sprite>(cfg->icon2)->size(56, 56)->pos(36, 40);
    row.add<RichText>("<fs24>" + cfg->nameColor + cfg->name + "<fs18>" + COLOR_NEW_5_STR +
                          L("serverbattle_jifendadao1") + COLOR_Q_6_STR + std::to_string(cfg->score) +
                          COLOR_NEW_5_STR + L("serverbattle_jifendadao2"),
                      18, COLOR_NEW_5)
        ->anchor(0, .5f)
        ->pos(12, Row.height - 18);
    float x = 74;
    for (const Reward& reward : cfg->awards)
        row.add<ItemCell>(reward)->scale(.8f)->anchor(0, .5f)->pos(std::exchange(x, x + 68), 36);
    constexpr Point End{Row.width - 62, 38};
    if (state != CanTake)
        return void(row.add<Sprite>(state == Taken ? "word/kuafugongchengzhan_yilingqu.png"
                                                   : "word/kuafugongchengzhan_weidacheng.png")
                        ->pos(End));
    row.add<Button>(UIUtil::GREEN, L("viprewarddaily_lingqu"), 20)
        ->size(104, 46)
        ->name("take" + std::to_string(row.index()))
        ->pos(End)
        ->onTap({this, [this, index = row.index()](Button*) { onTakeRewardClicked(index); }});
}

} // namespace
ZK_MODULE(ServerBattleSegReward)
} // namespace zk
