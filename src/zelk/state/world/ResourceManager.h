#pragma once
#include "core/Processable.h"
#include "engine/Movie.h"

#include <map>

namespace zk {

struct ObjConfig;

// Which movies are there, and what stands in for those that are not.
class ResourceManager : public Disposable {
public:
    using Looks = std::map<int, MovieName>; // by AvatarLayer

    bool hasMovie(const MovieName& movie) const;
    MovieName getResName(const MovieName& movie) const;          // itself, or the stand-by
    std::string getMovieFromMovie(const MovieName& movie) const; // "animation/ID/ID"
    std::string getUIMovieName(const MovieName& movie) const { return movie.digits(); }
    MovieName getRepAvatarDecorate(int category) const;        // the stand-by figure of a category
    MovieName getMonsterMovie(const ObjConfig& monster) const; // of its figure, or another in its place
    Looks getDefaultRoleAvatar(int career) const;              // what a career starts in
    std::uint32_t getRepUIDecorateByLayer(int /*career*/, int /*layer*/, std::uint32_t id) const { return id; }
    std::string getDefaultBackImage() const; // a loading picture that ships with the client
};

} // namespace zk
