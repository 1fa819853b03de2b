#pragma once
#include "core/Processable.h"
#include "engine/Movie.h"

namespace zk {

class ProgressBar;

// A bar that is set to a percentage or slides to it, and tells each value that it shows. Once loading has ended it
// reaches 10000 a few frames later.
class LoadingUI : public Disposable {
public:
    static constexpr float End = 10000;
    struct Look {
        std::string_view background{}, bar{};
        Size backgroundSize{}, barSize{};
        Point at{};
        bool effect = false; // a glow rides on its edge
    };

    void startLoading(Node* parent, Callback<void(float percent)> progressFunc, float progressStep, const Look& look);
    void showProgress(float percent, bool slides = false);
    void endLoading(int delay = 1); // frames
    void setProgressStep(float step) { _step = step; }
    float getPercent() const { return _percent; }
    void dispose() override;

private:
    void build(Node* parent, const Look& look);
    void set(float percent);
    void onFrame();
    std::string timer() const { return "LoadingUI_" + std::to_string(getGuid()); }

    Callback<void(float)> _progressFunc;
    Ref<Node> _container;
    Ref<ProgressBar> _bar;
    Ref<MoviePlayer> _glow;
    float _percent = 0, _target = 0, _step = .1f;
    int _endDelay = 0;
    bool _isEnding = false;
};

} // namespace zk
