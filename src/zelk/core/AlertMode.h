#pragma once

namespace zk {

// How a question was answered. The values are bits.
enum class AlertMode {
    YES = 1,
    NO = 2,
    YES_NO = 3, // asks for one of the two
    OK = 4,     // the only button of a box
    CANCEL = 8, // closed without an answer
};

} // namespace zk
