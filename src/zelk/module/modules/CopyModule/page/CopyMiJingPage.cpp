/*
 * Shows the storeys of the realm as pages of a horizontal list, with ten checkpoints on a page,
 * and lets the player start or sweep. Progress is read through realm() from CopyManager, while the
 * page holds the storey configurations, the shown page counted from one, and whether a glide is
 * under way. Arrows and the release of a finger both end in glide(), which sets _shown to its goal
 * at once and blocks the arrows until it arrives. update() reloads the list at _shown after a load
 * or an answer.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/page/CopyCards.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Tower.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Storey{810, 400};
constexpr float PagerY = 66, TurnTime = .2f, ArrowX = 450;
constexpr int WavesApart = 3; // from one checkpoint to the next
// Measured from the middle of the storey. There are ten of them, so with three waves from one to
// the next they stand for the waves 3 to 30, and another point would add another wave.
constexpr Point Checkpoints[] = {{-210, 78}, {-60, 66},   {100, 65}, {232, 90},    {330, -18},
                                 {243, -80}, {125, -120}, {0, -130}, {-135, -120}, {-306, -90}};
constexpr float MarkAbove = 90, CellsAbove = 46, CellScale = .78f, CellStep = 60;
constexpr Point NameAt{-315, 172}, LevelAt{0, -176}, NextAt{-390, -216}, SweepAt{170, -216}, StartAt{360, -216};
constexpr Size MainButton{170, 58};
constexpr Color Edge{20, 30, 38, 255};

// The secret realm, a storey on a page, with its checkpoints and what they pay.
class CopyMiJingPage : public BasePage {
public:
    using BasePage::BasePage;
    void load(const Data& loadData = {}) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        if (_root->children().empty()) addControls();
        // Filled before anything else is worked out, because top() and pages() depend on it.
        _storeys = the<CopyManager>().getMiJingCfg();
        // With all of 20 storeys cleared today current() is 21, and page 20 is shown. The inner
        // max keeps the bounds in order when there are no storeys.
        _shown = std::clamp(current(), 1, std::max(1, top()));
        update();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&CopyMiJingPage::onSwept, isRegister);
        registerCmd(&CopyMiJingPage::onRealm, isRegister);
    }

private:
    static MiJingData& realm() { return the<CopyManager>().getMiJingData(); }
    static int current() { return addClamped(realm().nimbusCopyDailyNum, 1); } // to be cleared next
    int top() const { return int(_storeys.size()); }
    // The player can leaf as far as the storey after the best he ever cleared: 7 of 20 gives 8
    // pages, 20 of 20 stays at 20. The limit also keeps fill() inside _storeys.
    int pages() const { return std::clamp(addClamped(realm().nimbusCopyHistoryNum, 1), 0, top()); }

    void addControls() {
        _root->add<Sprite9>("image/fuben_luomodi.png", Size{1060, 560});
        _pager = _root->add<ListView>(Storey, Storey.width, ListView::Horizontal)->anchor(.5f, .5f)->pos(0, PagerY);
        _pager->showBar(false)->onScroll({this, &CopyMiJingPage::onScroll});
        _pager->rows({this, &CopyMiJingPage::pages}, {this, &CopyMiJingPage::fill});
        for (int way : {-1, 1})
            _root->add<Button>("#common2plist/tongyong_jiantou.png")
                ->scaleX(float(-way))
                ->pos(float(way) * ArrowX, PagerY)
                ->onTap({this, [this, way] { turnTo(_shown + way); }});
        auto* caption = _root->add<Label>(L("copy_new_dangqianketiaozhan"), 20, COLOR_Q_9)->anchor(0, .5f)->pos(NextAt);
        _next = _root->add<Label>("", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(NextAt + Point{caption->width() + 4, 0});
        _sweep = _root->add<Button>(UIUtil::GREEN)->face("word/fuben_zi_yijianshaodang.png")->size(MainButton);
        _sweep->pos(SweepAt)->onTap({this, [this] { request(CGAccomplishTowerCopyReq{CopyDef::MiJing}); }});
        _hint = CopyHall::addSweepHint(_root.get(), _sweep);
        _root->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/fuben_zi_kaishitiaozhan.png")
            ->size(MainButton)
            ->pos(StartAt)
            ->onTap({this, &CopyMiJingPage::start});
    }

    void update() {
        // With 4 storeys cleared today and wave 6 of the next one done, this says storey 5, wave
        // 7.
        _next->text(current() > top() ? L("copy_new_yitongguansuoyou")
                                      : L("copy_new_cengguan", current(), addClamped(realm().nimbusCopyDailyWave, 1)));
        bool canSweep = realm().nimbusCopyDailyNum < realm().nimbusCopyHistoryNum;
        _sweep->grey(!canSweep, true);
        _hint->visible(canSweep);
        // The reload keeps the page the player is looking at. A glide counts as over from here on,
        // or turnTo would go on refusing the arrows.
        _pager->reload(_shown);
        _isMoving = false;
    }

    void fill(ListRow& row) {
        int number = row.index();
        const MiJingConfig& storey = *_storeys[std::size_t(number) - 1];
        row.removeChildren();
        row.add<Sprite>("image/fuben_luomochangjing.png")->size(Storey)->anchor(0, 0);
        // A node in the middle of the storey, so that the points below can be given relative to
        // the centre.
        auto* in = row.add<Node>()->pos(Storey.width / 2, Storey.height / 2);
        in->add<Sprite9>("image/fuben_zi_shaodangdi.png", Size{150, 40})->pos(NameAt);
        in->add<Label>(L("copy_new_ceng", number), 22, COLOR_NEW_12)->pos(NameAt);
        for (int i = 0; i < int(std::size(Checkpoints)); ++i) addCheckpoint(in, storey, number, i);
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(storey.copyId);
        if (copy && copy->level > the<RoleManager>().getLevel())
            in->add<Label>(L("copy_new_dengjijiesuofuben", copy->level), 22, COLOR_NEW_14)
                ->outline(Edge, 2)
                ->pos(LevelAt);
    }

    void addCheckpoint(Node* in, const MiJingConfig& storey, int number, int i) {
        int wave = WavesApart * (i + 1);
        Point at = Checkpoints[i];
        in->add<Sprite>("image/fuben_kadian.png")->pos(at);
        in->add<Label>(std::to_string(wave), 18, COLOR_NEW_12)->outline(Edge, 2)->pos(at);
        // Rewards are found by wave number; a checkpoint without an entry has just its mark and
        // its number.
        if (auto special = storey.specialWaveReward.find(wave); special != storey.specialWaveReward.end()) {
            in->add<Sprite>("word/fuben_zi_tongguanjianglia.png")->pos(at + Point{0, MarkAbove});
            // The step is divided by the scale, 60 / .78 or about 77, so that it comes to 60 again
            // once the row is scaled down.
            in->add<RewardRow>(RewardRowOptions{.step = CellStep / CellScale, .scale = CellScale})
                ->show(special->second)
                ->pos(at + Point{0, CellsAbove});
        }
        // Storeys before the current one are stamped throughout, the current one up to the last
        // wave done: at wave 7 the checkpoints 3 and 6 have the stamp, and 9 does not.
        if (number < current() || (number == current() && wave <= realm().nimbusCopyDailyWave))
            in->add<Sprite>("word/fuben_yitongguan.png")->pos(at);
    }

    // ---- turning the pages

    void turnTo(int storey) {
        // Taps during a glide are dropped, so two quick ones turn a single page.
        if (_isMoving || storey < 1 || storey > pages()) return;
        glide(storey, TurnTime);
    }
    void glide(int storey, float time) {
        _isMoving = true;
        _shown = storey;
        _pager->scrollTo({float(storey - 1) * Storey.width, 0}, time, {this, [this] { _isMoving = false; }});
    }
    // Let go, it glides on to the page that was pulled in by more than a half.
    void onScroll(const ScrollView::Event& event) {
        if (event.kind == ScrollView::Event::Began) _isMoving = false; // the finger has caught it on its way
        if (event.kind != ScrollView::Event::Ended) return;
        // How far the list was pulled from the shown page, in pages and with a sign: page 3 rests
        // at 1620, so a scroll of 1134 gives 1.4 - 2 = -.6.
        float way = _pager->scroll().x / Storey.width - float(_shown - 1);
        // At half a page or less it goes back to where it was. The -.6 from above gives -1, so
        // page 3 moves to page 2.
        int turned = std::abs(way) > .5f ? int(std::ceil(std::abs(way))) * (way < 0 ? -1 : 1) : 0;
        int to = std::clamp(_shown + turned, 1, std::max(1, pages()));
        // The time follows the way that is left, but is never under half of TurnTime: .4 of a page
        // would take .08 seconds and gets .1.
        glide(to, TurnTime * std::max(.5f, std::abs(float(to - _shown) - way)));
    }

    // ---- what can be done

    void start() {
        auto& tips = the<TipsWordManager>();
        // This must come before the lookup below, as a current() past the top has no entry in
        // _storeys.
        if (current() > top()) return tips.showKey("copy_new_yitongguansuoyou");
        int copyId = _storeys[std::size_t(std::max(1, current())) - 1]->copyId;
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(copyId);
        if (!copy) return;
        if (copy->level > the<RoleManager>().getLevel()) return tips.showKey("copy_tips_dengjibuzubunengjinru");
        // The fight goes on after the last wave done today: with 6 done it enters at 7.
        CopyHall::enter({.worldId = copyId, .line = addClamped(realm().nimbusCopyDailyWave, 1)});
    }

    void onSwept(const GCAccomplishTowerCopyRsp& answer) {
        if (answer.copyType != CopyDef::MiJing) return;
        // The answer is written to the shared data first, because update() reads from there. Wave
        // 0 means that the next storey begins at its first wave.
        realm().nimbusCopyDailyNum = answer.dailyNum;
        realm().nimbusCopyDailyWave = 0;
        update();
        CopyHall::showSweepResult(answer.rewardItemList);
    }

    void onRealm(const GCGetMiJingInfoRsp&) { update(); } // a new day begins at the first storey

    std::vector<MiJingConfig*> _storeys;
    int _shown = 1;
    bool _isMoving = false;
    ListView* _pager = nullptr;
    Label* _next = nullptr;
    Button* _sweep = nullptr;
    Node* _hint = nullptr;
};

} // namespace
ZK_PAGE(CopyMiJingPage)
} // namespace zk
