#include "module/modules/ArtifactsModule/ArtifactsModule.h"

#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Common.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/LinkManager.h"
#include "module/modules/ArtifactsModule/ArtifactsProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "module/util/TopNode.h"
#include "module/util/UIUtil.h"
#include "state/growth/ArtifactsManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

namespace zk {

ZK_MODULE(ArtifactsModule)

using namespace Palette;

namespace {

constexpr Size Column{220, 585}, EntrySize{138, 132}, LeftArea{420, 560}, RightArea{340, 560}, AttrRow{312, 28};
constexpr float ColumnInset = 110, ColumnY = -22, AreaY = -36, ScrollStep = 130;
constexpr Point FigureAt{0, -110}, ForgeAt{0, 8};
constexpr Color Edge{20, 30, 38, 255};
constexpr int OpenSound = 2001, CloseSound = 2002, SuperGold = 2;
constexpr std::string_view AutoTimer = "Aritifact_Auto_handle", ArrowTimer = "ArtifactsModule_removeBtnCd";
constexpr double AutoEvery = .5, ArrowRests = .5;
constexpr std::uint32_t StandBy = 0x70140004, Claimed = 0x94400004, Filled = 0x94100094;

// Two areas beside the column, with the same room before, between and behind them.
float areaX(int place, float width) {
    constexpr float Margin = 144;
    float screen = the<Scene>().size().width, gap = (screen - Margin - LeftArea.width - RightArea.width) / 3;
    return Margin + gap * float(place) + (place == 2 ? LeftArea.width : 0) + width / 2 - screen / 2;
}

constexpr Point Figures[3][6] = {{{-105, 35}, {-72, -85}, {79, -85}, {105, 35}, {0, 113}, {0, 0}},
                                 {{-110, -19}, {-42, -68}, {47, -21}, {149, -18}, {68, 51}, {-15, 106}},
                                 {{-105, -83}, {-87, 0}, {18, -50}, {108, -7}, {63, 83}, {-46, 79}}};
constexpr float PointsUp = 60;
constexpr std::string_view PointPictures[] = {"luomomizang_gongji",    "luomomizang_fangyu", "luomomizang_shengming",
                                              "luomomizang_mingzhong", "luomomizang_shanbi", "luomomizang_gongjida"};

} // namespace

void ArtifactsModule::build() {
    FullScreenModule::build();
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    _isSuperGoldMember = human && human->getGoldMember() >= SuperGold;
    _processor = new ArtifactsProcessor(this);
    addColumn();
    addArtifact();
    addButtons();
    addGains();
}

void ArtifactsModule::doLoad(const Data& loadData) {
    FullScreenModule::doLoad(loadData);
    the<AudioManager>().playAudio(OpenSound);
    _processor->load(loadData);
    _processor->updateData();
    if (_processor->isShowForge()) _processor->updateForge();
    updateBtnListRedWid();
}

void ArtifactsModule::doUnLoad(const Data& loadData) {
    setAutoForge(false);
    hideStarTips();
    the<SchedulerCaller>().removeCaller(ArrowTimer);
    _upBtnCd = _downBtnCd = false;
    if (auto movie = std::exchange(_movie, nullptr)) movie->dispose();
    FullScreenModule::doUnLoad(loadData);
    the<AudioManager>().playAudio(CloseSound);
    _processor->unload();
}

void ArtifactsModule::dispose() {
    the<SchedulerCaller>().removeCaller(AutoTimer);
    FullScreenModule::dispose();
    if (auto processor = std::exchange(_processor, nullptr)) processor->dispose();
}

// ---- the column

void ArtifactsModule::addColumn() {
    float x = ColumnInset - the<Scene>().size().width / 2;
    _column = _root->add<ListView>(Column, EntrySize.height);
    _column->anchor(.5f, .5f)->pos(x, ColumnY)->pin(0, .5f);
    for (auto& [id, row] : require<ArtifactsConfig>()) addEntry(int(id.number), row);
    auto addArrow = [this, x](float y, float turn, float by) {
        auto* arrow = _root->add<Button>("#common2plist/bangpai_jiantou.png")->rotation(turn)->pos(x - 24, y);
        return arrow->pin(0, .5f)->onTap({this, [this, by](Button*) { scrollColumn(by); }});
    };
    _up = addArrow(ColumnY + Column.height / 2 + 18, 0, -ScrollStep);
    _down = addArrow(ColumnY - Column.height / 2 - 18, 180, ScrollStep);
    _column->onScroll({this, [this](const ScrollView::Event&) { showArrows(); }});
    showArrows();
}

void ArtifactsModule::addEntry(int id, const ArtifactsConfig& row) {
    Ref<Node> root = new Node;
    Entry entry{};
    entry.root = root->add<Node>()->size(EntrySize)->pos(18, 0);
    Point middle{EntrySize.width / 2, EntrySize.height / 2};
    entry.root->add<Sprite9>("image/duanzao_ditu.png", Size{EntrySize.width - 4, EntrySize.height - 6})->pos(middle);
    entry.frame = entry.root->add<Sprite>("image/juexing_xuanzhong.png")
                      ->size(EntrySize.width - 2, EntrySize.height - 4)
                      ->pos(middle);
    entry.icon = entry.root->add<Sprite>("icon/magicweapon/" + row.small_icon)->scale(.75f)->pos(middle.x, 90);
    entry.name = entry.root->add<Label>(row.name, 22)->outline(Edge)->pos(middle.x, 24);
    entry.hint = entry.root->add<Label>(ArtifactsProcessor::getPathStr(row.openCond), 18, COLOR_NEW_3)
                     ->outline(Edge)
                     ->pos(middle.x, 50);
    entry.worn = root->add<Sprite9>("image/chenhao_tishidia.png", Size{36, 84})->pos(176, middle.y);
    entry.worn->add<Label>(L("Artifacts_yiHuangHua"), 16, COLOR_NEW_12)->upright()->pos(18, 42);
    entry.root->onTap({this, [this, id](Node*) { _processor->setSelectedTag(id); }})->swallow(false);
    _btnList[id] = entry;
    _column->append(root.get(), {Column.width, EntrySize.height});
}

float ArtifactsModule::columnEnd() const { return std::max(0.f, _column->contentExtent().height - _column->height()); }

// Each only where there are more.
void ArtifactsModule::showArrows() {
    _up->visible(_column->scroll().y > 1);
    _down->visible(_column->scroll().y < columnEnd() - 1);
}

void ArtifactsModule::scrollColumn(float by) {
    if (std::exchange(by < 0 ? _upBtnCd : _downBtnCd, true)) return;
    _column->scrollTo({0, std::clamp(_column->scroll().y + by, 0.f, columnEnd())}, .2f);
    the<SchedulerCaller>().addCaller(ArrowTimer, {this, [this] { _upBtnCd = _downBtnCd = false; }}, 1, ArrowRests);
}

void ArtifactsModule::updateBtnState() {
    int worn = the<ArtifactsManager>().getCurArtifactsId();
    for (auto& [id, entry] : _btnList) {
        bool isLocked = !ArtifactsProcessor::isArtifactsCanget(id) && !ArtifactsProcessor::isArtifactsAct(id);
        entry.frame->visible(id == _processor->getSelectedTag());
        entry.worn->visible(id == worn);
        entry.hint->visible(isLocked);
        entry.icon->grey(isLocked);
        entry.name->color(isLocked ? COLOR_9 : COLOR_NEW_12);
    }
    updateCtrolBtnState();
}

void ArtifactsModule::updateBtnListRedWid() {
    for (auto& [id, entry] : _btnList)
        UIUtil::updateObjRedWid(entry.root,
                                ArtifactsProcessor::isArtifactsCanget(id) || _processor->isArtifactsCanForge(id),
                                Point{EntrySize.width / 2 - 18, EntrySize.height / 2 - 20}, true);
}

// ---- the chosen one

void ArtifactsModule::addArtifact() {
    _left = _root->add<Node>()->pos(areaX(1, LeftArea.width), AreaY)->pin(1 / 3.f, .5f);
    _left->add<Sprite>("image/wingNewBg.png")->pos(0, 40);
    _left->add<Sprite>("image/qichong_dizuo.png")->pos(0, FigureAt.y - 8);
    _figure = _left->add<Node>()->pos(FigureAt);
    _left->add<Sprite9>("image/duanzao_ditu.png", Size{240, 46})->pos(0, 252);
    _name = _left->add<Label>("", 30, COLOR_NEW_12)->outline(Edge)->pos(0, 252);
    _getTips = _left->add<Sprite9>("image/duanzao_ditu.png", Size{360, 44})->pos(0, -190);
    _getText = _getTips->add<RichText>("", 20.f, COLOR_NEW_11)->anchor(.5f, .5f)->pos(180, 22);
    _getText->onLink({this, [](const LinkEvent& link) { the<LinkManager>().gotoLink(link.target); }});
}

void ArtifactsModule::updateArtifactsName(std::string_view name) { _name->text(name); }
void ArtifactsModule::updateGetTips(const std::string& text) { _getText->set(text); }

void ArtifactsModule::updateImage(const std::string& movie) {
    if (_movie && _movie->getMovie()->movieName().digits() == MovieName(movie).digits()) return;
    if (auto old = std::exchange(_movie, nullptr)) old->dispose();
    _movie = ZelkUtil::playMovie({.movieName = movie, .parent = _figure, .loopTime = -1}, StandBy);
}

void ArtifactsModule::celebrate() {
    ZelkUtil::playMovie({.movieName = Claimed, .parent = _left, .y = 40, .playEndRemove = true, .zorder = 9});
}

// ---- the buttons

void ArtifactsModule::addButtons() {
    constexpr float Y = -262;
    _switch = _left->add<Button>("image/cm_but_zhuling_normal.png")->pos(-160, Y);
    _switchName = _switch->add<Label>("", 16, COLOR_NEW_12)->outline(Edge)->pos(30, 3);
    _switch->countsOnce()->onTap({this, [this](Button*) { _processor->onSwitchHandler(false, true); }});
    _action =
        _left->add<Button>(UIUtil::YELLOW_FLOWER)->face("word/luomomizang_zi_huanhua.png")->size(170, 58)->pos(0, Y);
    _action->clickInterval(1000)->onTap({this, [this](Button*) { _processor->onDressHandler(); }});
    _auto = _left->add<Button>(UIUtil::BLUE)->face("word/luomomizang_zi_zidongzhuling.png")->size(150, 54)->pos(168, Y);
    _auto->clickInterval(1000)->visible(false)->onTap({this, [this](Button*) { setAutoForge(!_autoForge); }});
}

void ArtifactsModule::updateCtrolBtnState() {
    setAutoForge(false);
    int id = _processor->getSelectedTag();
    bool forges = _processor->isShowForge(), isWorn = the<ArtifactsManager>().getCurArtifactsId() == id,
         canGet = ArtifactsProcessor::isArtifactsCanget(id), isOwn = ArtifactsProcessor::isArtifactsAct(id);
    _action->face(forges             ? "word/luomomizang_zi_zhuling.png"
                  : isWorn           ? "word/luomomizang_zi_quxiaohuanhua.png"
                  : !canGet && isOwn ? "word/luomomizang_zi_huanhua.png"
                                     : "word/luomomizang_zi_lingqu.png");
    _action->grey(!forges && !isWorn && !canGet && !isOwn, true);
    _switch->images({forges ? "image/cm_but_zhulingfanhui_normal.png" : "image/cm_but_zhuling_normal.png"});
    _switchName->text(forges ? "返回" : "注灵");
    _switch->grey(!_processor->isForgeOpen(), true);
    _auto->visible(forges && _isSuperGoldMember);
    checkSwitchWidget();
}

void ArtifactsModule::checkSwitchWidget() {
    bool isRed = !_processor->isShowForge() && _processor->isArtifactsCanForge(_processor->getSelectedTag());
    UIUtil::updateObjRedWid(_switch, isRed, {}, true);
}

// It presses the action button again and again.
void ArtifactsModule::setAutoForge(bool to) {
    if (std::exchange(_autoForge, to) == to) return;
    _auto->face(to ? "word/luomomizang_zi_quxiaozhuling.png" : "word/luomomizang_zi_zidongzhuling.png");
    auto& timers = the<SchedulerCaller>();
    auto goOn = [this] { isCovered(_auto) ? setAutoForge(false) : void(_processor->onDressHandler()); };
    if (to) timers.addCaller(AutoTimer, {this, goOn}, 0, AutoEvery);
    else timers.removeCaller(AutoTimer);
}

// ---- what it gives

void ArtifactsModule::addGains() {
    auto* right = _root->add<Node>()->pos(areaX(2, RightArea.width), AreaY)->pin(2 / 3.f, .5f);
    right->add<Sprite9>("image/duanzao_ditu.png", RightArea);
    right->add<Label>("永久属性", 22, COLOR_Q_9)->pos(0, 250);
    right->add<Sprite>("word/chenhao_zhanli.png")->pos(-60, 210);
    _power = right->add<Node>()->anchor(0, .5f)->pos(-24, 210);
    _attrs = right->add<ListView>(Size{312, 114}, AttrRow.height)->anchor(.5f, .5f)->pos(0, 128);
    right->add<Sprite>("#common2plist/tongyong_fengexian.png")->size(300, 3)->pos(0, 58);
    right->add<Label>("附加技能", 22, COLOR_Q_9)->pos(0, 32);
    _skillIcon = right->add<Sprite>("image/jineng_jinengdi.png")->size(64, 64)->pos(-116, -24);
    _skillName = right->add<Label>("破体杀", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(-70, -10);
    _skillLevel = right->add<Label>("流血(第1重)", 18, COLOR_9)->anchor(0, .5f)->pos(-70, -40);
    _skillView = right->add<ListView>(Size{310, 160})->anchor(.5f, .5f)->pos(0, -150);
}

void ArtifactsModule::updateAttrList(const std::vector<ItemAttr>& attrs) {
    _attrs->removeAllRows();
    for (std::size_t i = 0; i < attrs.size(); i += 2) {
        Ref<Node> row = new Node;
        for (std::size_t at = i; at < std::min(i + 2, attrs.size()); ++at)
            row->add<Label>(GameUtil::getAttrNameByKey(attrs[at].key, true) + ": " +
                                the<RoleManager>().getAttrValue(attrs[at].key, attrs[at].value),
                            18, COLOR_NEW_12)
                ->anchor(0, .5f)
                ->pos(at == i ? 14 : 168, AttrRow.height / 2);
        _attrs->append(row.get(), AttrRow);
    }
    _attrs->show(_processor->getSelectedTag());
    GameUtil::numToPic(_power, std::int64_t(std::ceil(GameUtil::getPowerByAttr(attrs, true))), NumCol::ZHANLI_SHUXING);
}

void ArtifactsModule::updateSkill(const ArtifactsConfig::Skill& skill) {
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(skill.id);
    if (!cfg) return;
    _skillIcon->picture(SkillManager::skillIcon(cfg->icon))->size(64, 64);
    _skillName->text(cfg->name);
    _skillLevel->text(L("Artifacts_skillTypeName", cfg->name, skill.level));
    _skillView->removeAllRows();
    Ref<Label> text = new Label(cfg->describe, 20, COLOR_NEW_12);
    text->wrap(296);
    _skillView->append(text.get());
    _skillView->show(skill.id);
}

// ---- the stars

void ArtifactsModule::addForge() {
    _forge = _left->add<Node>();
    _forge->add<Sprite9>("image/duanzao_ditu.png", Size{LeftArea.width, 432})->pos(0, 8);
    auto* stars = _forge->add<Node>()->pos(ForgeAt);
    for (int k = 1; k < Points; ++k) _lines[std::size_t(k)] = stars->add<Sprite>("image/luomomizang_huangtiao.png");
    for (int k = 0; k < Points; ++k) {
        auto& point = _points[std::size_t(k)];
        point = stars->add<Sprite>("image/" + std::string(PointPictures[k]) + ".png");
        point->onTouch({this, [this, k](const TouchEvent& touch) {
                            if (touch.phase == TouchEvent::Began) showStarTips(k + 1);
                        }});
    }
    _forge->add<Label>("拥有灵气值：", 18, COLOR_Q_9)->anchor(1, .5f)->pos(10, -52);
    _nimbus = _forge->add<Label>("0", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(14, -52);
    _forge->add<Sprite9>("image/chenhao_dia.png", Size{390, 128})->pos(0, -136);
    _step = _forge->add<Label>("穿云阵（1层）", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(-176, -90);
    _forgeDesc = _forge->add<RichText>("", 18.f, COLOR_Q_9)->wrap(338)->lineSpacing(6)->anchor(0, 1)->pos(-176, -108);
    _forgeDesc->onLink({this, [](const LinkEvent& link) {
                            ItemId itemId = 0;
                            std::from_chars(link.target.data(), link.target.data() + link.target.size(), itemId);
                            GameUtil::clickItemDataHandler(new ItemData(itemId));
                        }});
    _forge->add<Button>(UIUtil::HELP)->size(34, 34)->pos(170, -92)->onTap({this, [](Button*) {
                                                                               the<ModuleManager>().open(RuleData{
                                                                                   .titleTxt = L("Artifacts_tipsName"),
                                                                                   .contentTxt =
                                                                                       L("Artifacts_tipsDesc")});
                                                                           }});
}

void ArtifactsModule::showForge() {
    if (!_forge) addForge();
    _getTips->visible(false);
    _forge->visible(true);
}

void ArtifactsModule::showNormal() {
    hideStarTips();
    _getTips->visible(true);
    if (_forge) _forge->visible(false);
    updateCtrolBtnState();
}

void ArtifactsModule::updateForgeNbs(std::int64_t amount) {
    if (_nimbus) _nimbus->text(std::to_string(amount));
}
void ArtifactsModule::updateForgeStep(const std::string& text) {
    if (_step) _step->text(text);
}
void ArtifactsModule::updateForgeDesc(const std::string& text) {
    if (_forgeDesc) _forgeDesc->set(text, 18);
}

// Stars that are filled shine, and so do the lines between them.
void ArtifactsModule::updateForgeIcon(int step, int star) {
    if (!_forge) return;
    const auto& figure = Figures[ArtifactsProcessor::getStepRoud(step) - 1];
    for (int k = 0; k < Points; ++k) {
        Point at = figure[k] + Point{0, PointsUp};
        _points[std::size_t(k)]->pos(at)->grey(k + 1 > star);
        if (!k) continue;
        Point from = figure[k - 1] + Point{0, PointsUp}, way = at - from;
        auto* line = _lines[std::size_t(k)];
        line->size(std::hypot(way.x, way.y), 6)->pos((from + at) * .5f)->grey(k + 1 > star);
        line->rotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    }
}

void ArtifactsModule::celebrateStar(int star) {
    if (!_forge || star < 1 || star > Points) return;
    Point at = _points[std::size_t(star) - 1]->pos() + ForgeAt;
    ZelkUtil::playMovie(
        {.movieName = Filled, .parent = _forge, .x = at.x, .y = at.y, .playEndRemove = true, .zorder = 9});
}

// What a star adds, until the next touch.
void ArtifactsModule::showStarTips(int star) {
    int id = _processor->getSelectedTag();
    const ArtifactsConfig* row = ArtifactsProcessor::getArtifactsCfg(id);
    if (_cellTipUI || !row) return;
    const auto& own = the<ArtifactsManager>().getOwnArtiMap();
    auto found = own.find(id);
    const ItemAttr* attr =
        ArtifactsConfig::at(row->lingProp, found == own.end() ? 1 : std::max(1, found->second.step), star);
    _cellTipUI = _root->add<Node>()->z(20);
    Point at = _points[std::size_t(star) - 1]->toNode({22, 66}, *_root);
    auto* tip = _cellTipUI->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Size{190, 50})->pos(at);
    UIUtil::addShowEffect(_cellTipUI.get(), {this, [this] { hideStarTips(); }}, 0);
    if (!attr) return;
    tip->add<Label>(GameUtil::stringToLenString(GameUtil::getAttrNameByKey(attr->key, true), 3) + ":", 18, COLOR_NEW_12)
        ->anchor(0, .5f)
        ->pos(18, 25);
    tip->add<Label>("＋" + the<RoleManager>().getAttrValue(attr->key, attr->value), 18, COLOR_NEW_10)
        ->anchor(0, .5f)
        ->pos(90, 25);
}

void ArtifactsModule::hideStarTips() {
    if (Ref<Node> tips = std::exchange(_cellTipUI, nullptr)) tips->remove();
}

} // namespace zk
