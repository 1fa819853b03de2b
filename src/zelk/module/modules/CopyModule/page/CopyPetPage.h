#pragma once
#include "module/BasePage.h"
#include "protocol/Copy.h"
#include "protocol/Player.h"
#include "tables/Copy.h"

namespace zk {

class Label;
class ListRow;
class ListView;
class RichText;

// A series of copies for one player, on cards in a row. They share the entries of a day.
class CopyPetPage : public BasePage {
public:
    explicit CopyPetPage(Node* container);
    void load(const Data& loadData = {}) override;

protected:
    void registerAll(bool isRegister) override;

    // What series of copies differ in.
    virtual std::vector<CopyCardConfig> getCopyCfg() const;
    virtual int getSweepFuncId() const { return 480; }
    virtual std::string_view sweepTitle() const { return "copypet_sweep_title"; }

private:
    struct Card {
        CopyCardConfig row;
        const CopyConfig* cfg = nullptr;
        const CopyProgress* progress = nullptr; // nothing for a copy that was never entered
    };
    void addControls();
    void resetCopyInfo();
    void showEntries();
    void fillCard(ListRow& row);
    void select(int pos);
    void showSelected();
    void onArrow(int way);
    void openVipBuyTime();
    void onAccomplishClick();
    void onEnterCopyClicked();
    void onCopyData(const GCUpdateCopyDataNotify&);
    void onPlayerData(const GCPlayerDataUpdata& changes);
    const Card* selected() const;

    std::vector<Card> _cards;
    int _upperLimit = 0, _curPos = 0, _selectPos = 1; // the last one that is open, and that is cleared
    int _free = 0, _left = 0;                         // entries a day
    ListView* _list;
    Node* _rewards;
    Label *_entries, *_level;
    RichText* _desc;
};

class CopyMoneyPage : public CopyPetPage {
public:
    using CopyPetPage::CopyPetPage;

protected:
    std::vector<CopyCardConfig> getCopyCfg() const override;
    int getSweepFuncId() const override { return 481; }
    std::string_view sweepTitle() const override { return "copymoney_sweep_title"; }
};

} // namespace zk
