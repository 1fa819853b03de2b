/*
 * Puts one word picture on the page's root, whatever data it is loaded with.
 */
#include "module/modules/CopyModule/fairyland/FairylandCountdownPage.h"

#include "engine/Sprite.h"

namespace zk {

void FairylandCountdownPage::doLoad(const Data&) { _root->add<Sprite>("word/yuxuxianjing_zi_shuaxin.png"); }

ZK_PAGE(FairylandCountdownPage)

} // namespace zk
