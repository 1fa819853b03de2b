/*
 * Shows how a guild stands in the war over the territories and lets the player collect the chests
 * of the day. The constructor builds the nodes, and loading the page asks the server for the state
 * of the war. The answer sets _territory, _merit and _chests, which updatePage draws; a further
 * request then brings which chests have been claimed. Later merit updates open more chests without
 * asking again, unless merit has fallen. Chest 0 is the leader's and 1 to 4 are for merit, in
 * _chests, _boxes and the requests alike.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/fight/TerritoryWarTime.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Activity.h"
#include "protocol/Territory.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

// Territory ids run from 1 to 10. Row 11 supplies the chests of a guild that holds none, so it
// must stay outside the range that holdsTerritory accepts.
constexpr int Territories = 10, WithoutTerritory = 11; // rows of their table
constexpr int MeritChests = 4, LeaderChest = 0;
constexpr float BarLength = 770, Marks[MeritChests] = {100, 300, 480, 660};
constexpr Size Place{520, 232}, Facts{528, 232}, Chests{1060, 256}, ChestSize{90, 90};
constexpr Point BarStart{-330, -42}; // of its left end, from the middle of the chests' board

struct Chest {
    std::int64_t limit = 0; // merit of the day
    std::vector<Reward> items{};
    AMState state = AMState::kDisable;
};

// How far the bar reaches: to the mark of the last chest, or half way to the next one.
float barFor(std::int64_t merit, const std::vector<Chest>& chests) {
    // A later chest overrides an earlier one, so last ends as the highest index whose limit is
    // reached, and 0 means none. Index 0 is skipped because the leader's chest has no place on the
    // bar.
    int last = 0;
    for (int i = 1; i < int(chests.size()) && i <= MeritChests; ++i)
        if (merit > 0 && chests[std::size_t(i)].limit <= merit) last = i;
    if (merit <= 0) return 0;
    // With limits 100, 200, 300 and 400, a merit of 40 gives 50, exactly 100 gives 100, 150 gives
    // (100 + 300) / 2 = 200, and 500 fills all 770.
    if (!last) return Marks[0] / 2;
    if (merit == chests[std::size_t(last)].limit) return Marks[last - 1];
    // Without this case the fourth chest would read Marks past its end.
    return last == MeritChests ? BarLength : (Marks[last - 1] + Marks[last]) / 2;
}

// The leader's chest and then those for merit.
std::vector<Chest> chestsOf(int territory) {
    const LigeanceWelfareConfig* cfg = require<LigeanceWelfareConfig>().find(territory);
    if (!cfg) return {};
    // The leader's chest takes index 0 with limit 0, which is why code that compares merit with
    // limits starts from 1.
    std::vector<Chest> chests{{0, cfg->masterAwards}};
    for (const auto& chest : cfg->welfare) chests.push_back({chest.threshold, chest.items});
    return chests;
}

std::string nameOf(int territory) {
    const LigeanceWelfareConfig* cfg = require<LigeanceWelfareConfig>().find(territory);
    return cfg && !cfg->name1.empty() ? cfg->name1 : L("SearchPop_wu");
}

// Ids up to 10 stand for guilds that don't exist.
bool isGuild(const GangId& id) { return std::strtoull(id.c_str(), nullptr, 10) > 10; }

// A null chest, an empty one and one whose items are all unknown to BagManager end the same way:
// with the single line named by instead.
std::string itemLines(const Chest* chest, std::string_view instead) {
    constexpr std::string_view Indent = "\n   ";
    std::string lines;
    for (const Reward& item : chest ? chest->items : std::vector<Reward>())
        if (const ItemConfig* cfg = the<BagManager>().getItemCfg(item.itemId))
            lines += std::string(Indent) +
                     L("copy_new_wuping", GameUtil::getQualityRGBString(cfg->quality, 3) + cfg->name, item.count);
    if (lines.empty()) lines = std::string(Indent) + L(instead);
    return lines + COLOR_NEW_12_STR;
}

} // namespace

// The guild in the war over the territories: what it holds, whom it meets next, and the chests of the day.
class GangCityPage : public BasePage {
public:
    explicit GangCityPage(Node* container) : BasePage(container) {
        addFacts();
        addChests();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangCityPage::onGCGetLiegeanceDataRsp, isRegister);
        registerCmd(&GangCityPage::onGCGetLigeanceAwardsRsp, isRegister);
        registerCmd(&GangCityPage::onGCPlayerDataUpdata, isRegister);
    }
    void doLoad(const Data&) override { ask(); }

private:
    // ---- what is always there

    void addFacts() {
        _root->add<Sprite>("image/xianmengzhanba.jpg")->size(Place)->pos(-270, 134);
        auto* paper = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Facts)->pos(266, 134);
        // The index of a head is also its index in _facts, which other methods use as a plain
        // number, so a new head needs a larger array and a look at those numbers. The rows fall
        // from y = 208 to 88.
        constexpr std::string_view Heads[] = {"当前领地：", "下次争夺：", "对手仙盟：", "下次开启：", "今日战功："};
        float y = Facts.height - 24;
        for (std::size_t i = 0; i < std::size(Heads); ++i, y -= 30) {
            paper->add<Label>(Heads[i], 18, COLOR_NEW_6)->anchor(0, .5f)->pos(24, y);
            _facts[i] = paper->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(122, y);
        }
        // The tap handler keeps screen as a view, not a copy of the text, so the names passed here
        // must outlive the button, as literals do.
        auto addWay = [&](float x, std::string_view label, std::string_view screen) {
            paper->add<Button>(UIUtil::BLUE, label, 20)->size(140, 50)->pos(x, 34)->onTap({this, [screen] {
                                                                                               the<ModuleManager>()
                                                                                                   .openOrTell(screen);
                                                                                           }});
        };
        addWay(Facts.width / 2 - 80, "领地攻略", "GangBattleStrategy");
        addWay(Facts.width / 2 + 80, "捐献", "GangDonate");
    }

    void addChests() {
        auto* in = _root->add<Sprite9>("image/duanzao_ditu.png", Chests)->pos(0, -122)->add<Node>();
        in->pos(Chests.width / 2, Chests.height / 2);
        in->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{BarLength + 4, 13})
            ->anchor(0, .5f)
            ->pos(BarStart.x - 2, BarStart.y);
        _bar = in->add<ProgressBar>("image/zhujiemian_jindutiao.png", Size{BarLength, 9});
        _bar->name("merit")->anchor(0, .5f)->pos(BarStart);
        addChest(in, LeaderChest, -440)->add<Label>("盟主奖励", 18, COLOR_Q_9)->pos(ChestSize.width / 2, -22);
        for (int i = 1; i <= MeritChests; ++i) {
            Node* chest = addChest(in, i, BarStart.x + Marks[i - 1]);
            _limits[i - 1] = chest->add<Node>()->pos(ChestSize.width / 2, -52);
            _locks[i - 1] = chest->add<Node>()->pos(ChestSize.width / 2, ChestSize.height + 10);
        }
    }
    Node* addChest(Node* in, int index, float x) {
        auto* chest = in->add<Button>("image/fuli_baoxiang4.png")->size(ChestSize)->pos(x, 26);
        chest->name("chest" + std::to_string(index))->clickInterval(500)->onTap({this, [this, index] {
                                                                                     onChest(index);
                                                                                 }});
        _boxes[index] = chest;
        _marks[index] = chest->add<Sprite>("word/fuli_yilingqua.png")->pos(ChestSize.width / 2, 40);
        _marks[index]->visible(false);
        return chest;
    }

    // ---- as it stands

    void ask() { request(CGGetLiegeanceDataReq{}); }
    bool holdsTerritory() const { return _territory >= 1 && _territory <= Territories; }

    void updatePage() {
        auto& gang = the<GangManager>();
        _facts[4]->text(std::to_string(_merit));
        for (int i = 0; i <= MeritChests; ++i) {
            const Chest* chest = i < int(_chests.size()) ? &_chests[std::size_t(i)] : nullptr;
            AMState state = chest ? chest->state : AMState::kDisable;
            // A chest is grey unless it can be collected. The leader's chest is the exception: for
            // other members it keeps its colours, and for the leader it follows the rule.
            bool isGrey = state != AMState::kCanGet && (i != LeaderChest || gang.isGangBangZhu());
            UIUtil::setGray(_boxes[i], isGrey);
            UIUtil::updateObjRedWid(_boxes[i], state == AMState::kCanGet);
            _marks[i]->visible(state == AMState::kGot);
            if (i != LeaderChest) showLimit(i, chest);
        }
        _bar->percent(100 * barFor(_merit, _chests) / BarLength);
    }
    void showLimit(int index, const Chest* chest) {
        Node *limit = _limits[index - 1], *lock = _locks[index - 1];
        limit->removeChildren();
        lock->removeChildren();
        lock->add<Sprite>(index == 1 || holdsTerritory() ? "word/bangpai_zi_yijiesuo.png"
                                                         : "word/bangpai_zi_weijiesuo.png");
        if (!chest) return;
        auto* caption = limit->add<Label>(L("copy_new_jinrizhangong"), 18, COLOR_NEW_12)->anchor(0, .5f);
        auto* number = limit->add<Node>();
        // The digits must be in place before the width is measured. They are drawn at .6, so their
        // width counts at .6 too: a caption of 90 and digits of 100 make 90 + 6 + 60 = 156, and
        // the pair starts at -78 to stand centred.
        GameUtil::numToPic(number, chest->limit, NumCol::ZHANLI);
        number->scale(.6f);
        float width = caption->width() + 6 + number->width() * .6f;
        caption->pos(-width / 2, 0);
        number->anchor(0, .5f)->pos(-width / 2 + caption->width() + 6, 0);
    }

    // ---- chests

    void onChest(int index) {
        if (index >= int(_chests.size())) return;
        const Chest& chest = _chests[std::size_t(index)];
        if (chest.state == AMState::kCanGet)
            return request(CGGetLigeanceAwardsReq{index == LeaderChest ? 2 : 1, index});
        // The order of the cases decides the message: a claimed chest says so whatever else holds,
        // and the leader's chest of a guild without territory names the territory first, not the
        // rank.
        the<TipsWordManager>().showKey(chest.state == AMState::kGot      ? "fuli_yilingqu"
                                       : index != 1 && !holdsTerritory() ? "copy_tips_xianmengmeilingdi"
                                       : index == LeaderChest            ? "只有盟主才能领取"
                                                                         : "copy_tips_zhangongbuzu");
        // The tip sets this chest beside the same one of territory 1. A guild that already holds
        // territory 1 leaves top empty, so itemLines writes its fallback there instead of
        // repeating the prizes.
        std::vector<Chest> top = _territory == 1 ? std::vector<Chest>() : chestsOf(1);
        the<ModuleManager>().openOrTell(CopyTipsData{
            .funcName = "showGangCityRewardTips",
            .txt =
                L("copy_new_dangqianjiangli", itemLines(&chest, "SearchPop_wu"),
                  itemLines(index < int(top.size()) ? &top[std::size_t(index)] : nullptr, "copy_new_yidadaozuigao"))});
    }

    // Only closed chests change here, so one marked as claimed is not opened again and repeated
    // calls do no harm. A chest without items stays closed however high the merit.
    void openReached() {
        for (std::size_t i = 1; i < _chests.size(); ++i)
            if (_chests[i].state == AMState::kDisable && !_chests[i].items.empty() && _merit >= _chests[i].limit)
                _chests[i].state = AMState::kCanGet;
    }

    // ---- what the server tells

    void onGCGetLiegeanceDataRsp(const GCGetLiegeanceDataRsp& answer) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (!human) return;
        GangId own = human->getGangId();
        std::string next = L("SearchPop_wu"), rival = next;
        _territory = 0;
        for (const auto& [territory, holder] : answer.ligeanceToGangData)
            if (isGuild(own) && holder.gangId == own && territory >= 1 && territory <= Territories)
                _territory = territory;
        for (const auto& [slot, entrant] : answer.ligeanceList) {
            if (!isGuild(own) || entrant.gangId != own || slot < 1 || slot > Territories) continue;
            // Slots meet in pairs, 1 with 2, 3 with 4 and so on: slot 3 is odd and meets 4, slot 4
            // meets 3. The rival keeps its default word when the other slot is empty or not held
            // by a guild.
            int other = slot % 2 ? slot + 1 : slot - 1;
            next = nameOf(other);
            auto found = answer.ligeanceList.find(other);
            if (found != answer.ligeanceList.end() && isGuild(found->second.gangId)) rival = found->second.gangName;
        }
        _facts[0]->text(holdsTerritory() ? nameOf(_territory) + L("copy_new_dijicheng", _territory)
                                         : L("SearchPop_wu"));
        _facts[1]->text(next);
        _facts[2]->text(GameUtil::getStringByWidth(rival, Facts.width - 146, 18));
        showNextTime();

        _merit = human->getDayGangMoney();
        // The fresh list forgets what was claimed, and onGCGetLigeanceAwardsRsp marks it again.
        // openReached needs both _merit and _chests set before it runs.
        _chests = chestsOf(holdsTerritory() ? _territory : WithoutTerritory);
        if (!_chests.empty() && holdsTerritory() && the<GangManager>().isGangBangZhu())
            _chests[LeaderChest].state = AMState::kCanGet;
        openReached();
        request(CGGetLigeanceAwardsInfoReq{});
        updatePage();
    }
    void showNextTime() {
        if (std::string next = nextTerritoryWar(); !next.empty()) _facts[3]->text(next);
    }

    void onGCGetLigeanceAwardsRsp(const GCGetLigeanceAwardsRsp& answer) {
        request(CGGetLigeanceRedStateReq{});
        // The last digit counts the merit chests claimed, in order from the first, and a value of
        // 10 or more means the leader's chest is claimed too: 13 marks chests 0, 1, 2 and 3, while
        // 2 marks 1 and 2.
        int flag = answer.ligeanceLevelAwardFlag, claimed = flag > 0 ? flag % 10 : 0;
        if (flag >= 10 && !_chests.empty()) _chests[LeaderChest].state = AMState::kGot;
        for (std::size_t i = 1; i < _chests.size() && int(i) <= claimed; ++i) _chests[i].state = AMState::kGot;
        updatePage();
    }

    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
        auto merit = RoleManager::valueIn(update, RoleProp::dayGangMoney);
        if (_chests.empty() || !merit || *merit == _merit) return;
        // exchange stores the new value and hands back the old one for the comparison. A fall, say
        // from 500 to 20, calls for fresh data, because openReached can't close a chest or clear a
        // claim.
        if (*merit < std::exchange(_merit, *merit)) ask(); // a new day has begun
        openReached();
        updatePage();
    }

    int _territory = 0;         // 0 without one
    std::int64_t _merit = 0;    // of the day
    std::vector<Chest> _chests; // empty until the server has told how it stands
    Label* _facts[5];
    ProgressBar* _bar;
    Button* _boxes[MeritChests + 1];
    Node *_marks[MeritChests + 1], *_limits[MeritChests], *_locks[MeritChests];
};
ZK_PAGE(GangCityPage)

} // namespace zk
