#pragma once

// The pages of the guild screen.
namespace zk::GangDef {

enum Page : int {
    GANG_PAGE_INFO = 1,
    GANG_PAGE_MEMBER,
    GANG_PAGE_LIST, // for who has no guild
    GANG_PAGE_BOSS,
    GANG_PAGE_SKILL,
    GANG_PAGE_ROOM,
    GANG_PAGE_FLAG,
    GANG_PAGE_CITY,
    GANG_PAGE_LIST_JOIN, // for members
};

} // namespace zk::GangDef
