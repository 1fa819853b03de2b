#pragma once
#include "engine/ProgressBar.h"

namespace zk {

// A slanted bar of life with a glint where it ends.
class GlintBar : public NodeOf<GlintBar> {
public:
    explicit GlintBar(std::string_view picture, std::string_view glint);
    GlintBar* show(std::int64_t value, std::int64_t most); // begun percents count whole

private:
    Ref<ProgressBar> _bar;
    Ref<Sprite> _glint;
};

int beganPercent(std::int64_t value, std::int64_t most); // 0 to 100; full of nothing is empty

} // namespace zk
