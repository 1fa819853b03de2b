/*
 * Shows the winners as lines that rise in an endless circle, below the time that is left for the
 * activity. Each broadcast replaces the whole list: its handler turns the wins into lines, starts
 * again from the first and, if they do not all fit, repeats a step that lifts the list by one row.
 * At the end of a step _first moves on and showRows puts the list back in place, so eight row
 * nodes serve a list of any length.
 */
#include "base/Format.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/common/Countdown.h"
#include "module/common/NpcTips.h"
#include "module/util/Palette.h"
#include "protocol/LuckyCard.h"
#include "state/item/BagManager.h"

#include <cmath>

namespace zk {

using namespace Palette;

namespace {

constexpr int Rows = 7;
// A step lasts Every seconds, and the last Rising of them are movement: 1 second at rest, then 1
// second upwards.
constexpr float RowHeight = 56, RowWidth = 335, Every = 2, Rising = 1;
constexpr Size View{350, Rows* RowHeight};
constexpr double LeastTimes = 2; // of gold that is told of

using Line = std::vector<TextRun>;
Line lineOf(const LuckyCardWin& win, const ItemConfig* item) {
    std::string text = format("#4e6070花费#de40de%d#4e6070元宝翻开卡牌，获得#de40de", win.putInto);
    // An item is told by its name, gold by its multiplier and its amount rounded up, so 74.2 is
    // told as 75.
    text +=
        item ? item->name : format("%.1f倍#4e6070奖励,共计#de40de%.0f#4e6070元宝", win.rate, std::ceil(win.getGold));
    Line line = RichText::parse(text);
    line.insert(line.begin(), {.text = "[" + win.name + "]", .color = COLOR_NEW_6}); // a name is no markup
    return line;
}

} // namespace

// Who has won what at the lucky cards, as the server tells it: the lines rise by themselves when there are many.
class LuckCardRecordPanel : public BasePage {
public:
    explicit LuckCardRecordPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{View.width + 16, 504})->pos(0, -18);
        _root->add<Sprite9>("image/xingyunkapai_di3.png", Size{View.width, 50})->pos(0, 200);
        _root->add<Sprite>("word/xingyunkapai_zi_quanqu.png")->pos(0, 202);
        _root->add<Label>("活动剩余时间:", 18, COLOR_NEW_6)->anchor(1, .5f)->pos(-24, 158);
        _left = _root->add<Countdown>(18.f, COLOR_Q_3)->anchor(0, .5f)->pos(-18, 158);
        auto* view = _root->add<ClipNode>(View)->anchor(.5f, 1)->pos(0, 134);
        _list = view->add<Node>();
        for (int row = 0; row <= Rows; ++row) {
            _rows[row] = _list->add<RichText>("", 18, COLOR_NEW_5)->wrap(RowWidth)->anchor(0, 1);
            _rows[row]->pos((View.width - RowWidth) / 2, View.height - RowHeight * float(row));
        }
        _nobody = _root->add<NpcTips>("暂无中奖记录", NpcTipsOptions{.scale = .7f})->pos(0, -70);
    }

protected:
    void registerAll(bool isRegister) override {
        BasePage::registerAll(isRegister);
        registerCmd(&LuckCardRecordPanel::onGCSecretCardDataRsp, isRegister);
        registerCmd(&LuckCardRecordPanel::onGCSecretCardBroadRsp, isRegister);
    }

private:
    void onGCSecretCardDataRsp(const GCSecretCardDataRsp& told) { _left->until(double(told.closeTime)); }

    void onGCSecretCardBroadRsp(const GCSecretCardBroadRsp& told) {
        _lines.clear();
        for (const LuckyCardWin& win : told.broadcast) {
            const ItemConfig* item = win.itemId ? the<BagManager>().getCfg(win.itemId) : nullptr;
            // A win is left out if it has no known item and its rate is below 2.
            if (item || win.rate >= LeastTimes) _lines.push_back(lineOf(win, item));
        }
        _first = 0;
        // An earlier repeat would otherwise run on beside the new one and move the same node.
        _list->stopActions();
        showRows();
        if (_lines.size() <= Rows) return;
        auto next = [this] {
            _first = (_first + 1) % _lines.size();
            showRows();
        };
        _list->run(sequence({delay(Every - Rising), moveBy(Rising, {0, RowHeight}), call({this, next})})->forever());
    }

    void showRows() {
        _list->pos(0, 0);
        _nobody->visible(_lines.empty());
        for (std::size_t row = 0; row <= Rows; ++row) {
            std::size_t line = _first + row;
            bool isThere = line < _lines.size() || _lines.size() > Rows;
            _rows[row]->set(isThere ? _lines[line % _lines.size()] : Line());
        }
    }

    Countdown* _left;
    Node* _list;
    RichText* _rows[Rows + 1]; // one more comes up from below
    NpcTips* _nobody;
    std::vector<Line> _lines;
    std::size_t _first = 0; // the uppermost one
};
ZK_PAGE(LuckCardRecordPanel)

} // namespace zk
