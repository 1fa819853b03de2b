/*
 * Computes short sounds from a table of notes. render() reads the rows of one id, adds up their
 * notes as floats, and only at the end turns the sum into 16 bit samples, so that overlapping
 * notes are limited together and not one by one.
 */
#include "engine/Tones.h"

#include "base/Resources.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>
#include <string>

namespace zk::Tones {
namespace {

struct Note {
    float pitch = 440, start = 0, length = .1f, loudness = 1;
};

// How an instrument sounds some seconds into a note.
float sample(const std::string& instrument, const Note& note, float time, std::uint32_t& noise) {
    // The share of the note that is left falls from 1 to 0, so each instrument fades out to
    // silence at the note's end.
    float turn = time * note.pitch * 2 * std::numbers::pi_v<float>, left = 1 - time / note.length;
    if (instrument == "breath") {
        // The unsigned product wraps around, which the generator relies on. The upper 16 bits
        // become a value from -1 to just below 1.
        noise = noise * 1664525 + 1013904223;
        float rise = std::min(1.f, time * 30);
        return (float(noise >> 16) / 32768 - 1) * std::sin(turn) * rise * left * left;
    }
    // The pitch sinks while the drum fades, since the factor shrinks with what is left.
    if (instrument == "drum") return std::sin(turn * (1 + .4f * left)) * left * left;
    if (instrument == "bell")
        return (std::sin(turn) + .5f * std::sin(turn * 2.76f) * left + .25f * std::sin(turn * 5.4f) * left * left) *
               .6f * left * left;
    return (std::sin(turn) + .45f * std::sin(2 * turn) * left + .3f * std::sin(3 * turn) * left * left) * .6f * left *
           left * left;
}

} // namespace

std::vector<std::int16_t> render(int id, int samplesASecond) {
    std::istringstream table(readFile(resourcePath("sound/tones.tsv")).value_or(""));
    std::string line, instrument, text;
    std::vector<float> mixed;
    while (std::getline(table, line)) {
        std::istringstream words(line);
        int own = 0;
        // Rows with the same id are mixed together, as the search goes on after a match.
        if (!(words >> own >> instrument) || own != id) continue;
        while (words >> text) {
            Note note;
            // A note needs all four numbers; a faulty one is left out and the rest of its row
            // still sounds.
            if (std::sscanf(text.c_str(), "%f:%f:%f:%f", &note.pitch, &note.start, &note.length, &note.loudness) != 4 ||
                note.length <= 0 || note.length > 10)
                continue;
            std::size_t first = std::size_t(std::max(0.f, note.start) * float(samplesASecond)),
                        count = std::size_t(note.length * float(samplesASecond));
            // At 1000 samples a second, a note from 0.5 with length 0.1 fills 500 to 599, so the
            // mix must hold 600.
            mixed.resize(std::max(mixed.size(), first + count));
            // Each note starts from the same seed, so a sound comes out the same every time.
            std::uint32_t noise = 1;
            for (std::size_t i = 0; i < count; ++i)
                mixed[first + i] += sample(instrument, note, float(i) / float(samplesASecond), noise) * note.loudness;
        }
    }
    std::vector<std::int16_t> samples;
    for (float value : mixed)
        for (int ear = 0; ear < 2; ++ear) samples.push_back(std::int16_t(std::clamp(value * 9000, -32000.f, 32000.f)));
    return samples;
}

} // namespace zk::Tones
