/*
 * Draws one place of a ranking: number or medal ground, realm, name, VIP level, gang or power, and
 * the ranked value. updateData fills in a row and remembers its rank and id; setSelect then picks
 * the ground by that rank, so it has to follow updateData whenever the row changes.
 */
#include "module/modules/RankModule/RankSellUnit.h"

#include "engine/Label.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

// Indexed by rank: 1 to 3 have grounds of their own, and index 0 serves all other places.
constexpr std::string_view Grounds[] = {"#common2plist/juezhanhuashan_di2.png", "#common2plist/tongyong_paimingb.png",
                                        "#common2plist/tongyong_paiminga.png", "#common2plist/tongyong_paimingd.png"};
constexpr float Middle = 28, RankX = 56, RealmX = 103, NameX = 197, GangX = 363, ValueX = 470;
constexpr float MostName = 130, MostGang = 130, MostValue = 120;

// Shrinks a text that is too wide and never enlarges a short one: 200 wide with 130 allowed gives
// a scale of 0.65. The inner max keeps an empty text from dividing by zero.
void fit(Label* label, std::string_view text, float most) {
    label->text(text)->scale(1);
    label->scale(std::min(1.f, most / std::max(1.f, label->width())));
}

} // namespace

RankSellUnit::RankSellUnit() {
    size(Cell);
    _ground = add<Sprite9>("#common2plist/cm_but_zhuangbeilan_normal.png", Cell, Rect{136, 30, 1, 1})->anchor(0, 0);
    _frame = add<Sprite9>("image/paihangbang_xuanzhongzhuangtai.png", Cell)->anchor(0, 0)->visible(false);
    _number = add<Label>("", 24, Palette::COLOR_NEW_5)->pos(RankX, Middle);
    _realm = add<Sprite>()->pos(RealmX, Middle);
    _name = add<Label>("", 18, Palette::COLOR_NEW_5)->pos(NameX, Middle);
    _vip = add<Node>()->anchor(0, 0);
    _gang = add<Label>("", 18, Palette::COLOR_NEW_5)->pos(GangX, Middle);
    _value = add<Label>("", 18, Palette::COLOR_NEW_5)->pos(ValueX, Middle);
}

RankSellUnit* RankSellUnit::updateData(const RankRow& row, RankType type) {
    constexpr std::string_view PowerTitle = "战斗力";
    auto& ranks = the<RankManager>();
    auto values = ranks.packRankValueList(type, row);
    _rank = row.rank;
    _rankLink = row.playerId;
    _number->text(std::to_string(_rank));
    _realm->picture(values.realm > 0 ? the<RoleManager>().getRealmImg(values.realm) : "image/cm_null.png");
    // The longer side is brought down to 40, so a picture of 80 by 50 is halved; a smaller one
    // keeps its size.
    float shrunk = std::min(1.f, 40 / std::max(1.f, std::max(_realm->width(), _realm->height())));
    _realm->scale(shrunk);
    fit(_name, values.name, MostName);
    // Placed 10 past the right end of the name as drawn, so it must follow fit. A name drawn 100
    // wide puts it at 197 + 10 + 50 = 257.
    _vip->visible(values.vipLevel > 0)->pos(NameX + 10 + _name->width() * _name->scale() / 2, 21);
    GameUtil::numToPic(_vip, "v" + std::to_string(values.vipLevel), NumCol::HAOYOU);
    const RankTypeConfig* cfg = ranks.getTypeList(type);
    // The title of the third column in the ranking's config decides whether this column shows
    // power or the gang's name.
    bool showsPower = cfg && cfg->property.size() > 2 && cfg->property[2].title == PowerTitle;
    fit(_gang, showsPower ? GameUtil::getNumShow(double(values.truePower)) : values.gangName, MostGang);
    fit(_value, getPowerStr(type, values.power), MostValue);
    return this;
}

// The value means different things by ranking: for pets and mounts it is turned into a detailed
// level, for two others it gets a unit, and otherwise it is shown as it is.
std::string RankSellUnit::getPowerStr(RankType type, std::int64_t value) {
    switch (type) {
    case RankType::petType:
    case RankType::mountType: return GrowthSystemManager::getDetailLevel(int(value));
    case RankType::runeTowerType: return std::to_string(value) + "层";
    case RankType::offlineEfficientType: return GameUtil::getNumShow(double(value)) + "/分";
    default: return std::to_string(value);
    }
}

RankSellUnit* RankSellUnit::setSelect(bool to) {
    // A rank of 0, as before the first updateData, counts as no medal and takes the common ground.
    bool hasMedal = _rank >= 1 && _rank <= 3;
    _frame->visible(to);
    _ground->picture(Grounds[hasMedal ? _rank : 0]);
    _number->visible(!hasMedal);
    return this;
}

} // namespace zk
