#pragma once
#include "module/modules/CopyModule/ui/CopyInfoUI.h"

namespace zk {

class CopyFlyingStar;

// Base of the panels of copies that are won against the clock: the wave, what to do, and a badge that counts down until
// the player loses the next star.
class StarCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene) override;
    void onSecondUpdate(std::int64_t now, std::optional<int> leftTime) override;
    void dispose() override;

protected:
    struct Style {
        std::string_view label{}; // before the waves
        bool tellsLeft = false;   // those that are left, not the present one
        float badgeY = 96;
    };
    explicit StarCopyUI(const Style& style) : _style(style) {}
    void initUI() final;
    void registerAll(bool isRegister) override;
    virtual void addTexts(); // what stands beside the badge
    virtual void showState(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene);

private:
    void readStars(const CopyConfig& copy);
    int getStar() const;
    double getLeftTime() const; // seconds until the next star is lost
    void updateStarNodeText(int star);
    void onCopyResultNotify(const GCCopyResultNotify& result);

    Style _style;
    RichText *_wave = nullptr, *_desc = nullptr;
    bool _isDescribed = false;
    CopyFlyingStar* _badge = nullptr;
    int _star = 0;                    // that the badge shows
    std::optional<int> _time;         // seconds that the copy still lasts
    std::vector<int> _score;          // milliseconds: the whole time, then what each star takes
    std::vector<std::string> _awards; // what the badge says by stars
};

} // namespace zk
