#pragma once
#include "module/common/looks/LookSide.h"
#include "protocol/Records.h"

namespace zk {

class Button;
class Label;
class RichText;
class Sprite;

// Beside a look of the wardrobe: what it gives, what wearing it takes, how it is won, and the way there.
class ChangeSkinDetail : public NodeOf<ChangeSkinDetail, LookSide> {
public:
    enum ShowType { Single = 1, Level, Suit };

    ChangeSkinDetail();
    void updateAttrList(const std::vector<ItemAttr>& attrs, ShowType type); // raised by the wardrobe's level
    void updateConditionListView(const std::string& text);
    void showTitle(int titleId, ItemId titleItemId);                      // that a suit brings, in place of conditions
    void updateSoureceListView(const std::string& text, float space = 3); // an empty one hides the section
    void updateLink(bool isSuit, bool isRed, bool isDone);
    void onLink(Callback<void()> handler);

private:
    RichText* addList(Node* section, float top, float height);

    Label *_tip, *_conditionTitle;
    Node *_conditions, *_sources, *_reward;
    RichText *_conditionText, *_sourceText;
    Button* _link;
};

} // namespace zk
