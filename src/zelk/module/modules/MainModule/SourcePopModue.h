#pragma once
#include "loaddata/Main.h"
#include "module/UIModule.h"

namespace zk {

// Tells where an item or a kind of money can be got: a row for each way, with a button that leads there.
class SourcePopModue : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    std::vector<SourcePopData::Row> rowsOf(const SourcePopData& data);
    void initWindow(const std::string& title, const std::vector<SourcePopData::Row>& rows);
};

} // namespace zk
