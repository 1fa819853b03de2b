/*
 * Builds the screen around a team of three and keeps it current through setters that return the
 * panel, so calls can be chained. create() lays out the fixed parts and has to run before the
 * setters that use the list, the tabs or the team's slots. The title, times and buttons that come
 * and go are made on first use and kept under a key. Invite rows are stored by list name, and the
 * list view reads those of the name in _shown. Taps go out through callHd(), while the strategy
 * and form windows open here in a single overlay.
 */
#include "module/modules/CopyModule/PeakBattleModule/PeakBattlePanel.h"

#include "core/Language.h"
#include "core/Notices.h"
#include "engine/Clip.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/choice/TabColumn.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png",
                           Card = "#common2plist/tongyong_wenzidikuang.png";
constexpr std::string_view Lists[] = {"GangList", "FriendList"};
constexpr Size Slot{190, 316}, People{430, 520}, Row{410, 78}, Form{150, 196}, EnterBoard{272, 140};
constexpr Point PeopleAt{372, -60}, EnterAt{-276, -222};
// SlotStep is the distance between the centres of two slots: a slot is 190 wide, so 12 remain
// between neighbours.
constexpr float SlotStep = 202, SlotY = 18, Radius = 28;
constexpr Color Edge{20, 30, 38, 255};

} // namespace

void PeakBattlePanel::create() {
    add<Sprite9>("image/kuafu_ditiao.png", Size{620, 40})->pos(EnterAt.x, 204);
    add<Sprite9>("#common2plist/tongyong_tipsdiban.png", EnterBoard)->pos(EnterAt.x, EnterAt.y - 28);
    for (int index = 1; index <= 3; ++index) addTeamer(index);
    add<Button>(UIUtil::BLUE)
        ->size(130, 46)
        ->face("word/dianfengduijue_duanweishangdian.png")
        ->name("SegShop")
        ->pos(-536, 296)
        ->onTap({this, [this](Button*) { callHd("SegShop")(); }});
    auto* season = add<Button>(UIUtil::SMALL_BLUE, L("peakbattle_saijiduanweijiangli"), 18)->size(150, 44);
    season->name("SegReward")->pos(-498, EnterAt.y)->onTap({this, [this](Button*) { callHd("SegReward")(); }});
    auto* ranking = add<Button>(UIUtil::SMALL_BLUE, L("peakbattle_paihangbang"), 18)->size(150, 44);
    ranking->name("Rank")->pos(-498, EnterAt.y - 54)->onTap({this, [this](Button*) { callHd("Rank")(); }});
    addSmallButton("#common2plist/cm_but_jilu_normal.png", "peakbattle_chakangonglue", {190, 236},
                   {this, &PeakBattlePanel::showStrategyPanel});
    addSmallButton("image/dianfengduijue_baoxiang.png", "peakbattle_jiangliyulan", {350, 236}, callHd("RewardShow"));
    add<Button>(UIUtil::HELP)->name("Rule")->pos(500, 236)->onTap({this, [this](Button*) { callHd("Rule")(); }});

    auto* frame = add<Sprite9>(Paper, People)->pos(PeopleAt);
    std::vector<std::string> names{L("peakbattle_xianmeng"), L("peakbattle_haoyou")};
    // Tabs count from 1 and Lists from 0, hence the shift here and below. The order of the names
    // has to match Lists, or a tab would open the other list.
    _tabs = add<TabColumn>(names, Size{50, 130},
                           Callback<void(int)>{this, [this](int index) { selectPlayerList(Lists[index - 1]); }});
    _tabs->pos(PeopleAt.x - People.width / 2 - 28, PeopleAt.y + People.height / 2 - 16);
    for (int i : {1, 2}) _tabs->tab(i)->name(Lists[i - 1]);
    _list = frame->add<ListView>(Size{Row.width, People.height - 20}, Row.height)->gap(6);
    _list->anchor(0, 0)->pos(10, 10);
    // Both callbacks read _rows at the time they are called. Asking for a list that has not
    // arrived makes an empty entry, so the view then has no rows.
    _list->rows({this, [this] { return int(_rows[_shown].size()); }}, {this, &PeakBattlePanel::fillRow});
}

void PeakBattlePanel::addSmallButton(std::string_view picture, std::string_view textKey, Point at,
                                     Callback<void()> onTap) {
    // The picture and the word beside it carry the same action, so a tap on either works. The
    // button's name is the text's key, not the translated text.
    add<Button>(picture)->size(40, 40)->name(textKey)->pos(at)->onTap({this, [onTap](Button*) { onTap(); }});
    auto* word = add<Label>(L(textKey), 18, COLOR_NEW_12)->outline(Edge);
    word->anchor(0, .5f)->pos(at.x + 26, at.y)->onTap({this, [onTap](Node*) { onTap(); }});
}

// ---- the way into the battle

PeakBattlePanel* PeakBattlePanel::setTitle(std::string_view title) {
    if (!getNd("Title")) addNd("Title", add<Label>("", 24, COLOR_NEW_12)->outline(Edge)->pos(EnterAt.x, 204));
    return getNd<Label>("Title")->text(title), this;
}
PeakBattlePanel* PeakBattlePanel::setLeftTime(std::string_view text) {
    // The time is put at the very spot of the enter button. Nothing here removes that button;
    // delEnterBtn() does.
    if (!getNd("Time")) addNd("Time", add<Label>("", 24, COLOR_NEW_10)->outline(Edge)->pos(EnterAt));
    return getNd<Label>("Time")->text(text), this;
}
PeakBattlePanel* PeakBattlePanel::setEndTime(std::string_view text) {
    if (!getNd("EndTime"))
        addNd("EndTime", add<Label>("", 20, COLOR_NEW_10)->outline(Edge)->pos(EnterAt.x, EnterAt.y - 52));
    return getNd<Label>("EndTime")->text(text), this;
}
PeakBattlePanel* PeakBattlePanel::setLeftEnterCount(std::string_view text) {
    if (!getNd("LeftEnterCount"))
        addNd("LeftEnterCount", add<RichText>("", 18, COLOR_NEW_12)->outline(Edge)->pos(EnterAt.x, EnterAt.y - 79));
    return getNd<RichText>("LeftEnterCount")->set(text), this;
}

PeakBattlePanel* PeakBattlePanel::setEnterBtn(std::string_view file, bool isGray) {
    // The button and its tap handler are made once. Later calls change only the face and the grey
    // look, so a phase of the battle can alter the button without adding a second handler.
    if (!getNd("Enter"))
        addNd("Enter",
              add<Button>(UIUtil::GREEN)->size(190, 60)->name("Enter")->pos(EnterAt)->onTap({this, [this](Button*) {
                                                                                                 callHd("Enter")();
                                                                                             }}));
    getNd<Button>("Enter")->face(file)->grey(isGray);
    return this;
}
PeakBattlePanel* PeakBattlePanel::delEnterBtn() { return delNd("Enter", true), this; }

PeakBattlePanel* PeakBattlePanel::updateChangeBodyBtn(bool isShow) {
    if (!isShow) return delNd("ChangeBody", true), this;
    // A button that is there already is kept, so repeated calls with true don't stack several of
    // them.
    if (getNd("ChangeBody")) return this;
    auto* button = add<Button>(UIUtil::GREEN, L("peakbattle_genghuanbianshen"), 18)->size(126, 46)->name("ChangeBody");
    button->pos(EnterAt.x + 200, EnterAt.y)->onTap({this, &PeakBattlePanel::showChangeBodyPanel});
    return addNd("ChangeBody", button), this;
}

PeakBattlePanel* PeakBattlePanel::showSegRewardRed(bool isShow) {
    // Finds the button by the name that create() gave it, so the two have to change together.
    return UIUtil::updateObjRedWid(child("SegReward"), isShow), this;
}

// ---- the team

void PeakBattlePanel::addTeamer(int index) {
    // Slots count from 1 and the second stands at EnterAt.x. With a step of 202 the centres lie at
    // -478, -276 and -74.
    auto* slot = add<Sprite9>(Paper, Slot)->pos(EnterAt.x + SlotStep * float(index - 2), SlotY);
    // The name doubles as the key under which setTeamerInfo() finds the slot again. The names of
    // the children below are likewise what it looks up.
    slot->name("Teamer" + std::to_string(index));
    addNd(slot->name(), slot);
    float middle = Slot.width / 2;
    slot->add<Sprite9>("image/duanzao_ditu.png", Size{150, 130})->pos(middle, 234);
    slot->add<Sprite>()->name("careerIcon")->pos(middle, 234);
    slot->add<Label>("", 20, COLOR_NEW_5)->name("roleName")->pos(middle, 148);
    slot->add<RichText>("", 20, COLOR_NEW_5)->name("segTxt")->pos(middle, 112);
    // The player's id is read from the button when it is tapped, not when the slot is made. One
    // handler thus serves whoever setTeamerInfo() has put in the slot last.
    slot->add<Button>("image/dianfengduijue_di.png")
        ->name("op")
        ->pos(middle, 66)
        ->onTap({this, [this](Button* button) { callHd("Kick", button->value<PlayerId>("playerId"))(); }});
    slot->add<Label>("", 16, COLOR_NEW_6)->name("opTxt")->pos(middle, 30);
}

// Changes just the parts that hold a value. An empty string is a value too, so it blanks a text,
// whereas a missing one leaves the old text standing.
PeakBattlePanel* PeakBattlePanel::setTeamerInfo(int index, const PeakTeamer& info) {
    constexpr float IconHeight = 104;
    Node* slot = getNd("Teamer" + std::to_string(index));
    // An index outside 1 to 3 has no slot and is ignored.
    if (!slot) return this;
    if (info.careerIcon) {
        auto* icon = slot->child<Sprite>("careerIcon")->picture(*info.careerIcon);
        // Brings icons of different sizes to one height: a picture 208 high is scaled by 0.5. The
        // lower bound of 1 keeps a picture without height from dividing by zero.
        icon->scale(IconHeight / std::max(1.f, icon->height()));
    }
    if (info.roleName) slot->child<Label>("roleName")->text(*info.roleName);
    if (info.segTxt) slot->child<RichText>("segTxt")->set(*info.segTxt);
    if (info.opIcon) slot->child<Button>("op")->face(*info.opIcon);
    if (info.opTxt) slot->child<Label>("opTxt")->text(*info.opTxt);
    if (info.playerId) slot->child<Button>("op")->value("playerId", *info.playerId);
    return this;
}

// ---- who can be invited

PeakBattlePanel* PeakBattlePanel::setRows(std::string_view list, std::vector<PeakInviteRow> rows) {
    // The new rows replace the old ones of that list entirely. They are kept even when the other
    // list is on show, so that selectPlayerList() finds them later.
    _rows.insert_or_assign(std::string(list), std::move(rows));
    if (_shown != list) return this;
    _list->refresh();
    return setNoPlayerTips(_rows[_shown].empty()), this;
}

PeakBattlePanel* PeakBattlePanel::selectPlayerList(std::string_view name) {
    // _shown is set before the tab is selected below. Should select() report back through the
    // tab's callback, the nested call ends here instead of going round again.
    if (_shown == name) return this;
    _shown = name;
    for (int i : {1, 2})
        if (Lists[i - 1] == name) _tabs->select(i);
    // Comes after _shown has changed, because the row callbacks look up their list by it.
    _list->reload();
    return setNoPlayerTips(_rows[_shown].empty()), this;
}

void PeakBattlePanel::setNoPlayerTips(bool isShow) {
    if (!isShow) return void(delNd("NoPlayerTips", true));
    // Keeps one tip at most, since both setRows() and selectPlayerList() call this whenever the
    // shown list is empty.
    if (getNd("NoPlayerTips")) return;
    addNd("NoPlayerTips", add<NpcTips>(L("peakbattle_haimeirenbaoming"), NpcTipsOptions{.scale = .8f})->pos(PeopleAt));
}

void PeakBattlePanel::fillRow(ListRow& row) {
    // Rows count from 1, the vector from 0. The reference is good only during this call, as
    // setRows() may replace the vector afterwards.
    const PeakInviteRow& player = _rows[_shown][std::size_t(row.index() - 1)];
    // A row may be filled more than once, so what the last filling added has to go first.
    row.removeChildren();
    row.add<Sprite9>(Card, Row)->anchor(0, 0);
    if (!player.careerImg.empty()) row.add<RoundPicture>(player.careerImg, Radius)->pos(42, Row.height / 2);
    row.add<Label>(player.roleName, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(82, 52);
    row.add<Sprite>(player.segIcon)->size(28, 28)->pos(96, 24);
    row.add<Label>(player.segName, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(116, 24);
    constexpr Point End{Row.width - 62, Row.height / 2};
    // The text takes the place of the button, so a player with a state text can't be invited from
    // here.
    if (!player.stateTxt.empty()) return void(row.add<RichText>(player.stateTxt, 18, COLOR_Q_2)->pos(End));
    // The tap handler holds its own copy of the id, because the row's data may be gone by the time
    // of the tap.
    row.add<Button>(UIUtil::YELLOW, L("copy_new_yaoqing"), 18)
        ->size(100, 44)
        ->name(player.playerId)
        ->pos(End)
        ->grey(player.btnGray)
        ->onTap({this, [this, id = player.playerId](Button*) { callHd("Invite", id)(); }});
}

// ---- what opens above it

Node* PeakBattlePanel::addOverlay(Size window, std::string_view title) {
    // One overlay at a time: opening another removes the one before.
    if (_overlay) _overlay->remove();
    _overlay = add<Node>()->z(20);
    // Shared by the shield and the window's own closing. The member is emptied before the node is
    // removed, so a second call finds nothing to do.
    Callback<void()> close{this, [this] {
                               if (_overlay) std::exchange(_overlay, nullptr)->remove();
                           }};
    NodeUtil::newShield(_overlay.get(), close, 160);
    return _overlay->add<Window>(window, title, WindowType::SecondLevel)->onClose(close);
}

void PeakBattlePanel::showStrategyPanel() {
    addOverlay({760, 500}, "word/dianfengduijue_zi_duizhangonglue.png")
        ->add<Sprite>("image/dianfengduijue_di1.png")
        ->pos(0, -22);
}

void PeakBattlePanel::showChangeBodyPanel() {
    // Without forms there is nothing to choose. This return also guarantees that front() below has
    // an element.
    if (_forms.empty()) return tellKey("peakbattle_weijihuobianshen");
    Node* window = addOverlay({680, 420}, L("peakbattle_xuanzeshiyongdebianshen"));
    auto* list = window->add<ScrollView>(Size{620, Form.height}, ScrollView::Horizontal);
    list->anchor(.5f, .5f)->pos(0, 34);
    _choices = list->content();
    // Centres forms that fit and starts at 0 when they don't. Four take 600 of the 620, so x
    // begins at 10; five take 750, so x is 0 and the rest is reached by scrolling.
    float width = Form.width * float(_forms.size()), x = std::max(0.f, (620 - width) / 2);
    for (const PeakForm& form : _forms) {
        auto* item = _choices->add<Node>()->size(Form)->name("form" + std::to_string(form.id));
        // exchange() gives the old x for this item and moves x on by one form's width: 10, 160,
        // 310 and so on.
        item->pos(std::exchange(x, x + Form.width), -Form.height);
        item->add<Sprite9>(Card, Size{Form.width - 10, Form.height})->anchor(0, 0)->pos(5, 0);
        item->add<Sprite>(form.name)->pos(Form.width / 2, Form.height - 24);
        auto* icon = item->add<Sprite>(form.icon)->name("icon");
        icon->scale(84 / std::max(1.f, icon->height()))->pos(Form.width / 2, 98);
        item->add<Label>(form.levelTxt, 18, COLOR_NEW_5)->pos(Form.width / 2, 24);
        item->onTap({this, [this, id = form.id](Node*) { markForm(id); }});
    }
    auto known = std::ranges::find(_forms, _useAwakeId, &PeakForm::id);
    // The old mark belongs to an earlier window. It is dropped before markForm() runs, which would
    // otherwise try to remove it.
    _mark = nullptr;
    // Starts on the form in use. If that is 0 or not among the forms, the first one is taken,
    // because markForm() needs an id that has an item in the list.
    markForm(_useAwakeId > 0 && known != _forms.end() ? _useAwakeId : _forms.front().id);
    window->add<Button>(UIUtil::GREEN)
        ->face("word/haoyou_zi_queding.png")
        ->size(170, 58)
        ->name("useForm")
        ->pos(0, -140)
        ->onTap({this, [this](Button*) {
                     // The overlay is taken out of the member before the callback runs. If the
                     // callback opens another overlay, that one stays and only this one is removed
                     // below; the local Ref keeps it alive until then.
                     Ref<Node> overlay = std::exchange(_overlay, nullptr);
                     callHd("ChangeBody", _marked)();
                     if (overlay) overlay->remove();
                 }});
}

// Moves the single mark to another form. _marked is what the confirm button later sends, so it
// changes along with the picture.
void PeakBattlePanel::markForm(int id) {
    _marked = id;
    if (_mark) _mark->remove();
    _mark = _choices->child("form" + std::to_string(id))
                ->add<Sprite>("image/juexing_xuanzhong.png")
                ->pos(Form.width / 2, 98);
}

} // namespace zk
