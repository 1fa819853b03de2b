#pragma once
#include "module/common/activity/ActivityHead.h"
#include "module/common/activity/ActivityPage.h"

namespace zk {

// An activity's page with its head on top. What it adds stands below, in Below around (0, BelowY):
//
//     class GiftPanel : public HeadedPage {
//         explicit GiftPanel(Node* container) : HeadedPage(container) {
//             _list = _root->add<ListView>(Below, 112)->gap(6)->pos(0, BelowY);
//         }
//         void draw() override {
//             HeadedPage::draw();
//             _head->progress(...);
class HeadedPage : public ActivityPage {
public:
    static constexpr float HeadHeight = 108, Gap = 6, BelowY = -(HeadHeight + Gap) / 2;
    static constexpr Size Below{Room.width, Room.height - HeadHeight - Gap};

    explicit HeadedPage(Node* container);

protected:
    void draw() override { _head->show(cfg()); }

    ActivityHead* _head;
};

} // namespace zk
