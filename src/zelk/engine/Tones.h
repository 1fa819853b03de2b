#pragma once
#include <cstdint>
#include <vector>

namespace zk::Tones {

// A short sound from the table "sound/tones.tsv", in samples for both ears; none for an id that it lacks.
std::vector<std::int16_t> render(int id, int samplesASecond);

} // namespace zk::Tones
