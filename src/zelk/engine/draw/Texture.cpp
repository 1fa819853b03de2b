/*
 * Creates, updates and deletes GL textures and gives each content a number, so that others can
 * tell by an id whether pixels have changed. Every change goes through textureChanged, which takes
 * the next number of one counter for all textures. Pixels come in as RGBA and are reordered if the
 * driver keeps blue first. The shared buffer and counter have no lock, so all of it belongs to one
 * thread.
 */
#include "engine/draw/Picture.h"
#include "engine/draw/TextureContent.h"

#include <GLES2/gl2.h>
#include <cstring>
#include <utility>
#include <vector>

namespace zk {

static std::vector<std::uint64_t>& contents() { // by the textures' ids, which the driver keeps small
    static std::vector<std::uint64_t> numbers;
    return numbers;
}

// 0 stands for an id that no change was noted for, as the counter gives out numbers from 1.
std::uint64_t textureContent(unsigned id) { return id < contents().size() ? contents()[id] : 0; }

static std::uint64_t changes = 0;
std::uint64_t textureChanges() { return changes; }

void textureChanged(unsigned id) {
    if (id >= contents().size()) contents().resize(id + 1);
    contents()[id] = ++changes;
}

constexpr GLenum BlueFirst = 0x80E1; // of an extension

// In which order textures keep their colours: as windows do where the driver can, so that whole pixels are only copied.
static GLenum textureOrder() {
    static const GLenum order = [] {
        const void* all = glGetString(GL_EXTENSIONS);
        bool can = all && std::strstr(static_cast<const char*>(all), "GL_EXT_texture_format_BGRA8888");
        return can ? BlueFirst : GLenum(GL_RGBA);
    }();
    return order;
}

// Pixels as the textures keep them, until the next call.
static const void* ordered(const void* rgba, int width, int height) {
    // Null passes through: glTexImage2D then only reserves the memory.
    if (!rgba || textureOrder() == GL_RGBA) return rgba;
    static std::vector<std::uint8_t> pixels;
    auto* from = static_cast<const std::uint8_t*>(rgba);
    pixels.assign(from, from + std::size_t(width) * std::size_t(height) * 4);
    // Swaps red and blue, so 10, 20, 30, 255 becomes 30, 20, 10, 255.
    for (std::size_t i = 0; i < pixels.size(); i += 4) std::swap(pixels[i], pixels[i + 2]);
    return pixels.data();
}

Texture::Texture(int width, int height, const void* rgba, bool smooth) : _width(width), _height(height) {
    glGenTextures(1, &_id);
    glBindTexture(GL_TEXTURE_2D, _id);
    GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // The extension wants the same order for the inner format and for the data.
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(textureOrder()), width, height, 0, textureOrder(), GL_UNSIGNED_BYTE,
                 ordered(rgba, width, height));
    textureChanged(_id);
}

Texture::~Texture() {
    // The driver may give this id to a new texture, so the old number must not stay valid.
    textureChanged(_id);
    glDeleteTextures(1, &_id);
}

void Texture::update(int x, int y, int width, int height, const void* rgba) {
    glBindTexture(GL_TEXTURE_2D, _id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, textureOrder(), GL_UNSIGNED_BYTE,
                    ordered(rgba, width, height));
    textureChanged(_id);
}

} // namespace zk
