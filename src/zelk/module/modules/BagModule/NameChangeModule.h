#pragma once
#include "module/UIModule.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"

namespace zk {

class EditBox;
class RichText;

// A new name for the role, or for the guild that the player leads. It takes a rename card, or what one costs.
class NameChangeModule : public UIModule {
public:
    // What may be kept of a typed name: at most ten letters or five Chinese characters.
    static std::string accepted(std::string_view typed);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void addField(Node* window);
    void onEdited();
    void showName();
    void onConfirm();
    void buyCard();
    void onChanged(const GCChangeNameRsp&);

    ItemId _card = 0;
    std::string _name;
    EditBox* _edit = nullptr;
    RichText* _shown = nullptr;
    bool _hasTyped = false;
};

} // namespace zk
