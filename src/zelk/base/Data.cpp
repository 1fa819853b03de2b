/*
 * Builds the error line for a struct of the wrong type, naming both types in readable form.
 */
#include "base/Data.h"

#include "base/Log.h"

#include <cstdlib>
#include <cxxabi.h>

namespace zk {
namespace {

std::string nameOf(const std::type_info& type) {
    // Null when the name can't be demangled, otherwise a malloc'd buffer that std::free gives
    // back.
    char* plain = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    std::string name = plain ? plain : type.name();
    std::free(plain);
    return name;
}

} // namespace

void tellOtherType(const std::type_info& given, const std::type_info& taken, std::string_view where) {
    std::string place = where.empty() ? "" : std::string(where) + ": ";
    WRITE_ERROR(place + "a " + nameOf(given) + " came where a " + nameOf(taken) + " is taken", "data");
}

} // namespace zk
