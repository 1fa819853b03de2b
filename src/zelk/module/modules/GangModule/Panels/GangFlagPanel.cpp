/*
 * Shows the guild's banner with its progress to the next level, and the gains of this level beside
 * those of the next. The figures come from GangManager through refresh, which the constructor, a
 * new choice of the page and the server's answers call. The animation runs apart from that:
 * showPage starts it, and hidePage and dispose stop it. An upgrade is only requested here; the new
 * level shows once the answer has come.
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
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Figure{520, 500}, Values{532, 500}, Bar{300, 24};
// These limits keep a block clear of the next. After the heading at -84 the rows lie at -124 to
// -214, above the heading at -280; after that one they lie at -320 and -350, and a third would
// touch the line at -380.
constexpr std::size_t MostProps = 4, MostMasterProps = 2;
constexpr int FacingUs = 2;
constexpr Color Edge{20, 30, 38, 255};

std::string lifeText(std::int64_t life) {
    constexpr std::int64_t TenThousand = 10000;
    // Exactly 10000 is still written in full. Above it the division drops the rest, so 25999 reads
    // 2万.
    return life > TenThousand ? std::to_string(life / TenThousand) + "万" : std::to_string(life);
}

} // namespace

// The guild's banner: what it gives to all members. Its leaders raise it.
class GangFlagPanel : public BasePage {
public:
    explicit GangFlagPanel(Node* container) : BasePage(container) {
        auto* board = _root->add<Sprite9>("image/duanzao_ditu.png", Figure)->pos(-270, 0)->add<Node>();
        board->pos(Figure.width / 2, Figure.height / 2);
        _banner = board->add<Node>()->pos(-20, -104);
        board->add<Sprite>("#common2plist/tongyong_zi_zhandouli.png")->anchor(1, .5f)->pos(-16, 218);
        _power = board->add<Node>()->anchor(0, .5f)->pos(-4, 218);
        board->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{Bar.width + 4, Bar.height + 4})->pos(0, -140);
        _bar = board->add<ProgressBar>("image/zhujiemian_jindutiao.png", Bar)->pos(0, -140);
        _exp = board->add<Label>("", 18)->outline(Edge)->pos(0, -140);
        _upgrade = board->add<Button>(UIUtil::YELLOW_FLOWER)->face("word/xiangqian_zi_shengji.png")->size(170, 58);
        _upgrade->name("upgrade")->pos(0, -202)->clickInterval(500)->onTap({this, &GangFlagPanel::upgrade});
        board->add<Button>(UIUtil::HELP)->pos(-230, 218)->onTap({this, [] {
                                                                     the<ModuleManager>().openOrTell(
                                                                         CopyRuleData{.title = "gang_flag_tipsName",
                                                                                      .rule = L("gang_flag_tipsDesc")});
                                                                 }});
        _values = _root->add<Sprite9>("image/duanzao_ditu.png", Values)->pos(264, 0)->add<Node>();
        // The origin is the top left corner of the board, so the y values in the methods below are
        // negative and run downwards.
        _values->pos(0, Values.height);
        // refresh uses the nodes made above, so it has to stay last.
        refresh();
    }
    void onChosen(const Data&) override { refresh(); }
    void showPage() override {
        BasePage::showPage();
        showBanner();
    }
    void hidePage() override {
        stopBanner();
        BasePage::hidePage();
    }
    void dispose() override {
        // The page may go while it is still shown; after hidePage this finds nothing to stop.
        stopBanner();
        BasePage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangFlagPanel::onGCBannerUpgradeRsp, isRegister);
        registerCmd(&GangFlagPanel::onGCGangInfoRsp, isRegister);
    }

private:
    void refresh() {
        auto& gang = the<GangManager>();
        int level = gang.getBannerLevel();
        bool isTop = level >= gang.getFlagMaxLevel();
        std::int64_t exp = gang.getBannerExp(), need = gang.getBannerNextExp(level);
        // A need of 0 or less counts as full, which also keeps the division away from zero. An exp
        // of 150 out of 600 gives 25.
        _bar->percent(isTop || need <= 0 ? 100 : float(100 * double(exp) / double(need)));
        _exp->text(isTop ? "已完成" : std::to_string(exp) + "/" + std::to_string(need));
        UIUtil::setGray(_upgrade, isTop);
        _upgrade->touchable(!isTop);
        GameUtil::numToPic(_power, gang.getZhanDouLi(level), NumCol::ZHANLI);
        // At the top both columns get the same level, so the values match and addProps leaves the
        // second column empty.
        showValues(level, isTop ? level : level + 1);
    }

    void showValues(int level, int next) {
        auto& gang = the<GangManager>();
        _values->removeChildren();
        addLevel(level, 120);
        _values->add<Sprite>("#common2plist/bangpai_jiantou.png")->rotation(90)->pos(266, -38);
        addLevel(next, 350);
        float y = -84;
        addHeading("word/banpai_zi_quantimengyoushuxingjiacheng.png", y);
        addProps(gang.getBannerProp(level), gang.getBannerProp(next), MostProps, y);
        y = -280;
        addHeading("word/banpai_zi_xianmengewaishuxingjiacheng.png", y);
        addProps(gang.getMasterProp(level), gang.getMasterProp(next), MostMasterProps, y);
        y = -396;
        addHeading("word/banpai_zi_mengqixiaoguo.png", y);
        addLine("篝火经验增加:", std::to_string(gang.getGangActExp(level) / 100) + "%", "", y);
        addLine("盟旗生命值:", lifeText(gang.getBannerMaxHp(level)), "", y);
    }
    void addLevel(int level, float x) {
        _values->add<Sprite>("word/banpai_zi_lv.png")->pos(x, -38);
        auto* number = _values->add<Node>()->anchor(0, .5f)->pos(x + 24, -38);
        GameUtil::numToPic(number, level, NumCol::XINSHOUYINDAO);
    }
    // The add methods that take y by reference leave it at the next free row: 40 lower after a
    // heading, 30 lower after a line.
    void addHeading(std::string_view picture, float& y) {
        _values->add<Sprite9>("image/qianghua_xian.png", Size{Values.width - 32, 4})->pos(Values.width / 2, y + 16);
        _values->add<Sprite>(picture)->pos(Values.width / 2, y - 6);
        y -= 40;
    }
    // What it gives now, and on the next level.
    void addProps(const std::vector<ItemAttr>& props, const std::vector<ItemAttr>& next, std::size_t most, float& y) {
        // Rows are paired by position, not by key, so both lists need the same order. With 2 gains
        // now and 3 next there are 3 rows, and the third starts at 0. A value that doesn't change
        // shows nothing in the second column.
        for (std::size_t i = 0; i < std::min(most, std::max(props.size(), next.size())); ++i) {
            bool isNew = i >= props.size();
            const ItemAttr& attr = isNew ? next[i] : props[i];
            auto valueOf = [](const ItemAttr& of) { return the<RoleManager>().getAttrValue(of.key, of.value); };
            std::string after = i < next.size() && (isNew || next[i].value != attr.value) ? valueOf(next[i]) : "";
            addLine(L("propWord" + std::to_string(attr.key)) + ":", isNew ? "0" : valueOf(attr), after, y);
        }
    }
    void addLine(const std::string& caption, const std::string& value, const std::string& after, float& y) {
        auto* name = _values->add<Label>(caption, 18, COLOR_Q_9)->anchor(0, .5f)->pos(96, y);
        _values->add<Label>(value, 18, COLOR_NEW_12)->anchor(0, .5f)->pos(96 + name->width() + 10, y);
        if (!after.empty()) _values->add<Label>(after, 18, COLOR_NEW_10)->anchor(0, .5f)->pos(370, y);
        y -= 30;
    }

    void showBanner() {
        // The level may have a new animation, and without this two would play at once.
        stopBanner();
        auto& gang = the<GangManager>();
        std::string movie = gang.getFlagAnimation(gang.getBannerLevel());
        if (!movie.empty())
            _movie = ZelkUtil::playMovie({.movieName = movie,
                                          .parent = _banner,
                                          .direction = FacingUs,
                                          .loopTime = -1,
                                          .scaleX = .9f,
                                          .scaleY = .9f});
    }
    void stopBanner() {
        // exchange clears _movie before dispose, so a second call does nothing.
        if (auto movie = std::exchange(_movie, {})) movie->dispose();
    }

    void upgrade() {
        auto& gang = the<GangManager>();
        auto& tips = the<TipsWordManager>();
        // Rank is checked first, then whether exp covers the next level. The top level isn't
        // checked here, as refresh makes the button untouchable then.
        if (!gang.isGangBangZhu() && !gang.isSecondWang()) return tips.showKey("gang_flag_updateFail1");
        if (gang.getBannerExp() < gang.getBannerNextExp(gang.getBannerLevel()))
            return tips.showKey("gang_flag_updateFail2");
        request(CGBannerUpgradeReq{});
    }

    void onGCBannerUpgradeRsp(const GCBannerUpgradeRsp&) {
        // The answer itself isn't read: level and exp come from GangManager, which has to be up to
        // date by now. refresh doesn't touch the animation, hence showBanner.
        refresh();
        showBanner();
    }
    void onGCGangInfoRsp(const GCGangInfoRsp&) { refresh(); }

    Ref<MoviePlayer> _movie;
    Node *_banner, *_power, *_values;
    ProgressBar* _bar;
    Label* _exp;
    Button* _upgrade;
};
ZK_PAGE(GangFlagPanel)

} // namespace zk
