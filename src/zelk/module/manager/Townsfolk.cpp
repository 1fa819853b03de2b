#include "module/manager/LinkManager.h"
#include "module/manager/NpcVisit.h"

namespace zk {
namespace {

// What people of the town have to offer.
template <int Link, int FuncId> void offer(const ObjId&) { the<LinkManager>().gotoLink(Link, {}, FuncId); }

const NpcVisit mayor("60101", &offer<9003, 511>); // what there is to do today
const NpcVisit healer("60102", &offer<104001, 0>);
const NpcVisit smith("60103", &offer<9004, 4>);

} // namespace
} // namespace zk
