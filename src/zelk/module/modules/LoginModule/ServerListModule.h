#pragma once
#include "events/Net.h"
#include "module/UIModule.h"

namespace zk {

class Button;
class ListRow;
class ListView;
class Sprite9;

// All servers in pages: the account's own, the recommended ones, and then all, the newest first.
class ServerListModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    struct Page {
        std::string name;
        std::vector<ServerRecord> serverList{};
        int segId = 0, pageId = 0; // to ask for its servers; no pageId where there is nothing to ask
    };
    void resetData();
    void createPage();
    void createScrollBar(Point at);
    void fillPageButton(ListRow& row);
    void selectPage(int index);
    void showServerList();
    void onPageListRsp(int index, const std::vector<ServerRecord>& servers);
    void fillServers(ListRow& row);
    Node* createServerItem(Node* parent, const ServerRecord& server);
    void onSelectClick(const ServerRecord& server);

    std::vector<Page> _pages;
    std::optional<ServerRecord> _top;
    int _curIndex = 1;
    Ref<ListView> _pageList, _serverList;
    Ref<Sprite9> _thumb;
};

} // namespace zk
