/*
 * Pieces of work pass through two queues under one mutex. A call to run puts a piece into
 * `waiting`, the worker thread does it and moves it to `finished`, and update calls its `done` on
 * the thread that called update.
 */
#include "engine/Background.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace zk {

bool Background::sparesFrames = false;

struct Background::Inner {
    struct Piece {
        std::function<void()> work;
        Callback<void()> done;
    };
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::unique_ptr<Piece>> waiting;
    std::vector<std::unique_ptr<Piece>> finished;
    bool ends = false;
    std::thread thread;

    void run() {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [this] { return ends || !waiting.empty(); });
            if (ends) return;
            std::unique_ptr<Piece> piece = std::move(waiting.front());
            waiting.pop_front();
            // Unlocked while the work runs, so that run and update need not wait for it.
            lock.unlock();
            piece->work();
            lock.lock();
            finished.push_back(std::move(piece)); // its callback ends on the client's thread
        }
    }
};

Background::Background() : _inner(std::make_unique<Inner>()) {}

Background::~Background() {
    {
        std::lock_guard lock(_inner->mutex);
        _inner->ends = true;
        _inner->changed.notify_all();
    }
    // Joined only after the lock is released, as the worker needs the mutex to see `ends`. Without
    // a call to run there is no thread.
    if (_inner->thread.joinable()) _inner->thread.join();
}

void Background::run(std::function<void()> work, Callback<void()> done) {
    std::lock_guard lock(_inner->mutex);
    _inner->waiting.push_back(std::make_unique<Inner::Piece>(std::move(work), std::move(done)));
    if (!_inner->thread.joinable()) _inner->thread = std::thread([inner = _inner.get()] { inner->run(); });
    _inner->changed.notify_all();
}

void Background::update() {
    std::vector<std::unique_ptr<Inner::Piece>> finished;
    {
        std::lock_guard lock(_inner->mutex);
        // Taken out under the lock but called without it: a `done` that calls run would otherwise
        // lock the mutex twice.
        finished.swap(_inner->finished);
    }
    for (const auto& piece : finished) piece->done();
}

} // namespace zk
