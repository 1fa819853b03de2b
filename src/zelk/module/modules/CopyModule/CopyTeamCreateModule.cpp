/*
 * Asks for a team room, either at once or after a window with questions. checkCanOpen decides by
 * the player's level and also stores the data that doLoad needs. In the window the player sets the
 * power that others must have, and create sends it. The window stays until the room info arrives,
 * which closes it through onRoom.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/RoleManager.h"

#include <optional>

namespace zk {
namespace {

using namespace Palette;

constexpr int SimpleUpTo = 90; // level up to which rooms are made without questions
constexpr Size WindowSize{436, 320}, Field{130, 36}, Choices{130, 120}, Choice{130, 30};
constexpr float Left = -186, HeadingY = 82, PowerY = 32, StartY = -26;
// The list is centred 78 below the field, so its top, at -46 + 60 = 14, meets the field's lower
// edge, at 32 - 18 = 14.
constexpr Point FieldAt{0, PowerY}, ChoicesAt{0, PowerY - 78}, CreateAt{0, -108};
constexpr std::string_view Off = "#common2plist/tongyong_gouxuankuang.png", On = "#common2plist/tongyong_gouxuan.png";

// Makes a room for a team copy: how strong those must be who join, and whether it starts by itself.
class CopyTeamCreateModule : public UIModule {
public:
    // Does more than check: up to and including level 90 it sends the request itself, without a
    // power limit, and keeps the window shut. With a copy id of 0 nothing is sent. From level 91
    // the window opens.
    bool checkCanOpen(const Data& loadData) override {
        _data = loadData.as<CopyTeamCreateData>();
        _limit = _shown = _data.power;
        if (the<RoleManager>().getLevel() > SimpleUpTo) return true;
        if (_data.copyId) request(CGCopyRoomCreateReq{_data.copyId, 0});
        return false;
    }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&CopyTeamCreateModule::onRoom, isRegister);
        addEvent(EventName::COPY_MODULE_CREATE_ROOM, &CopyTeamCreateModule::create, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root->add<Window>(WindowSize, "房间创建", WindowType::SecondLevel);
        window->onClose({this, &CopyTeamCreateModule::onClose});
        window->add<Label>(L("copy_new_xuanzhejiaru"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, HeadingY);

        _hasLimit = window->add<CheckBox>(Off, On, L("copy_new_zhanlidadao"), 18.f)->labelColor(COLOR_NEW_5);
        _hasLimit->anchor(0, .5f)->pos(Left, PowerY)->onChange({this, &CopyTeamCreateModule::onLimit});
        auto* field = window->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Field)->pos(FieldAt);
        _value = field->add<Label>(std::to_string(_data.power), 18, COLOR_NEW_5)
                     ->pos(Field.width / 2 - 10, Field.height / 2);
        field->add<Sprite>("#common2plist/chengjiu_xialabiaozhi.png")->pos(Field.width - 16, Field.height / 2);
        field->onTap({this, &CopyTeamCreateModule::onField});
        window->add<Label>(L("copy_new_wanjiajiaru"), 18, COLOR_NEW_5)->anchor(0, .5f)->pos(74, PowerY);

        // This choice is not part of the room request; each change goes straight to the caller's
        // function, if there is one.
        window->add<CheckBox>(Off, On, L("copy_new_duiwumanyuanhou"), 18.f)
            ->labelColor(COLOR_NEW_5)
            ->selected(_data.state)
            ->anchor(0, .5f)
            ->pos(Left, StartY)
            ->onChange({this, [this](bool to, CheckBox*) {
                            if (_data.changeFunc) _data.changeFunc(to);
                        }});
        window->add<Button>(UIUtil::YELLOW_FLOWER, "确定")
            ->size(116, 50)
            ->pos(CreateAt)
            ->onTap({this, &CopyTeamCreateModule::create});
        _window = window;
        // Each load starts with the list closed; onField reads a reference left from before as an
        // open list.
        _choices = nullptr;
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyTeamCreateModule::onClose});
    }

private:
    // Clearing the box drops the limit but not the number on the field, so ticking it again brings
    // back the same value.
    void onLimit(bool to, CheckBox*) {
        if (to) _limit = _shown;
        else _limit.reset();
    }

    // Rounds down like power * quarters / 4, but never multiplies the whole power, which could
    // overflow. For 103 and 3 quarters: 25 * 3 + 3 * 3 / 4 = 75 + 2 = 77.
    std::int64_t part(int quarters) const { return _data.power / 4 * quarters + _data.power % 4 * quarters / 4; }

    // Opens the choice, or closes it.
    void onField() {
        // No limit means the box was cleared, and then the field does not react.
        if (!_limit) return;
        if (_choices) return hideChoices();
        _choices = _window->add<Sprite9>("image/duorenfuben_shuliangyanshengdi.png", Choices)->pos(ChoicesAt)->z(10);
        auto* list = _choices->add<ListView>(Choices, Choice.height)->anchor(0, 0);
        for (int quarters : {3, 2, 1, 0}) {
            Ref<Node> row = new Node;
            row->add<Label>(std::to_string(part(quarters)), 18, COLOR_NEW_12)->pos(Choice.width / 2, Choice.height / 2);
            list->append(row.get(), Choice);
        }
        // Turns the row back into quarters, which relies on rows being counted from 1: row 1 gives
        // 3 and row 4 gives 0. It must change along with the list of quarters above.
        list->onRowTap({this, [this](ListRow& row, Point) { choose(4 - row.index()); }});
    }
    void choose(int quarters) {
        _limit = _shown = part(quarters);
        _value->text(std::to_string(_shown));
        hideChoices();
    }
    // Needs an open list. Setting the reference to null is what lets the next tap on the field
    // open it again.
    void hideChoices() {
        _choices->remove();
        _choices = nullptr;
    }

    // Runs from the button and from the event. The limit counts only while the box is ticked;
    // otherwise 0 is sent, as checkCanOpen does for lower levels.
    void create() { request(CGCopyRoomCreateReq{_data.copyId, _hasLimit->selected() ? _limit.value_or(0) : 0}); }
    void onRoom(const GCCopyRoomInfoNotify&) { onClose(); }

    CopyTeamCreateData _data;
    // The number on the field, kept even while _limit is empty.
    std::int64_t _shown = 0;
    std::optional<std::int64_t> _limit; // that is offered or was chosen
    Ref<Node> _window, _choices;
    Ref<CheckBox> _hasLimit;
    Ref<Label> _value;
};

} // namespace
ZK_MODULE(CopyTeamCreateModule)
} // namespace zk
