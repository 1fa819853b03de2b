#pragma once
#include "module/common/tree/FoldingNode.h"
#include "state/growth/GrowthvaryEntry.h"

#include <optional>

namespace zk {

class Label;
class Sprite;

// A fashion, a skin or a suit in a tree of them: its picture, its name, and how far the player has come with it.
class FashionTreeChildNode : public FoldingEntry {
public:
    FashionTreeChildNode(Size size, GrowthvaryEntry* entry);

    GrowthvaryEntry* entry() const { return _entry.get(); }
    void setRoleClickHandler(Callback<void(ItemId)> handler); // of its picture
    void showCanCompoundIcon(bool can);
    virtual void showState(const SkinState& state); // while the player has it, nothing is told but that he wears it
    void setSelected(bool selected, bool opens = false) override;

protected:
    void tellState(std::string_view text, bool isGood);

private:
    Ref<GrowthvaryEntry> _entry;
    Sprite* _border = nullptr;
    Sprite* _worn;
    Label* _state;
};

// All looks by their lines, which fold. The entries of a line are made when it is first opened. Screens tell in a
// subclass whom they ask about them.
class LookTree : public NodeOf<LookTree, UITree> {
public:
    explicit LookTree(Size view, float titleSize = 24) : NodeOf(view), _titleSize(titleSize) {}

    void initMenuList(const std::vector<GrowthvaryMenu>& menu);        // adds what it doesn't have yet
    void updateMenuState(std::optional<int> type = {});                // of that line, or of all
    void setSelectPage(int type);                                      // opens the line
    void setSelectItem(const GrowthvaryEntry* entry);                  // as a tap on it does, in sight
    LookTree* onSelectData(Callback<void(GrowthvaryEntry*)> handler) { // nothing for a line without entries
        return _onSelectData = std::move(handler), this;
    }

protected:
    virtual const std::map<int, std::vector<Ref<GrowthvaryEntry>>>& entries() const = 0;
    virtual SkinState stateOf(const GrowthvaryEntry& entry) const = 0;
    virtual bool isRed(const GrowthvaryEntry& entry) const = 0;
    virtual bool isLineRed(int) const { return false; } // one without entries
    virtual std::string titleOf(const GrowthvaryMenu& line) const { return line.name; }
    virtual Ref<FashionTreeChildNode> makeRow(Size size, GrowthvaryEntry* entry) {
        return new FashionTreeChildNode(size, entry);
    }

private:
    struct Line {
        GrowthvaryMenu menu;
        FoldingNode* node;
        std::vector<FashionTreeChildNode*> rows{};
    };
    Line* find(int type);
    const std::vector<Ref<GrowthvaryEntry>>& entriesOf(const Line& line) const;
    void initNodeChild(Line& line);
    void update(Line& line);
    void open(Line& line);
    void onMenu(TreeNode* node);
    void onRow(TreeNode* node);

    float _titleSize;
    std::vector<Line> _lines;
    const GrowthvaryEntry* _chosen = nullptr; // stays marked while its line is folded
    Callback<void(GrowthvaryEntry*)> _onSelectData;
};

} // namespace zk
