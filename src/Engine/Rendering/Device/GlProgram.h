#pragma once

#include "Engine/Base/Matrix4.h"
#include "Engine/Rendering/Device/GlTextures.h"
#include "Engine/Rendering/Material.h"

namespace Engine
{
/// What a program is compiled for; each is a macro in the shader's text. A software device runs both ways of a branch,
/// so what is not needed must not be compiled in.
struct ShaderFeatures
{
    bool DepthOnly = false;
    bool Skinned = false;
    bool Textured = false;
    bool Lamps = false;
    bool Shadows = false;
    bool SoftShadows = false;
    bool Opened = false;
    BlendMode Blend = BlendMode::Opaque;

    auto operator<=>(const ShaderFeatures&) const = default;
};

/// A shader, compiled. One that fails is logged once, and is then not `IsUsable`.
class GlProgram
{
public:
    // Texture units; those of a shader's properties follow.
    static constexpr int ShadowUnit = 0;
    static constexpr int CloudUnit = 1;
    static constexpr int FirstPropertyUnit = 2;

    /// A shader below "shaders/engine/" brings both stages; any other is the colour of a mesh's surface.
    GlProgram(const Shader& shader, ShaderFeatures features);
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;
    ~GlProgram() { glDeleteProgram(_name); }

    bool IsUsable() const { return _isUsable; }
    void Use() const { glUseProgram(_name); }
    /// Call it while the program is in use. `over` may be null.
    void SetProperties(const PropertyBlock& values, const PropertyBlock* over, GlTextures& textures) const;
    /// The engine's own array `Matrices`: the bones of a mesh, or the projection of an overlay.
    void SetMatrices(const Matrix4* matrices, size_t count) const;

private:
    struct Slot
    {
        PropertyId Id;
        int Size;
        GLint Location;
        int Unit;
    };

    GLuint _name = glCreateProgram();
    bool _isUsable = false;
    GLint _matrices = -1;
    std::vector<Slot> _slots;
};
}
