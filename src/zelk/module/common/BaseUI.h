/*
 * Lets the pieces of a panel be reached by name. init() attaches the panel to its parent before
 * create() fills it, and the getters share one find(), which answers an unknown name with an empty
 * value. Adding a part or movie under a taken name keeps the first one, while the setters replace
 * what was there. Movies are disposed when replaced or when the panel ends; nodes merely leave the
 * table unless delNd() is told to remove them.
 */
#pragma once
#include "base/Log.h"
#include "engine/Movie.h"

#include <map>

namespace zk {

// A panel that keeps parts, movies, handlers and values under names. A handler is looked up when it is called, so it
// may be set after the panel has been built.
class BaseUI : public NodeOf<BaseUI> {
public:
    ~BaseUI() override { delAllMv(); }
    BaseUI* init(Node* parent) {
        parent->addChild(this);
        create();
        return this;
    }
    virtual void create() {}
    // The panel itself stays in its parent. Callbacks handed out by callHd() look in the emptied
    // table afterwards and find no handler.
    void dispose() {
        delAllMv();
        _parts.clear();
        _handlers.clear();
        _values.clear();
    }

    BaseUI* addNd(std::string_view name, Node* node) {
        if (!_parts.try_emplace(std::string(name), node).second) print("error,node is exist! " + std::string(name));
        return this;
    }
    BaseUI* delNd(std::string_view name, bool removes = false) {
        if (auto found = _parts.find(name); found != _parts.end()) {
            if (removes) found->second->remove();
            _parts.erase(found);
        }
        return this;
    }
    Node* getNd(std::string_view name) const { return find(_parts, name).get(); }
    // Null stands for two cases, an unknown name and a part of another type.
    template <class T> T* getNd(std::string_view name) const { return dynamic_cast<T*>(getNd(name)); }

    BaseUI* addMv(std::string_view name, Ref<MoviePlayer> movie) {
        if (!_movies.try_emplace(std::string(name), movie).second) print("error,movie is exist! " + std::string(name));
        return this;
    }
    BaseUI* delMv(std::string_view name) {
        // This disposes the movie and also makes sure that the name has an entry, so the erase
        // below never gets end(), which it must not be given.
        setMv(name, nullptr);
        _movies.erase(_movies.find(name));
        return this;
    }
    // The old movie of that name is disposed; nothing just takes it away.
    BaseUI* setMv(std::string_view name, Ref<MoviePlayer> movie) {
        // Setting the movie that is already there must not dispose it, hence the comparison.
        if (Ref<MoviePlayer> old = find(_movies, name); old && old.get() != movie.get()) old->dispose();
        _movies.insert_or_assign(std::string(name), std::move(movie));
        return this;
    }
    MoviePlayer* getMv(std::string_view name) const { return find(_movies, name).get(); }
    void delAllMv() {
        // The table is emptied before the first dispose(), so a movie that reaches back into the
        // panel cannot disturb the loop, and a second call finds nothing to do.
        for (auto& [name, movie] : std::exchange(_movies, {}))
            if (movie) movie->dispose();
    }

    BaseUI* setHd(std::string_view name, Callback<void(const Data&)> handler) {
        return _handlers.insert_or_assign(std::string(name), std::move(handler)), this;
    }
    // Runs the handler that is set at that moment, if any.
    Callback<void()> callHd(std::string_view name, Data params = {}) {
        // The name is copied into a string, since the caller's view may be gone by the time the
        // callback runs.
        return {this, [this, name = std::string(name), params] { find(_handlers, name)(params); }};
    }

    BaseUI* setDt(std::string_view name, Data value) {
        return _values.insert_or_assign(std::string(name), std::move(value)), this;
    }
    Data getDt(std::string_view name) const { return find(_values, name); }

    // The same by their longer names.
    BaseUI* setCallback(std::string_view name, Callback<void(const Data&)> handler) {
        return setHd(name, std::move(handler));
    }
    Callback<void(const Data&)> getCallback(std::string_view name) const { return find(_handlers, name); }
    Callback<void()> callback(std::string_view name, Data params = {}) { return callHd(name, std::move(params)); }
    BaseUI* setData(std::string_view name, Data value) { return setDt(name, std::move(value)); }
    Data getData(std::string_view name) const { return getDt(name); }

private:
    template <class T> using Named = std::map<std::string, T, std::less<>>;
    // Returns a copy, or T() for an unknown name: a null Ref, an empty Callback or an empty Data.
    // Because of the copy, a handler may replace its own entry while it is running.
    template <class T> static T find(const Named<T>& all, std::string_view name) {
        auto found = all.find(name);
        return found == all.end() ? T() : found->second;
    }
    Named<Ref<Node>> _parts;
    Named<Ref<MoviePlayer>> _movies;
    Named<Callback<void(const Data&)>> _handlers;
    Named<Data> _values;
};

} // namespace zk
