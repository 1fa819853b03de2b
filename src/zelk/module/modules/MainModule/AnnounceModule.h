#pragma once
#include "engine/RichText.h"
#include "module/UIModule.h"

namespace zk {

// Tells what the day brings: four texts that follow the days of the server and of the player.
class AnnounceModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override;

protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void onPathHandler(const LinkEvent& link);
};

} // namespace zk
