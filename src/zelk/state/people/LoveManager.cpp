#include "state/people/LoveManager.h"

#include "core/Tables.h"

namespace zk {

std::vector<MarryConfig*> LoveManager::getMarryConfig() const {
    std::vector<MarryConfig*> rings;
    for (auto& [key, row] : require<MarryConfig>()) rings.push_back(&row);
    return rings;
}

} // namespace zk
