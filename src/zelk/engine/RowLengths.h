#pragma once
#include <vector>

namespace zk {

// Where the rows of a list begin. All are alike until one says otherwise. Finding a row and its place takes a few
// steps, however many there are, and a list of equal rows keeps nothing for them.
class RowLengths {
public:
    explicit RowLengths(float usual) : _usual(usual) {}

    void resize(int rows); // those that stay keep their lengths
    void clear();          // all are alike again
    int rows() const { return _rows; }
    void set(int row, float length); // from 0
    float of(int row) const { return _usual + (_own.empty() ? 0 : _own[std::size_t(row)]); }
    float before(int row) const; // the lengths of all rows before it
    float usual() const { return _usual; }

private:
    double sumOf(int row) const; // what `_sums` holds for a row, made from those before it

    float _usual;
    int _rows = 0;
    // How much longer than usual each row is; and sums over the last 1, 2, 4 ... rows, by the lowest bit of its number.
    std::vector<float> _own;
    std::vector<double> _sums;
};

} // namespace zk
