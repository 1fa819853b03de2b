#include "engine/DeviceStore.h"

#include "base/Log.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <optional>
#include <sqlite3.h>
#include <thread>
#include <utility>

namespace zk {
namespace {

constexpr std::chrono::seconds RetryAfter{5};

std::string usualFile() {
    if (!DeviceStore::defaultFile.empty()) return DeviceStore::defaultFile;
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    std::filesystem::path folder =
        data && *data ? std::filesystem::path(data) : std::filesystem::path(home ? home : ".") / ".local/share";
    return (folder / "zelk" / "store.db").string();
}

// Writes the beginning anew, which is the same in all stores. Pages with one empty entry each take the place of those
// that a file has lost at its end, so that the others can be read.
void mend(const std::string& file) {
    constexpr std::string_view Beginning("SQLite format 3\0\x10\0\2\2\0@  ", 24);
    constexpr std::size_t PageSize = 4096, MostPages = 10000;
    std::fstream bytes(file, std::ios::binary | std::ios::in | std::ios::out);
    bytes << Beginning;
    std::size_t pages = 0;
    bytes.seekg(28);
    for (int i = 0; i < 4; ++i) pages = pages << 8 | std::size_t(bytes.get() & 0xFF);
    std::string page(PageSize, '\0');
    page.replace(0, 10, "\x0A\0\0\0\1\x0F\xFC\0\x0F\xFC", 10);
    page.replace(PageSize - 4, 4, "\3\3\r\r");
    std::error_code fault;
    std::size_t there = std::filesystem::file_size(file, fault) / PageSize;
    if (fault || pages > MostPages) return;
    bytes.seekp(std::streamoff(there * PageSize));
    for (; there < pages; ++there) bytes << page;
}

} // namespace

// Reads come from memory. Writes go to the file on a thread of their own, so that a slow disk stops no frame.
struct DeviceStore::Inner {
    using Writes = std::map<std::string, std::optional<std::string>>; // the latest of each key; nothing removes it

    sqlite3* database = nullptr;
    std::map<std::string, std::string, std::less<>> values;
    Writes writes;
    std::mutex mutex;
    std::condition_variable changed;
    bool isNew = false, busy = false, failing = false, ends = false;
    std::thread writer;

    int run(const char* sql) const { return sqlite3_exec(database, sql, nullptr, nullptr, nullptr); }
    void tell(const std::string& what) const {
        WRITE_ERROR(what + ": " + (database ? sqlite3_errmsg(database) : "no memory"), "store");
    }

    // Refused by a full disk, it is made with the first write that finds room.
    int makeTable() const {
        return run("CREATE TABLE IF NOT EXISTS entries(key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID");
    }

    // SQLITE_DONE when all has been read.
    int readRows(const char* sql) {
        sqlite3_stmt* rows = nullptr;
        int result = sqlite3_prepare_v2(database, sql, -1, &rows, nullptr);
        if (result != SQLITE_OK) return result;
        while ((result = sqlite3_step(rows)) == SQLITE_ROW) {
            auto text = [rows](int column) {
                auto* start = reinterpret_cast<const char*>(sqlite3_column_text(rows, column));
                return std::string(start ? start : "", std::size_t(sqlite3_column_bytes(rows, column)));
            };
            values[text(0)] = text(1);
        }
        sqlite3_finalize(rows);
        return result;
    }

    // Some damage lets everything be read and nothing be written.
    bool isDamaged() const {
        sqlite3_stmt* check = nullptr;
        bool damaged = sqlite3_prepare_v2(database, "PRAGMA quick_check(1)", -1, &check, nullptr) == SQLITE_OK &&
                       sqlite3_step(check) == SQLITE_ROW &&
                       std::string_view(reinterpret_cast<const char*>(sqlite3_column_text(check, 0))) != "ok";
        sqlite3_finalize(check);
        return damaged;
    }

    int connect(const std::string& file) {
        int result = sqlite3_open(file.c_str(), &database);
        if (result != SQLITE_OK) return result;
        sqlite3_busy_timeout(database, 2000);
        run("PRAGMA journal_mode=WAL");
        run("PRAGMA synchronous=FULL"); // what is written outlives a battery that is taken out
        return result;
    }

    int read(const std::string& file) {
        int result = connect(file);
        if (result != SQLITE_OK) return result;
        int made = makeTable();
        result = readRows("SELECT key, value FROM entries");
        if (result == SQLITE_DONE && isDamaged()) return SQLITE_CORRUPT;
        return result == SQLITE_ERROR && made != SQLITE_OK ? made : result;
    }

    // Usually helping files are written beside it. There may be room for them later.
    int readWhereNothingCanBeWritten(const std::string& file) {
        std::string address = "file:";
        for (char sign : std::filesystem::absolute(file).string())
            address += sign == '%' ? "%25" : sign == '?' ? "%3f" : sign == '#' ? "%23" : std::string(1, sign);
        sqlite3_close(std::exchange(database, nullptr));
        int result = sqlite3_open_v2((address + "?immutable=1").c_str(), &database,
                                     SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, nullptr);
        if (result == SQLITE_OK) result = readRows("SELECT key, value FROM entries");
        sqlite3_close(std::exchange(database, nullptr));
        connect(file);
        return result;
    }

    // What a damaged file still holds: from both ends up to the damage.
    void readDamaged(const std::string& file) {
        mend(file);
        connect(file);
        run("PRAGMA writable_schema=ON"); // goes on where the file isn't as large as it says
        for (const char* order : {"", " DESC"})
            readRows((std::string("SELECT key, value FROM entries ORDER BY key") + order).c_str());
        sqlite3_close(std::exchange(database, nullptr));
        std::erase_if(values, [](const auto& entry) { // what lay on the pages that were replaced
            return entry.first.empty() || entry.second.find('\0') != std::string::npos;
        });
    }

    // A damaged file is set aside, and what can be read of it goes into the new one. One that can't be read for another
    // reason, such as a full disk, stays.
    void open(const std::string& file) {
        std::error_code fault;
        if (file != ":memory:") std::filesystem::create_directories(std::filesystem::path(file).parent_path(), fault);
        int result = read(file);
        constexpr int Unwritable[] = {SQLITE_CANTOPEN, SQLITE_READONLY, SQLITE_IOERR, SQLITE_FULL};
        if (std::ranges::count(Unwritable, result)) result = readWhereNothingCanBeWritten(file);
        if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR) {
            tell("the device store " + file + " is damaged and set aside");
            sqlite3_close(std::exchange(database, nullptr));
            for (const char* part : {"", "-wal", "-shm"})
                std::filesystem::rename(file + part, file + ".damaged" + part, fault);
            readDamaged(file + ".damaged");
            auto saved = std::exchange(values, {});
            result = read(file);
            for (const auto& [key, value] : saved) set(key, value);
        }
        if (result != SQLITE_DONE) tell("the device store " + file + " can't be read");
    }

    int write(const std::string& key, const std::optional<std::string>& value) const {
        const char* sql = value ? "INSERT INTO entries VALUES(?1, ?2) ON CONFLICT(key) DO UPDATE SET value = ?2"
                                : "DELETE FROM entries WHERE key = ?1";
        sqlite3_stmt* statement = nullptr;
        if (int result = sqlite3_prepare_v2(database, sql, -1, &statement, nullptr); result != SQLITE_OK) return result;
        sqlite3_bind_text(statement, 1, key.data(), int(key.size()), SQLITE_STATIC);
        if (value) sqlite3_bind_text(statement, 2, value->data(), int(value->size()), SQLITE_STATIC);
        sqlite3_step(statement);
        return sqlite3_finalize(statement);
    }

    // All of them or none.
    bool write(const Writes& entries) const {
        bool sound = run("BEGIN IMMEDIATE") == SQLITE_OK && makeTable() == SQLITE_OK;
        for (auto entry = entries.begin(); sound && entry != entries.end(); ++entry)
            sound = write(entry->first, entry->second) == SQLITE_OK;
        if (sound && run("COMMIT") == SQLITE_OK) return true;
        if (!failing) tell("the device store can't be written now");
        run("ROLLBACK");
        return false;
    }

    // What a full disk refuses is tried again later, and with the next write.
    void writeAll() {
        std::unique_lock lock(mutex);
        while (true) {
            auto isDue = [this] { return ends || isNew; };
            if (failing) changed.wait_for(lock, RetryAfter, isDue);
            else changed.wait(lock, isDue);
            isNew = false;
            if (writes.empty()) return;
            Writes now = std::exchange(writes, {});
            busy = true;
            lock.unlock();
            bool written = write(now);
            lock.lock();
            busy = false;
            failing = !written;
            if (failing) writes.merge(now); // newer ones stay
            changed.notify_all();
            if (ends && (failing || writes.empty())) return;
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
        writes.insert_or_assign(std::string(key), std::move(value));
        isNew = true;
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

bool DeviceStore::flush() {
    std::unique_lock lock(_inner->mutex);
    _inner->changed.wait(
        lock, [this] { return !_inner->busy && !_inner->isNew && (_inner->writes.empty() || _inner->failing); });
    return _inner->writes.empty();
}

std::string DeviceStore::folder() {
    std::string file = usualFile();
    return file == ":memory:" ? "" : std::filesystem::path(file).parent_path().string() + "/";
}

} // namespace zk
