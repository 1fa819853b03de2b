/*
 * Shows the couple's figures, names, intimacy and levels side by side, or for an unmarried player
 * a shadow in the partner's place and a box for seeking a spouse through world chat. The
 * constructor builds the parts for both cases; showPage() asks for the data, and the answer fills
 * the labels and shows or hides the parts by whether he is married. When the player data brings a
 * new spouse the data is requested again, and when the spouse is gone the module is closed and
 * reopened.
 */
#include "base/Utf8.h"
#include "core/HeartBeat.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "loaddata/Love.h"
#include "module/BasePage.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/util/GameUtil.h"
#include "protocol/GameEnum.h"
#include "protocol/ObjDef.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/people/ChatManager.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"
#include "state/world/ResourceManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Ground{1060, 560}, Box{376, 186}, Row{310, 34};
constexpr float CoupleX = 348, FeetY = -36, NameY = -70, RowsY = -124, RowStep = 40;
// SeekingWait is in seconds, as onSeek() prints what is left of it.
constexpr float MarryY = -238, SeekingWait = 5;
constexpr std::uint32_t Hearts = 0x9410003D;
constexpr int VipToWrite = 3, CloseSound = 2002;
constexpr std::string_view Unmarried = "无";

// Letters count half as much again as a byte of a longer character.
std::string tidyDeclaration(std::string_view text) {
    // The limit lets through 150 letters (150 * 1.5), or 75 characters of three bytes (225 * 1),
    // or a mix such as 50 of each (75 + 150).
    constexpr double Most = 225;
    double sum = 0;
    std::size_t wide = 0, narrow = 0;
    // No byte counts less than 1, so nothing beyond the first 225 can fit and the loop need not
    // look further.
    for (std::size_t i = 0; i < std::min<std::size_t>(text.size(), std::size_t(Most)); ++i) {
        // In UTF-8 the bytes from 0x80 up belong to characters of several bytes; a lower one is a
        // whole ASCII character.
        bool isWide = static_cast<unsigned char>(text[i]) >= 0x80;
        sum += isWide ? 1 : 1.5;
        // The byte that goes over the limit is not counted; a sum of exactly 225 still passes.
        if (sum > Most) break;
        ++(isWide ? wide : narrow);
    }
    // Rounding down to a multiple of 3 drops a three-byte character that was cut in the middle.
    // One letter followed by such characters stops at 223 wide bytes (1.5 + 223 = 224.5); these
    // become 222, so 223 bytes are kept: the letter and 74 characters.
    std::string_view cut = utf8::cutBytes(text, wide / 3 * 3 + narrow);
    // Filtering follows the cut, so the limit is measured on the text as it was typed.
    return Lexicon::delErrorChar(Lexicon::filter(cut));
}

// The result is 1 or 2 whatever comes in; a career other than 1 gives 1.
int otherCareer(int career) { return career == 1 ? 2 : 1; }

// The couple side by side, or who still looks for somebody.
class LoveInfoPanel : public BasePage {
public:
    explicit LoveInfoPanel(Node* container) : BasePage(container) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // Without player data career 1 stands in, so that the figures and the shadow can still be
        // built.
        int career = human ? human->getCareer() : 1;
        _root->add<Sprite9>("image/duanzao_ditu.png", Ground);
        _own = addSide(-CoupleX, "我");
        _other = addSide(CoupleX, "TA");
        _shadow = _root->add<Sprite>("image/qingyuan_jianying_" + std::to_string(otherCareer(career)) + ".png");
        _shadow->grey(true)->opacity(90)->anchor(.5f, 0)->pos(CoupleX, FeetY - 8);
        _ownFigure = addFigure(-CoupleX, career);
        // Assumes the other career for now; the answer replaces this figure by one of the spouse's
        // actual career.
        _otherFigure = addFigure(CoupleX, otherCareer(career));
        _hearts = ZelkUtil::playMovie({.movieName = Hearts, .parent = _root.get(), .y = 150, .loopTime = -1});
        _intimacy = _root->add<Label>(L("love_Intimacy", 0), 20, COLOR_NEW_12)->pos(0, 44);
        addBox(L(career == 1 ? "love_marry_me_desc_a" : "love_marry_me_desc_b"),
               human && human->getVipLevel() >= VipToWrite);
        _divorce = _root->add<Button>(UIUtil::BLUE, "离婚")->size(love::MainButton)->pos(-love::ButtonX, MarryY);
        // Hidden until an answer finds him married; until then the marry button keeps the middle.
        _divorce->visible(false)->onTap({this, &LoveInfoPanel::onDivorce});
        _marry = _root->add<Button>(UIUtil::YELLOW_FLOWER, "前往结婚")->size(love::MainButton)->pos(0, MarryY);
        _marry->onTap({this, &LoveInfoPanel::onMarry});
    }

    void showPage() override {
        BasePage::showPage();
        request(CGGetMarryGrowDataReq{}); // much of it grows on the other pages
    }
    void dispose() override {
        if (isDisposed()) return;
        // _otherFigure may have been exchanged since the constructor ran; the list takes the one
        // it holds now.
        for (const Ref<MoviePlayer>& movie : {_ownFigure, _otherFigure, _hearts}) movie->dispose();
        BasePage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&LoveInfoPanel::onGCGetMarryGrowDataRsp, isRegister);
        registerCmd(&LoveInfoPanel::onGCPlayerDataUpdata, isRegister);
    }

private:
    struct Side {
        Label *name = nullptr, *ring = nullptr, *tie = nullptr, *flower = nullptr;
        void show(const std::string& ringText, const std::string& tieText, const std::string& flowerText) const {
            ring->text(ringText), tie->text(tieText), flower->text(flowerText);
        }
    };

    // ---- building

    Side addSide(float x, std::string_view who) {
        _root->add<Sprite9>("image/jiuyan_yanximingzidi.png", Size{220, 36})->pos(x, NameY);
        Side side{.name = _root->add<Label>(L("love_unknow_name"), 20, COLOR_NEW_5)->pos(x, NameY)};
        float y = RowsY;
        // Adds a row at the present height and moves y down for the next one: std::exchange hands
        // the old y to pos() and stores the lower, which gives -124, -164 and -204. The order of
        // the calls below is therefore the order on the screen.
        auto addRow = [&](const std::string& caption) {
            _root->add<Sprite9>("image/qianghua_dengjidi.png", Row)->pos(x, y);
            _root->add<Label>(caption, 18, COLOR_Q_9)->anchor(0, .5f)->pos(x - 130, y);
            return _root->add<Label>("0", 18, COLOR_NEW_12)
                ->anchor(1, .5f)
                ->pos(x + 130, std::exchange(y, y - RowStep));
        };
        side.ring = addRow(L("love_text_ringlv"));
        side.tie = addRow(L("love_text_love_value", who));
        side.flower = addRow(L("love_text_flower", who));
        return side;
    }

    Ref<MoviePlayer> addFigure(float x, int career) {
        constexpr float Scale = .86f;
        auto& resources = the<ResourceManager>();
        // The figure wears the default clothes of its career, not what the player has on.
        std::string clothes = resources.getUIMovieName(resources.getDefaultRoleAvatar(career)[AvatarLayer::CLOTHES]);
        return ZelkUtil::playMovie({.movieName = the<LoveManager>().getAnimationNameOfCareer(career),
                                    .parent = _root.get(),
                                    .x = x,
                                    .y = FeetY,
                                    .direction = 2,
                                    .loopTime = -1,
                                    .scaleX = Scale,
                                    .scaleY = Scale},
                                   clothes);
    }

    // What he asks the world for.
    void addBox(const std::string& declaration, bool mayWrite) {
        // Hidden until the first answer, which shows it to the unmarried.
        _box = _root->add<Node>()->pos(0, -92)->visible(false);
        _box->add<Sprite9>(love::Paper, Box);
        _words = _box->add<love::OwnWords>(Size{344, 104}, "征婚宣言", "修改", &tidyDeclaration)->pos(0, 32);
        // onSeek() does not ask for the VIP level, so the text set here can be sent below it too.
        _words->set(declaration)->refuse(mayWrite ? "" : "love_marry_me_limit_desc");
        _box->add<Button>(UIUtil::GREEN, "征 婚", 20)
            ->size(140, 46)
            ->pos(0, -62)
            ->onTap({this, &LoveInfoPanel::onSeek});
    }

    // ---- messages

    void onGCGetMarryGrowDataRsp(const GCGetMarryGrowDataRsp& grown) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (!human) return;
        // What is shown or hidden follows the manager's word on the marriage, while the name comes
        // from the player record; an empty one gives the text for an unknown name.
        bool isMarried = the<LoveManager>().isMarry();
        std::string spouse = human->getMarryRoleName();
        _own.name->text(human->getRoleName());
        _other.name->text(spouse.empty() ? L("love_unknow_name") : spouse);
        _intimacy->text(L("love_Intimacy", grown.relationValue));
        _own.show(L("love_level", grown.ringLevel), L("love_step", grown.conjugalTieStep),
                  L("love_level", grown.loveFlowerLevel));
        if (isMarried)
            _other.show(L("love_level", grown.otherRingLevel), L("love_step", grown.otherConjugalTieStep),
                        L("love_level", grown.otherLoveFlowerLevel));
        else _other.show(std::string(Unmarried), std::string(Unmarried), std::string(Unmarried));
        if (isMarried) {
            // The old movie is disposed before its handle is overwritten, or it could stay on the
            // page beside the new one. For a married player this happens with each answer, since
            // the spouse's career comes with it.
            _otherFigure->dispose();
            _otherFigure = addFigure(CoupleX, grown.otherCareer);
        }
        // Shadow and figure share one place, so exactly one of them is shown.
        _shadow->visible(!isMarried);
        _otherFigure->getContainer()->visible(isMarried);
        _divorce->visible(isMarried);
        // For a married player the button moves aside to mirror the divorce button; otherwise it
        // has the middle to itself.
        _marry->pos(isMarried ? love::ButtonX : 0, MarryY);
        _box->visible(!isMarried);
    }

    // Whoever has just married sees his spouse, and after a divorce the screen as it is then.
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
        auto spouse = RoleManager::valueIn(changes, RoleProp::marryPlayerId);
        // No value means that this update does not touch the marriage, which is not the same as a
        // value of 0, for no spouse.
        if (!spouse) return;
        if (*spouse) return request(CGGetMarryGrowDataReq{});
        // Opening the module again builds its pages anew. Nothing after the close may use a
        // member, since this panel may be gone by then.
        the<ModuleManager>().close(LoveData::key);
        the<ModuleManager>().open(LoveData::key);
    }

    // ---- what he does

    void onSeek() {
        auto& tips = the<TipsWordManager>();
        // The time left is rounded up: 3.2 seconds read as 4, and a last fraction as 1 and not 0.
        if (double left = the<LoveManager>().canSendSeekingMsg(SeekingWait); left > 0)
            return tips.showKey("love_marry_me_limit_time_desc", std::to_string(int(std::ceil(left))) + "秒");
        if (_words->text().empty()) return tips.showKey("love_marry_me_blank_desc");
        if (the<HeartBeat>().refuses()) return;
        // The wait starts after all the refusals above, so a refused tap costs the player no time.
        the<LoveManager>().refreshSeekingMsgTimeStamp();
        the<ChatManager>().sendWordMsg(
            {.channel = ENUM::CHAT_CHANNEL::WORLD, .message = L("love_marry_me_send_msg", _words->text())});
        tips.showKey("love_marry_me_send_msg_sucess");
    }

    void onDivorce() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // The spouse's name decides here: an empty one counts as having nobody to divorce.
        if (!human || human->getMarryRoleName().empty())
            return the<TipsWordManager>().showKey("yuelao_divorce_not_enough");
        the<ModuleManager>().open("DivorceApply");
        the<AudioManager>().playAudio(CloseSound);
    }
    void onMarry() {
        the<ModuleManager>().open("Marry");
        the<ModuleManager>().close(LoveData::key);
    }

    Side _own, _other;
    Sprite* _shadow;
    Label* _intimacy;
    Ref<MoviePlayer> _ownFigure, _otherFigure, _hearts;
    Button *_divorce, *_marry;
    Node* _box;
    love::OwnWords* _words;
};

} // namespace
ZK_PAGE(LoveInfoPanel)
} // namespace zk
