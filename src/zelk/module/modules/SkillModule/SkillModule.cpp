#include "module/modules/SkillModule/SkillModule.h"

namespace zk {

ZK_MODULE(SkillModule)

namespace {

const TabScreen::Page Pages[] = {
    {1,
     "ActiveSkillPage",
     0,
     {"image/jineng_zhudong.png", "image/jineng_zhudong1.png"},
     {"word/jineng_zi_zhudong.png", "word/jineng_zi_zhudong1.png"}},
    {2,
     "PassiveSkillPage",
     0,
     {"image/jineng_beidong.png", "image/jineng_beidong1.png"},
     {"word/jineng_zi_beidong.png", "word/jineng_zi_beidong1.png"}},
};

} // namespace

SkillModule::SkillModule() : TabScreen("word/jineng_zi_jineng.png", Pages) {}

} // namespace zk
