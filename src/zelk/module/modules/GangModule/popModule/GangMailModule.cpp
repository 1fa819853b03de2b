/*
 * Lets the player write a mail to the guild and sends it if some of the day's mails are left. The
 * body is typed into an invisible edit box, while a rich text in the same place shows it wrapped,
 * so each change of the box has to be passed on through showBody. Title and body are filtered when
 * typing ends. The window closes when the server confirms the mail, so a mail that gets no
 * confirmation leaves the text in place.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"

namespace zk {

using namespace Palette;

// The leader writes to all members.
class GangMailModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangMailModule::onGCSendEmailRsp, isRegister);
    }

    void doLoad(const Data& loadData) override {
        GangPopup::doLoad(loadData);
        constexpr auto Field = "#common2plist/tongyong_xianshikuang.png";
        auto& gang = the<GangManager>();
        auto* window = NodeUtil::newBgLevel2(
            _root.get(), {.size = {420, 500}, .title = "写邮件", .closeFunc = {this, &GangMailModule::closeSelf}});
        window->add<Label>("收件人", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-180, 160);
        window->add<Sprite9>(Field, Size{270, 36})->pos(44, 160);
        window->add<Label>("仙盟成员", 18, COLOR_NEW_5)->pos(44, 160);
        window->add<Label>("标   题", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-180, 112);
        _title = window->add<EditBox>(Size{270, 36}, Field)->anchor(.5f, .5f)->pos(44, 112);
        _title->hint("请输入邮件标题")->limit(gang.getCanInputTitleNum())->onEnd({this, [this] { mask(_title); }});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{364, 210})->pos(0, -20);
        // This draws what the player types into _body. It is 336 wide inside the 364 of the box,
        // which leaves a margin of 14 on each side.
        _shown = window->add<RichText>("", 20, COLOR_NEW_5)->wrap(336)->anchor(0, 1)->pos(-168, 74);
        // The text colour is fully transparent, as the letters would otherwise appear twice.
        _body = window->add<EditBox>(Size{364, 210})->anchor(.5f, .5f)->pos(0, -20)->textColor({0, 0, 0, 0});
        _body->limit(gang.getCanInputContentNum())->onChange({this, &GangMailModule::showBody});
        _body->onEnd({this, [this] {
                          // Filtering comes first, so that showBody draws the filtered text.
                          mask(_body);
                          showBody();
                      }});
        // With 5 mails a day and 2 sent, 3 are left and shown in the first colour; at 0 or below
        // the number takes the other one. It is worked out once, when the window loads.
        int left = subClamped(gang.getDailyMaxUseSendCount(), gang.getUseSendMailCount());
        window
            ->add<RichText>("仙盟邮件剩余" + std::string(left > 0 ? COLOR_Q_3_STR : COLOR_Q_6_STR) +
                                std::to_string(left) + COLOR_Q_3_STR + "/" +
                                std::to_string(gang.getDailyMaxUseSendCount()),
                            18, COLOR_NEW_5)
            ->anchor(.5f, .5f)
            ->pos(0, -144);
        window->add<Button>(UIUtil::YELLOW_FLOWER, "发送")
            ->size(170, 54)
            ->pos(0, -194)
            ->onTap({this, &GangMailModule::send});
        // Puts the hint for the empty body in place before anything is typed.
        showBody();
    }

private:
    // He sees what the others will read.
    static void mask(EditBox* typed) { typed->setText(Lexicon::filter(typed->text())); }
    void showBody() {
        bool isEmpty = _body->text().empty();
        TextRun run;
        run.text = isEmpty ? "请输入邮件正文" : _body->text();
        // The text is passed as a finished run, not as a string, the form in which other rich
        // texts here carry colour marks such as #0b8109.
        _shown->set(std::vector<TextRun>{run});
        // The hint is drawn fainter than real text, which tells the two apart.
        _shown->opacity(isEmpty ? 130.f : 255.f);
    }
    // The remaining mails are checked before the fields, so a player who has none left isn't first
    // told to fill them in.
    void send() {
        auto& tips = the<TipsWordManager>();
        if (!the<GangManager>().isEnoughSendMailCout()) return tips.showWord("仙盟邮件剩余次数不足");
        if (_title->text().empty()) return tips.showWord("请输入邮件标题");
        if (_body->text().empty()) return tips.showWord("请输入邮件正文");
        request(CGSendEmailReq{_title->text(), _body->text()});
    }
    void onGCSendEmailRsp(const GCSendEmailRsp&) {
        the<TipsWordManager>().showWord("邮件发送成功");
        closeSelf();
    }

    EditBox *_title = nullptr, *_body = nullptr;
    RichText* _shown = nullptr;
};
ZK_MODULE(GangMailModule)

} // namespace zk
