#pragma once
#include "engine/MovieArt.h"
#include "engine/Node.h"

#include <functional>
#include <optional>

namespace zk {

// How a movie is named: by its number, as hexadecimal text, or by a path "animation/ID/ID", with "_ACTION" or
// "_ACTION_DIRECTION" behind it.
class MovieName {
public:
    MovieName() = default;
    MovieName(std::uint32_t id) : _id(id) {}
    MovieName(std::string_view text);
    MovieName(const std::string& text) : MovieName(std::string_view(text)) {}
    MovieName(const char* text) : MovieName(std::string_view(text)) {}

    std::uint32_t id() const { return _id; }
    int action() const { return _action; }       // 0 when the name tells none
    int direction() const { return _direction; } // so here
    explicit operator bool() const { return _id != 0; }
    std::string digits() const; // its eight upper-case hexadecimal digits

private:
    std::uint32_t _id = 0;
    int _action = 0, _direction = 0;
};

// One action of a movie, seen from one side.
struct MovieEntry {
    float frameRate = 12;
    int totalFrame = 1;
    int trigger = 1;
    Rect rect{}; // of its frames, from the point at which the movie stands
    Point scale{1, 1};
    std::optional<Point> namePosition{}, mountPosition{};
    std::vector<int> frameList{};
    std::string plistName{}; // its sheet
    int action = 2, direction = 1;
    bool isKnown = false; // a table tells it; else it is a guess by its number
};

// Plays the frames of a movie: those of its sheet, or else the pictures that are drawn for its family, spread over the
// time that its table tells. Without either a figure is an outline in its box, and an effect a soft glow. With DEBUG
// on, its box is framed, red on the frame that triggers, and its anchors are marked.
class Movie : public NodeOf<Movie> {
public:
    // Where entries come from. Actions and directions that a movie lacks are replaced by ones that it has.
    static inline std::function<MovieEntry(const MovieName&, int action, int direction)> source =
        [](const MovieName&, int, int) { return MovieEntry(); };

    Movie(const MovieName& name, int action = 0, int direction = 0);
    void set(const MovieName& name, int action = 0, int direction = 0); // from its first frame
    const MovieName& movieName() const { return _name; }
    const MovieEntry& entry() const { return _entry; }
    Rect box() const; // what it covers, from the point at which it stands

    void play(int loops, Callback<void()> done = {}); // 0 and less for ever
    void stop();
    void goOn();
    void restep() { gotoFrame(1); }
    void gotoFrame(int frame); // from 1
    int getTotalFrame() const { return _entry.totalFrame; }
    int frame() const { return _frame; }
    bool isPlaying() const { return _playing; }
    bool isHeld() const { return _held; } // stopped before its end, so it can go on
    Movie* playTime(float secondsAFrame);
    Movie* addsLight(bool to = true);
    void setGray(bool to) { grey(to); }

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;
    void update(float dt) override;

private:
    void drawFigure(Canvas& canvas, const Affine& place, const Paint& paint) const;
    void drawEffect(Canvas& canvas, const Affine& place, const Paint& paint) const;
    void drawMarks(Canvas& canvas, const Affine& place, const Paint& paint) const;
    float secondsAFrame() const;
    std::size_t artFrame() const;
    const Picture& pose() const;

    MovieName _name;
    MovieEntry _entry;
    std::vector<Ref<Picture>> _frames; // of its sheet, when there is one
    MovieArt _art;
    std::vector<Ref<Picture>> _poses; // that this figure has taken; large ones would leave memory between two blows
    Callback<void()> _done;
    float _time = 0, _playTime = 0;
    int _frame = 1, _loops = 0;
    bool _playing = false, _held = false, _light = false;
};

// A movie that somebody plays and disposes. Its container is placed, scaled and hidden.
class MoviePlayer : public Object {
public:
    MoviePlayer(const MovieName& name, int action, int direction);
    ~MoviePlayer() override;

    void play();
    void stop() { _movie->stop(); }
    void gotoAndPlay(int frame);
    void setMovieName(const MovieName& name, int action = 0, int direction = 0);
    Node* getContainer() const { return _container.get(); }
    Movie* getMovie() const { return _movie.get(); }
    void dispose(); // removes the player and its node

    int loops = 1; // 0 and less for ever
    bool playEndRemove = false;
    Callback<void()> completeFunc{};

private:
    Callback<void()> atEnd();
    void ended();
    Ref<Node> _container;
    Ref<Movie> _movie;
};

} // namespace zk
