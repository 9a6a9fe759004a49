#include "Engine/Rendering/Renderer.h"

#include "Engine/Base/Files.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Device/FrameValues.h"
#include "Engine/Rendering/Device/GlMesh.h"
#include "Engine/Rendering/Device/GlProgram.h"
#include "Engine/Rendering/Device/OffscreenContext.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"

#include <malloc.h>
#include <map>

namespace Engine
{
namespace
{
constexpr GLuint WindowFramebuffer = 0;

void Switch(GLenum capability, bool isOn)
{
    (isOn ? glEnable : glDisable)(capability);
}

void SetBlend(BlendMode mode)
{
    Switch(GL_BLEND, mode != BlendMode::Opaque);
    glBlendFuncSeparate(GL_SRC_ALPHA, mode == BlendMode::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                        GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(mode == BlendMode::Opaque);
}

void BindScreen(GLuint framebuffer, Vector2 size)
{
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, Math::RoundToInt(size.X), Math::RoundToInt(size.Y));
}

void Clear(Color color)
{
    glDepthMask(GL_TRUE);
    glClearColor(color.R, color.G, color.B, color.A);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

template <class T>
void Stream(GLenum kind, GLuint buffer, std::span<const T> values)
{
    glBindBuffer(kind, buffer);
    glBufferData(kind, values.size_bytes(), values.data(), GL_STREAM_DRAW);
}

/// Noise whose edges meet, made by blending four shifted copies.
std::unique_ptr<Texture> MakeCloudMap()
{
    constexpr int Size = 256;
    constexpr int Octaves = 4;
    constexpr float Cells = 5;
    const auto billows = [](float x, float y) {
        float sum = 0;
        for (int scale = 1; scale < 1 << Octaves; scale *= 2)
            sum += (Math::Noise(x * Cells * scale + 0.3f * scale, y * Cells * scale + 0.7f * scale) - 0.5f) / scale;
        return sum;
    };
    std::vector<uint8_t> pixels;
    for (int row = 0; row < Size; ++row)
        for (int column = 0; column < Size; ++column)
        {
            const float x = static_cast<float>(column) / Size, y = static_cast<float>(row) / Size;
            const float lower = Math::Lerp(billows(x + 1, y + 1), billows(x, y + 1), x);
            const float upper = Math::Lerp(billows(x + 1, y), billows(x, y), x);
            pixels.push_back(Math::RoundToInt(255 * Math::Clamp01(0.5f + Math::Lerp(lower, upper, y))));
        }
    auto texture = std::make_unique<Texture>(Size, Size, PixelFormat::Alpha);
    texture->SetPixels(0, 0, Size, Size, pixels);
    return texture;
}

/// A software device takes and frees megabytes for every picture. Given back to the system each time, they would have
/// to be paged in anew for the next.
void KeepFreedMemory()
{
    constexpr int MostKept = 32 << 20;
    constexpr int LargestKeptBlock = 2 << 20;
    mallopt(M_TRIM_THRESHOLD, MostKept);
    mallopt(M_MMAP_THRESHOLD, LargestKeptBlock);
}

bool IsSoftwareDevice()
{
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name.starts_with("llvmpipe") || name.starts_with("softpipe");
}

constinit Renderer* current = nullptr;

struct OffscreenRenderer
{
    OffscreenContext Context;
    Engine::Renderer Renderer;
};
constinit OffscreenRenderer* offscreen = nullptr; // not ended at exit, when the driver may be gone
const LoopHook endOffscreen(Phase::EndSystems, [] { delete std::exchange(offscreen, nullptr); });
}

class Renderer::Device
{
public:
    Device()
    {
        glBindFramebuffer(GL_FRAMEBUFFER, WindowFramebuffer);
        _hasWindow = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
        glDepthFunc(GL_LEQUAL);
        glBindBufferBase(GL_UNIFORM_BUFFER, 0, _frameValues);
        glSamplerParameteri(_overlaySampler, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glSamplerParameteri(_overlayMipmapSampler, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
        for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        {
            glSamplerParameteri(_overlaySampler, axis, GL_CLAMP_TO_EDGE);
            glSamplerParameteri(_overlayMipmapSampler, axis, GL_CLAMP_TO_EDGE);
        }

        glBindVertexArray(_overlayArray);
        glBindBuffer(GL_ARRAY_BUFFER, _overlayVertices);
        PointInputAt(0, 3, GL_FLOAT, sizeof(OverlayVertex), offsetof(OverlayVertex, Position));
        PointInputAt(1, 2, GL_FLOAT, sizeof(OverlayVertex), offsetof(OverlayVertex, Uv));
        PointInputAt(2, 4, GL_UNSIGNED_BYTE, sizeof(OverlayVertex), offsetof(OverlayVertex, Color));
        for (const GLuint input : {0, 1, 2})
            glEnableVertexAttribArray(input);

        // Without these the player would look at nothing, and not be told why.
        if (!Use(*_overlayShader, {}) || !Use(_plainShader, {}))
            throw std::runtime_error("assets/shaders/engine is damaged, or does not work with this graphics driver");
    }

    void Draw(const PictureQuality& quality, const std::function<void()>& beforeScreen)
    {
        _quality = quality;
        _beforeScreen = beforeScreen;
        DrawOn(_hasWindow ? WindowFramebuffer : BindScreenBuffer());
        glFlush();
    }

    void Complete()
    {
        const std::optional<UnfinishedPicture> picture = std::exchange(_unfinished, std::nullopt);
        if (!picture)
            return;
        if (_scene)
            Copy(*_scene, picture->Size, picture->Screen);
        BindScreen(picture->Screen, picture->Size);
        glDisable(GL_DEPTH_TEST);
        DrawSentOverlays(Matrix4::FromPose({-1, -1, 0}, {}, {2 / picture->Size.X, 2 / picture->Size.Y, 0}));
        glFlush();
    }

    std::unique_ptr<Texture> TakePicture(const PictureQuality& quality)
    {
        _quality = quality;
        _takesPicture = true;
        DrawOn(BindScreenBuffer());
        Complete();
        _takesPicture = false;
        // Pictures are rare, and the samples take eight times the memory of one.
        _scene.reset();
        glFinish();

        auto picture = std::make_unique<Texture>(Screen::Width(), Screen::Height());
        std::vector<uint8_t> row(static_cast<size_t>(picture->Width()) * picture->BytesPerPixel());
        for (int y = 0; y < picture->Height(); ++y)
        {
            glReadPixels(0, y, picture->Width(), 1, GL_RGBA, GL_UNSIGNED_BYTE, row.data());
            picture->SetPixels(0, y, picture->Width(), 1, row);
        }
        return picture;
    }

    const bool IsSoftware = IsSoftwareDevice();

private:
    /// What a camera draws into before the picture is copied to its place.
    struct CameraBuffers
    {
        GlTarget Drawn;
        GlTarget Resolved;
    };

    /// One that still lacks the scene, if that was not drawn on the screen, and the overlays.
    struct UnfinishedPicture
    {
        GLuint Screen;
        Vector2 Size;
    };

    /// A batch of overlays that is on the device.
    struct SentOverlay
    {
        GLuint Texture;
        GLuint Sampler;
        size_t FirstIndex;
        uint32_t IndexCount;
        GLint FirstVertex;
    };

    bool DrawsStraightToScreen() const { return _quality.Samples == 1 && _quality.Scale == 1; }

    GLuint BindScreenBuffer()
    {
        _screen.Bind({.Width = Screen::Width(), .Height = Screen::Height(), .HasDepth = DrawsStraightToScreen()});
        return _screen.Name();
    }

    void DrawOn(GLuint screen)
    {
        _meshes.DropOrphans();
        _programs.DropOrphans();
        _cameras.DropOrphans();
        const OverlayFrame overlays = OverlaySource::CollectAll();
        for (const Camera* camera : Camera::Running())
            if (camera->Target)
                DrawIntoTexture(*camera);
        if (const Camera* camera = Camera::Main())
        {
            DrawScene(*camera, overlays.InWorld, screen);
            FrameStatistics& statistics = Presentation::Statistics();
            statistics.DrawCalls =
                _list.ShadowCalls().size() + _list.OpaqueCalls().size() + _list.TransparentCalls().size();
            statistics.Triangles = _list.TriangleCount();
        }
        else
        {
            LeaveLastPicture();
            _scene.reset();
            BindScreen(screen, Screen::Size());
            Clear(Color::Black);
        }
        // The sources may change or end before the last steps are taken.
        SendOverlays(overlays.OnScreen);
        _unfinished = {screen, Screen::Size()};
        if (!_scene)
            Complete();
        // Programs are made many at a time, and in between the compiler would hold on to megabytes.
        if (std::exchange(_hasCompiled, false))
            glReleaseShaderCompiler();
    }

    /// Called before this picture replaces or drops what the last one may still need.
    void LeaveLastPicture()
    {
        Complete();
        if (const std::function<void()> call = std::exchange(_beforeScreen, nullptr))
            call();
        _textures.DropUnneeded();
    }

    /// A software device queues passes, and each place in the queue holds on to its buffers until it is taken again. A
    /// picture's passes wait for each other: all take the first place, and nothing holds its samples afterwards.
    void EndPass() const
    {
        if (_takesPicture)
            glFinish();
    }

    void DrawIntoTexture(const Camera& camera)
    {
        const GLuint texture = _textures.Bind(camera.Target.Get(), GlProgram::FirstPropertyUnit);
        glBindFramebuffer(GL_FRAMEBUFFER, _textureTarget);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        PrepareView(camera);
        CameraBuffers& buffers = _cameras[camera];
        DrawViewInto(buffers, camera, {});
        Copy(buffers, camera.PixelSize(), _textureTarget);
        _textures.Bind(camera.Target.Get(), GlProgram::FirstPropertyUnit);
        if (camera.Target->HasMipmaps)
            glGenerateMipmap(GL_TEXTURE_2D);
    }

    void DrawScene(const Camera& camera, std::span<const OverlayMesh* const> overlays, GLuint screen)
    {
        PrepareView(camera);
        LeaveLastPicture();
        if (!DrawsStraightToScreen())
            return DrawViewInto(_scene ? *_scene : _scene.emplace(), camera, overlays);
        _scene.reset();
        BindScreen(screen, Screen::Size());
        DrawView(camera, overlays);
    }

    void PrepareView(const Camera& camera)
    {
        _list.Build(camera, _quality);
        const FrameValues values(camera, _list, _quality.ShadowMapSize);
        Stream(GL_UNIFORM_BUFFER, _frameValues, std::span(&values, 1));
        Stream(GL_ARRAY_BUFFER, _instances, _list.Instances());
        if (_list.HasShadows())
            DrawShadowMap();
        EndPass();
    }

    void DrawView(const Camera& camera, std::span<const OverlayMesh* const> overlays)
    {
        // Before anything is drawn: surfaces use it as noise too.
        if (!_cloudMap)
            _cloudMap = MakeCloudMap();
        glEnable(GL_DEPTH_TEST);
        _textures.Bind(_cloudMap.get(), GlProgram::CloudUnit);
        Clear(camera.Background.value_or(Color::Black));
        DrawCalls(_list.OpaqueCalls());
        if (!camera.Background)
            DrawSky();
        DrawCalls(_list.TransparentCalls());
        DrawOverlays(overlays, camera.WorldToClip());
    }

    void DrawViewInto(CameraBuffers& buffers, const Camera& camera, std::span<const OverlayMesh* const> overlays)
    {
        const Vector2 size = camera.PixelSize();
        buffers.Drawn.Bind({.Width = Math::CeilToInt(size.X * _quality.Scale),
                            .Height = Math::CeilToInt(size.Y * _quality.Scale),
                            .Samples = _quality.Samples});
        DrawView(camera, overlays);
        EndPass();
    }

    void Copy(CameraBuffers& buffers, Vector2 size, GLuint destination)
    {
        const auto [width, height, samples, hasDepth] = buffers.Drawn.GetShape();
        const int fullWidth = Math::RoundToInt(size.X);
        const int fullHeight = Math::RoundToInt(size.Y);
        const bool isStretched = width != fullWidth || height != fullHeight;
        // Samples can only be merged into a buffer of their own size and format, and a window's format may be any.
        const bool needsResolving = samples > 1 && (isStretched || destination != _screen.Name());
        if (needsResolving)
        {
            buffers.Resolved.Bind({.Width = width, .Height = height, .HasDepth = false});
            glBindFramebuffer(GL_READ_FRAMEBUFFER, buffers.Drawn.Name());
            glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        }
        glBindFramebuffer(GL_READ_FRAMEBUFFER, (needsResolving ? buffers.Resolved : buffers.Drawn).Name());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, destination);
        glBlitFramebuffer(0, 0, width, height, 0, 0, fullWidth, fullHeight, GL_COLOR_BUFFER_BIT,
                          isStretched ? GL_LINEAR : GL_NEAREST);
        EndPass();
    }

    void DrawShadowMap()
    {
        constexpr float SlopeBias = 1.5f;
        constexpr float ConstantBias = 2;
        _shadowMap.Bind(_quality.ShadowMapSize, GlProgram::ShadowUnit);
        SetBlend(BlendMode::Opaque);
        glEnable(GL_DEPTH_TEST);
        glClear(GL_DEPTH_BUFFER_BIT);
        glEnable(GL_DEPTH_CLAMP);
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(SlopeBias, ConstantBias);
        for (const DrawList::Call& call : _list.ShadowCalls())
            if (const GlProgram* program = Use(_plainShader, {.DepthOnly = true, .Skinned = call.Bones != nullptr}))
                DrawMesh(call, *program, GlMesh::Use::Depth);
        glDisable(GL_DEPTH_CLAMP);
        glDisable(GL_POLYGON_OFFSET_FILL);
    }

    void DrawCalls(std::span<const DrawList::Call> calls)
    {
        constexpr float DecalBias = -2;
        glPolygonOffset(DecalBias, DecalBias);
        for (const DrawList::Call& call : calls)
        {
            const Material& material = *call.Material;
            const GlProgram* program = Use(material.GetShader(), FeaturesOf(call));
            if (!program && material.Blend == BlendMode::Opaque)
                program = Use(_plainShader, FeaturesOf(call));
            if (!program)
                continue;
            program->SetProperties(material.Values, call.Properties, _textures);
            SetBlend(material.Blend);
            Switch(GL_POLYGON_OFFSET_FILL, material.IsDecal);
            DrawMesh(call, *program, GlMesh::Use::Color);
            if (IsSoftware)
                SendInPortions(call.Mesh->SectionIndices(call.Section).size() / 3 * call.InstanceCount);
        }
        glDisable(GL_CULL_FACE);
        glDisable(GL_POLYGON_OFFSET_FILL);
    }

    /// A software device gathers triangles on this thread, and starts with their pixels, on all cores, when it is told
    /// to. Told only at the end of a picture, the other cores would have nothing to do until then; told after each
    /// mesh, they would do the little that each adds again and again. Each time they also read and write the whole
    /// picture, so the portions of a small one are smaller.
    void SendInPortions(size_t triangles)
    {
        constexpr float WholePortion = 20000;
        _gatheredTriangles += triangles;
        if (_gatheredTriangles < WholePortion * _quality.Scale * _quality.Scale)
            return;
        _gatheredTriangles = 0;
        glFlush();
        EndPass();
    }

    ShaderFeatures FeaturesOf(const DrawList::Call& call) const
    {
        return {.Skinned = call.Bones != nullptr,
                .Textured = call.Material->Values.HasTextures() || (call.Properties && call.Properties->HasTextures()),
                .Lamps = !_list.Lamps().empty(),
                .Shadows = _list.HasShadows(),
                .SoftShadows = _list.HasShadows() && _quality.HasSoftShadows,
                .Opened = call.IsOpened,
                .Blend = call.Material->Blend};
    }

    void DrawMesh(const DrawList::Call& call, const GlProgram& program, GlMesh::Use use)
    {
        Switch(GL_CULL_FACE, !call.Material || !call.Material->IsTwoSided);
        glFrontFace(call.IsMirrored ? GL_CCW : GL_CW);
        if (call.Bones)
            program.SetMatrices(call.Bones, call.Mesh->Data().BindPoses.size());
        _meshes[*call.Mesh].Draw(call, _instances, use);
    }

    /// After what is solid, so that only the pixels still open are shaded.
    void DrawSky()
    {
        if (!Use(*_skyShader, {}))
            return;
        SetBlend(BlendMode::Opaque);
        glDepthMask(GL_FALSE);
        glBindVertexArray(_emptyArray);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }

    void DrawOverlays(std::span<const OverlayMesh* const> meshes, const Matrix4& toClip)
    {
        if (meshes.empty())
            return;
        SendOverlays(meshes);
        DrawSentOverlays(toClip);
    }

    /// The device can draw them from then on, whatever becomes of their sources.
    void SendOverlays(std::span<const OverlayMesh* const> meshes)
    {
        _sentOverlays.clear();
        _vertices.clear();
        _indices.clear();
        for (const OverlayMesh* mesh : meshes)
        {
            for (const OverlayBatch& batch : mesh->Batches)
            {
                const bool hasMipmaps = batch.Texture && batch.Texture->HasMipmaps;
                _sentOverlays.push_back({.Texture = _textures.Bind(batch.Texture.Get(), GlProgram::FirstPropertyUnit),
                                         .Sampler = hasMipmaps ? _overlayMipmapSampler : _overlaySampler,
                                         .FirstIndex = _indices.size() + batch.FirstIndex,
                                         .IndexCount = batch.IndexCount,
                                         .FirstVertex = static_cast<GLint>(_vertices.size())});
            }
            _vertices.insert(_vertices.end(), mesh->Vertices.begin(), mesh->Vertices.end());
            _indices.insert(_indices.end(), mesh->Indices.begin(), mesh->Indices.end());
        }
        glBindVertexArray(_overlayArray);
        Stream(GL_ARRAY_BUFFER, _overlayVertices, std::span<const OverlayVertex>(_vertices));
        Stream(GL_ELEMENT_ARRAY_BUFFER, _overlayIndices, std::span<const uint32_t>(_indices));
    }

    void DrawSentOverlays(const Matrix4& toClip)
    {
        const GlProgram* program = _sentOverlays.empty() ? nullptr : Use(*_overlayShader, {});
        if (!program)
            return;
        program->SetMatrices(&toClip, 1);
        SetBlend(BlendMode::Alpha);
        glDisable(GL_CULL_FACE);
        glBindVertexArray(_overlayArray);
        glActiveTexture(GL_TEXTURE0 + GlProgram::FirstPropertyUnit);
        for (const SentOverlay& batch : _sentOverlays)
        {
            glBindTexture(GL_TEXTURE_2D, batch.Texture);
            glBindSampler(GlProgram::FirstPropertyUnit, batch.Sampler);
            glDrawElementsBaseVertex(GL_TRIANGLES, batch.IndexCount, GL_UNSIGNED_INT,
                                     reinterpret_cast<void*>(batch.FirstIndex * sizeof(uint32_t)), batch.FirstVertex);
        }
        glBindSampler(GlProgram::FirstPropertyUnit, 0);
    }

    /// Null if the shader does not compile.
    const GlProgram* Use(const Shader& shader, ShaderFeatures features)
    {
        const auto [entry, isNew] = _programs[shader].try_emplace(features, shader, features);
        _hasCompiled |= isNew;
        const GlProgram& program = entry->second;
        if (!program.IsUsable())
            return nullptr;
        program.Use();
        return &program;
    }

    /// For shadows, and for what would be a hole in the picture because its own shader does not compile.
    const Shader _plainShader{"vec4 Shade() { return Tint; }"};
    const Ref<Shader> _skyShader = Catalogue::Get<Shader>("shaders/engine/Sky");
    const Ref<Shader> _overlayShader = Catalogue::Get<Shader>("shaders/engine/Overlay");
    std::unique_ptr<Texture> _cloudMap;
    bool _hasWindow = false;
    std::function<void()> _beforeScreen;
    std::optional<UnfinishedPicture> _unfinished;
    std::vector<SentOverlay> _sentOverlays;
    bool _takesPicture = false;
    bool _hasCompiled = false;
    size_t _gatheredTriangles = 0;
    PictureQuality _quality;
    DrawList _list;

    GlCache<GlMesh> _meshes;
    GlCache<std::map<ShaderFeatures, GlProgram>> _programs;
    /// One for each camera that draws into a texture.
    GlCache<CameraBuffers> _cameras;
    /// Only if the scene is not drawn straight to the screen.
    std::optional<CameraBuffers> _scene;
    GlTextures _textures;
    GlShadowMap _shadowMap;
    GlTarget _screen;
    GlFramebuffer _textureTarget;
    GlBuffer _frameValues;
    GlBuffer _instances;
    GlVertexArray _emptyArray;
    GlVertexArray _overlayArray;
    GlBuffer _overlayVertices;
    GlBuffer _overlayIndices;
    /// Only to gather them in one piece; kept for their memory.
    std::vector<OverlayVertex> _vertices;
    std::vector<uint32_t> _indices;
    GlSampler _overlaySampler;
    GlSampler _overlayMipmapSampler;
};

Renderer::Renderer() : _device(std::make_unique<Device>())
{
    current = this;
    if (IsSoftware())
        KeepFreedMemory();
}

Renderer::~Renderer()
{
    current = nullptr;
}

void Renderer::SavePicture(const std::string& path)
{
    Files::Write(path, TakePicture()->EncodePng());
}

std::unique_ptr<Texture> Renderer::TakePicture(const PictureQuality& quality)
{
    if (!current)
        offscreen = new OffscreenRenderer;
    return current->_device->TakePicture(quality);
}

void Renderer::Draw(const PictureQuality& quality, const std::function<void()>& beforeScreen)
{
    _device->Draw(quality, beforeScreen);
}

void Renderer::Complete()
{
    _device->Complete();
}

bool Renderer::IsDoneWithin(float seconds) const
{
    const GLsync end = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    const GLenum answer = glClientWaitSync(end, GL_SYNC_FLUSH_COMMANDS_BIT, static_cast<GLuint64>(seconds * 1e9));
    glDeleteSync(end);
    return answer != GL_TIMEOUT_EXPIRED;
}

bool Renderer::IsSoftware() const
{
    return _device->IsSoftware;
}
}
