#pragma once
#include "loaddata/Equip.h"
#include "module/common/UIUtilWidgets.h"
#include "state/item/ItemData.h"

namespace zk {

class Button;
class ListView;
struct ItemConfig;

// The tips of one piece of equipment: its scores, who can wear it, and everything that it gives. Its screen places one
// page for the piece and one for what is worn in the same slot.
class EquipTipPage : public Disposable {
public:
    static constexpr float Width = 286;

    EquipTipPage(Node* parent, const EquipTipsData& data);
    void dispose() override;

    Node* getRoot() const { return _root.get(); }
    float height() const { return _height; }
    const Ref<ItemData>& piece() const { return _item; }
    std::int64_t calcEquipPoint() const;
    std::int64_t calcEquipTotalPoint(std::int64_t score) const;
    void setContrast(std::string_view url); // an arrow beside its score

    // In a column at its right, the first on top.
    void addFuncBtns(const std::vector<EquipTipsData::Button>& buttons);
    bool hasSpine() const; // a look of its own
    void showSpine();

private:
    struct Section {
        std::string title, text;
        std::string icon{};          // beside the text
        std::vector<TextRun> runs{}; // after the text
    };
    std::vector<Section> sections() const;
    std::string expiry() const;
    Section skill() const;
    std::string base() const;
    std::string best(std::vector<ItemAttr> attrs, std::string_view before) const;
    std::vector<TextRun> gems() const;
    Section suit() const;

    void addHeader();
    void addFooter();
    std::string careerText() const;
    std::string slotText() const;
    float fillList(const std::vector<Section>& sections);
    void onSourceHandler();
    std::vector<Section> sources() const;
    void hideSpine();

    EquipTipsData _data;
    const ItemConfig* _cfg;
    Ref<ItemData> _item;
    int _slot;
    Ref<Node> _root, _list, _buttons, _contrast, _back;
    Ref<Button> _sourceBtn;
    UIUtil::ShowTips _spine;
    float _height = 0;
    bool _showsSource = false;
};

} // namespace zk
