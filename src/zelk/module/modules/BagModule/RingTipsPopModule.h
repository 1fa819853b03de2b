#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

struct ItemConfig;
struct TextRun;

// What there is to know about a marriage ring, with the couple's names and what their ring gives them.
class RingTipsPopModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    const PlayerRecord* wearer() const;
    int level() const; // one that nobody holds is shown as it begins
    void addHeader(Node* panel, const ItemConfig* cfg, const std::vector<ItemAttr>& attrs);
    std::string infoText(const ItemConfig& cfg, const std::vector<ItemAttr>& attrs) const;
    std::string coupleText() const;
    std::string skillText() const;
    std::string attrLine(const ItemAttr& attr) const;
    void onUse();

    RingTipsData _data;
};

} // namespace zk
