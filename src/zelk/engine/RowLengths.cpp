/*
 * Keeps running sums of how far rows differ from the usual length in a binary indexed tree, so
 * that changing a row and finding the place of one both take a logarithmic number of steps.
 */
#include "engine/RowLengths.h"

#include <algorithm>

namespace zk {
namespace {

int lowestBit(int number) { return number & -number; }

} // namespace

double RowLengths::sumOf(int row) const {
    int number = row + 1;
    double sum = _own[std::size_t(row)];
    // Row 7 has number 8, whose sum spans eight rows: its own extra plus the sums at 7, 6 and 4.
    for (int part = row; part > number - lowestBit(number); part -= lowestBit(part))
        sum += _sums[std::size_t(part) - 1];
    return sum;
}

void RowLengths::resize(int rows) {
    _rows = std::max(0, rows);
    if (_own.empty()) return;
    int known = std::min(_rows, int(_own.size()));
    _own.resize(std::size_t(_rows));
    _sums.resize(std::size_t(_rows));
    // Upward, since each new sum is made from sums of lower rows.
    for (int row = known; row < _rows; ++row) _sums[std::size_t(row)] = sumOf(row);
}

void RowLengths::clear() {
    _own.clear();
    _sums.clear();
}

void RowLengths::set(int row, float length) {
    if (row < 0 || row >= _rows || length == of(row)) return;
    if (_own.empty()) {
        _own.resize(std::size_t(_rows));
        _sums.resize(std::size_t(_rows));
    }
    float more = length - of(row);
    _own[std::size_t(row)] = length - _usual;
    for (int part = row + 1; part <= _rows; part += lowestBit(part)) _sums[std::size_t(part) - 1] += more;
}

float RowLengths::before(int row) const {
    double more = 0;
    if (!_own.empty())
        for (int part = std::min(row, _rows); part > 0; part -= lowestBit(part)) more += _sums[std::size_t(part) - 1];
    return float(double(row) * _usual + more);
}

} // namespace zk
