/*
 * Builds the text of a shader for one set of features, compiles and links it, and later hands the
 * program its values. The constructor links first, then finds the place of each property and gives
 * every texture its unit, which stays fixed for the program's life. SetProperties walks the slots
 * found there. Uniforms go to whichever program is in use, so Use must come before both setters.
 */
#include "Engine/Rendering/Device/GlProgram.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
namespace
{
const std::string EngineFolder = "shaders/engine/";

const std::string& EngineSource(const std::string& name)
{
    return Catalogue::Get<Shader>(EngineFolder + name)->Source();
}

// The version must stand first, then the macros, as Frame and all that follows may test them. Each
// macro is defined as 0 or 1, never left out, so the text can use a plain #if.
std::string SourceOf(const Shader& shader, ShaderFeatures features, bool isVertexStage)
{
    std::string source = Format("#version 330 core\n#define MAX_BONES {0}\n#define MAX_LAMPS {1}\n",
                                SkinnedVisual::MaxBones, DrawList::MaxLamps);
    const std::pair<const char*, bool> macros[] = {{"VERTEX_STAGE", isVertexStage},
                                                   {"SKINNED", features.Skinned},
                                                   {"TEXTURED", features.Textured},
                                                   {"LAMPS", features.Lamps},
                                                   {"SHADOWS", features.Shadows},
                                                   {"SOFT_SHADOWS", features.SoftShadows},
                                                   {"OPENED", features.Opened},
                                                   {"DEPTH_ONLY", features.DepthOnly},
                                                   {"OPAQUE", features.Blend == BlendMode::Opaque},
                                                   {"ADDITIVE", features.Blend == BlendMode::Additive}};
    for (const auto& [name, isOn] : macros)
        source += Format("#define {0} {1}\n", name, isOn ? 1 : 0);
    source += EngineSource("Frame");

    // A surface shader has no vertex stage of its own: that one is the engine's Vertex, and its
    // text goes only into the fragment stage, after Surface. An engine shader's text is used for
    // both stages, told apart by VERTEX_STAGE.
    const bool isSurface = !shader.Address().starts_with(EngineFolder);
    if (isSurface && isVertexStage)
        return source + EngineSource("Vertex");
    // The #line makes the driver count from the shader's own first line in its complaints.
    return source + (isSurface ? EngineSource("Surface") : "") + "#line 1\n" + shader.Source();
}

/// The driver's complaint, if there is one.
std::optional<std::string> Link(GLuint program, const Shader& shader, ShaderFeatures features)
{
    // A longer complaint is cut to fit, with its closing zero.
    std::array<char, 2048> complaint{};
    GLint succeeded = 0;
    for (const GLenum kind : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER})
    {
        const std::string source = SourceOf(shader, features, kind == GL_VERTEX_SHADER);
        const char* text = source.c_str();
        const GLuint stage = glCreateShader(kind);
        glShaderSource(stage, 1, &text, nullptr);
        glCompileShader(stage);
        glGetShaderiv(stage, GL_COMPILE_STATUS, &succeeded);
        glGetShaderInfoLog(stage, complaint.size(), nullptr, complaint.data());
        glAttachShader(program, stage);
        // An attached stage is only marked here, and lives until it is detached or the program is
        // deleted. So the early return below leaves nothing behind once the program goes.
        glDeleteShader(stage);
        if (!succeeded)
            return complaint.data();
    }
    glLinkProgram(program);
    glGetProgramiv(program, GL_LINK_STATUS, &succeeded);
    glGetProgramInfoLog(program, complaint.size(), nullptr, complaint.data());
    return succeeded ? std::nullopt : std::optional<std::string>(complaint.data());
}

/// A linked program does without them, and they hold on to all that the compiler made of their text.
void DropStages(GLuint program)
{
    std::array<GLuint, 2> stages{};
    glGetAttachedShaders(program, stages.size(), nullptr, stages.data());
    for (const GLuint stage : stages)
        glDetachShader(program, stage);
}
}

GlProgram::GlProgram(const Shader& shader, ShaderFeatures features)
{
    // After a failure there are no slots and `_isUsable` stays false; the destructor still deletes
    // the program.
    if (const std::optional<std::string> complaint = Link(_name, shader, features))
    {
        LogSink::Error(Format("{0} does not compile: {1}", shader.Address(), *complaint));
        return;
    }
    DropStages(_name);
    _isUsable = true;
    // The glUniform1i calls below need the program in use.
    Use();
    _matrices = glGetUniformLocation(_name, "Matrices");
    glUniform1i(glGetUniformLocation(_name, "ShadowMap"), ShadowUnit);
    glUniform1i(glGetUniformLocation(_name, "CloudMap"), CloudUnit);

    int unit = FirstPropertyUnit;
    for (const Shader::Property& property : shader.Properties())
    {
        // What the compiler left out has no location. It gets no slot and uses up no unit.
        const GLint location = glGetUniformLocation(_name, property.Name.c_str());
        if (location < 0)
            continue;
        // Only textures move the unit on: a texture, a vector and a texture get units 2, 3 and 3,
        // and the vector's is not read.
        _slots.push_back({property.Id, property.Size, location, unit});
        if (property.Size == 0)
            glUniform1i(location, unit++);
    }
}

void GlProgram::SetProperties(const PropertyBlock& values, const PropertyBlock* over, GlTextures& textures) const
{
    for (const Slot& slot : _slots)
    {
        // Chosen for each property by itself, so `over` may hold just a few and the rest come from
        // `values`.
        const PropertyBlock& block = over && over->Find(slot.Id) ? *over : values;
        const auto [x, y, z, w] = block.GetVector(slot.Id);
        switch (slot.Size)
        {
        // Size 0 marks a texture. Binding it here also sends its changes to the device.
        case 0: textures.Bind(block.GetTexture(slot.Id).Get(), slot.Unit); break;
        case 1: glUniform1f(slot.Location, x); break;
        case 2: glUniform2f(slot.Location, x, y); break;
        case 3: glUniform3f(slot.Location, x, y, z); break;
        default: glUniform4f(slot.Location, x, y, z, w);
        }
    }
}

void GlProgram::SetMatrices(const Matrix4* matrices, size_t count) const
{
    // If the program has no `Matrices`, the location is -1 and OpenGL ignores the call.
    glUniformMatrix4fv(_matrices, count, GL_FALSE, matrices->Data());
}
}
