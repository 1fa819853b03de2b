#pragma once
#include "engine/Movie.h"
#include "engine/RichText.h"

namespace zk {

class Label;

// The window of the two screens about offline time: titles, a path to more of it, and an hourglass with the time left.
class HourglassPanel : public NodeOf<HourglassPanel> {
public:
    HourglassPanel(std::string_view title1, std::string_view title2, Callback<void()> close);
    ~HourglassPanel() override;

    void setTime(std::string_view text) const;
    void setSand(std::int64_t seconds, float time = 0);   // 1200 minutes fill it
    RichText* addPath(const std::string& text, Point at); // its links lead on
    static float sandHeight(std::int64_t seconds);

private:
    Ref<Label> _time;
    Ref<Node> _sand;
    Ref<MoviePlayer> _movie;
};

} // namespace zk
