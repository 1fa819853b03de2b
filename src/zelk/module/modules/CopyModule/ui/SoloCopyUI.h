#pragma once
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"

namespace zk {

// Base of the panels of copies that the player fights alone, wave after wave. It keeps what he has won so far: the
// rewards of the waves that he has cleared, and what he has picked up.
class SoloCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene) override;
    void dispose() override;

protected:
    explicit SoloCopyUI(int savedAs) : _savedAs(savedAs) {} // copy type under which that is kept
    void registerAll(bool isRegister) override;
    virtual void onWave(const GCGetCopyInfoRsp&) {} // another one than before

    void begin(); // the fight, with the way out
    // The copy's row in one of the lists of copies.
    template <class Row> static Row* rowOfCopy(const std::vector<Row*>& rows) {
        int copyId = currentCopy();
        for (Row* row : rows)
            if (row->copyId == copyId) return row;
        return nullptr;
    }
    static int currentCopy();
    // "击杀…（0/1）"; without a name the line stays as it is.
    static void showKill(RichText* line, const std::string& name, int left);

private:
    void onPickItemRsp(const GCPickItemRsp&);
    void onCopyPickItemInfoRsp(const GCCopyPickItemInfoRsp& picked);
    void saveSomeCopyInfo(const CopyConfig* copy) const;

    int _savedAs;
    std::optional<int> _curWave;
    std::vector<Reward> _pickItems;
};

} // namespace zk
