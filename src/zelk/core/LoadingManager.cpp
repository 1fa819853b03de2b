/*
 * Gathers the requests due at a login while the program's static objects are built, sends each
 * through its stored function and strikes its number off a waiting list when the answer comes. The
 * progress told is the difference between the full count and that list, so a repeat can send only
 * what is still open. Pictures and tips are drawn as places in the configured lists.
 */
#include "core/LoadingManager.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "tables/Loading.h"

#include <algorithm>

namespace zk {
namespace {

struct Request {
    std::uint32_t answer;
    void (*send)(LoadingManager&);
};
std::vector<Request>& requests() {
    // Built at first use, so a StartupEntry in another source file can register however early it
    // is constructed.
    static std::vector<Request> all;
    return all;
}

int anyOf(const std::vector<std::string>& list) { return list.empty() ? 0 : randomInt(1, int(list.size())); }

} // namespace

StartupEntry::StartupEntry(std::uint32_t answer, void (*send)(LoadingManager&)) {
    requests().push_back({answer, send});
}

const LoadingManager::BackImages& LoadingManager::getBackImageCfg() const {
    static BackImages images;
    const LoadingConfig& cfg = requireRecord<LoadingConfig>();
    images = {cfg.images, cfg.tips, cfg.activeImages};
    return images;
}

int LoadingManager::getRandomBackImage() const { return anyOf(getBackImageCfg().images); }
int LoadingManager::getRandomTip() const { return anyOf(getBackImageCfg().tips); }

std::vector<int> LoadingManager::getRandomActiveImage() const {
    std::vector<int> places(getBackImageCfg().activeImages.size());
    for (std::size_t i = 0; i < places.size(); ++i) places[i] = int(i) + 1;
    // Shuffles, so the three places kept below differ from each other.
    for (std::size_t i = 1; i < places.size(); ++i) std::swap(places[i], places[std::size_t(randomInt(0, int(i)))]);
    places.resize(std::min<std::size_t>(places.size(), 3));
    return places;
}

void LoadingManager::startRequestData(Callback<void(int, int)> progress) {
    _progress = std::move(progress);
    // The list must be full before requestMissing, which sends only what it finds there.
    _waiting.clear();
    _count = int(requests().size());
    for (const Request& request : requests()) _waiting.push_back(request.answer);
    requestMissing();
    // Without requests no answer would ever report the end.
    if (_count == 0) _progress(1, 1);
}

void LoadingManager::requestMissing() {
    for (const Request& request : requests())
        if (std::ranges::count(_waiting, request.answer)) request.send(*this);
}

void LoadingManager::answered(std::uint32_t message) {
    auto found = std::find(_waiting.begin(), _waiting.end(), message);
    // An answer that comes twice is counted once.
    if (found == _waiting.end()) return;
    _waiting.erase(found);
    _progress(_count - int(_waiting.size()), _count);
}

} // namespace zk
