#pragma once
#include "engine/Movie.h"
#include "engine/RichText.h"
#include "module/common/Hourglass.h"

namespace zk {

class Label;

// The window of the two screens about offline time: titles, a path to more of it, and an hourglass with the time left.
class HourglassPanel : public NodeOf<HourglassPanel> {
public:
    HourglassPanel(std::string_view title1, std::string_view title2, Callback<void()> close);
    ~HourglassPanel() override;

    void setTime(std::string_view text) const;
    void setSand(std::int64_t seconds, float time = 0) { _glass->show(seconds, time); }
    RichText* addPath(const std::string& text, Point at); // its links lead on

private:
    Ref<Label> _time;
    Ref<Hourglass> _glass;
    Ref<MoviePlayer> _movie;
};

} // namespace zk
