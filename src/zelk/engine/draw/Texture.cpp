#include "engine/draw/Picture.h"
#include "engine/draw/TextureContent.h"

#include <GLES2/gl2.h>
#include <vector>

namespace zk {

static std::vector<std::uint64_t>& contents() { // by the textures' ids, which the driver keeps small
    static std::vector<std::uint64_t> numbers;
    return numbers;
}

std::uint64_t textureContent(unsigned id) { return id < contents().size() ? contents()[id] : 0; }

void textureChanged(unsigned id) {
    static std::uint64_t last = 0;
    if (id >= contents().size()) contents().resize(id + 1);
    contents()[id] = ++last;
}

Texture::Texture(int width, int height, const void* rgba, bool smooth) : _width(width), _height(height) {
    glGenTextures(1, &_id);
    glBindTexture(GL_TEXTURE_2D, _id);
    GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
    textureChanged(_id);
}

Texture::~Texture() { glDeleteTextures(1, &_id); }

void Texture::update(int x, int y, int width, int height, const void* rgba) {
    glBindTexture(GL_TEXTURE_2D, _id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
    textureChanged(_id);
}

} // namespace zk
