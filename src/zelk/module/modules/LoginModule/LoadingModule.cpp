/*
 * Runs the start-up behind one progress bar, whose position is itself the trigger for each stage.
 * The bar calls onLoading as it moves, and at fixed marks that starts the requests, the world, the
 * main screen and the end. Progress of the requests and of the world comes back through
 * updataNetProgress and onWorldLoadingUIHandler, which set the bar's next goal, so a stage begins
 * only when the bar has got there. A slow timer, onStill, repeats what has not been answered. Both
 * ways out go through endProgress, which stops the timer and the callbacks.
 */
#include "module/modules/LoginModule/LoadingModule.h"

#include "core/Language.h"
#include "core/LoadingManager.h"
#include "device/LoaderManager.h"
#include "device/TextureManager.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Net.h"
#include "events/World.h"
#include "loaddata/Login.h"
#include "module/ModuleManager.h"
#include "module/common/ZelkUtil.h"
#include "module/modules/LoginModule/LoginScene.h"
#include "protocol/Login.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(LoadingModule)

namespace {

// Where the bar has something to start.
constexpr float RequestsAt = 10, WorldAt = 90, MainAt = 99, DoneAt = 100;
constexpr float Step = 2; // a frame
constexpr int EndDelay = 5;
constexpr std::string_view StillTimer = "LoadingModule_still";
constexpr double StillInterval = 3;
constexpr int MostStill = 10;    // then the player is told
constexpr int LoadingScreen = 3; // as the login manager counts
constexpr float BarWidth = 800, RunnerWay = 790;
constexpr std::uint32_t Runner = 0x9820000D;
constexpr Point DecorationPlaces[] = {{-45, -140}, {0, 30}, {45, 200}};
constexpr std::string_view DefaultImage = "mapImages/loading/denglu_beijing.jpg";
constexpr std::string_view LoginPictures[] = {
    "word/chuangjue_zi_chuangjianjuese.png", "word/chuangjue_zi_fashi.png",   "word/chuangjue_zi_zhanshi.png",
    "word/cm_but_dianjixuanfu_normal.png",   "word/denglu_zi_jinruyouxi.png", "word/denglu_logo.png"};

} // namespace

void LoadingModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::WORLD_LOADING, &LoadingModule::onWorldLoadingUIHandler, isRegister);
    addEvent(EventName::SCREEN_RESIZED, &LoadingModule::onResized, isRegister);
}

void LoadingModule::onResized() {
    if (_background) coverScreen(_background.get());
}

void LoadingModule::doLoad(const Data& loadData) {
    request(CGBeginLoadReq{});
    UIModule::doLoad(loadData);
    // Creates _foot, on which doLoadProgress hangs the bar, so it has to run first.
    doLoadCommon();
    doLoadProgress();
    the<LoginManager>().setWhere(LoadingScreen);
}

void LoadingModule::doLoadCommon() {
    auto& loading = the<LoadingManager>();
    const LoadingManager::BackImages& cfg = loading.getBackImageCfg();
    // Places count from 1, and 0 means no choice: 1 gives the first entry, 0 an empty string.
    auto pick = [](const std::vector<std::string>& list, int place) {
        return place ? list[std::size_t(place) - 1] : std::string();
    };
    _imageName = pick(cfg.images, loading.getRandomBackImage());
    if (!_imageName.empty()) {
        std::string shown = _imageName;
        // A picture that still has to be fetched is replaced by the default one until
        // onRequestComplete puts it in.
        if (the<LoaderManager>().isNeedUpdate(_imageName)) {
            the<TextureManager>().requestSkin(_imageName, {this, &LoadingModule::onRequestComplete});
            shown = DefaultImage;
        }
        _background = _root->add<Sprite>(shown)->touchable(true);
        coverScreen(_background.get());
        pushTextureKey(shown);
    }
    std::vector<int> places = loading.getRandomActiveImage();
    // The highest number takes the first, lowest place on the screen, so the arrangement does not
    // depend on the order in which the numbers were drawn.
    std::ranges::sort(places, std::greater());
    // Stops at the three places there are, even if more pictures were drawn.
    for (std::size_t i = 0; i < places.size() && i < std::size(DecorationPlaces); ++i) {
        _root->add<Sprite>(cfg.activeImages[std::size_t(places[i]) - 1])->pos(DecorationPlaces[i]);
        pushTextureKey(cfg.activeImages[std::size_t(places[i]) - 1]);
    }
    _foot = _root->add<Node>()->pos(0, -the<Scene>().size().height / 2)->pin(.5f, 0)->z(2);
    _foot->add<Label>(pick(cfg.tips, loading.getRandomTip()), 16.f, Color{203, 219, 235, 255})
        ->anchor(.5f, .5f)
        ->pos(0, 13);
}

void LoadingModule::onRequestComplete(const std::string& imageName, const Ref<Picture>& texture) {
    // Ignores an answer for another picture, and one that comes after doUnLoad has let the
    // background go.
    if (imageName != _imageName || !_background) return;
    pushTextureKey(imageName);
    _background->picture(texture);
    // The new picture may have another size than the default one, so the scale is worked out
    // again.
    coverScreen(_background.get());
}

void LoadingModule::doLoadProgress() {
    _movieNode = _foot->add<Node>()->pos(-430, 50)->z(3);
    _movie = ZelkUtil::playMovie({.movieName = Runner, .parent = _movieNode.get(), .loopTime = -1});
    _progressText = _foot->add<Label>("", 20.f)->outline({26, 26, 26, 255})->anchor(.5f, .5f)->pos(0, 66)->z(2);
    // Repeats every three seconds until endProgress removes it.
    the<SchedulerCaller>().addCaller(StillTimer, {this, &LoadingModule::onStill}, 0, StillInterval);
    _loadingUI = new LoadingUI;
    _loadingUI->startLoading(
        _foot.get(), {this, &LoadingModule::onLoading}, Step,
        {"image/loading_di2.png", "image/Loading_jindutiao.png", {BarWidth, 26}, {BarWidth - 16, 14}, {0, 39}, false});
}

void LoadingModule::onLoading(float percent) {
    // Each report from the bar counts as movement and starts onStill's count afresh.
    _still = 0;
    // The runner goes from -395 at 0 over 0 at 50 to 395 at 100, and stays there for values above.
    if (percent <= DoneAt) _movieNode->x(RunnerWay * (percent / DoneAt - .5f));
    _progressText->text(L("loading_zhengzaijiazai") + std::to_string(int(std::min(percent, DoneAt))) + "%");
    auto& modules = the<ModuleManager>();
    // The marks are compared exactly, so the bar has to stop on each goal that showProgress gets.
    // A goal that skipped a mark would leave out its stage.
    if (percent == 0) {
        for (std::string_view picture : LoginPictures) the<PictureCache>().drop(picture);
        _loadingUI->showProgress(RequestsAt, true);
    } else if (percent == RequestsAt) {
        the<LoadingManager>().startRequestData({this, &LoadingModule::updataNetProgress});
    } else if (percent == WorldAt) {
        // From here the WORLD_LOADING events move the bar on, up to MainAt.
        modules.open("World");
    } else if (percent == MainAt) {
        _loadingUI->showProgress(DoneAt, true);
        modules.open("Main");
    } else if (percent == DoneAt) {
        // Only asks for the end. The scene is entered on a later call, with a value above 100.
        _loadingUI->endLoading(EndDelay);
    } else if (percent > DoneAt) {
        modules.open("SceneEnterEffect");
        request(CGEndLoadReq{});
        closeSelf();
    }
}

void LoadingModule::updataNetProgress(int index, int count) {
    // Spreads the answers between 10 and 90: 3 of 8 give 10 + 80 * 3 / 8 = 40. The last one gives
    // exactly 90, which opens the world. The max keeps a count of 0 from dividing by zero.
    _loadingUI->showProgress(std::floor(RequestsAt + (WorldAt - RequestsAt) * float(index) / float(std::max(1, count))),
                             true);
    // The login lock is released only when the last answer is in.
    if (index >= count) the<LoginManager>().loginUnlock();
}

void LoadingModule::onWorldLoadingUIHandler(int percent) {
    // Half a world puts the goal at 90 + 9 * 0.5 = 94.5, and a whole one at exactly MainAt. The
    // cap at 100 keeps the world from pushing the bar past that mark, and once the bar is full,
    // reports are ignored.
    if (_loadingUI && _loadingUI->getPercent() < DoneAt)
        _loadingUI->showProgress(WorldAt + (MainAt - WorldAt) * float(std::min(percent, 100)) / 100, true);
}

// An answer that is lost would keep the player here for good.
void LoadingModule::onStill() {
    float percent = _loadingUI->getPercent();
    // The count passes 10 on the eleventh call without movement, after about 33 seconds. It then
    // starts again, so the message returns if nothing changes.
    if (++_still > MostStill) {
        _still = 0;
        the<ModuleManager>().open(NetErrorData{.type = "showNetErrorTips"});
    } else if (percent < WorldAt) {
        // Below WorldAt the bar is waiting for answers to the start-up requests.
        the<LoadingManager>().requestMissing();
    } else if (percent < MainAt && !the<WorldManager>().getHero()) {
        // Without a hero the world has not been entered yet, so the entry is asked for again with
        // the scene that the role is in.
        the<WorldManager>().enterWorld({.worldId = the<RoleManager>().getSceneId()});
    }
}

// May run twice, from doUnLoad and again from dispose. The pointers are cleared so that the second
// run disposes nothing again.
void LoadingModule::endProgress() {
    the<SchedulerCaller>().removeCaller(StillTimer);
    // The manager is shared and holds a callback into this module, which must not be called once
    // the bar is gone.
    the<LoadingManager>().removeCallback();
    if (_movie) _movie->dispose();
    if (_loadingUI) _loadingUI->dispose();
    _movie = nullptr, _loadingUI = nullptr;
}

void LoadingModule::doUnLoad(const Data& loadData) {
    endProgress();
    // onResized and onRequestComplete take the empty pointer as the sign to do nothing.
    _background = nullptr;
    UIModule::doUnLoad(loadData);
}

void LoadingModule::dispose() {
    endProgress();
    UIModule::dispose();
}

} // namespace zk
