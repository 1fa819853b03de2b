/*
 * Runs HTTP requests one after another on a background thread and hands the answers to whoever
 * calls update(). ask() numbers a request, keeps its callbacks in _waiting and queues the rest in
 * Inner; work() fetches it and moves it to answered; update() finds the callbacks again by the
 * number. The callbacks are never given to the worker. The mutex guards both queues, while ends is
 * atomic because isOver() reads it during a transfer, without the lock.
 */
#include "engine/Http.h"

#include <atomic>
#include <condition_variable>
#include <curl/curl.h>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

namespace zk {
namespace {

// curl gives up after 20 seconds below 100 bytes a second, and after 180 seconds in any case. A
// body of the full 16 MB fits into that only at about 93 KB a second.
constexpr long ConnectTimeout = 10, SilenceTimeout = 20, LongestAnswer = 180; // seconds
constexpr long SlowestAnswer = 100;                                           // bytes a second
constexpr long MostRedirects = 5;
constexpr std::size_t LargestBody = 16 * 1024 * 1024;

// Taking fewer bytes than came makes curl end the transfer with an error, so a body that is too
// large becomes a fault, not a cut answer.
std::size_t take(char* data, std::size_t size, std::size_t count, void* body) {
    auto& text = *static_cast<std::string*>(body);
    if (text.size() + size * count > LargestBody) return 0;
    text.append(data, size * count);
    return size * count;
}

// Cuts what it gives off the view: with 10 bytes left and room for 4 it gives 4, 4, 2 and then 0,
// which means the end.
std::size_t give(char* data, std::size_t size, std::size_t count, void* content) {
    auto& left = *static_cast<std::string_view*>(content);
    std::size_t given = left.copy(data, size * count);
    left.remove_prefix(given);
    return given;
}

// Anything but 0 makes curl abort, so a running transfer doesn't hold the thread long after the
// client has gone.
int isOver(void* ends, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return *static_cast<std::atomic<bool>*>(ends);
}

} // namespace

struct Http::Request {
    int number = 0;
    std::string url;
    std::optional<std::string> content; // to send
    std::string body{}, fault{};
};

struct Http::Inner {
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::unique_ptr<Request>> waiting;
    std::vector<std::unique_ptr<Request>> answered;
    std::atomic<bool> ends = false;
    bool started = false;

    void fetch(CURL* curl, Request& request) {
        // One handle serves all requests. The reset drops the options of the last one, such as an
        // upload, but keeps open connections.
        curl_easy_reset(curl);
        curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(curl, CURLOPT_MAXREDIRS, MostRedirects);
        // A status of 400 or above becomes a fault, so an error page never reaches done.
        curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, ConnectTimeout);
        // A slow network may take its time, a silent one may not.
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, SlowestAnswer);
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, SilenceTimeout);
        curl_easy_setopt(curl, CURLOPT_TIMEOUT, LongestAnswer);
        // Without this curl wouldn't call isOver.
        curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
        curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, isOver);
        curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &ends);
        curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, take);
        curl_easy_setopt(curl, CURLOPT_WRITEDATA, &request.body);
        // give() reads through this view during curl_easy_perform, so it and the content must live
        // until that returns.
        std::string_view left = request.content ? *request.content : std::string_view();
        if (request.content) {
            curl_easy_setopt(curl, CURLOPT_UPLOAD, 1L);
            curl_easy_setopt(curl, CURLOPT_READFUNCTION, give);
            curl_easy_setopt(curl, CURLOPT_READDATA, &left);
            curl_easy_setopt(curl, CURLOPT_INFILESIZE_LARGE, curl_off_t(left.size()));
        }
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
            // The lock is open while fetching, or ask() and update() would wait for the network.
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
    // Doesn't wait for the thread, which holds its own share of Inner. Requests still queued are
    // dropped and no callback is called.
    std::lock_guard lock(_inner->mutex);
    _inner->ends = true;
    _inner->changed.notify_all();
}

void Http::get(const std::string& url, Answer done, Answer failed) {
    ask(std::make_unique<Request>(Request{.url = url, .content = {}}), {std::move(done), std::move(failed)});
}

void Http::put(const std::string& url, std::string content, Answer done, Answer failed) {
    ask(std::make_unique<Request>(Request{.url = url, .content = std::move(content)}),
        {std::move(done), std::move(failed)});
}

void Http::ask(std::unique_ptr<Request> request, Waiting waiting) {
    request->number = ++_last;
    _waiting.emplace(_last, std::move(waiting));
    std::lock_guard lock(_inner->mutex);
    _inner->waiting.push_back(std::move(request));
    // The thread starts with the first request; later ones only wake it.
    if (!std::exchange(_inner->started, true)) std::thread([inner = _inner] { inner->work(); }).detach();
    _inner->changed.notify_all();
}

void Http::update() {
    if (_waiting.empty()) return;
    std::vector<std::unique_ptr<Request>> answered;
    {
        // Swapping keeps the lock short and leaves it open for the callbacks, which may ask again
        // and would otherwise lock the same mutex twice.
        std::lock_guard lock(_inner->mutex);
        answered.swap(_inner->answered);
    }
    for (auto& request : answered) {
        Waiting told = std::move(_waiting.extract(request->number).mapped());
        if (request->fault.empty()) told.done(request->body);
        else told.failed(request->fault);
    }
}

std::string Http::escape(std::string_view text) {
    char* escaped = curl_easy_escape(nullptr, text.data(), int(text.size()));
    std::string result = escaped ? escaped : "";
    curl_free(escaped);
    return result;
}

} // namespace zk
