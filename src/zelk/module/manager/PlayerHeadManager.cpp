/*
 * Keeps the player's frames and handles portrait photos, both his own and those of others. A new
 * photo goes from the album through onPicked, which writes a small copy and opens the upload
 * screen, then through upload and onUploaded, which asks the server to use it. In the other
 * direction getPhoto looks in the picture cache, then on the device, then asks TextureManager, and
 * an event tells when the picture can be asked for again. _wanted and _uploading keep the clean-up
 * of the folder from deleting a photo still in use.
 */
#include "module/manager/PlayerHeadManager.h"

#include "base/Resources.h"
#include "core/LoadingManager.h"
#include "core/Tables.h"
#include "device/SysUtils.h"
#include "device/TextureManager.h"
#include "engine/Background.h"
#include "engine/DeviceStore.h"
#include "events/Role.h"
#include "loaddata/Setting.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "state/player/RoleManager.h"
#include "tables/Head.h"

#include <algorithm>
#include <filesystem>

namespace zk {

ZK_MANAGER(PlayerHeadManager)
ZK_STARTUP(CGHeadDataReq, GCHeadDataRsp)

namespace {

constexpr int PhotoSide = 512; // pixels
constexpr double Pause = 10;   // seconds between two changes of the portrait

// Ids and names come from the server and become parts of paths.
bool isName(std::string_view name) {
    // A name such as "../x" fails on its dots and slash. The unsigned type matters, as isalnum is
    // undefined for negative values.
    return !name.empty() && std::ranges::all_of(name, [](unsigned char sign) {
        return sign < 0x80 && (std::isalnum(sign) || sign == '_' || sign == '-');
    });
}

} // namespace

void PlayerHeadManager::registerAll(bool isRegister) {
    registerCmd(&PlayerHeadManager::onGCHeadDataRsp, isRegister);
    addEvent(EventName::UPDATA_PLAYER_HEADER, &PlayerHeadManager::onHeader, isRegister);
}

void PlayerHeadManager::clear() {
    _heads.clear();
    // Reset rather than set to "", because an empty name is itself a wish: the career's portrait.
    _wanted.reset();
    _uploading.clear();
    _asked.clear();
    _changedAt = -1;
}

// ---- frames

const HeadRecord* PlayerHeadManager::getHeadData(int frame) const {
    auto found = _heads.find(frame);
    return found == _heads.end() ? nullptr : &found->second;
}

const HeadConfig* PlayerHeadManager::getHeadCfg(int frame) const { return require<HeadConfig>().find(frame); }
void PlayerHeadManager::reqModifyUseHeadData(int frame) { request(CGModifyUseHeadReq{frame}); }

// ---- photos

bool PlayerHeadManager::checkCanChange() const {
    // A negative time means that nothing has been changed yet. After a change at second 100 the
    // next one is allowed from second 110.
    if (_changedAt < 0 || the<Clock>().running() >= _changedAt + Pause) return true;
    the<TipsWordManager>().showKey("head_change_too_fast");
    return false;
}

void PlayerHeadManager::reqModifyHeadNameData(const std::string& photo) {
    // The pause counts from the request, whatever the server answers.
    _changedAt = the<Clock>().running();
    _wanted = photo;
    request(CGModifyHeadNameReq{photo});
}

void PlayerHeadManager::onHeader(const PlayerHeaderEvent& changed) {
    if (changed.playerId == the<RoleManager>().getPlayerId()) _wanted.reset();
}

// The name tells the service whose photo it is: its folder is the player's. He need not wait for the end of it.
void PlayerHeadManager::upload(const std::string& file) {
    _uploading = file;
    std::filesystem::path path(file);
    // The player is remembered with the file, so a result that arrives after another one has
    // entered is dropped instead of changing the wrong portrait.
    auto onEnd = [this, file, player = the<RoleManager>().getPlayerId()](const std::string& result) {
        if (player == the<RoleManager>().getPlayerId()) onUploaded(file, result);
    };
    // The file photos/77/123.jpg is sent as 77_123.jpg, the same name that getPhoto later looks
    // for under head/.
    the<SysUtils>().upload({this, onEnd}, file,
                           path.parent_path().filename().string() + "_" + path.filename().string());
}

void PlayerHeadManager::onUploaded(const std::string& file, const std::string& result) {
    // A newer upload may have replaced this one, and its mark must stay.
    if (_uploading == file) _uploading.clear();
    // The stem, 123 for 123.jpg, becomes the photo's name. The request sets _wanted, so it has to
    // come before the clean-up below, which would otherwise spare the old portrait instead of the
    // new one.
    if (result == "SUCCESS") reqModifyHeadNameData(std::filesystem::path(file).stem().string());
    else the<TipsWordManager>().showWord(result);
    // While the upload screen is open its photo may not have been sent yet, so the folder is left
    // alone.
    if (!the<ModuleManager>().isOpen(UploadPhotoData::key)) keepOnlyPortrait();
}

void PlayerHeadManager::keepOnlyPortrait() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    std::string folder = getSaveDir(the<RoleManager>().getPlayerId());
    if (folder.empty() || !_uploading.empty()) return; // that one may become his portrait
    // The photo asked for last goes before the one in the player's record, which may still name
    // the old portrait.
    the<SysUtils>().deleteAllFilesExceptFile(folder, (_wanted ? *_wanted : human ? human->getHeadName() : "") + ".jpg");
}

void PlayerHeadManager::changeSelfPhoto() {
    if (checkCanChange()) the<SysUtils>().pickPhoto({this, &PlayerHeadManager::onPicked});
}

// The player's folder gets a small copy, which is his portrait once it has been sent.
void PlayerHeadManager::onPicked(const std::string& file) {
    std::string folder = getSaveDir(the<RoleManager>().getPlayerId());
    if (file.empty() || folder.empty()) return the<TipsWordManager>().showKey("head_album_empty");
    // The time in milliseconds gives each copy a name of its own, which also passes isName later.
    std::string copy = folder + std::to_string(the<Clock>().milliseconds()) + ".jpg";
    // Shared by the work and the callback, since both run after this method has returned.
    auto isMade = std::make_shared<bool>(false);
    auto make = [file, folder, copy, isMade] {
        std::error_code fault;
        // With an error code the call reports a failure there instead of throwing.
        std::filesystem::create_directories(folder, fault);
        *isMade = writeJpeg(readPictureFile(readFile(file).value_or(""), PhotoSide), copy);
    };
    the<Background>().run(make, {this, [copy, isMade] {
                                     if (*isMade) the<ModuleManager>().open(UploadPhotoData{copy});
                                     else the<TipsWordManager>().showKey("head_album_empty");
                                 }});
}

std::string PlayerHeadManager::getSaveDir(const PlayerId& playerId) const {
    std::string store = DeviceStore::folder();
    return store.empty() || !isName(playerId) ? "" : store + "photos/" + playerId + "/";
}

std::string PlayerHeadManager::getPhoto(const PlayerId& playerId, const std::string& photo) {
    if (!isName(playerId) || !isName(photo)) return "";
    std::string picture = "head/" + playerId + "_" + photo + ".jpg";
    auto& cache = the<PictureCache>();
    if (cache.exists(picture) || cache.find(picture)) return picture;
    // A picture already on its way isn't fetched twice. The event at its end serves everybody who
    // has asked meanwhile.
    if (!_asked.insert(picture).second) return "";
    // His own photos lie on the device. One from long ago may be as large as the camera made it.
    auto pixels = std::make_shared<Pixels>();
    std::string own = getSaveDir(playerId) + photo + ".jpg";
    the<Background>().run([own, pixels] { *pixels = readPictureFile(readFile(own).value_or(""), PhotoSide); },
                          {this, [this, playerId, picture, pixels] {
                               // Pixels that the cache doesn't take, as when the device has no
                               // such file, lead to a request for the picture by its name.
                               if (the<PictureCache>().add(picture, std::move(*pixels))) onPhoto(playerId, picture);
                               else
                                   the<TextureManager>().requestSkin(
                                       picture, {this, [this, playerId, picture] { onPhoto(playerId, picture); }});
                           }});
    return "";
}

void PlayerHeadManager::onPhoto(const PlayerId& playerId, const std::string& picture) {
    _asked.erase(picture); // it may be dropped again
    the<EventManager>().dispatchEvent(EventName::UPDATA_PLAYER_HEADER, PlayerHeaderEvent{playerId});
}

const std::string& PlayerHeadManager::showPhoto(const std::string& file) const {
    auto& cache = the<PictureCache>();
    // The path serves as the picture's name, so the file is read just when the cache lacks it. The
    // result is the caller's own string, which must outlive the use of the reference.
    if (!cache.find(file)) cache.add(file, readFile(file).value_or(""));
    return file;
}

} // namespace zk
