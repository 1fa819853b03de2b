#pragma once
#include "core/Processable.h"
#include "tables/Link.h"

namespace zk {

// Follows links: of texts, of buttons, of the lists of ways to get something.
class LinkManager : public Disposable {
public:
    LinkConfig* getLinkCfg(int linkId) const;
    std::string getTitle(int linkId) const;                   // in a list of links
    std::string getWays(const std::vector<int>& links) const; // to get a thing: rich text for tips, a link in each line
    // Values given here count more than those of the link. With a function, it must be open, else the player hears why
    // not. 0 and an unknown link lead nowhere.
    void gotoLink(int linkId, const LoadFields& params = {}, int funcId = 0);
    void gotoLink(std::string_view linkId, const LoadFields& params = {}, int funcId = 0); // as rich text marks it
};

} // namespace zk
