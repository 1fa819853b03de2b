#include "engine/DeviceStore.h"

#include "base/Log.h"

#include <charconv>
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <sqlite3.h>
#include <thread>

namespace zk {
namespace {

std::string usualFile() {
    if (!DeviceStore::defaultFile.empty()) return DeviceStore::defaultFile;
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    std::filesystem::path folder =
        data && *data ? std::filesystem::path(data) : std::filesystem::path(home ? home : ".") / ".local/share";
    return (folder / "zelk" / "store.db").string();
}

} // namespace

// Reads come from memory. Writes go to the file in order, on a thread of their own, so that a slow disk stops no frame.
struct DeviceStore::Inner {
    struct Write {
        std::string key;
        std::optional<std::string> value;
    };

    sqlite3* database = nullptr;
    std::map<std::string, std::string, std::less<>> values;
    std::deque<Write> writes;
    std::mutex mutex;
    std::condition_variable changed;
    bool busy = false, ends = false;
    std::thread writer;

    static int run(sqlite3* db, const char* sql) { return sqlite3_exec(db, sql, nullptr, nullptr, nullptr); }

    bool tryOpen(const std::string& file) {
        if (sqlite3_open(file.c_str(), &database) == SQLITE_OK) {
            sqlite3_busy_timeout(database, 2000);
            sqlite3_stmt* rows = nullptr;
            bool sound =
                run(database, "PRAGMA journal_mode=WAL") == SQLITE_OK &&
                run(database, "PRAGMA synchronous=NORMAL") == SQLITE_OK &&
                run(database, "CREATE TABLE IF NOT EXISTS entries(key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID") ==
                    SQLITE_OK &&
                sqlite3_prepare_v2(database, "SELECT key, value FROM entries", -1, &rows, nullptr) == SQLITE_OK;
            int step = SQLITE_DONE;
            while (sound && (step = sqlite3_step(rows)) == SQLITE_ROW) {
                auto text = [rows](int column) {
                    auto* start = reinterpret_cast<const char*>(sqlite3_column_text(rows, column));
                    return std::string(start ? start : "", std::size_t(sqlite3_column_bytes(rows, column)));
                };
                values[text(0)] = text(1);
            }
            sqlite3_finalize(rows);
            if (sound && step == SQLITE_DONE) return true;
        }
        WRITE_ERROR("the device store " + file + " can't be read: " + sqlite3_errmsg(database), "store");
        sqlite3_close(database);
        database = nullptr;
        return false;
    }

    void open(const std::string& file) {
        std::error_code fault;
        if (file != ":memory:") std::filesystem::create_directories(std::filesystem::path(file).parent_path(), fault);
        if (tryOpen(file)) return;
        std::filesystem::rename(file, file + ".damaged", fault);
        for (const char* beside : {"-wal", "-shm"}) std::filesystem::remove(file + beside, fault);
        values.clear();
        if (!tryOpen(file)) WRITE_ERROR("nothing will be kept on this device", "store");
    }

    void write(const Write& entry) {
        const char* sql = entry.value ? "INSERT INTO entries VALUES(?1, ?2) ON CONFLICT(key) DO UPDATE SET value = ?2"
                                      : "DELETE FROM entries WHERE key = ?1";
        sqlite3_stmt* statement = nullptr;
        if (sqlite3_prepare_v2(database, sql, -1, &statement, nullptr) == SQLITE_OK) {
            sqlite3_bind_text(statement, 1, entry.key.data(), int(entry.key.size()), SQLITE_STATIC);
            if (entry.value)
                sqlite3_bind_text(statement, 2, entry.value->data(), int(entry.value->size()), SQLITE_STATIC);
            if (sqlite3_step(statement) != SQLITE_DONE)
                WRITE_ERROR("\"" + entry.key + "\" can't be stored: " + sqlite3_errmsg(database), "store");
        }
        sqlite3_finalize(statement);
    }

    void writeAll() {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [this] { return ends || !writes.empty(); });
            if (writes.empty()) return;
            std::deque<Write> now;
            now.swap(writes);
            busy = true;
            lock.unlock();
            if (database) {
                run(database, "BEGIN");
                for (const Write& entry : now) write(entry);
                run(database, "COMMIT");
            }
            lock.lock();
            busy = false;
            changed.notify_all();
        }
    }

    void set(std::string_view key, std::optional<std::string> value) {
        auto found = values.find(key);
        if (value) {
            if (found != values.end() && found->second == *value) return;
            values.insert_or_assign(std::string(key), *value);
        } else {
            if (found == values.end()) return;
            values.erase(found);
        }
        std::lock_guard lock(mutex);
        if (!writer.joinable()) writer = std::thread([this] { writeAll(); });
        writes.push_back({std::string(key), std::move(value)});
        changed.notify_all();
    }
};

DeviceStore::DeviceStore() : DeviceStore(usualFile()) {}

DeviceStore::DeviceStore(const std::string& file) : _inner(std::make_unique<Inner>()) { _inner->open(file); }

DeviceStore::~DeviceStore() {
    {
        std::lock_guard lock(_inner->mutex);
        _inner->ends = true;
        _inner->changed.notify_all();
    }
    if (_inner->writer.joinable()) _inner->writer.join();
    sqlite3_close(_inner->database);
}

std::string DeviceStore::getStringForKey(std::string_view key) const {
    auto found = _inner->values.find(key);
    return found == _inner->values.end() ? std::string() : found->second;
}

std::int64_t DeviceStore::getIntegerForKey(std::string_view key) const {
    std::string text = getStringForKey(key);
    std::int64_t value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

bool DeviceStore::getBoolForKey(std::string_view key) const { return getIntegerForKey(key) != 0; }
void DeviceStore::setStringForKey(std::string_view key, std::string_view value) {
    _inner->set(key, std::string(value));
}
void DeviceStore::setIntegerForKey(std::string_view key, std::int64_t value) {
    _inner->set(key, std::to_string(value));
}
void DeviceStore::removeKey(std::string_view key) { _inner->set(key, std::nullopt); }

void DeviceStore::flush() {
    std::unique_lock lock(_inner->mutex);
    _inner->changed.wait(lock, [this] { return _inner->writes.empty() && !_inner->busy; });
}

} // namespace zk
