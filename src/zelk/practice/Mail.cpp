/*
 * Stores the mails of each role and carries out what a player does with them. Mails arrive through
 * put(), which writes them into the role's MailBox whether or not he is in the game; practiceMail
 * also notifies him if he is, and otherwise he finds them in the list sent on entering. Enclosed
 * things leave a mail in one go through receive(), after hasRoom() has found cells for them. Until
 * then neither deleting nor a full box removes the mail.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Lexicon.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// The players' mail. What is enclosed stays in a mail until the bag has room for all of it, and so does the mail.
namespace zk {
namespace {

// Not a hard limit: if all sixty still hold something, the box grows beyond it.
constexpr std::size_t MostMails = 60;
constexpr int MailReason = 31;

// Ids only count up and are not given out again after a deletion, so a late request for an old
// mail can't hit a newer one.
struct MailBox {
    std::vector<EmailRecord> mails{};
    std::int64_t lastId = 0;
    ZK_FIELDS(mails, lastId)
};

// Cleans each line by itself, so that delErrorChar gets no line breaks to judge, and then filters
// the joined text as a whole. The loop runs up to and including the end, so a closing line break
// survives: "a" and a break come out the same.
std::string filtered(std::string_view text) {
    std::string lines;
    for (std::size_t at = 0; at <= text.size();) {
        std::size_t end = std::min(text.find('\n', at), text.size());
        if (at) lines += '\n';
        lines += Lexicon::delErrorChar(text.substr(at, end - at));
        at = end + 1;
    }
    return Lexicon::filter(lines);
}

// Only letters are filtered; what the game writes itself is kept word for word. The returned
// reference points into the box and holds until the next mail is added or removed.
const EmailRecord& put(PracticeRole& role, const PracticeMail& mail) {
    auto& box = role.data<MailBox>();
    if (box.mails.size() >= MostMails) { // the oldest that holds nothing makes room
        // New mails are appended, so the first match is the oldest. One whose things have been
        // taken counts as empty, although its list of them remains.
        auto empty = std::ranges::find_if(
            box.mails, [](const EmailRecord& old) { return old.isReceived || old.attachment.empty(); });
        if (empty != box.mails.end()) box.mails.erase(empty);
    }
    EmailRecord record{.emailId = ++box.lastId,
                       .createTime = std::int64_t(the<Clock>().now()),
                       .sendName = mail.from,
                       .isLetter = mail.isLetter,
                       .title = mail.isLetter ? filtered(mail.title) : mail.title,
                       .content = mail.isLetter ? filtered(mail.content) : mail.content};
    for (const Reward& thing : mail.things)
        record.attachment.push_back({.itemId = thing.itemId, .count = int(thing.count), .bind = thing.bind});
    return box.mails.emplace_back(std::move(record));
}

// Money and runes take no place; a pile grows where one of its kind has room.
bool hasRoom(PracticePlayer& player, const EmailRecord& mail) {
    constexpr int LargestPile = 999, LeastCells = 25;
    const auto& bag = player.items[GameDef::BAGTYPE_BAG];
    int needs = 0;
    for (const ItemRecord& thing : mail.attachment) {
        if (ObjType::isMoney(thing.itemId) || ObjType::isRubble(thing.itemId)) continue;
        // Something piles only if a single pile with the same bind takes all of it: 990 held and
        // 10 more make 1000, over 999, so a new cell is reckoned. Equipment doesn't pile.
        bool piles = !ObjType::isEquip(thing.itemId) && std::ranges::any_of(bag, [&](const auto& entry) {
            const ItemRecord& held = entry.second;
            return held.itemId == thing.itemId && held.bind == thing.bind && held.count + thing.count <= LargestPile;
        });
        // Equipment needs a cell for each piece; the rest is rounded up to full piles, so 999 take
        // one cell and 1000 take two.
        if (!piles)
            needs += ObjType::isEquip(thing.itemId) ? thing.count : (thing.count + LargestPile - 1) / LargestPile;
    }
    // A role whose cell number is missing or small is still reckoned with 25 cells.
    return std::ssize(bag) + needs <= std::max<std::int64_t>(LeastCells, player.prop(RoleProp::cellNum));
}

// All or nothing: without enough room the mail stays untouched. The result goes back to the player
// as the outcome for this mail.
EmailOperation receive(PracticePlayer& player, EmailRecord& mail) {
    if (!hasRoom(player, mail)) return EmailOperation::BagFull;
    std::vector<Reward> things;
    for (const ItemRecord& thing : mail.attachment) things.push_back({thing.itemId, thing.count, thing.bind});
    // Marked before the things are handed out, so that nothing which happens while giving finds
    // the mail still full.
    mail.isReceived = true;
    practiceGive(player, things, MailReason);
    return EmailOperation::Receive;
}

} // namespace

// A receiver who doesn't exist is passed over in silence.
void practiceMail(PracticeServer& server, const PlayerId& to, const PracticeMail& mail) {
    PracticeRole* role = server.roleOf(to);
    if (!role) return;
    const EmailRecord& record = put(*role, mail);
    if (PracticePlayer* there = server.player(to)) there->send(GCNewEmailNotify{record});
}

// Works through several mails in one request. The answer lists what was done; an operation missing
// from it had no effect on what the mail holds.
ZK_ANSWER(CGEmailOperateReq) {
    GCEmailOperateRsp done;
    auto& mails = player.data<MailBox>().mails;
    for (auto [id, operation] : request.opcodeList) {
        auto mail = std::ranges::find(mails, id, &EmailRecord::emailId);
        // Reading or deleting a mail that is gone is confirmed, so the client can drop it.
        // Receiving isn't, since nothing was given.
        if (mail == mails.end()) { // it has made room for another one
            if (operation != EmailOperation::Receive) done.opcodeList[id] = operation;
            continue;
        }
        bool holdsThings = !mail->isReceived && !mail->attachment.empty();
        if (operation == EmailOperation::Read) {
            mail->status = 1;
        } else if (operation == EmailOperation::Receive) {
            if (!holdsThings) continue;
            mail->status = 1;
            // Either Receive or BagFull; in the second case the mail is read but still holds its
            // things.
            done.opcodeList[id] = receive(player, *mail);
            continue;
        } else if (operation == EmailOperation::Delete) {
            if (holdsThings) continue; // the player has heard that his bag is full
            // The iterator is dead after this; below only the id is used.
            mails.erase(mail);
        } else {
            continue;
        }
        done.opcodeList[id] = operation;
    }
    player.send(done);
}

ZK_ON_ENTER { player.send(GCEmailListNotify{player.data<MailBox>().mails}); }

ZK_NEW_ROLE {
    put(player, {.title = "停机维护补偿",
                 .content = "尊敬的仙友：\n服务器已于今日凌晨完成维护，感谢您的耐心等待。随信附上补偿，请注意查收。",
                 .things = {{0xA0300001, 50000, 0}, {0x20030001, 20, 0}, {0x20E19001, 9, 0}}});
    put(player,
        {.title = "关于符石的几点心得",
         .content =
             "道友你好！\n听说你最近也在收集符石。红色的加攻击，蓝色的加防御，先把同一颗升满再换，会省下不少精华。",
         .from = "独孤听雨",
         .isLetter = true});
    put(player, {.title = "竞技场每日奖励",
                 .content = "恭喜您在昨日的竞技场中取得佳绩，奖励已随信附上。#0b8109再接再厉！",
                 .things = {{0x20010002, 10, 0}, {0x20040022, 2, 0}}});
}
ZK_BEGINNER {
    put(player, {.title = "欢迎来到仙界",
                 .content = "仙友，欢迎！\n前路漫漫，这些丹药或许用得上。多结交几位好友，一起修行会快得多。",
                 .things = {{0x20010001, 10, 0}, {0xA0300001, 2000, 0}}});
}

} // namespace zk
