/*
 * Runs the screen where a role is made or an existing one is entered. doLoad builds the panels
 * first and then picks a career through onSelectRoleClick, which draws a random name and refills
 * the career's pictures and transfer list. A typed name is cut and filtered by onNameTyped, and
 * onLoginClick checks it again before it asks for the role. The answer leads into the same login
 * request that the buttons of existing roles make, and onLoginRsp opens the loading screen and
 * closes this one. _selectRoleId and the flags about the name tie these steps together.
 */
#include "module/modules/LoginModule/RoleListModule.h"

#include "base/Log.h"
#include "base/Utf8.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "core/Tables.h"
#include "device/PlatformManager.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Net.h"
#include "loaddata/Login.h"
#include "module/ModuleManager.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoginModule/LoginScene.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(RoleListModule)

namespace {

constexpr int OpeningSound = 1007, UsualCareer = 2;
constexpr int AnswerTime = 1000; // milliseconds
// Seconds, measured on the same clock as _cutAt.
constexpr double TimeToRead = 1; // what has become of a name that is too long, before he bears it for good
constexpr int RoleScreen = 2;    // as the login manager counts
constexpr Size CareerButton{280, 130}, TransferCell{90, 90}, RoleButton{210, 56};
constexpr float SideWidth = 300;
constexpr float MostWeight = 15, NarrowWeight = 1.5f; // a wide character weighs its three bytes

MovieName movieOf(const std::string& digits) { return MovieName(digits); }

} // namespace

// isRegister is handed on in each line, so that adding the handlers and taking them off again go
// through one list.
void RoleListModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&RoleListModule::onLoginRsp, isRegister);
    registerCmd(&RoleListModule::onInitRsp, isRegister);
    registerCmd(&RoleListModule::onCreateRoleRsp, isRegister);
    registerCmd(&RoleListModule::onRandNameRsp, isRegister);
    addEvent(EventName::SCREEN_RESIZED, &RoleListModule::onResized, isRegister);
}

// The width of the role list is worked out as in showOwnRoles; change both together, or the list
// jumps when the screen is resized. The side picture keeps its width and follows the height alone.
void RoleListModule::onResized() {
    Size screen = the<Scene>().size();
    _side->size(SideWidth, screen.height);
    _ownRoles->size(screen.width - SideWidth - 40, RoleButton.height)->reload();
}

// The order matters: onSelectRoleClick at the end needs the career buttons from openSelectList and
// both panels, and the name it asks for is shown in the box that showNameInfo makes.
void RoleListModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    Size screen = the<Scene>().size();
    the<AudioManager>().playAudio(OpeningSound);
    _root->add<LoginScene>("image/chuangjue_beijing.png");
    _stage = _root->add<Node>()->pos(-30, -190); // above the name on every screen
    _side = _root->add<Sprite9>("image/chuangjue_toudi.png", Size{SideWidth, screen.height})
                ->pos(SideWidth / 2 - screen.width / 2, 0)
                ->opacity(200)
                ->pin(0, .5f);
    // The strip takes its touches itself, so they don't go through to what lies below.
    _side->onTouch({this, [](const TouchEvent&) {}});
    _root->add<Button>("#common2plist/cm_but_qianhuang_normal.png")
        ->face("word/cm_but_fanhuixiao_normal.png")
        ->pos(90 - screen.width / 2, 50 - screen.height / 2)
        ->pin(0, 0)
        ->onTap({this, &RoleListModule::onBackBtnClick});
    _infoPanel = _root->add<Node>();
    _changeCareerPanel = _root->add<Node>();
    showNameInfo();
    _roleList = loadData.as<RoleListData>().roleList;
    showOwnRoles();
    // No career is chosen yet. Zero means none to randomName too, which then asks for nothing.
    _selectRoleId = 0, _isCreateRole = _hasName = false;
    openSelectList();
    int career = loadData.as<RoleListData>().defaultRole.career;
    // A default career of 0 gives way to UsualCareer. One that has no button is ignored by
    // onSelectRoleClick, and then nothing is chosen at first.
    onSelectRoleClick(career ? career : UsualCareer);
    the<LoginManager>().setWhere(RoleScreen);
}

void RoleListModule::doUnLoad(const Data& loadData) {
    the<ModuleManager>().close("RoleListCareerPop");
    // Each field is emptied before its player is disposed of, so it never points to a dead one,
    // and showInfoPanel makes new players at the next load.
    for (Ref<MoviePlayer>* movie : {&_rolePic, &_bgMovie})
        if (Ref<MoviePlayer> player = std::exchange(*movie, nullptr)) player->dispose();
    _careers.clear();
    UIModule::doUnLoad(loadData);
}

// One button for each role of the account, in the order of _roleList, which must be filled before.
// A tap asks for the login at once, without the name or the career chosen below.
void RoleListModule::showOwnRoles() {
    Size screen = the<Scene>().size();
    auto* list = _root->add<ListView>(Size{screen.width - SideWidth - 40, RoleButton.height}, RoleButton.width + 10,
                                      ScrollView::Horizontal);
    list->anchor(0, 1)->pos(SideWidth + 20 - screen.width / 2, screen.height / 2 - 20)->pin(0, 1);
    _ownRoles = list;
    for (const RoleRecord& role : _roleList) {
        Ref<Node> cell = new Node;
        cell->size(RoleButton.width + 10, RoleButton.height);
        cell->add<Button>("#common2plist/cm_but_lanse_pressed.png",
                          role.roleName + "  " + RoleManager::levelText(role.level), 20.f)
            ->size(RoleButton)
            ->clickInterval(AnswerTime)
            ->pos(RoleButton.width / 2, RoleButton.height / 2)
            ->onTap({this, [playerId = role.playerId] {
                         the<LoginManager>().loginLock();
                         the<LoginManager>().requestLogin(playerId);
                     }});
        list->append(cell.get());
    }
}

// All careers but the last of the table, which is still to come.
void RoleListModule::openSelectList() {
    Size screen = the<Scene>().size();
    auto* list = _root->add<Node>()->pos(-500 - screen.width / 2, 0)->pin(0, .5f);
    // With four careers in the table, places 1 to 3 get buttons at the heights 150, 10 and -130,
    // and the loop ends at place 4. The closed button then takes the next step down, 150 - 3 * 140
    // = -270.
    int count = int(require<CareerConfig>().size()), place = 0;
    float top = 150;
    for (auto& [id, career] : require<CareerConfig>()) {
        if (++place == count) break;
        // The first picture of a career is its plain face and the second serves for the other two
        // states of the button. A career with a single picture uses it for all three, and one
        // without any gets the empty picture.
        std::string_view plain = career.gender.empty() ? "image/cm_null.png" : std::string_view(career.gender[0]);
        std::string_view chosen = career.gender.size() < 2 ? plain : std::string_view(career.gender[1]);
        int number = int(id.number);
        auto* button = list->add<Button>(ButtonImages{plain, chosen, chosen}, GameUtil::getCareerName(number), 30.f);
        button->size(CareerButton)
            ->labelOffset(40, 0)
            ->pos(CareerButton.width / 2 + 15 * float(place - 1), top - float(place - 1) * (CareerButton.height + 10));
        button->onTap({this, [this, number] { onSelectRoleClick(number); }});
        // onSelectRoleClick finds the button here by the career's number. What isn't entered can't
        // be chosen.
        _careers[number] = button;
    }
    auto* closed = list->add<Button>("image/chuangjue_weikaifang.png", "未开放", 30.f);
    closed->size(CareerButton)
        ->labelOffset(40, 0)
        ->pos(CareerButton.width / 2, top - float(std::max(0, place - 1)) * (CareerButton.height + 10))
        ->onTap({this, [] { the<TipsWordManager>().showKey("RoleList_notopen"); }});
    // The list starts 500 left of the screen's edge and slides in to 10 right of it.
    list->run(moveTo(.5f, {10 - screen.width / 2, 0})->ease("out"));
}

// The keys of _careers come from the career table, so once the button is found, the table lookups
// here and in the two show methods may be used without a check. _selectRoleId has to be set before
// those calls, because they read it instead of taking the career as an argument.
void RoleListModule::onSelectRoleClick(int career) {
    auto chosen = _careers.find(career);
    if (chosen == _careers.end()) return;
    if (auto before = _careers.find(_selectRoleId); before != _careers.end()) before->second->enabled(true);
    // The chosen button is disabled as long as its career is chosen, which also keeps it from
    // being tapped again. The one before is given back first.
    chosen->second->enabled(false);
    _selectRoleId = career;
    // A new career draws a new name, and this takes the place of a typed one unless he types again
    // before the answer comes.
    randomName();
    the<AudioManager>().playAudio(require<CareerConfig>().find(career)->selectAudio);
    showInfoPanel();
    showChangeCareerUI();
}

void RoleListModule::showInfoPanel() {
    const CareerConfig& career = *require<CareerConfig>().find(_selectRoleId);
    _infoPanel->removeChildren();
    _infoPanel->add<Sprite>(career.createFontImg)
        ->anchor(1, .5f)
        ->pos(the<Scene>().size().width / 2 - 100, 140)
        ->pin(1, .5f);
    // Works on the field itself, so a player made here is kept and reused for the next career with
    // another movie. An empty movie name leaves the player as it is.
    auto show = [this](Ref<MoviePlayer>& player, const std::string& movie, int z) {
        if (movie.empty()) return;
        if (player) {
            player->setMovieName(movieOf(movie));
            player->gotoAndPlay(1);
        } else {
            player =
                ZelkUtil::playMovie({.movieName = movieOf(movie), .parent = _stage.get(), .loopTime = -1, .zorder = z});
        }
    };
    show(_bgMovie, career.bgAnimation, 0);
    show(_rolePic, career.rolePic, 1);
    // There may still be no player if no career so far named a movie for it.
    if (_rolePic) _rolePic->getContainer()->scale(1.2f)->pos(0, 0);
}

// Rebuilt from nothing for each career. One without transfers leaves the panel empty.
void RoleListModule::showChangeCareerUI() {
    const auto& careers = require<CareerConfig>().find(_selectRoleId)->tranCareerInfo;
    _changeCareerPanel->removeChildren();
    if (careers.empty()) return;
    float right = the<Scene>().size().width / 2 - 60, width = TransferCell.width * 3 + 2;
    // Half the width that the cells really fill, at most what the list shows. Two careers give 180
    // / 2 = 90 and a ground 204 wide; four give 272 / 2 = 136 and a ground 296 wide.
    float middle = std::min(width, TransferCell.width * float(careers.size())) / 2;
    Size ground{2 * middle + 24, TransferCell.height + 76}; // the place behind may be of any colour
    _changeCareerPanel->add<Sprite9>("image/chuangjue_xianshikuang.png", ground)
        ->pos(right - width + middle, 66 - ground.height / 2)
        ->pin(1, .5f);
    _changeCareerPanel->add<Sprite>("image/chuangjue_kezhuanzhi.png")->pos(right - width + middle, 40)->pin(1, .5f);
    auto* list = _changeCareerPanel
                     ->add<ListView>(Size{width, TransferCell.height + 20}, TransferCell.width, ScrollView::Horizontal)
                     ->anchor(1, 1)
                     ->pos(right, 20)
                     ->pin(1, .5f);
    for (std::size_t i = 0; i < careers.size(); ++i) {
        Ref<Node> cell = new Node;
        cell->size(TransferCell.width, TransferCell.height + 20);
        auto* button = cell->add<Button>(careers[i].icon)
                           ->pos(TransferCell.width / 2, TransferCell.height / 2 + 20)
                           ->swallow(false);
        button->scale(.85f);
        Node* name = nullptr;
        if (!careers[i].nameImg.empty()) name = cell->add<Sprite>(careers[i].nameImg);
        else name = cell->add<Label>(careers[i].nameStr, 18.f)->outline({30, 50, 60, 255});
        name->anchor(.5f, .5f)->pos(TransferCell.width / 2, 12)->swallow(false);
        // The pop-up counts the careers from 1, so the first cell, i = 0, is sent as 1.
        auto tell = [this, i] { the<ModuleManager>().open(RoleListCareerPopData{_selectRoleId, int(i) + 1}); };
        button->onTap({this, tell});
        name->onTap({this, tell});
        list->append(cell.get());
    }
}

// ---- the name

void RoleListModule::showNameInfo() {
    auto* panel = _root->add<Node>()->pos(0, -500);
    panel->add<Sprite9>("image/chuangjue_xianshikuang.png", Size{260, 52});
    _edit = panel->add<EditBox>(Size{230, 44})->fontSize(24)->textColor(Palette::COLOR_NEW_12)->align(Align::Centre);
    _edit->name("name");
    // The two flags end at different times: _isTyped when onNameTyped has dealt with the text,
    // _isOwnName when the next random name is asked for.
    _edit->onChange({this, [this] { _isTyped = _isOwnName = true; }});
    _edit->onEnd({this, &RoleListModule::onNameTyped});
    panel->add<Button>("image/chuangjue_suiji.png")->pos(165, 0)->onTap({this, &RoleListModule::randomName});
    auto* create =
        panel->add<Button>("#common2plist/cm_but_huangseda_normal.png")->face("word/cm_but_chuangjian_normal.png");
    create->size(200, 66)->pos(360, 0)->onTap({this, &RoleListModule::onLoginClick});
    create->clickInterval(AnswerTime); // or the second tap would hear that the name is taken
    panel->run(moveTo(.5f, {0, -260})->ease("out"));
}

// Clears _isOwnName before asking, so that only what is typed from now on can hold off the answer.
void RoleListModule::randomName() {
    if (!_selectRoleId) return;
    _isOwnName = false;
    request(CGGetRandomNameReq{_selectRoleId});
}
// Who has begun to type meanwhile keeps his own.
void RoleListModule::onRandNameRsp(const GCGetRandomNameRsp& answer) {
    if (!_isOwnName) showName(answer.name);
}

void RoleListModule::showName(std::string_view name) {
    _edit->setText(name);
    // Cleared after the text is set, so that a name put in by the program isn't taken for typing
    // and cut again.
    _isTyped = false, _hasName = true;
}

// Adds up weights and stops before the character that would go over 15, so a character is never
// split. Four wide ones and two narrow ones weigh 12 + 3 = 15 and just fit; one more narrow one
// makes 16.5 and is left out. Characters of two or four bytes weigh 2 and 4.
std::string RoleListModule::fitName(std::string_view typed) {
    float weight = 0;
    std::size_t end = 0;
    while (end < typed.size()) {
        std::size_t length = utf8::length(typed, end);
        weight += length > 1 ? float(length) : NarrowWeight;
        if (weight > MostWeight) break;
        end += length;
    }
    return std::string(typed.substr(0, end));
}

// Runs when typing ends and once more from onLoginClick, in case the button is tapped first.
// Whichever comes first takes _isTyped, and the other finds nothing to do.
void RoleListModule::onNameTyped() {
    if (!std::exchange(_isTyped, false)) return;
    std::string typed = Lexicon::delErrorChar(_edit->text());
    // This counts bytes, while fitName counts weights. Six wide characters are 18 bytes and he is
    // told at once. Eleven narrow ones are only 11 bytes but weigh 16.5: they are cut without a
    // word, and onLoginClick tells him when he taps.
    _isTold = typed.size() > std::size_t(MostWeight);
    if (_isTold) the<TipsWordManager>().showKey("login_role_err_name_long_2");
    std::string fits = fitName(typed);
    if (fits != typed) _cutAt = the<Clock>().running();
    // The filter comes after the cut, and its result goes into the box, from where onLoginClick
    // reads the name that is sent.
    showName(Lexicon::filter(fits));
}

void RoleListModule::onLoginClick() {
    onNameTyped();
    std::string name = _edit->text();
    auto& tips = the<TipsWordManager>();
    // Asked before the test for an empty name: without any name so far, the random one has not
    // arrived, and it is asked for again instead of blaming him.
    if (!_hasName) {
        tips.showWord("刷新随机名字");
        return randomName();
    }
    if (name.empty() || name.find('*') != std::string::npos) return tips.showKey("login_role_err_name_reinput");
    // Holds the request back for a second after a cut, so that he sees the shortened name first. A
    // cut at 12.0 stops taps until 13.0, also the very tap whose onNameTyped made the cut. The
    // start value of -10 lets the first tap through when nothing was cut.
    if (the<Clock>().running() < _cutAt + TimeToRead) {
        if (!_isTold) tips.showKey("login_role_err_name_long_2");
        return;
    }
    if (!Lexicon::isLegal(name)) return tips.showWord("名字不能有空格和特殊字符");
    if (LOG_LEVEL > 0) {
        WRITE_INFO("create role. name: " + name);
        WRITE_INFO("create role. career: " + std::to_string(_selectRoleId));
    }
    request(CGCreateRoleReq{_selectRoleId, name, the<PlatformManager>().getBILogData()});
    the<LoginManager>().waitForAnswer();
}

// ---- and on into the game

// After a lost connection: the new role may be there although its answer never came.
void RoleListModule::onInitRsp(const GCInitRsp& answer) {
    // Takes the first role whose playerId was not in the list at loading and goes on as if the
    // answer had come. If all are known, he stays here and may try again.
    for (const RoleRecord& role : answer.roleList)
        if (!std::ranges::count(_roleList, role.playerId, &RoleRecord::playerId)) return onCreateRoleRsp({role});
}

void RoleListModule::onCreateRoleRsp(const GCCreateRoleRsp& answer) {
    the<LoginManager>().loginLock();
    the<LoginManager>().requestLogin(answer.role.playerId);
    // Tells onLoginRsp that this login is the first one of a new role. A login with an existing
    // role leaves it false.
    _isCreateRole = true;
}

void RoleListModule::onLoginRsp(const GCLoginRsp& answer) {
    auto& login = the<LoginManager>();
    const RoleRecord& role = answer.humanData;
    login.takeOver(answer);
    // A new role is reported twice, first as created with level 1 and then, like any other, as
    // entering the game.
    if (_isCreateRole) {
        login.putPlayerData(SDKDef::PutDataTiming::kCreateRole, role.playerId, role.roleName, 1);
        the<TaskManager>().beginStory();
    }
    login.putPlayerData(SDKDef::PutDataTiming::kEnterGame, role.playerId, role.roleName, role.level);
    the<ModuleManager>().open("Loading");
    closeSelf();
}

void RoleListModule::onBackBtnClick() { the<LoginManager>().backToSelectSever(); }

} // namespace zk
