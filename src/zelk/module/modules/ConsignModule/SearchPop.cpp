/*
 * A window in which the player sets conditions for equipment and starts a search. Each box shows
 * what the processor holds at present, while new choices wait in _picks until the search button
 * writes them over and runs the search. The reset button instead clears the processor's own
 * conditions at once. Since the processor is shared by reference with the caller, conditions
 * outlast the window.
 */
#include "module/modules/ConsignModule/SearchPop.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/choice/UIDownListBox.h"
#include "module/common/window/Window.h"
#include "module/modules/ConsignModule/ConsignModule.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

namespace {

using Search = BuyPanelProcessor;
constexpr Size WindowSize{510, 404}, Content{470, 250}, AnswerSize{170, 54};
constexpr float ContentY = 14, AnswerY = -150, BoxWidth = 117, BoxFromLabel = 83;

// Places count from the lower left corner of the content. Boxes without a label stand under the one before.
struct Field {
    Search::Condition condition;
    std::string_view label;
    Point at;
};
// The rows stand 46 apart, from 214 down to 30, in two columns at 24 and 248.
constexpr Field Fields[] = {
    {Search::equipType, "consign_pop_typeEquip", {24, 214}},
    {Search::career, "consign_pop_career", {248, 214}},
    {Search::equipQuality, "consign_pop_qualityEquip", {24, 168}},
    {Search::equipLevel, "consign_pop_gradeEquip", {248, 168}},
    {Search::peerless1, "consign_pop_godPro", {24, 122}},
    {Search::peerless2, "", {24, 76}},
    {Search::peerless3, "", {24, 30}},
};

// The player tells it in lists to choose from; only the search itself takes up what he has chosen.
class SearchPop : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<SearchPopData>();
        // The caller may leave the processor out; the boxes need one for their present values.
        if (!_data.processor) _data.processor = new BuyPanelProcessor;
        _picks.clear();
        auto* window = _root->add<Window>(WindowSize, "word/jishou_zi_sousuo.png", WindowType::SecondLevel);
        window->onClose({this, &SearchPop::onClose});
        _content = ConsignModule::createComBg(window, Content)->pos(0, ContentY)->add<Node>();
        addFields();
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("consign_buy_searchEquip"))
            ->size(AnswerSize)
            ->pos(-117, AnswerY)
            ->onTap({this, &SearchPop::onSearch});
        window->add<Button>(UIUtil::BLUE, L("consign_buy_resert"))
            ->size(AnswerSize)
            ->pos(117, AnswerY)
            ->onTap({this, &SearchPop::onReset});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &SearchPop::onClose});
    }

private:
    void addFields() {
        for (const Field& field : Fields) addField(field);
    }
    void addField(const Field& field) {
        if (!field.label.empty())
            _content->add<Label>(L(field.label), 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(field.at);
        // What the box reports is a place in the menu, not the menu's value. That place goes into
        // _picks and on to setCondition, and getCondition must give back the same for the right
        // line to be selected.
        DownListOptions options{.width = BoxWidth, .selected = _data.processor->getCondition(field.condition)};
        for (int value : Search::getMenu(field.condition))
            options.texts.push_back(Search::nameOf(field.condition, value));
        _content
            ->add<UIDownListBox>(
                options, Callback<void(int)>{this, [this, one = field.condition](int index) { _picks[one] = index; }})
            ->hostPanel(_root.get())
            ->pos(field.at.x + BoxFromLabel, field.at.y);
    }

    void onSearch() {
        // Conditions have to be in the processor before doSearch, and the caller is told only
        // after it, when there is something to show.
        for (auto [condition, index] : _picks) _data.processor->setCondition(condition, index);
        _data.processor->doSearch();
        _data.onSearch();
        onClose();
    }
    void onReset() {
        _data.processor->restConditions();
        // Choices made before the reset would otherwise be written back by the next search.
        _picks.clear();
        // The boxes read their selection only when made, so they are built anew to show the
        // cleared conditions.
        _content->removeChildren();
        addFields();
    }

    SearchPopData _data;
    // Holds only the boxes touched since loading or the last reset; a later choice replaces the
    // earlier one, and conditions not in here stay as they are.
    std::map<Search::Condition, int> _picks;
    Node* _content = nullptr;
};

ZK_MODULE(SearchPop)

} // namespace
} // namespace zk
