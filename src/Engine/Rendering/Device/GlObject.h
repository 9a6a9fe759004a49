#pragma once

// The files of this folder whose names begin with Gl show the graphics library; only the renderer includes them.

#include "Engine/Base/Object.h"

#include <epoxy/gl.h>

#include <unordered_map>

namespace Engine
{
/// Owns one object of the graphics library. The arguments are the library's functions that make and delete it.
template <auto& Generate, auto& Delete>
class GlObject
{
public:
    GlObject() { Generate(1, &_name); }
    GlObject(const GlObject&) = delete;
    GlObject& operator=(const GlObject&) = delete;
    ~GlObject() { Delete(1, &_name); }

    operator GLuint() const { return _name; }

private:
    GLuint _name = 0;
};

using GlBuffer = GlObject<glGenBuffers, glDeleteBuffers>;
using GlVertexArray = GlObject<glGenVertexArrays, glDeleteVertexArrays>;
using GlTextureName = GlObject<glGenTextures, glDeleteTextures>;
using GlSampler = GlObject<glGenSamplers, glDeleteSamplers>;
using GlRenderbuffer = GlObject<glGenRenderbuffers, glDeleteRenderbuffers>;
using GlFramebuffer = GlObject<glGenFramebuffers, glDeleteFramebuffers>;

/// What the device keeps for each of some engine objects: made at the first use, dropped after the object's end.
template <class T>
class GlCache
{
public:
    T& operator[](const Object& owner) { return _entries[owner.GetObjectId()]; }
    void Drop(const Object& owner) { _entries.erase(owner.GetObjectId()); }
    void DropOrphans()
    {
        DropIf([](const T&) { return false; });
    }
    /// Drops what `isUnneeded` picks, and all whose objects have ended.
    void DropIf(const auto& isUnneeded)
    {
        std::erase_if(_entries,
                      [&](const auto& entry) { return !Object::IsAlive(entry.first) || isUnneeded(entry.second); });
    }

private:
    struct BySlot
    {
        size_t operator()(ObjectId id) const { return id.Slot; }
    };

    std::unordered_map<ObjectId, T, BySlot> _entries;
};

/// Makes the bound vertex array read an input from the bound buffer. Bytes are read as 0..1.
inline void PointInputAt(GLuint input, int count, GLenum type, size_t stride, size_t offset)
{
    glVertexAttribPointer(input, count, type, type == GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride),
                          reinterpret_cast<void*>(offset));
}
}
