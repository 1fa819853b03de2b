/*
 * Shows a survey window where the player types a comment and sends it. doLoad finds the survey and
 * its prizes in the activity's config and asks the server what was answered before; the submit
 * button stays grey until that reply comes. Typing goes through _box, but the text that counts is
 * _comment, which onTyped filters and shows in a label. submit sends _comment, and the reply to it
 * thanks the player, empties the text and closes the window.
 */
#include "base/Utf8.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/EditBox.h"
#include "engine/RichText.h"
#include "loaddata/Preferential.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Preferential.h"
#include "tables/Activity.h"

namespace zk {

using namespace Palette;

ZK_SPENDS(CGDoubleActivityCommentReq, GCDoubleActivityCommentRsp)

namespace {

constexpr Size Frame{620, 624}, Box{440, 184}, StarSize{44, 44};
constexpr int Stars = 5, LongestComment = 180;
constexpr float Left = -270, Fields = -165;

} // namespace

// Asks what the player thinks of the doubled rewards, and rewards an answer to each survey once.
class FeedbackModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FeedbackModule::onGCGetDoubleActivityDataRsp, isRegister);
        registerCmd(&FeedbackModule::onGCDoubleActivityCommentRsp, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(Frame, "word/shuangbeifuli_zi_yijianfankui.png", WindowType::SecondLevel);
        window->onClose({this, &FeedbackModule::onClose});
        window->add<Label>(L("feedback_ganxieci"), 20, COLOR_NEW_5)->pos(0, 222);
        _headline = window->add<RichText>("", 21, COLOR_NEW_6)->anchor(.5f, .5f)->pos(0, 184);
        auto caption = [&](std::string_view key, float y) {
            window->add<Label>(L(key), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
        };
        caption("feedback_manyidu", 138);
        // Each button stays 44 by 44 while rate changes the picture and scale of the sprite in it,
        // so the area for a tap is constant. With a step of 52 the stars stand 8 apart, their
        // middles from -145 to 63.
        for (int i = 0; i < Stars; ++i) {
            auto* button =
                window->add<Button>("image/cm_null.png")->size(StarSize)->pos(Fields + 20 + 52 * float(i), 138);
            button->onTap({this, [this, i] { rate(i + 1); }});
            _stars[i] = button->add<Sprite>()->pos(StarSize.width / 2, StarSize.height / 2);
        }
        // Gives the sprites their unlit picture, so it has to come after the loop that fills
        // _stars.
        rate(0);
        caption("feedback_neirong", 92);
        _box = window->add<EditBox>(Box, "#common2plist/tongyong_xianshikuang.png")->limit(LongestComment);
        _box->textColor(COLOR_NEW_5)->anchor(0, 1)->pos(Fields, 108);
        // Lies over the box, with 10 free at either side and 4 above and below.
        _shown = window->add<Label>("", 18, COLOR_NEW_5)->box(Box.width - 20, Box.height - 8);
        _shown->anchor(0, 1)->pos(Fields + 10, 104);
        // Editing takes up the last comment again. The label hides meanwhile, or the two texts
        // would overlap.
        _box->onBegin({this, [this] {
                           _shown->visible(false);
                           _box->setText(_comment);
                       }});
        _box->onEnd({this, &FeedbackModule::onTyped});
        _length = window->add<Label>("", 16, COLOR_Q_2)->anchor(1, .5f)->pos(Fields + Box.width, -90);
        caption("feedback_jiangli", -148);
        _rewards = window->add<RewardRow>(RewardRowOptions{.scale = .9f, .most = 3});
        _rewards->anchor(0, .5f)->pos(Fields, -148);
        _submit = window->add<Button>(UIUtil::YELLOW_FLOWER, L("feedback_tijiao"))->size(170, 58)->pos(0, -238);
        _submit->grey(true, true)->onTap({this, &FeedbackModule::submit}); // until it is known what he has said before
        showLength();
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FeedbackModule::onClose});
        const ActivityConfig* cfg = require<ActivityConfig>().find(loadData.as<FeedbackData>().activityId);
        // The first reward's condition serves as the survey's number. It is 0 where the config or
        // its rewards are missing, and then no prizes are shown.
        _survey = cfg && !cfg->reward.empty() ? cfg->reward[0].condition : 0;
        _headline->set(L("feedback_biaoti", cfg ? cfg->otherParam.actName : ""));
        _rewards->show(cfg && !cfg->reward.empty() ? cfg->reward[0].prize : std::vector<Prize>());
        request(CGGetDoubleActivityDataReq{});
    }

private:
    void onGCGetDoubleActivityDataRsp(const GCGetDoubleActivityDataRsp& known) {
        // The button wakes for a survey already answered too; the version in the reply decides
        // only whether the prizes are marked as got.
        _submit->grey(false, true);
        _rewards->got(known.version == _survey);
        // The old mark goes first, so that a second reply does not stack another on it. A new one
        // is added only if there is a prize to carry it.
        if (_got) _got->remove();
        _got = nullptr;
        if (known.version == _survey && _rewards->count())
            _got = _rewards->add<Sprite>("image/fuli_qiandao.png")->z(1)->pos(40, 36);
    }
    void onGCDoubleActivityCommentRsp(const GCDoubleActivityCommentRsp&) {
        the<TipsWordManager>().showKey("contactgm_ganxiefankui");
        // The comment has to be emptied before onTyped: after an ended edit the box is empty, so
        // onTyped keeps _comment as it finds it and redraws the label and the counter, now 0/180.
        _comment.clear();
        onTyped();
        closeSelf();
    }

    void rate(int stars) {
        // rate(3) lights the stars with index 0 to 2. Scale is set along with the picture, since
        // the lit one is shown at 0.6 and the unlit one at full size.
        for (int i = 0; i < Stars; ++i) {
            bool lit = i < stars;
            _stars[i]->picture(lit ? "image/fubentongguan_xing.png" : "image/shuangbeifuli_xingxingdi.png");
            _stars[i]->scale(lit ? .6f : 1);
        }
    }

    // The box itself has a single line.
    void onTyped() {
        // The filter runs before the test for empty, so a text that it removes entirely also
        // leaves the last comment in place.
        std::string typed = Lexicon::filter(_box->text());
        if (!typed.empty()) _comment = typed; // an empty box keeps the last one
        _box->clear();
        _shown->text(_comment)->visible(true);
        showLength();
    }
    // Counts characters, not bytes: ten Chinese ones show as 10/180, though they take 30 bytes in
    // UTF-8.
    void showLength() { _length->text(format("%d/%d", utf8::count(_comment), LongestComment)); }

    void submit() {
        // _comment is tested and sent rather than the box, which onTyped has emptied by then.
        if (_comment.empty()) return the<TipsWordManager>().showKey("feedback_shurutishi");
        request(CGDoubleActivityCommentReq{_comment});
    }

    int _survey = 0; // the present one
    std::string _comment;
    RichText* _headline = nullptr;
    Sprite* _stars[Stars] = {};
    EditBox* _box = nullptr;
    Label *_shown = nullptr, *_length = nullptr;
    Button* _submit = nullptr;
    RewardRow* _rewards = nullptr;
    Ref<Sprite> _got;
};

ZK_MODULE(FeedbackModule)

} // namespace zk
