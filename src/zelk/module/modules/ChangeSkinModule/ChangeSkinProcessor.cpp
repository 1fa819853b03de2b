/*
 * Decides what the wardrobe screen shows and composes its texts. Everything turns on the chosen
 * entry and the flag for the wardrobe's level, which onSelectData() sets together. updateData()
 * reads both, shows a single look, a suit or the level, and then renews the red marks and the
 * buttons. Server messages and item events redraw from the same two members. The helpers at the
 * top turn config data into coloured text with link tags for the detail panel.
 */
#include "module/modules/ChangeSkinModule/ChangeSkinProcessor.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "loaddata/Partner.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ChangeSkinModule/ChangeSkinDetail.h"
#include "module/modules/ChangeSkinModule/ChangeSkinModule.h"
#include "module/modules/ChangeSkinModule/EatSkinAddPop.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/growth/FashionManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <charconv>

namespace zk {

using namespace Palette;

namespace {

const char* colourOf(bool isMet) { return isMet ? COLOR_Q_3_STR : COLOR_Q_6_STR; }

// The number of a link, 0 for a way that is told in words.
int linkIdOf(const std::string& way) {
    // The whole text has to be a number: "12" gives 12, while "12a" stops early and gives 0. Empty
    // text and a number too large for an int report an error and give 0 as well.
    int id = 0;
    auto [end, error] = std::from_chars(way.data(), way.data() + way.size(), id);
    return end == way.data() + way.size() && error == std::errc() ? id : 0;
}

// Ways of getting it, numbered; those that are links lead there.
std::string sourceText(const std::vector<std::string>& source, const std::string& tip) {
    // A tip replaces the whole list, and so is its number 1.
    if (!tip.empty()) return COLOR_Q_3_STR + ("1." + tip);
    std::string text;
    int number = 0;
    for (const std::string& way : source) {
        int linkId = linkIdOf(way);
        const LinkConfig* link = linkId ? the<LinkManager>().getLinkCfg(linkId) : nullptr;
        // A link without a config or a text is left out before the number is raised, so the list
        // has no gaps: of three ways with a dead second one, the others become 1 and 2.
        if (linkId && (!link || link->textTable.empty())) continue;
        text += COLOR_Q_3_STR + std::to_string(++number) + ".";
        text += link ? "<line:" + way + ">" + link->textTable.front().text : way;
        text += "\n";
    }
    return text;
}

// What wearing it takes, and whether he has come so far.
std::string conditionText(const GrowthvaryEntry& entry) {
    // An entry without a skin has to be a fashion here, or this would read through null.
    // updateData() keeps to that by sending suits to showSuit().
    const GrowthvaryConfig::Condition& needs = entry.skin ? entry.skin->condition : entry.fashion->condition;
    std::string text;
    int number = 0;
    // A need of 0 is left out. The number is raised only for a line that is written, so the level
    // is number 2 after a growth step and number 1 on its own.
    if (needs.growthStep > 0)
        text += L("changSkin_cdt_growth",
                  colourOf(the<GrowthSystemManager>().getSystemStep(entry.type) >= needs.growthStep),
                  std::to_string(++number) + "." + L("growth_name_" + std::to_string(entry.type)), needs.growthStep) +
                "\n";
    if (needs.level > 0)
        text += L("changSkin_cdt_role", colourOf(the<RoleManager>().getLevel() >= needs.level),
                  std::to_string(++number) + ".", needs.level) +
                "\n";
    // Without any need a line of its own is put here, so the state below doesn't stand alone.
    if (text.empty()) text = L("changSkin_get_dress", COLOR_Q_3_STR) + "\n";
    SkinState state = the<ChangeSkinManager>().checkSkinState(entry.id, entry.isFashon);
    // Whatever is neither worn, owned nor expired falls through to the last key.
    const char* key = state.state == SkinState::Worn      ? "changSkin_state1"
                      : state.state == SkinState::Owned   ? "changSkin_state2"
                      : state.state == SkinState::Expired ? "changSkin_state4"
                                                          : "changSkin_state3";
    return text + colourOf(state.has()) + L(key);
}

// Where a part stands in the list of its suit, by its type.
int weightOf(int type) {
    // The place in this array is the weight: 0, the type of fashions, comes first and E_MOUNT gets
    // 2. A type that isn't listed gets 7, the length of the array, and so goes behind all the
    // others.
    constexpr int Order[] = {0,
                             GrowthSystemType::E_SHEN_BING,
                             GrowthSystemType::E_MOUNT,
                             GrowthSystemType::E_ROLE_WING,
                             GrowthSystemType::E_PET,
                             GrowthSystemType::E_FA_QI,
                             100};
    return int(std::ranges::find(Order, type) - std::begin(Order));
}

std::string partsText(const VarySuitConfig& suit) {
    // The config is const, so a copy is sorted.
    std::vector<std::pair<int, int>> parts(suit.condition.begin(), suit.condition.end());
    // Stable, so that parts of equal weight keep the order of the config.
    std::ranges::stable_sort(parts, {}, [](const auto& part) { return weightOf(part.second); });
    std::string text = "#25180c集齐以下幻形即可激活套装：\n";
    for (std::size_t i = 0; i < parts.size(); ++i) {
        auto [id, type] = parts[i];
        // The type tells which table the id belongs to: 0 means a fashion, anything else a growth
        // skin. A part that its table doesn't know is left out of the text.
        const FashionConfig* fashion = type ? nullptr : the<FashionManager>().getFashionCfg(id);
        const GrowthvaryConfig* skin = type ? require<GrowthvaryConfig>().find(id) : nullptr;
        if (!fashion && !skin) continue;
        bool has = the<ChangeSkinManager>().checkSkinState(id, type == 0).has();
        // The tag carries the item to show, which is propId for a fashion and itemId for a skin.
        // Two parts share a line: spaces follow index 0 and a break follows index 1.
        text += COLOR_Q_3_STR + ("<line:itemId_" + std::to_string(fashion ? fashion->propId : skin->itemId) + ">") +
                (fashion ? fashion->name : skin->name) + colourOf(has) + (has ? "(1/1)" : "(0/1)") +
                (i % 2 ? "\n" : "      ");
    }
    return text;
}

} // namespace

// The same list serves for adding and removing, so a new handler put here is also taken off again.
void ChangeSkinProcessor::registerAll(bool isRegister) {
    registerCmd(&ChangeSkinProcessor::onGCVaryChipDevourRsp, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCDressFashionRsp, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCAddFashionNotify, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCUpgradeFashionStarRsp, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCActivateVaryNotify, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCClearVaryNotify, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCUseGrowthVaryRsp, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCConvertVaryItemRsp, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCActivateVarySuitRsp, isRegister);
    registerCmd(&ChangeSkinProcessor::onGCEquipVarySuitRsp, isRegister);
    addEvent(EventName::SKIN_ITEM_UPDATE, &ChangeSkinProcessor::onSkinItem, isRegister);
}

void ChangeSkinProcessor::load(const Data& loadData) {
    // The menu has to be filled before select() can pick a page and an entry in it. updateData()
    // at the end runs whether or not select() found one.
    resetMenu();
    Processable::load(loadData);
    select(loadData);
    updateData();
}

void ChangeSkinProcessor::onUnload() {
    // The popup hangs in the screen's root and would otherwise stay there after unloading. If it
    // has closed already, the weak pointer is null.
    if (EatSkinAddPop* open = _selectUi.get()) open->remove();
}

// The line of the wardrobe's level comes with the first skin.
void ChangeSkinProcessor::resetMenu() {
    _screen.initMenuList(the<ChangeSkinManager>().getShowGrowthvaryMenuCfg());
    _screen.updateMenuState();
}

void ChangeSkinProcessor::select(const Data& loadData) {
    auto& wardrobe = the<ChangeSkinManager>();
    // Stays the choice unless the caller asks for a page that the map knows.
    GrowthvaryEntry* entry = wardrobe.getDefaulData();
    if (const auto* asked = loadData.find<SkinData>())
        if (auto line = wardrobe.getGrowthvaryCfgMap().find(asked->openPage);
            line != wardrobe.getGrowthvaryCfgMap().end()) {
            auto has = [&](const auto& one) { return wardrobe.checkSkinState(one->id, one->isFashon).has(); };
            // The first look he has in that line is chosen, or the first of the line if he has
            // none: with only the third owned, the third opens. front() needs the line to hold an
            // entry.
            auto owned = std::ranges::find_if(line->second, has);
            entry = (owned == line->second.end() ? line->second.front() : *owned).get();
        }
    if (!entry) return;
    _screen.setSelectPage(entry->type);
    _screen.setSelectItem(entry);
}

void ChangeSkinProcessor::onSelectData(GrowthvaryEntry* entry) {
    // Null means that the level was chosen. The flag is needed besides the entry, because the
    // entry is also null before the first choice.
    _selectData = entry;
    _isLevelUp = !entry;
    updateData();
}

// ---- what there is to say

void ChangeSkinProcessor::updateData() {
    // Before the first choice none of the three views fits, and only the marks and buttons are
    // renewed.
    if (_isLevelUp) showLevelUp();
    else if (_selectData && _selectData->suit) showSuit(*_selectData);
    else if (_selectData) showEntry(*_selectData);
    the<ChangeSkinManager>().updateRedWind();
    _screen.updateBtn();
}

void ChangeSkinProcessor::showEntry(const GrowthvaryEntry& entry) {
    ChangeSkinDetail& detail = _screen.detail();
    bool isFashion = entry.fashion;
    _screen.show(isFashion ? LookShowcase::Look::of(*entry.fashion) : LookShowcase::Look::of(*entry.skin), entry.name);
    // A negative star counts as 0, so the attributes are then those at star 0.
    int star = isFashion ? std::max(0, the<FashionManager>().getFashionStar(entry.id)) : 0;
    detail.updateAttrList(isFashion ? entry.fashion->attrsAt(star) : entry.skin->prop, ChangeSkinDetail::Single);
    detail.updateConditionListView(conditionText(entry));
    detail.updateSoureceListView(isFashion ? sourceText(entry.fashion->source, entry.fashion->sourceTip)
                                           : sourceText(entry.skin->source, entry.skin->sourceTip));
}

// The sections of a single look are used again: the title stands where its conditions would be,
// and the list of parts where its sources would be, set wider than the usual 3.
void ChangeSkinProcessor::showSuit(const GrowthvaryEntry& entry) {
    constexpr float Space = 7;
    ChangeSkinDetail& detail = _screen.detail();
    _screen.show(LookShowcase::Look::of(*entry.suit), entry.name);
    detail.updateAttrList(entry.suit->prop, ChangeSkinDetail::Suit);
    detail.showTitle(entry.suit->titleId, entry.suit->titleItemId);
    detail.updateSoureceListView(partsText(*entry.suit), Space);
}

void ChangeSkinProcessor::showLevelUp() {
    _screen.show(LookShowcase::Look::ofPlayer(), L("changeskin_level_up"));
    // Without this the panel would keep the sources or parts of the look shown before.
    _screen.detail().updateSoureceListView("");
    _screen.detail().updateAttrList(the<ChangeSkinManager>().getAllGrowthSkinProp(), ChangeSkinDetail::Level);
}

// ---- the server's news

// A suit depends on all its parts.
void ChangeSkinProcessor::update(int type) {
    // Filled anew because a change can bring a line that wasn't there, such as the level's after
    // the first skin.
    _screen.initMenuList(the<ChangeSkinManager>().getShowGrowthvaryMenuCfg());
    updateData();
    _screen.updateMenuState(type);
    // Left out when the change is to the suits, whose line was renewed just before.
    if (type != GrowthvaryEntry::Suits) _screen.updateMenuState(GrowthvaryEntry::Suits);
}

// Called by the countdown that updateBtn() starts. updateData() leads back to updateBtn(), which
// halts it and starts it again only if time is left.
void ChangeSkinProcessor::onEnded() {
    updateData();
    _screen.updateMenuState();
}

void ChangeSkinProcessor::onSkinItem(const GrowthStateEvent& change) {
    update(change.type);
    // Items can also be food for the wardrobe, so the level's line may change along with the line
    // of the item.
    _screen.updateMenuState(ChangeSkinManager::LevelUp);
}

// The answer isn't read for which look was gained, so the whole menu is renewed and not just one
// line.
void ChangeSkinProcessor::onGCConvertVaryItemRsp(const GCConvertVaryItemRsp&) {
    resetMenu();
    _screen.updateBtn();
    _screen.cheer();
}

void ChangeSkinProcessor::onGCActivateVarySuitRsp(const GCActivateVarySuitRsp&) {
    update(GrowthvaryEntry::Suits);
    _screen.cheer();
}

// ---- the wardrobe's level

void ChangeSkinProcessor::onGCVaryChipDevourRsp(const GCVaryChipDevourRsp&) {
    the<TipsWordManager>().showWord("升级成功！");
    updateData();
    _screen.updateMenuState(ChangeSkinManager::LevelUp);
    _screen.cheer();
}

void ChangeSkinProcessor::showEatAddPop(Node* root) {
    auto& wardrobe = the<ChangeSkinManager>();
    auto food = wardrobe.getCanEatItemDataList();
    // The first reason that applies is the one told. The maximum level comes first, as neither
    // skins nor food would help then.
    const char* refusal = wardrobe.checkIsLevelUpMax()      ? "changSkin_maxlevel"
                          : !wardrobe.getIsExitGrowthSkin() ? "changSkin_no_skin"
                          : food.empty()                    ? "changSkin_no_chip"
                                                            : nullptr;
    if (refusal) return the<TipsWordManager>().showKey(refusal);
    // One popup at a time. The weak pointer empties when the popup goes, which lets the next one
    // open.
    if (_selectUi.get()) return;
    auto* pop = root->add<EatSkinAddPop>(
        food, Callback<void(const std::vector<int>&)>{this, &ChangeSkinProcessor::requestUpSkin});
    // Keeps the popup above the other nodes of the root.
    pop->z(100000);
    _selectUi = pop;
}

// Nothing changes here yet: the screen follows when onGCVaryChipDevourRsp() comes.
void ChangeSkinProcessor::requestUpSkin(const std::vector<int>& places) { request(CGVaryChipDevourReq{places}); }

} // namespace zk
