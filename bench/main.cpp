#include "Shading.h"
#include "base/Log.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>
#include <dlfcn.h>

namespace zk {
bool shades = false;
}

// What follows on this call is the graphics processor's work. A machine without one would do it on the core that is
// measured, so it is left out unless a benchmark asks for it.
extern "C" void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices) {
    static auto* const draw = reinterpret_cast<decltype(&glDrawElements)>(dlsym(RTLD_NEXT, "glDrawElements"));
    if (zk::shades) draw(mode, count, type, indices);
}

int main(int count, char** words) {
    zk::setLogSink([](std::string_view) {});
    benchmark::Initialize(&count, words);
    benchmark::RunSpecifiedBenchmarks();
}
