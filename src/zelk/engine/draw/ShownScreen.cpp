/*
 * Keeps the last frame in a texture with a frame buffer of its own, takes in pixels of other
 * textures and copies the whole to the screen.
 */
#include "engine/draw/ShownScreen.h"

#include <GLES3/gl3.h>

namespace zk {

ShownScreen::ShownScreen(int width, int height) : _texture(new Texture(width, height)) {
    // _source gets no texture here; copyFrom attaches one at each call.
    glGenFramebuffers(1, &_source);
    glGenFramebuffers(1, &_frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture->id(), 0);
}

ShownScreen::~ShownScreen() {
    glDeleteFramebuffers(1, &_source);
    glDeleteFramebuffers(1, &_frameBuffer);
}

void ShownScreen::copyTo(unsigned screen) const {
    int width = _texture->width(), height = _texture->height();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _frameBuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen);
    // The target's height runs backwards, which turns the picture over: rows here count from the
    // top, those of the screen from the bottom.
    glBlitFramebuffer(0, 0, width, height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, screen);
}

void ShownScreen::copyFrom(const Texture& texture, const Rect& box, Point move) const {
    int x = int(box.x), y = int(box.y), right = int(box.right()), low = int(box.top());
    int moveX = int(move.x), moveY = int(move.y);
    // Writes to whatever is bound for drawing, so this object's frame buffer has to be bound
    // already. Only the reading side is changed, and it is set back at the end.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _source);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.id(), 0);
    glBlitFramebuffer(x + moveX, y + moveY, right + moveX, low + moveY, x, y, right, low, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _frameBuffer);
}

} // namespace zk
