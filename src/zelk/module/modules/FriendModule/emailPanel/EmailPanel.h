#pragma once
#include "module/BasePage.h"

namespace zk {

class Button;
class CheckBox;
class EmailProcessor;
class Label;
class ListRow;
class ListView;
class RichText;
class ScrollView;

// The player's mails, and beside them the chosen one with what is enclosed.
class EmailPanel : public BasePage {
public:
    explicit EmailPanel(Node* container);
    void dispose() override;

    void updatePanel();
    void updateAllListItem(); // each where it stands
    void updateEmailContentUI();
    void updateBtnsUI();

protected:
    void doLoad(const Data& loadData) override;

private:
    void addContent();
    void fillMail(ListRow& row);

    Ref<EmailProcessor> _processor;
    ListView* _list;
    ScrollView *_body, *_things;
    RichText* _text;
    Label *_sender, *_title;
    Node *_content, *_empty;
    CheckBox* _all;
    Button *_delete, *_receive;
};

} // namespace zk
