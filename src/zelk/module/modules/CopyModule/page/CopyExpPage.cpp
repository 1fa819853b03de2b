/*
 * Shows the waves of the tower in two horizontal lists over the same showList, cards above and
 * prizes below, with buttons to sweep and to go on. The progress lives in CopyManager and is read
 * afresh through tower(), so the page keeps nothing but pointers to its controls. Sweep and claim
 * go out as requests, and the handlers of the answers end up in update(), which works out the wave
 * to show first, moves both lists and builds the start button again. The controls must exist
 * before update() runs.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/page/CopyCards.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Tower.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr int OpenSound = 9255;
// The views are cut to whole items with their gaps: three cards make 3 * 256 + 2 * 30 = 828, five
// prizes make 5 * 150 + 4 * 20 = 830. firstCard, firstPrize and turn count on these three and
// five, so change them together.
constexpr Size Board{1060, 560}, Card{256, 255}, Cards{828, 255}, Prize{150, 164}, Track{830, 164};
constexpr float CardGap = 30, PrizeGap = 20; // whole ones fill the view
constexpr float CardsY = 142, BannerY = -2, TrackY = -98, ArrowX = 450;
constexpr Point SweepAt{-105, -236}, StartAt{105, -236};
constexpr Size MainButton{170, 58};

// The experience tower: wave after wave, with rewards for the first time that some of them are reached.
class CopyExpPage : public BasePage {
public:
    using BasePage::BasePage;
    void load(const Data& loadData = {}) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        // A root that still has its children keeps them, otherwise a second load would add the
        // controls twice. This comes before update(), which uses the pointers set here.
        if (_root->children().empty()) addControls();
        update();
        the<AudioManager>().playAudio(OpenSound);
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&CopyExpPage::onSwept, isRegister);
        registerCmd(&CopyExpPage::onReward, isRegister);
        registerCmd(&CopyExpPage::onTower, isRegister);
        addEvent(EventName::COPY_MODULE_EXP_START_BATTLE_EVENT, &CopyExpPage::start, isRegister);
    }

private:
    static ExpTempData& tower() { return the<CopyManager>().getExpTempData(); }
    // The wave to fight next today: with 12 done it is 13. It may lie past maxWave, which update()
    // and start() check for.
    static int next() { return addClamped(tower().expCopyMaxWaveDaily, 1); }
    static int nextPrize(int wave) { return the<CopyManager>().getExpCopyNextFirstRewardWave(wave); }
    static int rowCount() { return int(tower().showList.size()); }
    // Rows count from one and showList from zero, so row 1 reads entry 0. The index must lie
    // between 1 and rowCount().
    static const ExpTempData::Row& rowOf(const ListRow& row) { return tower().showList[std::size_t(row.index()) - 1]; }
    // Where a wave stands, 0 for nowhere.
    static int placeOf(int wave) {
        const auto& rows = tower().showList;
        auto found = std::ranges::find(rows, wave, &ExpTempData::Row::wave);
        return found == rows.end() ? 0 : int(found - rows.begin()) + 1;
    }

    void addControls() {
        _root->add<Sprite9>("image/duanzao_ditu.png", Board);
        _cards = _root->add<ListView>(Cards, Card.width, ListView::Horizontal)->anchor(.5f, .5f)->pos(0, CardsY);
        _cards->gap(CardGap)->rows({this, &CopyExpPage::rowCount}, {this, &CopyExpPage::fillCard});
        _root->add<Sprite>("word/fuben_zi_shoutongjiangli.png")->pos(0, BannerY);
        _track = _root->add<ListView>(Track, Prize.width, ListView::Horizontal)->anchor(.5f, .5f)->pos(0, TrackY);
        _track->gap(PrizeGap)->rows({this, &CopyExpPage::rowCount}, {this, &CopyExpPage::fillPrize});
        _track->onRowTap({this, [this](ListRow& row, Point) { take(rowOf(row)); }});
        for (int way : {-1, 1})
            _root->add<Button>("#common2plist/tongyong_jiantou.png")
                ->scaleX(float(-way))
                ->pos(float(way) * ArrowX, TrackY)
                ->onTap({this, [this, way] { turn(way); }});
        _sweep = _root->add<Button>(UIUtil::GREEN)->face("word/fuben_zi_yijianshaodang.png")->size(MainButton);
        _sweep->pos(SweepAt)->onTap({this, [this] { request(CGAccomplishTowerCopyReq{CopyDef::ExpTower}); }});
        _hint = CopyHall::addSweepHint(_root.get(), _sweep);
        _start = _root->add<Node>()->pos(StartAt);
    }

    // ---- what it shows

    void update() {
        // Written to the shared data before the lists are shown, because firstCard and fillCard
        // both read it.
        tower().expCurFirstWave = nextPrize(next());
        if (_cards->show(firstCard())) _cards->toRow(firstCard());
        if (_track->show(firstPrize())) _track->toRow(firstPrize());
        // The button is made anew each time, since it carries either a text with the next wave or,
        // when the tower is done, a picture and no text.
        _start->removeChildren();
        bool isDone = next() > tower().maxWave;
        auto* start = _start->add<Button>(UIUtil::YELLOW_FLOWER, isDone ? "" : L("copy_new_anniu_jixu", next()));
        start->size(MainButton)->grey(isDone)->onTap({this, &CopyExpPage::start});
        if (isDone) start->face("word/fuben_zi_yiquanbutongguan.png");

        // There is something to sweep only while the best wave ever lies above today's: with 30
        // ever and 12 today the dot and the hint show, with 30 and 30 they are gone and the button
        // is grey.
        bool canSweep = tower().expCopyMaxWaveHistory > tower().expCopyMaxWaveDaily;
        _sweep->grey(tower().expCopyMaxWaveHistory == tower().expCopyMaxWaveDaily, true);
        UIUtil::updateObjRedWid(_sweep, canSweep);
        _hint->visible(canSweep);
    }
    static int firstCard() {
        // With the tower done today the last three cards fill the view: of 10 rows, row 8 comes
        // first.
        if (tower().expCopyMaxWaveDaily >= tower().maxWave) return std::max(1, rowCount() - 2);
        // One row earlier puts the current card in the middle of the three: place 5 starts the
        // view at 4. A wave that is not listed has place 0, which ends up at row 1.
        return std::max(1, placeOf(tower().expCurFirstWave) - 1);
    }
    static int firstPrize() {
        // With the last prize claimed, the last five fill the view: of 12 rows, row 8 comes first.
        if (tower().expCopyFirstRewardFlag >= tower().maxWave) return std::max(1, rowCount() - 4);
        int prize = nextPrize(addClamped(tower().expCopyFirstRewardFlag, 1)), reached = tower().expCopyMaxWaveHistory;
        // Nothing waits to be claimed, so the coming prize goes to the middle of the five: place 6
        // starts the view at 4.
        if (reached < prize) return std::max(1, placeOf(prize) - 2);
        return prize < reached ? std::max(1, placeOf(prize)) : 1;
    }

    void fillCard(ListRow& row) {
        const auto& wave = rowOf(row);
        int current = tower().expCurFirstWave;
        Point middle{Card.width / 2, Card.height / 2};
        row.removeChildren();
        auto* picture = row.add<Sprite>(wave.image.empty() ? "image/fuben_changjing.png" : wave.image);
        picture->size(244, 216)->grey(wave.wave != current)->pos(middle + Point{0, 16});
        row.add<Sprite9>("image/fuben_zi_shaodangdi.png", Size{200, 40})->pos(middle.x, 24);
        row.add<Label>(wave.title, 20, COLOR_NEW_12)->pos(middle.x, 24);
        // With the current wave at 30, card 20 gets the stamp while 30 and 40 do not. At 0 there
        // is no wave to compare with, so the cards are stamped as soon as one wave was done today.
        bool isDone = current ? wave.wave < current : tower().expCopyMaxWaveDaily > 0;
        if (isDone) row.add<Sprite>("word/fuben_jinriyitongguan.png")->pos(middle + Point{0, 16});
    }

    void fillPrize(ListRow& row) {
        // Half a line is (150 + 20) / 2 = 85 wide and runs from the middle of the cell 10 past its
        // edge. The halves of two neighbours thus meet in the middle of the gap of 20.
        constexpr float LineY = 34, Middle = Prize.width / 2, Thick = 8, Half = (Prize.width + PrizeGap) / 2;
        const auto& wave = rowOf(row);
        int reached = tower().expCopyMaxWaveHistory, last = rowCount();
        bool isReached = wave.wave <= reached, isTaken = wave.wave <= tower().expCopyFirstRewardFlag;
        row.removeChildren();
        auto connect = [&](float x, bool isFilled) {
            row.add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{Half, Thick + 4})->pos(x, LineY);
            if (isFilled) row.add<Sprite9>("image/zhujiemian_jindutiao.png", Size{Half, Thick})->pos(x, LineY);
        };
        if (row.index() > 1) connect(Middle - Half / 2, isReached);
        // Counted from zero, the row's own index is the next entry: row 3 looks at the fourth
        // wave. The right half is therefore filled exactly when the neighbour fills its left one,
        // and the line has no break in colour.
        if (row.index() < last) connect(Middle + Half / 2, tower().showList[std::size_t(row.index())].wave <= reached);
        row.add<Sprite>("image/fuben_bodian.png")->grey(!isReached)->pos(Middle, LineY);
        row.add<Label>(L("copy_new_wenben_dijibo", wave.wave), 18, isReached ? COLOR_NEW_12 : COLOR_9)->pos(Middle, 12);
        auto* chest = row.add<Sprite>(isTaken ? "image/fuben_baoxiangb.png" : "image/fuben_baoxianga.png");
        chest->size(72, 72)->grey(!isReached)->pos(Middle, 96);
        if (isReached && !isTaken) UIUtil::updateObjRedWid(chest, true);
        if (isTaken) row.add<Sprite>("word/fuben_yilingqu.png")->pos(Middle, 96);
    }

    void turn(int way) {
        // A turn is 830 + 20 = 850, five prizes of 170 each, so whole ones stay in view. The clamp
        // stops it at both ends.
        _track->scroll(
            {std::clamp(_track->scroll().x + float(way) * (Track.width + PrizeGap), 0.f, _track->range().x), 0});
    }

    // ---- what can be done

    // What is reached is claimed, all at once; of the rest he sees what it brings.
    void take(const ExpTempData::Row& wave) {
        // With prizes claimed up to 20 and wave 45 reached, a tap on 20 does nothing, a tap on 30
        // sends 45, and a tap on 50 lists the rewards.
        if (wave.wave <= tower().expCopyFirstRewardFlag) return;
        if (wave.wave <= tower().expCopyMaxWaveHistory)
            return request(CGGetExpTowerFirstRewardReq{tower().expCopyMaxWaveHistory});
        CopyTipsData tips{.funcName = "showExpRewardTips", .title = L("copy_new_wenben_jianli")};
        for (const Reward& reward : wave.firstReward)
            if (const ItemConfig* item = the<BagManager>().getItemCfg(reward.itemId))
                tips.txtList.push_back(L("copy_new_jingyanjiangli",
                                         GameUtil::getQualityRGBString(item->quality, 2) + item->name, reward.count));
        the<ModuleManager>().openOrTell(std::move(tips));
    }
    void start() {
        // Checked here and not only by greying the button, because the start event leads here too.
        if (next() > tower().maxWave) return the<TipsWordManager>().showKey("copy_new_yijingzuigaoceng");
        CopyHall::enter({.worldId = CopyDef::COPY_ID_EXP_TOWER, .line = next()});
    }

    void onSwept(const GCAccomplishTowerCopyRsp& answer) {
        // The same answer serves more than one kind of tower, and the realm page listens to it as
        // well, so those of another type are passed over.
        if (answer.copyType != CopyDef::ExpTower) return;
        update();
        CopyHall::showSweepResult(answer.rewardItemList);
    }
    void onReward(const GCGetExpTowerFirstRewardRsp&) { update(); }
    void onTower(const GCGetExpTowerInfoRsp&) { update(); }

    ListView *_cards = nullptr, *_track = nullptr;
    Button* _sweep = nullptr;
    Node* _start = nullptr;
    Node* _hint = nullptr;
};

} // namespace
ZK_PAGE(CopyExpPage)
} // namespace zk
