#pragma once
#include "base/Instance.h"
#include "engine/Movie.h"

#include <map>
#include <set>

namespace zk {

// The definition tables of movies, "animation/ID/ID", each read when its movie is first asked for.
class MovieTables : public Object {
public:
    MovieTables();

    // The entry to play. Without an action it is the second, or the lowest that the table has; an action or direction
    // that it lacks gives way to one that it has; a movie without a table gets an entry that suits its kind, and one
    // with a damaged table shows nothing.
    MovieEntry entry(const MovieName& name, int action, int direction);
    bool hasTable(const MovieName& name);
    // Ahead of use; the folder names the movie.
    void loadMovieCfg(std::string_view folder) {
        table(MovieName(folder.ends_with('/') ? folder.substr(0, folder.size() - 1) : folder).id());
    }

private:
    struct Table {
        std::map<std::pair<int, int>, MovieEntry> entries; // by action and direction
        bool isDamaged = false;
    };
    const Table& table(std::uint32_t id);
    std::map<std::uint32_t, Table> _tables;
};

} // namespace zk
