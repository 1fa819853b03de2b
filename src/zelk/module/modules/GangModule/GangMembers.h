#pragma once
#include "engine/ListView.h"
#include "protocol/Guild.h"

#include <functional>

// Members in lists, and what officers do with them.
namespace zk {

constexpr Size GangMemberRow{930, 56};

void addGangMemberHead(Node* to, Point leftEnd);
void fillGangMember(ListRow& row, const GangMember& member, bool chosen);

// Each asks first.
void askToExpel(Object* owner, const GangMember& member, std::function<void()> done = {});
// What the player may do with a member, in a column of buttons.
void openGangListBox(Node* root, const GangMember& member);

} // namespace zk
