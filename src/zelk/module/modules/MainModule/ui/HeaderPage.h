#pragma once
#include "module/BasePage.h"

#include <vector>

namespace zk {

class HeaderUI;

// A page for portraits that are put together from single pieces. It takes them away with itself.
class HeaderPage : public BasePage {
public:
    HeaderPage();
    ~HeaderPage() override;

    Ref<HeaderUI> updateUI(Ref<HeaderUI> ui = {}); // the same one, or a new one on the main screen
    static void removeUI(std::vector<Ref<HeaderUI>>& uis);

protected:
    void onUnload() override;

private:
    std::vector<Ref<HeaderUI>> _uis;
};

} // namespace zk
