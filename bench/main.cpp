#include "base/Log.h"
#include <benchmark/benchmark.h>

int main(int count, char** words) {
    zk::setLogSink([](std::string_view) {});
    benchmark::Initialize(&count, words);
    benchmark::RunSpecifiedBenchmarks();
}
