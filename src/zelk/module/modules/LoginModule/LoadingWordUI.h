#pragma once
#include "core/Processable.h"
#include "engine/Node.h"

#include <array>

namespace zk {

class ClipNode;

// Six upright lines of words that are written one after another, from right to left. Plays once.
class LoadingWordUI : public Disposable {
public:
    void startEffect(Node* parent, Callback<void()> completeFunc);
    void dispose() override;

private:
    static constexpr int Words = 6;
    void createUI(Node* parent);
    void onPlayComplete();
    std::string timer() const { return "LoadingWordUI_" + std::to_string(getGuid()); }

    Ref<Node> _container;
    std::array<Ref<ClipNode>, Words> _words;
    std::array<int, Words + 1> _delays{100, 40, 5, 30, 20, 10, 10}; // frames before each word and after the last
    int _playIndex = 0;
    float _playStep = 0;
    Callback<void()> _completeFunc;
};

} // namespace zk
