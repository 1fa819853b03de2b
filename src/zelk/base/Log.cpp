/*
 * Puts lines together and hands them to the sink, or to stderr when none is set, one at a time
 * under a lock. Infos and debug lines must first pass the level and category switches; errors and
 * print() skip them. With DEBUG_FPS errors are also kept until takeErrors() fetches them.
 */
#include "base/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace zk {
namespace {

LogSink& sink() {
    static LogSink current;
    return current;
}

bool isWanted(std::string_view category) {
    if (LOG_TYPE.empty() || category.empty()) return true;
    // The commas around both make only whole names match: net isn't found in network,ui.
    return ("," + LOG_TYPE + ",").find("," + std::string(category) + ",") != std::string::npos;
}

std::mutex oneAtATime; // downloads report their faults from their own thread
std::vector<std::string> errors;

void write(std::string_view kind, std::string_view text, std::string_view category) {
    // Held while the sink runs, so a sink must not log itself: the mutex isn't recursive.
    std::lock_guard lock(oneAtATime);
    std::string line(kind);
    if (!category.empty()) line.append(" [").append(category).append("]");
    if (!line.empty()) line += ' ';
    line += text;
    if (sink()) sink()(line);
    else std::fprintf(stderr, "%s\n", line.c_str());
}

} // namespace

void WRITE_INFO(std::string_view text, std::string_view category) {
    if (LOG_LEVEL > 0 && isWanted(category)) write("info", text, category);
}
void WRITE_DEBUG(std::string_view text, std::string_view category) {
    if (LOG_LEVEL > 0 && isWanted(category)) write("debug", text, category);
}
void WRITE_ERROR(std::string_view text, std::string_view category) {
    write("error", text, category);
    if (!DEBUG_FPS) return;
    // write() has released the lock by now; holding it across both would lock it twice.
    std::lock_guard lock(oneAtATime);
    errors.emplace_back(text);
}

void print(std::string_view text) { write("", text, ""); }

std::vector<std::string> takeErrors() {
    std::lock_guard lock(oneAtATime);
    return std::exchange(errors, {});
}

LogSink setLogSink(LogSink next) { return std::exchange(sink(), std::move(next)); }

} // namespace zk
