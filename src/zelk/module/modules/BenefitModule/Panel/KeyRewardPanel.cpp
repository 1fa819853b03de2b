/*
 * Takes a gift code from an edit box and hands it to BenefitManager. Confirming the box runs take,
 * which tidies the text, stores it and writes it back; the button then works on the stored code,
 * not on the box. The code is forgotten once it is handed over and whenever the page is hidden or
 * unloaded.
 */
#include "core/HeartBeat.h"
#include "core/Language.h"
#include "device/Platform.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/BenefitManager.h"

#include <cctype>
#include <optional>

namespace zk {
namespace {

constexpr std::size_t CodeLength = 10;
constexpr std::string_view Blanks = "     "; // before the code in its box

// Whatever else stands between them, as codes are printed.
std::string codeIn(std::string_view text) {
    // "ab-12 cd34ef" becomes "AB12CD34EF". Letters and digits after the tenth are dropped. The
    // casts are needed because std::isalnum and std::toupper are undefined for negative values,
    // which a plain char may hold.
    std::string code;
    for (char letter : text)
        if (std::isalnum(static_cast<unsigned char>(letter)) && code.size() < CodeLength)
            code += char(std::toupper(static_cast<unsigned char>(letter)));
    return code;
}

} // namespace

// Takes gift codes.
class KeyRewardPanel : public BasePage {
public:
    explicit KeyRewardPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{810, 565});
        _root->add<Sprite9>("image/duanzao_ditu.png", Size{470, 340})->pos(130, 0);
        _root->add<Sprite>("word/fuli_duihuanjianglidiban.png")->pos(130, 118);
        _root->add<Sprite>("image/hecheng_juese.png")->pos(-250, -20);
        _box = _root->add<EditBox>(Size{250, 40}, "#common2plist/tongyong_xianshikuang.png")
                   ->fontSize(20)
                   ->hint(L("fuli_qingshurujihuoma"))
                   ->onReturn({this, &KeyRewardPanel::take})
                   ->pos(130, 32);
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("activity_word_lingqu_huode"))
            ->size(170, 58)
            ->pos(130, -56)
            ->onTap({this, &KeyRewardPanel::claim});
        _note = _root->add<RichText>(L("kerreward_weixing_tips"), 18, Palette::COLOR_NEW_12)->anchor(.5f, .5f);
        _note->outline({20, 30, 38, 255})->pos(130, -124);
    }
    void hidePage() override {
        forget();
        BasePage::hidePage();
    }
    void onUnload() override { forget(); }

protected:
    void doLoad(const Data&) override { _note->visible(Platform::name() == "ios"); }

private:
    void take() {
        _code = codeIn(_box->text());
        // The blanks don't pile up when the box is confirmed again, as codeIn drops them.
        _box->setText(std::string(Blanks) + *_code);
    }
    void claim() {
        // No confirmed code and an empty one differ: confirming an empty box stores "", which gets
        // the message about the length below.
        if (!_code) return the<TipsWordManager>().showKey("fuli_qingshurujihuoma");
        if (_code->size() != CodeLength) return the<TipsWordManager>().showKey("fuli_changduerroe");
        if (the<HeartBeat>().refuses()) return; // he needn't type it again
        the<BenefitManager>().checkRewardKey(*_code);
        forget();
    }
    void forget() {
        _code.reset();
        _box->clear();
    }

    EditBox* _box;
    RichText* _note;
    std::optional<std::string> _code; // nothing before the player has confirmed one
};
ZK_PAGE(KeyRewardPanel)

} // namespace zk
