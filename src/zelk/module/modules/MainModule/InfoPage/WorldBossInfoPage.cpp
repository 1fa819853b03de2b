/*
 * Builds the pages about bosses in a fight and fills them from optional data. The info page and
 * the two lists lay out their fixed parts in doLoad and then hand the same data to their own
 * updatePage, so that the first filling and later ones take one path. An update touches only what
 * its data carries. The two gift windows are built once from their data and have no updates; what
 * closes them comes with the data.
 */
#include "module/modules/MainModule/InfoPage/WorldBossInfoPage.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"

namespace zk {

using namespace FightLook;

namespace {

// BossBottom is how far below the page's top the list of bosses ends. Its height is what remains
// under its start: 202 - 42 = 160 with a title, 202 - 10 = 192 without.
constexpr float InfoHeight = 250, OtherHeight = 180, RankView = 80, BossView = 160, BossBottom = 202;
constexpr float PacketWidth = 54; // beside the ranking

std::string tiredText(int value) { return L("copy_new_pilaodu") + std::to_string(value); }

// A window with a light ground, where all touches end.
Window* addWindow(Node* root, Size size, Callback<void()> closeFunc) {
    auto* window = root->add<Window>(size, "", WindowType::SpecialLevel);
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{size.width - 24, size.height - 24})
        ->onTouch([](const TouchEvent&) { return true; });
    return window->onClose(std::move(closeFunc));
}

} // namespace

// ---- the boss that he stands at

void WorldBossInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<WorldBossInfoData>();
    addGround(InfoHeight);
    addTitle(44);
    _life = _root->add<BossLife>(L("needday_qianwang"), data.findBossFunc)->pos(0, -22);
    // The ranking is narrower only if there is a function for red packets; the same condition
    // makes the button that fills the gap.
    _ranks = _root
                 ->add<HurtRanks>(data.showGangGiftFunc ? Width - PacketWidth : Width, RankView,
                                  HurtRanks::Heads{L("new_paihang"), L("copy_new_mingcheng"), L("copy_new_shanghai")})
                 ->pos(0, -50);
    // Kept as a member because an update replaces the whole text and has to put the word before
    // the new percentage again.
    _ownWord = L(data.isTeam ? "copy_new_wodeduiwushanghai" : "copy_new_wodeshanghai");
    _own = line(_root.get(), _ownWord, {Side, -174}, 18);
    if (data.showGangGiftFunc)
        _redPacket = _root->add<Button>("image/shijieboss_hongbao.png")
                         ->name("redPacket")
                         ->size(48, 48)
                         ->pos(Width - PacketWidth / 2 - 4, -114)
                         ->onTap(data.showGangGiftFunc);
    // Has to come before updatePage: it makes the line of fatigue that the first update fills.
    addButtons(data);
    updatePage(data);
}

void WorldBossInfoPage::addButtons(const WorldBossInfoData& data) {
    constexpr float Y = -220;
    if (!data.isNotShowHuDunBtn)
        _root->add<Button>(UIUtil::BLUE, data.btnName.empty() ? L("copy_new_hudunjiangli") : data.btnName, 18)
            ->size(104, 38)
            ->pos(Side + 48, Y)
            ->countsOnce()
            ->onTap(data.showShieldGiftFunc);
    if (data.pilaodu) _tired = line(_root.get(), "", {118, Y});
    help(_root.get(), {Width - 24, Y}, data.showHelpInfoFunc);
}

void WorldBossInfoPage::updatePage(const WorldBossInfoData& data) {
    if (data.pilaodu && _tired) _tired->set(tiredText(*data.pilaodu));
    if (data.hpValue) _life->set(*data.hpValue);
    if (data.hurtValue) _own->set(_ownWord + Palette::COLOR_NEW_10_STR + percent(*data.hurtValue));
    // Owner mark and red packet are decided together with the ranking. An update without one
    // leaves both as they were, even if it sets their flags.
    if (!data.rankList) return;
    _ranks->set(*data.rankList, data.isShowAscription);
    // Hidden while nobody is ranked, also when red packets are allowed.
    if (_redPacket) _redPacket->visible(!data.noHongBao && !data.rankList->empty());
}

// ---- all bosses

void WorldBossListPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<WorldBossListData>();
    addGround(InfoHeight);
    // The list begins higher when there is no fatigue to show, as the title is then left out too.
    float top = 10;
    if (data.pilaodu) {
        addTitle();
        _tired = line(_root.get(), "", {Side, -17});
        top = 42;
    }
    _list = _root->add<BossList>(BossBottom - top, data.findFunc)->pos(0, -top);
    line(_root.get(), L("copy_kuafujianglishuoming"), {Side, -226}, 20);
    updatePage(data);
}

void WorldBossListPage::updatePage(const WorldBossListData& data) {
    if (data.pilaodu && _tired) _tired->set(tiredText(*data.pilaodu));
    if (data.bossList) _list->update(*data.bossList);
}

void WorldBossListPage::updateItemTxt(const std::map<std::uint32_t, std::string>& texts) { _list->updateText(texts); }

void WorldBossOtherListPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<WorldBossListData>();
    addGround(OtherHeight);
    // The list begins 10 below the top, and its height of 160 leaves another 10 free at the bottom
    // of the 180 high ground.
    _list = _root->add<BossList>(BossView, data.findFunc)->pos(0, -10);
    updatePage(data);
}

void WorldBossOtherListPage::updatePage(const WorldBossListData& data) {
    if (data.bossList) _list->set(*data.bossList);
}

// ---- gifts

void WorldBossShieldGiftPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<WorldBossShieldGiftData>();
    auto* window = addWindow(_root.get(), {410, 130}, data.closeFunc);
    window->add<ItemCell>(Reward{data.shieldGiftId, 1, 0})->anchor(.5f, .5f)->pos(-140, 0);
    window->add<RichText>(L("copy_new_baoxiangdiaoluojiangli"), 20, Palette::COLOR_NEW_5)
        ->wrap(260)
        ->anchor(0, .5f)
        ->pos(-88, 0);
}

void WorldBossGangGiftPage::doLoad(const Data& loadData) {
    using namespace Palette;
    const auto& data = loadData.as<WorldBossGangGiftData>();
    auto* window = addWindow(_root.get(), {280, 200}, data.closeFunc);
    window->add<Sprite9>("image/shijieboss_hongdi.png", Size{236, 40})->pos(0, 62);
    // The name is cut to a width of 130 and hangs by its right end at 22, so the words that begin
    // at 28 follow at the same distance, however short it is.
    window->add<Label>(GameUtil::getStringByWidth(data.name, 130, 20), 20, COLOR_NEW_12)->anchor(1, .5f)->pos(22, 62);
    window->add<Sprite>("word/shijieboss_zi_dainifei.png")->anchor(0, .5f)->pos(28, 62);

    auto* pool = window->add<Label>(L("copy_new_zongjiangjinchi"), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(-112, 24);
    // Icon and number follow the measured width of the label, so a longer translation pushes them
    // along. A label of 90 gives x = -22, the icon at -7 and the number from 10 on.
    float x = -112 + pool->width();
    window->add<Sprite>(GameUtil::getPropIcon(RoleProp::bindGold))->size(26, 26)->pos(x + 15, 24);
    window->add<Label>(GameUtil::getNumShow(double(data.num)), 18, COLOR_NEW_5)->anchor(0, .5f)->pos(x + 32, 24);
    auto* gang = window->add<Label>(L("copy_new_suoshubangpai"), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(-112, -4);
    // An empty guild name is shown as the Chinese word for none.
    window->add<Label>(data.gangName.empty() ? "无" : data.gangName, 18, COLOR_NEW_5)
        ->anchor(0, .5f)
        ->pos(-112 + gang->width(), -4);

    window->add<Sprite9>("image/shijieboss_heitiao.png", Size{236, 4})->pos(0, -22);
    window->add<Label>(L("copy_new_jiangchibeizhu"), 16, COLOR_Q_2)->box(210, 90)->anchor(.5f, 1)->pos(0, -30);
}

ZK_PAGE(WorldBossInfoPage)
ZK_PAGE(WorldBossListPage)
ZK_PAGE(WorldBossOtherListPage)
ZK_PAGE(WorldBossShieldGiftPage)
ZK_PAGE(WorldBossGangGiftPage)

} // namespace zk
