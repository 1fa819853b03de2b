#pragma once
#include "engine/ListView.h"
#include "protocol/Guild.h"

#include <functional>
#include <string_view>

// Members in lists, and what officers do with them.
namespace zk {

// Where their columns stand: name, post, power, level, contribution, online; 0 leaves one out.
struct GangMemberLook {
    Size row{930, 56};
    float columns[6] = {150, 330, 470, 600, 710, 850};
};

void addGangMemberHead(Node* to, Point leftEnd, const GangMemberLook& look = {});
void fillGangMember(ListRow& row, const GangMember& member, bool chosen, const GangMemberLook& look = {});

// Each asks first.
void askToExpel(Object* owner, const GangMember& member, std::function<void()> done = {});
// What the player may do with a member, in a column of buttons.
void openGangListBox(Node* root, const GangMember& member);
// Only what anybody may: to look at him, to become his friend. It opens at the right of that point of the screen.
void openGangMemberMenu(Node* root, const GangMember& member, Point at);

} // namespace zk
