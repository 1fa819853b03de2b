/*
 * Writes six picture columns one after another by letting a clipping window grow down over each
 * word. The first start builds the columns with closed windows, and a timer then calls
 * onPlayComplete sixty times a second. Each call either counts down the pause before the current
 * column or opens that column a little further. _playIndex ends at Words, a step that has a pause
 * but no column, and after it the caller's function runs.
 */
#include "module/modules/LoginModule/LoadingWordUI.h"

#include "engine/AudioManager.h"
#include "engine/Clip.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"

namespace zk {
namespace {

constexpr std::string_view Owner = "LoadingWordUI";
// One speed for each word, so there must be as many as Words.
constexpr float Speeds[] = {3, 3.5f, 2.5f, 3, 3, 3}; // points a frame
constexpr Size Column{50, 524};
constexpr Point FirstColumn{390, -240};
// Counted to the left: the sixth column stands at 390 - 70 * 5 = 40.
constexpr float ColumnGap = 70;
constexpr int Sound = 2007;

} // namespace

void LoadingWordUI::createUI(Node* parent) {
    _container = parent->add<Node>()->z(2);
    for (int i = 0; i < Words; ++i) {
        std::string picture = "word/loading_word_" + std::to_string(i + 1) + ".png";
        the<UIManager>().pushTextureKey(Owner, picture);
        // The column's window grows downward over the word.
        ClipNode* column = _container->add<ClipNode>(Size{Column.width, 0})
                               ->anchor(0, 1)
                               ->pos(FirstColumn.x - ColumnGap * float(i), FirstColumn.y + Column.height);
        column->add<Sprite>(picture)->anchor(.5f, 1)->name("word");
        _words[std::size_t(i)] = column;
    }
}

void LoadingWordUI::startEffect(Node* parent, Callback<void()> completeFunc) {
    if (!_container) createUI(parent);
    _completeFunc = std::move(completeFunc);
    the<AudioManager>().playAudio(Sound);
    _playIndex = 0, _playStep = 0;
    the<SchedulerCaller>().addCaller(timer(), {this, &LoadingWordUI::onPlayComplete}, 0, 1 / 60.);
}

void LoadingWordUI::onPlayComplete() {
    // The pause is counted down in the array itself and not restored, which is why the effect
    // plays only once.
    if (int& pause = _delays[std::size_t(_playIndex)]; pause > 0) {
        // A word's pause returns here even in its last frame, so the column starts to open one
        // frame later. Only the end of the last pause goes on to the finish.
        if (--pause > 0 || _playIndex < Words) return;
        the<SchedulerCaller>().removeCaller(timer());
        // The function is moved out before it runs and nothing of this object is used afterwards,
        // so it may dispose the effect.
        std::exchange(_completeFunc, {})();
        return;
    }
    if (_playIndex >= Words) return;
    ClipNode* column = _words[std::size_t(_playIndex)].get();
    Node* word = column->child("word");
    // The min ends the last step at the word's edge: a height of 524 at speed 3 takes 175 frames,
    // the last adding only 2.
    _playStep = std::min(_playStep + Speeds[_playIndex], word->height());
    column->size(Column.width, _playStep);
    // The word hangs by its upper edge, so raising it with the window's height keeps it still on
    // the screen while more of it shows.
    word->pos(Column.width / 2, _playStep);
    if (_playStep < word->height()) return;
    ++_playIndex;
    _playStep = 0;
}

void LoadingWordUI::dispose() {
    if (isDisposed()) return;
    if (_container) _container->remove();
    _words = {};
    the<AudioManager>().stopAudio(Sound);
    // Gives back the pictures that createUI registered under the same owner.
    the<UIManager>().disposeTexture(Owner);
    the<SchedulerCaller>().removeCaller(timer());
    Disposable::dispose();
}

} // namespace zk
