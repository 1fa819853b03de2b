#pragma once
#include "module/common/window/FullScreenModule.h"
#include "tables/Contests.h"

#include <map>

namespace zk {

class ListRow;
class ListView;

// What is reached in the season of a battle, and the prize of each grade.
class SeasonRewards : public FullScreenModule {
protected:
    struct Season {
        std::string heading{};
        std::string_view listTitle{}; // a picture above the grades, none without one
        int score = 0;
        std::vector<const SeasonGrade*> grades{};                 // by rising score
        std::map<int, bool> taken{};                              // true for a grade, from 1, whose prize is taken
        std::vector<std::pair<std::string, std::string>> facts{}; // captions and values
    };
    virtual Season season() const = 0;
    virtual void claim(int grade) = 0;
    template <class Answer> void onSeason(const Answer&) { renew(); } // it goes on, or another one begins

    void registerAll(bool isRegister) override;
    std::string_view titleName() const override { return "word/saijiduanweijiangli_zi.png"; }
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void renew();
    void addOwn();
    void fillRow(ListRow& row);
    void onError(const struct GCError&);

    Season _season;
    Node* _own = nullptr; // how far he has come
    ListView* _list = nullptr;
    int _asked = 0; // a grade whose prize isn't confirmed yet
};

} // namespace zk
