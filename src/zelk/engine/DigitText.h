#pragma once
#include "engine/Node.h"

namespace zk {

// The fonts of drawn numbers. Each draws 0 to 9 and + - . % : / ( ), and a few letters that stand for small words.
enum class NumCol {
    PUTONG,
    ADDEXP,
    Battle_WHITE,
    HAOYOU,
    SHIJIAN,
    YELLOW,
    YUANBAOA,
    ZHANLI_RW,
    ZHUJIEMIANVIP,
    COPYDAOJISHI,
    DAOJISHI,
    FUBEN_ZI,
    GUIDENUM,
    HUIXINYIJI,
    HUIXUE,
    LIANJI,
    PUTONGGONGJI,
    PVPTOWER,
    QICHOU,
    TASKOPENSYS,
    TEAMS,
    TEQUAN,
    TIPS,
    VIP,
    XIANYUANNUM,
    XINSHOUYINDAO,
    ZHANDOULIDI,
    ZHANLI,
    ZHANLI_SHUXING,
};

// A number or short text in the signs of a digit font, in a row from its left edge. Its size is known at once.
class DigitText : public NodeOf<DigitText> {
public:
    explicit DigitText(std::string_view text = "", NumCol font = NumCol::PUTONG, float gap = 0);

    DigitText* set(std::string_view text); // signs that the font lacks are skipped
    DigitText* set(std::string_view text, NumCol font, float gap);
    const std::string& text() const { return _text; }
    std::string shownText() const override { return _text; }

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    std::string _text;
    NumCol _font;
    float _gap;
    std::vector<Ref<Picture>> _signs;
};

} // namespace zk
