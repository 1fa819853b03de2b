/*
 * Shows ten hearts, the bonus lines of both partners, a sheet of attributes and a box for the next
 * upgrade, with values taken from LoveManager. Loading sends a request; its answer and the answer
 * to an upgrade both lead to draw(), which reads the manager and not the message, so the manager
 * must hold the new state by then. draw() also stores the cost and whether the top is reached, and
 * later taps and changes of honey are judged by these. A change of the honey value renews just the
 * amount held.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "module/BasePage.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/util/GameUtil.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;
using love::AttributeSheet;

constexpr int Hearts = 10;
constexpr float HeartsY = 46, CoupleY = -178, TitleY = 246, AttributesHeight = 290, UpgradeHeight = 262;
constexpr std::uint32_t Centre = 0x9410003D;

// They stand around the middle in the shape of a heart, from its notch on.
constexpr Point Places[Hearts] = {{0, 112},  {86, 152},   {172, 118}, {206, 36},   {140, -66},
                                  {0, -150}, {-140, -66}, {-206, 36}, {-172, 118}, {-86, 152}};

// The conjugal tie: ten hearts for each step.
class LovePanel : public BasePage {
public:
    explicit LovePanel(Node* container) : BasePage(container) {
        Node* stage = love::addStage(_root.get());
        stage->add<Sprite9>("image/zhanchang_biaotou.png", Size{240, 44})->pos(0, TitleY);
        _title = stage->add<Label>("", 24, COLOR_NEW_12)->pos(0, TitleY);
        love::addHelp(stage, "love_flag_tipsName", "love_flag_tipsDesc");
        _movie = ZelkUtil::playMovie({.movieName = Centre, .parent = stage, .y = HeartsY, .loopTime = -1});
        _marker = stage->add<Sprite>("image/jineng_xuanzhong.png")->size(60, 60)->visible(false);
        // Hearts count from 1 as the levels do, while both arrays count from 0. Heart 1 is the
        // notch at (0, 112), which HeartsY lifts to y 158; heart 6 is the tip at (0, -150), which
        // ends at y -104.
        for (int i = 1; i <= Hearts; ++i)
            _hearts[i - 1] =
                stage->add<Sprite>("image/qingyuan_xin.png")->pos(Places[i - 1].x, HeartsY + Places[i - 1].y);
        _lines = stage->add<love::BonusLines>(love::BonusLines::Texts{.total = "love_sum_attr",
                                                                      .next = "love_active_tip",
                                                                      .own = L("love_my_love"),
                                                                      .other = L("love_third_person_love", "TA"),
                                                                      .level = "love_step"});
        _lines->pos(0, CoupleY);

        _attributes = _root->add<AttributeSheet>(AttributesHeight, .1f, 3.f);
        _attributes->pos(love::SideX, (love::Side.height - AttributesHeight) / 2);
        Node* sheet =
            love::addSheet(_root.get(), (UpgradeHeight - love::Side.height) / 2, UpgradeHeight, L("love_update_step"));
        _top = sheet->add<Label>(L("transPanel_yiDaZuiDaDengJi"), 24, COLOR_NEW_6)->visible(false);
        // The cost, the amount held, the button and the hint hang on this one node, so that draw()
        // can hide them together and show _top in their place. It must exist before addValue()
        // runs, which adds to it.
        _upgrade = sheet->add<Node>();
        _cost = addValue("love_consume", 58);
        _held = addValue("love_own", 18);
        _button = _upgrade->add<Button>(UIUtil::YELLOW_FLOWER, "提升情缘")->size(love::MainButton)->pos(0, -46);
        _button->onTap({this, &LovePanel::onUpgrade});
        _upgrade->add<Label>(L("love_link_tip"), 16, COLOR_Q_2)->pos(0, -102);
    }

    void dispose() override {
        // A repeated call must not reach the movie again.
        if (isDisposed()) return;
        _movie->dispose();
        BasePage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&LovePanel::onGCGetConjugalTieDataRsp, isRegister);
        registerCmd(&LovePanel::onGCGrowConjugalTieLevelRsp, isRegister);
        registerCmd(&LovePanel::onGCPlayerDataUpdata, isRegister);
    }
    void doLoad(const Data&) override { request(CGGetConjugalTieDataReq{}); }

private:
    // Returns the empty value label for the caller to keep and fill. The caption is anchored at
    // its right end, so a longer text grows leftwards from x -44 and not into the box beside it.
    Label* addValue(std::string_view caption, float y) {
        _upgrade->add<Label>(L(caption), 20, COLOR_NEW_6)->anchor(1, .5f)->pos(-44, y);
        _upgrade->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{190, 34})->pos(62, y);
        return _upgrade->add<Label>("", 20, COLOR_NEW_5)->pos(62, y);
    }

    void onGCGetConjugalTieDataRsp(const GCGetConjugalTieDataRsp&) { draw(); }
    void onGCGrowConjugalTieLevelRsp(const GCGrowConjugalTieLevelRsp&) { draw(); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
        if (RoleManager::valueIn(changes, RoleProp::honeyValue)) drawHeld();
    }

    // Counts as 0 while there is no player record, so a positive cost is then out of reach.
    std::int64_t held() const {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        return human ? human->getHoneyValue() : 0;
    }

    void draw() {
        auto& manager = the<LoveManager>();
        const auto& tie = manager.getTie();
        // Once true, this stays true for the life of the page, whatever the manager says later.
        _isTop = _isTop || manager.isMaxLoveStepAndLevel();
        bool isDivorced = manager.isDivorece();
        // A married pair is rated by the partner who is behind: steps 5 and 3 give 3. Without a
        // marriage the other's step is left out, and 5 stays 5.
        int lower = manager.isMarry() ? std::min(tie.conjugalTieStep, tie.otherConjugalTieStep) : tie.conjugalTieStep;
        auto bonus =
            love::Bonus::of(lower, isDivorced, [&](int step) { return manager.getConjugalTieAttrAddRate(step); });
        _title->text(L("love_step_str", GameUtil::numToChineseNum(tie.conjugalTieStep)));
        _lines->show(bonus, tie.conjugalTieStep, tie.otherConjugalTieStep, isDivorced);
        drawHearts(tie.conjugalTieLevel);
        // May be null when there is no entry for this step and level; the cost then becomes 0 and
        // the attribute sheet gets no lines.
        const auto* level = manager.getConjugaltieData(tie.conjugalTieStep, tie.conjugalTieLevel);
        drawAttributes(level, bonus.rate);
        _needed = level ? level->costValue : 0;
        _cost->text(L("love_honey", _needed));
        drawHeld();
        _upgrade->visible(!_isTop);
        _top->visible(_isTop);
        _button->grey(!manager.isMarry(), true);
        manager.checkLoveWidget();
    }

    // Reads the cost from _needed, so draw() has to store the new one before it calls this.
    // Holding exactly the cost is enough: 50 of 50 keeps the normal colour.
    void drawHeld() { _held->text(L("love_honey", held()))->color(held() < _needed ? COLOR_Q_6 : COLOR_NEW_5); }

    void drawHearts(int level) {
        // At level 3 the hearts 1 to 3 are coloured and 4 to 10 grey. The marker then goes to
        // _hearts[3], the fourth heart, which is the next to be won. At level 10 there is no next
        // one, and the index would lie past the array, so the marker is hidden.
        for (int i = 1; i <= Hearts; ++i) _hearts[i - 1]->grey(i > level);
        _marker->visible(level >= 0 && level < Hearts);
        if (_marker->visible()) _marker->pos(_hearts[level]->pos());
    }

    void drawAttributes(const ConjugalTieConfig::Level* level, double rate) {
        std::vector<AttributeSheet::Line> lines;
        // Without a level the loop runs over an empty list, so its body can use the pointer
        // unchecked.
        for (const ItemAttr& attr : level ? level->allAttrList : std::vector<ItemAttr>()) {
            auto more = std::ranges::find(level->attrList, attr.key, &ItemAttr::key);
            // The small addend keeps rounding errors from costing a point: 100 at a rate of 0.15
            // comes out just below 115 in floating point, and floor alone would give 114. An
            // attribute that attrList lacks gets 0 as its last figure.
            lines.push_back({attr.key, std::int64_t(std::floor(double(attr.value) * (1 + rate) + 1e-6)),
                             more == level->attrList.end() ? 0 : more->value});
        }
        // The power is computed from the plain list, so the bonus rate raises the lines above but
        // not this number.
        _attributes->show(std::move(lines), level ? GameUtil::getPowerByAttr(level->allAttrList) : 0);
    }

    void onUpgrade() {
        // The honey is read afresh at the tap, while the cost is the one from the last full draw.
        if (held() < _needed) return the<TipsWordManager>().showKey("love_notHoney");
        if (_isTop) return the<TipsWordManager>().showWord("已达最高阶级");
        request(CGGrowConjugalTieLevelReq{});
    }

    Ref<MoviePlayer> _movie;
    Sprite *_hearts[Hearts], *_marker;
    Label *_title, *_top, *_cost, *_held;
    love::BonusLines* _lines;
    AttributeSheet* _attributes;
    Node* _upgrade;
    Button* _button;
    std::int64_t _needed = 0;
    bool _isTop = false;
};

} // namespace
ZK_PAGE(LovePanel)
} // namespace zk
