/*
 * Shows the result of a finished copy: stars, rewards and up to two buttons. The CopyManager must
 * hold a result before the screen opens. doLoad copies it to _result, and the other methods work
 * from that copy, though the rewards picked up on the way still come from the manager. Whether the
 * copy is solo decides how stars are counted, how rewards are joined, and whether the second type
 * or the copy type is looked up in the tables of improvements. Leaving by a button opens the next
 * screen and then closes this one through the base class, which passes by the tips that onClose
 * gives after a defeat.
 */
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "loaddata/DailyActivity.h"
#include "loaddata/Forge.h"
#include "loaddata/Love.h"
#include "loaddata/Partner.h"
#include "loaddata/Promote.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/CopyRewards.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/TitleManager.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/people/LoveManager.h"
#include "state/player/PromoteManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr int Victory = 2006;
// Buttons 150 wide centred at -105 and 105 leave a gap of 60 between them.
constexpr float ButtonX = 105;

using Open = void (*)();
// The type of the load data is all that tells the manager what to open, so the tables below need
// only build the right data.
template <class LoadData> void open(LoadData data) { the<ModuleManager>().openOrTell(std::move(data)); }
void openPartner(int growthType) { open(PartnerData{growthType}); } // wings and magic weapon
void openPet(int growthType) { open(PetData{growthType}); }         // mount and pet

// What makes a player do better in the copies of a kind. Solo copies are told apart by their second type.
struct Improvement {
    int type;
    // Stays empty where there is nothing to offer, which addButtons takes as a sign to leave the
    // second button out.
    std::string_view label{};
    // Does nothing by default, so onImprove can call it without a check even when no entry was
    // found.
    Open open = [] {};
};
const Improvement OfSecondType[] = {
    {CopyDef::sec_pet, "copyresult_tishengchongwu", [] { openPet(GrowthSystemType::E_PET); }},
    {CopyDef::sec_wing, "copyresult_tishengchibang", [] { openPartner(GrowthSystemType::E_ROLE_WING); }},
    {CopyDef::sec_mount, "copyresult_tishengzuoqi", [] { openPet(GrowthSystemType::E_MOUNT); }},
    {CopyDef::sec_mount_equip, "copyresult_tishengzuoqi", [] { openPet(GrowthSystemType::E_MOUNT); }},
    {CopyDef::sec_skill, "copyresult_tishengjineng", [] { open(RoleData{GameDef::ROLE_PAGE_SKILL}); }},
    {CopyDef::sec_magicweapon, "copyresult_tishengfabao", [] { openPartner(GrowthSystemType::E_FA_QI); }},
    {CopyDef::sec_matrix, "copyresult_tishengfazhen", [] { open(PromoteData{}); }},
    {CopyDef::sec_stone, "copyresult_lijiqianghua", [] { open(ForgeData{ForgeManager::type_intensify}); }},
    {CopyDef::sec_gem, "copyresult_xiangqianbaoshi", [] { open(ForgeData{ForgeManager::type_gemmounting}); }},
    {CopyDef::sec_comder, "copyresult_tishengmingjiang", [] { openPartner(GrowthSystemType::E_FA_QI); }},
    {CopyDef::sec_comder_equip, "copyresult_tishengmingjiang", [] { openPartner(GrowthSystemType::E_FA_QI); }},
    {CopyDef::sec_new_money, "copyresult_shengjizhuangbei", [] { open(ForgeData{}); }},
};
// Looked up by copy type, for copies that are not solo. The entry for PlotBoss gets no button,
// since addButtons shows only one there, but the improve event can still reach it through
// onImprove.
const Improvement OfType[] = {
    {CopyDef::Tower, "copyresult_tishengfabao", [] { openPartner(GrowthSystemType::E_FA_QI); }},
    {CopyDef::TowerDefense, "copyresult_tishengmingjiang", [] { openPartner(GrowthSystemType::E_FA_QI); }},
    {CopyDef::SingleBoss, "copyresult_tishengzhanli", [] { open(DailyActivityData{}); }},
    {CopyDef::PlotBoss, "copyresult_dakaichenghao", [] { open(RoleData{GameDef::ROLE_PAGE_TITLE}); }},
};
constexpr int ClimbPage = 4; // of the hall
struct Entrance {
    int copyType;
    Open open;
};
// Where onAgain leads for copies that are not solo. A type without an entry opens nothing, and the
// screen just closes.
constexpr Entrance Entrances[] = {
    {CopyDef::Tower, [] { the<ModuleManager>().openOrTell("TowerEnter"); }},
    {CopyDef::TowerDefense, [] { the<ModuleManager>().openOrTell("TowerDefenseEnter"); }},
    {CopyDef::SingleBoss, [] { the<ModuleManager>().openOrTell("CopySingleBoss"); }},
    {CopyDef::PlotBoss, [] { the<ModuleManager>().openOrTell("Copy2", CopyData{.openPage = ClimbPage}); }}};
// Solo copies of these second types show the again button alone, whatever the table of
// improvements holds for them.
constexpr int Alone[] = {CopyDef::sec_new_exp, CopyDef::sec_vip_exp, CopyDef::sec_vip_3, CopyDef::sec_vip_money};

// Gives the first entry of the type, or an empty one. That one is static because the caller gets a
// reference, which must outlive the call.
template <std::size_t N> const Improvement& find(const Improvement (&all)[N], int type) {
    static const Improvement none{};
    auto found = std::ranges::find(all, type, &Improvement::type);
    return found == std::end(all) ? none : *found;
}

// What the player has won in a solo copy, once he has left it, and where he may go from there.
class CopyResultModule : public UIModule {
public:
    // doLoad takes the value out of the optional without looking, so this check is what keeps it
    // from reading an empty one.
    bool checkCanOpen(const Data&) override { return the<CopyManager>().getCopyResultData().has_value(); }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::COPY_RESULT_MODULE_ON_IMPROVE, &CopyResultModule::onImprove, isRegister);
    }
    void doLoad(const Data& loadData) override;
    // Resets the result and the picked rewards kept by the manager, so that they are not carried
    // over to the next copy.
    void doUnLoad(const Data& loadData) override {
        the<CopyManager>().setCopyResultData();
        the<CopyManager>().setCopyCurrRewards();
        UIModule::doUnLoad(loadData);
    }

private:
    bool isSolo() const { return CopyUtil::isSingleCopy(_result.copyType); }
    const Improvement& improvement() const {
        return isSolo() ? find(OfSecondType, _result.secondType) : find(OfType, _result.copyType);
    }
    std::vector<Reward> mergeRewards();
    void addButtons();
    void addTitleReward(ItemId titleItem);
    void onAgain();
    void onImprove();
    void onClose();

    // A copy of its own, so the buttons still know the copy whatever becomes of the manager's
    // result.
    CopyManager::Result _result;
};

void CopyResultModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->z(1);
    _result = *the<CopyManager>().getCopyResultData();
    const GCCopyResultNotify& record = _result.record;
    CopyRewards::addBand(_root.get(), "word/chongwufuben_zi_fubenjieshu.png");
    // In solo copies the star field of the record counts waves and has to be converted for the
    // copy at hand; elsewhere it is the number of stars already.
    CopyRewards::addStars(_root.get(),
                          isSolo() ? CopyUtil::getCopyStarFromWave(record.star, record.copyId) : record.star);
    std::vector<Reward> rewards = mergeRewards();
    if (rewards.empty()) {
        _root->add<Label>(L("copyresult_wujiangli"), 24.f, Palette::COLOR_NEW_12);
    } else {
        CopyRewards::addTitle(_root.get());
        auto title =
            std::ranges::find_if(rewards, [](const Reward& reward) { return ObjType::isTitle(reward.itemId); });
        // A title from a PlotBoss copy takes the place of the cells. The mark on the first cell
        // needs the same condition under which mergeRewards puts a first pass reward in front, or
        // it would land on an ordinary reward.
        if (_result.copyType == CopyDef::PlotBoss && title != rewards.end()) addTitleReward(title->itemId);
        else CopyRewards::addCells(_root.get(), rewards, isSolo() && !record.firstRewardItems.empty());
    }
    _root->add<Label>(L("copyresult_guanbi_tip"), 18.f, Palette::COLOR_9)->pos(0, CopyRewards::HintY);
    addButtons();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyResultModule::onClose});
    if (record.result == 1) the<AudioManager>().playAudio(Victory);
}

// Also what the first pass has brought, and in solo copies what he has picked up on the way.
std::vector<Reward> CopyResultModule::mergeRewards() {
    // Works on a copy of the record's rewards and only ever raises the stored star, so the second
    // call from addTitleReward gives the same list and changes nothing more.
    auto& copies = the<CopyManager>();
    std::vector<Reward> rewards = _result.record.rewardItems;
    // Outside solo copies all first pass rewards go in front, nothing is merged, and no progress
    // is written.
    if (!isSolo()) {
        const std::vector<Reward>& first = _result.record.firstRewardItems;
        rewards.insert(rewards.begin(), first.begin(), first.end());
        return rewards;
    }
    const std::vector<Reward>& picked = copies.getCopyCurrRewards();
    rewards.insert(rewards.end(), picked.begin(), picked.end());
    // Joins what was picked up with the rewards of the record. Without pickups the order of the
    // record stays as it is.
    if (!picked.empty()) rewards = CopyUtil::mergeSortItem(std::move(rewards));
    // Put in after the merge, as sorting could move it from the front or melt it into an equal
    // item. Only the first of these rewards is shown, in the cell that gets the mark.
    if (const auto& first = _result.record.firstRewardItems; !first.empty()) rewards.insert(rewards.begin(), first[0]);
    // Keeps the best result so far: a stored 5 stays after a 3 and becomes 7 after a 7. What is
    // stored is the plain field of the record, not the converted stars on the screen.
    if (CopyProgress* progress = copies.getCopyItem(_result.record.copyId))
        progress->star = std::max(progress->star, _result.record.star);
    return rewards;
}

// Some bosses of the climb give a title, and a few of them wings.
void CopyResultModule::addTitleReward(ItemId titleItem) {
    // Only searched for wings further down; the title itself has come in as an argument.
    const std::vector<Reward> rewards = mergeRewards();
    const ItemConfig* item = the<BagManager>().getItemCfg(titleItem);
    // Without a config there is no title to look up, and the panel keeps just its heading, hint
    // and buttons.
    if (!item) return;
    if (Node* title = GameUtil::getPlotBossTitleNode(_root.get(), item->effect)) title->pos(0, 30);
    // The effect of the item serves as the key of the title. Its power is rounded up, so 1200.2
    // shows as 1201.
    if (const TitleConfig* cfg = the<TitleManager>().getCfgKeyList(item->effect))
        _root
            ->add<Label>(L("copyresult_zhanli") +
                             std::to_string(std::int64_t(std::ceil(GameUtil::getPowerByAttr(cfg->prop)))),
                         20.f, Palette::COLOR_NEW_10)
            ->pos(0, -40);
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(_result.record.copyId);
    if (copy && !copy->item.empty())
        _root->add<ItemCell>(copy->item.back())->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(220, 10);
    // Wings among the same rewards open a screen of their own on top, which is told the title as
    // well.
    auto wings = std::ranges::find_if(rewards, [](const Reward& reward) { return ObjType::isWing(reward.itemId); });
    if (wings != rewards.end())
        the<ModuleManager>().open(PlotBossGetWingData{.wingId = wings->itemId, .titleId = item->effect});
}

void CopyResultModule::addButtons() {
    bool isPlotBoss = _result.copyType == CopyDef::PlotBoss;
    std::string_view label = improvement().label;
    // True when the again button is the only one and belongs in the middle: for PlotBoss, where
    // nothing can be improved, and for the second types in Alone. Otherwise it moves left to make
    // room.
    bool stands = isPlotBoss || label.empty() || (isSolo() && std::ranges::count(Alone, _result.secondType));
    _root->add<Button>(UIUtil::YELLOW, L(isPlotBoss ? "copyresult_jixutiaozhan" : "copyresult_zaicitiaozhan"))
        ->size(CopyRewards::ButtonSize)
        ->pos(stands ? 0 : -ButtonX, CopyRewards::ButtonsY)
        ->onTap({this, &CopyResultModule::onAgain});
    if (stands) return;
    _root->add<Button>(UIUtil::BLUE, L(label))
        ->size(CopyRewards::ButtonSize)
        ->pos(ButtonX, CopyRewards::ButtonsY)
        ->onTap({this, &CopyResultModule::onImprove});
}

// Who has lost and goes nowhere from here sees what would make him stronger.
void CopyResultModule::onClose() {
    // Read before the base class closes the screen, so that no member is needed after it.
    bool isLost = _result.record.result != 1;
    UIModule::onClose();
    if (isLost) the<PromoteManager>().openPromoteTips();
}

void CopyResultModule::onAgain() {
    // Keeps the module alive to the end of the method, even if opening another screen or closing
    // this one drops the last other reference.
    Ref<CopyResultModule> held = this;
    if (_result.record.copyId == CopyDef::LOVE_ID) open(LoveData{.openPage = LoveManager::Copy}); // it takes two
    else if (isSolo()) the<ModuleManager>().openOrTell(SingleCopyEnterData{.secondType = _result.secondType});
    // The tests for solo keep this table from opening a second screen after the one above.
    for (const Entrance& entrance : Entrances)
        if (!isSolo() && entrance.copyType == _result.copyType) entrance.open();
    UIModule::onClose();
}

void CopyResultModule::onImprove() {
    Ref<CopyResultModule> held = this;
    // Can also run from the event, with no button on the screen; if no improvement is found, the
    // screen only closes.
    improvement().open();
    UIModule::onClose();
}

} // namespace
ZK_MODULE(CopyResultModule)
} // namespace zk
