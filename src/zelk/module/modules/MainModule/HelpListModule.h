/*
 * Keeps its own copy of the list and the number of the text on view, from 1 on with 0 for none, so
 * that the arrows can step from it.
 */
#pragma once
#include "loaddata/Main.h"
#include "module/UIModule.h"

namespace zk {

class Button;
class Label;
class ScrollView;
class RichText;

// Titled help texts to leaf through.
class HelpListModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void createPage();
    Button* addArrow(Node* window, int direction);
    void show(int index);

    HelpListData _data;
    int _index = 0;
    Ref<Label> _title;
    Ref<ScrollView> _view;
    Ref<RichText> _body;
    Ref<Button> _back, _on;
};

} // namespace zk
