#include "engine/Http.h"

#include <condition_variable>
#include <curl/curl.h>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace zk {
namespace {

constexpr long ConnectTimeout = 10, Timeout = 60; // seconds
constexpr std::size_t LargestBody = 64 * 1024 * 1024;

std::size_t take(char* data, std::size_t size, std::size_t count, void* body) {
    auto& text = *static_cast<std::string*>(body);
    if (text.size() + size * count > LargestBody) return 0;
    text.append(data, size * count);
    return size * count;
}

} // namespace

struct Http::Inner {
    struct Request {
        std::string url;
        Callback<void(const std::string&)> done, failed;
        std::string body, fault;
    };
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::unique_ptr<Request>> waiting;
    std::vector<std::unique_ptr<Request>> answered;
    int open = 0;
    bool ends = false, started = false;

    static void fetch(CURL* curl, Request& request) {
        curl_easy_reset(curl);
        curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, ConnectTimeout);
        curl_easy_setopt(curl, CURLOPT_TIMEOUT, Timeout);
        curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, take);
        curl_easy_setopt(curl, CURLOPT_WRITEDATA, &request.body);
        CURLcode result = curl_easy_perform(curl);
        if (result != CURLE_OK) request.fault = curl_easy_strerror(result);
    }

    void work() {
        CURL* curl = curl_easy_init();
        std::unique_lock lock(mutex);
        while (!ends) {
            if (waiting.empty()) {
                changed.wait(lock);
                continue;
            }
            std::unique_ptr<Request> request = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            fetch(curl, *request);
            lock.lock();
            answered.push_back(std::move(request));
        }
        curl_easy_cleanup(curl);
    }
};

Http::Http() : _inner(std::make_shared<Inner>()) {}

Http::~Http() {
    std::vector<std::unique_ptr<Inner::Request>> dropped; // callbacks end on this thread
    std::lock_guard lock(_inner->mutex);
    _inner->ends = true;
    for (auto& request : _inner->waiting) dropped.push_back(std::move(request));
    _inner->waiting.clear();
    dropped.insert(dropped.end(), std::make_move_iterator(_inner->answered.begin()),
                   std::make_move_iterator(_inner->answered.end()));
    _inner->answered.clear();
    _inner->changed.notify_all();
}

void Http::get(const std::string& url, Callback<void(const std::string&)> done,
               Callback<void(const std::string&)> failed) {
    auto request = std::make_unique<Inner::Request>();
    request->url = url;
    request->done = std::move(done);
    request->failed = std::move(failed);
    std::lock_guard lock(_inner->mutex);
    ++_inner->open;
    _inner->waiting.push_back(std::move(request));
    if (!std::exchange(_inner->started, true)) std::thread([inner = _inner] { inner->work(); }).detach();
    _inner->changed.notify_all();
}

bool Http::isBusy() const { return _inner->open > 0; }

void Http::update() {
    if (_inner->open == 0) return;
    std::vector<std::unique_ptr<Inner::Request>> answered;
    {
        std::lock_guard lock(_inner->mutex);
        answered.swap(_inner->answered);
    }
    for (auto& request : answered) {
        --_inner->open;
        if (request->fault.empty()) request->done(request->body);
        else request->failed(request->fault);
    }
}

} // namespace zk
