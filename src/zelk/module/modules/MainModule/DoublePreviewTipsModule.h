#pragma once
#include "engine/Movie.h"
#include "module/UIModule.h"

namespace zk {

// What an item leads to: two figures, the second one the best of its kind.
class DoublePreviewTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Panel {
        std::uint32_t spine = 0;
        float x = 0;
        int zorder = 0;
        std::string_view title{}; // a picture
        std::string name{}, cdt{};
        bool canClose = false;
    };
    void createPanel(const Panel& panel);

    std::vector<Ref<MoviePlayer>> _figures;
};

} // namespace zk
