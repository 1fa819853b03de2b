#include "engine/draw/Picture.h"

#include <GLES2/gl2.h>

namespace zk {

Texture::Texture(int width, int height, const void* rgba, bool smooth) : _width(width), _height(height) {
    glGenTextures(1, &_id);
    glBindTexture(GL_TEXTURE_2D, _id);
    GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
}

Texture::~Texture() { glDeleteTextures(1, &_id); }

void Texture::update(int x, int y, int width, int height, const void* rgba) {
    glBindTexture(GL_TEXTURE_2D, _id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
}

} // namespace zk
