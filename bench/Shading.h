#pragma once
namespace zk {

extern bool shades; // frames are drawn to the end, also where the processor has to do it

} // namespace zk
