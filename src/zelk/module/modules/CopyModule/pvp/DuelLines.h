/*
 * Turns a duel's result into rich text: the present place or score in a colour of its own, then
 * how far it has moved. Both go through one builder and differ in their numbers and language keys.
 */
#pragma once
#include "core/Language.h"
#include "engine/RichText.h"
#include "protocol/Duel.h"

#include <cstdlib>

// What a duel has changed, as rich text.
namespace zk::DuelLines {

struct Look {
    const char *value, *text; // marks of their colours
};

inline std::string line(std::string_view word, int value, int change, std::string_view more, std::string_view less,
                        const Look& look) {
    std::string text = L(word) + look.value + std::to_string(value) + look.text;
    // A change of 0 has its own wording; 3 takes more and -3 takes less, both with the amount 3.
    // Widening to 64 bits first lets even the lowest int lose its sign without overflow.
    return text +
           (change == 0 ? L("pvp_result_wubianhua") : L(change > 0 ? more : less, std::abs(std::int64_t(change))));
}
inline std::string place(const GCPVPResultNotify& result, const Look& look) {
    return line("pvp_result_nindepaiming", result.rank, result.changeRank, "pvp_result_shangshenjiwei",
                "pvp_result_xiajiangjiwei", look);
}
inline std::string score(const GCPVPResultNotify& result, const Look& look) {
    return line("pvp_result_nindejifen", result.score, result.changeScore, "pvp_result_zengjiajifen",
                "pvp_result_jianshaojifen", look);
}

} // namespace zk::DuelLines
