#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace zk {

// Switches of a developer. They are 0 unless the client was started otherwise, and may change while it runs.
inline int LOG_LEVEL = 0;      // above 0 infos and debug lines are written too
inline int DEBUG = 0;          // above 0 debug tips are shown
inline bool DEBUG_FPS = false; // errors are shown on the screen as well
inline bool ToCheat = false;   // a new role on a test server is raised at once
inline int LOG_MSG = 0;        // above 0 every message is written
inline std::string LOG_TYPE;   // the categories to write, parted by commas; empty for all

void WRITE_INFO(std::string_view text, std::string_view category = "");
void WRITE_DEBUG(std::string_view text, std::string_view category = "");
void WRITE_ERROR(std::string_view text, std::string_view category = "");
void print(std::string_view text);     // always written
std::vector<std::string> takeErrors(); // those written with DEBUG_FPS since the last call

// Takes all lines in place of the error stream; empty gives them back to it. Returns the former one.
using LogSink = std::function<void(std::string_view line)>;
LogSink setLogSink(LogSink sink);

} // namespace zk
