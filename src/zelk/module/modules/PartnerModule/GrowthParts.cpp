/*
 * Builds the parts a growth page is put together from: the figure with its name plate, attribute
 * rows, gift titles, icon buttons, the sign for what is worn, the blessing bar and its countdown.
 * Table rows and the player's state are read from the managers on each call and nothing of them is
 * kept, so a page has to ask again once a level, a career or a blessing has changed. WearSign and
 * BlessingBar add their children once, in the constructor, and their show methods only change
 * these afterwards.
 */
#include "module/modules/PartnerModule/GrowthParts.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "loaddata/Partner.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/player/RoleManager.h"

namespace zk::growth {

using namespace Palette;

namespace {

constexpr Color Edge{20, 30, 38, 255};
constexpr float ValueX = 120, ArrowX = 232, GainX = 250;
constexpr float IconButtonSize = 62, IconSize = 48;
constexpr float CloudX = 84;

} // namespace

Form formOf(const GrowthConfig& row) {
    int career = int(the<RoleManager>().getProp(RoleProp::career));
    return {row.modelOf(career), row.nameOf(career), row.levelPic};
}

// The badge grows with the digits of the step. Two digits make it 2 * 20 + 50 = 90 wide, with the
// digits at 20 and 40 and the closing word at 64.
static void addNamePlate(Node* to, const Form& form, Point at) {
    constexpr float Digit = 20;
    bool hasStep = !form.levelPic.empty();
    auto* plate = to->add<Sprite9>("image/qichong_di.png", Size{hasStep ? 280.f : 220.f, 40.f})->pos(at);
    // With a step the plate is 280 wide and the name moves from 140 to 96, which leaves room for
    // the badge on the right. Without one it stays in the middle, at 110.
    plate->add<Label>(form.name, 22, COLOR_NEW_12)->outline(Edge)->pos(plate->width() / 2 - (hasStep ? 44.f : 0.f), 20);
    if (!hasStep) return;
    float width = float(form.levelPic.size()) * Digit + 50;
    auto* badge = plate->add<Sprite9>("image/lingchong_jiejikuang.png", Size{width, 32})->pos(222, 20);
    float x = Digit;
    for (const std::string& digit : form.levelPic)
        badge->add<Sprite>("word/" + digit)->size(22, 22)->pos(std::exchange(x, x + Digit), 16);
    badge->add<Label>(L("Growth_zi_jie"), 18, COLOR_Q_6)->pos(x + 4, 16);
}

// Some are larger than others, and none hides its name.
GameUtil::ModelPlayers addForm(Node* page, Size room, const Form& form) {
    constexpr float FootY = 22, NameHeight = 50;
    auto* figure = page->add<Node>()->pos(room.width / 2, FootY);
    GameUtil::ModelPlayers model;
    // Without a spine name the page still gets its name plate, and the caller receives an empty
    // ModelPlayers.
    if (!form.spineName.empty()) {
        model = GameUtil::createSpineOrMovie(figure, {.spineName = form.spineName});
        Rect box = model.model->getMovie()->box();
        // Only ever shrinks, as 1 is the upper limit. In a room of 400 by 500, a box 500 wide that
        // reaches up to 400 gets min(1, 0.8, 428 / 400) = 0.8. The inner max keeps an empty box
        // from dividing by zero.
        figure->scale(std::min({1.f, room.width / std::max(1.f, box.width),
                                (room.height - FootY - NameHeight) / std::max(1.f, box.y + box.height)}));
    }
    addNamePlate(page, form, {room.width / 2, room.height - 22});
    return model;
}

std::vector<Prop> propsOf(const GrowthData* system, bool withGains) {
    std::vector<Prop> props;
    // A missing system or a level without a row gives an empty list, so neither needs a check
    // further down.
    auto at = [system](int level) {
        const GrowthConfig* row = system ? the<GrowthSystemManager>().getCfg(system->type, level) : nullptr;
        return row ? row->propOf(*system) : std::vector<ItemAttr>();
    };
    auto& role = the<RoleManager>();
    // When no gains are wanted, next is the same as now, and every difference below becomes 0.
    auto now = at(system ? system->level : 0), next = withGains && system ? at(addClamped(system->level, 1)) : now;
    for (std::size_t i = 0; i < now.size(); ++i) {
        auto [key, value] = std::pair{now[i].key, now[i].value};
        // Both levels are matched by position and not by key, so their rows must list the
        // attributes in the same order. 100 now and 130 next give a gain of 30. On the last level
        // next is empty, which leaves the gain at 0 and its text blank.
        std::int64_t gain = i < next.size() ? next[i].value - value : 0;
        props.push_back({key, GameUtil::getAttrNameByKey(key), role.getAttrValue(key, value),
                         gain ? role.getAttrValue(key, gain) : ""});
    }
    return props;
}

Node* addProp(Node* to, const Prop& prop, float y) {
    to->add<Label>(prop.name + ":", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(0, y);
    to->add<Label>(prop.value, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(ValueX, y);
    if (prop.gain.empty()) return nullptr;
    // Arrow and number share one node, so that the caller can hide or animate them together
    // without touching the value.
    auto* gain = to->add<Node>()->pos(0, y);
    gain->add<Sprite>("#common2plist/tongyong_jiantoulv.png")->size(18, 22)->pos(ArrowX, 0);
    gain->add<Label>(prop.gain, 18, COLOR_Q_3)->anchor(0, .5f)->pos(GainX, 0);
    return gain;
}

std::string giftTitle(int type, int level) {
    // Just these two types are titled by step and star; any other one shows its plain level.
    bool hasSteps = type == GrowthSystemType::E_MOUNT || type == GrowthSystemType::E_PET;
    return hasSteps ? L("GrowthUpPanel_jieXing", growthStep(level), growthStar(level))
                    : "Lv." + std::to_string(level) + L("taskbrance_jiangli");
}

Button* addIconButton(Node* to, Point at) {
    return to->add<Button>("#common2plist/qichong_jinengkuang.png")->size(IconButtonSize, IconButtonSize)->pos(at);
}

// Can be called again to change the picture: the old one is found by the name that is given to the
// new one at the end.
void setIcon(Button* button, std::string_view picture) {
    button->removeChild("icon");
    constexpr float Middle = IconButtonSize / 2;
    button->add<Sprite>(picture)->size(IconSize, IconSize)->pos(Middle, Middle)->name("icon");
}

// ---- what is worn

WearSign::WearSign() {
    constexpr auto Cloud = "#common2plist/qichong_xiangyun.png";
    add<Sprite>(Cloud)->scale(.6f)->pos(-CloudX, 0);
    add<Sprite>(Cloud)->flip(true)->scale(.6f)->pos(CloudX, 0);
    _worn = add<Label>("", 20, COLOR_NEW_10)->outline(Edge);
    // Lies on the same spot as the label. Both are visible until show is called, which leaves one
    // of the two.
    _wear = add<Button>(UIUtil::YELLOW, "", 18)->size(104, 42);
}

WearSign* WearSign::onWear(Callback<void()> handler) {
    // The wrapper drops what the button passes along, as the handler takes no arguments.
    _wear->onTap({this, [handler] { handler(); }});
    return this;
}

void WearSign::show(bool isWorn, std::string_view worn, std::string_view wear) {
    _worn->text(worn)->visible(isWorn);
    _wear->text(wear)->visible(!isWorn);
}

// ---- the blessing

BlessingBar::BlessingBar(float width) {
    add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{width, 20});
    _bar = add<ProgressBar>("#common2plist/qichong_jindutiao1.png", Size{width - 6, 14})->anchor(.5f, .5f);
    _label = add<Label>("0/0", 16, COLOR_NEW_12)->outline(Edge);
}

void BlessingBar::show(std::int64_t value, std::int64_t most) {
    // A maximum of 0 shows an empty bar instead of dividing by it. 150 of 600 gives 25.
    _bar->percent(most > 0 ? float(double(value) / double(most) * 100) : 0);
    _label->text(std::to_string(value) + "/" + std::to_string(most));
}

void BlessingBar::showAddon(std::int64_t addon, bool isLucky) {
    auto* holder = add<Node>()->scale(isLucky ? 1.6f : 1)->pos(0, 20);
    GameUtil::numToPic(holder, addon, NumCol::ADDEXP);
    // The number rises and fades at the same time and removes itself after the fade, so several
    // may float at once and the bar keeps track of none.
    holder->run(together({moveBy(.6f, {0, 70}), sequence({fadeOut(.6f), removeSelf()})}));
}

void showSuccess(Node* at) {
    constexpr std::uint32_t Shine = 0x94400004;
    ZelkUtil::playMovie({.movieName = Shine, .parent = at, .playEndRemove = true, .useBlend = true});
}

void offerMaterial(int type, bool withOffer) {
    const GrowthConfig* first = the<GrowthSystemManager>().getCfg(type, 1);
    // The shop needs both ids from the row of level 1: the second is the ordinary one, the first
    // the bound one. With fewer than two, only the message below appears, which is shown in either
    // case.
    if (withOffer && first && first->mallId.size() > 1)
        the<ModuleManager>().openOrTell(ShopBuyData{.mallId = first->mallId[1],
                                                    .bindMallId = first->mallId[0],
                                                    .itemId = first->item2.itemId,
                                                    .growType = type});
    the<TipsWordManager>().showWord("升级材料不足");
}

void showBlessingTime(Countdown* to, int type, std::string_view before) {
    auto& manager = the<GrowthSystemManager>();
    const GrowthData* data = manager.getGrowthData(type);
    bool runsOut = manager.getTemporaryValueLimitTime(type);
    to->options({std::string(before) + COLOR_NEW_14_STR + "%s", "本次祝福值会清零", GameUtil::getTimerString});
    // The end is the start plus the surplus: a start of 1000 with 600 left counts down to 1600.
    if (runsOut) to->until(double(manager.getTimeStart(type)) + data->surplusTime);
    else to->halt("本次祝福值不会清零");
}

} // namespace zk::growth
