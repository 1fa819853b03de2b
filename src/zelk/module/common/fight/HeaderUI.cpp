/*
 * Puts a target's portrait together from nodes kept under names, so that any call can find out
 * whether its piece is already there. The show methods build or remove a piece, while most setters
 * build theirs on first use and afterwards change only its picture, text or scale. Each returns
 * the header itself, which is what allows the chain. A boss's life is a stack of bars named by
 * their layer, and the header remembers the highest one in order to clear those above when life
 * falls.
 */
#include "module/common/fight/HeaderUI.h"

#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

#include <cmath>

namespace zk {
namespace {

// Not those of the layered bar: here the first layer is orange.
constexpr std::string_view BossLayers[] = {
    "#main2plist/zhujiemian_bosshongtiao.png", "#main2plist/zhujiemian_bosschengtiao.png",
    "#main2plist/zhujiemian_bosshuangtiao.png", "#main2plist/zhujiemian_bosszitiao.png"};
constexpr float BuffSide = 30, BuffGap = 5;
constexpr std::string_view Portrait = "#main2plist/zhujiemian_guaiwutouxiang.png";

} // namespace

// Only adds: buffs missing from the argument keep their icons until delBuffIcon takes them away,
// and an id already shown keeps its first picture.
HeaderBuffList* HeaderBuffList::updateBuff(const std::vector<Buff>& buffs) {
    // Made before anything else, because layOut uses it without checking that it exists.
    if (!getNd("BuffBg")) addNd("BuffBg", add<Sprite9>("#main2plist/zhujiemian_chouhenmubiaodi.png")->anchor(0, 1));
    for (const Buff& buff : buffs) {
        Ref<Node>& icon = _icons[buff.buffId];
        if (!icon) icon = add<Sprite>(buff.icon)->size(BuffSide, BuffSide);
    }
    layOut();
    return this;
}

void HeaderBuffList::layOut() {
    // Middle of the first icon, 20 from the left, with the next at 55. After two icons x is 90,
    // and taking off half an icon leaves a ground 75 wide: two icons and three gaps. They stand in
    // the order of their ids, and without icons the ground is hidden.
    float x = BuffSide / 2 + BuffGap;
    for (auto& [id, icon] : _icons) icon->pos(x, -BuffSide / 2 - BuffGap), x += BuffSide + BuffGap;
    getNd("BuffBg")->size(x - BuffSide / 2, BuffSide + 2 * BuffGap)->visible(!_icons.empty());
}

HeaderBuffList* HeaderBuffList::delBuffIcon(int buffId) {
    auto found = _icons.find(buffId);
    // An unknown id ends here, which also covers a call before the first updateBuff, when layOut
    // would find no ground.
    if (found == _icons.end()) return this;
    found->second->remove();
    _icons.erase(found);
    layOut();
    return this;
}

// Builds a piece when it is to show and is not there, and takes it away when it is not.
template <class Make> HeaderUI* HeaderUI::piece(std::string_view name, bool to, Make make) {
    bool has = getNd(name) != nullptr;
    // The maker runs only when the piece is absent, so asking twice for the same state neither
    // builds a second one nor resets the first.
    if (to && !has) addNd(name, make());
    else if (!to && has) delNd(name, true);
    return this;
}

HeaderUI* HeaderUI::button(std::string_view name, bool to, std::string_view picture, Point at,
                           std::string_view handler) {
    return piece(name, to, [&] {
        auto* made = add<Button>(picture)->grows()->pos(at);
        // The call for the handler's name is obtained once, when the button is made, and kept with
        // the tap.
        made->onTap({this, [call = callHd(handler)] { call(); }});
        return made;
    });
}

// Anchored at its left end, so that scaling shortens it from the right. Picture, place and z count
// only in the call that creates it; later ones change the rate alone.
HeaderUI* HeaderUI::bar(std::string_view name, std::string_view picture, Point at, float rate, int z) {
    if (!getNd(name)) addNd(name, add<Sprite>(picture)->anchor(0, .5f)->pos(at)->z(z));
    getNd(name)->scaleX(rate);
    return this;
}

// As with the bars, size, place and anchor are fixed by the first call and later ones change only
// the words.
HeaderUI* HeaderUI::text(std::string_view name, std::string_view shown, float fontSize, Point at, Point anchored) {
    if (!getNd(name))
        addNd(name,
              add<Label>("", fontSize)->outline({20, 30, 38, 255})->anchor(anchored.x, anchored.y)->pos(at)->z(10));
    getNd<Label>(name)->text(shown);
    return this;
}

HeaderUI* HeaderUI::showHumanBg(bool to) {
    return piece("HumanBg", to, [this] {
        // An empty node holds both pictures, so that one name is enough to remove them together.
        auto* back = add<Node>();
        back->add<Sprite>("#main2plist/zhujiemian_touxiangdixia.png")->pos(112, 0);
        back->add<Sprite>("#main2plist/zhujiemian_touxiangdishang.png");
        return back;
    });
}
HeaderUI* HeaderUI::showBossBg(bool to) {
    return piece("BossBg", to, [this] {
        auto* back = add<Node>();
        back->add<Sprite9>("#main2plist/zhujiemian_bossdi.png")->pos(160, -5);
        back->add<Sprite>(Portrait);
        return back;
    });
}
HeaderUI* HeaderUI::showMonsterBg(bool to) {
    return piece("MonsterBg", to, [this] {
        auto* back = add<Node>();
        back->add<Sprite9>("#main2plist/zhujiemian_xiaoguaidi.png")->pos(105, 0);
        back->add<Sprite>(Portrait);
        return back;
    });
}

HeaderUI* HeaderUI::showHumanIcon(std::string_view picture) {
    if (!getNd("HumanIcon")) addNd("HumanIcon", add<Sprite>(picture)->z(1));
    // Needed for later calls, when the sprite exists and has to change its picture.
    getNd<Sprite>("HumanIcon")->picture(picture);
    return this;
}
HeaderUI* HeaderUI::setIcon(std::string_view picture) {
    if (!getNd("Icon")) addNd("Icon", add<Sprite>(picture));
    getNd<Sprite>("Icon")->picture(picture);
    return this;
}

HeaderUI* HeaderUI::showHumanBuffBtn(bool to) {
    return button("HumanBuffBtn", to, "#main2plist/cm_but_buff_normal.png", {84, -28}, "ShowBuff");
}
HeaderUI* HeaderUI::showBossBuffBtn(bool to) {
    // Has the same name as the button for a human target, so the two never stand side by side:
    // while one is there, showing the other changes nothing, and either call can remove it.
    return button("HumanBuffBtn", to, "#main2plist/cm_but_buff_normal.png", {70, -13}, "ShowBuff");
}
HeaderUI* HeaderUI::showPkBtn(bool to) {
    return button("PkBtn", to, "#main2plist/cm_but_heping_normal.png", {162, -28}, "ShowPk");
}
HeaderUI* HeaderUI::showCancelBtn(bool to) {
    return button("CancelBtn", to, "#main2plist/zhujiemian_jinengqiehuanbiaozhi.png", {25, -45}, "Cancel");
}
HeaderUI* HeaderUI::setHeaderName(std::string_view name) { return text("NameLb", name, 20, {40, 23}, {0, .5f}); }
HeaderUI* HeaderUI::setBossHpCount(int count) {
    return text("BossHpLb", "X" + std::to_string(count), 18, {300, 4}, {1, .5f});
}
HeaderUI* HeaderUI::setShieldLb(std::string_view shown) { return text("ShieldLb", shown, 20, {160, -27}, {0, .5f}); }

HeaderUI* HeaderUI::showSoulBar(bool to) {
    return piece("SoulBar", to, [this] {
        return add<Sprite>("#main2plist/zhujiemian_touxianghuangtiao.png")->anchor(0, .5f)->pos(48, -11);
    });
}
HeaderUI* HeaderUI::showHumanHpBar(bool to) {
    return piece("HumanHpBar", to, [this] {
        return add<Sprite>("#main2plist/zhujiemian_touxianghongtiao.png")->anchor(0, .5f)->pos(48, 2);
    });
}
// Does nothing until showSoulBar has made the bar, so that comes first in the chain. A bar taken
// away and shown again is a new one and needs its rate again; the same holds for the human life
// bar.
HeaderUI* HeaderUI::setSoulBarRate(float rate) {
    if (Node* shown = getNd("SoulBar")) shown->scaleX(rate);
    return this;
}
HeaderUI* HeaderUI::setHumanHpBarRate(float rate) {
    if (Node* shown = getNd("HumanHpBar")) shown->scaleX(rate);
    return this;
}
HeaderUI* HeaderUI::setShieldBarRate(float rate) {
    return bar("ShieldBar", "#main2plist/zhujiemian_dunxuetiao.png", {150, -44}, rate);
}
HeaderUI* HeaderUI::setMonsterBarRate(float rate) {
    return bar("MonsterBar", "#main2plist/zhujiemian_xiaoguaihongtiao.png", {32, 0}, rate);
}

// With 2.4, layer 3 is drawn at 0.4 over a full layer 2, and the count reads X3. With exactly 2,
// layer 3 has no width and the count is X2. Anything below 0 is treated as 0.
HeaderUI* HeaderUI::setBossHpRate(float layers) {
    int whole = int(std::floor(std::max(0.f, layers)));
    float part = std::max(0.f, layers) - float(whole);
    auto layer = [this](int number, float rate) {
        // The layer's number is also its z, which puts each one over those beneath.
        bar("BossHpBar" + std::to_string(number), BossLayers[number % 4], {35, 5}, rate, number);
    };
    layer(whole + 1, part);
    // One full layer is enough, as it covers whatever lies deeper.
    if (whole > 0) layer(whole, 1);
    // Falling from 3.4 to 1.2 removes layers 4 and 3.
    for (; _topLayer > whole + 1; --_topLayer)
        delNd("BossHpBar" + std::to_string(_topLayer), true); // it would cover it
    _topLayer = whole + 1;
    return setBossHpCount(part > 0 ? whole + 1 : whole);
}

HeaderUI* HeaderUI::showPowerBg(bool to) {
    return piece("PowerBg", to, [this] { return add<Sprite>("#main2plist/zhujiemian_zhanlidi.png")->pos(40, -50); });
}
// The digits are a piece apart from their ground: they appear without showPowerBg and stay when it
// is switched off.
HeaderUI* HeaderUI::setPower(std::int64_t power) {
    if (!getNd("PowerNode")) addNd("PowerNode", add<DigitText>("", NumCol::ZHANLI_RW, -4)->anchor(0, 0)->pos(10, -70));
    getNd<DigitText>("PowerNode")->set(std::to_string(power));
    return this;
}

HeaderUI* HeaderUI::showShieldBg(bool to) {
    return piece("ShieldBg", to, [this] {
        // The place is set on the common node, so the three pictures are laid out relative to it.
        auto* back = add<Node>()->pos(120, -45);
        back->add<Sprite>(Portrait);
        back->add<Sprite>("#main2plist/zhujiemian_zi_dun.png");
        back->add<Sprite>("#main2plist/zhujiemian_xiaoguaidi.png")->anchor(0, .5f)->pos(30, 1);
        return back;
    });
}

HeaderUI* HeaderUI::showBuffList(bool to) {
    // A list shown again after being switched off is a new, empty one, so its buffs have to be
    // passed in again.
    return piece("BuffList", to, [this] { return add<HeaderBuffList>(); });
}

} // namespace zk
