/*
 * Shows one notice as a title over a list holding a single row of rich text, whose links lead
 * elsewhere in the game. The notice is the test one from the load data if there is one, else the
 * one BenefitManager holds. A tapped link goes to follow, which either answers with a tip or hands
 * it to LinkManager and then decides whether the benefit module has to close.
 */
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Benefit.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "state/activity/BenefitManager.h"
#include "state/player/FuncManager.h"

#include <cstdlib>

namespace zk {
namespace {

constexpr Size Board{800, 560}, View{720, 465};

// Links into activities that are over one day.
struct Closing {
    // Compared as text with the whole target of a link, so only an exact match counts.
    std::string_view link;
    int funcId;
    std::string_view text;
};
constexpr Closing Closings[] = {
    {"9055", 55, "开服活动已结束"}, {"9056", 55, "开服活动已结束"}, {"1081", 66, "特惠活动未开启"}};

} // namespace

// What is new in the game, with links to it.
class NoticeUpdatePanel : public BasePage {
public:
    explicit NoticeUpdatePanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("image/qifu_diban.png", Board);
        _root->add<Sprite9>("image/fuli_riqidida.png", Size{760, 56})->pos(0, 240);
        _title = _root->add<Label>("", 32.f)->outline({120, 30, 20, 255}, 2)->pos(0, 240);
        _list = _root->add<ListView>(View)->anchor(.5f, .5f)->pos(0, -30);
    }

protected:
    void doLoad(const Data& loadData) override {
        const auto& test = loadData.as<BenefitData>().testNoticeData;
        const NoticeConfig* notice = test ? &*test : the<BenefitManager>().getNoticeData();
        if (!notice) return;
        std::string text = notice->content;
        // A backslash followed by n is two characters in the content and becomes one real line
        // break. The search can resume at the same place because the replacement holds no
        // backslash.
        for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
        auto* row = new Node;
        auto* content = row->add<RichText>("", 20, Palette::COLOR_NEW_5)->wrap(View.width)->lineSpacing(3);
        content->set(text)->anchor(0, 0)->pos(0, 10)->onLink({this, &NoticeUpdatePanel::follow});
        _list->removeAllRows();
        // The height is only right once the text is set. The extra 20 leaves 10 below the text,
        // where it was placed, and 10 above.
        _list->append(row, {View.width, content->height() + 20});
        _list->reload();
        _title->text(notice->title);
    }

private:
    void follow(const LinkEvent& link) {
        // A link listed here is stopped only while its function is not open; otherwise it is
        // followed like the rest.
        for (const Closing& one : Closings)
            if (one.link == link.target && !the<FuncManager>().checkFuncOpenLevel(one.funcId))
                return the<TipsWordManager>().showWord(one.text);
        Ref<Object> self = this; // the hall would lie over the way to which it leads
        the<LinkManager>().gotoLink(link.target);
        // A target that does not start with a number becomes 0 here and is looked up as such.
        const LinkConfig* way = the<LinkManager>().getLinkCfg(std::atoi(link.target.c_str()));
        // Must come after gotoLink: a module that is still not open by now counts as refused, and
        // the hall then stays.
        bool isRefused = !way || (way->func == "OpenModule" && !the<ModuleManager>().isOpen(way->params.module));
        if (!isRefused && way->params.module != BenefitData::key) the<ModuleManager>().close(BenefitData::key);
    }

    Label* _title;
    ListView* _list;
};
ZK_PAGE(NoticeUpdatePanel)

} // namespace zk
