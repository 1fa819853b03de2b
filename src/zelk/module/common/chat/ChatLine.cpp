/*
 * Lets a player write a chat message in an edit box and shows the draft as rich text beneath it.
 * The draft is the only source of what is shown: each change goes into it first, and show then
 * draws it anew. While he types, the shown line is hidden and the box holds an editable form of
 * the draft; at the end the box is emptied and the draft takes the text back.
 */
#include "module/common/chat/ChatLine.h"

#include "base/Utf8.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float Inset = 8, LockTime = 2;

} // namespace

// What is shown lies under the box that it is typed in.
ChatLine::ChatLine(Size field) {
    size(field)->anchor(.5f, .5f);
    Point middle{field.width / 2, field.height / 2};
    add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", field)->pos(middle);
    auto* clip = add<ClipNode>(Size{field.width - 2, field.height - 2})->anchor(.5f, .5f)->pos(middle);
    _hint = clip->add<Label>(L("chat_dianjishuru"), 18, Color::rgb(0x9fb4bd));
    _line = clip->add<RichText>("", ChatText::FontSize, ChatText::Light);
    for (Node* shown : {static_cast<Node*>(_hint), static_cast<Node*>(_line)})
        shown->anchor(0, .5f)->pos(Inset, field.height / 2 - 1);
    _field = add<EditBox>(field)->pos(middle);
    _field->fontSize(18)->textColor(ChatText::Light);
    _field->onBegin({this, &ChatLine::beginEditing})->onEnd({this, &ChatLine::endEditing});
}

ChatLine* ChatLine::namesPartner(bool to) {
    _namesPartner = to;
    show();
    return this;
}

ChatLine* ChatLine::hasFixedPartner() {
    _hasFixedPartner = true;
    return this;
}

ChatLine* ChatLine::set(const ChatDraft& draft) {
    _draft = draft;
    show();
    return this;
}

// A line that fits starts at 8. In a field 314 wide, one of 400 starts at -96, so that its end
// stays at 304 and the clip hides its beginning.
void ChatLine::show() {
    auto runs = _draft.runs(_namesPartner);
    for (TextRun& run : runs) run.color = ChatText::onDark(run.color);
    _hint->visible(runs.empty());
    _line->set(std::move(runs));
    // What is written last stays in sight.
    _line->x(std::min(Inset, width() - 2 - Inset - _line->width()));
}

void ChatLine::beginEditing() {
    _editing = true;
    // Stops the delay left from the last editing, which would otherwise clear _editing while he
    // types again.
    stopActions();
    _line->visible(false);
    _hint->visible(false);
    _field->setText(_draft.editable(_namesPartner));
}

void ChatLine::endEditing() {
    std::string_view typed = _field->text();
    if (_hasFixedPartner) typed = utf8::cutCharacters(typed, ChatDraft::Longest);
    _draft.takeEdited(typed);
    // takeEdited may have split off a leading name as the partner. With a fixed partner that name
    // is only text, so it is put back in front and the partner emptied.
    if (_hasFixedPartner && !_draft.partner.empty())
        _draft.text.insert(0, Lexicon::filter("@" + std::exchange(_draft.partner, "") + " "));
    // Only now, since typed may still look into the text of the field.
    _field->clear();
    _line->visible(true);
    show();
    run(sequence({delay(LockTime), call({this, [this] { _editing = false; }})}));
}

void ChatLine::addItem(const ItemRecord& item) {
    if (_draft.addItem(item)) show();
}

void ChatLine::addEmoji(int emojiId) {
    if (_draft.addEmoji(emojiId)) show();
}

} // namespace zk
