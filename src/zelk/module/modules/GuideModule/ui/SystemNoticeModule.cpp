/*
 * Shows a slanted list of tabs made from the HeraldConfig table and, beside it, the title, text,
 * picture and movie of the selected entry. `build` makes the nodes that `doLoad` fills; a tap on a
 * tab goes through `select` to `showDetail`. The selection counts from 1 while the vectors count
 * from 0, so each access subtracts one. The movie is disposed by hand wherever it is replaced or
 * the window goes.
 */
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Guide.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/util/Palette.h"
#include "tables/Main.h"

namespace zk {

// The functions to come: a tab for each, with its level, and beside them what the chosen one brings.
class SystemNoticeModule : public UIModule {
public:
    void dispose() override;

protected:
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void fillList();
    void addTab(int index);
    void select(int index);
    void showDetail();

    std::vector<HeraldConfig*> _entries; // in the order of their table
    // One highlight for each tab, at the same index as its entry. The nodes belong to the tabs, so
    // this list is emptied together with the rows.
    std::vector<Node*> _marks;
    int _selected = 1;
    ListView* _list = nullptr;
    RichText *_title = nullptr, *_text = nullptr;
    Sprite* _picture = nullptr;
    Node* _animation = nullptr;
    Ref<MoviePlayer> _movie;
};

ZK_MODULE(SystemNoticeModule)

namespace {

constexpr Size View{350, 380}, Tab{240, 85};
constexpr Point ViewAt{-395, -180}, PictureAt{78, 48}, MovieAt{75, 0};
// The list leans one way and each tab leans back by almost as much, so the column runs aslant
// while the tabs stay nearly straight.
constexpr float Slant = 21, SlantBack = -22;
constexpr int Shown = 4; // tabs below the selected one
constexpr std::uint32_t UsualMovie = 0x50710002;
constexpr Color TitleColor{255, 249, 84}, TextColor{90, 254, 73};

} // namespace

void SystemNoticeModule::build() {
    _root->add<Sprite>("image/xitongyugao_xitongyugaodi.png");
    _root->add<Button>("#common2plist/cm_but_guanbixiao_normal.png")
        ->pos(445, 198)
        ->onTap({this, &SystemNoticeModule::onClose});
    _list = _root->add<ListView>(View, Tab.height);
    _list->showBar(false);
    _list->anchor(0, 0)->pos(ViewAt)->skewX(Slant);
    // The same picture on both sides of the title: side 1 puts it at x = 6, side -1 mirrors it at
    // x = 256.
    for (float side : {1.f, -1.f})
        _root->add<Sprite>("image/juezhanhuashan_xiangyun.png")->scale(side, 1)->pos(131 - side * 125, 167);
    _title = _root->add<RichText>("", 26, TitleColor)->anchor(.5f, .5f)->pos(130, 167);
    _text = _root->add<RichText>("", 22, TextColor)->wrap(472)->align(Align::Centre)->anchor(.5f, .5f)->pos(57, -148);
    _animation = _root->add<Node>();
    _picture = _root->add<Sprite>("image/feisheng_icon_xianqi.png")->pos(PictureAt);
}

void SystemNoticeModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _entries = rowsOf<HeraldConfig>();
    // With six entries, an `openPage` of 9 becomes 6. An empty table gives 1, because std::max
    // keeps the upper bound from falling below the lower one, which std::clamp doesn't allow.
    _selected = std::clamp(loadData.as<SystemNoticeData>().openPage, 1, std::max(1, int(_entries.size())));
    fillList();
    GameUtil::updateMoney(_root.get());
    the<UIManager>().addUIShowEffect(_root.get(), {this, [] {}});
}

void SystemNoticeModule::doUnLoad(const Data& loadData) {
    // The exchange empties the member first, so `dispose` finds nothing left to dispose a second
    // time.
    if (_movie) std::exchange(_movie, nullptr)->dispose();
    UIModule::doUnLoad(loadData);
}

void SystemNoticeModule::dispose() {
    if (_movie) std::exchange(_movie, nullptr)->dispose();
    UIModule::dispose();
}

// ---- the tabs

void SystemNoticeModule::fillList() {
    _list->removeAllRows();
    _marks.clear();
    for (int index = 1; index <= int(_entries.size()); ++index) addTab(index);
    select(_selected);
    int count = int(_entries.size());
    // Stops the scrolling where the rows would run out. With ten entries, selecting 3 scrolls to
    // row 3, but 8 scrolls to row 10 - 4 = 6; with three entries the result would be negative and
    // becomes 1.
    _list->toRow(std::max(1, count - _selected - Shown >= 0 ? _selected : count - Shown));
}

void SystemNoticeModule::addTab(int index) {
    Ref<Node> item = new Node;
    item->size(Tab);
    auto* tab = item->add<Button>("image/tab_but_yeqian_normal.png")->anchor(0, .5f)->pos(0, Tab.height / 2);
    tab->swallow(false)->skewX(SlantBack);
    tab->onTap({this, [this, index] { select(index); }});
    _marks.push_back(tab->add<Sprite>("image/tab_but_yeqian_pressed.png")->pos(102, tab->height() / 2));
    auto* level = tab->add<Node>();
    GameUtil::numToPic(level, _entries[std::size_t(index) - 1]->openLevel, NumCol::GUIDENUM, 1);
    level->anchor(.5f, .5f)->pos(53, tab->height() / 2);
    // The word follows the number, so `numToPic` has to run before: a level 40 wide puts it at 53
    // + 20 + 50 = 123.
    tab->add<Sprite>("word/xitongyugao_zi_jikaiqi.png")
        ->color(Palette::COLOR_NEW_6)
        ->pos(53 + level->width() / 2 + 50, tab->height() / 2);
    _list->append(item.get(), Tab);
}

void SystemNoticeModule::select(int index) {
    _selected = index;
    for (std::size_t i = 0; i < _marks.size(); ++i) _marks[i]->visible(int(i) + 1 == index);
    showDetail();
}

// ---- the chosen one

void SystemNoticeModule::showDetail() {
    // Stands in when the table is empty and 1 is selected all the same. It is static because
    // `notice` refers to it.
    static const HeraldConfig::SysNotice none{};
    bool isThere = _selected >= 1 && _selected <= int(_entries.size());
    const auto& notice = isThere ? _entries[std::size_t(_selected) - 1]->sysNoticeData : none;
    _title->set(notice.SystemDetailedTitle);
    _text->set(notice.present);
    _picture->visible(!notice.image.empty());
    if (!notice.image.empty()) _picture->picture(notice.image);
    // The table's offsets serve both picture and movie, but each falls back to its own place when
    // one is left out.
    _picture->scale(notice.aniScaleX, notice.aniScaleY)
        ->pos(notice.aniX.value_or(PictureAt.x), notice.aniY.value_or(PictureAt.y));
    // This must come before the return below, or an entry without an animation would leave the
    // last one's movie undisposed.
    if (_movie) std::exchange(_movie, nullptr)->dispose();
    _animation->visible(!notice.animation.empty());
    if (notice.animation.empty()) return;
    MovieName movie(notice.animation);
    // A name that yields the id 0 is replaced by the usual movie.
    _movie = ZelkUtil::playMovie({.movieName = movie.id() ? movie : MovieName(UsualMovie),
                                  .parent = _animation,
                                  .action = notice.action,
                                  .direction = notice.direction,
                                  .loopTime = -1});
    _animation->scale(notice.aniScaleX, notice.aniScaleY)
        ->pos(notice.aniX.value_or(MovieAt.x), notice.aniY.value_or(MovieAt.y));
}

} // namespace zk
