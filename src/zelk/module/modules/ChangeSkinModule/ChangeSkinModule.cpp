/*
 * Lays out the wardrobe screen in three columns, a tree of looks, the chosen look on its stage and
 * its details, and turns taps into requests. A choice in the tree goes to the processor, which
 * calls back show(), the detail panel and updateBtn(). The choice itself is kept by the processor
 * alone, and this class asks for it each time. build() has to run before the calls that show
 * something, as it makes the nodes they use. The buttons follow a server's answer once the
 * processor calls updateBtn() again.
 */
#include "module/modules/ChangeSkinModule/ChangeSkinModule.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/ChangeSkin.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/looks/LookTree.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ChangeSkinModule/ChangeSkinDetail.h"
#include "module/modules/ChangeSkinModule/ChangeSkinProcessor.h"
#include "module/modules/ChangeSkinModule/SkinLevelBlock.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/growth/FashionManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(ChangeSkinModule)

using namespace Palette;

namespace {

constexpr Point Middle{0, -24};
constexpr Size Menu{306, 560}, Tree{290, 540}, Stage{398, 560}, MainButton{170, 58};
constexpr float MenuX = -377, StageX = -17, SideX = 360;
constexpr Point Feet{0, -96}, Plate{0, 248}, MissingAt{0, 204}, ValidityAt{0, -172}, DressAt{0, -226};
constexpr Color Edge{20, 30, 38, 255};
constexpr int Opened = 2001;
// Handed to the countdown with its options, and again by updateBtn() for a look that has expired
// before it is shown.
constexpr auto OutOfTime = "#7df130幻形有效期：#da1a27已过期";

// An entry of the wardrobe always tells how far the player has come with it, and takes no taps while it is chosen.
class ChangeSkinTreeChildNode : public FashionTreeChildNode {
public:
    using FashionTreeChildNode::FashionTreeChildNode;
    void showState(const SkinState& state) override {
        FashionTreeChildNode::showState(state);
        tellState(state.has() ? "已激活" : "未激活", state.has());
    }
    // The same call gives a row its taps back when it loses the choice, so the old row needs it as
    // well as the new one.
    void setSelected(bool selected, bool opens) override {
        FashionTreeChildNode::setSelected(selected, opens);
        button()->touchable(!selected);
    }
};

class WardrobeTree : public LookTree {
public:
    explicit WardrobeTree(Size view) : LookTree(view) {}

protected:
    const std::map<int, std::vector<Ref<GrowthvaryEntry>>>& entries() const override {
        return the<ChangeSkinManager>().getGrowthvaryCfgMap();
    }
    SkinState stateOf(const GrowthvaryEntry& entry) const override {
        return the<ChangeSkinManager>().checkSkinState(entry.id, entry.isFashon);
    }
    // updateBtn() asks the same question for the link button, so the mark on the row and the one
    // on the button agree.
    bool isRed(const GrowthvaryEntry& entry) const override {
        return the<ChangeSkinManager>().checkSkinCanCompound(entry.id, entry.isFashon);
    }
    // The type isn't looked at: the answer is about the wardrobe's level, whichever line asks.
    bool isLineRed(int) const override { return the<ChangeSkinManager>().checkCanLevelUp(); }
    // The level's line has nothing to count. Another line adds owned and total to its name: 3 of
    // 12 gives "name(3/12)".
    std::string titleOf(const GrowthvaryMenu& line) const override {
        if (line.type == ChangeSkinManager::LevelUp) return line.name;
        auto& wardrobe = the<ChangeSkinManager>();
        return line.name + "(" + std::to_string(wardrobe.getOwnCount(line.type)) + "/" +
               std::to_string(wardrobe.getMaxCount(line.type)) + ")";
    }
    Ref<FashionTreeChildNode> makeRow(Size size, GrowthvaryEntry* entry) override {
        return new ChangeSkinTreeChildNode(size, entry);
    }
};

} // namespace

bool ChangeSkinModule::checkCanOpen(const Data&) {
    constexpr int Function = 584;
    return the<FuncManager>().checkLevelAndShowError(Function);
}

void ChangeSkinModule::build() {
    FullScreenModule::build();
    // Made before the tree, whose callback is bound to this very pointer.
    _processor = new ChangeSkinProcessor(*this);
    auto* page = _root->add<Node>()->pos(Middle);
    page->add<Sprite9>("#common2plist/tongyong_toudi1.png", Menu)->pos(MenuX, 0);
    _tree = page->add<WardrobeTree>(Tree);
    _tree->anchor(.5f, .5f)->pos(MenuX, 0);
    _tree->onSelectData({_processor.get(), &ChangeSkinProcessor::onSelectData});
    addFigure(page->add<Node>()->pos(StageX, 0));
    _detail = page->add<ChangeSkinDetail>();
    _detail->pos(SideX, 0);
    _detail->onLink({this, &ChangeSkinModule::onLinkHandler});
}

// What depends on the choice starts hidden here, and updateBtn() decides when it appears.
void ChangeSkinModule::addFigure(Node* stage) {
    stage->add<Sprite9>("image/duanzao_ditu.png", Stage);
    _figure = stage->add<LookShowcase>();
    _figure->pos(Feet);
    stage->add<Sprite9>("image/qichong_di.png", Size{260, 40})->pos(Plate);
    _name = stage->add<Label>("", 22, COLOR_NEW_12)->outline(Edge)->pos(Plate);
    _missing = stage->add<Sprite>("word/chenhao_weihuode.png")->pos(MissingAt)->visible(false);
    _validity = stage->add<Countdown>(18.f, COLOR_NEW_12, CountdownOptions{"#7df130幻形有效期：%s", OutOfTime});
    _validity->outline(Edge)->anchor(.5f, .5f)->pos(ValidityAt)->visible(false);
    _dress = stage->add<Button>(UIUtil::YELLOW_FLOWER, "穿戴幻形")->onTap({this, &ChangeSkinModule::onDreesHandler});
    _dress->clickInterval(500)->size(MainButton)->pos(DressAt)->visible(false); // a double tap doesn't take it off
    _level = stage->add<SkinLevelBlock>();
    _level->visible(false);
    _level->onUpgrade({this, [this] { _processor->showEatAddPop(_root.get()); }});
}

void ChangeSkinModule::doLoad(const Data& loadData) {
    FullScreenModule::doLoad(loadData);
    the<AudioManager>().playAudio(Opened);
    // Comes last, because the processor fills the screen at once through the nodes of this class.
    _processor->load(loadData);
}

void ChangeSkinModule::doUnLoad(const Data& loadData) {
    // The reverse of doLoad(): the processor lets go first, while the screen under it is still
    // loaded.
    _processor->unload();
    FullScreenModule::doUnLoad(loadData);
}

void ChangeSkinModule::dispose() {
    // The processor is made in build(), so a screen that was never built has none.
    if (_processor) _processor->dispose();
    FullScreenModule::dispose();
}

// ---- what the processor shows

void ChangeSkinModule::initMenuList(const std::vector<GrowthvaryMenu>& menu) { _tree->initMenuList(menu); }
void ChangeSkinModule::updateMenuState(std::optional<int> type) { _tree->updateMenuState(type); }
void ChangeSkinModule::setSelectPage(int type) { _tree->setSelectPage(type); }
void ChangeSkinModule::setSelectItem(const GrowthvaryEntry* entry) { _tree->setSelectItem(entry); }

void ChangeSkinModule::show(const LookShowcase::Look& look, const std::string& name) {
    _figure->show(look);
    _name->text(name);
}

// With an entry, either the sign for a missing look or the dress button shows, by state.has().
// Without one, which is so for the level and before the first choice, both stay hidden, and so
// does the validity.
void ChangeSkinModule::updateBtn() {
    const GrowthvaryEntry* entry = _processor->getSelectData();
    _level->visible(_processor->isLevelUp());
    if (_processor->isLevelUp()) _level->update();
    SkinState state = entry ? the<ChangeSkinManager>().checkSkinState(entry->id, entry->isFashon) : SkinState();
    _missing->visible(entry && !state.has());
    // Takes back the grey that a worn suit may have left on the button.
    _dress->visible(entry && state.has())->grey(false);
    _validity->visible(entry && state.endTime > 0);
    // Stops the countdown of the look shown before, or its end would still call onEnded() while
    // another look is on the stage.
    _validity->halt();
    if (!entry) return;
    bool isWorn = state.state == SkinState::Worn;
    std::string look = entry->suit ? "套装" : "幻形";
    // A worn look offers to be taken off, while the button of a worn suit says that it is on and
    // turns grey.
    _dress->text(!isWorn ? "穿戴" + look : entry->suit ? "已穿戴" : "脱下" + look)->grey(isWorn && entry->suit);
    // Asked before the end time, since an expired look can still carry one and would otherwise
    // start a countdown to a moment that has passed.
    if (state.state == SkinState::Expired) _validity->halt(OutOfTime);
    else if (state.endTime > 0)
        _validity->until(double(state.endTime), {_processor.get(), &ChangeSkinProcessor::onEnded});
    bool isRed = the<ChangeSkinManager>().checkSkinCanCompound(entry->id, entry->isFashon);
    _detail->updateLink(entry->suit, isRed, entry->suit && the<ChangeSkinManager>().checkIsGetSuitSkin(entry->id));
}

// ---- what the player does

void ChangeSkinModule::onLinkHandler() {
    const GrowthvaryEntry* entry = _processor->getSelectData();
    // A fashion is activated on the role page, so it goes there when it is ready. Other single
    // looks, and the level, lead to the shop; a suit is activated right here if its parts are
    // complete.
    if (entry && entry->isFashon && the<FashionManager>().checkSkinCanCompound(entry->id)) {
        the<ModuleManager>().openOrTell(RoleData{.openPage = GameDef::ROLE_PAGE_FASON}); // where it is activated
    } else if (!entry || !entry->suit) {
        ChangeSkinShopData shop;
        // The shop opens at the line of this look. Without an entry toType stays unset and the
        // shop starts at its top.
        if (entry) shop.toType = entry->type;
        the<ModuleManager>().openOrTell(shop);
    } else if (the<ChangeSkinManager>().checkIsCanGetSuitSkin(entry->id))
        the<MsgManager>().request(CGActivateVarySuitReq{entry->id});
    else the<TipsWordManager>().showWord("幻形未集齐，不可激活！");
}

// A need of 0 or less counts as none. The step is tested first and the level only if the step
// suffices, so the player is told one reason at a time: with step 3 needed and 2 reached, the
// level isn't mentioned.
bool ChangeSkinModule::canWear(const GrowthvaryConfig& skin, bool inSuit) const {
    auto [step, level] = skin.condition;
    // Within a suit the message has to name the part, as the player has chosen the suit and not
    // this skin.
    std::string name = inSuit ? "穿戴" + skin.name : "";
    std::string why;
    if (step > 0 && the<GrowthSystemManager>().getSystemStep(skin.type) < step)
        why = "需要" + L("growth_name_" + std::to_string(skin.type)) + "达到" + std::to_string(step) + "阶";
    else if (level > 0 && the<RoleManager>().getLevel() < level) why = "需要人物达到" + std::to_string(level) + "级";
    if (!why.empty()) the<TipsWordManager>().showWord(name + why);
    return why.empty();
}

void ChangeSkinModule::onDreesHandler() {
    const GrowthvaryEntry* entry = _processor->getSelectData();
    if (!entry) return;
    auto& messages = the<MsgManager>();
    // Read afresh at the tap, not taken from the button's text.
    bool isWorn = the<ChangeSkinManager>().checkSkinState(entry->id, entry->isFashon).state == SkinState::Worn;
    // Fashions are put on and taken off through their own manager; the requests below are for
    // growth skins and suits.
    if (entry->isFashon) return the<FashionManager>().wear(entry->id, !isWorn);
    // A varyId of 0 stands for wearing nothing of this type.
    if (isWorn) return messages.request(CGUseGrowthVaryReq{.growthType = entry->type, .varyId = 0});
    if (entry->skin) {
        if (canWear(*entry->skin, false)) messages.request(CGUseGrowthVaryReq{entry->type, entry->id});
        return;
    }
    // Each growth skin of the suit has to pass canWear(), and the first that fails ends the
    // attempt with its message. Parts of type 0 are fashions and aren't tested here, nor are parts
    // that the table doesn't know.
    for (auto [part, type] : entry->suit->condition)
        if (const GrowthvaryConfig* skin = type ? require<GrowthvaryConfig>().find(part) : nullptr;
            skin && !canWear(*skin, true))
            return;
    messages.request(CGEquipVarySuitReq{entry->id});
}

} // namespace zk
