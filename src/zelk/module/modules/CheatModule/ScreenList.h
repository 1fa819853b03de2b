#pragma once

namespace zk {

// All screens that the client has, to be opened by a tap; in place of the list that there was.
void showScreenList();

} // namespace zk
