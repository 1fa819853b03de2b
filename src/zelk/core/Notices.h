/*
 * Wraps texts, questions and screen openings into events, so the core can reach the player without
 * knowing which listener shows them. The answer to a question comes back through the callback
 * inside its event.
 */
#pragma once
#include "core/AlertMode.h"
#include "core/EventManager.h"
#include "core/Language.h"
#include "events/Notice.h"

namespace zk {

// How the services of the core speak to the player.
inline void tellPlayer(std::string text) { the<EventManager>().dispatchEvent(EventName::TELL_PLAYER, text); }
template <class... Args> void tellKey(std::string_view textKey, const Args&... args) {
    tellPlayer(L(textKey, args...));
}
inline void askPlayer(std::string_view alertType, std::string content, Callback<void(AlertMode)> answer) {
    the<EventManager>().dispatchEvent(EventName::ASK_PLAYER,
                                      AskPlayerEvent{std::string(alertType), std::move(content), std::move(answer)});
}
inline void openScreen(std::string_view key, Data loadData = {}) {
    the<EventManager>().dispatchEvent(EventName::OPEN_SCREEN, OpenScreenEvent{std::string(key), std::move(loadData)});
}
// Chosen for a type that has a key: the key names the screen, and the object itself travels along
// as its load data.
template <class LoadData>
requires requires { LoadData::key; }
void openScreen(LoadData loadData) { openScreen(LoadData::key, Data(std::move(loadData))); }

} // namespace zk
