/*
 * Shows the rankings: groups at the side, a tab for each ranking of the chosen group, the list,
 * and the figure of the chosen player. RankProcessor keeps the group, the ranking, the rows and
 * the selection, and this screen draws what it answers. A change runs down one chain, from
 * updateWindow through updataBtnList, onChose and updateListView to updateFigure, so whoever
 * enters it halfway refreshes all that lies below. The models of the figure are disposed by hand,
 * on unload as well as at the end.
 */
#include "base/Utf8.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/CheckRole.h"
#include "loaddata/Friend.h"
#include "loaddata/Rank.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NpcTips.h"
#include "module/common/ZelkUtil.h"
#include "module/common/choice/UIDownListBox.h"
#include "module/common/window/FullScreenModule.h"
#include "module/modules/RankModule/RankProcessor.h"
#include "module/modules/RankModule/RankSellUnit.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjDef.h"
#include "state/people/FriendManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

// Empty word and wordOn mean that there is no drawn name; createLeftGroup then writes the group's
// typeName as text.
struct TabImages {
    RankType type;
    std::string_view icon, iconOn, word{}, wordOn{};
};
constexpr std::string_view Plain = "image/duanzao_hechengtuhuei.png", PlainOn = "image/duanzao_hechengtuliang.png";
// Searched by the first ranking of a group. The first entry also lends its icons to a ranking that
// is not listed, so moving it changes that fallback.
constexpr TabImages RankTabImg[] = {
    {RankType::powerType, "image/zhanli1.png", "image/zhanli2.png", "word/paihangbang_zi_zhanlihui.png",
     "word/paihangbang_zi_zhanliling.png"},
    {RankType::levelType, "image/dengji1.png", "image/dengji2.png", "word/paihangbang_zi_dengjihui.png",
     "word/paihangbang_zi_dengjiling.png"},
    {RankType::xianyuanType, Plain, PlainOn},
    {RankType::petType, "image/chunwu.png", "image/chunwu_pressed.png", "word/qichong_chongwu.png",
     "word/qichong_chongwu1.png"},
    {RankType::mountType, "image/qichong_tubiaochangtai1.png", "image/qichong_tubiaoxuanzhong1.png",
     "word/qichong_zuoqi1.png", "word/qichong_zuoqi.png"},
    {RankType::magicWpType, "image/chibangfaqishenbing_tubiaochangtai2.png",
     "image/chibangfaqishenbing_tubiaoxuanzhong2.png", "word/chibangfaqishenbing_zi_faqi1.png",
     "word/chibangfaqishenbing_zi_faqi.png"},
    {RankType::wingType, "image/chibangfaqishenbing_tubiaochangtai.png",
     "image/chibangfaqishenbing_tubiaoxuanzhong.png", "word/chibangfaqishenbing_zi_chibang.png",
     "word/chibangfaqishenbing_zi_chibang1.png"},
    {RankType::superWpType, "image/chibangfaqishenbing_tubiaochangtai1.png",
     "image/chibangfaqishenbing_tubiaoxuanzhong1.png", "word/chibangfaqishenbing_zi_shenbing.png",
     "word/chibangfaqishenbing_zi_shenbing1.png"},
    {RankType::pet_magicWpType, Plain, PlainOn},
    {RankType::pet_mountType, Plain, PlainOn},
    {RankType::pet_wingType, Plain, PlainOn},
    {RankType::kidType, Plain, PlainOn},
    {RankType::transbodyType, Plain, PlainOn},
    {RankType::capeType, Plain, PlainOn, "word/paihangbang_zi_pifenghui.png", "word/paihangbang_zi_pifengling.png"},
    {RankType::popularityType, "image/renqi1.png", "image/renqi2.png", "word/paihangbang_zi_renqihui.png",
     "word/paihangbang_zi_renqiliang.png"},
    {RankType::taxType, "image/shangren1.png", "image/shangren2.png", "word/paihangbang_zi_shangrenhui.png",
     "word/paihangbang_zi_shangrenliang.png"},
    {RankType::runeTowerType, "image/fushita1.png", "image/fushita2.png", "word/paihangbang_zi_brenvikhui.png",
     "word/paihangbang_zi_brenvikling.png"},
    {RankType::offlineEfficientType, "image/lixianxiaolv1.png", "image/lixianxiaolv2.png",
     "word/paihangbang_zi_lixianxiaoluhui.png", "word/paihangbang_zi_lixianxiaoluling.png"},
    {RankType::achievementScoreType, "image/chengjiudianshu1.png", "image/chengjiudianshu2.png",
     "word/paihangbang_zi_chengjiudianshuhui.png", "word/paihangbang_zi_chengjiudianshuling.png"}};

constexpr Size Ground{1130, 600}, Panel{540, 575}, View{536, 477}, Strip{532, 50}, SubTab{64, 95};
constexpr Point GroundAt{-60, -36}, PanelAt{-264, -36}, FigureAt{252, -20};
constexpr float SubTabsX = -576, HeadHeight = 38, Step = 59;
constexpr Color Edge{20, 30, 38, 255};

} // namespace

// The rankings of the server, each with the player's own place and the figure of who is chosen.
class RankModule : public FullScreenModule {
public:
    // The guard lets the processor be disposed once only. forgetRsp clears the answer in the
    // shared manager, so a screen opened later shows the waiting sign until its own request is
    // answered, instead of old rankings.
    void dispose() override {
        if (isDisposed()) return;
        _processor->dispose();
        dropFigure();
        the<RankManager>().forgetRsp();
        FullScreenModule::dispose();
    }

protected:
    std::string_view titleName() const override { return "word/paihangbang_zi_paihangbang.png"; }

    void build() override {
        FullScreenModule::build();
        _root->add<Sprite9>("image/tongyong_jiaosebeijing.png", Ground)->pos(GroundAt);
        addList();
        addFigure();
        _subTabs = _root->add<Node>()->pos(SubTabsX, 200);
        createLeftGroup();
        // Sent when the screen is built, not on each load. Until the answer is there, updateWindow
        // draws what is known and covers it with the waiting sign.
        request(CGGetPlayerRankingInfoReq{});
    }

    void doLoad(const Data& loadData) override {
        FullScreenModule::doLoad(loadData);
        _processor->load();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &RankModule::onClose});
        // A caller may ask for a certain ranking. Its group is chosen here, and the ranking itself
        // waits in _asked until updataBtnList takes it; without such a wish the processor's
        // current group stays.
        if (auto asked = loadData.as<RankData>().rankType) {
            _processor->setCurGroup(_processor->getLeftIndex(*asked));
            _asked = *asked;
        }
        updateWindow();
    }

    void doUnLoad(const Data& loadData) override {
        the<UIManager>().hideWaitingAction(this);
        _processor->unload();
        dropFigure();
        // Lets go of both menus; showMenu builds them again when they are next needed.
        _menus = {};
        FullScreenModule::doUnLoad(loadData);
    }

    // Groups count from 1, as their tags do. The test against the size must stand before the level
    // check, which reads groups[group - 1]. If the player's level is too low, the group does not
    // change.
    void onSelected(int group) override {
        auto groups = the<RankManager>().rankBtnType();
        if (group == _processor->getCurGroup() || std::size_t(group) > groups.size() ||
            !the<FuncManager>().checkLevelAndShowError(groups[std::size_t(group) - 1].funcId))
            return;
        _processor->setCurGroup(group);
        updataBtnList();
    }

private:
    // ---- building

    void addList() {
        auto* panel = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(PanelAt);
        float top = Panel.height - HeadHeight / 2 - 4;
        // The number and the places of the headings are fixed here by the power ranking. Other
        // rankings only change the titles, in updateListView, so their columns have to fit these
        // places.
        const RankTypeConfig* first = the<RankManager>().getTypeList(RankType::powerType);
        if (first)
            for (const auto& column : first->property)
                _heads.push_back(panel->add<Label>("", 20, COLOR_NEW_6)->pos(column.cx + 5, top));
        // The list starts at 50 + 8 = 58, above the strip with the own rank, and ends at 58 + 477
        // = 535. The headings take the top 38 of the panel's 575, from 537 up, so the two do not
        // touch.
        _list = panel->add<ListView>(View, Step)->anchor(0, 0)->pos(2, Strip.height + 8);
        // The list asks for the number of rows by callback, so it follows the processor and holds
        // no copy of the rows here.
        _list->rows({this, [this] { return int(_processor->getRows().size()); }}, {this, &RankModule::fill});
        _list->onRowTap({this, [this](ListRow& row, Point at) { onSellclick(row.index(), at); }});
        _empty = panel->add<NpcTips>("", NpcTipsOptions{.scale = .8f, .lableSize = 22});
        _empty->pos(Panel.width / 2 - 80, Panel.height / 2);
        auto* strip =
            panel->add<Sprite9>("image/juezhanhuashan_di.png", Strip)->pos(Panel.width / 2, Strip.height / 2 + 4);
        strip->onTouch({this, [](const TouchEvent&) {}});
        auto* caption = strip->add<Label>("当前排名：", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(16, Strip.height / 2);
        _myRank = strip->add<Label>("--", 22, COLOR_Q_3)->anchor(0, .5f);
        // The caption starts at 16, so 20 plus its measured width leaves a gap of 4, however long
        // the caption is.
        _myRank->pos(20 + caption->width(), Strip.height / 2);
        _lookSelf = strip->add<Button>("#common2plist/cm_but_qianhuang_normal.png", "", 18)->size(111, 42);
        _lookSelf->pos(Strip.width - 66, Strip.height / 2)->countsOnce()->onTap({this, &RankModule::onClickMyrank});
    }

    void addFigure() {
        auto* show = _root->add<Node>()->pos(FigureAt);
        auto* clip = show->add<ClipNode>(Size{460, 420})->anchor(.5f, .5f)->pos(0, 40);
        clip->add<Sprite>("image/qichong_dizuo.png")->scale(.8f)->pos(230, 58);
        clip->onTap({this, [this](Node*) { lookAt(); }});
        // Parent of the models. It lies inside the clip, so what reaches beyond 460 by 420 is cut
        // off, and it stays when dropFigure ends the models.
        _figure = clip->add<Node>()->pos(230, 70);
        _powerGround = show->add<Sprite>("#common2plist/qichong_zhanli.png")->pos(-70, 226);
        _power = show->add<Node>()->anchor(0, .5f)->pos(-30, 226);
        // Has the same height as the power number, and updateFigure shows either this or the
        // number.
        _strongest = show->add<Sprite>("word/paihangbang_zi_zuiqiangbianshen.png")->pos(0, 226)->visible(false);
        show->add<Sprite9>("#common2plist/beibao_jiaosemingzidi.png", Size{224, 30})->pos(0, -184);
        _name = show->add<Label>("", 18, COLOR_NEW_5)->pos(0, -184);
        _award = show->add<Node>()->pos(0, -260)->visible(false);
        _awardCell = _award->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->scale(.85f);
        _awardText = _award->add<Label>("", 18, COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(44, 0);
    }

    void createLeftGroup() {
        std::vector<SideButton> buttons;
        for (const auto& group : the<RankManager>().rankBtnType()) {
            // Relies on each group having at least one ranking, as front() of an empty list is
            // undefined.
            auto found = std::ranges::find(RankTabImg, group.openType.front(), &TabImages::type);
            TabImages images = found == std::end(RankTabImg) ? RankTabImg[0] : *found;
            if (found == std::end(RankTabImg)) images.word = images.wordOn = {}; // that would be another one's name
            // The tag is taken before the button is pushed, so the first one gets 0 + 1 = 1.
            // onSelected and the processor's group number count the same way.
            buttons.push_back({.tag = int(buttons.size()) + 1,
                               .icon = std::string(images.icon),
                               .iconOn = std::string(images.iconOn),
                               .word = std::string(images.word),
                               .wordOn = std::string(images.wordOn),
                               .text = images.word.empty() ? group.typeName : ""});
        }
        createListBtn(std::move(buttons));
    }

    // ---- choosing a ranking

    void updateWindow() {
        // Draws in either case, so that tabs and headings are there while the rows are still
        // awaited.
        updataBtnList();
        if (the<RankManager>().getRsp()) the<UIManager>().hideWaitingAction(this);
        else the<UIManager>().showWaitingAction(this, _root.get(), PanelAt.x, PanelAt.y);
    }

    // The rankings of the chosen group; one alone needs no tab.
    void updataBtnList() {
        updateSelectBtn(_processor->getCurGroup());
        _subTabs->removeChildren();
        auto groups = the<RankManager>().rankBtnType();
        // A group number of 0 wraps round to the largest size_t here, so the one comparison below
        // catches both no group and one too many.
        std::size_t group = std::size_t(_processor->getCurGroup()) - 1;
        if (group >= groups.size()) return;
        const auto& types = groups[group].openType;
        // The wish is used up by reading it, so a later refresh falls back on the processor's
        // current ranking and not on an old wish.
        RankType wanted = std::exchange(_asked, {}).value_or(_processor->getCurType());
        // After a change of group the current ranking may belong to the group before; then the
        // first of the new group is taken.
        if (!_processor->checkTypeInPage(wanted)) wanted = types.front();
        float y = 0;
        for (RankType type : types) {
            const RankTypeConfig* cfg = the<RankManager>().getTypeList(type);
            std::string name = cfg ? cfg->name : "";
            auto* tab = _subTabs->add<Button>(
                ButtonImages{"#common2plist/tab_but_a_normal.png", "#common2plist/tab_but_a_pressed.png"},
                UIUtil::wordVertical(name), utf8::count(name) > 3 ? 17.f : 20.f);
            // The exchange hands out the old y and moves it down by 95 + 4 = 99, so the tabs stand
            // at 0, -99, -198 and so on. The tag is the ranking's own number, not its place.
            tab->size(SubTab)->pos(0, std::exchange(y, y - SubTab.height - 4))->tag(int(type));
            // The chosen tab cannot be tapped again. A tap on another one leaves its ranking in
            // _asked and builds the tabs anew, which also moves the disabled state.
            tab->enabled(type != wanted)->onTap({this, [this, type] {
                                                     _asked = type;
                                                     updataBtnList();
                                                 }});
        }
        _subTabs->visible(types.size() > 1);
        onChose(wanted);
    }

    void onChose(RankType type) {
        // Must come first: the list, the headings and the figure below read the current ranking
        // from the processor.
        _processor->onTagChange(type);
        updateListView();
        auto& ranks = the<RankManager>();
        PlayerId own = the<RoleManager>().getPlayerId();
        // The own rank is looked up only if the manager has data about the player; 0 stands for no
        // rank and is shown as "--".
        int rank = ranks.getPlayerRankData(own) ? ranks.getRankByRankLink(type, own) : 0;
        _myRank->text(rank > 0 ? std::to_string(rank) : "--");
        const RankTypeConfig* cfg = ranks.getTypeList(type);
        bool hasAward = cfg && !cfg->award.empty();
        _award->visible(hasAward);
        if (!hasAward) return;
        _awardCell->setReward(cfg->award.front());
        // A cycle of 1 is announced as daily, and any other value as weekly.
        _awardText->text(L(cfg->cycle == 1 ? "rank_title_tips_day" : "rank_title_tips_week"));
    }

    // ---- its lists: the best, or those around the player

    void updateListView() {
        const RankTypeConfig* cfg = the<RankManager>().getTypeList(_processor->getCurType());
        // Headings without a column are emptied, or the title of the ranking before would remain.
        // With four headings and three columns the fourth becomes blank.
        for (std::size_t i = 0; i < _heads.size(); ++i)
            _heads[i]->text(cfg && i < cfg->property.size() ? cfg->property[i].title : "");
        bool isSelf = _processor->isLookSelf(), isKnown = the<RankManager>().getRsp();
        _lookSelf->text(L(isSelf ? "RankModule_fan_hui_cha_kan" : "RankModule_wo_de_pai_ming"));
        const auto& rows = _processor->getRows();
        // The hint that nobody is listed waits for the server's answer; before that, empty rows
        // only mean that nothing has arrived.
        _empty->visible(isKnown && rows.empty());
        _empty->setText(L(isSelf ? "RankModule_no_shangBang" : "RankModule_no_shangBang_self"));
        bool isOther = _list->delayCreate(!isSelf)->show(_processor->getCurType(), isSelf);
        // The list is moved only in the player's own view, and only if show returns true, so a
        // refresh does not have to pull it away from where the player has scrolled.
        if (isOther && isSelf) toOwnRow(rows);
        updateFigure();
    }

    // On the fourth line, where there are so many.
    void toOwnRow(const std::vector<RankRow>& rows) {
        // Of 10 rows with the chosen one in place 7, the list goes to row 7 - 4 + 1 = 4, which
        // puts it on the fourth line. With six rows or fewer, or a place up to 4, the list stays
        // at the top.
        constexpr std::ptrdiff_t Fits = 6, Line = 4;
        auto own = std::ranges::find(rows, _processor->getSelected(), &RankRow::playerId);
        std::ptrdiff_t place = own - rows.begin() + 1;
        if (std::ssize(rows) > Fits && place > Line) _list->toRow(int(place - Line) + 1);
    }

    void fill(ListRow& row) {
        const auto& rows = _processor->getRows();
        // Rows count from 1. The rows may have become fewer since the list asked for their number,
        // so an index beyond them is passed over.
        if (std::size_t(row.index()) > rows.size()) return;
        // Rows are used again: a new one gets its cell under the name "cell", and an old one is
        // found by that name and only filled anew. onSellclick looks for the same name.
        auto* cell = row.isNew() ? row.add<RankSellUnit>()->name("cell") : row.child<RankSellUnit>("cell");
        const RankRow& place = rows[std::size_t(row.index()) - 1];
        cell->updateData(place, _processor->getCurType())->setSelect(place.playerId == _processor->getSelected());
    }

    void onClickMyrank() {
        // Switches between the best and the surroundings of the player. The processor has to turn
        // first, since updateListView reads the side from it.
        _processor->onLookSelf(!_processor->isLookSelf());
        updateListView();
    }

    // The first tap chooses, the next one tells what can be done with him.
    void onSellclick(int place, Point at) {
        const auto& rows = _processor->getRows();
        if (place < 1 || std::size_t(place) > rows.size()) return;
        // Copied out of the row before the processor is called, so the id holds whatever that call
        // does to the rows.
        PlayerId id = rows[std::size_t(place) - 1].playerId;
        // True means that the choice has changed. Only loaded rows need repainting, because fill
        // marks the others when they come into view. False means that the row was chosen before,
        // and the menu follows, except in the gang ranking.
        if (_processor->onSellclick(id)) {
            for (ListRow* row : _list->loadedRows())
                if (auto* cell = row->child<RankSellUnit>("cell")) cell->setSelect(cell->getRankLink() == id);
            return updateFigure();
        }
        if (_processor->getCurType() != RankType::gangType) showMenu(id == the<RoleManager>().getPlayerId(), at);
    }

    // Wings and magic weapons have more to tell than their figures do.
    void lookAt() {
        // The screen opened here handles just these two rankings, so a tap on any other figure
        // does nothing.
        RankType type = _processor->getCurType();
        if ((type == RankType::wingType || type == RankType::magicWpType) && !_processor->getSelected().empty())
            the<ModuleManager>().openOrTell(TrainingData{type, _processor->getSelected()});
    }

    void showMenu(bool own, Point at) {
        constexpr float Width = 176;
        // The bool is the index: 0 holds the menu for others with three entries, 1 the player's
        // own with one. Each is built at its first use and kept until unload.
        Ref<UIDownListBox>& menu = _menus[own];
        if (!menu) {
            std::vector<std::string> texts{"查看资料"};
            if (!own) texts.insert(texts.end(), {"加为好友", "发送私聊"});
            DownListOptions options{
                .texts = texts, .width = Width, .up = true, .col = 1, .btnSize = {150, 50}, .btnTextSize = 24};
            menu = _root->add<UIDownListBox>(options, Callback<void(int)>{this, &RankModule::onDescListClicked});
            menu->setSeletedItemShow(false)->z(100);
        }
        // Half the width, 88, is taken off so that the menu is centred on the tap.
        menu->pos(_root->fromScreen(at) - Point{Width / 2, 0});
        // The same menu may still be open from an earlier tap, so it is closed before it opens at
        // the new place.
        menu->closeList();
        menu->showList();
    }

    void onDescListClicked(int index) {
        // The player is the one chosen at the time of the click; the menu itself stores no id,
        // which is why one menu can serve all the others.
        PlayerId id = _processor->getSelected();
        auto& modules = the<ModuleManager>();
        if (id.empty()) return;
        // The index counts from 1 in the order of the texts in showMenu, so a new entry there
        // needs its branch here. For the player himself entry 1 opens his own role screen.
        if (index == 1 && id == the<RoleManager>().getPlayerId()) modules.openOrTell("Role");
        else if (index == 1) modules.openOrTell("NewCheckRole", Data(CheckRoleData{.playerId = id}));
        else if (index == 2) the<FriendManager>().onAddFriendReq(id);
        else if (index == 3) {
            modules.openOrTell(FriendData{.pmPlayerId = id});
            closeSelf();
        }
    }

    // ---- who is chosen

    void updateFigure() {
        const RankFigure* figure = _processor->getFigure();
        // Without a figure, the one drawn before stays as it is.
        if (!figure) return;
        bool isBody = _processor->getCurType() == RankType::transbodyType;
        _strongest->visible(isBody);
        _powerGround->visible(!isBody);
        _power->visible(!isBody);
        _name->text(figure->name);
        GameUtil::numToPic(_power, figure->power, NumCol::QICHOU, -6);
        // Name and power are written before this test, since they are cheap; the models are built
        // again only if the figure differs. _hasFigure is needed because _shown keeps its value
        // after dropFigure: when the same figure returns after an unload, its models are gone and
        // must be made.
        if (*figure == _shown && _hasFigure) return;
        dropFigure();
        _shown = *figure;
        _hasFigure = true;
        // Not a growth figure means the player himself, dressed from his looks. Otherwise the
        // model of the ranked thing is shown, and a child movie can stand beside it.
        if (!figure->isGrowth) {
            const PlayerLooks& looks = figure->looks;
            _players = GameUtil::createRoleSpine(_figure, {.scale = 1.4f,
                                                           .career = figure->career,
                                                           .avatarId = looks.avatarId,
                                                           .weaponId = looks.weaponId,
                                                           .wingId = looks.wingId,
                                                           .immYouId = looks.immYouId,
                                                           .immYouFairyId = looks.immYouFairyId});
            return;
        }
        if (!figure->spineName.empty())
            _growth = GameUtil::createSpineOrMovie(_figure,
                                                   {.spineName = figure->spineName,
                                                    .y = 8,
                                                    .scale = _processor->getCurType() == RankType::wingType ? .8f : 1});
        if (figure->childMovie)
            _players.push_back(ZelkUtil::playMovie({.movieName = figure->childMovie,
                                                    .parent = _figure,
                                                    .action = ObjAction::STAND,
                                                    .direction = ObjDirection::SOUTH_WEST,
                                                    .loopTime = -1}));
    }

    // Called before each new figure, on unload and at the end, so it must also work when nothing
    // is shown. The exchange leaves _players empty before the first of them is disposed.
    void dropFigure() {
        _hasFigure = false;
        for (const auto& player : std::exchange(_players, {})) player->dispose();
        _growth.dispose();
    }

    // Made together with the screen, so it is there before build. Its callback is updateWindow,
    // the top of the drawing chain.
    Ref<RankProcessor> _processor = new RankProcessor({this, &RankModule::updateWindow});
    // A ranking wished for by the caller or by a tab, held until the next updataBtnList.
    std::optional<RankType> _asked;
    std::vector<Label*> _heads;
    ListView* _list = nullptr;
    NpcTips* _empty = nullptr;
    Node *_subTabs = nullptr, *_figure = nullptr, *_power = nullptr, *_award = nullptr;
    Sprite *_powerGround = nullptr, *_strongest = nullptr;
    Label *_myRank = nullptr, *_name = nullptr, *_awardText = nullptr;
    Button* _lookSelf = nullptr;
    ItemCell* _awardCell = nullptr;
    std::array<Ref<UIDownListBox>, 2> _menus; // for others and for himself
    GameUtil::MoviePlayers _players;
    GameUtil::ModelPlayers _growth;
    // The figure the models were last built from; it counts only while _hasFigure is true.
    RankFigure _shown;
    bool _hasFigure = false;
};
ZK_MODULE(RankModule)

} // namespace zk
