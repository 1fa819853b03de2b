#pragma once
#include "loaddata/Common.h"
#include "module/UIModule.h"

namespace zk {

class ListRow;

// Lines of rich text under a title.
class RecordListModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    int rowCount() const { return int(_data.labelInfo.size()); }
    void fillRow(ListRow& row);

    RecordListData _data;
    float _width = 0; // of the rows
};

} // namespace zk
