/*
 * Reads table scripts with a small recursive parser. readTable() takes one statement after another
 * and Reader supplies the pieces: value() chooses by the first character and hands lists to
 * list(), which calls value() for each entry. All of them move one shared position and line
 * number. A fault is thrown from any depth and caught in readTable(), which reports it and has
 * recover() look for the next statement.
 */
#include "core/TableFile.h"

#include "base/Utf8.h"

#include <charconv>
#include <cmath>

namespace zk {
namespace {

// Bounds the recursion, so that deep nesting ends in a fault and not in a full stack. The
// outermost list has depth 0, so 33 levels can be read.
constexpr int DeepestList = 32;

struct Fault {
    int line;
    std::string text;
};

bool isNameStart(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }
bool isNamePart(char c) { return isNameStart(c) || (c >= '0' && c <= '9'); }

class Reader {
public:
    explicit Reader(std::string_view text) : _text(text) {}

    // Blanks and comments are skipped first, so a file that ends with them still counts as ended.
    bool atEnd() { return skip(), _at >= _text.size(); }
    std::size_t place() { return skip(), _at; }

    // On a mismatch only blanks have been passed, so callers can try one character after another.
    bool take(char c) {
        skip();
        if (_at >= _text.size() || _text[_at] != c) return false;
        ++_at;
        return true;
    }
    void expect(char c) {
        if (!take(c)) fail(std::string("'") + c + "' is missing");
    }
    // Empty when no name starts here, and then nothing but blanks is consumed.
    std::string_view name() {
        skip();
        std::size_t start = _at;
        if (_at < _text.size() && isNameStart(_text[_at]))
            while (_at < _text.size() && isNamePart(_text[_at])) ++_at;
        return _text.substr(start, _at - start);
    }
    // Goes on with the next line that begins something new; that may be the one where the fault was noticed.
    void recover(std::size_t entry) {
        // A text without an end stops before its line's end.
        if (_at < _text.size() && _text[_at] == '\n') ++_at, ++_line;
        // A missing '}' is noticed only at the next statement. After "t[1] = {a = 1" the reader
        // already stands on the t of the following line, so the start of the current line is tried
        // first.
        std::size_t line = _at == 0 ? std::string_view::npos : _text.rfind('\n', _at - 1);
        // It must lie behind the start of the faulty statement, or the same one would be read
        // again without end.
        if (line != std::string_view::npos && line + 1 > entry && line + 1 < _text.size() &&
            isNameStart(_text[line + 1])) {
            _at = line + 1;
            return;
        }
        // Otherwise the next line with a name in its first column is taken; indented lines are
        // passed over as part of the broken entry.
        while (_at < _text.size()) {
            if (_text[_at++] != '\n') continue;
            ++_line;
            if (_at < _text.size() && isNameStart(_text[_at])) return;
        }
    }
    [[noreturn]] void fail(std::string text) { throw Fault{_line, std::move(text)}; }

    // The depth is the number of lists around this value. A nil keeps the kind Nothing, which
    // readField() treats in a record like a field that isn't written.
    TableValue value(int depth = 0) {
        skip();
        TableValue read;
        read.line = _line;
        if (_at >= _text.size()) fail("the file ends in the middle of a value");
        char c = _text[_at];
        if (c == '{') return list(depth);
        if (c == '"' || c == '\'') {
            read.kind = TableValue::Text;
            read.text = quoted();
        } else if (c == '-' || c == '.' || (c >= '0' && c <= '9')) {
            number(read);
        } else {
            std::string_view word = name();
            if (word == "true" || word == "false") {
                read.kind = TableValue::Bool;
                read.number = double(read.whole = word == "true");
            } else if (word != "nil") {
                fail(word.empty() ? std::string("a value is missing") : "\"" + std::string(word) + "\" is no value");
            }
        }
        return read;
    }

    // [key] or .name, as an entry is assigned or a field is written.
    void key(TableValue::Field& field) {
        TableValue read = value(DeepestList + 1); // a list is no key
        expect(']');
        // A text key stays a text even if it looks like a number: ["12"] is not [12]. A key of 2.0
        // is taken as 2, while 2.5 is a fault.
        if (read.kind == TableValue::Text) field.name = std::move(read.text);
        else if (read.isWhole()) field.number = read.whole;
        else fail("a key is a text or a whole number");
    }

private:
    // A comment is skipped up to its line break but not past it, so that the next turn counts the
    // line.
    void skip() {
        while (_at < _text.size()) {
            char c = _text[_at];
            if (c == '\n') ++_line;
            if (c == ' ' || c == '\t' || c == '\r' || c == '\n') ++_at;
            else if (_text.substr(_at, 2) == "--") _at = std::min(_text.find('\n', _at), _text.size());
            else return;
        }
    }

    std::string quoted() {
        char end = _text[_at++];
        std::string text;
        while (true) {
            // A line break ends the search, so one forgotten quote can't swallow the entries
            // below.
            if (_at >= _text.size() || _text[_at] == '\n') fail("a text has no end");
            char c = _text[_at++];
            if (c == end) return text;
            if (c == '\\' && _at < _text.size()) {
                c = _text[_at++];
                // A backslash at the end of a line carries the text on to the next, which still
                // has to be counted.
                if (c == '\n') ++_line;
                text += c == 'n' ? '\n' : c == 't' ? '\t' : c == 'r' ? '\r' : c;
            } else {
                text += c;
            }
        }
    }

    void number(TableValue& read) {
        // The sign is taken off first because std::from_chars accepts neither the 0x nor a minus
        // for an unsigned number. So -0x10 is read as hex 10, which is 16, and negated at the end.
        bool negative = _text[_at] == '-';
        if (negative) ++_at;
        const char* start = _text.data() + _at;
        const char* end = _text.data() + _text.size();
        std::from_chars_result result{};
        read.kind = TableValue::Number;
        if (_text.substr(_at, 2) == "0x" || _text.substr(_at, 2) == "0X") {
            std::uint64_t hex = 0;
            result = std::from_chars(start + 2, end, hex, 16);
            // All 64 bits may be used: sixteen hex digits F become -1.
            read.whole = std::int64_t(hex);
            read.number = double(read.whole);
        } else {
            result = std::from_chars(start, end, read.number);
            std::int64_t whole = 0;
            // Read a second time as an integer, since a double is exact only up to 2^53; an id
            // such as 9007199254740993 would lose its last digit.
            auto exact = std::from_chars(start, end, whole);
            // The exact reading counts only if it ends where the double did. For 1e3 it stops
            // after the 1, so the double's 1000 is used. The bound keeps the cast in range; beyond
            // it the whole part is 0.
            read.whole = exact.ptr == result.ptr && exact.ec == std::errc() ? whole
                         : std::abs(read.number) < 9e18                     ? std::int64_t(read.number)
                                                                            : 0;
        }
        if (result.ec != std::errc()) fail("a number can't be read");
        _at = std::size_t(result.ptr - _text.data());
        // Negated as unsigned, because the lowest 64-bit number has no positive counterpart and
        // would overflow.
        if (negative) read.number = -read.number, read.whole = std::int64_t(-std::uint64_t(read.whole));
    }

    TableValue list(int depth) {
        if (depth > DeepestList) fail("lists lie too deep in each other");
        TableValue read;
        read.kind = TableValue::List;
        read.line = _line;
        expect('{');
        // Counts only the entries without a key: in {5, a = 1, 6} the 5 gets number 1 and the 6
        // number 2.
        std::int64_t place = 0;
        // Checked before each entry, which allows an empty list as well as a comma after the last
        // entry.
        while (!take('}')) {
            TableValue::Field& field = read.fields.emplace_back();
            std::size_t start = _at;
            int line = _line;
            if (take('[')) {
                key(field);
                expect('=');
            } else if (std::string_view word = name(); !word.empty() && take('=')) {
                field.name = word;
            } else {
                // A word without '=' behind it was a value, like the true in {true, 5}, so it is
                // read again from the start. The line goes back too, as the blanks may have held
                // line breaks.
                _at = start;
                _line = line;
                field.number = ++place;
                field.inPlace = true;
            }
            field.value = value(depth + 1);
            int end = _line; // where a missing end belongs
            if (take(',') || take(';')) continue;
            if (!take('}')) throw Fault{end, "'}' is missing"};
            break;
        }
        return read;
    }

    std::string_view _text;
    std::size_t _at = 0;
    int _line = 1;
};

} // namespace

// Null if no entry has that name; of two with the same name the first counts.
const TableValue* TableValue::find(std::string_view name) const {
    for (const Field& field : fields)
        if (field.name == name) return &field.value;
    return nullptr;
}

void readTable(std::string_view text, const std::function<void(TableValue::Field&)>& onEntry,
               const std::function<void(int, std::string_view)>& onFault) {
    Reader reader(text);
    while (!reader.atEnd()) {
        // Marks where this statement begins, so that recover() can be sure to get past it.
        std::size_t start = reader.place();
        try {
            std::string_view word = reader.name();
            if (word.empty()) reader.fail("this is no part of a table");
            if (word == "return") { // the table itself, or its name
                // Reading ends here; whatever follows the returned name is ignored.
                if (!reader.take('{')) return void(reader.name());
                reader.fail("the table is written before it is returned");
            }
            if (word == "local") {
                word = reader.name();
                reader.expect('=');
                TableValue whole = reader.value();
                // Entries written inside the braces are handed out only once the whole value has
                // been read, so a fault within it loses them all. An empty {} hands out nothing.
                for (TableValue::Field& field : whole.fields) onEntry(field);
                continue;
            }
            TableValue::Field entry;
            if (reader.take('[')) reader.key(entry);
            else if (reader.take('.')) entry.name = reader.name();
            else reader.fail("an entry has no key");
            reader.expect('=');
            entry.value = reader.value();
            onEntry(entry);
        } catch (const Fault& fault) {
            onFault(fault.line, fault.text);
            reader.recover(start);
        }
    }
}

} // namespace zk
