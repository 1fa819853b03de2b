#pragma once
#include "module/UIModule.h"
#include "tables/Homeland.h"

namespace zk {

// How the four grades of banquets look; an unknown one looks like the first.
struct BanquetLook {
    std::string_view card, title, picture, venue;
    static const BanquetLook& of(int grade);
};
constexpr std::string_view BanquetTitle = "word/jiuyan_zi_gaojijiuyan2.png";
constexpr Color BanquetVeil{24, 22, 34, 135}; // over a picture, under words

// The grades of banquets side by side, each with the way to its details.
class BanquetMain : public UIModule {
protected:
    virtual std::vector<const BoozeGrade*> grades() const = 0;
    virtual std::string_view venue(int grade) const { return BanquetLook::of(grade).venue; }
    virtual void openDetails(int grade) = 0;

    void build() override;
    void doLoad(const Data& loadData) override;
};

} // namespace zk
