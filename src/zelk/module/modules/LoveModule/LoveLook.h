#pragma once
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Movie.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"

#include <optional>

// What the pages of the love screen have in common: what is shown off stands on a dark board at the left, what it gives
// and what can be done for it on paper at the right.
namespace zk::love {

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png", Strip = "#common2plist/jiaose_wenzidi.png";
constexpr Size Stage{660, 560}, Side{384, 560}, MainButton{170, 58};
constexpr float StageX = -200, SideX = 338, ButtonX = 105, ButtonY = -230;
constexpr Color Edge{20, 30, 38, 255};
constexpr std::uint32_t PowerGlow = 0x94100035;

inline Node* addStage(Node* root) {
    auto* stage = root->add<Node>()->pos(StageX, 0);
    stage->add<Sprite9>("image/duanzao_ditu.png", Stage);
    return stage;
}
// A sheet of the right side; content is placed from its middle.
inline Node* addSheet(Node* root, float y, float height, std::string_view heading) {
    auto* sheet = root->add<Node>()->pos(SideX, y);
    sheet->add<Sprite9>(Paper, Size{Side.width, height});
    sheet->add<Label>(heading, 20, Palette::COLOR_NEW_6)->pos(0, height / 2 - 26);
    return sheet;
}
inline void addHelp(Node* stage, std::string_view title, std::string_view rule) {
    stage->add<Button>(UIUtil::HELP)
        ->pos(Stage.width / 2 - 34, Stage.height / 2 - 34)
        ->onTap({stage,
                 [title, rule] { the<ModuleManager>().openOrTell(CopyRuleData{.title = L(title), .rule = L(rule)}); }});
}

// Words of the player's own under a heading. Its button opens them for writing; what he has written is tidied up.
class OwnWords : public NodeOf<OwnWords> {
public:
    OwnWords(Size size, std::string_view heading, std::string_view button, std::string (*tidy)(std::string_view));
    OwnWords* set(std::string text);
    const std::string& text() const { return _text; }
    OwnWords* refuse(std::string_view textKey); // tells why he can't write

private:
    std::string (*_tidy)(std::string_view);
    std::string _text;
    std::string_view _refusal;
    RichText* _shown;
    EditBox* _input;
};

// By how much the lower of two levels raises what both have grown, and which level raises it further.
struct Bonus {
    double rate = 0;
    std::optional<double> nextRate{};
    int nextLevel = 0;

    template <class RateOf> static Bonus of(int level, bool isDivorced, const RateOf& rateOf) {
        constexpr int Ahead = 20;
        Bonus bonus{.rate = isDivorced ? 0 : rateOf(level).value_or(0), .nextLevel = level};
        for (int i = 0; i < Ahead; ++i) {
            bonus.nextRate = rateOf(bonus.nextLevel = addClamped(bonus.nextLevel, 1));
            if (bonus.nextRate && *bonus.nextRate != bonus.rate) break;
        }
        return bonus;
    }
    bool isBelowNext(int level) const { return nextRate && level < nextLevel; }
};
std::string percentText(double rate); // .05 gives "5"

// How far both are, and what that brings.
class BonusLines : public NodeOf<BonusLines> {
public:
    struct Texts {
        std::string_view total, next; // keys
        std::string own, other;       // captions
        std::string_view level;       // key
    };
    explicit BonusLines(Texts texts);
    void show(const Bonus& bonus, int own, int other, bool isDivorced);

private:
    Texts _texts;
    Label *_own, *_other, *_total, *_hint;
};

// What something gives, what its next level adds to that in green, and the power of it all.
class AttributeSheet : public NodeOf<AttributeSheet> {
public:
    struct Line {
        int key = 0;
        std::int64_t value = 0, more = 0;
    };
    AttributeSheet(float height, float fadeOut, float fadeIn);
    ~AttributeSheet() override;
    void show(std::vector<Line> lines, double power);

protected:
    void exiting() override;
    void entered() override;

private:
    void fill(ListRow& row);

    std::vector<Line> _lines;
    ListView* _list;
    Node* _power;
    Ref<MoviePlayer> _glow;
    float _fadeOut, _fadeIn;
};

} // namespace zk::love
