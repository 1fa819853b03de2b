/*
 * Declares the purchase popup, whose price and limit both follow from the load data and the chosen
 * units.
 */
#pragma once
#include "core/AlertMode.h"
#include "loaddata/Role.h"
#include "module/UIModule.h"

namespace zk {

class Label;
class RichText;
class SetNumbBar;

// Buys one currency with another.
class BuyPopModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    std::int64_t balance() const;
    std::int64_t most() const; // that he can buy
    std::int64_t price() const { return _data.moneyCount * _units; }
    void showBalance();
    void onCount(std::int64_t goods);
    void onBuy();
    void onAnswer(AlertMode answer);

    BuyPopData _data;
    // Units, not goods: 3 units of 10 goods are 30 goods.
    std::int64_t _units = 1;
    // Null until doLoad has made the label, which onCount checks.
    Ref<Label> _price;
    RichText* _held = nullptr;
    SetNumbBar* _count = nullptr;
};

} // namespace zk
