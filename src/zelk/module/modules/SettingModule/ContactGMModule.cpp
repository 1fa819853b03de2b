/*
 * Collects a kind, a title, a contact number and a content, and sends them to the service centre
 * as one signed request. Each text is cut and filtered when its typing ends, so sending only trims
 * it and checks that title and content are there. The content lives in its own string, because its
 * edit box is emptied whenever he stops typing and a label shows the text instead. After sending,
 * the form closes without waiting for the answer, which goes to the log or, on a fault, to a tip.
 */
#include "module/modules/SettingModule/ContactGMModule.h"

#include "base/Log.h"
#include "base/Utf8.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "core/Tables.h"
#include "device/LoaderManager.h"
#include "device/Platform.h"
#include "engine/EditBox.h"
#include "loaddata/Setting.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/SettingModule/SettingRows.h"
#include "module/util/Palette.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "tables/Launcher.h"

#include <map>

namespace zk {

ZK_MODULE(ContactGMModule)

namespace {

constexpr Size WindowSize{574, 428}, LineBox{300, 38}, ContentBox{510, 150};
constexpr std::string_view Field = "#common2plist/tongyong_xianshikuang.png";
constexpr float Left = -255, BoxLeft = -145, KindY = 136, TitleY = 92, NumberY = 46, ContentY = -55, SendY = -168;
constexpr Point Kinds[] = {{-125, KindY}, {15, KindY}};
constexpr int LongestTitle = 12, LongestContent = 180, LongestNumber = 15;
constexpr Color Black{0, 0, 0, 255};

std::string trimmed(const std::string& text) {
    constexpr std::string_view Blank = " \t\r\n\f\v";
    // For "  ab " the first kept character is at 2 and the last at 3, so 3 + 1 - 2 = 2 characters
    // are taken. A text of nothing but blanks has no first one and gives an empty string.
    std::size_t from = text.find_first_not_of(Blank);
    return from == std::string::npos ? "" : text.substr(from, text.find_last_not_of(Blank) + 1 - from);
}

} // namespace

void ContactGMModule::build() {
    _root->add<Window>(WindowSize, "word/shezi_zi_lianxigm.png", WindowType::SecondLevel)
        ->onClose({this, &ContactGMModule::onClose});
    addKinds();
    _title = addLine("contactgm_neirongzhuti", TitleY);
    _title->onEnd({this, &ContactGMModule::onTitleTyped});
    _root->add<Label>("*", 24.f, Palette::COLOR_Q_6)->pos(BoxLeft + LineBox.width + 16, TitleY - 4);
    _number = addLine("contactgm_lianxiqq", NumberY);
    // This is the one line that may stay empty; question() then leaves its field out.
    _number->digitsOnly()->limit(LongestNumber);
    addContent();
    _root->add<Label>(L("contactgm_tijiaowancheng"), 16.f, Palette::COLOR_Q_3)->anchor(0, .5f)->pos(Left, SendY);
    _root->add<Button>(UIUtil::YELLOW_FLOWER)
        ->face("word/shezi_zi_fasong.png")
        ->pos(180, SendY)
        ->onTap({this, &ContactGMModule::onSend});
}

void ContactGMModule::addKinds() {
    _root->add<Label>(L("contactgm_leixing"), 20.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(Left, KindY);
    for (int kind : {1, 2})
        _kinds[kind - 1] =
            SettingRows::addBox(_root.get(), Kinds[kind - 1], L(kind == 1 ? "contactgm_jianyi" : "contactgm_bug"),
                                false, {this, [this, kind](bool on) {
                                            // The two boxes act as a choice of one. Tapping the
                                            // box that is already ticked reports off with _kind ==
                                            // kind, and choosing it again puts the tick back. Off
                                            // for the other box is ignored.
                                            if (on || _kind == kind) choose(kind);
                                        }});
}

void ContactGMModule::choose(int kind) {
    _kind = kind;
    // A kind of 0 matches neither box and so clears both.
    for (int i : {1, 2}) _kinds[i - 1]->selected(i == kind);
}

EditBox* ContactGMModule::addLine(std::string_view key, float y) {
    _root->add<Label>(L(key), 20.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(Left, y);
    return _root->add<EditBox>(LineBox, Field)->name(key)->pos(BoxLeft + LineBox.width / 2, y);
}

void ContactGMModule::addContent() {
    _contentBox = _root->add<EditBox>(ContentBox, Field)->name("contactgm_neirong")->pos(0, ContentY);
    // The longest text fits.
    _contentText = _root->add<Label>(L("contactgm_qingshuruneirong"), 16.f, Black)
                       ->box(ContentBox.width - 24, ContentBox.height - 6)
                       ->anchor(0, 1)
                       ->pos(12 - ContentBox.width / 2, ContentY + ContentBox.height / 2 - 5);
    // While he types, the label has to be hidden, or its text would lie over that of the edit box.
    _contentBox->onBegin({this, [this] { // he goes on with what he has written
                              _contentText->visible(false);
                              _contentBox->setText(_content);
                          }});
    _contentBox->onEnd({this, &ContactGMModule::onContentTyped});
}

void ContactGMModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ContactGMModule::onClose});
    // The caller's index becomes the kind at each load and replaces what was ticked before; the
    // typed texts are not touched.
    choose(loadData.as<ContactGMData>().index);
}

void ContactGMModule::onTitleTyped() {
    // The limit counts characters, not bytes: twelve Chinese ones take 36 bytes in UTF-8.
    _title->setText(Lexicon::filter(utf8::cutCharacters(_title->text(), LongestTitle)));
}

void ContactGMModule::onContentTyped() {
    // Has to be read before the box is cleared in the next step; from then on _content is the only
    // full copy.
    _content = Lexicon::filter(utf8::cutCharacters(_contentBox->text(), LongestContent));
    _contentBox->clear();
    // An empty content brings back the prompt. The prompt is never stored in _content, so it
    // cannot be sent as if he had written it.
    _contentText->text(_content.empty() ? L("contactgm_qingshuruneirong") : _content)->visible(true);
}

// ---- sending

void ContactGMModule::onSend() {
    // Trimmed first, so that a title or content of blanks alone counts as empty. The form then
    // stays open with everything in it.
    std::string title = trimmed(_title->text()), content = trimmed(_content);
    if (title.empty() || content.empty()) return the<TipsWordManager>().showKey("contactgm_bunengweikong");
    std::string centre = the<SDKManager>().getUrl("center");
    std::string url = centre + "service/playerFeedBack?" + question(title, content);
    // It outlives the form, which closes at once and keeps what he has written.
    auto& loader = the<LoaderManager>();
    // The address is captured by value, because the answer comes after this method has returned
    // and its locals are gone.
    auto onFault = [centre](const std::string& fault) {
        WRITE_DEBUG(centre + ": " + fault, "feedback");
        the<TipsWordManager>().showWord("反馈未能送达，请稍后再试");
    };
    if (centre.empty()) WRITE_ERROR("there is no service centre to write to", "feedback");
    else
        loader.request(url, {&loader, [](const std::string& answer) { WRITE_INFO(answer, "feedback"); }},
                       {&loader, onFault});
    the<TipsWordManager>().showKey("contactgm_ganxiefankui");
    closeSelf();
}

// The service centre checks the signature over the plain values in the order of their names.
std::string ContactGMModule::question(const std::string& title, const std::string& content) const {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // A map, because its iteration order is the order the signature needs: "qq", though added
    // later, still falls between "player_id" and "role_name". Without a player record the level is
    // 0 and the role name empty.
    std::map<std::string, std::string> fields{
        {"account_name", the<LoginManager>().getAccount()},
        {"channel", the<SDKManager>().getChannelId()},
        {"content", content},
        {"level", std::to_string(human ? human->getLevel() : 0)},
        {"player_id", the<RoleManager>().getPlayerId()},
        {"role_name", human ? human->getRoleName() : ""},
        {"server_id", std::to_string(the<LoginManager>().getCurServerId())},
        {"status", "1"},
        {"title", title},
    };
    // A field without a value is left out altogether, from the query as well as from the signed
    // values.
    if (!_number->text().empty()) fields["qq"] = _number->text();
    if (_kind) fields["type"] = std::to_string(_kind == 1 ? SettingManager::kAdvice : SettingManager::kBug);
    std::string query, values;
    // The values are joined raw for the signature and escaped only for the query: level 5 and
    // status 1 add "51" to the one and "level=5&status=1&" to the other. Escaping before signing
    // would change the signature of any text with special characters.
    for (const auto& [name, value] : fields) {
        values += value;
        query += name + "=" + Http::escape(value) + "&";
    }
    // The query already ends in "&", so the signature follows directly. The key is part of what is
    // hashed but is not itself among the fields sent.
    return query + "sign=" + Platform::md5(values + requireRecord<LauncherConfig>().feedbackKey);
}

} // namespace zk
