#include "base/Log.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

// What follows on this call is the graphics processor's work. A machine without one would do it on the core that is
// measured.
extern "C" void glDrawElements(GLenum, GLsizei, GLenum, const void*) {}

int main(int count, char** words) {
    zk::setLogSink([](std::string_view) {});
    benchmark::Initialize(&count, words);
    benchmark::RunSpecifiedBenchmarks();
}
