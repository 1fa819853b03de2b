#pragma once
#include "loaddata/Role.h"
#include "module/UIModule.h"

namespace zk {

// What the player can do with another one whom he has tapped.
class PlayerMenuModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    struct Entry {
        std::string_view textKey;
        std::function<void()> action;
    };
    std::vector<Entry> entries();
    void openAndClose(std::string_view module, const Data& loadData);
    // Asks first. What he is to the player then changes.
    std::function<void()> change(std::string_view questionKey, std::function<void(const PlayerId& id)> change);
    void show(const std::vector<Entry>& entries);

    PlayerMenuData _data;
};

} // namespace zk
