#include "module/modules/BagModule/EquipGetActionModule.h"

#include "core/Date.h"
#include "core/SchedulerCaller.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "events/Module.h"
#include "events/World.h"
#include "loaddata/Bag.h"
#include "loaddata/Main.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/manager/Busy.h"
#include "module/util/GameUtil.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <array>

namespace zk {

ZK_MODULE(EquipGetActionModule)

namespace {

struct Cell {
    int slot;
    std::string_view word;
};
constexpr std::array<Cell, 8> Cells{{{GameDef::WEAPON, "word/beibao_wuqidi.png"},
                                     {GameDef::HELMET, "word/beibao_toukuidi.png"},
                                     {GameDef::NECKLACE, "word/beibao_diaozhuidi.png"},
                                     {GameDef::AMULET, "word/beibao_hufudi.png"},
                                     {GameDef::CLOTHES, "word/beibao_yifudi.png"},
                                     {GameDef::BELT, "word/beibao_yaodaidi.png"},
                                     {GameDef::HAND, "word/beibao_hushoudi.png"},
                                     {GameDef::SHOE, "word/beibao_xuezidi.png"}}};
constexpr float IconScale = .7f, Small = .4f, Smallest = .2f, MoveTime = .3f;
constexpr double PieceAfter = .8, LeavesAfter = 1;
constexpr std::string_view ShowTimer = "EquipGetActionModule_showAction", HideTimer = "EquipGetActionModule_hideAction";

// Places from the middle of the screen, where the module's root stands.
Point start() { return {0, -185}; }
Point rest() { return {the<Scene>().size().width / 2 - 480, 65}; } // beside the notices at the right edge
Point leave() { return {-292, 50 - the<Scene>().size().height / 2}; }

Point placeOf(int cell) { return {float(cell % 2) * 182 - 91, 102 - float(cell / 2) * 73}; }

// Rings and bracelets have none.
bool hasCell(ItemId itemId) {
    return ObjType::isEquip(itemId) && std::ranges::count(Cells, ObjType::slotOf(itemId), &Cell::slot);
}

int cellOf(int slot) {
    for (std::size_t i = 0; i < Cells.size(); ++i)
        if (Cells[i].slot == slot) return int(i);
    return 0;
}

Ref<Node> iconOf(ItemId itemId) {
    Ref<Node> icon = new Node;
    if (const ItemConfig* cfg = the<BagManager>().getCfg(itemId)) {
        icon->add<Sprite>(GameUtil::getBorderSkin(cfg->quality));
        icon->add<Sprite>(GameUtil::getItemIcon(itemId, cfg->icon));
    }
    return icon->scale(IconScale);
}

} // namespace

void EquipGetActionModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::EQUIP_GET_ACTION_MODULE_DRESS_EQUIP, &EquipGetActionModule::dressLater, isRegister);
    addEvent(EventName::EQUIP_GET_ACTION_MODULE_CHECK_HIDE, &EquipGetActionModule::checkCanhide, isRegister);
    addEvent(EventName::MAP_ENTER_WORLD, &EquipGetActionModule::onClose, isRegister);
    addEvent(EventName::MODULABLE_LOADED, &EquipGetActionModule::onScreen, isRegister);
}

void EquipGetActionModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _equipActionData.clear();
    if (const auto* data = loadData.find<EquipGetActionData>()) {
        for (auto [slot, itemId] : data->equipActionData) _equipActionData[cellOf(slot)] = itemId;
        _closeCallBack = data->closeCallBack;
    }
    _window = _root->add<Node>()->pos(start())->pin(1, .5f)->scale(Small)->visible(false);
    int career = the<RoleManager>().getHumanData() ? the<RoleManager>().getHumanData()->getCareer() : 1;
    _window->add<Sprite>("image/zhujiemian_huodexinzhuangbei" + std::to_string(career) + ".png");
    _figure = GameUtil::createRoleSpine(_window->add<Node>()->pos(0, -130), {.scale = 1.2f, .career = career});
    initCells();
    _window->run(sequence({delay(.2f), show(),
                           together({scaleTo(MoveTime, 1)->ease("sineOut"), moveTo(MoveTime, rest())->ease("sineOut")}),
                           call({this, [this] {
                                     for (auto [cell, itemId] : _equipActionData) starFlyAction(itemId);
                                     checkCanhide();
                                 }})}));
}

void EquipGetActionModule::doUnLoad(const Data& loadData) {
    for (std::string_view timer : {ShowTimer, HideTimer}) the<SchedulerCaller>().removeCaller(timer);
    for (Ref<MoviePlayer>& player : std::exchange(_figure, {})) player->dispose();
    _flyingMap.clear();
    _icons.clear();
    _window = nullptr;
    UIModule::doUnLoad(loadData);
}

// What he wears already shows from the start.
void EquipGetActionModule::initCells() {
    for (int i = 0; i < int(Cells.size()); ++i) {
        auto* frame = _window->add<Sprite>("#common2plist/beibao_pinzhi_bai.png")->scale(IconScale)->pos(placeOf(i));
        frame->add<Sprite>(Cells[std::size_t(i)].word)->pos(frame->width() / 2, frame->height() / 2);
        const ItemData* worn = the<BagManager>().getEquipByPos(Cells[std::size_t(i)].slot);
        if (!worn || _equipActionData.contains(i)) continue;
        _icons[i] = iconOf(worn->getItemId());
        _window->addChild(_icons[i]->pos(placeOf(i)));
    }
}

// ---- a piece on its way

void EquipGetActionModule::dressLater(ItemId itemId) {
    if (!hasCell(itemId)) return;
    _flyingMap.insert(cellOf(ObjType::slotOf(itemId)));
    _root->run(sequence({delay(float(PieceAfter)), call({this, [this, itemId] {
                                                             _flyingMap.extract(cellOf(ObjType::slotOf(itemId)));
                                                             starFlyAction(itemId);
                                                         }})}));
}

void EquipGetActionModule::starFlyAction(ItemId itemId) {
    int cell = cellOf(ObjType::slotOf(itemId));
    float height = float(randomInt(30, 60));
    Ref<Node> icon = iconOf(itemId);
    _flyingMap.insert(cell);
    _root->addChild(icon->pos(float(randomInt(-10, 10)), float(randomInt(-10, 10))));
    icon->run(sequence({jumpBy(.2f, {40, 0}, height), jumpBy(.1f, {20, 0}, height - 15), delay(.05f),
                        moveTo(.6f, rest() + placeOf(cell))->ease("sineOut"),
                        call({this, [this, icon = icon.get(), cell] { landed(icon, cell); }})}));
}

void EquipGetActionModule::landed(Node* icon, int cell) {
    Ref<Node> held = icon;
    if (Ref<Node> before = std::exchange(_icons[cell], held)) before->remove();
    _window->addChild(icon->pos(placeOf(cell)));
    _flyingMap.extract(cell);
    checkCanhide();
}

void EquipGetActionModule::checkCanhide() {
    if (_flyingMap.empty())
        the<SchedulerCaller>().addCaller(HideTimer, {this, &EquipGetActionModule::hideWindowAction}, 1, LeavesAfter);
}

void EquipGetActionModule::hideWindowAction() {
    _window->run(
        sequence({together({scaleTo(MoveTime, Smallest)->ease("sineOut"), moveTo(MoveTime, leave())->ease("sineOut")}),
                  call({this, &EquipGetActionModule::onClose})}));
}

// It would lie over what somebody says to him.
void EquipGetActionModule::onScreen(const std::string& screen) {
    if (screen == TaskTalkData::key) onClose();
}

void EquipGetActionModule::onClose() {
    auto done = std::exchange(_closeCallBack, {});
    closeSelf();
    done();
}

// Shows it for the first piece that is put on while the player sees the main screen; further ones fly in by themselves.
class EquipGetOpener : public BaseManager {
protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::EQUIP_GET_ACTION_MODULE_DRESS_EQUIP, &EquipGetOpener::onDressed, isRegister);
    }

private:
    void onDressed(ItemId itemId) {
        auto& modules = the<ModuleManager>();
        if (!hasCell(itemId) || !modules.isOpen("Main") || modules.isOpen(RoleData::key) ||
            modules.isOpen(EquipGetActionData::key))
            return;
        the<SchedulerCaller>().addCaller(
            ShowTimer,
            {this,
             [itemId] {
                 if (isPlayerTalking() || isPlayerReading()) return;
                 the<ModuleManager>().open(EquipGetActionData{.equipActionData = {{ObjType::slotOf(itemId), itemId}}});
             }},
            1, 0);
    }
};

ZK_MANAGER(EquipGetOpener)

} // namespace zk
