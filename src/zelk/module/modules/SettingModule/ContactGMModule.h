#pragma once
#include "module/UIModule.h"

namespace zk {

class CheckBox;
class EditBox;
class Label;

// Writes to those who run the game: advice, or a fault. What was typed stays while the form is kept.
class ContactGMModule : public UIModule {
protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void addKinds();
    void addContent();
    EditBox* addLine(std::string_view key, float y);
    void choose(int kind);
    void onTitleTyped();
    void onContentTyped();
    void onSend();
    std::string question(const std::string& title, const std::string& content) const;

    CheckBox* _kinds[2]{};
    EditBox *_title = nullptr, *_number = nullptr, *_contentBox = nullptr;
    Label* _contentText = nullptr;
    std::string _content;
    int _kind = 0; // 1 advice, 2 a fault, 0 for none
};

} // namespace zk
