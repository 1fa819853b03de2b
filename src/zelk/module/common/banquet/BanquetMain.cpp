/*
 * Shows the grades of banquets as cards, two in a row, each with its numbers, price and place and
 * a button to its details. A subclass supplies the grades and opens the details; the pictures and
 * default places come from a fixed table here. A grade is known by its position in the list,
 * counted from 1, and that number ties together the record, the look, the venue and the tap.
 */
#include "module/common/banquet/BanquetMain.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"

namespace zk {

using namespace Palette;

namespace {
constexpr Size WindowSize{788, 540}, Card{363, 233};
constexpr Color Edge{20, 30, 38, 255};
// In the order of the grades, since of() takes the entry at grade - 1.
constexpr BanquetLook Looks[] = {
    {"image/wenxingbeijing.png", "word/jiuyan_zi_weixingjiuyan.png", "image/jiuyan_wenxingjiuyan.png", "西区"},
    {"image/gaojibeijing.png", "word/jiuyan_zi_gaojijiuyan1.png", "image/jiuyan_gaojijiuyan.png", "东区"},
    {"image/haohuabeijing.png", "word/jiuyan_zi_haohuajiuyan.png", "image/jiuyan_haohuajiuyan.png", "中心"},
    {"image/haitianbeijing.png", "word/jiuyan_zi_haitianjiuyan.png", "image/jiuyan_haitianyanyi.png", "大殿"}};
} // namespace

// Grades 1 to 4 find their own entry; 0 or 5 get the first, so the index never leaves the table.
const BanquetLook& BanquetLook::of(int grade) {
    return Looks[grade >= 1 && grade <= int(std::size(Looks)) ? grade - 1 : 0];
}

void BanquetMain::build() {
    auto* window = _root->add<Window>(WindowSize, BanquetTitle, WindowType::SecondLevel);
    window->onClose({this, &BanquetMain::onClose});
    std::vector<const BoozeGrade*> all = grades();
    for (int grade = 1; grade <= int(all.size()); ++grade) {
        const BoozeGrade& cfg = *all[std::size_t(grade) - 1];
        const BanquetLook& look = BanquetLook::of(grade);
        // Two columns around the middle: grade 1 stands at (-181.5, 96.5), grade 4 at (181.5,
        // -136.5). The window has room for two rows; a fifth card would be centred at -369.5,
        // below its lower edge at -270.
        auto* card = window->add<Node>()->pos(Card.width * (float((grade - 1) % 2) - .5f),
                                              -20 - Card.height * (float((grade - 1) / 2) - .5f));
        Size inner{Card.width - 8, Card.height - 8};
        card->add<Sprite>(look.card)->size(inner);
        card->add<ColorLayer>(BanquetVeil, inner)->anchor(.5f, .5f);
        card->add<Sprite>(look.title)->scale(1.2f)->anchor(0, .5f)->pos(-160, 84);
        std::pair<std::string_view, std::string> lines[] = {
            {"酒桌数量：", std::to_string(cfg.tableNum) + "桌"},
            {"容纳人数：", std::to_string(cfg.containNum * cfg.tableNum) + "人"},
            {"酒席价格：", std::to_string(cfg.costMoney.amount)},
            {"酒席地点：", std::string(venue(grade))}};
        for (int i = 0; i < 4; ++i) {
            float y = 46 - 28 * float(i), x = -160;
            x += card->add<Label>(lines[i].first, 18, COLOR_Q_9)->outline(Edge)->anchor(0, .5f)->pos(x, y)->width();
            if (i == 2) {
                bool isBound = cfg.costMoney.currency == RoleProp::bindGold;
                card->add<Sprite>(isBound ? "#common2plist/icon_bangdingyuanbao.png" : "#common2plist/icon_yuanbao.png")
                    ->scale(.6f)
                    ->pos(x + 14, y);
                x += 32;
            }
            card->add<Label>(lines[i].second, 18, COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(x, y);
        }
        card->add<Button>(UIUtil::GREEN)
            ->face("word/jiuyan_zi_yuyuexiangqing.png")
            ->size(137, 52)
            ->pos(96, -80)
            ->onTap({this, [this, grade] { openDetails(grade); }});
    }
}

void BanquetMain::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &BanquetMain::onClose});
}

} // namespace zk
