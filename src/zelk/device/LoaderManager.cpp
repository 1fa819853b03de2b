/*
 * Tells whether a file is already on the device and stores what was fetched. The lookup in the
 * folder and the storing both go through placeOf, whose empty result means that there is no place:
 * the lookup then finds no file and keep writes nothing.
 */
#include "device/LoaderManager.h"

#include "base/Log.h"
#include "engine/DeviceStore.h"
#include "engine/draw/Picture.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace zk {

int LoaderManager::isNeedUpdate(std::string_view file) const {
    std::error_code fault;
    bool isHere = the<PictureCache>().exists(file) || the<PictureCache>().find(file) ||
                  std::filesystem::is_regular_file(placeOf(file), fault);
    return isHere ? 0 : 1;
}

std::string LoaderManager::placeOf(std::string_view file) const {
    std::filesystem::path path(file);
    // The path is compared part by part, so "a/../b" is refused while "a..b" passes.
    bool leadsOut = path.is_absolute() || std::ranges::count(path, "..");
    std::string folder = DeviceStore::folder();
    // The folder is joined without a separator, so it has to end in one.
    return leadsOut || folder.empty() ? "" : folder + "fetched/" + path.string();
}

// Written beside its place first, so that there is never half a file.
void LoaderManager::keep(std::string_view file, std::string_view content) const {
    std::string place = placeOf(file), part = place + ".part";
    if (place.empty()) return;
    std::error_code fault;
    std::filesystem::create_directories(std::filesystem::path(place).parent_path(), fault);
    bool written =
        bool(std::ofstream(part, std::ios::binary).write(content.data(), std::streamsize(content.size())).flush());
    // rename sets fault anew, so an earlier error from create_directories doesn't count once the
    // content is written.
    if (written) std::filesystem::rename(part, place, fault);
    if (!written || fault) {
        WRITE_ERROR(std::string(file) + " can't be kept on the device", "picture");
        std::filesystem::remove(part, fault);
    }
}

} // namespace zk
