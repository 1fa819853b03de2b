#pragma once
#include "base/Codec.h"

namespace zk {

struct TitlePanelData {
    int position = 1; // of the type in the list of types
    ZK_FIELDS(position)
};

} // namespace zk
