#pragma once
#include "module/common/BaseUI.h"

#include <vector>

namespace zk {

// The buffs beside a target's portrait.
class HeaderBuffList : public BaseUI {
public:
    struct Buff {
        int buffId = 0;
        std::string icon{};
    };
    HeaderBuffList* updateBuff(const std::vector<Buff>& buffs);
    HeaderBuffList* delBuffIcon(int buffId);

private:
    void layOut(); // side by side
    std::map<int, Ref<Node>> _icons;
};

// The portrait of a selected target, put together from pieces that its owner switches on in a chain. Rates run from 0
// to 1; taps on its buttons run the handlers "ShowBuff", "ShowPk" and "Cancel".
class HeaderUI : public BaseUI {
public:
    HeaderUI* showHumanBg(bool to);
    HeaderUI* showBossBg(bool to);
    HeaderUI* showMonsterBg(bool to);
    HeaderUI* showHumanIcon(std::string_view picture);
    HeaderUI* setIcon(std::string_view picture);
    HeaderUI* showHumanBuffBtn(bool to);
    HeaderUI* showBossBuffBtn(bool to);
    HeaderUI* setHeaderName(std::string_view name);
    HeaderUI* showPkBtn(bool to);
    HeaderUI* showSoulBar(bool to);
    HeaderUI* setSoulBarRate(float rate);
    HeaderUI* showHumanHpBar(bool to);
    HeaderUI* setHumanHpBarRate(float rate);
    HeaderUI* setBossHpRate(float layers); // 2.4 is two full layers and a part of the third
    HeaderUI* setBossHpCount(int count);
    HeaderUI* showPowerBg(bool to);
    HeaderUI* setPower(std::int64_t power);
    HeaderUI* showShieldBg(bool to);
    HeaderUI* setShieldBarRate(float rate);
    HeaderUI* setShieldLb(std::string_view text);
    HeaderUI* showCancelBtn(bool to);
    HeaderUI* setMonsterBarRate(float rate);
    HeaderUI* showBuffList(bool to);

private:
    template <class Make> HeaderUI* piece(std::string_view name, bool to, Make make);
    HeaderUI* button(std::string_view name, bool to, std::string_view picture, Point at, std::string_view handler);
    HeaderUI* bar(std::string_view name, std::string_view picture, Point at, float rate, int z = 0);
    HeaderUI* text(std::string_view name, std::string_view shown, float fontSize, Point at, Point anchor);
    int _topLayer = 0; // the highest one drawn of a boss's life
};

} // namespace zk
