/*
 * Shows short texts as a row of pictures, one for each sign that the font has. set() asks the
 * shared DigitSigns for every sign, which finds the font's Look, turns the sign into a word and
 * draws it at its first use. set() also adds up the size, and draw() later walks the same pictures
 * with the same gap, so the two must agree on the spacing.
 */
#include "engine/DigitText.h"

#include "base/Instance.h"
#include "engine/text/WordPicture.h"

#include <algorithm>
#include <map>

namespace zk {
namespace {

struct Look {
    NumCol font;
    float size;
    LetterStyle style;
    std::string_view letters{}; // pairs of a letter and the word that it stands for, parted by blanks
};

constexpr LetterStyle White{0xffffff, 0xe6eef2, 0x16242d, 1.6f, false};
constexpr LetterStyle Gold{0xfff9d6, 0xf2b134, 0x5b2a08, 2, true};
constexpr LetterStyle Red{0xffe2c4, 0xe8402a, 0x4d0d08, 2, true};
constexpr LetterStyle Green{0xf0ffe0, 0x62d153, 0x123f17, 2, true};
constexpr LetterStyle Blue{0xf2fbff, 0x5fb8f0, 0x0f2f4d, 2, true};
constexpr LetterStyle Orange{0xffefc0, 0xff8a2b, 0x5a1c05, 2, true};
constexpr LetterStyle Purple{0xffe9ff, 0xc56bff, 0x34104d, 2, true};

// The first row also serves any font without a row of its own, so a new NumCol value needs one
// here to get its own look.
const Look Looks[] = {
    {NumCol::PUTONG, 16, White, "w万 y亿"},
    {NumCol::ADDEXP, 26, Green, "e经验"},
    {NumCol::Battle_WHITE, 22, White, "f分"},
    {NumCol::HAOYOU, 16, Gold, "vVIP"},
    {NumCol::SHIJIAN, 20, White, "d天 h时 m分 s秒"},
    {NumCol::YELLOW, 17, {0xfff6b0, 0xffd23c, 0x3a2506, 1.6f, true}, "j阶"},
    {NumCol::YUANBAOA, 22, Gold, "c充 y元"},
    {NumCol::ZHANLI_RW, 24, Gold, "L战力"},
    {NumCol::ZHUJIEMIANVIP, 18, Gold, "q?"},
    {NumCol::COPYDAOJISHI, 44, Orange},
    {NumCol::DAOJISHI, 60, Red},
    {NumCol::FUBEN_ZI, 24, Gold},
    {NumCol::GUIDENUM, 24, Gold},
    {NumCol::HUIXINYIJI, 34, Orange},
    {NumCol::HUIXUE, 28, Green},
    {NumCol::LIANJI, 40, Orange},
    {NumCol::PUTONGGONGJI, 28, White},
    {NumCol::PVPTOWER, 30, Gold},
    {NumCol::QICHOU, 24, Purple},
    {NumCol::TASKOPENSYS, 26, Gold},
    {NumCol::TEAMS, 20, White},
    {NumCol::TEQUAN, 26, Gold},
    {NumCol::TIPS, 16, {0xf4fff0, 0x8af07a, 0x12351a, 1.6f, true}},
    {NumCol::VIP, 24, Gold},
    {NumCol::XIANYUANNUM, 22, Purple},
    {NumCol::XINSHOUYINDAO, 24, Blue},
    {NumCol::ZHANDOULIDI, 30, Gold},
    {NumCol::ZHANLI, 28, Gold},
    {NumCol::ZHANLI_SHUXING, 24, Green},
};

const Look& lookOf(NumCol font) {
    for (const Look& look : Looks)
        if (look.font == font) return look;
    return Looks[0];
}

// What a sign shows, empty when the font lacks it.
std::string_view wordOf(const Look& look, const char& sign) {
    // The view points at the caller's own character, which is why the sign comes by reference; it
    // must outlive the word.
    if (std::string_view("0123456789+-.%:/()").find(sign) != std::string_view::npos) return {&sign, 1};
    for (std::size_t at = 0; at < look.letters.size();) {
        // The last pair has no blank after it, so its end is the end of the letters. For 'h' in
        // "d天 h时 m分 s秒" the first pair is passed over and the second gives "时".
        std::size_t end = std::min(look.letters.find(' ', at), look.letters.size());
        if (look.letters[at] == sign) return look.letters.substr(at + 1, end - at - 1);
        at = end + 1;
    }
    return {};
}

// Signs may share their edges, but none covers another.
float closest(NumCol font) {
    const Look& look = lookOf(font);
    // The lowest gap allowed, a negative one. Size 16 with an edge of 1.6 gives -1.6; size 60 with
    // an edge of 2 is held at the factor 2 and gives -6.
    return -1.5f * look.style.edgeWidth * std::clamp(look.size / 24, .6f, 2.f);
}

// The signs of all fonts, each drawn once.
struct DigitSigns : Object {
    std::map<std::pair<NumCol, char>, Ref<Picture>> pictures;
    Ref<Picture> get(NumCol font, char sign) {
        Ref<Picture>& picture = pictures[{font, sign}];
        if (picture) return picture;
        const Look& look = lookOf(font);
        std::string_view word = wordOf(look, sign);
        // A sign that the font lacks is kept as a picture without a texture, so it is looked up
        // once too, and set() can tell it by that.
        picture = word.empty() ? Ref<Picture>(new Picture) : drawLetters(word, look.size, look.style);
        return picture;
    }
};

} // namespace

DigitText::DigitText(std::string_view text, NumCol font, float gap) : _font(font), _gap(gap) {
    anchor(.5f, .5f);
    set(text, font, gap);
}

DigitText* DigitText::set(std::string_view text) { return set(text, _font, _gap); }

DigitText* DigitText::set(std::string_view text, NumCol font, float gap) {
    gap = std::max(gap, closest(font));
    // Without signs the work is done again, which lets the constructor's call through although it
    // has already stored the same font and gap.
    if (text == _text && font == _font && gap == _gap && !_signs.empty()) return this;
    _text = text;
    _font = font;
    _gap = gap;
    _signs.clear();
    Size whole;
    for (char sign : _text) {
        Ref<Picture> picture = the<DigitSigns>().get(font, sign);
        if (!picture->texture) continue;
        // A gap goes before every sign but the first, and skipped signs leave none. Three signs 10
        // wide with a gap of -2 make 10 + 8 + 8 = 26.
        whole.width += picture->size.width + (_signs.empty() ? 0 : gap);
        whole.height = std::max(whole.height, picture->size.height);
        _signs.push_back(picture);
    }
    size(whole);
    redraw();
    return this;
}

void DigitText::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    float x = 0;
    for (const Ref<Picture>& sign : _signs) {
        canvas.picture(*sign, place, {x, 0, sign->size.width, sign->size.height}, paint);
        x += sign->size.width + _gap;
    }
}

} // namespace zk
