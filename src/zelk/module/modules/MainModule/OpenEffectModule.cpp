/*
 * Shows one of several pop-ups, chosen by _data.type: something gained, a card, a red packet or a
 * portal. The show for a gain is built in two steps: the frame and the button first, then, on a
 * timer, the thing itself, the words and the countdown. Taps and the countdown meet in onClose,
 * which picks by the same type what has to happen before the module closes. Animations started
 * here are collected in _players and disposed on unload, and the portal's lock on the world is
 * released there if it is still held.
 */
#include "module/modules/MainModule/OpenEffectModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "events/World.h"
#include "module/UIManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(OpenEffectModule)

namespace {

// What can be gained: what the tutorial hears when its show has ended, and what shows unless the opener tells it.
struct Kind {
    // An empty event means that the tutorial hears nothing when the show closes, and y = 0 means
    // that the kind has no offset of its own.
    std::string_view type, event{}, animation{}, picture{}, title{}; // the picture stands in for a missing animation
    float y = 0;
    std::string_view first = "word/xinshouyindao_zi_kaiqi.png";
    float firstX = -70, secondX = 64;
};
constexpr Kind Kinds[] = {
    {"showEffect"},
    {"openMount", "OpenMount", "animation/60701010/60701010_2_2", "image/xinshouyindao_zuoqi.png",
     "word/xinshouyindao_zi_zhanqi.png", -35},
    {"openWing", "OpenWing", "animation/10311010/10311010_2_2", "image/xinshouyindao_chibang.png",
     "word/xinshouyindao_zi_xianyu.png", -60},
    {"openPet", "OpenPet", "animation/10E03001/10E03001_2_2", "image/xinshouyindao_chongwu.png",
     "word/xinshouyindao_chongwu.png"},
    {"openWeapon", "OpenWeapon", "animation/10400000/10400000_2_2", "image/xinshouyindao_fabao.png",
     "word/xinshouyindao_fabao.png"},
    {"openArtifact", "openArtifact", "animation/10400000/10400000_2_2", "image/xinshouyindao_fabao.png",
     "word/xinshouyindao_zi_shanggushenqi.png", 0, "word/xinshoujindao_zi_huode.png", -110, 90},
    {"openShenBing", "openShenBing", "animation/10E03001/10E03001_2_2", "image/xinshouyindao_chongwu.png",
     "word/xinshouyindao_chongwu.png"},
    {"openSuit", "openSuit"},
};
// Null for the card, the packet and the portal, which are not in the table. showEffect uses the
// result unchecked and relies on doLoad having tested it.
const Kind* kindOf(std::string_view type) {
    auto found = std::ranges::find(Kinds, type, &Kind::type);
    return found == std::end(Kinds) ? nullptr : found;
}

// The world is locked and released under the same PortalLock name, which is how the two belong
// together.
constexpr std::string_view FirstFrameTimer = "open_effect_delay_show", CloseTimer = "open_effect_delay_to_close",
                           WordTimer = "open_effect_show_font_img", PortalLock = "open_portal_lock_world";
constexpr int ShowSound = 5018;

// Something gained, from the middle of the screen.
constexpr float TitleY = 217, SecondTitleY = 172, PedestalY = -210, TipRise = 30, TipY = -175, ThingY = -200;
constexpr float FigureY = -160, FigureScale = 1.1f, LevelScale = 1.5f, ButtonY = -241, HintY = -293, Bob = 10,
                BobTime = .8f;
// The step is multiplied by the number of words shown so far, so each further word stands lower
// and more to the left.
constexpr Point FirstWord{250, 110}, NextWord{265, 150}, WordStep{-35, -40};

// The card.
constexpr Size Card{490, 105};
// The text runs from -138 to -138 + 370 = 232, which leaves 13 before the card's right edge at
// 245.
constexpr float CardIconX = -192, CardTextX = -138, CardTextWidth = 370;

// The packet.
constexpr Size Upper{360, 260}, Lower{360, 150};
constexpr float FlyTime = .3f, SealRadius = 46;
constexpr Color SealColor = Color::rgb(0xf7d27a), SealEdge = Color::rgb(0x8f2d21);

constexpr float LeastThing = 130; // height of a picture on the pedestal
constexpr std::uint32_t PortalMovie = 0x80100001;

// Goes up and down by the same amount, so the node does not drift however long it runs. Each
// caller gets an action of its own.
Ref<Action> bobbing() { return sequence({moveBy(BobTime, {0, Bob}), moveBy(BobTime, {0, -Bob})})->forever(); }

} // namespace

void OpenEffectModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // Kept for the whole show and changed on the way: showEffect fills its gaps and countDown
    // lowers its time.
    _data = loadData.as<OpenEffectData>();
    if (kindOf(_data.type)) showEffect();
    else if (_data.type == "showEffect2") showEffect2();
    else if (_data.type == "showHongBao") showHongBao();
    else if (_data.type == "openPortal") openPortal();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &OpenEffectModule::onClose});
    the<AudioManager>().playAudio(ShowSound);
}

void OpenEffectModule::doUnLoad(const Data& loadData) {
    // The timers use the panel and the hint, so they end before those are let go.
    for (std::string_view timer : {FirstFrameTimer, CloseTimer, WordTimer}) the<SchedulerCaller>().removeCaller(timer);
    for (auto& player : std::exchange(_players, {})) player->dispose();
    lockWorld(false); // the portal may go without a tap, with the connection
    _panel = _block = _upper = _lower = nullptr;
    // Otherwise the next packet would take its first tap for a second one and stay shut.
    _isOpening = false;
    UIModule::doUnLoad(loadData);
}

void OpenEffectModule::onClose() {
    // The packet returns early, because its halves still have to fly apart; showHongBaoClick
    // closes the module afterwards.
    if (_data.type == "showHongBao") return showHongBaoClick(); // closes when it has flown apart
    if (_data.type == "openPortal") openPortalClick();
    // The tutorial is told before the module closes, and only for kinds that name an event.
    if (const Kind* kind = kindOf(_data.type); kind && !kind->event.empty())
        the<EventManager>().dispatchEvent(EventName::GUIDE_OPEN_EFFECT_EVENT, std::string(kind->event));
    UIModule::onClose();
}

// ---- something gained

void OpenEffectModule::showEffect() {
    // Fills in what the opener has left at its default value. firstX and secondX are optionals, so
    // a 0 from the opener counts as given and stays, and both surely hold a value when addTitle
    // reads them. An empty text cannot switch off the usual one.
    const Kind& kind = *kindOf(_data.type);
    auto usual = [](auto& field, const auto& value) {
        if (field == std::decay_t<decltype(field)>{}) field = value;
    };
    usual(_data.animation, kind.animation);
    usual(_data.title, kind.title);
    usual(_data.first, kind.first);
    usual(_data.firstX, kind.firstX);
    usual(_data.secondX, kind.secondX);
    // A kind without an offset leaves y unset, so that each later use can take its own default:
    // -160 for the figure, 0 for the thing.
    if (kind.y != 0) usual(_data.y, kind.y);
    // For wings the opener's second title decides only whether there is one; the text itself is
    // fixed.
    if (_data.type == "openWing" && !_data.secondTitle.empty()) _data.secondTitle = "open_effect_wingEffect";

    _panel = _root->add<Node>();
    _panel->add<Sprite>("image/xinshouyindao_faguangzhuanpan.png")->scale(2);
    // With a tip the pedestal moves up from -210 to -180, to make room for the bar.
    _panel->add<Sprite>("image/xinshouyindao_dizuo.png")->pos(0, PedestalY + (_data.showTip.empty() ? 0 : TipRise));
    addTitle(_panel.get());
    if (_data.type == "openSuit") {
        // Before the role's data has arrived, career 1 is assumed. Career 2 takes the second set
        // of ids and every other career the first.
        int career = the<RoleManager>().getHumanData() ? the<RoleManager>().getHumanData()->getCareer() : 1;
        bool second = career == 2;
        Node* figure = _panel->add<Node>()->pos(_data.x.value_or(0), _data.y.value_or(FigureY));
        _players = GameUtil::createRoleSpine(figure, {.scale = FigureScale,
                                                      .career = career,
                                                      .avatarId = second ? _data.avatarId2 : _data.avatarId1,
                                                      .weaponId = second ? _data.weaponId2 : _data.weaponId1});
    }
    if (!_data.showTip.empty()) {
        auto* tip = new Label(_data.showTip, 20);
        // Holds the label until the panel takes it; it is made first because its width sets the
        // length of the bar behind it.
        Ref<Node> held = tip;
        _panel->add<Sprite9>("image/xinshouyindao_yugaodi.png", Size{tip->width() + 120, 34})->pos(0, TipY);
        _panel->addChild(tip->anchor(.5f, .5f)->pos(0, TipY));
    }
    addButton(_panel.get());
    // The tap that has opened this must not close it again.
    _block = _panel->add<ColorLayer>(Color{0, 0, 0, 0})->z(2)->onTouch({this, [] {}});
    // One call without delay brings the second step. Until then the clear layer at z 2 covers the
    // button at z 1.
    the<SchedulerCaller>().addCaller(FirstFrameTimer, {this, &OpenEffectModule::onFirstFrame}, 1, 0);
}

void OpenEffectModule::addTitle(Node* panel) {
    if (_data.title.empty()) return;
    float firstX = *_data.firstX, secondX = *_data.secondX;
    // The extra picture takes the right side, so the other two move left: from -70 and 64 to -150
    // and -21.
    if (!_data.title2.empty()) {
        firstX -= 80, secondX -= 85;
        panel->add<Sprite>(_data.title2)->pos(144, TitleY);
    }
    if (_data.level > 0) {
        // With a level the places are fixed ones, and the shifts made above no longer count.
        firstX = -10, secondX = 135;
        auto* word = panel->add<Sprite>("word/xinshouyindao_zi_ji.png")->pos(-95, TitleY);
        // Anchored at its right end, 5 before the word, so a number with more digits grows to the
        // left and does not run into it.
        auto* number = panel->add<Node>()->anchor(1, .5f)->pos(word->x() - word->width() / 2 - 5, TitleY);
        GameUtil::numToPic(number, _data.level, NumCol::XINSHOUYINDAO);
        number->scale(LevelScale);
    }
    panel->add<Sprite>(_data.first)->pos(firstX, TitleY);
    panel->add<Sprite>(_data.title)->pos(secondX, TitleY);
    if (!_data.secondTitle.empty()) panel->add<Label>(L(_data.secondTitle), 20)->anchor(.5f, .5f)->pos(0, SecondTitleY);
}

void OpenEffectModule::addButton(Node* panel) {
    // An opener that gives a callback gets a button that first runs it and then closes. The other
    // button just closes.
    if (_data.callBack)
        panel->add<Button>(UIUtil::YELLOW_FLOWER, L("open_effect_pei_dai"), 26)
            ->size(160, 66)
            ->pos(0, ButtonY)
            ->z(1)
            ->onTap({this, [this] {
                         _data.callBack();
                         onClose();
                     }});
    else
        panel->add<Button>(UIUtil::YELLOW_FLOWER, "确定")
            ->size(115, 50)
            ->pos(0, ButtonY)
            ->z(1)
            ->onTap({this, &OpenEffectModule::onClose});
    // Holds a waiting text until onFirstFrame replaces it.
    _hint = panel->add<Label>(L("open_effect_yanchidianjihuode"), 18)->anchor(.5f, .5f)->pos(0, HintY);
}

void OpenEffectModule::onFirstFrame() {
    addThing();
    addWords();
    // From here on taps reach the button, since the thing and the words are in place.
    std::exchange(_block, nullptr)->remove();
    _hint->text(_data.level > 0 ? L("open_effect_dian_ji_guan_bi") : L("open_effect_dian_ji_huo_de", _data.time));
    the<SchedulerCaller>().addCaller(CloseTimer, {this, &OpenEffectModule::countDown}, 0, 1);
}

// With a time of 5 the hint goes on to 4, 3, 2 and 1, and the fifth tick closes. That way leads
// straight to onClose, so the opener's callback does not run when the time runs out.
void OpenEffectModule::countDown() {
    if (--_data.time <= 0) return onClose();
    _hint->text(L("open_effect_dian_ji_huo_de", _data.time));
}

// The first source that is given wins: a picture, then spines, then the kind's picture if its
// animation is missing, then the animation, and last imageName. As the gaps are filled by now,
// imageName has its turn only with kinds that have no usual animation.
void OpenEffectModule::addThing() {
    float x = _data.x.value_or(0), y = _data.y.value_or(0) + ThingY;
    auto showPicture = [&](std::string_view picture, float bottom) {
        auto* thing = _panel->add<Sprite>(picture)->anchor(.5f, 0)->pos(x, bottom);
        // Enlarges small pictures and never shrinks one: a height of 65 gives 130 / 65 = 2, a
        // height of 200 stays at 1. The inner limit keeps a height of 0 from dividing.
        thing->scale(std::max(1.f, LeastThing / std::max(1.f, thing->height())))->run(bobbing());
    };
    std::string_view picture = kindOf(_data.type)->picture;
    if (!_data.image.empty()) {
        // A name without a slash is a frame of the main view's sheet, one with a slash the path of
        // a file.
        bool isFrame = _data.image.find('/') == std::string::npos;
        showPicture((isFrame ? "#main2plist/" : "") + _data.image, y);
    } else if (!_data.spine.empty()) {
        for (const std::string& spine : {_data.spine, _data.spine2})
            if (!spine.empty())
                _players.push_back(ZelkUtil::playSpine({.file = spine,
                                                        .parent = _panel.get(),
                                                        .x = x,
                                                        .y = y,
                                                        .scaleX = _data.scaleX,
                                                        .scaleY = _data.scaleY}));
    } else if (!picture.empty() && !ZelkUtil::isAnimationExist(_data.animation)) {
        showPicture(picture, ThingY);
    } else if (!_data.animation.empty()) {
        _players.push_back(ZelkUtil::playMovie({.movieName = _data.animation,
                                                .parent = _panel.get(),
                                                .x = x,
                                                .y = y,
                                                .loopTime = -1,
                                                .scaleX = _data.scaleX,
                                                .scaleY = _data.scaleY}));
        const MoviePlayer& player = *_players.back();
        // An animation of a single frame does not move by itself, so its container bobs instead.
        if (player.getMovie()->getTotalFrame() == 1) player.getContainer()->run(bobbing());
    } else if (!_data.imageName.empty()) {
        addMagicWeapon({x, y});
    }
}

// It floats, with the step that it has reached below it.
void OpenEffectModule::addMagicWeapon(Point at) {
    constexpr float StepRoom = 34, StepY = 8; // above the button
    // With a level the weapon stands 34 higher, so the label fits below: for y = -200 they lie at
    // -166 and -192.
    auto* weapon = _panel->add<Node>()->pos(at.x, at.y + (_data.imageLevel > 0 ? StepRoom : 0));
    if (ZelkUtil::isAnimationExist(_data.imageName))
        _players.push_back(ZelkUtil::playMovie({.movieName = _data.imageName, .parent = weapon, .loopTime = -1}));
    else weapon->add<Sprite>(_data.imageName)->anchor(.5f, 0);
    // The weapon's node bobs, while the label hangs on the panel and stays still.
    weapon->run(bobbing());
    if (_data.imageLevel > 0)
        _panel->add<Label>(GameUtil::numToChineseNum(_data.imageLevel) + "阶", 22, Palette::COLOR_NEW_3)
            ->outline(Palette::COLOR_Q_T_O)
            ->pos(at.x, at.y + StepY);
}

void OpenEffectModule::addWords() {
    _word = 0;
    if (_data.fontList.empty()) return;
    _panel->add<Sprite>(_data.fontList[0])->anchor(.5f, 1)->pos(FirstWord)->opacity(0)->run(fadeIn(.2f));
    _word = 1;
    // The timer must be added before the direct call below. With a single picture that call finds
    // nothing left and removes the timer again; with more, the second picture comes at once and
    // the third after a second.
    the<SchedulerCaller>().addCaller(WordTimer, {this, &OpenEffectModule::showNextWord}, 0, 1);
    showNextWord();
}

// Unrolls the next picture from its top.
void OpenEffectModule::showNextWord() {
    if (_word >= int(_data.fontList.size())) return the<SchedulerCaller>().removeCaller(WordTimer);
    Ref<Sprite> picture = new Sprite(_data.fontList[std::size_t(_word++)]);
    Size size = picture->size();
    // _word has already moved on here, so the second picture is placed with 2 steps, at (195, 70),
    // and the third with 3, at (160, 30).
    auto* window = _panel->add<ClipNode>(size)->window({})->anchor(0, 1)->pos(NextWord + WordStep * float(_word));
    window->addChild(picture->anchor(0, 0)->pos(0, 0));
    // The window keeps its upper edge and grows downwards: of a picture 200 high, with 50 shown,
    // it covers 150 to 200. It starts empty, so nothing flashes up before the first step.
    window->run(change(1, 0, size.height, {window, [window, size](float shown) {
                                               window->window({0, size.height - shown, size.width, shown});
                                           }}));
}

// ---- a card about a function to come

void OpenEffectModule::showEffect2() {
    Node* card = _root->add<Sprite9>("#main2plist/xinshouyindao_di.png", Card);
    // Places on the card count from its corner, so this node moves the origin to its middle, which
    // the constants assume.
    Node* middle = card->add<Node>()->pos(Card.width / 2, Card.height / 2);
    middle->add<Sprite>("#main2plist/" + _data.icon)->pos(CardIconX, 12);
    middle->add<Sprite>("#main2plist/" + _data.name)->pos(CardIconX, -32);
    // The description hangs down from the upper edge and the limit grows up from the lower one, so
    // long texts run towards each other and not off the card.
    middle->add<RichText>(_data.desc, 20)->wrap(CardTextWidth)->anchor(0, 1)->pos(CardTextX, 42);
    middle->add<RichText>(_data.limit, 18)->wrap(CardTextWidth)->anchor(0, 0)->pos(CardTextX, -42);
}

// ---- a red packet

void OpenEffectModule::showHongBao() {
    auto text = [](const std::string& own, std::string_view usual) { return own.empty() ? L(usual) : own; };
    // The halves meet at y = -75: the lower one hangs down from there to -225 and the upper one
    // stands on it up to 185.
    _lower =
        _root->add<Sprite9>("#main2plist/liaotian_hongbao.png", Lower)->anchor(.5f, 1)->pos(0, -Lower.height / 2)->z(1);
    _upper = _root->add<Sprite9>("#main2plist/liaotian_hongbao.png", Upper)->anchor(.5f, 0)->pos(0, -Lower.height / 2);
    auto line = [&](const std::string& words, float size, float y, Color color) {
        _upper->add<Label>(words, size, color)
            ->box(Upper.width - 40, 3 * size)
            ->align(Align::Centre)
            ->anchor(.5f, .5f)
            ->pos(Upper.width / 2, y);
    };
    line(text(_data.name, "hongbao_default_name"), 18, 215, SealColor);
    line(L("open_effect_hongbao"), 17, 180, Palette::COLOR_NEW_12);
    line(text(_data.desc, "hongbao_default_blessings"), 20, 110, SealColor);
    // The seal belongs to the lower half and reaches over the seam; that half's z of 1 keeps it in
    // front of the upper one. It flies off with the lower half.
    auto* seal = _lower->add<Drawing>()->pos(Lower.width / 2, Lower.height); // where the halves meet
    seal->circle({}, SealRadius + 3, SealEdge)->circle({}, SealRadius, SealColor);
    seal->add<Sprite>("word/yurenhongbao_zi_chaikai.png");
}

void OpenEffectModule::showHongBaoClick() {
    // Further taps during the flight are ignored, so the callback and the close happen once.
    if (std::exchange(_isOpening, true)) return;
    Size screen = the<Scene>().size();
    _lower->run(moveTo(FlyTime, {0, -screen.height / 2}));
    _upper->run(sequence({moveTo(FlyTime, {0, screen.height}), call({this, [this] {
                                                                         _data.callBack();
                                                                         // Calls the base class directly, since this class's
                                                                         // own onClose would lead back here and be turned
                                                                         // away by _isOpening.
                                                                         UIModule::onClose();
                                                                     }})}));
}

// ---- a portal

void OpenEffectModule::openPortal() {
    lockWorld(true);
    _root->add<Sprite>("image/xinshouyindao_faguangzhuanpan.png");
    _root->add<Sprite>("world/gate.png")->pos(0, 10);
    _players.push_back(ZelkUtil::playMovie(
        {.movieName = PortalMovie, .parent = _root.get(), .y = -60, .loopTime = -1, .useBlend = true}));
    _root->add<Sprite>("word/xinshouyindao_zi_dianjichuansong.png")->pos(0, -120);
}

void OpenEffectModule::lockWorld(bool to) {
    // Sends an event only when the state changes. After a tap has released the world, the call in
    // doUnLoad therefore does nothing.
    if (std::exchange(_isLocking, to) == to) return;
    the<EventManager>().dispatchEvent(EventName::SCENE_LOCK_WORLD, LockWorldEvent{std::string(PortalLock), to});
}

void OpenEffectModule::openPortalClick() {
    // The world is released before it is asked to change, and the tutorial hears of the portal
    // before the entry is requested. The portal is not in Kinds, so onClose sends no second event
    // for it.
    lockWorld(false);
    EnterWorldEvent target{.worldId = _data.sceneId,
                           .x = _data.x.value_or(0),
                           .y = _data.y.value_or(0),
                           .teleportEffect = _data.teleportEffect};
    the<EventManager>().dispatchEvent(EventName::GUIDE_OPEN_EFFECT_EVENT, std::string("OpenPortal"));
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, target);
}

} // namespace zk
