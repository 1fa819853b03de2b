/*
 * Shows one chapter: balls to change it, a row of its origins, and a strip about the one in the
 * middle. showType loads the row, which reports the origin that comes to rest through
 * ORIGIN_UPDATE_SKIN_INFO. onSelected turns that position into an id, and updateData rebuilds the
 * strip, with either the way to win the origin or its level and costs. Messages with origin data
 * lead to updateData as well, so the strip follows the server without a new selection.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "events/Net.h"
#include "loaddata/Origin.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/OriginModule/panel/Chapters.h"
#include "module/modules/OriginModule/panel/OriginScrollPanel.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"
#include "state/growth/OriginManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>
#include <array>

namespace zk {

using namespace Palette;

namespace {

constexpr float BallY[] = {0, -6, 5, -4, 0}, BallStep = 110, BallsY = 220, NamesY = 290;
constexpr float StripHeight = 160, TextX = -330, TextWidth = 650;
constexpr Size Bar{450, 20};
constexpr Color Edge{20, 30, 38, 255};

// What a level of a won origin gives.
struct LevelBonus {
    std::string name, value;
};
// Levels count from 1, and one past the end of the list takes its last entry: with 10 entries,
// level 11 reads index 9. The preview of the next level leans on this.
template <class List> const auto* entryOf(const List& byLevel, int level) {
    std::size_t index = std::size_t(std::clamp(level, 1, int(byLevel.size()))) - 1;
    return byLevel.empty() ? nullptr : &byLevel[index];
}
LevelBonus bonusOf(const OriginConfig& origin, int level) {
    using Bonus = OriginConfig::Bonus;
    // A drop rate goes before prop, which is looked at only when there is no such entry. A kind or
    // property without a title here still shows its value.
    if (const Bonus* bonus = entryOf(origin.addDropRate, level))
        return {bonus->kind == Bonus::Homeland    ? "家园属性:"
                : bonus->kind == Bonus::LuckyDrop ? "幸运掉落几率:"
                                                  : "",
                format("%s", bonus->value)};
    const ItemAttr* attr = entryOf(origin.prop, level);
    return attr ? LevelBonus{attr->key == RoleProp::attack ? "攻击:" : "", std::to_string(attr->value)} : LevelBonus();
}

} // namespace

// A chapter of origins: the selected one in the middle, below it its skill and how it is won or raised.
class OriginPanel : public BasePage {
public:
    explicit OriginPanel(Node* container) : BasePage(container) {
        Size screen = the<Scene>().size();
        addOriginGround(_root.get());
        _root->add<Sprite9>("image/benyuan_shangdi.png", Size{680, 150})->pos(0, 246);
        for (int i = 1; i <= Chapters; ++i) {
            // The third ball is in the middle: ball 1 stands at x -220, and ball 2 at x -110, y
            // 220 - 6 = 214. The names share one height, whatever the ball's shift.
            Point at{BallStep * float(i - 3), BallsY + BallY[i - 1]};
            auto* ball = _root->add<Sprite>(chapterPicture(i))->pos(at);
            ball->onTouch({this, [this, i](const TouchEvent& event) {
                               if (event.phase == TouchEvent::Began) showType(i);
                           }});
            auto* name = _root->add<Label>(ChapterNames[i - 1], 18)->outline(Edge)->pos(at.x, NamesY);
            _balls[std::size_t(i) - 1] = {ball, name};
        }
        // The node lies at the middle of the strip, so half its height, 80, above the lower edge
        // of the screen lets the ground end exactly at that edge.
        auto* strip = _root->add<Node>()->pos(0, -screen.height / 2 + StripHeight / 2)->pin(.5f, 0);
        _stripGround = strip->add<Sprite9>("image/duanzao_ditu.png", Size{screen.width, StripHeight});
        // The handler does nothing but take the touches that fall on the strip.
        _stripGround->onTouch([](const TouchEvent&) {});
        strip->add<Sprite>("word/benyuan_zi2fudaijineng.png")->pos(-530, 56);
        _skillName = strip->add<Label>(L("origin_skilltitle"), 20, COLOR_Q_9)->pos(-530, -62);
        strip->add<Sprite>("#main2plist/cm_but_jinengb_normal.png")->size(80, 80)->pos(-530, 0);
        _icon = strip->add<Sprite>()->size(64, 64)->pos(-530, 0);
        // Holds what changes with the origin; updateData empties it each time, while the rest of
        // the strip is built once.
        _details = strip->add<Node>();
    }

    void load(const Data& loadData) override {
        BasePage::load(loadData);
        const auto& asked = loadData.as<OriginLoadData>();
        // The page fills from the data at hand first. The request comes after, and its answer
        // redraws the strip through updateData.
        showType(asked.index, asked.id);
        the<OriginManager>().reqOriginData();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&OriginPanel::onGCAskBenSourceDataRsp, isRegister);
        registerCmd(&OriginPanel::onGCUpBenSourceDataNotify, isRegister);
        addEvent(EventName::ORIGIN_UPDATE_SKIN_INFO, &OriginPanel::onSelected, isRegister);
        addEvent(EventName::SCREEN_RESIZED, &OriginPanel::onResized, isRegister);
    }

private:
    void showType(int type, int originId = 0) {
        // Set before the row is loaded, because the row may report its origin during load, and
        // onSelected works out the id from _type. An index out of range goes to the nearest
        // chapter, so 0 opens the first.
        _type = std::clamp(type, 1, Chapters);
        // Made on the first call and used again for every later chapter.
        if (!_scroll) _scroll = _root->add<OriginScrollPanel>();
        _scroll->load(_type, originId);
        for (int i = 1; i <= Chapters; ++i) {
            auto [ball, name] = _balls[std::size_t(i) - 1];
            ball->scale(i == _type ? .6f : .5f);
            name->color(i == _type ? COLOR_Q_9 : COLOR_NEW_12);
        }
    }
    void onResized() { _stripGround->size(the<Scene>().size().width, StripHeight); }
    void onSelected(const IndexEvent& position) {
        // The reverse of what a cell does when it takes id % ChapterStep as its position, which
        // counts from 1.
        _originId = _type * OriginManager::ChapterStep + position.index;
        updateData();
    }
    void onGCAskBenSourceDataRsp(const GCAskBenSourceDataRsp&) { updateData(); }
    void onGCUpBenSourceDataNotify(const GCUpBenSourceDataNotify&) { // the hero goes on fighting behind it
        // updateData removes the buttons of the strip, and one under the finger would vanish
        // before its tap is complete. The strip then catches up at the next message or selection.
        if (!the<Scene>().isTouching()) updateData();
    }

    void updateData() {
        auto& origins = the<OriginManager>();
        const OriginConfig* origin = origins.getOriginCfgById(_originId);
        if (!origin) return; // none has stopped in the middle yet
        origins.setCurSelectedOriginId(_originId);
        _details->removeChildren();
        const SkillConfig* skill = originSkill(*origin);
        _skillName->text(skill ? skill->name : "");
        _icon->picture(skill ? the<SkillManager>().getSkillIconBySkillId(skill->skillId) : "image/cm_null.png");
        // Set again after each picture, so that the icon stays 64 square whatever size the picture
        // has.
        _icon->size(64, 64);
        // An origin without costs can't be raised, so it shows its way even when won. The
        // dereference relies on isWon being true only where there is data.
        if (origin->upcost.empty() || !origins.isWon(_originId)) showWay(*origin, skill);
        else showUpgrade(*origin, *origins.getDataById(_originId));
    }

    // ---- how it is won

    void showWay(const OriginConfig& origin, const SkillConfig* skill) {
        std::string words, way;
        if (skill) {
            // A skill not yet learnt has no level to describe, so it is shown as at level 1.
            int level = std::max(1, the<SkillManager>().getSkillLevel(skill->skillId));
            words = originSkillWords(skill->skillId, level, "f7fafa");
            std::string openLevel = the<OriginManager>().getOpenLevelDes(origin.id);
            way = origin.obtainWay + (openLevel.empty() ? "" : "  " + openLevel);
        }
        // Both titles stay even without a skill; their texts are then empty.
        addText(L("origin_skillContent"), words, 66);
        addText(L("origin_getWay"), way, -6);
        addFightButton(origin);
    }
    void addText(std::string_view title, std::string_view text, float top) {
        _details->add<Label>(title, 18, COLOR_Q_9)->anchor(0, 1)->pos(TextX - 100, top);
        _details->add<RichText>(text, 20, COLOR_NEW_11)->wrap(TextWidth)->anchor(0, 1)->pos(TextX, top + 2);
    }

    // One after another, and only in the chapter of fights.
    void addFightButton(const OriginConfig& origin) {
        auto& origins = the<OriginManager>();
        bool isWon = origins.isWon(origin.id), isFirst = origin.id % OriginManager::ChapterStep == 1;
        // The first of the chapter shows its button at once, and a later one when the id before it
        // is won: the third waits for the second. One already won keeps the button, but grey and
        // dead to touches.
        if (_type != ORIGIN_TYPE::TYPE2 || (!isWon && !isFirst && !origins.isWon(origin.id - 1))) return;
        auto* fight =
            _details->add<Button>(UIUtil::YELLOW_FLOWER, L(isWon ? "origin_get_fightSuccess" : "origin_gotoFight"));
        fight->size(170, 58)->pos(500, 0)->touchable(!isWon)->grey(isWon, true);
        fight->onTap({this, &OriginPanel::onFight});
    }
    void onFight() {
        auto& origins = the<OriginManager>();
        // Looked up at the tap from _originId, the same id from which the strip was built.
        const OriginConfig* origin = origins.getOriginCfgById(_originId);
        const CopyConfig* copy = origin ? the<CopyManager>().getCopyCfg(origin->copyId) : nullptr;
        if (!copy || copy->sceneList.empty()) return;
        // Entering the copy he is already in is answered with a tip, and the page stays open.
        if (copy->copyId == the<RoleManager>().getCopyId()) return the<TipsWordManager>().showKey("copyEnterSameCopy");
        // The condition is checked first, and the scene is entered only if it holds. When either
        // fails the page stays open, as the close below is not reached.
        if (!CopyUtil::checkEnterCondition(copy->copyId) ||
            !the<CopySceneManager>().checkAndEnterScene({.worldId = copy->sceneList.front(), .autoBuy = 1}))
            return;
        origins.setCurSelectedOriginId(_originId);
        the<ModuleManager>().close(OriginLoadData::key);
    }

    // ---- how it is raised

    void showUpgrade(const OriginConfig& origin, const OriginData& data) {
        int level = std::max(1, data.level);
        // Entry level - 1 of upcost is the price of the next level, so 3 prices allow 4 levels:
        // level 4 is the top, since 4 > 3.
        bool isTop = level > int(origin.upcost.size());
        // At least 1 below the top, because the bar divides by it. At the top it is 0, and the bar
        // takes a fixed 100 instead.
        std::int64_t needed = isTop ? 0 : std::max<std::int64_t>(1, origin.upcost[std::size_t(level) - 1]);
        // data.exp counts within the present level, so the prices of the levels behind are added.
        // With prices 100, 200, 300, level 3 and exp 50, spent is 50 + 100 + 200 = 350, while the
        // bar shows 50/300.
        double spent = double(data.exp);
        for (int i = 1; i < level && i <= int(origin.upcost.size()); ++i)
            spent += double(origin.upcost[std::size_t(i) - 1]);

        _details->add<Label>("LV:" + std::to_string(level), 20, COLOR_Q_9)->anchor(0, .5f)->pos(TextX - 100, 52);
        _details->add<Sprite9>("#main2plist/benyuan_jindutiaodi.png", Size{Bar.width + 4, Bar.height + 4})
            ->anchor(0, .5f)
            ->pos(TextX - 32, 52);
        _details->add<ProgressBar>("#main2plist/benyuan_jindutia0.png", Bar)
            ->percent(isTop ? 100 : float(double(data.exp) / double(needed) * 100))
            ->anchor(0, .5f)
            ->pos(TextX - 30, 52);
        _details->add<Label>(isTop ? "已达最高级" : format("%s/%s", data.exp, needed), 16)
            ->outline(Edge)
            ->pos(TextX - 30 + Bar.width / 2, 52);
        addBonus("当前", bonusOf(origin, level), TextX - 100, 14);
        addBonus("下一级", bonusOf(origin, level + 1), TextX + 160, 14);
        // The sum is turned back into what was consumed: 350 with an expMultiple of 10 shows 35,
        // and a fraction is cut off. A multiple below 1 counts as 1, which also keeps 0 from being
        // a divisor.
        addBonus(origin.consumeTips, {"", format("%s", std::int64_t(spent / std::max(1., origin.param.expMultiple)))},
                 TextX - 100, -20);
        _details->add<Sprite>("#common2plist/cm_but_gandanhao_normal.png")->scale(.8f)->pos(TextX - 88, -54);
        _details->add<RichText>(origin.upgradeTips, 18, COLOR_9)->anchor(0, .5f)->pos(TextX - 66, -54);
        // isTop has to be asked as well, since needed is 0 at the top and any exp would reach it.
        bool canRise = !isTop && needed <= data.exp;
        auto* button = _details->add<Button>(UIUtil::YELLOW_FLOWER, "升级")->size(170, 58)->pos(500, 0);
        button->touchable(canRise)->grey(!canRise, true);
        // This only sends the request; the level on the strip changes when new data arrives and
        // updateData runs.
        button->onTap({this, [this] { the<OriginManager>().reqUpgrade(_originId); }});
    }
    void addBonus(const std::string& title, const LevelBonus& bonus, float x, float y) {
        auto* name = _details->add<Label>(title + bonus.name, 18, COLOR_Q_9)->anchor(0, .5f)->pos(x, y);
        // The value follows the title's measured width with a gap of 6, so titles of any length
        // fit.
        _details->add<Label>(bonus.value, 18, COLOR_NEW_12)->anchor(0, .5f)->pos(x + name->width() + 6, y);
    }

    struct Ball {
        Sprite* picture = nullptr;
        Label* name = nullptr;
    };
    std::array<Ball, Chapters> _balls;
    // Null until the first showType.
    OriginScrollPanel* _scroll = nullptr;
    Sprite9* _stripGround;
    Label* _skillName;
    Sprite* _icon;
    Node* _details;
    int _type = 1, _originId = 0;
};

ZK_PAGE(OriginPanel)

} // namespace zk
