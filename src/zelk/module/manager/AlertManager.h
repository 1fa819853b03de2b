#pragma once
#include "core/AlertMode.h"
#include "core/Processable.h"
#include "engine/Node.h"
#include "module/manager/AlertShowManager.h"
#include "module/manager/AlertType.h"

#include <map>
#include <optional>

namespace zk {

// A question or a notice. Only the type, the content and the handler are needed mostly:
//
//     the<AlertManager>().showAlert({.alertType = AlertType::BUFF_REMOVE, .content = L("buffRemove"),
//                                    .finishHandler = {this, &BuffUI::onAnswer}});
struct AlertOptions {
    std::optional<std::string_view> alertType{};
    std::string content;                              // rich text
    Ref<Node> contentNode{};                          // or a node in its place
    Callback<void(AlertMode answer)> finishHandler{}; // answers once; a remembered answer comes at once
    AlertMode mode = AlertMode::YES_NO;               // any other one gives a single button, which answers OK
    std::string yesLabel{};
    std::string noLabel{};
    Size size{440, 235};
    float btnConY = -75; // of the buttons, from the middle of the box
    int layer = 13;
    std::string_view noShowTip{};             // an AlertNoShowTips, with a check box that stops the question
    bool noShowTipSelect = false;             // which starts ticked
    int noNeedShowMode = int(AlertMode::YES); // answers that are remembered
    float noNeedLbX = 15;
    Callback<void()> clickMaskHandler{}; // a tap beside the box, in place of closing it
    bool doNothing = false;              // such a tap closes without an answer
    float maskopacity = 180;
};

// The box of a question, from its opening to its answer.
class UIAlert : public NodeOf<UIAlert> {
public:
    explicit UIAlert(const AlertOptions& options);
    void answer(AlertMode mode);
    void cancel();
    bool isNoShowTips() const; // the check box is ticked
    bool isPointless() const;  // a question of a screen that has closed meanwhile

private:
    void addContent();
    void addButtons(Node* row);
    void addCheckBox(Node* row);
    void close();

    AlertOptions _options;
    std::string _alertType;
    std::string _noShowTip;
    Ref<Node> _noShowBox;
};

// Shows boxes, at most one of a type.
class AlertManager : public Disposable {
public:
    AlertManager();
    void dispose() override;
    // The box, or nothing when a remembered answer was given at once or a box of this type is shown already.
    UIAlert* showAlert(AlertOptions options);
    UIAlert* getAlert(std::string_view alertType) const;
    void clearAlert(std::string_view alertType); // without an answer
    void clearAlertAll();
    void onShowErrorAlert(const std::string& error);

private:
    void clearPointless();

    std::map<std::string, Ref<UIAlert>, std::less<>> _alert;
};

} // namespace zk
