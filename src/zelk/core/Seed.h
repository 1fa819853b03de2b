#pragma once

namespace zk {

void seedRandom(unsigned seed); // from now on randomInt() gives what it gave after the same seed before

} // namespace zk
